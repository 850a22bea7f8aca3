// A story of 100,000 characters and 50 linked frames for it, every tenth a circle. Uses the fonts
// of the package fonts-noto-core.
#pragma once

#include "text/Layout.h"

namespace text {

constexpr int longLength = 100000;

inline std::shared_ptr<const Story> longStory(int charactersInParagraph) {
  constexpr std::string_view words =
      "Remove the four screws from the cover, lift it off towards the front and turn the shaft by "
      "hand until the mark on the wheel stands opposite the notch. Then fasten the bracket again. ";
  std::string text;
  int inParagraph = 0;
  for (int i = 0; int(text.size()) < longLength; ++i) {
    text += words[i % words.size()];
    if (++inParagraph >= charactersInParagraph && text.back() == ' ') {
      text.back() = '\n';
      inParagraph = 0;
    }
  }
  CharacterFormat format;
  for (Type& type : format.types) type.family = "Noto Sans";
  return Story::of(text, format);
}

inline std::vector<Frame> linkedFrames() {
  constexpr int size = 1800000;
  auto circle = std::make_shared<geometry::Path>();
  const auto at = [](double x, double y) {
    return Point{toUnit(size * (1 + x) / 2), toUnit(size * (y - 1) / 2)};
  };
  constexpr double k = 0.5523;
  circle->moveTo(at(1, 0));
  circle->curveTo(at(1, k), at(k, 1), at(0, 1));
  circle->curveTo(at(-k, 1), at(-1, k), at(-1, 0));
  circle->curveTo(at(-1, -k), at(-k, -1), at(0, -1));
  circle->curveTo(at(k, -1), at(1, -k), at(1, 0));
  circle->close();

  std::vector<Frame> frames(50);
  for (int i = 0; i < int(frames.size()); ++i) {
    frames[i].kind = i % 10 == 9 ? Frame::Kind::shape : Frame::Kind::box;
    frames[i].width = frames[i].height = size;
    if (i % 10 == 9) frames[i].path = circle;
  }
  return frames;
}

}  // namespace text
