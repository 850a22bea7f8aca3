// How quick a key is typed into a long text of a document.
#include <benchmark/benchmark.h>

#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/TEXT.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextData.h"
#include "platform/text/LongStory.h"

namespace {

/// The text on a page of its own, selected.
TEXT& addLongText(ZAdadTransDoc& document, int charactersInParagraph) {
  const auto shapes = text::linkedFrames();
  std::vector<document::NodeId> frames;
  const Result result = document.edit([&](document::Draft& draft) {
    const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
    for (std::size_t i = 0; i < shapes.size(); ++i) {
      const auto story =
          i == 0 ? text::longStory(charactersInParagraph) : std::make_shared<const text::Story>();
      const Matrix place = Matrix::translation(double(i % 10) * 2e6, double(i / 10) * -2e6);
      frames.push_back(addText(draft, story, shapes[i], place, spot));
      if (i > 0) linkFrames(draft, frames[0], frames[i]);
    }
    return Result();
  });
  document.GetTransactionMgr()->Init();
  return *document.text(result ? frames.front() : document::noNode);
}

/// One key, logged as a step, until all that the frame shows and the caret can be drawn.
void type_100k(benchmark::State& state) {
  ZAdadTransDoc document;
  TEXT& text = addLongText(document, int(state.range(0)));
  text.Select({text::longLength / 2, text::longLength / 2});
  int keys = 0;
  for (auto _ : state) {
    text.Type(++keys % 9 == 0 ? " " : "x");
    const TEXT_GLOBALUNDORECORD record = *text.GetUndoRecord();
    IDrawTextUndoData data{record.frame, record};
    if (!document::log(document, 328, data) || !text.GetCaretInfo()) {
      state.SkipWithError("the key is not shown");
      break;
    }
    const int frame = text.layout()->caretLine(text.caret())->frame;
    benchmark::DoNotOptimize(text.layout()->contents(frame));
  }
}
BENCHMARK(type_100k)
    ->ArgName("paragraph")
    ->Arg(200)
    ->Arg(text::longLength)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
