// PostScript files are programs. Another one runs them, without a way to other files, and writes
// down what they draw.
#pragma once

#include "base/Files.h"
#include "base/Threads.h"

namespace foreign {

/// A PDF file with one page as large as the drawing.
Outcome<TemporaryFile> pdfOfPostScript(const InputFile& file, Progress& progress);

}  // namespace foreign
