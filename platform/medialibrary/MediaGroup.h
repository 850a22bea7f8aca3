// The kinds of media that a library tells apart.
#pragma once

#include <bitset>
#include <cstdint>
#include <optional>
#include <string_view>

namespace medialibrary {

enum class MediaGroup : std::uint8_t {
  clipArt,
  photos,
  objects,
  borders,
  backdrops,
  samples,
  videos,
  webArt,
  sounds,
  userFiles,
};

constexpr std::size_t groupCount = 10;
using MediaGroups = std::bitset<groupCount>;

/// By what a folder's path is called anywhere, such as "PHOTOS"; nothing for most folders.
std::optional<MediaGroup> groupOfFolder(std::string_view path);

}  // namespace medialibrary
