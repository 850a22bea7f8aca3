/*
 * Keeps a file of another program in the numbered properties of a drawing object and reads it
 * back. A file has either its bytes stored there or a link, and its look is packed into one
 * number. Names are stored as given and pass through safeFileName whenever they are read.
 */
#include "document/EmbeddedFiles.h"

#include <algorithm>
#include <cstring>

#include "document/NumberedProperties.h"

namespace document {

namespace {

/// They stand in files.
constexpr std::int64_t icon = 1, chart = 2;

}  // namespace

bool isEmbeddedFile(const Node& node) {
  return node.pathType == PathType::embedded &&
         findProperty<std::string>(node, embeddedNameProperty);
}

std::string embeddedName(const Node& node) {
  const auto* const name = findProperty<std::string>(node, embeddedNameProperty);
  // Empty only where the property is missing, since safeFileName turns an empty name into "file".
  return name ? safeFileName(*name) : std::string();
}

EmbeddedLook embeddedLookOf(const Node& node) {
  const auto look = propertyOf<std::int64_t>(node, embeddedLookProperty);
  return {.isIcon = (look & icon) != 0, .isChart = (look & chart) != 0};
}

EmbeddedFile embeddedFileOf(const Node& node) {
  EmbeddedFile file{embeddedName(node)};
  if (const auto* const bytes = findProperty<std::vector<std::byte>>(node, embeddedBytesProperty))
    file.bytes.assign(reinterpret_cast<const char*>(bytes->data()), bytes->size());
  file.link = fileLinkOf(node);
  file.look = embeddedLookOf(node);
  return file;
}

void setEmbeddedFile(Details& details, const EmbeddedFile& file) {
  details.properties[embeddedNameProperty] = file.name;
  // Old bytes and look must go first: below, bytes are written only without a link, and a look
  // only if not zero.
  details.properties.erase(embeddedBytesProperty);
  details.properties.erase(embeddedLookProperty);
  if (!file.link) {
    std::vector<std::byte> bytes(file.bytes.size());
    std::memcpy(bytes.data(), file.bytes.data(), bytes.size());
    details.properties[embeddedBytesProperty] = std::move(bytes);
  }
  const std::int64_t look = (file.look.isIcon ? icon : 0) | (file.look.isChart ? chart : 0);
  if (look != 0) details.properties[embeddedLookProperty] = look;
  setPictureLink(details, file.link);
}

void forgetEmbeddedFile(Node& object) {
  // Changed in a copy, so that whoever shares the old details keeps them. The object must have
  // details.
  auto details = std::make_shared<Details>(*object.details);
  for (const PropertyNumber number :
       {embeddedNameProperty, embeddedBytesProperty, embeddedLookProperty})
    details->properties.erase(number);
  setPictureLink(*details, std::nullopt);
  object.details = std::move(details);
  object.pathType = PathType::bitmap;
}

std::string safeFileName(std::string_view name) {
  // Without a separator, npos + 1 wraps to 0 and the whole name stays.
  name = name.substr(name.find_last_of("/\\") + 1);
  std::string safe;
  for (const char sign : name) {
    // Where char is signed, bytes of UTF-8 letters are negative and would be dropped without the
    // cast.
    if (static_cast<unsigned char>(sign) >= ' ') safe += sign;
  }
  // A name of points alone is a folder, one that begins so is hidden, and with a line a command
  // takes it for a switch.
  const std::size_t start = safe.find_first_not_of(".-");
  safe.erase(0, std::min(start, safe.size()));
  constexpr std::size_t longest = 200;
  if (safe.size() > longest) {
    const auto isInsideLetter = [](char sign) { return (sign & 0xC0) == 0x80; };
    // Cuts at the front, so that the ending survives, and moves on past UTF-8 continuation bytes:
    // fewer than 200 bytes may remain.
    safe.erase(safe.begin(), std::find_if_not(safe.end() - longest, safe.end(), isInsideLetter));
  }
  return safe.empty() ? "file" : safe;
}

}  // namespace document
