// What a scanned page says about itself: how crooked it lies, and where there is anything on it.
#pragma once

#include "raster/effects/Run.h"

namespace raster::effects {

/// By how many hundredths of a degree the page is turned, anticlockwise: from the edges of the paper
/// or, where none is to be seen, from lines of text or of a drawing. 0 where nothing tells.
Outcome<int> skewOf(const Image& image, const Run& run);

/// All of the page where it is empty.
Outcome<PixelRect> contentOf(const Image& image, const Run& run);

/// What is left of a page without its empty margin. Thin lines count too, which contentOf() takes
/// for dust.
Outcome<PixelRect> drawnArea(const Image& image, const Run& run);

struct Straighten {
  int angle = 0;  ///< by which the page is turned, in hundredths of a degree, anticlockwise
  int cropsToContent = 0;  ///< without the empty margin
};
/// Turns a page back. It grows so that nothing is lost, and has white corners.
Outcome<ImagePtr> straightened(const Image& image, const Straighten& straighten, const Run& run);

}  // namespace raster::effects
