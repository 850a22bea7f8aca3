// Looking for drawings by their keywords.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/docview/files/KeywordSearch.h"

namespace {

void keywords_1000(benchmark::State& state) {
  RunningProgram program;
  const std::filesystem::path folder = program.home() / "drawings";
  std::filesystem::create_directory(folder);
  const auto save = [&](const char* keywords) {
    program.document().summary().keywords = keywords;
    const std::filesystem::path path = folder / (std::string(keywords) + ".plx");
    if (!program.document().DoSave(path)) state.SkipWithError("the drawing was not saved");
    return path;
  };
  const std::filesystem::path kinds[] = {save("bearing"), save("nut")};
  for (int i = 2; i < 1000; ++i)
    std::filesystem::copy_file(kinds[i % 2], folder / (std::to_string(i) + ".plx"));
  Progress progress;
  for (auto _ : state) {
    if (searchDrawings(folder, KeywordQuery("steel, bearing"), true, progress).size() != 500)
      state.SkipWithError("not all were found");
  }
}
BENCHMARK(keywords_1000)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
