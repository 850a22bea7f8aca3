#include "filters/foreign/svg/Filters.h"

#include <algorithm>
#include <cmath>

#include "colour/Conversion.h"
#include "filters/foreign/svg/Values.h"

namespace foreign::svg {

namespace {

colour::Colour opposite(const colour::Colour& colour) {
  if (colour.isNone()) return colour;
  const colour::Rgb c = colour::Conversion::plain()->rgb(colour);
  return colour::Colour::rgb(255 - c.red, 255 - c.green, 255 - c.blue);
}

void invert(Paint& paint) {
  paint.colour = opposite(paint.colour);
  if (!paint.gradient) return;
  auto gradient = std::make_shared<Gradient>(*paint.gradient);
  for (Stop& stop : gradient->stops) stop.colour = opposite(stop.colour);
  paint.gradient = std::move(gradient);
}

}  // namespace

bool invertsColours(const Element& filter) {
  const Element* only = nullptr;
  for (const Element* child : filter.children) {
    if (child->name.empty()) continue;
    if (only) return false;
    only = child;
  }
  if (!only || only->name != "feColorMatrix") return false;
  constexpr double wanted[] = {-1, 0, 0, 0, 1, 0, -1, 0, 0, 1, 0, 0, -1, 0, 1, 0, 0, 0, 1, 0};
  return std::ranges::equal(numbers(only->attribute("values")), wanted,
                            [](double a, double b) { return std::abs(a - b) < 0.01; });
}

void Inverter::shape(const Shape& shape) {
  Shape inverted = shape;
  invert(inverted.fill);
  inverted.line.colour = opposite(shape.line.colour);
  port_.shape(inverted);
}

void Inverter::text(const Text& text) {
  Text inverted = text;
  invert(inverted.fill);
  inverted.line.colour = opposite(text.line.colour);
  port_.text(inverted);
}

void Inverter::picture(const Picture& picture) {
  port_.lost(Loss::filterEffect);
  port_.picture(picture);
}

}  // namespace foreign::svg
