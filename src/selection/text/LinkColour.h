// Letters that lead somewhere have the colour that the drawing's web pages give to links.
#pragma once

#include <optional>

#include "base/Result.h"
#include "colour/Colour.h"

class WPrefsDoc;
class WVGDoc;

/// None where links look as the letters around them.
std::optional<colour::Colour> linkColourOf(const WPrefsDoc& preferences);
/// After another one was chosen: all linked letters take it, or lose the one that was there before.
Result followLinkColour(WVGDoc& document, const std::optional<colour::Colour>& before);
