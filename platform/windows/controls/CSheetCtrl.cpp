/*
 * Passes each call on a sheet to the native view behind its window. The view is looked up anew for
 * each call and holds all the state; nothing is kept here. Without such a view the setters do
 * nothing and the getters give empty values. Callers name cells by row and column, and the view
 * turns these into Qt's indexes and back.
 */
#include "windows/controls/CSheetCtrl.h"

#include "windows/native/SheetView.h"

using native::SheetView;

namespace {

SheetView* viewOf(const CWnd* window) {
  return dynamic_cast<SheetView*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CSheetCtrl::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<SheetView>(this, native::widgetOf(create.parent));
}

void CSheetCtrl::SetColumns(const std::vector<RowColumn>& columns) {
  if (SheetView* view = viewOf(this)) view->setColumns(columns);
}

void CSheetCtrl::SetModel(std::shared_ptr<RowModel> model) {
  if (SheetView* view = viewOf(this)) view->rows().setSource(std::move(model));
}

void CSheetCtrl::Refresh() {
  if (SheetView* view = viewOf(this)) view->refresh();
}

std::vector<SheetCell> CSheetCtrl::selectedCells() const {
  const SheetView* view = viewOf(this);
  return view ? view->selected() : std::vector<SheetCell>();
}

SheetCell CSheetCtrl::currentCell() const {
  const SheetView* view = viewOf(this);
  return view ? SheetView::cellOf(view->currentIndex()) : SheetCell();
}

void CSheetCtrl::SelectCells(const SheetCell& from, const SheetCell& to) {
  if (SheetView* view = viewOf(this)) view->select(from, to);
}

void CSheetCtrl::EditCell(const SheetCell& cell) {
  if (SheetView* view = viewOf(this)) view->edit(view->indexOf(cell));
}

PixelRect CSheetCtrl::GetCellRect(const SheetCell& cell) const {
  const SheetView* view = viewOf(this);
  if (!view) return {};
  // Qt counts visualRect from the corner of the viewport, so the viewport's own place is added to
  // count from the corner of the control. With the viewport at (40, 20), a cell at (0, 0) is told
  // as (40, 20).
  return native::toPixels(
      view->visualRect(view->indexOf(cell)).translated(view->viewport()->pos()));
}
