#include "windows/native/Canvas.h"

#include <QApplication>
#include <QCoreApplication>
#include <QDialog>
#include <QMdiSubWindow>
#include <QPaintEvent>
#include <QPainter>
#include <QPointer>
#include <QtMath>
#include "windows/MouseActivation.h"

namespace native {

namespace {

/// Window managers hand on the click with which they have activated a window a moment later.
constexpr std::chrono::milliseconds clickAfterActivation{150};

const auto paintAsked = static_cast<QEvent::Type>(QEvent::registerEventType());
const auto showAsked = static_cast<QEvent::Type>(QEvent::registerEventType());

/// While the focus moves, the widget that had it: Qt tells of the change only afterwards.
const QWidget* focusBefore() {
  static QPointer<QWidget> focus;
  static QPointer<QObject> watched;
  if (!watched) {
    watched = qApp;
    QObject::connect(qApp, &QApplication::focusChanged,
                     [](QWidget*, QWidget* now) { focus = now; });
  }
  return focus;
}

bool isInBar(const QWidget* widget) {
  while (widget && !widget->inherits("QToolBar")) widget = widget->parentWidget();
  return widget;
}

bool isOfDocument(const QWidget* widget) {
  while (widget && !qobject_cast<const QMdiSubWindow*>(widget)) widget = widget->parentWidget();
  return widget;
}

bool isTab(const QKeyEvent& event) {
  return event.key() == Qt::Key_Tab || event.key() == Qt::Key_Backtab;
}

}  // namespace

Canvas::Canvas(CWnd* object, QWidget* parent)
    : QWidget(parent),
      Window(*static_cast<QWidget*>(this), object),
      picture_({}, devicePixelRatioF(), surface::Feedback::above) {
  setAttribute(Qt::WA_OpaquePaintEvent);
  setMouseTracking(true);
  focusBefore();
  setFocusPolicy(Qt::StrongFocus);
  picture_.onChange([this] {
    // Showing waits for the end of the turn, so that all that is drawn now comes at once.
    QCoreApplication::postEvent(this, new QEvent(showAsked));
  });
}

void Canvas::invalidate(const PixelRect& rect) {
  const PixelRect visible = rect.intersected({0, 0, width(), height()});
  if (visible.isEmpty()) return;
  invalid_ = invalid_.united(visible);
  if (std::exchange(paintingAsked_, true)) return;
  QCoreApplication::postEvent(this, new QEvent(paintAsked), Qt::LowEventPriority);
}

void Canvas::paintNow() {
  fitPicture();
  if (invalid_.isEmpty() || !isVisible()) return;
  SendMessage(handle(), WM_PAINT);
  invalid_ = {};
}

void Canvas::showChanges() {
  const double scale = picture_.scale();
  QRegion changed;
  for (const PixelRect& part : picture_.takeChanges()) {
    const QPoint first(qFloor(part.left / scale), qFloor(part.top / scale));
    const QPoint last(qCeil(part.right / scale) - 1, qCeil(part.bottom / scale) - 1);
    changed += QRect(first, last);
  }
  update(changed);
}

void Canvas::fitPicture() {
  const double scale = devicePixelRatioF();
  const PixelSize size{qRound(width() * scale), qRound(height() * scale)};
  if (picture_.size() == size && picture_.scale() == scale) return;
  picture_.resize(size, scale);
  invalid_ = {0, 0, width(), height()};
}

bool Canvas::swallows(const QEvent& event) {
  switch (event.type()) {
    case QEvent::FocusIn:
      swallowsClick_ = static_cast<const QFocusEvent&>(event).reason() == Qt::MouseFocusReason &&
                       QGuiApplication::mouseButtons() == Qt::LeftButton &&
                       SendMessage(handle(), WM_MOUSEACTIVATE, isInBar(focusBefore())).number() ==
                           MA_ACTIVATEANDEAT;
      return false;
    case QEvent::WindowDeactivate:
      if (!QApplication::activeWindow()) comingBack_ = QDeadlineTimer::Forever;
      return false;
    case QEvent::WindowActivate:
      if (comingBack_.isForever()) comingBack_.setRemainingTime(clickAfterActivation);
      return false;
    case QEvent::MouseButtonPress:
      if (!std::exchange(comingBack_, QDeadlineTimer(0)).hasExpired() &&
          static_cast<const QMouseEvent&>(event).button() == Qt::LeftButton) {
        swallowsClick_ =
            SendMessage(handle(), WM_MOUSEACTIVATE, true).number() == MA_ACTIVATEANDEAT;
      }
      return swallowsClick_;
    case QEvent::MouseButtonRelease:
      return std::exchange(swallowsClick_, false);
    case QEvent::MouseMove:
      if (static_cast<const QMouseEvent&>(event).buttons() == Qt::NoButton) swallowsClick_ = false;
      return swallowsClick_;
    default:
      return false;
  }
}

bool Canvas::event(QEvent* event) {
  if (event->type() == paintAsked) {
    paintingAsked_ = false;
    paintNow();
    return true;
  }
  if (event->type() == showAsked) {
    showChanges();
    return true;
  }
  if (swallows(*event)) {
    event->accept();
    return true;
  }
  // In a text the tab key writes, in a drawing it leads to the next object, and the focus stays.
  const bool keepsFocus = event->type() == QEvent::KeyPress &&
                          (testAttribute(Qt::WA_InputMethodEnabled) ||
                           (isOfDocument(this) && isTab(static_cast<const QKeyEvent&>(*event))));
  const bool handled = receive(*event, [&] { return keepsFocus || QWidget::event(event); });
  // Input ends here: a parent window has input of its own.
  switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
    case QEvent::KeyRelease:
      event->accept();
      return true;
    case QEvent::KeyPress:
      // But a dialog is left by Enter and Escape, whichever of its controls has the focus.
      if (!qobject_cast<QDialog*>(window())) event->accept();
      return event->isAccepted();
    case QEvent::PaletteChange:
      invalidate({0, 0, width(), height()});
      return handled;
    default:
      return handled;
  }
}

QVariant Canvas::inputMethodQuery(Qt::InputMethodQuery query) const {
  return query == Qt::ImCursorRectangle ? toQt(caret) : QWidget::inputMethodQuery(query);
}

void Canvas::paintEvent(QPaintEvent* event) {
  paintNow();
  const PixelSize size = picture_.size();
  if (size.isEmpty()) return;
  const auto pixels = picture_.pixels();
  // Without opacities Qt copies whole rows; with them it would blend each pixel, in threads of its
  // own.
  QImage image(reinterpret_cast<const uchar*>(pixels.data()), size.width, size.height,
               QImage::Format_RGB32);
  image.setDevicePixelRatio(picture_.scale());
  QPainter painter(this);
  const double scale = picture_.scale();
  for (const QRect& part : event->region()) {
    painter.drawImage(
        part, image,
        QRectF(part.x() * scale, part.y() * scale, part.width() * scale, part.height() * scale));
  }
}

}  // namespace native
