/*
 * Passes shapes, texts and pictures on to another port after changing their colours from one
 * profile to those of a conversion. Fills, hatch lines, gradient stops and outlines run one by one
 * through the same pixel conversion, made once in the constructor. Pictures keep their pixels and
 * are labelled with the profile instead, unless they carry one.
 */
#include "filters/foreign/OtherColours.h"

#include <algorithm>
#include <array>

#include "raster/Profiles.h"

namespace foreign {

using colour::Colour;
using colour::Conversion;

OtherColours::OtherColours(colour::ProfilePtr from, const Conversion& into, Port& to)
    : Passing(to),
      from_(std::move(from)),
      way_(into.pixels(colour::PixelFormat::rgb8, colour::PixelFormat::rgb8, from_)) {}

Colour OtherColours::changed(const Colour& colour) const {
  using enum colour::Model;
  // Colours of any model outside this list come back untouched.
  if (std::ranges::count(std::array{cmy, rgb, rgb16, hsb, hls, yiq}, colour.model()) == 0)
    return colour;
  const colour::Rgb before = Conversion::plain()->rgb(colour);
  // The bytes of a pixel lie in the order blue, green, red, so index 2 is red when they are read
  // back.
  std::uint8_t now[] = {before.blue, before.green, before.red};
  way_->row(now, now, 1);
  return Colour::rgb(now[2], now[1], now[0]);
}

Paint OtherColours::changed(Paint paint) const {
  paint.colour = changed(paint.colour);
  for (HatchLines& lines : paint.hatch) lines.line.colour = changed(lines.line.colour);
  if (!paint.gradient) return paint;
  // The gradient may be shared with other paints, so a copy is changed and the original stays as
  // it was.
  auto gradient = std::make_shared<Gradient>(*paint.gradient);
  for (Stop& stop : gradient->stops) stop.colour = changed(stop.colour);
  paint.gradient = std::move(gradient);
  return paint;
}

void OtherColours::shape(const Shape& shape) {
  Shape now = shape;
  now.fill = changed(shape.fill);
  now.line.colour = changed(shape.line.colour);
  to_.shape(now);
}

void OtherColours::text(const Text& text) {
  Text now = text;
  now.fill = changed(text.fill);
  now.line.colour = changed(text.line.colour);
  to_.text(now);
}

void OtherColours::picture(const Picture& picture) {
  Picture now = picture;
  if (picture.image && !picture.image->properties().profile) {
    raster::ImagePtr& labelled = pictures_[picture.image];
    if (!labelled) labelled = raster::labelled(picture.image, from_);
    now.image = labelled;
  }
  to_.picture(now);
}

std::shared_ptr<const Conversion> withCommonColours(const Conversion& colours) {
  colour::WorkingSpace space = colours.space();
  space.rgb = nullptr;
  return *Conversion::make(space);
}

}  // namespace foreign
