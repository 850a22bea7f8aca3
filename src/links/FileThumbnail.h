// Office programs put a small picture of the first page into their files, which are archives.
#pragma once

#include <filesystem>

#include "raster/Image.h"

namespace links {

/// Null where there is none. For any thread.
raster::ImagePtr thumbnailIn(const std::filesystem::path& path);

}  // namespace links
