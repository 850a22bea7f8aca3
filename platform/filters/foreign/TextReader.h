// Reads texts: plain ones, and those of text processors in RTF.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// In UTF-8, UTF-16 or the characters of Windows.
Result readPlainText(std::string_view file, Port& port);
Result readRtf(std::string_view file, Port& port);

}  // namespace foreign
