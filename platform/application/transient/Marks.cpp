#include "application/transient/Marks.h"

#include <optional>

#include "application/WZoomManager.h"
#include "geometry/Flatten.h"
#include "geometry/Shapes.h"

namespace Tarmis {

namespace {

constexpr double fine = display::fineUnits;
/// Lines are parted into pieces of this many pixels to tell what they touch.
constexpr double pieceLength = 64;
/// How far outside the view lines are still followed.
constexpr int margin = 64;
constexpr double dashLength = 3;
/// Beside each line, so that it is seen on dark objects and beside the paper too.
constexpr display::Pixel edgeColour = display::scaled(display::white, 130);
/// Many lines together are seen anyway, and have to follow the hand.
constexpr std::size_t mostEdged = 2000;

/// The part of a line that lies in an area, as distances from its beginning.
std::optional<std::pair<double, double>> within(RealPoint from, RealPoint direction, double length,
                                                const PixelRect& area) {
  double first = 0, last = length;
  const auto cut = [&](double start, double way, double least, double most) {
    if (way == 0) return start >= least && start <= most;
    const double a = (least - start) / way, b = (most - start) / way;
    first = std::max(first, std::min(a, b));
    last = std::min(last, std::max(a, b));
    return first < last;
  };
  if (!cut(from.x, direction.x, area.left, area.right) ||
      !cut(from.y, direction.y, area.top, area.bottom)) {
    return {};
  }
  return std::pair{first, last};
}

/// Level and upright lines are moved onto whole pixels, so that they are sharp.
void sharpen(RealPoint& from, RealPoint& to, double width) {
  if (from.x != to.x && from.y != to.y) return;
  const auto sharp = [&](double at) { return std::round(at - width / 2) + width / 2; };
  from = {sharp(from.x), sharp(from.y)};
  to = {sharp(to.x), sharp(to.y)};
}

void addBand(geometry::Polylines& bands, RealPoint from, RealPoint to, RealPoint aside) {
  bands.points.insert(bands.points.end(), {from - aside, to - aside, to + aside, from + aside});
  bands.ends.push_back(bands.points.size());
}

template <class Value>
void pop(std::vector<Value>& stack) {
  if (stack.size() > 1) stack.pop_back();
}

}  // namespace

Marks::Marks(const WZoomManager& zoom)
    : bounds_{0, 0, zoom.screenSize().width, zoom.screenSize().height},
      toScreen_(zoom.toScreen()),
      scale_(zoom.scale()),
      visible_(zoom.GetCurrentZoomRect()) {}

void Marks::append(Marks&& later) {
  std::ranges::move(later.edges_, std::back_inserter(edges_));
  std::ranges::move(later.shapes_, std::back_inserter(shapes_));
  std::ranges::move(later.pictures_, std::back_inserter(pictures_));
  for (const PixelRect& area : later.touched_) touch(area);
}

void Marks::addTo(surface::Changes& changes) const {
  for (const PixelRect& area : touched_) changes.add(area);
}

bool Marks::touches(const PixelRect& part) const {
  const auto isMet = [&part](const PixelRect& area) { return !area.intersected(part).isEmpty(); };
  return isMet(box_) && std::ranges::any_of(touched_, isMet);
}

void Marks::paint(display::Canvas& canvas) const {
  if (box_.intersected(canvas.area()).isEmpty()) return;
  for (const std::vector<Shape>* shapes : {&edges_, &shapes_}) {
    for (const Shape& shape : *shapes)
      canvas.fill(shape.outline, geometry::FillRule::nonZero,
                  {.colour = shape.colour, .shader = {}});
  }
  for (const Picture& picture : pictures_) {
    canvas.lay(picture.area, picture.bitmap.picture().pixels());
  }
}

Matrix Marks::toScreen() const {
  return then(Matrix::translation(offsets_.back().x, offsets_.back().y), toScreen_);
}

void Marks::touch(const PixelRect& area) {
  const PixelRect seen = area.intersected(bounds_);
  if (seen.isEmpty()) return;
  box_ = box_.united(seen);
  // The many short lines of a curve count as one piece.
  if (!touched_.empty()) {
    const PixelRect both = touched_.back().united(seen);
    if (both.width() + both.height() <= pieceLength) {
      touched_.back() = both;
      return;
    }
  }
  touched_.push_back(seen);
}

void Marks::touch(RealPoint from, RealPoint to, int reach) {
  const int pieces = int(length(to - from) / pieceLength) + 1;
  const RealPoint step = (to - from) * (1.0 / pieces);
  for (int piece = 0; piece < pieces; ++piece) {
    const RealPoint a = from + step * piece, b = a + step;
    touch(PixelRect{int(std::floor(std::min(a.x, b.x))), int(std::floor(std::min(a.y, b.y))),
                    int(std::ceil(std::max(a.x, b.x))), int(std::ceil(std::max(a.y, b.y)))}
              .grown(reach));
  }
}

/// Only what can be seen is made: at a high zoom a line is millions of pixels long.
void Marks::stroke(const geometry::Polylines& lines, const CPenStyle& pen, int edge) {
  const PixelRect reach = bounds_.grown(margin);
  const double own = std::max(1.0, std::round(pen.width * scale_));
  const double width = own + 2 * std::round(edge * scale_);
  const double dash = std::round(dashLength * scale_);
  geometry::Polylines bands;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto line = lines[i];
    double gone = 0;
    for (std::size_t j = 1; j < line.size(); ++j) {
      RealPoint from = line[j - 1], to = line[j];
      const bool isLong = length(to - from) > 2 * dash;
      if (isLong) sharpen(from, to, width);
      const double distance = length(to - from);
      if (distance == 0) continue;
      const double before = std::exchange(gone, gone + distance);
      const RealPoint direction = (to - from) * (1 / distance);
      const auto seen = within(from, direction, distance, reach);
      if (!seen) continue;
      const auto [first, last] = *seen;
      const auto at = [&](double way) { return from + direction * way; };
      const RealPoint aside = RealPoint{-direction.y, direction.x} * (width / 2);
      touch(at(first), at(last), int(width) + 1);
      if (!pen.dotted) {
        // Long lines fill the corners between them.
        const double beyond = isLong ? width / 2 : 0;
        addBand(bands, at(first - beyond), at(last + beyond), aside);
        continue;
      }
      const double phase = before + own / 2;
      for (double start = std::floor((phase + first) / (2 * dash)) * 2 * dash - phase; start < last;
           start += 2 * dash) {
        if (start + dash <= first) continue;
        addBand(bands, at(std::max(start, first)), at(std::min(start + dash, last)), aside);
      }
    }
  }
  if (bands.size() == 0) return;
  (edge > 0 ? edges_ : shapes_).push_back({display::FlatShape(bands, reach), pen.colour});
}

void Marks::draw(const geometry::Path& path, const Matrix& toScreen) {
  const PixelRect reach = bounds_.grown(margin);
  const geometry::Box visible(reach.left, reach.top, reach.right, reach.bottom);
  geometry::Polylines lines;
  geometry::flatten(path, toScreen, 0.1, lines, &visible);
  const CPenStyle& pen = pens_.back();
  const bool isOutlined = pen.colour != display::clearPixel;
  if (isOutlined && lines.points.size() <= mostEdged) {
    stroke(lines, {.colour = edgeColour, .dotted = pen.dotted, .width = pen.width}, 1);
  }
  if (const display::Pixel colour = brushes_.back().colour; colour != display::clearPixel) {
    shapes_.push_back({display::FlatShape(lines, reach), colour});
    touch(shapes_.back().outline.box());
  }
  if (isOutlined) stroke(lines, pen);
}

void Marks::DrawPolyline(std::span<const Point> points) {
  geometry::Path line;
  for (const Point& point : points) line.isEmpty() ? line.moveTo(point) : line.lineTo(point);
  DrawCurve(line);
}

void Marks::DrawCurve(const geometry::Path& path) {
  if (!path.isEmpty()) draw(path, toScreen());
}

void Marks::DrawRectangleOnPoint(Point centre, PixelSize size) {
  // Through the middles of pixels, so that the lines are sharp; and of one size wherever it lies.
  const RealPoint middle = toScreen().map(RealPoint(centre));
  const int width = int(std::lround(size.width * scale_));
  const int height = int(std::lround(size.height * scale_));
  draw(geometry::rectangle({0, height, width, 0}),
       Matrix::translation(std::floor(middle.x - width / 2.0) + 0.5,
                           std::floor(middle.y - height / 2.0) + 0.5));
}

void Marks::DrawEllipseOnPoint(Point centre, PixelSize size) {
  const RealPoint middle = toScreen().map(RealPoint(centre));
  const int halfWidth = toUnit(size.width * scale_ * fine / 2);
  const int halfHeight = toUnit(size.height * scale_ * fine / 2);
  draw(geometry::ellipse({-halfWidth, halfHeight, halfWidth, -halfHeight}),
       {1 / fine, 0, middle.x, 0, 1 / fine, middle.y});
}

void Marks::DrawBitmap(Point place, PixelPoint offset, const CBitmap& bitmap) {
  const RealPoint corner =
      toScreen().map(RealPoint(place)) + RealPoint{offset.x * scale_, offset.y * scale_};
  const PixelSize size = bitmap.picture().size();
  if (corner.x < -size.width || corner.x > bounds_.right || corner.y < -size.height ||
      corner.y > bounds_.bottom) {
    return;
  }
  const Point at = rounded(corner);
  pictures_.push_back({{at.x, at.y, at.x + size.width, at.y + size.height}, bitmap});
  touch(pictures_.back().area);
}

void Marks::PopPenStyle() {
  pop(pens_);
}

void Marks::PopBrushStyle() {
  pop(brushes_);
}

void Marks::PushOffset(Point offset) {
  offsets_.push_back(rounded(RealPoint(offsets_.back()) + offset));
}

void Marks::PopOffset() {
  pop(offsets_);
}

Rect Marks::GetVisibleBounds() const {
  return Matrix::translation(-double(offsets_.back().x), -double(offsets_.back().y))
      .mapBox(visible_);
}

}  // namespace Tarmis
