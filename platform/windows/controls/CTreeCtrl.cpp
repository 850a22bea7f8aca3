/*
 * Keeps a tree of entries in a native tree widget and names them to callers by handles instead of
 * pointers. Each call turns its handle into Qt's item first, and most do nothing or answer with an
 * empty value when no item is found. Entries at the top have no parent in Qt, so the invisible
 * root item stands in wherever a holder is needed. The widget owns the entries, and no pointer to
 * them is kept here between calls.
 */
#include "windows/controls/CTreeCtrl.h"

#include "windows/native/ThemeIcon.h"
#include "windows/native/TreeWidget.h"

using native::TreeWidget;

namespace {

TreeWidget* treeOf(const CWnd* window) {
  return dynamic_cast<TreeWidget*>(native::widgetOf(window));
}

// An item that is found also proves that the tree exists, so callers may then use treeOf without a
// check.
QTreeWidgetItem* itemOf(const CWnd* window, HTREEITEM item) {
  const TreeWidget* tree = treeOf(window);
  return tree ? tree->find(item) : nullptr;
}

/// The entry that holds others; for the root one that is not to be seen.
QTreeWidgetItem* holderOf(const CWnd* window, HTREEITEM parent) {
  const TreeWidget* tree = treeOf(window);
  if (!tree) return nullptr;
  // TVI_ROOT equals a default HTREEITEM, so an empty handle passed as a parent means the topmost
  // level and not "nothing".
  return parent == TVI_ROOT ? tree->invisibleRootItem() : tree->find(parent);
}

// Counts among the entries of the same holder and never goes up or down a level. Qt's child gives
// null outside the row: of three entries the last has index 2, so a distance of 1 asks for 3 and
// finds none; before the first it asks for -1.
QTreeWidgetItem* neighbour(const CWnd* window, HTREEITEM item, int distance) {
  QTreeWidgetItem* own = itemOf(window, item);
  if (!own) return nullptr;
  const QTreeWidgetItem* holder = own->parent() ? own->parent() : holderOf(window, TVI_ROOT);
  return holder->child(holder->indexOfChild(own) + distance);
}

}  // namespace

std::unique_ptr<native::Window> CTreeCtrl::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<TreeWidget>(this, native::widgetOf(create.parent));
}

HTREEITEM CTreeCtrl::InsertItem(const std::string& text, HTREEITEM parent, HTREEITEM after) {
  QTreeWidgetItem* holder = holderOf(this, parent);
  if (!holder) return {};
  QTreeWidgetItem* item = treeOf(this)->make(native::toQt(text));
  // The end is the place unless something better is found below. An `after` that names no entry
  // also leads here.
  int place = holder->childCount();
  if (after == TVI_FIRST) {
    place = 0;
  } else if (QTreeWidgetItem* before = itemOf(this, after)) {
    // An entry under another parent has the index -1 here and leaves the place at the end. Of
    // three children, the second has the index 1, so the new one goes to 2 and the third moves on.
    if (const int found = holder->indexOfChild(before); found >= 0) place = found + 1;
  }
  // From here on the tree owns the entry.
  holder->insertChild(place, item);
  return TreeWidget::handleOf(item);
}

void CTreeCtrl::DeleteItem(HTREEITEM item) {
  QTreeWidgetItem* const own = itemOf(this, item);
  if (!own) return;
  // Whoever hears now that another one is chosen may still look at it and what it holds.
  QTreeWidgetItem* const holder = own->parent() ? own->parent() : holderOf(this, TVI_ROOT);
  // takeChild only unhooks the entry and hands it over; the delete then frees it together with all
  // that is under it.
  delete holder->takeChild(holder->indexOfChild(own));
}

void CTreeCtrl::DeleteAllItems() {
  if (TreeWidget* tree = treeOf(this)) tree->clear();
}

int CTreeCtrl::GetCount() const {
  const TreeWidget* tree = treeOf(this);
  return tree ? tree->count() : 0;
}

std::string CTreeCtrl::GetItemText(HTREEITEM item) const {
  const QTreeWidgetItem* own = itemOf(this, item);
  return own ? own->text(0).toStdString() : std::string();
}

void CTreeCtrl::SetItemText(HTREEITEM item, const std::string& text) {
  if (QTreeWidgetItem* own = itemOf(this, item)) own->setText(0, native::toQt(text));
}

void CTreeCtrl::SetItemIcon(HTREEITEM item, const std::string& name) {
  if (QTreeWidgetItem* own = itemOf(this, item)) own->setIcon(0, native::themeIcon(name));
}

void CTreeCtrl::SetItemBitmap(HTREEITEM item, const CBitmap& picture) {
  if (QTreeWidgetItem* own = itemOf(this, item)) own->setIcon(0, native::toIcon(picture));
}

void CTreeCtrl::SetItemBold(HTREEITEM item, bool on) {
  QTreeWidgetItem* own = itemOf(this, item);
  if (!own) return;
  // The font is a copy and must be set again to show. Starting from the entry's own one keeps what
  // else was set on it.
  QFont font = own->font(0);
  font.setBold(on);
  own->setFont(0, font);
}

void CTreeCtrl::SetItemData(HTREEITEM item, Parameter data) {
  if (QTreeWidgetItem* own = itemOf(this, item)) {
    // Qt compares them as numbers, and would keep the old one of two records.
    own->setData(0, Qt::UserRole, {});
    own->setData(0, Qt::UserRole, QVariant::fromValue(std::move(data)));
  }
}

Parameter CTreeCtrl::GetItemData(HTREEITEM item) const {
  const QTreeWidgetItem* own = itemOf(this, item);
  // An entry that was never given data answers with a default Parameter.
  return own ? own->data(0, Qt::UserRole).value<Parameter>() : Parameter();
}

void CTreeCtrl::SetCheck(HTREEITEM item, int check) {
  if (TreeWidget* tree = treeOf(this)) {
    // Each number other than 0 and 1 means mixed, not only 2.
    tree->setCheck(item, check == 0   ? Qt::Unchecked
                         : check == 1 ? Qt::Checked
                                      : Qt::PartiallyChecked);
  }
}

int CTreeCtrl::GetCheck(HTREEITEM item) const {
  const QTreeWidgetItem* own = itemOf(this, item);
  // Qt calls an entry without a box unchecked, so 0 can also mean that there is no box to tick.
  if (!own || own->checkState(0) == Qt::Unchecked) return 0;
  return own->checkState(0) == Qt::Checked ? 1 : 2;
}

void CTreeCtrl::SetItemHasChildren(HTREEITEM item, bool on) {
  if (QTreeWidgetItem* own = itemOf(this, item)) {
    // Turned on, the sign stays even if the branch turns out to be empty when it is filled. Turned
    // off, it depends on whether there are children.
    own->setChildIndicatorPolicy(on ? QTreeWidgetItem::ShowIndicator
                                    : QTreeWidgetItem::DontShowIndicatorWhenChildless);
  }
}

HTREEITEM CTreeCtrl::GetChildItem(HTREEITEM parent) const {
  const QTreeWidgetItem* holder = holderOf(this, parent);
  return holder ? TreeWidget::handleOf(holder->child(0)) : HTREEITEM();
}

HTREEITEM CTreeCtrl::GetParentItem(HTREEITEM item) const {
  const QTreeWidgetItem* own = itemOf(this, item);
  // Qt gives null as the parent of a topmost entry; the invisible root is not told to callers.
  return own ? TreeWidget::handleOf(own->parent()) : HTREEITEM();
}

HTREEITEM CTreeCtrl::GetNextSiblingItem(HTREEITEM item) const {
  return TreeWidget::handleOf(neighbour(this, item, 1));
}

HTREEITEM CTreeCtrl::GetPrevSiblingItem(HTREEITEM item) const {
  return TreeWidget::handleOf(neighbour(this, item, -1));
}

std::vector<HTREEITEM> CTreeCtrl::children(HTREEITEM parent) const {
  std::vector<HTREEITEM> found;
  if (const QTreeWidgetItem* holder = holderOf(this, parent)) {
    for (int i = 0; i < holder->childCount(); ++i) {
      found.push_back(TreeWidget::handleOf(holder->child(i)));
    }
  }
  return found;
}

HTREEITEM CTreeCtrl::GetSelectedItem() const {
  const TreeWidget* tree = treeOf(this);
  return tree ? TreeWidget::handleOf(tree->currentItem()) : HTREEITEM();
}

void CTreeCtrl::SelectItem(HTREEITEM item) {
  // A handle that names no entry is not stopped here, as it is where itemOf is used: the tree is
  // then asked to have no current entry.
  if (TreeWidget* tree = treeOf(this)) tree->setCurrentItem(tree->find(item));
}

void CTreeCtrl::Expand(HTREEITEM item, bool open) {
  if (QTreeWidgetItem* own = itemOf(this, item)) own->setExpanded(open);
}

bool CTreeCtrl::IsExpanded(HTREEITEM item) const {
  const QTreeWidgetItem* own = itemOf(this, item);
  return own && own->isExpanded();
}

void CTreeCtrl::EnsureVisible(HTREEITEM item) {
  if (TreeWidget* tree = treeOf(this)) tree->scrollToItem(tree->find(item));
}

void CTreeCtrl::EditLabel(HTREEITEM item) {
  if (QTreeWidgetItem* own = itemOf(this, item)) treeOf(this)->editItem(own);
}

HTREEITEM CTreeCtrl::HitTest(PixelPoint point) const {
  const TreeWidget* tree = treeOf(this);
  // Qt counts this point from the corner of the viewport, as it does the rectangle in GetItemRect,
  // so places from one fit the other without a shift.
  return tree ? TreeWidget::handleOf(tree->itemAt(native::toQt(point))) : HTREEITEM();
}

PixelRect CTreeCtrl::GetItemRect(HTREEITEM item) const {
  const QTreeWidgetItem* own = itemOf(this, item);
  // Qt gives an empty rectangle for an entry inside a closed branch.
  return own ? native::toPixels(treeOf(this)->visualItemRect(own)) : PixelRect();
}
