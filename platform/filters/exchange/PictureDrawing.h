// Files of any format as drawings; pictures made of pixels become drawings that hold nothing else.
#pragma once

#include <filesystem>

#include "base/Result.h"
#include "base/Threads.h"
#include "filters/Filter.h"
#include "raster/Image.h"

namespace filters {

/// As large as its resolution says, with its middle in the middle of the page.
Outcome<document::Drawing> drawingOf(const raster::ImagePtr& image);
/// Each on a page of its own.
Outcome<document::Drawing> drawingOf(const std::vector<raster::ImagePtr>& images);

/// The format is known by the content of the file, unless its number is given.
Outcome<Drawing> readDrawing(const std::filesystem::path& path, Progress& progress,
                             const ReadRequest& request = {}, int format = 0);

}  // namespace filters
