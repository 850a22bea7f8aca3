#include "geometry/Contours.h"

#include <benchmark/benchmark.h>

#include <numbers>

using geometry::Path;

namespace {

/// Closed waves round a circle of 20 cm.
Path wave(int curves, double height) {
  Path path;
  const auto at = [&](double i) {
    const double angle = 2 * std::numbers::pi * i / curves;
    return RealPoint{std::cos(angle), std::sin(angle)};
  };
  path.moveTo(rounded(at(0) * 1e6));
  for (int i = 0; i < curves; ++i) {
    const double radius = 1e6 + (i % 2 ? height : -height);
    path.curveTo(rounded(at(i + 0.33) * radius), rounded(at(i + 0.67) * radius),
                 rounded(at(i + 1) * 1e6));
  }
  path.close();
  return path;
}

/// One outline of 100 curves, gentle or sharp ones, at distances up to 2 mm.
void offset_100(benchmark::State& state) {
  const Path path = wave(100, double(state.range(0)));
  std::size_t points = 0;
  for (auto _ : state) {
    points = 0;
    for (const double distance : {5000, 20000, -5000, -20000}) {
      points += geometry::contour(path, distance, geometry::ContourCorners::round).points.size();
    }
  }
  state.counters["points"] = double(points) / 4;
  state.SetLabel("four contours");
}
BENCHMARK(offset_100)->Arg(10000)->Arg(150000)->Unit(benchmark::kMillisecond);

}  // namespace
