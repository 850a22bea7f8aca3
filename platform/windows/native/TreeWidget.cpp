/*
 * Joins a Qt tree to its dialog: entries are known outside by numbered handles, and Qt's signals
 * become notifications to the owner. The items keep the table from number to entry up to date
 * themselves, from construction to destruction. Choosing and expanding are first announced and
 * then confirmed, and a nonzero answer to the announcement makes the tree go back. Changes run
 * through quietly skip both of these.
 */
#include "windows/native/TreeWidget.h"

#include "windows/native/LabelDelegate.h"

namespace native {

/// Knows its number, and takes it out of the table at its end.
class TreeWidget::Item : public QTreeWidgetItem {
 public:
  Item(TreeWidget& tree, const QString& text) : tree_(tree), handle_(++last_) {
    setText(0, text);
    setFlags(flags() | Qt::ItemIsEditable);
    // The counter is shared by all trees and only goes up, so the handle of a deleted entry does
    // not lead to a later one.
    tree_.items_[handle_.number()] = this;
  }
  ~Item() override { tree_.items_.erase(handle_.number()); }

  HTREEITEM handle() const { return handle_; }

  bool operator<(const QTreeWidgetItem& other) const override {
    // Outside sort there is no rule to compare by, and no entry comes before another.
    return tree_.isBefore_ && (*tree_.isBefore_)(handle_, handleOf(&other));
  }

  /// As the program knows it.
  Qt::CheckState check = Qt::Unchecked;

 private:
  static inline std::uint32_t last_ = 0;

  TreeWidget& tree_;
  const HTREEITEM handle_;
};

TreeWidget::TreeWidget(CWnd* object, QWidget* parent) : Control(object, parent) {
  setHeaderHidden(true);
  setUniformRowHeights(true);
  // Entries are editable, but no click or key starts it by itself; the program must ask for it.
  setEditTriggers(NoEditTriggers);
  setItemDelegate(new LabelDelegate(
      this,
      [this](const QModelIndex& index) {
        // An answer other than 0 refuses, both here and when the new text is offered below.
        NMTREEVIEW begins{handleOf(itemFromIndex(index))};
        return tell(TVN_BEGINLABELEDIT, begins) == 0;
      },
      [this](const QModelIndex& index, const std::string& text) {
        NMTREEVIEW ends{handleOf(itemFromIndex(index)), {}, false, text};
        return tell(TVN_ENDLABELEDIT, ends) == 0;
      }));
  connect(this, &QTreeWidget::currentItemChanged, this, &TreeWidget::tellChoice);
  connect(this, &QTreeWidget::itemExpanded, this,
          [this](QTreeWidgetItem* item) { tellExpansion(*item, true); });
  connect(this, &QTreeWidget::itemCollapsed, this,
          [this](QTreeWidgetItem* item) { tellExpansion(*item, false); });
  connect(this, &QTreeWidget::itemChanged, this,
          [this](QTreeWidgetItem* item) { tellCheck(*item); });
  connect(this, &QTreeWidget::itemDoubleClicked, this, [this](const QTreeWidgetItem* item) {
    NMTREEVIEW clicked{handleOf(item)};
    tell(TVN_DBLCLK, clicked);
  });
}

TreeWidget::~TreeWidget() {
  // Now, while the table of the entries still stands.
  quietly([this] { clear(); });
}

QTreeWidgetItem* TreeWidget::make(const QString& text) {
  return new Item(*this, text);
}

QTreeWidgetItem* TreeWidget::find(HTREEITEM item) const {
  const auto found = items_.find(item.number());
  return found == items_.end() ? nullptr : found->second;
}

HTREEITEM TreeWidget::handleOf(const QTreeWidgetItem* item) {
  const auto* ours = dynamic_cast<const Item*>(item);
  return ours ? ours->handle() : HTREEITEM();
}

void TreeWidget::setCheck(HTREEITEM handle, Qt::CheckState state) {
  const auto found = items_.find(handle.number());
  if (found == items_.end()) return;
  // Must come before setCheckState, which raises itemChanged at once: tellCheck then finds both
  // states equal and stays silent. The other way round, the program's own change would be told as
  // a tick by the user.
  found->second->check = state;
  found->second->setCheckState(0, state);
}

void TreeWidget::sort(QTreeWidgetItem& holder, const CTreeCtrl::Before& isBefore) {
  // Borrowed for the length of this call, for the operator< of the items.
  isBefore_ = &isBefore;
  holder.sortChildren(0, Qt::AscendingOrder);
  isBefore_ = nullptr;
}

void TreeWidget::tellChoice(QTreeWidgetItem* now, QTreeWidgetItem* before) {
  if (quiet_) return;
  NMTREEVIEW change{handleOf(now), handleOf(before)};
  if (tell(TVN_SELCHANGING, change) != 0) {
    // Looks the old entry up again, because the handler may have deleted it; the tree is then left
    // without a current entry.
    return quietly([&] { setCurrentItem(find(change.old)); });
  }
  tell(TVN_SELCHANGED, change);
}

void TreeWidget::tellExpansion(QTreeWidgetItem& item, bool expands) {
  if (quiet_) return;
  NMTREEVIEW change{handleOf(&item), {}, expands};
  // Qt tells afterwards, but before it paints: what is filled in now comes in time, and what is
  // refused is never seen.
  if (tell(TVN_ITEMEXPANDING, change) != 0) {
    return quietly([&] {
      // The reference may be dead by now if the handler removed the entry, so only its handle is
      // used.
      if (QTreeWidgetItem* still = find(change.item)) still->setExpanded(!expands);
    });
  }
  tell(TVN_ITEMEXPANDED, change);
}

void TreeWidget::tellCheck(QTreeWidgetItem& item) {
  auto& ours = static_cast<Item&>(item);
  // itemChanged also comes for a new text. Only a state that differs from the remembered one is a
  // tick. The cast above relies on entries having been made by make.
  if (ours.checkState(0) == ours.check) return;
  ours.check = ours.checkState(0);
  onTick(ours.handle());
}

void TreeWidget::onTick(HTREEITEM item) {
  NMTREEVIEW ticked{item};
  tell(TVN_CHECKED, ticked);
}

// Does not call Qt's version, so no drag of Qt's begins; the owner hears of it and does the rest.
void TreeWidget::startDrag(Qt::DropActions) {
  NMTREEVIEW dragged{handleOf(currentItem())};
  tell(TVN_BEGINDRAG, dragged);
}

}  // namespace native
