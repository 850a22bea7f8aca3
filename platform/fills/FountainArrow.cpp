/*
 * Translates a fountain's angle between its object and the page. The functions for fills ask
 * `turning` whether the angle counts at all, and leave the fill alone if it does not or if the
 * matrix is upright. `degreesOnPage` also reads arrows laid by hand, and `dropArrow` builds on it.
 */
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

namespace {

/// Radial ones look the same however they are turned.
template <class AnyFill>
auto* turning(AnyFill& fill) {
  auto* const fountain = fill.template as<Fountain>();
  return fountain && !fountain->span && fountain->type != FountainType::radial ? fountain : nullptr;
}
bool isUpright(const Matrix& m) {
  return m.b == 0 && m.d == 0 && m.a > 0 && m.e > 0;
}

}  // namespace

Fill fillOnPage(Fill fill, const Matrix& toPage) {
  Fountain* const fountain = isUpright(toPage) ? nullptr : turning(fill);
  if (fountain) fountain->angle = angleOnPage(fountain->angle, toPage);
  return fill;
}
FillPtr fillOnPage(const FillPtr& fill, const Matrix& toPage) {
  return !fill || isUpright(toPage) || !turning(*fill)
             ? fill
             : std::make_shared<const Fill>(fillOnPage(*fill, toPage));
}
Fill fillInObject(Fill fill, const Matrix& toPage) {
  Fountain* const fountain = isUpright(toPage) ? nullptr : turning(fill);
  if (fountain) fountain->angle = angleInObject(fountain->angle, toPage);
  return fill;
}
Fill fillInObject(Fill now, const Fill& own, const Matrix& toPage) {
  const Fountain* const before = turning(own);
  // Read before the conversion below replaces it. If the wanted angle is just what the old one
  // gives on the page, the old one is put back, since a trip to the page and back could shift it
  // by rounding.
  const Angle wanted = before && turning(now) ? turning(now)->angle : Angle();
  now = fillInObject(std::move(now), toPage);
  if (before && turning(now) && wanted == angleOnPage(before->angle, toPage))
    turning(now)->angle = before->angle;
  return now;
}

void dropArrow(Fountain& fountain, const Frame& frame) {
  // The angle comes first: `degreesOnPage` needs the arrow that is reset next.
  if (fountain.span)
    fountain.angle = angleInObject(toAngle(degreesOnPage(fountain, frame)), frame.toPage);
  fountain.span.reset();
}

}  // namespace fills
