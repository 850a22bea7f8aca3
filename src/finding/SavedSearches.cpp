/*
 * Opens and saves searches as files and remembers two things about them: the paths of recent
 * files, in the settings, and the last search kept in this run, in memory. Both dialogs end in a
 * function that reads or writes the file, and only success leads on to keep, which updates the two
 * memories together.
 */
#include "module/finding/SavedSearches.h"

#include <filesystem>

#include "base/Strings.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/finding/CriteriaFile.h"
#include "names/texts/finding.h"
#include "panels/BoundPage.h"
#include "windows/Report.h"
#include "windows/dialogs/CFileDialog.h"

namespace finding {

namespace {

void prepare(CFileDialog& dialog, TextId title) {
  dialog.title = loadString(title);
  dialog.types = {{loadString(texts::searchFiles), "*.fin"}};
  // Where the last one lies.
  if (const auto recent = recentSearches().paths(); !recent.empty())
    dialog.folder = std::filesystem::path(recent.front()).parent_path().string();
}

/// Of this run of the program.
std::optional<CFindInfo>& lastKept() {
  static std::optional<CFindInfo> last;
  return last;
}

void keep(const std::string& path, const CFindInfo& info) {
  recentSearches().add(path);
  lastKept() = info;
}

}  // namespace

// Built anew at each call from the settings file, so no list is held here.
RecentFiles recentSearches() {
  return {g_pVGApp->settingsFile(), {.section = "Search Tool", .key = "FileName", .most = 10}};
}

std::optional<CFindInfo> openSavedSearch(const std::string& path) {
  const Outcome<StoredSearch> opened = openSearch(path);
  if (!succeeds(opened.result())) return std::nullopt;
  // A search that is read only in part is still opened and kept, after a warning.
  if (opened->isPartial) ShowWarningById(texts::searchOlder);
  keep(path, opened->info);
  return opened->info;
}

std::optional<CFindInfo> askForSearch() {
  CFileDialog dialog(CFileDialog::For::opening);
  prepare(dialog, texts::searchOpenTitle);
  if (dialog.DoModal() != IDOK) return std::nullopt;
  return openSavedSearch(dialog.GetPathName());
}

void askWhereToSave(const CFindInfo& info) {
  CFileDialog dialog(CFileDialog::For::saving);
  prepare(dialog, texts::searchSaveTitle);
  if (dialog.DoModal() != IDOK) return;
  if (succeeds(saveSearch(dialog.GetPathName(), info))) keep(dialog.GetPathName(), info);
}

bool isKept(const CFindInfo& info) {
  // With nothing kept yet the optional is empty and equals no search, so the answer is false.
  return lastKept() == info;
}

}  // namespace finding
