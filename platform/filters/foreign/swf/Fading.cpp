#include "filters/foreign/swf/Fading.h"

#include <algorithm>
#include <cmath>

#include "filters/foreign/Mapping.h"
#include "raster/Builder.h"

namespace foreign::swf {

namespace {

class Fading {
 public:
  explicit Fading(const Gradient& gradient)
      : gradient_(gradient),
        fromPage_(gradient.toPage.isInvertible() ? gradient.toPage.inverted() : Matrix()) {}

  double at(RealPoint page) const {
    const RealPoint p = fromPage_.map(page);
    const double place = gradient_.isRadial ? std::hypot(p.x, p.y) : p.x;
    const auto next = std::ranges::lower_bound(gradient_.stops, place, {}, &Stop::place);
    if (next == gradient_.stops.end())
      return next == gradient_.stops.begin() ? 1 : next[-1].opacity;
    if (next == gradient_.stops.begin()) return next->opacity;
    const double length = next->place - next[-1].place;
    const double part = length > 0 ? (place - next[-1].place) / length : 1;
    return std::lerp(next[-1].opacity, next->opacity, part);
  }

  Paint of(Paint paint) const {
    auto gradient = std::make_shared<Gradient>(paint.gradient ? *paint.gradient : gradient_);
    for (Stop& stop : gradient->stops) {
      if (paint.gradient) {
        stop.opacity *= at(gradient->toPage.map(RealPoint{stop.place, 0}));
      } else {
        stop.colour = paint.colour;
      }
    }
    paint.gradient = std::move(gradient);
    return paint;
  }

 private:
  const Gradient& gradient_;
  const Matrix fromPage_;
};

}  // namespace

std::vector<Shape> faded(const Shape& shape, const Gradient& gradient) {
  const Fading fading(gradient);
  std::vector<Shape> parts;
  if (!shape.fill.isNone()) {
    parts.push_back(shape);
    parts.back().line = {};
    parts.back().fill = fading.of(shape.fill);
  }
  if (!shape.line.isNone()) {
    geometry::Path path = *shape.path;
    path.transform(shape.matrix);
    const Paint ink{.colour = shape.line.colour, .opacity = shape.line.opacity};
    parts.push_back(inkedWith(fading.of(ink), path, shape.line.pen));
  }
  return parts;
}

std::optional<Picture> faded(const Picture& picture, const Gradient& gradient) {
  const Fading fading(gradient);
  const raster::Image& image = *picture.image;
  auto mask = raster::Builder::make(raster::Kind::mask, image.size());
  if (!mask) return std::nullopt;
  for (int y = 0; y < image.height(); ++y) {
    const std::uint8_t* const own = image.alpha() ? image.alpha()->row(y) : nullptr;
    for (int x = 0; x < image.width(); ++x) {
      const RealPoint place{(x + 0.5) / image.width(), 1 - (y + 0.5) / image.height()};
      const double opacity = fading.at(picture.matrix.map(place));
      mask->row(y)[x] = std::uint8_t(std::lround((own ? own[x] : 255) * opacity));
    }
  }
  raster::Properties properties = image.properties();
  properties.alpha = mask->finish();
  return Picture{image.with(std::move(properties)), picture.matrix};
}

}  // namespace foreign::swf
