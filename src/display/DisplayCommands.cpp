// How a view shows its drawing: quality, rulers, preview, navigator.

#include "module/display/CNavigator.h"
#include "module/display/WDesktopPageView.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"

namespace {

// The previous quality and the current one change places: with 3 shown and 1 remembered, the
// command shows 1 and remembers 3, so sending it again goes back. For the other commands the
// distance from firstQuality is the quality.
void chooseQuality(WVGView& view, UINT command) {
  WPrefsView& preferences = view.GetViewPrefs();
  const int before = preferences.GetViewQuality();
  const int quality = command == cmd::previousQuality ? preferences.GetOldViewQuality()
                                                      : int(command - cmd::firstQuality);
  // Choosing the quality that is already shown must not reach the next line, or the remembered one
  // would be lost and the way back would lead nowhere.
  if (quality == before) return;
  preferences.SetOldViewQuality(before);
  preferences.SetViewQuality(quality);
}

void updateQuality(WVGView& view, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(view.GetViewPrefs().GetViewQuality() == int(ui.m_nID - cmd::firstQuality));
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

/// Macros send the command again to end the preview.
void preview(WVGView& view, UINT command) {
  // Either command closes a preview that is open, whichever of the two opened it; the selection
  // matters only for opening.
  if (ZAdadPreviewWindow* const shown = ZAdadPreviewWindow::current()) {
    shown->DestroyWindow();
  } else {
    ZAdadPreviewWindow::open(view, command == cmd::previewSelectionOnly);
  }
}

void updatePreviewOfSelection(WVGView&, CCmdUI& ui) {
  const ZAdadPreviewWindow* const shown = ZAdadPreviewWindow::current();
  ui.Enable();
  ui.SetCheck(shown && shown->showsOnlySelected());
}

}  // namespace

void addDisplayCommands(ViewCommands& map) {
  map.commands(cmd::firstQuality, cmd::previousQuality, &chooseQuality)
      .command(cmd::showRulers, &toggleRulers)
      .update(cmd::showRulers, &updateRulers)
      .command(cmd::fullScreenPreview, &preview)
      .command(cmd::previewSelectionOnly, &preview)
      .update(cmd::previewSelectionOnly, &updatePreviewOfSelection)
      .command(cmd::redraw, [](WVGView& view) { view.RefreshView(); })
      .command(cmd::navigator, [](WVGView& view) { CNavigator::open(view, CWnd::GetCursorPos()); })
      .command(cmd::actualSize, [](WVGView& view) { view.ZoomMgr()->zoomTo(100); });
  // previousQuality is left out, as it names no quality of its own and its distance from
  // firstQuality would be compared with the current one.
  for (UINT command = cmd::firstQuality; command < cmd::previousQuality; ++command) {
    map.update(command, &updateQuality);
  }
}
