// Where the pixels of images lie: in memory as long as they fit, the rest in files on disks that
// the user names. These have no name, and are gone with the image or the process.
#pragma once

#include <cstdint>
#include <filesystem>
#include <limits>
#include <memory>
#include <vector>

#include "base/Result.h"

namespace raster {

struct PixelMemory {
  /// For all images together, in bytes. Small ones stay in memory in any case, and so do those for
  /// which no folder has room.
  std::uint64_t most = std::numeric_limits<std::uint64_t>::max();
  /// Tried one after the other.
  std::vector<std::filesystem::path> folders = {};
};

/// Holds for pixels that are reserved from now on. For any thread.
void usePixelMemory(PixelMemory memory);

/// Pixels that cost nothing until they are written: a file may announce much more than it holds.
/// Null when there is not enough room.
std::shared_ptr<std::uint8_t[]> zeros(std::size_t bytes);
/// What to answer then.
Result lacksMemory();

}  // namespace raster
