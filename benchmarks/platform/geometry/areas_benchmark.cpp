#include "geometry/Areas.h"

#include <benchmark/benchmark.h>

#include <numbers>
#include <random>

using geometry::Path;

namespace {

/// Blobs of ten curves, each overlapping several others.
std::vector<Path> blobs(int count) {
  std::mt19937 random(1);
  const double side = std::sqrt(double(count)) * 60000;
  std::uniform_real_distribution<double> place(0, side), size(40000, 80000), turn(0, 2);
  std::vector<Path> shapes(count);
  for (Path& shape : shapes) {
    const RealPoint centre{place(random), place(random)};
    constexpr int corners = 10;
    RealPoint nodes[corners], handles[corners];
    const double start = turn(random);
    for (int i = 0; i < corners; ++i) {
      const double angle = start + 2 * std::numbers::pi * i / corners;
      const double radius = size(random) * 0.8;
      const RealPoint arm{std::cos(angle), std::sin(angle)};
      nodes[i] = centre + arm * radius;
      handles[i] = RealPoint{-arm.y, arm.x} * (radius * 0.21);
    }
    shape.moveTo(rounded(nodes[0]));
    for (int i = 0; i < corners; ++i) {
      const int next = (i + 1) % corners;
      shape.curveTo(rounded(nodes[i] + handles[i]), rounded(nodes[next] - handles[next]),
                    rounded(nodes[next]));
    }
    shape.close();
  }
  return shapes;
}

void weld_2000(benchmark::State& state) {
  const std::vector<Path> shapes = blobs(2000);
  std::size_t points = 0;
  for (auto _ : state) points = geometry::weld(shapes, geometry::FillRule::nonZero).points.size();
  state.counters["points"] = double(points);
}
BENCHMARK(weld_2000)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
