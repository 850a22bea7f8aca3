// How quick the aids for writing are in a long text.
#include <benchmark/benchmark.h>

#include "application/text/OnscreenText.h"
#include "document/TUSR.h"
#include "harness/RunningProgram.h"
#include "module/app/Moments.h"
#include "module/writing/FindTextDialog.h"
#include "names/commands.h"
#include "platform/document/LongText.h"
#include "spelling/Dictionary.h"
#include "spelling/UserWords.h"

namespace {

/// A thousand places in a hundred thousand characters become one step.
void replace_all_100k(benchmark::State& state) {
  RunningProgram program;
  std::string words;
  while (words.size() < 100'000) {
    words +=
        "Tighten the bolt until it no longer moves when you pull at the upper end of the "
        "lever, then check it.";
    words += words.size() % 500 < 100 ? '\n' : ' ';
  }
  const WNodeHandle text = createFramedText(program.document(), {0, 2'900'000, 2'000'000, 0});
  setWords(text, words);
  int count = 0;
  bool isBolt = true;
  for (auto _ : state) {
    count = ReplaceAllText(program.document(), {text}, isBolt ? "bolt" : "screw",
                           isBolt ? "screw" : "bolt", true);
    isBolt = !isBolt;
  }
  state.counters["hits"] = count;
}
BENCHMARK(replace_all_100k)->Unit(benchmark::kMillisecond)->UseRealTime();

/// The longest idle turn after a key in a long text, with all words to be looked at again.
void spelling_slice(benchmark::State& state) {
  RunningProgram program;
  spelling::Dictionary::of("en-US");
  TEXT& text = text::addLongText(program.document(), 200);
  program.document().TreeMgr()->SelectNode(text.FirstFrame());
  program.command(cmd::textTool);
  if (!OnscreenText::current()) return state.SkipWithError("the text is not edited");
  program.view().ZoomMgr()->ZoomToRect(text.FirstFrame().GetObjectBBox().grown(100'000));
  program.settle();
  int words = 0;
  for (auto _ : state) {
    state.PauseTiming();
    spelling::UserWords::instance().ignore("word" + std::to_string(++words));
    state.ResumeTiming();
    doIdleWork();
  }
}
BENCHMARK(spelling_slice)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
