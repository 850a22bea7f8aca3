#include "application/transient/Marks.h"

#include "application/WZoomManager.h"
#include "geometry/Flatten.h"
#include "geometry/Shapes.h"
#include "geometry/Stroke.h"

namespace Tarmis {

namespace {

constexpr double fine = display::fineUnits;
/// Lines are parted into pieces of this many pixels to tell what they touch.
constexpr double pieceLength = 64;
/// How far outside the view lines are still followed.
constexpr int margin = 1000;

PixelRect around(RealPoint a, RealPoint b) {
  return {int(std::floor(std::min(a.x, b.x))), int(std::floor(std::min(a.y, b.y))),
          int(std::ceil(std::max(a.x, b.x))) + 1, int(std::ceil(std::max(a.y, b.y))) + 1};
}

}  // namespace

Marks::Marks(const WZoomManager& zoom)
    : bounds_{0, 0, zoom.screenSize().width, zoom.screenSize().height},
      toScreen_(zoom.toScreen()),
      scale_(zoom.scale()),
      visible_(zoom.GetCurrentZoomRect()) {}

void Marks::addTo(surface::Changes& changes) const {
  for (const PixelRect& area : touched_) changes.add(area);
}

bool Marks::touches(const PixelRect& part) const {
  return std::ranges::any_of(touched_, [&part](const PixelRect& area) {
    return !area.intersected(part).isEmpty();
  });
}

void Marks::paint(display::Canvas& canvas) const {
  for (const Shape& shape : shapes_) {
    canvas.fill(shape.outline, geometry::FillRule::nonZero, {.colour = shape.colour, .shader = {}});
  }
  for (const Picture& picture : pictures_) {
    canvas.lay(picture.area, picture.bitmap.picture().pixels());
  }
}

Point Marks::onScreen(Point place) const {
  const Point offset = offsets_.back();
  return rounded(toScreen_.map(RealPoint{double(place.x) + offset.x, double(place.y) + offset.y}) *
                 fine);
}

geometry::Path Marks::onScreen(const geometry::Path& path) const {
  geometry::Path result = path;
  for (Point& point : result.points) point = onScreen(point);
  return result;
}

void Marks::add(const geometry::Path& onScreen, display::Pixel colour) {
  geometry::Polylines lines;
  geometry::flatten(onScreen, Matrix::scaling(1 / fine, 1 / fine), 0.1, lines);
  const PixelRect reach = bounds_.grown(margin);
  shapes_.push_back({display::FlatShape(lines, reach), colour});
}

void Marks::draw(const geometry::Path& outline) {
  const PixelRect reach = bounds_.grown(margin);
  if (const display::Pixel colour = brushes_.back().colour; colour != display::clearPixel) {
    add(outline, colour);
    touched_.push_back(shapes_.back().outline.box().intersected(bounds_));
  }
  const CPenStyle& pen = pens_.back();
  if (pen.colour == display::clearPixel) return;

  const double width = std::max(1.0, std::round(pen.width * scale_));
  geometry::Pen nib{.width = width * fine};
  if (pen.dotted) nib.dashes = {3 * scale_ * fine, 3 * scale_ * fine};
  add(geometry::stroke(outline, nib, fine / 10), pen.colour);

  geometry::Polylines lines;
  geometry::flatten(outline, Matrix::scaling(1 / fine, 1 / fine), 1, lines);
  const int reachOfPen = int(std::ceil(width)) + 1;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto line = lines[i];
    for (std::size_t j = 1; j < line.size(); ++j) {
      const RealPoint way = line[j] - line[j - 1];
      if (around(line[j - 1], line[j]).grown(reachOfPen).intersected(reach).isEmpty()) continue;
      const int pieces = int(std::clamp(std::ceil(length(way) / pieceLength), 1.0, 1000.0));
      for (int piece = 0; piece < pieces; ++piece) {
        const PixelRect area = around(line[j - 1] + way * (double(piece) / pieces),
                                      line[j - 1] + way * (double(piece + 1) / pieces))
                                   .grown(reachOfPen)
                                   .intersected(bounds_);
        if (!area.isEmpty()) touched_.push_back(area);
      }
    }
  }
}

void Marks::DrawPolyline(std::span<const Point> points) {
  geometry::Path line;
  for (const Point& point : points) {
    line.isEmpty() ? line.moveTo(onScreen(point)) : line.lineTo(onScreen(point));
  }
  if (!line.isEmpty()) draw(line);
}

void Marks::DrawCurve(const geometry::Path& path) {
  if (!path.isEmpty()) draw(onScreen(path));
}

void Marks::DrawRectangleOnPoint(Point centre, PixelSize size) {
  // Through the middles of pixels, so that the lines are sharp.
  const Point middle = onScreen(centre);
  const auto sharp = [](double at) { return toUnit((std::floor(at / fine) + 0.5) * fine); };
  const double halfWidth = size.width * scale_ * fine / 2;
  const double halfHeight = size.height * scale_ * fine / 2;
  draw(geometry::rectangle({sharp(middle.x - halfWidth), sharp(middle.y + halfHeight),
                            sharp(middle.x + halfWidth), sharp(middle.y - halfHeight)}));
}

void Marks::DrawEllipseOnPoint(Point centre, PixelSize size) {
  const Point middle = onScreen(centre);
  const int halfWidth = toUnit(size.width * scale_ * fine / 2);
  const int halfHeight = toUnit(size.height * scale_ * fine / 2);
  draw(geometry::ellipse({middle.x - halfWidth, middle.y + halfHeight, middle.x + halfWidth,
                          middle.y - halfHeight}));
}

void Marks::DrawBitmap(Point place, PixelPoint offset, const CBitmap& bitmap) {
  const Point corner = onScreen(place);
  const PixelSize size = bitmap.picture().size();
  const int left = int(std::lround(corner.x / fine + offset.x * scale_));
  const int top = int(std::lround(corner.y / fine + offset.y * scale_));
  const PixelRect area{left, top, left + size.width, top + size.height};
  pictures_.push_back({area, bitmap});
  if (!area.intersected(bounds_).isEmpty()) touched_.push_back(area.intersected(bounds_));
}

void Marks::PushOffset(Point offset) {
  const Point before = offsets_.back();
  offsets_.push_back({before.x + offset.x, before.y + offset.y});
}

Rect Marks::GetVisibleBounds() const {
  const Point offset = offsets_.back();
  return {visible_.left - offset.x, visible_.top - offset.y, visible_.right - offset.x,
          visible_.bottom - offset.y};
}

}  // namespace Tarmis
