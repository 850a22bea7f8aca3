#include "colour/Grid.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <vector>

#include "base/Threads.h"

namespace colour {

namespace {

/// Pixels may be larger than what is read and written of them.
template <std::size_t inputs, std::size_t outputs, std::size_t inputSize = inputs,
          std::size_t outputSize = outputs>
class Grid : public PixelConversion {
 public:
  explicit Grid(const FineConversion& fine, PixelFormat from = PixelFormat::rgb8,
                PixelFormat to = PixelFormat::rgb8) {
    for (std::size_t value = 0; value < 256; ++value) {
      // The last value belongs to the last cell, at its far end.
      const std::size_t place = value * (points - 1) * whole / 255;
      const std::size_t cell = std::min(place / whole, points - 2);
      cells_[value] = static_cast<std::uint32_t>(cell);
      parts_[value] = static_cast<std::uint32_t>(place - cell * whole);
    }
    std::uint32_t step = 1;
    for (std::size_t i = inputs; i-- > 0; step *= points) steps_[i] = step;
    nodes_.resize(step);

    const std::size_t slice = step / points;
    parallelFor(points, [&](std::size_t first) {
      std::vector<std::array<std::uint16_t, inputs>> from(slice);
      std::vector<std::array<std::uint16_t, outputs>> to(slice);
      for (std::size_t at = 0; at < slice; ++at) {
        std::size_t rest = first * slice + at;
        for (std::size_t i = inputs; i-- > 0; rest /= points) {
          from[at][i] = static_cast<std::uint16_t>(rest % points * 65535 / (points - 1));
        }
      }
      fine(from.front().data(), to.front().data(), slice);
      for (std::size_t at = 0; at < slice; ++at) {
        std::ranges::copy(to[at], nodes_[first * slice + at].begin());
      }
    });
    if (from != PixelFormat::lab8) settleWhite(from == PixelFormat::cmyk8 ? 0 : step - 1, to);
  }

  void row(const void* from, void* to, std::size_t pixels) const override {
    const auto* source = static_cast<const std::uint8_t*>(from);
    auto* target = static_cast<std::uint8_t*>(to);
    for (; pixels > 0; --pixels, source += inputSize, target += outputSize) convert(source, target);
  }

 private:
  // Few enough points for the processor's cache.
  static constexpr std::size_t points = inputs == 4 ? 17 : 33;
  static constexpr std::size_t whole = 256;

  /// Paper must be white and not nearly white: the eye sees one level of difference in a large
  /// area.
  void settleWhite(std::size_t place, PixelFormat to) {
    constexpr int near = 3 * 257;
    const std::uint16_t neutral = to == PixelFormat::cmyk8 ? 0 : 65535;
    std::array<std::uint16_t, 4> white{neutral, neutral, neutral, neutral};
    if (to == PixelFormat::lab8) white[1] = white[2] = 128 * 257;
    auto& node = nodes_[place];
    for (std::size_t i = 0; i < outputs; ++i) {
      if (std::abs(node[i] - white[i]) > near) return;
    }
    node = white;
  }

  void convert(const std::uint8_t* from, std::uint8_t* to) const {
    // Each axis: how far into its cell the value lies, and the way to the cell's far side. The walk
    // from the near corner to the far one takes the axes by falling distance, and passes the
    // corners of the simplex in which the colour lies.
    std::array<std::uint64_t, inputs> axes;
    std::size_t place = 0;
    for (std::size_t i = 0; i < inputs; ++i) {
      place += cells_[from[i]] * steps_[i];
      axes[i] = std::uint64_t(parts_[from[i]]) << 32 | steps_[i];
    }
    const auto order = [&axes](std::size_t a, std::size_t b) {
      const std::uint64_t larger = std::max(axes[a], axes[b]);
      axes[b] = std::min(axes[a], axes[b]);
      axes[a] = larger;
    };
    if constexpr (inputs == 4) {
      order(0, 1);
      order(2, 3);
      order(0, 2);
      order(1, 3);
      order(1, 2);
    } else {
      order(0, 1);
      order(1, 2);
      order(0, 1);
    }

    std::array<std::uint32_t, 4> sum{};
    const auto add = [&](std::uint32_t part) {
      const auto& node = nodes_[place];
      for (std::size_t i = 0; i < 4; ++i) sum[i] += node[i] * part;
    };
    std::uint32_t last = whole;
    for (const std::uint64_t axis : axes) {
      const auto part = static_cast<std::uint32_t>(axis >> 32);
      add(last - part);
      last = part;
      place += static_cast<std::uint32_t>(axis);
    }
    add(last);
    // From 65535 * 256 to 255.
    for (std::size_t i = 0; i < outputs; ++i) {
      to[i] = static_cast<std::uint8_t>((sum[i] / whole * 255 + 32767) / 65535);
    }
  }

  std::array<std::uint32_t, 256> cells_{};
  std::array<std::uint32_t, 256> parts_{};
  std::array<std::uint32_t, inputs> steps_{};
  std::vector<std::array<std::uint16_t, 4>> nodes_;
};

}  // namespace

std::shared_ptr<const PixelConversion> gridOf(const FineConversion& fine, PixelFormat from,
                                              PixelFormat to) {
  if (from == PixelFormat::cmyk8) {
    if (to == PixelFormat::cmyk8) return std::make_shared<Grid<4, 4>>(fine, from, to);
    return std::make_shared<Grid<4, 3>>(fine, from, to);
  }
  if (to == PixelFormat::cmyk8) return std::make_shared<Grid<3, 4>>(fine, from, to);
  return std::make_shared<Grid<3, 3>>(fine, from, to);
}

std::shared_ptr<const PixelConversion> screenGridOf(const FineConversion& fine) {
  return std::make_shared<Grid<3, 3, 4, 4>>(fine);
}

}  // namespace colour
