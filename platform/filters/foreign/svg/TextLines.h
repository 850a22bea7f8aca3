// The texts of SVG files.
#pragma once

#include <string>
#include <vector>

#include "filters/foreign/svg/Style.h"
#include "geometry/Segment.h"

namespace foreign::svg {

/// Texts that follow each other until one has a place of its own.
struct TextLine {
  struct Run {
    std::string characters;
    Style style;
    /// How long the file says that it is; 0 where it doesn't.
    double width = 0;
    /// By wider or narrower letters, not by the room between them.
    bool isStretched = false;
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

/// Whether a web page has words, and no pictures beside them.
bool isWritten(const Element& page);

/// Words that a web page lays on a drawing: each line is a paragraph.
struct WebText {
  std::vector<TextLine> lines;
  /// Where they stand.
  geometry::Box room;
  /// From 0 for those that begin at its upper edge to 1 for those that end at the lower one.
  double lift = 0;
  /// The colour behind them, and where it is seen.
  PaintSource background;
  geometry::Box behind;
  /// There is more than words.
  bool isIncomplete = false;
};

/// In an element that takes this room.
WebText webTextOf(const Element& element, const Style& style, const geometry::Box& room,
                  const StyleSheet& sheet);

}  // namespace foreign::svg
