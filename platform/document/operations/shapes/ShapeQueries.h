// What commands ask before they shape objects.
#pragma once

#include "document/ZAdadTransDoc.h"
#include "geometry/Path.h"

/// Whether the object, or something in the group, has an outline that can take part in shaping.
bool IsNodeValidForWeld(WNodeHandle node);

enum class ENonCurves { none = 0, convertible = 1, others = 2 };
/// Whether there is anything in the node but plain curves. What can't be converted counts more.
ENonCurves IsAnyNonCurvesInNode(WNodeHandle node);

/// The selected objects in stacking order: the foremost first, or the hindmost.
document::Nodes OrderSelectedNodes(const ZAdadTransDoc& document, bool isHindmostFirst);
