// The same picture cut, turned, mirrored or in another size. Properties stay, alpha goes along.
#pragma once

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// The same picture, as large on the page, with no side of more pixels than that.
ImagePtr reducedTo(const ImagePtr& image, int longestSide);

/// What lies outside the image is left out; fails where nothing is left.
Outcome<ImagePtr> cropped(const Image& image, const PixelRect& area);

/// The opposite: `area` reaches beyond the image. What is new is white paper, or hidden where the
/// image has alpha; `isClear` hides it in any case.
Outcome<ImagePtr> extended(const Image& image, const PixelRect& area,
                           const colour::Conversion& conversion, bool isClear = false);

/// By quarters, clockwise.
Outcome<ImagePtr> turned(const Image& image, int quarters);

/// Left becomes right, or top becomes bottom.
Outcome<ImagePtr> mirrored(const Image& image, bool leftToRight);

enum class Scaling {
  nearest,  ///< pixels stay as they are: the only way for places in a palette
  smooth,   ///< averages where the picture shrinks, blends where it grows
};

/// The resolution changes with the size, so that the picture stays as large on paper.
Outcome<ImagePtr> resized(const Image& image, PixelSize size, Scaling scaling = Scaling::smooth);

}  // namespace raster
