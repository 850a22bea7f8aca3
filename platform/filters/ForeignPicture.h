// Pictures from outside the program. All are decoded in the reader's process, so that a file made
// to harm its reader harms nobody: see foreign/ReadApart.h.
#pragma once

#include "base/Files.h"
#include "base/Threads.h"
#include "raster/Files.h"

namespace filters {

Outcome<raster::FileHeader> readPictureHeader(const InputFile& file);
/// With `longestSide` larger ones come reduced to as many pixels, which is much quicker.
Outcome<raster::ImagePtr> readPicture(const InputFile& file, Progress& progress, int image = 0,
                                      int longestSide = 0);

/// One that is part of another file, such as its thumbnail. One with longer sides is refused.
Outcome<raster::ImagePtr> readSmallPicture(std::string_view bytes, int longestSide);

}  // namespace filters
