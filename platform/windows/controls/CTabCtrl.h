// A row of tabs, of which one is chosen.
#pragma once

#include <string>

#include "windows/CWnd.h"

struct NMTAB {
  int before = -1;
  int now = -1;
};
/// Refusing keeps the old tab.
constexpr NotificationWith<NMTAB> TCN_SELCHANGING{-552};
constexpr NotificationWith<NMTAB> TCN_SELCHANGE{-551};

/// Choosing by the program tells nobody.
class CTabCtrl : public CWnd {
 public:
  int InsertItem(int index, const std::string& text, const std::string& icon = {});
  void DeleteItem(int index);
  void SetItemText(int index, const std::string& text);
  void SetItemIcon(int index, const std::string& icon);
  std::string GetItemText(int index) const;
  int GetItemCount() const;
  int GetCurSel() const;
  void SetCurSel(int index);
  PixelRect GetItemRect(int index) const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
