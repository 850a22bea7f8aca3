// The report on paper.
#pragma once

#include "module/documentinfo/Report.h"

namespace documentinfo {

/// Asks for the printer first.
void printReport(const WVGDoc& document, const Lines& lines);

}  // namespace documentinfo
