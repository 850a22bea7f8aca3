// Shapes are brought into line with others, the page or the grid: each by itself, or as one block.
#include "document/Paper.h"
#include "document/Reach.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "document/snapping/SnapPreferences.h"
#include "module/automation/coVGShapeRange.h"
#include "module/docview/WVGDoc.h"

namespace {

using Data = IDrawAlignDistributeData;
using Side = Data::Side;
using Target = Data::Target;

constexpr int sidesAcross = 3, sidesUpright = 2;  // the bits of kvtAlignType
constexpr int codeBits = 3;                       // those of each half of kvtDistributeType

Side acrossOf(int code) {
  constexpr Side sides[] = {Side::none, Side::second, Side::first, Side::centre, Side::gaps};
  return code < int(std::size(sides)) ? sides[code] : Side::none;
}
Side uprightOf(int code) {
  constexpr Side sides[] = {Side::none, Side::first, Side::second, Side::centre, Side::gaps};
  return code < int(std::size(sides)) ? sides[code] : Side::none;
}

Data dataOf(kvtAlignType type, Target target, kvtTextAlignOrigin origin) {
  Data data;
  data.horizontal = acrossOf(int(type) & sidesAcross);
  data.vertical = uprightOf(int(type) >> sidesUpright & sidesAcross);
  data.isHorizontal = data.horizontal != Side::none;
  data.isVertical = data.vertical != Side::none;
  data.target = target;
  data.textOrigin = Data::TextOrigin(std::clamp(int(origin), 0, 2));
  return data;
}

double at(Side side, double low, double high) {
  return side == Side::first ? high : side == Side::second ? low : (low + high) / 2;
}
/// What of a box is brought into line; its middle where no side is named.
RealPoint pointOf(const Rect& box, const Data& data) {
  return {at(data.horizontal, box.left, box.right), at(data.vertical, box.bottom, box.top)};
}

document::DocumentGrid gridUnder(const WNodeHandle& shape) {
  const document::Version& version = shape.GetDocument()->version();
  const document::Node* const page = version.pageOf(*version.find(shape.GetStaticID()));
  const bool isOnOne = page && page->id != document::masterPage;
  return isOnOne ? document::gridOf(version, *page) : document::gridOf(version);
}

Point nearestOn(const document::DocumentGrid& grid, RealPoint place) {
  const auto round = [](double at, double line, double step) {
    return step > 0 ? std::round((at - line) / step) * step + line : at;
  };
  return rounded(
      {round(place.x, grid.origin.x, grid.step.x), round(place.y, grid.origin.y, grid.step.y)});
}

}  // namespace

// ---- Each by itself

void ShapeMembers::alignTo(Data data) {
  if (!data.isHorizontal && !data.isVertical) return;
  place([&](const document::Subject& objects) { return wanted(LogAlign(objects, data)); });
}

void ShapeMembers::alignToShape(kvtAlignType type, ComPtr<coVGShape> shape,
                                kvtTextAlignOrigin origin) {
  needHere(shape.get());
  Data data = dataOf(type, Target::object, origin);
  if (hasNothing() || hasFromOthers(Given::place) || (!data.isHorizontal && !data.isVertical))
    return;
  // The first one stays where it is, if it can be among them.
  const document::NodeId other = shape->target().GetStaticID();
  std::vector<document::NodeId> objects = ids();
  std::erase(objects, other);
  objects.insert(objects.begin(), other);
  const std::vector<document::NodeId> aligned = document::nodesMeant(
      document().version(), objects, document::toChange, document::Partners::controls);
  if (shape->isSelection() || aligned.empty() || aligned.front() != other) {
    data.target = Target::point;
    data.point = rounded(pointOf(shape->extent(), data));
    return alignTo(data);
  }
  need(wanted(LogAlign({document(), document().handles(objects)}, data)));
}
void ShapeMembers::alignToShapeRange(kvtAlignType type, ComPtr<coVGShapeRange> range,
                                     kvtTextAlignOrigin origin) {
  if (!range) throw com::Error(E_INVALIDARG);
  Data data = dataOf(type, Target::point, origin);
  const Rect box = range->extent();
  if (box.isEmpty()) return;
  data.point = rounded(pointOf(box, data));
  alignTo(data);
}
void ShapeMembers::alignToPage(kvtAlignType type, kvtTextAlignOrigin origin) {
  alignTo(dataOf(type, Target::page, origin));
}
void ShapeMembers::alignToPageCentre(kvtAlignType type, kvtTextAlignOrigin origin) {
  alignTo(dataOf(type, Target::pageCentre, origin));
}
void ShapeMembers::alignToGrid(kvtAlignType type, kvtTextAlignOrigin origin) {
  if (hasNothing()) return;
  Data data = dataOf(type, Target::grid, origin);
  const document::DocumentGrid grid = gridUnder(subject().front());
  data.point = rounded(grid.origin);
  data.gridStep = rounded(grid.step);
  alignTo(data);
}
void ShapeMembers::alignToPoint(kvtAlignType type, com::X x, com::Y y, kvtTextAlignOrigin origin) {
  Data data = dataOf(type, Target::point, origin);
  data.point = {x, y};
  alignTo(data);
}

void ShapeMembers::distribute(kvtDistributeType type, bool overPage) {
  constexpr int code = (1 << codeBits) - 1;
  Data data;
  data.horizontal = acrossOf(int(type) & code);
  data.vertical = uprightOf(int(type) >> codeBits & code);
  data.overPage = overPage;
  place([&](const document::Subject& objects) { return wanted(LogDistribute(objects, data)); });
}

// ---- As one block

void ShapeMembers::moveBlock(kvtAlignType type, RealPoint to, bool movesUnnamed) {
  const Data data = dataOf(type, Target::point, {});
  const RealPoint from = pointOf(box(), data);
  const Point by = rounded(to - from);
  moveBy(data.isHorizontal || movesUnnamed ? by.x : 0, data.isVertical || movesUnnamed ? by.y : 0);
}
void ShapeMembers::moveBlockInto(kvtAlignType type, const Rect& target) {
  if (!hasNothing() && !target.isEmpty())
    moveBlock(type, pointOf(target, dataOf(type, Target::point, {})));
}
void ShapeMembers::alignBoundsToShape(kvtAlignType type, ComPtr<coVGShape> shape) {
  if (!shape) throw com::Error(E_INVALIDARG);
  moveBlockInto(type, shape->extent());
}
void ShapeMembers::alignBoundsToShapeRange(kvtAlignType type, ComPtr<coVGShapeRange> range) {
  if (!range) throw com::Error(E_INVALIDARG);
  moveBlockInto(type, range->extent());
}
Rect ShapeMembers::page() const {
  const document::Version& version = document().version();
  return paperOf(version, *version.find(subject().front().GetStaticID()));
}
void ShapeMembers::alignBoundsToPage(kvtAlignType type) {
  if (!hasNothing()) moveBlockInto(type, page());
}
void ShapeMembers::alignBoundsToPageCentre(kvtAlignType type) {
  if (!hasNothing()) moveBlock(type, page().centre(), true);
}
void ShapeMembers::alignBoundsToGrid(kvtAlignType type) {
  if (hasNothing()) return;
  Data data = dataOf(type, Target::grid, {});
  // Where no side is named, the lower left corner is meant.
  if (!data.isHorizontal) data.horizontal = Side::second;
  if (!data.isVertical) data.vertical = Side::second;
  const RealPoint from = pointOf(box(), data);
  const Point by = rounded(RealPoint(nearestOn(gridUnder(subject().front()), from)) - from);
  moveBy(data.isHorizontal ? by.x : 0, data.isVertical || !data.isHorizontal ? by.y : 0);
}
void ShapeMembers::alignBoundsToPoint(kvtAlignType type, com::X x, com::Y y) {
  if (!hasNothing()) moveBlock(type, Point{x, y});
}

std::vector<com::Row> ShapeMembers::alignmentRows() {
  using S = ShapeMembers;
  using com::method;
  return {
      method("AlignToShape", &S::alignToShape, "Type, Shape, TextAlignOrigin=2"),
      method("AlignToShapeRange", &S::alignToShapeRange, "Type, ShapeRange, TextAlignOrigin=2"),
      method("AlignToPage", &S::alignToPage, "Type, TextAlignOrigin=2"),
      method("AlignToPageCenter", &S::alignToPageCentre, "Type, TextAlignOrigin=2"),
      method("AlignToGrid", &S::alignToGrid, "Type, TextAlignOrigin=2"),
      method("AlignToPoint", &S::alignToPoint, "Type, X, Y, TextAlignOrigin=2"),
      method("Distribute", &S::distribute, "Type, PageExtent=False"),
  };
}
std::vector<com::Row> ShapeMembers::blockRows() {
  using S = ShapeMembers;
  using com::method;
  return {
      method("AlignBoundsToShape", &S::alignBoundsToShape, "Type, Shape"),
      method("AlignBoundsToShapeRange", &S::alignBoundsToShapeRange, "Type, Range"),
      method("AlignBoundsToPage", &S::alignBoundsToPage, "Type"),
      method("AlignBoundsToPageCenter", &S::alignBoundsToPageCentre, "Type=kvtAlignNone"),
      method("AlignBoundsToGrid", &S::alignBoundsToGrid, "Type"),
      method("AlignBoundsToPoint", &S::alignBoundsToPoint, "Type, X, Y"),
  };
}
