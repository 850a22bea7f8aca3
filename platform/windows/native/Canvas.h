// The widget of windows that paint themselves: it shows their picture, with the feedback above.
#pragma once

#include <QDeadlineTimer>

#include "surface/DeviceContext.h"
#include "windows/native/Window.h"

namespace native {

class Canvas : public QWidget, public Window {
 public:
  Canvas(CWnd* object, QWidget* parent);

  void invalidate(const PixelRect& rect) override;
  void paintNow() override;

  surface::Surface& picture() { return picture_; }
  QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

  /// Where text goes on that is typed into the window.
  PixelRect caret;
  /// The part that has to be painted, in pixels of the desktop, and marks it as done.
  PixelRect takeInvalid() { return std::exchange(invalid_, {}); }

 protected:
  bool event(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  /// A macro that closes a thousand drawings keeps their widgets until its end.
  void letGo() override { picture_ = {}; }

 private:
  void fitPicture();
  /// The click that gives the focus, if the window wants none of it.
  bool swallows(const QEvent& event);
  /// Brings what was drawn since the last time to the screen.
  void showChanges();

  surface::Surface picture_;
  PixelRect invalid_;
  bool paintingAsked_ = false;
  bool swallowsClick_ = false;
  /// Until it runs out, a click is the one that fetches the program from behind another.
  QDeadlineTimer comingBack_{0};
};

bool isPlainKeyDown(int key);
bool isModifierDown(Qt::KeyboardModifier modifier);

}  // namespace native
