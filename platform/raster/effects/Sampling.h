// Pictures whose pixels come from elsewhere in the same picture.
#pragma once

#include <cmath>

#include "raster/effects/Filters.h"
#include "raster/effects/Weighted.h"

namespace raster::effects {

/// Blends the four pixels around a place, in which the middle of the first pixel is (0.5, 0.5).
/// Beyond the edge it repeats itself.
template <class Sample>
void sampleAt(const Grid<const Sample>& from, RealPoint place, Sample* to) {
  const double x = std::clamp(place.x - 0.5, 0.0, double(from.size.width - 1));
  const double y = std::clamp(place.y - 0.5, 0.0, double(from.size.height - 1));
  const int left = int(x), top = int(y);
  const float across = float(x - left), down = float(y - top);
  const int next = left + 1 < from.size.width ? from.planes : 0;
  const Sample* above = from.row(top) + left * from.planes;
  const Sample* below = from.row(std::min(top + 1, from.size.height - 1)) + left * from.planes;
  for (int i = 0; i < from.planes; ++i, ++above, ++below) {
    const float high = float(above[0]) + (float(above[next]) - float(above[0])) * across;
    const float low = float(below[0]) + (float(below[next]) - float(below[0])) * across;
    to[i] = static_cast<Sample>(high + (low - high) * down + 0.5f);
  }
}

/// `sourceOf(place)` says where the colour of a place comes from.
template <class SourceOf>
Outcome<ImagePtr> bent(const Image& image, const Run& whole, SourceOf sourceOf) {
  return filtered(image, whole, [&](const Image& plain, const Run& run) -> Outcome<ImagePtr> {
    const auto fill = [&]<class Sample>(const Grid<const Sample>& from, const Grid<Sample>& to) {
      return onStripes(run, to.size, [&](int first, int last) {
        for (int y = first; y < last; ++y) {
          Sample* pixel = to.row(y);
          for (int x = 0; x < to.size.width; ++x, pixel += to.planes) {
            sampleAt(from, sourceOf(RealPoint{x + 0.5, y + 0.5}), pixel);
          }
        }
      });
    };
    auto target = emptyLike(plain);
    if (!target) return target.result();
    Result done;
    if (seenAlpha(plain)) {
      const OwnGrid<std::uint16_t> samples = weighted(plain);
      const OwnGrid<std::uint16_t> changed(samples.size, samples.planes);
      done = fill.template operator()<std::uint16_t>(samples, changed);
      if (done) done = unweighted(changed, *target);
    } else {
      done = forSamples(plain, [&]<class Sample>(Sample) {
        return fill.template operator()<Sample>(gridOf<Sample>(plain), gridOf<Sample>(*target));
      });
    }
    if (!done) return done;
    return target->finish();
  });
}

}  // namespace raster::effects
