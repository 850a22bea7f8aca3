// How macros give bitmaps other kinds of colours.
#include "colour/WAppColorInfo.h"
#include "document/operations/Bitmaps.h"
#include "module/app/WVGApp.h"
#include "module/automation/PaletteOptions.h"
#include "module/automation/special/coVGBitmap.h"
#include "module/automation/special/coVGDuotone.h"
#include "names/texts/macro-text.h"

using raster::Kind;

void coVGBitmap::convertTo(kvtImageType mode) const {
  using enum kvtImageType;
  switch (mode) {
    case blackAndWhite:
      return convert(raster::BlackAndWhite());
    case grey:
      return convert(Kind::grey);
    case palette:
      return convert(raster::Paletted());
    case rgb:
      return convert(Kind::rgb);
    case cmyk:
      return convert(Kind::cmyk);
    case kvtImageType::duotone:
      return convert(image().isDuotone() ? inks() : usualDuotone());
    case lab:
      return convert(Kind::lab);
    default:
      com::fail(E_INVALIDARG, texts::automationNoImageMode, {std::to_string(int(mode))});
  }
}

void coVGBitmap::convertToPaletted(int palette, int dither, int ditherIntensity, int smoothing,
                                   int colours, bool isColourSensitive, int targetColour,
                                   int importance, int lightness, int toleranceA, int toleranceB,
                                   const VARIANT& customPalette) const {
  const auto options = makeCom<StructPaletteOptions>();
  options->palette = kvtImagePaletteType(palette);
  options->dither = kvtDitherType(dither);
  options->ditherIntensity = ditherIntensity;
  options->smoothing = smoothing;
  options->colours = colours;
  options->prefersColour = isColourSensitive;
  options->preferred = targetColour;
  options->importance = importance;
  options->lightness = lightness;
  options->toleranceA = toleranceA;
  options->toleranceB = toleranceB;
  options->custom = customPalette;
  convertWith(options);
}
void coVGBitmap::convertWith(ComPtr<StructPaletteOptions> options) const {
  if (!options) options = makeCom<StructPaletteOptions>();
  const raster::Reduction dithering = ditheringOf(*options);
  convert(
      raster::Paletted{.dither = dithering.dither,
                       .strength = dithering.strength,
                       .palette = paletteOf(*options, std::clamp(options->colours, 2, 256), image(),
                                            *g_pVGApp->GetAppColorInfo().conversion())});
}

void coVGBitmap::convertToBlackAndWhite(int way, int intensity, int threshold, int halftone,
                                        int angle, int dotDistance) const {
  constexpr int asDots = 5, scattered = 6, farthest = 999;
  constexpr raster::Dither dithers[] = {raster::Dither::none, raster::Dither::ordered,
                                        raster::Dither::jarvis, raster::Dither::stucki,
                                        raster::Dither::floydSteinberg};
  raster::BlackAndWhite mode;
  if (way == asDots) {
    // About eighteen rows of dots to the inch.
    if (dotDistance < 1) dotDistance = std::max(resolutionX() / 18, 4);
    if (halftone >= 0 && halftone <= int(raster::Dot::cross)) {
      mode.halftone = raster::Halftone{.dot = raster::Dot(halftone),
                                       .angle = std::clamp(angle, 0, 360),
                                       .distance = std::clamp(dotDistance, 1, farthest)};
    } else {
      mode.reduction.dither = raster::Dither::ordered;
    }
  } else {
    const bool isKnown = way >= 0 && way < int(std::size(dithers));
    mode.reduction = {.dither = way == scattered ? raster::Dither::scattered
                                : isKnown        ? dithers[way]
                                                 : raster::Dither::none,
                      .strength = std::clamp(intensity, 1, 100),
                      .threshold = std::clamp(threshold, 0, 255)};
  }
  convert(std::move(mode));
}

// ---- Duotones

namespace {

class DuotoneOfBitmap : public DuotoneSource {
 public:
  explicit DuotoneOfBitmap(ComPtr<coVGBitmap> bitmap) : bitmap_(std::move(bitmap)) {}

  void checkAlive() const override { bitmap_->checkAlive(); }
  std::shared_ptr<com::Steps> steps() const override { return bitmap_->steps(); }
  raster::Duotone get() const override { return bitmap_->inks(); }
  void set(const raster::Duotone& duotone) override { bitmap_->print(duotone); }

 private:
  ComPtr<coVGBitmap> bitmap_;
};

}  // namespace

raster::Duotone coVGBitmap::inks() const {
  if (!image().isDuotone()) com::fail(E_FAIL, texts::automationNoDuotone);
  raster::Duotone inks = *image().properties().duotone;
  // Pictures that never used them may come without.
  if (inks.overprints == raster::Duotone().overprints)
    computeOverprints(inks, *g_pVGApp->GetAppColorInfo().conversion());
  return inks;
}
void coVGBitmap::print(const raster::Duotone& inks) const {
  convert(inks);
}
ComPtr<coVGDuotone> coVGBitmap::duotone() {
  inks();
  return makeCom<coVGDuotone>(std::make_shared<DuotoneOfBitmap>(ComPtr<coVGBitmap>(this)));
}
void coVGBitmap::convertToDuotone(ComPtr<coVGDuotone> duotone) const {
  if (!duotone) throw com::Error(E_INVALIDARG);
  print(duotone->duotone());
}
