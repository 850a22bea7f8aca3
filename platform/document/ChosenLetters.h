// Letters of a text that are chosen one by one, by their nodes. What changes the look of the
// selected text changes theirs alone.
#pragma once

#include <vector>

#include "document/Node.h"
#include "document/WNodeHandle.h"
#include "text/Story.h"

class ChosenLetters {
 public:
  /// In place of those that were chosen in that text before. Ascending, and apart.
  static void choose(WNodeHandle text, std::vector<text::Range> letters);

  /// Empty where none of that text are chosen, or all of them are: then the object is meant.
  static const std::vector<text::Range>& of(const ZAdadTransDoc& document, document::NodeId text);
};
