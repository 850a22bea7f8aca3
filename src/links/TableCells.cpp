#include "module/links/TableCells.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <sstream>

#include "base/Text.h"

namespace links {

namespace {

constexpr std::size_t mostRows = 200, mostColumns = 12;

/// Within quotation marks a separator is a sign like others, and two marks are one.
Cells cellsOf(const std::string& line, char separator) {
  Cells cells(1);
  bool isQuoted = false;
  for (std::size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '"') {
      const bool isSign = isQuoted && i + 1 < line.size() && line[i + 1] == '"';
      if (isSign)
        cells.back() += line[i++];
      else
        isQuoted = !isQuoted;
    } else if (line[i] == separator && !isQuoted) {
      cells.emplace_back();
    } else if (line[i] != '\r') {
      cells.back() += line[i];
    }
  }
  return cells;
}

}  // namespace

std::vector<Cells> cellsIn(const std::string& table) {
  const std::string start = table.substr(0, table.find('\n'));
  const auto separator = std::ranges::max(
      {',', ';', '\t'}, {}, [&](char each) { return std::ranges::count(start, each); });
  std::vector<Cells> rows;
  std::istringstream lines(table);
  for (std::string line; rows.size() < mostRows && std::getline(lines, line);) {
    if (trimmed(line).empty()) continue;
    Cells& cells = rows.emplace_back(cellsOf(line, separator));
    cells.resize(std::min(cells.size(), mostColumns));
  }
  return rows;
}

std::optional<double> numberIn(const std::string& cell) {
  std::string text(trimmed(cell));
  std::ranges::replace(text, ',', '.');
  double number = 0;
  const char* const end = text.data() + text.size();
  const bool isNumber = !text.empty() && std::from_chars(text.data(), end, number).ptr == end;
  // What is larger or smaller has no place beside the others.
  constexpr double largest = 1e12, smallest = 1e-12;
  if (!isNumber || !(std::abs(number) <= largest)) return std::nullopt;
  return std::abs(number) < smallest ? 0 : number;
}

}  // namespace links
