// The device contexts of a window.
#pragma once

#include "surface/DeviceContext.h"
#include "windows/CWnd.h"

namespace native {
class Canvas;
}

/// Draws in a window at any time: what it draws stays until the window is painted again. A window
/// that does not paint itself, or has gone, gives a context on which nothing is seen.
class CClientDC : public CDC {
 public:
  explicit CClientDC(CWnd& window);
};

/// Draws what a WM_PAINT asks for, and nothing beyond.
class CPaintDC : public CDC {
 public:
  explicit CPaintDC(CWnd& window);

  /// The part of the window that has to be painted.
  const PixelRect& invalid() const { return invalid_; }

 private:
  explicit CPaintDC(native::Canvas* canvas);

  PixelRect invalid_;
};
