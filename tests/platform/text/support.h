// What the tests of stories and layouts share. They use the fonts of the package fonts-noto-core.
#pragma once

#include "text/Layout.h"

namespace text {

inline CharacterFormat noto() {
  CharacterFormat format;
  for (Type& type : format.types) type.family = "Noto Sans";
  return format;
}

inline Frame box(int width, int height) {
  Frame frame;
  frame.kind = Frame::Kind::box;
  frame.width = width;
  frame.height = height;
  return frame;
}

/// A circle drawn from its right to the left.
inline std::shared_ptr<const geometry::Path> circle(Point centre, int radius) {
  const double k = 0.5522847498;
  const auto at = [&](double x, double y) {
    return Point{centre.x + toUnit(x * radius), centre.y + toUnit(y * radius)};
  };
  geometry::Path path;
  path.moveTo(at(1, 0));
  path.curveTo(at(1, k), at(k, 1), at(0, 1));
  path.curveTo(at(-k, 1), at(-1, k), at(-1, 0));
  path.curveTo(at(-1, -k), at(-k, -1), at(0, -1));
  path.curveTo(at(k, -1), at(1, -k), at(1, 0));
  path.close();
  return std::make_shared<const geometry::Path>(std::move(path));
}

/// The text of each line, frame after frame.
inline std::vector<std::string> linesOf(const Layout& layout) {
  std::vector<std::string> lines;
  for (int frame = 0; frame < int(layout.frames().size()); ++frame) {
    for (const Line& line : layout.lines(frame)) lines.push_back(layout.story()->text(line.range));
  }
  return lines;
}

/// Changes one thing in a stretch of a story.
template <class Change>
std::shared_ptr<const Story> with(const std::shared_ptr<const Story>& story, Range range,
                                  Fields set, const Change& change) {
  TXT_SetAttributes attributes;
  attributes.character = noto();
  change(attributes);
  attributes.set = set;
  return story->apply(range, attributes).story;
}

}  // namespace text
