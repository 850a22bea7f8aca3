// Letters of a text that are chosen one by one, by their nodes. What changes the look of the
// selected text changes theirs alone.
#pragma once

#include <vector>

#include "document/Node.h"
#include "document/WNodeHandle.h"
#include "text/Story.h"

class ChosenLetters {
 public:
  /// Of one text in the whole program: the next one takes its place. Ascending, and apart.
  static void choose(WNodeHandle text, std::vector<text::Range> letters);
  static void clear();

  /// Empty where none of that text are chosen, or all of them are: then the object is meant.
  static const std::vector<text::Range>& of(const ZAdadTransDoc& document, document::NodeId text);
};
