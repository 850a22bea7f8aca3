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

template <int page>
void open(WVGView&) {
  ShowOptionsSheet(page);
}

void addOptionCommands(ViewCommands& map) {
  map.command(cmd::generalOptions, &open<generalPage>)
      .command(cmd::displayOptions, &open<displayPage>)
      .command(cmd::editingOptions, &open<editingPage>);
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
        OptionPage{savingPage, document, texts::savingPage, &makeSavingPage}}) {
    registerOptionPage(page);
  }
  giveGroupPage(document, &makeDefaultsPage);
  addCommands<WVGView>(&addOptionCommands);
}

}  // namespace options
