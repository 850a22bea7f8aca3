#include "fills/FountainArrow.h"

#include <cmath>
#include <numbers>

namespace fills {

double degreesOnPage(const Fountain& fountain, const Frame& frame) {
  if (!fountain.span) return toDegrees(angleOnPage(fountain.angle, frame.toPage));
  const FountainSpan arrow = arrowOf(fountain, frame);
  const RealPoint way = arrow.end - arrow.start;
  return std::atan2(way.y, way.x) * 180 / std::numbers::pi;
}

void dropArrow(Fountain& fountain, const Frame& frame) {
  if (fountain.span)
    fountain.angle = angleInObject(toAngle(degreesOnPage(fountain, frame)), frame.toPage);
  fountain.span.reset();
}

}  // namespace fills
