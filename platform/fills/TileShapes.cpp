/*
 * Turns tiled fills into outlines instead of pixels. The area is taken back to a space where tiles
 * are unit squares in rows, and each tile found there becomes a matrix to the page. A dot pattern
 * then sends its runs of dots through every matrix into one path. Limits are checked before the
 * tiles are listed, so a fill that is too fine gives nothing rather than a part.
 */
#include "fills/TileShapes.h"

#include <cmath>

#include "fills/PrinterTextures.h"
#include "geometry/Segment.h"
#include "geometry/Shapes.h"

namespace fills {
namespace {

using Shapes = std::vector<DrawingPattern::Shape>;

/// The dots that lie side by side in a row, in parts of the tile.
std::vector<geometry::Box> runsOf(const DotPattern::Dots& dots) {
  std::vector<geometry::Box> runs;
  const double width = dots.width, height = dots.height;
  for (int y = 0; y < dots.height; ++y) {
    for (int x = 0; x < dots.width; ++x) {
      // The inner loop stops at an empty dot or the row's end, so the outer step skips nothing
      // that is set. Dots 2 to 4 in the top row of 8 x 8 give left 0.25, bottom 0.875, right
      // 0.625, top 1.
      const int first = x;
      while (x < dots.width && dots.at(x, y)) ++x;
      if (x > first)
        runs.push_back({first / width, 1 - (y + 1) / height, x / width, 1 - y / height});
    }
  }
  return runs;
}

std::optional<Shapes> shapesOf(const Fill& fill, const DotPattern& pattern, const Frame& frame,
                               const Rect& area, std::size_t mostPoints) {
  constexpr std::size_t pointsOfRun = 5;
  const std::vector<geometry::Box> runs = runsOf(pattern.dots);
  // With 10000 points and 19 runs, 10000 / 5 / 20 = 100 tiles are allowed. The added 1 avoids a
  // division by zero for a pattern without dots.
  const auto tiles = tilesOver(fill, frame, area, mostPoints / pointsOfRun / (runs.size() + 1));
  if (!tiles) return std::nullopt;
  geometry::Path dots;
  for (const Matrix& tile : *tiles) {
    const auto at = [&tile](double x, double y) { return rounded(tile.map(RealPoint{x, y})); };
    for (const geometry::Box& run : runs) {
      dots.moveTo(at(run.left, run.bottom));
      dots.lineTo(at(run.right, run.bottom));
      dots.lineTo(at(run.right, run.top));
      dots.lineTo(at(run.left, run.top));
      dots.close();
    }
  }
  const auto plain = [&](const colour::Colour& colour) {
    auto made = std::make_shared<Fill>();
    made->content = Uniform{colour, pattern.screen};
    made->overprints = fill.overprints;
    return made;
  };
  // The background covers the whole area, so it has to come before the dots.
  return Shapes{{geometry::rectangle(area), plain(pattern.background), nullptr},
                {std::move(dots), plain(pattern.foreground), nullptr}};
}

}  // namespace

std::optional<std::vector<Matrix>> tilesOver(const Fill& fill, const Frame& frame, const Rect& area,
                                             std::size_t most) {
  const Tiling* tiling = fill.tiling();
  const Matrix toPage = tileToPage(fill, frame);
  if (!tiling || !toPage.isInvertible()) return std::nullopt;
  // Columns are rows that were turned over.
  const Matrix rowsToTiles = tiling->shiftsColumns ? Matrix{0, 1, 0, 1, 0, 0} : Matrix();
  const Matrix back = then(rowsToTiles, toPage).inverted();
  geometry::Box box;
  for (const std::int32_t x : {area.left, area.right}) {
    for (const std::int32_t y : {area.bottom, area.top}) box.include(back.map(RealPoint(x, y)));
  }
  // Far outside, one tile could not be told from the next.
  const bool isNear = std::abs(box.left) < 1e9 && std::abs(box.bottom) < 1e9;
  // A stretch can touch two tiles more than its whole length, so 3.5 by 2 tiles are reckoned as
  // 5.5 * 4 = 22. The negated comparison turns NaN down too.
  if (!isNear || !((box.right - box.left + 2) * (box.top - box.bottom + 2) <= double(most))) {
    return std::nullopt;
  }
  // Edges that meet need no further tile.
  constexpr double slack = 1e-4;
  const auto turned = [tiling](double number) {
    return tiling->mirrored && std::fmod(number, 2) != 0 ? 1.0 : 0.0;
  };
  std::vector<Matrix> tiles;
  for (double row = std::floor(box.bottom + slack); row < box.top - slack; ++row) {
    const double shift = row * tiling->shift / 100;
    for (double i = std::floor(box.left - shift + slack); i < box.right - shift - slack; ++i) {
      // A mirrored tile is turned over within its own place: with i = 1 and no shift, x becomes 2
      // - x, which still runs from 1 to 2.
      const Matrix inRows{1 - 2 * turned(i), 0, i + shift + turned(i), 0, 1 - 2 * turned(row),
                          row + turned(row)};
      // For shifted columns the axes are swapped before placing and swapped back after it, so the
      // tile's place changes but its content is not turned over.
      tiles.push_back(then(then(rowsToTiles, inRows), then(rowsToTiles, toPage)));
    }
  }
  return tiles;
}

std::optional<Shapes> shapesOver(const Fill& fill, const Frame& frame, const Rect& area,
                                 std::size_t mostPoints) {
  if (const auto* dots = fill.as<DotPattern>()) {
    return shapesOf(fill, *dots, frame, area, mostPoints);
  }
  const auto* texture = fill.as<PrinterTexture>();
  return texture ? shapesOf(*texture, frame, area, mostPoints) : std::nullopt;
}

}  // namespace fills
