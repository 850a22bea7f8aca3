/*
 * Turns the Markdown pages of the manual folder into one flat list of sections and answers lookups
 * and word searches from it. The list is built on the first call of sections() and is constant
 * from then on, so the pointers that find and search hand out stay good until the program ends.
 * namesIn doesn't use that list: it goes through the text it is given, but matches words by the
 * same rule as search.
 */
#include "framework/Manual.h"

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"

namespace fs = std::filesystem;

namespace manual {

namespace {

constexpr std::size_t largestPage = 1 << 20;

void readPage(const fs::path& file, std::vector<Section>& all) {
  // A page that can't be read is logged and adds nothing; the loop in sections() goes on with the
  // next one.
  const auto text = readFile(file, largestPage);
  if (!text) return logError(text.reason());
  bool isCode = false;
  for (const std::string& line : split(*text, '\n')) {
    if (line.starts_with("```")) isCode = !isCode;
    const std::size_t level = line.find_first_not_of('#');
    // "## Pens" gives level 2 and the heading "Pens"; "#pens" has no blank after the signs and
    // stays text. An empty line or one of nothing but # gives npos, which must be ruled out before
    // line[level] is read. Within a fence, # may begin a comment of the code shown.
    if (!isCode && level != 0 && level != line.npos && line[level] == ' ') {
      all.push_back({file.filename(), line.substr(level + 1), {}});
    } else if (!all.empty()) {
      all.back().text += line + '\n';
    }
  }
}

std::vector<std::string> wordsOf(std::string_view text) {
  std::vector<std::string> words = split(toLower(text), ' ');
  // Two blanks in a row or a blank at the end leave empty pieces, and an empty piece is found in
  // any text.
  std::erase(words, "");
  return words;
}

/// No words are in no text.
bool holdsAll(const std::string& text, const std::vector<std::string>& words) {
  // all_of is true for an empty list, so without this check an empty search would match
  // everything. Words match as parts too: "pen" is found in "Open".
  return !words.empty() &&
         std::ranges::all_of(words, [text = toLower(text)](const std::string& word) {
           return text.find(word) != text.npos;
         });
}

}  // namespace

const std::vector<Section>& sections() {
  static const std::vector<Section> all = [] {
    std::vector<fs::path> pages;
    std::error_code none;
    // The error code makes a missing folder an empty range instead of an exception, so the manual
    // is then just empty.
    for (const auto& entry : fs::directory_iterator(folders::program() / "manual", none))
      if (entry.path().extension() == ".md") pages.push_back(entry.path());
    // A directory is listed in no particular order; sorting fixes the order of the sections and so
    // of the search results.
    std::ranges::sort(pages);
    std::vector<Section> read;
    for (const fs::path& page : pages) readPage(page, read);
    return read;
  }();
  return all;
}

const Section* find(std::string_view page, std::string_view heading) {
  const auto found = std::ranges::find_if(sections(), [&](const Section& each) {
    // An empty heading matches the first section of the page.
    return each.page == page && (heading.empty() || each.heading == heading);
  });
  return found == sections().end() ? nullptr : &*found;
}

std::vector<const Section*> search(std::string_view words) {
  const std::vector<std::string> wanted = wordsOf(words);
  std::vector<const Section*> named, found;
  for (const Section& each : sections()) {
    if (holdsAll(each.heading, wanted)) {
      named.push_back(&each);
    } else if (holdsAll(each.heading + ' ' + each.text, wanted)) {
      // The words may be spread over both, one in the heading and another in the text.
      found.push_back(&each);
    }
  }
  named.insert(named.end(), found.begin(), found.end());
  return named;
}

std::vector<std::string> namesIn(std::string_view page, std::string_view words) {
  constexpr std::string_view chapter = "## ", item = "- `";
  const std::vector<std::string> wanted = wordsOf(words);
  std::vector<std::string> found;
  std::string heading;
  for (const std::string& line : split(page, '\n')) {
    if (line.starts_with(chapter)) {
      heading = line.substr(chapter.size());
      if (holdsAll(heading, wanted)) found.push_back(heading);
    } else if (line.starts_with(item)) {
      // In "- `Delete(name)`" the name starts at 3 and the bracket is at 9, so 6 characters are
      // taken: "Delete". Under "## Layer" that becomes "Layer.Delete". Without an end sign the
      // length is huge and substr stops at the end of the line.
      const std::string name =
          line.substr(item.size(), line.find_first_of("( `", item.size()) - item.size());
      if (holdsAll(name, wanted)) found.push_back(heading + '.' + name);
    }
  }
  return found;
}

}  // namespace manual
