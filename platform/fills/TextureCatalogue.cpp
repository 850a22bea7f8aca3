/*
 * Holds the textures that come built in and paints any texture of a known style. A table of
 * entries becomes the catalogue, from which selectTexture copies one into the caller's texture.
 * paintTexture finds the pattern by the style's name, asks it for a strength at each pixel and
 * mixes the two colours by that. The enumeration Value ties the parts together: it says where in a
 * texture's values each parameter lies.
 */
#include "fills/TextureCatalogue.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <vector>

#include "fills/Noise.h"

namespace fills {
namespace {

constexpr double turn = 2 * std::numbers::pi;

/// How strong the second colour is at a place of the unit square, from 0 to 1. All patterns repeat
/// with it.
using Pattern = double (*)(const Noise& noise, int detail, double x, double y);

// A strength of 0.5 is the middle between the two colours. Patterns may go outside of 0 to 1,
// since paintTexture clamps the result.
double clouds(const Noise& noise, int detail, double x, double y) {
  return 0.5 + noise.layered(x, y, detail, 5);
}

double grain(const Noise& noise, int detail, double x, double y) {
  return 0.5 + noise.at(x, y, 40 * detail);
}

double paper(const Noise& noise, int detail, double x, double y) {
  // Above 0 where the noise is within 1/8 of zero, which draws thin lines: noise of 0.05 gives
  // 0.6, while 0.2 gives -0.6 and adds nothing.
  const double fibres = 1 - 8 * std::abs(noise.layered(x, y, 4 * detail, 2));
  return 0.3 + 0.6 * noise.at(x, y, 40 * detail) + 0.5 * std::max(0.0, fibres);
}

double marble(const Noise& noise, int detail, double x, double y) {
  // As detail is whole, x or y going from 0 to 1 adds whole turns, and the edges of the tile meet.
  // The noise bends the straight bands into veins.
  return 0.5 + 0.5 * std::sin(turn * (detail * (x + y) + 2.5 * noise.layered(x, y, detail, 5)));
}

double swirls(const Noise& noise, int detail, double x, double y) {
  // Noise moves the place at which the last noise is read. Swapping x and y for dy makes the two
  // shifts differ.
  const double dx = noise.layered(x, y, detail, 2);
  const double dy = noise.layered(y, x, detail, 2);
  return 0.5 + 0.5 * std::sin(turn * 3 * noise.layered(x + dx, y + dy, detail, 3));
}

double wood(const Noise& noise, int detail, double x, double y) {
  const double rings = turn * 2 * detail * x + 9 * noise.layered(x, y, detail, 2);
  return 0.45 + 0.35 * std::sin(rings) + 0.5 * noise.at(x, y, 48, 3);
}

double weave(const Noise&, int detail, double x, double y) {
  const double threads = 8 * detail;
  const double across = std::abs(std::sin(turn / 2 * threads * x));
  const double along = std::abs(std::sin(turn / 2 * threads * y));
  // With detail 1 there are 8 threads each way. At 0.2, 0.1 threads 1 and 0 cross; their sum is
  // odd, so across shows. The even count of threads lets the chequer go on over the tile's edge.
  const bool isOver = (int(std::floor(threads * x)) + int(std::floor(threads * y))) % 2 != 0;
  return isOver ? across : 0.75 * along;
}

double water(const Noise& noise, int detail, double x, double y) {
  double sum = 0;
  for (int i = 0; i < 6; ++i) {
    // Rounded so that each wave fits a whole number of times into the tile. Otherwise a seam would
    // show where tiles meet.
    const double kx = std::round(noise.random(i, 0) * 4) * detail;
    const double ky = std::round((noise.random(i, 1) * 4 + 2) * detail);
    sum += std::sin(turn * (kx * x + ky * y + noise.random(i, 2)));
  }
  return 0.5 + sum / 6;
}

double leather(const Noise& noise, int detail, double x, double y) {
  return std::min(1.0, 2.2 * noise.border(x, y, 8 * detail));
}

double bubbles(const Noise& noise, int detail, double x, double y) {
  const double distance = noise.nearest(x, y, 4 * detail);
  // The height of a ball's upper half: 1 in the middle, 0.8 at a distance of 0.3 and 0 at 0.5.
  // Further out the root would be of a negative number.
  return distance > 0.5 ? 0 : std::sqrt(1 - 4 * distance * distance);
}

struct TextureStyle {
  std::string_view name;
  Pattern pattern;
};

// Textures hold these words as their style. If one were renamed, textures with the old word would
// find no pattern, and paintTexture would return an empty picture.
constexpr TextureStyle styles[] = {
    {"Clouds", clouds},   {"Grain", grain},     {"Paper", paper}, {"Marble", marble},
    {"Swirls", swirls},   {"Wood", wood},       {"Weave", weave}, {"Water", water},
    {"Leather", leather}, {"Bubbles", bubbles},
};

using Kind = TextureParameter::Kind;

// The same for all styles, in this order.
enum Value { number, density, softness, firstColour, secondColour, brightness };
constexpr TextureParameter parameters[] = {
    {Kind::number, "NubixDefaultID_10180", 0, 32767},
    {Kind::number, "NubixDefaultID_10193", 1, 100},
    {Kind::number, "NubixDefaultID_10181", 0, 100},
    {Kind::rgb, "NubixDefaultID_10202", 0, 100},
    {Kind::rgb, "NubixDefaultID_10203", 0, 100},
    {Kind::number, "NubixDefaultID_10184", -100, 100},
};

struct Entry {
  const char* library;
  const char* name;
  const char* style;
  std::int16_t density;
  std::int16_t softness;
  TextureValue first;
  TextureValue second;
};

constexpr const char* basic = "NubixDefaultID_10000";
constexpr const char* samples = "NubixDefaultID_10001";

// Colours are in percent, and their fourth number stays 0. Library and name together are the key
// for selectTexture, which takes the first match, so each pair should stand here once.
constexpr Entry entries[] = {
    {basic, "NubixDefaultID_10028", "Grain", 50, 50, {0, 0, 0}, {100, 100, 100}},
    {basic, "NubixDefaultID_10031", "Paper", 50, 60, {78, 72, 60}, {96, 94, 88}},
    {basic, "NubixDefaultID_10016", "Marble", 30, 50, {35, 40, 45}, {90, 90, 86}},
    {basic, "NubixDefaultID_10025", "Swirls", 25, 50, {30, 20, 45}, {85, 80, 95}},
    {basic, "NubixDefaultID_10035", "Clouds", 25, 60, {30, 52, 80}, {100, 100, 100}},
    {basic, "NubixDefaultID_10038", "Weave", 40, 70, {40, 38, 34}, {88, 86, 80}},
    {basic, "NubixDefaultID_10046", "Water", 30, 80, {8, 25, 50}, {65, 85, 95}},
    {basic, "NubixDefaultID_10084", "Leather", 50, 60, {22, 12, 8}, {58, 36, 22}},
    {basic, "NubixDefaultID_10062", "Bubbles", 40, 100, {20, 30, 45}, {92, 97, 100}},
    {samples, "NubixDefaultID_10653", "Wood", 40, 70, {42, 24, 10}, {80, 58, 34}},
    {samples, "NubixDefaultID_10639", "Wood", 60, 60, {25, 8, 5}, {58, 24, 14}},
    {samples, "NubixDefaultID_10510", "Grain", 70, 80, {52, 52, 50}, {74, 74, 72}},
    {samples, "NubixDefaultID_10574", "Clouds", 60, 80, {58, 58, 56}, {80, 80, 78}},
    {samples, "NubixDefaultID_10301", "Marble", 20, 80, {78, 72, 64}, {98, 96, 92}},
    {samples, "NubixDefaultID_10302", "Marble", 60, 30, {2, 22, 14}, {30, 70, 50}},
    {samples, "NubixDefaultID_10461", "Leather", 70, 70, {30, 30, 30}, {62, 60, 58}},
    {samples, "NubixDefaultID_10507", "Weave", 60, 60, {45, 18, 6}, {88, 60, 24}},
    {samples, "NubixDefaultID_10537", "Paper", 70, 70, {56, 52, 46}, {90, 88, 82}},
    {samples, "NubixDefaultID_10316", "Water", 50, 60, {0, 18, 34}, {28, 56, 70}},
    {samples, "NubixDefaultID_10334", "Clouds", 40, 40, {22, 40, 62}, {96, 97, 100}},
    {samples, "NubixDefaultID_10512", "Swirls", 50, 60, {40, 16, 6}, {94, 62, 40}},
    {samples, "NubixDefaultID_10626", "Bubbles", 60, 100, {10, 40, 60}, {80, 95, 100}},
};

}  // namespace

std::span<const Texture> textureCatalogue() {
  // Built on the first call and kept until the program ends, so that spans given out stay valid.
  // Number and brightness are not set and stay 0.
  static const std::vector<Texture> catalogue = [] {
    std::vector<Texture> textures;
    for (const Entry& entry : entries) {
      Texture t;
      t.library = entry.library;
      t.name = entry.name;
      t.style = entry.style;
      t.values[density][0] = entry.density;
      t.values[softness][0] = entry.softness;
      t.values[firstColour] = entry.first;
      t.values[secondColour] = entry.second;
      textures.push_back(std::move(t));
    }
    return textures;
  }();
  return catalogue;
}

std::span<const TextureParameter> parametersOf(std::string_view style) {
  if (std::ranges::find(styles, style, &TextureStyle::name) == std::end(styles)) return {};
  return parameters;
}

bool selectTexture(Texture& texture, std::string_view library, std::string_view name) {
  const auto catalogue = textureCatalogue();
  const auto found = std::ranges::find_if(
      catalogue, [&](const Texture& t) { return t.name == name && t.library == library; });
  if (found == catalogue.end()) return false;
  // Copied before the next line overwrites them. Only these two outlast the choice; the rest,
  // tiling included, comes from the catalogue. If nothing is found, the texture is left as it was.
  const auto [resolution, width] = std::pair(texture.resolution, texture.greatestTileWidth);
  texture = *found;
  texture.resolution = resolution;
  texture.greatestTileWidth = width;
  return true;
}

raster::Picture paintTexture(const Texture& texture, PixelSize size,
                             const colour::Conversion& conversion) {
  const auto style = std::ranges::find(styles, texture.style, &TextureStyle::name);
  if (style == std::end(styles) || size.isEmpty()) return {};

  const auto value = [&](Value v) { return double(texture.values[v][0]); };
  const auto colourOf = [&](Value v) {
    const auto part = [&](int i) {
      return std::clamp<int>(texture.values[v][i], 0, 100) * 255 / 100;
    };
    return conversion.rgb(colour::Colour::rgb(part(0), part(1), part(2)));
  };
  const Noise noise(static_cast<std::uint32_t>(texture.values[number][0]));
  // Density becomes a whole detail from 1 to 8, as patterns need whole numbers to repeat: 50 gives
  // 4, 30 gives 2.4 and so 2, and 1 gives 0, which is raised to 1.
  const int detail = std::clamp(int(std::lround(value(density) / 12.5)), 1, 8);
  // Hard textures show little but the two colours themselves.
  const double contrast = 1 + 7 * std::pow(1 - std::clamp(value(softness), 0.0, 100.0) / 100, 2);
  const double light = std::clamp(value(brightness), -100.0, 100.0) * 2.55;
  const colour::Rgb first = colourOf(firstColour);
  const colour::Rgb second = colourOf(secondColour);

  raster::Picture picture{size.width, size.height, {}};
  picture.pixels.reserve(std::size_t(size.width) * size.height);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      const double strength =
          style->pattern(noise, detail, (x + 0.5) / size.width, (y + 0.5) / size.height);
      // Contrast stretches the strength about its middle. Softness 50 makes it 1 + 7 * 0.25 =
      // 2.75, so that 0.6 becomes 0.775; softness 100 changes nothing and 0 stretches eightfold.
      const double part = std::clamp(0.5 + (strength - 0.5) * contrast, 0.0, 1.0);
      const auto mixed = [&](std::uint8_t a, std::uint8_t b) {
        // Adding 0.5 turns cutting off into rounding: 174.6 becomes 175. Without the clamp, light
        // could push a part past 255 and into the bits of its neighbour in the pixel.
        return static_cast<std::uint32_t>(std::clamp(a + (b - a) * part + light + 0.5, 0.0, 255.0));
      };
      picture.pixels.push_back(0xFF000000u | mixed(first.red, second.red) << 16 |
                               mixed(first.green, second.green) << 8 |
                               mixed(first.blue, second.blue));
    }
  }
  return picture;
}

}  // namespace fills
