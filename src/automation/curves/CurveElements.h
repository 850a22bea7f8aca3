// Whole paths as arrays of records, one for each point, as macros hand them over.
#pragma once

#include "com/Record.h"
#include "module/automation/curves/coVGCurve.h"

/// CurveElement: PositionX, PositionY, ElementType (0 start, 1 end of a line, 2 of a curve, 3
/// control point), NodeType (0 cusp, 1 smooth, 2 symmetrical) and Flags (bit 7: bits 0 to 3 hold; 3
/// is set at both ends of a closed subpath).
std::shared_ptr<const com::RecordType> curveElementType();

/// Places are told in the units of the curve's drawing.
VARIANT elementsOf(const coVGCurve& curve, const geometry::Path& onPage);
/// In the curve's own coordinates. `count` may limit how many are taken. What makes up no path
/// throws.
geometry::Path pathOf(const coVGCurve& curve, const VARIANT& elements, int count, bool isClosed);
