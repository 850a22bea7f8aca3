#include "framework/native/SectionPart.h"

#include <QAbstractSpinBox>
#include <QFormLayout>
#include <QToolButton>
#include <QVBoxLayout>

#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/native/IconView.h"
#include "windows/native/Window.h"

namespace framework {

namespace {

constexpr int narrowestField = 52;
constexpr int longestButton = 150;

/// The row says already what a single field is.
Field withoutLabel(Field field) {
  std::visit(
      [](auto& each) {
        if constexpr (requires { each.label; }) each.label = {};
      },
      field);
  return field;
}

bool hasWords(const Field& field) {
  return std::visit(
      [](const auto& each) {
        if constexpr (requires { each.label.text; }) return !each.label.text.empty();
        return false;
      },
      field);
}

bool isSpread(const Field& field) {
  const auto* const choice = std::get_if<ChoiceField>(&field);
  return choice && choice->isSpread;
}

int textWidth(const QToolButton& button) {
  return button.fontMetrics().horizontalAdvance(button.text());
}

/// On a bar fields are as narrow as they can be, and what they say stands in one line.
void widen(QWidget& control) {
  for (QWidget* box : control.findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) {
    if (auto* text = qobject_cast<QLabel*>(box)) {
      text->setWordWrap(true);
      if (control.layout()) control.layout()->setContentsMargins(0, 0, 0, 0);
      continue;
    }
    // Here is room for arrows, by which a value can be dragged.
    if (auto* number = qobject_cast<QAbstractSpinBox*>(box))
      number->setButtonSymbols(QAbstractSpinBox::UpDownArrows);
    const int least = box->minimumWidth();
    box->setMaximumWidth(QWIDGETSIZE_MAX);
    box->setMinimumWidth(std::min(least, narrowestField));
    box->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  }
}

/// Numbers with words in front of them, such as X and Y, begin below each other.
void alignNumbers(const std::vector<FieldControl>& controls) {
  std::vector<QLabel*> words;
  int widest = 0;
  for (const FieldControl& control : controls) {
    auto* const word = control.widget->findChild<QLabel*>({}, Qt::FindDirectChildrenOnly);
    if (!word || !control.widget->findChild<QAbstractSpinBox*>({}, Qt::FindDirectChildrenOnly))
      continue;
    words.push_back(word);
    widest = std::max(widest, word->fontMetrics().horizontalAdvance(word->text()));
  }
  for (QLabel* word : words) word->setMinimumWidth(widest);
}

}  // namespace

SectionPart::SectionPart(const Section& section, WSectionPanel& panel, QWidget& place,
                         Actions& actions)
    : number_(section.number), waiting_(panel.waiting()), frame_(new QWidget(&place)) {
  auto* column = new QVBoxLayout(frame_);
  column->setContentsMargins(0, 0, 0, 8);
  auto* heading = new QLabel(native::toQt(section.caption));
  // As the style sheet has headings: Qt looks for each other font for a while.
  QFont bold = heading->font();
  bold.setWeight(QFont::DemiBold);
  heading->setFont(bold);
  column->addWidget(heading);
  if (!section.rows.empty()) addRows(section.rows, *column, actions);
  page_ = section.make ? section.make() : nullptr;
  if (page_ && page_->Create(page_->templateId(), &panel)) {
    QWidget& page = *native::widgetOf(page_.get());
    if (page.layout()) page.layout()->setContentsMargins(0, 0, 0, 0);
    column->addWidget(&page);
  }
}

SectionPart::~SectionPart() {
  page_.reset();
  delete frame_;
}

void SectionPart::refresh() const {
  for (const FieldControl& control : controls_) control.refresh();
}

QWidget* SectionPart::contentOf(const SectionRow& row, const Command& command,
                                WCmnUI_MDIFrameWnd& frame, Actions& actions) {
  std::vector<Field> fields;
  std::vector<QAction*> buttons;
  for (const UINT each : row.commands) {
    const auto own = frame.fieldsOf(each);
    fields.insert(fields.end(), own.begin(), own.end());
    if (own.empty()) buttons.push_back(&actions.of(each));
  }
  fields.insert(fields.end(), row.fields.begin(), row.fields.end());
  for (Field& field : fields) field = waiting_.letWait(field);
  if (fields.empty() && buttons.empty()) return nullptr;

  auto* const content = new QWidget;
  auto* const lines = new QVBoxLayout(content);
  lines->setContentsMargins(0, 0, 0, 0);
  lines->setSpacing(4);
  if (!fields.empty()) {
    auto* const together = new QGridLayout;
    together->setSpacing(4);
    // Beside words of their own, two numbers with their units would be cut off.
    const int columns = std::ranges::any_of(fields, &hasWords) ? 1 : 2;
    for (const Field& field : fields) {
      const int place = together->count();
      controls_.push_back(makeControl(
          fields.size() == 1 ? withoutLabel(field) : field, command, frame,
          [&frame] { frame.focusDrawing(); }, [&waiting = waiting_] { return waiting.isOn; }));
      if (!isSpread(field)) widen(*controls_.back().widget);
      together->addWidget(controls_.back().widget, place / columns, place % columns);
    }
    lines->addLayout(together);
  }
  if (!buttons.empty()) {
    auto* const line = new QHBoxLayout;
    line->setSpacing(0);
    for (QAction* action : buttons) {
      auto* const button = new QToolButton;
      button->setDefaultAction(action);
      button->setIconSize({iconSize, iconSize});
      // One alone says what it does, if that is short.
      if (buttons.size() == 1 && button->sizeHint().width() + textWidth(*button) < longestButton)
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
      button->setFocusPolicy(Qt::TabFocus);
      line->addWidget(button);
      controls_.push_back({button, [action, &actions] { actions.refresh(*action); }});
    }
    line->addStretch();
    lines->addLayout(line);
  }
  return content;
}

void SectionPart::addRows(const std::vector<SectionRow>& rows, QVBoxLayout& column,
                          Actions& actions) {
  auto* const frame = dynamic_cast<WCmnUI_MDIFrameWnd*>(AfxGetMainWnd());
  if (!frame) return;
  auto* const form = new QFormLayout;
  form->setContentsMargins(0, 0, 0, 0);
  form->setFieldGrowthPolicy(QFormLayout::ExpandingFieldsGrow);
  for (const SectionRow& row : rows) {
    const Command* const first =
        row.commands.empty() ? nullptr : Commands::all().find(row.commands.front());
    const Command command = first ? *first : Command{.caption = row.label};
    QWidget* const content = contentOf(row, command, *frame, actions);
    if (!content) continue;
    const std::string& says = row.label.empty() ? command.caption : row.label;
    auto* const label = new QLabel(native::toQt(says.ends_with(':') ? says : says + ':'));
    label->setForegroundRole(QPalette::PlaceholderText);
    label->setWordWrap(true);
    labels_.push_back(label);
    form->addRow(label, content);
  }
  alignNumbers(controls_);
  column.addLayout(form);
}

}  // namespace framework
