/*
 * Finds an SVG gradient by its name and lays it out on the page. The stops are read first; then
 * the geometry becomes a matrix from the gradient's own coordinates, where an axis runs from x = 0
 * to x = 1 and the outer circle is the unit circle. Spreading comes last, since `repeat` needs the
 * finished matrix to know how many rounds the area takes.
 */
#include "filters/foreign/svg/Gradients.h"

#include <algorithm>
#include <cmath>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

/// A gradient that begins anew beyond its ends becomes one with all the rounds that cover the area.
void repeat(Gradient& gradient, const geometry::Box& area, bool isMirrored) {
  const geometry::Box unit = mapped(area, gradient.toPage.inverted());
  const double farthest =
      std::hypot(std::max(-unit.left, unit.right), std::max(-unit.bottom, unit.top));
  const double first = gradient.isRadial ? 0 : std::floor(unit.left);
  // An axis seen from -0.4 to 2.3 starts at -1 and takes 4 rounds. Circles always start at the
  // middle.
  const double rounds = std::ceil(gradient.isRadial ? farthest : unit.right) - first;
  constexpr double mostStripes = 1000;
  // Written so that NaN fails too. The gradient then stays as it is, without repetition.
  if (!(rounds >= 1 && rounds * double(gradient.stops.size()) <= mostStripes)) return;
  std::vector<Stop> once = gradient.stops;
  // Each round must reach from 0 to 1, or the last colour of one would blend into the first of the
  // next.
  once.insert(once.begin(), {0, once.front().colour, once.front().opacity});
  once.push_back({1, once.back().colour, once.back().opacity});
  gradient.stops.clear();
  for (int round = 0; round < rounds; ++round) {
    // Odd rounds run backwards. `fmod` gives -1 for negative ones, hence the comparison with 0.
    const bool isBack = isMirrored && std::fmod(first + round, 2) != 0;
    for (std::size_t i = 0; i < once.size(); ++i) {
      Stop stop = once[isBack ? once.size() - 1 - i : i];
      // In round 1 of 4 the place 0.25 becomes 0.3125, or 0.4375 if mirrored.
      stop.place = (round + (isBack ? 1 - stop.place : stop.place)) / rounds;
      if (gradient.stops.empty() || stop != gradient.stops.back()) gradient.stops.push_back(stop);
    }
  }
  // The circles beyond the edge move on as those within do.
  const RealPoint start = gradient.isRadial ? gradient.light * (1 - rounds) : RealPoint{first, 0};
  // The new matrix scales circles about the light, which therefore stays where it was; an axis now
  // starts at `first`.
  gradient.toPage = then({rounds, 0, start.x, 0, rounds, start.y}, gradient.toPage);
}

}  // namespace

std::shared_ptr<const Gradient> Gradients::find(std::string_view name, const Matrix& toPage,
                                                const geometry::Box& box) const {
  const Element* element = tree_.find(name);
  if (!element || !element->name.ends_with("Gradient")) return nullptr;
  const Element* source = tree_.withChild(*element, "stop");
  if (!source) return nullptr;

  auto gradient = std::make_shared<Gradient>();
  for (const Element* child : source->children) {
    if (child->name != "stop") continue;
    const Style style = sheet_.styleOf(*child, Style());
    Scanner scanner(child->attribute("offset"));
    double place = scanner.number().value_or(0);
    if (scanner.peek() == '%') place /= 100;
    // Places never go back: 0.5 followed by 0.3 gives 0.5 twice. This also keeps the bounds of
    // `clamp` in order.
    const double least = gradient->stops.empty() ? 0 : gradient->stops.back().place;
    gradient->stops.push_back({std::clamp(place, least, 1.0), style.stopColour.colour,
                               style.stopOpacity * style.stopColour.opacity});
  }

  const bool isInBox = tree_.inherited(*element, "gradientUnits") != "userSpaceOnUse";
  const geometry::Box whole = isInBox ? geometry::Box(0, 0, 1, 1) : view_;
  const double width = whole.right - whole.left;
  const double height = whole.top - whole.bottom;
  // `whole` is what per cent are of, `usual` the part of it that stands in for a missing value.
  const auto measure = [&](std::string_view name, double whole, double usual) {
    return length(tree_.inherited(*element, name), {whole, 16}).value_or(whole * usual);
  };
  Matrix laid;
  gradient->isRadial = element->name == "radialGradient";
  if (gradient->isRadial) {
    // Per cent of a radius refer to the diagonal divided by the root of 2: in a view of 300 by
    // 400, 50% is about 176.8.
    const double radius = measure("r", std::hypot(width, height) / std::sqrt(2), 0.5);
    const RealPoint middle{measure("cx", width, 0.5), measure("cy", height, 0.5)};
    const RealPoint light{measure("fx", width, middle.x / width),
                          measure("fy", height, middle.y / height)};
    if (radius > 0) gradient->light = lightWithin((light - middle) * (1 / radius));
    laid = {radius, 0, middle.x, 0, radius, middle.y};
  } else {
    const RealPoint start{measure("x1", width, 0), measure("y1", height, 0)};
    const RealPoint run = RealPoint{measure("x2", width, 1), measure("y2", height, 0)} - start;
    laid = {run.x, -run.y, start.x, run.y, run.x, start.y};
  }
  // The transformation applies in the gradient's units, so it has to come before the step onto the
  // box.
  laid = then(laid, transformation(tree_.inherited(*element, "gradientTransform")));
  if (isInBox) laid = then(laid, onto(box));
  gradient->toPage = then(laid, toPage);
  // Without an extent all is filled with the last colour.
  if (!gradient->toPage.isInvertible()) {
    // With one colour left the matrix no longer matters. Spreading is skipped, as it would need
    // the inverse.
    gradient->stops.erase(gradient->stops.begin(), gradient->stops.end() - 1);
    gradient->toPage = {};
  } else if (const std::string_view spread = tree_.inherited(*element, "spreadMethod");
             spread == "reflect" || spread == "repeat") {
    repeat(*gradient, mapped(box, toPage), spread == "reflect");
  }
  return gradient;
}

}  // namespace foreign::svg
