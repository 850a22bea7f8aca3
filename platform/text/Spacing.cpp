#include "text/Spacing.h"

#include <algorithm>
#include <cmath>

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
    if (letters) spacing.character = millionths((usualLetter + gap) * factor - usualLetter);
    if (words) spacing.word = std::max(0, millionths(double(spacing.word) / whole * factor));
    if (lines) spacing.line = scaled(spacing.line);
    if (paragraphs) {
      spacing.before = scaled(spacing.before);
      spacing.after = scaled(spacing.after);
    }
  });
}

}  // namespace text
