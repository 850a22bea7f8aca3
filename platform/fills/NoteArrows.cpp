/*
 * Builds two arrowheads from simple shapes, each once on first use; later calls share the same
 * object.
 */
#include "fills/NoteArrows.h"

#include "geometry/Shapes.h"

namespace fills {

std::shared_ptr<const Arrowhead> dimensionArrow() {
  static const auto shared = [] {
    constexpr std::int32_t size = 12 * unitsPerMillimetre;
    geometry::Path shape;
    shape.moveTo({0, 0});
    // The tip is at the origin and the body lies behind it, 12 millimetres long and 4 broad before
    // scaling.
    shape.lineTo({-size, size / 6});
    shape.lineTo({-size, -size / 6});
    shape.close();
    return Arrowhead::fromShape(shape);
  }();
  return shared;
}

std::shared_ptr<const Arrowhead> calloutDot() {
  static const auto shared = [] {
    constexpr std::int32_t radius = 2 * unitsPerMillimetre;
    return Arrowhead::fromShape(geometry::ellipse({-radius, radius, radius, -radius}));
  }();
  return shared;
}

}  // namespace fills
