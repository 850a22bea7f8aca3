#include "import3d/LineDrawing.h"

#include "filters/foreign/Port.h"
#include "geometry/Bounds.h"

namespace import3d {

namespace {

constexpr double heavy = 0.5 * unitsPerMillimetre;
constexpr double light = 0.25 * unitsPerMillimetre;

void stroke(const geometry::Path& path, double width, foreign::Port& port) {
  if (path.isEmpty()) return;
  port.shape(
      {.path = std::make_shared<geometry::Path>(path),
       .line = {.pen = {.width = width, .cap = geometry::Cap::round, .join = geometry::Join::round},
                .colour = colour::Colour::black()}});
}

}  // namespace

void draw(const LineDrawing& drawing, foreign::Port& port) {
  Rect area;
  for (const LineDrawing::Solid& solid : drawing.solids) {
    area.include(geometry::bounds(solid.silhouettes));
    area.include(geometry::bounds(solid.edges));
  }
  port.beginPage({.area = area.grown(heavy / 2)});
  for (const LineDrawing::Solid& solid : drawing.solids) {
    if (solid.silhouettes.isEmpty() && solid.edges.isEmpty()) continue;
    foreign::Group group;
    group.name = solid.name;
    port.beginGroup(group);
    if (!solid.area.isEmpty()) {
      port.shape({.path = std::make_shared<geometry::Path>(solid.area),
                  .fill = {.colour = colour::Colour::white()}});
    }
    // In this order a colour for the whole solid leaves its edges in sight.
    stroke(solid.silhouettes, heavy, port);
    stroke(solid.edges, light, port);
    port.endGroup();
  }
  port.endPage();
}

}  // namespace import3d
