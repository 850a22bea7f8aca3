// The readers of other programs' formats. They take files from anywhere, so that the program runs
// them in a process of their own: see ReadApart.h.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// EPS is read as the PDF that another program makes of it.
enum class Format : std::uint8_t { svg, pdf, eps, dxf, emf, text, rtf, picture, count };

/// For the format `picture`: only what the file says about its pictures, and none of them.
constexpr int noImage = -1;

/// `image` tells which of several pictures in a file, from 0.
Result read(Format format, std::string_view file, Port& port, int image = 0);

}  // namespace foreign
