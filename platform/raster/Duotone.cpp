#include "raster/Duotone.h"

#include <algorithm>
#include <bit>
#include <span>

namespace raster {

namespace {

constexpr int full = 255;

/// Which inks meet, one bit each, in the order of the overprints.
constexpr std::array<unsigned, 11> meetings{0b0011, 0b0101, 0b1001, 0b0110, 0b1010, 0b1100,
                                            0b0111, 0b1011, 0b1101, 0b1110, 0b1111};

/// The curve of the lowest degree that passes through all handles.
double throughAll(std::span<const Duotone::Handle> handles, int darkness) {
  double sum = 0;
  for (const Duotone::Handle& handle : handles) {
    double part = handle.ink;
    for (const Duotone::Handle& other : handles) {
      if (&other == &handle) continue;
      part *= double(darkness - other.darkness) / (handle.darkness - other.darkness);
    }
    sum += part;
  }
  return sum;
}

/// The part of the paper that only these inks cover, for every set of inks. `covered` says what
/// each ink covers by itself; where they are not mixed they don't meet.
std::array<int, 16> areasOf(const std::array<int, 4>& covered, int inks, bool areMixed) {
  std::array<int, 16> areas{};
  const unsigned all = (1u << inks) - 1;
  // Sets of many inks first, since they are part of what fewer cover together.
  for (int count = inks; count > 0; --count) {
    for (unsigned set = 1; set <= all; ++set) {
      if (std::popcount(set) != count || (count > 1 && !areMixed)) continue;
      std::int64_t area = full;
      for (int i = 0; i < inks; ++i) {
        if (set >> i & 1) area = area * covered[std::size_t(i)] / full;
      }
      // Two inks alone avoid each other a little.
      if (count == 2 && inks == 2) area = area * area / full;
      for (unsigned larger = set + 1; larger <= all; ++larger) {
        if ((larger & set) == set) area -= areas[larger];
      }
      areas[set] = static_cast<int>(std::max<std::int64_t>(area, 0));
    }
  }
  return areas;
}

}  // namespace

std::array<std::uint8_t, 256> toneTable(const std::vector<Duotone::Handle>& curve) {
  std::vector<Duotone::Handle> handles;
  for (const Duotone::Handle& handle : curve) {
    const bool isTwice = !handles.empty() && handles.back().darkness >= handle.darkness;
    if (handle.ink >= 0 && handle.ink <= full && !isTwice) handles.push_back(handle);
  }
  std::array<std::uint8_t, 256> table{};
  if (handles.empty()) return table;
  // With nothing between them the ends stand for black and white.
  if (handles.size() == 2) handles = {{0, handles[0].ink}, {full, handles[1].ink}};

  // Each part of the curve follows the four handles around it.
  const std::size_t count = std::min<std::size_t>(handles.size(), 4);
  std::size_t first = 0;
  for (int darkness = 0; darkness <= full; ++darkness) {
    if (first + count < handles.size() && handles[first + count / 2].darkness < darkness) ++first;
    const double ink = throughAll(std::span(handles).subspan(first, count), darkness);
    // A hair more, or whole numbers could end up below themselves.
    table[static_cast<std::size_t>(darkness)] =
        static_cast<std::uint8_t>(std::clamp(ink + 1e-6, 0.0, double(full)));
  }
  return table;
}

bool addHandle(std::vector<Duotone::Handle>& curve, const Duotone::Handle& handle) {
  if (curve.size() < 2 || curve.size() >= full || handle.darkness <= curve.front().darkness ||
      handle.darkness >= curve.back().darkness) {
    return false;
  }
  const auto place =
      std::ranges::lower_bound(curve, handle.darkness, {}, &Duotone::Handle::darkness);
  curve.insert(place, handle);
  return true;
}

bool removeHandle(std::vector<Duotone::Handle>& curve, std::size_t place) {
  if (place == 0 || place + 1 >= curve.size()) return false;
  curve.erase(curve.begin() + static_cast<std::ptrdiff_t>(place));
  return true;
}

std::array<int, 4> inksOf(const colour::Colour& colour, const colour::Conversion& conversion) {
  const Rgb rgb = conversion.rgb(colour);
  const int cyan = full - rgb.red, magenta = full - rgb.green, yellow = full - rgb.blue;
  const int black = std::min({cyan, magenta, yellow});
  return {cyan - black, magenta - black, yellow - black, black};
}

void computeOverprints(Duotone& duotone, const colour::Conversion& conversion,
                       std::optional<int> changedInk) {
  for (std::size_t i = 0; i < meetings.size(); ++i) {
    if (changedInk && !(meetings[i] >> *changedInk & 1)) continue;
    duotone.overprints[i] = {};
    for (std::size_t ink = 0; ink < duotone.inks.size(); ++ink) {
      if (!(meetings[i] >> ink & 1)) continue;
      const auto parts = inksOf(duotone.inks[ink].colour, conversion);
      for (std::size_t part = 0; part < 4; ++part) {
        duotone.overprints[i][part] = std::min(duotone.overprints[i][part] + parts[part], full);
      }
    }
  }
}

PalettePtr paletteOf(const Duotone& duotone, const colour::Conversion& conversion) {
  const int inks = std::clamp(duotone.inkCount, 1, 4);
  std::array<std::array<int, 4>, 16> colours{};
  std::array<std::array<std::uint8_t, 256>, 4> tables{};
  for (std::size_t i = 0; i < 4; ++i) {
    colours[std::size_t(1) << i] = inksOf(duotone.inks[i].colour, conversion);
    tables[i] = toneTable(duotone.inks[i].curve);
  }
  for (std::size_t i = 0; i < meetings.size(); ++i) colours[meetings[i]] = duotone.overprints[i];

  std::vector<Rgb> palette(256);
  for (std::size_t darkness = 0; darkness < 256; ++darkness) {
    std::array<int, 4> covered{};
    for (std::size_t i = 0; i < 4; ++i) covered[i] = tables[i][darkness];
    const auto areas = areasOf(covered, inks, duotone.usesOverprints);
    std::array<int, 4> sums{};
    for (std::size_t set = 1; set < areas.size(); ++set) {
      for (std::size_t part = 0; part < 4; ++part) {
        sums[part] += colours[set][part] * areas[set] / full;
      }
    }
    const auto light = [&](std::size_t part) {
      const int ink = std::min(sums[part], full) + std::min(sums[3], full);
      return static_cast<std::uint8_t>(full - std::min(ink, full));
    };
    palette[full - darkness] = {light(0), light(1), light(2)};
  }
  return std::make_shared<const Palette>(std::move(palette));
}

}  // namespace raster
