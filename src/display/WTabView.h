// The row below a drawing: the tabs of its pages, a splitter that shares the row between them and
// the scroll bar, and the button that opens the map of the page. Within a container the tabs give
// way to a button that leads out of it, and within a rollover to its states besides.
#pragma once

#include "module/display/RolloverTabs.h"
#include "module/display/ViewScrollBar.h"
#include "module/display/ZAdadTabBehavior.h"
#include "windows/controls/CButton.h"

class WTabView : public CWnd {
 public:
  static constexpr int height = WSheetTabWnd::height;

  explicit WTabView(WVGView& view) : view_(view), behaviour_(view), rolloverTabs_(view) {}

  bool create(CWnd& parent);
  /// After a change of the drawing.
  void followPages();

  WSheetTabWnd& tabs() { return tabs_; }
  WSheetTabWnd& states() { return states_; }
  CButton& finishButton() { return finish_; }
  /// What it tells goes to the parent.
  ViewScrollBar& scrollBar() { return scrollBar_; }
  /// Without it the tabs have the whole row.
  void showScrollBar(bool isShown);

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();
  LRESULT OnSize();
  void OnLButtonDown(WPARAM keys, LPARAM place);
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnToolTip(ToolTip& tip);

 private:
  void RecalcLayout();
  void hover(bool isOverButton);

  WVGView& view_;
  ZAdadTabBehavior behaviour_;
  WSheetTabWnd tabs_{behaviour_};
  RolloverTabs rolloverTabs_;
  WSheetTabWnd states_{rolloverTabs_, false};
  CButton finish_;
  /// What the user works in, and leaves by the button.
  enum class Inside { page, container, symbol, rollover };
  Inside inside_ = Inside::page;
  ViewScrollBar scrollBar_{false};
  bool hasScrollBar_ = false;
  /// The share of the tabs.
  double split_ = 0.5;
  PixelRect splitter_;
  PixelRect button_;
  bool isOverButton_ = false;
};
