/*
 * Turns text from outside into paragraphs of code points, and the characters of a story back into
 * UTF-8.
 */
#include "text/Plain.h"

#include <unicode/utf8.h>

#include "text/Story.h"

namespace text {

namespace {

// The mask drops the plane and the lowest bit, so that the last two codes of each Unicode plane
// are refused, U+1FFFF as well as U+FFFE. A byte order mark goes too, wherever it stands.
bool isCharacter(UChar32 c) {
  const bool isControl = c < 0x20 || (c >= 0x7F && c < 0xA0);
  const bool isNoCharacter = (c & 0xFFFE) == 0xFFFE || (c >= 0xFDD0 && c <= 0xFDEF);
  return (c == '\t' || !isControl) && !isNoCharacter && c != 0xFEFF;
}

}  // namespace

std::vector<std::u32string> cleaned(std::string_view text, bool oneParagraph) {
  std::vector<std::u32string> paragraphs(1);
  paragraphs[0].reserve(text.size() < 1000 ? text.size() : 0);
  const auto length = static_cast<std::int64_t>(text.size());
  const char* const bytes = text.data();
  for (std::int64_t i = 0; i < length;) {
    UChar32 c = 0;
    U8_NEXT_OR_FFFD(bytes, i, length, c);
    // A carriage return takes the line feed behind it along; otherwise such a pair would leave an
    // empty paragraph between two lines.
    if (c == '\r' && i < length && bytes[i] == '\n') ++i;
    if (c == '\r' || c == '\n' || c == 0x85 || c == 0x2029) {
      if (oneParagraph) {
        paragraphs.back() += lineBreak;
      } else {
        paragraphs.emplace_back();
      }
    } else if (c == '\v') {
      paragraphs.back() += lineBreak;
    } else if (c == '\f' || isCharacter(c)) {
      paragraphs.back() += char32_t(c);
    }
  }
  return paragraphs;
}

void appendPlain(std::string& text, std::u32string_view characters) {
  for (char32_t c : characters) {
    if (c == lineBreak || c == columnBreak) c = U'\n';
    char bytes[U8_MAX_LENGTH];
    int length = 0;
    U8_APPEND_UNSAFE(bytes, length, UChar32(c));
    text.append(bytes, length);
  }
}

}  // namespace text
