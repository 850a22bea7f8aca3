// Lets a control that stands in a narrow panel spread over the screen for a moment, to the side
// where there is more room. It comes back when the user goes to another window or presses Escape.
#pragma once

#include <functional>
#include <memory>

#include "windows/CWnd.h"

class FlyOut {
 public:
  FlyOut();
  /// Brings it back.
  ~FlyOut();

  /// The control goes on telling its dialog what the user does. It has to stand in a QSplitter.
  void open(CWnd& control);
  void close();
  bool isOpen() const;

  /// However that came.
  std::function<void()> closed;

 private:
  class Frame;
  struct Held;
  std::unique_ptr<Held> held_;
};
