// The units in which a drawing is measured.
#pragma once

#include "base/Units.h"

class WVGDoc;

/// The lines of the grid stay where they are.
void setRulerUnits(WVGDoc& document, Unit across, Unit down);
