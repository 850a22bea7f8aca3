#include "tools/base/Reshaping.h"

#include <cmath>
#include <numbers>

#include "application/CZozivorDoc.h"
#include "document/operations/Transforms.h"

namespace tools {

namespace {

/// With Control, angles keep to such steps, in degrees.
constexpr double angleStep = 15;
/// With Control, sizes keep to whole multiples; nothing may vanish.
constexpr double leastFactor = 1e-4;

Handle opposite(Handle handle) {
  return Handle((int(handle) + 3) % 8 + 1);
}

/// Operations count the points of a box from its upper right corner, clockwise over the top.
int referenceNumber(Handle handle) {
  switch (handle) {
    case Handle::topRight:
      return 1;
    case Handle::top:
      return 2;
    case Handle::topLeft:
      return 3;
    case Handle::left:
      return 4;
    case Handle::bottomLeft:
      return 5;
    case Handle::bottom:
      return 6;
    case Handle::bottomRight:
      return 7;
    case Handle::right:
      return 8;
    default:
      return document::centreOfBox;
  }
}

double inSteps(double degrees, bool steps) {
  return steps ? std::round(degrees / angleStep) * angleStep : degrees;
}

double degreesOf(RealPoint way) {
  return std::atan2(way.y, way.x) * 180 / std::numbers::pi;
}

double inMultiples(double factor) {
  const double whole = std::max(std::round(std::abs(factor)), 1.0);
  return std::copysign(whole, factor);
}

}  // namespace

Reshaping::Reshaping(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to) {
  if (handle == Handle::turn) {
    turn(box, from, to);
  } else if (box.mode() == HandleBox::Mode::stretch) {
    stretch(box, handle, to);
  } else if (isCorner(handle)) {
    turn(box, from, to);
  } else {
    skew(box, handle, from, to);
  }
}

void Reshaping::stretch(const HandleBox& box, Handle handle, const Pointer& to) {
  const Handle fixed = to.shift ? Handle::none : opposite(handle);
  const RealPoint anchor = fixed == Handle::none ? box.box().centre() : box.placeOf(fixed);
  const RealPoint before = box.placeOf(handle) - anchor;
  // The handle comes to lie where the pointer has snapped to.
  const RealPoint after = RealPoint(to.place) - anchor;
  const auto factor = [](double now, double then) {
    if (then == 0) return 1.0;
    const double result = now / then;
    return std::abs(result) < leastFactor ? std::copysign(leastFactor, result) : result;
  };
  factors_ = {factor(after.x, before.x), factor(after.y, before.y)};
  if (isCorner(handle)) {
    // Corners keep the proportions unless Alt frees them.
    if (!to.alt) {
      const double both = dot(after, before) / dot(before, before);
      const double kept = std::max(std::abs(both), leastFactor);
      factors_ = {std::copysign(kept, factors_.x), std::copysign(kept, factors_.y)};
    }
  } else {
    (handle == Handle::left || handle == Handle::right ? factors_.y : factors_.x) = 1;
  }
  if (to.control) factors_ = {inMultiples(factors_.x), inMultiples(factors_.y)};
  reference_ = referenceNumber(fixed);
  matrix_ = Matrix::scaling(factors_.x, factors_.y, anchor);
}

void Reshaping::turn(const HandleBox& box, const Pointer& from, const Pointer& to) {
  kind_ = Kind::turn;
  const RealPoint centre = box.centre();
  const double degrees =
      degreesOf(RealPoint(to.place) - centre) - degreesOf(RealPoint(from.place) - centre);
  across_ = toAngle(inSteps(degrees, to.control));
  centre_ = rounded(centre);
  matrix_ = Matrix::rotation(toDegrees(across_), centre);
}

void Reshaping::skew(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to) {
  kind_ = Kind::skew;
  constexpr double steepest = 80;
  const RealPoint centre = box.box().centre();
  const RealPoint arm = box.placeOf(handle) - centre;
  const RealPoint way = RealPoint(to.place) - RealPoint(from.place);
  const bool isAcross = handle == Handle::top || handle == Handle::bottom;
  const double slope =
      isAcross ? (arm.y != 0 ? way.x / arm.y : 0) : (arm.x != 0 ? way.y / arm.x : 0);
  const double degrees = std::clamp(inSteps(std::atan(slope) * 180 / std::numbers::pi, to.control),
                                    -steepest, steepest);
  (isAcross ? across_ : up_) = toAngle(degrees);
  reference_ = document::centreOfBox;
  matrix_ = Matrix::skewing(toDegrees(across_), toDegrees(up_), centre);
}

Result Reshaping::log(CZozivorDoc& document, bool leavesOriginals) const {
  switch (kind_) {
    case Kind::stretch:
      return LogDistortStretch(document, factors_.x, factors_.y, reference_, leavesOriginals);
    case Kind::turn:
      return LogDistortRotate(document, across_, centre_, leavesOriginals);
    default:
      return LogDistortSkew(document, across_, up_, reference_, leavesOriginals);
  }
}

}  // namespace tools
