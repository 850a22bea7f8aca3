// The window of a drawing inside its frame: the view in the middle, rulers along its edges, the
// pages below it, and scroll bars while some of the page is out of sight.
#pragma once

#include <memory>
#include <optional>

#include "base/Event.h"
#include "module/display/ViewScrollBar.h"

class ContainerOutline;
class WRuler;
class WTabView;
class WVGView;

class WDesktopPageView : public CWnd {
 public:
  WDesktopPageView();
  ~WDesktopPageView() override;

  /// Makes the window and all that is in it, also the window of the view.
  bool create(CWnd& frame, WVGView& view);

  /// Once the view has its document.
  void attachDocument();

  void RecalcLayout();
  /// Gives the whole place to a window of this one, over the drawing with its rulers and pages; for
  /// null the drawing is seen again.
  void cover(CWnd* window);
  /// The pointer is over the drawing, or no longer.
  void TrackRulerCursor(std::optional<PixelPoint> place);

  WTabView& tabView() { return *tabView_; }
  ViewScrollBar& GetScrollBarCtrl(bool isUpright);

 protected:
  const MessageMap& GetMessageMap() const override;
  void PostNcDestroy() override { delete this; }
  LRESULT OnSize();
  void OnDestroy();
  void OnScroll(WPARAM what, LPARAM bar);

 private:
  void followDocument();
  void followSelection();
  void followView();

  /// Null once the window ends.
  WVGView* view_ = nullptr;
  std::unique_ptr<WRuler> rulers_;
  std::unique_ptr<ContainerOutline> containerOutline_;
  std::unique_ptr<WTabView> tabView_;
  /// Lies over the edge of the view, so that the drawing stands still when it comes and goes.
  ViewScrollBar upright_{true};
  CWnd* cover_ = nullptr;
  Rect objects_;
  bool isSelectionNew_ = false;
  bool isDocumentNew_ = false;
  Subscription zoomChanged_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
};
