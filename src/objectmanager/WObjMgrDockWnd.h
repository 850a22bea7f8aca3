// The panel that shows the drawing as a tree. What is chosen there is selected in the drawing, and
// the other way round; a page or a layer becomes the one that is worked on.
#pragma once

#include "document/WNodeHandle.h"
#include "framework/WDrawDockPPage.h"
#include "module/objectmanager/DrawingTree.h"
#include "names/dialogs/ObjectManager.h"
#include "windows/controls/CRowsCtrl.h"

class WObjMgrDockWnd : public WDrawDockPPage {
 public:
  WObjMgrDockWnd();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  CRowsCtrl& tree() const { return *GetDlgItem<CRowsCtrl>(dialogs::ObjectManager::tree); }
  LRESULT OnChoice(NMROWS& chosen);

  std::shared_ptr<DrawingTree> rows_ = std::make_shared<DrawingTree>();
  /// Where the user works: opened when he comes there.
  WNodeHandle openedPage_;
  WNodeHandle openedLayer_;
};
