#pragma once

#include <cstddef>
#include <string>

namespace albums {

/// A path in fewer characters than `maximum`: the name at its end stays, and three dots stand for
/// folders in the middle.
std::string CompactPath(const std::string& path, std::size_t maximum);

}  // namespace albums
