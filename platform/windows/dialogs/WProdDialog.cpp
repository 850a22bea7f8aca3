/*
 * Opens the context menu that belongs to the control under the pointer, after CustomizeContextMenu
 * had its chance to change it.
 */
#include "windows/dialogs/WProdDialog.h"

const MessageMap& WProdDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WProdDialog>(WTrackingDlg::GetMessageMap())
                              .message(WM_CONTEXTMENU, &WProdDialog::OnContextMenu);
  return map;
}

void WProdDialog::OnContextMenu(WPARAM, LPARAM at) {
  const CWnd* control = CWnd::WindowFromPoint(at.point());
  // No control, or the bare dialog: left to Default().
  if (!control || control == this) {
    Default();
    return;
  }
  const int id = control->GetDlgCtrlID();
  const auto known = menus_.ofControls.find(id);
  std::optional<int> place = std::exchange(forced_, std::nullopt);
  if (!place && known != menus_.ofControls.end()) place = known->second;
  if (!place || *place < 0 || *place >= static_cast<int>(menus_.menus.size())) return;
  // A copy, so changes by CustomizeContextMenu last for this opening only.
  CMenu menu = menus_.menus[*place];
  CustomizeContextMenu(at.point(), id, menu);
  menu.TrackPopupMenu(*this, at.point());
}
