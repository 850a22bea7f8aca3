#include "filters/foreign/swf/Bits.h"

#include <algorithm>
#include <cmath>

namespace foreign::swf {

int Bits::widthOf(std::initializer_list<std::int32_t> values) {
  int width = 1;
  for (const std::int32_t value : values) {
    const std::uint32_t size = std::uint32_t(value < 0 ? ~value : value);
    while (width < 32 && size >> (width - 1) != 0) ++width;
  }
  return width;
}

void appendBox(std::string& bytes, const TwipBox& box) {
  Bits bits(bytes);
  const int width = std::min(Bits::widthOf({box.left, box.right, box.top, box.bottom}), 31);
  bits.put(std::uint32_t(width), 5);
  for (const std::int32_t side : {box.left, box.right, box.top, box.bottom})
    bits.putSigned(side, width);
}

void appendMatrix(std::string& bytes, const Matrix& matrix) {
  constexpr double one = 65536;
  const auto fixed = [](double value) {
    return std::int32_t(std::lround(std::clamp(value * one, -1e9, 1e9)));
  };
  Bits bits(bytes);
  const auto pair = [&bits](std::int32_t a, std::int32_t b) {
    const int width = std::min(Bits::widthOf({a, b}), 31);
    bits.put(std::uint32_t(width), 5);
    bits.putSigned(a, width);
    bits.putSigned(b, width);
  };
  const bool isScaled = matrix.a != 1 || matrix.e != 1;
  const bool isTurned = matrix.b != 0 || matrix.d != 0;
  bits.put(isScaled, 1);
  if (isScaled) pair(fixed(matrix.a), fixed(matrix.e));
  bits.put(isTurned, 1);
  if (isTurned) pair(fixed(matrix.d), fixed(matrix.b));
  pair(std::int32_t(std::lround(matrix.c)), std::int32_t(std::lround(matrix.f)));
}

void appendText(std::string& bytes, std::string_view text) {
  bytes += text.substr(0, text.find('\0'));
  bytes += '\0';
}

void appendTag(std::string& bytes, int code, std::string_view content) {
  constexpr std::size_t longForm = 0x3F;
  appendNumber(bytes, std::uint16_t(std::size_t(code) << 6 | std::min(content.size(), longForm)));
  if (content.size() >= longForm) appendNumber(bytes, std::uint32_t(content.size()));
  bytes += content;
}

}  // namespace foreign::swf
