// The cells of a sheet on their way to spreadsheets and back.
#pragma once

#include <functional>

#include "base/TableText.h"
#include "windows/controls/CSheetCtrl.h"

/// Copies the chosen cells; false when there are none. Columns before the first one hold no text,
/// but are chosen with whole rows.
bool copyCells(const CSheetCtrl& sheet, const std::string& title,
               const std::function<std::string(const SheetCell&)>& textOf, int firstColumn = 0);

/// Empty when there is none on the clipboard.
TextTable copiedTable();

struct PastedCell {
  SheetCell cell;
  std::string text;
};
/// Where a table is pasted: from the first chosen cell on, as far as there are such rows and
/// columns. A single value goes into all chosen cells.
std::vector<PastedCell> pastedInto(const CSheetCtrl& sheet, const TextTable& table,
                                   const std::vector<RowId>& rows, int columns,
                                   int firstColumn = 0);
