// Corrects what has just been typed, as the user has chosen in the options. Undo takes back the
// correction alone.
#pragma once

#include <string>

#include "text/Story.h"

struct TypingCorrection {
  /// Replaced by `words`; empty when there is nothing to correct.
  text::Range range;
  std::string words;
};

/// `position` is that of the caret, behind the character that was typed.
TypingCorrection correctionAt(const text::Story& story, int position, char32_t typed);

void correctTyping();
void registerAutoCorrectPage();
