#include "print/Paper.h"

namespace print {

std::optional<Paper> Stock::holding(std::int32_t width, std::int32_t height) const {
  if (papers.empty()) return Paper{width, height};
  if (width > height) {
    const std::optional<Paper> upright = holding(height, width);
    return upright ? std::optional(upright->turned()) : std::nullopt;
  }
  const auto holds = [&](const Paper& paper) {
    return width <= paper.width + paperTolerance && height <= paper.height + paperTolerance;
  };
  const auto area = [](const Paper& paper) { return double(paper.width) * paper.height; };
  std::optional<Paper> best;
  for (const Paper& paper : papers) {
    if (holds(paper) && (!best || area(paper) < area(*best))) best = paper;
  }
  const bool isExact =
      best && best->width <= width + paperTolerance && best->height <= height + paperTolerance;
  if (!isExact && holds(largest) && width >= smallest.width && height >= smallest.height) {
    return Paper{width, height, usual.margins};
  }
  return best;
}

}  // namespace print
