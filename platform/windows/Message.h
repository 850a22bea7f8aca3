// What travels between windows: a number for the message, and two parameters that are either whole
// numbers or typed records. A pointer never hides in a number.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>

#include "base/Geometry.h"

using UINT = unsigned;

/// Names a thing by a number that is never used again: a handle can be kept for ever, and answers
/// "gone" after the thing has ended.
template <class Thing>
class Handle {
 public:
  constexpr Handle() = default;
  constexpr explicit Handle(std::uint32_t number) : number_(number) {}

  constexpr explicit operator bool() const { return number_ != 0; }
  constexpr std::uint32_t number() const { return number_; }
  friend constexpr bool operator==(Handle, Handle) = default;

 private:
  std::uint32_t number_ = 0;
};

template <class Thing>
struct std::hash<Handle<Thing>> {
  size_t operator()(Handle<Thing> handle) const noexcept { return handle.number(); }
};

using HWND = Handle<class CWnd>;

/// A parameter or the answer of a message: a whole number, or a record whose type is known.
class Parameter {
 public:
  Parameter() = default;
  template <class Number>
  requires std::integral<Number> || std::is_enum_v<Number> Parameter(Number number)
      : number_(static_cast<std::int64_t>(number)) {}
  Parameter(HWND window) : number_(window.number()) {}
  /// Two values, such as a point or a size.
  Parameter(int low, int high)
      : number_(std::int64_t(std::uint32_t(low)) | std::int64_t(high) << 32) {}
  Parameter(PixelPoint point) : Parameter(point.x, point.y) {}
  Parameter(PixelSize size) : Parameter(size.width, size.height) {}

  /// Lends a record for as long as the message is handled: for sent messages only.
  template <class Record>
  static Parameter lent(Record& record) {
    using Plain = std::remove_const_t<Record>;
    return {std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<Plain*>(&record)),
            typeid(Plain)};
  }
  /// Gives a record away. It is freed with the message, also when the window has gone.
  template <class Record>
  static Parameter given(Record record) {
    return {std::make_shared<Record>(std::move(record)), typeid(Record)};
  }

  std::int64_t number() const { return number_; }
  operator std::int64_t() const { return number_; }
  int low() const { return static_cast<int>(number_ & 0xFFFFFFFF); }
  int high() const { return static_cast<int>(number_ >> 32); }
  PixelPoint point() const { return {low(), high()}; }
  PixelSize size() const { return {low(), high()}; }
  HWND window() const { return HWND(static_cast<std::uint32_t>(number_)); }

  /// The record, or null when the parameter carries something else.
  template <class Record>
  Record* record() const {
    return type_ && *type_ == typeid(Record) ? static_cast<Record*>(record_.get()) : nullptr;
  }

 private:
  Parameter(std::shared_ptr<void> record, const std::type_info& type)
      : record_(std::move(record)), type_(&type) {}

  std::int64_t number_ = 0;
  std::shared_ptr<void> record_;
  const std::type_info* type_ = nullptr;
};

using WPARAM = Parameter;
using LPARAM = Parameter;
using LRESULT = Parameter;

struct MSG {
  HWND hwnd;
  UINT message = 0;
  WPARAM wParam;
  LPARAM lParam;
};

/// A message of our own, declared once together with what it carries, so that a wrong record does
/// not compile: constexpr MessageWith<TaskProgress> taskProgress{0x5300};
template <class Record>
struct MessageWith {
  UINT number;
};

/// A code with which a control tells its dialog more than WM_COMMAND can carry, declared together
/// with its record. A handler that answers something else than 0 refuses what the user wants to do.
template <class Record>
struct NotificationWith {
  int code;
};

// Messages of windows. Mouse messages carry the keys held down and the place in the window; sizes
// and places are pairs (low, high).
constexpr UINT WM_CREATE = 0x0001;
constexpr UINT WM_DESTROY = 0x0002;
constexpr UINT WM_MOVE = 0x0003;
constexpr UINT WM_SIZE = 0x0005;
constexpr UINT WM_ACTIVATE = 0x0006;
constexpr UINT WM_SETFOCUS = 0x0007;
constexpr UINT WM_KILLFOCUS = 0x0008;
constexpr UINT WM_ENABLE = 0x000A;
constexpr UINT WM_PAINT = 0x000F;
constexpr UINT WM_CLOSE = 0x0010;
constexpr UINT WM_QUERYENDSESSION = 0x0011;
constexpr UINT WM_ENDSESSION = 0x0016;
constexpr UINT WM_SYSCOLORCHANGE = 0x0015;
constexpr UINT WM_SHOWWINDOW = 0x0018;
constexpr UINT WM_ACTIVATEAPP = 0x001C;
constexpr UINT WM_FONTCHANGE = 0x001D;
constexpr UINT WM_CANCELMODE = 0x001F;
constexpr UINT WM_SETCURSOR = 0x0020;
constexpr UINT WM_MOUSEACTIVATE = 0x0021;
constexpr UINT WM_GETMINMAXINFO = 0x0024;
constexpr UINT WM_HELP = 0x0053;
constexpr UINT WM_CONTEXTMENU = 0x007B;
constexpr UINT WM_NCDESTROY = 0x0082;
constexpr UINT WM_NCRBUTTONDOWN = 0x00A4;
constexpr UINT WM_KEYDOWN = 0x0100;
constexpr UINT WM_KEYUP = 0x0101;
constexpr UINT WM_CHAR = 0x0102;
constexpr UINT WM_SYSKEYDOWN = 0x0104;
constexpr UINT WM_SYSKEYUP = 0x0105;
constexpr UINT WM_INITDIALOG = 0x0110;
constexpr UINT WM_COMMAND = 0x0111;
constexpr UINT WM_SYSCOMMAND = 0x0112;
constexpr UINT WM_TIMER = 0x0113;
constexpr UINT WM_HSCROLL = 0x0114;
constexpr UINT WM_VSCROLL = 0x0115;
constexpr UINT WM_INITMENUPOPUP = 0x0117;
constexpr UINT WM_MENUSELECT = 0x011F;
constexpr UINT WM_MOUSEMOVE = 0x0200;
constexpr UINT WM_LBUTTONDOWN = 0x0201;
constexpr UINT WM_LBUTTONUP = 0x0202;
constexpr UINT WM_LBUTTONDBLCLK = 0x0203;
constexpr UINT WM_RBUTTONDOWN = 0x0204;
constexpr UINT WM_RBUTTONUP = 0x0205;
constexpr UINT WM_RBUTTONDBLCLK = 0x0206;
constexpr UINT WM_MBUTTONDOWN = 0x0207;
constexpr UINT WM_MBUTTONUP = 0x0208;
constexpr UINT WM_MBUTTONDBLCLK = 0x0209;
constexpr UINT WM_MOUSEWHEEL = 0x020A;  // wParam (keys, delta: 120 a notch), lParam screen point
constexpr UINT WM_MOUSEHWHEEL = 0x020E;
constexpr UINT WM_ENTERMENULOOP = 0x0211;
constexpr UINT WM_EXITMENULOOP = 0x0212;
constexpr UINT WM_CAPTURECHANGED = 0x0215;
constexpr UINT WM_MDIACTIVATE = 0x0222;
constexpr UINT WM_DROPFILES = 0x0233;
constexpr UINT WM_MOUSELEAVE = 0x02A3;
constexpr UINT WM_NOTIFY = 0x004E;
constexpr UINT WM_USER = 0x0400;

/// What an input method has put together and not finished yet: it replaces what came before it.
/// Finished words come as characters.
struct Composition {
  std::string text;
};
constexpr MessageWith<Composition> WM_IME_COMPOSITION{0x010F};

/// The pointer rests in a window: a handler may say what to tell about the place.
struct ToolTip {
  PixelPoint at;
  std::string text = {};
  /// Where the text holds; empty for the whole window.
  PixelRect area = {};
};
constexpr MessageWith<ToolTip> WM_TOOLTIP{0x5405};

// Keys held down during a mouse message.
constexpr UINT MK_LBUTTON = 0x0001;
constexpr UINT MK_RBUTTON = 0x0002;
constexpr UINT MK_SHIFT = 0x0004;
constexpr UINT MK_CONTROL = 0x0008;
constexpr UINT MK_MBUTTON = 0x0010;
constexpr UINT MK_ALT = 0x0020;

// Kinds of WM_SIZE.
constexpr int SIZE_RESTORED = 0;
constexpr int SIZE_MINIMIZED = 1;
constexpr int SIZE_MAXIMIZED = 2;

// Ways to show a window.
constexpr int SW_HIDE = 0;
constexpr int SW_SHOWNORMAL = 1;
constexpr int SW_SHOWMINIMIZED = 2;
constexpr int SW_SHOWMAXIMIZED = 3;
constexpr int SW_SHOWNOACTIVATE = 4;
constexpr int SW_SHOW = 5;
constexpr int SW_RESTORE = 9;
/// On the whole screen, above everything else.
constexpr int SW_SHOWFULLSCREEN = 32;

// Commands of WM_SYSCOMMAND; the same numbers serve as command ids of the window menu.
constexpr UINT SC_SIZE = 0xF000;
constexpr UINT SC_MOVE = 0xF010;
constexpr UINT SC_MINIMIZE = 0xF020;
constexpr UINT SC_MAXIMIZE = 0xF030;
constexpr UINT SC_NEXTWINDOW = 0xF040;
constexpr UINT SC_PREVWINDOW = 0xF050;
constexpr UINT SC_CLOSE = 0xF060;
constexpr UINT SC_RESTORE = 0xF120;

/// Sends to a window and waits for its answer; 0 when the window has gone. From another thread the
/// caller waits until the window's thread has answered.
LRESULT SendMessage(HWND window, UINT message, WPARAM wParam = {}, LPARAM lParam = {});

/// Puts a message at the end of the queue, from any thread. The first message of the null window
/// goes to the application. Records must be given, not lent.
void PostMessage(HWND window, UINT message, WPARAM wParam = {}, LPARAM lParam = {});

template <class Record>
LRESULT SendMessage(HWND window, MessageWith<Record> message, Record& record) {
  return SendMessage(window, message.number, Parameter::lent(record));
}

template <class Record>
void PostMessage(HWND window, MessageWith<Record> message, Record record) {
  PostMessage(window, message.number, Parameter::given(std::move(record)));
}
