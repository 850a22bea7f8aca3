#include "tools/base/ExactEnds.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <ranges>

#include "application/CZozivorView.h"
#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/SharedPlane.h"
#include "document/Standing.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/Rims.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "tools/base/CoveredCorners.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/MeasuredParts.h"
#include "tools/base/RoundBodies.h"

namespace tools {

namespace {

using Kind = document::DimensionRecipe::Kind;

/// Points of a small round corner so near to the edge of a body can't be told from this, in pixels.
constexpr double besideEdge = 5;

/// A place on a side is meant to be the foot of a perpendicular when that is so near, in pixels.
/// The other end may lie in a corner that far from where the hand has clicked.
constexpr double besideFoot = 15;

/// The shape of the body on which an end holds, or the flat part itself.
const document::Node& shapeOf(const document::Version& version, const End& end) {
  return document::shapeOfBody(version, *version.find(end.object));
}

/// The side of a part that runs through a place.
struct SideAt {
  const document::Node* part;
  geometry::Segment side;
};

/// None where sides cross or meet: that is a place of its own.
std::vector<SideAt> sidesAt(const document::Version& version, Point place) {
  std::vector<SideAt> sides;
  for (const document::Node* const part : partsAt(version, place)) {
    for (const geometry::Segment& side : sidesOf(*part)) {
      if (!side.hull().grown(document::samePlace).contains(RealPoint(place))) continue;
      const auto on = side.nearest(RealPoint(place));
      if (length(on.point - RealPoint(place)) > document::samePlace) continue;
      const RealPoint way = side.tangent(on.t);
      if (!sides.empty()) {
        const geometry::Segment& other = sides.front().side;
        const RealPoint along = other.tangent(other.nearest(RealPoint(place)).t);
        if (std::abs(cross(way, along)) > 0.01 * length(way) * length(along)) return {};
      }
      sides.push_back({part, side});
    }
  }
  return sides;
}

/// The circle on the measured plane along whose arc an end lies. Where that ends is a place of its
/// own, and so is the centre of a hole on a pitch circle.
std::optional<document::Rim> circleAt(const document::Version& version, const End& end,
                                      const Matrix& measure) {
  for (const auto& [part, side] : sidesAt(version, end.place)) {
    if (part->id != end.object) continue;
    const auto rim = document::rimOf(side);
    if (rim && rim->isCircleIn(measure)) return rim;
  }
  return std::nullopt;
}

/// The place on a side at which the hand pointed, also where that has led it to a corner in reach.
/// Between two sides the other end is laid on its own.
std::optional<Point> placeOnSide(const document::Version& version, const End& end,
                                 const End& other) {
  using document::snapIndex::none;
  if (!end.isTiedIn(version) || end.pointApart.value_or(none) != none) return std::nullopt;
  if (end.point == none) return end.place;
  const document::Node& part = *version.find(end.object);
  if (end.point < 0 || other.point == none || !end.pointed || !part.path) return std::nullopt;
  const double toCorner = length(RealPoint(*end.pointed) - end.place);
  const auto side =
      geometry::nearestPlace(*part.path, *end.pointed, toCorner / 2, part.transformation);
  return side ? std::optional(rounded(side->point)) : std::nullopt;
}

/// Who clicks two places across the middle of a circle means its diameter. Hands miss that by some
/// pixels, and a hole of 11 mm would read 10.95. On a turned plate it has its nodes elsewhere, too.
void layAcrossCircle(const document::Version& version, const document::DimensionRecipe& dimension,
                     std::span<End> ends, double within) {
  const RealPoint start(ends.front().place), end(ends.back().place);
  const Matrix measure = *wayOf(dimension);
  const double ahead = measure.mapVector(end - start).x < 0 ? -1 : 1;
  const RealPoint way = measure.inverted().mapVector(RealPoint{ahead, 0});
  double least = within;
  for (const document::Node* const from : partsAt(version, ends.front().place)) {
    const auto rim = document::rimAt(*from, start);
    if (!rim) continue;
    const RealPoint first = rim->towards(way * -1), last = rim->towards(way);
    const double distance = std::max(length(first - start), length(last - end));
    if (distance >= least) continue;
    for (const document::Node* const to : partsAt(version, ends.back().place)) {
      const auto other = document::rimAt(*to, end);
      if (!other || !document::isSamePlace(other->towards(way), last)) continue;
      const End near = endOn(version, *from, {rounded(first)});
      const End far = endOn(version, *to, {rounded(last)});
      if (!near.isTied() || !far.isTied()) continue;
      ends.front() = near;
      ends.back() = far;
      least = distance;
      break;
    }
  }
}

/// Who measures along an axis and clicks right beside the place where an arc reaches farthest means
/// that. Circles have a node there, but not the round ends of a tilted lever: 31 mm would
/// read 30.7.
void layOnOutermost(const document::Version& version, const document::DimensionRecipe& dimension,
                    std::span<End> ends, double within) {
  const Matrix measure = *wayOf(dimension);
  const RealPoint way = measure.inverted().mapVector(RealPoint{1, 0});
  for (End& end : ends) {
    const auto circle = circleAt(version, end, measure);
    if (!circle) continue;
    for (const RealPoint outermost : {circle->towards(way), circle->towards(way * -1)}) {
      const double distance = length(outermost - RealPoint(end.place));
      const double radius = length(outermost - circle->middle);
      // Nodes lie there more exactly than an arc tells, and beside a small one the end of its other
      // axis can be meant.
      if (distance < radius / 500 || distance >= std::min(within, radius / 2)) continue;
      const End there = endOn(version, *version.find(end.object), {rounded(outermost)});
      if (there.isTied()) end = there;
      break;
    }
  }
}

/// Who clicks on a round corner and in its middle means its radius, which ends on the arc and not
/// where the sides would meet, also if a hole lies in the middle. No if they lie elsewhere.
bool layOnArcOfCorner(const document::Version& version, std::span<End> ends) {
  for (const auto& [end, other] :
       {std::pair(&ends.front(), &ends.back()), std::pair(&ends.back(), &ends.front())}) {
    // Nodes are no middles.
    if (end->point > document::snapIndex::centre || !end->isTiedIn(version) ||
        !other->isTiedIn(version))
      continue;
    for (const document::NodeId id : {end->object, other->object}) {
      const document::Node& part = *version.find(id);
      const auto corner = document::roundCornerAt(part, RealPoint(other->place));
      const auto rim = corner ? document::rimOf(corner->arc) : std::nullopt;
      if (!rim || !document::isSamePlace(rim->middle, RealPoint(end->place))) continue;
      if (document::isSamePlace(corner->point.place, RealPoint(other->place)))
        *other = endOn(version, part, {rounded(rim->towards(corner->point.place - rim->middle))});
      return true;
    }
  }
  return false;
}

/// Who ends on a side right beside the place that is nearest to the other end means how far this
/// lies from it: a slot of 12 mm would read 12.05. `plane` is the one on which he measures. The
/// last end lies so much `higher` than the first one, as it is seen: between holes in two tops
/// 45 mm would read 47.6.
void layAtRightAngles(const document::Version& version, const Matrix& plane, std::span<End> ends,
                      double within, RealPoint higher) {
  const Matrix flat = plane.inverted();
  for (const auto& [end, other] :
       {std::pair(&ends.back(), &ends.front()), std::pair(&ends.front(), &ends.back())}) {
    const std::optional<Point> place = placeOnSide(version, *end, *other);
    if (!place) continue;
    const RealPoint there = other->place + higher * (end == &ends.back() ? 1 : -1);
    End meant;
    // What lies beyond the corner isn't nearer than that.
    double least = place == end->place ? within : length(RealPoint(end->place) - *place);
    for (const auto& [part, side] : sidesAt(version, *place)) {
      for (const double t : side.mapped(flat).feet(flat.map(there))) {
        const Point foot = rounded(side.at(t));
        const double distance = length(RealPoint(foot) - *place);
        if (distance >= least || document::isSamePlace(RealPoint(foot), there)) continue;
        // Where it lies there already, it goes on holding its own part.
        meant = document::isSamePlace(RealPoint(foot), RealPoint(end->place))
                    ? *end
                    : endOn(version, *part, {foot});
        least = distance;
      }
    }
    if (meant.isTied()) {
      meant.isFoot = end->isFoot;
      meant.pointApart = end->pointApart;
      meant.away = end->away;
      *end = meant;
      return;
    }
  }
}

/// Who measures from the middle of a side to another part means the side: the end isn't tied to the
/// middle, which goes elsewhere when the part grows.
void holdOnSides(const document::Version& version, std::span<End> ends) {
  for (const auto& [end, other] :
       {std::pair(&ends.back(), &ends.front()), std::pair(&ends.front(), &ends.back())}) {
    const document::Node* const part = version.find(end->object);
    const bool isMiddle = end->point <= document::snapIndex::firstSide;
    if (!isMiddle || !part || !part->path || !geometry::hasClosedSubpath(*part->path) ||
        end->object == other->object)
      continue;
    end->point = document::snapIndex::none;
    return;
  }
}

/// Where a place lies on what was made from a shape, and on what that stands, down to the ground.
std::vector<document::Height> facesUnder(document::Standing& standing, const document::Node& shape,
                                         document::Height place) {
  std::vector<document::Height> faces{{place.level, place.hanging, &shape}, standing.below(shape)};
  while (faces.back().carrier) faces.push_back(standing.below(*faces.back().carrier));
  return faces;
}

/// How high the highest face lies on which both stand.
std::optional<double> groundOfBoth(const std::vector<document::Height>& one,
                                   const std::vector<document::Height>& other) {
  for (const document::Height& face : one)
    for (const document::Height& its : other)
      if (face.carrier == its.carrier && std::abs(face.level - its.level) < document::sameHeight)
        return face.level;
  return std::nullopt;
}

/// How far out of the measured plane both ends lie, and how far out both can be laid.
struct Levels {
  double first = 0, last = 0, common = 0;
};

/// Whether two parts are seen as copies in a row along what is measured.
bool areInRow(const document::Version& version, const document::DimensionRecipe& dimension,
              const document::Node& part, const document::Node& other) {
  const Rect one = boxWithBody(version, part), next = boxWithBody(version, other);
  const auto isAlongAxis = [&](Kind across, RealPoint axis) {
    return dimension.kind != across &&
           isAlong(next.centre() - one.centre(), dimension.plane.mapVector(axis));
  };
  return document::areAsLarge(one, next) &&
         (isAlongAxis(Kind::vertical, {1, 0}) || isAlongAxis(Kind::horizontal, {0, 1}));
}

/// Whether a part stands right in the middle of its carrier, as a column on its base plate: so it
/// wasn't lifted off a bolt that is seen below it.
bool standsInMiddle(document::Standing& onFloor, const document::Node& part) {
  const document::Height foot = onFloor.below(part);
  if (!foot.carrier) return false;
  const auto middleAt = [&](const document::Node& shape, double higher) {
    return document::middleOf(onFloor.ground().boxAround(onFloor.built(shape).foot(), higher));
  };
  return document::isSamePlace(
      middleAt(part, 0), middleAt(*foot.carrier, foot.level - onFloor.below(*foot.carrier).level));
}

/// Whether a part may have been pulled along a way out of another one or off that, as a shaft out
/// of its bore or a cover off a housing that is as deep: both are seen in one row, but wouldn't
/// stand in one.
bool mayBePulledOut(const document::Version& version, document::Standing& standing,
                    document::Standing& onFloor, const document::Node& part,
                    const document::Node& other, RealPoint way) {
  const RealPoint row = boxWithBody(version, other).centre() - boxWithBody(version, part).centre();
  const auto middleOf = [&](const document::Node& shape) {
    return onFloor.below(shape).level + onFloor.built(shape).height() / 2;
  };
  const auto depthOf = [&](const document::Node& shape) { return standing.built(shape).height(); };
  return isAlong(row, way) && std::abs(middleOf(part) - middleOf(other)) > document::sameHeight &&
         (document::rimAround(part) || document::rimAround(other) ||
          std::abs(depthOf(part) - depthOf(other)) < document::sameHeight);
}

/// That on which something flat lies, as the hatching of a cut face.
const document::Node& bodyUnder(const document::Version& version, document::Standing& standing,
                                const End& end) {
  const document::Node& shape = shapeOf(version, end);
  const document::Node* const carrier =
      bodyOf(version, shape) ? nullptr : standing.below(shape).carrier;
  return carrier ? *carrier : shape;
}

/// Whether sides run along more than a half of a circle, unlike those of a slot.
bool showMostOf(const document::Rim& rim, const std::vector<geometry::Segment>& sides) {
  const Matrix toCircle =
      Matrix{rim.first.x, rim.last.x, rim.middle.x, rim.first.y, rim.last.y, rim.middle.y}
          .inverted();
  double turn = 0;
  for (const geometry::Segment& side : sides) {
    constexpr double round = 0.01;
    const std::array places{toCircle.map(side.start), toCircle.map(side.at(0.5)),
                            toCircle.map(side.end)};
    if (side.isLine || std::ranges::any_of(places, [](RealPoint place) {
          return std::abs(length(place) - 1) > round;
        }))
      continue;
    for (const int i : {0, 1})
      turn += std::atan2(std::abs(cross(places[i], places[i + 1])), dot(places[i], places[i + 1]));
  }
  return turn > 1.05 * std::numbers::pi;
}

/// About which a part is round, but for a flat or a keyway, or has its bores. Perforated sheets
/// have too many.
std::vector<document::Rim> axesOf(const document::Node& outline) {
  constexpr std::size_t most = 2000;
  if (const auto rim = document::rimAround(outline)) return {*rim};
  std::vector<document::Rim> axes;
  if (!outline.path || outline.path->points.size() > most) return axes;
  const std::vector<geometry::Segment> sides = sidesOf(outline);
  for (const geometry::Segment& side : sides) {
    const auto rim = document::rimOf(side);
    const auto isSame = [&](const document::Rim& other) {
      return document::isSamePlace(rim->middle, other.middle);
    };
    if (rim && rim->hasMiddle && std::ranges::none_of(axes, isSame) && showMostOf(*rim, sides))
      axes.push_back(*rim);
  }
  return axes;
}

/// Of two parts that are round about one axis, as the pieces of a shaft, the flanges on that, or a
/// piston and its cylinder that is cut open: however thick each is, they are as high as each other.
/// None where it leads out of the measured plane.
std::optional<std::pair<document::Rim, document::Rim>> roundAboutOne(
    const document::Version& version, document::Standing& standing, const document::Node& part,
    const document::Node& other) {
  const RealPoint axis = wayToFarEnd(version, part);
  if (isAlong(axis, standing.way(1)) || !isAlong(wayToFarEnd(version, other), axis))
    return std::nullopt;
  const document::BuiltBody &own = standing.built(part), &its = standing.built(other);
  if (!own.hasFront() || !its.hasFront()) return std::nullopt;
  for (const document::Rim& rim : axesOf(own.end()))
    for (const document::Rim& next : axesOf(its.end()))
      if (std::abs(cross(next.middle - rim.middle, axis)) <= document::sameHeight * length(axis))
        return std::pair(rim, next);
  return std::nullopt;
}

/// Above the axis that both have when they were pulled apart: none of them tells by itself how high
/// that lies. Upright ones may as well stand beside each other, seen in line.
std::optional<Levels> levelsFromAxis(const document::Version& version, document::Standing& standing,
                                     const End& first, const End& last) {
  const document::Node &part = bodyUnder(version, standing, first),
                       &other = bodyUnder(version, standing, last);
  if (isAlong(wayToFarEnd(version, part), version.data().drawingProfile.axes()[1]))
    return std::nullopt;
  const auto rims = roundAboutOne(version, standing, part, other);
  if (!rims) return std::nullopt;
  const auto levelOf = [&](const End& end, const document::Node& body, const document::Rim& rim) {
    // From where a part is seen to end it was led to a place level with its axis.
    if (end.isFoot) return 0.0;
    return standing.at(*version.find(end.object), RealPoint(end.place)).level -
           standing.below(body).level - standing.built(body).levelOfAxis(rim);
  };
  return Levels{levelOf(first, part, rims->first), levelOf(last, other, rims->second), 0};
}

/// What stands on a face and sticks out of that, as a lamp on its door, is seen beside its place
/// there: 15 mm from the edge of the door it would be 9 mm away. Who measures on the plane of the
/// face means where things stand. None where both aren't known to stand on the same.
std::optional<Levels> levelsOnFace(const document::Version& version,
                                   const document::DimensionRecipe& dimension,
                                   document::Standing& standing, const End& first,
                                   const End& last) {
  const auto placeOf = [&](const End& end) {
    return standing.at(*version.find(end.object), RealPoint(end.place));
  };
  const document::Height high = placeOf(first), highOther = placeOf(last);
  if (high.hanging != highOther.hanging) return std::nullopt;
  const document::Node &part = shapeOf(version, first), &other = shapeOf(version, last);
  // Screws that hover above a lid are as high as each other, also if only one is seen over that.
  const double foot = standing.below(part).level, footOfOther = standing.below(other).level;
  if (foot != footOfOther && areInRow(version, dimension, part, other))
    return Levels{high.level - foot, highOther.level - footOfOther, 0};
  const std::optional<double> ground =
      groundOfBoth(facesUnder(standing, part, high), facesUnder(standing, other, highOther));
  if (!ground) return std::nullopt;
  return Levels{high.level, highOther.level, *ground};
}

/// What is known to lie higher above another plane, by `least` or more, tells by that how deep it
/// lies: both are measured at the nearer end.
std::optional<Levels> levelsAbove(document::Standing& other, const document::Version& version,
                                  const document::Standing& standing, const End& first,
                                  const End& last, double least = 0) {
  const RealPoint start(first.place), end(last.place);
  const auto rise = other.rise(*version.find(first.object), start, *version.find(last.object), end);
  if (!rise || std::abs(*rise) < least) return std::nullopt;
  const double nearer = standing.rise(end - start, other, *rise);
  return Levels{0, nearer, std::max(0.0, nearer)};
}

/// From the rim of a jug to the knob on its lid, which lies deeper, 85 mm would read 100, and from
/// the front edge of a base to a motor on it 15 mm would read 35. What surely stands on one base
/// tells by its height how deep it lies: both are measured at the nearer end.
std::optional<Levels> levelsByHeight(const document::Version& version,
                                     const document::DimensionRecipe& dimension,
                                     document::Standing& standing, const End& first,
                                     const End& last) {
  const Matrix floor = version.data().drawingProfile.matrixOf(EDrawingPlane::xz);
  const auto onFloor = document::standingOn(version, floor);
  const RealPoint right = dimension.plane.mapVector({1, 0}), up = dimension.plane.mapVector({0, 1}),
                  way = RealPoint(last.place) - first.place;
  const bool isHeight = dimension.kind == Kind::vertical;
  if ((!isHeight && dimension.kind != Kind::horizontal) || !isAlong(up, onFloor->way(1)))
    return std::nullopt;
  const document::Node &part = bodyUnder(version, standing, first),
                       &other = bodyUnder(version, standing, last);
  if (!isHeight && mayBePulledOut(version, standing, *onFloor, part, other, right) &&
      !onFloor->areStacked(part, other))
    return std::nullopt;
  const bool isInLine = isAlong(way, up) || roundAboutOne(version, standing, part, other);
  const auto& [lower, upper] = dot(way, up) > 0 ? std::tie(part, other) : std::tie(other, part);
  if (isInLine && onFloor->mayHoverAbove(upper, lower) && !onFloor->areStacked(part, other) &&
      !standsInMiddle(*onFloor, upper))
    return std::nullopt;
  // Right above the other end nobody measures a height of nothing: that hovers there.
  const double least = isHeight && isAlong(way, up) ? document::sameHeight : 0;
  return levelsAbove(*onFloor, version, standing, first, last, least);
}

/// Of a body the face from which it was made is measured, whichever plane is in use, if it tells
/// its own: whether both ends lie there, or on its lid. On flat parts they always do.
bool lieOnOneFace(const document::Version& version, const End& first, const End& last) {
  const document::NodeId id = document::shapeOfBody(version, first.object);
  if (document::shapeOfBody(version, last.object) != id) return false;
  const document::Node* const shape = version.find(id);
  if (!shape || !bodyOf(version, *shape)) return true;
  const auto areOnEnd = [&](RealPoint way) {
    return runsThrough(*shape, first.place - way) && runsThrough(*shape, last.place - way);
  };
  return ownPlaneOf(*shape, version.data().drawingProfile) &&
         (areOnEnd({}) || areOnEnd(wayToFarEnd(version, *shape)));
}

/// What hangs on a wall tells by it how deep it lies, whichever plane is in use. Where all of it
/// `mayStand` on a floor that nobody drew, only a sheet without any thickness surely is a wall.
std::optional<Levels> levelsByDepth(const document::Version& version,
                                    const document::DimensionRecipe& dimension,
                                    document::Standing& standing, const End& first, const End& last,
                                    bool mayStand) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Matrix front = profile.matrixOf(EDrawingPlane::xy);
  const auto isOnSheet = [&](const End& end) {
    return !bodyOf(version, *version.find(end.object));
  };
  const auto onWall = document::standingOn(version, front, isOnSheet(first) || isOnSheet(last));
  const RealPoint right = dimension.plane.mapVector({1, 0}), up = dimension.plane.mapVector({0, 1}),
                  deep = onWall->way(1);
  if (!isAlong(right, deep) && !isAlong(up, deep)) return std::nullopt;
  const document::Node* const wall =
      onWall->at(*version.find(first.object), RealPoint(first.place)).base;
  if (!wall || !document::surelyLiesOn(front, *wall, profile) ||
      (mayStand && bodyOf(version, *wall)))
    return std::nullopt;
  return levelsAbove(*onWall, version, standing, first, last);
}

/// None where the ends are measured as they are seen.
std::optional<Levels> levelsOf(const document::Version& version,
                               const document::DimensionRecipe& dimension,
                               document::Standing& standing, const End& first, const End& last) {
  if (const auto onAxis = levelsFromAxis(version, standing, first, last)) return onAxis;
  const auto byHeight = levelsByHeight(version, dimension, standing, first, last);
  // The floor tells heights, and all else only where the measured face doesn't: that is asked first
  // by what was drawn there.
  const auto isOfFace = [&](const End& end) {
    return document::mayLieOn(dimension.plane, shapeOf(version, end),
                              version.data().drawingProfile);
  };
  // What was pulled up from one face surely lies there, and may only seem to stand beside others.
  const auto faceUnder = [&](const End& end) -> const document::Node* {
    const document::Node& shape = shapeOf(version, end);
    return standing.built(shape).wasDrawnByFoot() ? standing.below(shape).base : nullptr;
  };
  const document::Node* const face = faceUnder(first);
  const bool areOnFace = face && face == faceUnder(last);
  const bool areOfOthers = !isOfFace(first) && !isOfFace(last);
  if (byHeight && ((dimension.kind == Kind::vertical && !areOnFace) || areOfOthers))
    return byHeight;
  if (areOfOthers)
    if (const auto onSheet = levelsByDepth(version, dimension, standing, first, last, true))
      return onSheet;
  const auto onFace = levelsOnFace(version, dimension, standing, first, last);
  if (onFace || byHeight) return onFace ? onFace : byHeight;
  return levelsByDepth(version, dimension, standing, first, last, false);
}

/// How much higher than the first end the last one is seen above the measured plane.
RealPoint riseBetween(const document::Version& version, const document::DimensionRecipe& dimension,
                      const End& first, const End& last) {
  if (!first.isTiedIn(version) || !last.isTiedIn(version) || lieOnOneFace(version, first, last))
    return {};
  const auto standing = document::standingOn(version, dimension.plane);
  if (standing->way(1) == RealPoint()) return {};
  const auto rise = standing->riseOnGround(*version.find(first.object), RealPoint(first.place),
                                           *version.find(last.object), RealPoint(last.place));
  return standing->way(rise.value_or(0));
}

/// Whether both ends lie on one body, as high above the measured plane as each other.
bool lieAsHighOnOne(const document::Version& version, const Matrix& plane, const End& first,
                    const End& last) {
  if (!first.isTiedIn(version) || !last.isTiedIn(version)) return false;
  const document::Node& shape = shapeOf(version, first);
  if (&shape != &shapeOf(version, last) || !bodyOf(version, shape)) return false;
  const auto standing = document::standingOn(version, plane);
  const document::BuiltBody& body = standing->built(shape);
  const auto levelOf = [&](const End& end) {
    return body.levelAt(*version.find(end.object), RealPoint(end.place));
  };
  return !body.blocks().empty() && std::abs(levelOf(first) - levelOf(last)) < document::sameHeight;
}

/// Lays an end on a place right below it, or behind it.
void layOnFoot(const document::Version& version, document::Standing& standing, End& end,
               RealPoint place) {
  if (document::isSamePlace(place, RealPoint(end.place))) return;
  const document::Node& shape = shapeOf(version, end);
  const document::Node* const body = bodyOf(version, shape);
  const document::Node* const lid = body ? lidOf(version, *body) : nullptr;
  const bool isPoint = end.point != document::snapIndex::none;
  const auto isOn = [&](const document::Node& outline) {
    // The middle of one end can be seen on the rim of the other one.
    if (isPoint && (end.object == shape.id || (lid && end.object == lid->id)))
      return end.object == outline.id;
    return runsThrough(outline, RealPoint(end.place)) ||
           document::hasCutCornerAt(outline, RealPoint(end.place));
  };
  // What was drawn by another side goes elsewhere than that when it is made deeper.
  const bool isAcross = body && !isAlong(wayToFarEnd(version, shape), standing.way(1));
  const document::NodeId held = isAcross && lid && isOn(*lid) ? lid->id
                                : !isAcross || isOn(shape)    ? shape.id
                                                              : end.object;
  const document::Node& part = *version.find(held);
  // Made higher, a body takes its top along, and not what lies below. In isometry the near corner
  // of a cube's top is seen right over the far one of its foot.
  const bool isOnLid = !isAcross && lid && end.object != shape.id && isOn(*lid);
  End corner = isOnLid ? End() : endOn(version, part, {end.place});
  if (corner.point == document::snapIndex::none && body && !isAcross)
    corner = endOn(version, part, {rounded(end.place - wayToFarEnd(version, shape))});
  RealPoint from(corner.point == document::snapIndex::none ? end.place : corner.place);
  if (corner.point == document::snapIndex::none && held != end.object && held == shape.id)
    from = from - wayToFarEnd(version, shape) *
                      partOfDepth(version, *version.find(end.object), from).value_or(0);
  end = {rounded(place), held};
  end.isFoot = true;
  end.pointApart = corner.point;
  end.away = rounded(place - from);
}

/// Who measures along an axis from amid a side that runs across it means that side, which its
/// corner holds.
End onCornerOfSide(const document::Version& version, const document::DimensionRecipe& dimension,
                   const End& end) {
  const document::Node& part = *version.find(end.object);
  const Way measure = dimension.kind == Kind::slanted ? std::nullopt : wayOf(dimension);
  const bool isAmidSide = measure && end.point == document::snapIndex::none;
  const auto side = isAmidSide ? document::sideThrough(part, RealPoint(end.place)) : std::nullopt;
  if (!side || !side->isLine) return end;
  const RealPoint way = measure->mapVector(side->end - side->start);
  const End corner = endOn(version, part, {rounded(side->start)});
  return std::abs(way.x) <= 1e-3 * length(way) && corner.isTied() ? corner : end;
}

/// Who measures from amid a side to a corner right above it doesn't click that exactly. No if it
/// lies elsewhere.
bool layBelow(const document::Version& version, End& end, RealPoint aside, double within) {
  if (end.point != document::snapIndex::none || length(aside) > within) return false;
  const End there = endOn(version, *version.find(end.object), {rounded(end.place + aside)});
  if (there.isTied()) end = there;
  return there.isTied();
}

/// What runs askew on one face has its length there.
bool mayLieApart(const document::Version& version, Kind kind, std::span<const End> ends) {
  const bool runsAskew = kind == Kind::slanted || kind == Kind::angular;
  return !runsAskew || !std::ranges::all_of(ends.subspan(1), [&](const End& end) {
    return lieOnOneFace(version, ends.front(), end);
  });
}

/// Whether the leg of an angle tells no more than where it leads from the corner, as it ends in the
/// air or amid another part that lies there.
bool isDirection(const document::Version& version, const End& corner, const End& leg) {
  if (!leg.isTiedIn(version)) return true;
  return leg.point == document::snapIndex::none &&
         !document::runsThrough(*version.find(leg.object), RealPoint(leg.place)) &&
         document::shapeOfBody(version, leg.object) !=
             document::shapeOfBody(version, corner.object);
}

/// Brings all ends to one place across what is measured. Tells how far that lies from where the
/// user has pointed.
double layTogether(const document::Version& version, const document::DimensionRecipe& dimension,
                   std::span<End> ends, double within) {
  const auto found = std::ranges::find(ends, dimension.vertex, &End::place);
  const End* const corner =
      dimension.kind == Kind::angular && found != ends.end() ? &*found : nullptr;
  std::vector<End*> held, directions;
  for (End& end : ends) {
    const bool isLeg = corner && &end != corner;
    (isLeg && isDirection(version, *corner, end) ? directions : held).push_back(&end);
  }
  const auto isTied = [&](const End* end) { return end->isTiedIn(version); };
  if (!std::ranges::all_of(held, isTied)) return 0;
  const auto standing = document::standingOn(version, dimension.plane);
  // In flat drawings nothing stands on anything, and outlines can be long.
  if (standing->way(1) == RealPoint()) return 0;
  std::vector<End> laid;
  for (const End* const end : held) laid.push_back(onCornerOfSide(version, dimension, *end));
  // Above the first one.
  std::vector<double> higher{0};
  double common = HUGE_VAL;
  for (const End& end : laid | std::views::drop(1)) {
    const auto levels = levelsOf(version, dimension, *standing, laid.front(), end);
    if (!levels) return 0;
    higher.push_back(levels->last - levels->first);
    common = std::min(common, levels->common - levels->first);
  }
  if (std::ranges::all_of(higher,
                          [](double level) { return std::abs(level) < document::sameHeight; }))
    return 0;
  std::vector<RealPoint> feet;
  for (std::size_t i = 0; i < laid.size(); ++i)
    feet.push_back(laid[i].place - standing->way(higher[i] - common));
  // How high something is isn't measured on the face.
  for (std::size_t i = 1; i < feet.size(); ++i) {
    const RealPoint aside = feet[i] - feet[0];
    if (document::isSamePlace(aside, {}) || layBelow(version, *held[0], aside, within) ||
        layBelow(version, *held[i], aside * -1, within))
      return 0;
  }
  double aside = 0;
  for (std::size_t i = 0; i < laid.size(); ++i) {
    const RealPoint way = feet[i] - laid[i].place;
    aside = std::max(aside, length(way));
    if (held[i] == corner)
      for (End* const end : directions) end->place = rounded(end->place + way);
    layOnFoot(version, *standing, laid[i], feet[i]);
    // Others that have a corner where a side ends weren't meant amid that.
    laid[i].isFoot |= laid[i].place != held[i]->place;
    *held[i] = laid[i];
  }
  return aside;
}

}  // namespace

std::optional<RealPoint> footOnSide(const document::Node& part, const Matrix& plane, Point place,
                                    Point other) {
  const RealPoint there(place);
  const auto side = sideThrough(part, there);
  if (!side || !side->isLine || document::isSamePlace(side->start, there) ||
      document::isSamePlace(side->end, there))
    return std::nullopt;
  const Matrix flat = plane.inverted();
  for (const double t : side->mapped(flat).feet(flat.map(RealPoint(other)))) return side->at(t);
  return std::nullopt;
}

void layOnMeasured(const document::Version& now, double pixel, std::span<End> ends,
                   std::span<End> pointed,
                   const std::function<document::DimensionRecipe()>& dimension) {
  std::vector<document::NodeId> parts;
  for (const End& end : ends) parts.push_back(end.object);
  const document::DimensionRecipe pointedAt = dimension();
  const document::Version version = document::asDrawn(now, parts, pointedAt.plane);
  const double within = besideEdge * pixel;
  const Kind kind = pointedAt.kind;
  if (pixel == 0) {
    if (mayLieApart(version, kind, ends)) layTogether(version, dimension(), ends, within);
    return;
  }
  // Where an end still lies in the air, as its part is gone, nobody measures from there.
  const bool isWhole = pointed.size() == ends.size() || std::ranges::all_of(ends, &End::isTied);
  bool isGap = false;
  if (kind != Kind::angular) {
    if (isWhole) layOnCoveredCorners(version, dimension(), ends, pointed, within);
    if (!layOnArcOfCorner(version, ends) && !layOnSeenEdge(version, ends, within)) {
      layOnRoundCorners(version, pointed, within);
      isGap = layOnRoundSides(version, kind, ends, pointed, within);
    }
    // Both ends may lie beside the places that are meant, or have snapped to quadrants there.
    layAcrossCircle(version, dimension(), ends, 2 * within);
  }
  if (kind == Kind::horizontal || kind == Kind::vertical)
    layOnOutermost(version, dimension(), pointed, 2 * within);
  const auto straighten = [&](double aside) {
    if (kind != Kind::slanted || !isWhole) return;
    const document::DimensionRecipe measured = dimension();
    const RealPoint higher =
        aside == 0 ? riseBetween(version, measured, ends.front(), ends.back()) : RealPoint();
    layAtRightAngles(version, measured.plane, ends, besideFoot * pixel + aside, higher);
  };
  // What runs askew doesn't tell yet that it measures a height.
  if (!isGap) straighten(0);
  const bool areApart = mayLieApart(version, kind, ends);
  std::vector<End> held(ends.begin(), ends.end());
  const document::DimensionRecipe measured = dimension();
  tieToMeasured(version, measured, held);
  // Who measures on one side of a body means that, also where another one is seen right at an end.
  if (areApart && lieAsHighOnOne(version, measured.plane, held.front(), held.back()))
    std::ranges::copy(held, ends.begin());
  double aside = areApart ? layTogether(version, dimension(), ends, within) : 0;
  if (aside == 0 && !std::ranges::equal(held, ends)) {
    std::ranges::copy(held, ends.begin());
    if (areApart) aside = layTogether(version, dimension(), ends, within);
  }
  if (aside != 0) {
    straighten(aside);
    tieToMeasured(version, dimension(), ends);
  }
  if (kind == Kind::slanted) holdOnSides(version, ends);
}

}  // namespace tools
