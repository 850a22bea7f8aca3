/*
 * Moves, rotates, scales, flips, skews and projects the selection by exact values, measured on a
 * drawing plane. The changes run through repeated, which carries one out for each copy inside a
 * single placeWithinReach, while the LogDistort functions do the actual work. A flip is a scaling
 * by -1. The function along stands apart: it changes nothing, and answers which way an axis runs
 * on the page and how far the selection reaches there, from which a distance for a move can be
 * worked out.
 */
#include "module/technical/PlaneTransforms.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/PointSharing.h"
#include "document/Reach.h"
#include "document/SharedPlane.h"
#include "document/StandingBodies.h"
#include "document/operations/Projection.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Ties.h"
#include "module/docview/CommandSteps.h"
#include "tools/dimension/Dimension.h"

namespace technical {

namespace {

/// `change` takes whether it leaves the originals: copies are selected then, and changed next.
template <class Change>
Result repeated(WVGDoc& document, int copies, const Change& change) {
  // With 0 copies the change runs once, on the originals. With 3 it runs once before the loop and
  // twice in it, each time told to leave what it finds. The first failure ends the loop and is
  // what the caller gets.
  return placeWithinReach(document, [&] {
    Result done = change(copies > 0);
    for (int i = 1; done && i < copies; ++i) done = change(true);
    return done;
  });
}

/// How long a line in this direction can be inside the box.
double extentAlong(const Rect& box, RealPoint direction) {
  // A direction almost parallel to a side would be divided by almost nothing, so below this limit
  // the one side that matters answers alone. The direction must have length 1: in a box 40 wide
  // and 30 high, (0.6, 0.8) gives the smaller of 40 / 0.6 and 30 / 0.8, which is 37.5.
  constexpr double least = 1e-8;
  const double across = std::abs(direction.x), up = std::abs(direction.y);
  if (across < least) return double(box.height());
  if (up < least) return double(box.width());
  return std::min(double(box.width()) / across, double(box.height()) / up);
}

/// An effect goes along with what it is made from, a clone with its master, a dimension with what
/// it measures.
bool goesAlong(const document::Version& version, const document::Node& node,
               const std::vector<document::NodeId>& others) {
  // The leader need not be one of the others itself: it is enough that it lies within one, as in a
  // group. The node's own id is left out, so that a link into its own content does not make it
  // follow itself.
  return node.details && std::ranges::any_of(node.details->links.to, [&](const auto& link) {
           const document::Node* const leader = version.find(link.node);
           const bool isLed =
               link.role == document::LinkRole::master || document::isTie(node, link);
           return leader && isLed && std::ranges::any_of(others, [&](document::NodeId other) {
                    return other != node.id && version.isWithin(*leader, other);
                  });
         });
}

}  // namespace

const document::Node* floatingDimension(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // These tests come first because the lines below dereference the single selected object and its
  // parent.
  if (!info.single() || !info.IsDimensionTextSelected() || info.IsEditingText() ||
      document::selectedNow(document).empty())
    return nullptr;
  // What is selected is the text, which is a child of the dimension.
  const document::Node* const dimension = document.version().parent(*info.single());
  // A link to noNode is a loose end. One link to a real object is enough for the dimension to
  // count as tied.
  const bool isTied =
      std::ranges::any_of(dimension->details->links.to,
                          [](const document::Link& tie) { return tie.node != document::noNode; });
  return isTied || !tools::dimensionOf(*dimension) ? nullptr : dimension;
}

Result moveExactly(WVGDoc& document, Point way, int copies, std::optional<Matrix> plane) {
  // A dimension has one figure.
  if (floatingDimension(document)) copies = 0;
  // A way of zero still goes on when copies are wanted: they then lie exactly on their originals.
  if (way == Point() && copies == 0) return {};
  // A plane given by the caller wins; otherwise it is derived from the way itself.
  if (!plane) plane = document::planeOfMove(document.version(), way);
  return repeated(document, copies,
                  [&](bool isCopied) { return LogDistortMove(document, way, isCopied, plane); });
}

// Turns the selection as a whole. For objects that stay upright, each is then turned back by the
// same angle around its own middle, which leaves only the change of place. The pivot is worked out
// once before the copies, since the selection differs after each of them.
Result rotateExactly(WVGDoc& document, const document::MeasuringGround& ground, Angle angle,
                     Point centre, bool staysUpright, int copies) {
  // All copies turn about the same place, whichever of them are seen there.
  const Point pivot = onGround(document.version(), document::selectedNow(document), ground, centre);
  return repeated(document, copies, [&](bool isCopied) {
    Result turned = LogDistortProjectedRotate(document, ground, angle, pivot, isCopied);
    if (!staysUpright) return turned;
    // Asked for after the turn, because with copies the selection is by then the new objects and
    // not those that were there before.
    const std::vector<document::NodeId> ids =
        nodesMeant(document.version(), document::selectedNow(document), document::toMove,
                   document::Partners::controls);
    for (const document::NodeId id : ids) {
      if (!turned) break;
      // Turning its leader back takes this one along already; a turn of its own would be one too
      // many.
      if (goesAlong(document.version(), *document.version().find(id), ids)) continue;
      // Its own middle, and not that of its box once it is turned.
      const Matrix flat =
          then(ground.plane().GetInverseMatrix(), Matrix::rotation(-toDegrees(angle)));
      // The matrix flat takes away the plane and then the turn, so the box is measured as the
      // object lay before and fits it closely. Its middle is then mapped back to where it is now
      // on the page, to serve as the pivot.
      const RealPoint middle = document::boxIn(flat, document.version(), {id}).outer().centre();
      turned = LogDistortProjectedRotate({document, {document.handle(id)}}, ground, -angle,
                                         rounded(flat.inverted().map(middle)));
    }
    return turned;
  });
}

// The factors hold in the plane of the ground, and 1 leaves a direction as it is. As each copy is
// made from the last, a factor of 2 with three copies gives 2, 4 and 8 times the size.
Result scaleExactly(WVGDoc& document, const document::MeasuringGround& ground, double x, double y,
                    int referencePoint, int copies) {
  return repeated(document, copies, [&](bool isCopied) {
    return LogDistortProjectedStretch(document, ground, x, y, referencePoint, isCopied);
  });
}

Result flipExactly(WVGDoc& document, const document::MeasuringGround& ground, bool isAcross,
                   int referencePoint, int copies) {
  // Across means the factors -1 and 1, otherwise 1 and -1. A second copy is mirrored from the
  // first and so faces the way of the original again.
  return scaleExactly(document, ground, isAcross ? -1 : 1, isAcross ? 1 : -1, referencePoint,
                      copies);
}

Result skewExactly(WVGDoc& document, const document::MeasuringGround& ground, Angle x, Angle y,
                   int referencePoint, int copies) {
  // Two angles of zero end here even if copies are wanted, unlike a way of zero in moveExactly.
  if (x == 0 && y == 0) return {};
  return repeated(document, copies, [&](bool isCopied) {
    return LogDistortProjectedSkew(document, ground, x, y, referencePoint, isCopied);
  });
}

Result projectExactly(WVGDoc& document, const CDrawingPlane& plane, Point origin, bool isBack,
                      int copies) {
  // What is laid onto a plane twice lies on none.
  return repeated(document, std::min(copies, 1), [&](bool isCopied) {
    // LogDistortProject answers with more than a Result, so only that part is passed on.
    return isBack ? LogDistortUnproject(document, plane, origin, isCopied)
                  : LogDistortProject(document, plane, origin, isCopied).result();
  });
}

// Picks a plane that holds the axis, takes the axis direction on the page from the profile, and
// then measures the selection by the best means there is: its size in space, its size in its own
// plane, or its box as seen on the page.
AlongAxis along(WVGDoc& document, EDrawingPlane active, MoveAxis axis) {
  using enum EDrawingPlane;
  const document::Version& version = document.version();
  const std::vector<document::NodeId> selected = document::selectedNow(document);
  const EDrawingPlane own = document::planeOfAll(version, selected, active);
  // The plane that holds the axis: that of the selection if it does, else one beside it.
  EDrawingPlane holder = flat;
  // Whether the axis is the first of the two directions of the holder. In zy that is z, while y
  // comes second both there and in xy.
  bool isFirst = axis == MoveAxis::horizontal;
  if (axis == MoveAxis::x) {
    holder = own == xy ? own : xz;
    isFirst = true;
  } else if (axis == MoveAxis::y) {
    holder = own == zy ? own : xy;
  } else if (axis == MoveAxis::z) {
    holder = own == xz ? own : zy;
    isFirst = holder == zy;
  }
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix plane = profile.matrixOf(holder);
  // The unit keeps the length that one true unit has on the page, so it can be shorter than 1. For
  // z it is the reverse of the way to the viewer.
  const RealPoint unit = axis == MoveAxis::z
                             ? profile.wayToViewer() * -1
                             : plane.mapVector({isFirst ? 1.0 : 0.0, isFirst ? 0.0 : 1.0});
  const auto inSpace = holder == flat ? std::nullopt : sizeInSpace(version, selected);
  const auto holding = holder == flat ? std::nullopt : std::optional(plane);
  // The sizes in space stand in the order x, y, z, so MoveAxis::z gives place 2. The two page
  // directions cannot get here, as their holder is flat and inSpace is then empty.
  if (inSpace) return {unit, (*inSpace)[std::size_t(axis) - std::size_t(MoveAxis::x)], holding};
  if (holder == own || holder == flat) {
    const RealPoint size = document::MeasuringGround(profile, holder).sizeOf(version, selected);
    return {unit, isFirst ? size.x : size.y, holding};
  }
  // Along an axis that their plane does not hold, other things reach as far as they are seen to.
  const double scale = length(unit);
  // The box is measured on the page, so the seen length is divided by the scale to get the true
  // one: 20 seen along an axis drawn at 0.5 are 40.
  const Rect box = boxOnPlane(document, {});
  return {unit, extentAlong(box, unit * (1 / scale)) / scale, plane};
}

}  // namespace technical
