// The outlines of arrows, banners and callouts.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "document/Recipe.h"

namespace document {

namespace {

using geometry::Path;
using Kind = LiveShapeRecipe::Kind;

/// Through points that are told in parts of the box.
Path polygon(const LiveShapeRecipe& shape, std::initializer_list<RealPoint> corners) {
  Path path;
  for (const RealPoint corner : corners) {
    const Point place = rounded({corner.x * shape.width, corner.y * shape.height});
    path.isEmpty() ? path.moveTo(place) : path.lineTo(place);
  }
  path.close();
  return path;
}

Path arrow(const LiveShapeRecipe& shape) {
  const auto [head, edge] = shape.controls[0];
  return polygon(
      shape,
      {{0, 1 - edge}, {head, 1 - edge}, {head, 0}, {1, 0.5}, {head, 1}, {head, edge}, {0, edge}});
}

Path doubleArrow(const LiveShapeRecipe& shape) {
  const auto [head, edge] = shape.controls[0];
  const double tail = 1 - head;
  return polygon(shape, {{0, 0.5},
                         {tail, 0},
                         {tail, 1 - edge},
                         {head, 1 - edge},
                         {head, 0},
                         {1, 0.5},
                         {head, 1},
                         {head, edge},
                         {tail, edge},
                         {tail, 1}});
}

Path chevron(const LiveShapeRecipe& shape) {
  const double head = shape.controls[0].x;
  return polygon(shape, {{0, 0}, {head, 0}, {1, 0.5}, {head, 1}, {0, 1}, {1 - head, 0.5}});
}

/// The ends hang lower than the middle, behind which they begin.
Path banner(const LiveShapeRecipe& shape) {
  const auto [side, top] = shape.controls[0];
  const double drop = 1 - top, notch = shape.controls[1].x, fold = side + (0.5 - side) / 4;
  return polygon(shape, {{0, 0},
                         {fold, 0},
                         {fold, drop},
                         {1 - fold, drop},
                         {1 - fold, 0},
                         {1, 0},
                         {1 - notch, top / 2},
                         {1, top},
                         {1 - side, top},
                         {1 - side, 1},
                         {side, 1},
                         {side, top},
                         {0, top},
                         {notch, top / 2}});
}

/// A box with round corners, one side of which runs out into the tip.
Path callout(const LiveShapeRecipe& shape) {
  const double w = shape.width, h = shape.height;
  const double radius = shape.controls[1].x * std::min(std::abs(w), std::abs(h));
  const RealPoint tip{shape.controls[0].x * w, shape.controls[0].y * h};
  constexpr double quarter = 0.5522847498307936;
  struct Edge {
    RealPoint from;
    RealPoint way;
    double length;
  };
  // Clockwise from the lower left corner.
  const Edge edges[] = {
      {{0, 0}, {0, 1}, h}, {{0, h}, {1, 0}, w}, {{w, h}, {0, -1}, h}, {{w, 0}, {-1, 0}, w}};
  // The side that the tip lies farthest beyond.
  const auto beyond = [&](const Edge& edge) { return cross(edge.way, tip - edge.from); };
  const Edge* const open = std::ranges::max_element(edges, {}, beyond);

  Path path;
  for (const Edge& edge : edges) {
    const RealPoint begin = edge.from + edge.way * radius;
    const double straight = edge.length - 2 * radius;
    if (path.isEmpty()) path.moveTo(rounded(begin));
    if (&edge == open && beyond(edge) > 0) {
      const double width = straight / 4;
      const double foot =
          std::clamp(dot(edge.way, tip - begin) - width / 2, 0.0, std::max(straight - width, 0.0));
      path.lineTo(rounded(begin + edge.way * foot));
      path.lineTo(rounded(tip));
      path.lineTo(rounded(begin + edge.way * (foot + width)));
    }
    const RealPoint end = begin + edge.way * straight;
    path.lineTo(rounded(end));
    if (radius <= 0) continue;
    const RealPoint corner = edge.from + edge.way * edge.length;
    const RealPoint next{edge.way.y, -edge.way.x};
    path.curveTo(rounded(end + edge.way * (radius * quarter)),
                 rounded(corner + next * (radius * (1 - quarter))),
                 rounded(corner + next * radius));
  }
  path.close();
  return path;
}

/// An ellipse that runs out into the tip, as long as that lies outside.
Path roundCallout(const LiveShapeRecipe& shape) {
  const RealPoint tip = shape.controls[0], way{2 * tip.x - 1, 2 * tip.y - 1};
  EllipseRecipe ellipse{shape.width, shape.height};
  if (length(way) <= 1) return outlineOf(Recipe(ellipse));
  constexpr double halfFoot = 12;
  const double towards = std::atan2(way.y, way.x) * 180 / std::numbers::pi;
  ellipse.start = toAngle(towards + halfFoot);
  ellipse.end = toAngle(towards - halfFoot);
  Path path = outlineOf(Recipe(ellipse));
  path.lineTo(rounded({tip.x * shape.width, tip.y * shape.height}));
  path.close();
  return path;
}

struct Form {
  Path (*outline)(const LiveShapeRecipe& shape);
  std::size_t controls;
  std::array<RealPoint, LiveShapeRecipe::mostControls> usual;
  /// How far the first control can be pulled.
  RealPoint least;
  RealPoint most;
};

constexpr double farthest = 100;

/// In the order of the kinds.
constexpr Form forms[] = {
    {&arrow, 1, {{{0.6, 0.75}}}, {0, 0.5}, {1, 1}},
    {&banner, 2, {{{0.2, 0.75}, {0.08, 0}}}, {0.01, 0.5}, {0.45, 1}},
    {&callout, 2, {{{0.2, -0.4}, {0.1, 0}}}, {-farthest, -farthest}, {farthest, farthest}},
    {&doubleArrow, 1, {{{0.7, 0.75}}}, {0.5, 0.5}, {1, 1}},
    {&chevron, 1, {{{0.7, 1}}}, {0.05, 1}, {1, 1}},
    {&roundCallout, 1, {{{0.2, -0.4}}}, {-farthest, -farthest}, {farthest, farthest}}};

const Form& formOf(const LiveShapeRecipe& shape) {
  return forms[std::size_t(shape.kind)];
}

}  // namespace

LiveShapeRecipe LiveShapeRecipe::usual(Kind kind, std::int32_t width, std::int32_t height) {
  return {kind, width, height, forms[std::size_t(kind)].usual};
}

std::size_t LiveShapeRecipe::controlCount() const {
  return formOf(*this).controls;
}

RealPoint LiveShapeRecipe::controlPoint(std::size_t control) const {
  const RealPoint part = controls[control];
  if (control == 0) return {part.x * width, part.y * height};
  if (kind == Kind::banner) return {part.x * width, controls[0].y / 2 * height};
  return {part.x * std::min(width, height), double(height)};
}

LiveShapeRecipe LiveShapeRecipe::pulled(std::size_t control, RealPoint place) const {
  LiveShapeRecipe shape = *this;
  const auto part = [](double way, std::int32_t whole) { return whole != 0 ? way / whole : 0; };
  auto& [first, second] = shape.controls;
  if (control == 0) {
    const Form& form = formOf(*this);
    first = {std::clamp(part(place.x, width), form.least.x, form.most.x),
             std::clamp(part(place.y, height), form.least.y, form.most.y)};
  } else if (kind == Kind::callout) {
    second.x = std::clamp(part(place.x, std::min(width, height)), 0.0, 0.5);
  } else {
    second.x = part(place.x, width);
  }
  if (kind == Kind::banner) second.x = std::clamp(second.x, 0.0, first.x);
  return shape;
}

Path outlineOf(const LiveShapeRecipe& shape) {
  return formOf(shape).outline(shape);
}

}  // namespace document
