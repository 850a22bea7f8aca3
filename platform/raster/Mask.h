// Which parts of a picture are seen.
#pragma once

#include <vector>

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// A colour, and how far each of its parts may be off.
struct ColourRange {
  Rgb colour;
  int tolerance = 0;
};

/// A mask that hides all pixels of the colours; or shows these alone. What the image's alpha hides
/// stays hidden.
Outcome<ImagePtr> maskOfColours(const Image& image, const std::vector<ColourRange>& colours,
                                bool hides, const colour::Conversion& conversion);

/// The alpha that has something to say: none where all of it is opaque.
const Image* seenAlpha(const Image& image);

/// The picture with colours behind its clear edge that are those beside it. Programs that shrink
/// colours and clearness one without the other would show a dark rim, or a light one. Whole bytes
/// only.
Outcome<ImagePtr> withColoursBehindEdges(const Image& image);

}  // namespace raster
