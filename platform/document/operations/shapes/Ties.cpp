/*
 * Keeps dimension lines, connectors and other followers attached when the objects they are tied to
 * are changed, bent, cut up, replaced or pulled up into bodies. A tie names an object and a
 * numbered point on it, so most functions compare the version before a change with the draft after
 * it and ask which point lies now where the old one lay. The local helpers answer questions of
 * place: which number a place has, how deep in a body it lies, where bends lead it. `heldOn` makes
 * the choice for a single tie, and the functions that take a draft run it over the followers and
 * write the links back. They read old places from the earlier version, so that has to be copied
 * before the change.
 */
#include "document/operations/shapes/Ties.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <set>
#include <tuple>

#include "document/Bends.h"
#include "document/CoveredAreas.h"
#include "document/EffectGroups.h"
#include "document/PointSharing.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/Within.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

/// Others, such as the centre, every object has.
bool isOnPath(int point) {
  // Nodes count up from zero and midpoints count down from `firstMidpoint`. The numbers between
  // them belong to the object as a whole and are what this leaves out.
  return point >= 0 || point <= snapIndex::firstMidpoint;
}

int pointAt(const Version& version, const Node& object, RealPoint place, double tolerance = 2) {
  int found = snapIndex::none;
  findObjectPoints(version, object, {SnapKind::node, SnapKind::midpoint}, place, tolerance,
                   [&](const SnapPoint& point) {
                     // A negative index is overwritten and a node's is kept, so a node wins over
                     // midpoints whatever the order. Midpoint, node 3, node 5 gives 3; without a
                     // node the last midpoint found remains.
                     if (found < 0) found = point.index;
                   });
  return found;
}

/// A whole ellipse has its nodes at the ends of its axes, an arc wherever it begins and goes on.
bool isOpenedOrClosed(const Node& was, const Node& is) {
  // Has three answers: whole, open, or none for what is no ellipse. Equal start and end angles
  // mean a whole one.
  const auto isWhole = [](const Node& node) -> std::optional<bool> {
    const Recipe* const recipe = node.details ? node.details->recipe.get() : nullptr;
    const auto* const ellipse = recipe ? recipe->as<EllipseRecipe>() : nullptr;
    return ellipse ? std::optional(ellipse->start == ellipse->end) : std::nullopt;
  };
  const auto before = isWhole(was), now = isWhole(is);
  return before && now && *before != *now;
}

/// The node that means the same in another shape of the kind: an end of an arc that is opened
/// further, its centre, or a corner of a polygon that gets more of them. None where places tell.
std::optional<int> sameNode(const Node& was, const Node& is, int point) {
  const Recipe* const before = was.details ? was.details->recipe.get() : nullptr;
  const Recipe* const now = is.details ? is.details->recipe.get() : nullptr;
  // Bends on either side rule this out, because the numbers below are counted on the outline that
  // the recipe gives.
  const bool isPlain = before && now && !was.details->bends && !is.details->bends;
  if (!isPlain || !was.path || !is.path || point < 0) return std::nullopt;
  const int size = int(was.path->points.size()), sizeNow = int(is.path->points.size());
  const auto *const arc = before->as<EllipseRecipe>(), *const arcNow = now->as<EllipseRecipe>();
  if (arc && arcNow) {
    const bool isAlike =
        arc->isPie == arcNow->isPie && arc->start != arc->end && arcNow->start != arcNow->end;
    // Behind the end of a pie follow its centre and its beginning.
    const int behind = size - point;
    // Counted from the back, the beginning of a pie is 1, its centre 2 and the end of its arc 3; a
    // plain arc has just its end, at 1. If a pie grows from 10 points to 13, point 7 is 3 from the
    // back and becomes 10. Points in the midst of the arc are left to their places, and point 0
    // stays the beginning.
    if (!isAlike || (point > 0 && behind > (arc->isPie ? 3 : 1))) return std::nullopt;
    return point == 0 ? 0 : sizeNow - behind;
  }
  const auto *const polygon = before->as<PolygonRecipe>(), *const next = now->as<PolygonRecipe>();
  const bool isAlike = polygon && next && polygon->corners != next->corners &&
                       polygon->step == next->step && (polygon->notch == 0) == (next->notch == 0);
  if (!isAlike) return std::nullopt;
  // The last point of the closed outline repeats the first, so in a pentagon of 6 points number 5
  // is corner 0 again. Going to a square of 5 points, corner 3 stays and corner 4 has no
  // counterpart.
  const int corner = point % (size - 1);
  return corner < sizeNow - 1 ? std::optional(corner) : std::nullopt;
}

/// An arc has the centre and the quadrants of its circle as long as it is told by measures. A free
/// curve has none but those of its box, and a picture is larger by the pen.
bool hasLost(const Version& before, const Node& was, const Version& now, const Node& is,
             int point) {
  // `was` must have details here, which holds for an object that has followers. A point counts as
  // lost only if its number now gives no place or one more than 2 units off.
  const bool isMeasured = is.details && is.details->recipe;
  const bool isPictured = is.pathType == PathType::bitmap && was.pathType != PathType::bitmap;
  return ((was.details->recipe && !isMeasured) || isPictured) &&
         !isSamePoint(before, was, now, is, point);
}

/// Ties lines anew that are tied to objects: `change` gets the line and the tie.
template <class Change>
void retie(Draft& draft, const std::vector<NodeId>& objects, const std::vector<NodeId>& followers,
           const Change& change) {
  for (const NodeId id : followers) {
    const Node* const follower = draft.find(id);
    if (!follower) continue;
    // Changes are made in a copy, and the draft is written to only if a link came out different. A
    // follower that is gone from the draft is passed over.
    std::vector<Link> links = follower->details->links.to;
    for (Link& link : links) {
      if (std::ranges::count(objects, link.node) > 0 && isTie(*follower, link))
        link = change(*follower, link);
    }
    if (links != follower->details->links.to) draft.link(id, std::move(links));
  }
}

/// Each once, of those objects that there were.
std::vector<NodeId> followersOf(const Version& version, const std::vector<NodeId>& objects) {
  // A line tied by both ends to these objects is a follower of each, but the set gives it back
  // once, in the order of the ids.
  std::set<NodeId> all;
  for (const NodeId id : objects) {
    const Node* const object = version.find(id);
    if (!object || !object->details) continue;
    const std::vector<NodeId>& followers = object->details->links.followers;
    all.insert(followers.begin(), followers.end());
  }
  return {all.begin(), all.end()};
}

bool isFollowed(const Node& node) {
  return node.details && !node.details->links.followers.empty();
}

/// Whether an outline has the same lines and curves in turn, maybe longer ones, or elsewhere.
bool runsAlike(const Node& was, const Node& is) {
  // Equal types also mean an equal number of points, so a point's number means the same in both.
  // Where the points lie is not looked at.
  return was.path && is.path && was.path->types == is.path->types && !was.outline == !is.outline;
}

/// Or the middle of a hole.
bool hasCornerAt(const Node& object, RealPoint place) {
  const auto startsThere = [&](const geometry::Segment& side) {
    return isSamePlace(side.start, place);
  };
  return std::ranges::any_of(sidesOf(object), startsThere) ||
         hiddenPointAt(object, place) != snapIndex::none;
}

/// Whether a part of a body has a node there between a curve and the line along which that is seen
/// to end. No corner of the shape lies behind it.
bool isSeenEnd(const Version& version, const Node& part, int point) {
  // Expects a part whose parent is a body with a shape among its controls. Midpoints and hidden
  // points, which have negative numbers, are turned down at once.
  const auto node = point >= 0 ? objectPoint(version, part, point) : std::nullopt;
  const Node& body = *version.parent(part);
  const RealPoint way = wayOf(effectOf(body));
  if (!node || way == RealPoint()) return false;
  const Node& shape = *version.find(controlsOf(body).front());
  // The node may belong to the near end or to the far one, which lies `way` further. Both are
  // tried, since a true corner at either end explains the node without any curve.
  if (hasCornerAt(shape, *node) || hasCornerAt(shape, *node - way)) return false;
  bool endsCurve = false, endsLine = false;
  for (const geometry::Segment& side : sidesOf(part)) {
    if (!isSamePlace(side.start, *node) && !isSamePlace(side.end, *node)) continue;
    const RealPoint along = side.end - side.start;
    endsCurve |= !side.isLine;
    // The line has to run the whole depth of the body, in either direction. A shorter straight
    // side that merely points the same way does not count.
    endsLine |= side.isLine && (isSamePlace(along, way) || isSamePlace(along * -1, way));
  }
  return endsCurve && endsLine;
}

/// Where a place on an object, as it was before all bends, lies on the page. None where a line
/// alone has no image: turned bodies keep their nodes in order.
std::optional<RealPoint> bentPlace(const Node& node, RealPoint own) {
  // Bends work on paths, so the place is made the start of a short line, one millimetre long, and
  // the first point of its image is the answer. The place is rounded to whole units on the way in.
  const Point start = rounded(own);
  geometry::Path path;
  path.moveTo(start);
  path.lineTo({start.x + unitsPerMillimetre, start.y});
  if (node.details && node.details->bends) path = bent(std::move(path), *node.details->bends);
  if (path.points.empty()) return std::nullopt;
  return node.transformation.map(RealPoint(path.points.front()));
}

/// The other way round. None where that leads nowhere.
std::optional<RealPoint> placeBeforeBends(const Node& node, RealPoint place) {
  // Newton's method in two dimensions: the bends can be computed forwards only, so the place is
  // guessed, mapped, and corrected by what is missing. It ends within 0.005 mm or gives up after
  // 20 rounds. The transformation must be invertible, which the caller sees to.
  constexpr double step = 0.1 * unitsPerMillimetre, exact = 0.005 * unitsPerMillimetre;
  constexpr int most = 20;
  // The first guess leaves the bends out, so for an object without any it is right up to rounding.
  RealPoint own = node.transformation.inverted().map(place);
  for (int i = 0; i < most; ++i) {
    const auto there = bentPlace(node, own);
    if (!there) return std::nullopt;
    const RealPoint missing = place - *there;
    if (length(missing) <= exact) return own;
    const auto right = bentPlace(node, own + RealPoint{step, 0});
    const auto above = bentPlace(node, own + RealPoint{0, step});
    if (!right || !above) return std::nullopt;
    // How far the image moves for a step of 0.1 mm to the right and one upwards. These are the
    // columns of the matrix, so its inverse turns what is missing into a number of steps. If a
    // step moves the image by 0.2 mm and 1 mm is missing, that makes 5 steps, or 0.5 mm.
    const RealPoint across = *right - *there, up = *above - *there;
    const Matrix slope{across.x, up.x, 0, across.y, up.y, 0};
    // Where both steps lead the image along the same line, or nowhere, no correction can be told.
    if (!slope.isInvertible()) return std::nullopt;
    own = own + slope.inverted().mapVector(missing) * step;
  }
  return std::nullopt;
}

/// How much of the way from a shape to the other end of its body a place has gone on the nearest
/// edge that leads there. None where all are farther away than that.
std::optional<double> partOfEdge(const Version& version, const Node& body, RealPoint place,
                                 RealPoint depth, double farthest) {
  std::optional<double> part;
  // Distances are compared as squares. With `HUGE_VAL` the limit is infinite, and the nearest edge
  // counts however far away it is.
  double nearest = farthest * farthest;
  for (const NodeId id : partsOf(version, body.id))
    for (const geometry::Segment& edge : sidesOf(*version.find(id))) {
      const RealPoint way = edge.end - edge.start;
      // An edge may be drawn from the far end to the shape. Its parameter then runs backwards:
      // 0.25 along it is 0.75 of the depth.
      const bool leadsBack = isSamePlace(way * -1, depth);
      if (!edge.isLine || (!leadsBack && !isSamePlace(way, depth))) continue;
      const auto there = edge.nearest(place);
      if (there.squaredDistance > nearest) continue;
      nearest = there.squaredDistance;
      part = leadsBack ? 1 - there.t : there.t;
    }
  return part;
}

/// The same for edges that were rounded or cut off. Of those that are seen in line the one in front
/// is meant: if the body has a lid, it is farther away from that.
std::optional<double> partOfCutEdge(const Node& shape, RealPoint place, RealPoint depth,
                                    bool hasLid) {
  std::optional<double> part;
  for (const RealPoint corner : cutCornersOf(shape)) {
    // Projects the place onto the line that runs from the corner along the depth. The ends are
    // left out, and so is a place that lies beside the line. `depth` must not be zero.
    const double there = dot(place - corner, depth) / dot(depth, depth);
    if (there <= 0 || there >= 1 || !isSamePlace(corner + depth * there, place)) continue;
    // With a lid the greatest part wins, without one the smallest: of 0.2 and 0.6 the first case
    // gives 0.6 and the second 0.2.
    if (!part || (there > *part) == hasLid) part = there;
  }
  return part;
}

}  // namespace

// A closed line has the node where it begins twice, and may begin at another one now. What was
// changed on the page has got its own coordinates back from there, a little rounded.
bool hasSameNodes(const Node& was, const Node& is) {
  // Tells whether the numbers of the points still mean the same ones. Another count says no. Both
  // outlines must be there.
  const std::vector<Point>&before = was.path->points, &now = is.path->points;
  if (before.size() != now.size()) return false;
  // Both outlines are mapped by the new transformation, so that moving or turning the object as a
  // whole makes no difference.
  const auto onPage = [&](Point point) { return is.transformation.map(RealPoint(point)); };
  if (std::ranges::equal(before, now, isSamePlace, onPage, onPage)) return true;
  // Tells whether the places differ when their order is left out. A square A B C D A that now runs
  // B C D A B differs in order but not in places, so its numbers have shifted. The values of x and
  // y are sorted apart, so that rounding can't change which are compared.
  const auto isElsewhere = [&](double RealPoint::*way) {
    const auto placesOf = [&](std::vector<Point> points) {
      std::ranges::sort(points, {}, [](Point p) { return std::pair(p.x, p.y); });
      const auto doubled = std::ranges::unique(points);
      points.erase(doubled.begin(), doubled.end());
      std::vector<double> places;
      for (const Point point : points) places.push_back(onPage(point).*way);
      std::ranges::sort(places);
      return places;
    };
    return !std::ranges::equal(placesOf(before), placesOf(now), [](double one, double other) {
      return std::abs(one - other) <= samePlace;
    });
  };
  // True here means that points were moved: the count is the same and some place is new, so each
  // number goes along with its node. The same places in another order give false.
  return isElsewhere(&RealPoint::x) || isElsewhere(&RealPoint::y);
}

// With a square 10 wide and a depth of 10 to the right, its right corners are also where the left
// ones arrive at the far end. Such a place counts for the far end only if the shape lies behind
// the body.
bool isCornerOfOtherEnd(const Version& version, const Node& shape, const Node& body,
                        RealPoint place, RealPoint depth) {
  return hasCornerAt(shape, place - depth) &&
         (!hasCornerAt(shape, place) || version.isBehind(shape, body));
}

// Gives 0 at the shape, 1 at the far end and a share between them on the way. None means no body,
// no depth, or no edge that leads there. The tests run from the surest to the loosest, and the
// first that fits decides, so their order matters.
std::optional<double> partOfDepth(const Version& version, const Node& piece, RealPoint place) {
  const Node* const body = bodyAround(version, piece);
  const RealPoint depth = body ? wayOf(effectOf(*body)) : RealPoint();
  if (depth == RealPoint()) return std::nullopt;
  if (isLid(version, piece)) return 1;
  const Node& shape = shapeOfBody(version, piece);
  // Has to come before the test for the outline of the shape, which would give 0 for a far corner
  // that happens to lie on that outline.
  if (isCornerOfOtherEnd(version, shape, *body, place, depth)) return 1;
  // The far side of the outline runs behind what is seen of the body.
  const bool isAmidSide = piece.path && !runsThrough(piece, place) && surrounds(piece, place);
  if (!isAmidSide && (runsThrough(shape, place) || hasCutCornerAt(shape, place))) return 0;
  // An edge only touches the outline at which it begins.
  if (const auto onEdge = partOfEdge(version, *body, place, depth, samePlace)) return onEdge;
  if (runsThrough(shape, place - depth)) return 1;
  const Node* const lid = lidOf(version, *body);
  // Rounded or cut corners leave no straight edge among the sides, so the edge is thought to start
  // where the corner was.
  if (const auto onEdge = partOfCutEdge(shape, place, depth, lid)) return onEdge;
  // Measured from whichever end is in front. From the lid the depth runs backwards, so 0.3 below
  // the lid is 0.7 from the shape.
  const auto deep = partBelow(lid ? *lid : shape, lid ? depth * -1 : depth, place);
  if (deep) return lid ? 1 - *deep : *deep;
  // Who points at an edge may miss it by some pixels.
  return partOfEdge(version, *body, place, depth, HUGE_VAL);
}

// How far a place moves when the depth of its body becomes that of `body`. Halfway along an edge,
// a depth that grows from 10 to 30 moves it by 10. The piece has to lie in a body; where no part
// can be told, the place stays.
RealPoint wayInto(const Node& body, const Version& version, const Node& piece, RealPoint place) {
  const RealPoint further = wayOf(effectOf(body)) - wayOf(effectOf(*bodyAround(version, piece)));
  return further * partOfDepth(version, piece, place).value_or(0);
}

std::optional<RealPoint> endOf(const Node& line, LinkRole role) {
  const auto* const dimension =
      line.details && line.details->recipe ? line.details->recipe->as<DimensionRecipe>() : nullptr;
  // The points of a dimension are given back as its recipe has them, without the transformation
  // that a path needs below. Any role but start and end means the vertex.
  if (dimension) {
    return role == LinkRole::start ? dimension->start
           : role == LinkRole::end ? dimension->end
                                   : dimension->vertex;
  }
  if (!line.path || line.path->points.empty()) return std::nullopt;
  const auto& points = line.path->points;
  return line.transformation.map(
      RealPoint(role == LinkRole::start ? points.front() : points.back()));
}

// The place on the object that an end stands for, even if it was led away from there. An end at
// (50, 30) led away by (0, 10) stands for (50, 20). If the tied point lies there too, its own
// coordinates are used; otherwise the reckoned place wins.
RealPoint heldPlace(const Version& version, const Link& tie, RealPoint end) {
  const Node* const object = tie.isApart ? version.find(tie.node) : nullptr;
  const auto point = object ? objectPoint(version, *object, tie.point) : std::nullopt;
  const RealPoint led = end - tie.away;
  // Older drawings don't tell how far it was led.
  return point && (tie.away == Point() || isSamePlace(*point, led)) ? *point : led;
}

// Undoes the old bends and applies the new ones, with the transformations that belong to them.
// None if the bends are the same or the way back can't be found.
std::optional<RealPoint> placeAfterBending(const Node& was, const Node& is, RealPoint place) {
  const auto bendsOf = [](const Node& node) {
    return node.details ? node.details->bends : nullptr;
  };
  if (bendsOf(was) == bendsOf(is) || !was.transformation.isInvertible()) return std::nullopt;
  const auto own = placeBeforeBends(was, place);
  return own ? bentPlace(is, *own) : std::nullopt;
}

std::optional<RealPoint> placeAfterMovingNodes(const Node& was, const Node& is, RealPoint place) {
  const bool isFree = is.details && !is.details->recipe;
  const bool isRectangle = is.pathType == PathType::rectangle;
  // Works only while the numbers of the points still hold, as the segments are matched by number
  // further down.
  if (!was.path || !is.path || (!isFree && !isRectangle) || *was.path == *is.path ||
      !hasSameNodes(was, is))
    return std::nullopt;
  constexpr double unseen = 0.01 * unitsPerMillimetre;
  geometry::Path outline = *was.path;
  outline.transform(was.transformation);
  // The place must have lain on the old outline, as it was on the page, to within 0.01 mm. What is
  // farther away has no segment to go along with.
  const auto there = nearestPlace(outline, place, unseen);
  if (!there) return std::nullopt;
  // A piece that was cut off may have as many nodes, in another order.
  const bool isOpened =
      geometry::hasClosedSubpath(*was.path) && !geometry::hasClosedSubpath(*is.path);
  // If each point has moved by the same way, the whole outline was led elsewhere, and a place must
  // go along even if the new outline happens to run through it.
  const RealPoint way = RealPoint(is.path->points.front()) - was.path->points.front();
  const bool isLedAway = std::ranges::equal(was.path->points, is.path->points, isSamePlace,
                                            [&](Point point) { return RealPoint(point) + way; });
  if (isFree && !isLedAway && (isOpened || runsThrough(is, place))) return place;
  for (const geometry::SegmentPlace segment : segmentsOf(*is.path)) {
    if (segment.last() != there->last) continue;
    // The sides of a rectangle grow with the whole, its round corners don't.
    if (isRectangle && segment.isLine()) return std::nullopt;
    const geometry::Segment side = segment.segment().mapped(is.transformation);
    // A segment that still passes the place leaves it alone. Otherwise it keeps its share of the
    // segment: what lay at a quarter of the curve lies at a quarter of the new one.
    return length(side.nearest(place).point - place) <= unseen ? place : side.at(there->t);
  }
  return std::nullopt;
}

bool isSamePoint(const Version& before, const Node& was, const Version& now, const Node& is,
                 int point) {
  // Compares what one number means in two versions. It has to give a place in both, at most 2
  // units apart.
  const auto place = objectPoint(before, was, point), after = objectPoint(now, is, point);
  return place && after && length(*after - *place) <= 2;
}

// An object becomes a device by having a connector tied to it; a connector that others are tied to
// does not.
bool isDevice(const Version& version, const Node& node) {
  return node.details && node.pathType != PathType::connector &&
         std::ranges::any_of(node.details->links.followers, [&](NodeId id) {
           const Node* const follower = version.find(id);
           return follower && follower->pathType == PathType::connector;
         });
}

// Links in other roles, and those by which an effect group holds its objects, are no ties and must
// be left as they are.
bool isTie(const Node& follower, const Link& link) {
  const bool isEnd =
      link.role == LinkRole::start || link.role == LinkRole::end || link.role == LinkRole::vertex;
  return isEnd && !isEffectGroup(follower);
}

// Finds the best hold among the heirs: the same number if a single heir stands for the object,
// then a point at the same place, then the nearest outline. `heirs` must not be empty, its nodes
// must be in the draft, and the tied object must be in `before`. The order of the heirs decides
// between equals.
Link heldOn(const Draft& draft, const Version& before, const Node& follower, const Link& tie,
            const std::vector<NodeId>& heirs, bool standsForIt) {
  const auto there = objectPoint(before, *before.find(tie.node), tie.point);
  const auto end = endOf(follower, tie.role);
  // The sides of the box around a turned oval lie beside that: a connector ends at one of its axes,
  // and stays there as long as the outline does.
  const bool endsBeside =
      follower.pathType == PathType::connector && !isOnPath(tie.point) && there && end &&
      !isSamePlace(*there, *end) &&
      std::ranges::any_of(heirs, [&](NodeId id) { return runsThrough(*draft.find(id), *end); });
  if (standsForIt && !isOnPath(tie.point) && !endsBeside &&
      !hasLost(before, *before.find(tie.node), draft.version(), *draft.find(heirs.front()),
               tie.point))
    return tie.on(heirs.front(), tie.point);
  // A tie without a point is known by where the line ends; one with a point by where that lay,
  // since the line itself may end apart from it.
  const auto place = tie.point == snapIndex::none || endsBeside ? end : there;
  if (!place) return {tie.role, heirs.front()};
  if (tie.point != snapIndex::none) {
    // Visible points of all heirs are tried before the hidden ones of any, so a later heir with a
    // real corner wins over an earlier one with a mere hidden point.
    for (const bool isHidden : {false, true}) {
      for (const NodeId heir : heirs) {
        const Node& object = *draft.find(heir);
        const int point =
            isHidden ? hiddenPointAt(object, *place) : pointAt(draft.version(), object, *place);
        if (point != snapIndex::none) return tie.on(heir, point);
      }
    }
  }
  const NodeId heir = nearest(draft.version(), heirs, *place);
  // A connector does not end beside its device: what is left of that has the same side elsewhere.
  const bool isBeside = heirs.size() == 1 && !isOnPath(tie.point) &&
                        !draft.version().box(*draft.find(heir)).grown(2).contains(rounded(*place));
  const bool keepsSide = isBeside && follower.pathType == PathType::connector;
  return tie.on(heir, keepsSide ? tie.point : snapIndex::none);
}

// Mends a tie whose number no longer fits the place where the line ends. One within 2 units is
// kept, otherwise the point at that end is taken. None if the object has no point there.
std::optional<Link> heldByPlace(const Version& version, const Node& follower, Link tie) {
  if (!tie.isOnPoint()) return tie;
  const auto place = endOf(follower, tie.role);
  const Node& object = *version.find(tie.node);
  const auto point = objectPoint(version, object, tie.point);
  if (!place || (point && length(*point - *place) <= 2)) return tie;
  tie.point = pointAt(version, object, *place);
  return tie.point == snapIndex::none ? std::nullopt : std::optional(tie);
}

// `nodes` must not be empty. An outline through the place comes first, then the distance to the
// box, then the smaller box. A place 3 to the left of a box and 4 above it is 5 away, and one
// inside is 0 away. The area is reckoned in doubles, as the product could be too large for whole
// numbers.
NodeId nearest(const Version& version, const std::vector<NodeId>& nodes, RealPoint place) {
  return *std::ranges::min_element(nodes, {}, [&](NodeId id) {
    const Node& node = *version.find(id);
    const Rect box = version.box(node);
    const double across = std::max({box.left - place.x, place.x - box.right, 0.0});
    const double up = std::max({box.bottom - place.y, place.y - box.top, 0.0});
    // The boxes around pieces of a pipe lie over each other. Of others around the place the
    // smallest is meant.
    return std::tuple(!runsThrough(node, place), std::hypot(across, up),
                      double(box.width()) * double(box.height()));
  });
}

/// Those to nodes, or else only those to other points.
static void keepTies(Draft& draft, const Version& before, NodeId object,
                     const std::vector<NodeId>& heirs, bool hasOtherNodes, bool isCut) {
  const Node& was = *before.find(object);
  const std::vector<NodeId> followers = was.details->links.followers;
  // After a cut even a sole heir may be just a piece, so it stands for the object only at points
  // that have stayed in place.
  const auto standsForIt = [&](int point) {
    return heirs.size() == 1 &&
           (!isCut || isSamePoint(before, was, draft.version(), *draft.find(heirs.front()), point));
  };
  for (const NodeId id : followers) {
    const Node& follower = *draft.find(id);
    if (isText(follower)) continue;
    // The links are taken from before the change, because those in the draft may have lost their
    // object by now. The followers themselves must still be in the draft.
    std::vector<Link> links = before.find(id)->details->links.to;
    for (Link& link : links) {
      if (link.node != object || !isTie(follower, link) ||
          (!hasOtherNodes && isOnPath(link.point))) {
        continue;
      }
      // Comes first because an arc or a polygon may have moved its nodes: the end of an arc has
      // the same meaning in another place, where a search by place would miss it.
      const auto same = sameNode(was, *draft.find(heirs.front()), link.point);
      link = same ? link.on(heirs.front(), *same)
                  : heldOn(draft, before, follower, link, heirs, standsForIt(link.point));
    }
    draft.link(id, std::move(links));
  }
}

// An ellipse that was opened can have as many points as before and would pass for one whose nodes
// were moved. The recipes tell the difference.
static bool hasOtherNodes(const Node& was, const Node& is) {
  return !hasSameNodes(was, is) || isOpenedOrClosed(was, is);
}

// Gives the tie as it should be and leaves the draft alone. With the same nodes only the centre
// and the like of a measured shape need a look, for these can vanish with the recipe.
Link keptTie(const Draft& draft, const Version& before, const Node& follower, const Link& tie,
             NodeId heir) {
  const Node &was = *before.find(tie.node), &is = *draft.find(heir);
  const Link alike = tie.on(heir, tie.point);
  if (!was.path || !is.path || !was.details) return alike;
  const bool isOther = hasOtherNodes(was, is);
  if (!isOther && (!was.details->recipe || isOnPath(tie.point))) return alike;
  const auto same = sameNode(was, is, tie.point);
  return same ? tie.on(heir, *same) : heldOn(draft, before, follower, tie, {heir}, true);
}

void keepTiesToNodes(Draft& draft, const Version& before, NodeId object) {
  const Node& was = *before.find(object);
  if (!was.path || !was.details || was.details->links.followers.empty()) return;
  const Node& is = *draft.find(object);
  const bool hasOthers = hasOtherNodes(was, is);
  // Who turns a line round turns the words on it.
  if (was.path->points.size() != is.path->points.size() ||
      hasOpenSubpath(*was.path) != hasOpenSubpath(*is.path))
    keepWords(draft, object, {object});
  // If the numbers still hold, only ties to points off the path are looked at, and those only if
  // the object had a recipe. Ties to nodes then go along by themselves.
  if (hasOthers || was.details->recipe) keepTies(draft, before, object, {object}, hasOthers, false);
}

void keepTiesToBent(Draft& draft, const Version& before, NodeId object) {
  const Node &was = *before.find(object), &is = *draft.find(object);
  const std::shared_ptr<const geometry::Path> own = ownOutlineOf(was).path;
  if (!own || !was.details || was.details->links.followers.empty()) return;
  // Bending may add nodes and so change the numbers. The tied place is traced to the node of the
  // unbent outline whose old image is within 2 units, that node is sent through the new bends, and
  // the number is read off there. If no such node is found, or it has no image, the old number
  // stays.
  const auto pointNow = [&](int point) {
    const auto place = objectPoint(before, was, point);
    for (std::size_t i = 0; place && i < own->points.size(); ++i) {
      const auto there =
          own->types[i].isNode() ? bentPlace(was, RealPoint(own->points[i])) : std::nullopt;
      if (!there || length(*there - *place) > 2) continue;
      const auto now = bentPlace(is, RealPoint(own->points[i]));
      return now ? pointAt(draft.version(), is, *now) : point;
    }
    return point;
  };
  retie(draft, {object}, was.details->links.followers, [&](const Node&, const Link& tie) {
    return tie.on(object, tie.point >= 0 ? pointNow(tie.point) : tie.point);
  });
}

// Passes the ties to others by place alone, as none of the heirs stands for the object.
void leaveTies(Draft& draft, const Version& before, NodeId object,
               const std::vector<NodeId>& heirs) {
  const Node& node = *before.find(object);
  if (!node.details) return;
  retie(draft, {object}, node.details->links.followers, [&](const Node& line, const Link& tie) {
    return heldOn(draft, before, line, tie, heirs, false);
  });
}

void tieToHeirs(Draft& draft, const Version& before, NodeId object,
                const std::vector<NodeId>& heirs) {
  for (const NodeId id : followersOf(before, {object})) {
    const Node* const line = draft.find(id);
    if (!line) continue;
    const std::vector<Link>& ties = before.find(id)->details->links.to;
    std::vector<Link> links = line->details->links.to;
    for (Link& link : links) {
      const auto was = std::ranges::find(ties, link.role, &Link::role);
      // Takes up only links that have lost their object. Which object that was is read from the
      // old tie in the same role; links that found another one meanwhile are left alone.
      if (link.node == noNode && was != ties.end() && was->node == object && isTie(*line, *was))
        link = heldOn(draft, before, *line, *was, heirs, false);
    }
    draft.link(id, std::move(links));
  }
}

// Unties the lines, makes the change, and ties them to what `heirOf` names. `way` moves the lines
// beforehand, to where the heirs are expected.
void tieAnew(Draft& draft, const std::vector<NodeId>& lines, const Matrix& way,
             const std::function<void()>& change, const std::function<NodeId(NodeId)>& heirOf) {
  if (lines.empty()) return change();
  const Version before = draft.version();
  // A second draft, just for reading: in it the tied objects are moved as the lines are, so that
  // the old points can be looked up where the heirs have theirs.
  Draft gone(before);
  std::set<NodeId> moved;
  for (const NodeId line : lines) {
    std::vector<Link> others = before.find(line)->details->links.to;
    std::erase_if(others, [&](const Link& link) {
      if (!isTie(*before.find(line), link)) return false;
      // Both ends may be tied to the same object, which must be moved only once.
      if (!way.isIdentity() && moved.insert(link.node).second) gone.transform(link.node, way);
      return true;
    });
    // Without their ties the lines can't be dragged along by the change or by moving the objects.
    draft.link(line, std::move(others));
    if (!way.isIdentity()) draft.transform(line, way);
  }
  change();
  draft.beginNextStep();
  for (const NodeId id : lines) {
    const Node* const line = draft.find(id);
    if (!line) continue;
    std::vector<Link> links = before.find(id)->details->links.to;
    for (Link& link : links) {
      const NodeId heir = before.find(link.node) && isTie(*line, link) ? heirOf(link.node) : noNode;
      // If the heir is the object itself, the old link is simply put back. One whose object is
      // gone and has no heir becomes a free end.
      if (heir != link.node && draft.find(heir))
        link = heldOn(draft, gone.version(), *line, link, {heir}, false);
      if (!draft.find(link.node)) link.node = noNode;
    }
    draft.link(id, std::move(links));
  }
}

std::vector<NodeId> linesOn(const Version& version, const std::vector<NodeId>& objects) {
  std::vector<NodeId> pieces;
  for (const NodeId object : objects)
    forEachWithin(version, *version.find(object), [&](const Node& node) {
      if (isFollowed(node)) pieces.push_back(node.id);
    });
  std::vector<NodeId> lines = followersOf(version, pieces);
  std::erase_if(lines, [&](NodeId id) {
    const Node& line = *version.find(id);
    // Only dimensions that lie outside the objects count; one within moves with its whole anyway.
    return line.pathType != PathType::dimension ||
           std::ranges::any_of(objects, [&](NodeId all) { return version.isWithin(line, all); });
  });
  return lines;
}

// A single free end, or one on an object elsewhere, makes it false.
bool isTiedWithin(const Version& version, NodeId line, NodeId whole) {
  return std::ranges::all_of(version.find(line)->details->links.to, [&](const Link& link) {
    const Node* const object = version.find(link.node);
    return object && version.isWithin(*object, whole);
  });
}

void raiseTies(Draft& draft, NodeId shape) {
  const Version now = draft.version();
  const Node* const body = pulledUpFrom(now, *now.find(shape));
  if (!body) return;
  const std::vector<NodeId> sides = partsOf(now, body->id);
  const auto isSeen = [&](const Node& line, const Link& tie) {
    const auto end = endOf(line, tie.role);
    // An end is hidden if it lies inside one of the sides, not on its edge. A single side that
    // covers it is enough.
    return end && std::ranges::none_of(sides, [&](NodeId id) {
             const Node& side = *now.find(id);
             return side.path && surrounds(side, *end) && !runsThrough(side, *end);
           });
  };
  // Chosen are dimensions with all their ties within the shape and none of their ends in sight. If
  // one end can still be seen, the whole line stays where it is.
  std::vector<NodeId> lines = linesOn(now, {shape});
  std::erase_if(lines, [&](NodeId id) {
    const Node& line = *now.find(id);
    return !isTiedWithin(now, id, shape) ||
           std::ranges::any_of(line.details->links.to,
                               [&](const Link& tie) { return isSeen(line, tie); });
  });
  tieAnew(
      draft, lines, wayToSight(now, *now.find(shape)), [] {},
      [&](NodeId object) {
        // The body is there already, so nothing is left to change. Ties to the shape itself go to
        // the lid, those to objects within it to their images on top.
        return object == shape ? lidOf(now, *body)->id : imageOnTop(now, *now.find(object));
      });
}

void lowerTies(Draft& draft, NodeId body, const std::function<void()>& change) {
  const Version before = draft.version();
  const Node* const whole = before.find(body);
  const Node* const lid = whole && isBody(*whole) ? lidOf(before, *whole) : nullptr;
  if (!lid) return change();
  std::vector<NodeId> lines = linesOn(before, {lid->id});
  std::erase_if(lines, [&](NodeId line) { return !isTiedWithin(before, line, lid->id); });
  // The opposite of `raiseTies`: the lines go back by the inverse way to the objects that the lid
  // was made from. All of it is reckoned from the version before, since the change may take the
  // lid away.
  tieAnew(draft, lines, wayToSight(before, shapeOfBody(before, *lid)).inverted(), change,
          [&](NodeId piece) { return modelOf(before, piece); });
}

void leaveTiesToOutline(Draft& draft, NodeId object) {
  const Node* node = draft.find(object);
  if (!node || !node->path || !node->details || node->details->links.followers.empty() ||
      !geometry::hasClosedSubpath(*node->path))
    return;
  const Version before = draft.version();
  node = before.find(object);
  const Node* const page = before.pageOf(*node);
  if (!page || isEffectGroup(*before.parent(*node))) return;
  // The start and the middle of each side stand for the outline. Corners alone would not do: a
  // circle through the corners of a square meets those but misses the middles.
  std::vector<RealPoint> places;
  for (const geometry::Segment& side : sidesOf(*node))
    places.insert(places.end(), {side.start, side.at(0.5)});
  std::vector<NodeId> alike;
  for (const Node* const other : before.drawn(*page, before.box(*node))) {
    const auto isThere = [&](RealPoint place) { return runsThrough(*other, place); };
    if (other != node && std::ranges::all_of(places, isThere)) alike.push_back(other->id);
  }
  // Without another outline in the same place the ties stay with the object.
  if (!alike.empty()) leaveTies(draft, before, object, alike);
}

void keepTiesToParts(Draft& draft, const Version& before, const std::vector<NodeId>& objects,
                     const std::vector<NodeId>& parts) {
  // The last part lies in front, and `heldOn` prefers earlier heirs, so the list is turned round.
  const std::vector<NodeId> frontmostFirst(parts.rbegin(), parts.rend());
  const auto change = [&](const Node& line, const Link& tie) {
    Link held = heldOn(draft, before, line, tie, frontmostFirst, false);
    // A point at the old place settles it. Without one, a part that runs like the old object lends
    // its point of the same number, the old object itself first if it is still among the parts.
    if (held.point != snapIndex::none) return held;
    // Of a part that is new nobody knows how far it has moved.
    if (std::ranges::count(parts, tie.node) > 0) held.node = tie.node;
    if (tie.point == snapIndex::none) return held;
    std::vector<NodeId> alike = frontmostFirst;
    std::erase_if(alike,
                  [&](NodeId id) { return !runsAlike(*before.find(tie.node), *draft.find(id)); });
    if (alike.empty()) return held;
    const bool goesOn = std::ranges::count(alike, tie.node) > 0;
    return tie.on(goesOn ? tie.node : alike.front(), tie.point);
  };
  retie(draft, objects, followersOf(before, objects), change);
}

/// For a corner of a body that is gone, or before which another side runs now: what was tied to it
/// holds on the end at which it lay. Of a far end that nobody sees there are only corners, and
/// dimensions lie apart from the nearest one. All goes on with `piece` where nothing tells.
static Link heldOnEnd(const Version& before, const Node& follower, const Link& old,
                      RealPoint corner, RealPoint there, const Version& version, NodeId piece) {
  constexpr double little = 0.001;
  // Tells from which end of the old body the corner came. Near 0 it is held on the shape, between
  // the ends on the piece, and near 1 on the lid, if there is one.
  const auto part = partOfDepth(before, *before.find(old.node), corner);
  const auto on = [&](NodeId object) { return old.on(object, snapIndex::none); };
  if (part && *part < little) return on(shapeOfBody(version, piece));
  if (!part || *part < 1 - little) return on(piece);
  const Node& body = *bodyOf(version, *version.find(piece));
  if (const Node* const lid = lidOf(version, body)) return on(lid->id);
  Link held = on(piece);
  if (partOfDepth(version, *version.find(piece), there) == 1) return held;
  // The limit is 0 for all but dimensions, so that no corner can be nearer and they stay on the
  // piece.
  double nearest = follower.pathType == PathType::dimension ? HUGE_VAL : 0;
  for (const NodeId id : partsOf(version, body.id)) {
    const Node& side = *version.find(id);
    for (const geometry::Segment& edge : sidesOf(side)) {
      const double away = length(edge.start - there);
      if (away >= nearest || partOfDepth(version, side, edge.start) < 1 - little) continue;
      nearest = away;
      // The end keeps its place and is marked as standing apart from the corner to which it is
      // tied.
      held = {old.role, id, pointAt(version, side, edge.start), true};
    }
  }
  return held;
}

void holdOnShape(Draft& draft, const std::vector<NodeId>& parts) {
  const Version& last = draft.before();
  retie(draft, parts, followersOf(last, parts), [&](const Node& follower, const Link& tie) {
    const Node* const side = last.find(tie.node);
    const Node* const line = last.find(follower.id);
    const auto end = side && line ? endOf(*line, tie.role) : std::nullopt;
    // Ties that have a point, or that are led away from their object, are left alone.
    if (!end || tie.point != snapIndex::none || tie.isApart) return tie;
    const NodeId shape = shapeOfBody(last, tie.node);
    const auto part = partOfDepth(last, *side, *end);
    if (part == 0) return tie.on(shape, snapIndex::none);
    if (!part || part == 1) return tie;
    const RealPoint way = wayOf(effectOf(*bodyAround(last, *side)));
    // Goes back along the edge to the corner of the shape where it begins. With a depth of (0,
    // 20), an end at (30, 10) is halfway and leads to (30, 0). A negative number is a midpoint or
    // nothing, and then the tie stays.
    const int corner = pointAt(last, *last.find(shape), *end - way * *part, samePlace);
    return corner < 0 ? tie : Link{tie.role, shape, corner, true};
  });
}

void takeTiesAlong(Draft& draft, const Version& before, const std::vector<NodeId>& objects,
                   const std::vector<NodeId>& parts, const PlaceNow& placeNow, bool isBody) {
  // Works out one tie from what it was before the change. None means that the link in the draft is
  // good as it is.
  const auto alongWith = [&](const Node& follower, const Link& old,
                             bool isOtherFree) -> std::optional<Link> {
    if (std::ranges::count(objects, old.node) == 0 || !isOnPath(old.point) || parts.empty())
      return std::nullopt;
    const Node& was = *before.find(old.node);
    const auto place = objectPoint(before, was, old.point);
    const auto there = place ? placeNow(was, *place) : std::nullopt;
    // A seen end of a curve wanders as the body turns, so its place tells little. If the part has
    // one under the same number again, that is meant unless another part has a seen end at the
    // expected place.
    const bool isSame = std::ranges::count(parts, old.node) > 0 &&
                        runsAlike(was, *draft.find(old.node)) &&
                        isSeenEnd(before, was, old.point) &&
                        isSeenEnd(draft.version(), *draft.find(old.node), old.point);
    const auto pointOn = [&](const Node& part) {
      if (!there) return snapIndex::none;
      // As the middle of a hole.
      const bool isHidden = old.point <= snapIndex::firstHidden;
      if (isHidden) return hiddenPointAt(part, *there);
      // A corner can lie where the middle of an edge in front of it is seen.
      const int point = pointAt(draft.version(), part, *there, samePlace);
      // A tie to a node must not turn into one to a midpoint that happens to lie there.
      return old.point >= 0 && point < 0 ? snapIndex::none : point;
    };
    // From front to back, so that where parts share a corner the foremost gets the tie.
    for (const NodeId part : std::views::reverse(parts)) {
      const int point = pointOn(*draft.find(part));
      const bool isMeant = !isSame || isSeenEnd(draft.version(), *draft.find(part), point);
      if (point != snapIndex::none && isMeant) return old.on(part, point);
    }
    if (isSame) return old;
    // Behind the body it goes on at the corner of the shape from which that was made.
    const NodeId shape = shapeOfBody(draft.version(), parts.back());
    const int hidden = isBody ? pointOn(*draft.find(shape)) : snapIndex::none;
    if (hidden != snapIndex::none) return old.on(shape, hidden);
    const bool hasStayed = there && isSamePlace(*there, *place);
    const NodeId any = std::ranges::count(parts, old.node) > 0 ? old.node : parts.back();
    // The sides of a body that was turned tell no longer.
    const bool isJoined = draft.find(any)->parent != was.parent;
    // A corner that stayed but is found no more is held on its end of the body if it is a body's
    // or the line has another free end. One that moved is treated so only for a body whose parts
    // have got a new parent.
    if (hasStayed ? isBody || isOtherFree : isBody && isJoined)
      return heldOnEnd(before, follower, old, *place, *there, draft.version(), any);
    return isBody ? std::optional(old.on(any, snapIndex::none)) : std::nullopt;
  };
  for (const NodeId id : followersOf(before, objects)) {
    const Node* const follower = draft.find(id);
    const std::vector<Link>& old = before.find(id)->details->links.to;
    // Old and new links are matched by their position in the list, which makes sense only while
    // there are equally many.
    if (!follower || follower->details->links.to.size() != old.size()) continue;
    std::vector<Link> links = follower->details->links.to;
    // Where neither end has its corner any more, both stay.
    const bool hasFreeEnd = std::ranges::any_of(links, [&](const Link& link) {
      const Node* const part = draft.find(link.node);
      return isTie(*follower, link) &&
             (!part || link.point == snapIndex::none || hiddenPoint(*part, link.point));
    });
    for (std::size_t i = 0; i < links.size(); ++i)
      if (isTie(*follower, old[i]))
        links[i] = alongWith(*follower, old[i], hasFreeEnd).value_or(links[i]);
    if (links != follower->details->links.to) draft.link(id, std::move(links));
  }
}

void keepTiesToPieces(Draft& draft, const Version& before, NodeId object,
                      const std::vector<NodeId>& pieces) {
  if (!before.find(object)->details) return;
  // The words on the line are shared out first, because `keepTies` passes over text. All ties are
  // looked at then, and a number survives only where the point has not moved.
  keepWords(draft, object, pieces);
  keepTies(draft, before, object, pieces, true, true);
}

}  // namespace document
