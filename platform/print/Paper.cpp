#include "print/Paper.h"

namespace print {

namespace {

/// No sheet is wider: what is cut from a roll may be.
constexpr std::int32_t widestSheet = 330 * unitsPerMillimetre;

bool holds(const Paper& paper, std::int32_t width, std::int32_t height) {
  return width <= paper.width + paperTolerance && height <= paper.height + paperTolerance;
}

/// The smallest of them that does.
std::optional<Paper> holdingOf(const std::vector<Paper>& papers, std::int32_t width,
                               std::int32_t height) {
  const auto area = [](const Paper& paper) { return double(paper.width) * paper.height; };
  std::optional<Paper> best;
  for (const Paper& paper : papers)
    if (holds(paper, width, height) && (!best || area(paper) < area(*best))) best = paper;
  return best;
}

}  // namespace

std::optional<Paper> Stock::holding(std::int32_t width, std::int32_t height) const {
  if (papers.empty()) return Paper{width, height};
  if (width > height) {
    const std::optional<Paper> upright = holding(height, width);
    return upright ? std::optional(upright->turned()) : std::nullopt;
  }
  const std::optional<Paper> best = holdingOf(papers, width, height);
  const bool isExact = best && holds({width, height}, best->width, best->height);
  if (!isExact && holds(largest, width, height) && width >= smallest.width &&
      height >= smallest.height) {
    return Paper{width, height, usual.margins};
  }
  return best;
}

std::optional<Paper> Stock::suiting(std::int32_t width, std::int32_t height) const {
  if (width > height) {
    const std::optional<Paper> upright = suiting(height, width);
    return upright ? std::optional(upright->turned()) : std::nullopt;
  }
  const std::optional<Paper> best = holdingOf(papers, width, height);
  const bool isExact = best && holds({width, height}, best->width, best->height);
  if (!best || isExact || largest.width > widestSheet) return holding(width, height);
  return holds(usual, width, height) ? usual : best;
}

}  // namespace print
