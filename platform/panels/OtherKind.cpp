/*
 * Makes a fill of another kind that still resembles the old one. The new fill starts from the
 * default, or for hatches from the first in the libraries; then overprinting, the main colour and
 * the styles are carried over.
 */
#include "panels/OtherKind.h"

#include "colour/Conversion.h"
#include "fills/Library.h"
#include "fills/StyledColours.h"
#include "panels/Swatch.h"

namespace panels {

namespace {

using colour::Colour;

/// Black lines can be seen on it.
bool isLight(const Colour& colour) {
  constexpr int darkest = 64;
  return swatches::conversion().convert(colour, colour::Model::grey)[0] > darkest;
}

}  // namespace

Colour mainColourOf(const fills::Fill& fill) {
  const auto* hatch = fill.as<fills::Hatch>();
  if (hatch && !hatch->background.isNone()) return hatch->background;
  const auto colours = fill.colours();
  return colours.empty() ? Colour() : *colours.front();
}

fills::Fill asKind(const fills::Fill& fill, fills::FillKind kind) {
  if (fill.kind() == kind) return fill;
  fills::Fill made = fills::defaultFill(kind);
  const auto& hatches = fills::Library::ofProgram().hatchLibraries();
  if (kind == fills::FillKind::hatch && !hatches.empty() && !hatches.front().hatches.empty()) {
    made = hatches.front().hatches.front();
  }
  made.overprints = fill.overprints && kind != fills::FillKind::none;
  const Colour colour = mainColourOf(fill);
  if (colour.isNone()) return made;
  if (auto* hatch = made.as<fills::Hatch>()) {
    // The colour goes behind the lines, and a dark one is left out: at a grey of 64 or less, black
    // lines would be lost on it.
    if (isLight(colour)) hatch->background = colour;
  } else if (Colour* first = made.colour(0);
             first && (made.as<fills::Uniform>() ||
                       !swatches::conversion().looksSame(colour, Colour::white()))) {
    *first = colour;
  }
  fills::keepStyles(made, fill);
  return made;
}

}  // namespace panels
