/*
 * Makes the fields that show and set the first and last node of the selected curves, and the line
 * that counts their nodes and subpaths. Reading goes through facts(), which keeps its findings
 * until the active document or its selection serial changes. Writing goes from field() through
 * moveEnds(), which turns a ruler value into a page coordinate, to moveEnd() for each curve.
 * Curves that isCurve() turns down are left out both ways, so what is shown and what is changed
 * follow the same rule.
 */
#include "module/dockers/CurveEnds.h"

#include "application/Measures.h"
#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/Bends.h"
#include "document/KeyFrames.h"
#include "document/OneStep.h"
#include "document/Paper.h"
#include "document/Reach.h"
#include "document/operations/shapes/Curves.h"
#include "geometry/Nodes.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/dockers.h"
#include "tools/base/Creation.h"

namespace {

using document::Node;
using framework::NumberField;
using geometry::NodeType;
using geometry::Path;

/// The farthest that a node can lie from the zero point.
constexpr double farthest = 457'200'000;

// The values serve as indexes into the arrays of Facts: first is 0 and last is 1.
enum class End { first, last };
using Axis = double RealPoint::*;

struct Facts {
  CommonProperty<double> x[2];
  CommonProperty<double> y[2];
  std::size_t nodes = 0;
  std::size_t subpaths = 0;
};

bool isCurve(const document::Version& version, const Node* node) {
  return node && node->pathType == document::PathType::curve && node->path &&
         !node->path->isEmpty() && isFree(version, *node, document::toChange);
}

std::size_t placeOf(const Path& path, End end) {
  // The path must have points, or size() - 1 would wrap round to a huge index; isCurve() sees to
  // that. The last point is that of the whole path, not of each subpath.
  return end == End::first ? 0 : path.points.size() - 1;
}

RealPoint onPage(const document::OwnOutline& curve, End end) {
  return curve.toPage.map(RealPoint(curve.path->points[placeOf(*curve.path, end)]));
}

/// All outlines are looked at for it: once for each change.
const Facts& facts() {
  static std::pair<const WVGDoc*, std::uint64_t> known;
  static Facts found;
  const WVGDoc* const document = GetActiveVGDoc();
  const std::pair now(document, document ? document->GetSelectionInfo().GetSelectionSerial() : 0);
  // Stores the new key and compares the old one in one go. Before the first document both are null
  // and 0, and the empty facts are returned.
  if (std::exchange(known, now) == now) return found;
  // Cleared before the test for a document, so that closing the last one leaves no old values
  // behind.
  found = {};
  if (!document) return found;
  const document::Version& version = document->version();
  for (const document::NodeId id : document::selectedNow(*document)) {
    const Node* const node = version.find(id);
    if (!isCurve(version, node)) continue;
    const document::OwnOutline own = ownOutlineOf(*node);
    for (const End end : {End::first, End::last}) {
      const RealPoint place = onPage(own, end);
      found.x[int(end)].add(place.x);
      found.y[int(end)].add(place.y);
    }
    found.nodes += std::ranges::count_if(own.path->types, &NodeType::isNode);
    found.subpaths += std::ranges::count_if(own.path->types, &NodeType::isStart);
  }
  return found;
}

double zero(const WVGDoc& document, Axis axis) {
  return RealPoint(zeroOf(document.version())).*axis;
}

NumberFormat format(Axis axis) {
  NumberFormat format{.range = {-farthest, farthest}};
  if (const WVGDoc* document = GetActiveVGDoc())
    format = drawnLength(document->version().preferences(), format.range, axis == &RealPoint::y);
  // Needs the unit and scale of the document, so it must follow drawnLength().
  format.text = {.decimals = decimalsInFields(format.unit, format.scale), .padded = true};
  return format;
}

/// A curve whose own coordinates have no way back from the page stays as it is.
Result moveEnd(WVGDoc& document, const Node& curve, End end, Axis axis, double to) {
  const document::OwnOutline own = ownOutlineOf(curve);
  const RealPoint before = onPage(own, end);
  // An empty Result counts as success in moveEnds(), so such a curve does not stop the others.
  if (!own.toPage.isInvertible() || before.*axis == to) return {};
  RealPoint after = before;
  after.*axis = to;
  Path path = *own.path;
  // moveNodes() works on the enabled nodes, so all are switched off but the one at the end. What
  // was enabled before is kept here and put back after the move.
  const std::vector<NodeType> chosen = path.types;
  geometry::enableAll(path, false);
  geometry::setEnabled(path, placeOf(path, end));
  // The way is mapped as a vector, so the shift in toPage plays no part. From x 100 to 250 it is
  // 150 on the page, and 75 in the curve if toPage doubles sizes.
  geometry::moveNodes(path, own.toPage.inverted().mapVector(after - before));
  for (std::size_t i = 0; i < chosen.size(); ++i) path.types[i].setEnabled(chosen[i].isEnabled());
  return LogCurveEdit(document.handle(curve.id), std::move(path), own.isBent);
}

void moveEnds(End end, Axis axis, double value) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  // A typed 50 with the ruler zero at 200 means 250 on the page. The field takes the zero off
  // again when it shows the value.
  const double to = value + zero(*document, axis);
  const std::vector<document::NodeId> curves = document::selectedNow(*document);
  tools::report(document::allOrNothing(*document, [&] {
    for (const document::NodeId id : curves) {
      // Fetched again for each curve, since the edit before it may have changed the document. The
      // list of ids was taken before the first edit.
      const document::Version& version = document->version();
      const Node* const node = version.find(id);
      if (!isCurve(version, node)) continue;
      // The first failure ends the loop and is handed to allOrNothing().
      if (Result moved = moveEnd(*document, *node, end, axis, to); !moved) return moved;
    }
    return Result();
  }));
}

NumberField field(End end, Axis axis) {
  // The functions below capture the end and axis by value, since they are called after field() has
  // returned.
  return {{axis == &RealPoint::x ? "X" : "Y", ""},
          84,
          [axis] { return format(axis); },
          [end, axis]() -> std::optional<double> {
            const Facts& all = facts();
            const double* const common = (axis == &RealPoint::x ? all.x : all.y)[int(end)].common();
            if (!common) return std::nullopt;
            // The document is there: without one, facts() is empty and has no common value.
            return *common - zero(*GetActiveVGDoc(), axis);
          },
          [end, axis](double value) { moveEnds(end, axis, value); }};
}

}  // namespace

std::vector<framework::Field> firstNodeOfCurves() {
  return {field(End::first, &RealPoint::x), field(End::first, &RealPoint::y)};
}

std::vector<framework::Field> lastNodeOfCurves() {
  return {field(End::last, &RealPoint::x), field(End::last, &RealPoint::y)};
}

std::vector<framework::Field> nodesOfCurves() {
  return {framework::Display{[] {
    const Facts& all = facts();
    return framework::Choice{filled(loadString(texts::nodesInSubpaths),
                                    {std::to_string(all.nodes), std::to_string(all.subpaths)}),
                             ""};
  }}};
}
