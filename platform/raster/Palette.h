// The colours of a picture whose pixels are places in a list.
#pragma once

#include <memory>
#include <vector>

#include "colour/Conversion.h"

namespace raster {

using colour::Rgb;

/// How far apart two colours look; 0 only for equal ones.
constexpr int distanceBetween(Rgb a, Rgb b) {
  const int red = a.red - b.red;
  const int green = a.green - b.green;
  const int blue = a.blue - b.blue;
  // The eye is keenest for green.
  return 2 * red * red + 4 * green * green + 3 * blue * blue;
}

/// From 1 to 256 colours.
class Palette {
 public:
  /// Colours after the 256th are left out; without any there is one black.
  explicit Palette(std::vector<Rgb> colours);

  friend bool operator==(const Palette&, const Palette&) = default;

  const std::vector<Rgb>& colours() const { return colours_; }
  int size() const { return static_cast<int>(colours_.size()); }
  /// Black for places outside.
  Rgb operator[](int place) const {
    return place >= 0 && place < size() ? colours_[static_cast<std::size_t>(place)] : Rgb{};
  }

  /// For many pixels see PaletteSearch.
  int nearest(Rgb colour) const;
  bool isGrey() const;

 private:
  std::vector<Rgb> colours_;
};

using PalettePtr = std::shared_ptr<const Palette>;

}  // namespace raster
