// Bytes that were packed by zlib or gzip.
#pragma once

#include <string>
#include <string_view>

namespace foreign {

/// Larger contents are damage, or were made to fill the memory.
constexpr std::size_t longestUnpacked = std::size_t(1) << 30;

inline bool isGzip(std::string_view bytes) {
  return bytes.starts_with("\x1F\x8B");
}

/// As far as they can be read, as everybody does with damaged files.
std::string unpacked(std::string_view bytes, std::size_t longest = longestUnpacked);

}  // namespace foreign
