// A model as lines on the page.
#pragma once

#include <string>
#include <vector>

#include "geometry/Path.h"

namespace foreign {
class Port;
}

namespace import3d {

struct LineDrawing {
  struct Solid {
    std::string name;
    /// Edges where one of the two faces turns away from the viewer, and where rounded faces do.
    geometry::Path silhouettes;
    geometry::Path edges;
    /// Hides what lies behind the solid; empty where lines end there anyway.
    geometry::Path area{};
  };
  std::vector<Solid> solids;
};

/// Puts solids behind those that are seen before them: when one gets a colour, their lines stay.
void putInOrder(LineDrawing& drawing);

/// Each solid as a group, with heavy silhouettes, on a page that just holds them. Areas are white.
void draw(const LineDrawing& drawing, foreign::Port& port);

}  // namespace import3d
