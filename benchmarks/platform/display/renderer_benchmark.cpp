// How long a view of 1920 x 1080 pixels waits for the picture of 100,000 objects.
#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>
#include <random>

#include "display/Renderer.h"
#include "document/DocumentData.h"
#include "document/ZAdadTransDoc.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/Outline.h"

using document::Node;
using document::NodeId;

namespace {

constexpr PixelSize view{1920, 1080};
constexpr double pixelsPerUnit = 96.0 / unitsPerInch;

Matrix zoomedBy(double factor, double dx = 0, double dy = 0) {
  const double scale = pixelsPerUnit * factor;
  return {scale, 0, view.width / 2 + dx, 0, -scale, view.height / 2 + dy};
}

/// A closed curve around a point, more or less round.
geometry::Path blob(std::mt19937& random, RealPoint centre, double radius) {
  std::uniform_real_distribution<double> part(0.6, 1.2);
  constexpr int corners = 6;
  std::array<RealPoint, corners> nodes;
  for (int i = 0; i < corners; ++i) {
    const double angle = 2 * std::numbers::pi * i / corners;
    nodes[i] = centre + RealPoint{std::cos(angle), std::sin(angle)} * (radius * part(random));
  }
  geometry::Path path;
  path.moveTo(rounded(nodes[0]));
  for (int i = 0; i < corners; ++i) {
    const RealPoint a = nodes[i];
    const RealPoint b = nodes[(i + 1) % corners];
    const RealPoint out{(b.y - a.y) * 0.25, (a.x - b.x) * 0.25};
    path.curveTo(rounded(a + (b - a) * 0.3 + out), rounded(b - (b - a) * 0.3 + out), rounded(b));
  }
  path.close();
  return path;
}

/// Filled, outlined, dashed, transparent and graded curves all over the view, half of them less
/// than 10 pixels wide.
std::unique_ptr<ZAdadTransDoc> drawing(int objects) {
  std::mt19937 random(1);
  std::uniform_real_distribution<double> x(-view.width / 2, view.width / 2);
  std::uniform_real_distribution<double> y(-view.height / 2, view.height / 2);
  std::lognormal_distribution<double> size(std::log(5), 0.8);
  std::uniform_int_distribution<int> level(0, 255);
  const auto colour = [&] {
    return colour::Colour::rgb(level(random), level(random), level(random));
  };

  auto document = std::make_unique<ZAdadTransDoc>();
  const auto result = document->edit([&](document::Draft& draft) {
    const NodeId layer = draft.version().data().activeLayer;
    for (int i = 0; i < objects; ++i) {
      Node node;
      node.pathType = document::PathType::curve;
      const RealPoint centre = RealPoint{x(random), y(random)} * (1 / pixelsPerUnit);
      node.path = std::make_shared<const geometry::Path>(
          blob(random, centre, std::min(size(random), 300.0) / pixelsPerUnit));
      const int kind = i % 5;
      if (kind != 1 && kind != 2) node.fill = std::make_shared<const fills::Fill>(colour());
      if (kind == 1 || kind == 2 || kind == 3) {
        fills::Outline outline(i % 2 == 0 ? 1800 : 5000, colour());
        if (kind == 2) {
          outline.kind = fills::OutlineKind::dashed;
          outline.dashes = {3, 2};
          outline.dotLength = 5000;
        }
        node.outline = std::make_shared<const fills::Outline>(outline);
      }
      if (kind == 3) {
        auto details = std::make_shared<document::Details>();
        details->transparency = std::make_shared<const fills::Transparency>(fills::Transparency{});
        node.details = details;
      }
      if (kind == 4) {
        fills::Fountain fountain;
        fountain.type = fills::FountainType(1 + i / 5 % 4);
        fountain.stops = {{colour(), 0}, {colour(), 100}};
        auto fill = std::make_shared<fills::Fill>();
        fill->content = fountain;
        node.fill = fill;
      }
      draft.add(std::move(node), document::Spot::frontOf(layer));
    }
    return Result();
  });
  if (!result) std::abort();
  return document;
}

ZAdadTransDoc& drawing100k() {
  static const auto document = drawing(100000);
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
    const auto result = document.edit([&](document::Draft& draft) {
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

}  // namespace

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
