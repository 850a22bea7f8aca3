#include "module/app/HelpTopics.h"

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"
#include "names/dialogs.h"
#include "windows/dialogs/CDialog.h"

namespace {

constexpr std::size_t largestTable = 1 << 20;

/// By the names of the files in which dialogs are drawn.
std::map<std::string, PlaceInManual> readPlaces() {
  std::map<std::string, PlaceInManual> places;
  const auto table = readFile(folders::program() / "help.tsv", largestTable);
  if (!table) {
    logError(table.reason());
    return places;
  }
  for (const std::string& line : split(*table, '\n')) {
    const std::vector<std::string> fields = split(line, '\t');
    if (fields.size() < 3) continue;
    places[fields[0] + ".ui"] = {folders::program() / "manual" / (fields[1] + ".md"), fields[2]};
  }
  return places;
}

}  // namespace

std::optional<PlaceInManual> manualOn(int dialog) {
  if (dialog == 0) return PlaceInManual{folders::program() / "manual" / "index.md", {}};
  static const auto places = readPlaces();
  const auto found = places.find(dialogs::fileOf(dialog));
  return found == places.end() ? std::nullopt : std::optional(found->second);
}

int helpTopicAtFocus() {
  for (const CWnd* each = CWnd::GetFocus(); each; each = each->GetParent()) {
    const auto* const dialog = dynamic_cast<const CDialog*>(each);
    if (dialog && dialog->templateId() != 0 && manualOn(dialog->templateId())) {
      return dialog->templateId();
    }
  }
  return 0;
}
