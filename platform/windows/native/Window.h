// Behind every CWnd stands a Qt widget. This header is for the rooms that have Qt.
#pragma once

#include <QEvent>
#include <QPointer>
#include <QWidget>
#include <functional>
#include <memory>
#include <unordered_map>

#include "windows/CWnd.h"

namespace native {

/// The tie between a widget and its CWnd. A widget turns its events into messages and gives them to
/// its CWnd; what that does not handle goes on to Qt's own handling.
class Window {
 public:
  Window(QWidget& widget, CWnd* object);
  virtual ~Window();

  HWND handle() const { return handle_; }
  QWidget& widget() const { return widget_; }
  CWnd* object() const { return object_; }
  /// A control from a dialog's file has no object until somebody asks for it.
  CWnd& objectOrNew();
  void setObject(CWnd& object);
  void setObject(std::unique_ptr<CWnd> object);

  /// The widget that children of the CWnd live in.
  virtual QWidget& client() { return widget_; }
  virtual void invalidate(const PixelRect&) { widget_.update(); }
  virtual void paintNow() {}

  /// Sends the messages of an event; `qtHandling` is what Qt would do, run once at most.
  bool receive(QEvent& event, const std::function<bool()>& qtHandling);
  /// Qt's own handling of the event that is being received; false when there is none.
  bool runDefault();

  /// The window that this one belongs to. Groups, which only hold controls together, do not count.
  Window* owner() const;
  /// The control of that id, here or in a group.
  Window* control(int id) const { return control(widget_, id); }

  /// Tells the owner what happened to this control, as WM_COMMAND or, with a record, WM_NOTIFY.
  void tell(int code);
  template <class Record>
  LRESULT tell(NotificationWith<Record> code, Record& record) {
    return notify(code.code, Parameter::lent(record));
  }

  void startTimer(int id, int milliseconds);
  bool stopTimer(int id);

  /// Sends WM_DESTROY and WM_NCDESTROY to this window and those in it and forgets them.
  void end();
  bool hasEnded() const { return !handle_; }

  /// False eats all input of the window and those in it, but leaves their look alone.
  bool takesInput = true;
  /// What controls in a group tell goes to the window around it.
  bool isGroup = false;

  static Window* find(HWND handle);
  static Window* of(const QWidget* widget);
  /// The nearest window at or above a widget that has a handle.
  static Window* around(const QWidget* widget);

 protected:
  /// It has ended, but the widget lives until Qt deletes it. What it shows may be gone by then.
  virtual void letGo() {}
  /// The object of a control that nobody has made one for.
  virtual std::unique_ptr<CWnd> makeObject() { return std::make_unique<CWnd>(); }

 private:
  struct Received {
    const std::function<bool()>* qtHandling;
    bool done = false;
    bool answer = false;
  };

  static Window* control(const QWidget& around, int id);
  LRESULT notify(int code, LPARAM record);
  int id() const;

  QWidget& widget_;
  CWnd* object_ = nullptr;
  std::unique_ptr<CWnd> ownedObject_;
  HWND handle_;
  Received* received_ = nullptr;
  std::unordered_map<int, class QTimer*> timers_;
};

/// Any Qt widget with a handle: Native<QPushButton>.
template <class Widget>
class Native : public Widget, public Window {
 public:
  template <class... Arguments>
  explicit Native(CWnd* object, Arguments&&... arguments)
      : Widget(std::forward<Arguments>(arguments)...),
        Window(*static_cast<QWidget*>(this), object) {}

 protected:
  bool event(QEvent* event) override {
    return receive(*event, [this, event] { return Widget::event(event); });
  }
};

QWidget* widgetOf(const CWnd* window);
/// That of its contents, unless it was given one or can be seen.
void giveSize(QWidget& window);
inline PixelRect toPixels(const QRect& r) {
  return {r.left(), r.top(), r.left() + r.width(), r.top() + r.height()};
}
inline QRect toQt(const PixelRect& r) {
  return {r.left, r.top, r.width(), r.height()};
}
inline PixelPoint toPixels(const QPoint& p) {
  return {p.x(), p.y()};
}
inline QPoint toQt(PixelPoint p) {
  return {p.x, p.y};
}
inline QString toQt(std::string_view text) {
  return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

}  // namespace native
