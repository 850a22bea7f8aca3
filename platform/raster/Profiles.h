// Pictures and the profiles that say what their numbers mean.
#pragma once

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// The same picture with the numbers that show it under another profile, which it carries from then
/// on. What is not in RGB stays as it is.
Outcome<ImagePtr> toldBy(const ImagePtr& image, const colour::ProfilePtr& profile);

/// The same picture for files that don't say what their numbers mean. They become those of the
/// drawing; only inks stay as they are.
Outcome<ImagePtr> withoutProfile(const Image& image, const colour::Conversion& conversion);

/// The same numbers under another profile, or under none.
ImagePtr labelled(const ImagePtr& image, const colour::ProfilePtr& profile);

/// The colour of a pixel as it is seen: red, green and blue of a picture with a profile of its own
/// mean other colours than those of the drawing. None beside the picture.
colour::Colour seenColourAt(const Image& image, PixelPoint place,
                            const colour::Conversion& conversion);

}  // namespace raster
