#include "tools/base/HeldPoints.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/EffectGroups.h"
#include "document/PointSharing.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Hits.h"
#include "geometry/Segment.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// What a body was made from of which this is a side; null for anything else.
const document::Node* shapeOfSide(const document::Version& version, const document::Node& side) {
  const document::NodeId shape = document::shapeOfBody(version, side.id);
  return shape == side.id ? nullptr : version.find(shape);
}

/// A hidden point that the user can mean. The two ends of a slanting brace don't make a corner
/// below it.
int hiddenPointMeant(const document::Version& version, const document::Node& part,
                     RealPoint place) {
  const int point = document::hiddenPointAt(part, place, document::CutCorners::once);
  if (point > document::snapIndex::firstCutCorner) return point;
  if (shapeOfSide(version, part))
    return isCutCorner(version, part, place) ? point : document::snapIndex::none;
  const Rect& box = version.box(part);
  const double mostCut = std::min(box.width(), box.height()) / 2.0;
  const bool isCorner =
      geometry::nearestPlace(*part.path, place, mostCut, part.transformation).has_value();
  return isCorner ? point : document::snapIndex::none;
}

/// Whether a place that was found in a part is the middle of a round corner of it: a hole there has
/// a place of its own.
bool isInRoundCorner(const document::Version& version, const document::Node& part, int point) {
  using namespace document::snapIndex;
  if (!isMiddleOfArc(point)) return false;
  const auto corner = objectPoint(version, part, point),
             middle = objectPoint(version, part, centre);
  return corner && middle && !document::isSamePlace(*corner, *middle);
}

/// The line on which words stand begins and ends a little above the corners of their box. What is
/// measured along it from there holds on these: it ends where the words do.
End onCornerOfWords(const document::Version& version, const End& end, const Way& way) {
  using namespace document::snapIndex;
  End there = end;
  double nearest = HUGE_VAL;
  for (int corner = firstCorner; way && corner > firstSide; --corner) {
    const auto place = objectPoint(version, *version.find(end.object), corner);
    const RealPoint aside = place ? way->mapVector(*place - end.place) : RealPoint{HUGE_VAL, 0};
    if (std::abs(aside.x) > document::samePlace || std::abs(aside.y) >= nearest) continue;
    nearest = std::abs(aside.y);
    there = {rounded(*place), end.object, corner};
  }
  return there;
}

/// How the outline of a part runs where the measure ends.
enum class Side { none, along, aslant, across };

Side sideAt(const document::Node& part, Point place, const Way& way) {
  const auto side = document::sideThrough(part, RealPoint(place));
  if (!side) return Side::none;
  if (!way) return Side::aslant;
  const RealPoint line = way->mapVector(side->tangent(side->nearest(RealPoint(place)).t));
  const double least = 0.02 * length(line);
  return std::abs(line.y) <= least   ? Side::along
         : std::abs(line.x) <= least ? Side::across
                                     : Side::aslant;
}

}  // namespace

bool isCutCorner(const document::Version& version, const document::Node& side, RealPoint place) {
  const document::Node* const shape = shapeOfSide(version, side);
  if (!shape) return false;
  const RealPoint depth = wayOf(document::effectOf(*document::bodyAround(version, side)));
  const auto isThere = [&](RealPoint way) { return document::hasCutCornerAt(*shape, place - way); };
  // The lid doesn't reach down to the shape.
  return isThere(depth) || (!isLid(version, side) && isThere({}));
}

Way wayOf(const document::DimensionRecipe& dimension) {
  using Kind = document::DimensionRecipe::Kind;
  if (dimension.kind == Kind::angular) return std::nullopt;
  const Matrix toPlane = dimension.plane.inverted();
  RealPoint way{1, 0};
  if (dimension.kind == Kind::vertical) way = {0, 1};
  if (dimension.kind == Kind::slanted && dimension.start != dimension.end) {
    way = toPlane.mapVector(RealPoint(dimension.end) - dimension.start);
    way = way * (1 / length(way));
  }
  return then(toPlane, Matrix{way.x, way.y, 0, -way.y, way.x, 0});
}

End endOn(const document::Version& version, const document::Node& part, const End& end,
          const Way& way) {
  using document::SnapKind;
  using namespace document::snapIndex;
  // Lines are snapped to in their middle, too.
  const bool isAnywhere =
      end.point == none || (end.point == centre && sideAt(*version.find(end.object), end.place,
                                                          std::nullopt) != Side::none);
  if (end.object == part.id && !isAnywhere) return end;
  const RealPoint place(end.place);
  const Side side = sideAt(part, end.place, way);
  const bool isMidpoint = end.point <= firstMidpoint && end.point > firstHidden;
  const bool isOnOutline = end.point != centre && end.point > firstHidden;
  const bool isOnSide = isAnywhere ? side > Side::along : isOnOutline && side == Side::across;
  document::SnapKinds kinds{SnapKind::node, SnapKind::quadrant};
  if (isMidpoint || isOnSide) kinds.add(SnapKind::midpoint);
  End there{end.place, part.id};
  document::findObjectPoints(version, part, kinds, place, document::samePlace,
                             [&](const document::SnapPoint& found) {
                               there = {rounded(found.place), part.id, found.index};
                               if (found.index == none)
                                 there = onCornerOfWords(version, there, way);
                             });
  if (there.point == none) there.point = hiddenPointMeant(version, part, place);
  if (isInRoundCorner(version, part, there.point)) return {end.place};
  const bool isThere = there.point != none || isOnSide || isCutCorner(version, part, place);
  return isThere ? there : End{end.place};
}

End onHiddenPoint(const CZozivorView& view, const End& end) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const page = activePage(version);
  if (!page) return end;
  const auto objects = document::drawnAround(version, *page, RealPoint(end.place), 0);
  for (const document::Node* object : std::views::reverse(objects)) {
    if (canReshape(version, *object) && !document::isPartOfDimension(version, *object)) {
      const int point = hiddenPointMeant(version, *object, RealPoint(end.place));
      if (point != document::snapIndex::none) return {end.place, object->id, point};
    }
    // What lies behind the object that was hit isn't meant.
    if (end.isTied() && version.isWithin(*object, end.object)) break;
  }
  return end;
}

End inHole(const document::Version& version, End end) {
  const document::Node* const plate = version.find(end.object);
  if (end.point != document::snapIndex::centre || !plate ||
      plate->pathType != document::PathType::curve)
    return end;
  const int hole =
      document::hiddenPointAt(*plate, RealPoint(end.place), document::CutCorners::none);
  if (hole != document::snapIndex::none) end.point = hole;
  return end;
}

}  // namespace tools
