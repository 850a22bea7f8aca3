/*
 * Moves artistic text back after its first paragraph got another alignment or direction; the draft
 * must hold the new state already, and the node passed in the one before.
 */
#include "document/TextPlace.h"

#include <algorithm>

#include "document/TextFrames.h"
#include "text/Layout.h"

namespace document {

namespace {

/// Where the longest line begins.
RealPoint startOf(const std::vector<text::Line>& lines) {
  return std::ranges::max(lines, {},
                          [](const text::Line& line) { return length(line.end - line.start); })
      .start;
}

}  // namespace

void stayInPlace(Draft& draft, const Node& before) {
  const Node& text = *draft.find(before.id);
  if (frameOf(text).kind != text::Frame::Kind::free) return;
  const text::ParagraphFormat& was = *before.details->story->paragraph(0).format;
  const text::ParagraphFormat& is = *text.details->story->paragraph(0).format;
  if (was.alignment == is.alignment && was.isRightToLeft == is.isRightToLeft) return;
  const auto old = before.details->layout->lines(0), now = text.details->layout->lines(0);
  if (old.empty() || now.empty()) return;
  // The longest line decides. If it is 400 long and began at 0, it begins at -200 once centred, so
  // the text moves by 200 along its own lines. Without any line there would be nothing to compare,
  // hence the return above.
  const Point way = rounded(before.transformation.mapVector(startOf(old) - startOf(now)));
  if (way != Point()) draft.shift(before.id, way.x, way.y);
}

}  // namespace document
