// How long a view of 1920 x 1080 pixels waits for the picture of 100,000 objects.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <chrono>
#include <thread>

#include "base/Memory.h"
#include "display/Renderer.h"
#include "display/SketchMemory.h"
#include "document/DocumentData.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Fill.h"
#include "harness/Unlogged.h"
#include "platform/display/Crowd.h"
#include "platform/document/Drawing.h"

using document::Node;
using document::NodeId;

namespace {

using crowd::pixelsPerUnit;
using crowd::view;

Matrix zoomedBy(double factor, double dx = 0, double dy = 0) {
  const double scale = pixelsPerUnit * factor;
  return {scale, 0, view.width / 2 + dx, 0, -scale, view.height / 2 + dy};
}

ZAdadTransDoc& drawing100k() {
  static const auto document = [] {
    auto made = std::make_unique<ZAdadTransDoc>();
    crowd::addTo(*made, 100000);
    return made;
  }();
  return *document;
}

display::Scene sceneOf(const ZAdadTransDoc& document) {
  const document::Version version = document.latest();
  return {.version = version, .pages = {{version.pages().front()->id, {}}}};
}

/// From an empty view to the last pixel.
void redraw(benchmark::State& state, double zoom) {
  ZAdadTransDoc& document = drawing100k();
  for (auto _ : state) {
    state.PauseTiming();
    {
      display::Renderer renderer;
      renderer.move(zoomedBy(zoom), view);
      renderer.finish();
      state.ResumeTiming();
      renderer.show(sceneOf(document));
      renderer.finish();
      state.PauseTiming();
    }
    state.ResumeTiming();
  }
}

/// All objects in sight.
void redraw_100k(benchmark::State& state) {
  redraw(state, 1);
}

/// From so far away that most are smaller than a pixel.
void overview_100k(benchmark::State& state) {
  redraw(state, 0.05);
}

/// By 40 pixels, until the picture is sharp.
void scroll_100k(benchmark::State& state) {
  display::Renderer renderer;
  renderer.move(zoomedBy(1), view);
  renderer.show(sceneOf(drawing100k()));
  renderer.finish();
  double place = 0;
  for (auto _ : state) {
    place = place == 0 ? 40 : 0;
    renderer.move(zoomedBy(1, place), view);
    renderer.finish();
  }
}

/// By a fifth, until the next picture shows: the old one, stretched.
void zoom_100k(benchmark::State& state) {
  display::Renderer renderer;
  renderer.move(zoomedBy(1), view);
  renderer.show(sceneOf(drawing100k()));
  renderer.finish();
  double zoom = 1;
  for (auto _ : state) {
    zoom = zoom == 1 ? 1.2 : 1;
    renderer.move(zoomedBy(zoom), view);
    renderer.read([](const display::Pixels& picture) { benchmark::DoNotOptimize(picture.first); });
    state.PauseTiming();
    renderer.finish();
    state.ResumeTiming();
  }
}

/// One small object, until the picture is right again.
void recolour_100k(benchmark::State& state) {
  ZAdadTransDoc& document = drawing100k();
  display::Renderer renderer;
  renderer.move(zoomedBy(1), view);
  renderer.show(sceneOf(document));
  renderer.finish();
  const document::Version version = document.latest();
  const NodeId id = version.find(version.data().activeLayer)->children.at(50000);
  int level = 0;
  for (auto _ : state) {
    state.PauseTiming();
    level = (level + 10) % 256;
    const auto result = Unlogged::edit(document, [&](document::Draft& draft) {
      draft.change(id, [&](Node& node) {
        node.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(level, 0, 0));
      });
      return Result();
    });
    if (!result) std::abort();
    state.ResumeTiming();
    renderer.show(sceneOf(document));
    renderer.finish();
  }
}

std::size_t bytesInUse() {
  return mallinfo2().uordblks + mallinfo2().hblkhd + Pool<Node>::bytesInUse() +
         display::sketchMemory::slabBytes();
}

/// How much memory the objects take, and with what draws them quickly again; and what the process
/// still has when all is closed.
template <class Fill>
void memory(benchmark::State& state, Fill&& fill) {
  for (auto _ : state) {
    const std::uint64_t used = usedMemory().value_or(0);
    {
      const std::size_t before = bytesInUse();
      ZAdadTransDoc document;
      fill(document);
      state.counters["MB_alone"] = double(bytesInUse() - before) / 1e6;
      display::Renderer renderer;
      renderer.move(zoomedBy(1), view);
      renderer.show(sceneOf(document));
      renderer.finish();
      state.counters["MB"] = double(bytesInUse() - before) / 1e6;
    }
    std::this_thread::sleep_for(std::chrono::seconds(3));
    state.counters["MB_left"] = (double(usedMemory().value_or(0)) - double(used)) / 1e6;
  }
}

void memory_drawn_100k(benchmark::State& state) {
  memory(state, [](ZAdadTransDoc& document) { crowd::addTo(document, 100000); });
}

/// Those that memory_100k counts, in black.
void memory_curves_100k(benchmark::State& state) {
  memory(state, [](ZAdadTransDoc& document) {
    std::mt19937 random(1);
    std::uniform_int_distribution<std::int32_t> place(-2'000'000, 2'000'000);
    std::lognormal_distribution<double> size(11, 1);
    const auto black = std::make_shared<const fills::Fill>(colour::Colour::black());
    std::vector<Node> nodes;
    for (int i = 0; i < 100000; ++i) {
      const Point at{place(random), place(random)};
      nodes.push_back(drawing::curve(at, std::int32_t(std::min(size(random), 1e7))));
      nodes.back().fill = black;
    }
    drawing::add(document, std::move(nodes));
  });
}

/// Lines of two points each, from side to side: only their dashes take time.
void dashed_lines(benchmark::State& state) {
  ZAdadTransDoc document;
  std::mt19937 random(1);
  std::uniform_real_distribution<double> y(-view.height / 2, view.height / 2);
  std::vector<Node> nodes;
  for (int i = 0; i < 2000; ++i) {
    Node node;
    node.pathType = document::PathType::curve;
    geometry::Path path;
    path.moveTo(rounded(RealPoint{-view.width / 2.0, y(random)} * (1 / pixelsPerUnit)));
    path.lineTo(rounded(RealPoint{view.width / 2.0, y(random)} * (1 / pixelsPerUnit)));
    node.path = std::make_shared<const geometry::Path>(std::move(path));
    auto outline = std::make_shared<fills::Outline>(2500);
    outline->kind = fills::OutlineKind::dashed;
    outline->dashes = {3, 2};
    node.outline = outline;
    nodes.push_back(node);
  }
  drawing::add(document, std::move(nodes));
  for (auto _ : state) {
    display::Renderer renderer;
    renderer.move(zoomedBy(1), view);
    renderer.show(sceneOf(document));
    renderer.finish();
  }
}

}  // namespace

BENCHMARK(dashed_lines)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(memory_drawn_100k)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(memory_curves_100k)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(redraw_100k)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(overview_100k)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(scroll_100k)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
// Between two zooms all is drawn, which is not measured.
BENCHMARK(zoom_100k)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(20);
BENCHMARK(recolour_100k)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
