// The report on paper.
#pragma once

#include "application/CTextPrint.h"
#include "module/documentinfo/Report.h"

namespace documentinfo {

// Both ask for the printer first.

/// `job` is how the printer's queue calls it.
void printText(CTextPrint text, const std::string& job);
void printReport(const WVGDoc& document, const Lines& lines);

}  // namespace documentinfo
