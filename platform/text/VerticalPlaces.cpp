// Where text stands in a frame that it doesn't fill: at the top, in the middle, at the bottom, or
// spread over all of it.
#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>
#include <utility>

#include "text/LayoutParts.h"

namespace text {

namespace {

using Laid = std::vector<std::shared_ptr<const LaidParagraph>>;

bool isIn(const Pen& column, const Pen& pen) {
  return pen.frame == column.frame && pen.column == column.column;
}

bool isBefore(const Pen& pen, const Pen& column) {
  return std::tie(pen.frame, pen.column) < std::tie(column.frame, column.column);
}

bool endsWithColumnBreak(const LaidLine& line, const Paragraph& paragraph) {
  // Without the check for an empty line, the index would fall on the character before the line, or
  // before the paragraph.
  return line.kind == LaidLine::Kind::text && line.end > line.begin &&
         paragraph.characters[line.end - 1] == columnBreak;
}

/// Behind which letter of which paragraph the text leaves a column.
std::pair<std::size_t, int> endIn(const Laid& paragraphs, const Pen& column) {
  // Later lines overwrite earlier ones, so the last line in the column remains. A column without
  // lines gives {0, 0}.
  std::pair<std::size_t, int> end;
  for (std::size_t i = 0; i < paragraphs.size(); ++i) {
    for (const LaidLine& line : paragraphs[i]->lines)
      if (line.frame == column.frame && line.column == column.column) end = {i, line.end};
  }
  return end;
}

/// How much of a column is left below the last line, and how many lines stand below the first.
struct Rest {
  double free = 0;
  int steps = 0;
};
Rest restOf(const Laid& paragraphs, const Pen& column, double depth) {
  Rest rest{depth};
  std::optional<double> last;
  for (const auto& paragraph : paragraphs) {
    for (const LaidLine& line : paragraph->lines) {
      if (line.frame != column.frame || line.column != column.column) continue;
      // The descent is negative below the line: in a depth of 100, a line at 90 with a descent of
      // -3 leaves 100 - 90 - 3 = 7.
      rest.free = std::min(rest.free, depth - line.depth + line.height.descent);
      // Only a line deeper than all before it is a step, so pieces side by side at one depth count
      // once.
      if (last && line.depth > *last) ++rest.steps;
      last = std::max(last.value_or(line.depth), line.depth);
    }
  }
  return rest;
}

}  // namespace

void Layout::Parts::settle(std::vector<StandingLine>& lines, int frame) const {
  const double depth = (*areas)[frame].depth();
  // Here lines are only shifted, which needs the same room at every depth. Other shapes are laid
  // out anew by lower.
  if (!std::isfinite(depth) || !(*areas)[frame].isUniform() || (*areas)[frame].curve()) return;
  for (auto from = lines.begin(); from != lines.end();) {
    // Takes the lines of one column together, so they must stand next to each other in the list.
    const auto to = std::find_if(from, lines.end(), [&](const StandingLine& line) {
      return line.line->column != from->line->column;
    });
    double used = 0;
    int steps = 0;
    double last = from->depth;
    for (auto line = from; line != to; ++line) {
      used = std::max(used, line->depth - line->line->height.descent);
      if (line->depth > last) ++steps;
      last = std::max(last, line->depth);
    }
    const double free = std::max(0.0, depth - used);
    const VerticalAlignment alignment = frames[frame].verticalAlignment;
    double shift = alignment == VerticalAlignment::centre   ? free / 2
                   : alignment == VerticalAlignment::bottom ? free
                                                            : 0;
    // Spread over the gaps: 30 left over among 4 lines gives 3 steps of 10, shifts of 0, 10, 20
    // and 30, and the last line stands at the bottom. A single line stays at the top.
    const double each = alignment == VerticalAlignment::full && steps > 0 ? free / steps : 0;
    last = from->depth;
    for (; from != to; ++from) {
      if (from->depth > last) shift += each;
      // Must come before the shift, because the next line is compared by its old depth.
      last = std::max(last, from->depth);
      from->depth += shift;
    }
  }
}

void Layout::Parts::lower(const ShapingRules& rules) {
  std::vector<bool> isLowered;
  for (std::size_t i = 0; i < frames.size(); ++i) {
    const Area& area = (*areas)[i];
    isLowered.push_back(frames[i].verticalAlignment != VerticalAlignment::top &&
                        !area.isUniform() && std::isfinite(area.depth()) && !area.curve());
  }
  if (std::ranges::count(isLowered, true) == 0 || laid.size() == 0) return;

  // A break ends them, or the text.
  std::vector<Pen> columns;
  // The columns are collected before any is lowered, since lowering replaces the laid paragraphs
  // that are read here.
  const auto end = [&](int frame, int column) {
    if (frame < int(frames.size()) && isLowered[frame])
      columns.push_back({.frame = frame, .column = column});
  };
  for (int i = 0; i < laid.size(); ++i) {
    for (const LaidLine& line : laid[i]->lines)
      if (endsWithColumnBreak(line, *laid[i]->paragraph)) end(line.frame, line.column);
  }
  const LaidParagraph& last = *laid[laid.size() - 1];
  if (last.isComplete) end(last.end.frame, last.end.column);
  if (columns.empty()) return;
  // One copy serves all columns, so what an earlier column was lowered by still holds when the
  // next is laid out.
  std::vector<Area> lowered = *areas;
  for (const Pen& column : columns) lower(column, lowered, rules);
}

void Layout::Parts::lower(const Pen& column, std::vector<Area>& lowered,
                          const ShapingRules& rules) {
  // Widened from here to all paragraphs that touch the column, including one that begins in an
  // earlier column or ends in a later one.
  int first = laid.size() - 1;
  while (first > 0 && !isBefore(laid[first - 1]->end, column)) --first;
  int end = first + 1;
  while (end < laid.size() && !isBefore(column, laid[end]->start)) ++end;
  Laid best;
  for (int i = first; i < end; ++i) best.push_back(laid[i]);
  const Laid before = best;
  const double depth = (*areas)[column.frame].depth();
  const VerticalAlignment alignment = frames[column.frame].verticalAlignment;
  const bool isSpread = alignment == VerticalAlignment::full;
  const auto lowerBy = [&](double way) {
    lowered[column.frame].lower(column.column, isSpread ? 0 : way, isSpread ? way : 0);
  };
  // Nothing where the text has no room so far down.
  const auto laidBy = [&](double way) -> std::optional<Laid> {
    // Changes `lowered` even if the attempt fails, so the way that was chosen has to be set again
    // after the search.
    lowerBy(way);
    Laid made;
    Pen pen = before.front()->start;
    for (const auto& old : before) {
      made.push_back(text::laid(old->paragraph, pen, lowered, rules, old.get(), false));
      pen = made.back()->end;
      // Given up as soon as a paragraph ends in another column than before, as the text must keep
      // its columns.
      if (made.back()->isComplete != old->isComplete || !isIn(old->end, pen)) return std::nullopt;
    }
    return endIn(made, column) == endIn(before, column) ? std::optional(std::move(made))
                                                        : std::nullopt;
  };

  // What would do if all lines had the same room is tried first.
  const Rest rest = restOf(before, column, depth);
  // With fewer than two lines at different depths there is nothing to spread, and the division
  // below would be by zero.
  if (isSpread && rest.steps == 0) return;
  double low = 0, high = depth;
  double way = alignment == VerticalAlignment::centre ? rest.free / 2
               : isSpread                             ? rest.free / rest.steps
                                                      : rest.free;
  double chosen = 0;
  constexpr double precision = 1'000, rounding = 2;
  // Halves the stretch between a way that fits and one that is too low. If the first guess is
  // right within the rounding, one layout is enough.
  while (high - low > precision) {
    auto tried = laidBy(way);
    const double free = tried ? restOf(*tried, column, depth).free : 0;
    // In the middle, as much is to stay free below as the text was moved down: a way of 6000 that
    // leaves 9000 free is not low enough yet. Otherwise nothing is to stay free.
    const double above = alignment == VerticalAlignment::centre ? way : 0;
    const bool isTooLow = !tried || free < above - rounding;
    if (!isTooLow) {
      // Kept even if the search goes on, so the lowest way that fitted is at hand at the end. If
      // none did, the old paragraphs and a way of 0 remain.
      best = std::move(*tried);
      chosen = way;
    }
    if (!isTooLow && free <= above + rounding) break;
    (isTooLow ? high : low) = way;
    way = (low + high) / 2;
  }
  lowerBy(chosen);
  loweredFrame = std::min(loweredFrame, column.frame);
  laid.splice(first, int(best.size()), std::move(best));
}

}  // namespace text
