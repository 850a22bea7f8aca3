// Showing, hiding and changing the bars, and what the program says about itself.

#include "base/Strings.h"
#include "module/app/AppCommands.h"
#include "module/frame/AboutDialog.h"
#include "module/frame/FrameCommands.h"
#include "windows/ClassicCursors.h"
#include "windows/dialogs/CPropertySheet.h"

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

class CustomiseSheet : public CPropertySheet {
 public:
  explicit CustomiseSheet(CMainFrame& frame) : CPropertySheet(loadString("customise.title")) {
    for (const int page : {barsPage, keysPage}) AddPage(*frame.GetOptionsDialogPage(page));
  }

 private:
  static constexpr int barsPage = 1, keysPage = 3;
};

}  // namespace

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
  for (const UINT command : {32775u, 33335u}) {
    map.command(command, [](CMainFrame& frame) { CustomiseSheet(frame).DoModal(); })
        .update(command, [](CMainFrame&, CCmdUI& ui) {
          updateCommandEnable(ui, g_pVGApp->GetActiveView() != nullptr);
        });
  }
}
