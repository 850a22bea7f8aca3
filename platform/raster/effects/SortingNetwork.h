// Finds the k-th of n values, of many sets side by side, without asking what they are: the same
// comparisons are made for every set, so that the processor works on 16 or more at once.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <utility>

namespace raster::effects {

struct Comparison {
  std::uint8_t low;
  std::uint8_t high;
};

template <std::size_t count>
struct Comparisons {
  std::array<Comparison, count * count> all{};
  std::size_t size = 0;
};

/// Batcher's merge exchange, without the comparisons that don't matter for the value of a rank.
template <std::size_t count, std::size_t rank>
constexpr Comparisons<count> comparisons() {
  Comparisons<count> sorting;
  std::size_t top = 1;
  while (top * 2 < count) top *= 2;
  for (std::size_t p = top; p > 0; p /= 2) {
    std::size_t d = p;
    std::size_t r = 0;
    for (std::size_t q = top;; q /= 2) {
      for (std::size_t i = 0; i + d < count; ++i) {
        if ((i & p) == r) sorting.all[sorting.size++] = {std::uint8_t(i), std::uint8_t(i + d)};
      }
      if (q == p) break;
      d = q - p;
      r = p;
    }
  }
  Comparisons<count> backwards;
  std::array<bool, count> matters{};
  matters[rank] = true;
  for (std::size_t i = sorting.size; i-- > 0;) {
    const auto [low, high] = sorting.all[i];
    if (!matters[low] && !matters[high]) continue;
    matters[low] = matters[high] = true;
    backwards.all[backwards.size++] = sorting.all[i];
  }
  Comparisons<count> needed;
  while (needed.size < backwards.size) {
    needed.all[needed.size] = backwards.all[backwards.size - 1 - needed.size];
    ++needed.size;
  }
  return needed;
}

template <std::size_t count, std::size_t rank>
inline constexpr Comparisons<count> network = comparisons<count, rank>();

/// Samples that are compared at once.
template <class Sample>
struct Lanes {
  static constexpr int count = 16 / sizeof(Sample);
  typedef Sample Vector __attribute__((vector_size(16)));

  static Vector load(const Sample* from) {
    Vector vector;
    std::memcpy(&vector, from, sizeof(vector));
    return vector;
  }
};

template <std::size_t rank, class Vector, std::size_t count, std::size_t... i>
[[gnu::always_inline]] inline Vector select(std::array<Vector, count>& values,
                                            std::index_sequence<i...>) {
  constexpr const Comparisons<count>& order = network<count, rank>;
  const auto exchange = [&](std::size_t low, std::size_t high) __attribute__((always_inline)) {
    const Vector a = values[low];
    const Vector b = values[high];
    values[low] = a < b ? a : b;
    values[high] = a < b ? b : a;
  };
  (exchange(order.all[i].low, order.all[i].high), ...);
  return values[rank];
}

/// The value of a rank, from the lowest. The values are mixed up afterwards.
template <std::size_t rank, class Vector, std::size_t count>
[[gnu::always_inline]] inline Vector select(std::array<Vector, count>& values) {
  return select<rank>(values, std::make_index_sequence<network<count, rank>.size>());
}

}  // namespace raster::effects
