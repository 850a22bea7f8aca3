// Memory that costs nothing until it is written: a file may announce much more than it holds.
#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>

namespace raster {

/// Null when there is not enough.
inline std::shared_ptr<std::uint8_t[]> zeros(std::size_t bytes) {
  auto* memory = static_cast<std::uint8_t*>(std::calloc(bytes, 1));
  if (!memory) return nullptr;
  return {memory, std::free};
}

}  // namespace raster
