// The texts of SVG files.
#pragma once

#include <string>
#include <vector>

#include "filters/foreign/svg/Style.h"

namespace foreign::svg {

/// Texts that follow each other until one has a place of its own.
struct TextLine {
  struct Run {
    std::string characters;
    Style style;
    /// How long the file says that it is; 0 where it doesn't.
    double width = 0;
    /// How far it is moved along the line from the end of the run before, and down from the line.
    RealPoint shift = {};
    /// Clockwise, in degrees, about its beginning.
    double turn = 0;
    /// Where each of its letters begins, from the first one on; empty where the font says so.
    std::vector<double> places = {};
  };

  RealPoint place;
  /// The element that lays it along a path; null for a straight one.
  const Element* path = nullptr;
  std::vector<Run> runs;
};

/// `view` is the size that places are told in parts of.
std::vector<TextLine> linesOf(const Element& text, const Style& style, RealPoint view,
                              const StyleSheet& sheet);

}  // namespace foreign::svg
