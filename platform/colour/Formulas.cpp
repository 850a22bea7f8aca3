/*
 * Converts colours by arithmetic alone, with parts from 0 to 1 as the common ground. A stored
 * colour is scaled to parts by toRgb() or toInk(), and fromRgb() or fromInk() rounds parts back to
 * the whole steps of a model. The two HSB and HLS models share hueOf() and fromHue(), which differ
 * only in how they derive the highest and lowest channel. Nothing here keeps state.
 */
#include "colour/Formulas.h"

#include <algorithm>
#include <cmath>

namespace colour::formulas {

namespace {

double part(int value, int whole) {
  return std::clamp(double(value) / whole, 0.0, 1.0);
}

int steps(double part, int whole) {
  // Clamping comes before rounding, so the result stays within 0 to `whole` even where a formula
  // overshoots a little.
  return static_cast<int>(std::lround(std::clamp(part, 0.0, 1.0) * whole));
}

/// Where a colour stands on the circle: 0 is red, 1 yellow, 2 green and so on up to 6.
struct Hue {
  double sixth = 0;
  double highest = 0;
  double lowest = 0;
};

Hue hueOf(const RealRgb& c) {
  const double high = std::max({c.red, c.green, c.blue});
  const double low = std::min({c.red, c.green, c.blue});
  const double range = high - low;
  // Greys have no hue; they get 0, and the divisions below are kept from dividing by zero.
  if (range <= 0) return {0, high, low};
  const double sixth = high == c.red     ? (c.green - c.blue) / range
                       : high == c.green ? 2 + (c.blue - c.red) / range
                                         : 4 + (c.red - c.green) / range;
  // Reds that lean to blue come out negative: 1, 0, 0.5 gives -0.5, which becomes 5.5, or 330
  // degrees.
  return {sixth < 0 ? sixth + 6 : sixth, high, low};
}

int degrees(const Hue& hue) {
  // Rounding can reach 360, as 359.7 does, which is the same red as 0.
  return static_cast<int>(std::lround(hue.sixth * 60)) % 360;
}

RealRgb fromHue(int degrees, double high, double low) {
  // Any whole number of degrees will do: -30 becomes 330.
  const double sixth = ((degrees % 360 + 360) % 360) / 60.0;
  const auto channel = [&](double offset) {
    // Each channel is high for two sixths, falls for one, is low for two and rises for one.
    const double distance = std::abs(std::remainder(sixth - offset, 6.0));
    // The distance is taken the short way round the circle. At 30 degrees red is 0.5 away and
    // high, green 1.5 away and halfway, blue 2.5 away and low: an orange.
    return low + (high - low) * std::clamp(2 - distance, 0.0, 1.0);
  };
  return {channel(0), channel(2), channel(4)};
}

// The furthest that I and Q of an RGB colour go from neutral.
constexpr double reachOfI = 0.5959;
constexpr double reachOfQ = 0.5227;

int chromaSteps(double chroma, double reach) {
  // Neutral is exactly 128, and both ends lie 127 steps from it, so the result runs from 1 to 255.
  return 128 + static_cast<int>(std::lround(std::clamp(chroma / reach, -1.0, 1.0) * 127));
}

RealRgb fromYiq(double y, double i, double q) {
  return {std::clamp(y + 0.9563 * i + 0.6210 * q, 0.0, 1.0),
          std::clamp(y - 0.2721 * i - 0.6474 * q, 0.0, 1.0),
          std::clamp(y - 1.1070 * i + 1.7046 * q, 0.0, 1.0)};
}

}  // namespace

RealRgb toRgb(const RealCmyk& ink) {
  const double light = 1 - ink.black;
  return {(1 - ink.cyan) * light, (1 - ink.magenta) * light, (1 - ink.yellow) * light};
}

RealCmyk toCmyk(const RealRgb& c) {
  const double light = std::max({c.red, c.green, c.blue});
  if (light <= 0) return {0, 0, 0, 1};
  // Black takes up all the darkness that the channels share, so the lightest channel gets no ink.
  // 0.5, 0.25, 0 gives no cyan, magenta 0.5, yellow 1 and black 0.5, and toRgb() leads back to the
  // same numbers.
  return {1 - c.red / light, 1 - c.green / light, 1 - c.blue / light, 1 - light};
}

double luminance(const RealRgb& c) {
  return 0.299 * c.red + 0.587 * c.green + 0.114 * c.blue;
}

RealRgb toRgb(const Colour& c) {
  switch (c.model()) {
    case Model::cmy:
      return {1 - part(c[0], 255), 1 - part(c[1], 255), 1 - part(c[2], 255)};
    case Model::rgb:
      return {part(c[0], 255), part(c[1], 255), part(c[2], 255)};
    case Model::rgb16:
      return {part(c[0], 65535), part(c[1], 65535), part(c[2], 65535)};
    case Model::hsb: {
      const double high = part(c[2], 255);
      return fromHue(c[0], high, high * (1 - part(c[1], 255)));
    }
    case Model::hls: {
      const double lightness = part(c[1], 255);
      // The channels can move only as far from the lightness as the nearer end allows: at
      // lightness 0.75 and full saturation they span 0.5 to 1.
      const double reach = part(c[2], 255) * std::min(lightness, 1 - lightness);
      return fromHue(c[0], lightness + reach, lightness - reach);
    }
    case Model::yiq:
      return fromYiq(part(c[0], 255), (c[1] - 128) * reachOfI / 127, (c[2] - 128) * reachOfQ / 127);
    case Model::blackWhite:
      return c[0] == 0 ? RealRgb{0, 0, 0} : RealRgb{1, 1, 1};
    default: {
      const double level = part(c[0], 255);
      return {level, level, level};
    }
  }
}

Colour fromRgb(const RealRgb& c, Model model) {
  switch (model) {
    case Model::cmy:
      return {model, {steps(1 - c.red, 255), steps(1 - c.green, 255), steps(1 - c.blue, 255), 0}};
    case Model::rgb:
      return {model, {steps(c.red, 255), steps(c.green, 255), steps(c.blue, 255), 0}};
    case Model::rgb16:
      return {model, {steps(c.red, 65535), steps(c.green, 65535), steps(c.blue, 65535), 0}};
    case Model::hsb: {
      const Hue hue = hueOf(c);
      const double saturation = hue.highest > 0 ? (hue.highest - hue.lowest) / hue.highest : 0;
      return {model, {degrees(hue), steps(saturation, 255), steps(hue.highest, 255), 0}};
    }
    case Model::hls: {
      const Hue hue = hueOf(c);
      const double lightness = (hue.highest + hue.lowest) / 2;
      const double reach = std::min(lightness, 1 - lightness);
      // Black and white leave no room for saturation; they get 0 in place of a division by zero.
      const double saturation = reach > 0 ? (hue.highest - lightness) / reach : 0;
      return {model, {degrees(hue), steps(lightness, 255), steps(saturation, 255), 0}};
    }
    case Model::yiq: {
      const double i = 0.5959 * c.red - 0.2746 * c.green - 0.3213 * c.blue;
      const double q = 0.2115 * c.red - 0.5227 * c.green + 0.3112 * c.blue;
      return {model,
              {steps(luminance(c), 255), chromaSteps(i, reachOfI), chromaSteps(q, reachOfQ), 0}};
    }
    case Model::blackWhite:
      return {model, {luminance(c) >= 0.5 ? 1 : 0, 0, 0, 0}};
    default:
      // The result is grey even where another model was asked for, so callers must not take its
      // model for granted.
      return {Model::grey, {steps(luminance(c), 255), 0, 0, 0}};
  }
}

RealCmyk toInk(const Colour& c) {
  // CMYK and registration colours count in percent, any other model given here in steps of 255.
  const int whole = c.model() == Model::cmyk || c.model() == Model::registration ? 100 : 255;
  return {part(c[0], whole), part(c[1], whole), part(c[2], whole), part(c[3], whole)};
}

Colour fromInk(const RealCmyk& ink, Model model) {
  const int whole = model == Model::cmyk ? 100 : 255;
  return {model,
          {steps(ink.cyan, whole), steps(ink.magenta, whole), steps(ink.yellow, whole),
           steps(ink.black, whole)}};
}

}  // namespace colour::formulas
