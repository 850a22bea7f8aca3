/*
 * Turns the text of a table into a drawing with a bar chart. Table reads the lines into names and
 * values, Chart works out the scale in its constructor, and draw() puts lines, bars and words into
 * the builder. chartOf runs them in this order and stops early at a table without numbers. Chart
 * only refers to the table, which has to outlive it. The origin is the lower left corner of the
 * chart, with y going up.
 */
#include "module/links/ChartPicture.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <vector>

#include "filters/exchange/DrawingBuilder.h"
#include "geometry/Path.h"
#include "geometry/Shapes.h"
#include "module/links/TableCells.h"

namespace links {

namespace {

constexpr std::int32_t mm = unitsPerMillimetre;
constexpr std::int32_t width = 120 * mm, height = 70 * mm, gap = 2 * mm;
constexpr double letters = 3.5 * mm;

struct Table {
  Cells columns;
  struct Row {
    std::string name;
    std::vector<double> values;
  };
  std::vector<Row> rows;

  explicit Table(const std::string& text) {
    for (const Cells& cells : cellsIn(text)) {
      // A line with a name alone has nothing to show.
      if (cells.size() < 2) continue;
      const bool hasNumbers = std::any_of(cells.begin() + 1, cells.end(),
                                          [](const auto& cell) { return numberIn(cell); });
      // Only the first line that counts can be the heading. A later one without numbers becomes a
      // row of zeros.
      if (!hasNumbers && rows.empty() && columns.empty()) {
        columns.assign(cells.begin() + 1, cells.end());
        continue;
      }
      Row& row = rows.emplace_back(Row{cells.front(), {}});
      // A cell that is no number becomes 0 and keeps its place, so that the values after it stay
      // in their columns.
      for (std::size_t i = 1; i < cells.size(); ++i)
        row.values.push_back(numberIn(cells[i]).value_or(0));
      isEmpty = isEmpty && !hasNumbers;
    }
  }

  std::size_t width() const {
    // At least 1, as the width of a bar is divided by it.
    std::size_t most = 1;
    for (const Row& row : rows) most = std::max(most, row.values.size());
    return most;
  }

  bool isEmpty = true;
};

/// 1, 2 or 5 times a power of ten, so that about five steps make the whole.
double stepOf(double range) {
  // The range has to be above 0 for the logarithm. A range of 12 gives 2.4 as rough and 1 as
  // power, so the step is 5; a range of 37 gives 7.4, and the step is 10.
  const double rough = range / 5, power = std::pow(10, std::floor(std::log10(rough)));
  for (const double times : {1.0, 2.0, 5.0})
    if (times * power >= rough) return times * power;
  return 10 * power;
}

class Chart {
 public:
  explicit Chart(const Table& table) : table_(table) {
    // Both start at 0, so the zero line from which the bars rise is part of the scale.
    double least = 0, most = 0;
    for (const Table::Row& row : table.rows) {
      least = std::min(least, *std::ranges::min_element(row.values));
      most = std::max(most, *std::ranges::max_element(row.values));
    }
    step_ = stepOf(most > least ? most - least : 1);
    // Values from -3 to 12 give a step of 5 and a scale from -5 to 15.
    first_ = std::floor(least / step_) * step_;
    // At least one step above first_, even when all values are 0; heightOf divides by the
    // difference.
    last_ = std::max(std::ceil(most / step_), std::round(first_ / step_) + 1) * step_;
  }

  Outcome<document::Drawing> draw() {
    builder_.beginPage({{-width, 2 * height, 2 * width, -height}});
    // Rounded, since the quotient may fall just short of a whole number and the top line would be
    // lost.
    for (int i = 0; i <= int(std::lround((last_ - first_) / step_)); ++i) {
      const double value = first_ + i * step_;
      line({0, heightOf(value)}, {width, heightOf(value)}, value == 0 ? 60 : 190);
      std::ostringstream written;
      written << std::round(value / step_) * step_;
      text(written.str(), {-gap, heightOf(value) - toUnit(letters / 3)},
           foreign::Text::Anchor::end);
    }
    // Each row gets the same room, and its bars fill the middle 80 percent. Four rows of two
    // columns have 30 mm each and bars of 12 mm; those of the first row begin at 3 and 15 mm.
    // There is at least one row here, as chartOf has turned away empty tables.
    const double room = double(width) / double(table_.rows.size());
    const double bar = 0.8 * room / double(table_.width());
    // Where names would run into each other some are left out.
    std::size_t longest = 1;
    for (const Table::Row& row : table_.rows) longest = std::max(longest, row.name.size());
    // Takes a letter to be 0.6 of its size wide. Ten letters need 21 mm; with 12 mm of room each
    // second name is written.
    const auto namedRows = std::size_t(std::ceil(double(longest) * letters * 0.6 / room));
    for (std::size_t i = 0; i < table_.rows.size(); ++i) {
      const Table::Row& row = table_.rows[i];
      for (std::size_t j = 0; j < row.values.size(); ++j) {
        const std::int32_t left = toUnit((double(i) + 0.1) * room + double(j) * bar);
        const std::int32_t value = heightOf(row.values[j]), zero = heightOf(0);
        // A negative value lies below the zero line, so top and bottom are sorted first.
        box({left, std::max(value, zero), left + toUnit(bar), std::min(value, zero)}, j);
      }
      if (i % namedRows != 0) continue;
      text(row.name, {toUnit((double(i) + 0.5) * room), -toUnit(letters) - gap},
           foreign::Text::Anchor::middle);
    }
    // Which column is which, where there are several.
    for (std::size_t j = 0; table_.width() > 1 && j < table_.columns.size(); ++j) {
      // The entries go down from the top edge, 5.6 mm apart, and take their colours by the same
      // index as the bars.
      const std::int32_t bottom = height - toUnit(double(j) * letters * 1.6);
      box({width + gap, bottom, width + 3 * gap, bottom - toUnit(letters)}, j);
      text(table_.columns[j], {width + 4 * gap, bottom - toUnit(letters * 0.85)},
           foreign::Text::Anchor::start);
    }
    builder_.endPage();
    return builder_.finish();
  }

 private:
  std::int32_t heightOf(double value) const {
    // On a scale from -5 to 15, zero lies at a quarter of the height, 17.5 mm.
    return toUnit((value - first_) / (last_ - first_) * height);
  }
  void line(Point from, Point to, int grey) {
    auto path = std::make_shared<geometry::Path>();
    path->moveTo(from);
    path->lineTo(to);
    builder_.shape(
        {.path = path, .line = {.pen = {.width = mm / 5.0}, .colour = colour::Colour::grey(grey)}});
  }
  void box(const Rect& area, std::size_t column) {
    static const colour::Colour colours[] = {
        colour::Colour::rgb(0, 112, 133),   colour::Colour::rgb(232, 145, 45),
        colour::Colour::rgb(120, 140, 150), colour::Colour::rgb(150, 60, 80),
        colour::Colour::rgb(110, 160, 70),  colour::Colour::rgb(90, 90, 160)};
    // The colours start again after the sixth column.
    builder_.shape({.path = std::make_shared<geometry::Path>(geometry::rectangle(area)),
                    .fill = {.colour = colours[column % std::size(colours)]}});
  }
  void text(const std::string& words, Point at, foreign::Text::Anchor anchor) {
    builder_.text({.characters = words,
                   .family = "sans-serif",
                   .size = letters,
                   .matrix = Matrix::translation(at.x, at.y),
                   .anchor = anchor,
                   .fill = {.colour = colour::Colour::black()}});
  }

  const Table& table_;
  filters::DrawingBuilder builder_;
  double step_ = 1, first_ = 0, last_ = 1;
};

}  // namespace

std::optional<document::Drawing> chartOf(const std::string& text) {
  const Table table(text);
  if (table.isEmpty) return std::nullopt;
  auto drawing = Chart(table).draw();
  // A drawing that fails to build gives the same empty result as a table without numbers.
  return drawing ? std::optional(*std::move(drawing)) : std::nullopt;
}

}  // namespace links
