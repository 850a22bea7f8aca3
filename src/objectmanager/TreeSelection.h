// What the rows that the user chooses in the drawing's tree mean to the drawing.
#pragma once

#include "module/docview/WVGDoc.h"
#include "windows/controls/RowModel.h"

/// The layer as the active page has it: there the user works on those that are on every page.
WNodeHandle layerInUse(const WVGDoc& document, const document::Node& layer);

/// Selects the objects among the chosen rows, or goes to the page or layer that was clicked. Only
/// what lies beside the clicked row can be chosen with it. Answers the rows that stay chosen;
/// nothing when the clicked one cannot be, and all is as it was.
std::optional<std::vector<RowId>> SelectFromTree(WVGDoc& document, RowId clicked,
                                                 const std::vector<RowId>& chosen);
