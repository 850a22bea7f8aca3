// The outlines of arrows, banners and callouts.

#include <algorithm>
#include <cmath>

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

}  // namespace

LiveShapeRecipe LiveShapeRecipe::usual(Kind kind, std::int32_t width, std::int32_t height) {
  LiveShapeRecipe shape{kind, width, height, {}};
  if (kind == Kind::arrow) shape.controls = {{{0.6, 0.75}}};
  if (kind == Kind::banner) shape.controls = {{{0.2, 0.75}, {0.08, 0}}};
  if (kind == Kind::callout) shape.controls = {{{0.2, -0.4}, {0.1, 0}}};
  return shape;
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
  const RealPoint to{part(place.x, width), part(place.y, height)};
  RealPoint& pulled = shape.controls[control];
  if (kind == Kind::callout) {
    constexpr double farthest = 100;
    pulled = control == 0
                 ? RealPoint{std::clamp(to.x, -farthest, farthest),
                             std::clamp(to.y, -farthest, farthest)}
                 : RealPoint{std::clamp(part(place.x, std::min(width, height)), 0.0, 0.5), 0};
  } else if (control == 1) {
    pulled.x = std::clamp(to.x, 0.0, controls[0].x);
  } else if (kind == Kind::arrow) {
    pulled = {std::clamp(to.x, 0.0, 1.0), std::clamp(to.y, 0.5, 1.0)};
  } else {
    pulled = {std::clamp(to.x, 0.01, 0.45), std::clamp(to.y, 0.5, 1.0)};
    shape.controls[1].x = std::min(shape.controls[1].x, pulled.x);
  }
  return shape;
}

Path outlineOf(const LiveShapeRecipe& shape) {
  switch (shape.kind) {
    case Kind::arrow:
      return arrow(shape);
    case Kind::banner:
      return banner(shape);
    case Kind::callout:
      return callout(shape);
  }
  return {};
}

}  // namespace document
