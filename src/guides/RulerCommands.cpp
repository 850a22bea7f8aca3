// Pages of the options for what helps to draw in the right place, and the commands that open them.

#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "module/guides/GuideCommands.h"
#include "module/guides/WGuideListPage.h"
#include "module/guides/WGuidesPage.h"
#include "module/guides/WPresetGuidesPage.h"
#include "module/guides/WRulerGridPages.h"
#include "module/guides/WSDynamicGuidePage.h"
#include "module/guides/WSGravitySnappingPage.h"
#include "module/guides/ZoomPage.h"
#include "module/selection/NodeTests.h"
#include "names/commands.h"
#include "names/texts/rulers.h"

namespace {

// Registers the option pages for snapping, guides, rulers, grid and zoom, and ties commands to
// them. The page numbers here link the two: a page is registered under its number and a command
// opens the sheet at that number. The pages are made by small factories that differ in what they
// hand over: the active document, the active view or nothing.
constexpr int snappingPage = 5, dynamicGuidesPage = 6;
constexpr int zoomPage = 50;
constexpr int guidesPage = 29, guideListPage = 30, presetGuidesPage = 33, rulersPage = 34,
              gridPage = 35;

// The number is a template argument, so each page gets a plain function of its own that fits the
// command map; the view is not used.
template <int page>
void open(WVGView&) {
  ShowOptionsSheet(page);
}

/// At the list in which the selected guide stands.
void openForSelected(WVGView& view) {
  // Null unless the selection is a single object with a guideline recipe; the general guides page
  // is opened then.
  const auto* const guide = selection::recipeOf<document::GuidelineRecipe>(
      view.GetDocument()->GetSelectionInfo().single());
  ShowOptionsSheet(!guide ? guidesPage : guide->isPreset ? presetGuidesPage : guideListPage);
}

// Takes the document that is active when the page is made, not when it is registered, so one must
// be open by then.
template <class Page>
std::unique_ptr<CPropertyPage> ofDrawing() {
  return std::make_unique<Page>(*GetActiveVGDoc());
}

// Needs an active view in the same way when the page is made.
template <class Page>
std::unique_ptr<CPropertyPage> ofView() {
  return std::make_unique<Page>(*GetActiveVGView());
}

template <class Page>
std::unique_ptr<CPropertyPage> ofProgram() {
  return std::make_unique<Page>();
}

}  // namespace

void registerGuidePages() {
  using optionsOf::document;
  using optionsOf::workspace;
  // The second value is the group that a page stands under. For the guide list and the preset
  // guides that is the guides page itself, which is registered before them.
  for (const OptionPage& page :
       {OptionPage{snappingPage, workspace, texts::snappingPage, &ofProgram<WSGravitySnappingPage>},
        OptionPage{dynamicGuidesPage, workspace, texts::dynamicGuidesPage,
                   &ofProgram<WSDynamicGuidePage>},
        OptionPage{zoomPage, optionsOf::toolbox, texts::zoomPage, &ofProgram<ZoomPage>},
        OptionPage{guidesPage, document, texts::guidesPage, &ofDrawing<WGuidesPage>},
        OptionPage{guideListPage, guidesPage, texts::guideListPage, &ofDrawing<WGuideListPage>},
        OptionPage{presetGuidesPage, guidesPage, texts::presetGuidesPage,
                   &ofView<WPresetGuidesPage>},
        OptionPage{rulersPage, document, texts::rulersPage, &ofView<WRulerPage>},
        OptionPage{gridPage, document, texts::gridPage, &ofView<WGridPage>}}) {
    registerOptionPage(page);
  }
}

void addRulerCommands(ViewCommands& map) {
  // The guide options command opens the list of guides; of these commands, only the one for a
  // guideline can lead to the general guides page.
  map.command(cmd::rulerOptions, &open<rulersPage>)
      .command(cmd::snappingOptions, &open<snappingPage>)
      .command(cmd::dynamicGuideOptions, &open<dynamicGuidesPage>)
      .command(cmd::gridOptions, &open<gridPage>)
      .command(cmd::guideOptions, &open<guideListPage>)
      .command(cmd::guidelineOptions, &openForSelected)
      .command(cmd::presetGuideOptions, &open<presetGuidesPage>);
}
