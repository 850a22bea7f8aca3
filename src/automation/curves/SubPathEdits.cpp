// What macros do to one subpath of a curve.
#include <cmath>

#include "document/Bends.h"
#include "document/Node.h"
#include "document/Reach.h"
#include "document/operations/shapes/Parting.h"
#include "geometry/Nodes.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/curves/CurveElements.h"
#include "module/automation/curves/CurveLists.h"
#include "module/automation/curves/coVGSubPath.h"
#include "module/docview/WVGDoc.h"

using geometry::Path;
using geometry::Segment;
using Use = coVGCurve::Use;

namespace {

template <class Element>
void replace(std::vector<Element>& all, std::size_t first, std::size_t end,
             const std::vector<Element>& part) {
  const auto place =
      all.erase(all.begin() + std::ptrdiff_t(first), all.begin() + std::ptrdiff_t(end));
  all.insert(place, part.begin(), part.end());
}

void setEndsClosed(Path& part, bool on) {
  for (geometry::NodeType* end : {&part.types.front(), &part.types.back()}) {
    end->setClosed(on);
    if (!on) end->setJoint(geometry::Joint::cusp);
  }
}

RealPoint arm(double length, double degrees) {
  return Matrix::rotation(degrees).mapVector({length, 0});
}

}  // namespace

bool setClosed(Path& part, bool on) {
  if (on && part.points.size() < 3) return false;
  on ? part.close() : setEndsClosed(part, false);
  return true;
}

void coVGSubPath::change(Use use, const std::function<void(Path& part)>& change) {
  Path all = curve().pathToChange(use);
  // Before it has a segment it comes behind all others.
  std::size_t first = all.points.size(), end = first;
  if (index_ > 0) {
    const Found found = find();
    first = found.subpath.first;
    end = found.subpath.last + 1;
  }
  Path part{{all.points.begin() + std::ptrdiff_t(first), all.points.begin() + std::ptrdiff_t(end)},
            {all.types.begin() + std::ptrdiff_t(first), all.types.begin() + std::ptrdiff_t(end)}};
  change(part);
  replace(all.points, first, end, part.points);
  replace(all.types, first, end, part.types);
  curve().keep(std::move(all));
}

void coVGSubPath::setClosed(bool on) {
  curve().mustAllow(Use::restructure);
  if (isClosed() == on) return;
  change(Use::restructure, [on](Path& part) {
    if (!::setClosed(part, on)) failAsRefused();
  });
}
void coVGSubPath::reverse() {
  find();
  change(Use::edit, [](Path& part) { geometry::reverse(part); });
}
void coVGSubPath::remove() {
  find();
  change(Use::edit, [](Path& part) { part = {}; });
}

void coVGSubPath::moveBy(RealPoint onPage) {
  const RealPoint way = find().path->toPage().inverted().mapVector(onPage);
  change(Use::edit, [way](Path& part) {
    for (Point& point : part.points) point = rounded(RealPoint(point) + way);
  });
}
void coVGSubPath::move(com::Width dx, com::Height dy) {
  moveBy(Point{dx, dy});
}
void coVGSubPath::setPosition(com::X x, com::Y y) {
  moveBy(RealPoint(Point{x, y}) - RealPoint(reference()));
}
void coVGSubPath::setPositionX(com::X x) {
  setPosition(x, reference().y);
}
void coVGSubPath::setPositionY(com::Y y) {
  setPosition(reference().x, y);
}

// ---- Longer

ComPtr<coVGSegment> coVGSubPath::append(const std::function<Segment(RealPoint from)>& segment,
                                        bool isAtStart) {
  const Matrix toPage = path()->toPage();
  int number = 1;
  change(Use::edit, [&](Path& part) {
    const bool isNew = part.isEmpty();
    if (isNew) part.moveTo(toPage.inverted().map(start_));
    if (isAtStart && !isNew) geometry::reverse(part);
    const bool wasClosed = part.types.front().isClosed();
    if (wasClosed) setEndsClosed(part, false);
    const Segment added = segment(toPage.map(RealPoint(part.points.back())));
    geometry::appendSegment(part, added.mapped(toPage.inverted()));
    if (wasClosed) {
      // It closes onto the new end.
      part.points.front() = part.points.back();
      setEndsClosed(part, true);
    }
    if (isAtStart) geometry::reverse(part);
    const auto isEnd = [](geometry::NodeType type) { return type.isSegmentEnd(); };
    if (!isAtStart) number = int(std::ranges::count_if(part.types, isEnd));
  });
  if (index_ < 1) index_ = int(path()->subpaths().size());
  return makeCom<coVGSegment>(parent(), PartNumber{index_, number});
}
ComPtr<coVGSegment> coVGSubPath::appendLine(com::X x, com::Y y, bool isAtStart) {
  const Point end{x, y};
  return append([&](RealPoint from) { return Segment::line(from, end); }, isAtStart);
}
ComPtr<coVGSegment> coVGSubPath::appendCurve(com::X x, com::Y y, double startLength,
                                             double startAngle, double endLength, double endAngle,
                                             bool isAtStart) {
  const RealPoint end = Point{x, y};
  needFinite({startLength, startAngle, endLength, endAngle});
  return append(
      [&](RealPoint from) {
        const RealPoint third = (end - from) * (1.0 / 3);
        return Segment::curve(
            from, from + (startLength < 0 ? third : arm(fromUnits(startLength), startAngle)),
            end + (endLength < 0 ? third * -1 : arm(fromUnits(endLength), endAngle)), end);
      },
      isAtStart);
}
ComPtr<coVGSegment> coVGSubPath::appendCurve2(com::X x, com::Y y, com::X startX, com::Y startY,
                                              com::X endX, com::Y endY, bool isAtStart) {
  const Point control1{startX, startY}, control2{endX, endY}, end{x, y};
  return append([&](RealPoint from) { return Segment::curve(from, control1, control2, end); },
                isAtStart);
}

// ---- Another one

int coVGSubPath::setElements(const VARIANT& elements, int count) {
  const Path made = pathOf(curve(), elements, count, false);
  change(geometry::hasOpenSubpath(made) ? Use::restructure : Use::edit,
         [&](Path& part) { part = made; });
  return int(geometry::subpathsOf(made).size());
}

ComPtr<coVGShape> coVGSubPath::extract(ComPtr<coVGShape>& oldShape) {
  curve().mustAllow(Use::select);
  const Found found = find();
  const auto shapeOf = [this](WNodeHandle node) {
    return boundTo<coVGShape>(curve().drawing(), node);
  };
  oldShape = shapeOf(curve().node());
  if (found.path->subpaths().size() == 1) return oldShape;
  WVGDoc& document = *curve().drawing()->document;
  const document::Version& version = document.version();
  if (curve().isBent() ||
      !isFree(version, *version.find(curve().node().GetStaticID()), document::toChange))
    failAsRefused();
  Path rest = found.path->onPage();
  const Path taken = geometry::extracted(rest, found.subpath);
  replace(rest.points, found.subpath.first, found.subpath.last + 1, {});
  replace(rest.types, found.subpath.first, found.subpath.last + 1, {});
  const auto parts = document::part(document, curve().node().GetStaticID(), {rest, taken},
                                    document::Selects::nothing);
  need(parts.result());
  return shapeOf(parts->back());
}

std::vector<com::Row> coVGSubPath::editRows() {
  using S = coVGSubPath;
  using com::method;
  using com::property;
  return {
      property("Closed", &S::isClosed, &S::setClosed),
      property("PositionX", &S::positionX, &S::setPositionX),
      property("PositionY", &S::positionY, &S::setPositionY),
      method("SetPosition", &S::setPosition, "PositionX, PositionY"),
      method("Move", &S::move, "DeltaX, DeltaY"),
      method("ReverseDirection", &S::reverse),
      method("Delete", &S::remove),
      method("Extract", &S::extract, "OldShape"),
      method("AppendLineSegment", &S::appendLine, "X, Y, AtStart=False"),
      method("AppendCurveSegment", &S::appendCurve,
             "X, Y, StartingControlPointLength=-1, StartingControlPointAngle=0, "
             "EndingControlPointLength=-1, EndingControlPointAngle=0, AtStart=False"),
      method("AppendCurveSegment2", &S::appendCurve2,
             "X, Y, StartingControlPointX, StartingControlPointY, EndingControlPointX, "
             "EndingControlPointY, AtStart=False"),
      method("SetElements", &S::setElements, "Elements, Count=-1"),
  };
}
