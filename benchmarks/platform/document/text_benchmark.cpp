// How quick a key is typed into a long text of a document.
#include <benchmark/benchmark.h>

#include "document/Log.h"
#include "document/operations/text/TextData.h"
#include "platform/document/LongText.h"

namespace {

/// One key, logged as a step, until all that the frame shows and the caret can be drawn.
void edit_100k(benchmark::State& state) {
  ZAdadTransDoc document;
  TEXT& text = text::addLongText(document, int(state.range(0)));
  text.Select({text::longLength / 2, text::longLength / 2});
  int keys = 0;
  for (auto _ : state) {
    text.Type(++keys % 9 == 0 ? " " : "x");
    const TEXT_GLOBALUNDORECORD record = *text.GetUndoRecord();
    IDrawTextUndoData data{record.frame, record};
    if (!document::log(document, document::Operation::type, data) || !text.GetCaretInfo()) {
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
