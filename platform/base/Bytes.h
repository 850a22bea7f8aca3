// Raw bytes, and where they go.
#pragma once

#include <cstddef>
#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "base/Result.h"

using Bytes = std::vector<std::byte>;
using ByteView = std::span<const std::byte>;

/// Takes the next bytes of a stream. A failure ends the writing.
using Sink = std::function<Result(ByteView)>;

inline ByteView bytesOf(std::string_view text) {
  return std::as_bytes(std::span(text.data(), text.size()));
}

inline std::string_view textOf(ByteView bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
