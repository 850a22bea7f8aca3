// A dialog whose controls have context menus.
#pragma once

#include <map>

#include "windows/dialogs/WTrackingDlg.h"
#include "windows/menus/CMenu.h"

class WProdDialog : public WTrackingDlg {
 public:
  struct ContextMenus {
    std::vector<CMenu> menus;
    /// The menu of each control, by its place in `menus`.
    std::map<int, int> ofControls;
  };

  explicit WProdDialog(int templateId, CWnd* parent = nullptr, ContextMenus menus = {})
      : WTrackingDlg(templateId, parent), menus_(std::move(menus)) {}

 protected:
  const MessageMap& GetMessageMap() const override;
  /// The menu is about to open.
  virtual void CustomizeContextMenu(PixelPoint, int /*control*/, CMenu&) {}

 private:
  void OnContextMenu(WPARAM window, LPARAM at);

  ContextMenus menus_;
  std::optional<int> forced_;
};
