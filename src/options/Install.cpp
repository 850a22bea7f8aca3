// Preferences of the program and the drawing that belong to no single feature.

#include "module/docview/ViewCommands.h"
#include "module/frame/OptionPages.h"
#include "module/options/Pages.h"
#include "names/commands.h"
#include "names/texts/options.h"

namespace {

// Of the options.
constexpr int generalPage = 1, displayPage = 2, editingPage = 3, warningsPage = 7;
constexpr int drawingPage = 23, savingPage = 37;
constexpr int marksPage = 24, paperPage = 25, layoutPage = 26, labelsPage = 27, backgroundPage = 28;

template <int page>
void open(WVGView&) {
  ShowOptionsSheet(page);
}

void addOptionCommands(ViewCommands& map) {
  map.command(cmd::generalOptions, &open<generalPage>)
      .command(cmd::displayOptions, &open<displayPage>)
      .command(cmd::editingOptions, &open<editingPage>)
      .command(cmd::pageSetup, &open<paperPage>)
      .command(cmd::pageBackground, &open<backgroundPage>);
}

}  // namespace

namespace options {

void install() {
  using optionsOf::document;
  using optionsOf::workspace;
  for (const OptionPage& page :
       {OptionPage{generalPage, workspace, texts::generalPage, &makeGeneralPage},
        OptionPage{displayPage, workspace, texts::displayPage, &makeDisplayPage},
        OptionPage{editingPage, workspace, texts::editingPage, &makeEditingPage},
        OptionPage{warningsPage, workspace, texts::warningsPage, &makeWarningsPage},
        OptionPage{drawingPage, document, texts::generalPage, &makeDrawingPage},
        OptionPage{marksPage, document, texts::pageMarksPage, &makePageMarksPage},
        OptionPage{paperPage, marksPage, texts::paperPage, &makePaperPage},
        OptionPage{layoutPage, marksPage, texts::pageLayoutPage, &makePageLayoutPage},
        OptionPage{labelsPage, marksPage, texts::labelsPage, &makeLabelsPage},
        OptionPage{backgroundPage, marksPage, texts::backgroundPage, &makeBackgroundPage},
        OptionPage{savingPage, document, texts::savingPage, &makeSavingPage}}) {
    registerOptionPage(page);
  }
  giveGroupPage(document, &makeDefaultsPage);
  addCommands<WVGView>(&addOptionCommands);
}

}  // namespace options
