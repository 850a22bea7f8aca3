// How much text one line can take.
#pragma once

#include <vector>

#include "text/Shaping.h"

namespace text {

/// The room that a tab takes in its line.
struct TabRoom {
  int offset = 0;
  double width = 0;
  /// Of the stop that it leads to.
  bool hasLeader = false;
};

struct LineRoom {
  double width = 0;
  /// From the paragraph's edge to the start of the line: tab stops count from the edge.
  double start = 0;
  /// As far from there begin the lines behind the first one.
  double left = 0;
  /// Words longer than this fit nowhere and are cut.
  double widest = 0;
};

/// The characters of a line. Nothing fits where `end` is the begin.
struct LineContent {
  int end = 0;
  int visibleEnd = 0;  ///< without the blanks at its end
  double width = 0;    ///< of what is visible
  bool hasHyphen = false;
  std::vector<TabRoom> tabs;
  /// The line shaped by itself, where it looks different from a part of the paragraph.
  std::shared_ptr<const Shaped> own;
};

LineContent lineFrom(int begin, const LineRoom& room, Shaping& shaping, const Paragraph& paragraph);

/// Reads the measures of characters, shaping them when it gets there.
class Measures {
 public:
  explicit Measures(Shaping& shaping) : shaping_(shaping) {}

  const CharacterMeasure& operator[](int offset) {
    if (offset < begin_ || offset >= end_) seek(offset);
    return piece_->characters[offset - begin_];
  }

 private:
  void seek(int offset);

  Shaping& shaping_;
  const Piece* piece_ = nullptr;
  int begin_ = 0;
  int end_ = 0;
};

/// The run of a shaped text that shows a character.
const GlyphRun& runAt(const Shaped& shaped, int offset);

}  // namespace text
