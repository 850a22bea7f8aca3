// The state in which a view shows all its pages instead of one. Page commands work on those that
// are chosen, and the history can be walked only as far as it is about pages.
#pragma once

#include <memory>

#include "document/Selection.h"
#include "document/WNodeHandle.h"
#include "tools/base/IDrawState.h"

class WPageImageMgr;
class WVGDoc;

constexpr GUID pageSorterState = "6d964003-19ed-11d4-b6f6-009027586c74"_guid;

/// What is done to pages; their names are told apart from those of layers by the name of the step.
bool isAboutPages(document::Operation operation, const std::string& name);

class CStateViewPageSorter : public IDrawState {
 public:
  CStateViewPageSorter();
  ~CStateViewPageSorter() override;

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override;
  int GetStateNumber() const override { return pageSorterNumber; }
  GUID GetStateID() const override { return pageSorterState; }
  bool TakesKey(CZozivorView& view, int key) override;
  bool OnCommand(CZozivorView& view, UINT command, CCmdUI* ui) override;

  document::Nodes chosenPages() const;

 private:
  void start(CZozivorView& view);
  void end(CZozivorView& view);

  /// What was selected when it began, and on which page.
  document::Selection selection_;
  document::NodeId page_ = document::noNode;
  std::unique_ptr<WPageImageMgr> pages_;
};
