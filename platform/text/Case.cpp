#include "text/Case.h"

#include <unicode/uchar.h>
#include <unicode/ustring.h>

#include "text/Breaks.h"

namespace text {

namespace {

using Convert = int32_t (*)(UChar*, int32_t, const UChar*, int32_t, const char*, UErrorCode*);

int32_t toTitle(UChar* to, int32_t room, const UChar* from, int32_t length, const char* language,
                UErrorCode* error) {
  return u_strToTitle(to, room, from, length, nullptr, language, error);
}

std::u32string converted(char32_t letter, Convert convert, const std::string& language) {
  UChar from[2];
  int32_t length = 0;
  U16_APPEND_UNSAFE(from, length, UChar32(letter));
  UChar to[8];
  UErrorCode error = U_ZERO_ERROR;
  const int32_t made = convert(to, 8, from, length, language.c_str(), &error);
  if (U_FAILURE(error) || made > 8) return {letter};
  std::u32string letters;
  for (int32_t i = 0; i < made;) {
    UChar32 c = 0;
    U16_NEXT(to, i, made, c);
    letters += char32_t(c);
  }
  return letters;
}

/// Marks the first letter behind each start.
std::vector<bool> firstLetters(std::u32string_view text, const std::vector<int>& starts) {
  std::vector<bool> isFirst(text.size(), false);
  for (std::size_t i = 0; i < starts.size(); ++i) {
    const int end = i + 1 < starts.size() ? starts[i + 1] : int(text.size());
    for (int offset = starts[i]; offset < end; ++offset) {
      if (!u_isalpha(UChar32(text[offset]))) continue;
      isFirst[offset] = true;
      break;
    }
  }
  return isFirst;
}

/// A sigma is written otherwise where its word ends.
bool isFinalSigma(std::u32string_view text, int offset) {
  const auto isLetterAt = [&](int i) {
    return i >= 0 && i < int(text.size()) && u_isalpha(UChar32(text[i]));
  };
  return text[offset] == U'\u03A3' && isLetterAt(offset - 1) && !isLetterAt(offset + 1);
}

/// A part of a paragraph, which stands at an offset of the whole.
std::shared_ptr<const Paragraph> recased(const Paragraph& part, std::u32string_view whole,
                                         int offset, Case wanted) {
  const std::string& language = part.runs.front().format->language;
  std::vector<bool> isFirst(whole.size(), false);
  if (wanted == Case::sentences) isFirst = firstLetters(whole, sentencesOf(whole, language));
  if (wanted == Case::words) isFirst = firstLetters(whole, wordsOf(whole, language));

  Paragraph made;
  made.format = part.format;
  int done = 0;
  for (const Run& run : part.runs) {
    for (; done < run.end; ++done) {
      const char32_t letter = part.characters[done];
      const int at = offset + done;
      const bool isLower = wanted == Case::lower ||
                           (wanted == Case::swapped && u_isupper(UChar32(letter))) ||
                           ((wanted == Case::sentences || wanted == Case::words) && !isFirst[at]);
      if (isLower && isFinalSigma(whole, at)) {
        made.characters += U'\u03C2';
      } else {
        const Convert convert = isLower ? u_strToLower : isFirst[at] ? toTitle : u_strToUpper;
        made.characters += converted(letter, convert, run.format->language);
      }
    }
    made.runs.push_back({made.length(), run.format});
  }
  return std::make_shared<const Paragraph>(std::move(made));
}

}  // namespace

Edit changeCase(const Story& story, Range range, Case wanted) {
  range = story.clamped(range);
  Fragment part = story.copy(range);
  Place at = story.place(range.begin);
  for (auto& paragraph : part.paragraphs) {
    paragraph = recased(*paragraph, story.paragraph(at.paragraph).characters, at.offset, wanted);
    at = {at.paragraph + 1, 0};
  }
  return story.replace(range, part);
}

}  // namespace text
