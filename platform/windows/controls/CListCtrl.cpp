#include "windows/controls/CListCtrl.h"

#include <QTreeView>
#include <algorithm>

#include "windows/native/ListView.h"
#include "windows/native/ThemeIcon.h"

namespace {

QAbstractItemView* itemViewOf(const CWnd* window) {
  return qobject_cast<QAbstractItemView*>(native::widgetOf(window));
}

native::ListRows* rowsOf(const CWnd* window) {
  const QAbstractItemView* view = itemViewOf(window);
  return view ? static_cast<native::ListRows*>(view->model()) : nullptr;
}

QStandardItem* cellOf(const CWnd* window, int index, int column = 0) {
  const native::ListRows* rows = rowsOf(window);
  return rows ? rows->item(index, column) : nullptr;
}

QModelIndex placeOf(const CWnd* window, int index) {
  const native::ListRows* rows = rowsOf(window);
  return rows ? rows->index(index, 0) : QModelIndex();
}

}  // namespace

std::unique_ptr<native::Window> CListCtrl::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QTreeView", this, native::widgetOf(create.parent));
}

int CListCtrl::InsertColumn(int index, const std::string& title, int width) {
  native::ListRows* rows = rowsOf(this);
  if (!rows) return -1;
  if (index < 0 || index > rows->columnCount()) index = rows->columnCount();
  rows->insertColumn(index);
  rows->setHorizontalHeaderItem(index, new QStandardItem(native::toQt(title)));
  auto* table = qobject_cast<QTreeView*>(itemViewOf(this));
  if (table && width > 0) table->setColumnWidth(index, width);
  return index;
}

int CListCtrl::InsertItem(int index, const std::string& text) {
  native::ListRows* rows = rowsOf(this);
  if (!rows) return -1;
  if (index < 0 || index > rows->rowCount()) index = rows->rowCount();
  rows->insertRow(index, rows->make(native::toQt(text)));
  return index;
}

void CListCtrl::DeleteItem(int index) {
  if (native::ListRows* rows = rowsOf(this)) rows->removeRow(index);
}

void CListCtrl::DeleteAllItems() {
  if (native::ListRows* rows = rowsOf(this)) rows->removeRows(0, rows->rowCount());
}

int CListCtrl::GetItemCount() const {
  return rowsOf(this) ? rowsOf(this)->rowCount() : 0;
}

void CListCtrl::SetItemText(int index, int column, const std::string& text) {
  if (QStandardItem* cell = cellOf(this, index, column)) {
    cell->setText(native::toQt(text));
  } else if (cellOf(this, index)) {
    auto* made = new QStandardItem(native::toQt(text));
    made->setEditable(false);
    rowsOf(this)->setItem(index, column, made);
  }
}

std::string CListCtrl::GetItemText(int index, int column) const {
  const QStandardItem* cell = cellOf(this, index, column);
  return cell ? cell->text().toStdString() : std::string();
}

void CListCtrl::SetItemIcon(int index, const std::string& name) {
  if (QStandardItem* cell = cellOf(this, index)) cell->setIcon(native::themeIcon(name));
}

void CListCtrl::SetItemBitmap(int index, const CBitmap& picture) {
  if (QStandardItem* cell = cellOf(this, index)) cell->setIcon(native::toIcon(picture));
}

void CListCtrl::SetItemData(int index, Parameter data) {
  if (QStandardItem* cell = cellOf(this, index)) {
    cell->setData(QVariant::fromValue(std::move(data)));
  }
}

Parameter CListCtrl::GetItemData(int index) const {
  const QStandardItem* cell = cellOf(this, index);
  return cell ? cell->data().value<Parameter>() : Parameter();
}

std::vector<int> CListCtrl::selectedItems() const {
  std::vector<int> chosen;
  if (const QAbstractItemView* view = itemViewOf(this)) {
    for (const QModelIndex& index : view->selectionModel()->selectedIndexes()) {
      if (index.column() == 0) chosen.push_back(index.row());
    }
  }
  std::sort(chosen.begin(), chosen.end());
  return chosen;
}

int CListCtrl::GetSelectionMark() const {
  const std::vector<int> chosen = selectedItems();
  return chosen.empty() ? -1 : chosen.front();
}

void CListCtrl::SelectItem(int index, bool on) {
  const QModelIndex place = placeOf(this, index);
  if (!place.isValid()) return;
  QAbstractItemView& view = *itemViewOf(this);
  if (on) view.setCurrentIndex(place);
  view.selectionModel()->select(
      place, QItemSelectionModel::Rows |
                 (on ? QItemSelectionModel::Select : QItemSelectionModel::Deselect));
}

void CListCtrl::EnsureVisible(int index) {
  if (QAbstractItemView* view = itemViewOf(this)) view->scrollTo(placeOf(this, index));
}

void CListCtrl::EditLabel(int index) {
  if (QAbstractItemView* view = itemViewOf(this)) view->edit(placeOf(this, index));
}

int CListCtrl::HitTest(PixelPoint point) const {
  return itemViewOf(this) ? itemViewOf(this)->indexAt(native::toQt(point)).row() : -1;
}

PixelRect CListCtrl::GetItemRect(int index) const {
  return itemViewOf(this) ? native::toPixels(itemViewOf(this)->visualRect(placeOf(this, index)))
                          : PixelRect();
}
