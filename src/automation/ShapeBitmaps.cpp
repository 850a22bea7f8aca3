// Shapes as pictures, and what changes these.
#include "application/Desktop.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/BitmapMaking.h"
#include "module/app/WVGApp.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace {

/// A number for each of eight colours, as effects read them.
std::string listOf(const VARIANT& values, int least, int most) {
  constexpr std::size_t places = 8;
  std::array<int, places> numbers{};
  const auto read = [&](const VARIANT& value, std::size_t place) {
    numbers[place] = int(value.to(VT_I4).toInteger());
    needWithin(value.toText(), numbers[place], least, most);
  };
  if (values.isArray()) {
    const com::ArrayContent& array = values.arrayContent();
    for (std::size_t i = 0; i < std::min(array.size(), places); ++i) read(array.at(i), i);
  } else {
    read(values, 0);
  }
  std::string text;
  for (const int number : numbers) text += std::to_string(number) + "|";
  return text;
}

void needPercent(std::string_view name, int value) {
  needWithin(name, value, -100, 100);
}

}  // namespace

ComPtr<coVGShape> ShapeMembers::convertToBitmap(int bitsPerPixel, bool isGrey, bool dithers,
                                                bool isTransparent, int dotsPerInch,
                                                kvtAntiAliasingType antialiasing, bool hasProfile) {
  constexpr int depths[] = {1, 4, 8, 24, 32};
  if (std::ranges::count(depths, bitsPerPixel) == 0)
    com::fail(E_INVALIDARG, texts::automationNoDepth, {std::to_string(bitsPerPixel)});
  needWithin("Resolution", dotsPerInch, document::fewestDots, document::mostDots);
  const IDrawConvertToBitmapData data{.bitsPerPixel = bitsPerPixel,
                                      .isGrey = isGrey,
                                      .dithers = dithers && bitsPerPixel < 24,
                                      .isTransparent = isTransparent,
                                      .dotsPerInch = dotsPerInch,
                                      .antialiased = antialiasing != kvtAntiAliasingType::none,
                                      .hasProfile = hasProfile,
                                      .colours = g_pVGApp->GetAppColorInfo().conversion(),
                                      .sharpestMitre = sharpestMitre()};
  needOnePage();
  const document::Nodes made =
      make([&](const document::Subject&) { return LogConvertToBitmap(operands(), data); });
  take({});
  return shapeOf(made);
}
ComPtr<coVGShape> ShapeMembers::convertToBitmapEx(kvtImageType type, bool dithers,
                                                  bool isTransparent, int dotsPerInch,
                                                  kvtAntiAliasingType antialiasing,
                                                  bool hasProfile) {
  constexpr int depths[] = {1, 4, 8, 8, 24, 32};
  const auto number = std::size_t(type);
  return convertToBitmap(number < std::size(depths) ? depths[number] : 8,
                         type == kvtImageType::grey, dithers, isTransparent, dotsPerInch,
                         antialiasing, hasProfile);
}

// ---- What changes the pixels of bitmaps

void ShapeMembers::applyEffect(std::string_view title, const std::string& effect) {
  if (hasFromOthers(Given::look)) return;
  change([&](const document::Subject& objects) {
    return LogBmpFx(objects, {.effect = effect,
                              .title = std::string(title),
                              .colours = g_pVGApp->GetAppColorInfo().conversion()});
  });
}
void ShapeMembers::invertColours() {
  applyEffect("Invert", "InvertEffect");
}
void ShapeMembers::posterize(int levels) {
  needWithin("Level", levels, 2, 32);
  applyEffect("Posterize", filled("PosterizeEffect PosterizLevel=%1", {std::to_string(levels)}));
}
void ShapeMembers::setBrightness(int brightness, int contrast, int intensity) {
  needPercent("Brightness", brightness);
  needPercent("Contrast", contrast);
  needPercent("Intensity", intensity);
  applyEffect(
      "Brightness/Contrast/Intensity",
      filled("BCIEffect BCIBrightness=%1,BCIContrast=%2,BCIIntensity=%3",
             {std::to_string(brightness), std::to_string(contrast), std::to_string(intensity)}));
}
void ShapeMembers::balanceColours(int cyanRed, int magentaGreen, int yellowBlue, bool ofShadows,
                                  bool ofMidtones, bool ofHighlights, bool keepsLuminance) {
  needPercent("CyanRed", cyanRed);
  needPercent("MagentaGreen", magentaGreen);
  needPercent("YellowBlue", yellowBlue);
  applyEffect("Color Balance",
              filled("ColorBalanceEffect ClrBalanceShadows=%1,ClrBalanceMidtones=%2,"
                     "ClrBalanceHighlights=%3,ClrBalanceLuminance=%4,ClrBalanceCyanRed=%5,"
                     "ClrBalanceMagentaGreen=%6,ClrBalanceYellowBlue=%7",
                     {ofShadows ? "1" : "0", ofMidtones ? "1" : "0", ofHighlights ? "1" : "0",
                      keepsLuminance ? "1" : "0", std::to_string(cyanRed),
                      std::to_string(magentaGreen), std::to_string(yellowBlue)}));
}
void ShapeMembers::setGamma(double gamma) {
  if (!(gamma >= 0.1 && gamma <= 10))
    com::fail(E_INVALIDARG, texts::scriptRange, {"Gamma", "0.1", "10"});
  applyEffect("Gamma", filled("GammaEffect Gamma_Level=%1", {std::to_string(int(gamma * 100))}));
}
void ShapeMembers::setHue(const VARIANT& hue, const VARIANT& saturation, const VARIANT& lightness) {
  applyEffect("Hue/Saturation/Lightness",
              filled("HueSaturationLightnessEffect HSLChannel=0,HSLHue=%1,HSLSaturation=%2,"
                     "HSLLightness=%3",
                     {listOf(hue, -180, 180), listOf(saturation, -100, 100),
                      listOf(lightness, -100, 100)}));
}

std::vector<com::Row> ShapeMembers::bitmapRows() {
  using S = ShapeMembers;
  using com::method;
  return {
      method("ConvertToBitmap", &S::convertToBitmap,
             "BitDepth=24, Grayscale=False, Dithered=False, TransparentBG=False, Resolution=300, "
             "AntiAliasing=kvtNormalAntiAliasing, UseColorProfile=True"),
      method("ConvertToBitmapEx", &S::convertToBitmapEx,
             "Mode=kvtRGBColorImage, Dithered=False, Transparent=False, Resolution=300, "
             "AntiAliasing=kvtNormalAntiAliasing, UseColorProfile=True"),
      method("ApplyEffectInvert", &S::invertColours),
      method("ApplyEffectPosterize", &S::posterize, "Level"),
      method("ApplyEffectBCI", &S::setBrightness, "Brightness, Contrast=0, Intensity=0"),
      method("ApplyEffectColorBalance", &S::balanceColours,
             "CyanRed, MagentaGreen, YellowBlue, ApplyToShadows=True, ApplyToMidtones=True, "
             "ApplyToHighlights=True, PreserveLuminance=True"),
      method("ApplyEffectGamma", &S::setGamma, "Gamma"),
      method("ApplyEffectHSL", &S::setHue, "Hue, Saturation=0, Lightness=0"),
  };
}
