#include "filters/foreign/dxf/Curves.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace foreign::dxf {

void appendArc(geometry::Path& path, const Matrix& toPage, double from, double to, bool begins) {
  const auto at = [&](double x, double y) { return rounded(toPage.map(RealPoint{x, y})); };
  const int pieces = std::clamp(
      static_cast<int>(std::ceil(std::abs(to - from) / (std::numbers::pi / 2) - 1e-9)), 1, 8);
  const double step = (to - from) / pieces;
  const double arm = 4 / 3. * std::tan(step / 4);
  if (begins) path.moveTo(at(std::cos(from), std::sin(from)));
  for (int i = 0; i < pieces; ++i) {
    const double a = from + i * step;
    const double b = a + step;
    path.curveTo(at(std::cos(a) - arm * std::sin(a), std::sin(a) + arm * std::cos(a)),
                 at(std::cos(b) + arm * std::sin(b), std::sin(b) - arm * std::cos(b)),
                 at(std::cos(b), std::sin(b)));
  }
}

void appendPolyline(geometry::Path& path, const Matrix& toPage, const std::vector<Vertex>& corners,
                    bool isClosed) {
  if (corners.empty()) return;
  path.moveTo(rounded(toPage.map(corners.front().place)));
  const auto go = [&](const Vertex& a, RealPoint b) {
    if (std::abs(a.bulge) < 1e-9 || std::abs(a.bulge) > 1e9) {
      path.lineTo(rounded(toPage.map(b)));
      return;
    }
    const RealPoint chord = b - a.place;
    const double height = (1 - a.bulge * a.bulge) / (4 * a.bulge);
    const RealPoint centre = (a.place + b) * 0.5 + RealPoint{-chord.y, chord.x} * height;
    const RealPoint arm = a.place - centre;
    const double radius = std::hypot(arm.x, arm.y);
    const double start = std::atan2(arm.y, arm.x);
    appendArc(path, then({radius, 0, centre.x, 0, radius, centre.y}, toPage), start,
              start + 4 * std::atan(a.bulge), false);
  };
  for (std::size_t i = 1; i < corners.size(); ++i) go(corners[i - 1], corners[i].place);
  if (!isClosed) return;
  if (corners.back().bulge != 0) go(corners.back(), corners.front().place);
  path.close();
}

void appendSpline(geometry::Path& path, const Matrix& toPage, int degree, std::vector<double> knots,
                  std::vector<RealPoint> controls) {
  if (controls.empty()) return;
  const auto at = [&](RealPoint p) { return rounded(toPage.map(p)); };
  const auto k = static_cast<std::size_t>(std::max(degree, 1));
  constexpr std::size_t mostControls = 20000;
  if (degree < 1 || degree > 3 || knots.size() != controls.size() + k + 1 ||
      controls.size() > mostControls || controls.size() <= k) {
    path.moveTo(at(controls.front()));
    for (std::size_t i = 1; i < controls.size(); ++i) path.lineTo(at(controls[i]));
    return;
  }
  // Knots are inserted until every inner one stands there as often as the degree: then the controls
  // are those of Bézier curves.
  for (std::size_t i = k + 1; i + k + 1 < knots.size();) {
    const double knot = knots[i];
    std::size_t end = i;
    while (end < knots.size() && knots[end] == knot) ++end;
    const std::size_t times = end - i;
    if (times >= k || knot <= knots[k] || knot >= knots[knots.size() - k - 1]) {
      i = end;
      continue;
    }
    const std::size_t span = end - 1;
    std::vector<RealPoint> refined(controls.begin(),
                                   controls.begin() + static_cast<std::ptrdiff_t>(span - k + 1));
    for (std::size_t j = span - k + 1; j <= span - times; ++j) {
      const double part = (knot - knots[j]) / (knots[j + k] - knots[j]);
      refined.push_back(controls[j - 1] * (1 - part) + controls[j] * part);
    }
    refined.insert(refined.end(), controls.begin() + static_cast<std::ptrdiff_t>(span - times),
                   controls.end());
    controls = std::move(refined);
    knots.insert(knots.begin() + static_cast<std::ptrdiff_t>(end), knot);
  }
  path.moveTo(at(controls.front()));
  for (std::size_t i = 1; i + k <= controls.size(); i += k) {
    const RealPoint a = controls[i - 1], b = controls[i];
    if (k == 1) {
      path.lineTo(at(b));
    } else if (k == 2) {
      const RealPoint c = controls[i + 1];
      path.curveTo(at((a + b * 2) * (1 / 3.)), at((c + b * 2) * (1 / 3.)), at(c));
    } else {
      path.curveTo(at(b), at(controls[i + 1]), at(controls[i + 2]));
    }
  }
}

}  // namespace foreign::dxf
