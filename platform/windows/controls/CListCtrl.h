// A list with columns, or of icons with names.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "surface/Bitmap.h"
#include "windows/CWnd.h"

struct NMLISTVIEW {
  /// -1 beside all rows.
  int item = -1;
  int column = 0;
  /// What the user made of the name.
  std::string text = {};
};
constexpr NotificationWith<NMLISTVIEW> LVN_ITEMCHANGED{-101};
/// Refusing keeps the old name.
constexpr NotificationWith<NMLISTVIEW> LVN_BEGINLABELEDIT{-175};
constexpr NotificationWith<NMLISTVIEW> LVN_ENDLABELEDIT{-176};
constexpr NotificationWith<NMLISTVIEW> LVN_COLUMNCLICK{-108};
constexpr NotificationWith<NMLISTVIEW> LVN_BEGINDRAG{-109};
/// Let go where it was pressed, and not after a drag.
constexpr NotificationWith<NMLISTVIEW> LVN_CLICK{-2};
constexpr NotificationWith<NMLISTVIEW> LVN_DBLCLK{-3};

/// Rows count from 0. A list that holds icons has no columns beside the first.
class CListCtrl : public CWnd {
 public:
  /// A width of 0 fits what is in the column.
  int InsertColumn(int index, const std::string& title, int width = 0);
  /// Before another row, or at the end with -1.
  int InsertItem(int index, const std::string& text);
  void DeleteItem(int index);
  void DeleteAllItems();
  int GetItemCount() const;

  void SetItemText(int index, int column, const std::string& text);
  std::string GetItemText(int index, int column = 0) const;
  void SetItemIcon(int index, const std::string& name);
  void SetItemBitmap(int index, const CBitmap& picture);
  void SetItemData(int index, Parameter data);
  Parameter GetItemData(int index) const;

  std::vector<int> selectedItems() const;
  /// The first chosen row, or -1.
  int GetSelectionMark() const;
  void SelectItem(int index, bool on = true);
  void EnsureVisible(int index);
  void EditLabel(int index);
  int HitTest(PixelPoint point) const;
  PixelRect GetItemRect(int index) const;

  using Before = std::function<bool(const Parameter&, const Parameter&)>;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
