// A stretch of a story as a story of its own.
#pragma once

#include <vector>

#include "text/Story.h"

namespace text {

class Layout;

/// The letters behind which a frame divides words.
std::vector<int> hyphensIn(const Layout& layout, int frame);

/// What is left of a paragraph, at a position of the story, begins none: it has no bullet, no drop
/// cap and no first line of its own.
std::shared_ptr<const Story> withoutBeginning(const Story& story, int position);

/// What goes on elsewhere, behind the paragraph at a position of the story: its last line is as
/// full as the others.
std::shared_ptr<const Story> withoutEnd(const Story& story, int position);

/// The bullet of a paragraph stands among its letters too, with a tab behind it.
std::shared_ptr<const Story> withWrittenBullet(const Story& story, int paragraph);

/// It is written in the same direction, and its lines may break at the same characters.
std::shared_ptr<const Story> excerpt(const Story& story, Range range);

}  // namespace text
