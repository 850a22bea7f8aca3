// Letters of a text that look as a search asks for.
#pragma once

#include "document/Node.h"
#include "module/finding/CFindInfo.h"
#include "text/Story.h"

namespace finding {

bool hasWords(const std::string& text, const std::string& wanted, bool matchesCase);

/// Whether some letters of the frame have all of it, and say the words if any are asked for.
bool hasLetters(const LetterTest& test, const document::Node& text);

/// Text on a curve has a place on it instead.
text::Alignment alignmentOf(const document::Node& text, const text::Paragraph& paragraph);

/// Whether a format is that of the test; the size is compared as it is seen under a transformation.
bool suits(const LetterTest& test, const text::CharacterFormat& letters,
           const Matrix& transformation);

}  // namespace finding
