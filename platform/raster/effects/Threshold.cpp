/*
 * Sets levels to a low or a high value by the side of a threshold they fall on, judging either one
 * channel or the lightness of the whole pixel. A comparison made for the sample type answers with
 * a new level or -1, and the planes are then written to suit the kind of picture.
 */
#include "raster/effects/Threshold.h"

#include "raster/effects/Filters.h"
#include "raster/effects/Pixels.h"

namespace raster::effects {

namespace {

template <class Sample>
class Comparison {
 public:
  explicit Comparison(const Threshold& settings, int mode)
      : mode_(mode),
        low_(std::clamp(settings.low, 0, 255) * step),
        threshold_(settings.threshold),
        high_(std::clamp(settings.high, 0, 255) * step) {}

  /// The new level; -1 where the sample stays.
  int operator()(int level) const {
    // The threshold stays on the scale of 0 to 255, while low_ and high_ are already on that of
    // the sample.
    level /= step;
    if (mode_ == 0) return level <= threshold_ ? low_ : -1;
    if (mode_ == 1) return level >= threshold_ ? high_ : -1;
    // A level equal to the threshold becomes low here, though mode 1 makes it high.
    return level > threshold_ ? high_ : low_;
  }

 private:
  static constexpr int step = fullLevel<Sample> / 255;

  int mode_;
  int low_;
  int threshold_;
  int high_;
};

template <class Sample>
int lightnessOf(Kind kind, const Sample* pixel) {
  switch (kind) {
    case Kind::rgb:
    case Kind::rgb16:
      return (30 * pixel[2] + 59 * pixel[1] + 11 * pixel[0]) / 100;
    case Kind::cmyk: {
      // Black adds to each ink, up to the full 255. Pure cyan gives (25500 - 7650) / 100 = 178.
      const auto ink = [&](int i) { return std::min(pixel[i] + pixel[3], 255); };
      return (25500 - 30 * ink(0) - 59 * ink(1) - 11 * ink(2)) / 100;
    }
    default:
      return pixel[0];
  }
}

}  // namespace

Outcome<ImagePtr> thresholded(const Image& image, const Threshold& settings, const Run& run) {
  const int mode = std::clamp(settings.mode, 0, 2);
  return eachPixel(
      image, run, [&](Kind kind, const std::uint8_t* from, std::uint8_t* to, int pixels) {
        const auto work = [&]<class Sample>(Sample) {
          const int planes = planesOf(kind);
          // Channels count from 1. In rgb, blue lies first, so channel 1 is plane 2, red. For
          // channel 0 the result goes unused.
          const int only = kind == Kind::cmyk ? std::min(settings.channel, 4) - 1
                           : planes == 3      ? 3 - std::min(settings.channel, 3)
                                              : 0;
          // Much ink is little light.
          const bool isTurned = kind == Kind::cmyk && settings.channel > 0 && mode < 2;
          // Turning swaps modes 0 and 1, so in mode 0 an ink at or above the threshold becomes
          // high.
          const Comparison<Sample> compare(settings, isTurned ? 1 - mode : mode);
          const Sample* pixel = reinterpret_cast<const Sample*>(from);
          Sample* changed = reinterpret_cast<Sample*>(to);
          for (int x = 0; x < pixels; ++x, pixel += planes, changed += planes) {
            const bool isOne = settings.channel > 0 && planes > 1;
            const int level = compare(isOne ? pixel[only] : lightnessOf(kind, pixel));
            for (int i = 0; i < planes; ++i) {
              changed[i] = level < 0 || (isOne && i != only) ? pixel[i] : Sample(level);
            }
            if (kind == Kind::cmyk && !isOne && level >= 0) {
              changed[0] = changed[1] = changed[2] = 0;
              // Level 255 leaves no ink at all, 0 gives full black.
              changed[3] = Sample(255 - level);
            }
            // Black and white have no colour in Lab.
            if (kind == Kind::lab && !isOne && level >= 0) changed[1] = changed[2] = 128;
          }
        };
        kind == Kind::rgb16 || kind == Kind::grey16 ? work(std::uint16_t()) : work(std::uint8_t());
      });
}

}  // namespace raster::effects
