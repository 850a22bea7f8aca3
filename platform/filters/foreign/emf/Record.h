// One record of an enhanced metafile.
#pragma once

#include <bit>
#include <cmath>
#include <string>
#include <string_view>

#include "base/Geometry.h"
#include "base/LittleEndian.h"
#include "colour/Colour.h"

namespace foreign::emf {

// The lowest byte is red: 0x0000FF is pure red, 0xFF0000 pure blue.
inline colour::Colour colourOf(std::uint32_t c) {
  return colour::Colour::rgb(int(c & 255), int(c >> 8 & 255), int(c >> 16 & 255));
}

/// A record whose fields are read by their places; what lies outside counts as 0.
class Record {
 public:
  explicit Record(std::string_view bytes) : bytes_(bytes) {}

  // A field that lies only partly inside counts as outside.
  std::uint32_t at(std::size_t place) const {
    return place + 4 <= bytes_.size() ? numberAt<std::uint32_t>(bytes_, place) : 0;
  }
  // The same four bytes with a sign, so 0xFFFFFFFF is -1.
  double number(std::size_t place) const { return static_cast<std::int32_t>(at(place)); }
  double real(std::size_t place) const {
    const double value = std::bit_cast<float>(at(place));
    // Infinity and NaN become 0, before they can spread through matrices.
    return std::isfinite(value) ? value : 0;
  }
  RealPoint point(std::size_t place) const { return {number(place), number(place + 4)}; }
  RealPoint shortPoint(std::size_t place) const {
    // Either both coordinates are read or neither.
    if (place + 4 > bytes_.size()) return {};
    return {double(numberAt<std::int16_t>(bytes_, place)),
            double(numberAt<std::int16_t>(bytes_, place + 2))};
  }
  std::string_view bytes(std::size_t place, std::size_t size) const {
    // Compares with what is left instead of adding the two numbers, whose sum could wrap round. A
    // stretch that reaches past the end gives nothing, not a part.
    return place <= bytes_.size() && size <= bytes_.size() - place ? bytes_.substr(place, size)
                                                                   : std::string_view();
  }
  colour::Colour colour(std::size_t place) const { return colourOf(at(place)); }
  /// Of 16 bits each, up to a 0.
  std::u16string characters(std::size_t place, std::size_t count) const {
    std::u16string text;
    // Stops at the count or at the record's end, whichever comes first.
    for (; text.size() < count && place + 2 <= size(); place += 2) {
      text += static_cast<char16_t>(numberAt<std::uint16_t>(bytes_, place));
    }
    return text.substr(0, text.find(u'\0'));
  }
  std::size_t size() const { return bytes_.size(); }

 private:
  // Only a view: the file's bytes must outlive the record.
  std::string_view bytes_;
};

}  // namespace foreign::emf
