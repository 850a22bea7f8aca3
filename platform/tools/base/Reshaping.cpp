/*
 * Turns the drag of a handle on the selection's box into a stretch, a turn or a skew. The
 * constructors work everything out once in the flat coordinates of the box's plane, and keep it
 * both as the matrix flat_ and as the factors, angles and fixed point that the operations take.
 * matrix() gives the change in drawing coordinates, readout() its texts, and log() passes the
 * numbers on to the document. Both forms must describe the same change, or the result would differ
 * from what was shown.
 */
#include "tools/base/Reshaping.h"

#include <cmath>
#include <numbers>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/StatusTexts.h"
#include "document/KeyFrames.h"
#include "document/StandingBodies.h"
#include "document/operations/Transforms.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/Readouts.h"

namespace tools {

namespace {

/// Nothing may vanish.
constexpr double leastFactor = 1e-4;

// Goes half way round eight handles numbered from 1: 1 gives 5, and 6 gives 9 % 8 + 1 = 2. The
// middle and the turning handle have no opposite and must not be passed.
Handle opposite(Handle handle) {
  return Handle((int(handle) + 3) % 8 + 1);
}

/// Operations count the points of a box from its upper right corner, over the top.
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

// With steps of 15 degrees, 40 becomes 45.
double inSteps(double degrees, bool steps) {
  return steps ? std::round(degrees / constrainDegrees()) * constrainDegrees() : degrees;
}

// The least multiple is 1, so a constrained stretch does not shrink anything: 0.3 becomes 1 and
// -2.6 becomes -3, still mirrored.
double inMultiples(double factor) {
  const double whole = std::max(std::round(std::abs(factor)), 1.0);
  return std::copysign(whole, factor);
}

}  // namespace

// The range relies on the order of Handle: values declared outside bottomLeft to left do not
// stretch in either case.
bool Reshaping::stretches(const HandleBox& box, Handle handle) {
  return box.mode() == HandleBox::Mode::stretch && handle >= Handle::bottomLeft &&
         handle <= Handle::left;
}

void Reshaping::keepToGrid(CSnappingManager::How& how, const CZozivorView& view,
                           const HandleBox& box, Handle handle) {
  const Matrix& plane = box.plane();
  how.isHeldByPoint = true;
  // The direction is that of the side itself, upright for left and right, and not the one in which
  // it is dragged.
  if (handle == Handle::left || handle == Handle::right) how.along = plane.mapVector({0, 1});
  if (handle == Handle::bottom || handle == Handle::top) how.along = plane.mapVector({1, 0});
  if (plane != view.drawingPlane()) how.steps = {box.placeOf(handle), plane};
}

Reshaping::Reshaping(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to)
    : plane_(box.plane()),
      before_(box.box()),
      size_{double(box.box().width()), double(box.box().height())} {
  if (stretches(box, handle)) {
    stretch(box, handle, to);
  } else if (handle == Handle::turn || isCorner(handle)) {
    // The angle is measured in the plane, around the centre of the box. Only the difference from
    // where the drag began counts, so nothing jumps when it starts. From 170 to -170 degrees this
    // gives -340, which is the same turn as 20.
    const auto angleAt = [&](const Pointer& at) {
      return degreesOf(plane_.inverted().map(at.exact) - plane_.inverted().map(box.centre()));
    };
    turn(box, inSteps(angleAt(to) - angleAt(from), to.constrains()));
  } else {
    skew(box, handle, from, to);
  }
}

Reshaping::Reshaping(const HandleBox& box, double degrees)
    : plane_(box.plane()),
      before_(box.box()),
      size_{double(box.box().width()), double(box.box().height())} {
  turn(box, degrees);
}

void Reshaping::stretch(const HandleBox& box, Handle handle, const Pointer& to) {
  const Handle fixed = to.centres() ? Handle::middle : opposite(handle);
  const RealPoint anchor = box.flatPlaceOf(fixed);
  const RealPoint before = box.flatPlaceOf(handle) - anchor;
  const RealPoint after = plane_.inverted().map(to.exact) - anchor;
  // A handle at 100 from the anchor that is pulled to -50 gives -0.5, a mirrored half. For a side
  // handle the other axis has no extent, and the guard returns 1 there instead of dividing by
  // zero.
  const auto factor = [](double now, double then) {
    if (std::abs(then) <= 1) return 1.0;
    return std::copysign(std::max(std::abs(now / then), leastFactor), now / then);
  };
  factors_ = {factor(after.x, before.x), factor(after.y, before.y)};
  if (!isCorner(handle)) {
    way_ = handle == Handle::left || handle == Handle::right ? Stretched::across : Stretched::up;
  } else if (!to.alt) {
    // Corners keep the proportions unless Alt frees them. One side reaches the pointer exactly.
    const double both = std::max(size_.x > 1 ? std::abs(factors_.x) : leastFactor,
                                 size_.y > 1 ? std::abs(factors_.y) : leastFactor);
    factors_ = {std::copysign(both, factors_.x), std::copysign(both, factors_.y)};
  }
  // This comes after the proportions are settled, so equal factors stay equal, and the untouched
  // axis of a side handle stays at 1.
  if (to.constrains()) factors_ = {inMultiples(factors_.x), inMultiples(factors_.y)};
  // Names the same fixed point to the operation that `anchor` gives to the matrix; they must
  // change together.
  reference_ = referenceNumber(fixed);
  flat_ = Matrix::scaling(factors_.x, factors_.y, anchor);
}

void Reshaping::turn(const HandleBox& box, double degrees) {
  kind_ = Kind::turn;
  const RealPoint centre = plane_.inverted().map(box.centre());
  across_ = toAngle(degrees);
  centre_ = rounded(box.centre());
  // The matrix uses the stored angle rather than `degrees`, so that what is shown has the same
  // rounding as what log() passes on.
  flat_ = Matrix::rotation(toDegrees(across_), centre);
}

void Reshaping::skew(const HandleBox& box, Handle handle, const Pointer& from, const Pointer& to) {
  kind_ = Kind::skew;
  constexpr double steepest = 80;
  const Handle fixed = to.centres() ? Handle::middle : opposite(handle);
  const RealPoint anchor = box.flatPlaceOf(fixed);
  const RealPoint arm = box.flatPlaceOf(handle) - anchor;
  const RealPoint way = plane_.inverted().mapVector(to.exact - from.exact);
  const bool isAcross = handle == Handle::top || handle == Handle::bottom;
  // The first value is the arm from the fixed point, the second the way of the hand along the
  // side. An arm of 100 and a way of 100 give 45 degrees; from the centre the arm is half as long,
  // so 50 is enough.
  const RealPoint slope = isAcross ? RealPoint{arm.y, way.x} : RealPoint{arm.x, way.y};
  const double degrees = slope.x == 0 ? 0 : std::atan(slope.y / slope.x) * 180 / std::numbers::pi;
  (isAcross ? across_ : up_) =
      toAngle(std::clamp(inSteps(degrees, to.constrains()), -steepest, steepest));
  reference_ = referenceNumber(fixed);
  flat_ = Matrix::skewing(toDegrees(across_), toDegrees(up_), anchor);
}

Matrix Reshaping::matrix() const {
  // Goes from the drawing into the plane, makes the change there and comes back.
  return then(then(plane_.inverted(), flat_), plane_);
}

Readout Reshaping::readout(const CZozivorView& view, double turned) const {
  switch (kind_) {
    case Kind::stretch: {
      Readout readout = scaleReadout(view, way_, factors_, size_);
      CZozivorDoc& document = *view.GetDocument();
      if (const document::Node* only = onlySelected(document)) {
        std::string text = textPlaceText(view, document.handle(*only), matrix());
        if (!text.empty()) {
          readout.details = std::move(text);
          return readout;
        }
      }
      readout.details = status::FormatSelectionBoundsText(Measures(document.version()),
                                                          then(flat_, plane_).mapBox(before_));
      return readout;
    }
    case Kind::turn:
      return rotationReadout(toDegrees(across_), turned);
    default:
      // A skew sets just one of the two angles, so the one that is not zero is told.
      return skewReadout(toDegrees(across_ ? across_ : up_));
  }
}

document::MeasuringGround Reshaping::groundIn(const CZozivorView& view) const {
  const CZozivorDoc& document = *view.GetDocument();
  const auto ground = document::MeasuringGround::byHand(
      document.version(), document::selectedNow(document), view.activePlane());
  // The ground fits only if it lies in the plane in which the box was dragged; otherwise a default
  // one is used.
  return ground.plane().GetMatrix() == plane_ ? ground.asSeen() : document::MeasuringGround();
}

Result Reshaping::log(const CZozivorView& view, bool leavesOriginals) const {
  // An unchanged shape needs no operation, unless the originals stay: then even an identity has to
  // be passed on.
  if (flat_.isIdentity() && !leavesOriginals) return {};
  CZozivorDoc& document = *view.GetDocument();
  const document::MeasuringGround ground = groundIn(view);
  switch (kind_) {
    case Kind::stretch:
      return LogDistortProjectedStretch(document, ground, factors_.x, factors_.y, reference_,
                                        leavesOriginals);
    case Kind::turn:
      return LogDistortProjectedRotate(
          document, ground, across_,
          onGround(document.version(), document::selectedNow(document), ground, centre_),
          leavesOriginals);
    default:
      return LogDistortProjectedSkew(document, ground, across_, up_, reference_, leavesOriginals);
  }
}

}  // namespace tools
