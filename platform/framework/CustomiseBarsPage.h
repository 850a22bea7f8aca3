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
  bool OnKillActive() override;
  void OnOK() override;

 private:
  void show(const Workspace& workspace);
  void showCommands();
  HTREEITEM insert(const Item& item, HTREEITEM parent, HTREEITEM after);
  /// What the tree holds below an entry.
  std::vector<Item> itemsIn(HTREEITEM parent);
  Item itemAt(HTREEITEM entry);
  Workspace shownWorkspace();
  /// The menu or bar into which new entries go: the chosen one, or that of the chosen entry.
  HTREEITEM target();
  /// The place in the list of parts of the one that holds the entry.
  std::size_t partOf(HTREEITEM entry) const;
  /// Whether the target is a place for it.
  bool takes(const Item& item);
  bool isDisplay(UINT command) const;
  /// A menu or a toolbar whose name means nothing to the program.
  bool isRenamable(HTREEITEM entry);
  std::optional<Item> chosenCommand() const;
  void enableButtons();

  /// Puts it behind the chosen entry, or into the chosen menu.
  void add(const Item& item);
  void addCommand();
  void addMenu();
  bool rename(NMTREEVIEW& change);
  void move(bool up);
  void remove();

  WCmnUI_FrameWrkMgr& manager_;
  CTreeCtrl* tree_ = nullptr;
};

}  // namespace framework
