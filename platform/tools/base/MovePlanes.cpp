#include "tools/base/MovePlanes.h"

#include <algorithm>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/MeasuringPlane.h"
#include "document/SharedPlane.h"
#include "document/Standing.h"
#include "tools/base/Constraints.h"

namespace tools {

namespace {

/// Whether what was dragged to another part goes on standing as high as it did, as a house that is
/// led over its lawn to a corner there. A lid that is laid onto a post doesn't. Nothing sinks into
/// the ground: who held it by its top has only shown the way.
bool staysAsHigh(CZozivorView& view, const MeasuredWay& move) {
  const document::Version& version = view.GetDocument()->version();
  const document::Snapped* const onto = view.GetSnappingMgr().last();
  const document::Node* const other = onto ? version.find(onto->object) : nullptr;
  if (!other) return false;
  const auto standing = document::standingOn(version, move.plane);
  const RealPoint from = onto->place - move.way;
  const document::Node* const held = standing->seenAt(from);
  if (!held) return false;
  const document::Height before = standing->at(*held, from),
                         now = standing->at(*other, onto->place);
  if (!before.base || !now.base || before.hanging || now.hanging) return false;
  const double higher = now.level - before.level;
  return std::abs(higher) <= document::samePlace ||
         standing->below(*held).level + higher < -document::samePlace;
}

}  // namespace

std::optional<Matrix> planeOfMove(CZozivorView& view, const MeasuredWay& move) {
  const bool isFlat = view.activePlane() == EDrawingPlane::flat;
  if (const auto held = isFlat ? planeOfHeldAxis(view) : std::nullopt) return held;
  const RealPoint flat = move.plane.inverted().mapVector(move.way);
  const bool isAlongAxis = std::min(std::abs(flat.x), std::abs(flat.y)) <= 1e-3 * length(flat);
  return !isFlat && (isAlongAxis || staysAsHigh(view, move))
             ? std::optional(move.plane)
             : planeKept(view, move.plane, document::selectedNow(*view.GetDocument()));
}

std::optional<Matrix> planeKept(CZozivorView& view, const Matrix& planeOfWay,
                                const std::vector<document::NodeId>& moved) {
  const document::Snapped* const onto = view.GetSnappingMgr().last();
  if (onto && onto->object != document::noNode) return std::nullopt;
  if (view.activePlane() != EDrawingPlane::flat) return planeOfWay;
  const document::Version& version = view.GetDocument()->version();
  constexpr EDrawingPlane front = EDrawingPlane::xy;
  const bool isOnFront = document::isFrontFlat(version.data().drawingProfile) &&
                         document::planeOfAll(version, moved, front) == front;
  return isOnFront ? std::optional(planeOfWay) : std::nullopt;
}

}  // namespace tools
