#include "geometry/Stroke.h"

#include <benchmark/benchmark.h>

#include <random>

using geometry::Path;

namespace {

/// A few millimetres long, bent by up to a third of their length.
std::vector<Path> shortCurves(int count) {
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(0, 4000000), step(-30000, 30000);
  std::uniform_real_distribution<double> bend(-0.4, 0.4);
  std::vector<Path> paths(count);
  for (Path& path : paths) {
    const RealPoint start{double(place(random)), double(place(random))};
    const RealPoint along{double(step(random)), double(step(random))}, across{along.y, -along.x};
    path.moveTo(rounded(start));
    path.curveTo(rounded(start + along * 0.3 + across * bend(random)),
                 rounded(start + along * 0.7 + across * bend(random)), rounded(start + along));
  }
  return paths;
}

void stroke_100k(benchmark::State& state) {
  const std::vector<Path> paths = shortCurves(100000);
  const geometry::Pen pen{.width = 2000};
  std::size_t points = 0;
  for (auto _ : state) {
    points = 0;
    for (const Path& path : paths) points += stroke(path, pen).points.size();
  }
  state.counters["points"] = double(points) / paths.size();
}
BENCHMARK(stroke_100k)->Unit(benchmark::kMillisecond);

}  // namespace
