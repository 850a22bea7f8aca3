// Whole numbers in bytes, the lowest byte first, as most file formats have them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

/// The number at a place; all of its bytes must be there.
template <class Number>
Number numberAt(std::string_view bytes, std::size_t at) {
  std::uint64_t value = 0;
  for (std::size_t i = sizeof(Number); i-- > 0;) {
    value = value << 8 | static_cast<unsigned char>(bytes[at + i]);
  }
  return static_cast<Number>(value);
}

template <class Number>
void appendNumber(std::string& bytes, Number value) {
  for (std::size_t i = 0; i < sizeof(Number); ++i) {
    bytes += static_cast<char>(std::uint64_t(value) >> (8 * i));
  }
}
