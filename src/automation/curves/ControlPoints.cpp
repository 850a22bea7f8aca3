// The control points of a curved segment. The one across its node follows as the node demands;
// a line never holds one back.
#include "geometry/Nodes.h"
#include "module/automation/curves/coVGSegment.h"
#include "names/texts/curves.h"

namespace {

/// The first control point lies right behind the first node, the second right before the last.
std::size_t controlAt(std::size_t last, bool isEnd) {
  return isEnd ? last - 1 : last - 2;
}

}  // namespace

Point coVGSegment::control(bool isEnd) const {
  const Found found = find();
  if (found.path->own().types[found.point].kind() != geometry::PointKind::curve)
    com::fail(E_FAIL, texts::curveStraight);
  return found.path->onPage().points[controlAt(found.point, isEnd)];
}
Point coVGSegment::nodeOf(bool isEnd) const {
  const geometry::Segment segment = onPage();
  return rounded(isEnd ? segment.end : segment.start);
}

void coVGSegment::moveControl(bool isEnd, RealPoint onPage) {
  geometry::Path path = curve().pathToChange(coVGCurve::Use::edit);
  control(isEnd);
  const Found found = find();
  const Point place = rounded(found.path->toPage().inverted().map(onPage));
  if (!geometry::moveControl(path, controlAt(found.point, isEnd), place, true)) failAsRefused();
  curve().keep(std::move(path));
}

template <bool isEnd>
double coVGSegment::controlLength() const {
  return toUnits(::length(RealPoint(control(isEnd)) - RealPoint(nodeOf(isEnd))));
}
template <bool isEnd>
void coVGSegment::setControlLength(double length) {
  const RealPoint node = nodeOf(isEnd), way = RealPoint(control(isEnd)) - node;
  const double before = ::length(way), wanted = fromUnits(length);
  moveControl(isEnd, node + (before > 0 ? way * (wanted / before) : RealPoint{wanted, 0}));
}
template <bool isEnd>
double coVGSegment::controlAngle() const {
  const geometry::Segment segment = onPage();
  if (segment.isLine) {
    const RealPoint way = segment.end - segment.start;
    return directionOf(isEnd ? way * -1 : way);
  }
  return directionOf(RealPoint(control(isEnd)) - RealPoint(nodeOf(isEnd)));
}
template <bool isEnd>
void coVGSegment::setControlAngle(double degrees) {
  const RealPoint node = nodeOf(isEnd);
  const double distance = ::length(RealPoint(control(isEnd)) - node);
  moveControl(isEnd, node + Matrix::rotation(degrees).mapVector({distance, 0}));
}

template <bool isEnd>
com::X coVGSegment::controlX() const {
  return control(isEnd).x;
}
template <bool isEnd>
com::Y coVGSegment::controlY() const {
  return control(isEnd).y;
}
template <bool isEnd>
void coVGSegment::setControlX(com::X x) {
  setControl<isEnd>(x, control(isEnd).y);
}
template <bool isEnd>
void coVGSegment::setControlY(com::Y y) {
  setControl<isEnd>(control(isEnd).x, y);
}
template <bool isEnd>
void coVGSegment::getControl(com::X& x, com::Y& y) const {
  const Point place = control(isEnd);
  x = place.x;
  y = place.y;
}
template <bool isEnd>
void coVGSegment::setControl(com::X x, com::Y y) {
  moveControl(isEnd, Point{x, y});
}

std::vector<com::Row> coVGSegment::controlRows() {
  using S = coVGSegment;
  using com::method;
  using com::property;
  return {
      property("StartingControlPointLength", &S::controlLength<false>, &S::setControlLength<false>),
      property("StartingControlPointAngle", &S::controlAngle<false>, &S::setControlAngle<false>),
      property("StartingControlPointX", &S::controlX<false>, &S::setControlX<false>),
      property("StartingControlPointY", &S::controlY<false>, &S::setControlY<false>),
      question("GetStartingControlPointPosition", &S::getControl<false>, "PositionX, PositionY"),
      method("SetStartingControlPointPosition", &S::setControl<false>, "PositionX, PositionY"),
      property("EndingControlPointLength", &S::controlLength<true>, &S::setControlLength<true>),
      property("EndingControlPointAngle", &S::controlAngle<true>, &S::setControlAngle<true>),
      property("EndingControlPointX", &S::controlX<true>, &S::setControlX<true>),
      property("EndingControlPointY", &S::controlY<true>, &S::setControlY<true>),
      question("GetEndingControlPointPosition", &S::getControl<true>, "PositionX, PositionY"),
      method("SetEndingControlPointPosition", &S::setControl<true>, "PositionX, PositionY"),
  };
}
