#include "filters/OnPaper.h"

#include <cmath>

#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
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

geometry::Path linesOf(const document::DocumentGrid& grid, const Rect& area) {
  geometry::Path lines;
  const auto forEachLine = [](double origin, double step, double from, double to, auto&& add) {
    step *= std::ceil(closestGridLines / step);
    for (double n = std::ceil((from - origin) / step); origin + n * step <= to; ++n) {
      add(toUnit(origin + n * step));
    }
  };
  forEachLine(grid.origin.x, grid.step.x, area.left, area.right, [&](std::int32_t x) {
    lines.moveTo({x, area.bottom});
    lines.lineTo({x, area.top});
  });
  forEachLine(grid.origin.y, grid.step.y, area.bottom, area.top, [&](std::int32_t y) {
    lines.moveTo({area.left, y});
    lines.lineTo({area.right, y});
  });
  return lines;
}

}  // namespace

void drawGrid(Draft& draft) {
  const document::Version version = draft.version();
  const Node* grid = helpLayer(version, version.masterPage(), PathType::gridLayer);
  if (!grid || !grid->flags.isPrintableItself) return;
  for (const Node* page : version.pages()) {
    Node lines;
    lines.pathType = PathType::curve;
    lines.path = std::make_shared<geometry::Path>(
        linesOf(document::gridOf(version, *page), page->details->page->area()));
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
