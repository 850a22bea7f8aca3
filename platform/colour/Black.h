// Black on paper: the black ink alone, so that lines and text come out sharp.
#pragma once

#include "colour/Colour.h"

namespace colour {

class Conversion;

/// What inks print in the place of a colour: black is the black ink, whatever else a press mixes it
/// from.
Colour printed(const Colour& colour);

/// A colour that is given another model for good: black stays black, and prints as before.
Colour inModel(const Colour& colour, Model model, const Conversion& colours);

}  // namespace colour
