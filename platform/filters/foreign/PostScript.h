// PostScript files are programs. Another one runs them, without a way to other files, and writes
// down what they draw.
#pragma once

#include <string_view>

#include "base/Files.h"
#include "base/Threads.h"
#include "filters/foreign/Port.h"

namespace foreign {

/// Files that were made by printing begin with words for the printer.
inline bool isForPrinter(std::string_view bytes) {
  return bytes.starts_with('\x1B') || bytes.starts_with('\x04');
}

/// A PDF file with one page as large as the drawing.
/// The port learns of losses alone.
Outcome<TemporaryFile> pdfOfPostScript(const InputFile& file, Port& port, Progress& progress);

}  // namespace foreign
