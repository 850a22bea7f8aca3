/*
 * Puts the solids of a drawing in order from back to front and writes a drawing to a port. The
 * order is judged on the page alone, from where the lines of one solid fall within the outline of
 * another. Writing keeps the order it is given, and as each solid's white area covers what was
 * written before it, the hindmost have to come first.
 */
#include "import3d/LineDrawing.h"

#include "filters/foreign/Port.h"
#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"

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

/// What a colour for a solid covers, and its lines.
struct Seen {
  explicit Seen(const LineDrawing::Solid& solid)
      : face(subpathsThatAre(true, solid.silhouettes)), box(geometry::bounds(face)) {
    // The middle of a segment stands for all of it, which spares a search for crossings.
    for (const geometry::Path* const path : {&solid.silhouettes, &solid.edges}) {
      for (const geometry::SegmentPlace each : segmentsOf(*path)) {
        lines.push_back(each.segment().at(0.5));
        reach.include(lines.back());
      }
    }
  }

  // Lines of the other solid within this one's face mean that the other is in front. Those within
  // 0.05 mm of the outline don't count, since solids that touch have lines there together. The
  // boxes are compared first because that is cheap.
  bool liesBehind(const Seen& other) const {
    constexpr double touching = 0.05 * unitsPerMillimetre;
    return box.touches(other.reach) && std::ranges::any_of(other.lines, [&](RealPoint place) {
             return box.contains(place) && geometry::isInFill(face, place) &&
                    !geometry::nearestPlace(face, place, touching);
           });
  }

  // Has to stay before box, which is computed from it when the object is made.
  geometry::Path face;
  geometry::Box box;
  /// In the middle of each line.
  std::vector<RealPoint> lines;
  geometry::Box reach;
};

}  // namespace

void putInOrder(LineDrawing& drawing) {
  // Made before any solid is moved out of the drawing, and used to the end in the old numbering.
  const std::vector<Seen> seen(drawing.solids.begin(), drawing.solids.end());
  struct Place {
    std::size_t solid;
    /// How many have to come first.
    int behind = 0;
  };
  // If B is in front of A, and C in front of both, the counts are 0, 1 and 2. Taking A leaves 0
  // and 1, then B leaves 0. Solids that are equally free keep their former order.
  std::vector<Place> rest;
  for (std::size_t i = 0; i < seen.size(); ++i) {
    rest.push_back({i});
    for (const Seen& other : seen)
      rest[i].behind += &other != &seen[i] && other.liesBehind(seen[i]);
  }
  std::vector<LineDrawing::Solid> order;
  while (!rest.empty()) {
    // Where they go round in a circle the first one begins.
    const auto next =
        std::ranges::min_element(rest, {}, [](const Place& each) { return each.behind > 0; });
    // Copied out because erase ends the life of what next points to.
    const std::size_t solid = next->solid;
    order.push_back(std::move(drawing.solids[solid]));
    rest.erase(next);
    for (Place& each : rest) each.behind -= seen[solid].liesBehind(seen[each.solid]);
  }
  drawing.solids = std::move(order);
}

void draw(const LineDrawing& drawing, foreign::Port& port) {
  Rect area;
  for (const LineDrawing::Solid& solid : drawing.solids) {
    area.include(geometry::bounds(solid.silhouettes));
    area.include(geometry::bounds(solid.edges));
  }
  // A line reaches half its width beyond its path, so the page grows by 0.25 mm on each side. The
  // port needs this area before the first shape, hence the separate loop above.
  port.beginPage({.area = area.grown(heavy / 2)});
  for (const LineDrawing::Solid& solid : drawing.solids) {
    if (solid.silhouettes.isEmpty() && solid.edges.isEmpty()) continue;
    foreign::Group group;
    group.name = solid.name;
    port.beginGroup(group);
    // Filled before the lines, which would otherwise be painted over.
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
