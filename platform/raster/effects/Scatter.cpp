/*
 * Changes pictures with pseudo-random numbers, either by adding noise to levels or by fetching
 * each pixel from somewhere near its place. For noise, the settings become a source that turns one
 * random number into a yes or no and the next into a signed change on a scale of 255 levels. In
 * both effects each row seeds its own generator with its number, so the way the picture is split
 * into stripes doesn't alter the result.
 */
#include "raster/effects/Scatter.h"

#include <cmath>
#include <vector>

#include "raster/Rows.h"
#include "raster/effects/Filters.h"
#include "raster/effects/Random.h"

namespace raster::effects {

namespace {

/// How far a pixel lies from its old level, as often as a bell curve says.
class Bell {
 public:
  // One sweep fills the table: x isn't reset between entries, because erf only rises. As erf(2.25)
  // is about 0.9985, the last few entries can't be reached and stop at widest, a distance of about
  // 1.
  Bell() : distances_(steps) {
    double x = 0;
    for (int i = 0; i < steps; ++i) {
      // The error function turned round.
      while (x < widest && std::erf(x) < double(i) / steps) x += widest / steps;
      distances_[std::size_t(i)] = x / widest;
    }
  }

  // Needs a random from 0 to 32767, or place leaves the two halves of the range. The first half
  // raises levels and the second lowers them. With amplitude 64, 8192 gives place 2560, where erf
  // is 0.5 and the distance about 0.21, so 14; 24576 gives place 7680 and so -14.
  int sample(int random, int amplitude) const {
    const int place = random * steps / 32768 * 2;
    const double distance = distances_[std::size_t(place % steps)] * amplitude;
    return int(std::lround(place < steps ? distance : -distance));
  }

 private:
  static constexpr int steps = 5120;
  static constexpr double widest = 2.25;
  std::vector<double> distances_;
};

class NoiseSource {
 public:
  explicit NoiseSource(const Noise& noise)
      : kind_(noise.kind),
        amplitude_(std::clamp(noise.level, 0, 100) * 128 / 100),
        density_(std::clamp(noise.density, 1, 100) * highest() / 100) {}

  // The limit itself counts as a hit: density 50 gives 63 of 127, which lets 64 of 128 values
  // through.
  bool hits(int random) const { return (random & highest()) <= density_; }

  int sample(int random) const {
    if (kind_ == Noise::gaussian) return bell_.sample(random, amplitude_);
    if (kind_ == Noise::uniform) return ((random & 255) - 128) * amplitude_ >> 7;
    // A tenth of the pixels becomes dark or light.
    const int chance = random >> 7 & 255;
    // Of 256 chances 11 darken and 11 lighten. At amplitude 64 that means -64 or 63, as the shift
    // rounds down.
    if (chance < 234) return 0;
    return (chance < 245 ? -255 : 255) * amplitude_ >> 8;
  }

 private:
  // The constructor calls this for density_, so kind_ has to stay declared before it.
  int highest() const { return kind_ == Noise::gaussian || kind_ == Noise::uniform ? 127 : 255; }

  int kind_;
  int amplitude_;
  int density_;
  Bell bell_;
};

}  // namespace

Outcome<ImagePtr> withNoise(const Image& image, const Noise& noise, const Run& whole) {
  const NoiseSource source(noise);
  return filtered(image, whole, [&](const Image& plain, const Run& run) -> Outcome<ImagePtr> {
    auto target = emptyLike(plain);
    if (!target) return target.result();
    const int planes = plain.planes();
    // The colour as a pixel of the picture.
    std::array<std::uint8_t, 8> colour{};
    const auto byte = [&](std::size_t i) {
      return std::uint8_t(std::clamp(noise.colour[i], 0, 255));
    };
    const std::uint8_t rgb[] = {byte(2), byte(1), byte(0)};
    run.conversion.pixels(colour::PixelFormat::rgb8, pixelFormatOf(plain.kind()))
        ->row(rgb, colour.data(), 1);

    const Result done = forSamples(plain, [&]<class Sample>(Sample) {
      constexpr int full = fullLevel<Sample>;
      const auto* wanted = reinterpret_cast<const Sample*>(colour.data());
      return onStripes(run, plain.size(), [&](int first, int last) {
        for (int y = first; y < last; ++y) {
          Random random(y);
          const Sample* from = gridOf<Sample>(plain).row(y);
          Sample* to = gridOf<Sample>(*target).row(y);
          for (int x = 0; x < plain.width(); ++x, from += planes, to += planes) {
            std::copy_n(from, planes, to);
            if (!source.hits(random.next())) continue;
            const int one = source.sample(random.next());
            // The colours of Lab are no levels of light.
            const bool isLab = plain.kind() == Kind::lab && noise.colourMode == Noise::grey;
            for (int i = 0; i < (isLab ? 1 : planes); ++i) {
              if (noise.colourMode == Noise::blended && i < 4) {
                // The sign of the change is dropped. Its size is at most 128, so a pixel goes
                // about halfway to the colour at most: with 64, a level of 200 and a wanted 0 give
                // 149.
                const std::int64_t part = std::min(std::abs(one), 255);
                to[i] = Sample(((255 - part) * from[i] + part * wanted[i]) / 255);
              } else {
                const bool isOwn = noise.colourMode == Noise::coloured && i > 0;
                const int by = isOwn ? source.sample(random.next()) : one;
                // Changes are reckoned in 255 levels and have to be scaled up for deeper samples.
                to[i] = Sample(std::clamp(from[i] + by * (full / 255), 0, full));
              }
            }
          }
        }
      });
    });
    if (!done) return done;
    return target->finish();
  });
}

Outcome<ImagePtr> scattered(const Image& image, const Scatter& scatter, const Run& run) {
  if (image.kind() == Kind::blackWhite) return unsuitable();
  const int width = std::clamp(scatter.width, 1, 1000);
  const int height = std::clamp(scatter.height, 1, 1000);
  auto copy = Copy::like(image);
  if (!copy) return copy.result();
  const std::size_t bytes = std::size_t(image.bitsPerPixel() / 8);
  const Result done = onStripes(run, image.size(), [&](int first, int last) {
    for (int y = first; y < last; ++y) {
      Random random(y);
      for (int x = 0; x < image.width(); ++x) {
        // Width 10 gives offsets from -5 to 4, width 1 only 0. Braces fix the order of the two
        // draws, x before y.
        const PixelPoint from{(random.next() & 1023) % width - width / 2 + x,
                              (random.next() & 1023) % height - height / 2 + y};
        // Colour from outside comes from the nearest edge pixel; from itself stays unclamped for
        // the alpha test below.
        const int column = std::clamp(from.x, 0, image.width() - 1);
        const int row = std::clamp(from.y, 0, image.height() - 1);
        std::copy_n(image.row(row) + std::size_t(column) * bytes, bytes,
                    copy->pixels.row(y) + std::size_t(x) * bytes);
        if (!copy->alpha) continue;
        // What would come from outside leaves a hole.
        copy->alpha->row(y)[x] = image.area().contains(from) ? image.alpha()->row(row)[column] : 0;
      }
    }
  });
  if (!done) return done;
  return copy->finish();
}

}  // namespace raster::effects
