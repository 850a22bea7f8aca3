/*
 * Fills a table with pairs of a name and a value and reads them back. showAttributes makes a row
 * of each pair and adds an empty one; showRows then brings the table to those rows, changing only
 * what differs. attributesIn takes the rows whose name is filled in, so the empty last row drops
 * out again.
 */
#include "module/web/AttributeGrid.h"

#include "base/Strings.h"
#include "names/texts/web.h"

namespace web {

void addAttributeColumns(WCtrlContainerList& grid) {
  using Kind = GridColumn::Kind;
  grid.AddColumns({{loadString(texts::htmlAttributeName), Kind::editedText, 90},
                   {loadString(texts::htmlAttributeValue), Kind::editedText}});
}

void showRows(WCtrlContainerList& grid, const std::vector<std::vector<GridCell>>& rows) {
  const int count = int(rows.size());
  while (grid.GetRowCount() > count) grid.RemoveRow(grid.GetRowCount() - 1);
  // New rows have to exist before the loop reads their cells to compare them.
  if (grid.GetRowCount() < count) grid.AppendRows(count - grid.GetRowCount());
  for (int row = 0; row < count; ++row) {
    const std::vector<GridCell>& cells = rows[std::size_t(row)];
    for (int column = 0; column < int(cells.size()); ++column) {
      const GridCell& cell = cells[std::size_t(column)];
      if (!(grid.GetCell(column, row) == cell)) grid.SetCell(column, row, cell);
    }
  }
}

void showAttributes(WCtrlContainerList& grid, const Attributes& attributes) {
  std::vector<std::vector<GridCell>> rows;
  for (const auto& [name, value] : attributes) rows.push_back({{name}, {value}});
  // The 2 counts the cells of one more row, not rows.
  rows.emplace_back(2);
  showRows(grid, rows);
}

Attributes attributesIn(const WCtrlContainerList& grid) {
  Attributes attributes;
  for (int row = 0; row < grid.GetRowCount(); ++row) {
    std::string name = grid.GetCell(0, row).text;
    if (!name.empty()) attributes.emplace_back(std::move(name), grid.GetCell(1, row).text);
  }
  return attributes;
}

}  // namespace web
