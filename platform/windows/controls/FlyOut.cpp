#include "windows/controls/FlyOut.h"

#include <QPointer>
#include <QSplitter>
#include <QVBoxLayout>

#include "windows/native/Window.h"

/// Belongs to the dialog, so that what the control tells still arrives there.
class FlyOut::Frame : public QFrame {
 public:
  Frame(FlyOut& owner, QWidget& control, QSplitter& home, QWidget& dialog)
      : QFrame(&dialog, Qt::Tool | Qt::FramelessWindowHint),
        owner_(owner),
        control_(&control),
        home_(&home),
        place_(home.indexOf(&control)),
        sizes_(home.sizes()) {
    setFrameShape(StyledPanel);
    auto* const layout = new QVBoxLayout(this);
    layout->setContentsMargins(1, 1, 1, 1);
    const QRect from(control.mapToGlobal(QPoint()), control.size());
    layout->addWidget(&control);
    control.show();
    setGeometry(spread(from));
    show();
    activateWindow();
    control.setFocus();
  }

  void bringBack() {
    if (!control_ || !home_) return;
    home_->insertWidget(place_, control_);
    home_->setSizes(sizes_);
    control_ = nullptr;
    hide();
  }

 protected:
  bool event(QEvent* event) override {
    // Not while a message of the control is still on its way.
    if (event->type() == QEvent::WindowDeactivate) closeSoon();
    return QFrame::event(event);
  }

 private:
  static QRect spread(const QRect& from) {
    constexpr int margin = 20;
    const PixelRect screen = CWnd::GetWorkArea(native::toPixels(from.center()));
    const int right = screen.right - from.right() - margin,
              left = from.left() - screen.left - margin;
    QRect wide = right > left ? from.adjusted(0, 0, std::max(right, 0), 0)
                              : from.adjusted(-std::max(left, 0), 0, 0, 0);
    // A list of two rows would stay one, however wide it gets.
    const int room = screen.bottom - screen.top - 2 * margin;
    wide.setHeight(std::max(wide.height(), room * 2 / 3));
    wide.moveTop(std::clamp(wide.top(), screen.top + margin,
                            std::max(screen.top + margin, screen.bottom - margin - wide.height())));
    return wide;
  }

  void closeSoon() {
    QMetaObject::invokeMethod(
        this,
        [this] {
          if (control_) owner_.close();
        },
        Qt::QueuedConnection);
  }

  FlyOut& owner_;
  QPointer<QWidget> control_;
  QPointer<QSplitter> home_;
  int place_;
  QList<int> sizes_;
};

/// It goes with the dialog at the latest.
struct FlyOut::Held {
  QPointer<Frame> frame;
};

FlyOut::FlyOut() : held_(std::make_unique<Held>()) {}

FlyOut::~FlyOut() {
  closed = {};
  close();
}

void FlyOut::open(CWnd& control) {
  QWidget* const widget = native::widgetOf(&control);
  auto* const home = widget ? qobject_cast<QSplitter*>(widget->parentWidget()) : nullptr;
  const native::Window* const dialog = home ? native::Window::of(widget)->owner() : nullptr;
  if (dialog && !isOpen()) held_->frame = new Frame(*this, *widget, *home, dialog->widget());
}

void FlyOut::close() {
  // While it comes back the focus moves, which would close it again.
  Frame* const frame = std::exchange(held_->frame, nullptr);
  if (!frame) return;
  frame->bringBack();
  // A key that closes it is still on its way through the window.
  frame->deleteLater();
  if (closed) closed();
}

bool FlyOut::isOpen() const {
  return !held_->frame.isNull();
}
