#include "raster/effects/Scale.h"

#include <vector>

#include "raster/Stripes.h"

namespace raster::effects {

namespace {

constexpr int one = 1 << 14;

/// The pixels of a row or column that one of the new size covers. The first and last count in part.
struct Cover {
  int first;
  std::vector<std::uint32_t> parts;  ///< `one` together
};

std::vector<Cover> coversOf(int from, int to) {
  std::vector<Cover> covers;
  const double scale = double(from) / to;
  for (int i = 0; i < to; ++i) {
    const double begin = i * scale;
    const double end = std::min((i + 1) * scale, double(from));
    Cover cover{std::min(int(begin), from - 1), {}};
    std::uint32_t sum = 0;
    for (int at = cover.first; at == cover.first || at < end; ++at) {
      const double part = std::min(end, at + 1.0) - std::max(begin, double(at));
      cover.parts.push_back(std::uint32_t(std::max(part, 0.0) / scale * one));
      sum += cover.parts.back();
    }
    cover.parts[cover.parts.size() / 2] += one - sum;
    covers.push_back(std::move(cover));
  }
  return covers;
}

/// Two neighbours, and how much of the second one.
struct Between {
  int first;
  int second;
  int part;  ///< of 1024
};

std::vector<Between> placesOf(int from, int to) {
  std::vector<Between> places;
  const double scale = double(from) / to;
  for (int i = 0; i < to; ++i) {
    const double at = std::clamp((i + 0.5) * scale - 0.5, 0.0, double(from - 1));
    const int first = int(at);
    places.push_back({first, std::min(first + 1, from - 1), int((at - first) * 1024)});
  }
  return places;
}

}  // namespace

template <class Sample>
void shrink(const Grid<const Sample>& from, const Grid<Sample>& to) {
  const auto across = coversOf(from.size.width, to.size.width);
  const auto down = coversOf(from.size.height, to.size.height);
  const std::size_t length = std::size_t(from.samplesInRow());
  inStripes(to.size.height, from.size.width, [&](int first, int last) {
    std::vector<std::uint32_t> sums(length);
    for (int y = first; y < last; ++y) {
      const Cover& rows = down[std::size_t(y)];
      std::ranges::fill(sums, 0u);
      for (std::size_t i = 0; i < rows.parts.size(); ++i) {
        const Sample* row = from.row(rows.first + int(i));
        const std::uint32_t part = rows.parts[i];
        for (std::size_t x = 0; x < length; ++x) sums[x] += row[x] * part;
      }
      Sample* pixel = to.row(y);
      for (const Cover& columns : across) {
        for (int plane = 0; plane < from.planes; ++plane) {
          std::uint64_t sum = 0;
          std::size_t at = std::size_t(columns.first * from.planes + plane);
          for (const std::uint32_t part : columns.parts) {
            sum += std::uint64_t(sums[at]) * part;
            at += std::size_t(from.planes);
          }
          *pixel++ = static_cast<Sample>((sum + one * one / 2) / (one * one));
        }
      }
    }
  });
}

template <class Sample>
void enlarge(const Grid<const Sample>& from, const Grid<Sample>& to) {
  const auto across = placesOf(from.size.width, to.size.width);
  const auto down = placesOf(from.size.height, to.size.height);
  const std::size_t length = std::size_t(from.samplesInRow());
  const auto blendPixels = [&]<int planes>(const int* row, Sample* pixel,
                                           std::integral_constant<int, planes>) {
    // The compiler does better where it knows how many samples there are.
    const int count = planes > 0 ? planes : from.planes;
    for (const auto [first, second, part] : across) {
      const int* a = row + first * count;
      const int* b = row + second * count;
      for (int i = 0; i < count; ++i) {
        pixel[i] = static_cast<Sample>((a[i] + ((b[i] - a[i]) * part >> 10) + 8) >> 4);
      }
      pixel += count;
    }
  };
  inStripes(to.size.height, to.size.width, [&](int first, int last) {
    std::vector<int> row(length);
    for (int y = first; y < last; ++y) {
      const auto [upper, lower, part] = down[std::size_t(y)];
      const Sample* a = from.row(upper);
      const Sample* b = from.row(lower);
      // Sixteenths, so that it is rounded only once.
      for (std::size_t x = 0; x < length; ++x) row[x] = a[x] * 16 + ((b[x] - a[x]) * part >> 6);
      if (from.planes == 3) {
        blendPixels(row.data(), to.row(y), std::integral_constant<int, 3>());
      } else {
        blendPixels(row.data(), to.row(y), std::integral_constant<int, 0>());
      }
    }
  });
}

template void shrink(const Grid<const std::uint8_t>&, const Grid<std::uint8_t>&);
template void shrink(const Grid<const std::uint16_t>&, const Grid<std::uint16_t>&);
template void enlarge(const Grid<const std::uint8_t>&, const Grid<std::uint8_t>&);
template void enlarge(const Grid<const std::uint16_t>&, const Grid<std::uint16_t>&);

}  // namespace raster::effects
