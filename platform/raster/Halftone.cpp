#include "raster/Halftone.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <vector>

#include "raster/Bits.h"
#include "raster/Builder.h"
#include "raster/Rows.h"
#include "raster/Stripes.h"

namespace raster {

namespace {

/// One dot and the paper around it. Each place tells from which darkness on it is printed, so that
/// a grey of so many percent prints exactly so many places.
class Cell {
 public:
  Cell(Dot dot, int side) : side_(side), darkness_(std::size_t(side) * std::size_t(side)) {
    std::vector<int> order(darkness_.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](int place) { return rank(dot, place); });
    for (std::size_t i = 0; i < order.size(); ++i) {
      const auto place = static_cast<std::size_t>(order[i]);
      darkness_[place] = static_cast<std::uint8_t>(i * 255 / order.size());
    }
  }

  /// The places are counted in cells.
  int darknessAt(double across, double down) const {
    const auto part = [this](double place) {
      return std::min(static_cast<int>((place - std::floor(place)) * side_), side_ - 1);
    };
    return darkness_[static_cast<std::size_t>(part(down) * side_ + part(across))];
  }

 private:
  /// The lowest are printed first.
  double rank(Dot dot, int place) const {
    const double x = std::abs((place % side_ + 0.5) / side_ - 0.5);
    const double y = std::abs((place / side_ + 0.5) / side_ - 0.5);
    switch (dot) {
      case Dot::square:
        return std::max(x, y);
      case Dot::line:
        return y;
      case Dot::cross:
        return std::min(x, y);
      default:
        return x * x + y * y;
    }
  }

  int side_;
  std::vector<std::uint8_t> darkness_;
};

}  // namespace

Outcome<ImagePtr> halftoned(const Image& image, const Halftone& halftone,
                            const colour::Conversion& conversion) {
  auto target = Builder::make(Kind::blackWhite, image.size());
  if (!target) return target.result();
  target->properties = image.properties();
  target->properties.profile = nullptr;

  const int distance = std::clamp(halftone.distance, 1, 256);
  // Level rows meet each dot at the same pixels: it is made of these, or greys would jump.
  const Cell cell(halftone.dot, halftone.angle % 90 == 0 ? distance : 64);
  const double angle = halftone.angle * std::numbers::pi / 180;
  const double across = std::cos(angle) / distance;
  const double down = std::sin(angle) / distance;
  const Rows rows(image, colour::PixelFormat::grey8, conversion);
  inStripes(image.height(), image.width(), [&](int first, int last) {
    std::vector<std::uint8_t> greys(static_cast<std::size_t>(image.width()));
    for (int y = first; y < last; ++y) {
      rows.read(y, 0, image.width(), greys.data());
      for (int x = 0; x < image.width(); ++x) {
        const int darkness = 255 - greys[static_cast<std::size_t>(x)];
        const int needed = cell.darknessAt((x + 0.5) * across - (y + 0.5) * down,
                                           (x + 0.5) * down + (y + 0.5) * across);
        setBit(target->row(y), x, darkness <= needed);
      }
    }
  });
  return target->finish();
}

}  // namespace raster
