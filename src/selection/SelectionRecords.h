// Reads properties from a drawing into their records, and makes steps of what was changed in them.
// Whoever only wants to read asks WSelectionInfo, which keeps the records.
#pragma once

#include "application/PropertyRecords.h"
#include "base/Result.h"

class WVGDoc;

/// All that is marked as changed, in one step; with `leavesOriginals` on copies.
Result changeSelection(WVGDoc& document, const WPropCommon& record, bool leavesOriginals = false);
Result changeRectangle(WVGDoc& document, const WPropRectangle& record);
Result changeConnectorLines(WVGDoc& document, const WPropConnectorLines& record);
Result changeLiveShape(WVGDoc& document, const WPropLiveShape& record);

/// Of the page that the user looks at, or the paper of the drawing while sizes are for all pages.
void FillPropPageSize(const WVGDoc& document, WPropPageSize& record);
/// For that page alone or for all, as the user wants it. A type of paper brings its size along, and
/// another orientation exchanges the sides. Where nothing differs there is no step.
Result ApplyPropPageSize(WVGDoc& document, const WPropPageSize& record);

/// Of the first current text that runs along a curve.
void FillPropFittedText(WVGDoc& document, WPropFittedText& record);
/// To all of them.
Result ApplyPropFittedText(WVGDoc& document, const WPropFittedText& record);
