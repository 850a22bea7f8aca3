#include "tools/spiral/Spiral.h"

#include <numbers>

namespace tools {

geometry::Path outlineOf(const Spiral& spiral, std::int32_t width, std::int32_t height) {
  // One curve for each eighth of a turn.
  constexpr double step = std::numbers::pi / 4;
  const int curves = std::max(1, int(std::lround(spiral.turns * 8)));
  const double end = curves * step;
  // How the radius grows with the angle, from 0 to 1, and how fast it does so.
  const double rate = std::log1p(spiral.growth / 100) / (2 * std::numbers::pi);
  const double whole = std::expm1(rate * end);
  const auto radius = [&](double angle) {
    return rate > 0 ? std::expm1(rate * angle) / whole : angle / end;
  };
  const auto slope = [&](double angle) {
    return rate > 0 ? rate * std::exp(rate * angle) / whole : 1 / end;
  };
  const auto at = [&](double x, double y) { return RealPoint{x * width / 2, y * height / 2}; };
  const RealPoint centre{width / 2.0, height / 2.0};
  const auto place = [&](double angle) {
    // Whatever the number of turns, it ends at the right.
    const double turned = angle - end;
    return centre + at(radius(angle) * std::cos(turned), radius(angle) * std::sin(turned));
  };
  const auto direction = [&](double angle) {
    const double turned = angle - end, r = radius(angle), growth = slope(angle);
    return at(growth * std::cos(turned) - r * std::sin(turned),
              growth * std::sin(turned) + r * std::cos(turned));
  };

  geometry::Path path;
  path.moveTo(rounded(centre));
  for (int i = 0; i < curves; ++i) {
    const double from = i * step, to = from + step;
    path.curveTo(rounded(place(from) + direction(from) * (step / 3)),
                 rounded(place(to) - direction(to) * (step / 3)), rounded(place(to)));
    if (i + 1 < curves) path.types.back().setJoint(geometry::Joint::smooth);
  }
  return path;
}

}  // namespace tools
