// What opens below a box for colours: the colours of a palette, and the way to all others.
#pragma once

#include <optional>
#include <string>

#include "colour/Colour.h"
#include "windows/CWnd.h"

namespace panels {

struct ColourOffer {
  colour::Colour present;
  bool offersNone = false;
  /// The caption of the button that leads on.
  std::string other;
};

struct ColourAnswer {
  /// None when the user has chosen none.
  std::optional<colour::Colour> colour;
  /// He has pressed that button.
  bool wantsOther = false;
};

/// `below` lies on the screen.
ColourAnswer popUpColours(CWnd& owner, const PixelRect& below, const ColourOffer& offer);

}  // namespace panels
