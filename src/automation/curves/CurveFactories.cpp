// Where macros get curves that they build themselves, and what makes shapes of them.
#include <cmath>

#include "geometry/Path.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/curves/CurveElements.h"
#include "module/automation/curves/CurveLists.h"
#include "names/texts/macros.h"

// Without a document the curve is made without a drawing.
ComPtr<coVGCurve> coVGPeer::createCurve(ComPtr<coVGDocument> document) {
  return document ? document->createCurve() : makeCom<coVGCurve>();
}
ComPtr<coVGNodeRange> coVGPeer::createNodeRange() {
  return makeCom<coVGNodeRange>();
}
ComPtr<coVGSegmentRange> coVGPeer::createSegmentRange() {
  return makeCom<coVGSegmentRange>();
}

ComPtr<coVGCurve> coVGDocument::createCurve() {
  return makeCom<coVGCurve>(drawing());
}
ComPtr<coVGCurve> coVGDocument::createCurveFromArray(const VARIANT& elements, int count) {
  const ComPtr<coVGCurve> curve = createCurve();
  // The curve gets its drawing first, since places in the elements are told in the units of that
  // drawing.
  curve->setElements(elements, count);
  return curve;
}

ComPtr<coVGShape> coVGLayer::shapeOf(ComPtr<coVGCurve> curve) {
  if (!curve) throw com::Error(E_INVALIDARG);
  geometry::Path path = curve->pathFor(drawing(), measuredWith());
  // An empty path makes no shape, and the macro gets null instead of an error.
  return path.isEmpty() ? nullptr : create(std::move(path));
}

ComPtr<coVGShape> coVGLayer::curveByAngles(com::X x1, com::Y y1, com::X x2, com::Y y2,
                                           double startLength, double startAngle, double endLength,
                                           double endAngle) {
  // A third of the straight way serves as the default arm. From (0, 0) to (300, 0) it puts the
  // control points at (100, 0) and (200, 0), which gives a straight line.
  const RealPoint from = Point{x1, y1}, to = Point{x2, y2}, third = (to - from) * (1.0 / 3);
  const auto arm = [this](double length, double angle, RealPoint straight) {
    if (length == -1) return straight;
    // Refuses negative lengths other than -1, and through the sum also an infinite or NaN length
    // or angle. A length of 0 is allowed and puts the control point on its end point.
    if (!(length >= 0) || !std::isfinite(length + angle))
      com::fail(E_INVALIDARG, texts::automationNotPositive, {"Length"});
    // The length is scaled before it is turned, so one horizontal unit factor holds for every
    // angle.
    return Matrix::rotation(angle).mapVector({length * units().factor[0], 0});
  };
  geometry::Path path;
  path.moveTo(rounded(from));
  path.curveTo(rounded(from + arm(startLength, startAngle, third)),
               rounded(to + arm(endLength, endAngle, third * -1)), rounded(to));
  return create(std::move(path));
}
