// A grey picture printed with one to four inks, each with a curve of its own. The picture's palette
// shows what becomes of it.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "colour/Conversion.h"
#include "raster/Palette.h"

namespace raster {

struct Duotone {
  /// A point of a curve: how much ink (0 to 255) a darkness (0 to 255) gets.
  struct Handle {
    int darkness = 0;
    int ink = 0;

    friend bool operator==(const Handle&, const Handle&) = default;
  };

  struct Ink {
    colour::Colour colour;
    /// By ascending darkness, at least the two ends.
    std::vector<Handle> curve{{0, 0}, {255, 255}};

    friend bool operator==(const Ink&, const Ink&) = default;
  };

  std::array<Ink, 4> inks;
  int inkCount = 1;

  /// Cyan, magenta, yellow and black, 255 for full ink, of inks printed on each other, in the order
  /// 1+2, 1+3, 1+4, 2+3, 2+4, 3+4, 1+2+3, 1+2+4, 1+3+4, 2+3+4, 1+2+3+4.
  std::array<std::array<int, 4>, 11> overprints{};
  bool usesOverprints = false;

  friend bool operator==(const Duotone&, const Duotone&) = default;
};

/// How much ink each darkness gets: a smooth line through the handles.
std::array<std::uint8_t, 256> toneTable(const std::vector<Duotone::Handle>& curve);

/// Between the ends of a curve, and not beyond 255 handles; false where it can't be.
bool addHandle(std::vector<Duotone::Handle>& curve, const Duotone::Handle& handle);
/// The ends stay.
bool removeHandle(std::vector<Duotone::Handle>& curve, std::size_t place);

/// Cyan, magenta, yellow and black from 0 to 255, with as much black as there can be.
std::array<int, 4> inksOf(const colour::Colour& colour, const colour::Conversion& conversion);

/// What the inks give where they are printed on each other. An ink from 0 to 3 that has changed
/// leaves the overprints of all others as they were.
void computeOverprints(Duotone& duotone, const colour::Conversion& conversion,
                       std::optional<int> changedInk = {});

/// How the printed picture looks, for each of its greys.
PalettePtr paletteOf(const Duotone& duotone, const colour::Conversion& conversion);

}  // namespace raster
