// The rows behind CListCtrl, and the two ways to show them: in columns (QTreeView) or as icons
// (QListView).
#pragma once

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QStandardItemModel>

#include "windows/controls/CListCtrl.h"
#include "windows/native/Control.h"

namespace native {

class ListRows : public QStandardItemModel {
 public:
  using Before = CListCtrl::Before;

  using QStandardItemModel::QStandardItemModel;

  /// The first cell of a row, which knows its data.
  QStandardItem* make(const QString& text);
  void sortBy(const Before& isBefore);

 private:
  class Cell;

  /// While sorting.
  const Before* isBefore_ = nullptr;
};

template <class View>
class ListView : public Control<View, CListCtrl> {
 public:
  ListView(CWnd* object, QWidget* parent) : Control<View, CListCtrl>(object, parent) { prepare(); }

 protected:
  void keyPressEvent(QKeyEvent* event) override {
    const int key = event->key();
    const bool isReturn = key == Qt::Key_Return || key == Qt::Key_Enter;
    const bool isTaken = (isReturn && tellOf(LVN_RETURN, this->currentIndex()) != 0) ||
                         (key == Qt::Key_Delete && tellOf(LVN_DELETE, this->currentIndex()) != 0);
    if (!isTaken) Control<View, CListCtrl>::keyPressEvent(event);
  }
  void startDrag(Qt::DropActions) override { tellOf(LVN_BEGINDRAG, this->currentIndex()); }

 private:
  void prepare();
  LRESULT tellOf(NotificationWith<NMLISTVIEW> code, const QModelIndex& index,
                 std::string text = {}) {
    NMLISTVIEW record{index.row(), std::max(index.column(), 0), std::move(text)};
    return this->tell(code, record);
  }
};

}  // namespace native
