// One formula for all raster operations.
#pragma once

#include "surface/Palette.h"
#include "surface/RasterOperation.h"

namespace surface {

constexpr std::uint32_t rgbBits = 0x00FFFFFF;
constexpr std::uint32_t alphaBits = 0xFF000000;

/// A colour of the screen as a pixel, opaque.
constexpr std::uint32_t toPixel(COLORREF colour) {
  return alphaBits | (colour & 0xFF) << 16 | (colour & 0xFF00) | (colour >> 16 & 0xFF);
}

/// What an operation does to a pixel once the colour is known: some bits stay, some turn over.
struct Mix {
  std::uint32_t keep = 0;
  std::uint32_t flip = 0;

  Mix(std::uint32_t keep, std::uint32_t flip) : keep(keep), flip(flip) {
    if (onlyFlips()) {
      this->keep |= alphaBits;
      this->flip &= rgbBits;
    } else {
      this->keep &= rgbBits;
      this->flip |= alphaBits;
    }
  }
  Mix(RasterOp operation, std::uint32_t colour) : Mix(ofTable(operation - 1, colour)) {}

  /// Doing it twice changes nothing.
  bool onlyFlips() const { return (keep & rgbBits) == rgbBits; }
  std::uint32_t operator()(std::uint32_t pixel) const { return (pixel & keep) ^ flip; }

 private:
  /// Bits 0 and 1 of the table answer for an empty bit of the colour on an empty and on a set bit
  /// of the picture, bits 2 and 3 the same for a set bit of the colour.
  static Mix ofTable(int table, std::uint32_t colour) {
    const auto answer = [=](int bit) {
      return (table >> bit & 1 ? ~colour : 0) | (table >> (bit + 2) & 1 ? colour : 0);
    };
    return {answer(0) ^ answer(1), answer(0)};
  }
};

/// The operation of a brush alone that a picture's operation amounts to without a source.
constexpr RasterOp withoutSource(BlitOp operation) {
  return RasterOp((operation & 3) + (operation >> 4 & 3) * 4 + 1);
}

/// The same for pixels that come from a picture, with a brush of one colour.
class BlitMix {
 public:
  BlitMix(BlitOp operation, std::uint32_t brush) {
    const auto answer = [&](int bit) {
      return (operation >> bit & 1 ? ~brush : 0) | (operation >> (bit + 4) & 1 ? brush : 0);
    };
    for (int source = 0; source < 2; ++source) {
      flip_[source] = answer(2 * source);
      keep_[source] = answer(2 * source) ^ answer(2 * source + 1);
    }
    onlyFlips_ = (keep_[0] & keep_[1] & rgbBits) == rgbBits;
    // A copy takes the alpha of its source; otherwise what was mixed is opaque.
    for (int source = 0; source < 2; ++source) {
      const bool opaque = operation == SRCCOPY ? source == 1 : !onlyFlips_;
      flip_[source] = (flip_[source] & rgbBits) | (opaque ? alphaBits : 0);
      keep_[source] = (keep_[source] & rgbBits) | (onlyFlips_ ? alphaBits : 0);
    }
  }

  /// Whether every source pixel only turns bits over.
  bool onlyFlips() const { return onlyFlips_; }

  std::uint32_t flip(std::uint32_t source) const {
    return (source & flip_[1]) | (~source & flip_[0]);
  }
  std::uint32_t operator()(std::uint32_t pixel, std::uint32_t source) const {
    return (pixel & ((source & keep_[1]) | (~source & keep_[0]))) ^ flip(source);
  }

 private:
  std::uint32_t keep_[2];
  std::uint32_t flip_[2];
  bool onlyFlips_;
};

}  // namespace surface
