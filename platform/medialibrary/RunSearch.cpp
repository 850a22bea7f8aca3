/*
 * Searches the selected libraries for keywords and keeps the hits as small items, whose titles and
 * paths are read later. RunSearch() splits the text and searches one library after the other,
 * first by file names and then by the words of the index. It sorts all hits by relevance and puts
 * them into a ResultList together with the libraries. GetResults() then reads the records of the
 * part that is asked for, which is the slower step.
 */
#include "medialibrary/RunSearch.h"

#include <algorithm>
#include <span>

#include "base/Text.h"
#include "medialibrary/HitLists.h"
#include "medialibrary/Relevance.h"

namespace medialibrary {

namespace {

/// The keyword is in capitals.
bool isKeyword(std::string_view baseName, const std::string& keyword) {
  // Plain letters are compared without making a new string, as this runs for each file in the
  // list.
  if (baseName.size() == keyword.size()) {
    const auto isSame = [](char a, char b) {
      return a == b || (a >= 'a' && a <= 'z' && a - 'a' + 'A' == b);
    };
    if (std::ranges::equal(baseName, keyword, isSame)) return true;
  }
  // The costly conversion is left to names and keywords that both have bytes beyond ASCII. Their
  // sizes may differ until the name is converted, so size is no test here.
  const auto isOther = [](char c) { return (c & 0x80) != 0; };
  return std::ranges::any_of(keyword, isOther) && std::ranges::any_of(baseName, isOther) &&
         toUpper(fromListText(baseName)) == keyword;
}

/// In the order of their records.
std::vector<RelevanceItem> SearchFileNames(const ImageList& list,
                                           const std::vector<std::string>& keywords,
                                           MediaGroups groups) {
  std::vector<RelevanceItem> found;
  list.WalkFileRecords([&](const ImageList::FileRecord& record) {
    const std::string_view name = record.baseName(list.version());
    if (std::ranges::none_of(keywords, [&](const auto& each) { return isKeyword(name, each); })) {
      return;
    }
    const auto folder = list.ReadFolderRecord(record.folder);
    // The group is taken from the folder's path. A file in a folder without a known group isn't
    // found by its name, but its words may still lead to it.
    const auto group = folder ? groupOfFolder(folder->path) : std::nullopt;
    if (!group || !groups[std::size_t(*group)]) return;
    found.push_back({.relevance = wholeRelevance, .group = *group, .record = record.place});
  });
  return found;
}

/// In the order in which those of the same relevance are shown.
std::vector<RelevanceItem> SearchOneLibrary(const SearchLibrary& library,
                                            const std::vector<std::string>& keywords,
                                            const WSearchQuery& query) {
  std::vector<RelevanceItem> found;
  if (query.withFileNames) found = SearchFileNames(library.list(), keywords, query.groups);
  // The first `named` items stay those found by name while more are appended. They are in the
  // order of their records, which the binary search in isNamed() needs.
  const std::size_t named = found.size();

  std::optional<HITLIST> all;
  for (const std::string& keyword : keywords) {
    auto hits = hitsOf(library, keyword, query.withFileNames);
    // A keyword without hits is passed over and doesn't empty the result of the others.
    if (!hits) continue;
    if (all) {
      MergeHitLists(*all, *hits);
    } else {
      all = std::move(hits);
    }
  }
  if (!all) return found;
  std::size_t count = named;
  for (const std::vector<HIT>& hits : *all) count += hits.size();
  found.reserve(count);
  const auto isNamed = [&found, named](std::uint32_t record) {
    const std::span<const RelevanceItem> names(found.data(), named);
    return std::ranges::binary_search(names, record, {}, &RelevanceItem::record);
  };
  for (std::size_t group = 0; group < groupCount; ++group) {
    if (!query.groups[group]) continue;
    for (const HIT& hit : (*all)[group]) {
      // A file found by its name already stands there with 100 and isn't added twice. The 0 is the
      // library, which RunSearch() fills in.
      if (!isNamed(hit.record)) found.push_back({0, hit.relevance, MediaGroup(group), hit.record});
    }
  }
  return found;
}

}  // namespace

std::vector<std::string> SplitKeywords(std::string_view text) {
  constexpr std::string_view separators = " ,;()\"";
  // From "sun, (Sea)" come "SUN" and "SEA": the three separators between them become blanks, and
  // the empty pieces are dropped below.
  std::string inCapitals = toUpper(text);
  std::ranges::replace_if(
      inCapitals, [&](char c) { return separators.find(c) != std::string_view::npos; }, ' ');
  std::vector<std::string> keywords;
  for (const std::string& each : split(inCapitals, ' ')) {
    if (const std::string_view keyword = trimmed(each); !keyword.empty())
      keywords.emplace_back(keyword);
  }
  return keywords;
}

std::vector<WSearchResult> ResultList::GetResults(std::size_t first, std::size_t count,
                                                  const Progress& progress) const {
  std::vector<WSearchResult> results;
  // The difference is compared because first + count could overflow with a very large count. A
  // damaged record uses up its turn, so fewer than `count` results may come back, and the next
  // part still starts at first + count.
  for (std::size_t i = first; i < items_.size() && i - first < count; ++i) {
    if (progress.isCancelled()) break;
    if (auto result = ReadResultRecord(libraries_[items_[i].library], items_[i]))
      results.push_back(*std::move(result));
  }
  return results;
}

ResultList RunSearch(const Libraries& libraries, const WSearchQuery& query) {
  const std::vector<std::string> keywords = SplitKeywords(query.keywords);
  if (keywords.empty()) return {};
  std::vector<RelevanceItem> all;
  // The last library goes first. As bestFirst() keeps the order of equals, its hits stand before
  // equally good ones of earlier libraries.
  for (std::size_t i = libraries.size(); i-- > 0;) {
    if (!libraries[i].isSelected) continue;
    std::vector<RelevanceItem> found = SearchOneLibrary(*libraries[i].content, keywords, query);
    // GetResults() uses this number to find the library again, so the ResultList must get the
    // libraries in the same order.
    for (RelevanceItem& item : found) item.library = std::uint16_t(i);
    if (all.empty()) {
      all = std::move(found);
    } else {
      all.insert(all.end(), found.begin(), found.end());
    }
  }
  return {libraries, bestFirst(all)};
}

}  // namespace medialibrary
