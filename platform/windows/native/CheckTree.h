// The tree behind WCheckTree.
#pragma once

#include "windows/controls/WCheckTree.h"
#include "windows/native/TreeWidget.h"

namespace native {

// Joins a tree widget to WCheckTree: each tick is passed to that object first and then to the base
// class.
class CheckTree : public TreeWidget {
 public:
  using TreeWidget::TreeWidget;

  bool hasBox(HTREEITEM item) const {
    // Qt answers an invalid value where no check state was set; an unticked box has a valid one.
    const QTreeWidgetItem* const own = find(item);
    return own && own->data(0, Qt::CheckStateRole).isValid();
  }

 protected:
  std::unique_ptr<CWnd> makeObject() override { return std::make_unique<WCheckTree>(); }

  void onTick(HTREEITEM item) override {
    auto& tree = static_cast<WCheckTree&>(objectOrNew());
    tree.SetCheckState(item, WCheckTree::State(tree.GetCheck(item)));
    TreeWidget::onTick(item);
  }
};

}  // namespace native
