// The panel that shows the drawing as a tree. What is chosen there is selected in the drawing, and
// the other way round; a page or a layer becomes the one that is worked on.
#pragma once

#include "document/Selection.h"
#include "document/WNodeHandle.h"
#include "framework/WDrawDockPPage.h"
#include "module/objectmanager/DrawingTree.h"
#include "module/objectmanager/TreeDrop.h"
#include "names/dialogs/ObjectManager.h"

class WObjMgrDockWnd : public WDrawDockPPage {
 public:
  WObjMgrDockWnd();

  /// Of the row where the keyboard is.
  void RenameCaretItem();
  void ActivateCaretItem() { choose(tree().currentRow()); }
  void CollapseToTopLevel();
  void CollapseAll() { tree().CollapseAll(); }
  /// All pages but the one with the layers that are on every page.
  void CollapseAllButPage();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  CRowsCtrl& tree() const { return *GetDlgItem<CRowsCtrl>(dialogs::ObjectManager::tree); }
  DrawingTree::View view() const;
  void showChosen(const WVGDoc& document, bool isAnother);

  void OnChoice(NMROWS& chosen) { choose(chosen.row); }
  void choose(RowId row);
  void OnButton(NMROWS& pushed);
  void OnActivated(NMROWS& row);
  void OnDrag(NMROWS& dragged);
  void OnContextMenu(WPARAM wParam, LPARAM screenPlace);
  void OnOptions();
  void OnNewLayer();
  void rename(RowId row, const std::string& name);

  std::shared_ptr<DrawingTree> rows_ = std::make_shared<DrawingTree>();
  objectmanager::TreeDropTarget drops_;
  const WVGDoc* shown_ = nullptr;
  /// What the tree was last told to be chosen.
  document::Selection selected_;
  /// Where the user works: opened when he comes there.
  WNodeHandle openedPage_;
  WNodeHandle openedLayer_;
};
