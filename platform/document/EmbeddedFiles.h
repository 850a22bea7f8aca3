// Files of other programs in a drawing. The drawing shows a picture of them, or an icon, and holds
// the file itself or follows it.
#pragma once

#include <string>
#include <string_view>

#include "document/PictureLinks.h"

namespace document {

/// What the drawing shows of it: its first page, unless one of these is wanted.
struct EmbeddedLook {
  bool isIcon = false;
  /// Of a table: bars for its numbers.
  bool isChart = false;
};

struct EmbeddedFile {
  /// Without a folder: its ending tells who can open it.
  std::string name;
  std::string bytes = {};
  /// Instead of the bytes.
  std::optional<PictureLink> link = {};
  EmbeddedLook look = {};
};

bool isEmbeddedFile(const Node& node);
/// Its name alone; the bytes may be many.
std::string embeddedName(const Node& node);
EmbeddedLook embeddedLookOf(const Node& node);
EmbeddedFile embeddedFileOf(const Node& node);
void setEmbeddedFile(Details& details, const EmbeddedFile& file);
/// What the object shows is a picture like others from then on.
void forgetEmbeddedFile(Node& object);

/// As a file may be called here: nothing in a name from elsewhere leads into another folder.
std::string safeFileName(std::string_view name);

}  // namespace document
