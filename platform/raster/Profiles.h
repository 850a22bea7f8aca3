// Pictures and the profiles that say what their numbers mean.
#pragma once

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// The same picture with the numbers that show it under another profile, which it carries from then
/// on. What is not in RGB stays as it is.
Outcome<ImagePtr> toldBy(const ImagePtr& image, const colour::ProfilePtr& profile);

/// The same numbers under another profile, or under none.
ImagePtr labelled(const ImagePtr& image, const colour::ProfilePtr& profile);

}  // namespace raster
