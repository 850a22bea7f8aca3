// Whole conversions, each in a process of its own, as somebody has them made of many files: from
// the start of the program to the written file.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>

#include "Drawing50k.h"
#include "base/Memory.h"
#include "com/Dispatch.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/DrawingBuilder.h"

namespace filters {
namespace {

constexpr auto asConverter = "--convert";
/// With its height as many pixels as a screen has.
constexpr std::int32_t widthOfPicture = 1440;

Result converted(const std::filesystem::path& from, const std::filesystem::path& to) {
  const Filter& reader = *WFilterManager::instance().ofName(from);
  const Filter& writer = *WFilterManager::instance().ofName(to);
  Progress progress;
  auto content = reader.read(*InputFile::open(from), {}, progress);
  if (!content) return content.result();
  // Never freed: what is left in the memory goes with the process.
  WriteRequest& request =
      *new WriteRequest{.content = Outgoing(std::get<Drawing>(*std::move(content)))};
  if (writer.format().nature == Format::Nature::picture) {
    request.options = writer.options();
    com::put(*request.options, "Width", widthOfPicture);
  }
  return writer.write(to, request, progress);
}

std::filesystem::path drawn(const TemporaryFile& folder, const char* ending) {
  DrawingBuilder builder;
  foreign::drawMany(builder);
  Drawing drawing;
  drawing.content = *builder.finish();
  const std::filesystem::path path = folder.path() / (std::string("drawing") + ending);
  Progress progress;
  (void)WFilterManager::instance().ofName(path)->write(path, {.content = Outgoing(drawing)},
                                                       progress);
  return path;
}

void convert(benchmark::State& state, const char* from, const char* to) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const std::string source = drawn(folder, from);
  const std::string target = folder.path() / (std::string("converted") + to);
  for (auto _ : state) {
    // A copy of this process would cost more the more the other benchmarks have left in its memory.
    const pid_t process = vfork();
    if (process == 0) {
      execl("/proc/self/exe", "convert", asConverter, source.c_str(), target.c_str(), nullptr);
      _exit(1);
    }
    int status = 0;
    waitpid(process, &status, 0);
    if (status != 0) return state.SkipWithError("not converted");
  }
}

void add(const char* name, const char* from, const char* to) {
  benchmark::RegisterBenchmark(name, &convert, from, to)
      ->Unit(benchmark::kMillisecond)
      ->UseRealTime();
}

}  // namespace
}  // namespace filters

int main(int count, char** arguments) {
  if (count == 4 && std::strcmp(arguments[1], filters::asConverter) == 0) {
    useLargePages();
    _exit(filters::converted(arguments[2], arguments[3]) ? 0 : 1);
  }
  filters::add("svg_to_png_50k", ".svg", ".png");
  filters::add("pdf_to_svg_50k", ".pdf", ".svg");
  filters::add("pdf_to_png_50k", ".pdf", ".png");
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
