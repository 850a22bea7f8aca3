// Reads texts: plain ones, and those of text processors in RTF.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// The characters of a file in any of the three ways in which readPlainText() takes them.
std::string textOf(std::string_view file);

/// As plain texts come in.
Flow::Run plainRun(std::string characters);

/// In UTF-8, UTF-16 or the characters of Windows.
Result readPlainText(std::string_view file, Port& port);
Result readRtf(std::string_view file, Port& port);

}  // namespace foreign
