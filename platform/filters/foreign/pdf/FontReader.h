// What a page needs to know of a font in a PDF file: the characters and widths of its codes.
#pragma once

#include <memory>
#include <qpdf/QPDFObjectHandle.hh>
#include <string>
#include <unordered_map>

#include "base/Geometry.h"
#include "fonts/Style.h"

namespace foreign::pdf {

class FontProgram;

struct ReadFont {
  std::string family;
  fonts::Style style;
  /// What it looks like: see Text::likeness.
  std::string likeness;
  /// A code has two bytes instead of one.
  bool isWide = false;
  bool isVertical = false;
  /// Codes that stand for no other character are characters themselves.
  bool isInUnicode = false;
  /// UTF-8 for each code that is known.
  std::unordered_map<unsigned, std::string> characters;
  /// In parts of the type size.
  std::unordered_map<unsigned, double> widths;
  double usualWidth = 0.5;
  double blankWidth = 0.25;
  /// Of fonts whose letters are small drawings.
  std::unordered_map<unsigned, QPDFObjectHandle> drawings;
  Matrix drawingMatrix;
  QPDFObjectHandle resources;

  /// For letters that stand for no known character: the font's file, and the glyphs of codes where
  /// they have other numbers than those.
  std::shared_ptr<const FontProgram> program;
  std::unordered_map<unsigned, unsigned> glyphs;

  bool isDrawn() const { return !drawings.empty(); }

  static std::shared_ptr<const ReadFont> read(QPDFObjectHandle font);
};

}  // namespace foreign::pdf
