/*
 * Reads and writes the user's search settings in the program's settings file. Lists are kept as a
 * single text each, which joined() writes and parted() takes apart again; the two must agree on
 * order and codes. remember() changes the history in memory, and keep() has to follow for it to
 * last.
 */
#include "module/mediasearch/SearchProfile.h"

#include "base/IniFile.h"
#include "base/Log.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"

namespace mediasearch {

namespace {

constexpr auto userSection = "User data", pathSection = "Registered paths";

/// Several texts in one, the last first. The separator stands for itself as '%' and its number.
std::string joined(const std::vector<std::string>& texts, char separator) {
  std::string all;
  for (auto each = texts.rbegin(); each != texts.rend(); ++each) {
    if (!all.empty()) all += separator;
    for (const char c : *each) {
      if (c == separator || c == '%') {
        // "50%,x" becomes "50%25%2Cx" for ','. Any other separator is written as %7E, so this
        // suits ',' and '~' alone.
        all += c == '%' ? "%25" : separator == ',' ? "%2C" : "%7E";
      } else {
        all += c;
      }
    }
  }
  return all;
}

std::vector<std::string> parted(const std::string& all, char separator) {
  std::vector<std::string> texts;
  for (std::string each : split(all, separator)) {
    // The percent sign has to come last: "%252C" stands for the text "%2C", and decoding %25 first
    // would go on to make a comma of it.
    for (const auto& [code, sign] : {std::pair("%2C", ","), {"%7E", "~"}, {"%25", "%"}}) {
      for (std::size_t at = 0; (at = each.find(code, at)) != std::string::npos; ++at)
        each.replace(at, 3, sign);
    }
    // Inserting at the front undoes the reversal by joined(): "b,a" gives a, then b. Empty parts
    // are dropped.
    if (!each.empty()) texts.insert(texts.begin(), std::move(each));
  }
  return texts;
}

}  // namespace

SearchProfile SearchProfile::read() {
  const IniFile file(g_pVGApp->settingsFile());
  SearchProfile profile;
  const int items = file.number(userSection, "ItemsPerPage", usualOnPage);
  // A number outside the limits isn't clamped but ignored, which leaves the usual 25.
  if (items >= fewestOnPage && items <= mostOnPage) profile.itemsPerPage = items;
  if (const int categories = file.number(userSection, "Categories", 0); categories != 0)
    profile.categories = unsigned(categories);
  profile.searchesFileNames = file.number(userSection, "SearchFileNames", 1) != 0;
  // keep() writes the length plus one, so even an empty history has a size of 1. A missing or zero
  // size means that no history is read.
  if (file.number(userSection, "Size", 0) != 0)
    profile.keywords = parted(file.value(userSection, "LastSearchKeywords", ""), '~');
  for (std::string& path : parted(file.value(pathSection, "Paths", ""), ','))
    profile.paths.emplace_back(std::move(path));
  return profile;
}

void SearchProfile::keep() const {
  IniFile file(g_pVGApp->settingsFile());
  file.setNumber(userSection, "ItemsPerPage", itemsPerPage);
  // Zero stands for all groups; read() then leaves the default, in which all are set.
  file.setNumber(userSection, "Categories", categories.all() ? 0 : int(categories.to_ulong()));
  file.setNumber(userSection, "SearchFileNames", searchesFileNames);
  const std::string history = joined(keywords, '~');
  file.setNumber(userSection, "Size", int(history.size()) + 1);
  file.set(userSection, "LastSearchKeywords", history);
  file.set(pathSection, "Paths", joined({paths.begin(), paths.end()}, ','));
  if (const Result saved = file.save(); !saved) logWarning(saved.reason());
}

void SearchProfile::remember(const std::string& text) {
  constexpr std::size_t most = 10;
  // Removing the old entry first moves a repeated search to the front: {"b", "a"} and "A" give
  // {"A", "b"}. The text mustn't be a reference into keywords, whose elements shift here.
  std::erase_if(keywords, [&](const std::string& each) { return equalsIgnoringCase(each, text); });
  keywords.insert(keywords.begin(), text);
  if (keywords.size() > most) keywords.resize(most);
}

}  // namespace mediasearch
