#include "module/automation/PaletteOptions.h"

#include "colour/WClrPaletteMgr.h"
#include "module/automation/coVGPalettes.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"
#include "raster/Palettes.h"
#include "raster/effects/Convolution.h"

namespace {

constexpr std::size_t mostColours = 256;

/// A colour, or a number with red in its lowest byte.
raster::Rgb rgbOf(const VARIANT& value, const colour::Conversion& conversion) {
  if (value.type() != VT_DISPATCH) {
    const auto number = std::uint32_t(value.toInteger());
    return {std::uint8_t(number), std::uint8_t(number >> 8), std::uint8_t(number >> 16)};
  }
  const ComPtr<IDispatch> object = value.toObject(&coVGColor::type());
  if (!object) com::fail(E_INVALIDARG, texts::automationNoColour);
  return conversion.rgb(static_cast<const coVGColor&>(*object).colour());
}

std::vector<raster::Rgb> coloursOfPalette(const std::string& fileOrName,
                                          const colour::Conversion& conversion) {
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  const PaletteID palette = palettes.GetPaletteID(fileOrName);
  std::vector<raster::Rgb> colours;
  for (int i = 0; i < palettes.GetPaletteSize(palette); ++i)
    colours.push_back(conversion.rgb(palettes.GetPaletteColor(palette, i)));
  palettes.ReleasePaletteID(palette);
  return colours;
}

std::vector<raster::Rgb> coloursOf(const VARIANT& given, const colour::Conversion& conversion) {
  if (given.type() == VT_DISPATCH) {
    const ComPtr<IDispatch> object = given.toObject(&coVGPalette::type());
    if (!object) return {};
    return coloursOfPalette(static_cast<const coVGPalette&>(*object).fileName(), conversion);
  }
  if (!given.isArray()) {
    const std::string name = given.toText();
    return name.empty() ? std::vector<raster::Rgb>() : coloursOfPalette(name, conversion);
  }
  const com::ArrayContent& list = given.arrayContent();
  std::vector<raster::Rgb> colours;
  for (std::size_t i = 0; i < list.size(); ++i) colours.push_back(rgbOf(list.at(i), conversion));
  return colours;
}

/// Without it when it can't be smoothed.
raster::PalettePtr optimised(const StructPaletteOptions& wanted, int most,
                             const raster::Image& image, const colour::Conversion& conversion) {
  std::optional<raster::Favourite> favourite;
  if (wanted.prefersColour) {
    const auto tenths = [](int value) { return std::clamp(value, 100, 10'000); };
    favourite = raster::Favourite{
        rgbOf(wanted.preferred, conversion), std::clamp(wanted.importance, -100, 500),
        tenths(wanted.lightness), tenths(wanted.toleranceA), tenths(wanted.toleranceB)};
  }
  if (wanted.smoothing > 0) {
    const auto plain = raster::converted(image, raster::Kind::rgb, conversion);
    const auto smooth = plain
                            ? raster::effects::softened(**plain, {std::min(wanted.smoothing, 100)},
                                                        {.conversion = conversion})
                            : plain;
    if (smooth) return raster::optimisedPalette(**smooth, most, conversion, favourite);
  }
  return raster::optimisedPalette(image, most, conversion, favourite);
}

}  // namespace

raster::PalettePtr paletteOf(const StructPaletteOptions& wanted, int most,
                             const raster::Image& image, const colour::Conversion& conversion) {
  using enum kvtImagePaletteType;
  switch (wanted.palette) {
    case uniform:
    case system:
      return raster::uniformPalette();
    case standard:
      return raster::standardPalette();
    case blackBody:
      return raster::heatPalette();
    case greyscale:
      return raster::greyPalette();
    case web:
    case webFromWhite:
      return raster::webPalette(wanted.palette == webFromWhite);
    case custom: {
      std::vector<raster::Rgb> chosen = coloursOf(wanted.custom, conversion);
      if (chosen.empty()) com::fail(E_INVALIDARG, texts::automationNoOwnPalette);
      chosen.resize(std::min(chosen.size(), mostColours));
      return std::make_shared<raster::Palette>(std::move(chosen));
    }
    default:
      return optimised(wanted, most, image, conversion);
  }
}

raster::Reduction ditheringOf(const StructPaletteOptions& wanted) {
  using enum raster::Dither;
  constexpr raster::Dither kinds[] = {none, ordered, jarvis, stucki, floydSteinberg};
  const int kind = std::clamp(int(wanted.dither), 0, int(std::size(kinds)) - 1);
  return {.dither = kinds[kind], .strength = std::clamp(wanted.ditherIntensity, 0, 100)};
}

const com::Class& StructPaletteOptions::type() {
  using S = StructPaletteOptions;
  static const com::Class type(
      "StructPaletteOptions",
      {field<&S::colours>("NumColors"), field<&S::ditherIntensity>("DitherIntensity"),
       field<&S::smoothing>("Smoothing"), field<&S::dither>("DitherType"),
       field<&S::palette>("PaletteType"), field<&S::importance>("Importance"),
       field<&S::lightness>("Lightness"), field<&S::toleranceA>("ToleranceA"),
       field<&S::toleranceB>("ToleranceB"), field<&S::prefersColour>("ColorSensitive"),
       field<&S::preferred>("TargetColor"), field<&S::custom>("CustomPalette")});
  return type;
}
