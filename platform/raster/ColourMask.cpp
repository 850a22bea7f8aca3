#include "raster/ColourMask.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Text.h"

namespace raster {

namespace {

using colour::Colour;
using colour::Model;

constexpr const char* section = "BITMAPCOLORMASK";

/// Numbers between commas, up to the first that is none.
std::vector<int> numbersIn(const std::string& text) {
  std::vector<int> numbers;
  for (const std::string& part : split(text, ',')) {
    const std::string_view digits = trimmed(part);
    int number = 0;
    if (std::from_chars(digits.data(), digits.data() + digits.size(), number).ec != std::errc()) {
      break;
    }
    numbers.push_back(number);
  }
  return numbers;
}

std::string joined(std::initializer_list<int> numbers) {
  std::string text;
  for (const int number : numbers) text += (text.empty() ? "" : ",") + std::to_string(number);
  return text;
}

Colour colourOf(const std::vector<int>& numbers) {
  if (numbers.size() < 5) return ColourMask::Row().colour;
  std::array<std::int32_t, 4> parts;
  for (std::size_t i = 0; i < 4; ++i) parts[i] = std::clamp(numbers[i + 1], 0, 255);
  return numbers[0] != 0 ? Colour(Model::cmyk255, parts)
                         : Colour::rgb(parts[0], parts[1], parts[2]);
}

}  // namespace

int percentOfTolerance(int tolerance) {
  return static_cast<int>(std::lround(tolerance * 100 / 256.0));
}

int toleranceOfPercent(int percent) {
  return std::min(static_cast<int>(std::lround(percent * 2.56)), 255);
}

bool hasColourMask(const IniText& file) {
  return file.value(section, "Mode").has_value();
}

ColourMask readColourMask(const IniText& file) {
  const auto numbers = [&](const std::string& key, const char* missing = "") {
    return numbersIn(file.value(section, key).value_or(missing));
  };
  ColourMask mask;
  const auto mode = numbers("Mode");
  mask.shows = !mode.empty() && mode[0] != 0;
  for (std::size_t i = 0; i < mask.rows.size(); ++i) {
    ColourMask::Row& row = mask.rows[i];
    row.colour = colourOf(numbers("Color" + std::to_string(i)));
    const auto settings = numbers("Params" + std::to_string(i), "0,10");
    row.isOn = !settings.empty() && settings[0] != 0;
    constexpr int usual = 10;
    const int percent =
        settings.size() > 1 ? percentOfTolerance(std::clamp(settings[1], 0, 255)) : usual;
    row.tolerance = toleranceOfPercent(percent);
  }
  return mask;
}

IniText toIni(const ColourMask& mask, const colour::Conversion& conversion) {
  IniText file;
  file.set(section, "Mode", mask.shows ? "1" : "0");
  for (std::size_t i = 0; i < mask.rows.size(); ++i) {
    const ColourMask::Row& row = mask.rows[i];
    const bool isInk = row.colour.isCmyk();
    const Colour colour = conversion.convert(row.colour, isInk ? Model::cmyk255 : Model::rgb);
    file.set(section, "Color" + std::to_string(i),
             joined({isInk, colour[0], colour[1], colour[2], isInk ? colour[3] : 0}));
    file.set(section, "Params" + std::to_string(i), joined({row.isOn, row.tolerance}));
  }
  return file;
}

Outcome<ImagePtr> maskOfColours(const Image& image, const ColourMask& mask,
                                const colour::Conversion& conversion) {
  std::vector<ColourRange> colours;
  for (const ColourMask::Row& row : mask.rows) {
    if (row.isOn) colours.push_back({conversion.rgb(row.colour), row.tolerance});
  }
  return maskOfColours(image, colours, !mask.shows, conversion);
}

}  // namespace raster
