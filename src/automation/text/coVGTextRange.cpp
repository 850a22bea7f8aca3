/*
 * Moves and compares ranges of text, each a begin and an end within one story. The setters for
 * start, end and length all lead to setRange(), which puts the limits in order before moveTo()
 * stores them. Other methods read the current range, compute a new one and either move this object
 * or hand out another. Ranges are compared only if they share the same stream object.
 */
#include "module/automation/text/coVGTextRange.h"

#include <algorithm>

#include "module/automation/curves/CurvePart.h"
#include "names/texts/macro-text.h"

using text::Range;

namespace {

constexpr int endOfText = -1;
constexpr int farthest = text::Story::mostCharacters;

}  // namespace

void coVGTextRange::setRange(int start, int end) {
  // The start is held within the text, while a negative end becomes the farthest place possible.
  // An end before the start gives an empty range: 8 and 3 become 8 and 8.
  start = std::min(std::max(start, 0), story()->length());
  if (end < 0) end = farthest;
  moveTo({start, std::max(start, end)});
}
void coVGTextRange::setStart(int start) {
  needWithin("Start", start, 0, farthest);
  setRange(start, end());
}
void coVGTextRange::setEnd(int end) {
  needWithin("End", end, endOfText, farthest);
  setRange(start(), end);
}
void coVGTextRange::setLength(int length) {
  needWithin("Length", length, 0, farthest);
  const int begin = start();
  // Limiting the length to what remains before the farthest place keeps the sum from overflowing.
  setRange(begin, begin + std::min(length, farthest - begin));
}

ComPtr<coVGTextRange> coVGTextRange::partOf(int start, int end) const {
  const Range own = range();
  start = std::clamp(start, 0, own.length());
  // Places count from the beginning of this range, and the result cannot leave it. Within 10 to
  // 30, partOf(5, -1) gives 15 to 30 and partOf(5, 50) the same. Only -1 means the end; -2 is
  // raised to the start and gives an empty part.
  end = end == endOfText ? own.length() : std::clamp(end, start, own.length());
  return part({own.begin + start, own.begin + end});
}
void coVGTextRange::collapse(bool toEnd) {
  const Range own = range();
  moveTo(toEnd ? Range{own.end, own.end} : Range{own.begin, own.begin});
}

void coVGTextRange::combine(ComPtr<coVGTextRange> other) {
  if (!other) return;
  if (&other->stream() != &stream()) com::fail(E_INVALIDARG, texts::macroTextOther);
  const Range own = range(), added = other->range();
  // The result also covers what lies between the two: 2 to 5 and 9 to 12 become 2 to 12.
  moveTo({std::min(own.begin, added.begin), std::max(own.end, added.end)});
}
bool coVGTextRange::isIn(ComPtr<coVGTextRange> other) const {
  if (!other || &other->stream() != &stream()) return false;
  const Range own = range(), around = other->range();
  // Equal limits count as inside, so a range is in itself.
  return around.begin <= own.begin && around.end >= own.end;
}
bool coVGTextRange::isSame(ComPtr<coVGTextRange> other) const {
  return other && &other->stream() == &stream() && other->range() == range();
}

std::vector<com::Row> coVGTextRange::placeRows() {
  using R = coVGTextRange;
  return {com::property("Start", &R::start, &R::setStart),
          com::property("End", &R::end, &R::setEnd),
          com::property("Length", &R::length, &R::setLength),
          com::property("IsEmpty", &R::isEmpty),
          question("Duplicate", &R::duplicate),
          question("SetRange", &R::setRange, "Start, End"),
          question("Range", &R::partOf, "Start, End"),
          question("Collapse", &R::collapse, "ToEnd=False"),
          question("Combine", &R::combine, "TextRange"),
          question("InRange", &R::isIn, "TextRange"),
          question("IsSame", &R::isSame, "TextRange")};
}

const com::Class& coVGTextRange::type() {
  static const com::Class type(
      "TextRange", joined({placeRows(), wordRows(), letterRows(), paragraphRows(), partRows()}));
  return type;
}
