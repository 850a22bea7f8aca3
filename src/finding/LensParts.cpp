#include "module/finding/LensParts.h"

#include <algorithm>

#include "names/texts/effects.h"

namespace finding {

std::span<const LensParts> lensParts() {
  using enum fills::LensKind;
  static constexpr LensParts all[] = {
      {brighten, texts::lensBrighten, -100, 100, false, false},
      {addColour, texts::lensAddColour, 0, 100, true, false},
      {limitColour, texts::lensLimitColour, 0, 100, true, false},
      {mapColours, texts::lensMapColours, 0, 0, true, true},
      {fishEye, texts::lensFishEye, -1000, 1000, false, false},
      {heatMap, texts::lensHeatMap, 0, 100, false, false},
      {invert, texts::lensInvert, 0, 0, false, false},
      {magnify, texts::lensMagnify, 1, 100, false, false},
      {tintedGrey, texts::lensTintedGrey, 0, 0, true, false},
      {fills::LensKind::transparency, texts::lensTransparency, 0, 100, true, false},
      {wireframe, texts::lensWireframe, 0, 0, true, true}};
  return all;
}

const LensParts& partsOf(fills::LensKind kind) {
  return *std::ranges::find(lensParts(), kind, &LensParts::kind);
}

}  // namespace finding
