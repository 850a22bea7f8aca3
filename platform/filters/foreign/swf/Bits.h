// What vector movies are written with: numbers of whole bytes, and records of single bits.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Geometry.h"
#include "base/LittleEndian.h"

namespace foreign::swf {

/// Movies count in twentieths of a pixel, of which an inch has 96, and downwards.
constexpr double twipsPerUnit = 20 * 96.0 / unitsPerInch;

/// Numbers of any width, the highest bit first.
class Bits {
 public:
  explicit Bits(std::string& bytes) : bytes_(bytes) {}

  void put(std::uint32_t value, int width) {
    for (int bit = width; bit-- > 0;) {
      if (free_ == 0) {
        bytes_ += '\0';
        free_ = 8;
      }
      --free_;
      bytes_.back() = char(bytes_.back() | (value >> bit & 1) << free_);
    }
  }
  /// With its sign.
  void putSigned(std::int32_t value, int width) { put(std::uint32_t(value), width); }
  /// What follows begins with a byte of its own.
  void align() { free_ = 0; }

  /// The bits that all of the numbers need, with their signs.
  static int widthOf(std::initializer_list<std::int32_t> values);

 private:
  std::string& bytes_;
  int free_ = 0;
};

/// Where a rectangle lies, y down.
struct TwipBox {
  std::int32_t left = 0;
  std::int32_t right = 0;
  std::int32_t top = 0;
  std::int32_t bottom = 0;
};

void appendBox(std::string& bytes, const TwipBox& box);
/// In twips, y down.
void appendMatrix(std::string& bytes, const Matrix& matrix);
void appendText(std::string& bytes, std::string_view text);

/// A tag: what the movie consists of.
void appendTag(std::string& bytes, int code, std::string_view content);

}  // namespace foreign::swf
