/*
 * Measures one segment of a curve, finds places on it and puts nodes there. Measuring is done on
 * the segment as it lies on the page. Macros give an offset as a length, a parameter or a fraction
 * of the length; parameterOf turns it into the parameter t from 0 to 1 that the geometry works
 * with, and offsetOf turns results back. Tangent and inflection points both come down to a
 * quadratic in t, solved in one place. The free functions translate between points, nodes and
 * segments and add or break at a given t.
 */
#include "module/automation/curves/coVGSegment.h"

#include "geometry/Crossings.h"
#include "geometry/Nodes.h"
#include "geometry/Roots.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/curves/CrossPoints.h"
#include "module/automation/curves/coVGNode.h"
#include "module/automation/curves/coVGSubPath.h"

using geometry::Path;
using geometry::Segment;
using Use = coVGCurve::Use;

namespace {

/// Where on the segment square t² + linear t + constant is 0. The later place comes first where the
/// square counts up.
std::vector<double> solutions(double square, double linear, double constant) {
  // The polynomial is rewritten by its Bernstein coefficients. For 8t² - 6t + 1 these are 1, 1 - 3
  // = -2 and 1 - 6 + 8 = 3; the roots are 0.25 and 0.5, and as the square is positive, 0.5 is told
  // first.
  const geometry::Bernstein<2> polynomial{constant, constant + linear / 2,
                                          constant + linear + square};
  // If all is 0, every t solves it and no place stands out, as with the inflections of a curve
  // whose points lie on one line. That counts as no solution.
  if (std::ranges::all_of(polynomial, [](double value) { return value == 0; })) return {};
  const auto roots = geometry::rootsOf<2>(polynomial);
  std::vector<double> found(roots.begin(), roots.end());
  if (square > 0) std::ranges::reverse(found);
  return found;
}

/// The derivative of a curve is 3 (c + 2 b t + a t²).
struct Derivative {
  // With points at 0, 10, 20 and 30 along a line, a and b are 0 and c is 10, an even speed of 30.
  // The factor 3 can be left out below, since it doesn't change where a cross product is 0.
  explicit Derivative(const Segment& s)
      : a(s.end - s.start + (s.control1 - s.control2) * 3),
        b(s.start - s.control1 * 2 + s.control2),
        c(s.control1 - s.start) {}
  RealPoint a, b, c;
};

}  // namespace

// ---- What it is

Segment coVGSegment::onPage() const {
  const Found found = find();
  return geometry::segmentEndingAt(found.path->onPage(), found.point);
}
kvtSegmentType coVGSegment::form() const {
  const Found found = find();
  // The point that ends a segment carries its kind.
  const bool isCurve = found.path->own().types[found.point].kind() == geometry::PointKind::curve;
  return isCurve ? kvtSegmentType::curve : kvtSegmentType::line;
}
void coVGSegment::setForm(kvtSegmentType form) {
  curve().mustAllow(Use::edit);
  needWithin("Type", int(form), 0, 1);
  if (form == this->form()) return;
  Path path = curve().pathToChange(Use::edit);
  // Enabling the end point alone limits the change to this segment.
  geometry::setEnabled(path, find().point);
  if (!(form == kvtSegmentType::line ? geometry::toLines(path) : geometry::toCurves(path)))
    failAsRefused();
  curve().keep(std::move(path));
}

// Stays within the subpath. Of 4 segments in a closed one, 4 is followed by 1 and 1 is preceded by
// 4; at the ends of an open one there is no neighbour.
ComPtr<coVGSegment> coVGSegment::neighbour(int way) const {
  const auto path = this->path();
  PartNumber number = numberNow();
  const int all = path->segments().count(number.subpath);
  const bool isClosed = path->subpaths()[std::size_t(number.subpath - 1)].closed;
  number.index += way;
  if (number.index < 1 || number.index > all) {
    if (!isClosed) return nullptr;
    number.index = number.index < 1 ? all : 1;
  }
  return makeCom<coVGSegment>(parent(), number);
}
ComPtr<coVGNode> coVGSegment::startNode() const {
  // Segments and nodes are both counted from 1 in their subpath, so a segment and the node it
  // starts at share a number.
  return makeCom<coVGNode>(parent(), numberNow());
}
ComPtr<coVGNode> coVGSegment::endNode() const {
  // Goes by the point, not by number + 1: the last segment of a closed subpath ends at node 1.
  return nodeAt(curve(), find().point);
}
ComPtr<coVGCurve> coVGSegment::copy() const {
  const Segment segment = onPage();
  Path path;
  // The segment is appended to a path that must already stand at its start. The copy has the
  // coordinates of the page.
  path.moveTo(rounded(segment.start));
  geometry::appendSegment(path, segment);
  return makeCom<coVGCurve>(curve(), std::move(path));
}

// Node 3 ends segment 2. Node 1 ends the last segment of a closed subpath and none of an open one.
// A closed subpath without segments has none either, where the count would otherwise give the
// number 0.
std::optional<PartNumber> numberEndingAt(const NumberedPath& path, PartNumber node) {
  if (node.index > 1) return PartNumber{node.subpath, node.index - 1};
  const int all = path.segments().count(node.subpath);
  if (!path.subpaths()[std::size_t(node.subpath - 1)].closed || all == 0) return std::nullopt;
  return PartNumber{node.subpath, all};
}

ComPtr<coVGNode> nodeAt(coVGCurve& curve, std::size_t point) {
  const auto path = curve.path();
  // The point that closes a subpath is its first one again.
  if (!path->own().types[point].isNode()) point = geometry::subpathAt(path->own(), point).first;
  return makeCom<coVGNode>(ComPtr(&curve), path->nodes().numberOf(point));
}

// ---- Places on it

double coVGSegment::parameterOf(double offset, kvtOffsetType type) const {
  needWithin("OffsetType", int(type), 0, 2);
  // A parameter or a fraction must lie between 0 and 1. A length is measured against the segment
  // further down, once it is converted from the macro's units.
  if (type != kvtOffsetType::length) needFraction(offset);
  if (type == kvtOffsetType::parameter) return offset;
  const Segment segment = onPage();
  const double all = segment.length();
  // On a segment 200 long, a fraction of 0.25 is a distance of 50. On a line that is t = 0.25,
  // while on a curve t can differ, since it needn't run evenly along the length.
  const double distance = type == kvtOffsetType::length ? fromUnits(offset) : all * offset;
  needOnLine(distance, all);
  return segment.parameterAt(distance);
}
// The type isn't checked here, so callers do that first: what is neither parameter nor length is
// taken as a fraction.
double coVGSegment::offsetOf(double parameter, kvtOffsetType type) const {
  if (type == kvtOffsetType::parameter) return parameter;
  const Segment segment = onPage();
  const double distance = segment.lengthTo(parameter);
  if (type == kvtOffsetType::length) return toUnits(distance);
  const double all = segment.length();
  // A segment without length has no fractions; 0 avoids dividing by 0.
  return all > 0 ? distance / all : 0;
}

void coVGSegment::pointAt(com::X& x, com::Y& y, double offset, kvtOffsetType type) const {
  const Point place = rounded(onPage().at(parameterOf(offset, type)));
  x = place.x;
  y = place.y;
}
double coVGSegment::tangentAt(double offset, kvtOffsetType type) const {
  const double t = parameterOf(offset, type);
  return directionOf(onPage().tangent(t));
}
double coVGSegment::curvatureAt(double offset, kvtOffsetType type) const {
  const double t = parameterOf(offset, type);
  // Curvature depends on the unit of length, so the segment is converted first: a circle with a
  // radius of 2 units has 0.5. Where there is no curvature to tell, the answer is 0.
  return curvatureOf(inUnits(onPage()), t).value_or(0);
}
double coVGSegment::curvatureChangeAt(double offset, kvtOffsetType type) const {
  const double t = parameterOf(offset, type);
  return curvatureChangeOf(inUnits(onPage()), t).value_or(0);
}

// A quadratic has at most two places, so front and back are all of them. With a single place
// `offset2` keeps what the caller passed, and with none both do.
int coVGSegment::tell(const std::vector<double>& parameters, double& offset1, double& offset2,
                      kvtOffsetType type) const {
  if (!parameters.empty()) offset1 = offsetOf(parameters.front(), type);
  if (parameters.size() > 1) offset2 = offsetOf(parameters.back(), type);
  return int(parameters.size());
}
int coVGSegment::tangentPoints(double angle, double& offset1, double& offset2,
                               kvtOffsetType type) const {
  needWithin("OffsetType", int(type), 0, 2);
  const Segment segment = onPage();
  // A line has the same direction throughout, so no single place can be named. An angle that isn't
  // finite finds nothing instead of failing.
  if (segment.isLine || !std::isfinite(angle)) return 0;
  const RealPoint way = Matrix::rotation(angle).mapVector({1, 0});
  const Derivative d(segment);
  // The tangent is parallel to the angle where its cross product with the derivative is 0. The
  // opposite direction fits too, so 0 and 180 degrees find the same places, though two of them may
  // come in the other order.
  return tell(solutions(cross(way, d.a), 2 * cross(way, d.b), cross(way, d.c)), offset1, offset2,
              type);
}
int coVGSegment::inflectionPoints(double& offset1, double& offset2, kvtOffsetType type) const {
  needWithin("OffsetType", int(type), 0, 2);
  const Segment segment = onPage();
  if (segment.isLine) return 0;
  const Derivative d(segment);
  // A curve bends neither way where its first and second derivatives are parallel. These go with c
  // + 2bt + at² and b + at; in their cross product the cubic term drops out, as a × a is 0, which
  // leaves this quadratic.
  return tell(solutions(cross(d.b, d.a), cross(d.c, d.a), cross(d.c, d.b)), offset1, offset2, type);
}

bool coVGSegment::findParameter(double length, double& parameter, double& remainder) const {
  const Segment segment = onPage();
  const double distance = fromUnits(length), all = segment.length();
  // The tolerance lets a length that came out slightly too long still count as the end.
  const bool isFound = distance >= 0 && distance < all + lengthTolerance;
  parameter = isFound ? segment.parameterAt(distance) : 0;
  // On a segment 200 long, 250 leaves 50 and -20 leaves -20, so the sign tells at which end it
  // fell off.
  remainder = isFound ? 0 : toUnits(distance > 0 ? distance - all : distance);
  return isFound;
}
double coVGSegment::lengthTo(double parameter) const {
  needFraction(parameter);
  return toUnits(onPage().lengthTo(parameter));
}

ComPtr<coVGCrossPoints> coVGSegment::intersections(ComPtr<coVGSegment> target,
                                                   kvtOffsetType type) const {
  if (!target) throw com::Error(E_INVALIDARG);
  needWithin("OffsetType", int(type), 0, 2);
  std::vector<coVGCrossPoints::Place> places;
  for (const geometry::Crossing& crossing : geometry::crossings(onPage(), target->onPage()))
    places.push_back({rounded(crossing.point), offsetOf(crossing.t, type)});
  return makeCom<coVGCrossPoints>(parent(), std::move(places));
}

// ---- Nodes on it

ComPtr<coVGNode> addNode(coVGCurve& curve, std::size_t last, double t) {
  Path path = curve.pathToChange(Use::edit);
  const std::size_t node = geometry::addNode(path, last, t);
  // At t = 0 or 1 the segment already has a node. The path is dropped and the curve stays
  // unchanged, and the node that is there is returned.
  if (t > 0 && t < 1) curve.keep(std::move(path));
  return nodeAt(curve, node);
}

ComPtr<coVGNode> breakAt(coVGCurve& curve, std::size_t last, double t) {
  Path path = curve.pathToChange(Use::restructure);
  const std::size_t node = geometry::addNode(path, last, t);
  // Read before the path is kept, because breaking can change the number of subpaths.
  const int subpath = curve.path()->segments().numberOf(last).subpath;
  const bool wasClosed = curve.path()->subpaths()[std::size_t(subpath - 1)].closed;
  // At an open end there is nothing to part. breakNodes is given no index, so it goes by what is
  // enabled in the path after addNode.
  if (geometry::isOpenEnd(path, node) || !geometry::breakNodes(path)) failAsRefused();
  curve.keep(std::move(path));
  // A closed subpath opens at the break, keeps its number and starts there. An open one falls in
  // two: subpath 2 becomes 2 and 3, and the result is node 1 of 3.
  return makeCom<coVGNode>(ComPtr(&curve), PartNumber{wasClosed ? subpath : subpath + 1, 1});
}

ComPtr<coVGNode> coVGSegment::addNodeAt(double offset, kvtOffsetType type) {
  curve().mustAllow(Use::edit);
  // The parameter is found on the page but used on the path's own points. That fits, because
  // shifting, scaling, turning or skewing a Bézier curve leaves its parameters as they are.
  return addNode(curve(), find().point, parameterOf(offset, type));
}
ComPtr<coVGNode> coVGSegment::breakApartAt(double offset, kvtOffsetType type) {
  curve().mustAllow(Use::restructure);
  return breakAt(curve(), find().point, parameterOf(offset, type));
}

const com::Class& coVGSegment::type() {
  using S = coVGSegment;
  using com::method;
  using com::property;
  // Offsets count as lengths unless a macro says otherwise. Names such as PositionX or Offset1 in
  // the question rows are results, filled through references.
  const std::vector<com::Row> own = {
      property("Type", &S::form, &S::setForm),
      property("Length", &S::length),
      property("Next", &S::next),
      property("Previous", &S::previous),
      property("StartNode", &S::startNode),
      property("EndNode", &S::endNode),
      question("GetCopy", &S::copy),
      question("GetPointAt", &S::pointAt,
               "PositionX, PositionY, Offset, OffsetType=kvtLengthOffset"),
      question("GetTangentAt", &S::tangentAt, "Offset, OffsetType=kvtLengthOffset"),
      question("GetPerpendicularAt", &S::perpendicularAt, "Offset, OffsetType=kvtLengthOffset"),
      question("GetCurvatureAt", &S::curvatureAt, "Offset, OffsetType=kvtLengthOffset"),
      question("GetCurvatureDerivativeAt", &S::curvatureChangeAt,
               "Offset, OffsetType=kvtLengthOffset"),
      question("FindTangentPointsAtAngle", &S::tangentPoints,
               "Angle, Offset1, Offset2, OffsetType=kvtLengthOffset"),
      question("FindInflectionPoints", &S::inflectionPoints,
               "Offset1, Offset2, OffsetType=kvtLengthOffset"),
      question("FindParamAtLength", &S::findParameter, "Length, Param, Remainder"),
      question("GetLengthAtParam", &S::lengthTo, "Param"),
      question("GetIntersections", &S::intersections, "Target, OffsetType=kvtLengthOffset"),
      method("AddNodeAt", &S::addNodeAt, "Offset, OffsetType=kvtLengthOffset"),
      method("BreakApartAt", &S::breakApartAt, "Offset, OffsetType=kvtLengthOffset"),
  };
  static const com::Class type("Segment", joined({rows(), controlRows(), own}));
  return type;
}
