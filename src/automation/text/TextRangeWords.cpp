// What a stretch of text says, and how that is changed.
#include <algorithm>

#include "application/text/OnscreenText.h"
#include "application/text/TextClipboard.h"
#include "document/Looks.h"
#include "document/ZAdadTransDoc.h"
#include "module/automation/curves/CurvePart.h"
#include "module/automation/text/coVGTextRange.h"
#include "module/docview/WVGDoc.h"
#include "text/Plain.h"

using text::Range;

namespace {

constexpr char paragraphEnd = '\r', lineEnd = '\v';

/// Of the two signs that end a line elsewhere, one is enough.
std::string withoutLineFeeds(std::string words) {
  // Turns "\r\n" into "\r", the sign that text() puts between paragraphs.
  std::erase(words, '\n');
  return words;
}

}  // namespace

// Walks the paragraphs from the one that holds the beginning to the one that holds the end, cuts
// the outer two to the range and writes out breaks as control signs.
std::string coVGTextRange::text() const {
  const auto story = this->story();
  const Range range = this->range();
  const text::Place begin = story->place(range.begin), end = story->place(range.end);
  const char within = isFramed() ? lineEnd : paragraphEnd;
  std::string words;
  for (int i = begin.paragraph; i <= end.paragraph; ++i) {
    std::u32string_view letters = story->paragraph(i).characters;
    // The end is cut before the beginning, since both offsets count from the start of the
    // paragraph. In "abcdefg" with offsets 2 and 5, "abcde" becomes "cde"; the other way round the
    // end would fall two letters too late.
    if (i == end.paragraph) letters = letters.substr(0, std::size_t(end.offset));
    if (i == begin.paragraph) {
      letters.remove_prefix(std::size_t(begin.offset));
    } else {
      // Stands before each paragraph but the first, so three paragraphs have two signs between
      // them and none at the end.
      words += paragraphEnd;
    }
    for (;;) {
      // A line separator and a form feed are both written as the sign chosen above. When none is
      // left, the rest of the letters is appended and the loop ends.
      const std::size_t line = letters.find_first_of(U"\u2028\f");
      text::appendPlain(words, letters.substr(0, line));
      if (line == std::u32string_view::npos) break;
      words += within;
      letters.remove_prefix(line + 1);
    }
  }
  return words;
}

void coVGTextRange::setText(const std::string& words) {
  replaceWords([&](TEXT& text) { return text.ReplaceSelection(withoutLineFeeds(words)); });
}

// Replaces what stands at the place with the words, sets language and font if given, and returns a
// range for the new words. The caller's own range is left for insertBefore, insertAfter and
// replace to move.
coVGTextRange::Inserted coVGTextRange::insert(Range place, const std::string& words, int language,
                                              int characterSet, const std::string& font) const {
  constexpr int lastSet = 0xFF;
  needWithin("CharSet", characterSet, -2, lastSet);
  const Inserted added = part(place);
  added->leaveStory();
  TXT_SetAttributes look = added->attributes();
  text::Fields fields;
  // Gathers the fields across both calls, so that a font set after a language does not lose the
  // language.
  const auto choose = [&](const auto& attribute, const auto& value) {
    attribute.put(look, value, units());
    fields = fields | look.set;
  };
  if (language != 0) choose(look::language, language);
  if (!font.empty()) choose(look::font, font);
  look.set = fields;
  added->replaceWords([&](TEXT& text) {
    text.BeginChange();
    bool isDone = text.ReplaceSelection(withoutLineFeeds(words));
    // Without a language or font, fields stays empty and the words get no further formatting.
    if (isDone && !fields.isEmpty()) {
      // The caret stands behind the new words now. Its position is used rather than the length of
      // words, which may still count line feeds that were dropped.
      const int end = text.caret().position;
      text.Select({place.begin, end});
      isDone = text.ApplyAttributes(look);
      text.Select({end, end});
    }
    // Reached after a failure too, as isDone carries the result instead of an early return.
    // BeginChange needs its counterpart.
    text.EndChange();
    return isDone;
  });
  return added;
}

coVGTextRange::Inserted coVGTextRange::insertBefore(const std::string& words, int language,
                                                    int characterSet, const std::string& font) {
  // Taken before the insertion, as the new bounds are counted from the old ones: {4, 9} with three
  // letters added becomes {4, 12}, which takes in the new words.
  const Range own = range();
  const Inserted added = insert({own.begin, own.begin}, words, language, characterSet, font);
  moveTo({own.begin, own.end + added->length()});
  return added;
}
coVGTextRange::Inserted coVGTextRange::insertAfter(const std::string& words, int language,
                                                   int characterSet, const std::string& font) {
  const Range own = range();
  const Inserted added = insert({own.end, own.end}, words, language, characterSet, font);
  moveTo({own.begin, own.end + added->length()});
  return added;
}
coVGTextRange::Inserted coVGTextRange::replace(const std::string& words, int language,
                                               int characterSet, const std::string& font) {
  // The range then covers just the new words, whatever its length was before.
  const Inserted added = insert(range(), words, language, characterSet, font);
  moveTo(added->range());
  return added;
}

void coVGTextRange::remove() {
  if (!isEmpty()) replaceWords([](TEXT& text) { return text.DeleteSelection(); });
}

void coVGTextRange::select() const {
  OnscreenText* const edited = editor();
  // There is a selection to set only while the text is open in an editor.
  if (!edited) return;
  edited->settle();
  edited->stream().Select(range());
  edited->refresh();
}

void coVGTextRange::copy() const {
  if (!isEmpty()) copyText(document::seenWords(data(), range()));
}
coVGTextRange::Inserted coVGTextRange::paste() {
  // Asked before anything is replaced, so without text on the clipboard the present words stay and
  // the result is null.
  if (!isTextOnClipboard()) return nullptr;
  replaceWords([](TEXT& text) { return pasteText(text, TXTFormatAmt::all); });
  return duplicate();
}

void coVGTextRange::changeCase(int mode) {
  // Checked for an empty range as well, and before the number is turned into a text::Case.
  needWithin("Mode", mode, 0, int(text::Case::swapped));
  if (!isEmpty()) replaceWords([mode](TEXT& text) { return text.ChangeCase(text::Case(mode)); });
}

std::vector<com::Row> coVGTextRange::wordRows() {
  using R = coVGTextRange;
  using com::method;
  // A language of 0 and an empty font are what insert() takes as not given. The names with Unicode
  // lead to the same methods as those without.
  constexpr auto added = "Text, LanguageID=0, CharSet=-1, Font=\"\"";
  return {com::property("Text", &R::text, &R::setText, "", com::isDefault),
          com::property("UnicodeText", &R::text, &R::setText),
          method("InsertBefore", &R::insertBefore, added),
          method("InsertBeforeUnicode", &R::insertBefore, added),
          method("InsertAfter", &R::insertAfter, added),
          method("InsertAfterUnicode", &R::insertAfter, added),
          method("Replace", &R::replace, added),
          method("ReplaceUnicode", &R::replace, added),
          method("Delete", &R::remove),
          question("Select", &R::select),
          question("Copy", &R::copy),
          method("Paste", &R::paste),
          method("ChangeCase", &R::changeCase, "Mode")};
}
