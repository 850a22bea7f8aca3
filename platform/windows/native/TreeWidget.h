// The tree behind CTreeCtrl.
#pragma once

#include <QTreeWidget>
#include <unordered_map>

#include "windows/controls/CTreeCtrl.h"
#include "windows/native/Control.h"

namespace native {

class TreeWidget : public Control<QTreeWidget, CTreeCtrl> {
 public:
  TreeWidget(CWnd* object, QWidget* parent);
  ~TreeWidget() override;

  /// An entry that has no place yet.
  QTreeWidgetItem* make(const QString& text);
  /// Null for an entry that has gone.
  QTreeWidgetItem* find(HTREEITEM item) const;
  static HTREEITEM handleOf(const QTreeWidgetItem* item);

  void setCheck(HTREEITEM item, Qt::CheckState state);
  void sort(QTreeWidgetItem& holder, const CTreeCtrl::Before& isBefore);
  int count() const { return static_cast<int>(items_.size()); }

  /// Runs a change of which the dialog hears nothing.
  template <class Change>
  void quietly(Change change) {
    const bool outer = std::exchange(quiet_, true);
    change();
    quiet_ = outer;
  }

 protected:
  /// The user has ticked the box of an entry.
  virtual void onTick(HTREEITEM item);
  void startDrag(Qt::DropActions actions) override;

 private:
  class Item;

  void tellChoice(QTreeWidgetItem* now, QTreeWidgetItem* before);
  void tellExpansion(QTreeWidgetItem& item, bool expands);
  void tellCheck(QTreeWidgetItem& item);

  std::unordered_map<std::uint32_t, Item*> items_;
  /// While sorting.
  const CTreeCtrl::Before* isBefore_ = nullptr;
  bool quiet_ = false;
};

}  // namespace native
