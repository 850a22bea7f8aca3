// How long a style takes to reach all that has it.
#include <benchmark/benchmark.h>

#include "document/DocumentData.h"
#include "document/operations/ColourStyles.h"
#include "document/operations/Properties.h"
#include "document/operations/Styles.h"
#include "platform/document/Drawing.h"

namespace {

constexpr auto first = colour::Colour::rgb(200, 0, 0);
constexpr auto second = colour::Colour::rgb(0, 0, 200);

std::unique_ptr<ZAdadTransDoc> drawingOf(std::size_t count) {
  auto document = std::make_unique<ZAdadTransDoc>();
  std::vector<document::Node> nodes;
  for (std::size_t i = 0; i < count; ++i) {
    const auto place = std::int32_t(i % 1000 * 10'000);
    nodes.push_back(drawing::curve({place, std::int32_t(i / 1000 * 10'000)}, 8'000));
  }
  document->TreeMgr()->restore(document::Selection(drawing::add(*document, std::move(nodes))));
  document->GetTransactionMgr()->Init();
  document->GetTransactionMgr()->SetNumUndosAllowed(1);
  return document;
}

/// The colour of so many objects changes, which got it in one go.
void changeColour(benchmark::State& state) {
  const auto document = drawingOf(std::size_t(state.range(0)));
  styles::ColourStyles styles;
  const auto style = styles.add({.name = "Steel", .colour = first, .shades = {}});
  fills::Fill fill(first);
  fill.setStyleOf(0, style);
  if (!LogLook(*document, fills::alike(fill))) return state.SkipWithError("not filled");
  bool isFirst = true;
  for (auto _ : state) {
    isFirst = !isFirst;
    (void)styles.recolour(style, isFirst ? first : second, *colour::Conversion::plain());
    const auto changed = std::make_shared<const styles::ColourStyles>(styles);
    if (!LogColorStylesUpdate({*document, {}}, {changed})) state.SkipWithError("not changed");
  }
}
BENCHMARK(changeColour)->Name("colour_style_100k")->Arg(100'000)->Unit(benchmark::kMillisecond);

void updateStyle(benchmark::State& state) {
  const auto document = drawingOf(std::size_t(state.range(0)));
  TXT_Attributes look;
  look.character.fill = std::make_shared<const fills::Fill>(first);
  look.set = {text::Field::fill};
  if (!LogStyleNew(*document, styles::Kind::graphic, "Part", look) ||
      !LogStyleApply(*document, "Part")) {
    return state.SkipWithError("no style");
  }
  bool isFirst = true;
  for (auto _ : state) {
    isFirst = !isFirst;
    look.character.fill = std::make_shared<const fills::Fill>(isFirst ? first : second);
    if (!LogStyleUpdate(*document, "Part", look)) state.SkipWithError("not changed");
  }
}
BENCHMARK(updateStyle)->Name("style_update_10k")->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace
