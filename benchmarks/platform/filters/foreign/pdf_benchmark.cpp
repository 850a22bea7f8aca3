#include <benchmark/benchmark.h>

#include "Drawing50k.h"
#include "filters/foreign/PdfReader.h"
#include "filters/foreign/PdfWriter.h"

namespace foreign {

void export_pdf_50k(benchmark::State& state) {
  Kept drawing;
  drawMany(drawing);
  std::size_t size = 0;
  for (auto _ : state) {
    const auto writer = makePdfWriter();
    writer->beginPage({Rect{0, 3000000, 3000000, 0}, ""});
    for (const Shape& shape : drawing.shapes) writer->shape(shape);
    for (const Text& text : drawing.texts) writer->text(text);
    writer->endPage();
    size = 0;
    const Result written = writer->finish([&](std::string_view bytes) {
      size += bytes.size();
      return Result();
    });
    if (!written.ok()) state.SkipWithError(written.reason().c_str());
  }
  state.counters["bytes"] = double(size);
}
BENCHMARK(export_pdf_50k)->Unit(benchmark::kMillisecond)->UseRealTime();

void import_pdf_50k(benchmark::State& state) {
  const auto writer = makePdfWriter();
  drawMany(*writer);
  std::string file;
  const Result written = writer->finish([&](std::string_view bytes) {
    file += bytes;
    return Result();
  });
  if (!written.ok()) state.SkipWithError(written.reason().c_str());
  for (auto _ : state) {
    Kept drawing;
    if (!readPdf(file, drawing).ok()) state.SkipWithError("not read");
    state.counters["shapes"] = double(drawing.shapes.size());
    state.counters["texts"] = double(drawing.texts.size());
  }
}
BENCHMARK(import_pdf_50k)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace foreign
