// Files of other programs as objects of a drawing: put there, shown, and taken out again.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>

#include "base/Files.h"
#include "document/EmbeddedFiles.h"
#include "module/docview/WVGDoc.h"

namespace links {

struct EmbedOptions {
  /// The drawing follows the file instead of holding it.
  bool isLinked = false;
  bool asIcon = false;
  /// Its middle; the usual place without one.
  std::optional<Point> place = {};
  /// It becomes as large as this lets it.
  std::optional<Rect> room = {};
  /// In which the file lies that is read: it goes when that is done.
  std::optional<TemporaryFile> folder = {};
};

/// The drawing waits while the file is read. It may be of any kind; nothing of it is ever run.
void embedFile(WVGDoc& document, const std::filesystem::path& path,
               const EmbedOptions& options = {});

/// What the drawing shows of a file: its first page where that can be read, or else an icon with
/// its name. For any thread.
raster::ImagePtr pictureOf(const std::filesystem::path& path, const std::string& name, bool asIcon,
                           Progress& progress);

/// Shows objects as icons, or shows what is in them. One step. The icon is the usual one, or the
/// picture in a file.
void showAsIcons(WVGDoc& document, const document::Nodes& objects, bool on,
                 const std::filesystem::path& icon = {});

/// A file with what an object holds, in a folder that only the user can look into.
Outcome<std::filesystem::path> writeInto(const std::filesystem::path& folder,
                                         const document::Node& object);

}  // namespace links
