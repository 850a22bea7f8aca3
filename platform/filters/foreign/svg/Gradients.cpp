#include "filters/foreign/svg/Gradients.h"

#include <algorithm>
#include <cmath>

#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

/// The square from (0, 0) to (1, 1) on a box.
Matrix onto(const geometry::Box& box) {
  return {box.right - box.left, 0, box.left, 0, box.top - box.bottom, box.bottom};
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
    const double least = gradient->stops.empty() ? 0 : gradient->stops.back().place;
    gradient->stops.push_back({std::clamp(place, least, 1.0), style.stopColour, style.stopOpacity});
  }

  const bool isInBox = tree_.inherited(*element, "gradientUnits") != "userSpaceOnUse";
  const geometry::Box whole = isInBox ? geometry::Box(0, 0, 1, 1) : view_;
  const double width = whole.right - whole.left;
  const double height = whole.top - whole.bottom;
  const auto measure = [&](std::string_view name, double whole, double usual) {
    return length(tree_.inherited(*element, name), {whole, 16}).value_or(whole * usual);
  };
  Matrix laid;
  gradient->isRadial = element->name == "radialGradient";
  if (gradient->isRadial) {
    const double radius = measure("r", std::hypot(width, height) / std::sqrt(2), 0.5);
    laid = {radius, 0, measure("cx", width, 0.5), 0, radius, measure("cy", height, 0.5)};
  } else {
    const RealPoint start{measure("x1", width, 0), measure("y1", height, 0)};
    const RealPoint run = RealPoint{measure("x2", width, 1), measure("y2", height, 0)} - start;
    laid = {run.x, -run.y, start.x, run.y, run.x, start.y};
  }
  laid = then(laid, transformation(tree_.inherited(*element, "gradientTransform")));
  if (isInBox) laid = then(laid, onto(box));
  gradient->toPage = then(laid, toPage);
  // Without an extent all is filled with the last colour.
  if (!gradient->toPage.isInvertible()) {
    gradient->stops.erase(gradient->stops.begin(), gradient->stops.end() - 1);
    gradient->toPage = {};
  }
  return gradient;
}

}  // namespace foreign::svg
