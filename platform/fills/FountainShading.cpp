/*
 * Turns a fountain into a table of pixels and paints rows from it. `colourRow` blends the stops
 * into the table when a shading is made, so colours are converted once and not for each pixel.
 * `row` then picks a formula by type that gives 0 for the first colour and 1 for the last, and
 * `paint` turns its result into a place in the table.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "colour/Conversion.h"
#include "colour/InkMixes.h"
#include "fills/Shading.h"

namespace fills {
namespace {

using colour::Colour;
using colour::Conversion;

// Smooth fountains have so many colours that no eye can tell two neighbours apart.
constexpr int smoothColours = 1024;

// Channels from 0 to 255, kept as fractions so that blending rounds only once, in `pixel`.
struct Light {
  float red = 0;
  float green = 0;
  float blue = 0;

  explicit Light(colour::Rgb c) : red(c.red), green(c.green), blue(c.blue) {}
  std::uint32_t pixel() const {
    const auto byte = [](float v) { return static_cast<std::uint32_t>(v + 0.5f); };
    return 0xFF000000u | byte(red) << 16 | byte(green) << 8 | byte(blue);
  }
};

Light between(Light a, const Light& b, float part) {
  a.red += (b.red - a.red) * part;
  a.green += (b.green - a.green) * part;
  a.blue += (b.blue - a.blue) * part;
  return a;
}

Colour between(const Colour& from, const Colour& to, FountainBlend way, double part,
               const Conversion& conversion) {
  if (part <= 0) return from;
  if (part >= 1) return to;
  if (way != FountainBlend::clockwise && way != FountainBlend::anticlockwise) {
    return conversion.mix(from, to, part * 100);
  }
  const Colour a = conversion.convert(from, colour::Model::hsb);
  const Colour b = conversion.convert(to, colour::Model::hsb);
  // The hue runs up or down until it meets the other one, across the end of the circle if need be.
  int turn = b[0] - a[0];
  // From hue 350 to 10 the turn is -340; anticlockwise makes it 20, so half the way is 360, which
  // the remainder below turns into 0. Clockwise keeps the -340.
  if (way == FountainBlend::anticlockwise && turn < 0) turn += 360;
  if (way == FountainBlend::clockwise && turn > 0) turn -= 360;
  const auto mixed = [&](int k) { return int(std::lround(a[k] + (b[k] - a[k]) * part)); };
  // 360 is added because a remainder of a negative number is negative in C++: -10 has to become
  // 350.
  return {colour::Model::hsb,
          {(a[0] + int(std::lround(turn * part)) + 360) % 360, mixed(1), mixed(2), 0}};
}

// Two colours, and those between them that their model or the colour circle asks for.
class Blend {
 public:
  Blend(const Colour& from, const Colour& to, FountainBlend blend, const Conversion& conversion,
        int most) {
    const bool isRound = blend == FountainBlend::clockwise || blend == FountainBlend::anticlockwise;
    const bool isStraight = !isRound && !colour::mixAsInks(from, to);
    // A straight blend needs only its two ends, as `at` runs evenly between neighbours. Other ways
    // bend, and are sampled at `most` + 1 places.
    const int steps = isStraight ? 1 : most;
    for (int i = 0; i <= steps; ++i) {
      const Colour colour = between(from, to, blend, double(i) / steps, conversion);
      lights_.emplace_back(conversion.rgb(colour));
    }
  }

  Light at(double part) const {
    const double place = part * double(lights_.size() - 1);
    // Part 1 has to use the last pair: of 33 lights it gives place 32, cut to 31, with the whole
    // way to light 32 left over. There are at least two lights, so the subtraction cannot wrap.
    const std::size_t i = std::min(static_cast<std::size_t>(place), lights_.size() - 2);
    return between(lights_[i], lights_[i + 1], static_cast<float>(place - double(i)));
  }

 private:
  std::vector<Light> lights_;
};

// The size of the angle from the x axis, in parts of half a turn.
float halfTurn(float x, float y) {
  const float ax = std::abs(x);
  const float ay = std::abs(y);
  const float greater = std::max(ax, ay);
  if (greater == 0) return 0;
  // The arctangent is approximated for quotients from 0 to 1 only; the lines after it unfold the
  // result to the other directions. For (-1, 1) the quotient 1 gives a quarter of pi, taken from
  // pi that is three quarters, so 0.75 comes back. The sign of y is lost, which makes both halves
  // mirror images.
  const float a = std::min(ax, ay) / greater;
  const float s = a * a;
  float angle =
      a * (0.99997726f +
           s * (-0.33262347f +
                s * (0.19354346f + s * (-0.11643287f + s * (0.05265332f - s * 0.01172120f)))));
  if (ay > ax) angle = std::numbers::pi_v<float> / 2 - angle;
  if (x < 0) angle = std::numbers::pi_v<float> - angle;
  return angle * std::numbers::inv_pi_v<float>;
}

}  // namespace

Colour between(const Colour& from, const Colour& to, FountainBlend way, double part) {
  return between(from, to, way, part, *Conversion::plain());
}

double shiftedToMidPoint(double part, int midPoint) {
  if (midPoint == 50 || part <= 0 || part >= 1) return part;
  if (midPoint <= 0) return 1;
  if (midPoint >= 100) return 0;
  // The power that takes the mid point to one half: for 25 it is 0.5, and the root of 0.25 is 0.5.
  // At 0 and 100 the logarithms would break down, hence the answers above.
  return std::pow(part, std::log(0.5) / std::log(midPoint / 100.0));
}

std::vector<std::uint32_t> colourRow(const Fountain& fountain, const Conversion& conversion,
                                     int count) {
  const auto& stops = fountain.stops;
  // The fountain's own bands win over the count asked for. At least two are needed, as the loop
  // divides by `count` - 1.
  if (fountain.steps > 1) count = fountain.steps;
  count = std::max(count, 2);
  if (stops.size() < 2) {
    return std::vector<std::uint32_t>(
        count, Light(conversion.rgb(stops.empty() ? Colour() : stops.front().colour)).pixel());
  }
  // More stops get fewer samples each: 32 for 2 stops, 25 for 10, 2 for 101.
  const auto steps = std::clamp(256 / static_cast<int>(stops.size()), 2, 32);
  const int midPoint = stops.size() == 2 ? fountain.midPoint : 50;

  std::vector<std::uint32_t> row;
  row.reserve(count);
  std::size_t next = 1;
  const auto blendTo = [&](std::size_t i) {
    return Blend(stops[i - 1].colour, stops[i].colour, fountain.blend, conversion, steps);
  };
  // Positions only rise, so one blend at a time is enough, and the loop moves on to the next pair
  // when its stop is passed.
  Blend blend = blendTo(next);
  for (int i = 0; i < count; ++i) {
    const double position = 100.0 * i / (count - 1);
    while (next + 1 < stops.size() && position > stops[next].position) blend = blendTo(++next);
    const double start = stops[next - 1].position;
    // At least 1, so that two stops at one place do not divide by zero.
    const double length = std::max(1, stops[next].position - stops[next - 1].position);
    const double part = std::clamp((position - start) / length, 0.0, 1.0);
    row.push_back(blend.at(shiftedToMidPoint(part, midPoint)).pixel());
  }
  return row;
}

FountainShading::FountainShading(const Fountain& fountain, const Frame& frame,
                                 const Matrix& pageToPixels, const Conversion& conversion,
                                 int steps)
    : type_(fountain.type),
      colours_(colourRow(fountain, conversion, steps > 1 ? steps : smoothColours)) {
  const LaidFountain laid(fountain, frame);
  // From a pixel back to the page, and from there to the fountain's own unit space.
  toUnit_ = then(pageToPixels.inverted(), laid.toUnit);
  light_ = laid.light;
}

template <class Part>
void FountainShading::paint(int x, int y, int count, std::uint32_t* pixels, Part part) const {
  // Each pixel is worked out from its own place, so that it is the same in any row.
  const double startU = toUnit_.b * (y + 0.5) + toUnit_.c;
  const double startV = toUnit_.e * (y + 0.5) + toUnit_.f;
  const auto colours = static_cast<float>(colours_.size());
  const float last = colours - 1;
  // First all places in the table and then their colours: so the processor finds several at once.
  for (int i = 0; i < count; ++i) {
    const double centre = x + i + 0.5;
    // Places before the first colour or beyond the last take that colour. Of 4 colours, a run of
    // 0.5 finds number 2, and 1 gives 4, which is cut to 3; so each has an equal share of the way.
    const float run = part(static_cast<float>(toUnit_.a * centre + startU),
                           static_cast<float>(toUnit_.d * centre + startV));
    // Not std::clamp: "not a number" must find a colour too.
    pixels[i] =
        std::uint32_t(run > 0 ? static_cast<std::int32_t>(std::min(run * colours, last)) : 0);
  }
  // Until here `pixels` holds places in the table, not colours.
  const std::uint32_t* const table = colours_.data();
  for (int i = 0; i < count; ++i) pixels[i] = table[pixels[i]];
}

void FountainShading::row(int x, int y, int count, std::uint32_t* pixels) const {
  switch (type_) {
    case FountainType::linear:
      return paint(x, y, count, pixels, [](float u, float) { return u; });
    case FountainType::radial:
      // The simple formula below does for a light in the centre. Either way the last colour stands
      // at the light and the first at the edge.
      if (light_ != RealPoint()) {
        return paint(x, y, count, pixels, [light = light_](float u, float v) {
          return static_cast<float>(1 - distanceFromLight({u, v}, light));
        });
      }
      return paint(x, y, count, pixels,
                   [](float u, float v) { return 1 - std::sqrt(u * u + v * v); });
    case FountainType::conical:
      return paint(x, y, count, pixels, [](float u, float v) { return 1 - halfTurn(u, v); });
    case FountainType::square:
      return paint(x, y, count, pixels,
                   [](float u, float v) { return 1 - std::max(std::abs(u), std::abs(v)); });
  }
}

}  // namespace fills
