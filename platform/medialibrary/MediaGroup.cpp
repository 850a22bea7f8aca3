/*
 * Tells the media group of a folder by the first known name that occurs anywhere in its path, in
 * any case.
 */
#include "medialibrary/MediaGroup.h"

#include <array>
#include <string>

#include "base/Text.h"
#include "medialibrary/CatalogueNames.h"

namespace medialibrary {

std::optional<MediaGroup> groupOfFolder(std::string_view path) {
  // The position of a name is the value of its MediaGroup, so both must keep the same order.
  static const std::array<std::string, groupCount> names = {
      "CLIPART",   "PHOTOS",   "OBJECTS",
      "BORDERS",   "BACKDROP", toUpper(CatalogueNames::ofThisCountry().samplesFolder),
      "VIDEOS",    "WEBART",   "SOUNDS",
      "USER FILES"};
  const std::string inCapitals = toUpper(path);
  for (std::size_t i = 0; i < groupCount; ++i) {
    if (inCapitals.find(names[i]) != std::string::npos) return MediaGroup(i);
  }
  return std::nullopt;
}

}  // namespace medialibrary
