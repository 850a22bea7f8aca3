/*
 * Turns axial and radial shadings into a `Gradient` with coordinates of its own: an axis runs from
 * x = 0 to x = 1, the greater circle is the unit circle, and `toPage` leads from there to the
 * page. `cutAtEnds` then goes back through the inverse of that matrix, so it needs a gradient that
 * `readShading` made from the same shading.
 */
#include "filters/foreign/pdf/Shadings.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/Stops.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/pdf/ColourSpace.h"

namespace foreign::pdf {

namespace {

/// More would only be there to keep somebody waiting.
constexpr std::size_t mostBends = 5000;

}  // namespace

std::shared_ptr<const Gradient> readShading(QPDFObjectHandle shading, QPDFObjectHandle resources,
                                            const Matrix& toPage) {
  QPDFObjectHandle dictionary = shading.isStream() ? shading.getDict() : shading;
  if (!dictionary.isDictionary() || !dictionary.getKey("/ShadingType").isInteger()) return nullptr;
  const int type = dictionary.getKey("/ShadingType").getIntValueAsInt();
  const std::vector<double> places = numbersOf(dictionary.getKey("/Coords"));
  if ((type != 2 || places.size() != 4) && (type != 3 || places.size() != 6)) return nullptr;
  const auto space = ColourSpace::read(dictionary.getKey("/ColorSpace"), resources);
  const auto function = Function::read(dictionary.getKey("/Function"));
  if (!space || !function) return nullptr;

  std::vector<double> domain = numbersOf(dictionary.getKey("/Domain"));
  if (domain.size() != 2 || domain[0] == domain[1]) domain = {0, 1};
  // The function is sampled at both ends of the domain and where `addBends` puts further inputs;
  // between stops the colours are blended.
  std::vector<double> inputs{domain[0], domain[1]};
  function->addBends(inputs);
  std::ranges::sort(inputs);

  auto gradient = std::make_shared<Gradient>();
  for (const double input : inputs) {
    // With a domain from 0 to 2 the input 0.5 lands at 0.25. Inputs outside the domain give no
    // stop.
    const double place = (input - domain[0]) / (domain[1] - domain[0]);
    if (place < 0 || place > 1 || gradient->stops.size() > mostBends) continue;
    gradient->stops.push_back({place, space->colour(function->at({input}))});
  }
  simplify(gradient->stops);

  if (type == 2) {
    const RealPoint start{places[0], places[1]};
    const RealPoint run = RealPoint{places[2], places[3]} - start;
    // Takes (0, 0) to the start and (1, 0) to the end; the other axis is as long and at a right
    // angle.
    gradient->toPage = then({run.x, -run.y, start.x, run.y, run.x, start.y}, toPage);
  } else {
    // From the smaller circle to the greater one, which tells the centre.
    gradient->isRadial = true;
    if (places[2] > places[5]) {
      std::ranges::reverse(gradient->stops);
      for (Stop& stop : gradient->stops) stop.place = 1 - stop.place;
    }
    // Index of the greater circle in the six numbers; `5 - outer` is then the radius of the other
    // one.
    const std::size_t outer = places[2] > places[5] ? 0 : 3;
    const double radius = places[outer + 2];
    const double inner = radius > 0 ? places[5 - outer] / radius : 0;
    // With radii 4 and 10 the stops begin at 0.4: a place of 0.5 becomes 0.7, and 1 stays.
    for (Stop& stop : gradient->stops) stop.place = inner + stop.place * (1 - inner);
    // The light stands where the circles would shrink to nothing.
    const RealPoint centre{places[outer], places[outer + 1]};
    const RealPoint way = RealPoint{places[3 - outer], places[4 - outer]} - centre;
    // Radii 10 and 4 with centres 3 apart give 3 / (10 * 0.6) = 0.5 radii from the centre. Equal
    // radii have no such point and would divide by zero.
    if (inner < 1) gradient->light = lightWithin(way * (1 / (radius * (1 - inner))));
    gradient->toPage = then({radius, 0, centre.x, 0, radius, centre.y}, toPage);
  }
  if (gradient->stops.empty() || !gradient->toPage.isInvertible()) return nullptr;
  return gradient;
}

void cutAtEnds(Clip& clip, QPDFObjectHandle shading, const Gradient& gradient, const Rect& shape) {
  QPDFObjectHandle dictionary = shading.isStream() ? shading.getDict() : shading;
  QPDFObjectHandle extend = dictionary.getKey("/Extend");
  // A missing or damaged entry counts as false, so the gradient ends there.
  const auto goesOn = [&](int end) {
    return extend.isArray() && extend.getArrayNItems() > end && extend.getArrayItem(end).isBool() &&
           extend.getArrayItem(end).getBoolValue();
  };
  constexpr double slack = 0.01;
  const geometry::Box whole = mapped(geometry::Box(shape), gradient.toPage.inverted());
  if (gradient.isRadial) {
    const std::vector<double> places = numbersOf(dictionary.getKey("/Coords"));
    const double farthest =
        std::hypot(std::max(-whole.left, whole.right), std::max(-whole.bottom, whole.top));
    // The outer edge belongs to the first end if the first circle is the greater one.
    if (goesOn(places[2] > places[5] ? 0 : 1) || farthest < 1 + slack) return;
    geometry::Path circle;
    dxf::appendArc(circle, gradient.toPage, 0, 2 * std::numbers::pi, true);
    circle.close();
    return clip.cut(circle, geometry::FillRule::nonZero);
  }
  geometry::Box room = whole;
  if (!goesOn(0)) room.left = std::max(room.left, 0.0);
  if (!goesOn(1)) room.right = std::min(room.right, 1.0);
  // A shape from -0.5 to 0.8 is cut at 0; one from 0.2 to 0.9 needs no cut.
  if (room.left < whole.left + slack && room.right > whole.right - slack) return;
  clip.cut(pathOf(room, gradient.toPage), geometry::FillRule::nonZero);
}

}  // namespace foreign::pdf
