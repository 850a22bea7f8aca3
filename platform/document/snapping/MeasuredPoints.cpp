#include "document/snapping/MeasuredPoints.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "document/CoveredAreas.h"
#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/Rims.h"
#include "fills/Fill.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

/// Closer together than so many pixels no hand can choose between two places.
constexpr double apart = 5;

/// The corner within reach where a straight edge ends on which the pointer is. Measured across the
/// edge both say the same, and along it nothing ends anywhere else.
const SnapPoint& endOfEdge(const SnapPoint& onEdge, const std::vector<SnapPoint>& points,
                           const Surroundings& around) {
  if (onEdge.kind != SnapKind::edge) return onEdge;
  const geometry::Segment& edge = around.lines()[onEdge.line].segment;
  const SnapPoint* end = nullptr;
  for (const SnapPoint& point : points) {
    const bool isEnd = point.kind == SnapKind::node && point.object == onEdge.object &&
                       (isSamePlace(point.place, edge.start) || isSamePlace(point.place, edge.end));
    const auto distance = [&](const SnapPoint& each) { return length(each.place - onEdge.place); };
    if (edge.isLine && isEnd && (!end || distance(point) < distance(*end))) end = &point;
  }
  return end ? *end : onEdge;
}

bool isMiddleOfHole(const HiddenPlace& place) {
  return place.kind == SnapKind::centre && !isSamePlace(place.arcStart, place.arcEnd);
}

/// Whether a place beside the middle of a hole lies on the rim of another one. Of a plate about as
/// thick as the radius of its holes, their far rims are seen to run through these middles.
bool isOnFarRim(const Version& version, const SnapPoint& place, const SnapPoint& middle) {
  const Node* const object = version.find(place.object);
  const Node* const hole = version.find(middle.object);
  if (place.kind == SnapKind::centre || !object || !hole) return false;
  const auto rim = rimAt(*object, place.place);
  return rim && !isSamePlace(rim->middle, middle.place) &&
         std::ranges::any_of(hiddenPlacesNear(version, *hole, middle.place, samePlace),
                             isMiddleOfHole);
}

bool isAtLine(const Version& version, const Node& page, RealPoint pointer, double pixel) {
  const double within = apart * pixel;
  const Point place = rounded(pointer);
  const auto runsHere = [&](const Node* object) {
    return object->path && hasOutline(*object) && !isPartOfDimension(version, *object) &&
           geometry::nearestPlace(*object->path, place, within, object->transformation);
  };
  return std::ranges::any_of(version.drawn(page, Rect::between(place, place).grown(within)),
                             runsHere);
}

}  // namespace

bool isColourBelowLines(const Version& version, const Node& page, const Node& object,
                        RealPoint pointer, double pixel) {
  const bool isColour = object.fill && !object.fill->isNone() && !hasOutline(object);
  if (!isColour || !isAtLine(version, page, pointer, pixel)) return false;
  if (!object.path) return true;
  // One that stands on a line, or is crossed by an axis, ends elsewhere, too.
  const Point place = rounded(pointer);
  const Rect around = Rect::between(place, place).grown(2 * apart * pixel);
  geometry::Path edge = *object.path;
  edge.transform(object.transformation);
  const auto ends = geometry::crossings(edge, geometry::rectangle(around));
  return !ends.empty() && std::ranges::all_of(ends, [&](const geometry::PathCrossing& each) {
    return isAtLine(version, page, each.point, pixel);
  });
}

bool isPaintedOver(const Version& version, const Node& page, const Node& object, RealPoint place,
                   const std::function<bool(const Node&)>& counts) {
  const NodeId shape = shapeOfBody(version, object.id);
  const auto hides = [&](const Node* each) {
    return each->fill && !each->fill->isNone() && !isText(*each) &&
           version.isBehind(object, *each) && (!counts || counts(*each));
  };
  const bool isSide = object.id != shape;
  const auto isOnSameBody = [&](const Node* each) {
    return isSide && shapeOfBody(version, each->id) == shape;
  };
  // Between the ways in which sides mostly run.
  std::array<Point, 12> beside;
  for (std::size_t i = 0; i < beside.size(); ++i) {
    const double angle = (i + 0.5) * 2 * std::numbers::pi / beside.size();
    beside[i] = rounded(place + RealPoint{std::cos(angle), std::sin(angle)} * samePlace);
  }
  // What stands flush in a corner of a part hides nothing of it, though its outline runs there.
  const auto isOnObject = [&](Point there) {
    return object.path && object.transformation.isInvertible() &&
           surrounds(object, RealPoint(there));
  };
  const bool isOutside = std::ranges::none_of(beside, isOnObject);
  const auto isUnder = [&](const Node* each, Point there) {
    return covers(version, *each, there) && !isCutOff(version, *each, there);
  };
  Rect around;
  for (const Point there : beside) around.include(there);
  // Whoever locks a layer still sees what lies there.
  std::vector<const Node*> hiding = version.drawn(page, around);
  std::erase_if(hiding, [&](const Node* each) { return !hides(each); });
  // The sides of a body meet in its corners, and together hide none: one alone does.
  const auto hidesAlone = [&](const Node* each) {
    return isOnSameBody(each) &&
           std::ranges::all_of(beside, [&](Point there) { return isUnder(each, there); });
  };
  if (isSide && std::ranges::any_of(hiding, hidesAlone)) return true;
  return std::ranges::all_of(beside, [&](Point there) {
    if (!isOutside && !isOnObject(there)) return true;
    return std::ranges::any_of(
        hiding, [&](const Node* each) { return !isOnSameBody(each) && isUnder(each, there); });
  });
}

MeasuredPoints::MeasuredPoints(const Version& version, const Node& page, const SnapRequest& request,
                               double reach)
    : version_(version), page_(page), request_(request) {
  if (!request.measures) return;
  const double within = reach + apart * request.pixel;
  for (const Node* object : drawnAround(version, page, request.pointer, within)) {
    if (request.counts && !request.counts(*object)) continue;
    std::ranges::move(hiddenPlacesNear(version, *object, request.pointer, within),
                      std::back_inserter(hidden_));
  }
}

std::vector<SnapPoint> MeasuredPoints::middlesOfCorners(double reach) const {
  std::vector<SnapPoint> middles;
  constexpr double farthest = 20 * unitsPerMillimetre;
  const Point place = rounded(request_.pointer);
  for (const Node* object : version_.drawn(page_, Rect::between(place, place).grown(farthest))) {
    // On a slanting plane an arc can be narrow.
    const Rect& box = version_.box(*object);
    if (!box.grown(double(box.width()) + box.height() + reach).contains(place)) continue;
    if (request_.counts && !request_.counts(*object)) continue;
    std::ranges::move(middlesOfCornersNear(version_, *object, request_.pointer, reach),
                      std::back_inserter(middles));
  }
  return middles;
}

SnapPoint MeasuredPoints::meantBy(const SnapPoint& best, const std::vector<SnapPoint>& points,
                                  const Surroundings& around) const {
  if (!request_.measures)
    return best.kind < SnapKind::tangent ? middleFor(cornerInFront(best, points, around), points)
                                         : best;
  const SnapPoint shown = seenFor(best, points, around);
  const SnapPoint& end = endOfEdge(shown, points, around);
  const SnapPoint& seen = isPaintedOver(end.object, end.place) ? shown : end;
  return hiddenFor(centreOfDot(middleFor(cornerInFront(seen, points, around), points), points));
}

/// Nobody sees where a part has its middle, unless that is round or a nut.
bool MeasuredPoints::isUnseenMiddle(const SnapPoint& point) const {
  const Node* const object = version_.find(point.object);
  const auto isOfArcs = [&](const HiddenPlace& each) {
    return each.kind == SnapKind::centre && isSamePlace(each.place, point.place);
  };
  return request_.measures && point.index == snapIndex::centre && object &&
         object->pathType != PathType::ellipse && !isNut(version_, *object) &&
         std::ranges::none_of(hidden_, isOfArcs);
}

/// Whether the pointer is on a hole or a slot, but nearer to the rim.
bool MeasuredPoints::isRimNearer(const SnapPoint& middle, const std::vector<SnapPoint>& points,
                                 const Surroundings& around) const {
  const auto distance = [&](const SnapPoint& point) {
    return length(point.place - request_.pointer);
  };
  if (middle.kind != SnapKind::centre) return false;
  // The straight sides of a plate aren't those of its holes, and those of a pie meet in the middle.
  const Node* const object = version_.find(middle.object);
  const bool isSlot = object && object->path && object->pathType != PathType::ellipse &&
                      !isUnseenMiddle(middle) && geometry::subpathsOf(*object->path).size() == 1;
  return std::ranges::any_of(points, [&](const SnapPoint& point) {
    return point.kind == SnapKind::edge && point.object == middle.object &&
           (isSlot || !around.lines()[point.line].segment.isLine) &&
           distance(point) < distance(middle) && !isOnFarRim(version_, point, middle);
  });
}

/// What would be meant without middles, when the best point is one that nobody sees or points at,
/// and anything else lies beside the pointer.
SnapPoint MeasuredPoints::seenFor(const SnapPoint& middle, const std::vector<SnapPoint>& points,
                                  const Surroundings& around) const {
  const bool isRim = isRimNearer(middle, points, around);
  if (!isRim && !isUnseenMiddle(middle)) return middle;
  const double reach = apart * request_.pixel;
  // Sides of a part that has its middle there don't count when they lie farther away, and a hand
  // can choose between the two. The centre of its arc does, as of a disc that is cut off.
  const auto isBehindMiddle = [&](const SnapPoint& point) {
    const auto isItsMiddle = [&](const SnapPoint& each) {
      return each.index == snapIndex::centre && each.object == point.object &&
             isSamePlace(each.place, middle.place);
    };
    return !isRim && point.kind != SnapKind::centre &&
           length(point.place - middle.place) >= reach &&
           length(point.place - request_.pointer) > length(middle.place - request_.pointer) &&
           std::ranges::any_of(points, isItsMiddle);
  };
  // Lines count as twice as far away.
  SnapChoice choice(request_.pointer, 2 * reach, request_.pixel);
  for (const SnapPoint& point : points)
    if (length(point.place - request_.pointer) < reach && !isUnseenMiddle(point) &&
        !isBehindMiddle(point) && !(isRim && isSamePlace(point.place, middle.place)))
      choice.consider(point);
  return choice.best() ? *choice.best() : middle;
}

/// The corner or centre that is seen, when the best point lies behind what has it, or is a crossing
/// beside it where no hand can choose between the two.
const SnapPoint& MeasuredPoints::cornerInFront(const SnapPoint& best,
                                               const std::vector<SnapPoint>& points,
                                               const Surroundings& around) const {
  // It is only meant where nothing else lies beside the pointer.
  if (isUnseenMiddle(best)) return best;
  const auto isHidden = [&](const SnapPoint& point) {
    if (isUnseenMiddle(point) || isPaintedOver(point.object, point.place)) return true;
    if (point.crossingLine < 0) return false;
    const auto isOver = [&](int line) {
      return isPaintedOver(around.lines()[line].object, point.place);
    };
    return isOver(point.line) || isOver(point.crossingLine);
  };
  // Several objects can have one there, or less than a pixel beside it. An edge that only runs
  // there has none.
  const auto showsBest = [&](const SnapPoint& point) {
    const double within = point.kind < SnapKind::crossing ? request_.pixel : 0;
    return point.kind < SnapKind::tangent &&
           length(point.place - best.place) <= std::max(samePlace, within) && !isHidden(point);
  };
  const bool isBehind = isHidden(best);
  const auto shown = isBehind ? std::ranges::find_if(points, showsBest) : points.end();
  const bool isSeen = !isBehind || shown != points.end();
  if (isSeen && best.kind != SnapKind::crossing) return isBehind ? *shown : best;
  const auto nearest = [&](SnapKind last, RealPoint place, double within) {
    std::vector<std::pair<double, const SnapPoint*>> near;
    for (const SnapPoint& point : points) {
      const double distance = length(point.place - place);
      if (point.kind <= last && distance < within) near.emplace_back(distance, &point);
    }
    // Whether one is hidden takes long to find out.
    std::ranges::stable_sort(near, {}, [](const auto& each) { return each.first; });
    const auto seen =
        std::ranges::find_if_not(near, [&](const auto& each) { return isHidden(*each.second); });
    return seen == near.end() ? nullptr : seen->second;
  };
  const double reach = apart * request_.pixel;
  const SnapPoint* seen = isSeen ? nearest(SnapKind::centre, best.place, reach / 2)
                                 : nearest(SnapKind::centre, request_.pointer, reach);
  // Who measures a side doesn't mean what that hides beside the pointer.
  if (!seen && !isSeen && request_.measures)
    seen = nearest(SnapKind::edge, request_.pointer, reach);
  return seen ? *seen : best;
}

bool MeasuredPoints::isPaintedOver(NodeId id, RealPoint place) const {
  const Node* const object = version_.find(id);
  // What is dragged leaves the place that it hides.
  const auto counts = request_.isHeldByPoint ? request_.counts : nullptr;
  return object && document::isPaintedOver(version_, page_, *object, place, counts);
}

/// That of a hole, when this is on a far rim in it and no hand can choose between the two.
const SnapPoint& MeasuredPoints::middleFor(const SnapPoint& farRim,
                                           const std::vector<SnapPoint>& points) const {
  const auto middle = std::ranges::find_if(points, [&](const SnapPoint& point) {
    return point.kind == SnapKind::centre &&
           length(point.place - farRim.place) < widestDot(point.place) &&
           isOnFarRim(version_, farRim, point);
  });
  return middle == points.end() ? farRim : *middle;
}

/// Its centre, when this is on the rim of a hole where no hand can choose between the two.
const SnapPoint& MeasuredPoints::centreOfDot(const SnapPoint& rim,
                                             const std::vector<SnapPoint>& points) const {
  const Node* const hole = version_.find(rim.object);
  if (!hole || hole->pathType != PathType::ellipse) return rim;
  // An arc may be the end of a slot.
  if (!hole->path->types.front().isClosed()) return rim;
  const auto centre = std::ranges::find_if(points, [&](const SnapPoint& point) {
    return point.kind == SnapKind::centre && point.object == rim.object &&
           length(point.place - rim.place) < widestDot(point.place);
  });
  return centre == points.end() ? rim : *centre;
}

/// The radius below which a hole is measured from its centre. A click beside that means it in
/// larger holes, too, though the rim may be nearer.
double MeasuredPoints::widestDot(RealPoint centre) const {
  const bool isPointedAt = length(centre - request_.pointer) < apart / 2 * request_.pixel;
  return (isPointedAt ? apart : apart / 2) * request_.pixel;
}

/// The corner that a round one would have, when this is an end of its arc and no hand can choose
/// between the two; likewise the middle of a slot for that of its end, and that of a hole for its
/// rim.
const SnapPoint& MeasuredPoints::hiddenFor(const SnapPoint& end) const {
  const auto meant = std::ranges::find_if(hidden_, [&](const HiddenPlace& each) {
    const double distance = length(each.place - end.place);
    if (isMiddleOfHole(each))
      return each.object == end.object &&
             std::max(distance, length(each.place - each.arcStart)) < widestDot(each.place);
    // The side of a part that touches this one is crossed there.
    const bool isOnArc = each.object == end.object || end.kind == SnapKind::crossing;
    // The arcs of a shape and of its body lie on one another and cross anywhere.
    const bool isAnywhere = each.kind == SnapKind::node && end.kind == SnapKind::crossing;
    return isOnArc && distance < apart * request_.pixel &&
           (isAnywhere || isSamePlace(end.place, each.arcStart) ||
            isSamePlace(end.place, each.arcEnd));
  });
  return meant == hidden_.end() ? end : *meant;
}

}  // namespace document
