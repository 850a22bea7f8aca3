#include "filters/OnPaper.h"

#include <cmath>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/SharedPlane.h"
#include "document/snapping/SnapPreferences.h"
#include "fills/Outline.h"
#include "geometry/Path.h"

namespace filters {

namespace {

using document::Draft;
using document::Node;
using document::NodeId;
using document::PathType;
using document::Spot;

constexpr std::int32_t gridLineWidth = unitsPerMillimetre / 20;
/// Closer lines would be one grey area.
constexpr double closestGridLines = unitsPerMillimetre / 2;

/// Parallels, each a step beside the last one, as far as they lie on the paper.
void addLines(geometry::Path& lines, const Rect& paper, RealPoint origin, RealPoint step,
              RealPoint way) {
  way = unitOrRight(way);
  const double distance = std::abs(cross(way, step));
  if (distance == 0) return;
  step = step * std::ceil(closestGridLines / distance);
  double first = HUGE_VAL, last = -HUGE_VAL;
  for (const Point corner : {Point{paper.left, paper.bottom}, Point{paper.left, paper.top},
                             Point{paper.right, paper.bottom}, Point{paper.right, paper.top}}) {
    const double steps = cross(way, RealPoint(corner) - origin) / cross(way, step);
    first = std::min(first, steps);
    last = std::max(last, steps);
  }
  for (double n = std::ceil(first); n <= last; ++n) {
    const RealPoint through = origin + step * n;
    double from = -HUGE_VAL, to = HUGE_VAL;
    const auto keepBetween = [&](double place, double along, double low, double high) {
      if (std::abs(along) < 1e-12) return;
      from = std::max(from, std::min((low - place) / along, (high - place) / along));
      to = std::min(to, std::max((low - place) / along, (high - place) / along));
    };
    keepBetween(through.x, way.x, paper.left, paper.right);
    keepBetween(through.y, way.y, paper.bottom, paper.top);
    if (from >= to) continue;
    lines.moveTo(rounded(through + way * from));
    lines.lineTo(rounded(through + way * to));
  }
}

/// On the plane in use, as the user sees it.
geometry::Path linesOf(const document::DocumentGrid& grid, const Matrix& plane, const Rect& paper) {
  const RealPoint across = plane.mapVector({grid.step.x, 0}),
                  up = plane.mapVector({0, grid.step.y});
  geometry::Path lines;
  addLines(lines, paper, grid.origin, across, up);
  addLines(lines, paper, grid.origin, up, across);
  return lines;
}

}  // namespace

void drawGrid(Draft& draft) {
  const document::Version version = draft.version();
  const Node* grid = helpLayer(version, version.masterPage(), PathType::gridLayer);
  if (!grid || !grid->flags.isPrintableItself) return;
  const Matrix plane = version.data().drawingProfile.matrixOf(planeInUse(version));
  for (const Node* page : version.pages()) {
    Node lines;
    lines.pathType = PathType::curve;
    lines.path = std::make_shared<geometry::Path>(
        linesOf(document::gridOf(version, *page), plane, page->details->page->area()));
    if (lines.path->isEmpty()) continue;
    lines.outline = std::make_shared<fills::Outline>(gridLineWidth, grid->details->layer->colour);
    const Node* const layer = layerOnPage(version, *page, grid->id);
    if (layer) draft.add(std::move(lines), Spot::frontOf(layer->id));
  }
  for (const NodeId id : document::nodesOfLayer(version, *grid)) {
    draft.change(id, [](Node& layer) { layer.flags.isVisibleItself = true; });
  }
}

}  // namespace filters
