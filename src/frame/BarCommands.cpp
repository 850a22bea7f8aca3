// Showing, hiding and changing the bars, and what the program says about itself.

#include "framework/CustomiseBarsPage.h"
#include "framework/CustomiseKeysPage.h"
#include "module/app/AppCommands.h"
#include "module/frame/AboutDialog.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/OptionPages.h"
#include "windows/ClassicCursors.h"

namespace {

template <const GUID& bar>
void toggleBar(CMainFrame& frame) {
  frame.showBar(bar, !frame.isBarVisible(bar));
}

template <const GUID& bar>
void updateBar(CMainFrame& frame, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(frame.isBarVisible(bar));
}

void toggleStatusBar(CMainFrame& frame) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetShowStatusLine(!frame.isBarVisible(framework::statusBar));
  frame.showBar(framework::statusBar, preferences.GetShowStatusLine());
}

void updateStatusBar(CMainFrame& frame, CCmdUI& ui) {
  updateCommandEnable(ui, true);
  ui.SetCheck(frame.isBarVisible(framework::statusBar));
}

void toggleClassicCursors(CMainFrame&) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetUseTraditionalCursor(!preferences.GetUseTraditionalCursor());
  useClassicCursors(preferences.GetUseTraditionalCursor());
}

void updateClassicCursors(CMainFrame&, CCmdUI& ui) {
  updateCommandEnable(ui, true);
  ui.SetCheck(g_pVGApp->GetAppPrefs().GetUseTraditionalCursor());
}

// Of the options.
constexpr int barsPage = 17, keysPage = 19;

}  // namespace

void registerCustomisePages(CMainFrame& frame) {
  registerOptionPage(
      {.number = barsPage, .parent = optionsOf::workspace, .caption = 29504, .make = [&frame] {
         return std::make_unique<framework::CustomiseBarsPage>(frame);
       }});
  registerOptionPage({.number = keysPage, .parent = barsPage, .caption = 31327, .make = [&frame] {
                        return std::make_unique<framework::CustomiseKeysPage>(frame);
                      }});
}

void addBarCommands(FrameCommands& map) {
  map.command(32966, &toggleBar<framework::toolbox>)
      .update(32966, &updateBar<framework::toolbox>)
      .command(32971, &toggleBar<framework::propertyBar>)
      .update(32971, &updateBar<framework::propertyBar>)
      .command(32783, [](CMainFrame& frame) { frame.showBar(framework::propertyBar, true); })
      .command(33193, &toggleStatusBar)
      .update(33193, &updateStatusBar)
      .command(33208, &toggleClassicCursors)
      .update(33208, &updateClassicCursors)
      .command(33054, &CMainFrame::focusDrawing)
      .command(41985, [](CMainFrame&) { AboutDialog().DoModal(); });
  const auto withDrawing = [](CMainFrame&, CCmdUI& ui) {
    updateCommandEnable(ui, g_pVGApp->GetActiveView() != nullptr);
  };
  map.command(33716, [](CMainFrame&) { ShowOptionsSheet(); }).update(33716, withDrawing);
  for (const UINT command : {32775u, 33335u}) {
    map.command(command, [](CMainFrame&) { ShowOptionsSheet(barsPage); })
        .update(command, withDrawing);
  }
}
