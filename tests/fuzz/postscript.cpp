// PostScript: the other program runs it, and what that writes is read here. It is slow, and so has
// a fuzzer of its own.
#include <chrono>
#include <future>

#include "filters/foreign/EpsWriter.h"
#include "filters/foreign/Features.h"
#include "filters/foreign/PostScript.h"
#include "fuzz/Fuzz.h"
#include "fuzz/Import.h"
#include "platform/filters/foreign/Samples.h"

std::vector<std::string> fuzz::examples() {
  std::vector<std::string> files = exampleFiles(true);
  const auto writer = foreign::makeEpsWriter({.textAsCurves = true});
  foreign::drawSample(*writer);
  files.push_back(fileOf(*writer));
  return files;
}

void fuzz::read(std::string_view input) {
  const auto file = TemporaryFile::create(".eps");
  if (!file || !replaceFile(file->path(), input)) std::abort();
  Progress progress;
  foreign::Survey losses;
  auto running = std::async(std::launch::async, [&] {
    return foreign::pdfOfPostScript(*InputFile::open(file->path()), losses, progress);
  });
  // A program that never ends is stopped, as a user would.
  if (running.wait_for(std::chrono::seconds(10)) == std::future_status::timeout) progress.cancel();
  const auto pdf = running.get();
  if (!pdf) return;
  if (const auto bytes = readFile(pdf->path(), 1 << 24)) importFile(foreign::Format::pdf, *bytes);
}
