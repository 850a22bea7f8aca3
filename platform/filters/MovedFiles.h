// Drawings that were moved together with the files that they follow.
#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "document/Draft.h"
#include "document/PictureLinks.h"
#include "filters/Drawing.h"

namespace filters {

/// Where the files of a drawing lie now, by where they lay: those that are gone there, and are
/// found as they lay beside it.
using MovedFiles = std::map<std::string, document::PictureLink>;
MovedFiles movedFiles(const document::Version& drawing, const com::Storage& others,
                      const std::filesystem::path& file);
/// Says in what goes into a file where that lies.
void keepPlace(com::Storage& others, const std::filesystem::path& file, bool followsFiles);

void follow(document::Draft& draft, const MovedFiles& moved);
/// The same for one that was just read. Answers whether any of its files has moved.
bool followMovedFiles(Drawing& drawing, const std::filesystem::path& file);

}  // namespace filters
