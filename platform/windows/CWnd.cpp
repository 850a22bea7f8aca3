/*
 * Carries the calls of a window object over to a Qt widget, which it reaches through native_.
 * Messages come in through WindowProc, which chooses between OnCommand, OnNotify, the message map
 * and DefWindowProc, while current_ keeps the message in hand for Default(). Handlers may end the
 * window and delete the object, so code that goes on after them looks the handle up again before
 * it touches a member. Without a widget, calls such as SetFocus do nothing and questions such as
 * GetWindowRect get an empty answer.
 */
#include "windows/CWnd.h"

#include <QApplication>
#include <QCursor>
#include <QInputMethod>
#include <QPlainTextEdit>
#include <QPointer>
#include <QScreen>
#include <QWindow>

#include "windows/CWinApp.h"
#include "windows/HeldButtons.h"
#include "windows/Keys.h"
#include "windows/native/Canvas.h"
#include "windows/native/Cursors.h"
#include "windows/native/DocumentWindow.h"
#include "windows/native/ToolTips.h"
#include "windows/native/Window.h"

using native::toPixels;
using native::toQt;
using native::widgetOf;

namespace {

CWnd* objectAround(const QWidget* widget) {
  native::Window* window = native::Window::around(widget);
  return window ? CWnd::FromHandle(window->handle()) : nullptr;
}

// The one widget that has captured the mouse. The QPointer becomes null by itself when the widget
// is deleted, so no dead widget is released later.
QPointer<QWidget>& captured() {
  static QPointer<QWidget> widget;
  return widget;
}

/// Buttons, labels and edit fields show their text; other windows have it as their title.
const char* textProperty(const QWidget& widget) {
  // The first property that the widget's class has wins. A QComboBox has no "text" or "plainText"
  // and is read by "currentText"; a plain QWidget has none of the four and falls back to
  // "windowTitle".
  for (const char* name : {"text", "plainText", "currentText", "title"}) {
    if (widget.metaObject()->indexOfProperty(name) >= 0) return name;
  }
  return "windowTitle";
}

/// Null for windows that are no drawing's among others.
native::DocumentWindow* documentWindowAround(const QWidget& widget) {
  return dynamic_cast<native::DocumentWindow*>(widget.parentWidget());
}

}  // namespace

CWnd::CWnd() = default;

CWnd::~CWnd() {
  // In a destructor the overrides of derived classes are out of reach, so the base version is
  // named outright.
  if (native_) CWnd::DestroyWindow();
}

CWnd* CWnd::FromHandle(HWND handle) {
  native::Window* window = native::Window::find(handle);
  return window ? &window->objectOrNew() : nullptr;
}

void CWnd::attach(native::Window& window) {
  native_ = &window;
  m_hWnd = window.handle();
}

bool CWnd::Create(CWnd* parent, const PixelRect& rect, int id, std::uint32_t style) {
  CREATESTRUCT create;
  create.parent = parent;
  create.rect = rect;
  create.id = id;
  create.style = style;
  return CreateEx(std::move(create));
}

bool CWnd::CreateEx(CREATESTRUCT create) {
  if (!PreCreateWindow(create)) return false;
  // Read only now, because PreCreateWindow gets the structure by reference and may change the
  // style.
  style_ = create.style;
  // The widget belongs to its parent, or to itself: end() and deleteLater() remove it.
  native::Window* const made = makeNative(create).release();
  if (!made) return false;
  QWidget& widget = made->widget();
  // Changing the flags of a widget hides it, so this has to come before it is shown.
  if (create.style & WS_POPUP) widget.setWindowFlags(Qt::Tool | Qt::FramelessWindowHint);
  widget.setProperty("controlId", create.id);
  if (!create.title.empty()) widget.setWindowTitle(toQt(create.title));
  if (!create.rect.isEmpty()) widget.setGeometry(toQt(create.rect));
  // Kept in a local: once a handler of WM_CREATE has ended the window, this object may be deleted,
  // and only the handle can still be looked up.
  const HWND handle = m_hWnd;
  // An answer of -1 refuses the window. The handler may also have ended it already, and then
  // DestroyWindow must not be called on an object that may be gone.
  if (SendMessage(WM_CREATE, {}, Parameter::lent(create)).number() == -1) {
    if (native::Window::find(handle)) DestroyWindow();
    return false;
  }
  if (!native::Window::find(handle)) return false;
  // One that is not hidden comes into sight together with its parent.
  if (style_ & (WS_VISIBLE | WS_CHILD)) widget.setVisible(style_ & WS_VISIBLE);
  // Showing delivers events at once, and their handlers too may have ended the window.
  return bool(native::Window::find(handle));
}

// The canvas goes into the parent's client() widget, the same one that GetClientRect measures and
// ClientToScreen maps from, so places of children and client coordinates agree.
std::unique_ptr<native::Window> CWnd::makeNative(const CREATESTRUCT& create) {
  QWidget* parent = create.parent && create.parent->nativeWindow()
                        ? &create.parent->nativeWindow()->client()
                        : nullptr;
  return std::make_unique<native::Canvas>(this, parent);
}

bool CWnd::PreCreateWindow(CREATESTRUCT&) {
  return true;
}

// False when there is no window to end. The widget is fetched first, and after end() no member is
// used, because views and frames delete themselves in PostNcDestroy. deleteLater() keeps the
// widget until control is back in the event loop, as its own event may still be in progress.
bool CWnd::DestroyWindow() {
  if (!native_) return false;
  QWidget& widget = native_->widget();
  native_->end();
  widget.hide();
  widget.deleteLater();
  return true;
}

LRESULT CWnd::SendMessage(UINT message, WPARAM wParam, LPARAM lParam) {
  return ::SendMessage(m_hWnd, message, std::move(wParam), std::move(lParam));
}

void CWnd::PostMessage(UINT message, WPARAM wParam, LPARAM lParam) {
  ::PostMessage(m_hWnd, message, std::move(wParam), std::move(lParam));
}

LRESULT CWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  const HWND handle = m_hWnd;
  const MSG received{handle, message, wParam, lParam};
  // Handlers may send further messages to the same object. Putting the outer one back afterwards
  // lets a Default() that follows in the outer handler find its own message again.
  const MSG* const outer = std::exchange(current_, &received);
  LRESULT answer;
  // WM_COMMAND and WM_NOTIFY are settled before the map is searched for messages, so an entry for
  // either message as such is not reached from here.
  if (message == WM_COMMAND) {
    answer = OnCommand(wParam, lParam);
  } else if (message == WM_NOTIFY) {
    answer = OnNotify(wParam, lParam);
  } else if (const auto* handler = GetMessageMap().findMessage(message)) {
    answer = (*handler)(*this, wParam, lParam);
  } else {
    answer = DefWindowProc(message, wParam, lParam);
  }
  // A handler may end the window, and with it this object.
  if (native::Window::find(handle)) current_ = outer;
  return answer;
}

const MessageMap& CWnd::GetMessageMap() const {
  return CCmdTarget::GetMessageMap();
}

LRESULT CWnd::DefWindowProc(UINT message, WPARAM, LPARAM) {
  if (message == WM_CLOSE) {
    // This may delete the object, so the return that follows reads no member.
    DestroyWindow();
    return 0;
  }
  return native_ ? native_->runDefault() : 0;
}

// Gives the message in hand its usual treatment, with the parameters as they arrived even if the
// handler has changed its copies. Outside of a message it answers 0.
LRESULT CWnd::Default() {
  if (!current_) return 0;
  const MSG message = *current_;
  return DefWindowProc(message.message, message.wParam, message.lParam);
}

bool CWnd::OnCommand(WPARAM wParam, LPARAM) {
  // The low part is the command's id and the high part its code. A command takes the whole route
  // of OnCmdMsg, while a notification in OnNotify is looked up in this window's map only.
  return OnCmdMsg(static_cast<UINT>(wParam.low()), wParam.high());
}

LRESULT CWnd::OnNotify(WPARAM wParam, LPARAM lParam) {
  const auto* handler = GetMessageMap().findNotify(static_cast<UINT>(wParam.low()), wParam.high());
  return handler ? (*handler)(*this, wParam, lParam) : LRESULT();
}

bool CWnd::PreTranslateMessage(MSG&) {
  return false;
}

void CWnd::SetTimer(int id, int milliseconds) {
  if (native_) native_->startTimer(id, milliseconds);
}

bool CWnd::KillTimer(int id) {
  return native_ && native_->stopTimer(id);
}

void CWnd::SetWindowText(const std::string& text) {
  if (QWidget* widget = widgetOf(this)) widget->setProperty(textProperty(*widget), toQt(text));
}

std::string CWnd::GetWindowText() const {
  const QWidget* widget = widgetOf(this);
  if (const auto* const field = qobject_cast<const QPlainTextEdit*>(widget)) {
    // Its property has usual blanks where lines may not break.
    QString text = field->document()->toRawText();
    // Raw text ends paragraphs with U+2029 and breaks lines within them with U+2028; both become
    // '\n', so callers see one kind of line end.
    text.replace(QChar::ParagraphSeparator, '\n').replace(QChar::LineSeparator, '\n');
    return text.toStdString();
  }
  return widget ? widget->property(textProperty(*widget)).toString().toStdString() : std::string();
}

void CWnd::SetToolTip(const std::string& text) {
  if (QWidget* widget = widgetOf(this)) widget->setToolTip(native::toToolTip(text));
}

void CWnd::EnableToolTips(bool on) {
  native::enableToolTips(on);
}

PixelRect CWnd::GetClientRect() const {
  const QWidget* widget = native_ ? &native_->client() : nullptr;
  return widget ? PixelRect{0, 0, widget->width(), widget->height()} : PixelRect{};
}

PixelRect CWnd::GetWindowRect() const {
  const QWidget* widget = widgetOf(this);
  if (!widget) return {};
  // Qt gives the geometry of a top-level window in screen coordinates, without the system's
  // border. That of a child counts from its parent, so its corner has to be mapped to the screen.
  if (widget->isWindow()) return toPixels(widget->geometry());
  return toPixels(QRect(widget->mapToGlobal(QPoint(0, 0)), widget->size()));
}

// For a maximised top-level window this is the place it returns to, not the one it fills now. A
// document's window is asked through the DocumentWindow around it, where MoveWindow also sets its
// place.
PixelRect CWnd::GetNormalRect() const {
  const QWidget* widget = widgetOf(this);
  if (!widget) return {};
  if (const auto* around = documentWindowAround(*widget)) return toPixels(around->normalPlace());
  return toPixels(widget->isWindow() ? widget->normalGeometry() : widget->geometry());
}

surface::Surface* CWnd::GetPicture() const {
  auto* canvas = dynamic_cast<native::Canvas*>(native_);
  return canvas ? &canvas->picture() : nullptr;
}

double CWnd::GetScale() const {
  const QWidget* widget = widgetOf(this);
  // Physical pixels for each of Qt's units: at 1.5, a width of 100 covers 150 pixels.
  return widget ? widget->devicePixelRatioF() : 1;
}

PixelRect CWnd::GetWorkArea(PixelPoint around) {
  const QScreen* screen = QGuiApplication::screenAt(toQt(around));
  // A point can lie on no screen at all, such as a stored place on a monitor that is no longer
  // connected; the main screen then serves.
  if (!screen) screen = QGuiApplication::primaryScreen();
  return screen ? toPixels(screen->availableGeometry()) : PixelRect{};
}

PixelRect CWnd::onScreen(PixelRect window) {
  // The top left corner alone decides which screen counts.
  const PixelRect screen = GetWorkArea({window.left, window.top});
  // Shrinking comes first because std::clamp needs a lower bound that is not above the upper. On a
  // screen from 0 to 1920, a window 400 wide at 1800 moves to 1520 and ends at 1920; one 2500 wide
  // is cut to 1920 and starts at 0.
  const int width = std::min(window.width(), screen.width());
  const int height = std::min(window.height(), screen.height());
  const int left = std::clamp(window.left, screen.left, screen.right - width);
  const int top = std::clamp(window.top, screen.top, screen.bottom - height);
  return {left, top, left + width, top + height};
}

PixelPoint CWnd::ScreenToClient(PixelPoint point) const {
  return native_ ? toPixels(native_->client().mapFromGlobal(toQt(point))) : point;
}

PixelPoint CWnd::ClientToScreen(PixelPoint point) const {
  return native_ ? toPixels(native_->client().mapToGlobal(toQt(point))) : point;
}

void CWnd::MoveWindow(const PixelRect& rect) {
  QWidget* const widget = widgetOf(this);
  if (!widget) return;
  auto* const around = documentWindowAround(*widget);
  around ? around->setNormalPlace(toQt(rect)) : widget->setGeometry(toQt(rect));
}

void CWnd::CenterWindow(CWnd* over) {
  QWidget* widget = widgetOf(this);
  if (!widget) return;
  // Without a window to be over, the parent is used. Of either, the whole top-level window counts,
  // and without any the free area of the screen.
  const QWidget* other = over ? widgetOf(over) : widget->parentWidget();
  // The centre of widget->rect() depends on the size, which must therefore be settled before the
  // move. In an area of 1920 by 1080 from (0, 0) the centre is (959, 539); a widget of 400 by 300
  // has its own at (199, 149) and so goes to (760, 390).
  native::giveSize(*widget);
  const QRect area = other ? other->window()->geometry() : widget->screen()->availableGeometry();
  widget->move(area.center() - widget->rect().center());
}

bool CWnd::ShowWindow(int how) {
  QWidget* widget = widgetOf(this);
  if (!widget) return false;
  // The answer tells whether the window was visible before the call, not whether the call worked.
  const bool wasVisible = widget->isVisible();
  switch (how) {
    case SW_HIDE:
      widget->hide();
      break;
    case SW_SHOWMINIMIZED:
      widget->showMinimized();
      break;
    case SW_SHOWMAXIMIZED:
      widget->showMaximized();
      break;
    case SW_SHOWFULLSCREEN:
      // New flags hide the widget, so they are set before showFullScreen().
      widget->setWindowFlags(Qt::Window | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
      // Not every window manager knows of full screens.
      widget->setGeometry(widget->screen()->geometry());
      widget->showFullScreen();
      widget->activateWindow();
      break;
    case SW_SHOWNORMAL:
    case SW_RESTORE:
      widget->showNormal();
      break;
    case SW_SHOWNOACTIVATE:
      // The showing itself is shared with the default case, but only SW_SHOW takes the keyboard
      // back there.
      widget->setAttribute(Qt::WA_ShowWithoutActivating);
      [[fallthrough]];
    default:
      widget->show();
      // Hidden for a moment, the window is still the one in use for the system, and nothing would
      // bring the keyboard back.
      if (how == SW_SHOW && widget->isWindow() && !QApplication::activeWindow() &&
          QGuiApplication::focusWindow() == widget->windowHandle())
        QApplication::setActiveWindow(widget);
  }
  return wasVisible;
}

bool CWnd::IsWindowVisible() const {
  return widgetOf(this) && widgetOf(this)->isVisible();
}

bool CWnd::EnableWindow(bool on) {
  if (!native_) return false;
  QWidget& widget = native_->widget();
  const bool wasEnabled = IsWindowEnabled();
  // Disabling a widget in Qt disables all its children too. A window of its own gets a flag
  // instead, which leaves the state of its controls alone.
  if (widget.isWindow()) {
    native_->takesInput = on;
  } else {
    widget.setEnabled(on);
  }
  if (wasEnabled != on) SendMessage(WM_ENABLE, on);
  // True when the window was disabled before, whatever was asked for now.
  return !wasEnabled;
}

bool CWnd::IsWindowEnabled() const {
  // Both ways of disabling count. Qt's isEnabled() is also false while a parent is disabled.
  return native_ && native_->takesInput && native_->widget().isEnabled();
}

bool CWnd::IsIconic() const {
  return widgetOf(this) && widgetOf(this)->isMinimized();
}
bool CWnd::IsZoomed() const {
  return widgetOf(this) && widgetOf(this)->isMaximized();
}

void CWnd::BringWindowToTop() {
  if (QWidget* widget = widgetOf(this)) widget->raise();
}

void CWnd::SetActiveWindow() {
  if (QWidget* widget = widgetOf(this)) widget->activateWindow();
}

void CWnd::SetFocus() {
  if (QWidget* widget = widgetOf(this)) widget->setFocus(Qt::OtherFocusReason);
}

bool CWnd::HasFocus() const {
  return native_ && GetFocus() == this;
}

CWnd* CWnd::GetFocus() {
  return objectAround(QApplication::focusWidget());
}

void CWnd::SetCapture() {
  QWidget* widget = widgetOf(this);
  // Capturing again for the same widget changes nothing, and so sends no WM_CAPTURECHANGED.
  if (!widget || captured() == widget) return;
  ReleaseCapture();
  captured() = widget;
  widget->grabMouse();
}

void CWnd::ReleaseCapture() {
  // A copy, since captured() is a reference and is cleared before the message goes out. A handler
  // of WM_CAPTURECHANGED that calls ReleaseCapture again then finds nothing to release and does
  // not start a loop.
  const QPointer<QWidget> old = captured();
  if (!old) return;
  captured() = nullptr;
  old->releaseMouse();
  if (const native::Window* window = native::Window::of(old)) {
    ::SendMessage(window->handle(), WM_CAPTURECHANGED);
  }
}

CWnd* CWnd::GetCapture() {
  return captured() ? objectAround(captured()) : nullptr;
}

void CWnd::SetCursor(Cursor cursor) {
  if (QWidget* widget = widgetOf(this)) native::showCursor(*widget, cursor);
}

void CWnd::TakeText(bool on) {
  QWidget* widget = widgetOf(this);
  if (!widget) return;
  widget->setAttribute(Qt::WA_InputMethodEnabled, on);
  // The input method has to ask a widget that already has the keyboard again, or it would go on
  // with the old setting.
  if (widget->hasFocus()) QGuiApplication::inputMethod()->update(Qt::ImQueryAll);
}

void CWnd::SetCaretPlace(const PixelRect& caret) {
  auto* canvas = dynamic_cast<native::Canvas*>(native_);
  if (!canvas || canvas->caret == caret) return;
  canvas->caret = caret;
  // The input method follows the caret of the widget with the focus. For another canvas the place
  // is only remembered.
  if (canvas->hasFocus()) QGuiApplication::inputMethod()->update(Qt::ImCursorRectangle);
}

void CWnd::EndComposition() {
  // Text still being composed is taken over, not dropped. The input method serves whichever widget
  // has the focus, so without the test another window's text would be committed.
  if (HasFocus()) QGuiApplication::inputMethod()->commit();
}

bool CWnd::IsMouseOver() const {
  return widgetOf(this) && widgetOf(this)->underMouse();
}

CWnd* CWnd::WindowFromPoint(PixelPoint point) {
  return objectAround(QApplication::widgetAt(toQt(point)));
}

PixelPoint CWnd::GetCursorPos() {
  return toPixels(QCursor::pos());
}

CWnd* CWnd::GetParent() const {
  native::Window* owner = native_ ? native_->owner() : nullptr;
  return owner ? &owner->objectOrNew() : nullptr;
}

CWnd* CWnd::GetTopLevelParent() const {
  const QWidget* widget = widgetOf(this);
  return widget ? objectAround(widget->window()) : nullptr;
}

int CWnd::GetDlgCtrlID() const {
  const QWidget* widget = widgetOf(this);
  // The property is set by CreateEx. A widget without it gives an empty QVariant, which converts
  // to 0.
  return widget ? widget->property("controlId").toInt() : 0;
}

CWnd* CWnd::GetDlgItem(int id) const {
  native::Window* control = native_ ? native_->control(id) : nullptr;
  return control ? &control->objectOrNew() : nullptr;
}

bool CWnd::SubclassDlgItem(int id, CWnd& parent) {
  native::Window* control = parent.native_ ? parent.native_->control(id) : nullptr;
  // An object stands for one window at a time, so one that already has a window is refused, as is
  // an id that the parent does not have.
  if (!control || native_) return false;
  control->setObject(*this);
  return true;
}

void CWnd::Invalidate() {
  InvalidateRect(GetClientRect());
}

void CWnd::InvalidateRect(const PixelRect& rect) {
  if (native_) native_->invalidate(rect);
}

void CWnd::UpdateWindow() {
  if (native_) native_->paintNow();
}

bool isButtonHeld() {
  // The state as of the mouse events that Qt has processed so far, not of the device at this
  // moment.
  return QGuiApplication::mouseButtons() != Qt::NoButton;
}

bool isKeyDown(int key) {
  switch (key) {
    case VK_SHIFT:
      return native::isModifierDown(Qt::ShiftModifier);
    case VK_CONTROL:
      return native::isModifierDown(Qt::ControlModifier);
    // VK_MENU is the Alt key.
    case VK_MENU:
      return native::isModifierDown(Qt::AltModifier);
    default:
      return native::isPlainKeyDown(key);
  }
}
