// The readers of other programs' formats. They take files from anywhere, so that the program runs
// them in a process of their own: see ReadApart.h.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// EPS is read as the PDF that another program makes of it.
enum class Format : std::uint8_t { svg, pdf, eps, dxf, emf, text, rtf, count };

Result read(Format format, std::string_view file, Port& port);

}  // namespace foreign
