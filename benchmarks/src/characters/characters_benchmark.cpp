// How quick the panel shows the characters of a large font.
#include <benchmark/benchmark.h>

#include "fonts/Library.h"
#include "harness/RunningProgram.h"
#include "module/characters/SymbolInfo.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"

namespace {

// Opens the character panel with the installed font family that has the most glyphs, and times
// this until the program has settled. The command is then given a second time with the clock
// stopped, so that the next round can open the panel again.
void characters_open(benchmark::State& state) {
  RunningProgram program;
  std::string largest;
  std::uint32_t most = 0;
  for (const fonts::Family& family : fonts::Library::installed().families()) {
    const auto face = fonts::Library::installed().find(family.name, {}).face;
    // Of families with equally many glyphs the first one stays.
    if (face->glyphCount() <= most) continue;
    most = face->glyphCount();
    largest = family.name;
  }
  symbolInfo().family = largest;
  for (auto _ : state) {
    program.command(cmd::insertCharacter);
    program.settle();
    state.PauseTiming();
    program.command(cmd::insertCharacter);
    program.settle();
    state.ResumeTiming();
  }
  // Told with the time, because the family found depends on the fonts of the machine.
  state.counters["glyphs"] = most;
}
BENCHMARK(characters_open)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
