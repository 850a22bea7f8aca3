// What the panel of colour styles asks.
#pragma once

#include <optional>

#include "module/styles/ColourStyleMaking.h"

struct ShadeChoice {
  ShadeSeries series;
  /// Of a single shade.
  colour::Colour colour;
  /// Empty for one that is made from the colour.
  std::string name;
};
/// For a new shade of `parent`, or several, that begin at a colour; or for one that is there. None
/// when the user thinks better of it.
std::optional<ShadeChoice> askForShades(const ColourStyle& parent, const colour::Colour& start);
std::optional<ShadeChoice> askForShade(const ColourStyle& parent, const ColourStyle& shade);

/// How colour styles are to be made of the selected objects; what would come is shown. The
/// operation that makes them comes back.
std::optional<document::ColourStylesData> askForColourStyles(const WVGDoc& document);
