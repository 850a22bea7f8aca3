#include "windows/dialogs/WNubixTreeCtrlSheet.h"

#include <QEvent>
#include <QTreeWidget>

#include "windows/native/Control.h"

namespace {

/// Keeps the row of the page that is shown in sight in windows of any height, and those beside it
/// as far as there is room.
class RowsInSight : public QObject {
 public:
  explicit RowsInSight(QTreeWidget& tree) : QObject(&tree), tree_(tree) {
    tree.installEventFilter(this);
  }
  bool eventFilter(QObject*, QEvent* event) override {
    const bool isNew = event->type() == QEvent::Show;
    // The tree has taken its height by then.
    if (isNew || event->type() == QEvent::Resize)
      QMetaObject::invokeMethod(
          this, [this, isNew] { reveal(isNew); }, Qt::QueuedConnection);
    return false;
  }

 private:
  /// Rows that are in sight stay under the pointer: a page that needs more room makes the window
  /// grow while its row is being clicked.
  void reveal(bool isNew) {
    QTreeWidgetItem* const chosen = tree_.currentItem();
    // Another row may have come under the pointer then, and look as if it had been chosen.
    if (chosen && !chosen->isSelected()) {
      tree_.selectionModel()->select(tree_.currentIndex(), QItemSelectionModel::ClearAndSelect);
    }
    const QRect seen = tree_.viewport()->rect();
    if (!chosen || (!isNew && seen.contains(tree_.visualItemRect(chosen).center()))) return;
    if (QTreeWidgetItem* const heading = chosen->parent()) {
      tree_.scrollToItem(heading->child(heading->childCount() - 1));
      tree_.scrollToItem(heading);
    }
    tree_.scrollToItem(chosen);
  }

  QTreeWidget& tree_;
};

}  // namespace

std::unique_ptr<native::Window> WNubixTreeCtrlSheet::makeNavigation() {
  auto tree = native::makeControl("QTreeWidget", nullptr, nullptr);
  tree->widget().setFixedWidth(200);
  new RowsInSight(static_cast<QTreeWidget&>(tree->widget()));
  return tree;
}

const MessageMap& WNubixTreeCtrlSheet::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WNubixTreeCtrlSheet>(WTrackingPropSheet::GetMessageMap())
          .notify(TVN_SELCHANGING, sheetTabs, &WNubixTreeCtrlSheet::OnSelChanging);
  return map;
}

HTREEITEM WNubixTreeCtrlSheet::InsertTreeCtrlItem(const std::string& title, HTREEITEM parent,
                                                  CPropertyPage* page, HTREEITEM after) {
  CTreeCtrl* const tree = GetTreeCtrl();
  if (!tree) return {};
  const HTREEITEM item = tree->InsertItem(title, parent, after);
  if (page) pageOf_[item.number()] = page;
  if (page && GetPageIndex(page) < 0) AddPage(*page);
  return item;
}

HTREEITEM WNubixTreeCtrlSheet::InsertTreeCtrlItem(const std::string& title, HTREEITEM parent,
                                                  MakePage make) {
  const HTREEITEM item = InsertTreeCtrlItem(title, parent);
  if (make) notMade_[item.number()] = std::move(make);
  return item;
}

bool WNubixTreeCtrlSheet::ShowPageOf(HTREEITEM item) {
  CPropertyPage* const page = pageBelow(item);
  return page && SetActivePage(GetPageIndex(page));
}

void WNubixTreeCtrlSheet::addToNavigation(CPropertyPage& page) {
  const bool isThere = std::any_of(pageOf_.begin(), pageOf_.end(),
                                   [&](const auto& each) { return each.second == &page; });
  if (!isThere) InsertTreeCtrlItem(page.caption(), TVI_ROOT, &page);
}

void WNubixTreeCtrlSheet::showInNavigation(int index) {
  if (following_) return;
  for (const auto& [item, page] : pageOf_) {
    if (page != GetPage(index)) continue;
    following_ = true;
    GetTreeCtrl()->SelectItem(HTREEITEM(item));
    following_ = false;
  }
}

CPropertyPage* WNubixTreeCtrlSheet::pageBelow(HTREEITEM item) {
  if (auto maker = notMade_.extract(item.number())) {
    made_.push_back(maker.mapped()());
    pageOf_[item.number()] = made_.back().get();
    AddPage(*made_.back());
  }
  if (const auto found = pageOf_.find(item.number()); found != pageOf_.end()) return found->second;
  for (const HTREEITEM child : GetTreeCtrl()->children(item)) {
    if (CPropertyPage* page = pageBelow(child)) return page;
  }
  return nullptr;
}

LRESULT WNubixTreeCtrlSheet::OnSelChanging(NMTREEVIEW& change) {
  if (following_) return 0;
  CPropertyPage* const page = pageBelow(change.item);
  // A heading stays chosen while the first of its pages is shown.
  if (!pageOf_.contains(change.item.number())) GetTreeCtrl()->Expand(change.item);
  following_ = true;
  const bool isRefused = page && !SetActivePage(GetPageIndex(page));
  following_ = false;
  return isRefused;
}
