/*
 * Gives samples new levels that depend on their old level and channel alone, so neighbours play no
 * part. Brightness, gamma, posterising, balance, solarising and inverting state their rule as a
 * pair of functions, for 8 and for 16 bits; toned() picks one, tabulates it for every possible
 * level and sends the pixels through lookUp(). Lightening fills curves of 256 places instead and
 * hands them to withCurves(), which works on the image's own channels without going through RGB.
 * Effects whose settings change nothing may return the image early, before a table is built.
 */
#include "raster/effects/Tones.h"

#include <cmath>
#include <functional>
#include <vector>

#include "raster/effects/Filters.h"
#include "raster/effects/Pixels.h"

namespace raster::effects {

namespace {

/// A new level for each old one, of red (0), green (1) or blue (2). Greys take the first.
using Tone = std::function<int(int channel, int level)>;

template <class Sample>
using Table = std::vector<Sample>;

// Calls the tone once for each channel and level, so its cost does not grow with the picture.
// Clamping happens here, which lets the formulas below run under 0 or over full level. The tables
// hold an entry for every value of a sample, so lookUp() needs no check of its index.
template <class Sample>
std::array<Table<Sample>, 3> tablesOf(const Tone& tone) {
  constexpr int full = fullLevel<Sample>;
  std::array<Table<Sample>, 3> tables;
  for (int channel = 0; channel < 3; ++channel) {
    for (int level = 0; level <= full; ++level) {
      tables[std::size_t(channel)].push_back(Sample(std::clamp(tone(channel, level), 0, full)));
    }
  }
  return tables;
}

// RGB samples lie with blue first while the tables begin with red, hence the crossed order. Other
// kinds are taken as one sample to a pixel and use the first table.
template <class Sample>
void lookUp(const std::array<Table<Sample>, 3>& tables, Kind kind, const Sample* from, Sample* to,
            int pixels) {
  const Sample* red = tables[0].data();
  if (kind != Kind::rgb && kind != Kind::rgb16) {
    for (int x = 0; x < pixels; ++x) to[x] = red[from[x]];
    return;
  }
  const Sample* green = tables[1].data();
  const Sample* blue = tables[2].data();
  for (int x = 0; x < pixels; ++x, from += 3, to += 3) {
    // The three samples are read before the first is written, so the row may be changed in place.
    const Sample changed[] = {blue[from[0]], green[from[1]], red[from[2]]};
    std::copy_n(changed, 3, to);
  }
}

/// `fine` is for samples of 16 bits.
Outcome<ImagePtr> toned(const Image& image, const Run& run, const Tone& tone, const Tone& fine) {
  if (image.bitsPerPlane() == 16) {
    const auto tables = tablesOf<std::uint16_t>(fine);
    return eachPixel(image, run,
                     [&](Kind kind, const std::uint8_t* from, std::uint8_t* to, int pixels) {
                       lookUp(tables, kind, reinterpret_cast<const std::uint16_t*>(from),
                              reinterpret_cast<std::uint16_t*>(to), pixels);
                     });
  }
  const auto tables = tablesOf<std::uint8_t>(tone);
  // Inks and Lab reach the tables as 8-bit RGB, whatever their own number of planes, so the kind
  // passed on is fixed. Images of 16 bits have already left above.
  if (image.kind() == Kind::cmyk || image.kind() == Kind::lab) {
    return eachRgbPixel(image, run, [&](const std::uint8_t* from, std::uint8_t* to, int pixels) {
      lookUp(tables, Kind::rgb, from, to, pixels);
    });
  }
  return eachPixel(image, run,
                   [&](Kind kind, const std::uint8_t* from, std::uint8_t* to, int pixels) {
                     lookUp(tables, kind, from, to, pixels);
                   });
}

int percent(int value) {
  return std::clamp(value, -100, 100);
}

}  // namespace

// Contrast turns the line of levels about its middle, intensity then scales the result, and
// brightness is added last. The steps stay unclamped until the table is built, so a later one can
// bring back what an earlier one pushed out of range.
Outcome<ImagePtr> brightened(const Image& image, const Brightness& change, const Run& run) {
  if (change == Brightness()) return image.with(image.properties());
  const int brightness = percent(change.brightness);
  const int contrast = percent(change.contrast);
  const int intensity = percent(change.intensity);
  return toned(
      image, run,
      [&](int, int level) {
        // At contrast 100, half is 127: level 0 becomes -127, 127 becomes 126 and 255 becomes 382.
        // At -100, half is -127 and levels 0 to 254 all end at 127.
        const int half = contrast * 255 / 100 / 2;
        const int steeper = level * (255 + 2 * half) / 255 - half;
        return steeper + steeper * intensity / 100 + brightness * 255 / 100;
      },
      [&](int, int level) {
        const double half = contrast * 655.35 * 0.5;
        const double steeper = level * (65535 + 2 * half) / 65535 - half;
        return int(steeper * (1 + intensity / 100.0) + brightness * 655.35);
      });
}

// A gamma of 200 gives the exponent 0.5, which takes level 64 to 127. Black and full level stay
// where they are with any gamma, and the lower limit of 1 keeps the division from meeting zero.
Outcome<ImagePtr> withGamma(const Image& image, const Gamma& gamma, const Run& run) {
  const double exponent = 100.0 / std::clamp(gamma.gamma, 1, 10000);
  if (exponent == 1) return image.with(image.properties());
  const auto curve = [=](double full) {
    return [=](int, int level) { return int(std::pow(level / full, exponent) * full); };
  };
  return toned(image, run, curve(255), curve(65535));
}

Outcome<ImagePtr> posterised(const Image& image, const Posterise& posterise, const Run& run) {
  const int steps = std::clamp(posterise.levels, 2, 32) - 1;
  const auto curve = [=](int full) {
    // Rounds to the nearest multiple of the step height. Four levels make three steps of 85, so
    // 100 becomes 85 and 128 becomes 170. At least two levels are kept above, so there is a step
    // to divide by.
    const int height = full / steps;
    return [=](int, int level) { return (level + height / 2) / height * height; };
  };
  return toned(image, run, curve(255), curve(65535));
}

Outcome<ImagePtr> balanced(const Image& image, const ColourBalance& balance, const Run& run) {
  const bool isEven =
      balance.cyanToRed == 0 && balance.magentaToGreen == 0 && balance.yellowToBlue == 0;
  if (isEven) return image.with(image.properties());
  const auto curve = [&](int levels) {
    // The function holds a reference to the balance, so it must not outlive this call; toned() has
    // made its tables from it before returning.
    return [&balance, levels](int channel, int level) {
      const int half = levels / 2;
      const auto on = [](int flag) { return flag ? std::int64_t(1) : 0; };
      // Midtones weigh most in the middle and fall to nothing at the ends; shadows and highlights
      // do the opposite on their own half. With all three on, the weights add up to half at every
      // level, so the shift is the same everywhere.
      const std::int64_t weight = on(balance.midtones) * (level <= half ? level : levels - level) +
                                  (level <= half ? on(balance.shadows) * (half - level)
                                                 : on(balance.highlights) * (level - half));
      const auto shifted = [&](int shift) {
        // The shift is counted in levels of 8 bits and then widened: at full weight, 50 adds 50 to
        // an 8-bit level and 50 * 256 to a 16-bit one.
        return level + weight * percent(shift) / half * (levels / 256);
      };
      const std::int64_t colours[] = {shifted(balance.cyanToRed), shifted(balance.magentaToGreen),
                                      shifted(balance.yellowToBlue)};
      std::int64_t gain = 0;
      if (balance.keepsLuminance) {
        // A table knows one channel only, so the gain in luminance is worked out as if the pixel
        // were a grey of this level. With red shifted by 50 at level 100 the gain is 14, which
        // leaves red at 136 and green and blue at 86.
        gain = (299 * colours[0] + 587 * colours[1] + 114 * colours[2]) / 1000 - level;
      }
      return int(colours[channel] - gain);
    };
  };
  return toned(image, run, curve(256), curve(65536));
}

Outcome<ImagePtr> solarised(const Image& image, const Solarise& solarise, const Run& run) {
  const int height = std::clamp(solarise.height, 0, 255);
  return toned(
      image, run,
      [=](int, int level) { return (level < 128 ? level : 255 - level) * height / 127; },
      [=](int, int level) {
        return int(std::int64_t(level < 32768 ? level : 65535 - level) * 257 * height / 32767);
      });
}

// Reads the curve from its other end and turns the answer round. Where light goes from 100 to 150,
// ink goes from 155 to 105. Applied twice, it gives back the first curve.
Curve inInk(const Curve& light) {
  Curve curve;
  for (std::size_t ink = 0; ink < curve.size(); ++ink)
    curve[ink] = std::uint8_t(255 - light[255 - ink]);
  return curve;
}

Outcome<ImagePtr> withCurves(const Image& image, const Curves& curves, const Run& run) {
  // Between two places of a curve its line runs straight.
  const auto fine = [&](std::size_t channel, std::uint16_t level) {
    const Curve& curve = curves[channel];
    const int place = level / 257;
    const int rest = level % 257;
    // Level 65535 lies exactly on place 255, where the rest is 0, so no place 256 is read. Between
    // places, level 300 is 43 steps past place 1: with curve values 1 and 3 there it becomes 257 +
    // 2 * 43 = 343.
    const int step = rest == 0 ? 0 : curve[std::size_t(place) + 1] - curve[std::size_t(place)];
    return std::uint16_t(curve[std::size_t(place)] * 257 + step * rest);
  };
  return eachPixel(image, run,
                   [&](Kind kind, const std::uint8_t* from, std::uint8_t* to, int pixels) {
                     const std::size_t planes = std::size_t(planesOf(kind));
                     const bool isBackwards = kind == Kind::rgb || kind == Kind::rgb16;
                     for (std::size_t plane = 0; plane < planes; ++plane) {
                       // Curves begin with red but RGB samples with blue, so plane 0 takes curve
                       // 2. Other kinds keep their order.
                       const std::size_t channel = isBackwards ? 2 - plane : plane;
                       const Curve& curve = curves[channel];
                       const std::size_t end = std::size_t(pixels) * planes;
                       if (kind == Kind::rgb16 || kind == Kind::grey16) {
                         const auto* wide = reinterpret_cast<const std::uint16_t*>(from);
                         auto* changed = reinterpret_cast<std::uint16_t*>(to);
                         for (std::size_t i = plane; i < end; i += planes)
                           changed[i] = fine(channel, wide[i]);
                       } else {
                         for (std::size_t i = plane; i < end; i += planes) to[i] = curve[from[i]];
                       }
                     }
                   });
}

Outcome<ImagePtr> inverted(const Image& image, const Run& run) {
  return toned(
      image, run, [](int, int level) { return 255 - level; },
      [](int, int level) { return 65535 - level; });
}

Outcome<ImagePtr> lightened(const Image& image, const Lighten& lighten, const Run& run) {
  const auto changed = [&](int level) {
    const auto thousandth = [](double value) { return int(std::lround(1000 * value)); };
    // A number out of range takes the nearest curve.
    switch (std::clamp(lighten.curve, 1, 4)) {
      case 1:
        return level + level / 4;
      case 2:
        return level + level / 2;
      case 3: {
        // The density is 1000 times the logarithm of 255 / level, so white has 0. Level 0 counts
        // as 1, having no logarithm. Level 64 has the density 601 and becomes 195.
        const int density = 2407 - thousandth(std::log10(std::max(level, 1)));
        return (2525000 - 1010 * density) * 255 / 2500 / 1000;
      }
      default:
        // 21725 is a thousand times the root of 255, so the quotient is the level's share of
        // white. Level 64 becomes 131.
        return 1111 * thousandth(std::pow(level, 1 / 1.8)) / 21725 * 255 / 1000;
    }
  };
  Curves curves;
  for (int level = 0; level < 256; ++level) {
    // The curves overshoot near white, the first giving 318 for 255, and would wrap in a byte
    // without the limit.
    curves[0][std::size_t(level)] = std::uint8_t(std::min(changed(level), 255));
  }
  if (image.kind() == Kind::cmyk) curves[0] = inInk(curves[0]);
  // The colours of Lab stay.
  const Curve straight = straightCurve();
  std::fill(curves.begin() + 1, curves.end(), image.kind() == Kind::lab ? straight : curves[0]);
  return withCurves(image, curves, run);
}

}  // namespace raster::effects
