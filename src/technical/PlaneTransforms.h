// Exact changes of the selection in a drawing plane, as if that were seen flat. Each is one step,
// with all its copies; every copy is made from the one before.
#pragma once

#include "document/CDrawingPlane.h"
#include "module/docview/WVGDoc.h"

namespace technical {

/// As far from the middle of the page as lengths can be typed, and objects placed by them.
constexpr std::int32_t farthest = 228'600'000;

Result moveExactly(WVGDoc& document, Point way, int copies);
/// Around a place on the page. Objects that stay upright only change their places.
Result rotateExactly(WVGDoc& document, const CDrawingPlane& plane, Angle angle, Point centre,
                     bool staysUpright, int copies);
Result scaleExactly(WVGDoc& document, const CDrawingPlane& plane, double x, double y,
                    int referencePoint, int copies);
/// Over the edge of the selection on which the reference point lies, or in place.
Result flipExactly(WVGDoc& document, const CDrawingPlane& plane, bool isAcross, int referencePoint,
                   int copies);
Result skewExactly(WVGDoc& document, const CDrawingPlane& plane, Angle x, Angle y,
                   int referencePoint, int copies);
Result projectExactly(WVGDoc& document, const CDrawingPlane& plane, Point origin, bool isBack,
                      int copies);

/// An axis along which things are put edge to edge.
enum class MoveAxis { vertical, horizontal, x, y, z };
/// As far as the selection reaches along the axis, and the spacing, both on the page; a spacing
/// below 0 leads the other way.
RealPoint wayAlong(WVGDoc& document, EDrawingPlane active, MoveAxis axis, double spacing);

}  // namespace technical
