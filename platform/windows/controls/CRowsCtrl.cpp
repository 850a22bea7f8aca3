#include "windows/controls/CRowsCtrl.h"

#include <QScrollBar>

#include "windows/native/RowsView.h"

using native::Rows;
using native::RowsView;

namespace {

RowsView* viewOf(const CWnd* window) {
  return dynamic_cast<RowsView*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CRowsCtrl::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<RowsView>(this, native::widgetOf(create.parent), true);
}

void CRowsCtrl::SetColumns(const std::vector<RowColumn>& columns) {
  if (RowsView* view = viewOf(this)) view->setColumns(columns);
}

void CRowsCtrl::SetLeastRowHeight(int height) {
  if (RowsView* view = viewOf(this)) view->setLeastRowHeight(height);
}

void CRowsCtrl::SetModel(std::shared_ptr<RowModel> model) {
  if (RowsView* view = viewOf(this)) view->setSource(std::move(model));
}

void CRowsCtrl::Refresh() {
  if (RowsView* view = viewOf(this)) view->refresh(topRow, true);
}

void CRowsCtrl::RefreshRow(RowId row) {
  if (RowsView* view = viewOf(this)) view->refresh(row, false);
}

void CRowsCtrl::RefreshCells() {
  if (RowsView* view = viewOf(this)) view->refreshCells();
}

std::vector<RowId> CRowsCtrl::selectedRows() const {
  const RowsView* view = viewOf(this);
  return view ? view->selected() : std::vector<RowId>();
}

RowId CRowsCtrl::currentRow() const {
  const RowsView* view = viewOf(this);
  return view ? Rows::idOf(view->currentIndex()) : topRow;
}

void CRowsCtrl::SelectRows(const std::vector<RowId>& rows, bool opens) {
  if (RowsView* view = viewOf(this)) view->select(rows, opens);
}

void CRowsCtrl::Expand(RowId row, bool open) {
  if (RowsView* view = viewOf(this)) view->setExpanded(view->rows().indexOf(row, open), open);
}

bool CRowsCtrl::IsExpanded(RowId row) const {
  RowsView* const view = viewOf(this);
  return view && view->isExpanded(view->rows().indexOf(row));
}

std::vector<RowId> CRowsCtrl::GetExpandedRows() const {
  const RowsView* view = viewOf(this);
  return view ? view->open() : std::vector<RowId>();
}

void CRowsCtrl::SetExpandedRows(const std::vector<RowId>& rows) {
  if (RowsView* view = viewOf(this)) view->setOpen(rows);
}

void CRowsCtrl::EnsureVisible(RowId row) {
  if (RowsView* view = viewOf(this)) view->reveal(row);
}

void CRowsCtrl::EditCell(RowId row, int column) {
  RowsView* const view = viewOf(this);
  const QModelIndex cell = view ? view->rows().indexOf(row).siblingAtColumn(column) : QModelIndex();
  if (cell.isValid()) view->edit(cell);
}

void CRowsCtrl::CollapseAll() {
  if (RowsView* view = viewOf(this)) view->closeAll();
}

void CRowsCtrl::SetDraggable(bool on) {
  if (RowsView* view = viewOf(this)) view->setDraggable(on);
}

void CRowsCtrl::SetColumnOrder(const std::vector<int>& columns) {
  if (RowsView* view = viewOf(this)) view->setColumnOrder(columns);
}

std::vector<int> CRowsCtrl::GetColumnOrder() const {
  const RowsView* view = viewOf(this);
  return view ? view->columnOrder() : std::vector<int>();
}

void CRowsCtrl::SetSortMark(int column, bool isDescending) {
  if (RowsView* view = viewOf(this)) view->setSortMark(column, isDescending);
}

RowSpot CRowsCtrl::GetSpot(PixelPoint point, bool between) const {
  const RowsView* view = viewOf(this);
  return view ? view->spotAt(native::toQt(point) - view->viewport()->pos(), between) : RowSpot();
}

void CRowsCtrl::ShowSpot(std::optional<RowSpot> spot) {
  if (RowsView* view = viewOf(this)) view->showSpot(spot);
}

RowId CRowsCtrl::HitTest(PixelPoint point) const {
  const RowsView* view = viewOf(this);
  return view ? Rows::idOf(view->indexAt(native::toQt(point) - view->viewport()->pos())) : topRow;
}

RowsInSight CRowsCtrl::GetRowsInSight() const {
  const RowsView* view = viewOf(this);
  return view ? view->inSight() : RowsInSight();
}

void CRowsCtrl::ScrollTo(int first) {
  if (RowsView* view = viewOf(this)) view->verticalScrollBar()->setValue(first);
}

void CRowsCtrl::HideScrollBar() {
  if (RowsView* view = viewOf(this)) view->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

PixelRect CRowsCtrl::GetRowRect(RowId row) const {
  RowsView* const view = viewOf(this);
  if (!view) return {};
  // A header stands above the rows.
  const QRect place = view->visualRect(view->rows().indexOf(row));
  return native::toPixels(place.translated(view->viewport()->pos()));
}
