/*
 * Lets the rest of the program handle a list of files without caring which of two controls shows
 * it. `look_` decides which one each call goes to, and only that one holds the model. attach()
 * must come first, since the pointers are null until then.
 */
#include "module/scrapbook/FileList.h"

namespace scrapbook {

void FileList::attach(CIconsCtrl& icons, CRowsCtrl& table, std::shared_ptr<FolderModel> model) {
  icons_ = &icons;
  table_ = &table;
  model_ = std::move(model);
  icons.SetDraggable();
  table.SetDraggable();
}

void FileList::setLook(Look look, int thumbnailSide) {
  constexpr int small = 16;
  // Has to be read before `look_` changes, because selected() asks the control that `look_` names.
  // select() at the end gives the same rows to the control that is shown now.
  const std::vector<RowId> chosen = selected();
  look_ = look;
  icons_->SetLook({.side = look == Look::thumbnails ? thumbnailSide : small,
                   .hasNamesBelow = look == Look::thumbnails,
                   .goesDown = look == Look::names});
  icons_->SetModel(isTable() ? nullptr : model_);
  table_->SetModel(isTable() ? model_ : nullptr);
  icons_->ShowWindow(isTable() ? SW_HIDE : SW_SHOW);
  table_->ShowWindow(isTable() ? SW_SHOW : SW_HIDE);
  select(chosen);
}

void FileList::showOrder(const Order& order) {
  // Without a column the table gets -1, which stands for no mark.
  constexpr int none = -1;
  table_->SetSortMark(order.column ? int(*order.column) : none, order.isDescending);
}

void FileList::refresh() {
  if (isTable()) {
    table_->Refresh();
  } else {
    icons_->Refresh();
  }
}

void FileList::refreshCells() {
  if (isTable()) {
    table_->RefreshCells();
  } else {
    icons_->RefreshCells();
  }
}

std::vector<RowId> FileList::selected() const {
  return isTable() ? table_->selectedRows() : icons_->selectedRows();
}

void FileList::select(const std::vector<RowId>& rows) {
  if (isTable()) {
    table_->SelectRows(rows);
    // An empty choice takes the selection away but has no first row to scroll to.
    if (!rows.empty()) table_->EnsureVisible(rows.front());
  } else {
    icons_->SelectRows(rows);
    if (!rows.empty()) icons_->EnsureVisible(rows.front());
  }
}

RowId FileList::current() const {
  return isTable() ? table_->currentRow() : icons_->currentRow();
}

void FileList::editName(RowId row) {
  control().SetFocus();
  if (isTable()) {
    table_->EditCell(row);
  } else {
    icons_->EditCell(row);
  }
}

CWnd& FileList::control() const {
  return isTable() ? static_cast<CWnd&>(*table_) : *icons_;
}

}  // namespace scrapbook
