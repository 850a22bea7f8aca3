// Showing, hiding and changing the bars, and what the program says about itself.

#include "framework/CustomiseBarsPage.h"
#include "framework/CustomiseKeysPage.h"
#include "module/app/AppCommands.h"
#include "module/frame/AboutDialog.h"
#include "module/frame/FrameCommands.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "names/texts/options.h"
#include "windows/ClassicCursors.h"

namespace {

// The bar is a template argument so that each instance is a plain function that takes just the
// frame, as the command map needs it.
template <const GUID& bar>
void toggleBar(CMainFrame& frame) {
  frame.showBar(bar, !frame.isBarVisible(bar));
}

template <const GUID& bar>
void updateBar(CMainFrame& frame, CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(frame.isBarVisible(bar));
}

// Goes by what is on the screen, not by what is stored: should the two differ, one click still
// changes the bar. The preference is set first, and the bar then follows it.
void toggleStatusBar(CMainFrame& frame) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  preferences.SetShowStatusLine(!frame.isBarVisible(framework::statusBar));
  frame.showBar(framework::statusBar, preferences.GetShowStatusLine());
}

void updateStatusBar(CMainFrame& frame, CCmdUI& ui) {
  updateCommandEnable(ui, true);
  ui.SetCheck(frame.isBarVisible(framework::statusBar));
}

// Here the stored preference itself is turned over, and useClassicCursors then puts it into effect
// at once.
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

/// Lists all commands. Those that macros add are looked for when somebody asks for the first one.
template <class Page>
std::unique_ptr<CPropertyPage> makePage(CMainFrame& frame) {
  // Has to come before the page is made, so that the page can list the commands of macros too.
  CCmdUI ofMacros(cmd::firstMacro);
  ofMacros.DoUpdate(frame);
  return std::make_unique<Page>(frame);
}

}  // namespace

// The pages are made only when make is called. The functions hold the frame by reference, so it
// has to live as long as they may be called. The page for keys hangs below the one for bars.
void registerCustomisePages(CMainFrame& frame) {
  registerOptionPage({.number = barsPage,
                      .parent = optionsOf::workspace,
                      .caption = texts::menusAndBarsPage,
                      .make = [&frame] { return makePage<framework::CustomiseBarsPage>(frame); }});
  registerOptionPage(
      {.number = keysPage, .parent = barsPage, .caption = texts::keysPage, .make = [&frame] {
         return makePage<framework::CustomiseKeysPage>(frame);
       }});
}

void addBarCommands(FrameCommands& map) {
  // openPropertyBar shows the bar and leaves it alone when it is there already, while
  // showPropertyBar turns it over.
  map.command(cmd::showToolbox, &toggleBar<framework::toolbox>)
      .update(cmd::showToolbox, &updateBar<framework::toolbox>)
      .command(cmd::showPropertyBar, &toggleBar<framework::propertyBar>)
      .update(cmd::showPropertyBar, &updateBar<framework::propertyBar>)
      .command(cmd::openPropertyBar,
               [](CMainFrame& frame) { frame.showBar(framework::propertyBar, true); })
      .command(cmd::showStatusBar, &toggleStatusBar)
      .update(cmd::showStatusBar, &updateStatusBar)
      .command(cmd::classicPointers, &toggleClassicCursors)
      .update(cmd::classicPointers, &updateClassicCursors)
      .command(cmd::focusDrawing, &CMainFrame::focusDrawing)
      .command(cmd::about, [](CMainFrame&) { AboutDialog().DoModal(); });
  // The options can be opened only while a view is active.
  const auto withDrawing = [](CMainFrame&, CCmdUI& ui) {
    updateCommandEnable(ui, g_pVGApp->GetActiveView() != nullptr);
  };
  map.command(cmd::options, [](CMainFrame&) { ShowOptionsSheet(); })
      .update(cmd::options, withDrawing);
  // Two commands lead to the same page of the options, and both are enabled by the same rule as
  // the options themselves.
  for (const UINT command : {cmd::customise, cmd::alsoCustomise}) {
    map.command(command, [](CMainFrame&) { ShowOptionsSheet(barsPage); })
        .update(command, withDrawing);
  }
}
