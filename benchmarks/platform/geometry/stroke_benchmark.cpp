#include "geometry/Stroke.h"

#include <benchmark/benchmark.h>

#include <random>

using geometry::Path;

namespace {

std::vector<Path> shortCurves(int count) {
  std::mt19937 random(1);
  std::uniform_int_distribution<int> place(0, 4000000), step(-30000, 30000);
  std::vector<Path> paths(count);
  for (Path& path : paths) {
    Point p{place(random), place(random)};
    const auto next = [&] { return p = {p.x + step(random), p.y + step(random)}; };
    path.moveTo(p);
    for (int k = 0; k < 2; ++k) {
      const Point a = next(), b = next(), c = next();
      path.curveTo(a, b, c);
    }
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
