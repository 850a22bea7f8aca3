/*
 * Recognises two colour matrices in SVG filters and applies them to a drawing without making a
 * picture of it. `recolouringOf` tells which one a filter is; a `Recolourer` then stands before
 * another port, changes copies of what is drawn and passes them on, while layers and groups go
 * through untouched.
 */
#include "filters/foreign/svg/Filters.h"

#include <algorithm>
#include <cmath>

#include "colour/Conversion.h"
#include "filters/foreign/svg/Values.h"
#include "raster/Builder.h"

namespace foreign::svg {

namespace {

bool isMatrix(const Element& filter, std::initializer_list<double> wanted) {
  // Lists of another length are not equal either, so a missing attribute matches nothing.
  return std::ranges::equal(numbers(filter.attribute("values")), wanted,
                            [](double a, double b) { return std::abs(a - b) < 0.01; });
}

}  // namespace

Recolouring recolouringOf(const Element& filter) {
  const Element* only = nullptr;
  for (const Element* child : filter.children) {
    // Children without a name are no filter steps and do not count.
    if (child->name.empty()) continue;
    if (only) return Recolouring::none;
    only = child;
  }
  if (!only || only->name != "feColorMatrix") return Recolouring::none;
  // Each row makes one channel from red, green, blue, opacity and 1: here red becomes 1 - red, and
  // the opacity stays.
  if (isMatrix(*only, {-1, 0, 0, 0, 1, 0, -1, 0, 0, 1, 0, 0, -1, 0, 1, 0, 0, 0, 1, 0}))
    return Recolouring::inverted;
  if (isMatrix(*only, {0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0}))
    return Recolouring::white;
  return Recolouring::none;
}

colour::Colour Recolourer::changed(const colour::Colour& colour) const {
  // Otherwise what has no fill or no line would get one.
  if (colour.isNone()) return colour;
  if (recolouring_ == Recolouring::white) return colour::Colour::white();
  const colour::Rgb c = colour::Conversion::plain()->rgb(colour);
  // Whatever is not `white` ends here, so a `Recolourer` must not be made with `none`.
  return colour::Colour::rgb(255 - c.red, 255 - c.green, 255 - c.blue);
}

void Recolourer::change(Paint& paint) const {
  paint.colour = changed(paint.colour);
  if (!paint.gradient) return;
  // The gradient is shared and const, so a copy is changed.
  auto gradient = std::make_shared<Gradient>(*paint.gradient);
  for (Stop& stop : gradient->stops) stop.colour = changed(stop.colour);
  paint.gradient = std::move(gradient);
}

void Recolourer::shape(const Shape& shape) {
  Shape other = shape;
  change(other.fill);
  other.line.colour = changed(shape.line.colour);
  port_.shape(other);
}

void Recolourer::text(const Text& text) {
  Text other = text;
  change(other.fill);
  other.line.colour = changed(text.line.colour);
  port_.text(other);
}

void Recolourer::picture(const Picture& picture) {
  const auto leave = [&] {
    port_.lost(Loss::filterEffect);
    port_.picture(picture);
  };
  if (!picture.image || recolouring_ != Recolouring::white) return leave();
  auto white = raster::Builder::make(raster::Kind::grey, picture.image->size());
  if (!white) return leave();
  white->fill({0, 0, picture.image->width(), picture.image->height()}, colour::Colour::white(),
              *colour::Conversion::plain());
  // The opacity is all that remains of the picture: white where it was opaque, clear where it was
  // clear.
  white->properties.alpha = picture.image->properties().alpha;
  Picture other = picture;
  other.image = white->finish();
  port_.picture(other);
}

}  // namespace foreign::svg
