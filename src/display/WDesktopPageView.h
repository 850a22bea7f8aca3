// The window of a drawing inside its frame: the view in the middle, rulers along its upper and left
// edge, the pages below it, and scroll bars where the page does not fit.
#pragma once

#include <memory>

#include "base/Event.h"
#include "module/controls/RulerWnd.h"
#include "module/guides/WSheetTabWnd.h"
#include "windows/controls/CSliderCtrl.h"

class PulledLines;
class WVGDoc;
class WVGView;

class WDesktopPageView : public CWnd, private RulerWnd::Owner, private WSheetTabWnd::Owner {
 public:
  WDesktopPageView();
  ~WDesktopPageView() override;

  /// Makes the window and all that is in it; the view is made already.
  bool create(CWnd& frame, WVGView& view);

  /// Once the view has its document.
  void attachDocument();

  void RecalcLayout();
  /// The pointer is over the drawing, or no longer.
  void TrackRulerCursor(std::optional<PixelPoint> place);

 protected:
  const MessageMap& GetMessageMap() const override;
  void PostNcDestroy() override { delete this; }
  LRESULT OnSize();
  void OnScroll(WPARAM what, LPARAM bar);

 private:
  WVGDoc& document() const;
  bool areRulersShown() const;
  void zoomChanged();
  void placeRulers();
  void showSelection();
  void showPages();
  void showScrollBars();

  // The rulers.
  void pull(RulerWnd::Part part, RulerWnd::Pulled what, PixelPoint place) override;
  void drop(RulerWnd::Part part, RulerWnd::Pulled what, PixelPoint place) override;
  void stopPulling() override;
  void doubleClick(RulerWnd::Part part, bool withShift) override;
  void contextMenu(RulerWnd::Part part, PixelPoint place) override;

  // The pages.
  void selectPage(int page) override;
  void addPage() override;
  void movePage(int page, int to, bool copies) override;
  void renamePage(int page) override;
  void choosePage() override;
  void navigate(PixelPoint place) override;
  void contextMenu(int page, PixelPoint place) override;
  std::string status(int page, int count) const override;

  void moveRulers(RulerWnd::Part part, PixelPoint place);

  WVGView* view_ = nullptr;
  RulerWnd across_{RulerWnd::Part::horizontal, *this};
  RulerWnd down_{RulerWnd::Part::vertical, *this};
  RulerWnd corner_{RulerWnd::Part::corner, *this};
  WSheetTabWnd pages_{*this};
  CScrollBar scrollAcross_;
  CScrollBar scrollDown_;
  /// Where the upright ruler stands and the level one lies; 0 for beside the drawing.
  PixelPoint rulers_;
  bool isLayingOut_ = false;
  std::unique_ptr<PulledLines> pulled_;
  Subscription zoomChanged_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
};
