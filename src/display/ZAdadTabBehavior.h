// Ties the tabs below a view to the pages of its drawing.
#pragma once

#include "com/Guid.h"
#include "module/display/WSheetTabWnd.h"

class WVGView;

/// What the right button opens over a page.
constexpr GUID pageMenu = "83d62464-9728-49c9-ac8a-68e60cc757c7"_guid;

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
  void goToFrame(int item) override;
  void leaveTabs() override;

 private:
  WVGView& view_;
};
