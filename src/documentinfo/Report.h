// What the program tells about a drawing, section by section.
#pragma once

#include "module/documentinfo/Statistics.h"

class WVGDoc;

namespace documentinfo {

struct Line {
  /// Alone it is a heading; without both the line is empty.
  std::string name;
  std::string value = {};
  bool isHeading = false;
};
using Lines = std::vector<Line>;

/// In the order in which they stand.
enum class Section { file, document, objects, text, bitmaps, styles, effects, fills, outlines };
constexpr int sections = 9;

/// Begins with its heading.
Lines describe(Section section, WVGDoc& document, const Statistics& statistics);

/// Each line ends with CR and LF; names and values are parted by a tab.
std::string textOf(const Lines& lines);

}  // namespace documentinfo
