// Other words in a text, wherever they come from.
#pragma once

#include <memory>
#include <string>

#include "base/Event.h"
#include "document/WNodeHandle.h"
#include "text/Story.h"

/// Whether a text is a clone that says what another one of these says, and goes along with that.
bool isSaidByOther(WNodeHandle text, const document::Nodes& texts);

/// Gives a text other words. A free text without letters would be nothing that anybody sees: it
/// goes, and with it the clones that say the same.
Result logOtherWords(WNodeHandle text, const std::shared_ptr<const text::Story>& story);

/// Words that were replaced in all texts of a drawing, wherever they stood. Whoever wants to do it
/// again hears of it after the step.
struct ReplacedWords {
  std::string wanted, words;
  bool matchesCase = false;
};
Event<const ReplacedWords&>& wordsReplaced();
