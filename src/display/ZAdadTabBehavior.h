// Ties the tabs below a view to the pages of its drawing.
#pragma once

#include "module/display/WSheetTabWnd.h"

class WVGView;

class ZAdadTabBehavior : public WSheetTabWnd::Owner {
 public:
  explicit ZAdadTabBehavior(WVGView& view) : view_(view) {}

  void update(WSheetTabWnd& tabs) const;

  void selectPage(int page) override;
  void addPage(bool atStart) override;
  void movePage(int to, bool copies) override;
  void renamePage() override;
  void choosePage() override;
  void contextMenu(PixelPoint place) override;
  void leaveTabs() override;

 private:
  WVGView& view_;
};
