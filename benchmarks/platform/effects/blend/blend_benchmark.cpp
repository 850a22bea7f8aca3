#include "effects/blend/Blend.h"

#include <numbers>

#include "document/operations/Transforms.h"
#include "platform/effects/Dragging.h"

namespace {

geometry::Path star(int corners, double radius, double depth) {
  geometry::Path path;
  const auto at = [&](double i) {
    const double angle = 2 * std::numbers::pi * i / corners;
    const double r = radius * (std::lround(i) % 2 ? 1 : depth);
    return rounded(RealPoint{std::cos(angle), std::sin(angle)} * r);
  };
  path.moveTo(at(0));
  for (int i = 0; i < corners; ++i) path.curveTo(at(i + 0.3), at(i + 0.7), at(i + 1));
  path.close();
  return path;
}

/// 75 steps between a shape of 33 nodes and one of 58, while one of both is moved.
void blend_drag(benchmark::State& state) {
  InitializeBlendEffect();
  ZAdadTransDoc document;
  const auto ids = document.handles(drawing::add(
      document, {dragging::shape(star(33, 100000, 1), colour::Colour::rgb(255, 0, 0)),
                 dragging::shape(star(58, 200000, 0.7), colour::Colour::rgb(0, 0, 255))}));
  const auto each = Each<effects::Blend>::alike({.steps = 75});
  if (!LogBlend(document, {.each = each, .start = ids[0], .end = ids[1]})) return;
  dragging::run(state, document, [&](int place) {
    return LogDistortMove({document, {ids[1]}}, {800000 + 10000 * place, 0});
  });
}
BENCHMARK(blend_drag)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
