#include "tools/base/MeasuredParts.h"

#include <algorithm>
#include <ranges>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Hits.h"
#include "geometry/Segment.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// A hidden point that the user can mean. The two ends of a slanting brace don't make a corner
/// below it.
int hiddenPointMeant(const document::Version& version, const document::Node& part,
                     RealPoint place) {
  const int point = document::hiddenPointAt(part, place, 1);
  if (point > document::snapIndex::firstCutCorner) return point;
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
  if (point > firstHidden || point <= firstHole) return false;
  const auto corner = objectPoint(version, part, point),
             middle = objectPoint(version, part, centre);
  return corner && middle && length(*corner - *middle) > 2;
}

/// On the page; none for angles.
RealPoint measuredWay(const document::DimensionRecipe& dimension) {
  using Kind = document::DimensionRecipe::Kind;
  if (dimension.kind == Kind::angular) return {};
  if (dimension.kind == Kind::horizontal) return dimension.plane.mapVector({1, 0});
  if (dimension.kind == Kind::vertical) return dimension.plane.mapVector({0, 1});
  return RealPoint(dimension.end) - dimension.start;
}

/// Whether an outline runs through the place, and not along the way that is measured.
bool endsWay(const document::Node& part, Point place, RealPoint way) {
  if (!part.path) return false;
  const auto there = geometry::nearestPlace(*part.path, RealPoint(place), document::samePlace,
                                            part.transformation);
  if (!there || way == RealPoint()) return there.has_value();
  constexpr double leastAngle = 0.02;
  for (const geometry::SegmentPlace each : segmentsOf(*part.path)) {
    if (each.last() != there->last) continue;
    const RealPoint line = each.segment().mapped(part.transformation).tangent(there->t);
    return std::abs(cross(line, way)) > leastAngle * length(way);
  }
  return false;
}

/// Where two lines cross, the one across the way is measured: the side of a pulley, and not the
/// shaft on which it sits.
End acrossWay(const document::Version& version, const document::Node& page, const End& end,
              RealPoint way) {
  using namespace document::snapIndex;
  const document::Node& object = *version.find(end.object);
  // Lines are snapped to in their middle, too.
  const bool isAnywhere =
      end.point == none || (end.point == centre && endsWay(object, end.place, {}));
  if (!isAnywhere || endsWay(object, end.place, way)) return end;
  for (const document::Node* const part : std::views::reverse(
           version.drawn(page, Rect::between(end.place, end.place).grown(document::samePlace)))) {
    if (endsWay(*part, end.place, way) && !document::isPartOfDimension(version, *part))
      return {end.place, part->id};
  }
  return end;
}

/// The end on that part, where this lies at the place, too; untied where it doesn't. What lies on a
/// corner stays on one: a shelf can end in the middle of a side.
End endOn(const document::Version& version, const document::Node& part, const End& end,
          RealPoint way) {
  using document::SnapKind;
  using namespace document::snapIndex;
  if (end.object == part.id && end.point != none) return end;
  const RealPoint place(end.place);
  document::SnapKinds kinds{SnapKind::node, SnapKind::quadrant};
  const bool isMidpoint = end.point <= firstMidpoint && end.point > firstHidden;
  const bool isOnSide = end.point == none && endsWay(part, end.place, way);
  if (isMidpoint || isOnSide) kinds.add(SnapKind::midpoint);
  End there{end.place, part.id};
  document::findObjectPoints(version, part, kinds, place, document::samePlace,
                             [&](const document::SnapPoint& found) {
                               there.place = rounded(found.place);
                               there.point = found.index;
                             });
  if (there.point == none) there.point = hiddenPointMeant(version, part, place);
  if (isInRoundCorner(version, part, there.point)) return {end.place};
  return there.point != none || isOnSide ? there : End{end.place};
}

}  // namespace

End onHiddenPoint(const CZozivorView& view, const End& end) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const page = activePage(version);
  if (!page) return end;
  // On a slanting plane they meet beside its box.
  constexpr std::int32_t farthest = 20 * unitsPerMillimetre;
  const Rect around = Rect::between(end.place, end.place).grown(farthest);
  for (const document::Node* object : std::views::reverse(version.drawn(*page, around))) {
    const Rect& box = version.box(*object);
    if (box.grown(std::min(box.width(), box.height()) / 2).contains(end.place) &&
        canReshape(version, *object) && !document::isPartOfDimension(version, *object)) {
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
  const int hole = document::hiddenPointAt(*plate, RealPoint(end.place), 0);
  if (hole != document::snapIndex::none) end.point = hole;
  return end;
}

void tieToMeasured(const document::Version& version, const document::DimensionRecipe& dimension,
                   std::span<End> ends) {
  const document::Node* const page = activePage(version);
  if (!page) return;
  const RealPoint way = measuredWay(dimension);
  for (End& end : ends)
    if (end.isTiedIn(version)) end = acrossWay(version, *page, end, way);
  if (!std::ranges::all_of(ends, &End::isTied)) return;
  const auto isOnFirst = [&](const End& end) { return end.object == ends.front().object; };
  if (std::ranges::all_of(ends, isOnFirst)) return;
  const Point place = ends.front().place;
  const std::vector<End> before(ends.begin(), ends.end());
  double least = HUGE_VAL;
  for (const document::Node* const part :
       version.drawn(*page, Rect::between(place, place).grown(document::samePlace))) {
    const double area = document::surroundedArea(version, *part);
    if (area >= least) continue;
    std::vector<End> here;
    for (const End& end : before) here.push_back(endOn(version, *part, end, way));
    if (!std::ranges::all_of(here, &End::isTied)) continue;
    least = area;
    std::ranges::copy(here, ends.begin());
  }
}

}  // namespace tools
