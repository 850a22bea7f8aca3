// Where text stands in a frame that it doesn't fill: at the top, in the middle, at the bottom, or
// spread over all of it.
#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "text/LayoutParts.h"

namespace text {

namespace {

using Laid = std::vector<std::shared_ptr<const LaidParagraph>>;

bool isIn(const Pen& column, const Pen& pen) {
  return pen.frame == column.frame && pen.column == column.column;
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
      rest.free = std::min(rest.free, depth - line.depth + line.height.descent);
      if (last && line.depth > *last) ++rest.steps;
      last = std::max(last.value_or(line.depth), line.depth);
    }
  }
  return rest;
}

}  // namespace

void Layout::Parts::settle(std::vector<StandingLine>& lines, int frame) const {
  const double depth = (*areas)[frame].depth();
  if (!std::isfinite(depth) || !(*areas)[frame].isUniform() || (*areas)[frame].curve()) return;
  for (auto from = lines.begin(); from != lines.end();) {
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
    const double each = alignment == VerticalAlignment::full && steps > 0 ? free / steps : 0;
    last = from->depth;
    for (; from != to; ++from) {
      if (from->depth > last) shift += each;
      last = std::max(last, from->depth);
      from->depth += shift;
    }
  }
}

void Layout::Parts::lower(const ShapingRules& rules) {
  if (laid.size() == 0 || !laid[laid.size() - 1]->isComplete) return;
  const Pen column = laid[laid.size() - 1]->end;
  if (column.frame >= int(frames.size())) return;
  const VerticalAlignment alignment = frames[column.frame].verticalAlignment;
  const Area& area = (*areas)[column.frame];
  if (alignment == VerticalAlignment::top || area.isUniform() || !std::isfinite(area.depth()) ||
      area.curve())
    return;

  int first = laid.size() - 1;
  while (first > 0 && isIn(column, laid[first - 1]->end)) --first;
  Laid best;
  for (int i = first; i < laid.size(); ++i) best.push_back(laid[i]);
  const Laid before = best;
  std::vector<Area> lowered = *areas;
  const bool isSpread = alignment == VerticalAlignment::full;
  // Nothing where the text has no room so far down.
  const auto laidBy = [&](double way) -> std::optional<Laid> {
    lowered[column.frame].lower(column.column, isSpread ? 0 : way, isSpread ? way : 0);
    Laid made;
    Pen pen = before.front()->start;
    for (const auto& old : before) {
      made.push_back(text::laid(old->paragraph, pen, lowered, rules, old.get(), false));
      pen = made.back()->end;
      if (!made.back()->isComplete || pen.frame != column.frame) return std::nullopt;
    }
    return isIn(column, pen) ? std::optional(std::move(made)) : std::nullopt;
  };

  // What would do if all lines had the same room is tried first.
  const Rest rest = restOf(before, column, area.depth());
  if (isSpread && rest.steps == 0) return;
  double low = 0, high = area.depth();
  double way = alignment == VerticalAlignment::centre ? rest.free / 2
               : isSpread                             ? rest.free / rest.steps
                                                      : rest.free;
  constexpr double precision = 1'000, rounding = 2;
  while (high - low > precision) {
    auto tried = laidBy(way);
    const double free = tried ? restOf(*tried, column, area.depth()).free : 0;
    const double above = alignment == VerticalAlignment::centre ? way : 0;
    const bool isTooLow = !tried || free < above - rounding;
    if (!isTooLow) best = std::move(*tried);
    if (!isTooLow && free <= above + rounding) break;
    (isTooLow ? high : low) = way;
    way = (low + high) / 2;
  }
  loweredFrame = column.frame;
  laid.splice(first, int(best.size()), std::move(best));
}

}  // namespace text
