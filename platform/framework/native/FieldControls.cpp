/*
 * Builds the Qt control for a field of a bar and pairs it with a function that brings the control
 * up to date. makeControl passes the field to Maker, which has an overload for each kind: it
 * creates the control, ties its signals to the field's callbacks and mostly wraps it with its
 * label. Values come in when refresh asks the field, and go out through its callbacks. Numbers and
 * some choices can also be tried out through the frame before they are settled; an empty function
 * takes the trial back.
 */
#include "framework/native/FieldControls.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <algorithm>

#include "framework/TriedChoices.h"
#include "framework/WCmnUI_FrameWrkMgr.h"
#include "framework/native/ChoiceBox.h"
#include "framework/native/ChoiceButtons.h"
#include "framework/native/HoldButton.h"
#include "framework/native/IconView.h"
#include "framework/native/SliderBox.h"
#include "windows/native/NumericBox.h"
#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"

namespace framework {

namespace {

/// In panels it takes several lines, and as much room as these need.
class ShownText : public QLabel {
 public:
  // The height depends on the width, so it is worked out after each resize and each new text.
  // heightForWidth can answer -1, which must not become a minimum height.
  void fit() { setMinimumHeight(wordWrap() ? std::max(0, heightForWidth(width())) : 0); }

 protected:
  void resizeEvent(QResizeEvent* event) override {
    QLabel::resizeEvent(event);
    fit();
  }
};

constexpr int buttonSize = 28;

class Maker {
 public:
  Maker(const Command& command, CMDIFrameWnd& frame, std::function<void()> leave,
        std::function<bool()> waits)
      : command_(command), frame_(frame), leave_(std::move(leave)), waits_(std::move(waits)) {}

  FieldControl operator()(const NumberField& field) const {
    auto* box = new native::NumericBox;
    box->setButtonSymbols(QAbstractSpinBox::NoButtons);
    box->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    box->setFixedWidth(field.width);
    box->onLeave = leave_;
    // The trial is taken back before the value is set, so that the change does not come on top of
    // it.
    box->onChange = [tryOut = tryOut(), change = field.change](double value) {
      tryOut({});
      change(value);
    };
    box->onStep = [tryOut = tryOut(), change = field.change](double value) {
      tryOut([&] { change(value); });
    };
    // A refresh during typing or stepping would overwrite what the user is entering. An ambiguous
    // box takes the value even if the number is the same: one that last held 5 must show 5 again
    // once the field has a single value.
    return labelled(field.label, *box, [box, field] {
      if (box->isBeingTyped() || box->isStepping()) return;
      box->setFormat(field.format());
      const std::optional<double> value = field.value();
      if (!value) {
        box->setAmbiguous();
      } else if (box->isAmbiguous() || *value != box->value()) {
        box->setValue(*value);
      }
    });
  }

  FieldControl operator()(const ChoiceField& field) const {
    if (field.isSpread) {
      auto* buttons = new ChoiceButtons(field, leave_);
      return labelled(field.label, *buttons, [buttons] { buttons->refresh(); });
    }
    auto* box = new ChoiceBox(field, leave_);
    // Only commands listed in triedChoices show an entry while the pointer or selection rests on
    // it; resting on none takes the trial back.
    if (triedChoices().contains(command_.id)) {
      box->watchRest([tryOut = tryOut(), choose = field.choose](std::optional<std::size_t> place) {
        place ? tryOut([&] { choose(*place); }) : tryOut({});
      });
    }
    return labelled(field.label, *box, [box] { box->refresh(); });
  }

  FieldControl operator()(const SliderField& field) const {
    auto* box = new SliderBox(field, leave_);
    return labelled(field.label, *box, [box] { box->refresh(); });
  }

  FieldControl operator()(const TextField& field) const {
    auto* box = new QLineEdit;
    box->setFixedWidth(field.width);
    QObject::connect(box, &QLineEdit::returnPressed, box, [leave = leave_] { leave(); });
    // Return and the loss of focus can both end the same edit. Clearing the modified flag before
    // the change makes the second signal return early, so the text is applied once.
    QObject::connect(box, &QLineEdit::editingFinished, box, [box, change = field.change] {
      if (!box->isModified()) return;
      box->setModified(false);
      change(box->text().toStdString());
      // Of a long text the beginning tells more.
      box->setCursorPosition(0);
    });
    // Text with unsaved typing stays. Equal text is not set again, because setText would move the
    // cursor to the end.
    return labelled(field.label, *box, [box, text = field.text] {
      const QString now = native::toQt(text());
      if (box->isModified() || box->text() == now) return;
      box->setText(now);
      if (!box->hasFocus()) box->setCursorPosition(0);
    });
  }

  FieldControl operator()(const DropDown& field) const {
    auto* button = new HoldButton;
    button->setFixedSize(buttonSize, buttonSize);
    button->setIcon(native::themeIcon(command_.icon));
    button->setToolTip(native::toQt(command_.caption));
    button->onHold = [&frame = frame_, open = field.open, button] {
      const QRect place(button->mapToGlobal(QPoint(0, 0)), button->size());
      open(frame, native::toPixels(place));
    };
    // The Maker is only a temporary in makeControl, so the handler keeps a copy. That copy still
    // refers to the command and the frame, which must both outlive the button.
    QObject::connect(button, &QToolButton::clicked, button, [this_ = *this, button] {
      // What is half typed beside it counts first.
      this_.leave_();
      if (this_.command_.kind == Command::Kind::flyout) return button->onHold();
      this_.frame_.SendMessage(WM_COMMAND, this_.command_.id);
    });
    return {button, [] {}};
  }

  FieldControl operator()(const Display& field) const {
    auto* both = new QWidget;
    auto* icon = new IconView;
    auto* text = new ShownText;
    auto* row = rowIn(*both, 6);
    row->setContentsMargins(8, 0, 8, 0);
    row->addWidget(icon);
    row->addWidget(text, 1);
    // The last choice shown is kept inside the function, so an unchanged one costs no new icon,
    // text or layout.
    return {both, [=, before = Choice(), shown = field.shown]() mutable {
              Choice now = shown();
              if (now == before) return;
              before = std::move(now);
              icon->setIcon(iconOf(before));
              text->setText(native::toQt(before.text));
              text->fit();
            }};
  }

 private:
  using TryOut = std::function<void(const std::function<void()>& change)>;

  // Without a manager that can try things out, trials do nothing and only settled changes count.
  // The manager's function is copied when the control is made, so one set later has no effect on
  // it. While others are waited for, new trials are dropped, but the empty function still passes:
  // a trial already shown can be taken back.
  TryOut tryOut() const {
    const auto* const manager = dynamic_cast<const WCmnUI_FrameWrkMgr*>(&frame_);
    if (!manager || !manager->tryOut) return [](const auto&) {};
    if (!waits_) return manager->tryOut;
    return [tryOut = manager->tryOut, waits = waits_](const std::function<void()>& change) {
      if (!change || !waits()) tryOut(change);
    };
  }

  static QHBoxLayout* rowIn(QWidget& widget, int spacing) {
    auto* row = new QHBoxLayout(&widget);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(spacing);
    return row;
  }

  // The box becomes a child of the returned widget and is deleted with it. The refresh functions
  // hold plain pointers to the box, so they must not be called after that. Without a label text,
  // the command's caption serves as the name for screen readers.
  FieldControl labelled(const Label& label, QWidget& box, std::function<void()> refresh) const {
    box.setToolTip(native::toQt(command_.tip));
    box.setAccessibleName(native::toQt(label.text.empty() ? command_.caption : label.text));
    auto* both = new QWidget;
    auto* row = rowIn(*both, 4);
    const int margin = label.text.empty() && label.icon.empty() ? 2 : 4;
    row->setContentsMargins(margin, 0, margin, 0);
    if (!label.icon.empty()) row->addWidget(new IconView(native::themeIcon(label.icon)));
    if (!label.text.empty()) {
      auto* text = new QLabel(native::toQt(label.text));
      text->setForegroundRole(QPalette::PlaceholderText);
      row->addWidget(text);
    }
    row->addWidget(&box);
    return {both, std::move(refresh)};
  }

  const Command& command_;
  CMDIFrameWnd& frame_;
  std::function<void()> leave_;
  std::function<bool()> waits_;
};

}  // namespace

// std::visit needs an answer for every kind of field, so a new kind does not compile until Maker
// can take it.
FieldControl makeControl(const Field& field, const Command& command, CMDIFrameWnd& frame,
                         const std::function<void()>& leave, const std::function<bool()>& waits) {
  return std::visit(Maker(command, frame, leave, waits), field);
}

}  // namespace framework
