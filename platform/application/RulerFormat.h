// How boxes and fields show lengths of a drawing: in the units of its rulers, with the pixels that
// these count.
#pragma once

#include "windows/controls/WNumbox.h"

class WPrefsDoc;

/// Of the horizontal ruler, or of the upright one.
Resolution rulerResolution(const WPrefsDoc& preferences, bool isUpright = false);

/// On paper, along the horizontal ruler or the upright one.
NumberFormat paperLength(const WPrefsDoc& preferences, units::Range range, bool isUpright = false);
/// What is drawn: the same at the drawing's scale.
NumberFormat drawnLength(const WPrefsDoc& preferences, units::Range range, bool isUpright = false);
