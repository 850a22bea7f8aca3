// Objects found by what they are and how they look, and colours, outlines and fonts replaced in all
// of them.

#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/AppCommands.h"
#include "module/app/Messages.h"
#include "module/docview/DocumentCommands.h"
#include "module/finding/CFRWFindPage.h"
#include "module/finding/CFRWizardSheet.h"
#include "module/finding/ReplaceWizard.h"
#include "module/finding/SavedSearches.h"
#include "module/selection/SelectionQuestions.h"
#include "names/commands.h"
#include "names/texts/finding.h"

namespace finding {

void install();

namespace {

// The wizard works on info in place, and the find page opens just when it reports success.
void StartFindWizard(WVGDoc& document) {
  CFindInfo info = CFindInfo::fresh(&document);
  if (RunFindWizard(info, CFRWizardSheet::FirstPage::start)) CFRWFindPage::OpenFindPage(info);
}

// Begins with the last replacement, so that it can be repeated or changed.
void StartReplaceWizard(WVGDoc&) {
  if (const auto wanted = RunReplaceWizard(CFRWFindPage::lastReplacement()))
    CFRWFindPage::OpenFindPage(wanted->what, wanted->inSelection);
}

// Serves finding and replacing alike: both wait until the find page is closed, and both need
// objects in the drawing.
void updateSearch(const WVGDoc& document, CCmdUI& ui) {
  updateCommandEnable(ui,
                      !CFRWFindPage::IsFindPageOpen() && selection::drawingHasObjects(document));
}

/// The search in the window goes when another one takes its place.
bool maySearchForOthers() {
  const CFRWFindPage* const open = CFRWFindPage::GetFindPage();
  // Nothing would be lost if no window is open, it has no search or the search is kept already.
  if (!open || !open->search() || isKept(*open->search())) return true;
  const int answer = AppMessageBox(
      {.text = loadString(texts::searchSaveFirst), .type = MB_YESNOCANCEL | MB_ICONQUESTION});
  // No lets the other search take over at once; Cancel leaves the present one in its place.
  if (answer != IDYES) return answer == IDNO;
  askWhereToSave(*open->search());
  // Asked again because the user can also give up saving, and then the open search must stay.
  return isKept(*open->search());
}

void openRecent(WVGDoc&, UINT command) {
  const std::vector<std::string> paths = recentSearches().paths();
  // The commands are numbered in a row, so firstRecentSearch + 2 opens paths[2].
  const std::size_t place = command - cmd::firstRecentSearch;
  if (place >= paths.size()) return;
  // With the error code, exists does not throw; a path that cannot be examined counts as gone.
  // This comes before the question about saving, which would be pointless for a missing file.
  if (std::error_code none; !std::filesystem::exists(paths[place], none)) {
    ShowWarningText(filled(loadString(texts::searchIsGone), {paths[place]}));
    return recentSearches().remove(paths[place]);
  }
  if (!maySearchForOthers()) return;
  const auto info = openSavedSearch(paths[place]);
  // A file that gives no search is dropped from the list.
  info ? CFRWFindPage::OpenFindPage(*info) : recentSearches().remove(paths[place]);
}

void updateRecent(const WVGDoc& document, CCmdUI& ui) {
  const std::vector<std::string> paths = recentSearches().paths();
  const std::size_t place = ui.m_nID - cmd::firstRecentSearch;
  const bool isThere = place < paths.size();
  if (isThere) {
    // The menu shows the bare name: "plans/red.txt" reads "red".
    ui.SetText(std::filesystem::path(paths[place]).stem().string());
  } else if (place == 0) {
    // The first entry stays in an empty menu to say that there are no searches.
    ui.SetText(loadString(texts::searchNoRecent));
  }
  updateCommandEnable(ui, isThere && selection::drawingHasObjects(document));
}

}  // namespace

void install() {
  addCommands<WVGDoc>([](DocumentCommands& map) {
    map.command(cmd::findObjects, &StartFindWizard)
        .update(cmd::findObjects, &updateSearch)
        .command(cmd::replaceObjects, &StartReplaceWizard)
        .update(cmd::replaceObjects, &updateSearch)
        .commands(cmd::firstRecentSearch, cmd::lastRecentSearch, &openRecent)
        .updates(cmd::firstRecentSearch, cmd::lastRecentSearch, &updateRecent);
  });
}

}  // namespace finding
