/*
 * Turns a table given as text into a one-page drawing of framed cells. A first pass over the rows
 * measures the words and settles the column widths; only then can the page size be given and the
 * cells be drawn, row by row from the top. Both passes must use the same letters for a cell, or
 * the words would not fit the width measured for them.
 */
#include "module/links/TablePicture.h"

#include <algorithm>

#include "filters/exchange/DrawingBuilder.h"
#include "filters/foreign/Letters.h"
#include "geometry/Shapes.h"
#include "module/links/TableCells.h"

namespace links {

namespace {

constexpr std::int32_t mm = unitsPerMillimetre;
// A column is at least 10 mm wide, however short its words are.
constexpr std::int32_t rowHeight = 6 * mm, margin = 2 * mm, narrowest = 10 * mm;

foreign::Text lettersOf(const std::string& words, bool isBold) {
  return {.characters = words,
          .family = "sans-serif",
          .style = {.weight = isBold ? 700 : 400},
          .size = 3.5 * mm,
          .fill = {.colour = colour::Colour::black()}};
}

bool hasNumber(const Cells& row) {
  return std::ranges::any_of(row,
                             [](const std::string& cell) { return numberIn(cell).has_value(); });
}

}  // namespace

std::optional<document::Drawing> tableOf(const std::string& text) {
  const std::vector<Cells> rows = cellsIn(text);
  if (rows.empty()) return std::nullopt;
  // Names of columns are no numbers.
  const bool hasNames = !hasNumber(rows.front()) && std::ranges::any_of(rows, &hasNumber);
  std::vector<std::int32_t> widths;
  for (const Cells& row : rows) {
    // Compared by address, so a later row with the same words as the first does not count as
    // names.
    const bool isOfNames = hasNames && &row == &rows.front();
    // Grows to the longest row so far and never shrinks; new columns start at the least width.
    widths.resize(std::max(widths.size(), row.size()), narrowest);
    for (std::size_t i = 0; i < row.size(); ++i) {
      const double width =
          row[i].empty() ? 0 : foreign::withLetters(lettersOf(row[i], isOfNames)).width;
      // Room on both sides: words 20 mm wide need a column of 24 mm.
      widths[i] = std::max(widths[i], toUnit(width) + 2 * margin);
    }
  }
  // One column is no table here, and the caller gets nothing.
  if (widths.size() < 2) return std::nullopt;
  std::int32_t whole = 0;
  for (const std::int32_t width : widths) whole += width;

  filters::DrawingBuilder builder;
  const std::int32_t height = rowHeight * std::int32_t(rows.size());
  // Rows go down from zero into negative values. Three rows are 18 mm high, so the page reaches
  // from 2 mm above zero to 20 mm below it.
  builder.beginPage({{-margin, margin, whole + margin, -height - margin}});
  const foreign::Line line{.pen = {.width = mm / 5.0}, .colour = colour::Colour::grey(130)};
  std::int32_t top = 0;
  for (const Cells& row : rows) {
    const bool isOfNames = hasNames && &row == &rows.front();
    const std::int32_t bottom = top - rowHeight;
    std::int32_t left = 0;
    // Runs over the columns and not over the row's own cells, so that a short row still gets its
    // empty frames at the end.
    for (std::size_t i = 0; i < widths.size(); ++i) {
      const std::int32_t right = left + widths[i];
      builder.shape({.path = std::make_shared<geometry::Path>(
                         geometry::rectangle({left, top, right, bottom})),
                     .fill = {.colour = colour::Colour::grey(isOfNames ? 230 : 255)},
                     .line = line});
      if (i < row.size() && !row[i].empty()) {
        // Numbers end at the right margin and words start at the left one, which lets the digits
        // of a column line up.
        const bool isNumber = numberIn(row[i]).has_value();
        foreign::Text cell = lettersOf(row[i], isOfNames);
        cell.matrix =
            Matrix::translation(isNumber ? right - margin : left + margin, bottom + margin);
        cell.anchor = isNumber ? foreign::Text::Anchor::end : foreign::Text::Anchor::start;
        builder.text(cell);
      }
      left = right;
    }
    top = bottom;
  }
  builder.endPage();
  auto drawing = builder.finish();
  return drawing ? std::optional(*std::move(drawing)) : std::nullopt;
}

}  // namespace links
