// How quick the pointer finds what it can snap to.
#include <benchmark/benchmark.h>

#include <random>

#include "document/DocumentData.h"
#include "document/Recipe.h"
#include "document/snapping/SnapFinder.h"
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

}  // namespace
