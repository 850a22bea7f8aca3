/*
 * Reads the colour functions of CSS, such as oklab(), lch(), color() and color-mix(), and gives
 * red, green and blue of sRGB with an opacity. `mixedColour` takes name and arguments apart;
 * `told` reads the numbers and sends them through the conversion it is given, while `mix` reads
 * two colours with their shares and blends them. Results may leave the range from 0 to 1 on the
 * way and are cut in `colourOf` alone. An empty result means that the text was not understood.
 */
#include "filters/foreign/svg/MixedColours.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <numbers>

#include "base/Text.h"
#include "colour/Conversion.h"
#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

/// Red, green and blue from 0 to 1; or lightness, and how red and how yellow.
using Parts = std::array<double, 3>;

Parts times(const std::array<Parts, 3>& rows, const Parts& column) {
  Parts result{};
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j) result[i] += rows[i][j] * column[j];
  return result;
}

// `change` is a plain pointer, so lambdas passed here cannot capture anything.
Parts each(Parts parts, double (*change)(double)) {
  for (double& part : parts) part = change(part);
  return parts;
}

Parts lightOf(const Parts& rgb) {
  return each(
      rgb, [](double v) { return v <= 0.04045 ? v / 12.92 : std::pow((v + 0.055) / 1.055, 2.4); });
}

Parts rgbOf(const Parts& light) {
  return each(light, [](double v) {
    // Negative values, which colours beyond sRGB produce, take the straight part; `pow` would make
    // NaN of them.
    return v <= 0.0031308 ? 12.92 * v : 1.055 * std::pow(v, 1 / 2.4) - 0.055;
  });
}

/// As the eye sees steps of equal size.
Parts seen(const Parts& rgb) {
  // From sRGB to Oklab: the curve is undone first, since the matrix needs amounts of light. White
  // becomes lightness 1 with 0 for the other two.
  const Parts light = lightOf(rgb);
  const Parts cones = times({{{0.4122214708, 0.5363325363, 0.0514459929},
                              {0.2119034982, 0.6806995451, 0.1073969566},
                              {0.0883024619, 0.2817188376, 0.6299787005}}},
                            light);
  return times({{{0.2104542553, 0.7936177850, -0.0040720468},
                 {1.9779984951, -2.4285922050, 0.4505937099},
                 {0.0259040371, 0.7827717662, -0.8086757660}}},
               each(cones, [](double v) { return std::cbrt(v); }));
}

Parts shown(const Parts& seen) {
  // Undoes `seen` step by step, the cube cancelling the cube root. The matrices of both belong
  // together and can only be changed together.
  const Parts cones = times({{{1, 0.3963377774, 0.2158037573},
                              {1, -0.1055613458, -0.0638541728},
                              {1, -0.0894841775, -1.2914855480}}},
                            seen);
  const Parts light = times({{{4.0767416621, -3.3077115913, 0.2309699292},
                              {-1.2684380046, 2.6097574011, -0.3413193965},
                              {-0.0041960863, -0.7034186147, 1.7076147010}}},
                            each(cones, [](double v) { return v * v * v; }));
  return rgbOf(light);
}

/// Of the older way to tell colours as the eye sees them.
Parts ofLab(const Parts& lab) {
  const double middle = (lab[0] + 16) / 116;
  const Parts curved = {middle + lab[1] / 500, middle, middle - lab[2] / 200};
  // Both branches meet at 6/29, where each gives 216/24389, so there is no jump in dark colours.
  const Parts parts =
      each(curved, [](double v) { return v > 6 / 29. ? v * v * v : (116 * v - 16) * 27 / 24389; });
  // For lightness 100 without colour all three parts are 1, and each row then adds up to 1, which
  // is white.
  return rgbOf(times({{{3.1341359570, -1.6173863322, -0.4906619460},
                       {-0.9787955029, 1.9162545673, 0.0334427312},
                       {0.0719553799, -0.2289768264, 1.4053860583}}},
                     {0.9642956764 * parts[0], parts[1], 0.8251046025 * parts[2]}));
}

/// With the reds and greens of screens that show more of them.
Parts ofWide(const Parts& rgb) {
  // Display P3 has the same curve as sRGB, so the same functions serve. The rows add up to 1,
  // which keeps greys grey; full red comes out at about 1.22 and is cut later.
  return rgbOf(times({{{1.2249401763, -0.2249401763, 0},
                       {-0.0420569547, 1.0420569547, 0},
                       {-0.0196375546, -0.0786360456, 1.0982736001}}},
                     lightOf(rgb)));
}

/// Lightness, strength and hue, as how red and how yellow it is.
Parts flat(const Parts& lch) {
  // The hue is in degrees: strength 0.2 at 90 gives 0 for red and 0.2 for yellow.
  const double turn = lch[2] * std::numbers::pi / 180;
  return {lch[0], lch[1] * std::cos(turn), lch[1] * std::sin(turn)};
}

MixedColour colourOf(const Parts& rgb, double opacity) {
  // Cut before rounding, each channel by itself: 1.22 becomes 255, and 0.5 becomes 128.
  const auto step = [&](int i) { return int(std::lround(std::clamp(rgb[i], 0., 1.) * 255)); };
  return {colour::Colour::rgb(step(0), step(1), step(2)), opacity};
}

/// Three numbers, and a fourth behind a stroke; `wholes` are what their per cent are of.
std::optional<MixedColour> told(std::string_view numbers, const Parts& wholes,
                                Parts (*toRgb)(const Parts&)) {
  Scanner scanner(numbers);
  const auto next = [&](double whole) -> std::optional<double> {
    const auto number = scanner.number();
    // The word none counts as 0; any other word makes the whole colour fail.
    if (!number) return scanner.word() == "none" ? std::optional(0.) : std::nullopt;
    // With a whole of 0.4, 50% is 0.2. The sign is taken so that the next number can follow.
    if (scanner.peek() == '%') return scanner.take(), *number / 100 * whole;
    // The unit of an angle, not the sign of the next number.
    if (std::isalpha(static_cast<unsigned char>(scanner.peek()))) scanner.word();
    return number;
  };
  Parts parts;
  for (int i = 0; i < 3; ++i) {
    const auto part = next(wholes[i]);
    if (!part) return {};
    parts[i] = *part;
  }
  // Without a stroke, or with nothing readable behind it, the colour is opaque.
  const double opacity = scanner.take() == '/' ? next(1).value_or(1) : 1;
  return colourOf(toRgb(parts), std::clamp(opacity, 0., 1.));
}

struct Portion {
  Parts rgb{};
  double opacity = 0;
  // Empty where the text names none; `mix` then derives it from the other colour.
  std::optional<double> share;
};

/// Such as "red 20%" or "20% red".
std::optional<Portion> portionOf(std::string_view text) {
  Portion portion;
  text = trimmed(text);
  Scanner scanner(text);
  if (const auto share = scanner.number(); share && scanner.take() == '%') {
    portion.share = *share / 100;
    text = trimmed(scanner.rest());
  } else if (text.ends_with('%')) {
    // Cutting behind the bracket or blank keeps the bracket with the colour, as in "rgb(1 2 3)
    // 20%". Without either, as in "red20%", the text is refused.
    const std::size_t blank = text.find_last_of(" )");
    if (blank == text.npos) return {};
    portion.share = Scanner(text.substr(blank + 1)).number().value_or(0) / 100;
    text = trimmed(text.substr(0, blank + 1));
  }
  const auto known = colour(text);
  if (!known) return {};
  // Stays at opacity 0, so that it gets no weight in the mixture.
  if (known->isNone()) return portion;
  const colour::Rgb rgb = colour::Conversion::plain()->rgb(*known);
  portion.rgb = {rgb.red / 255., rgb.green / 255., rgb.blue / 255.};
  portion.opacity = opacityOf(text);
  return portion;
}

std::optional<MixedColour> mix(std::string_view arguments) {
  std::array<std::string_view, 3> parts;
  for (std::string_view& part : parts) {
    part = firstArgument(arguments);
    // One more than the part, for the comma; the last part has none behind it.
    arguments.remove_prefix(std::min(part.size() + 1, arguments.size()));
  }
  const auto first = portionOf(parts[1]), second = portionOf(parts[2]);
  if (!first || !second) return {};
  // Without shares both get 0.5; if one is given, the other gets the rest.
  const double one = first->share.value_or(second->share ? 1 - *second->share : 0.5);
  const double other = second->share.value_or(1 - one);
  // A single share of 120% leaves -0.2 for the other and is refused, as are two shares of 0.
  if (!(one >= 0 && other >= 0 && one + other > 0)) return {};
  const double share = one / (one + other);
  const double opacity = std::lerp(second->opacity, first->opacity, share);
  // Two clear colours have none to mix, and the division below would be by zero.
  if (!(opacity > 0)) return MixedColour{{}, 0};
  // What is clearer adds less of its colour.
  const double weight = share * first->opacity / opacity;
  const bool isPlain = parts[0].find("srgb") != std::string_view::npos;
  Parts a = isPlain ? first->rgb : seen(first->rgb);
  const Parts b = isPlain ? second->rgb : seen(second->rgb);
  for (int i = 0; i < 3; ++i) a[i] = std::lerp(b[i], a[i], weight);
  // Shares of 20% and 30% blend as 0.4 and 0.6, but halve the opacity; sums above 1 do not raise
  // it.
  return colourOf(isPlain ? a : shown(a), opacity * std::min(1., one + other));
}

}  // namespace

std::optional<MixedColour> mixedColour(std::string_view text) {
  // The last closing bracket counts, so that colours with brackets of their own can stand within
  // color-mix().
  const std::size_t open = text.find('('), close = text.rfind(')');
  if (open == text.npos || close == text.npos || close < open) return {};
  const std::string_view name = trimmed(text.substr(0, open));
  std::string_view arguments = text.substr(open + 1, close - open - 1);
  if (name == "color-mix") return mix(arguments);
  if (name == "oklab") return told(arguments, {1, 0.4, 0.4}, shown);
  if (name == "oklch")
    return told(arguments, {1, 0.4, 360}, [](const Parts& lch) { return shown(flat(lch)); });
  if (name == "lab") return told(arguments, {100, 125, 125}, ofLab);
  if (name == "lch")
    return told(arguments, {100, 150, 360}, [](const Parts& lch) { return ofLab(flat(lch)); });
  arguments = trimmed(arguments);
  // The first word names the space. If there is no blank, no numbers are left and `told` fails.
  const std::string_view space = arguments.substr(0, arguments.find(' '));
  const std::string_view numbers = arguments.substr(space.size());
  if (name != "color") return {};
  if (space == "display-p3") return told(numbers, {1, 1, 1}, ofWide);
  if (space != "srgb") return {};
  return told(numbers, {1, 1, 1}, [](const Parts& rgb) { return rgb; });
}

}  // namespace foreign::svg
