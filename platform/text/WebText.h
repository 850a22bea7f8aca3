// What text can be that stays text on a web page.
#pragma once

#include "text/Story.h"

/// Leaves out of a change what web pages can't show; alignments and lines that they lack become the
/// nearest that they have.
void keepWebAttributes(const TXT_SetAttributes& change, TXT_SetAttributes& webChange);

namespace text {

/// The same words with nothing that web pages can't show.
Edit forWeb(const Story& story);

}  // namespace text
