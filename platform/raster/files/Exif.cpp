/*
 * Finds the orientation and resolution in an Exif block by searching its first directory for tag
 * and type. Reading outside the block yields 0, so damage ends in the defaults of Exif rather than
 * in an error.
 */
#include "raster/files/Exif.h"

#include <cmath>
#include <cstring>
#include <optional>

namespace raster::files {

namespace {

/// The directory of entries inside the block, with checked reading.
class Directory {
 public:
  explicit Directory(std::span<const std::uint8_t> bytes) : bytes_(bytes) {
    isBig_ = bytes.size() > 1 && bytes[0] == 'M';
  }

  // Compares by subtraction, because adding the size to a large offset could wrap round.
  std::uint32_t number(std::size_t at, int size) const {
    if (at > bytes_.size() || bytes_.size() - at < static_cast<std::size_t>(size)) return 0;
    std::uint32_t value = 0;
    for (int i = 0; i < size; ++i) {
      const std::uint32_t byte = bytes_[at + static_cast<std::size_t>(isBig_ ? i : size - 1 - i)];
      value = value << 8 | byte;
    }
    return value;
  }

  /// Where the value of an entry stands.
  std::optional<std::size_t> entry(std::uint32_t tag, std::uint32_t type) const {
    const std::size_t start = number(4, 4);
    const std::uint32_t count = number(start, 2);
    for (std::size_t i = 0; i < count; ++i) {
      // An entry has 12 bytes: tag, type, count, and from the eighth byte its value.
      const std::size_t at = start + 2 + i * 12;
      if (at + 12 > bytes_.size()) break;
      if (number(at, 2) == tag && number(at + 2, 2) == type) return at + 8;
    }
    return std::nullopt;
  }

  double fraction(std::uint32_t tag) const {
    const auto place = entry(tag, 5);
    if (!place) return 0;
    // A fraction is too long for the entry, which holds its offset instead; numerator and
    // denominator stand there.
    const std::size_t at = number(*place, 4);
    const std::uint32_t below = number(at + 4, 4);
    return below == 0 ? 0 : double(number(at, 4)) / below;
  }

 private:
  std::span<const std::uint8_t> bytes_;
  bool isBig_ = false;
};

}  // namespace

Exif readExif(std::span<const std::uint8_t> block) {
  constexpr char mark[] = "Exif\0";
  Exif exif;
  // The mark is six bytes with its two zeros, and offsets count from behind it.
  if (block.size() < 14 || std::memcmp(block.data(), mark, 6) != 0) return exif;
  const Directory directory(block.subspan(6));
  if (const auto place = directory.entry(0x0112, 3)) {
    const auto orientation = static_cast<int>(directory.number(*place, 2));
    if (orientation >= 1 && orientation <= 8) exif.orientation = orientation;
  }
  const auto unit = directory.entry(0x0128, 3);
  // Unit 3 is the centimetre; otherwise inches are assumed, so 72 becomes about 2835 per metre.
  const double perMetre = unit && directory.number(*unit, 2) == 3 ? 100 : 1 / 0.0254;
  exif.horizontal = directory.fraction(0x011A) * perMetre;
  exif.vertical = directory.fraction(0x011B) * perMetre;
  return exif;
}

}  // namespace raster::files
