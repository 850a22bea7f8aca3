#include "raster/effects/Convolution.h"

#include <bit>
#include <vector>

#include "raster/effects/Filters.h"

namespace raster::effects {

namespace {

/// One weight, and how far away the sample lies that it counts for.
struct Tap {
  int weight;
  int across;
  int down;
};

struct Taps {
  std::vector<Tap> list;
  int reach = 1;
  int sum = 0;
  int size = 0;  ///< the sum of all weights without their signs
};

Taps tapsOf(const std::array<int, 25>& weights) {
  Taps taps;
  for (int i = 0; i < 25; ++i) {
    const int weight = weights[std::size_t(i)];
    if (weight == 0) continue;
    const Tap tap{weight, i % 5 - 2, i / 5 - 2};
    taps.list.push_back(tap);
    taps.reach = std::max({taps.reach, std::abs(tap.across), std::abs(tap.down)});
    taps.sum += weight;
    taps.size += std::abs(weight);
  }
  return taps;
}

/// As much of a row as stays in the nearest cache.
constexpr int piece = 2048;

/// Adds up the weighted neighbours of some samples.
template <class Sum, class Sample>
void addUp(const Taps& taps, const Margins<Sample>& rows, int y, int x, int count, int planes,
           Sum* __restrict sums) {
  std::fill_n(sums, count, Sum(0));
  for (const Tap& tap : taps.list) {
    const Sample* from = rows.row(y + tap.down) + x + tap.across * planes;
    const Sum weight = static_cast<Sum>(tap.weight);
    for (int i = 0; i < count; ++i) sums[i] = Sum(sums[i] + weight * Sum(from[i]));
  }
}

/// The work is a copy, since the compiler must know that the samples don't lie in it.
template <class Sum, class Sample, class Finish>
void finishAll(const Sum* sums, const Sample* before, Sample* __restrict after, int count,
               Finish finish) {
  for (int i = 0; i < count; ++i) after[i] = Sample(finish(int(sums[i]), int(before[i])));
}

/// `finish(sum, before)` makes the new sample.
template <class Sum, class Sample, class Finish>
Result run(const Image& image, Builder& target, const Taps& taps, const Run& run, Finish finish) {
  const auto from = gridOf<Sample>(image);
  const auto to = gridOf<Sample>(target);
  return onStripes(run, image.size(), [&](int first, int last) {
    const Margins<Sample> rows(from, first, last, taps.reach);
    Sum sums[piece];
    for (int y = first; y < last; ++y) {
      for (int x = 0; x < from.samplesInRow(); x += piece) {
        const int count = std::min(piece, from.samplesInRow() - x);
        addUp(taps, rows, y, x, count, from.planes, sums);
        finishAll(sums, rows.row(y) + x, to.row(y) + x, count, finish);
      }
    }
  });
}

/// The same where pixels may be hidden: each counts as much as it is seen. `finishAlpha` makes the
/// new alpha.
template <class Sample, class Finish, class FinishAlpha>
Result runSeen(const Image& image, Builder& target, Builder& alpha, const Taps& taps,
               const Run& run, Finish finish, FinishAlpha finishAlpha) {
  const auto from = gridOf<Sample>(image);
  const int planes = from.planes;
  constexpr int full = fullLevel<Sample>;
  return onStripes(run, image.size(), [&](int first, int last) {
    const Margins<Sample> rows(from, first, last, taps.reach);
    const Margins<std::uint8_t> seen(gridOf<std::uint8_t>(*image.alpha()), first, last, taps.reach);
    for (int y = first; y < last; ++y) {
      Sample* after = gridOf<Sample>(target).row(y);
      for (int x = 0; x < image.width(); ++x) {
        std::int64_t weight = 0;
        std::array<std::int64_t, mostPlanes> sums{};
        for (const Tap& tap : taps.list) {
          const int part = tap.weight * seen.row(y + tap.down)[x + tap.across];
          weight += part;
          const Sample* pixel = rows.row(y + tap.down) + (x + tap.across) * planes;
          for (int i = 0; i < planes; ++i) sums[std::size_t(i)] += std::int64_t(part) * pixel[i];
        }
        const int own = seen.row(y)[x];
        for (int i = 0; i < planes; ++i, ++after) {
          const std::int64_t sum = sums[std::size_t(i)];
          // A hidden pixel has no colour of its own that could be kept.
          const int before = own > 0      ? rows.row(y)[x * planes + i]
                             : weight > 0 ? int(std::clamp<std::int64_t>(sum / weight, 0, full))
                                          : 0;
          *after = weight < 1 ? Sample(0) : Sample(finish(sum, weight, before));
        }
        alpha.row(y)[x] = std::uint8_t(finishAlpha(weight, own));
      }
    }
  });
}

/// A part of a whole, rounded towards 0.
struct Share {
  int part = 256;
  int of = 256;
};

int blend(int before, int after, Share share) {
  // Exact for all differences that occur, and quicker than a division of whole numbers.
  return before + int(float((after - before) * share.part) / float(share.of));
}

Outcome<ImagePtr> convolve(const Image& image, const std::array<int, 25>& weights, int divisor,
                           int offset, Share share, const Run& whole) {
  const Taps taps = tapsOf(weights);
  if (taps.list.size() == 1 && taps.list[0].weight == 1 && taps.list[0].across == 0 &&
      taps.list[0].down == 0 && divisor == 1 && offset == 0) {
    return image.with(image.properties());
  }
  divisor = std::max(divisor, 1);
  const bool isPower = std::has_single_bit(unsigned(divisor));
  const int shift = std::countr_zero(unsigned(divisor));

  return filtered(image, whole, [&](const Image& plain, const Run& run) -> Outcome<ImagePtr> {
    auto target = emptyLike(plain);
    if (!target) return target.result();
    return forSamples(plain, [&]<class Sample>(Sample) -> Outcome<ImagePtr> {
      constexpr int full = fullLevel<Sample>;
      const int lift = std::clamp(offset, -255, 255) * (full / 255);
      // Powers of two round down, all others towards 0.
      const auto finish = [=](auto sum, int before) {
        const auto divided = isPower ? sum >> shift : sum / divisor;
        const int after = int(std::clamp<std::int64_t>(divided + lift, 0, full));
        return share.part == share.of ? after : blend(before, after, share);
      };
      Result done;
      // Weights that cancel each other out look for edges, and there is no mean to speak of.
      const Image* const seen = taps.sum > 0 ? seenAlpha(plain) : nullptr;
      if (seen) {
        auto alpha = emptyLike(*seen);
        if (!alpha) return alpha.result();
        done = runSeen<Sample>(
            plain, *target, *alpha, taps, run,
            [&](std::int64_t colour, std::int64_t weight, int before) {
              return finish(colour * taps.sum / weight, before);
            },
            [&](std::int64_t weight, int before) {
              const int after = int(std::clamp<std::int64_t>(weight / taps.sum, 0, 255));
              return blend(before, after, share);
            });
        target->properties.alpha = alpha->finish();
      } else if (sizeof(Sample) == 1 && taps.size <= 128) {
        done = effects::run<std::int16_t, Sample>(plain, *target, taps, run, finish);
      } else {
        done = effects::run<std::int32_t, Sample>(plain, *target, taps, run, finish);
      }
      if (!done) return done;
      return target->finish();
    });
  });
}

/// The inner 3 x 3 weights.
constexpr std::array<int, 25> inner(std::array<int, 9> weights) {
  std::array<int, 25> all{};
  for (std::size_t i = 0; i < 9; ++i) all[(i / 3 + 1) * 5 + i % 3 + 1] = weights[i];
  return all;
}

}  // namespace

Outcome<ImagePtr> convolved(const Image& image, const Kernel& kernel, const Run& run) {
  std::array<int, 25> weights = kernel.weights;
  for (int& weight : weights) weight = std::clamp(weight, -largestWeight, largestWeight);
  const auto filter = [&](const Image& plain, const Run& part) {
    return convolve(plain, weights, kernel.divisor, kernel.offset, {}, part);
  };
  if (kernel.onlyLightness) return filteredLightness(image, run, filter);
  const bool keepsLight = tapsOf(weights).sum == kernel.divisor && kernel.offset == 0;
  return keepsLight ? filter(image, run) : filteredInLight(image, run, filter);
}

Outcome<ImagePtr> boxBlurred(const Image& image, const BoxBlur& blur, const Run& run) {
  const int width = std::clamp(blur.width, 1, 5);
  const int height = std::clamp(blur.height, 1, 5);
  std::array<int, 25> weights{};
  // An even size reaches one pixel further to the left and down.
  const int left = 2 - width / 2;
  const int top = 2 - (height - 1) / 2;
  for (int y = top; y < top + height; ++y) {
    for (int x = left; x < left + width; ++x) weights[std::size_t(y * 5 + x)] = 1;
  }
  weights[12] = 2;
  return convolve(image, weights, width * height + 1, 0, {}, run);
}

Outcome<ImagePtr> softened(const Image& image, const Smoothing& smoothing, const Run& run) {
  return convolve(image, inner({1, 1, 1, 1, 2, 1, 1, 1, 1}), 10, 0,
                  {std::clamp(smoothing.amount, 0, 100), 100}, run);
}

Outcome<ImagePtr> smoothed(const Image& image, const Smoothing& smoothing, const Run& run) {
  return convolve(image, inner({1, 2, 1, 2, 4, 2, 1, 2, 1}), 16, 0,
                  {std::clamp(smoothing.amount, 1, 100), 100}, run);
}

Outcome<ImagePtr> detailed(const Image& image, const Detail& detail, const Run& run) {
  const int amount = std::clamp(detail.amount, 1, 255);
  // The pixel and `amount` percent of its difference from the mean of nine.
  std::array<int, 9> weights;
  weights.fill(-amount);
  weights[4] = 900 + 8 * amount;
  return convolve(image, inner(weights), 900, 0, {}, run);
}

Outcome<ImagePtr> sharpened(const Image& image, const Sharpening& sharpening, const Run& whole) {
  const int strength = std::clamp(sharpening.strength, 1, 100);
  const int amount = strength * 256 / 100;
  const Taps taps = tapsOf(inner({-1, -1, -1, -1, 9, -1, -1, -1, -1}));

  const Filter filter = [&](const Image& plain, const Run& run) -> Outcome<ImagePtr> {
    auto target = emptyLike(plain);
    if (!target) return target.result();
    return forSamples(plain, [&]<class Sample>(Sample) -> Outcome<ImagePtr> {
      constexpr int full = fullLevel<Sample>;
      const int threshold = std::clamp(sharpening.threshold, 0, 255) * (full / 255);
      const bool isQuarter = full == 255 && strength == 25 && threshold == 0;
      const auto move = [=](int before, int after, int highest, int least) {
        const int difference = std::clamp(after, 0, highest) - before;
        if (isQuarter) return before + (difference >> 2);
        const int rest =
            difference > 0 ? std::max(difference - least, 0) : std::min(difference + least, 0);
        return before + rest * amount / 256;
      };
      Result done;
      if (const Image* const seen = seenAlpha(plain)) {
        auto alpha = emptyLike(*seen);
        if (!alpha) return alpha.result();
        done = runSeen<Sample>(
            plain, *target, *alpha, taps, run,
            [&](std::int64_t colour, std::int64_t weight, int before) {
              const std::int64_t after = std::clamp<std::int64_t>(colour / weight, 0, full);
              return move(before, int(after), full, threshold);
            },
            [&](std::int64_t weight, int before) {
              return weight < 1 ? 0 : move(before, int(weight), 255, threshold / (full / 255));
            });
        target->properties.alpha = alpha->finish();
      } else {
        using Sum = std::conditional_t<full == 255, std::int16_t, std::int32_t>;
        done = effects::run<Sum, Sample>(plain, *target, taps, run, [=](int sum, int before) {
          return move(before, sum, full, threshold);
        });
      }
      if (!done) return done;
      return target->finish();
    });
  };
  return sharpening.onlyLightness ? filteredLightness(image, whole, filter)
                                  : filtered(image, whole, filter);
}

}  // namespace raster::effects
