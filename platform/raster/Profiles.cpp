#include "raster/Profiles.h"

#include "raster/Convert.h"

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

ImagePtr labelled(const ImagePtr& image, const colour::ProfilePtr& profile) {
  if (image->properties().profile == profile) return image;
  Properties properties = image->properties();
  properties.profile = profile;
  return image->with(std::move(properties));
}

}  // namespace raster
