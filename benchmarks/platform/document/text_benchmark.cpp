// How quick a key is typed into a long text of a document.
#include <benchmark/benchmark.h>

#include "document/operations/text/TextLog.h"
#include "platform/document/LongText.h"

namespace {

/// One key, logged as a step, until all that the frame shows and the caret can be drawn.
void edit_100k(benchmark::State& state) {
  ZAdadTransDoc document;
  TEXT& text = text::addLongText(document, int(state.range(0)));
  text.Select({text::longLength / 2, text::longLength / 2});
  int keys = 0;
  for (auto _ : state) {
    const char* const key = ++keys % 9 == 0 ? " " : "x";
    const Result typed =
        LogTyping(text.FirstFrame(), [key](TEXT& in, document::Draft&) { return in.Type(key); });
    if (!typed || !text.GetCaretInfo()) {
      state.SkipWithError("the key is not shown");
      break;
    }
    const int frame = text.layout()->caretLine(text.caret())->frame;
    benchmark::DoNotOptimize(text.layout()->contents(frame));
  }
}
BENCHMARK(edit_100k)
    ->ArgName("paragraph")
    ->Arg(200)
    ->Arg(text::longLength)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
