// Text read and formatted by macros, word by word.
#include <benchmark/benchmark.h>

#include "harness/RunningProgram.h"
#include "module/macros/WVBAApp.h"

namespace {

/// A text of 100,000 characters in paragraphs of 50 words, and a function that works with it.
void runWithLongText(benchmark::State& state, const char* lines, int answer) {
  // Has to be there before the macro host is used, and stays until the last run.
  RunningProgram program;
  WVBAApp& host = WVBAApp::instance();
  host.InitVBA(true);
  macros::HostedProject& project = *host.globals().all().front();
  std::vector<macros::StoredModule> modules = project.content().modules;
  // Each of the 20,000 words has four letters and one separator, which makes 100,000 characters; a
  // break after each 50th word makes 400 paragraphs. The lines must end with a line break, because
  // End Function follows them directly.
  modules.push_back({.name = "Words",
                     .text = std::string("Sub Draw()\nDim s As String, i As Long\nFor i = 1 To "
                                         "20000\ns = s & \"word\"\nIf i Mod 50 = 0 Then s = s & "
                                         "vbCr Else s = s & \" \"\nNext\n"
                                         "ActiveLayer.CreateParagraphText 0, 11, 8, 0, s\nEnd Sub\n"
                                         "Function Main() As Long\nDim w As TextRange, story As "
                                         "TextRange\nSet story = ActiveShape.Text.Story\n") +
                             lines + "End Function\n"});
  project.change(std::move(modules));
  // Drawn once and not timed. Main finds the text as the active shape, so nothing may be selected
  // in between.
  const auto drawn = host.run(project, "Words", "Draw");
  if (drawn.fault) state.SkipWithError(drawn.fault->text.c_str());
  for (auto _ : state) {
    const auto outcome = host.run(project, "Words", "Main");
    if (outcome.fault) state.SkipWithError(outcome.fault->text.c_str());
    // A wrong count means that the macro did other work than what is to be timed. After a fault
    // there is no answer to compare, and its own message is kept.
    if (!outcome.fault && outcome.result.toInteger() != answer) state.SkipWithError("wrong answer");
  }
}

void macro_words_100k(benchmark::State& state) {
  // The answer is 20,000 * 5, not * 4, as a word's text includes the space or break that follows
  // it.
  runWithLongText(state, "For Each w In story.Words\nMain = Main + Len(w.Text)\nNext\n", 100'000);
}
BENCHMARK(macro_words_100k)->Unit(benchmark::kMillisecond);

void macro_format_1000(benchmark::State& state) {
  // Turning Bold over, rather than setting it, gives each round a real change to make. Main counts
  // the passes, hence the answer 1000, and each pass looks its word up twice by number.
  runWithLongText(state,
                  "Dim i As Long, words As TextWords\nSet words = story.Words\nFor i = 1 To 1000\n"
                  "words(i).Bold = Not words(i).Bold\nMain = Main + 1\nNext\n",
                  1000);
}
BENCHMARK(macro_format_1000)->Unit(benchmark::kMillisecond);

}  // namespace
