// Preferences of the program and the drawing that belong to no single feature.

#include "module/app/Moments.h"
#include "module/docview/ViewCommands.h"
#include "module/frame/OptionPages.h"
#include "module/options/FileAssociations.h"
#include "module/options/OptionsBMPTileMgr.h"
#include "module/options/Pages.h"
#include "names/commands.h"
#include "names/texts/options.h"

namespace {

// Of the options.
constexpr int generalPage = 1, displayPage = 2, editingPage = 3, warningsPage = 7, memoryPage = 10;
// A page's number can also be the place where others are hung: associationsPage goes below
// formatsPage, and four pages go below marksPage.
constexpr int formatsPage = 47, associationsPage = 48, pickToolPage = 51;
constexpr int drawingPage = 23;
constexpr int webTextPage = 40, webColoursPage = 41;
constexpr int marksPage = 24, layoutPage = 26, backgroundPage = 28;

// A command's handler gets nothing but the view, so the page's number is built into the function.
// Each number used below makes a function of its own with the same signature.
template <int page>
void open(WVGView&) {
  ShowOptionsSheet(page);
}

void addOptionCommands(ViewCommands& map) {
  map.command(cmd::generalOptions, &open<generalPage>)
      .command(cmd::displayOptions, &open<displayPage>)
      .command(cmd::editingOptions, &open<editingPage>)
      .command(cmd::memoryOptions, &open<memoryPage>)
      .command(cmd::toolOptions, &open<optionsOf::toolbox>)
      .command(cmd::pageSetup, &open<options::paperPage>)
      .command(cmd::pageOptions, &open<options::paperPage>)
      .command(cmd::pageBackground, &open<backgroundPage>);
}

}  // namespace

namespace options {

void install() {
  using optionsOf::document;
  using optionsOf::global;
  using optionsOf::workspace;
  // The second field says where a page goes: one of the main groups, or the number of another
  // page. Each page that has others below it comes before them, such as marksPage before
  // paperPage; keep to that when adding one. Two pages have the caption texts::generalPage, and
  // only their numbers, 1 and 23, and their groups tell them apart. A fifth field, where given, is
  // a function that decides about the page while the program runs, such as isKnownToDesktop.
  for (const OptionPage& page :
       {OptionPage{generalPage, workspace, texts::generalPage, &makeGeneralPage},
        OptionPage{displayPage, workspace, texts::displayPage, &makeDisplayPage},
        OptionPage{editingPage, workspace, texts::editingPage, &makeEditingPage},
        OptionPage{warningsPage, workspace, texts::warningsPage, &makeWarningsPage},
        OptionPage{memoryPage, workspace, texts::memoryPage, &makeMemoryPage},
        OptionPage{pickToolPage, optionsOf::toolbox, texts::pickToolPage, &makePickToolPage},
        OptionPage{formatsPage, global, texts::formatsPage, &makeFormatsPage},
        OptionPage{associationsPage, formatsPage, texts::associationsPage, &makeAssociationsPage,
                   &isKnownToDesktop},
        OptionPage{drawingPage, document, texts::generalPage, &makeDrawingPage},
        OptionPage{marksPage, document, texts::pageMarksPage, &makePageMarksPage},
        OptionPage{paperPage, marksPage, texts::paperPage, &makePaperPage},
        OptionPage{layoutPage, marksPage, texts::pageLayoutPage, &makePageLayoutPage},
        OptionPage{labelsPage, marksPage, texts::labelsPage, &makeLabelsPage},
        OptionPage{backgroundPage, marksPage, texts::backgroundPage, &makeBackgroundPage},
        OptionPage{optionsOf::saving, document, texts::savingPage, &makeSavingPage},
        OptionPage{optionsOf::webLayout, document, texts::webLayoutPage, &makeWebLayoutPage,
                   &canPublish},
        OptionPage{optionsOf::webImages, optionsOf::webLayout, texts::webImagesPage,
                   &makeWebImagesPage},
        OptionPage{webTextPage, optionsOf::webLayout, texts::webTextPage, &makeWebTextPage},
        OptionPage{webColoursPage, optionsOf::webLayout, texts::webColoursPage,
                   &makeWebColoursPage}}) {
    registerOptionPage(page);
  }
  // The document group gets a page for itself here, so this one has no number and no entry in the
  // table above.
  giveGroupPage(document, &makeDefaultsPage);
  // Put off until the program has started, not called at once, because usePixelMemory reads the
  // preferences through g_pVGApp.
  onMoment(Moment::started, &usePixelMemory);
  addCommands<WVGView>(&addOptionCommands);
}

}  // namespace options
