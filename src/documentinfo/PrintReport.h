// The report on paper.
#pragma once

#include <functional>

#include "application/CTextPrint.h"
#include "module/documentinfo/Report.h"

namespace documentinfo {

// Both ask for the printer first.

/// `job` is how the printer's queue calls it. `write` makes a PDF file, in another thread, and is
/// false when it can't.
void printSheets(
    const std::function<bool(const std::filesystem::path&, const print::Paper&)>& write,
    const std::string& job);
void printText(CTextPrint text, const std::string& job);
void printReport(const WVGDoc& document, const Lines& lines);

}  // namespace documentinfo
