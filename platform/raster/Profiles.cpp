#include "raster/Profiles.h"

#include "raster/Convert.h"
#include "raster/Rows.h"

namespace raster {

Outcome<ImagePtr> toldBy(const ImagePtr& image, const colour::ProfilePtr& profile) {
  if (image->kind() != Kind::rgb) return image;
  const auto conversion = colour::Conversion::make({.rgb = profile});
  if (!conversion) return conversion.result();
  const colour::ProfilePtr& own = image->properties().profile;
  const auto told =
      converted(*labelled(image, own ? own : colour::Profile::sRgb()), Kind::rgb, **conversion);
  return told ? Outcome(labelled(*told, profile)) : told;
}

Outcome<ImagePtr> withoutProfile(const Image& image, const colour::Conversion& conversion) {
  if (image.kind() == Kind::rgb) return converted(image, Kind::rgb, conversion);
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
  if (colour.isNone() || image.kind() != Kind::rgb || !image.properties().profile) return colour;
  std::uint8_t seen[3];
  Rows(image, colour::PixelFormat::rgb8, conversion).read(place.y, place.x, 1, seen);
  return colour::Colour::rgb(seen[2], seen[1], seen[0]);
}

}  // namespace raster
