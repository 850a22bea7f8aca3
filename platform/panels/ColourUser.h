// Who does with a colour of a palette what the user wants.
#pragma once

#include <cstdint>
#include <optional>

#include "base/Geometry.h"
#include "colour/Colour.h"

namespace panels {

/// No colour takes fill or outline away.
struct ColourUse {
  colour::Colour colour;
  bool isForOutline = false;
  /// Where on the screen it was dragged to; none for what is selected.
  std::optional<PixelPoint> at;
  /// The colour style that fill or outline are to follow; 0 for none.
  std::uint64_t style = 0;
};

class ColourUser {
 public:
  virtual ~ColourUser() = default;

  virtual void use(const ColourUse& use) = 0;
  /// The colour is dragged over a place. False where it cannot be let go.
  virtual bool dragOver(const ColourUse& use) = 0;
  /// After every drag, whether the colour was used or not.
  virtual void endDrag() = 0;
};

}  // namespace panels
