/*
 * Reads and rewrites the user's list of default programs, one line per kind of file. The list is
 * held as plain lines of text, so groups, comments and kinds that are not concerned pass through a
 * change untouched. placeOf finds the line for a kind, programsIn takes it apart, and openByUs
 * puts it together again and replaces the file. Nothing is cached: each question reads the file
 * anew.
 */
#include "module/options/FileAssociations.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <vector>

#include "base/Files.h"
#include "base/Text.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view entry = "pelitrex.desktop";
constexpr std::string_view group = "[Default Applications]";
constexpr std::uint64_t largestFile = 1 << 20;

// A variable that is set but empty counts as not set. Then the folder is taken below HOME, or
// below the root if HOME is missing too.
fs::path variable(const char* name, const fs::path& inHome) {
  const char* const set = std::getenv(name);
  if (set && *set) return set;
  const char* const home = std::getenv("HOME");
  return fs::path(home ? home : "/") / inHome;
}

fs::path listFile() {
  return variable("XDG_CONFIG_HOME", ".config") / "mimeapps.list";
}

/// The line of a kind in the group, or the place where it belongs.
struct Place {
  std::size_t line = 0;
  bool isThere = false;
};
Place placeOf(const std::vector<std::string>& lines, const std::string& kind) {
  const auto start =
      std::ranges::find(lines, group, [](const std::string& line) { return trimmed(line); });
  if (start == lines.end()) return {lines.size(), false};
  const auto end = std::find_if(start + 1, lines.end(),
                                [](const std::string& line) { return line.starts_with('['); });
  const auto found = std::find_if(
      start + 1, end, [&](const std::string& line) { return line.starts_with(kind + '='); });
  return {std::size_t((found == end ? start + 1 : found) - lines.begin()), found != end};
}

Outcome<std::vector<std::string>> readLines() {
  std::error_code none;
  // A list that does not exist yet is an empty one, not a failure.
  if (!fs::exists(listFile(), none)) return std::vector<std::string>();
  const auto text = readFile(listFile(), largestFile);
  return text ? Outcome(split(*text, '\n')) : text.result();
}

// "image/png=a.desktop;b.desktop;" gives "a.desktop" and "b.desktop". The closing semicolon leaves
// an empty part, which is dropped.
std::vector<std::string> programsIn(const std::string& line) {
  std::vector<std::string> programs = split(line.substr(line.find('=') + 1), ';');
  std::erase(programs, "");
  return programs;
}

}  // namespace

bool options::isKnownToDesktop() {
  std::vector<std::string> folders{variable("XDG_DATA_HOME", ".local/share").string()};
  const char* const all = std::getenv("XDG_DATA_DIRS");
  std::ranges::move(split(all && *all ? all : "/usr/local/share:/usr/share", ':'),
                    std::back_inserter(folders));
  return std::ranges::any_of(folders, [](const std::string& folder) {
    std::error_code none;
    return fs::exists(fs::path(folder) / "applications" / entry, none);
  });
}

bool options::isOpenedByUs(const std::string& kind) {
  const auto lines = readLines();
  if (!lines) return false;
  const Place place = placeOf(*lines, kind);
  if (!place.isThere) return false;
  const std::vector<std::string> programs = programsIn((*lines)[place.line]);
  // Only the first program counts, since the order in the line is the order of preference. A list
  // that can't be read answers false as well.
  return !programs.empty() && programs.front() == entry;
}

Result options::openByUs(const std::string& kind, bool on) {
  if (isOpenedByUs(kind) == on) return {};
  auto lines = readLines();
  if (!lines) return lines.result();
  Place place = placeOf(*lines, kind);
  std::vector<std::string> programs;
  if (place.isThere) {
    programs = programsIn((*lines)[place.line]);
    lines->erase(lines->begin() + std::ptrdiff_t(place.line));
  } else if (place.line == lines->size()) {
    lines->emplace_back(group);
    ++place.line;
  }
  // Taken out first in either case, so that switching on moves an entry from further back to the
  // front and doesn't double it. If no program is left, the kind's line stays away altogether.
  std::erase(programs, entry);
  if (on) programs.insert(programs.begin(), std::string(entry));
  if (!programs.empty()) {
    std::string line = kind + '=';
    for (const std::string& program : programs) line += program + ';';
    lines->insert(lines->begin() + std::ptrdiff_t(place.line), line);
  }
  std::string text;
  for (const std::string& line : *lines) text += line + '\n';
  // The last line feed was one before.
  while (text.ends_with("\n\n")) text.pop_back();
  std::error_code none;
  fs::create_directories(listFile().parent_path(), none);
  return replaceFile(listFile(), text);
}
