// Bitmaps as the clipboard, embedded objects and old files keep them: a header, a palette, and rows
// from bottom to top.
#pragma once

#include <string>
#include <string_view>

#include "base/Result.h"
#include "raster/Image.h"

namespace raster {

/// `pixelsAt` is where the pixels begin when a file says so; otherwise they follow the palette.
Outcome<ImagePtr> fromDib(std::string_view bytes, std::size_t pixelsAt = 0);

/// Black and white, greys, palettes and RGB; other kinds and alpha must be converted before.
Outcome<std::string> toDib(const Image& image);

/// How many bytes stand before the pixels.
std::size_t dibHeaderSize(std::string_view bytes);

}  // namespace raster
