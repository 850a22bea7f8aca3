/*
 * Turns the text of a folder's description into the folder's kind and a list of entries. The kind
 * comes from the parsed INI values, whereas the entries are picked line by line out of the text
 * that the parser gives back. An entry's key has to pass isPlainName, because addresses and file
 * names are built from it.
 */
#include "webcatalogue/FolderFile.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <unordered_set>

#include "base/IniText.h"
#include "base/Text.h"

namespace webcatalogue {

namespace {

// In the order of the enumerators of Contents, because a position here is cast to one. An unknown
// word gives 8, which is Contents::anything.
constexpr std::array<std::string_view, 8> contents = {"clipart", "borders", "backdrop", "photos",
                                                      "objects", "frames",  "phrases",  "samples"};
// A missing SAMPLE finds the empty word at 0; "monthlycalender" gives 2.
constexpr std::array<std::string_view, 4> sampleKinds = {"", "yearlycalender", "monthlycalender",
                                                         "other"};

/// The place of a word in a list; its end when it is not there.
template <std::size_t size>
std::size_t placeIn(const std::array<std::string_view, size>& list, const std::string& word) {
  return std::size_t(std::ranges::find(list, toLower(word)) - list.begin());
}

}  // namespace

bool isPlainName(std::string_view name) {
  constexpr std::size_t longest = 200;
  // The ban on a leading full stop also shuts out "..". Without the cast, bytes from 0x80 on could
  // count as negative and fail as control characters.
  return !name.empty() && name.size() <= longest && name.front() != '.' &&
         name.find_first_of("/\\:\"'|<>*?#%") == std::string_view::npos &&
         std::ranges::none_of(name, [](char c) { return static_cast<unsigned char>(c) < ' '; });
}

std::optional<FolderFile> readFolderFile(std::string_view text) {
  const auto ini = IniText::parse(text);
  if (!ini) return std::nullopt;
  FolderFile file;
  file.contents = Contents(placeIn(contents, ini->value("Folder", "CONTENTS").value_or("")));
  if (file.contents == Contents::samples) {
    const std::size_t kind = placeIn(sampleKinds, ini->value("Folder", "SAMPLE").value_or(""));
    file.samples = kind < sampleKinds.size() ? int(kind) : 0;
  }

  bool isAmongFiles = false;
  std::unordered_set<std::string> keys;
  for (const std::string& each : split(ini->toText(), '\n')) {
    const std::string_view line = trimmed(each);
    if (line.starts_with('[')) isAmongFiles = equalsIgnoringCase(line, "[Files]");
    const std::size_t sign = line.find('=');
    if (!isAmongFiles || line.starts_with(';') || sign == std::string_view::npos) continue;
    Entry entry{std::string(trimmed(line.substr(0, sign)))};
    // Keys are compared in upper case and the first one wins: after "a.jpg", "A.JPG" is dropped.
    if (!isPlainName(entry.key) || !keys.insert(toUpper(entry.key)).second) continue;
    const std::string_view value = line.substr(sign + 1);
    const std::size_t comma = value.find(',');
    if (comma != std::string_view::npos) {
      entry.description = trimmed(value.substr(0, comma));
      const std::string_view number = trimmed(value.substr(comma + 1));
      // " Old trees, 120" gives "Old trees" and 120. Where no number follows the comma, kilobytes
      // stays 0.
      std::from_chars(number.data(), number.data() + number.size(), entry.kilobytes);
    }
    file.entries.push_back(std::move(entry));
  }
  return file;
}

}  // namespace webcatalogue
