#include "module/writing/AutoCorrect.h"

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "base/Text.h"
#include "document/preferences/WPrefsApp.h"
#include "module/writing/Replacements.h"
#include "tools/base/Creation.h"

namespace {

constexpr std::u32string_view blanks = U" \t\u00A0\n\u2028";
constexpr std::u32string_view marks = U".,;:!?)]}";
constexpr std::u32string_view openers = U"([{<-–—/„“‚‘«‹";

bool isIn(std::u32string_view all, char32_t c) {
  return all.find(c) != std::u32string_view::npos;
}

bool isCapital(char32_t c) {
  const std::string letter = toUtf8(std::u32string_view(&c, 1));
  return toLower(letter) != letter;
}
bool isSmall(char32_t c) {
  const std::string letter = toUtf8(std::u32string_view(&c, 1));
  return toUpper(letter) != letter;
}
char32_t changed(char32_t c, std::string (*how)(std::string_view)) {
  const std::u32string letter = toUtf32(how(toUtf8(std::u32string_view(&c, 1))));
  return letter.size() == 1 ? letter[0] : c;
}

struct Quotes {
  const char* languages;
  /// Opening and closing ones, double and single.
  std::u32string_view signs;
};
constexpr Quotes quotes[] = {{"de cs sk sl hr bg is lt et", U"„“‚‘"},
                             {"pl hu ro", U"„”‚’"},
                             {"fr ru uk es it pt el", U"«»‹›"},
                             {"sv fi", U"””’’"},
                             {"da", U"»«›‹"}};

char32_t quoteFor(const std::string& language, bool isDouble, bool opens) {
  std::u32string_view signs = U"“”‘’";
  const std::string_view start = std::string_view(language).substr(0, 2);
  for (const Quotes& each : quotes) {
    if (start.size() == 2 && std::string_view(each.languages).find(start) != std::string::npos)
      signs = each.signs;
  }
  // Between letters it is an apostrophe, whatever the language.
  if (!isDouble && !opens) return U'’';
  return signs[(isDouble ? 0 : 2) + (opens ? 0 : 1)];
}

/// Whether a word there begins a paragraph, or follows the end of a sentence.
bool beginsSentence(std::u32string_view text, int begin) {
  int before = begin;
  while (before > 0 && isIn(blanks, text[std::size_t(before - 1)])) --before;
  return before == 0 || (before < begin && isIn(U".!?", text[std::size_t(before - 1)]));
}

}  // namespace

TypingCorrection correctionAt(const text::Story& story, int position, char32_t typed) {
  const WPrefsApp& preferences = tools::preferences();
  text::Place place = story.place(position);
  // Enter has begun a new paragraph: the word stands at the end of the one before.
  const bool isEnter = typed == U'\n' && place.offset == 0 && place.paragraph > 0;
  if (isEnter) place = {place.paragraph - 1, story.paragraph(place.paragraph - 1).length() + 1};
  const text::Paragraph& paragraph = story.paragraph(place.paragraph);
  const std::u32string_view text = paragraph.characters;
  const int start = story.position({place.paragraph, 0});
  const int end = place.offset - 1;
  if (end < 0) return {};

  if (typed == U'"' || typed == U'\'') {
    if (!preferences.GetTypographicQuotes()) return {};
    const bool opens = end == 0 || isIn(blanks, text[std::size_t(end - 1)]) ||
                       isIn(openers, text[std::size_t(end - 1)]);
    const char32_t sign = quoteFor(paragraph.formatAt(end)->language, typed == U'"', opens);
    return {{position - 1, position}, toUtf8(std::u32string_view(&sign, 1))};
  }
  const bool isMark = isIn(marks, typed);
  if (!isIn(blanks, typed) && !isMark) return {};
  int begin = end;
  while (begin > 0 && !isIn(blanks, text[std::size_t(begin - 1)])) --begin;
  if (begin == end) return {};
  const std::u32string_view word = text.substr(std::size_t(begin), std::size_t(end - begin));
  const text::Range range{start + begin, start + end};
  if (preferences.GetReplaceWhileTyping()) {
    // "(c" is not finished by its bracket, nor ".." by a third dot.
    const auto found = isMark ? replacements().end() : replacements().find(toUtf8(word));
    if (found != replacements().end()) return {range, found->second};
    const bool isPlain =
        std::ranges::none_of(word, [](char32_t c) { return !isCapital(c) && !isSmall(c); });
    const auto plain = isMark && isPlain ? replacements().find(toUtf8(word)) : replacements().end();
    if (plain != replacements().end()) return {range, plain->second};
  }

  // Codes of parts, addresses and units stay as they are.
  const bool isWord =
      std::ranges::all_of(word, [](char32_t c) { return isCapital(c) || isSmall(c); });
  if (!isWord) return {};
  std::u32string corrected(word);
  const bool hasTwoCapitals = word.size() > 2 && isCapital(word[0]) && isCapital(word[1]) &&
                              std::ranges::all_of(word.substr(2), &isSmall);
  if (preferences.GetCorrectTwoCapitals() && hasTwoCapitals)
    corrected[1] = changed(word[1], &toLower);
  if (preferences.GetCapitaliseSentences() && beginsSentence(text, begin))
    corrected[0] = changed(word[0], &toUpper);
  return corrected == word ? TypingCorrection() : TypingCorrection{range, toUtf8(corrected)};
}

void correctTyping() {
  static const Subscription typed = onscreenTextTyped().listen([](char32_t character) {
    OnscreenText* const edited = OnscreenText::current();
    if (!edited || !edited->stream().GetComposition().isEmpty()) return;
    const int position = edited->stream().caret().position;
    const int length = edited->stream().story()->length();
    const TypingCorrection correction =
        correctionAt(*edited->stream().story(), position, character);
    if (correction.range.isEmpty()) return;
    edited->change([&](TEXT& text) {
      text.Select(correction.range);
      const bool isDone = text.ReplaceSelection(correction.words);
      const int now = position + text.story()->length() - length;
      text.Select({now, now});
      return isDone;
    });
  });
}
