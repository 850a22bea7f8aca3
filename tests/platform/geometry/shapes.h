// Shapes that several tests need.
#pragma once

#include "geometry/Shapes.h"

namespace shapes {

inline geometry::Path rectangle(std::int32_t left, std::int32_t bottom, std::int32_t right,
                                std::int32_t top) {
  return geometry::rectangle(Rect::between({left, bottom}, {right, top}));
}

/// Its lower left corner is cut off.
inline geometry::Path cutSquare(std::int32_t size) {
  // For size 100 the nodes are (0, 50), (50, 0), (100, 0), (100, 100) and (0, 100), and closing
  // leads back to (0, 50). An odd size is halved downwards.
  geometry::Path path;
  path.moveTo({0, size / 2});
  for (const Point place : {Point{size / 2, 0}, {size, 0}, {size, size}, {0, size}})
    path.lineTo(place);
  path.close();
  return path;
}

// The centre plus or minus the radius must fit in 32 bits.
inline geometry::Path circle(Point centre, std::int32_t radius) {
  return geometry::ellipse(Rect::between({centre.x - radius, centre.y - radius},
                                         {centre.x + radius, centre.y + radius}));
}

}  // namespace shapes
