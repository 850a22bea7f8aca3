#include "tools/dimension/LeftPlane.h"

#include <numeric>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/Standing.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/SnapPoint.h"
#include "tools/base/HeldPoints.h"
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

namespace {

std::array<RealPoint, 2> axesOf(const Matrix& plane) {
  return {plane.mapVector({1, 0}), plane.mapVector({0, 1})};
}

/// How far something leads across, up and to the viewer.
using SpaceWay = std::array<double, 3>;

double dot(const SpaceWay& way, const SpaceWay& other) {
  return std::inner_product(way.begin(), way.end(), other.begin(), 0.0);
}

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
  /// Where the axes of a plane lead, of which each is 1 long: on one of the drawing's planes, or on
  /// two of them, as those of a front that was turned on the floor. None for other projections.
  std::optional<std::array<SpaceWay, 2>> axesInSpace(const Matrix& plane) const {
    const auto [x, y] = axesOf(plane);
    const auto is = [](double value, double wanted) { return std::abs(value - wanted) < 1e-4; };
    for (std::size_t further = 0; further < 3; ++further)
      for (std::size_t out = 0; out < 3; ++out) {
        const SpaceWay across = onPlane(out, x), up = onPlane((out + further) % 3, y);
        if (is(dot(across, across), 1) && is(dot(up, up), 1) && is(dot(across, up), 0))
          return std::array{across, up};
      }
    return std::nullopt;
  }
  std::optional<SpaceWay> ofLength(const DimensionRecipe& measured) const {
    const auto plane = axesInSpace(measured.plane);
    if (!plane) return std::nullopt;
    const RealPoint way =
        measured.plane.inverted().mapVector(RealPoint(measured.end) - measured.start);
    const auto& [across, up] = *plane;
    SpaceWay found;
    for (std::size_t i = 0; i < 3; ++i) found[i] = across[i] * way.x + up[i] * way.y;
    return found;
  }
  /// What of a way leads out of a plane, as it is seen on the page.
  std::optional<RealPoint> outOf(const Matrix& plane, const SpaceWay& way) const {
    const auto there = axesInSpace(plane);
    if (!there) return std::nullopt;
    const RealPoint seen = axes[0] * way[0] + axes[1] * way[1] + axes[2] * way[2];
    return seen - plane.mapVector(RealPoint{dot((*there)[0], way), dot((*there)[1], way)});
  }
  /// The one that holds a way, and an axis where none of the drawing's own does. Of those, the one
  /// that is seen most openly. The last one stays, also turned, as long as it holds the way.
  Matrix planeOf(const SpaceWay& way, const Matrix& last) const {
    const auto holds = [&](std::size_t out) { return std::abs(way[out]) <= document::samePlace; };
    for (std::size_t out = 0; out < 3; ++out)
      if (holds(out) && document::isTurned(last, planes[out])) return last;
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
  const auto standingBefore = standingOn(before, plane), standing = standingOn(now, plane);
  const double from =
      standingBefore->at(was, objectPoint(before, was, tie.point).value_or(last)).level;
  const double to = standing->at(is, objectPoint(now, is, tie.point).value_or(place)).level;
  return standing->way(to - from);
}

/// How the body of a part has led before and leads now, if only its depth was changed. Nowhere
/// where there is none, or where its shape was changed with it, as by mirroring all on the page.
std::pair<RealPoint, RealPoint> waysOfBody(const Draft& draft, NodeId part) {
  const Node *const was = draft.before().find(part), *const is = draft.find(part);
  if (!was || !is || hasChanged(draft, document::shapeOfBody(draft.version(), part))) return {};
  return {wayToFarEnd(draft.before(), shapeOfBody(draft.before(), *was)),
          wayToFarEnd(draft.version(), shapeOfBody(draft.version(), *is))};
}

/// Where the body led first of which the depth is set across and up, one after the other: `between`
/// the two it leads along no axis, and then along its own one again. None for other changes.
std::optional<RealPoint> wayOnAxis(const CDrawingProfile& profile, RealPoint between,
                                   RealPoint own) {
  const auto isOnAxis = [&](RealPoint way) {
    return std::ranges::any_of(profile.axes(), [&](RealPoint axis) { return isAlong(way, axis); });
  };
  const bool isSameAcross = between.x == own.x, isSameUp = between.y == own.y;
  if (isSameAcross == isSameUp || !isOnAxis(own) || isOnAxis(between)) return std::nullopt;
  return own * (isSameAcross ? between.y / own.y : between.x / own.x);
}

/// How far an end has moved. What lies on a slope stays there, whichever plane is in use. Where
/// nobody knows that, things tell it by how high they stand before and after.
std::optional<SpaceWay> moveOfEnd(const Space& space, const Draft& draft,
                                  const std::vector<document::Link>& ties, LinkRole end,
                                  DimensionRecipe before, DimensionRecipe now) {
  const RealPoint last(tiedPoint(before, end)), place(tiedPoint(now, end)), way = place - last;
  const auto tie = std::ranges::find(ties, end, &document::Link::role);
  const Node* const was = tie == ties.end() ? nullptr : draft.before().find(tie->node);
  const Node* const is = was ? draft.find(tie->node) : nullptr;
  std::optional<Matrix> dragged = draft.planeOfMoves();
  // Flat parts stay on the page where they are measured there, and only bodies are pulled out.
  if (!dragged && is && document::isTurned(before.plane, {}) && !bodyOf(draft.version(), *is))
    dragged = draft.version().data().drawingProfile.matrixOf(EDrawingPlane::xy);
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
  const auto standingBefore = standingOn(draft.before(), floor),
             standing = standingOn(draft.version(), floor);
  if (dragged && !standing->slopeUnder(*is)) return moveOnPlane();
  const document::Height low = standingBefore->at(*was, last), high = standing->at(*is, place);
  // What stands on nothing else may have gone up, and so may a plate with its holes.
  const bool isKnown = low.base && high.base && low.base->id == high.base->id &&
                       moveOfObject(draft, high.base->id) == Matrix();
  return isKnown ? std::optional(space.ofRise(way, high.level - low.level)) : std::nullopt;
}

/// What holds an end that is led away from a round corner or an edge: the sides of a body have no
/// point there, but one of its ends runs there.
document::Link onEndOfBody(const document::Version& version, const document::Link& tie,
                           Point place) {
  using document::snapIndex::none;
  const Node* const piece = tie.point == none ? version.find(tie.node) : nullptr;
  if (!piece) return tie;
  const Node& shape = shapeOfBody(version, *piece);
  const Node* const body = bodyOf(version, shape);
  const Node* const lid = body ? lidOf(version, *body) : nullptr;
  for (const Node* const part : {lid, &shape})
    if (const End corner = part ? endOn(version, *part, {place}) : End(); corner.point != none)
      return {tie.role, part->id, corner.point};
  const auto depth = partOfDepth(version, *piece, RealPoint(place));
  const Node* const end = depth == 0 ? &shape : depth == 1 ? lid : nullptr;
  return end ? document::Link{tie.role, end->id} : tie;
}

}  // namespace

bool isDepthHalfSet(const Draft& draft, const std::vector<document::Link>& ties) {
  return std::ranges::any_of(ties, [&](const document::Link& tie) {
    const auto [before, now] = waysOfBody(draft, tie.node);
    return wayOnAxis(draft.version().data().drawingProfile, now, before).has_value();
  });
}

DimensionRecipe beforeDepthWasSet(const Draft& draft, const std::vector<document::Link>& ties,
                                  DimensionRecipe last, DimensionRecipe now) {
  for (const document::Link& tie : ties) {
    const auto [between, own] = waysOfBody(draft, tie.node);
    const auto first = wayOnAxis(draft.version().data().drawingProfile, between, own);
    if (!first) continue;
    Point& end = tiedPoint(last, tie.role);
    const RealPoint way = RealPoint(tiedPoint(now, tie.role)) - end, step = own - between;
    // An end at the face has stayed.
    end = rounded(end - (between - *first) * (dot(way, step) / dot(step, step)));
  }
  return last;
}

bool stayLevel(const Draft& draft, const DimensionRecipe& before, std::vector<document::Link>& ties,
               DimensionRecipe& recipe) {
  const Space space(draft.version().data().drawingProfile);
  const DimensionRecipe now = recipe;
  const auto outOf = [&](LinkRole end) {
    const auto way = moveOfEnd(space, draft, ties, end, before, now);
    return way ? space.outOf(before.plane, *way) : std::nullopt;
  };
  const auto lead = [&](document::Link& tie, RealPoint way) {
    if (!tie.isApart && document::isSamePlace(way, {})) return;
    if (!tie.isApart) tie = onEndOfBody(draft.version(), tie, tiedPoint(recipe, tie.role));
    leadAway(tie, recipe, tiedPoint(recipe, tie.role) + way);
  };
  if (before.kind == Kind::angular) {
    for (const LinkRole end : {LinkRole::start, LinkRole::end, LinkRole::vertex}) {
      const RealPoint back = outOf(end).value_or(RealPoint()) * -1;
      const auto tie = std::ranges::find(ties, end, &document::Link::role);
      // In the air it has gone along with the corner.
      if (tie != ties.end())
        lead(*tie, back);
      else
        tiedPoint(recipe, end) = rounded(tiedPoint(recipe, end) + back);
    }
    return false;
  }
  auto led = std::ranges::find_if(ties, &document::Link::isApart);
  if (before.kind == Kind::slanted && led == ties.end()) return false;
  const auto ofStart = outOf(LinkRole::start), ofEnd = outOf(LinkRole::end);
  if (!ofStart || !ofEnd) return false;
  if (led == ties.end())
    led =
        std::ranges::find(ties, document::isSamePlace(*ofEnd, {}) ? LinkRole::start : LinkRole::end,
                          &document::Link::role);
  if (led != ties.end()) lead(*led, (*ofEnd - *ofStart) * (led->role == LinkRole::start ? 1 : -1));
  return true;
}

bool measureInSpace(const Draft& draft, const DimensionRecipe& before,
                    const std::vector<document::Link>& ties, DimensionRecipe& recipe) {
  if (before.kind != Kind::slanted) return false;
  const Space space(draft.version().data().drawingProfile);
  auto way = space.ofLength(before);
  const auto ofStart = moveOfEnd(space, draft, ties, LinkRole::start, before, recipe);
  const auto ofEnd = moveOfEnd(space, draft, ties, LinkRole::end, before, recipe);
  if (!way || !ofStart || !ofEnd) return false;
  for (std::size_t i = 0; i < 3; ++i) (*way)[i] += (*ofEnd)[i] - (*ofStart)[i];
  recipe.plane = space.planeOf(*way, before.plane);
  return true;
}

Matrix planeHolding(const CDrawingProfile& profile, std::size_t axis, RealPoint along,
                    RealPoint aside, const Matrix& last) {
  const Space space(profile);
  SpaceWay way = space.onPlane(axis, aside);
  way[axis] = dot(along, profile.axes()[axis]) / dot(profile.axes()[axis], profile.axes()[axis]);
  return space.planeOf(way, last);
}

}  // namespace tools
