#include "tools/base/MovedTies.h"

#include <algorithm>
#include <functional>

#include "base/Directions.h"
#include "document/CoveredAreas.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/Recipe.h"
#include "document/Standing.h"
#include "document/TextShapes.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Ruler.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/Ties.h"

namespace tools {

namespace {

/// Of shapes that are made from it and begin at their origin.
RealPoint ownSize(const document::Node& node) {
  const document::Recipe* recipe = node.details ? node.details->recipe.get() : nullptr;
  const auto sizeOf = [](const auto& shape) {
    return RealPoint(double(shape.width), double(shape.height));
  };
  if (!recipe) return {};
  if (const auto* rectangle = recipe->as<document::RectangleRecipe>()) return sizeOf(*rectangle);
  if (const auto* ellipse = recipe->as<document::EllipseRecipe>()) return sizeOf(*ellipse);
  if (const auto* polygon = recipe->as<document::PolygonRecipe>()) return sizeOf(*polygon);
  if (const auto* live = recipe->as<document::LiveShapeRecipe>()) return sizeOf(*live);
  return {};
}

/// A typed size changes the shape and not its transformation.
Matrix growth(const document::Node& was, const document::Node& is) {
  const RealPoint before = ownSize(was), now = ownSize(is);
  const auto factor = [](double from, double to) { return from != 0 && to != 0 ? to / from : 1; };
  return Matrix::scaling(factor(before.x, now.x), factor(before.y, now.y));
}

/// Groups lie where their members do, and all of these move alike when the whole does. Words along
/// a line lie where that does.
document::NodeId placedMember(const document::Version& version, document::NodeId id) {
  const document::Node* node = version.find(id);
  for (; node && node->treeNodeType == document::TreeNodeType::group && !node->children.isEmpty();
       node = version.find(id)) {
    id = node->children.back();
  }
  const document::NodeId line = node ? document::lineUnder(*node) : document::noNode;
  return line == document::noNode ? id : line;
}

geometry::Ruler rulerOf(const document::Node& line) {
  geometry::Path path = *line.path;
  path.transform(line.transformation);
  return geometry::Ruler(path);
}

/// The same point may have had another number, as an arc gets nodes when it is opened further, or
/// was one of another part of its body, which shows other sides once it is turned.
document::Link tieBefore(const document::Draft& draft, const document::Node& follower,
                         const document::Link& tie) {
  const document::Node* const before = draft.before().find(follower.id);
  if (!before || !before->details) return tie;
  const document::NodeId shape = shapeOfBody(draft.version(), tie.node);
  const std::vector<document::Link>& ties = before->details->links.to;
  const auto last = std::ranges::find_if(ties, [&](const document::Link& each) {
    return each.role == tie.role && shapeOfBody(draft.before(), each.node) == shape;
  });
  return last == ties.end() || last->point == document::snapIndex::none ? tie : *last;
}

/// Whether a shape was cut or welded: it has become another one, and stays where it was.
bool isAnother(const document::Draft& draft, document::NodeId shape) {
  const document::Node *const was = draft.before().find(shape), *const is = draft.find(shape);
  return !was || (was->path && is->path && was->path != is->path && !hasSameNodes(*was, *is));
}

/// How far an end goes whose body was joined to another one.
RealPoint wayIntoWhole(const document::Draft& draft, const document::Node& line,
                       const document::Link& tie, RealPoint last) {
  const document::NodeId was = line.details ? line.details->links.find(tie.role) : document::noNode;
  const document::Node* const piece = draft.find(was) ? nullptr : draft.before().find(was);
  if (!piece || !bodyAround(draft.before(), *piece)) return {};
  const document::Node* const whole = bodyOf(draft.version(), *draft.find(tie.node));
  return whole ? wayInto(*whole, draft.before(), *piece, last) : RealPoint();
}

/// What an effect has made of one object goes with that, and with the depth of its body; a place on
/// the object itself goes with that alone, and so does the corner that a round one would have.
std::optional<Matrix> moveOfMade(const document::Draft& draft, document::NodeId id,
                                 std::optional<RealPoint> place, bool asOneAlone) {
  const document::Node* const part = draft.find(id);
  const document::Node* const group = part ? draft.version().parent(*part) : nullptr;
  const document::Node* const before = group ? draft.before().find(group->id) : nullptr;
  if (!before || !document::isEffectGroup(*before) || !document::isEffectGroup(*group))
    return std::nullopt;
  const std::vector<document::NodeId> controls = document::controlsOf(*group);
  const document::Node* const was =
      controls.size() == 1 ? draft.before().find(controls.front()) : nullptr;
  if (controls.size() == 1 && isAnother(draft, controls.front())) return Matrix();
  const auto move = was ? moveOfObject(draft, was->id) : std::nullopt;
  if (!move) return std::nullopt;
  const RealPoint depth = wayOf(document::effectOf(*before)), wayBefore = move->mapVector(depth);
  // The front corner of a cube is seen right before the rear one of its foot.
  const bool isOfOtherEnd =
      place && isCornerOfOtherEnd(draft.before(), *was, *before, *place, depth);
  // The far side of its outline runs behind what is seen of the body.
  const document::Node* const piece = draft.before().find(id);
  const bool isAmidSide =
      place && piece && piece->path && !runsThrough(*piece, *place) && surrounds(*piece, *place);
  const bool isOnShape =
      place && !isAmidSide &&
      ((runsThrough(*was, *place) && !isOfOtherEnd) || document::hasCutCornerAt(*was, *place));
  if (isOnShape) return move;
  // When nodes of the shape are moved, the sides go with these.
  const document::Node& is = *draft.find(was->id);
  const bool hasMovedNodes = is.path && was->path && is.path != was->path && hasSameNodes(*was, is);
  if (asOneAlone && hasMovedNodes) return std::nullopt;
  const RealPoint way = wayOf(document::effectOf(*group)), further = way - wayBefore;
  const bool isOnSide = place && piece && !isOfOtherEnd;
  const RealPoint rest =
      further * (isOnSide ? partOfDepth(draft.before(), *piece, *place).value_or(1) : 1);
  return then(*move, Matrix::translation(rest.x, rest.y));
}

/// Where a place on an object lies once that was bent, led elsewhere or given other nodes.
std::optional<RealPoint> placeOnChanged(const document::Draft& draft, document::NodeId id,
                                        RealPoint last, bool isOnSide) {
  const document::Node *const was = draft.before().find(id), *const is = draft.find(id);
  if (!was || !is) return std::nullopt;
  if (const auto bent = document::placeAfterBending(*was, *is, last)) return bent;
  if (const auto onLine = placeOnLine(draft, id, last)) return onLine;
  return isOnSide ? document::placeAfterMovingNodes(*was, *is, last) : std::nullopt;
}

/// Where a corner of an outline lies of which nodes may have been moved.
std::optional<RealPoint> cornerNow(const document::Draft& draft, const document::Node& was,
                                   RealPoint corner) {
  const document::Node* const is = draft.find(was.id);
  if (!is || !was.path || !is->path || !hasSameNodes(was, *is)) return std::nullopt;
  std::optional<RealPoint> there;
  findObjectPoints(draft.before(), was, {document::SnapKind::node}, corner, document::samePlace,
                   [&](const document::SnapPoint& node) {
                     if (const auto place = objectPoint(draft.version(), *is, node.index))
                       there = place;
                   });
  return there;
}

/// Where a place on the shape of a part has gone.
std::optional<RealPoint> placeOnShape(const document::Draft& draft, const document::Node& was,
                                      RealPoint last) {
  if (const auto there = placeOnChanged(draft, was.id, last, true)) return there;
  const auto move = moveOfObject(draft, was.id);
  return move ? std::optional(move->map(last)) : std::nullopt;
}

/// The end of a body that stands in front of its shape goes as the same place on the shape does.
/// Where only the outlines of the body are left, it is one of these.
std::optional<RealPoint> placeOnLid(const document::Draft& draft, const document::Node& lid,
                                    RealPoint last) {
  const document::Version &before = draft.before(), &now = draft.version();
  if (const document::Node* const left = now.find(lid.id); left && !isLid(now, *left))
    return std::nullopt;
  const document::Node& was = document::shapeOfBody(before, lid);
  const auto there = placeOnShape(draft, was, last - wayToTop(before, was));
  return there ? std::optional(*there + wayToTop(now, *now.find(was.id))) : std::nullopt;
}

/// A corner of a body that no side of it shows, as at the foot of one that was mirrored, goes as
/// that of the shape does when nodes of it are moved.
std::optional<RealPoint> placeAtHiddenCorner(const document::Draft& draft, document::NodeId id,
                                             RealPoint last) {
  const document::Version &before = draft.before(), &now = draft.version();
  const document::Node* const piece = before.find(id);
  const document::Node* const body = piece ? bodyAround(before, *piece) : nullptr;
  if (!body || !now.find(body->id)) return std::nullopt;
  const document::Node& was = *before.find(document::shapeOfBody(before, id));
  const document::Node* const is = now.find(was.id);
  if (!is || was.path == is->path) return std::nullopt;
  const bool isOfOtherEnd =
      isCornerOfOtherEnd(before, was, *body, last, wayOf(document::effectOf(*body)));
  const auto depthIn = [&](const document::Version& version) {
    return isOfOtherEnd ? wayOf(document::effectOf(*version.find(body->id))) : RealPoint();
  };
  const auto there = cornerNow(draft, was, last - depthIn(before));
  return there ? std::optional(*there + depthIn(now)) : std::nullopt;
}

/// Where the corner was, and is, from which an end lies apart, if that was rounded or cut off
/// since: the end holds on a point beside it.
std::optional<std::pair<RealPoint, RealPoint>> cutCornerMeant(const document::Draft& draft,
                                                              const document::Node& line,
                                                              const document::Link& tie,
                                                              RealPoint point) {
  const document::Version &before = draft.before(), &now = draft.version();
  const RealPoint end = *document::endOf(line, tie.role);
  const Matrix& measured = line.details->recipe->as<document::DimensionRecipe>()->plane;
  const RealPoint out = document::wayOutOf(measured, before.data().drawingProfile);
  const auto leadsToEnd = [&](RealPoint from) {
    return document::isSamePlace(end, from) || isAlong(end - from, out);
  };
  const document::Node* const was = before.find(shapeOfBody(draft.version(), tie.node));
  const document::Node* const is = was ? now.find(was->id) : nullptr;
  if (!is || !hasSameNodes(*was, *is) || out == RealPoint() || leadsToEnd(point))
    return std::nullopt;
  const RealPoint depth = wayToFarEnd(before, *was), depthNow = wayToFarEnd(now, *is);
  for (const double share : {1, 0})
    for (const int corner : document::cornersCutFrom(*was, point - depth * share)) {
      const RealPoint from = *document::hiddenPoint(*was, corner) + depth * share;
      const auto to = document::hiddenPoint(*is, corner);
      if (to && leadsToEnd(from)) return std::pair(from, *to + depthNow * share);
    }
  return std::nullopt;
}

/// How far an end goes that lies apart from its point, when that goes from one place to another.
RealPoint moveApart(const document::Draft& draft, const document::Node& line,
                    const document::Link& tie, RealPoint from, RealPoint to) {
  if (const auto corner = cutCornerMeant(draft, line, tie, from)) std::tie(from, to) = *corner;
  const RealPoint end = *document::endOf(line, tie.role), way = end - from;
  const std::optional<Matrix>& plane = draft.planeOfMoves();
  const Matrix& measured = line.details->recipe->as<document::DimensionRecipe>()->plane;
  auto whole = moveOfAll(draft, line);
  // Where one part is laid onto another plane, the others are still to follow.
  if (!whole && !plane) {
    const auto own = moveOfObject(draft, shapeOfBody(draft.version(), tie.node));
    if (own && !document::staysOnPlane(measured, *own)) whole = own;
  }
  if (!whole) return to - from;
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  // What turns on the measured plane leaves a way as it is that leads out of that.
  const bool isKept = plane && document::isTurned(measured, *plane) &&
                      isAlong(way, document::wayOutOf(*plane, profile));
  if (!isKept) return to - from + whole->mapVector(way) - way;
  return to - from + way * (document::growthOnPlane(*whole, profile, plane).value_or(1) - 1);
}

/// What has moved, turned, mirrored or scaled a connector with all that it holds on to. None where
/// an end has gone another way.
std::optional<Matrix> moveOfWhole(const document::Draft& draft, const document::Node& was,
                                  const document::Node& line) {
  const Ends before = *endsOf(&was), now = *endsOf(&line);
  const auto leadsToEnds = [&](const Matrix& move) {
    constexpr double same = 0.1 * unitsPerMillimetre;
    return length(move.map(RealPoint(before.first)) - now.first) <= same &&
           length(move.map(RealPoint(before.second)) - now.second) <= same;
  };
  std::vector<document::NodeId> telling = {line.id};
  if (line.details)
    for (const document::Link& tie : line.details->links.to) telling.push_back(tie.node);
  for (const document::NodeId id : telling)
    if (const auto move = moveOfObject(draft, id); move && leadsToEnds(*move)) return move;
  return std::nullopt;
}

}  // namespace

std::optional<Ends> endsOf(const document::Node* connector) {
  if (!connector || !connector->path || connector->path->points.size() < 2) return std::nullopt;
  const std::vector<Point>& points = connector->path->points;
  return Ends(connector->transformation.map(points.front()),
              connector->transformation.map(points.back()));
}

bool isOnlyMoved(const document::Node& before, const document::Node& after) {
  const auto was = before.path, is = after.path;
  if (!was || was->points.size() != is->points.size()) return false;
  const auto wayOf = [&](std::size_t i) {
    return RealPoint(after.transformation.map(is->points[i])) -
           RealPoint(before.transformation.map(was->points[i]));
  };
  for (std::size_t i = 1; i < is->points.size(); ++i)
    if (length(wayOf(i) - wayOf(0)) > 2) return false;
  return true;
}

std::optional<RealPoint> placeOnLine(const document::Draft& draft, document::NodeId id,
                                     RealPoint last) {
  const document::Node* const line = draft.find(id);
  if (!line || !endsOf(line)) return std::nullopt;
  const bool isOfDimension = document::isPartOfDimension(draft.version(), *line);
  if (!isOfDimension && line->pathType != document::PathType::connector) return std::nullopt;
  const document::Node* const was = draft.before().find(id);
  // That lies and grows as what it measures.
  const bool goesInProportion = isOfDimension && was && !isOnlyMoved(*was, *line);
  if (const std::optional<Ends> before = endsOf(was)) {
    const Ends now = *endsOf(line);
    // Where one line ends, the other goes on.
    if (last == RealPoint(before->first)) return RealPoint(now.first);
    if (last == RealPoint(before->second)) return RealPoint(now.second);
    if (isOnlyMoved(*was, *line))
      last = last + (RealPoint(now.first) - RealPoint(before->first));
    else if (const auto move = isOfDimension ? std::nullopt : moveOfWhole(draft, *was, *line))
      last = move->map(last);
  }
  const geometry::Ruler ruler = rulerOf(*line);
  double place = ruler.nearestDistance(last);
  // It belongs to neither end, also when one of them has passed it.
  if (was && endsOf(was) && (goesInProportion || place <= 0 || place >= ruler.length())) {
    const geometry::Ruler before = rulerOf(*was);
    if (before.length() > 0)
      place = before.nearestDistance(last) / before.length() * ruler.length();
  }
  return ruler.at(place).point;
}

std::optional<RealPoint> placeOf(const document::Version& version, const document::Node& follower,
                                 const document::Link& tie) {
  if (!isInReach(version, follower, tie)) return std::nullopt;
  const document::Node* object = version.find(tie.node);
  const bool isGroup = object->treeNodeType != document::TreeNodeType::object;
  if (tie.isApart || (isGroup && version.isWithin(follower, tie.node))) return std::nullopt;
  return objectPoint(version, *object, tie.point);
}

std::optional<Matrix> moveOfObject(const document::Draft& draft, document::NodeId id,
                                   std::optional<RealPoint> place) {
  id = placedMember(draft.version(), id);
  if (const auto made = moveOfMade(draft, id, place, false)) return made;
  const document::Node* was = draft.before().find(id);
  const document::Node* object = draft.find(id);
  if (!was || !object) return std::nullopt;
  const Matrix &past = was->transformation, &now = object->transformation;
  if (!past.isInvertible()) return std::nullopt;
  const Matrix grown = growth(*was, *object);
  // What is only shifted on a slanting plane would turn a little by rounding.
  const bool isShifted = past.a == now.a && past.b == now.b && past.d == now.d && past.e == now.e;
  if (isShifted && grown.isIdentity()) return Matrix::translation(now.c - past.c, now.f - past.f);
  return then(then(past.inverted(), grown), now);
}

std::optional<Matrix> moveOfAll(const document::Draft& draft, const document::Node& follower) {
  std::optional<Matrix> whole;
  constexpr double same = 1e-6;
  // What stands higher goes another way when all is turned on a plane, or laid onto one.
  const auto isOfHigher = [&](RealPoint further) {
    const std::optional<Matrix>& plane = draft.planeOfMoves();
    if (!plane) return !document::isTurned(*whole, {});
    const RealPoint up = document::wayOutOf(*plane, draft.version().data().drawingProfile);
    const RealPoint way = up - whole->mapVector(up);
    return length(way) > same && isAlong(further, way);
  };
  const auto isAlike = [&](const Matrix& move) {
    const auto leadsAlike = [&](RealPoint axis) {
      return length(move.mapVector(axis) - whole->mapVector(axis)) < same;
    };
    const RealPoint further = move.map(RealPoint()) - whole->map(RealPoint());
    return leadsAlike({1, 0}) && leadsAlike({0, 1}) &&
           (document::isSamePlace(further, {}) || isOfHigher(further));
  };
  for (const document::Link& tie : follower.details->links.to) {
    // Where a part is gone, the others tell.
    if (tie.node == document::noNode) continue;
    const auto move = moveOfObject(draft, shapeOfBody(draft.version(), tie.node));
    if (!whole) whole = move;
    if (!move || !isAlike(*move)) return std::nullopt;
  }
  return whole;
}

std::optional<Matrix> moveOf(const document::Draft& draft, const document::Node& follower,
                             const document::Link& tie) {
  if (!isInReach(draft.version(), follower, tie)) return std::nullopt;
  const document::Node* const line = draft.before().find(follower.id);
  const auto last = line ? document::endOf(*line, tie.role) : std::nullopt;
  if (const RealPoint way = last ? wayIntoWhole(draft, *line, tie, *last) : RealPoint();
      way != RealPoint())
    return Matrix::translation(way.x, way.y);
  const document::Link tieWas = tieBefore(draft, follower, tie);
  const document::Node* const was = draft.before().find(tieWas.node);
  if (!was) return std::nullopt;
  const document::Node* object = draft.find(tie.node);
  if (tie.point != document::snapIndex::none) {
    const auto before = objectPoint(draft.before(), *was, tieWas.point);
    const auto now = objectPoint(draft.version(), *object, tie.point);
    if (!before || !now) return std::nullopt;
    if (tie.isApart && isAnother(draft, shapeOfBody(draft.version(), tie.node))) return Matrix();
    const RealPoint way =
        tie.isApart && last ? moveApart(draft, *line, tie, *before, *now) : *now - *before;
    return Matrix::translation(way.x, way.y);
  }
  const document::NodeId member = placedMember(draft.version(), tie.node);
  // What has lost its node just now stays where that was.
  const bool isOnSide = tieWas.point == document::snapIndex::none;
  if (last && isOnSide) {
    const document::Node* const piece = draft.before().find(tie.node);
    auto there =
        piece && isLid(draft.before(), *piece) ? placeOnLid(draft, *piece, *last) : std::nullopt;
    if (!there) there = placeAtHiddenCorner(draft, tie.node, *last);
    if (there) return Matrix::translation(there->x - last->x, there->y - last->y);
  }
  if (const auto made = moveOfMade(draft, member, last, true)) return made;
  const auto now = last ? placeOnChanged(draft, member, *last, isOnSide) : std::nullopt;
  return now ? Matrix::translation(now->x - last->x, now->y - last->y)
             : moveOfObject(draft, tie.node, last);
}

}  // namespace tools
