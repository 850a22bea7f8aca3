// While a rollover is being edited its states have the place of the pages below the view.
#pragma once

#include "module/display/WSheetTabWnd.h"

class WVGView;

class RolloverTabs : public WSheetTabWnd::Owner {
 public:
  explicit RolloverTabs(WVGView& view) : view_(view) {}

  void update(WSheetTabWnd& tabs) const;

  void selectPage(int state) override;
  void leaveTabs() override;

  // States stay where they are, and as many as they are.
  void addPage(bool) override {}
  void movePage(int, bool) override {}
  void renamePage() override {}
  void choosePage() override {}
  void contextMenu(PixelPoint) override {}
  void goToFrame(int) override {}

 private:
  WVGView& view_;
};
