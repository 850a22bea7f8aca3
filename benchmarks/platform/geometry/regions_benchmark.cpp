#include "geometry/Regions.h"

#include <benchmark/benchmark.h>

#include <random>

using geometry::Path;

namespace {

/// Bent lines, a few centimetres long, on a sheet of half a square metre: each crosses a dozen
/// others.
std::vector<Path> crossingCurves(int count) {
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(0, 7000000), step(-150000, 150000);
  std::vector<Path> paths(count);
  for (Path& path : paths) {
    const Point start{place(random), place(random)};
    const auto near = [&](int part) {
      return Point{start.x + step(random) * part, start.y + step(random) * part};
    };
    path.moveTo(start);
    path.curveTo(near(1), near(2), near(2));
  }
  return paths;
}

/// One click, at a place that is another one each time.
void boundary_10k(benchmark::State& state) {
  const std::vector<Path> paths = crossingCurves(10000);
  std::mt19937 random(2);
  std::uniform_int_distribution<int> place(2000000, 5000000);
  int found = 0;
  double points = 0;
  for (auto _ : state) {
    const Path region = regionAround(paths, {place(random), place(random)}, 5000);
    found += !region.isEmpty();
    points += double(region.points.size());
  }
  state.counters["found"] = double(found) / double(state.iterations());
  state.counters["points"] = points / double(state.iterations());
}
BENCHMARK(boundary_10k)->Unit(benchmark::kMillisecond);

}  // namespace
