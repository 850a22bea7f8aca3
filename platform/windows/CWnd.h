// A window: a part of the screen that gets messages. Every control, dialog, frame and view is one.
#pragma once

#include <memory>
#include <string>

#include "windows/CCmdTarget.h"

class CWnd;
namespace native {
class Window;
}
namespace surface {
class Surface;
}

// Styles that the program asks for; the rest of a window's look belongs to the desktop.
constexpr std::uint32_t WS_CHILD = 0x40000000;
constexpr std::uint32_t WS_VISIBLE = 0x10000000;
constexpr std::uint32_t WS_OVERLAPPEDWINDOW = 0x00CF0000;
/// A window without a frame, above the one that it belongs to.
constexpr std::uint32_t WS_POPUP = 0x80000000;
constexpr std::uint32_t FWS_ADDTOTITLE = 0x00008000;

/// What a new window is made from. PreCreateWindow may change it.
struct CREATESTRUCT {
  std::string className;
  std::string title;
  std::uint32_t style = WS_CHILD | WS_VISIBLE;
  PixelRect rect;
  CWnd* parent = nullptr;
  int id = 0;
};

/// Shapes of the pointer: those that every desktop has, then those of tools.
enum class Cursor {
  arrow,
  cross,
  text,
  wait,
  busy,
  hand,
  move,
  horizontal,
  vertical,
  diagonalUp,
  diagonalDown,
  forbidden,
  blank,
  splitHorizontal,
  splitVertical,
  grab,
  grabbing,
  turn,
  zoomIn,
  zoomOut,
  nodes,
  pencil,
  pen,
  rectangle,
  ellipse,
  polygon,
  spiral,
  cells,
  dimension,
  callout,
  connector,
  verticalText,
  writing,
  writingInFrame,
  writingInside,
  writingAlong,
  linking,
  joining,
  knife,
  eraser,
  eyedropper,
  bucket,
  gradient,
  welding,
  weldingSeveral,
  intersecting,
  intersectingSeveral,
  trimming,
  trimmingSeveral,
  outlining
};

/// All places and sizes are in pixels of the desktop, which may be larger than those of the screen.
class CWnd : public CCmdTarget {
 public:
  CWnd();
  ~CWnd() override;

  /// The object behind a handle. A control of a dialog that has none yet gets one that lives as
  /// long as the control. Null for a window that has gone.
  static CWnd* FromHandle(HWND window);
  template <class Class>
  static Class* FromHandle(HWND window) {
    return dynamic_cast<Class*>(FromHandle(window));
  }

  HWND GetSafeHwnd() const { return m_hWnd; }
  explicit operator bool() const { return bool(m_hWnd); }

  /// Makes an empty window that the class paints itself.
  bool Create(CWnd* parent, const PixelRect& rect, int id = 0,
              std::uint32_t style = WS_CHILD | WS_VISIBLE);
  bool CreateEx(CREATESTRUCT create);
  /// Gives the window and those in it the messages of their end, then takes it off the screen.
  virtual bool DestroyWindow();

  // Messages.
  LRESULT SendMessage(UINT message, WPARAM wParam = {}, LPARAM lParam = {});
  void PostMessage(UINT message, WPARAM wParam = {}, LPARAM lParam = {});
  /// A timer sends WM_TIMER with its id until it is killed or the window ends.
  void SetTimer(int id, int milliseconds);
  bool KillTimer(int id);

  // Text, place and state.
  void SetWindowText(const std::string& text);
  std::string GetWindowText() const;
  /// What appears when the pointer rests on the window. Several texts: handle WM_TOOLTIP.
  void SetToolTip(const std::string& text);
  /// Whether the user wants such texts at all.
  static void EnableToolTips(bool on);
  PixelRect GetClientRect() const;
  PixelRect GetWindowRect() const;
  /// Where the window lies when it is neither maximised nor minimised.
  PixelRect GetNormalRect() const;
  /// How many pixels of the screen make one of the desktop: 1, 1.25, 1.5, 2.
  double GetScale() const;
  /// The screen around a place, without the desktop's own bars.
  static PixelRect GetWorkArea(PixelPoint around);
  /// A place for a window, moved and cut so that it lies on a screen that is there.
  static PixelRect onScreen(PixelRect window);
  PixelPoint ScreenToClient(PixelPoint point) const;
  PixelPoint ClientToScreen(PixelPoint point) const;
  void MoveWindow(const PixelRect& rect);
  void CenterWindow(CWnd* over = nullptr);
  bool ShowWindow(int how);
  bool IsWindowVisible() const;
  bool EnableWindow(bool on = true);
  bool IsWindowEnabled() const;
  bool IsIconic() const;
  bool IsZoomed() const;
  void BringWindowToTop();
  void SetActiveWindow();
  std::uint32_t GetStyle() const { return style_; }

  // Focus and mouse.
  void SetFocus();
  bool HasFocus() const;
  static CWnd* GetFocus();
  void SetCapture();
  static void ReleaseCapture();
  static CWnd* GetCapture();
  void SetCursor(Cursor cursor);
  /// While the window takes text, input methods work in it, and keys that are characters start no
  /// commands. For windows that paint themselves.
  void TakeText(bool on);
  /// Where the text goes on: lists of input methods open there.
  void SetCaretPlace(const PixelRect& caret);
  /// Lets an input method finish its words; they come at once.
  void EndComposition();
  bool IsMouseOver() const;
  /// The window that lies topmost at a place of the screen; null beside all of ours.
  static CWnd* WindowFromPoint(PixelPoint point);
  /// Where the pointer is on the screen now.
  static PixelPoint GetCursorPos();

  // Neighbours.
  CWnd* GetParent() const;
  CWnd* GetTopLevelParent() const;
  int GetDlgCtrlID() const;
  /// The control of that id in this window, not in the pages and dialogs within it.
  CWnd* GetDlgItem(int id) const;
  /// Null also when the control is of another class.
  template <class Control>
  Control* GetDlgItem(int id) const {
    return dynamic_cast<Control*>(GetDlgItem(id));
  }
  /// Makes this object the one of a control that a dialog's file made, so that the control's
  /// messages come here. Do it before the dialog uses the control.
  bool SubclassDlgItem(int id, CWnd& parent);

  // Painting. OnPaint draws; between, the picture stays as it is.
  void Invalidate();
  void InvalidateRect(const PixelRect& rect);
  /// The picture that the window shows; null when it does not paint itself.
  surface::Surface* GetPicture() const;
  /// Paints at once what is waiting to be painted.
  void UpdateWindow();

  virtual LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam);
  /// Sees keys and mouse before their window does. True: nobody else gets the message.
  virtual bool PreTranslateMessage(MSG& message);

  native::Window* nativeWindow() const { return native_; }

 protected:
  /// False keeps the window from being made.
  virtual bool PreCreateWindow(CREATESTRUCT& create);
  /// What the window does with a message that nobody handled.
  virtual LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam);
  /// DefWindowProc for the message that is being handled now.
  LRESULT Default();
  /// WM_COMMAND: the id of a menu item, button or control, and what happened to a control.
  virtual bool OnCommand(WPARAM wParam, LPARAM lParam);
  /// WM_NOTIFY: the same with a record. wParam holds the id and the code.
  virtual LRESULT OnNotify(WPARAM wParam, LPARAM lParam);
  /// The last call that an object gets from its window; frames and views delete themselves here.
  virtual void PostNcDestroy() {}

  const MessageMap& GetMessageMap() const override;

  virtual std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create);
  void attach(native::Window& window);

  std::uint32_t style_ = 0;

 private:
  friend class native::Window;

  HWND m_hWnd;
  native::Window* native_ = nullptr;
  const MSG* current_ = nullptr;
};
