// The units in which a drawing is measured.
#pragma once

#include "base/Units.h"

class WPrefsDoc;
class WVGDoc;

/// The lines of the grid stay where they are.
void setRulerUnits(WVGDoc& document, Unit across, Unit down);
void setRulerUnits(WPrefsDoc& preferences, Unit across, Unit down);
