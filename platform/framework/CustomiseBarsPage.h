// A page on which the user rearranges menus and bars.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"
#include "windows/controls/CTreeCtrl.h"
#include "windows/dialogs/CPropertySheet.h"

namespace framework {

class CustomiseBarsPage : public CPropertyPage {
 public:
  explicit CustomiseBarsPage(WCmnUI_FrameWrkMgr& manager);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void show(const Workspace& workspace);
  void showCommands();
  HTREEITEM insert(const Item& item, HTREEITEM parent, HTREEITEM after);
  /// What the tree holds below an entry.
  std::vector<Item> itemsIn(HTREEITEM parent);
  Item itemAt(HTREEITEM entry);
  /// Puts it behind the chosen entry, or into the chosen menu.
  void add(const Item& item);
  void move(bool up);
  void remove();

  WCmnUI_FrameWrkMgr& manager_;
  CTreeCtrl* tree_ = nullptr;
};

}  // namespace framework
