#include "raster/ColourMask.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Text.h"
#include "raster/Bits.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Palettes.h"
#include "raster/Stripes.h"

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

/// How much of the colour that is seen stays. What shines through keeps all of it, or else it would
/// get a rim of the hidden colours; those come back where next to nothing is seen.
int shareOfSeen(std::uint8_t alpha) {
  return std::min(8 * alpha, 255);
}

/// Lets the lower row through where the upper one is hidden.
template <class Sample>
void layOver(const std::uint8_t* upper, const std::uint8_t* lower, const std::uint8_t* alpha,
             std::uint8_t* row, int width, int planes) {
  const auto* above = reinterpret_cast<const Sample*>(upper);
  const auto* below = reinterpret_cast<const Sample*>(lower);
  auto* to = reinterpret_cast<Sample*>(row);
  for (int x = 0; x < width; ++x) {
    const int share = shareOfSeen(alpha[x]);
    for (int i = 0; i < planes; ++i) {
      *to++ = Sample((*above++ * share + *below++ * (255 - share) + 127) / 255);
    }
  }
}

Outcome<ImagePtr> joined(const Image& seen, const Image& all);

/// For pictures that have got different palettes.
Outcome<ImagePtr> joinedInOnePalette(const Image& seen, const Image& all) {
  const colour::Conversion& plain = *colour::Conversion::plain();
  const auto above = converted(seen, Kind::rgb, plain), below = converted(all, Kind::rgb, plain);
  if (!above || !below) return above ? below : above;
  const auto both = joined(**above, **below);
  if (!both) return both;
  Properties opaque = (*both)->properties();
  opaque.alpha = nullptr;
  constexpr int most = 256;
  return converted(**both, Kind::palette, plain,
                   {.palette = optimisedPalette(*(*both)->with(opaque), most, plain)});
}

/// One with the alpha of `seen`, and the colours of `all` where that hides them.
Outcome<ImagePtr> joined(const Image& seen, const Image& all) {
  if (!seen.alpha() || seen.kind() != all.kind() || seen.size() != all.size()) {
    return seen.with(seen.properties());
  }
  if (seen.palette() && all.palette() && *seen.palette() != *all.palette())
    return joinedInOnePalette(seen, all);
  auto target = Builder::make(seen.kind(), seen.size(), seen.planes());
  if (!target) return target.result();
  target->properties = seen.properties();
  Properties ofAlpha = seen.alpha()->properties();
  ofAlpha.alpha = all.properties().alpha;
  target->properties.alpha = seen.alpha()->with(std::move(ofAlpha));
  // Neither bits nor places in a palette can be mixed.
  const bool isMixed = seen.bitsPerPlane() > 1 && (!seen.palette() || seen.isDuotone());
  inStripes(seen.height(), seen.width(), [&](int first, int last) {
    for (int y = first; y < last; ++y) {
      const std::uint8_t* const alpha = seen.alpha()->row(y);
      if (isMixed) {
        const auto lay =
            seen.bitsPerPlane() == 16 ? &layOver<std::uint16_t> : &layOver<std::uint8_t>;
        lay(seen.row(y), all.row(y), alpha, target->row(y), seen.width(), seen.planes());
        continue;
      }
      for (int x = 0; x < seen.width(); ++x) {
        const std::uint8_t* const from = (shareOfSeen(alpha[x]) < 128 ? all : seen).row(y);
        if (seen.kind() == Kind::blackWhite) {
          setBit(target->row(y), x, bit(from, x));
        } else {
          target->row(y)[x] = from[x];
        }
      }
    }
  });
  return target->finish();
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

Outcome<ImagePtr> changedWithHidden(const Image& masked,
                                    const std::function<Outcome<ImagePtr>(const Image&)>& change) {
  const auto seen = change(masked);
  if (!seen || !masked.alpha()) return seen;
  Properties properties = masked.properties();
  properties.alpha = masked.alpha()->properties().alpha;
  const auto all = change(*masked.with(std::move(properties)));
  return all ? joined(**seen, **all) : all;
}

}  // namespace raster
