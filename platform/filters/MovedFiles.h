// Drawings that were moved together with the files that they follow.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>

#include "document/Draft.h"
#include "document/PageData.h"
#include "document/PictureLinks.h"
#include "filters/Drawing.h"

namespace filters {

/// Those that the backgrounds of its pages follow.
std::set<std::string> backgroundFilesOf(const document::Version& drawing);
/// Keeps those of the backgrounds for which `change` answers yes.
void changeBackgrounds(document::Draft& draft,
                       const std::function<bool(document::PageBackground&)>& change);

/// Where the files of a drawing lie now, by where they lay: those that are found as they lay beside
/// it.
using MovedFiles = std::map<std::string, document::PictureLink>;
/// Of a drawing that is read, copies count that came with it. One that is being saved elsewhere
/// goes on with the files that it has, as long as they are there.
enum class Moved { read, saved };
MovedFiles movedFiles(const document::Version& drawing, const com::Storage& others,
                      const std::filesystem::path& file, Moved how);
/// Says in what goes into a file where that lies.
void keepPlace(com::Storage& others, const std::filesystem::path& file, bool followsFiles);

void follow(document::Draft& draft, const MovedFiles& moved);
/// The same for one that was just read. Answers whether any of its files has moved.
bool followMovedFiles(Drawing& drawing, const std::filesystem::path& file);

}  // namespace filters
