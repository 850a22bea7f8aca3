#include "windows/controls/CIconsCtrl.h"

#include "windows/native/IconsView.h"

using native::IconsView;
using native::Rows;

namespace {

IconsView* viewOf(const CWnd* window) {
  return dynamic_cast<IconsView*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CIconsCtrl::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<IconsView>(this, native::widgetOf(create.parent));
}

void CIconsCtrl::SetLook(const IconsLook& look) {
  if (IconsView* view = viewOf(this)) view->setLook(look);
}

void CIconsCtrl::SetModel(std::shared_ptr<RowModel> model) {
  if (IconsView* view = viewOf(this)) view->rows().setSource(std::move(model));
}

void CIconsCtrl::Refresh() {
  if (IconsView* view = viewOf(this)) view->refresh();
}

void CIconsCtrl::RefreshCells() {
  if (IconsView* view = viewOf(this)) view->refreshCells();
}

std::vector<RowId> CIconsCtrl::selectedRows() const {
  const IconsView* view = viewOf(this);
  return view ? view->selected() : std::vector<RowId>();
}

RowId CIconsCtrl::currentRow() const {
  const IconsView* view = viewOf(this);
  return view ? Rows::idOf(view->currentIndex()) : topRow;
}

void CIconsCtrl::SelectRows(const std::vector<RowId>& rows) {
  if (IconsView* view = viewOf(this)) view->select(rows);
}

void CIconsCtrl::EnsureVisible(RowId row) {
  if (IconsView* view = viewOf(this)) view->scrollTo(view->rows().indexOf(row));
}

void CIconsCtrl::EditCell(RowId row) {
  IconsView* const view = viewOf(this);
  const QModelIndex cell = view ? view->rows().indexOf(row) : QModelIndex();
  if (cell.isValid()) view->edit(cell);
}

RowId CIconsCtrl::HitTest(PixelPoint point) const {
  const IconsView* view = viewOf(this);
  return view ? Rows::idOf(view->indexAt(native::toQt(point) - view->viewport()->pos())) : topRow;
}

PixelRect CIconsCtrl::GetRowRect(RowId row) const {
  IconsView* const view = viewOf(this);
  if (!view) return {};
  const QRect place = view->visualRect(view->rows().indexOf(row));
  return native::toPixels(place.translated(view->viewport()->pos()));
}

void CIconsCtrl::SetDraggable(bool on) {
  if (IconsView* view = viewOf(this)) view->setDraggable(on);
}

void CIconsCtrl::ShowSpot(RowId row) {
  if (IconsView* view = viewOf(this)) view->showSpot(row);
}
