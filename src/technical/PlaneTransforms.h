// Exact changes of the selection in a drawing plane, as if that were seen flat. Each is one step,
// with all its copies; every copy is made from the one before.
#pragma once

#include "document/MeasuringGround.h"
#include "module/docview/WVGDoc.h"

namespace technical {

/// That whose figure is selected, if its ends are tied to nothing; null for others.
const document::Node* floatingDimension(const WVGDoc& document);

/// The figure of a floating dimension can be moved too, though not copied. `plane` holds the way,
/// if that leads along an axis.
Result moveExactly(WVGDoc& document, Point way, int copies, std::optional<Matrix> plane = {});
/// Around a place on the page. Objects that stay upright only change their places.
Result rotateExactly(WVGDoc& document, const document::MeasuringGround& ground, Angle angle,
                     Point centre, bool staysUpright, int copies);
Result scaleExactly(WVGDoc& document, const document::MeasuringGround& ground, double x, double y,
                    int referencePoint, int copies);
/// Over the edge of the selection on which the reference point lies, or in place.
Result flipExactly(WVGDoc& document, const document::MeasuringGround& ground, bool isAcross,
                   int referencePoint, int copies);
Result skewExactly(WVGDoc& document, const document::MeasuringGround& ground, Angle x, Angle y,
                   int referencePoint, int copies);
Result projectExactly(WVGDoc& document, const CDrawingPlane& plane, Point origin, bool isBack,
                      int copies);

enum class MoveAxis { vertical, horizontal, x, y, z };
/// The selection along an axis: lengths are the true ones there, not those on the page.
struct AlongAxis {
  /// On the page.
  RealPoint unit;
  /// How far the selection reaches.
  double extent = 0;
  /// That holds the axis. None for a direction of the page.
  std::optional<Matrix> plane{};

  /// To lie edge to edge but for the spacing; one below 0 leads the other way.
  double distance(double spacing) const {
    return spacing >= 0 ? extent + spacing : spacing - extent;
  }
};
AlongAxis along(WVGDoc& document, EDrawingPlane active, MoveAxis axis);

}  // namespace technical
