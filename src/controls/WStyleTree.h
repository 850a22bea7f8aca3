// The attributes of a style as boxes to tick, in categories: which of them it carries.
//
//   WStyleTree attributes(*GetDlgItem<WCheckTree>(tree));
//   attributes.Fill(style->kind(), style->flags());
//   ...
//   const STYLEFLAGS chosen = attributes.GetStyleFlags();
#pragma once

#include "styles/WStyle.h"
#include "windows/controls/WCheckTree.h"

class WStyleTree {
 public:
  explicit WStyleTree(WCheckTree& tree) : tree_(tree) {}

  /// Below an entry, or in the place of all that the tree held.
  void Fill(styles::Kind kind, STYLEFLAGS flags, HTREEITEM root = TVI_ROOT);
  /// What is ticked there. Flags that belong to no attribute stay as they were.
  STYLEFLAGS GetStyleFlags(HTREEITEM root = TVI_ROOT) const;
  bool isAnyChecked(HTREEITEM root = TVI_ROOT) const;

 private:
  HTREEITEM FindOrCreateCategory(int category, HTREEITEM root);

  WCheckTree& tree_;
  /// By the number of the entry that they lie below.
  std::map<std::pair<std::uint32_t, int>, HTREEITEM> categories_;
  std::map<std::uint32_t, STYLEFLAGS> flags_;
};
