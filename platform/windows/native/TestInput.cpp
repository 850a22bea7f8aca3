/*
 * Turns the calls of a test into Qt events for the widget behind a CWnd. Mouse events and most
 * keys enter at the top-level window, and Qt finds the widget that gets them; composed text and
 * drops are sent to a widget directly. The mouse calls share the buttons that are held and a clock
 * of their own, so a press wants its release, and hold() remembers its modifiers from one call to
 * the next. Before most keys topOf() waits for the focus.
 */
#include "windows/native/TestInput.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QClipboard>
#include <QDropEvent>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QWindow>

#include "windows/Keys.h"
#include "windows/native/MimeData.h"
#include "windows/native/Translate.h"
#include "windows/native/Window.h"

// The entrance that Qt keeps for tests: events from there go the whole way.
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow* window, const QPointF& local, const QPointF& global,
                                      Qt::MouseButtons state, Qt::MouseButton button,
                                      QEvent::Type type, Qt::KeyboardModifiers mods, int timestamp);
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow* window, QEvent::Type type, int key,
                                    Qt::KeyboardModifiers mods, const QString& text = QString(),
                                    bool autorep = false, ushort count = 1);

namespace test_input {

namespace {

// The buttons that are down once the event has happened: press() adds its button before it sends,
// release() takes it away before it sends.
Qt::MouseButtons held;
// Milliseconds of a clock that only the mouse events here move. Qt compares these times to
// recognise a double click.
int now = 1000;

Qt::KeyboardModifiers toQt(Modifiers m) {
  Qt::KeyboardModifiers modifiers;
  modifiers.setFlag(Qt::ControlModifier, m.control);
  modifiers.setFlag(Qt::ShiftModifier, m.shift);
  modifiers.setFlag(Qt::AltModifier, m.alt);
  return modifiers;
}

Qt::MouseButton toQt(Button button) {
  return button == Button::left    ? Qt::LeftButton
         : button == Button::right ? Qt::RightButton
                                   : Qt::MiddleButton;
}

/// The window that gets the keys of a widget. A window manager takes its time to give it the focus;
/// menus and lists that open never get it.
QWindow* topOf(const QWidget& widget) {
  QWindow* const top = widget.window()->windowHandle();
  QElapsedTimer waited;
  waited.start();
  // Only under X11 is there a wait. After three seconds it gives up, and the caller sends its keys
  // even so.
  while (QGuiApplication::platformName() == "xcb" && top && top->isVisible() &&
         top->type() != Qt::Popup && QGuiApplication::focusWindow() != top &&
         !waited.hasExpired(3000)) {
    // The focus arrives as an event, so events must be handled meanwhile; code of the program may
    // run here.
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 10);
  }
  return top;
}

// The point counts from the corner of the widget, but Qt's entrance wants it within the top-level
// window, hence the way over the screen and back.
void mouse(CWnd& window, PixelPoint at, Qt::MouseButton button, QEvent::Type type,
           Modifiers modifiers) {
  QWidget* widget = native::widgetOf(&window);
  if (!widget) return;
  const QPoint global = widget->mapToGlobal(native::toQt(at));
  QWindow* top = widget->window()->windowHandle();
  // Clicks that follow each other at once are not meant as double clicks.
  now += type == QEvent::MouseButtonPress ? 1000 : 10;
  qt_handleMouseEvent(top, widget->window()->mapFromGlobal(global), global, held, button, type,
                      toQt(modifiers), now);
}

/// As on an American keyboard.
int toQtKey(int key, bool shift = false) {
  switch (key) {
    case VK_ESCAPE:
      return Qt::Key_Escape;
    case VK_RETURN:
      return Qt::Key_Return;
    case VK_TAB:
      return Qt::Key_Tab;
    case VK_BACK:
      return Qt::Key_Backspace;
    case VK_DELETE:
      return Qt::Key_Delete;
    case VK_HOME:
      return Qt::Key_Home;
    case VK_END:
      return Qt::Key_End;
    case VK_LEFT:
      return Qt::Key_Left;
    case VK_RIGHT:
      return Qt::Key_Right;
    case VK_UP:
      return Qt::Key_Up;
    case VK_DOWN:
      return Qt::Key_Down;
    case VK_PRIOR:
      return Qt::Key_PageUp;
    case VK_NEXT:
      return Qt::Key_PageDown;
    case VK_OEM_1:
      // Qt's codes name the sign and not the key, so Shift leads to another code.
      return shift ? Qt::Key_Colon : Qt::Key_Semicolon;
    case VK_OEM_7:
      return shift ? Qt::Key_QuoteDbl : Qt::Key_Apostrophe;
    case VK_OEM_COMMA:
      return shift ? Qt::Key_Less : Qt::Key_Comma;
    case VK_SPACE:
      return Qt::Key_Space;
    default:
      // Function keys keep their distance from the first: VK_F3 lies two after VK_F1 and becomes
      // Key_F1 + 2. Letters and digits have the same codes on both sides and pass as they are.
      return key >= VK_F1 && key <= VK_F12 ? Qt::Key_F1 + (key - VK_F1) : key;
  }
}

}  // namespace

void key(CWnd& window, int key, Modifiers modifiers) {
  const QWidget* widget = native::widgetOf(&window);
  if (!widget) return;
  QWindow* top = topOf(*widget);
  const bool isLetter = key >= 'A' && key <= 'Z';
  // Edit fields insert the text of the event, not its code. Only letters and digits get one here:
  // 'A' brings "a", or "A" with Shift. For other signs there is type().
  QString text = isLetter || (key >= '0' && key <= '9') ? QString(QChar(key)) : QString();
  if (isLetter && !modifiers.shift) text = text.toLower();
  // With Ctrl or Alt the key is a command and must not insert its letter.
  if (modifiers.control || modifiers.alt) text.clear();
  const int code = toQtKey(key, modifiers.shift);
  qt_handleKeyEvent(top, QEvent::KeyPress, code, toQt(modifiers), text);
  qt_handleKeyEvent(top, QEvent::KeyRelease, code, toQt(modifiers), text);
}

void awaitFocus() {
  if (const QWidget* dialog = QApplication::activeModalWidget()) topOf(*dialog);
}

void repeat(CWnd& window, int key) {
  const QWidget* widget = native::widgetOf(&window);
  // The last argument marks the press as an automatic repeat. No release follows, since the key
  // stays down.
  if (widget) qt_handleKeyEvent(topOf(*widget), QEvent::KeyPress, toQtKey(key), {}, {}, true);
}

void hold(CWnd& window, int key, bool down) {
  const QWidget* widget = native::widgetOf(&window);
  if (!widget) return;
  const int code = key == VK_CONTROL                     ? Qt::Key_Control
                   : key == VK_SHIFT || key == VK_RSHIFT ? Qt::Key_Shift
                                                         : toQtKey(key);
  // Events tell which modifiers were held before them.
  static Qt::KeyboardModifiers before;
  // Qt has one code for both Shift keys; the native symbol is what tells the right one.
  QKeyEvent event(down ? QEvent::KeyPress : QEvent::KeyRelease, code, before, 0,
                  key == VK_RSHIFT ? native::symbolOfRightShift : 0, 0);
  // Changed only after the event was built: the press of Ctrl itself comes without the Ctrl
  // modifier, its release with it.
  if (code == Qt::Key_Control) before.setFlag(Qt::ControlModifier, down);
  if (code == Qt::Key_Shift) before.setFlag(Qt::ShiftModifier, down);
  // Qt's entrance takes no native symbol, so a modifier key goes to the window as the event built
  // above, and so does any key while a modifier is held.
  if (before || code == Qt::Key_Control || code == Qt::Key_Shift) {
    QCoreApplication::sendEvent(widget->window()->windowHandle(), &event);
  } else {
    qt_handleKeyEvent(widget->window()->windowHandle(), event.type(), code, {});
  }
}

void postKey(CWnd& window, int key) {
  const QWidget* widget = native::widgetOf(&window);
  if (!widget) return;
  // The queue owns the event from here on and deletes it once it is delivered, so it has to come
  // from new.
  QCoreApplication::postEvent(widget->window()->windowHandle(),
                              new QKeyEvent(QEvent::KeyPress, toQtKey(key), Qt::NoModifier));
}

CWnd* modalDialog() {
  const native::Window* dialog = native::Window::of(QApplication::activeModalWidget());
  return dialog ? CWnd::FromHandle(dialog->handle()) : nullptr;
}

bool keyInDialog(int key, Modifiers modifiers) {
  const QWidget* dialog = QApplication::activeModalWidget();
  if (!dialog) return false;
  QWindow* const top = topOf(*dialog);
  // No text goes along, so this serves keys like Enter and Escape, not typing.
  qt_handleKeyEvent(top, QEvent::KeyPress, toQtKey(key), toQt(modifiers));
  qt_handleKeyEvent(top, QEvent::KeyRelease, toQtKey(key), toQt(modifiers));
  return true;
}

void type(CWnd& window, std::string_view text) {
  const QWidget* widget = native::widgetOf(&window);
  if (!widget) return;
  QWindow* top = topOf(*widget);
  for (const QChar character : native::toQt(text)) {
    // Qt's codes for letters are those of the capitals, while the text keeps its case: "a" goes as
    // code 65 with the text "a".
    qt_handleKeyEvent(top, QEvent::KeyPress, character.toUpper().unicode(), {}, character);
    qt_handleKeyEvent(top, QEvent::KeyRelease, character.toUpper().unicode(), {}, character);
  }
}

void compose(CWnd& window, std::string_view finished, std::string_view unfinished) {
  QWidget* widget = native::widgetOf(&window);
  if (!widget) return;
  // The unfinished words are only shown at the cursor and are replaced by the next event; the
  // commit string enters the text for good.
  QInputMethodEvent event(native::toQt(unfinished), {});
  event.setCommitString(native::toQt(finished));
  QApplication::sendEvent(widget, &event);
}

void press(CWnd& window, PixelPoint at, Button button, Modifiers modifiers) {
  held.setFlag(toQt(button), true);
  mouse(window, at, toQt(button), QEvent::MouseButtonPress, modifiers);
}

void move(CWnd& window, PixelPoint to, Modifiers modifiers) {
  mouse(window, to, Qt::NoButton, QEvent::MouseMove, modifiers);
}

void release(CWnd& window, PixelPoint at, Button button, Modifiers modifiers) {
  held.setFlag(toQt(button), false);
  mouse(window, at, toQt(button), QEvent::MouseButtonRelease, modifiers);
}

void click(CWnd& window, PixelPoint at, Button button, Modifiers modifiers) {
  press(window, at, button, modifiers);
  release(window, at, button, modifiers);
}

void leaveProgram() {
  // The active window loses its activation, and the widget in it the focus.
  QApplication::setActiveWindow(nullptr);
}

void doubleClick(CWnd& window, PixelPoint at) {
  click(window, at);
  // From 1000 on, the first press comes at 2000 and its release at 2010. Set back to 1110, the
  // clock puts the second press at 2110, only 110 after the first and not 1010.
  now -= 900;
  click(window, at);
}

unsigned drop(CWnd& window, PixelPoint at, Modifiers modifiers, Button button) {
  QWidget* widget = native::widgetOf(&window);
  if (!widget) return DROPEFFECT_NONE;
  // Scroll areas get their drops through the viewport, so the events go there and the point is
  // converted to its coordinates.
  if (auto* area = qobject_cast<QAbstractScrollArea*>(widget)) widget = area->viewport();
  const QMimeData* data = QGuiApplication::clipboard()->mimeData();
  const Qt::DropActions actions = Qt::CopyAction | Qt::MoveAction | Qt::LinkAction;
  const QPoint place = widget->mapFrom(native::widgetOf(&window), native::toQt(at));
  const auto keys = toQt(modifiers);
  QDragEnterEvent enter(place, actions, data, toQt(button), keys);
  QApplication::sendEvent(widget, &enter);
  QDragMoveEvent over(place, actions, data, toQt(button), keys);
  // These events start out ignored, so a widget that says nothing refuses. A refusal of either one
  // ends with a leave event, on which the widget can take back what it showed for the drag.
  if (enter.isAccepted()) QApplication::sendEvent(widget, &over);
  if (!enter.isAccepted() || !over.isAccepted()) {
    QDragLeaveEvent leave;
    QApplication::sendEvent(widget, &leave);
    return DROPEFFECT_NONE;
  }
  QDropEvent event(place, actions, data, toQt(button), keys);
  QApplication::sendEvent(widget, &event);
  // The answer is the action the widget settled on, which need not be the one that was proposed.
  return event.isAccepted() ? native::toEffect(event.dropAction()) : DROPEFFECT_NONE;
}

std::uint32_t colourAt(CWnd& window, PixelPoint at) {
  QWidget* widget = native::widgetOf(&window);
  // The widget paints itself into a picture, so other windows on top of it do not matter. Without
  // a widget the answer is 0.
  return widget ? widget->grab(QRect(at.x, at.y, 1, 1)).toImage().pixel(0, 0) : 0;
}

bool savePicture(CWnd& window, const std::string& path) {
  QWidget* widget = native::widgetOf(&window);
  // The ending of the path decides the format. False also when the file cannot be written.
  return widget && widget->grab().save(QString::fromStdString(path));
}

}  // namespace test_input
