/*
 * Stands before a writer and turns the red, green and blue of fills, outlines and gradient stops
 * from the drawing's profile into plain ones, then passes the object on. Pictures aren't
 * converted, but labelled with that profile. The writer has to work with the conversion from
 * `after`, or the colours would be converted a second time.
 */
#include "filters/foreign/CommonColours.h"

#include <algorithm>
#include <array>

#include "raster/Profiles.h"

namespace foreign {

using colour::Colour;
using colour::Conversion;

CommonColours::CommonColours(colour::ProfilePtr own, Port& to)
    : Passing(to),
      own_(std::move(own)),
      way_(Conversion::plain()->pixels(colour::PixelFormat::rgb8, colour::PixelFormat::rgb8,
                                       own_)) {}

std::shared_ptr<const Conversion> CommonColours::after(
    const std::shared_ptr<const Conversion>& colours) {
  colour::WorkingSpace space = colours->space();
  space.rgb = nullptr;
  return *Conversion::make(space);
}

Colour CommonColours::common(const Colour& colour) const {
  using enum colour::Model;
  if (std::ranges::count(std::array{rgb, rgb16, hsb, hls, yiq}, colour.model()) == 0) return colour;
  const colour::Rgb own = Conversion::plain()->rgb(colour);
  // The bytes of a pixel lie blue first, and the row is converted in place.
  std::uint8_t seen[] = {own.blue, own.green, own.red};
  way_->row(seen, seen, 1);
  return Colour::rgb(seen[2], seen[1], seen[0]);
}

Paint CommonColours::common(Paint paint) const {
  paint.colour = common(paint.colour);
  if (!paint.gradient) return paint;
  // Other paints may share the gradient, so its stops are changed in a copy.
  auto gradient = std::make_shared<Gradient>(*paint.gradient);
  for (Stop& stop : gradient->stops) stop.colour = common(stop.colour);
  paint.gradient = std::move(gradient);
  return paint;
}

void CommonColours::shape(const Shape& shape) {
  Shape told = shape;
  told.fill = common(shape.fill);
  told.line.colour = common(shape.line.colour);
  to_.shape(told);
}

void CommonColours::text(const Text& text) {
  Text told = text;
  told.fill = common(text.fill);
  told.line.colour = common(text.line.colour);
  to_.text(told);
}

void CommonColours::picture(const Picture& picture) {
  Picture told = picture;
  if (picture.image && !picture.image->properties().profile) {
    // The same image told again gets the same labelled one, not a second copy.
    raster::ImagePtr& labelled = pictures_[picture.image];
    if (!labelled) labelled = raster::labelled(picture.image, own_);
    told.image = labelled;
  }
  to_.picture(told);
}

}  // namespace foreign
