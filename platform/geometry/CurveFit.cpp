/*
 * Fits a cubic with fixed ends and end directions by changing nothing but the lengths of its two
 * handles. Up to three rounds solve for both lengths, measure the error at the places between, and
 * move the parameters for the next round. The caller's parameters are overwritten, even when no
 * curve is returned, and there must be one for each place between.
 */
#include "geometry/CurveFit.h"

namespace geometry {

std::optional<Segment> fitCurve(const Course& from, const Course& to,
                                std::span<const Course> between, std::span<double> parameters,
                                double handle1, double handle2, double tolerance) {
  // Sliding along the line does no harm until its bend shows.
  const double slide = 0.6 * tolerance * length(to.place - from.place);
  for (int round = 0; round < 3; ++round) {
    // How both handles must change, by least squares of the distances across the line. A slight
    // pull keeps them as they are where their lengths hardly matter.
    double xx = 1e-6, xy = 0, yy = 1e-6, xr = 0, yr = 0;
    const auto place = [&](double t) {
      const double u = 1 - t, b1 = 3 * u * u * t, b2 = 3 * u * t * t;
      return from.place * (u * u * u + b1) + to.place * (b2 + t * t * t) +
             from.direction * (handle1 * b1) - to.direction * (handle2 * b2);
    };
    for (std::size_t i = 0; i < between.size(); ++i) {
      const double t = parameters[i], u = 1 - t;
      // How far the curve moves across the line here for one unit more of the first handle: at t =
      // 0.5 at most 0.375. The next value is the same for the second.
      const double x = cross(between[i].direction, from.direction) * 3 * u * u * t;
      const double y = -cross(between[i].direction, to.direction) * 3 * u * t * t;
      const double rest = cross(between[i].direction, between[i].place - place(t));
      xx += x * x;
      xy += x * y;
      yy += y * y;
      xr += x * rest;
      yr += y * rest;
    }
    const double determinant = xx * yy - xy * xy;
    // The pull in xx and yy keeps the determinant above 0, even with no places between. A handle
    // below 0 would leave against the given direction.
    handle1 = std::max(0.0, handle1 + (xr * yy - yr * xy) / determinant);
    handle2 = std::max(0.0, handle2 + (yr * xx - xr * xy) / determinant);

    const Segment curve = Segment::curve(from.place, from.place + from.direction * handle1,
                                         to.place - to.direction * handle2, to.place);
    double farthest = 0, slid = 0;
    for (std::size_t i = 0; i < between.size(); ++i) {
      const RealPoint error = curve.at(parameters[i]) - between[i].place;
      const double along = dot(error, between[i].direction);
      farthest = std::max(farthest, std::abs(cross(error, between[i].direction)));
      slid = std::max(slid, along * along);
      const double speed = dot(curve.derivative(parameters[i]), between[i].direction);
      // A step towards the foot of the place: 2 units too far at a speed of 100 lowers the
      // parameter by 0.02.
      if (speed > 0) parameters[i] = std::clamp(parameters[i] - along / speed, 0.0, 1.0);
    }
    // Both sides of the second test are squares: a tolerance of 1 and ends 60 apart allow 6 units
    // along the line.
    if (farthest <= tolerance && slid <= slide) return curve;
    if (farthest > 50 * tolerance) break;
  }
  return std::nullopt;
}

}  // namespace geometry
