/*
 * Turns one Qt event into the list of window messages that stands for it, without sending them.
 * translate picks by the type of the event and leaves keys and input methods to helpers, since
 * these can give several messages, whose order counts. An empty list means that the event has no
 * message here. canBeKept sorts the event types for the caller, who must know whether Qt still has
 * to handle an event after its messages were sent.
 */
#include "windows/native/Translate.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QResizeEvent>
#include <QTextFormat>
#include <QWheelEvent>
#include <QWidget>

#include "windows/Keys.h"
#include "windows/native/Window.h"

namespace native {

namespace {

// Relies on the numbering of the button messages, where release and double click follow the press:
// the right button gives WM_RBUTTONDOWN, its release that plus 1, WM_RBUTTONUP, and its double
// click that plus 2. Other buttons give 0, for no message.
UINT mouseMessage(const QMouseEvent& event) {
  if (event.type() == QEvent::MouseMove) return WM_MOUSEMOVE;
  const UINT first = event.button() == Qt::LeftButton     ? WM_LBUTTONDOWN
                     : event.button() == Qt::RightButton  ? WM_RBUTTONDOWN
                     : event.button() == Qt::MiddleButton ? WM_MBUTTONDOWN
                                                          : 0;
  if (first == 0) return 0;
  if (event.type() == QEvent::MouseButtonRelease) return first + 1;
  return event.type() == QEvent::MouseButtonDblClick ? first + 2 : first;
}

// A press of A gives WM_KEYDOWN with the code of the key and then WM_CHAR with the letter; its
// release gives WM_KEYUP alone. A key without a code still sends its characters.
std::vector<Translated> translateKey(const QKeyEvent& event) {
  const bool down = event.type() == QEvent::KeyPress;
  // Alt together with Control counts as an ordinary key, so characters typed with both still
  // arrive as WM_CHAR.
  const bool system =
      event.modifiers() & Qt::AltModifier && !(event.modifiers() & Qt::ControlModifier);
  const UINT message =
      system ? (down ? WM_SYSKEYDOWN : WM_SYSKEYUP) : (down ? WM_KEYDOWN : WM_KEYUP);
  std::vector<Translated> messages;
  if (const int code = keyCode(event)) {
    messages.push_back({message, code, Parameter(event.count(), event.isAutoRepeat())});
  }
  if (down && !system) {
    // Whole code points, so a character that takes two units in UTF-16 is one message and not two
    // halves.
    for (const uint character : event.text().toUcs4()) {
      messages.push_back({WM_CHAR, character, Parameter(event.count(), event.isAutoRepeat())});
    }
  }
  return messages;
}

/// The characters of the unfinished words that the input method is working on, or twice the place
/// of its caret.
Parameter focusOf(const QInputMethodEvent& event) {
  const QString words = event.preeditString();
  // Qt counts in UTF-16 units, the message in characters: after one emoji of two units, place 2
  // becomes 1.
  const auto placeOf = [&](qsizetype units) { return int(words.left(units).toUcs4().size()); };
  // Without a cursor attribute the caret stands at the end of the words.
  int caret = placeOf(words.size());
  for (const QInputMethodEvent::Attribute& each : event.attributes()) {
    if (each.type == QInputMethodEvent::Cursor) caret = placeOf(each.start);
    // A stretch with a background is the part being converted. It wins over the caret, wherever
    // that comes in the list.
    if (each.type == QInputMethodEvent::TextFormat && each.length > 0 &&
        each.value.value<QTextFormat>().hasProperty(QTextFormat::BackgroundBrush)) {
      return {placeOf(each.start), placeOf(each.start + each.length)};
    }
  }
  return {caret, caret};
}

// What is finished comes first, as if typed, and then what is still open. The second message is
// sent even when no unfinished words are left, so that the window can take away those it showed
// before.
std::vector<Translated> translateComposition(const QInputMethodEvent& event) {
  std::vector<Translated> messages;
  for (const uint character : event.commitString().toUcs4()) {
    messages.push_back({WM_CHAR, character, Parameter(1, 0)});
  }
  messages.push_back({WM_IME_COMPOSITION.number,
                      Parameter::given(Composition{event.preeditString().toStdString()}),
                      focusOf(event)});
  return messages;
}

int sizeKind(const QWidget& widget) {
  if (widget.isMinimized()) return SIZE_MINIMIZED;
  return widget.isMaximized() ? SIZE_MAXIMIZED : SIZE_RESTORED;
}

Parameter sizeOf(const QWidget& widget) {
  return {widget.width(), widget.height()};
}

}  // namespace

// The flags add up: the left button with Shift gives MK_LBUTTON | MK_SHIFT.
UINT heldKeys(Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers) {
  UINT keys = 0;
  if (buttons & Qt::LeftButton) keys |= MK_LBUTTON;
  if (buttons & Qt::RightButton) keys |= MK_RBUTTON;
  if (buttons & Qt::MiddleButton) keys |= MK_MBUTTON;
  if (modifiers & Qt::ShiftModifier) keys |= MK_SHIFT;
  if (modifiers & Qt::ControlModifier) keys |= MK_CONTROL;
  if (modifiers & Qt::AltModifier) keys |= MK_ALT;
  return keys;
}

// Qt names the symbol that a key produced, Windows the key itself, so several symbols can lead to
// one code. Gives 0 for a key that has no code here, and translateKey then sends no key message.
int keyCode(const QKeyEvent& event) {
  const int key = event.key();
  // Letters and digits have the same numbers on both sides, those of their ASCII characters.
  if ((key >= Qt::Key_A && key <= Qt::Key_Z) || (key >= Qt::Key_0 && key <= Qt::Key_9)) return key;
  // Both sides number these keys in a row: F5 is 4 after F1 in either.
  if (key >= Qt::Key_F1 && key <= Qt::Key_F24) return VK_F1 + (key - Qt::Key_F1);
  switch (key) {
    case Qt::Key_Backspace:
      return VK_BACK;
    case Qt::Key_Tab:
    // Qt's name for Tab with Shift; a handler tells them apart by the state of Shift.
    case Qt::Key_Backtab:
      return VK_TAB;
    case Qt::Key_Return:
    case Qt::Key_Enter:
      return VK_RETURN;
    case Qt::Key_Shift:
      return VK_SHIFT;
    case Qt::Key_Control:
      return VK_CONTROL;
    case Qt::Key_Alt:
      return VK_MENU;
    case Qt::Key_Pause:
      return VK_PAUSE;
    case Qt::Key_CapsLock:
      return VK_CAPITAL;
    // Nobody handles these two, but a message lets the status bar look at them.
    case Qt::Key_NumLock:
      return 0x90;
    case Qt::Key_ScrollLock:
      return 0x91;
    case Qt::Key_Escape:
      return VK_ESCAPE;
    case Qt::Key_Space:
      return VK_SPACE;
    case Qt::Key_PageUp:
      return VK_PRIOR;
    case Qt::Key_PageDown:
      return VK_NEXT;
    case Qt::Key_End:
      return VK_END;
    case Qt::Key_Home:
      return VK_HOME;
    case Qt::Key_Left:
      return VK_LEFT;
    case Qt::Key_Up:
      return VK_UP;
    case Qt::Key_Right:
      return VK_RIGHT;
    case Qt::Key_Down:
      return VK_DOWN;
    case Qt::Key_Insert:
      return VK_INSERT;
    case Qt::Key_Delete:
      return VK_DELETE;
    case Qt::Key_Menu:
      return VK_APPS;
    case Qt::Key_Asterisk:
      return VK_MULTIPLY;
    case Qt::Key_Slash:
      return VK_DIVIDE;
    case Qt::Key_Plus:
    case Qt::Key_Equal:
      // The same symbol has two keys, and just the keypad modifier tells which one was pressed.
      return event.modifiers() & Qt::KeypadModifier ? VK_ADD : VK_OEM_PLUS;
    case Qt::Key_Minus:
      return event.modifiers() & Qt::KeypadModifier ? VK_SUBTRACT : VK_OEM_MINUS;
    case Qt::Key_Comma:
      return VK_OEM_COMMA;
    case Qt::Key_Period:
      return event.modifiers() & Qt::KeypadModifier ? VK_DECIMAL : VK_OEM_PERIOD;
    case Qt::Key_Semicolon:
    case Qt::Key_Colon:
      return VK_OEM_1;
    case Qt::Key_QuoteLeft:
    case Qt::Key_AsciiTilde:
      return VK_OEM_3;
    // From here some symbols typed with Shift lead back to their key, as on an American keyboard:
    // ^ is on the 6, @ on the 2, and the angle brackets are on comma and period.
    case Qt::Key_AsciiCircum:
      return '6';
    case Qt::Key_At:
      return '2';
    case Qt::Key_Less:
      return VK_OEM_COMMA;
    case Qt::Key_Greater:
      return VK_OEM_PERIOD;
    case Qt::Key_Apostrophe:
    case Qt::Key_QuoteDbl:
      return VK_OEM_7;
    case Qt::Key_BracketLeft:
    case Qt::Key_BraceLeft:
      return VK_OEM_4;
    case Qt::Key_BracketRight:
    case Qt::Key_BraceRight:
      return VK_OEM_6;
    default:
      return 0;
  }
}

// For these types, Window::receive takes an event as dealt with unless a handler asked for Qt's
// own handling. A type that is added here no longer reaches Qt by itself.
bool canBeKept(QEvent::Type type) {
  switch (type) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
    case QEvent::Wheel:
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
    case QEvent::InputMethod:
    case QEvent::ContextMenu:
    case QEvent::Close:
      return true;
    default:
      return false;
  }
}

std::vector<Translated> translate(const QEvent& event, const QWidget& widget) {
  switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove: {
      const auto& mouse = static_cast<const QMouseEvent&>(event);
      const UINT message = mouseMessage(mouse);
      // Extra buttons, such as those on the side of a mouse, are left to Qt.
      if (message == 0) return {};
      // Relative to the widget, while the wheel and the context menu below give places on the
      // screen, as Windows does.
      return {{message, heldKeys(mouse.buttons(), mouse.modifiers()),
               toPixels(mouse.position().toPoint())}};
    }
    case QEvent::Wheel: {
      const auto& wheel = static_cast<const QWheelEvent&>(event);
      const auto keys = static_cast<int>(heldKeys(wheel.buttons(), wheel.modifiers()));
      const QPoint turned = wheel.angleDelta();
      const PixelPoint place = toPixels(wheel.globalPosition().toPoint());
      // The vertical turn goes first; a slanting one with both parts is told as vertical only. The
      // turn is passed on in Qt's unit, where a usual notch is 120.
      if (turned.y() != 0) return {{WM_MOUSEWHEEL, {keys, turned.y()}, place}};
      if (turned.x() != 0) return {{WM_MOUSEHWHEEL, {keys, turned.x()}, place}};
      return {};
    }
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
      return translateKey(static_cast<const QKeyEvent&>(event));
    case QEvent::InputMethod:
      return translateComposition(static_cast<const QInputMethodEvent&>(event));
    case QEvent::ContextMenu:
      // The sender is the nearest living window at or above the widget, or an empty handle where
      // there is none.
      return {{WM_CONTEXTMENU, Window::around(&widget) ? Window::around(&widget)->handle() : HWND(),
               toPixels(static_cast<const QContextMenuEvent&>(event).globalPos())}};
    case QEvent::Close:
      return {{WM_CLOSE, {}, {}}};
    case QEvent::Resize:
      return {{WM_SIZE, sizeKind(widget), sizeOf(widget)}};
    // Minimizing or restoring need not come with a resize event, so the new kind is also told from
    // here.
    case QEvent::WindowStateChange:
      return {{WM_SIZE, sizeKind(widget), sizeOf(widget)}};
    case QEvent::Move:
      return {{WM_MOVE, {}, toPixels(widget.pos())}};
    case QEvent::Show:
      return {{WM_SHOWWINDOW, true, {}}};
    case QEvent::Hide:
      return {{WM_SHOWWINDOW, false, {}}};
    case QEvent::Leave:
      return {{WM_MOUSELEAVE, {}, {}}};
    case QEvent::FocusIn:
      return {{WM_SETFOCUS, {}, {}}};
    case QEvent::FocusOut:
      return {{WM_KILLFOCUS, {}, {}}};
    case QEvent::WindowActivate:
      // Qt sends this to the widgets inside a window too, but only the window itself shall hear of
      // it.
      return widget.isWindow() ? std::vector<Translated>{{WM_ACTIVATE, true, {}}}
                               : std::vector<Translated>{};
    case QEvent::WindowDeactivate:
      if (widget.isWindow()) return {{WM_ACTIVATE, false, {}}};
      // Reached only by widgets inside a window, and it tells them when no window of the program
      // is active any more, not when another of its windows took over.
      if (!QApplication::activeWindow()) return {{WM_ACTIVATEAPP, false, {}}};
      return {};
    case QEvent::PaletteChange:
      return {{WM_SYSCOLORCHANGE, {}, {}}};
    case QEvent::FontChange:
      return {{WM_FONTCHANGE, {}, {}}};
    default:
      return {};
  }
}

}  // namespace native
