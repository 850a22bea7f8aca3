/*
 * Scales and converts the spacing stored in paragraph formats, without shaping any text. One path
 * multiplies chosen spacings of a whole story by a factor, each in the unit its paragraph already
 * uses. The other re-expresses line and paragraph spacing in another unit, measuring each
 * paragraph by the type at its start. Both leave the given story as it is and hand back their
 * result.
 */
#include "text/Spacing.h"

#include <algorithm>
#include <cmath>

#include "text/Shaping.h"

namespace text {

namespace {

/// Letters are on average so many times as wide as a space.
constexpr double usualLetter = 2;
constexpr double widest = 20;

Millionths millionths(double value) {
  return Millionths(std::lround(std::clamp(value, -widest, widest) * whole));
}

}  // namespace

Edit spread(const Story& story, Spread what, double factor) {
  // An infinite or NaN factor counts as 1, which scales nothing.
  if (!std::isfinite(factor)) factor = 1;
  const bool letters = what == Spread::letters || what == Spread::lettersAndWords;
  const bool words = what == Spread::words || what == Spread::lettersAndWords;
  const bool lines = what == Spread::lines || what == Spread::linesAndParagraphs;
  const bool paragraphs = what == Spread::paragraphs || what == Spread::linesAndParagraphs;
  return story.reformatParagraphs({0, story.length()}, [&](ParagraphFormat& format) {
    Spacing& spacing = format.spacing;
    const auto scaled = [&](std::int32_t value) {
      const double result = std::max(0.0, value * factor);
      return spacing.unit == SpacingUnit::length
                 ? std::int32_t(std::min<double>(std::lround(result), largestSize))
                 : millionths(result / whole);
    };
    // A letter and the gap behind it grow together, and only the gap can give way.
    const double gap = double(spacing.character) / whole;
    // With no gap, a factor of 1.5 gives 2 * 1.5 - 2 = 1, and 0.5 gives -1, so letters may move
    // closer together.
    if (letters) spacing.character = millionths((usualLetter + gap) * factor - usualLetter);
    if (words) spacing.word = std::max(0, millionths(double(spacing.word) / whole * factor));
    if (lines) spacing.line = scaled(spacing.line);
    if (paragraphs) {
      spacing.before = scaled(spacing.before);
      spacing.after = scaled(spacing.after);
    }
  });
}

void countIn(Spacing& spacing, SpacingUnit unit, const Height& letters) {
  if (unit == spacing.unit) return;
  // The length that a value of `whole` stands for in a unit; dividing two of them gives the
  // conversion factor.
  const auto lengthOfWhole = [&](SpacingUnit counted) {
    return counted == SpacingUnit::length     ? double(whole)
           : counted == SpacingUnit::typeSize ? letters.size
                                              : std::max(letters.line, 1.0);
  };
  const double factor = lengthOfWhole(spacing.unit) / lengthOfWhole(unit);
  const auto offsetOf = [](SpacingUnit counted) {
    // As a ratio the space before a paragraph counts from the line above.
    return counted == SpacingUnit::length ? 0 : whole;
  };
  // Must read the old unit, so the unit is replaced last. A ratio of 1.5 leaves 0.5 to convert;
  // one below 1 leaves nothing.
  const int before = std::max(spacing.before - offsetOf(spacing.unit), 0);
  spacing.line = toUnit(spacing.line * factor);
  spacing.before = toUnit(before * factor) + offsetOf(unit);
  // Half of a type size of 42336 becomes a length of 21168.
  spacing.after = toUnit(spacing.after * factor);
  spacing.unit = unit;
}

std::shared_ptr<const Story> countedIn(const Story& story, Range range, SpacingUnit unit) {
  range = story.clamped(range);
  auto counted = std::make_shared<const Story>(story);
  Faces faces(fonts::Library::installed());
  // Positions come from the original story throughout, since reformatting changes no text. An
  // empty range still reaches the paragraph it stands in.
  for (int i = story.place(range.begin).paragraph; i < story.paragraphCount(); ++i) {
    const int start = story.position({i, 0});
    // A range up to the start of a paragraph does not touch it.
    if (start >= range.end && start > range.begin) break;
    const Paragraph& paragraph = story.paragraph(i);
    if (paragraph.format->spacing.unit == unit) continue;
    const auto& first = paragraph.formatAt(0);
    const Height& letters = faces.of(first, scriptGroup(first->language)).height;
    counted = counted
                  ->reformatParagraphs(
                      {start, start},
                      [&](ParagraphFormat& format) { countIn(format.spacing, unit, letters); })
                  .story;
  }
  return counted;
}

}  // namespace text
