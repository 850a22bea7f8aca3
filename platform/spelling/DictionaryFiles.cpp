/*
 * Searches the user's folder and that of the system for dictionaries and matches them with
 * languages. installed() reads both folders at each call and keys the files by language;
 * dictionaryFile picks the best match, and languages() lists the keys. Files are named with
 * "en_GB" where callers have "en-GB", so both convert.
 */
#include "spelling/DictionaryFiles.h"

#include <algorithm>
#include <set>

#include "base/Country.h"
#include "base/Folders.h"
#include "base/Text.h"

namespace fs = std::filesystem;

namespace spelling {

namespace {

struct Files {
  const char* folder;
  std::string_view start;
  std::string_view end;
};

constexpr Files filesOf(DictionaryKind kind) {
  return kind == DictionaryKind::spelling ? Files{"/usr/share/hunspell", "", ".dic"}
                                          : Files{"/usr/share/mythes", "th_", "_v2.dat"};
}

/// By their language as in "en_GB".
std::map<std::string, fs::path> installed(DictionaryKind kind) {
  const Files files = filesOf(kind);
  std::map<std::string, fs::path> found;
  for (const fs::path& folder : {folders::userData() / "dictionaries", fs::path(files.folder)}) {
    std::error_code ignored;
    for (const fs::directory_entry& each : fs::directory_iterator(folder, ignored)) {
      const std::string name = each.path().filename().string();
      // The length test keeps start and end from overlapping and the language from being empty.
      // "th_en_US_v2.dat" leaves "en_US".
      if (name.size() <= files.start.size() + files.end.size() || !name.starts_with(files.start) ||
          !name.ends_with(files.end)) {
        continue;
      }
      const std::string language =
          name.substr(files.start.size(), name.size() - files.start.size() - files.end.size());
      // Lists of hyphens and special terms lie beside those of words.
      const bool isLanguage = language.size() <= 3 || language[2] == '_' || language[3] == '_';
      const fs::path rules =
          fs::path(each.path())
              .replace_extension(kind == DictionaryKind::spelling ? ".aff" : ".idx");
      // A list counts only with its companion file, which its reader opens too. emplace keeps what
      // was found first, so the user's folder wins.
      if (isLanguage && fs::exists(rules, ignored)) found.emplace(language, each.path());
    }
  }
  return found;
}

}  // namespace

fs::path dictionaryFile(DictionaryKind kind, const std::string& language) {
  std::string wanted = language;
  std::ranges::replace(wanted, '-', '_');
  const std::string speech = wanted.substr(0, wanted.find('_'));
  const auto all = installed(kind);
  for (const std::string& name : {wanted, speech}) {
    const auto found = all.find(name);
    if (found != all.end()) return found->second;
  }
  // The keys are sorted, so this is the first country of the language: "en-NZ" gets "en_AU" rather
  // than "en_US". Without the test of the start, "en" could end up with "fr_FR".
  const auto alike = all.lower_bound(speech + '_');
  return alike != all.end() && alike->first.starts_with(speech + '_') ? alike->second : fs::path();
}

std::vector<std::string> languages() {
  std::vector<std::string> all;
  for (const auto& [name, file] : installed(DictionaryKind::spelling)) {
    all.push_back(name);
    std::ranges::replace(all.back(), '_', '-');
  }
  std::ranges::sort(all, [](const std::string& a, const std::string& b) {
    return compareForUser(nameOfDialect(a), nameOfDialect(b)) < 0;
  });
  return all;
}

}  // namespace spelling
