/*
 * Paints filled shapes one upon the other into a grey picture with soft edges. Four lines per row
 * of pixels cut each outline; the crossings are sorted and walked from left to right, and spans
 * inside the shape add to the coverage of the row. Once a row is complete, its coverage is blended
 * into the picture and emptied for the next. All shapes share these buffers and a limit on
 * crossings, beyond which no picture is made.
 */
#include "filters/foreign/MaskPicture.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "fills/Placement.h"
#include "filters/foreign/Mapping.h"
#include "geometry/Flatten.h"
#include "raster/Builder.h"

namespace foreign {

namespace {

constexpr double dotsPerInch = 300;
constexpr double longestSide = 1500;
/// Each row of pixels is looked at on so many lines.
constexpr int linesPerRow = 4;
constexpr std::size_t mostCrossings = 20'000'000;

struct Crossing {
  int line = 0;
  float x = 0;
  int turn = 0;
};

class Painter {
 public:
  Painter(raster::Builder& image, const Matrix& toPixels,
          const std::function<double(const colour::Colour&)>& levelOf)
      : image_(image),
        toPixels_(toPixels),
        toPage_(toPixels.inverted()),
        levelOf_(levelOf),
        covered_(std::size_t(image.size().width)) {}

  /// False where there is too much to paint.
  bool paint(const Shape& shape);

 private:
  struct Dab {
    double level = 0;
    double opacity = 0;
  };

  bool findCrossings(const Shape& shape);
  void cover(double from, double to);
  void paintRow(int y, const Paint& paint);
  Dab dabOf(const Gradient& gradient, RealPoint place) const;

  raster::Builder& image_;
  Matrix toPixels_;
  Matrix toPage_;
  // Only referred to, so the function must outlive the painter, as must the image.
  const std::function<double(const colour::Colour&)>& levelOf_;
  /// Of the pixels of one row, from 0 to 1.
  std::vector<float> covered_;
  std::vector<Crossing> crossings_;
  // Counts the crossings of all shapes so far; paint() does not reset it.
  std::size_t painted_ = 0;
};

bool Painter::findCrossings(const Shape& shape) {
  geometry::Polylines lines;
  geometry::flatten(*shape.path, then(shape.matrix, toPixels_), 0.1, lines);
  const double last = double(image_.size().height) * linesPerRow;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const std::span<const RealPoint> corners = lines[i];
    for (std::size_t k = 0; k < corners.size(); ++k) {
      RealPoint a = corners[k], b = corners[(k + 1) % corners.size()];
      const int turn = a.y < b.y ? 1 : -1;
      if (turn < 0) std::swap(a, b);
      // Lines lie in the middle of their part of a row.
      const double first = std::clamp(std::ceil(a.y * linesPerRow - 0.5), 0.0, last);
      const double end = std::clamp(std::ceil(b.y * linesPerRow - 0.5), 0.0, last);
      // Tested before adding, so that a huge outline does not fill the memory first.
      if (double(crossings_.size()) + end - first > double(mostCrossings)) return false;
      for (int line = int(first); line < int(end); ++line) {
        const double part = ((line + 0.5) / linesPerRow - a.y) / (b.y - a.y);
        crossings_.push_back({line, float(a.x + part * (b.x - a.x)), turn});
      }
    }
  }
  painted_ += crossings_.size();
  return painted_ <= mostCrossings;
}

void Painter::cover(double from, double to) {
  from = std::clamp(from, 0.0, double(covered_.size()));
  to = std::clamp(to, 0.0, double(covered_.size()));
  for (auto x = std::size_t(from); double(x) < to; ++x) {
    // From 1.25 to 3, pixel 1 gets 0.75 / 4 and pixel 2 gets 1 / 4; four full lines make 1.
    const double part = std::min(to, double(x + 1)) - std::max(from, double(x));
    covered_[x] += float(part / linesPerRow);
  }
}

Painter::Dab Painter::dabOf(const Gradient& gradient, RealPoint place) const {
  const double at = gradient.isRadial ? fills::distanceFromLight(place, gradient.light) : place.x;
  const auto& stops = gradient.stops;
  // The stops must be in order, and there must be at least one. Before the first and after the
  // last, both ends are the same stop, so room is 0 and its colour holds. At 0.3 between stops at
  // 0.2 and 0.6, part is 0.25.
  const auto next = std::ranges::upper_bound(stops, at, {}, &Stop::place);
  const Stop& to = next == stops.end() ? stops.back() : *next;
  const Stop& from = next == stops.begin() ? to : *(next - 1);
  const double room = to.place - from.place;
  const double part = room > 0 ? std::clamp((at - from.place) / room, 0.0, 1.0) : 0;
  return {std::lerp(levelOf_(from.colour), levelOf_(to.colour), part),
          std::lerp(from.opacity, to.opacity, part)};
}

void Painter::paintRow(int y, const Paint& paint) {
  Dab dab{paint.gradient ? 0 : levelOf_(paint.colour), 1};
  const Matrix toGradient =
      paint.gradient ? then(toPage_, paint.gradient->toPage.inverted()) : Matrix();
  std::uint8_t* const row = image_.row(y);
  for (std::size_t x = 0; x < covered_.size(); ++x) {
    // The pixel is emptied before anything is skipped, as the next row adds to the same buffer.
    // Rounding may bring the sum slightly above 1.
    const double covered = std::min(std::exchange(covered_[x], 0.0F), 1.0F) * paint.opacity;
    if (covered <= 0) continue;
    if (paint.gradient)
      dab = dabOf(*paint.gradient, toGradient.map(RealPoint{double(x) + 0.5, y + 0.5}));
    // White over half of a black pixel gives 128; black over half of that leaves 64.
    row[x] = std::uint8_t(std::lerp(double(row[x]), 255 * dab.level, covered * dab.opacity) + 0.5);
  }
}

bool Painter::paint(const Shape& shape) {
  crossings_.clear();
  if (!findCrossings(shape)) return false;
  std::ranges::sort(crossings_, {},
                    [](const Crossing& each) { return std::pair(each.line, each.x); });
  int winding = 0;
  for (std::size_t i = 0; i < crossings_.size(); ++i) {
    const Crossing& crossing = crossings_[i];
    winding += crossing.turn;
    const bool isInside =
        shape.rule == geometry::FillRule::evenOdd ? (winding & 1) != 0 : winding != 0;
    const int row = crossing.line / linesPerRow;
    const bool isLast = i + 1 == crossings_.size();
    // Closed outlines cross a line as often downwards as upwards, so the winding is back at 0 at
    // its end and no span runs on into the next line.
    if (isInside && !isLast) cover(crossing.x, crossings_[i + 1].x);
    // Blending waits for the last crossing of the row; done line by line, it would mix the paint
    // in several times and come out too weak.
    if (isLast || crossings_[i + 1].line / linesPerRow != row) paintRow(row, shape.fill);
  }
  return true;
}

}  // namespace

Picture pictureOfLevels(std::span<const Shape> shapes, const geometry::Box& area,
                        const std::function<double(const colour::Colour&)>& levelOf) {
  const RealPoint size{area.right - area.left, area.top - area.bottom};
  if (!(size.x > 0 && size.y > 0)) return {};
  // At 300 dots per inch, 10 by 5 inches would be 3000 dots wide, so that area gets 1500 by 750.
  const double scale = std::min(dotsPerInch / unitsPerInch, longestSide / std::max(size.x, size.y));
  const PixelSize pixels{std::max(toUnit(size.x * scale), 1), std::max(toUnit(size.y * scale), 1)};
  auto image = raster::Builder::make(raster::Kind::grey, pixels);
  if (!image) return {};
  const Matrix onPage = onto(area);
  // The page counts upwards and the rows downwards, so the top of the area, 1 in the square, must
  // land on row 0.
  Painter painter(*image,
                  then(onPage.inverted(), {double(pixels.width), 0, 0, 0, -double(pixels.height),
                                           double(pixels.height)}),
                  levelOf);
  for (const Shape& shape : shapes) {
    if (!painter.paint(shape)) return {};
  }
  return {image->finish(), onPage};
}

}  // namespace foreign
