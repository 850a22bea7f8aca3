// Colours that the user hides in a bitmap. They are hidden by the picture's alpha, which has the
// alpha from before as its own: so a mask can be changed and taken off at any time.
#pragma once

#include <functional>
#include <optional>

#include "base/Result.h"
#include "document/Node.h"
#include "raster/ColourMask.h"

namespace document {

/// Nothing where no colours are hidden.
std::optional<raster::ColourMask> colourMaskOf(const Node& bitmap);
bool hasSameColourMask(const Node& a, const Node& b);

/// In the place of the mask that the picture has. Without one all is seen as before.
Result setColourMask(Details& bitmap, const std::optional<raster::ColourMask>& mask,
                     const colour::Conversion& colours);

/// As it would be without a mask.
raster::ImagePtr unmaskedPicture(const Node& bitmap);
/// The bitmap has got pixels that know nothing of its mask.
Result renewColourMask(Details& bitmap, const raster::ColourMask& mask,
                       const colour::Conversion& colours);

/// A change of a bitmap's pixels that minds the colours which a mask hides.
Outcome<raster::ImagePtr> changedImage(
    const Node& bitmap,
    const std::function<Outcome<raster::ImagePtr>(const raster::Image&)>& change);

}  // namespace document
