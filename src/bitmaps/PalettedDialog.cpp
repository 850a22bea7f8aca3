/*
 * Lets the user choose how a picture is brought down to few colours and turns the choice into a
 * raster::Paletted. The controls set up in bind() change options_, dither_, strength_ and the
 * favourite colour; showRest() then greys what does not apply and has makePalette() work out
 * palette_ from a small copy of the picture. modeOfParts() hands that palette over as it is, while
 * mode() drops it where the colours can be found anew for another picture. Kept settings are read
 * on construction and written on OK.
 */
#include "module/bitmaps/PalettedDialog.h"

#include "module/bitmaps/KeptSettings.h"
#include "names/dialogs/LimitedColours.h"
#include "names/texts/bitmap-pixels.h"
#include "panels/Swatch.h"
#include "raster/effects/Catalogue.h"

using enum dialogs::LimitedColours::Control;
using raster::Dither;
using raster::effects::PaletteOptions;

namespace {

// Both in the order of their lists.
constexpr Dither dithers[] = {Dither::none, Dither::ordered, Dither::floydSteinberg, Dither::jarvis,
                              Dither::stucki};
// As with the dithers, bind() uses the place in the list as an index here, so a new kind needs its
// text at the same place there.
constexpr PaletteOptions::Kind palettes[] = {PaletteOptions::optimised, PaletteOptions::adaptive,
                                             PaletteOptions::uniform,   PaletteOptions::standard,
                                             PaletteOptions::web,       PaletteOptions::heat,
                                             PaletteOptions::grey};
constexpr const char* kept = "LimitedColours";

}  // namespace

PalettedDialog::PalettedDialog(raster::ImagePtr image)
    : ColourModeDialog(dialogs::limitedColours, std::move(image)) {
  KeptSettings(kept).read(
      {&options_.kind, &options_.colours, &options_.smoothing, &dither_, &strength_});
  // A kept number that is none of these kinds would give place 7 in bind(), one past the last
  // entry of the list.
  if (std::ranges::count(palettes, options_.kind) == 0) options_.kind = PaletteOptions::optimised;
  options_.colours = std::clamp(options_.colours, 2, 256);
  // modeOfParts() uses this as an index without a check, so it has to lie within 0 to 4.
  dither_ = std::clamp(dither_, 0, int(std::size(dithers)) - 1);
  const auto small = raster::effects::onScreen(this->image(), {swatches::conversion()});
  // Without a sample makePalette() returns at once and palette_ stays null.
  if (small) sample_ = *small;
}

/// What was chosen, so that another picture gets colours of its own when this is repeated.
raster::ColourMode PalettedDialog::mode() const {
  using Colours = raster::Paletted::Colours;
  raster::Paletted how = std::get<raster::Paletted>(modeOfParts());
  // Smoothing and the favourite colour reach the result through the palette alone, so with either
  // of them the computed one has to stay.
  const bool isPlain = options_.smoothing == 0 && !options_.favourite;
  switch (options_.kind) {
    case PaletteOptions::optimised:
    case PaletteOptions::adaptive:
      if (isPlain) how.palette = nullptr;
      break;
    case PaletteOptions::uniform:
      how.colours = Colours::uniform;
      how.palette = nullptr;
      break;
    case PaletteOptions::standard:
      how.colours = Colours::standard;
      how.palette = nullptr;
      break;
    case PaletteOptions::grey:
      how.colours = Colours::grey;
      how.palette = nullptr;
      break;
    default:
      // The same for all pictures.
      break;
  }
  return how;
}

raster::ColourMode PalettedDialog::modeOfParts() const {
  raster::Paletted how{.count = options_.colours, .dither = dithers[dither_], .palette = palette_};
  // What can't be set is as usual.
  if (isDiffused()) how.strength = strength_;
  return how;
}

bool PalettedDialog::isDiffused() const {
  // Places 2 to 4 are the diffusing methods. 0 is none and 1 is ordered, for which the strength is
  // neither enabled nor passed on.
  return dither_ > 1;
}

void PalettedDialog::makePalette() {
  if (!sample_) return;
  options_.favourite = prefers_ ? std::optional(favourite_) : std::nullopt;
  const auto made =
      raster::effects::conversionPalette(*sample_, options_, {swatches::conversion()});
  // On failure the palette made before stays in use.
  if (made) palette_ = *made;
}

void PalettedDialog::bind() {
  bindChoice(
      palette,
      {texts::bitmapOptimised, texts::bitmapAdaptive, texts::bitmapUniform, texts::bitmapStandard,
       texts::bitmapWeb, texts::bitmapHeat, texts::bitmapGrey},
      [this] { return int(std::ranges::find(palettes, options_.kind) - palettes); },
      [this](int place) { options_.kind = palettes[place]; });
  bindChoice(
      dithering,
      {texts::bitmapNone, texts::bitmapOrdered, texts::bitmapDiffused, texts::bitmapDiffusedWidely,
       texts::bitmapDiffusedSharply},
      [this] { return dither_; }, [this](int place) { dither_ = place; });
  bindWhole(colourCount, 2, 256, options_.colours);
  bindWhole(smoothing, 0, 100, options_.smoothing);
  bindWhole(strength, 1, 100, strength_);
  bindCheck(
      prefers, [this] { return prefers_; }, [this](bool on) { prefers_ = on; });
  bindColour(
      preferred, false,
      [this] {
        const raster::Rgb c = favourite_.colour;
        return colour::Colour::rgb(c.red, c.green, c.blue);
      },
      [this](const colour::Colour& colour) {
        favourite_.colour = swatches::conversion().rgb(colour);
        prefers_ = true;
      });
  bindWhole(importance, -100, 500, favourite_.importance);
  bindWhole(lightness, 100, 10000, favourite_.lightness);
  bindWhole(greenRed, 100, 10000, favourite_.greenToRed);
  bindWhole(blueYellow, 100, 10000, favourite_.blueToYellow);
}

void PalettedDialog::showRest() {
  const bool isOptimised = options_.kind == PaletteOptions::optimised;
  const bool isComputed = isOptimised || options_.kind == PaletteOptions::adaptive;
  enableItem(colourCount, isComputed);
  enableItem(smoothing, isComputed);
  enableItem(strength, isDiffused());
  enableItem(prefers, isOptimised);
  for (const int id : {preferred, importance, lightness, greenRed, blueYellow}) {
    enableItem(id, isOptimised && prefers_);
  }
  // Comes before the base class shows its part, so that a mode asked for there already has the
  // palette of the present choice.
  makePalette();
  ColourModeDialog::showRest();
}

void PalettedDialog::OnOK() {
  ColourModeDialog::OnOK();
  // The values go by their order, which must match the one read in the constructor. The favourite
  // colour is not among them.
  KeptSettings(kept).write(
      {options_.kind, options_.colours, options_.smoothing, dither_, strength_});
}
