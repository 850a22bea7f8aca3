// The timeline of an animation: the active page as a tree and, beside each object, the frames in
// which it is seen.
#pragma once

#include "document/Selection.h"
#include "framework/WDrawDockPPage.h"
#include "module/animation/Timeline.h"
#include "module/objectmanager/RowButtons.h"
#include "names/dialogs/Timeline.h"

// Tree and frames show the same rows: the tree owns the scroll position of the rows, timeline_
// that of the frames.
class WAnimationDockWnd : public WDrawDockPPage {
 public:
  WAnimationDockWnd();
  ~WAnimationDockWnd() override;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  CRowsCtrl& tree() const { return *GetDlgItem<CRowsCtrl>(dialogs::Timeline::tree); }
  void followDocument(WVGDoc* document);
  void OnChoice(NMROWS& chosen);
  bool OnPress(NMROWPRESS& press);
  void OnActivated(NMROWS& row);
  void OnButton(NMROWS& pushed);
  void OnRowsScrolled(NMROWS& rows);
  void OnScroll(WPARAM what, LPARAM bar);
  void OnZoom();
  void OnContextMenu(WPARAM window, LPARAM screenPlace);
  void showScrollBars();

  // Shared with the tree, which gets it as its model.
  std::shared_ptr<DrawingTree> rows_ = std::make_shared<DrawingTree>();
  animation::Timeline timeline_;
  // Only compared with the active document, never read through.
  const WVGDoc* shown_ = nullptr;
  Subscription documentChanged_;
  // The selection that the rows show, compared in Refresh.
  document::Selection selected_;
  // The frame last brought into sight, 0 for none yet.
  int activeFrame_ = 0;
  bool isScrolling_ = false;
  RowButtons buttons_;
};
