#include "tools/dimension/LeftPlane.h"

#include <numeric>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/Standing.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapPoint.h"
#include "tools/base/MovedTies.h"
#include "tools/base/Ties.h"
#include "tools/dimension/DimensionEnds.h"

namespace tools {

using document::DimensionRecipe;
using document::Draft;
using document::LinkRole;
using document::Node;
using document::NodeId;
using Kind = DimensionRecipe::Kind;

bool leadsAlong(RealPoint way, const Matrix& plane) {
  return document::isSamePlace(way, {}) || document::runsAlongAxes(way, plane);
}

Kind kindOn(const Matrix& plane, DimensionRecipe before) {
  if (plane != before.plane) measureOn(plane, before);
  return before.kind;
}

namespace {

/// The one on which something was measured comes first.
std::vector<Matrix> planesFrom(const Matrix& last, const CDrawingProfile& profile) {
  return {last, profile.matrixOf(EDrawingPlane::xy), profile.matrixOf(EDrawingPlane::zy),
          profile.matrixOf(EDrawingPlane::xz)};
}

std::array<RealPoint, 2> axesOf(const Matrix& plane) {
  return {plane.mapVector({1, 0}), plane.mapVector({0, 1})};
}

/// How far something leads across, up and to the viewer.
using SpaceWay = std::array<double, 3>;

/// The axes of a drawing, and the planes that hold the other two of them.
class Space {
 public:
  explicit Space(const CDrawingProfile& profile)
      : planes{profile.matrixOf(EDrawingPlane::zy), profile.matrixOf(EDrawingPlane::xz),
               profile.matrixOf(EDrawingPlane::xy)},
        axes(profile.axes()) {}

  /// Of what lies on a plane, told by the axis that leads out of that.
  SpaceWay onPlane(std::size_t out, RealPoint way) const {
    const std::size_t first = (out + 1) % 3, second = (out + 2) % 3;
    const double area = cross(axes[first], axes[second]);
    SpaceWay found{};
    found[first] = cross(way, axes[second]) / area;
    found[second] = cross(axes[first], way) / area;
    return found;
  }
  /// Of an end. None where nobody knows.
  std::optional<SpaceWay> ofMove(RealPoint way, const std::optional<Matrix>& dragged) const {
    if (document::isSamePlace(way, {})) return SpaceWay{};
    for (std::size_t i = 0; i < 3; ++i) {
      if (dragged == planes[i]) return onPlane(i, way);
      if (dragged || !isAlong(way, axes[i])) continue;
      SpaceWay found{};
      found[i] = dot(way, axes[i]) / dot(axes[i], axes[i]);
      return found;
    }
    return std::nullopt;
  }
  /// Of one that has got so much higher.
  SpaceWay ofRise(RealPoint way, double rise) const {
    SpaceWay found = onPlane(1, way - axes[1] * rise);
    found[1] = rise;
    return found;
  }
  /// What of it leads along one axis of a plane, as it is seen on the page.
  std::optional<RealPoint> partAlong(const Matrix& plane, RealPoint axis, RealPoint way,
                                     const std::optional<SpaceWay>& found) const {
    if (!found) return isAlong(way, axis) ? std::optional(way) : std::nullopt;
    for (std::size_t i = 0; i < 3; ++i)
      if (isAlong(axis, axes[i])) return axes[i] * (*found)[i];
    for (std::size_t out = 0; out < 3; ++out) {
      if (!document::isTurned(plane, planes[out])) continue;
      const SpaceWay along = onPlane(out, axis);
      return axis * std::inner_product(along.begin(), along.end(), found->begin(), 0.0);
    }
    // It belongs to another projection than the one in use.
    const auto [x, y] = axesOf(plane);
    const RealPoint across = isAlong(axis, x) ? y : x;
    return axis * (cross(way, across) / cross(axis, across));
  }
  /// Of a length on one of the planes, or on one that `planeOf` has made.
  std::optional<SpaceWay> ofLength(const DimensionRecipe& measured) const {
    const RealPoint way = RealPoint(measured.end) - measured.start;
    for (std::size_t out = 0; out < 3; ++out)
      if (document::isTurned(measured.plane, planes[out])) return onPlane(out, way);
    const auto [along, up] = axesOf(measured.plane);
    const RealPoint flat = measured.plane.inverted().mapVector(way);
    for (std::size_t out = 0; out < 3; ++out) {
      if (length(up - axes[out]) > 1e-6) continue;
      SpaceWay found = onPlane(out, along * flat.x);
      found[out] = flat.y;
      return found;
    }
    return std::nullopt;
  }
  /// What of a way leads out of a plane, as it is seen on the page.
  RealPoint outOf(const Matrix& plane, const SpaceWay& way) const {
    for (std::size_t out = 0; out < 3; ++out)
      if (document::isTurned(plane, planes[out])) return axes[out] * way[out];
    return {};
  }
  /// The one that holds a way, and an axis where none of the drawing's own does. Of those, the one
  /// that is seen most openly. The last one stays as long as it holds the way.
  Matrix planeOf(const SpaceWay& way, const Matrix& last) const {
    const auto holds = [&](std::size_t out) { return std::abs(way[out]) <= document::samePlace; };
    for (std::size_t out = 0; out < 3; ++out)
      if (holds(out) && document::isTurned(last, planes[out])) return planes[out];
    Matrix best;
    double widest = 0;
    for (std::size_t out = 0; out < 3; ++out) {
      if (holds(out)) return planes[out];
      const std::size_t first = (out + 1) % 3, second = (out + 2) % 3;
      const RealPoint along = (axes[first] * way[first] + axes[second] * way[second]) *
                              (1 / std::hypot(way[first], way[second]));
      const double width = std::abs(cross(along, axes[out]));
      if (width <= widest) continue;
      widest = width;
      best = {along.x, axes[out].x, 0, along.y, axes[out].y, 0};
    }
    return best;
  }

 private:
  std::array<Matrix, 3> planes;
  std::array<RealPoint, 3> axes;
};

/// Whether the user has led something straight up a slope, on the plane that stands at right angles
/// to it.
bool isLedUp(const document::Slope& slope, const Matrix& dragged) {
  const RealPoint across = slope.lies.mapVector({1, 0});
  return std::ranges::none_of(axesOf(dragged),
                              [&](RealPoint axis) { return isAlong(axis, across); });
}

/// How far an end has left the plane on which its part was scaled whole: the top of that lies lower
/// or higher then.
RealPoint wayOffPlane(const Draft& draft, const document::Link& tie, RealPoint last,
                      RealPoint place, const Matrix& plane) {
  const document::Version &before = draft.before(), &now = draft.version();
  const auto change = moveOfObject(draft, document::shapeOfBody(now, tie.node));
  const auto growth =
      change ? document::growthOnPlane(*change, now.data().drawingProfile, plane) : std::nullopt;
  if (!growth || std::abs(*growth - 1) < 1e-6) return {};
  const Node &was = *before.find(tie.node), &is = *now.find(tie.node);
  document::Standing standingBefore(before, plane), standing(now, plane);
  const double from =
      standingBefore.at(was, objectPoint(before, was, tie.point).value_or(last)).level;
  const double to = standing.at(is, objectPoint(now, is, tie.point).value_or(place)).level;
  return standing.way(to - from);
}

/// How far an end has moved. What lies on a slope stays there, whichever plane is in use. Where
/// nobody knows that, things tell it by how high they stand before and after.
std::optional<SpaceWay> moveOfEnd(const Space& space, const Draft& draft,
                                  const std::vector<document::Link>& ties, LinkRole end,
                                  DimensionRecipe before, DimensionRecipe now) {
  const RealPoint last(tiedPoint(before, end)), place(tiedPoint(now, end)), way = place - last;
  const std::optional<Matrix>& dragged = draft.planeOfMoves();
  const auto tie = std::ranges::find(ties, end, &document::Link::role);
  const Node* const was = tie == ties.end() ? nullptr : draft.before().find(tie->node);
  const Node* const is = was ? draft.find(tie->node) : nullptr;
  const auto moveOnPlane = [&] {
    const RealPoint off =
        is && dragged ? wayOffPlane(draft, *tie, last, place, *dragged) : RealPoint();
    auto found = space.ofMove(way - off, dragged);
    const auto out = space.ofMove(off, std::nullopt);
    for (std::size_t i = 0; found && out && i < 3; ++i) (*found)[i] += (*out)[i];
    return found;
  };
  // No slope leads along an axis.
  if (!is || space.ofMove(way, std::nullopt)) return moveOnPlane();
  const Matrix floor = draft.version().data().drawingProfile.matrixOf(EDrawingPlane::xz);
  document::Standing standingBefore(draft.before(), floor), standing(draft.version(), floor);
  if (dragged) {
    const auto& slope = standing.slopeUnder(*is);
    if (!slope || isLedUp(slope->slope, *dragged) || !standingBefore.slopeUnder(*was))
      return moveOnPlane();
  }
  const document::Height low = standingBefore.at(*was, last), high = standing.at(*is, place);
  // What stands on nothing else may have gone up, and so may a plate with its holes.
  const bool isKnown = low.base && high.base && low.base->id == high.base->id &&
                       high.base->id != document::shapeOfBody(draft.version(), is->id) &&
                       moveOfObject(draft, high.base->id) == Matrix();
  return isKnown ? std::optional(space.ofRise(way, high.level - low.level)) : std::nullopt;
}

/// How far a way leads aside from an axis, from 0 to 1. Rounding alone would tell none.
double spread(RealPoint axis, RealPoint way) {
  if (length(way) <= document::samePlace) return 1;
  return std::abs(cross(axis, way)) / (length(axis) * length(way));
}
/// What is measured on a plane that holds both can be read only from there on.
constexpr double readableSpread = 0.25;

/// The corners to which edges of its part lead from an end, and that lie as far along the axis.
/// From the middle of what is round they are its quarters, and from these it is that.
std::vector<document::SnapPoint> nextCorners(const document::Version& version, NodeId part,
                                             RealPoint end, RealPoint axis) {
  const Node& shape = *version.find(document::shapeOfBody(version, part));
  const Node* const body = document::bodyOf(version, shape);
  const RealPoint depth = wayToFarEnd(version, shape);
  const auto [x, y] = axesOf(shape.transformation);
  std::vector<NodeId> outlines{shape.id};
  if (body) std::ranges::copy(document::partsOf(version, body->id), std::back_inserter(outlines));
  std::vector<document::SnapPoint> corners;
  for (const NodeId id : outlines) {
    const Node& outline = *version.find(id);
    const auto middle = objectPoint(version, outline, document::snapIndex::centre);
    const bool isMiddle = middle && document::isSamePlace(*middle, end);
    for (const geometry::Segment& edge : sidesOf(outline)) {
      const bool isEnd = document::isSamePlace(edge.end, end);
      const bool begins = document::isSamePlace(edge.start, end);
      if (!isEnd && !begins && (edge.isLine || !isMiddle)) continue;
      const bool isQuarter = !edge.isLine && !isMiddle;
      const RealPoint next = isQuarter ? middle.value_or(end)
                             : isEnd   ? edge.start
                                       : edge.end,
                      way = next - end;
      // Where a corner was cut off, an edge may look as if it led into the depth.
      const bool isOfDepth =
          document::isSamePlace(way, depth) || document::isSamePlace(way, depth * -1);
      if (isAlong(way, axis) || (!isOfDepth && !isAlong(way, x) && !isAlong(way, y))) continue;
      findObjectPoints(
          version, outline,
          {document::SnapKind::node, document::SnapKind::quadrant, document::SnapKind::centre},
          next, document::samePlace,
          [&](const document::SnapPoint& corner) { corners.push_back(corner); });
    }
  }
  return corners;
}

/// Holds an end on the nearest other corner from which the `rest` of the way, beside the axis,
/// isn't seen in line with that; or else where it comes farthest out of that line. What it measures
/// is its own one still.
void goToNextCorner(const document::Version& version, RealPoint axis, RealPoint& rest,
                    std::vector<document::Link>& ties, DimensionRecipe& recipe) {
  const RealPoint last = rest;
  document::Link next;
  RealPoint place;
  std::pair best(-spread(axis, last), 0.0);
  for (const document::Link& tie : ties) {
    if (!version.find(tie.node)) continue;
    const RealPoint end(tiedPoint(recipe, tie.role));
    for (const document::SnapPoint& corner : nextCorners(version, tie.node, end, axis)) {
      const RealPoint way = corner.place - end;
      const RealPoint restThen = last + way * (tie.role == LinkRole::start ? -1 : 1);
      const std::pair there(-std::min(spread(axis, restThen), readableSpread), length(way));
      if (there >= best) continue;
      best = there;
      rest = restThen;
      next = tie.point == document::snapIndex::none
                 ? document::Link{tie.role, corner.object, corner.index}
                 : document::Link{tie.role, tie.node, tie.point, true};
      place = corner.place;
    }
  }
  if (rest == last) return;
  *std::ranges::find(ties, next.role, &document::Link::role) = next;
  tiedPoint(recipe, next.role) = rounded(place);
}

/// How lengths along an axis are measured on a plane that holds it.
struct PlaneOfAxis {
  Kind kind = Kind::horizontal;
  Matrix plane;
  RealPoint across;
};

/// On the plane that holds the `rest` of the way, too. None where that is seen from its edge.
std::optional<PlaneOfAxis> planeWith(RealPoint rest, RealPoint axis, RealPoint across,
                                     const DimensionRecipe& before,
                                     const CDrawingProfile& profile) {
  // However long it is, the figure would be another one if it strayed from that, and after many
  // small steps by more than can be overlooked.
  constexpr double rounding = 3;
  const auto isRestAlong = [&](RealPoint way) {
    return std::abs(cross(rest, way)) <= rounding * length(way);
  };
  for (const Matrix& plane : planesFrom(before.plane, profile)) {
    const auto [x, y] = axesOf(plane);
    if (isAlong(axis, x) && isRestAlong(y)) return PlaneOfAxis{Kind::horizontal, plane, y};
    if (isAlong(axis, y) && isRestAlong(x)) return PlaneOfAxis{Kind::vertical, plane, x};
  }
  constexpr double exactSpread = 0.01;
  if (spread(axis, rest) < exactSpread) return std::nullopt;
  const double side = cross(axis, rest) * cross(axis, across) < 0 ? -1 : 1;
  const RealPoint other = unitOrRight(rest) * (side * length(across));
  const bool isHorizontal = before.kind == Kind::horizontal;
  const RealPoint x = isHorizontal ? axis : other, y = isHorizontal ? other : axis;
  return PlaneOfAxis{before.kind, Matrix{x.x, y.x, 0, x.y, y.y, 0}, other};
}

/// The words stay as far from the middle of their line, along an axis, when it runs on another
/// plane.
void keepWordsInPlace(const DimensionRecipe& before, RealPoint acrossBefore, RealPoint axis,
                      RealPoint across, DimensionRecipe& recipe) {
  const auto aside = [&](const DimensionRecipe& each, RealPoint other) {
    const RealPoint way = RealPoint(each.text) - (RealPoint(each.start) + each.end) * 0.5;
    return cross(way, other) / cross(axis, other);
  };
  recipe.text = rounded(RealPoint(recipe.text) +
                        axis * (aside(before, acrossBefore) - aside(recipe, across)));
}

}  // namespace

void stayLevel(const Draft& draft, const DimensionRecipe& before, std::vector<document::Link>& ties,
               DimensionRecipe& recipe) {
  const Space space(draft.version().data().drawingProfile);
  if (before.kind == Kind::angular) {
    const DimensionRecipe now = recipe;
    for (document::Link& tie : ties) {
      const auto way = moveOfEnd(space, draft, ties, tie.role, before, now);
      const RealPoint out = way ? space.outOf(before.plane, *way) : RealPoint();
      if (document::isSamePlace(out, {})) continue;
      tiedPoint(recipe, tie.role) = rounded(RealPoint(tiedPoint(recipe, tie.role)) - out);
      tie.isApart = true;
    }
    return;
  }
  if (before.kind != Kind::slanted || std::ranges::none_of(ties, &document::Link::isApart)) return;
  const auto ofStart = moveOfEnd(space, draft, ties, LinkRole::start, before, recipe);
  const auto ofEnd = moveOfEnd(space, draft, ties, LinkRole::end, before, recipe);
  if (!ofStart || !ofEnd) return;
  const RealPoint further = space.outOf(before.plane, *ofEnd) - space.outOf(before.plane, *ofStart);
  const document::Link& led = *std::ranges::find_if(ties, &document::Link::isApart);
  tiedPoint(recipe, led.role) = rounded(RealPoint(tiedPoint(recipe, led.role)) +
                                        further * (led.role == LinkRole::start ? 1 : -1));
}

bool measureInSpace(const Draft& draft, const DimensionRecipe& before,
                    const std::vector<document::Link>& ties, DimensionRecipe& recipe) {
  if (before.kind != Kind::slanted || runsAlongAxes(before, before.plane)) return false;
  const Space space(draft.version().data().drawingProfile);
  auto way = space.ofLength(before);
  const auto ofStart = moveOfEnd(space, draft, ties, LinkRole::start, before, recipe);
  const auto ofEnd = moveOfEnd(space, draft, ties, LinkRole::end, before, recipe);
  if (!way || !ofStart || !ofEnd) return false;
  for (std::size_t i = 0; i < 3; ++i) (*way)[i] += (*ofEnd)[i] - (*ofStart)[i];
  const Matrix plane = space.planeOf(*way, before.plane);
  // It stays as it was turned there.
  if (!document::isTurned(before.plane, plane)) recipe.plane = plane;
  return true;
}

bool measureOnPlaneOfBoth(const Draft& draft, const DimensionRecipe& before,
                          const std::vector<document::Link>& ties, bool isPulled,
                          DimensionRecipe& recipe) {
  // A hole as far from one edge as from the other lies on an axis of another plane.
  if (before.kind == Kind::angular || !runsAlongAxes(before, before.plane)) return false;
  const RealPoint ofStart = RealPoint(recipe.start) - before.start;
  const RealPoint ofEnd = RealPoint(recipe.end) - before.end;
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  std::vector<Matrix> planes = planesFrom(before.plane, profile);
  // Where it was dragged aslant no other plane has both. An end is pulled over the face on which
  // all lies that is measured.
  const std::optional<Matrix> dragged =
      isPulled ? planeUnderAll(draft.version(), partsOf(ties)) : draft.planeOfMoves();
  if (dragged && !leadsAlong(ofEnd - ofStart, *dragged)) planes = {*dragged};
  const auto planeOf = [&](const std::vector<RealPoint>& ways) {
    return std::ranges::find_if(planes, [&](const Matrix& plane) {
      const auto leadsThere = [&](RealPoint way) { return leadsAlong(way, plane); };
      return runsAlongAxes(before, plane) &&
             (plane == dragged || std::ranges::all_of(ways, leadsThere));
    });
  };
  // Where one end went across and the other one up, both together look like a way along the third
  // axis.
  auto plane = planes.end();
  if (!document::isSamePlace(ofStart, ofEnd)) plane = planeOf({ofStart, ofEnd});
  if (plane == planes.end()) plane = planeOf({ofEnd - ofStart});
  if (plane == planes.end()) return false;
  recipe.kind = kindOn(*plane, before);
  recipe.plane = *plane;
  return true;
}

bool measureAlongAxis(const Draft& draft, const DimensionRecipe& before,
                      std::vector<document::Link>& ties, DimensionRecipe& recipe) {
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  auto [axis, across] = axesOf(before.plane);
  if (before.kind == Kind::vertical) std::swap(axis, across);
  const Space space(profile);
  const auto partOf = [&](LinkRole end, RealPoint way) {
    return space.partAlong(before.plane, axis, way,
                           moveOfEnd(space, draft, ties, end, before, recipe));
  };
  const RealPoint was = RealPoint(before.end) - before.start,
                  is = RealPoint(recipe.end) - recipe.start;
  // Where one end went across and the other one up, both together look like a way along the third
  // axis.
  const auto ofStart = partOf(LinkRole::start, RealPoint(recipe.start) - before.start);
  const auto ofEnd = partOf(LinkRole::end, RealPoint(recipe.end) - before.end);
  const auto further = ofStart && ofEnd
                           ? std::optional(*ofEnd - *ofStart)
                           : space.partAlong(before.plane, axis, is - was,
                                             space.ofMove(is - was, draft.planeOfMoves()));
  if (!further) return false;
  RealPoint rest = is - axis * (cross(was, across) / cross(axis, across)) - *further;
  if (spread(axis, rest) < readableSpread)
    goToNextCorner(draft.version(), axis, rest, ties, recipe);
  auto there = planeWith(rest, axis, across, before, profile);
  if (!there) {
    // Where a part stood there is no other corner: that place stays on the ground.
    DimensionRecipe last = before;
    for (const document::Link& tie : ties) {
      if (tie.isOnPoint()) continue;
      const RealPoint way = RealPoint(tiedPoint(recipe, tie.role)) - tiedPoint(last, tie.role);
      const RealPoint aside = way - partOf(tie.role, way).value_or(way);
      tiedPoint(recipe, tie.role) = rounded(RealPoint(tiedPoint(recipe, tie.role)) - aside);
      rest = rest + aside * (tie.role == LinkRole::start ? 1 : -1);
    }
    there = planeWith(rest, axis, across, before, profile);
  }
  if (!there) return false;
  recipe.kind = there->kind;
  recipe.plane = there->plane;
  keepWordsInPlace(before, across, axis, there->across, recipe);
  return true;
}

}  // namespace tools
