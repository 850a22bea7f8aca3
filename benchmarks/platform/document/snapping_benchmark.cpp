// How quick the pointer finds what it can snap to.
#include <benchmark/benchmark.h>

#include <numbers>
#include <random>

#include "document/DocumentData.h"
#include "document/Recipe.h"
#include "document/snapping/SnapFinder.h"
#include "fills/Fill.h"
#include "platform/document/Drawing.h"

namespace {

/// One mouse move over parts of a drawing, packed so closely that several lie under the pointer,
/// with everything switched on that it can snap to.
void pointerMove(benchmark::State& state) {
  ZAdadTransDoc document;
  std::mt19937 random(1);
  const int side = int(std::sqrt(double(state.range(0))));
  std::vector<document::Node> nodes;
  for (int i = 0; i < state.range(0); ++i) {
    nodes.push_back(drawing::curve({i % side * 10000, i / side * 10000}, 40000));
  }
  for (int i = 0; i < 20; ++i) {
    document::Node guideline;
    guideline.pathType = document::PathType::guideline;
    guideline.path = std::make_shared<const geometry::Path>(outlineOf(document::Recipe(
        document::GuidelineRecipe{toAngle(i % 2 * 90), {i * 100000, i * 100000}})));
    nodes.push_back(std::move(guideline));
  }
  drawing::add(document, std::move(nodes));

  std::uniform_real_distribution<double> place(0, side * 10000.0);
  const document::Version version = document.latest();
  const document::Node& page = *version.find(version.data().activePage);
  // At full size.
  constexpr double pixel = 2646;
  const document::SnapSettings settings{.ofObjects = document::SnapKinds::all(),
                                        .ofGuidelines = document::SnapKinds::all(),
                                        .grid = document::DocumentGrid(),
                                        .showsGuides = true,
                                        .guideAngles = {0, 30, 45, 60, 90},
                                        .tickSpacing = 100000};
  document::SnapFinder finder;
  std::size_t found = 0;
  for (auto _ : state) {
    const RealPoint pointer{place(random), place(random)};
    found +=
        finder.find(version, page, settings,
                    {.pointer = pointer,
                     .pixel = pixel,
                     .anchor = RealPoint{-1e6, 3e6},
                     .dragged = document::cornersOf(Rect::between(rounded(pointer), {0, 0}))}) !=
        nullptr;
  }
  state.counters["found"] = double(found) / double(state.iterations());
}
BENCHMARK(pointerMove)
    ->Name("pointer_move_100k")
    ->Arg(10'000)
    ->Arg(100'000)
    ->Unit(benchmark::kMicrosecond);

/// One mouse move of a dimension over a pile of filled gears, where hundreds of corners lie beside
/// the pointer and most are hidden.
void pointerMoveOverPile(benchmark::State& state) {
  ZAdadTransDoc document;
  constexpr double size = 300'000;
  std::vector<document::Node> gears;
  for (int i = 0; i < state.range(0); ++i) {
    geometry::Path outline;
    for (int corner = 0; corner < 360; ++corner) {
      const double turn = corner * std::numbers::pi / 180;
      const Point place =
          rounded(RealPoint{std::cos(turn), std::sin(turn)} * (corner % 4 < 2 ? size : 0.9 * size));
      corner == 0 ? outline.moveTo(place) : outline.lineTo(place);
    }
    outline.close();
    document::Node gear;
    gear.pathType = document::PathType::curve;
    gear.path = std::make_shared<const geometry::Path>(std::move(outline));
    gear.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
    gear.transformation = Matrix::translation(i * 300, i * 300);
    gears.push_back(std::move(gear));
  }
  drawing::add(document, std::move(gears));

  std::mt19937 random(1);
  std::uniform_real_distribution<double> place(0.6 * size, 0.8 * size);
  const document::Version version = document.latest();
  const document::Node& page = *version.find(version.data().activePage);
  document::SnapFinder finder;
  for (auto _ : state) {
    const RealPoint pointer{-place(random), place(random)};
    benchmark::DoNotOptimize(finder.find(version, page, {.grid = document::DocumentGrid()},
                                         {.pointer = pointer, .pixel = 2646, .measures = true}));
  }
}
BENCHMARK(pointerMoveOverPile)
    ->Name("pointer_move_over_pile")
    ->Arg(200)
    ->Unit(benchmark::kMillisecond);

}  // namespace
