/*
 * Passes the calls of a table control on to its native grid, which is looked up anew each time.
 * Without a grid, changes do nothing and questions get an empty answer, 0 or -1. Methods here take
 * the column before the row, while QTableWidget takes the row first.
 */
#include "windows/controls/WCtrlContainerList.h"

#include "windows/native/Grid.h"

namespace {

native::Grid* gridOf(const CWnd* window) {
  return dynamic_cast<native::Grid*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> WCtrlContainerList::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<native::Grid>(this, native::widgetOf(create.parent));
}

void WCtrlContainerList::AddColumns(const std::vector<GridColumn>& columns) {
  if (native::Grid* grid = gridOf(this)) grid->addColumns(columns);
}

void WCtrlContainerList::InsertRow(int row, int count) {
  native::Grid* grid = gridOf(this);
  // A row equal to the row count is allowed and appends: with 3 rows, AppendRows inserts at 3.
  if (!grid || row < 0 || row > grid->rowCount()) return;
  grid->quietly([&] {
    // Through the model, since insertRow of QTableWidget adds a single row.
    grid->model()->insertRows(row, count);
    // Each cell gets what its column allows.
    for (int i = row; i < row + count; ++i) {
      for (int column = 0; column < grid->columnCount(); ++column) grid->setCell(column, i, {});
    }
  });
}

void WCtrlContainerList::RemoveRow(int row) {
  if (native::Grid* grid = gridOf(this)) grid->quietly([&] { grid->removeRow(row); });
}

void WCtrlContainerList::ResetContents() {
  if (native::Grid* grid = gridOf(this)) grid->quietly([&] { grid->setRowCount(0); });
}

int WCtrlContainerList::GetRowCount() const {
  return gridOf(this) ? gridOf(this)->rowCount() : 0;
}

void WCtrlContainerList::SetCell(int column, int row, const GridCell& cell) {
  if (native::Grid* grid = gridOf(this)) grid->setCell(column, row, cell);
}

GridCell WCtrlContainerList::GetCell(int column, int row) const {
  // Null for a cell without an item or outside the table, which then reads as empty.
  const QTableWidgetItem* item = gridOf(this) ? gridOf(this)->item(row, column) : nullptr;
  if (!item) return {};
  // The state comes back as 1 or 0, and the icon is left empty.
  return {item->text().toStdString(), item->checkState() == Qt::Checked};
}

void WCtrlContainerList::SetCurrentSelection(int column, int row) {
  if (native::Grid* grid = gridOf(this)) grid->quietly([&] { grid->setCurrentCell(row, column); });
}

int WCtrlContainerList::currentColumn() const {
  return gridOf(this) ? gridOf(this)->currentColumn() : -1;
}
int WCtrlContainerList::currentRow() const {
  return gridOf(this) ? gridOf(this)->currentRow() : -1;
}

std::vector<int> WCtrlContainerList::selectedRows() const {
  std::vector<int> chosen;
  if (const native::Grid* grid = gridOf(this)) {
    // Counts rows in which all columns are selected; they are not sorted here.
    for (const QModelIndex& index : grid->selectionModel()->selectedRows()) {
      chosen.push_back(index.row());
    }
  }
  return chosen;
}

void WCtrlContainerList::BeginEdit(int column, int row) {
  native::Grid* grid = gridOf(this);
  QTableWidgetItem* item = grid ? grid->item(row, column) : nullptr;
  if (item) grid->editItem(item);
}

void WCtrlContainerList::EndEdit() {
  if (native::Grid* grid = gridOf(this)) grid->endEdit();
}
