/*
 * Puts chosen cells on the clipboard as separated text and as DIF, reads a table back, and works
 * out which cells a pasted table would fill. `pastedInto` only lists cells and texts; entering
 * them is left to the caller.
 */
#include "module/controls/SheetClipboard.h"

#include "base/Text.h"
#include "windows/transfer/COleDataObject.h"
#include "windows/transfer/COleDataSource.h"

namespace {

/// By the name that spreadsheets know.
constexpr std::string_view difFormat = "application/x-openoffice-dif;windows_formatname=\"DIF\"";

}  // namespace

bool copyCells(const CSheetCtrl& sheet, const std::string& title,
               const std::function<std::string(const SheetCell&)>& textOf, int firstColumn) {
  TextTable table;
  std::vector<int> columns;
  std::vector<SheetCell> chosen = sheet.selectedCells();
  std::erase_if(chosen, [&](const SheetCell& cell) { return cell.column < firstColumn; });
  for (const SheetCell& cell : chosen) columns.push_back(cell.column);
  std::ranges::sort(columns);
  // Every row gets a text for each column chosen anywhere: with column 1 of one row and column 3
  // of another, the table is two by two.
  columns.erase(std::unique(columns.begin(), columns.end()), columns.end());
  RowId row = topRow;
  for (const SheetCell& cell : chosen) {
    // Starts a table row when the row changes, so the cells of a row must follow each other in
    // `chosen`.
    if (std::exchange(row, cell.row) == cell.row) continue;
    auto& texts = table.emplace_back();
    for (const int column : columns) texts.push_back(textOf({cell.row, column}));
  }
  if (table.empty()) return false;
  COleDataSource data;
  data.CacheData(formats::text, toSeparatedText(table));
  data.CacheData(difFormat, toDif(table, title));
  data.SetClipboard();
  // Also false when the data did not get onto the clipboard.
  return data.isOnClipboard();
}

TextTable copiedTable() {
  const COleDataObject offered = COleDataObject::clipboard();
  TextTable table = fromSeparatedText(offered.text());
  // Nobody says in which of many old sets of characters such a table is written.
  const auto dif = table.empty() ? offered.GetData(difFormat) : std::nullopt;
  // DIF counts only when the text gave no table and the bytes are UTF-8.
  return dif && isUtf8(*dif) ? fromDif(*dif) : table;
}

std::vector<PastedCell> pastedInto(const CSheetCtrl& sheet, const TextTable& table,
                                   const std::vector<RowId>& rows, int columns, int firstColumn) {
  std::vector<PastedCell> pasted;
  const std::vector<SheetCell> chosen = sheet.selectedCells();
  if (table.size() == 1 && table.front().size() == 1 && !chosen.empty()) {
    for (const SheetCell& cell : chosen) pasted.push_back({cell, table.front().front()});
    return pasted;
  }
  // Of a block the cursor may stand in any corner.
  SheetCell from = sheet.currentCell();
  if (!chosen.empty())
    from = {chosen.front().row, std::ranges::min(chosen, {}, &SheetCell::column).column};
  from.column = std::max(from.column, firstColumn);
  // Lines go to rows in the order of `rows`; with a start row that is not among them, nothing is
  // pasted.
  auto row = std::ranges::find(rows, from.row);
  for (auto line = table.begin(); line != table.end() && row != rows.end(); ++line, ++row) {
    for (int i = 0; i < int(line->size()) && from.column + i < columns; ++i)
      pasted.push_back({{*row, from.column + i}, (*line)[std::size_t(i)]});
  }
  return pasted;
}
