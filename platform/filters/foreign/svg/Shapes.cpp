/*
 * Turns the basic shapes into paths in page coordinates. Sizes and places are looked up in the
 * style first and then in the attributes, measured against the view or the type size, and drawn
 * with a pencil that puts each point through the matrix. Path data takes a way of its own and is
 * handed over with the matrix. Shapes without a size, and elements of other kinds, give an empty
 * path.
 */
#include "filters/foreign/svg/Shapes.h"

#include <algorithm>

#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

/// Draws in the coordinates of the element.
class Pencil {
 public:
  explicit Pencil(const Matrix& toPage) : toPage_(toPage) {}

  void move(RealPoint to) { path.moveTo(onPage(to)); }
  void line(RealPoint to) { path.lineTo(onPage(to)); }
  /// A quarter of an ellipse, bent towards the corner of the box around it.
  void quarter(RealPoint from, RealPoint corner, RealPoint to) {
    constexpr double arm = 0.5522847498;
    // Each inner point lies about 0.55 of the way from its end to the corner: from (10, 0) by (10,
    // 10) to (0, 10) they are (10, 5.5) and (5.5, 10).
    path.curveTo(onPage(from + (corner - from) * arm), onPage(to + (corner - to) * arm),
                 onPage(to));
  }

  geometry::Path path;

 private:
  Point onPage(RealPoint point) const { return rounded(toPage_.map(point)); }

  Matrix toPage_;
};

// The radii must be both above 0 or both 0. With just one of them the sides would be drawn in, but
// no quarters would fill the gaps.
void drawRectangle(Pencil& pencil, RealPoint from, RealPoint to, RealPoint radius) {
  const bool isRound = radius.x > 0 && radius.y > 0;
  const double left = from.x + radius.x, right = to.x - radius.x;
  const double top = from.y + radius.y, bottom = to.y - radius.y;
  pencil.move({left, from.y});
  pencil.line({right, from.y});
  if (isRound) pencil.quarter({right, from.y}, {to.x, from.y}, {to.x, top});
  pencil.line({to.x, bottom});
  if (isRound) pencil.quarter({to.x, bottom}, to, {right, to.y});
  pencil.line({left, to.y});
  if (isRound) pencil.quarter({left, to.y}, {from.x, to.y}, {from.x, bottom});
  pencil.line({from.x, top});
  if (isRound) pencil.quarter({from.x, top}, from, {left, from.y});
  pencil.path.close();
}

void drawEllipse(Pencil& pencil, RealPoint centre, RealPoint radius) {
  const RealPoint across{radius.x, 0}, down{0, radius.y};
  const RealPoint ends[] = {centre + across, centre + down, centre - across, centre - down};
  pencil.move(ends[0]);
  for (int i = 0; i < 4; ++i) {
    const RealPoint from = ends[i], to = ends[(i + 1) % 4];
    // The corner lies opposite the centre: around (5, 5) with radii 3 and 2, the ends (8, 5) and
    // (5, 7) give (8, 7).
    pencil.quarter(from, from + to - centre, to);
  }
  pencil.path.close();
}

}  // namespace

std::string_view told(const Element& element, const Style& style, std::string_view name) {
  // Runs backwards, so the last declaration wins. Values that are no length, such as "auto", are
  // passed over in favour of earlier ones or the attribute.
  for (auto own = style.ofShape.rbegin(); own != style.ofShape.rend(); ++own) {
    const std::string_view value = own->second;
    if (own->first != name) continue;
    // Drops "path(" and the quote behind it; the minimum keeps substr from throwing where nothing
    // follows the bracket.
    if (value.starts_with("path(")) return value.substr(std::min(value.size(), std::size_t(6)));
    if (length(value, {})) return value;
  }
  return element.attribute(name);
}

geometry::Path pathOf(const Element& element, const Style& style, RealPoint view,
                      const Matrix& toPage) {
  const std::string_view name = element.name;
  if (name == "path") return pathData(told(element, style, "d"), toPage);

  const auto measure = [&](std::string_view attribute, double whole) {
    return length(told(element, style, attribute), {whole, style.fontSize}).value_or(0);
  };
  const auto point = [&](std::string_view x, std::string_view y) {
    return RealPoint{measure(x, view.x), measure(y, view.y)};
  };
  Pencil pencil(toPage);
  if (name == "rect") {
    const RealPoint place = point("x", "y"), size = point("width", "height");
    if (size.x <= 0 || size.y <= 0) return {};
    // Each is like the other where it is missing.
    const auto radius = [&](std::string_view own, std::string_view other, double side) {
      // With rx 10 and no ry, a rectangle of 30 by 12 gets the radii 10 and 6. The sides are above
      // 0 here, as clamp needs its bounds in order.
      return std::clamp(measure(told(element, style, own).empty() ? other : own, side), 0.0,
                        side / 2);
    };
    const RealPoint radii{radius("rx", "ry", size.x), radius("ry", "rx", size.y)};
    const bool isRound = radii.x > 0 && radii.y > 0;
    drawRectangle(pencil, place, place + size, isRound ? radii : RealPoint());
  } else if (name == "circle" || name == "ellipse") {
    const RealPoint radius = name == "circle" ? point("r", "r") : point("rx", "ry");
    // A circle uses its first measure both ways, as the second was taken against the height of the
    // view.
    const double other = name == "circle" ? radius.x : radius.y;
    if (radius.x > 0 && other > 0) drawEllipse(pencil, point("cx", "cy"), {radius.x, other});
  } else if (name == "line") {
    pencil.move(point("x1", "y1"));
    pencil.line(point("x2", "y2"));
  } else if (name == "polyline" || name == "polygon") {
    const std::vector<double> v = numbers(element.attribute("points"));
    // A last number without a partner is left out.
    for (std::size_t i = 0; i + 1 < v.size(); i += 2) {
      i == 0 ? pencil.move({v[0], v[1]}) : pencil.line({v[i], v[i + 1]});
    }
    if (name == "polygon") pencil.path.close();
  }
  // A member of a local object isn't moved by itself; without std::move the path would be copied.
  return std::move(pencil.path);
}

}  // namespace foreign::svg
