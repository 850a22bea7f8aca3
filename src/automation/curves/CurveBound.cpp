/*
 * Gives the objects that belong to a curve their common errors, range checks and geometry. The
 * checks return nothing: a bad value ends the call through com::fail, so callers go on only with
 * usable ones. Directions are in degrees, and both curvatures come from a segment's derivatives at
 * one parameter.
 */
#include "module/automation/curves/CurveBound.h"

#include <numbers>

#include "module/automation/coVGPeer.h"
#include "names/texts/curves.h"
#include "names/texts/macros.h"

ComPtr<coVGPeer> CurveBound::application() const {
  return coVGPeer::instance();
}

void failAsRefused() {
  com::fail(E_FAIL, texts::curveRefused);
}
void failAsOtherCurve() {
  com::fail(E_INVALIDARG, texts::curveOther);
}
void needFraction(double value) {
  // Written as a negation so that NaN, for which both comparisons are false, is refused too.
  if (!(value >= 0 && value <= 1))
    com::fail(E_INVALIDARG, texts::scriptRange, {"Offset", "0", "1"});
}
void needOnLine(double distance, double length) {
  // With a length of 100, 100.5 still passes and 101 doesn't.
  if (!(distance >= 0 && distance < length + lengthTolerance))
    com::fail(E_INVALIDARG, texts::curveBeyond);
}

bool changeOnPage(geometry::Path& path, const Matrix& toPage,
                  const std::function<bool(geometry::Path& path)>& change) {
  if (toPage.isIdentity()) return change(path);
  if (!toPage.isInvertible()) return false;
  path.transform(toPage);
  const bool isChanged = change(path);
  // Needed even when nothing was changed, since the path already lies in page coordinates.
  path.transform(toPage.inverted());
  return isChanged;
}

double directionOf(RealPoint way) {
  // Adding 0 takes the sign off a 0, which would turn 180 degrees into -180.
  return std::atan2(way.y + 0.0, way.x) * 180 / std::numbers::pi;
}
double perpendicularTo(double direction) {
  // 120 becomes -150 and 90 becomes 180, so the result stays above -180 and up to 180.
  return direction > 90 ? direction - 270 : direction + 90;
}

std::optional<double> curvatureOf(const geometry::Segment& segment, double t) {
  const RealPoint speed = segment.derivative(t);
  const double size = length(speed);
  if (size == 0) return std::nullopt;
  return cross(speed, segment.secondDerivative(t)) / (size * size * size);
}
std::optional<double> curvatureChangeOf(const geometry::Segment& segment, double t) {
  const RealPoint speed = segment.derivative(t), second = segment.secondDerivative(t);
  // A cubic's second derivative is linear in t, so its difference between 1 and 0 is the constant
  // third derivative.
  const RealPoint third = segment.secondDerivative(1) - segment.secondDerivative(0);
  const double size = length(speed), cube = size * size * size;
  if (size == 0) return std::nullopt;
  return cross(speed, third) / cube -
         3 * cross(speed, second) * dot(speed, second) / (cube * size * size);
}
