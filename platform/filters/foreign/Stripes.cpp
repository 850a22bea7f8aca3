/*
 * Draws a gradient of many stops as overlapping areas with at most two colours in each.
 * drawStriped opens a group that is clipped to the shape, lets Stripes fill it from back to front,
 * and draws the outline after the group has ended. Callers ask canBeStriped first, since Stripes
 * needs a matrix that can be inverted and stops that hide what lies behind them.
 */
#include "filters/foreign/Stripes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/dxf/Curves.h"

namespace foreign {

namespace {

using geometry::Box;
using geometry::Path;

/// Each stripe covers all behind it, so that no light shows between them.
class Stripes {
 public:
  // Keeps references, so gradient and port must outlive it. The area is turned back into the
  // gradient's own coordinates, where places can be compared with its edges.
  Stripes(const Gradient& gradient, const Box& area, Port& port)
      : gradient_(gradient), unit_(mapped(area, gradient.toPage.inverted())), port_(port) {}

  void draw() {
    const auto& stops = gradient_.stops;
    if (gradient_.isRadial) {
      // The distance from the centre to the farthest corner: a disc of this radius covers the
      // whole area.
      const double farthest =
          std::hypot(std::max(-unit_.left, unit_.right), std::max(-unit_.bottom, unit_.top));
      put(disc(farthest), stops.back(), stops.back());
      for (std::size_t i = stops.size() - 1; i > 0; --i) {
        // Two stops at one place are a hard edge with nothing between them, and a ring that begins
        // beyond the corners can't be seen.
        if (stops[i].place > stops[i - 1].place && stops[i - 1].place < farthest)
          put(disc(stops[i].place), stops[i - 1], stops[i]);
      }
      if (stops.front().place > 0) put(disc(stops.front().place), stops.front(), stops.front());
      return;
    }
    put(from(unit_.left), stops.front(), stops.front());
    for (std::size_t i = 1; i < stops.size(); ++i) {
      if (stops[i].place > stops[i - 1].place && stops[i].place > unit_.left &&
          stops[i - 1].place < unit_.right) {
        put(from(stops[i - 1].place), stops[i - 1], stops[i]);
      }
    }
    if (stops.back().place < unit_.right) put(from(stops.back().place), stops.back(), stops.back());
  }

 private:
  Path from(double place) const {
    return pathOf(Box(std::max(place, unit_.left), unit_.bottom, unit_.right, unit_.top),
                  gradient_.toPage);
  }
  Path disc(double radius) const {
    Path path;
    dxf::appendArc(path, then(Matrix::scaling(radius, radius), gradient_.toPage), 0,
                   2 * std::numbers::pi, true);
    path.close();
    return path;
  }
  void put(Path path, const Stop& from, const Stop& to) {
    Shape stripe{.path = std::make_shared<Path>(std::move(path)), .fill = {.colour = from.colour}};
    if (from.colour != to.colour) {
      auto own = std::make_shared<Gradient>(gradient_);
      if (gradient_.isRadial) {
        // The edge of the disc becomes place 1: from 0.5 to 0.8 the inner stop lies at 0.5 / 0.8 =
        // 0.625.
        own->toPage = then(Matrix::scaling(to.place, to.place), gradient_.toPage);
        own->stops = {{from.place / to.place, from.colour}, {1, to.colour}};
      } else {
        const double size = to.place - from.place;
        // From 0.25 to 0.75 the size is 0.5, so 0 lands on 0.25 and 1 on 0.75.
        own->toPage = then({size, 0, from.place, 0, size, 0}, gradient_.toPage);
        own->stops = {{0, from.colour}, {1, to.colour}};
      }
      stripe.fill.gradient = std::move(own);
    }
    port_.shape(stripe);
  }

  const Gradient& gradient_;
  Box unit_;
  Port& port_;
};

}  // namespace

bool canBeStriped(const Gradient& gradient) {
  return gradient.stops.size() > 2 && gradient.light == RealPoint() &&
         gradient.toPage.isInvertible() &&
         std::ranges::all_of(gradient.stops, [](const Stop& stop) { return stop.opacity == 1; });
}

void drawStriped(const Shape& shape, Port& port) {
  auto path = std::make_shared<Path>(*shape.path);
  path->transform(shape.matrix);
  Group group;
  group.clip = path;
  group.clipRule = shape.rule;
  // The group fades as a whole; stripes that faded one by one would show those behind them.
  group.opacity = shape.fill.opacity;
  port.beginGroup(group);
  Stripes(*shape.fill.gradient, path->pointBox(), port).draw();
  port.endGroup();
  // Drawn outside of the group, whose clip would cut off the outer half of the line.
  Shape outline = shape;
  outline.fill = {};
  if (!outline.line.isNone()) port.shape(outline);
}

}  // namespace foreign
