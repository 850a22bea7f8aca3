// How long a page full of objects and links takes to become a web page.
#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/NumberedProperties.h"
#include "document/Recipe.h"
#include "fills/Outline.h"
#include "harness/RunningProgram.h"
#include "harness/Unlogged.h"
#include "module/web/Publishing.h"
#include "tools/base/Creation.h"

namespace {

// Puts 10,000 ellipses in 80 rows of 125 around the origin, all in one edit.
void drawParts(WVGDoc& document) {
  constexpr int many = 10'000, linked = 100, inRow = 125;
  constexpr std::int32_t step = 2 * unitsPerMillimetre;
  (void)Unlogged::edit(document, [&](document::Draft& draft) {
    for (int i = 0; i < many; ++i) {
      // Whole-number division puts column 62 and row 41 at the origin: part 130 has column 5 and
      // row 1, so it moves by -57 and -40 steps, which is -114 and -80 millimetres.
      document::Node node = tools::shapeOf(
          document::PathType::ellipse,
          document::Recipe(document::EllipseRecipe{.width = step, .height = unitsPerMillimetre}),
          Matrix::translation((i % inRow - inRow / 2) * step, (i / inRow - inRow / 3) * step));
      node.outline = std::make_shared<fills::Outline>();
      // The quotient is 100, so parts 0, 100 and so on up to 9900 get a link.
      if (i % (many / linked) == 0) {
        auto details = std::make_shared<document::Details>(*node.details);
        details->properties[document::webAddressProperty] =
            "https://example.org/part/" + std::to_string(i);
        details->properties[document::webRegionProperty] = std::int64_t(2);
        node.details = std::move(details);
      }
      draft.add(std::move(node), document::Spot::frontOf(draft.version().data().activeLayer));
    }
    return Result();
  });
}

void html_export(benchmark::State& state) {
  RunningProgram program;
  drawParts(program.document());
  const auto folder = TemporaryFile::createFolder();
  // Made once ahead of the loop, so that its time is not measured.
  web::Publication publication = web::publicationOf(program.document());
  publication.settings.layout = web::Layout(state.range(0));
  for (auto _ : state) {
    auto output = web::OutputFolder::open(folder->path());
    Progress progress;
    const auto written = web::writePages(publication, *output, progress);
    // The 100 repeats the constant linked in drawParts, and both have to change together. A round
    // that loses a link ends the benchmark with an error.
    if (!written || written->front().links.size() != 100 || !output->finish())
      return state.SkipWithError("the page is not whole");
  }
}
BENCHMARK(html_export)->Arg(0)->Arg(2)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
