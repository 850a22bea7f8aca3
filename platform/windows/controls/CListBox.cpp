#include "windows/controls/CListBox.h"

#include <QListWidget>
#include <QSignalBlocker>
#include <algorithm>

#include "base/Text.h"
#include "windows/native/Control.h"
#include "windows/native/ThemeIcon.h"

namespace {

constexpr int dataRole = Qt::UserRole;

QListWidget* listOf(const CWnd* window) {
  return qobject_cast<QListWidget*>(native::widgetOf(window));
}

QListWidgetItem* itemOf(const CWnd* window, int index) {
  const QListWidget* list = listOf(window);
  return list ? list->item(index) : nullptr;
}

}  // namespace

std::unique_ptr<native::Window> CListBox::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QListWidget", this, native::widgetOf(create.parent));
}

int CListBox::InsertString(int index, const std::string& text) {
  QListWidget* list = listOf(this);
  if (!list) return -1;
  const QSignalBlocker quiet(list);
  auto* item = new QListWidgetItem(native::toQt(text));
  list->insertItem(index < 0 ? list->count() : index, item);
  return list->row(item);
}

void CListBox::DeleteString(int index) {
  QListWidget* list = listOf(this);
  if (!list) return;
  const QSignalBlocker quiet(list);
  delete list->takeItem(index);
}

void CListBox::ResetContent() {
  QListWidget* list = listOf(this);
  if (!list) return;
  const QSignalBlocker quiet(list);
  list->clear();
}

int CListBox::GetCount() const {
  return listOf(this) ? listOf(this)->count() : 0;
}

std::string CListBox::GetText(int index) const {
  const QListWidgetItem* item = itemOf(this, index);
  return item ? item->text().toStdString() : std::string();
}

void CListBox::SetText(int index, const std::string& text) {
  if (QListWidgetItem* item = itemOf(this, index)) item->setText(native::toQt(text));
}

void CListBox::SetItemData(int index, Parameter data) {
  if (QListWidgetItem* item = itemOf(this, index)) {
    item->setData(dataRole, QVariant::fromValue(std::move(data)));
  }
}

Parameter CListBox::GetItemData(int index) const {
  const QListWidgetItem* item = itemOf(this, index);
  return item ? item->data(dataRole).value<Parameter>() : Parameter();
}

void CListBox::SetItemIcon(int index, const std::string& name) {
  if (QListWidgetItem* item = itemOf(this, index)) item->setIcon(native::themeIcon(name));
}

void CListBox::SetItemBitmap(int index, const CBitmap& picture) {
  if (QListWidgetItem* item = itemOf(this, index)) item->setIcon(native::toIcon(picture));
}

void CListBox::SetCheck(int index, bool on) {
  if (QListWidgetItem* item = itemOf(this, index)) {
    item->setCheckState(on ? Qt::Checked : Qt::Unchecked);
  }
}

bool CListBox::GetCheck(int index) const {
  const QListWidgetItem* item = itemOf(this, index);
  return item && item->checkState() == Qt::Checked;
}

int CListBox::FindStringExact(const std::string& text, int after) const {
  for (int i = after + 1; i < GetCount(); ++i) {
    if (equalsIgnoringCase(GetText(i), text)) return i;
  }
  return -1;
}

int CListBox::FindString(const std::string& start, int after) const {
  for (int i = after + 1; i < GetCount(); ++i) {
    if (startsWithIgnoringCase(GetText(i), start)) return i;
  }
  return -1;
}

int CListBox::GetCurSel() const {
  const std::vector<int> chosen = GetSelItems();
  return chosen.empty() ? -1 : chosen.front();
}

void CListBox::SetCurSel(int index) {
  QListWidget* list = listOf(this);
  if (!list) return;
  const QSignalBlocker quiet(list);
  list->setCurrentRow(index);
  if (index < 0) list->clearSelection();
}

void CListBox::SetSel(int index, bool on) {
  QListWidget* list = listOf(this);
  if (!list) return;
  const QSignalBlocker quiet(list);
  if (QListWidgetItem* item = list->item(index)) item->setSelected(on);
}

bool CListBox::GetSel(int index) const {
  const QListWidgetItem* item = itemOf(this, index);
  return item && item->isSelected();
}

std::vector<int> CListBox::GetSelItems() const {
  std::vector<int> chosen;
  if (const QListWidget* list = listOf(this)) {
    for (const QModelIndex& index : list->selectionModel()->selectedIndexes()) {
      chosen.push_back(index.row());
    }
  }
  std::sort(chosen.begin(), chosen.end());
  return chosen;
}

PixelRect CListBox::GetItemRect(int index) const {
  const QListWidgetItem* item = itemOf(this, index);
  return item ? native::toPixels(item->listWidget()->visualItemRect(item)) : PixelRect();
}
