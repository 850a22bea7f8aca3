/*
 * Answers questions about several nodes of one curve and changes them together. A change takes a
 * path from marked(), in which the members are enabled, and a geometry function works on those.
 * Where the nodes stay the same ones, the curve simply keeps the path; where nodes may come or go,
 * keepAndFollow also brings the members up to date. An empty range is no error: changes leave the
 * curve alone and questions have a fixed answer. Ways, centres and lengths are told on the page
 * and brought to the path's own coordinates before they are used.
 */
#include "document/operations/Transforms.h"
#include "geometry/Corners.h"
#include "module/automation/curves/CurveLists.h"
#include "names/texts/macros.h"
#include "tools/node/NodeCommands.h"

using geometry::Path;
using Use = coVGCurve::Use;

// ---- Where they are

Rect coVGNodeRange::box() const {
  Rect box;
  if (isEmpty()) return {0, 0, 0, 0};
  const auto path = this->path();
  // Only the nodes themselves count. A curve that bulges out between two of them can reach beyond
  // this box.
  for (const std::size_t point : points(*path)) box.include(path->onPage().points[point]);
  return box.isEmpty() ? Rect{0, 0, 0, 0} : box;
}
Point coVGNodeRange::reference() const {
  // Nothing lies nowhere: that is told as 0 in every unit.
  if (isEmpty()) return {units().origin[0], units().origin[1]};
  return document::referencePoint(box(), curve().referencePoint());
}

// The type the members share, or mixed when two differ. Open ends are passed over, and a range of
// nothing but ends is mixed as well.
kvtNodeType coVGNodeRange::joint() const {
  std::optional<kvtNodeType> common;
  if (isEmpty()) return kvtNodeType::mixed;
  const auto path = this->path();
  for (const std::size_t point : points(*path)) {
    if (geometry::isOpenEnd(path->own(), point)) continue;
    const auto joint = kvtNodeType(path->own().types[point].joint());
    // The first type found is compared with itself and so passes. With types 1, 1 and 2 the third
    // differs from the common 1 and ends the search.
    if (common.value_or(joint) != joint) return kvtNodeType::mixed;
    common = joint;
  }
  return common.value_or(kvtNodeType::mixed);
}

// ---- Changes that keep their number

void coVGNodeRange::setJoint(kvtNodeType type) {
  if (isEmpty()) return;
  // Asked before the type is checked, so a curve that may not be edited is reported ahead of a
  // wrong argument.
  curve().mustAllow(Use::edit);
  needWithin("Type", int(type), 0, 2);
  Path path = marked(Use::edit);
  // Ends and nodes between two lines have no other.
  if (geometry::setJoints(path, geometry::Joint(type))) curve().keep(std::move(path));
}

void coVGNodeRange::move(com::Width dx, com::Height dy, int anchor, bool isElastic) {
  if (isEmpty()) return;
  Path path = marked(Use::edit);
  // The anchor counts the members from 1, so anchor 1 is members()[0]. This check keeps the index
  // below inside the list.
  needWithin("Anchor", anchor, 1, count());
  // Looked up for a plain move too, though only the elastic one uses it, so a wrong anchor fails
  // in both.
  const auto held = this->path()->nodes().find(members()[std::size_t(anchor - 1)]);
  if (!held) failAsRefused();
  const RealPoint way = this->path()->toPage().inverted().mapVector(Point{dx, dy});
  if (isElastic)
    tools::moveElastically(path, *held, way);
  else if (!geometry::moveNodes(path, way))
    failAsRefused();
  curve().keep(std::move(path));
}

// Takes a function instead of a finished matrix, because the centre may have to come from the
// members' box, which is worked out only here.
void coVGNodeRange::transform(const std::function<Matrix(RealPoint centre)>& matrix,
                              bool usesCentre, Point centre) {
  if (isEmpty()) return;
  Path path = marked(Use::edit);
  const Matrix toPage = this->path()->toPage();
  const Matrix onPage = matrix(usesCentre ? RealPoint(centre) : box().centre());
  // Goes to the page, changes there and comes back: 10 in a path shown at twice its size is 20 on
  // the page, stretched by 3 around 0 it is 60, and back it is 30. Whether the matrix has an
  // inverse is asked first, so that inverted() isn't reached without one.
  if (!toPage.isInvertible() ||
      !geometry::transformNodes(path, then(then(toPage, onPage), toPage.inverted())))
    failAsRefused();
  curve().keep(std::move(path));
}
void coVGNodeRange::stretch(double x, double y, bool usesCentre, com::X centreX, com::Y centreY) {
  needFinite({x, y});
  // A ratio of 0 would put the nodes on one line, and no later stretch could pull them apart
  // again. Negative ratios pass and mirror.
  if (x == 0 || y == 0) com::fail(E_INVALIDARG, texts::automationFlattens);
  transform([=](RealPoint centre) { return Matrix::scaling(x, y, centre); }, usesCentre,
            {centreX, centreY});
}
void coVGNodeRange::rotate(double angle, bool usesCentre, com::X centreX, com::Y centreY) {
  needFinite({angle});
  transform([=](RealPoint centre) { return Matrix::rotation(angle, centre); }, usesCentre,
            {centreX, centreY});
}
void coVGNodeRange::skew(double x, double y, bool usesCentre, com::X centreX, com::Y centreY) {
  constexpr double most = 90;
  for (const double angle : {x, y}) {
    // Put as "not less than" so that NaN fails as well, since a comparison with it is false. 89.9
    // passes, 90 and -90 don't, as a skew by a right angle has no finite slope.
    if (!(std::abs(angle) < most))
      com::fail(E_INVALIDARG, texts::scriptRange, {"Angle", "-90", "90"});
  }
  transform([=](RealPoint centre) { return Matrix::skewing(x, y, centre); }, usesCentre,
            {centreX, centreY});
}

// ---- Others: the nodes that come of it are the members then

void coVGNodeRange::edit(Use use, const std::function<bool(Path& path)>& change) {
  Path path = marked(use);
  if (!change(path)) failAsRefused();
  keepAndFollow(path);
}
void coVGNodeRange::remove() {
  if (isEmpty()) return;
  edit(Use::edit, &geometry::deleteNodes);
  // Comes after the edit, so that a refused deletion, which throws, leaves the range with its
  // members.
  clear();
}
void coVGNodeRange::breakApart() {
  if (!isEmpty()) edit(Use::restructure, &geometry::breakNodes);
}
void coVGNodeRange::reduce(com::Width tolerance) {
  if (isEmpty()) return;
  curve().mustAllow(Use::edit);
  needPositive("Tolerance", tolerance);
  // No farther astray on the page, wherever the shape is stretched most.
  const Matrix toPage = path()->toPage();
  // The larger of the two scales divides the tolerance. With scales of 3 and 1, a tolerance of 30
  // on the page becomes 10 in the path's own coordinates.
  const double stretch = std::max(toPage.xScale(), std::hypot(toPage.b, toPage.e));
  Path path = marked(Use::edit);
  // A scale of 0 ends the condition before the division, and the curve stays as it is.
  if (stretch > 0 && geometry::reduceNodes(path, tolerance / stretch)) keepAndFollow(path);
}
void coVGNodeRange::smooth(int smoothness) {
  if (isEmpty()) return;
  curve().mustAllow(Use::edit);
  needWithin("Smoothness", smoothness, 0, 100);
  Path path = marked(Use::edit);
  // Squared, so that low settings act gently: 10 gives 0.01, 50 gives 0.25 and 100 gives 1.
  if (geometry::smoothNodes(path, smoothness * smoothness / 10'000.0)) keepAndFollow(path);
}

void coVGNodeRange::cutCorners(std::initializer_list<std::int32_t> lengths,
                               const std::function<bool(Path& path)>& cut) {
  if (isEmpty()) return;
  curve().mustAllow(Use::edit);
  // All lengths are checked before a path is made, so a chamfer with one wrong distance cuts
  // nothing.
  for (const std::int32_t length : lengths) needPositive("Radius", length);
  Path path = marked(Use::edit);
  // Where there is no corner that can be cut, all stays as it is.
  if (changeOnPage(path, this->path()->toPage(), cut)) keepAndFollow(path);
}
void coVGNodeRange::fillet(com::Width radius, bool crossesSmooth) {
  cutCorners({radius}, [&](Path& path) { return geometry::fillet(path, radius, crossesSmooth); });
}
void coVGNodeRange::scallop(com::Width radius, bool crossesSmooth) {
  cutCorners({radius}, [&](Path& path) { return geometry::scallop(path, radius, crossesSmooth); });
}
void coVGNodeRange::chamfer(com::Width before, com::Width behind, bool crossesSmooth) {
  cutCorners({before, behind},
             [&](Path& path) { return geometry::chamfer(path, before, behind, crossesSmooth); });
}

// ---- Others that belong to them

ComPtr<coVGSegmentRange> coVGNodeRange::segmentRange() const {
  auto range = makeCom<coVGSegmentRange>(parent());
  if (isEmpty()) return range;
  const auto path = this->path();
  for (const std::size_t point : points(*path)) {
    const PartNumber node = path->nodes().numberOf(point);
    // The first node of an open subpath ends no segment and adds none: 4 nodes in a row give 3
    // segments. On a closed subpath that node adds the closing segment, which makes 4.
    if (const auto segment = numberEndingAt(*path, node)) range->add(*segment);
  }
  return range;
}

// `isOnly` replaces what is chosen, otherwise the members are added to it or, with `on` false,
// taken out of it.
template <bool isOnly, bool on>
void coVGNodeRange::select() {
  if (isEmpty()) return;
  curve().mustAllow(Use::choose);
  Path path = isOnly ? curve().pathToChange(Use::choose) : curve().chosen();
  // The members are looked up in the curve's present path and marked in the local one. Choosing
  // moves no points, so the indices fit both.
  for (const std::size_t point : points(*this->path())) geometry::setEnabled(path, point, on);
  curve().choose(path);
}

const com::Class& coVGNodeRange::type() {
  using R = coVGNodeRange;
  using com::method;
  using com::property;
  // "Type" can only be read here, and setting goes through "SetType". The three selection rows are
  // one template with different arguments.
  static const com::Class type(
      "NodeRange",
      joined({rows(),
              {
                  property("Type", &R::joint),
                  method("SetType", &R::setJoint, "Type"),
                  property("PositionX", &R::positionX),
                  property("PositionY", &R::positionY),
                  property("SizeWidth", &R::width),
                  property("SizeHeight", &R::height),
                  method("Move", &R::move, "DeltaX, DeltaY, Anchor=1, Elastic=False"),
                  method("Stretch", &R::stretch,
                         "RatioX, RatioY, UseCenter=False, CenterX=0, CenterY=0"),
                  method("Rotate", &R::rotate, "Angle, UseCenter=False, CenterX=0, CenterY=0"),
                  method("Skew", &R::skew, "AngleX, AngleY, UseCenter=False, CenterX=0, CenterY=0"),
                  method("Delete", &R::remove),
                  method("Reduce", &R::reduce, "Tolerance"),
                  method("BreakApart", &R::breakApart),
                  method("Smooth", &R::smooth, "Smoothness"),
                  method("Fillet", &R::fillet, "Radius, Option=False"),
                  method("Chamfer", &R::chamfer, "DistanceA, DistanceB, Option=False"),
                  method("Scallop", &R::scallop, "Radius, Option=False"),
                  property("SegmentRange", &R::segmentRange),
                  method("CreateSelection", &R::select<true, true>),
                  method("AddToSelection", &R::select<false, true>),
                  method("RemoveFromSelection", &R::select<false, false>),
              }}));
  return type;
}
