#include "geometry/Places.h"

#include <cmath>

namespace geometry {

namespace {

constexpr std::size_t none = SIZE_MAX;

std::uint64_t cellAt(std::int64_t x, std::int64_t y) {
  // Spread, since neighbours differ only in their lowest bits.
  return (std::uint64_t(x) << 32 ^ std::uint64_t(std::uint32_t(y))) * 0x9E3779B97F4A7C15u;
}

}  // namespace

std::size_t Places::numberAt(RealPoint place) {
  const double side = 2 * closeness_;
  const double x = std::floor(place.x / side), y = std::floor(place.y / side);
  // Only cells on the side to which the place lies nearer can hold one that is close.
  const int left = place.x - x * side < closeness_ ? -1 : 0;
  const int below = place.y - y * side < closeness_ ? -1 : 0;
  for (int i = left; i <= left + 1; ++i) {
    for (int k = below; k <= below + 1; ++k) {
      const auto cell = cells_.find(cellAt(std::int64_t(x) + i, std::int64_t(y) + k));
      for (std::size_t n = cell == cells_.end() ? none : cell->second; n != none; n = previous_[n])
        if (length(places_[n] - place) <= closeness_) return n;
    }
  }
  const auto [cell, isNew] =
      cells_.try_emplace(cellAt(std::int64_t(x), std::int64_t(y)), places_.size());
  previous_.push_back(isNew ? none : cell->second);
  cell->second = places_.size();
  places_.push_back(place);
  return places_.size() - 1;
}

}  // namespace geometry
