// What a layout consists of. Only Layout itself looks in here.
#pragma once

#include <limits>
#include <map>
#include <mutex>
#include <vector>

#include "text/Layout.h"
#include "text/Letters.h"

namespace text {

/// A line where it finally stands.
struct StandingLine {
  const LaidParagraph* paragraph = nullptr;
  const LaidLine* line = nullptr;
  int start = 0;     ///< position of the paragraph's first character
  double depth = 0;  ///< of the baseline

  Range range() const { return {start + line->begin, start + line->visibleEnd}; }
};

struct Layout::Parts {
  std::shared_ptr<const Story> story;
  std::vector<Frame> frames;
  std::shared_ptr<const std::vector<Area>> areas;
  static constexpr int noFrame = std::numeric_limits<int>::max();
  /// The first one with lines that were laid lower than the areas say.
  int loweredFrame = noFrame;
  fonts::Library* library = nullptr;
  /// As many as the frames have room for; the last may be there in part, or without a line.
  Sequence<LaidParagraph> laid;

  /// By frame, once they have been asked for.
  mutable std::map<int, Rect> inkBoxes;
  mutable std::mutex inkMutex;

  void lay(const Parts* old);

  /// All lines of a frame in reading order; bullets and drop caps come before the first line.
  std::vector<StandingLine> lines(int frame) const;
  /// The line on which a caret stands; none where the text is not shown.
  std::optional<StandingLine> lineOf(Caret caret) const;
  const Area& area(const StandingLine& line) const { return (*areas)[line.line->frame]; }

 private:
  /// Moves the lines for the vertical alignment of their frame.
  void settle(std::vector<StandingLine>& lines, int frame) const;
  /// The same where lines have other room further down, as in a diamond or beside a picture: those
  /// of columns that don't run full are laid anew there.
  void lower(const ShapingRules& rules);
  void lower(const Pen& column, std::vector<Area>& lowered, const ShapingRules& rules);
};

}  // namespace text
