// How long the copies of a print merge take, from the drawing and its records to one PDF.
#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "document/TUSR.h"
#include "document/TextFields.h"
#include "document/operations/Objects.h"
#include "harness/RunningProgram.h"
#include "module/merge/MergedDrawing.h"
#include "module/printing/Printing.h"

namespace {

void merge_1000(benchmark::State& state) {
  constexpr int fields = 10, records = 1000;
  RunningProgram program;
  WVGDoc& document = program.document();
  merge::CMergeData data;
  for (int i = 0; i < fields; ++i) {
    const std::string name = "Field " + std::to_string(i);
    data.AddField({.name = name});
    const Point place{0, (i - fields / 2) * 10 * unitsPerMillimetre};
    (void)LogObjectCreate({document, {createFieldText(document, place, name)}});
  }
  for (int i = 0; i < records; ++i) {
    std::vector<std::string> values;
    for (int field = 0; field < fields; ++field)
      values.push_back("Bearing " + std::to_string(i * fields + field));
    data.AddRecord(std::move(values));
  }
  for (auto _ : state) {
    PrintDescription description = PreparePrnDocument(document);
    description.whole.records = merge::recordsFor(data);
    auto job = description.jobFor({.printer = ""});
    job->file = program.home() / "copies.pdf";
    Progress progress;
    if (const Result done = print::run(*job, progress); !done)
      return state.SkipWithError(done.reason().c_str());
  }
}
BENCHMARK(merge_1000)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
