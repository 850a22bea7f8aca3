// Files of other programs as objects of a drawing: put there, shown, and taken out again.
#pragma once

#include <filesystem>
#include <optional>
#include <vector>

#include "base/Files.h"
#include "document/EmbeddedFiles.h"
#include "module/links/FileStep.h"

namespace links {

struct EmbedOptions {
  /// The drawing follows the files instead of holding them.
  bool isLinked = false;
  document::EmbeddedLook look = {};
  /// Of an icon: the file's name unless there is another.
  std::string caption = {};
  /// A file with the picture for an icon, in place of the usual one.
  std::filesystem::path icon = {};
  /// The middle of the first one. Without it they come where they hide nothing.
  std::optional<Point> place = {};
  /// They become as large as this lets them.
  std::optional<Rect> room = {};
  /// In which the files lie that are read: it goes when that is done.
  std::optional<TemporaryFile> folder = {};
};

/// Larger ones are linked.
constexpr std::uint64_t largestEmbeddedFile = 256 << 20;

/// Puts files of any kind into the drawing; nothing of them is ever run. A picture that is linked,
/// and not as an icon, prints from its file as imported ones do. One that cannot be read keeps none
/// of the others out; the answer names it.
FileStep embedding(WVGDoc& document, std::vector<std::filesystem::path> files,
                   const EmbedOptions& options = {});

/// What the program begins itself, for the user to go on with.
enum class NewFile { note, table };
std::string nameOf(NewFile kind);
Outcome<FileStep> embeddingNew(WVGDoc& document, NewFile kind, EmbedOptions options = {});

/// An object takes over what its file has become. One step.
Result takeContent(WVGDoc& document, const WNodeHandle& object, const raster::ImagePtr& picture,
                   const document::EmbeddedFile& file);

/// Shows objects as icons, or shows what is in them. One step. The icon is the usual one, or the
/// picture in a file.
void showAsIcons(WVGDoc& document, const document::Nodes& objects, bool on,
                 const std::filesystem::path& icon = {});

/// A file with what an object holds, in a folder that only the user can look into.
Outcome<std::filesystem::path> writeInto(const std::filesystem::path& folder,
                                         const document::Node& object);

}  // namespace links
