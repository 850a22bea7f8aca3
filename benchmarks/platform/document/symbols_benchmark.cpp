// How soon all others follow when one of many symbols is changed, and what placing one more costs.
#include <benchmark/benchmark.h>

#include "document/operations/Containers.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "platform/document/Drawing.h"

namespace {

constexpr int objects = 20;

/// A symbol of 20 curves in so many places; the first one is open.
struct Drawing {
  explicit Drawing(int places) {
    std::vector<document::Node> curves;
    for (int i = 0; i < objects; ++i) curves.push_back(drawing::curve({i * 12'000, 0}));
    const auto ids = drawing::add(document, std::move(curves));
    first = *LogSymbolCreate({document, document.handles(ids)}, "");
    definition = SymbolHelper::GetSymbolDefinitionFromSymbolInstance(first);
    for (int i = 1; i < places; ++i)
      (void)LogSymbolPlace(document, definition, {i * 1000, i * 500});
  }

  ZAdadTransDoc document;
  WNodeHandle first;
  WNodeHandle definition;
};

void edit(benchmark::State& state) {
  Drawing drawing(int(state.range(0)));
  (void)LogInsetraStartEdit(drawing.document, drawing.first);
  const document::Version& version = drawing.document.version();
  const document::Node& group = *groupInside(version, *version.find(drawing.first.GetStaticID()));
  const WNodeHandle part = drawing.document.handle(group.children.front());
  for (auto _ : state) {
    if (!LogDistortMove({drawing.document, {part}}, {100, 0})) state.SkipWithError("not moved");
  }
}
BENCHMARK(edit)->Name("symbol_edit")->Arg(100)->Arg(10'000)->Unit(benchmark::kMillisecond);

void place(benchmark::State& state) {
  Drawing drawing(int(state.range(0)));
  for (auto _ : state) {
    (void)LogSymbolPlace(drawing.document, drawing.definition, {0, 0});
  }
}
BENCHMARK(place)->Name("symbol_place")->Arg(100)->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace
