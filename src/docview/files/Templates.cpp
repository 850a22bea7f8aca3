#include "module/docview/files/Templates.h"

#include <algorithm>

#include "base/Answering.h"
#include "base/Folders.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"

namespace fs = std::filesystem;

namespace templates {
namespace {

/// The same in all languages.
constexpr const char* folderNames[categories] = {"iso", "ansi", "illustrations", "manuals", "own"};

fs::path ofUser() {
  const fs::path chosen = g_pVGApp->GetAppPrefs().GetTemplateDir();
  return chosen.empty() || !isAnswering(chosen) ? folders::userData() / "templates" : chosen;
}

}  // namespace

bool isTemplate(const fs::path& path) {
  return endsWithIgnoringCase(path.native(), templateEnding) ||
         endsWithIgnoringCase(path.native(), ".pxt");
}

bool canBeginDrawing(const fs::path& path) {
  return isTemplate(path) || endsWithIgnoringCase(path.native(), drawingEnding);
}

std::vector<fs::path> ofCategory(int category) {
  std::vector<fs::path> found;
  for (const fs::path& root : {folders::program() / "templates", ofUser()}) {
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(root / folderNames[category], none)) {
      if (canBeginDrawing(entry.path())) found.push_back(entry.path());
    }
  }
  std::ranges::sort(found, [](const fs::path& a, const fs::path& b) {
    return compareForUser(a.stem().native(), b.stem().native()) < 0;
  });
  return found;
}

fs::path ownFolder() {
  const fs::path folder = ofUser() / folderNames[categories - 1];
  std::error_code none;
  fs::create_directories(folder, none);
  return folder;
}

}  // namespace templates
