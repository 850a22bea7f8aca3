// Files of other programs in a drawing. The drawing shows a picture of them, or an icon, and holds
// the file itself or follows it.
#pragma once

#include <string>
#include <string_view>

#include "document/PictureLinks.h"

namespace document {

struct EmbeddedFile {
  /// Without a folder: its ending tells who can open it.
  std::string name;
  std::string bytes = {};
  /// Instead of the bytes.
  std::optional<PictureLink> link = {};
  bool isIcon = false;
};

bool isEmbeddedFile(const Node& node);
/// Its name alone; the bytes may be many.
std::string embeddedName(const Node& node);
bool showsIcon(const Node& node);
EmbeddedFile embeddedFileOf(const Node& node);
void setEmbeddedFile(Details& details, const EmbeddedFile& file);

/// As a file may be called here: nothing in a name from elsewhere leads into another folder.
std::string safeFileName(std::string_view name);

}  // namespace document
