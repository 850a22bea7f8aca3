// A tree of boxes to tick: "CheckTree" in Qt Designer. A tick holds for the whole branch below an
// entry, and an entry shows whether all of its branch, none of it or a part is ticked. Of a tick by
// the user the dialog hears once, by TVN_CHECKED, however many entries it changes.
#pragma once

#include "windows/controls/CTreeCtrl.h"

class WCheckTree : public CTreeCtrl {
 public:
  enum State { off = 0, on = 1, partial = 2 };

  /// With `partial` it has no box, as long as nothing is below it.
  HTREEITEM InsertItem(const std::string& text, State state, HTREEITEM parent = TVI_ROOT,
                       HTREEITEM after = TVI_LAST);
  void SetCheckState(HTREEITEM item, State state);
  /// `partial` too for an entry without a box.
  State GetCheckState(HTREEITEM item) const;

  /// The first from the top; none where no entry has the text.
  HTREEITEM FindItemByText(const std::string& text) const;
  /// `partial` where no entry has it.
  State GetCheckStateByText(const std::string& text) const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;

 private:
  void UpdateFromChildren(HTREEITEM item);
  void updateAbove(HTREEITEM item);
  HTREEITEM find(const std::string& text, HTREEITEM parent) const;
};
