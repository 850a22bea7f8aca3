/*
 * Turns a picture with alpha into samples that can be averaged directly, and back again.
 * weighted() multiplies every colour by its alpha and appends alpha as the last sample of the
 * pixel; a filter may then mix pixels without hidden colours leaking in. unweighted() divides by
 * the mixed alpha and splits it off into a mask.
 */
#include "raster/effects/Weighted.h"

#include "raster/effects/Filters.h"

namespace raster::effects {

namespace {

/// What an alpha of 255 becomes: products of two bytes fit without loss.
constexpr std::uint32_t opaque = 255 * 255;

}  // namespace

// The image must have alpha, which is read without a check.
OwnGrid<std::uint16_t> weighted(const Image& image) {
  OwnGrid<std::uint16_t> samples(image.size(), image.planes() + 1);
  forSamples(image, [&]<class Sample>(Sample) {
    const auto from = gridOf<Sample>(image);
    inStripes(image.height(), image.width(), [&](int first, int last) {
      for (int y = first; y < last; ++y) {
        const Sample* colour = from.row(y);
        const std::uint8_t* alpha = image.alpha()->row(y);
        std::uint16_t* to = samples.row(y);
        for (int x = 0; x < image.width(); ++x) {
          // Samples of 16 bits are divided by 257 here and those of 8 bits by 1, so both reach at
          // most 65025, the weight of full alpha.
          for (int i = 0; i < image.planes(); ++i) {
            *to++ = std::uint16_t(*colour++ * std::uint32_t(alpha[x]) / (fullLevel<Sample> / 255));
          }
          *to++ = std::uint16_t(alpha[x] * 255);
        }
      }
    });
  });
  return samples;
}

// The image needs one plane fewer than the samples. If no mask can be made, its pixels stay
// untouched.
Result unweighted(const Grid<const std::uint16_t>& samples, Builder& image) {
  auto alpha = Builder::make(Kind::mask, image.size());
  if (!alpha) return alpha.result();
  const auto fill = [&]<class Sample>(Sample) {
    constexpr std::uint32_t full = fullLevel<Sample>;
    inStripes(samples.size.height, samples.size.width, [&](int first, int last) {
      for (int y = first; y < last; ++y) {
        const std::uint16_t* from = samples.row(y);
        Sample* to = gridOf<Sample>(image).row(y);
        for (int x = 0; x < samples.size.width; ++x, from += samples.planes) {
          const std::uint64_t seen = from[samples.planes - 1];
          // Colour 200 under alpha 128 is stored as 25600 beside 32640, and comes back as 200.
          // Where nothing is seen there is no colour to recover, so 0 is written. Rounding in a
          // filter can leave a colour above its alpha, hence the limit.
          for (int i = 0; i < samples.planes - 1; ++i) {
            *to++ = seen == 0 ? Sample(0)
                              : Sample(std::min<std::uint64_t>(
                                    (from[i] * std::uint64_t(full) + seen / 2) / seen, full));
          }
          alpha->row(y)[x] = std::uint8_t((seen + 127) * 255 / opaque);
        }
      }
    });
  };
  bitsPerPlane(image.kind()) == 16 ? fill(std::uint16_t()) : fill(std::uint8_t());
  image.properties.alpha = alpha->finish();
  return Result::success();
}

}  // namespace raster::effects
