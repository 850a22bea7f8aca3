/*
 * Sorts the rows of CListCtrl and turns the signals of either view into its notifications. prepare
 * is called once by the constructor and connects everything; a view learns the program's answer
 * from the result of tellOf, where 0 permits an edit.
 */
#include "windows/native/ListView.h"

#include <QHeaderView>
#include <QListView>
#include <QTreeView>

#include "windows/native/LabelDelegate.h"

namespace native {

class ListRows::Cell : public QStandardItem {
 public:
  using QStandardItem::QStandardItem;

  // Compares the data of the cells, not their texts. Outside sortBy there is no order, and no cell
  // comes before another.
  bool operator<(const QStandardItem& other) const override {
    const auto* rows = static_cast<const ListRows*>(model());
    return rows->isBefore_ &&
           (*rows->isBefore_)(data().value<Parameter>(), other.data().value<Parameter>());
  }
};

QStandardItem* ListRows::make(const QString& text) {
  return new Cell(text);
}

// The order is borrowed for this call only, so isBefore_ must be cleared before the caller's
// function goes away.
void ListRows::sortBy(const Before& isBefore) {
  isBefore_ = &isBefore;
  sort(0);
  isBefore_ = nullptr;
}

template <class View>
void ListView<View>::prepare() {
  this->setModel(new ListRows(this));
  this->setEditTriggers(View::NoEditTriggers);
  this->setItemDelegate(new LabelDelegate(
      this, [this](const QModelIndex& index) { return tellOf(LVN_BEGINLABELEDIT, index) == 0; },
      [this](const QModelIndex& index, const std::string& text) {
        return tellOf(LVN_ENDLABELEDIT, index, text) == 0;
      }));
  QObject::connect(this->selectionModel(), &QItemSelectionModel::selectionChanged, this,
                   [this] { tellOf(LVN_ITEMCHANGED, this->currentIndex()); });
  QObject::connect(this, &View::clicked, this,
                   [this](const QModelIndex& index) { tellOf(LVN_CLICK, index); });
  QObject::connect(this, &View::doubleClicked, this,
                   [this](const QModelIndex& index) { tellOf(LVN_DBLCLK, index); });
  if constexpr (std::is_same_v<View, QTreeView>) {
    this->setRootIsDecorated(false);
    this->setProperty("table", true);
    this->setUniformRowHeights(true);
    this->setAllColumnsShowFocus(true);
    this->header()->setSectionsClickable(true);
    QObject::connect(this->header(), &QHeaderView::sectionClicked, this, [this](int column) {
      // A heading belongs to no row, hence -1.
      NMLISTVIEW clicked{-1, column};
      this->tell(LVN_COLUMNCLICK, clicked);
    });
  }
}

// prepare is defined here and not in the header, so each view in use must be instantiated here.
template class ListView<QTreeView>;
template class ListView<QListView>;

}  // namespace native
