// Shows a picture in a dialog. The user zooms by clicks and the wheel, drags the picture about,
// takes colours out of it or marks a point in it.
#pragma once

#include <functional>
#include <optional>

#include "colour/Colour.h"
#include "raster/Image.h"
#include "windows/CWnd.h"

namespace panels {

class PictureView : public CWnd {
 public:
  /// What the user's mouse does.
  enum class Mode {
    pan,   ///< drags the picture; a click zooms in, with Shift or the right button out
    pick,  ///< takes a colour
    mark   ///< sets the marked point
  };

  /// What shall be seen in place of a part of the picture, as large as that: null for nothing.
  using Look = std::function<raster::ImagePtr(const raster::ImagePtr& part)>;

  /// So many can be looked at while the user waits: a sheet of A4 at 600 dpi.
  static constexpr std::int64_t pixelsAtOnce = 36'000'000;

  /// All of it is in sight then. A look at single pixels is told of them from afar too: in fewer,
  /// thin lines are paler.
  void setImage(raster::ImagePtr image, Look look = {}, bool looksAtPixels = false);
  /// The look has changed.
  void lookAgain();

  Mode mode() const { return mode_; }
  void setMode(Mode mode);

  /// How many pixels of the window one of the picture takes.
  double zoom() const { return zoom_; }
  /// The place of the window stays where it is.
  void zoomTo(double zoom, PixelPoint around);
  void zoomToFit();
  /// The next usual step.
  void zoomIn(PixelPoint around);
  void zoomOut(PixelPoint around);

  /// In pixels of the picture.
  PixelRect visible() const;
  const std::optional<PixelPoint>& point() const { return point_; }
  /// Nothing for no mark.
  void setPoint(std::optional<PixelPoint> point);

  /// A colour that was clicked, and those that the pointer passes before.
  std::function<void(const colour::Colour&)> onPick;
  std::function<void(const colour::Colour&)> onHover;
  std::function<void(PixelPoint)> onMark;

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  PixelPoint imagePointAt(PixelPoint window) const;
  /// As it is seen: the numbers of a photo may follow a profile of its own.
  colour::Colour colourAt(PixelPoint point) const;
  /// Keeps the picture in the window, or in its middle where it is smaller.
  void keepInSight();
  void OnPaint();
  void OnSize();
  LRESULT OnPress(WPARAM keys, LPARAM point);
  LRESULT OnMouseMove(WPARAM keys, LPARAM point);
  LRESULT OnRelease(WPARAM keys, LPARAM point);
  LRESULT OnRightRelease(WPARAM keys, LPARAM point);
  LRESULT OnWheel(WPARAM turn, LPARAM point);
  void mark(PixelPoint window);

  /// A part of the picture as it was painted last.
  struct Painted {
    PixelRect part;
    int halvings = 0;
    raster::ImagePtr image;
  };

  raster::ImagePtr image_;
  Look look_;
  bool looksAtPixels_ = false;
  Painted painted_;
  Mode mode_ = Mode::pan;
  double zoom_ = 1;
  /// Where the picture's corner lies in the window.
  RealPoint origin_;
  std::optional<PixelPoint> point_;
  std::optional<PixelPoint> pressed_;
  bool isDragging_ = false;
  bool fits_ = true;
};

}  // namespace panels
