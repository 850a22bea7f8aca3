/*
 * Picks the model in which a set of colours is mixed, judging each by its look under plain
 * conversion. A spot colour or a coloured CMYK ink settles it at once; otherwise the kinds seen
 * are gathered and weighed at the end.
 */
#include "colour/InkMixes.h"

#include "colour/Conversion.h"

namespace colour {

Model commonModel(std::span<const Colour> colours) {
  bool hasInks = false, hasGreys = false, hasLight = false, isColoured = false;
  for (const Colour& colour : colours) {
    const Rgb look = Conversion::plain()->rgb(colour);
    if (colour.isNone() || look == Rgb{255, 255, 255}) continue;
    const bool isNeutral = look.red == look.green && look.green == look.blue;
    if (colour.isSpot() || (colour.isCmyk() && !isNeutral)) return Model::cmyk;
    const bool isGrey = colour.model() == Model::grey || colour.model() == Model::blackWhite;
    (colour.isCmyk() ? hasInks : isGrey ? hasGreys : hasLight) = true;
    isColoured = isColoured || !isNeutral;
  }
  // Neutral inks win only among neutrals: black ink with greys gives CMYK, but with an RGB red it
  // gives RGB.
  if (hasInks && !isColoured) return Model::cmyk;
  return hasGreys && !hasLight ? Model::grey : Model::rgb;
}

}  // namespace colour
