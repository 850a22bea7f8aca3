// A tree of texts with icons. Its branches can be filled when they open.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "surface/Bitmap.h"
#include "windows/CWnd.h"

/// Names an entry of a tree.
using HTREEITEM = Handle<struct TreeEntry>;

/// The parent of the topmost entries.
constexpr HTREEITEM TVI_ROOT;
/// Places for InsertItem beside an entry's own.
constexpr HTREEITEM TVI_FIRST{0xFFFF0001};
constexpr HTREEITEM TVI_LAST{0xFFFF0002};

struct NMTREEVIEW {
  HTREEITEM item;
  /// The one chosen before.
  HTREEITEM old = {};
  /// Whether a branch opens or closes.
  bool expands = false;
  /// What the user made of the name.
  std::string text = {};
};
// Those that end in -ING or begin something can be refused.
constexpr NotificationWith<NMTREEVIEW> TVN_SELCHANGING{-450};
constexpr NotificationWith<NMTREEVIEW> TVN_SELCHANGED{-451};
constexpr NotificationWith<NMTREEVIEW> TVN_ITEMEXPANDING{-454};
constexpr NotificationWith<NMTREEVIEW> TVN_ITEMEXPANDED{-455};
constexpr NotificationWith<NMTREEVIEW> TVN_BEGINDRAG{-456};
constexpr NotificationWith<NMTREEVIEW> TVN_BEGINLABELEDIT{-459};
constexpr NotificationWith<NMTREEVIEW> TVN_ENDLABELEDIT{-460};
constexpr NotificationWith<NMTREEVIEW> TVN_DBLCLK{-3};
/// The box of an entry was ticked.
constexpr NotificationWith<NMTREEVIEW> TVN_CHECKED{-499};

class CTreeCtrl : public CWnd {
 public:
  HTREEITEM InsertItem(const std::string& text, HTREEITEM parent = TVI_ROOT,
                       HTREEITEM after = TVI_LAST);
  /// With all entries in it.
  void DeleteItem(HTREEITEM item);
  void DeleteAllItems();
  int GetCount() const;

  std::string GetItemText(HTREEITEM item) const;
  void SetItemText(HTREEITEM item, const std::string& text);
  void SetItemIcon(HTREEITEM item, const std::string& name);
  void SetItemBitmap(HTREEITEM item, const CBitmap& picture);
  void SetItemBold(HTREEITEM item, bool on = true);
  /// A number or a record of the program's own.
  void SetItemData(HTREEITEM item, Parameter data);
  Parameter GetItemData(HTREEITEM item) const;
  /// Gives the entry a box to tick: 0 off, 1 on, 2 mixed.
  void SetCheck(HTREEITEM item, int check);
  int GetCheck(HTREEITEM item) const;
  /// Shows the sign that opens the entry, although nothing is in it yet: fill it when
  /// TVN_ITEMEXPANDING comes.
  void SetItemHasChildren(HTREEITEM item, bool on = true);

  // Neighbours; none where there is none.
  HTREEITEM GetRootItem() const { return GetChildItem(TVI_ROOT); }
  HTREEITEM GetChildItem(HTREEITEM parent) const;
  HTREEITEM GetParentItem(HTREEITEM item) const;
  HTREEITEM GetNextSiblingItem(HTREEITEM item) const;
  HTREEITEM GetPrevSiblingItem(HTREEITEM item) const;
  std::vector<HTREEITEM> children(HTREEITEM parent) const;

  HTREEITEM GetSelectedItem() const;
  /// Tells the dialog like a click.
  void SelectItem(HTREEITEM item);
  void Expand(HTREEITEM item, bool open = true);
  bool IsExpanded(HTREEITEM item) const;
  void EnsureVisible(HTREEITEM item);
  void EditLabel(HTREEITEM item);

  using Before = std::function<bool(HTREEITEM, HTREEITEM)>;

  // What can be seen, in the tree's own pixels.
  HTREEITEM HitTest(PixelPoint point) const;
  PixelRect GetItemRect(HTREEITEM item) const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
