// How long the list of a drawing's links takes, at first and after a change.
#include <benchmark/benchmark.h>

#include "document/DocumentData.h"
#include "document/NumberedProperties.h"
#include "document/Recipe.h"
#include "document/operations/WebAddresses.h"
#include "filters/LinkedPictures.h"
#include "harness/RunningProgram.h"
#include "harness/Unlogged.h"
#include "module/links/LinkList.h"
#include "raster/Builder.h"
#include "raster/Files.h"
#include "tools/base/Creation.h"

namespace {

constexpr int many = 10'000;

/// Rectangles that lead to different pages.
document::Nodes drawLinks(WVGDoc& document) {
  document::Nodes objects;
  (void)Unlogged::edit(document, [&](document::Draft& draft) {
    for (int i = 0; i < many; ++i) {
      document::Node node = tools::shapeOf(
          document::PathType::rectangle,
          document::Recipe(document::RectangleRecipe{unitsPerMillimetre, unitsPerMillimetre}),
          Matrix::translation(i % 100 * 2 * unitsPerMillimetre, i / 100 * 2 * unitsPerMillimetre));
      auto details = std::make_shared<document::Details>();
      if (node.details) *details = *node.details;
      details->properties[document::webAddressProperty] =
          "https://example.org/part/" + std::to_string(i * 7919 % many);
      node.details = std::move(details);
      objects.push_back(document.handle(
          draft.add(std::move(node), document::Spot::frontOf(draft.version().data().activeLayer))));
    }
    return Result();
  });
  return objects;
}

void links_10k(benchmark::State& state) {
  RunningProgram program;
  drawLinks(program.document());
  for (auto _ : state) {
    links::LinkList list;
    list.follow(&program.document());
    if (list.rows().size() != many) return state.SkipWithError("links are missing");
  }
}
BENCHMARK(links_10k)->Unit(benchmark::kMillisecond)->UseRealTime();

void links_10k_change(benchmark::State& state) {
  RunningProgram program;
  WVGDoc& document = program.document();
  const document::Nodes objects = drawLinks(document);
  links::LinkList list;
  list.follow(&document);
  int i = 0;
  for (auto _ : state) {
    state.PauseTiming();
    const WNodeHandle object = objects[std::size_t(i++ * 31 % many)];
    (void)LogUrlUpdate(
        {document, {object}},
        Each<URLINFO>::alike({.address = "https://example.org/new/" + std::to_string(i)}));
    state.ResumeTiming();
    list.follow(&document);
  }
}
BENCHMARK(links_10k_change)->Unit(benchmark::kMillisecond)->UseRealTime();

/// What the drawing keeps of a camera's picture of 24 million pixels.
void links_photograph(benchmark::State& state) {
  auto picture = raster::Builder::make(raster::Kind::rgb, {6000, 4000});
  for (int y = 0; y < 4000; ++y) {
    for (int x = 0; x < 18000; ++x) picture->row(y)[x] = std::uint8_t((x * 7 + y * 3) >> 6);
  }
  const auto bytes =
      raster::toBytes(*picture->finish(), raster::FileFormat::jpeg, *colour::Conversion::plain());
  const auto file = TemporaryFile::create(".jpg");
  if (!bytes || !file || !replaceFile(file->path(), *bytes))
    return state.SkipWithError("no picture");
  for (auto _ : state) {
    Progress progress;
    if (!filters::readStandIn({.file = file->path()}, progress))
      return state.SkipWithError("not read");
  }
}
BENCHMARK(links_photograph)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
