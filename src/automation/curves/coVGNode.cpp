/*
 * Answers questions about one node of a curve and changes it, for macros that reach it through the
 * table of rows at the end. The node is looked up through find(), which gives the curve's path and
 * the index of the point in it. A change works on a local path from pathToChange: the node is
 * enabled there, a geometry function changes what is enabled, and the curve gets the result last,
 * so a failure before that leaves it untouched. Macros speak in page coordinates, the path has its
 * own, and toPage() leads from one to the other.
 */
#include "module/automation/curves/coVGNode.h"

#include <cmath>
#include <utility>

#include "document/OneStep.h"
#include "geometry/Corners.h"
#include "geometry/Nodes.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/curves/coVGSegment.h"
#include "module/automation/curves/coVGSubPath.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/curves.h"

using geometry::Path;
using Use = coVGCurve::Use;

namespace {

void needOpenEnd(const Path& path, std::size_t point) {
  if (!geometry::isOpenEnd(path, point)) com::fail(E_INVALIDARG, texts::curveNoEnds);
}

}  // namespace

// ---- Where it is

Point coVGNode::place() const {
  const Found found = find();
  return found.path->onPage().points[found.point];
}
void coVGNode::getPosition(com::X& x, com::Y& y) const {
  const Point place = this->place();
  x = place.x;
  y = place.y;
}
void coVGNode::setPosition(com::X x, com::Y y) {
  // The wanted place becomes a way from the present one, so that setting and moving share moveBy:
  // from (100, 50) to (130, 40) the way is (30, -10).
  moveBy(RealPoint(Point{x, y}) - RealPoint(place()));
}
void coVGNode::setPositionX(com::X x) {
  // The other coordinate is read from where the node is now, so that only this one changes.
  setPosition(x, place().y);
}
void coVGNode::setPositionY(com::Y y) {
  setPosition(place().x, y);
}
void coVGNode::move(com::Width dx, com::Height dy) {
  moveBy(Point{dx, dy});
}
void coVGNode::moveBy(RealPoint onPage) {
  // A way is mapped without the matrix's shift, which would belong to a place. On a path shown at
  // twice its size, 100 on the page is 50 in the path's own coordinates.
  const RealPoint way = path()->toPage().inverted().mapVector(onPage);
  edit(Use::edit, [way](Path& path) { return geometry::moveNodes(path, way); });
}
double coVGNode::distanceFrom(ComPtr<coVGNode> other) const {
  if (!other) throw com::Error(E_INVALIDARG);
  // The two nodes may belong to curves with different units, so each place is divided by its own
  // factors. With a factor of 10 throughout, (30, 40) and (0, 0) are 3 and 4 apart, which gives 5.
  const com::Units units = this->units(), theirs = other->units();
  const Point here = place(), there = other->place();
  return std::hypot(here.x / units.factor[0] - there.x / theirs.factor[0],
                    here.y / units.factor[1] - there.y / theirs.factor[1]);
}

// ---- What is around it

kvtNodeType coVGNode::joint() const {
  const Found found = find();
  return kvtNodeType(found.path->own().types[found.point].joint());
}
bool coVGNode::isEnding() const {
  const Found found = find();
  return geometry::isOpenEnd(found.path->own(), found.point);
}
ComPtr<coVGNode> coVGNode::neighbour(int way) const {
  const Found found = find();
  const Numbering& nodes = found.path->nodes();
  // Nodes count from 1 through the whole curve, and adding `all` keeps the remainder from going
  // negative. Of 4 nodes, the one after 4 is (3 + 1 + 4) % 4 + 1 = 1, and the one before 1 is (0 -
  // 1 + 4) % 4 + 1 = 4. So this wraps at open ends too, unlike a segment's neighbour.
  const int all = nodes.count(), next = (nodes.placeOf(found.point) - 1 + way + all) % all + 1;
  return makeCom<coVGNode>(parent(), nodes.numberOf(*nodes.find({0, next})));
}
ComPtr<coVGSegment> coVGNode::segmentBefore() const {
  const auto number = numberEndingAt(*path(), numberNow());
  return number ? makeCom<coVGSegment>(parent(), *number) : nullptr;
}
ComPtr<coVGSegment> coVGNode::segmentBehind() const {
  const PartNumber number = numberNow();
  // A segment has the number of the node it starts at. An open subpath of 4 nodes has 3 segments,
  // so node 4 starts none; a closed one has a fourth, back to node 1.
  if (number.index > path()->segments().count(number.subpath)) return nullptr;
  return makeCom<coVGSegment>(parent(), number);
}

// ---- Changes

void coVGNode::edit(Use use, const Change& change) {
  // pathToChange comes with nothing enabled, which is what lets the change touch this node alone.
  Path path = curve().pathToChange(use);
  geometry::setEnabled(path, find().point);
  if (!change(path)) failAsRefused();
  curve().keep(std::move(path));
}

void coVGNode::setJoint(kvtNodeType type) {
  needWithin("Type", int(type), 0, 2);
  // Setting the type it already has returns before the edit, so nothing is kept and nothing can be
  // refused.
  if (type == joint()) return;
  edit(Use::edit, [type](Path& path) { return geometry::setJoints(path, geometry::Joint(type)); });
}
void coVGNode::breakApart() {
  // Breaking can turn one subpath into two, so it asks for another use of the curve than the edits
  // of single nodes do.
  edit(Use::restructure, &geometry::breakNodes);
}
void coVGNode::remove() {
  edit(Use::edit, &geometry::deleteNodes);
}

void coVGNode::link(const coVGNode* other, const Change& change) {
  if (!other) com::fail(E_INVALIDARG, texts::curveNoEnds);
  // Both indices below point into one path, so a node of another curve can't be linked here.
  if (!curve().isSameAs(other->curve())) failAsOtherCurve();
  Path path = curve().pathToChange(Use::edit);
  const std::size_t here = find().point, there = other->find().point;
  needOpenEnd(path, here);
  needOpenEnd(path, there);
  // A node linked with itself changes nothing. This comes after the checks for open ends, so the
  // same call on an inner node still fails.
  if (here == there) return;
  geometry::setEnabled(path, here);
  geometry::setEnabled(path, there);
  if (!change(path)) failAsRefused();
  curve().keep(std::move(path));
}
void coVGNode::joinWith(ComPtr<coVGNode> other) {
  link(other.get(), &geometry::joinNodes);
}
void coVGNode::connectWith(ComPtr<coVGNode> other) {
  link(other.get(), &geometry::connectNodes);
}

// Within one curve this is a link, done on a single path. Between two curves each gives a path
// with its end enabled; both are changed together in page coordinates, mapped back and then
// written as one step.
void coVGNode::bringTogether(const coVGNode* other, bool isJoined, bool (*inOne)(Path&, bool),
                             ChangeOfTwo inTwo) {
  if (!other) com::fail(E_INVALIDARG, texts::curveNoEnds);
  // Where they meet is told on the page.
  if (curve().isSameAs(other->curve())) {
    const Matrix toPage = path()->toPage();
    return link(other, [&](Path& path) {
      return changeOnPage(path, toPage, [&](Path& path) { return inOne(path, isJoined); });
    });
  }
  // Two curves can have different matrices, so their own coordinates can't be compared. Each path
  // is brought to the page with its curve's matrix, and a node that is no open end fails here,
  // before either curve is written.
  const auto endOf = [](const coVGNode& node) {
    Path path = node.curve().pathToChange(Use::edit);
    const Found end = node.find();
    needOpenEnd(path, end.point);
    geometry::setEnabled(path, end.point);
    path.transform(end.path->toPage());
    return path;
  };
  Path own = endOf(*this), theirs = endOf(*other);
  if (!inTwo(own, theirs, isJoined)) failAsRefused();
  own.transform(path()->toPage().inverted());
  theirs.transform(other->path()->toPage().inverted());
  // Both or none: a path of a macro's own can always be kept, so that comes last.
  std::pair first(&curve(), std::move(own)), second(&other->curve(), std::move(theirs));
  // After this the first has a node unless neither has one. That puts a curve without a node
  // second, behind the write that may fail.
  if (!first.first->node()) std::swap(first, second);
  // Moves the paths out, so it can run only once. The second write is left out when the first
  // fails.
  const auto keepBoth = [&] {
    const Result kept = first.first->write(std::move(first.second));
    return kept ? second.first->write(std::move(second.second)) : kept;
  };
  if (!first.first->node()) return need(keepBoth());
  // The step below runs on the document of the first curve alone, so two curves of different
  // drawings are refused before anything is written.
  if (second.first->node() && second.first->drawing() != first.first->drawing()) failAsOtherCurve();
  need(document::allOrNothing(*first.first->drawing()->document, keepBoth));
}
void coVGNode::extendWith(ComPtr<coVGNode> other, bool isJoined, const std::optional<int>&) {
  // The same name stands for two overloads: one takes a single path with both ends in it, the
  // other two paths.
  bringTogether(other.get(), isJoined, &geometry::extendEnds, &geometry::extendEnds);
}
void coVGNode::averageWith(ComPtr<coVGNode> other, bool isJoined) {
  bringTogether(other.get(), isJoined, &geometry::averageEnds, &geometry::averageEnds);
}

// Finding no corner to cut is an answer here, not an error: it returns false and the changed path
// is dropped. The cut is made on the page, so a radius of 100 means 100 there even when the path
// is scaled.
bool coVGNode::cutCorner(std::initializer_list<std::int32_t> lengths, const Change& cut) {
  curve().mustAllow(Use::edit);
  for (const std::int32_t length : lengths) needPositive("Radius", length);
  Path path = curve().pathToChange(Use::edit);
  const Found found = find();
  geometry::setEnabled(path, found.point);
  if (!changeOnPage(path, found.path->toPage(), cut)) return false;
  curve().keep(std::move(path));
  return true;
}
bool coVGNode::fillet(com::Width radius, bool crossesSmooth) {
  return cutCorner({radius},
                   [&](Path& path) { return geometry::fillet(path, radius, crossesSmooth); });
}
bool coVGNode::scallop(com::Width radius, bool crossesSmooth) {
  return cutCorner({radius},
                   [&](Path& path) { return geometry::scallop(path, radius, crossesSmooth); });
}
bool coVGNode::chamfer(com::Width before, com::Width behind, bool crossesSmooth) {
  return cutCorner({before, behind}, [&](Path& path) {
    return geometry::chamfer(path, before, behind, crossesSmooth);
  });
}

// ---- Chosen for editing

bool coVGNode::isSelected() const {
  return curve().isChosen(find().point);
}
void coVGNode::select(bool on) {
  // Asked here because chosen(), unlike pathToChange, isn't told what the path is for.
  curve().mustAllow(Use::choose);
  // Starts from what is chosen already, so the other nodes keep their marks; selectOnly starts
  // from a path without marks instead.
  Path marked = curve().chosen();
  geometry::setEnabled(marked, find().point, on);
  curve().choose(marked);
}
void coVGNode::selectOnly() {
  Path marked = curve().pathToChange(Use::choose);
  geometry::setEnabled(marked, find().point);
  curve().choose(marked);
}

const com::Class& coVGNode::type() {
  using N = coVGNode;
  using com::method;
  using com::property;
  // Built at the first call and kept from then on. A property with one function can only be read.
  // "Segment" and "PrevSegment" both give the segment that ends at this node.
  static const com::Class type(
      "Node", joined({rows(),
                      {
                          property("PositionX", &N::positionX, &N::setPositionX),
                          property("PositionY", &N::positionY, &N::setPositionY),
                          property("Type", &N::joint, &N::setJoint),
                          property("IsEnding", &N::isEnding),
                          method("JoinWith", &N::joinWith, "Target"),
                          method("ConnectWith", &N::connectWith, "Target"),
                          method("BreakApart", &N::breakApart),
                          method("Delete", &N::remove),
                          question("GetPosition", &N::getPosition, "PositionX, PositionY"),
                          method("SetPosition", &N::setPosition, "PositionX, PositionY"),
                          method("Move", &N::move, "DeltaX, DeltaY"),
                          property("Next", &N::next),
                          property("Previous", &N::previous),
                          question("GetDistanceFrom", &N::distanceFrom, "Node"),
                          property("Segment", &N::segmentBefore),
                          property("PrevSegment", &N::segmentBefore),
                          property("NextSegment", &N::segmentBehind),
                          method("Fillet", &N::fillet, "Radius, Option=False"),
                          method("Chamfer", &N::chamfer, "DistanceA, DistanceB, Option=False"),
                          method("Scallop", &N::scallop, "Radius, Option=False"),
                          property("Selected", &N::isSelected, &N::select),
                          method("SelectOnly", &N::selectOnly),
                          method("ExtendWith", &N::extendWith, "Target, Join=False, Option"),
                          method("AverageWith", &N::averageWith, "Target, Join=False"),
                      }}));
  return type;
}
