#include "module/docview/files/FormatTypes.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/preferences/OwnPreferences.h"
#include "filters/FormatNames.h"
#include "filters/WFilterManager.h"
#include "module/app/WVGApp.h"
#include "names/texts/files.h"

namespace {

void addPatterns(std::string& patterns, const filters::Format& format) {
  for (const std::string& ending : format.endings)
    patterns += (patterns.empty() ? "*" : ";*") + ending;
}

}  // namespace

bool isOffered(const filters::Format& format) {
  const std::string all =
      document::ownPreference(g_pVGApp->GetAppPrefs(), document::formatsLeftOutPreference);
  return std::ranges::count(split(all, ' '), std::to_string(format.id)) == 0;
}

void leaveOut(const std::vector<int>& formats) {
  std::string all;
  for (const int format : formats) all += (all.empty() ? "" : " ") + std::to_string(format);
  document::setOwnPreference(g_pVGApp->GetAppPrefs(), document::formatsLeftOutPreference, all);
}

CFileDialog::Type typeOf(const filters::Format& format) {
  CFileDialog::Type type{filters::nameOf(format), {}};
  addPatterns(type.patterns, format);
  return type;
}

std::vector<CFileDialog::Type> readableTypes(
    const std::function<bool(const filters::Format&)>& isWanted) {
  std::vector<CFileDialog::Type> types{{loadString(texts::fileAllReadable), {}}};
  for (const auto& filter : WFilterManager::instance().filters()) {
    const filters::Format& format = filter->format();
    if (!format.canRead || !isWanted(format) || !isOffered(format)) continue;
    types.push_back(typeOf(format));
    addPatterns(types.front().patterns, format);
  }
  types.push_back({loadString(texts::fileAll), "*"});
  return types;
}
