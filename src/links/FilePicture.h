// What a drawing shows of files that belong to other programs. For any thread.
#pragma once

#include <filesystem>
#include <string>

#include "base/Threads.h"
#include "document/Node.h"
#include "raster/Image.h"

namespace links {

/// The first page where that can be read, bars for a table with numbers, or else an icon with the
/// file's name.
raster::ImagePtr pictureOf(const std::filesystem::path& path, const std::string& name, bool asIcon,
                           Progress& progress);

/// What an object shows when its file has changed: an icon stays as it is.
raster::ImagePtr newPictureOf(const std::filesystem::path& path, const document::Node& object,
                              Progress& progress);

}  // namespace links
