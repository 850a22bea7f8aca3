// How a view shows its drawing: quality, rulers, preview, navigator.

#include "module/display/CNavigator.h"
#include "module/display/WDesktopPageView.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"

namespace {

constexpr UINT firstQuality = 34565;
constexpr UINT previousQuality = 34570;
constexpr UINT previewSelection = 34573;

void chooseQuality(WVGView& view, UINT command) {
  WPrefsView& preferences = view.GetViewPrefs();
  const int before = preferences.GetViewQuality();
  const int quality =
      command == previousQuality ? preferences.GetOldViewQuality() : int(command - firstQuality);
  if (quality == before) return;
  preferences.SetOldViewQuality(before);
  preferences.SetViewQuality(quality);
}

void updateQuality(WVGView& view, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(view.GetViewPrefs().GetViewQuality() == int(ui.m_nID - firstQuality));
}

void toggleRulers(WVGView& view) {
  WPrefsView& preferences = view.GetViewPrefs();
  preferences.SetShowRuler(!preferences.GetShowRuler());
  if (WDesktopPageView* page = view.pageView()) page->RecalcLayout();
}

void updateRulers(WVGView& view, CCmdUI& ui) {
  ui.Enable(view.pageView());
  ui.SetCheck(view.GetViewPrefs().GetShowRuler());
}

void preview(WVGView& view, UINT command) {
  ZAdadPreviewWindow::open(view, command == previewSelection);
}

}  // namespace

void addDisplayCommands(ViewCommands& map) {
  map.commands(firstQuality, previousQuality, &chooseQuality)
      .command(34564, &toggleRulers)
      .update(34564, &updateRulers)
      .command(34572, &preview)
      .command(previewSelection, &preview)
      .update(
          previewSelection,
          [](WVGView& view, CCmdUI& ui) { ui.Enable(!view.GetDocument()->selection().isEmpty()); })
      .command(34574, [](WVGView& view) { view.RefreshView(); })
      .command(34589, [](WVGView& view) { CNavigator::open(view, CWnd::GetCursorPos()); })
      .command(36902, [](WVGView& view) { view.ZoomMgr()->zoomTo(100); });
  for (UINT command = firstQuality; command < previousQuality; ++command) {
    map.update(command, &updateQuality);
  }
}
