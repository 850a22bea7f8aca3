/*
 * Builds a table of 256 levels for the channels of a picture and gives these tables to withCurves.
 * They come from input and output levels, from a histogram that is stretched or equalised, from
 * colours that should become others, or from points drawn by hand. Tables are chained by lookup: a
 * channel's own curve runs first, and the joint curve is read at its result. What is set for all
 * channels of CMYK reckons in light, so it passes through inInk before it meets curves that count
 * ink. A colour map for all channels of a CMYK picture takes another way, pixel by pixel through
 * RGB.
 */
#include "raster/effects/Levels.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "raster/effects/Pixels.h"

namespace raster::effects {

namespace {

int byte(int value) {
  return std::clamp(value, 0, 255);
}

std::size_t channelsOf(Kind kind) {
  return std::size_t(planesOf(kind));
}

/// Changes the levels that a curve gives.
void applyLevels(Curve& curve, const Levels& levels, std::size_t i) {
  // Works on the results of the curve, so it can follow one that is already bent. Gamma comes
  // first, so the input bounds apply to levels after gamma. With bounds 50 and 200 and a gamma of
  // 100, level 125 becomes (75 * 255 + 75) / 150 = 128.
  const int low = levels.inputLow[i];
  // At least 1, as it is a divisor. Equal or crossed bounds give a hard step: up to low all is 0,
  // above it 255.
  const int range = std::max(levels.inputHigh[i] - low, 1);
  // Negative if the output bounds are crossed; the curve then falls.
  const int outputs = levels.outputHigh[i] - levels.outputLow[i];
  // A gamma of 200 gives the exponent 0.5, which lifts level 64 to 128.
  const double exponent = 100.0 / std::max(levels.gamma[i], 1);
  for (std::uint8_t& level : curve) {
    const int bent = byte(int(std::pow(level / 255.0, exponent) * 255 + 0.5));
    const int stretched = byte(((bent - low) * 255 + range / 2) / range);
    level = std::uint8_t(byte((stretched * outputs + 127) / 255 + levels.outputLow[i]));
  }
}

/// Stretches what occurs over all levels, but for a share at both ends.
Curve stretched(const Counts& counts, std::uint64_t dark, std::uint64_t light) {
  // Walks inwards from one end until more than `cut` has been counted. With a cut of 0 it stops at
  // the first level that occurs; if the sum never exceeds the cut, the result is the opposite end.
  const auto firstAbove = [&](std::uint64_t cut, int from, int step) {
    std::uint64_t sum = 0;
    for (int level = from; level >= 0 && level < 256; level += step) {
      sum += counts[std::size_t(level)];
      if (sum > cut) return level;
    }
    return 255 - from;
  };
  int low = firstAbove(dark, 0, 1);
  // Keeps high above low, so that the divisor below is at least 1. If low is 255, high is held at
  // 255 and the next line takes low back to 254.
  const int high = std::min(std::max(firstAbove(light, 255, -1), low + 1), 255);
  low = std::min(low, high - 1);
  Curve curve;
  for (int level = 0; level < 256; ++level) {
    curve[std::size_t(level)] =
        std::uint8_t(byte(((level - low) * 255 + (high - low) / 2) / (high - low)));
  }
  return curve;
}

/// The counts that a channel's curve is made from.
const Counts& countsOf(const Histogram& histogram, std::size_t channel) {
  // A channel without counts of its own shares the joint ones.
  return channel < histogram.channels.size() ? histogram.channels[channel] : histogram.all;
}

Curves automatic(const Levels& levels, Kind kind, const Histogram& histogram) {
  const auto total = std::accumulate(histogram.all.begin(), histogram.all.end(), std::uint64_t(0));
  // Shares are in hundredths of a percent, rounded: 5 of 1000000 counts gives 500. The limit of
  // 255 means that at most 2.55 percent are cut at each end.
  const std::uint64_t dark = (total * std::uint64_t(byte(levels.clippedDark)) + 5000) / 10000;
  const std::uint64_t light = (total * std::uint64_t(byte(levels.clippedLight)) + 5000) / 10000;
  Curves curves = straightCurves();
  // In Lab only the first curve is stretched; those of a and b stay straight.
  if (kind == Kind::lab || channelsOf(kind) == 1) {
    curves[0] = stretched(histogram.all, dark, light);
  } else {
    for (std::size_t i = 0; i < channelsOf(kind); ++i) {
      curves[i] = stretched(countsOf(histogram, i), dark, light);
    }
  }
  return curves;
}

Curve equalisedCurve(const Counts& counts, const Equalise& equalise) {
  std::array<std::int64_t, 256> left;
  std::ranges::copy(counts, left.begin());
  const auto sumOf = [&] { return std::accumulate(left.begin(), left.end(), std::int64_t(0)); };
  // The rounds below end early once one of them moves no more than 2.5 percent of the original
  // sum.
  const std::int64_t limit = sumOf() * 25 / 1000;
  const int clip = std::clamp(equalise.clip, 0, 100);
  const int floor = std::clamp(equalise.floor, 0, 100);
  for (int round = 0; round < 10; ++round) {
    // Clipping changes the sum and with it the mean, so both bounds are computed anew in each
    // round.
    const std::int64_t sum = sumOf();
    // Lies between the mean (clip 0) and the highest count (clip 100). For a sum of 25600, a
    // highest count of 1000 and clip 50 it is 50 + 500 = 550.
    const std::int64_t most = (100 - clip) * sum / 25600 + std::ranges::max(left) * clip / 100;
    // Must not exceed `most`, since std::clamp needs ordered bounds.
    const std::int64_t least = std::min(sum * floor / 25600, most);
    std::int64_t moved = 0;
    for (std::int64_t& count : left) {
      const std::int64_t kept = std::clamp(count, least, most);
      moved += std::abs(count - kept);
      count = kept;
    }
    if (moved <= limit) break;
  }
  const std::int64_t sum = sumOf();
  // Avoids a division by zero. Besides an empty histogram, fewer than 256 counts with clip 0 end
  // here, because `most` is then rounded down to 0.
  if (sum == 0) return straightCurve();
  Curve curve;
  std::int64_t running = 0;
  for (std::size_t level = 0; level < 256; ++level) {
    running += left[level];
    const double part = double(running) / double(sum);
    // The share of counts up to this level becomes the new level. Half of them gives 127, or 31
    // with the cube.
    curve[level] = std::uint8_t(byte(int((equalise.cubic ? part * part * part : part) * 255)));
  }
  return curve;
}

// One change in the levels of a single channel: `from` should become `to`.
struct Change {
  bool isOn;
  int from;
  int to;
};

Curve mappedCurve(const Change& shadow, const Change& middle, const Change& light) {
  Curve curve;
  for (int level = 0; level < 256; ++level) {
    int value = level;
    // Scales from black, so 0 stays 0: with 200 to 250, level 100 becomes 125. The three changes
    // run one after the other, each on the result of the one before.
    if (light.isOn) value = std::min(value * light.to / std::max(light.from, 1), 255);
    if (shadow.isOn) {
      // The same scaling seen from white, so 255 stays. With 20 to 0, level 20 becomes 0 and 137
      // becomes 127. Limiting `from` to 254 keeps the divisor above 0.
      value = byte(255 - (255 - value) * (255 - shadow.to) / (255 - std::min(shadow.from, 254)));
    }
    if (middle.isOn) {
      const int from = std::clamp(middle.from, 1, 254);
      const int shift = std::clamp(middle.to, 1, 254) - from;
      // The shift is full at `from` and fades with the square of the distance to nothing at 0 and
      // 255. With 100 to 120, level 50 gains 20 * 2500 / 10000 = 5.
      value += value > from ? shift * (255 - value) * (255 - value) / ((255 - from) * (255 - from))
                            : shift * value * value / (from * from);
    }
    curve[std::size_t(level)] = std::uint8_t(byte(value));
  }
  return curve;
}

/// What a palette is made of is changed as RGB.
Kind changedKind(const Image& image) {
  return image.palette() ? Kind::rgb : image.kind();
}

}  // namespace

Curves curvesOf(const Levels& levels, Kind kind, const Histogram& histogram) {
  Curves curves = levels.automatic ? automatic(levels, kind, histogram) : straightCurves();
  if (kind == Kind::lab) {
    // Lab has no joint curve, so its values are taken from index 0 on, not from 1.
    for (std::size_t i = 0; i < 3; ++i) applyLevels(curves[i], levels, i);
    return curves;
  }
  Curve all = straightCurve();
  applyLevels(all, levels, 0);
  if (kind == Kind::cmyk) all = inInk(all);
  for (std::size_t i = 0; i < channelsOf(kind); ++i) {
    // A single channel has only the joint values; applying its own too would use settings meant
    // for another channel.
    if (channelsOf(kind) > 1) applyLevels(curves[i], levels, i + 1);
    for (std::uint8_t& level : curves[i]) level = all[level];
  }
  return curves;
}

Outcome<ImagePtr> levelled(const Image& image, const Levels& levels, const Run& run) {
  Histogram counted;
  // Counting reads the whole picture, and without `automatic` curvesOf doesn't look at the counts.
  if (levels.automatic) counted = histogram(image, image.area(), run.conversion);
  return withCurves(image, curvesOf(levels, changedKind(image), counted), run);
}

Curves curvesOf(const Equalise& equalise, Kind kind, const Histogram& histogram) {
  Curves curves = straightCurves();
  const std::size_t channels = channelsOf(kind);
  for (std::size_t i = 0; i < channels; ++i) {
    // Channels that are left out keep their straight curve. Choosing a or b of Lab by its number
    // still equalises it.
    if (equalise.channel > 0 && std::size_t(equalise.channel) != i + 1) continue;
    // Places on the axes of Lab's colours are no levels of light.
    if (equalise.channel == 0 && kind == Kind::lab && i > 0) continue;
    Counts counts = countsOf(histogram, i);
    // The cube darkens only if the counts run from dark to light. Ink runs the other way, so the
    // counts are turned round and the finished curve is turned back.
    if (kind == Kind::cmyk) std::ranges::reverse(counts);
    curves[i] = equalisedCurve(counts, equalise);
    if (kind == Kind::cmyk) curves[i] = inInk(curves[i]);
  }
  return curves;
}

Outcome<ImagePtr> equalised(const Image& image, const Equalise& equalise, const Run& run) {
  const Histogram counted = histogram(image, image.area(), run.conversion);
  return withCurves(image, curvesOf(equalise, changedKind(image), counted), run);
}

Curves curvesOf(const ColourMap& map, Kind kind, const colour::Conversion& conversion) {
  Curves curves = straightCurves();
  const bool isInk = kind == Kind::cmyk;
  const bool isGrey = channelsOf(kind) == 1;
  // Other kinds, Lab among them, get straight curves and so no change.
  if (!isInk && !isGrey && kind != Kind::rgb && kind != Kind::rgb16) return curves;

  const auto inKind = [&](const RgbParts& rgb) {
    const auto colour = colour::Colour::rgb(byte(rgb[0]), byte(rgb[1]), byte(rgb[2]));
    if (isInk) return conversion.convert(colour, colour::Model::cmyk255);
    return isGrey ? conversion.convert(colour, colour::Model::grey) : colour;
  };
  for (std::size_t i = 0; i < channelsOf(kind); ++i) {
    if (!isGrey && map.channel > 0 && std::size_t(map.channel) != i + 1) continue;
    const auto change = [&](int isOn, const RgbParts& from, const RgbParts& to) {
      // Both colours are converted to the kind of the picture first, and then the same component
      // of each is compared.
      return Change{isOn != 0, inKind(from)[i], inKind(to)[i]};
    };
    Change dark = change(map.changesShadows, map.shadowsFrom, map.shadowsTo);
    Change light = change(map.changesHighlights, map.highlightsFrom, map.highlightsTo);
    // Much ink is little light.
    if (isInk) std::swap(dark, light);
    curves[i] =
        mappedCurve(dark, change(map.changesMidtones, map.midtonesFrom, map.midtonesTo), light);
  }
  return curves;
}

Outcome<ImagePtr> mapped(const Image& image, const ColourMap& map, const Run& run) {
  const bool changes = map.changesShadows || map.changesMidtones || map.changesHighlights;
  // A dark colour may have none of an ink, and then nothing says what becomes of more of it.
  if (image.kind() == Kind::cmyk && map.channel == 0 && changes) {
    const Curves curves = curvesOf(map, Kind::rgb, run.conversion);
    return eachRgbPixel(image, run, [&](const std::uint8_t* from, std::uint8_t* to, int pixels) {
      // Pixels hold blue, green, red, but the curves are in the order red, green, blue: byte 0
      // needs curve 2.
      for (int i = 0; i < 3 * pixels; ++i) to[i] = curves[std::size_t(2 - i % 3)][from[i]];
    });
  }
  return withCurves(image, curvesOf(map, changedKind(image), run.conversion), run);
}

std::vector<float> splineSlopes(std::span<const float> places, std::span<const float> levels) {
  const std::size_t count = std::min(places.size(), levels.size());
  if (count < 3) return {};
  const auto step = [&](std::size_t i) { return places[i + 1] - places[i]; };
  for (std::size_t i = 0; i + 1 < count; ++i) {
    // Written as a negation so that NaN is refused as well as equal or falling places.
    if (!(step(i) > 0)) return {};
  }
  const auto rise = [&](std::size_t i) { return (levels[i + 1] - levels[i]) / step(i); };

  if (count == 3) {
    // One parabola; there would be too few conditions for more.
    const float bend = (rise(1) - rise(0)) / (step(0) + step(1));
    // For the places 0, 1, 3 with the levels 0, 1, 9 the bend is 1 and the slopes are 0, 2 and 6,
    // as for a square.
    return {rise(0) - bend * step(0), rise(0) + bend * step(0), rise(1) + bend * step(1)};
  }

  // The third derivative has no jump at the second point, nor at the last but one.
  std::vector<float> lower(count), middle(count), upper(count), slopes(count);
  const float first = step(0), second = step(1), both = first + second;
  middle[0] = second * both;
  upper[0] = both * both;
  slopes[0] = (2 * second + 3 * first) * second * rise(0) + first * first * rise(1);
  // Each inner row demands that the second derivative has no jump at its point. Together with the
  // two end rows this is a system with three diagonals, solved below by elimination downwards and
  // insertion upwards.
  for (std::size_t i = 1; i + 1 < count; ++i) {
    lower[i] = step(i);
    middle[i] = 2 * (step(i - 1) + step(i));
    upper[i] = step(i - 1);
    slopes[i] = 3 * (rise(i - 1) * step(i) + rise(i) * step(i - 1));
  }
  const float last = step(count - 2), before = step(count - 3), end = last + before;
  lower[count - 1] = end * end;
  middle[count - 1] = end * before;
  slopes[count - 1] =
      (3 * last + 2 * before) * before * rise(count - 2) + last * last * rise(count - 3);

  for (std::size_t i = 1; i < count; ++i) {
    if (middle[i - 1] == 0) return {};
    const float factor = lower[i] / middle[i - 1];
    middle[i] -= factor * upper[i - 1];
    slopes[i] -= factor * slopes[i - 1];
  }
  if (middle[count - 1] == 0) return {};
  slopes[count - 1] /= middle[count - 1];
  for (std::size_t i = count - 1; i-- > 0;) {
    slopes[i] = (slopes[i] - upper[i] * slopes[i + 1]) / middle[i];
  }
  return slopes;
}

Curve curveThrough(std::span<const CurvePoint> points) {
  if (points.empty()) return straightCurve();
  std::vector<float> places, levels;
  for (const CurvePoint& point : points) {
    // splineSlopes needs ascending places, so a point that doesn't lie beyond the last one kept is
    // dropped.
    if (!places.empty() && float(point.from) <= places.back()) continue;
    places.push_back(float(point.from));
    levels.push_back(float(point.to));
  }
  // Empty for fewer than three points; the points are then joined by straight lines.
  std::vector<float> slopes = splineSlopes(places, levels);
  Curve curve;
  std::size_t i = 0;
  for (int level = 0; level < 256; ++level) {
    while (i + 2 < places.size() && float(level) > places[i + 1]) ++i;
    float value = levels[i];
    // Before the first point and after the last the curve is flat, so a single point gives one
    // level everywhere.
    if (float(level) >= places.back()) {
      value = levels.back();
    } else if (float(level) > places[i]) {
      const float step = places[i + 1] - places[i];
      const float t = (float(level) - places[i]) / step;
      const float rise = levels[i + 1] - levels[i];
      value += t * rise;
      if (!slopes.empty()) {
        // How far the bend leaves the straight line.
        value +=
            t * (1 - t) * ((1 - t) * (slopes[i] * step - rise) - t * (slopes[i + 1] * step - rise));
      }
    }
    curve[std::size_t(level)] = std::uint8_t(std::clamp(value + 0.5f, 0.f, 255.f));
  }
  return curve;
}

Outcome<ImagePtr> withCurve(const Image& image, const ToneCurve& curve, const Run& run) {
  const auto through = [&curve](std::size_t channel) {
    std::vector<CurvePoint> points;
    // Block 0 is the joint curve, block i + 1 that of channel i. Points below 0 are unused places;
    // a block without others gives a straight curve.
    for (std::size_t i = channel * curve.points; i < (channel + 1) * curve.points; ++i) {
      if (curve.from[i] >= 0) points.push_back({byte(curve.from[i]), byte(curve.to[i])});
    }
    // Points may be stored in any order, but curveThrough would drop those that go back.
    std::ranges::sort(points, {}, &CurvePoint::from);
    return curveThrough(points);
  };
  const Curve all = image.kind() == Kind::cmyk ? inInk(through(0)) : through(0);
  Curves curves;
  for (std::size_t i = 0; i < curves.size(); ++i) {
    curves[i] = through(i + 1);
    // The colours of Lab have only their own curves.
    if (image.kind() == Kind::lab && i > 0) continue;
    for (std::uint8_t& level : curves[i]) level = all[level];
  }
  return withCurves(image, curves, run);
}

}  // namespace raster::effects
