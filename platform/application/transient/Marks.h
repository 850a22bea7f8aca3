// Feedback as it lies on the pixels of a view: made once when it changes, painted as often as the
// view needs it.
#pragma once

#include <vector>

#include "application/transient/DrawingSurface.h"
#include "display/Canvas.h"
#include "surface/Changes.h"

class WZoomManager;

namespace Tarmis {

class Marks : public IDrawingSurface {
 public:
  explicit Marks(const WZoomManager& zoom);

  void append(Marks&& later);

  /// The pixels that the marks touch, as small areas.
  void addTo(surface::Changes& changes) const;
  bool touches(const PixelRect& part) const;
  /// Paints over what lies on the canvas, in pixels of the screen.
  void paint(display::Canvas& canvas) const;

  void DrawPolyline(std::span<const Point> points) override;
  void DrawCurve(const geometry::Path& path) override;
  void DrawRectangleOnPoint(Point centre, PixelSize size) override;
  void DrawEllipseOnPoint(Point centre, PixelSize size) override;
  void DrawBitmap(Point place, PixelPoint offset, const CBitmap& bitmap) override;
  void PushPenStyle(const CPenStyle& pen) override { pens_.push_back(pen); }
  void PopPenStyle() override;
  void PushBrushStyle(const CBrushStyle& brush) override { brushes_.push_back(brush); }
  void PopBrushStyle() override;
  void PushOffset(Point offset) override;
  void PopOffset() override;
  Rect GetVisibleBounds() const override;

 private:
  struct Shape {
    display::FlatShape outline;
    display::Pixel colour;
  };
  struct Picture {
    PixelRect area;
    CBitmap bitmap;
  };

  /// From the drawing, with the offsets, to pixels of the screen.
  Matrix toScreen() const;
  void draw(const geometry::Path& path, const Matrix& toScreen);
  /// With `edge` more pixels on either side than the pen has.
  void stroke(const geometry::Polylines& lines, const CPenStyle& pen, int edge = 0);
  void touch(RealPoint from, RealPoint to, int reach);
  void touch(const PixelRect& area);

  PixelRect bounds_;
  Matrix toScreen_;
  double scale_;
  Rect visible_;
  std::vector<CPenStyle> pens_{1};
  std::vector<CBrushStyle> brushes_{1};
  std::vector<Point> offsets_{1};
  /// Below all else, so that none lies on another mark.
  std::vector<Shape> edges_;
  std::vector<Shape> shapes_;
  std::vector<Picture> pictures_;
  /// Along the lines, so that the inside of a large rubber band costs nothing.
  std::vector<PixelRect> touched_;
  /// Around all of them.
  PixelRect box_;
};

}  // namespace Tarmis
