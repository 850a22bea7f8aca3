/*
 * Finds colours that would look pure black and puts black ink alone in their place; the plain
 * conversion judges and converts them, so the result does not depend on the chosen profiles.
 */
#include "colour/Black.h"

#include "colour/Conversion.h"

namespace colour {

Colour printed(const Colour& colour) {
  const bool hasInks = colour.isSpot() || colour.isCmyk() || colour.model() == Model::registration;
  const bool isBlack =
      !colour.isNone() && !hasInks && Conversion::plain()->rgb(colour) == Rgb{0, 0, 0};
  return isBlack ? Colour::black() : colour;
}

Colour inModel(const Colour& colour, Model model, const Conversion& colours) {
  const Colour ink = printed(colour);
  const bool isBlack = isSame(ink, Colour::black());
  return isBlack ? Conversion::plain()->convert(ink, model) : colours.convert(colour, model);
}

}  // namespace colour
