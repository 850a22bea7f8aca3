// What belongs to a curve: it lives, measures and undoes as that does.
#pragma once

#include "module/automation/curves/coVGCurve.h"

class coVGPeer;

class CurveBound : public com::Object {
 public:
  void checkAlive() const override {
    if (curve_) curve_->checkAlive();
  }
  com::Units units() const override { return curve_ ? curve_->units() : com::Units(); }
  std::shared_ptr<com::Steps> steps() const override { return curve_ ? curve_->steps() : nullptr; }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGCurve> parent() const { return curve_; }

  coVGCurve& curve() const { return *curve_; }
  std::shared_ptr<const NumberedPath> path() const { return curve_->path(); }

 protected:
  CurveBound(const com::Class& type, ComPtr<coVGCurve> curve)
      : Object(type), curve_(std::move(curve)) {}

  /// Lengths of any exactness, in and from the units of the drawing.
  double toUnits(double length) const { return length / units().factor[0]; }
  double fromUnits(double length) const { return length * units().factor[0]; }
  geometry::Segment inUnits(const geometry::Segment& segment) const {
    return segment.mapped(Matrix::scaling(1 / units().factor[0], 1 / units().factor[1]));
  }

  ComPtr<coVGCurve> curve_;
};

/// How far along a segment or a subpath a place lies.
enum class kvtOffsetType : std::int32_t { length, fraction, parameter };
constexpr com::Enumeration::Constant offsetNames[] = {
    {"kvtLengthOffset", 0}, {"kvtFractionOffset", 1}, {"kvtParameterOffset", 2}};
constexpr com::Enumeration offsetEnumeration{"kvtOffsetType", offsetNames};
constexpr const com::Enumeration* enumerationOf(kvtOffsetType) {
  return &offsetEnumeration;
}

enum class kvtNodeType : std::int32_t { cusp, smooth, symmetrical, mixed };
constexpr com::Enumeration::Constant nodeTypeNames[] = {
    {"kvtCuspNode", 0}, {"kvtSmoothNode", 1}, {"kvtSymmetricalNode", 2}, {"kvtMixedNodes", 3}};
constexpr com::Enumeration nodeTypeEnumeration{"kvtNodeType", nodeTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtNodeType) {
  return &nodeTypeEnumeration;
}

enum class kvtSegmentType : std::int32_t { line, curve, mixed };
constexpr com::Enumeration::Constant segmentTypeNames[] = {
    {"kvtLineSegment", 0}, {"kvtCurveSegment", 1}, {"kvtMixedSegments", 2}};
constexpr com::Enumeration segmentTypeEnumeration{"kvtSegmentType", segmentTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtSegmentType) {
  return &segmentTypeEnumeration;
}

// Errors that a macro can catch.

[[noreturn]] void failAsRefused();
[[noreturn]] void failAsOtherCurve();
/// Of a place told by its part of the whole.
void needFraction(double value);

/// Lengths are told in whole internal units, so the end may seem to lie a little farther away.
constexpr double lengthTolerance = 1;
void needOnLine(double distance, double length);

/// Lets a change be made as it is seen on the page. False when nothing was changed.
bool changeOnPage(geometry::Path& path, const Matrix& toPage,
                  const std::function<bool(geometry::Path& path)>& change);

/// Degrees, counter-clockwise, above -180 and up to 180.
double directionOf(RealPoint way);
double perpendicularTo(double direction);
/// How strongly a curve bends, and how that changes with its parameter. Nothing where it stands
/// still.
std::optional<double> curvatureOf(const geometry::Segment& segment, double t);
std::optional<double> curvatureChangeOf(const geometry::Segment& segment, double t);
