// What the commands for the selected objects do, for whoever offers the same. The result is selected
// afterwards.
#pragma once

#include "base/Result.h"

class WVGDoc;

Result GroupSelection(WVGDoc& document);
/// Texts stay texts where they can.
Result CombineSelection(WVGDoc& document);
Result BreakApartSelection(WVGDoc& document);
/// A story becomes curves as a whole: what is left of it in other frames would flow back.
Result ConvertSelectionToCurves(WVGDoc& document);
