/*
 * Answers and changes what macros ask of a set of segments, and describes the classes of the lists
 * to them. Questions read the curve's present path. Changes work on a separate path in which the
 * set's segments are enabled, and the curve gets it only once the change has succeeded. An empty
 * set has no curve, so it is dealt with before the curve is used.
 */
#include "module/automation/curves/CurveLists.h"

const com::Class& coVGNodes::type() {
  static const com::Class type("Nodes", rows());
  return type;
}
const com::Class& coVGSegments::type() {
  static const com::Class type("Segments", rows());
  return type;
}

// ---- Segments

kvtSegmentType coVGSegmentRange::form() const {
  std::optional<kvtSegmentType> common;
  if (isEmpty()) return kvtSegmentType::mixed;
  const auto path = this->path();
  for (const std::size_t point : points(*path)) {
    const bool isCurve = path->own().types[point].kind() == geometry::PointKind::curve;
    const kvtSegmentType form = isCurve ? kvtSegmentType::curve : kvtSegmentType::line;
    // One segment of the other form settles the answer, so the rest needn't be looked at.
    if (common.value_or(form) != form) return kvtSegmentType::mixed;
    common = form;
  }
  // Still without a value when none of the members is there any more.
  return common.value_or(kvtSegmentType::mixed);
}

void coVGSegmentRange::setForm(kvtSegmentType form) {
  if (isEmpty()) return;
  curve().mustAllow(coVGCurve::Use::edit);
  // Mixed is only an answer: a set can be made all lines or all curves.
  needWithin("Type", int(form), 0, 1);
  geometry::Path path = marked(coVGCurve::Use::edit);
  // What has that form already stays.
  if (form == kvtSegmentType::line ? geometry::toLines(path) : geometry::toCurves(path))
    curve().keep(std::move(path));
}

double coVGSegmentRange::length() const {
  if (isEmpty()) return 0;
  const auto path = this->path();
  double all = 0;
  for (const PartNumber& member : members()) {
    // A member whose number names no segment any more adds nothing.
    if (const auto last = path->segments().find(member))
      all += geometry::segmentEndingAt(path->onPage(), *last).length();
  }
  return toUnits(all);
}

void coVGSegmentRange::addNodes() {
  if (isEmpty()) return;
  geometry::Path path = marked(coVGCurve::Use::edit);
  if (!geometry::addNodes(path)) failAsRefused();
  // Splitting shifts the numbers, so the set takes its members anew from the segments enabled in
  // the changed path.
  keepAndFollow(path);
}

ComPtr<coVGNodeRange> coVGSegmentRange::nodeRange() const {
  auto range = makeCom<coVGNodeRange>(parent());
  if (isEmpty()) return range;
  const auto path = this->path();
  for (std::size_t point : points(*path)) {
    // A segment's last point may not count as a node, as where a closed subpath returns to its
    // start; the subpath's first point then stands for it.
    if (!path->own().types[point].isNode()) point = subpathAt(path->own(), point).first;
    // Neighbouring segments may lead to the same node, which the range keeps once.
    range->add(path->nodes().numberOf(point));
  }
  return range;
}

const com::Class& coVGSegmentRange::type() {
  using R = coVGSegmentRange;
  static const com::Class type("SegmentRange",
                               joined({rows(),
                                       {
                                           com::property("Type", &R::form),
                                           com::property("Length", &R::length),
                                           com::method("SetType", &R::setForm, "Type"),
                                           com::method("AddNodes", &R::addNodes),
                                           com::property("NodeRange", &R::nodeRange),
                                       }}));
  return type;
}
