// A combo box from which the user chooses a measuring unit.
#pragma once

#include <vector>

#include "base/Units.h"
#include "windows/controls/CComboBox.h"

void fillWithUnits(CComboBox& box, const std::vector<Unit>& units, Unit chosen);
/// The unit that the box shows; `otherwise` where it shows none.
Unit chosenUnit(const CComboBox& box, Unit otherwise);
