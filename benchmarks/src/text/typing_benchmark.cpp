// How soon a key that is typed into a long text is seen.
#include <benchmark/benchmark.h>

#include "application/text/OnscreenText.h"
#include "harness/RunningProgram.h"
#include "names/commands.h"
#include "platform/document/LongText.h"

namespace {

/// From the key's message until the window has its pixels. Every other key takes a letter back, so
/// that the text keeps its length.
void type_100k(benchmark::State& state) {
  RunningProgram program;
  WVGView& view = program.view();
  TEXT& text = text::addLongText(program.document(), 200);
  program.document().TreeMgr()->SelectNode(text.FirstFrame());
  program.command(cmd::textTool);
  if (!OnscreenText::current()) return state.SkipWithError("the text is not edited");
  text.Select({text::longLength / 2, text::longLength / 2});
  OnscreenText::current()->refresh();
  view.ZoomMgr()->ZoomToRect(OnscreenText::current()->frame().GetObjectBBox().grown(100'000));
  program.settle();
  view.finishPicture();
  int keys = 0;
  for (auto _ : state) {
    ++keys % 16 < 8 ? view.SendMessage(WM_CHAR, 'x') : view.SendMessage(WM_KEYDOWN, VK_BACK);
    view.finishPicture();
  }
}
BENCHMARK(type_100k)->Unit(benchmark::kMicrosecond)->UseRealTime()->MeasureProcessCPUTime();

}  // namespace
