#include "module/finding/LetterSearch.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "document/TextFrames.h"
#include "fonts/CFM.h"
#include "module/finding/ObjectTest.h"
#include "module/selection/NodeTests.h"
#include "module/selection/text/Placements.h"
#include "text/Search.h"
#include "text/Sizes.h"

namespace finding {

namespace {

/// A text that names no font is set in the usual one.
std::string familyOf(const text::Type& type) {
  if (!type.family.empty()) return type.family;
  const auto usual = faceNumbered(defaultFontNumber());
  return usual ? usual->name : "";
}

bool asksLook(const LetterTest& test) {
  return test.family.isOn || test.size.isOn || test.style.isOn || test.alignment.isOn ||
         test.underline.isOn || test.strikeout.isOn || test.overline.isOn || test.capitals.isOn ||
         test.elevation.isOn;
}

/// Whether all letters of the range look so, or one of them.
bool isSet(const LetterTest& test, const document::Node& node, text::Range range, bool all) {
  bool found = all;
  eachStretch(*node.details->story, range,
              [&](text::Range letters, const text::CharacterFormat& format,
                  const text::Paragraph& paragraph) {
                if (letters.isEmpty() || found != all) return;
                const bool isAligned =
                    !test.alignment.isOn || alignmentOf(node, paragraph) == test.alignment.value;
                found = isAligned && suits(test, format, node.transformation);
              });
  return found;
}

}  // namespace

bool hasWords(const std::string& text, const std::string& wanted, bool matchesCase) {
  return text::find(*text::Story::of(text), wanted, 0, matchesCase).has_value();
}

text::Alignment alignmentOf(const document::Node& text, const text::Paragraph& paragraph) {
  return selection::isFittedText(text) ? MapFitTextPlacementToJustify(document::frameOf(text))
                                       : paragraph.format->alignment;
}

bool suits(const LetterTest& test, const text::CharacterFormat& letters,
           const Matrix& transformation) {
  return suits(test, letters.type(text::scriptGroup(letters.language)), transformation);
}

bool suits(const LetterTest& test, const text::Type& type, const Matrix& transformation) {
  const auto hasSize = [&] {
    // What lists of sizes show as the same.
    const std::int32_t tolerance = text::fromPoints(0.05);
    const std::int32_t size = sizeUnder(transformation, type.size, true);
    return std::abs(size - test.size.value) <= tolerance;
  };
  return (!test.family.isOn || equalsIgnoringCase(familyOf(type), test.family.value)) &&
         (!test.size.isOn || hasSize()) && holds(test.style, type.style) &&
         holds(test.underline, type.underline) && holds(test.strikeout, type.strikeout) &&
         holds(test.overline, type.overline) && holds(test.capitals, type.capitals) &&
         holds(test.elevation, type.elevation);
}

bool hasLetters(const LetterTest& test, const document::Node& node) {
  if (!document::isText(node)) return false;
  const text::Story& story = *node.details->story;
  const text::Range range = document::rangeOfFrame(node);
  const bool asksWords = test.words.isOn && !test.words.value.empty();
  const bool asksLook = finding::asksLook(test);
  if (!asksWords) return !asksLook || isSet(test, node, range, false);
  for (int from = range.begin;;) {
    const auto place = text::find(story, test.words.value, from, test.matchesCase);
    // What goes on in the next frame is found in the one where it begins.
    if (!place || place->begin >= range.end) return false;
    if (!asksLook || isSet(test, node, *place, true)) return true;
    from = place->begin + 1;
  }
}

}  // namespace finding
