// The panel that shows the drawing as a tree. What is chosen there is selected in the drawing, and
// the other way round; a page or a layer becomes the one that is worked on.
#pragma once

#include "document/Selection.h"
#include "document/WNodeHandle.h"
#include "framework/WDrawDockPPage.h"
#include "module/objectmanager/DrawingTree.h"
#include "module/objectmanager/LayerPicking.h"
#include "module/objectmanager/RowButtons.h"
#include "module/objectmanager/TreeDrop.h"
#include "names/dialogs/ObjectManager.h"

class WObjMgrDockWnd : public WDrawDockPPage {
 public:
  WObjMgrDockWnd();

  /// Lets the user give the chosen layer another name in its row.
  void RenameLayer();
  /// Goes to the row where the keyboard is.
  void ActivateCaretItem();
  /// The next layer that is clicked gets the selected objects, or copies of them.
  void PickLayer(UINT command);
  void CollapseToTopLevel();
  void CollapseAll() { tree().CollapseAll(); }
  /// All pages but the one with the layers that are on every page.
  void CollapseAllButPage();

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  CRowsCtrl& tree() const { return *GetDlgItem<CRowsCtrl>(dialogs::ObjectManager::tree); }
  DrawingTree::View view() const;
  /// Its rows are open as they were when it was shown last.
  void showOther(const WVGDoc* document);
  void followFrames();
  /// The page and layer there need not be opened any more.
  void noteWhereabouts(const WVGDoc& document);
  void showChosen(const WVGDoc& document, bool isAnother);

  /// Answers whether it means something else than a choice.
  bool OnPress(NMROWPRESS& press);
  void OnPicked();
  void OnChoice(NMROWS& chosen) { choose(chosen.row); }
  void choose(RowId row);
  void OnButton(NMROWS& pushed);
  void OnActivated(NMROWS& row);
  void OnDelete();
  void OnDrag(NMROWS& dragged);
  void OnContextMenu(WPARAM wParam, LPARAM screenPlace);
  void OnOptions();
  void rename(RowId row, const std::string& name);

  std::shared_ptr<DrawingTree> rows_ = std::make_shared<DrawingTree>();
  objectmanager::TreeDropTarget drops_;
  const WVGDoc* shown_ = nullptr;
  Subscription frameChanged_;
  WNodeHandle root_;
  /// The rows that were open in each drawing, by its root.
  std::vector<std::pair<WNodeHandle, std::vector<RowId>>> open_;
  /// What the tree was last told to be chosen.
  document::Selection selected_;
  bool opensToSelection_ = false;
  /// As long as a container is edited, nothing else is listed.
  RowButtons buttons_;
  std::unique_ptr<LayerPicking> picking_;
  RowId picked_ = topRow;
  /// Where the user works: opened when he comes there.
  WNodeHandle openedPage_;
  WNodeHandle openedLayer_;
};
