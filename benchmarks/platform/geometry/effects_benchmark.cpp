// What live effects make of text and other shapes.
#include <benchmark/benchmark.h>

#include <numbers>

#include "geometry/Blending.h"
#include "geometry/Contours.h"
#include "geometry/Extrusion.h"
#include "geometry/Warps.h"
#include "platform/geometry/Letters.h"

using geometry::Path;
using geometry::Segment;

namespace {

std::int64_t curvesOf(const Path& path) {
  std::int64_t count = 0;
  for ([[maybe_unused]] const auto place : segmentsOf(path)) ++count;
  return count;
}

const Path& text() {
  static const Path path = letters::outlines("Remove both screws & gaskets (2, 8)");
  return path;
}

void contours(benchmark::State& state, int steps, double distance) {
  const Path& shape = text();
  std::int64_t made = 0;
  for (auto _ : state) {
    made = 0;
    geometry::ContourSteps contour(shape, {.tolerance = 20});
    for (int i = 1; i <= steps; ++i) made += curvesOf(contour.at(distance * i));
  }
  state.counters["curves"] = double(curvesOf(shape));
  state.counters["made"] = double(made);
}
BENCHMARK_CAPTURE(contours, contour_text_20, 20, 5000)
    ->Name("contour_text_20")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(contours, contour_text_far, 1, 100000)
    ->Name("contour_text_far")
    ->Unit(benchmark::kMillisecond);

void extrude_text(benchmark::State& state) {
  geometry::Extrusion body;
  body.eye = {2e6, 1.5e6, 5e6};
  body.depth = 300000;
  body.lights = {{0.3, 0.5, 0.8}, {-0.4, 0.1, 0.2}};
  std::size_t faces = 0;
  for (auto _ : state) faces = extruded(text(), body, true).size();
  state.counters["faces"] = double(faces);
}
BENCHMARK(extrude_text)->Unit(benchmark::kMillisecond);

/// A wavy line of 2000 curves.
Path longLine() {
  Path path;
  path.moveTo({0, 500000});
  for (int i = 0; i < 2000; ++i) {
    const int x = i * 1000, y = 500000 + int(400000 * std::sin(i / 60.0));
    const int next = 500000 + int(400000 * std::sin((i + 1) / 60.0));
    path.curveTo({x + 333, y + 300}, {x + 667, next - 300}, {x + 1000, next});
  }
  return path;
}

void envelope_2000(benchmark::State& state) {
  const Path path = longLine();
  const auto side = [](RealPoint a, RealPoint b, RealPoint bow) {
    return geometry::Envelope::Side::of({Segment::curve(a, a + bow, b + bow, b)});
  };
  const geometry::Envelope map{
      path.pointBox(), side({0, 0}, {2e6, 0}, {0, 200000}), side({0, 1e6}, {2e6, 1e6}, {0, 300000}),
      side({0, 0}, {0, 1e6}, {-100000, 0}), side({2e6, 0}, {2e6, 1e6}, {100000, 0})};
  Path made;
  for (auto _ : state) made = warped(path, map, 10);
  state.counters["curves"] = double(curvesOf(made));
}
BENCHMARK(envelope_2000)->Unit(benchmark::kMillisecond);

void perspective_2000(benchmark::State& state) {
  const Path path = longLine();
  const auto map = geometry::Projection::onto(
      path.pointBox(), {{{0, 0}, {100000, 900000}, {1.8e6, 1.1e6}, {2e6, -200000}}});
  Path made;
  for (auto _ : state) made = warped(path, map, 10);
  state.counters["curves"] = double(curvesOf(made));
}
BENCHMARK(perspective_2000)->Unit(benchmark::kMillisecond);

Path star(int corners, double radius, bool isRound) {
  Path path;
  const auto at = [&](double i) {
    const double angle = 2 * std::numbers::pi * i / corners;
    const double r = radius * (isRound || int(std::lround(i)) % 2 ? 1 : 0.7);
    return rounded(RealPoint{std::cos(angle), std::sin(angle)} * r);
  };
  path.moveTo(at(0));
  for (int i = 0; i < corners; ++i) path.curveTo(at(i + 0.3), at(i + 0.7), at(i + 1));
  path.close();
  return path;
}

/// 200 steps between a shape of 33 nodes and one of 58.
void blend_200(benchmark::State& state) {
  const Path from = star(33, 200000, true), to = star(58, 400000, false);
  std::size_t made = 0;
  for (auto _ : state) {
    made = 0;
    const geometry::Blend blend(from, to);
    for (int i = 1; i <= 200; ++i) made += blend.step(i / 201.0).points.size();
  }
  state.counters["curves"] = double(made) / 600;
}
BENCHMARK(blend_200)->Unit(benchmark::kMillisecond);

}  // namespace
