/*
 * Splits text into rows of one-line cells and reads single cells as numbers. The two functions
 * share no state, and numbers are read from a cell only when a caller asks.
 */
#include "module/links/TableCells.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/TableText.h"
#include "base/Text.h"

namespace links {

namespace {

constexpr std::size_t mostRows = 200, mostColumns = 60;

}  // namespace

std::vector<Cells> cellsIn(const std::string& table) {
  const std::string start = table.substr(0, table.find('\n'));
  // On a tie the earlier in the list wins, so a line without separators counts as comma separated.
  // "a;b,5;c" has two semicolons and one comma and is split at the semicolons.
  const auto separator = std::ranges::max(
      {',', ';', '\t'}, {}, [&](char each) { return std::ranges::count(start, each); });
  std::vector<Cells> rows;
  for (Cells& cells : fromSeparatedText(table, separator)) {
    // A line of separators only has several cells and is kept.
    const bool isEmpty = cells.size() == 1 && trimmed(cells.front()).empty();
    if (isEmpty || rows.size() == mostRows) continue;
    cells.resize(std::min(cells.size(), mostColumns));
    // Each has one line.
    for (std::string& cell : cells)
      std::ranges::replace_if(
          cell, [](char sign) { return sign == '\r' || sign == '\n'; }, ' ');
    rows.push_back(std::move(cells));
  }
  return rows;
}

std::optional<double> numberIn(const std::string& cell) {
  std::string text(trimmed(cell));
  std::ranges::replace(text, ',', '.');
  double number = 0;
  const char* const end = text.data() + text.size();
  // The whole cell must be used up: "3,5" gives 3.5, but "1,234.5" becomes "1.234.5" and is
  // refused at the second point.
  const bool isNumber = !text.empty() && std::from_chars(text.data(), end, number).ptr == end;
  // What is larger or smaller has no place beside the others.
  constexpr double largest = 1e12, smallest = 1e-12;
  // Written as a negation so that "nan" is refused too.
  if (!isNumber || !(std::abs(number) <= largest)) return std::nullopt;
  return std::abs(number) < smallest ? 0 : number;
}

}  // namespace links
