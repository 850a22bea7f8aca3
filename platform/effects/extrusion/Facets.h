// How finely the smooth walls of bodies are divided: a setting of the drawing.
#pragma once

#include "base/Result.h"

class WPrefsDoc;
class ZAdadTransDoc;

namespace effects {

/// How much neighbouring facets may differ in brightness, of 1. The size that is set is that on a
/// cylinder of two inches; those of smaller and larger ones are in proportion, so that all look
/// equally smooth.
double shadeStepFor(const WPrefsDoc& preferences);

/// Makes the bodies of the drawing anew, in the same step.
Result setFacetSize(ZAdadTransDoc& drawing, int size, bool isKeptWithDrawing);

}  // namespace effects
