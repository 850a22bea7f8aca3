// Searching and replacing in a drawing of a hundred thousand objects.
#include <benchmark/benchmark.h>

#include "document/DocumentData.h"
#include "document/operations/Objects.h"
#include "harness/RunningProgram.h"
#include "module/finding/FoundObjects.h"
#include "module/finding/Replacement.h"
#include "tools/base/Creation.h"

namespace {

constexpr int many = 100'000;

/// In rows, in two colours and with two pens, as imported drawings have them.
void fill(WVGDoc& document) {
  std::vector<fills::FillPtr> fills;
  std::vector<fills::OutlinePtr> outlines;
  for (const int level : {0, 200}) {
    fills.push_back(std::make_shared<fills::Fill>(colour::Colour::rgb(255, level, 0)));
    outlines.push_back(std::make_shared<fills::Outline>(3'500 + 10 * level));
  }
  (void)document.edit([&](document::Draft& draft) {
    for (int i = 0; i < many; ++i) {
      document::Node node = tools::shapeOf(
          document::PathType::rectangle,
          document::Recipe(document::RectangleRecipe{unitsPerMillimetre, unitsPerMillimetre}),
          Matrix::translation(i % 400 * 2 * unitsPerMillimetre, i / 400 * 2 * unitsPerMillimetre));
      node.fill = fills[i % 2];
      node.outline = outlines[i / 2 % 2];
      draft.add(std::move(node), document::Spot::frontOf(draft.version().data().activeLayer));
    }
    return Result();
  });
  (void)LogObjectCreate(document);
}

void find_100k(benchmark::State& state) {
  RunningProgram program;
  fill(program.document());
  const document::Version version = program.document().latest();
  CFindInfo info;
  info.kinds.set(std::size_t(finding::Kind::rectangle));
  info.anyOutline = true;
  info.outline.width = {{{3'500, true}}};
  for (auto _ : state) {
    const auto found =
        finding::GatherFoundObjects(version, finding::MatchesFindCriteria(info, version));
    if (found.objects.size() != many / 2) return state.SkipWithError("objects are missing");
  }
}
BENCHMARK(find_100k)->Unit(benchmark::kMillisecond)->UseRealTime();

void replace_100k(benchmark::State& state) {
  RunningProgram program;
  WVGDoc& document = program.document();
  fill(document);
  int level = 0;
  for (auto _ : state) {
    state.PauseTiming();
    const document::Version version = document.latest();
    const finding::Replacement what =
        finding::ModelReplacement{.to = level++ % 2 == 0 ? colour::Model::hsb : colour::Model::rgb};
    state.ResumeTiming();
    const auto found = finding::GatherFoundObjects(version, finding::changes(what, version));
    const auto replaced = finding::ApplyReplacement(document, what, found.objects);
    if (!replaced || replaced->count != many) return state.SkipWithError("objects stay as before");
  }
}
BENCHMARK(replace_100k)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
