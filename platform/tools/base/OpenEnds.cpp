/*
 * Lets a newly drawn line snap to the open ends of the one selected curve and merge with it.
 * endOfLine asks openEndAt for the end near the pointer and takes it if leadsTo agrees. drawLine
 * then compares both ends of the finished line with the mapped ends of the curve, and either joins
 * them into one path or creates a separate curve. That comparison is exact, so it counts on places
 * mapped the same way as in openEndAt.
 */
#include "tools/base/OpenEnds.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/operations/shapes/Curves.h"
#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// In pixels.
constexpr double nearness = 5;

// The transformation must be invertible because drawLine brings the new line back into the curve's
// own coordinates.
const document::Node* selectedCurve(const CZozivorDoc& document) {
  const document::Node* node = onlySelected(document);
  return node && node->pathType == document::PathType::curve &&
                 canReshape(document.version(), *node) && node->transformation.isInvertible()
             ? node
             : nullptr;
}

std::vector<std::size_t> openEnds(const geometry::Path& path) {
  std::vector<std::size_t> ends;
  for (const geometry::Subpath& subpath : geometry::subpathsOf(path)) {
    if (!subpath.closed) ends.insert(ends.end(), {subpath.first, subpath.last});
  }
  return ends;
}

// Enables no more than two open ends at the place before joining: if points 0, 4 and 9 all lie
// there, 9 stays out. The ends are looked up afresh in each call, since an earlier join may have
// changed the indices.
void joinAt(geometry::Path& path, Point place) {
  geometry::enableAll(path, false);
  int found = 0;
  for (const std::size_t end : openEnds(path)) {
    if (path.points[end] == place && ++found <= 2) geometry::setEnabled(path, end);
  }
  geometry::joinNodes(path);
  geometry::enableAll(path, false);
}

}  // namespace

std::optional<Point> openEndAt(const CZozivorView& view, const Pointer& at) {
  const document::Node* curve = selectedCurve(*view.GetDocument());
  if (!curve) return std::nullopt;
  std::optional<Point> nearest;
  const RealPoint hand(view.zoom().toDrawing(at.pixel));
  for (const std::size_t end : openEnds(*curve->path)) {
    const Point there = curve->transformation.map(curve->path->points[end]);
    if (!at.means(view.zoom(), there, nearness)) continue;
    if (!nearest || length(hand - there) < length(hand - *nearest)) nearest = there;
  }
  return nearest;
}

bool leadsTo(const CZozivorView& view, Point from, const Pointer& at, Point there, double pixels) {
  if (!at.means(view.zoom(), there, pixels)) return false;
  const double missed = length(RealPoint(atSteps(from, at)) - there);
  // With a constrained direction it is not enough that the pointer is near: the constrained end
  // itself must fall within the same distance.
  return !at.keepsWay() || missed <= view.zoom().pixelsInDrawing(pixels);
}

Point endOfLine(const CZozivorView& view, Point from, const Pointer& at) {
  const auto open = openEndAt(view, at);
  return open && leadsTo(view, from, at, *open, nearness) ? *open : atSteps(from, at);
}

Result drawLine(CZozivorView& view, geometry::Path line) {
  CZozivorDoc& document = *view.GetDocument();
  const document::Node* curve = selectedCurve(document);
  if (!curve || !geometry::hasOpenSubpath(line)) return createCurve(view, std::move(line));

  geometry::Path added = line;
  added.transform(curve->transformation.inverted());
  std::vector<Point> joints;
  for (const std::size_t own : {std::size_t(0), line.points.size() - 1}) {
    for (const std::size_t end : openEnds(*curve->path)) {
      if (curve->transformation.map(curve->path->points[end]) != line.points[own]) continue;
      // The point was rounded on its way through the inverse matrix, so it is overwritten with the
      // curve's own one. joinAt tests for equality and could miss it otherwise.
      joints.push_back(added.points[own] = curve->path->points[end]);
      break;
    }
  }
  if (joints.empty()) return createCurve(view, std::move(line));
  geometry::Path whole = *curve->path;
  whole.append(added);
  for (const Point joint : joints) joinAt(whole, joint);
  return LogCurveEdit(document.handle(*curve), std::move(whole));
}

}  // namespace tools
