/*
 * Turns Insert and Delete into changes of rows; both keys count as handled even without a current
 * row.
 */
#include "module/controls/GridRows.h"

#include "windows/Keys.h"

bool changeRows(WCtrlContainerList& grid, const NMGRID& pressed) {
  if (pressed.key != VK_INSERT && pressed.key != VK_DELETE) return false;
  const int row = grid.currentRow();
  if (row < 0) return true;
  if (pressed.key == VK_INSERT) {
    grid.InsertRow(row);
  } else {
    grid.RemoveRow(row);
    // When the last of three rows, row 2, is removed, two remain and a new one is appended.
    if (row == grid.GetRowCount()) grid.AppendRows();
  }
  return true;
}
