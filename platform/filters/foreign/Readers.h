// The readers of other programs' formats. They take files from anywhere, so that the program runs
// them in a process of their own: see ReadApart.h.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

/// EPS is read as the PDF that another program makes of it.
enum class Format : std::uint8_t { svg, pdf, eps, dxf, emf, text, rtf, picture, count };

/// For the format `picture`: only what the file says about its pictures, and none of them.
constexpr int noImage = -1;

/// Which of several pictures in a file, and how large.
struct Wanted {
  /// From 0.
  int image = 0;
  /// Larger ones are reduced to as many pixels; 0 for whole ones.
  int longestSide = 0;
  /// For drawings of things with a true size: how many times as large these are as they are to be
  /// drawn; 0 for as large as they are, or for what fits.
  double worldScale = 0;
};

Result read(Format format, std::string_view file, Port& port, Wanted wanted = {});

}  // namespace foreign
