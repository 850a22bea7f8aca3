#include "module/automation/curves/coVGSubPath.h"

#include <set>

#include "document/operations/Transforms.h"
#include "geometry/Crossings.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/curves/CrossPoints.h"
#include "module/automation/curves/CurveElements.h"
#include "module/automation/curves/CurveLists.h"
#include "names/texts/curves.h"

using geometry::Path;
using Use = coVGCurve::Use;

coVGSubPath::Found coVGSubPath::find() const {
  if (index_ < 1) com::fail(E_INVALIDARG, texts::curveNotBegun);
  Found found{path(), {}};
  if (index_ > int(found.path->subpaths().size()))
    com::fail(E_INVALIDARG, texts::curveNoSubpath, {std::to_string(index_)});
  found.subpath = found.path->subpaths()[std::size_t(index_ - 1)];
  return found;
}
Path coVGSubPath::onPage() const {
  const Found found = find();
  return geometry::extracted(found.path->onPage(), found.subpath);
}

// ---- What belongs to it

ComPtr<coVGNodes> coVGSubPath::nodes() const {
  find();
  return makeCom<coVGNodes>(parent(), index_);
}
ComPtr<coVGSegments> coVGSubPath::segments() const {
  find();
  return makeCom<coVGSegments>(parent(), index_);
}
ComPtr<coVGSubPath> coVGSubPath::neighbour(int way) const {
  const int all = int(find().path->subpaths().size());
  return makeCom<coVGSubPath>(parent(), (index_ - 1 + way + all) % all + 1);
}
ComPtr<coVGNode> coVGSubPath::startNode() const {
  find();
  return makeCom<coVGNode>(parent(), PartNumber{index_, 1});
}
ComPtr<coVGNode> coVGSubPath::endNode() const {
  return nodeAt(curve(), find().subpath.last);
}
ComPtr<coVGSegment> coVGSubPath::firstSegment() const {
  find();
  return makeCom<coVGSegment>(parent(), PartNumber{index_, 1});
}
ComPtr<coVGSegment> coVGSubPath::lastSegment() const {
  return makeCom<coVGSegment>(parent(), PartNumber{index_, find().path->segments().count(index_)});
}
ComPtr<coVGNodeRange> coVGSubPath::selection() const {
  const Found found = find();
  auto range = makeCom<coVGNodeRange>(parent());
  const Path chosen = curve().chosen();
  for (std::size_t i = found.subpath.first; i <= found.subpath.last; ++i) {
    if (chosen.types[i].isNode() && chosen.types[i].isEnabled())
      range->add(found.path->nodes().numberOf(i));
  }
  return range;
}
ComPtr<coVGCurve> coVGSubPath::copy() const {
  return makeCom<coVGCurve>(curve(), onPage());
}
VARIANT coVGSubPath::elements() const {
  return elementsOf(curve(), onPage());
}

// ---- The room that it takes

Rect coVGSubPath::box() const {
  const Found found = find();
  return curve().drawnBox(geometry::extracted(found.path->own(), found.subpath));
}
com::Width coVGSubPath::width() const {
  return std::int32_t(box().width());
}
com::Height coVGSubPath::height() const {
  return std::int32_t(box().height());
}
Point coVGSubPath::reference() const {
  return document::referencePoint(box(), curve().referencePoint());
}
void coVGSubPath::getPosition(com::X& x, com::Y& y) const {
  const Point place = reference();
  x = place.x;
  y = place.y;
}
int coVGSubPath::hitBy(com::X x, com::Y y, double hotArea) const {
  return curve().hitOn(onPage(), {x, y}, hotArea);
}

// ---- Places on it

std::pair<double, double> coVGSubPath::reach(const Found& found) const {
  const auto first = found.path->segments().find({index_, 1});
  if (!first) return {0, 0};
  const geometry::Ruler& ruler = found.path->ruler();
  return {ruler.distanceOf(*first, 0), ruler.distanceOf(found.subpath.last, 1)};
}
double coVGSubPath::length() const {
  const auto [from, to] = reach(find());
  return toUnits(to - from);
}

coVGSubPath::Place coVGSubPath::placeAt(double offset, kvtOffsetType type) const {
  needWithin("OffsetType", int(type), 0, 1);
  if (type == kvtOffsetType::fraction) needFraction(offset);
  const Found found = find();
  const auto [from, to] = reach(found);
  const double all = to - from;
  const double distance = type == kvtOffsetType::length ? fromUnits(offset) : all * offset;
  const auto first = found.path->segments().find({index_, 1});
  if (!first) com::fail(E_INVALIDARG, texts::curveBeyond);
  needOnLine(distance, all);
  if (distance == 0) return {found.path, *first, 0};
  if (distance >= all) return {found.path, found.subpath.last, 1};
  const geometry::Ruler::Place place = found.path->ruler().at(from + distance);
  return {found.path, place.last, place.t};
}

void coVGSubPath::pointAt(com::X& x, com::Y& y, double offset, kvtOffsetType type) const {
  const Place place = placeAt(offset, type);
  const Point point = rounded(place.segment().at(place.t));
  x = point.x;
  y = point.y;
}
double coVGSubPath::tangentAt(double offset, kvtOffsetType type) const {
  const Place place = placeAt(offset, type);
  return directionOf(place.segment().tangent(place.t));
}
double coVGSubPath::curvatureAt(double offset, kvtOffsetType type) const {
  const Place place = placeAt(offset, type);
  return curvatureOf(inUnits(place.segment()), place.t).value_or(0);
}
double coVGSubPath::curvatureChangeAt(double offset, kvtOffsetType type) const {
  const Place place = placeAt(offset, type);
  return curvatureChangeOf(inUnits(place.segment()), place.t).value_or(0);
}
ComPtr<coVGSegment> coVGSubPath::segmentAt(double offset, kvtOffsetType type,
                                           double& parameter) const {
  const Place place = placeAt(offset, type);
  parameter = place.t;
  return makeCom<coVGSegment>(parent(), place.path->segments().numberOf(place.last));
}
bool coVGSubPath::findSegment(double length, ComPtr<coVGSegment>& segment, double& parameter,
                              double& remainder) const {
  const double missing = fromUnits(length) - fromUnits(this->length());
  const bool isFound = length >= 0 && missing < lengthTolerance && segments()->count() > 0;
  parameter = 0;
  remainder = isFound ? 0 : toUnits(length < 0 ? fromUnits(length) : missing);
  if (isFound) segment = segmentAt(length, kvtOffsetType::length, parameter);
  return isFound;
}

ComPtr<coVGCrossPoints> coVGSubPath::intersections(ComPtr<coVGSubPath> target,
                                                   kvtOffsetType type) const {
  if (!target) throw com::Error(E_INVALIDARG);
  needWithin("OffsetType", int(type), 0, 1);
  const Path own = onPage();
  const geometry::Ruler ruler(own);
  std::vector<coVGCrossPoints::Place> places;
  std::set<std::pair<std::int32_t, std::int32_t>> known;
  for (const geometry::PathCrossing& crossing : geometry::crossings(own, target->onPage())) {
    // At a node each segment that ends there has found it, give or take the last digit.
    const Point point = rounded(crossing.point);
    bool isKnown = false;
    for (const int dx : {-1, 0, 1}) {
      for (const int dy : {-1, 0, 1}) isKnown |= known.contains({point.x + dx, point.y + dy});
    }
    if (isKnown) continue;
    known.insert({point.x, point.y});
    const double distance = ruler.distanceOf(crossing.last, crossing.t);
    places.push_back(
        {point, type == kvtOffsetType::length ? toUnits(distance) : distance / ruler.length()});
  }
  return makeCom<coVGCrossPoints>(parent(), std::move(places));
}
ComPtr<coVGNode> coVGSubPath::addNodeAt(double offset, kvtOffsetType type) {
  curve().mustAllow(Use::edit);
  const Place place = placeAt(offset, type);
  return addNode(curve(), place.last, place.t);
}
ComPtr<coVGNode> coVGSubPath::breakApartAt(double offset, kvtOffsetType type) {
  curve().mustAllow(Use::restructure);
  const Place place = placeAt(offset, type);
  return breakAt(curve(), place.last, place.t);
}

// ---- All of a curve

ComPtr<coVGSubPath> coVGSubPaths::item(int index) const {
  needWithin("Index", index, 1, count());
  return makeCom<coVGSubPath>(parent(), index);
}
ComPtr<com::Items> coVGSubPaths::each() const {
  std::vector<VARIANT> items;
  for (int i = 1, all = count(); i <= all; ++i)
    items.push_back(ComPtr<IDispatch>(makeCom<coVGSubPath>(parent(), i)));
  return makeCom<com::Items>(std::move(items));
}

const com::Class& coVGSubPath::type() {
  using S = coVGSubPath;
  using com::method;
  using com::property;
  const std::vector<com::Row> own = {
      property("Application", &S::application, "", com::unchecked),
      property("Parent", &S::parent, "", com::unchecked),
      property("Nodes", &S::nodes),
      property("Segments", &S::segments),
      property("Index", &S::index),
      property("Next", &S::next),
      property("Previous", &S::previous),
      property("StartNode", &S::startNode),
      property("EndNode", &S::endNode),
      property("FirstSegment", &S::firstSegment),
      property("LastSegment", &S::lastSegment),
      property("Selection", &S::selection),
      question("GetCopy", &S::copy),
      question("GetElements", &S::elements),
      property("SizeWidth", &S::width),
      property("SizeHeight", &S::height),
      question("GetPosition", &S::getPosition, "PositionX, PositionY"),
      question("IsOnSubPath", &S::hitBy, "X, Y, HotArea=-1"),
      property("Length", &S::length),
      question("GetPointAt", &S::pointAt,
               "PositionX, PositionY, Offset, OffsetType=kvtLengthOffset"),
      question("GetTangentAt", &S::tangentAt, "Offset, OffsetType=kvtLengthOffset"),
      question("GetPerpendicularAt", &S::perpendicularAt, "Offset, OffsetType=kvtLengthOffset"),
      question("GetCurvatureAt", &S::curvatureAt, "Offset, OffsetType=kvtLengthOffset"),
      question("GetCurvatureDerivativeAt", &S::curvatureChangeAt,
               "Offset, OffsetType=kvtLengthOffset"),
      question("GetSegmentAt", &S::segmentAt, "Offset, OffsetType=kvtLengthOffset, SegmentOffset"),
      question("FindSegmentAtLength", &S::findSegment, "Length, Segment, Param, Remainder"),
      question("GetIntersections", &S::intersections, "Target, OffsetType=kvtLengthOffset"),
      method("AddNodeAt", &S::addNodeAt, "Offset, OffsetType=kvtLengthOffset"),
      method("BreakApartAt", &S::breakApartAt, "Offset, OffsetType=kvtLengthOffset"),
  };
  static const com::Class type("SubPath", joined({editRows(), own}));
  return type;
}

const com::Class& coVGSubPaths::type() {
  using S = coVGSubPaths;
  static const com::Class type(
      "SubPaths", {
                      com::property("Application", &S::application, "", com::unchecked),
                      com::property("Parent", &S::parent, "", com::unchecked),
                      com::property("Item", &S::item, "Index", com::isDefault),
                      com::property("_NewEnum", &S::each),
                      com::property("Count", &S::count),
                  });
  return type;
}
