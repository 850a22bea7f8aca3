#include "raster/Profiles.h"

#include "colour/PixelConversions.h"
#include "raster/Convert.h"
#include "raster/Rows.h"

namespace raster {

namespace {

using colour::Model;

/// Of its numbers, be they in a palette.
Model modelOf(const Image& image) {
  return colour::modelOf(pixelFormatOf(image.kind()));
}

}  // namespace

Outcome<ImagePtr> toldBy(const ImagePtr& image, const colour::ProfilePtr& profile) {
  if (modelOf(*image) != Model::rgb) return image;
  const auto conversion = colour::Conversion::make({.rgb = profile});
  if (!conversion) return conversion.result();
  const colour::ProfilePtr& own = image->properties().profile;
  const auto told =
      converted(*labelled(image, own ? own : colour::Profile::sRgb()), image->kind(), **conversion);
  return told ? Outcome(labelled(*told, profile)) : told;
}

Outcome<ImagePtr> withoutProfile(const Image& image, const colour::Conversion& conversion) {
  if (modelOf(image) != Model::cmyk) return converted(image, image.kind(), conversion);
  Properties properties = image.properties();
  properties.profile = nullptr;
  return image.with(std::move(properties));
}

ImagePtr labelled(const ImagePtr& image, const colour::ProfilePtr& profile) {
  if (image->properties().profile == profile) return image;
  Properties properties = image->properties();
  properties.profile = profile;
  return image->with(std::move(properties));
}

colour::Colour seenColourAt(const Image& image, PixelPoint place,
                            const colour::Conversion& conversion) {
  const colour::Colour colour = image.colourAt(place);
  if (colour.isNone() || modelOf(image) != Model::rgb || !image.properties().profile) return colour;
  std::uint8_t seen[3];
  Rows(image, colour::PixelFormat::rgb8, conversion).read(place.y, place.x, 1, seen);
  return colour::Colour::rgb(seen[2], seen[1], seen[0]);
}

}  // namespace raster
