// What a drawing shows of files that belong to other programs. For any thread.
#pragma once

#include <filesystem>
#include <string>

#include "base/Threads.h"
#include "document/EmbeddedFiles.h"
#include "raster/Image.h"

namespace links {

/// The first page where that can be read, or the small picture of it that the file holds; the cells
/// of a table, or bars for its numbers; or else an icon with the file's name.
raster::ImagePtr pictureOf(const std::filesystem::path& path, const std::string& name,
                           document::EmbeddedLook look, Progress& progress);

/// Above the caption, or a picture of one's own in place of the usual sheet.
raster::ImagePtr iconOf(const std::string& caption, const raster::ImagePtr& own = {});

/// What an object shows when its file has changed: an icon stays as it is.
raster::ImagePtr newPictureOf(const std::filesystem::path& path, const document::Node& object,
                              Progress& progress);

}  // namespace links
