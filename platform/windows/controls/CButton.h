// Buttons: push buttons, check boxes, radio buttons and groups that can be switched on.
#pragma once

#include "surface/Bitmap.h"
#include "windows/CWnd.h"

/// A click is the command of the button's id.
constexpr int BN_CLICKED = 0;
constexpr int BN_SETFOCUS = 6;
constexpr int BN_KILLFOCUS = 7;

constexpr int BST_UNCHECKED = 0;
constexpr int BST_CHECKED = 1;
constexpr int BST_INDETERMINATE = 2;

class CButton : public CWnd {
 public:
  /// Switching by the program tells nobody.
  void SetCheck(int check);
  int GetCheck() const;
  /// Whether the user can choose BST_INDETERMINATE too.
  void SetThreeState(bool on);
  /// Clicks the button like the user.
  void Click();

  void SetIcon(const std::string& name);
  void SetBitmap(const CBitmap& picture);

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
