/*
 * Works out where the model's axes lead on the page, for a named side and after turning or
 * tilting. A table gives each side as whole steps to the right, up and towards the viewer, and
 * flat and along supply the page directions for these steps. The resulting View holds no more than
 * three page vectors, so turned and tilted compute new ones from these alone and can be applied
 * one after the other.
 */
#include "import3d/View.h"

#include <array>
#include <cmath>
#include <numbers>

#include "base/Strings.h"
#include "base/Text.h"

namespace import3d {

namespace {

constexpr double degree = std::numbers::pi / 180;

/// For each axis of the model, how far it leads to the right, up, and towards the viewer.
struct Turn {
  std::array<int, 3> x, y, z;
};

// The default is the front: x leads to the right, y away from the viewer and z up. From the back x
// leads to the left and y towards the viewer.
constexpr Turn turnOf(Side side) {
  switch (side) {
    case Side::back:
      return {{-1, 0, 0}, {0, 0, 1}, {0, 1, 0}};
    case Side::left:
      return {{0, 0, -1}, {-1, 0, 0}, {0, 1, 0}};
    case Side::right:
      return {{0, 0, 1}, {1, 0, 0}, {0, 1, 0}};
    case Side::top:
      return {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    case Side::bottom:
      return {{1, 0, 0}, {0, -1, 0}, {0, 0, -1}};
    default:
      return {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}};
  }
}

View viewOf(Side side, RealPoint right, RealPoint up, RealPoint near) {
  const auto onPage = [&](const std::array<int, 3>& way) {
    return right * way[0] + up * way[1] + near * way[2];
  };
  const Turn turn = turnOf(side);
  return {onPage(turn.x), onPage(turn.y), onPage(turn.z)};
}

}  // namespace

std::optional<Side> sideNamed(std::string_view name) {
  // The names are expected under consecutive numbers in the order of Side, so a change to that
  // order needs the same change there.
  constexpr int firstName = 23856;
  for (int i = 0; i <= static_cast<int>(Side::bottom); ++i) {
    if (equalsIgnoringCase(name, loadString(firstName + i))) return static_cast<Side>(i);
  }
  return std::nullopt;
}

View View::flat(Side side) {
  // With nothing for the way to the viewer, the axis that points at him shrinks to a point.
  return viewOf(side, {1, 0}, {0, 1}, {0, 0});
}

View View::along(const CDrawingProfile& profile, Side side) {
  const Matrix xy = profile.GetPlaneXY().GetMatrix();
  return viewOf(side, {xy.a, xy.d}, {xy.b, xy.e}, profile.wayToViewer());
}

View View::turned(double angle) const {
  // At 90 degrees x takes the place of y, and y that of x reversed. From the front y then leads to
  // the left, so what was near is on the right. The upright z axis stays as it is.
  const double cosine = std::cos(angle * degree), sine = std::sin(angle * degree);
  return {x * cosine + y * sine, y * cosine - x * sine, z};
}

View View::tilted(double angle) const {
  using Way = std::array<double, 3>;
  const auto sum = [](const Way& a, double f, const Way& b, double g) {
    return Way{a[0] * f + b[0] * g, a[1] * f + b[1] * g, a[2] * f + b[2] * g};
  };
  const auto across = [](const Way& a, const Way& b) {
    return Way{a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
  };
  const auto size = [](const Way& a) { return std::hypot(a[0], a[1], a[2]); };
  // Three ways in the model at right angles: to the right of the page, up, and towards the viewer.
  Way right{x.x, y.x, z.x}, near = across(right, {x.y, y.y, z.y});
  // Obliquely some ways are drawn too long, but none too short.
  const double wide = x.x * x.x + y.x * y.x + z.x * z.x, high = x.y * x.y + y.y * y.y + z.y * z.y,
               slant = x.x * x.y + y.x * y.y + z.x * z.y;
  // This is the smaller of the two stretches of the view, from the lower eigenvalue of its 2 by 2
  // matrix of products. With x at (1, 0), z at (0, 1) and y obliquely at (0.5, 0.5), wide and high
  // are 1.25 and slant is 0.25, which gives a scale of 1.
  const double scale = std::sqrt((wide + high) / 2 - std::hypot((wide - high) / 2, slant));
  near = sum(near, 1 / size(near), {}, 0);
  right = sum(right, 1 / size(right), {}, 0);
  // The upward way is made anew from the other two, so a slanting view becomes rectangular even at
  // an angle of 0. Tilting the front by 90 degrees puts the near way in its place, which is the
  // view from the bottom.
  const Way up = sum(across(near, right), std::cos(angle * degree), near, std::sin(angle * degree));
  const auto onPage = [&](int axis) { return RealPoint{right[axis], up[axis]} * scale; };
  return {onPage(0), onPage(1), onPage(2)};
}

}  // namespace import3d
