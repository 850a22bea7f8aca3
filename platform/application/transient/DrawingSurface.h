// What feedback is drawn on: rubber bands, handles, guides, snap marks, tips. Places are those of
// the drawing, widths and sizes of marks are pixels of the desktop, so that they look the same at
// every zoom.
#pragma once

#include <memory>
#include <span>

#include "display/Pixel.h"
#include "geometry/Path.h"
#include "surface/Bitmap.h"

namespace Tarmis {

/// The one colour of feedback on the page, in light and dark windows alike.
constexpr display::Pixel accent = display::pixel(0x0B, 0x72, 0x85);

struct CPenStyle {
  display::Pixel colour = accent;
  bool dotted = false;
  double width = 1;
};

/// A clear colour fills nothing.
struct CBrushStyle {
  display::Pixel colour = display::clearPixel;
};

class IDrawingSurface {
 public:
  virtual ~IDrawingSurface() = default;

  virtual void DrawPolyline(std::span<const Point> points) = 0;
  /// Filled with the brush, then outlined with the pen.
  virtual void DrawCurve(const geometry::Path& path) = 0;
  virtual void DrawRectangleOnPoint(Point centre, PixelSize size) = 0;
  virtual void DrawEllipseOnPoint(Point centre, PixelSize size) = 0;
  /// The picture's corner lies `offset` pixels away from a place of the drawing.
  virtual void DrawBitmap(Point place, PixelPoint offset, const CBitmap& bitmap) = 0;

  virtual void PushPenStyle(const CPenStyle& pen) = 0;
  virtual void PopPenStyle() = 0;
  virtual void PushBrushStyle(const CBrushStyle& brush) = 0;
  virtual void PopBrushStyle() = 0;
  /// Moves all that is drawn until the matching PopOffset.
  virtual void PushOffset(Point offset) = 0;
  virtual void PopOffset() = 0;

  /// The part of the drawing that the view shows.
  virtual Rect GetVisibleBounds() const = 0;
};

}  // namespace Tarmis
