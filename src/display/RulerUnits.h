// The units and the scale in which a drawing is measured.
#pragma once

#include "base/Result.h"
#include "base/Units.h"

class WPrefsDoc;
class WVGDoc;

/// The lines of the grid stay where they are.
void setRulerUnits(WVGDoc& document, Unit across, Unit down);
void setRulerUnits(WPrefsDoc& preferences, Unit across, Unit down);

/// So long are things in reality as they are on paper, times this. Dimensions say at once what they
/// measure now; all of it is one step.
Result setDrawingScale(WVGDoc& document, double scale);
