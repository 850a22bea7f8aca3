/*
 * Names the tabs after the mouse states of the open rollover and, when one is chosen, regroups the
 * rollover for that state.
 */
#include "module/display/RolloverTabs.h"

#include <algorithm>

#include "module/docview/RolloverStates.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"

void RolloverTabs::update(WSheetTabWnd& tabs) const {
  const document::Node* const rollover = document::openRollover(view_.GetDocument()->version());
  if (!rollover) return;
  std::vector<std::string> names;
  for (const document::MouseState state : document::mouseStates)
    names.push_back(GetRolloverStateName(state));
  // Shown states count from 1 and tabs from 0.
  tabs.setPages(std::move(names), int(document::shownStateOf(*rollover)) - 1);
}

void RolloverTabs::selectPage(int state) {
  // The tab's number is an index into mouseStates, since update names the tabs in that order.
  WVGDoc& drawing = *view_.GetDocument();
  if (!drawing.IsExclusiveOperationRunning())
    RegroupRolloverState(drawing, document::mouseStates[std::size_t(state)]);
}

void RolloverTabs::leaveTabs() {
  view_.SetFocus();
}
