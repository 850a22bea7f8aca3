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

/// Whether a shape was cut or welded: it has become another one, and stays where it was.
bool isAnother(const document::Draft& draft, document::NodeId shape) {
  const document::Node *const was = draft.before().find(shape), *const is = draft.find(shape);
  return !was || (was->path && is->path && was->path != is->path && !hasSameNodes(*was, *is));
}

/// What tells how an object lies: the shape of a body, and the one object from which an effect has
/// made it.
document::NodeId placedAs(const document::Draft& draft, document::NodeId id) {
  id = placedMember(draft.version(), id);
  const document::Node* const part = draft.find(id);
  const document::Node* const group = part ? draft.version().parent(*part) : nullptr;
  if (!group) return id;
  const std::vector<document::NodeId> controls = document::controlsOf(*group);
  return controls.size() == 1 ? placedAs(draft, controls.front()) : id;
}

/// The end may have held on another part of its body, which shows other sides once it is turned, or
/// on one that was joined to another body.
document::Link tieBefore(const document::Node& line, const document::Link& tie) {
  const std::vector<document::Link>& ties = line.details->links.to;
  const auto last = std::ranges::find(ties, tie.role, &document::Link::role);
  // Amid an edge it had no point yet.
  const bool hasSame = last != ties.end() && (last->point != document::snapIndex::none ||
                                              tie.point == document::snapIndex::none);
  return hasSame ? *last : document::Link{tie.role, tie.node, tie.point, tie.isApart};
}

/// Where a place on the outline or the face of an object has gone. One that was a node goes with
/// the whole.
std::optional<RealPoint> placeOnFace(const document::Draft& draft, document::NodeId id,
                                     RealPoint last, bool wasNode) {
  id = placedAs(draft, id);
  const document::Node *const was = draft.before().find(id), *const is = draft.find(id);
  if (!was || !is) return std::nullopt;
  if (const auto bent = document::placeAfterBending(*was, *is, last)) return bent;
  if (const auto onLine = placeOnLine(draft, id, last)) return onLine;
  const auto there = wasNode ? std::nullopt : document::placeAfterMovingNodes(*was, *is, last);
  if (there) return there;
  const auto move = moveOfObject(draft, id);
  return move ? std::optional(move->map(last)) : std::nullopt;
}

/// Where a place on a part has gone that is none of its points. On a body it lies as far from the
/// shape to the other end as before.
std::optional<RealPoint> placeOnPart(const document::Draft& draft, const document::Link& before,
                                     document::NodeId id, RealPoint last) {
  const document::Version& now = draft.version();
  const document::Node *const piece = draft.before().find(before.node), *const is = now.find(id);
  const document::Node* const bodyWas = piece ? bodyAround(draft.before(), *piece) : nullptr;
  const document::Node* const body = is ? bodyAround(now, *is) : nullptr;
  const bool wasNode = before.point != document::snapIndex::none;
  if (!bodyWas || !body) return placeOnFace(draft, id, last, wasNode);
  const double part = partOfDepth(draft.before(), *piece, last).value_or(0);
  const RealPoint foot = last - wayOf(document::effectOf(*bodyWas)) * part;
  // What was cut or welded has not moved.
  const bool isSame = shapeOfBody(draft.before(), before.node) == shapeOfBody(now, id);
  const auto there = isSame ? placeOnFace(draft, id, foot, wasNode) : foot;
  return there ? std::optional(*there + wayOf(document::effectOf(*body)) * part) : std::nullopt;
}

/// Where a way leads from a shape once that has turned. Along an edge of its body it goes with
/// that, which may stay upright.
RealPoint turnedWay(const document::Draft& draft, document::NodeId shape, const Matrix& turn,
                    RealPoint way) {
  const RealPoint was = wayToFarEnd(draft.before(), *draft.before().find(shape)),
                  is = wayToFarEnd(draft.version(), *draft.find(shape));
  const bool isAlongEdge = !turn.isTranslation() && was != RealPoint() && isAlong(way, was);
  return isAlongEdge ? is * (dot(way, was) / dot(was, was)) : turn.mapVector(way);
}

/// How far an end goes that lies apart from its point, when that goes from one place to another.
RealPoint moveApart(const document::Draft& draft, const document::Node& line,
                    const document::Link& tie, RealPoint from, RealPoint to) {
  const RealPoint end = *document::endOf(line, tie.role), way = end - from;
  const std::optional<Matrix>& plane = draft.planeOfMoves();
  const Matrix& measured = line.details->recipe->as<document::DimensionRecipe>()->plane;
  auto whole = moveOfAll(draft, line);
  // Where one part is laid onto another plane, the others are still to follow.
  if (!plane) {
    const auto own = moveOfObject(draft, shapeOfBody(draft.version(), tie.node));
    if (own && !document::staysOnPlane(measured, *own)) whole = own;
  }
  if (!whole) return to - from;
  const CDrawingProfile& profile = draft.version().data().drawingProfile;
  // What turns on the measured plane leaves a way as it is that leads out of that.
  if (!plane || !document::isTurned(measured, *plane))
    return to - from + turnedWay(draft, shapeOfBody(draft.version(), tie.node), *whole, way) - way;
  return to - from + way * (document::growthOnPlane(*whole, profile, plane).value_or(1) - 1);
}

/// What has changed a connector with all that it holds on to. None where an end has gone another
/// way.
std::optional<Matrix> moveOfWhole(const document::Draft& draft, const document::Node& was,
                                  const document::Node& line) {
  const Ends before = *endsOf(&was), now = *endsOf(&line);
  std::vector<document::NodeId> telling = {line.id};
  if (line.details)
    for (const document::Link& tie : line.details->links.to) telling.push_back(tie.node);
  return moveOfPlaces(draft, telling,
                      {{RealPoint(before.first), RealPoint(now.first)},
                       {RealPoint(before.second), RealPoint(now.second)}});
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
  if (const std::optional<Ends> before = endsOf(was)) {
    const Ends now = *endsOf(line);
    // Where one line ends, the other goes on.
    if (last == RealPoint(before->first)) return RealPoint(now.first);
    if (last == RealPoint(before->second)) return RealPoint(now.second);
    const auto move = isOfDimension ? std::nullopt : moveOfWhole(draft, *was, *line);
    if (move) last = move->map(last);
  }
  const geometry::Ruler ruler = rulerOf(*line);
  double place = ruler.nearestDistance(last);
  // That of a dimension grows as what it measures. On others it belongs to neither end, also when
  // one of them has passed it.
  if (was && endsOf(was) && (isOfDimension || place <= 0 || place >= ruler.length())) {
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

bool hasChanged(const document::Draft& draft, document::NodeId id) {
  id = placedMember(draft.version(), id);
  const document::Node *const was = draft.before().find(id), *const is = draft.find(id);
  return was && is && (was->transformation != is->transformation || was->path != is->path);
}

std::optional<Matrix> moveOfObject(const document::Draft& draft, document::NodeId id) {
  id = placedAs(draft, id);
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

std::optional<Matrix> moveOfPlaces(const document::Draft& draft,
                                   const std::vector<document::NodeId>& objects,
                                   const std::vector<std::pair<RealPoint, RealPoint>>& places) {
  for (const document::NodeId id : objects) {
    const auto move = moveOfObject(draft, id);
    if (!move) continue;
    const RealPoint rest = places.front().second - move->map(places.front().first);
    const Matrix whole = then(*move, Matrix::translation(rest.x, rest.y));
    if (std::ranges::all_of(places, [&](const auto& place) {
          return document::isSamePlace(whole.map(place.first), place.second);
        }))
      return whole;
  }
  return std::nullopt;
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

std::optional<RealPoint> placeHeldBy(const document::Draft& draft, const document::Node& follower,
                                     const document::Link& tie) {
  const document::Node* const line = draft.before().find(follower.id);
  const auto last = line && line->details ? document::endOf(*line, tie.role) : std::nullopt;
  if (!last || !isInReach(draft.version(), follower, tie)) return std::nullopt;
  const document::Link tieWas = tieBefore(*line, tie);
  const document::Node* const was = draft.before().find(tieWas.node);
  if (!was) return std::nullopt;
  const RealPoint held = heldPlace(draft.before(), tieWas, *last);
  // Its corner may have been rounded or cut off: the nearest point lies beside that.
  const auto point = objectPoint(draft.before(), *was, tieWas.point);
  return point == held && tie.point != document::snapIndex::none
             ? objectPoint(draft.version(), *draft.find(tie.node), tie.point)
             : placeOnPart(draft, tieWas, tie.node, held);
}

std::optional<RealPoint> placeOfEnd(const document::Draft& draft, const document::Node& follower,
                                    const document::Link& tie) {
  if (tie.isOnPoint()) return placeOf(draft.version(), follower, tie);
  const auto now = placeHeldBy(draft, follower, tie);
  if (!now || !tie.isApart) return now;
  const document::Node& line = *draft.before().find(follower.id);
  const RealPoint last = *document::endOf(line, tie.role);
  if (isAnother(draft, shapeOfBody(draft.version(), tie.node))) return last;
  return last +
         moveApart(draft, line, tie, heldPlace(draft.before(), tieBefore(line, tie), last), *now);
}

}  // namespace tools
