// A picture with a frame around the part that is wanted. Its edges are dragged, or the whole of it;
// a drag beside it draws a new one.
#pragma once

#include <functional>
#include <optional>

#include "raster/Image.h"
#include "surface/Bitmap.h"
#include "windows/CWnd.h"

class CropFrame : public CWnd {
 public:
  explicit CropFrame(const raster::Image& image);

  /// In pixels of the image; never empty.
  const PixelRect& area() const { return area_; }
  void setArea(const PixelRect& area);
  /// The user has changed it.
  std::function<void()> onChange;

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  /// Which edges follow the pointer.
  struct Grip {
    bool left = false, top = false, right = false, bottom = false;

    bool isWhole() const { return left && right; }
  };
  struct Drag {
    Grip grip;
    PixelPoint from;
    PixelRect area;
  };

  /// Where the image lies in the window, and how much larger it is there.
  PixelRect shown() const;
  double zoom() const;
  PixelRect inWindow(const PixelRect& area) const;
  PixelPoint inImage(PixelPoint point) const;
  /// None where a new frame begins.
  std::optional<Grip> gripAt(PixelPoint point) const;

  void OnPaint();
  void OnLButtonDown(WPARAM keys, LPARAM point);
  void OnMouseMove(WPARAM keys, LPARAM point);
  void OnLButtonUp();

  PixelSize size_;
  CBitmap picture_;
  PixelRect area_;
  std::optional<Drag> drag_;
};
