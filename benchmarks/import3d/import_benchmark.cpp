#include <benchmark/benchmark.h>

#include <cstdlib>

#include "base/Files.h"
#include "import3d/Models.h"

namespace {

/// A plate with 180 holes, from the start of the program to the finished lines.
void import_step(benchmark::State& state) {
  const auto folder = TemporaryFile::createFolder();
  const std::filesystem::path model = folder->path() / "plate.step";
  models::writeStep(model, 15, 12);
  std::error_code none;
  const auto here = std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
  const std::string command = (here.parent_path() / "bin" / "import3d").string() + " -f " +
                              model.string() + " -h > /dev/null";
  for (auto _ : state) {
    if (std::system(command.c_str()) != 0) state.SkipWithError("import3d failed");
  }
}
BENCHMARK(import_step)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
