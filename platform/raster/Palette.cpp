/*
 * Keeps between 1 and 256 colours, so that a byte can name each place and place 0 exists, and
 * searches them one by one.
 */
#include "raster/Palette.h"

#include <algorithm>
#include <limits>

namespace raster {

Palette::Palette(std::vector<Rgb> colours) : colours_(std::move(colours)) {
  if (colours_.size() > 256) colours_.resize(256);
  if (colours_.empty()) colours_.emplace_back();
}

int Palette::nearest(Rgb colour) const {
  int best = 0;
  int least = std::numeric_limits<int>::max();
  // An exact match ends the search; among equally near colours the lowest place wins.
  for (int i = 0; i < size() && least > 0; ++i) {
    const int distance = distanceBetween(colour, colours_[static_cast<std::size_t>(i)]);
    if (distance < least) {
      least = distance;
      best = i;
    }
  }
  return best;
}

bool Palette::isGrey() const {
  return std::ranges::all_of(colours_, [](Rgb c) { return c.red == c.green && c.green == c.blue; });
}

}  // namespace raster
