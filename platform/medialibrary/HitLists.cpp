/*
 * Gathers the hits of the words that match a keyword and joins them by record. hitsOf() appends
 * the hits word by word to one list per group, then sorts each list and averages repeated records.
 * MergeHitLists() walks two such results side by side, so both need their records ascending and
 * without repeats, as hitsOf() leaves them.
 */
#include "medialibrary/HitLists.h"

#include <algorithm>

namespace medialibrary {

namespace {

// Rounds down: 80 becomes 72, and 55 becomes 49.
std::uint16_t reduced(unsigned relevance) {
  return std::uint16_t(relevance * 9 / 10);
}

std::uint16_t meanOf(unsigned a, unsigned b) {
  return std::uint16_t((a + b) / 2);
}

/// Hits of the same record stay in their order. There may be hundreds of thousands.
void sortByRecord(std::vector<HIT>& hits) {
  if (std::ranges::is_sorted(hits, {}, &HIT::record)) return;
  constexpr unsigned digitBits = 11, digits = 1 << digitBits;
  std::vector<HIT> sorted(hits.size());
  // Three passes, at shifts 0, 11 and 22, cover the 32 bits of a record, lowest digit first. This
  // works because each pass keeps the order of equal digits.
  for (unsigned shift = 0; shift < 32; shift += digitBits) {
    const auto digit = [shift](const HIT& hit) { return hit.record >> shift & (digits - 1); };
    std::array<std::uint32_t, digits + 1> starts{};
    // Counted one place further on, so that the sums in the next line give where each digit
    // starts, not where it ends.
    for (const HIT& hit : hits) ++starts[digit(hit) + 1];
    for (unsigned i = 0; i < digits; ++i) starts[i + 1] += starts[i];
    for (const HIT& hit : hits) sorted[starts[digit(hit)]++] = hit;
    hits.swap(sorted);
  }
}

// Needs equal records side by side. Relevances 40, 60 and 100 give 50, then 75: the last hit
// weighs half, so the order of reading matters.
void joinSameRecords(std::vector<HIT>& hits) {
  auto last = hits.begin();
  for (const HIT& hit : hits) {
    if (&hit == &hits.front()) continue;
    if (hit.record == last->record) {
      last->relevance = meanOf(last->relevance, hit.relevance);
    } else {
      *++last = hit;
    }
  }
  if (!hits.empty()) hits.erase(last + 1, hits.end());
}

// From 1:80, 5:60 and 5:40, 9:50 come 1:72, 5:50, 9:45, again in ascending order.
std::vector<HIT> merged(const std::vector<HIT>& all, const std::vector<HIT>& further) {
  std::vector<HIT> both;
  both.reserve(all.size() + further.size());
  auto a = all.begin(), b = further.begin();
  while (a != all.end() || b != further.end()) {
    if (a != all.end() && b != further.end() && a->record == b->record) {
      both.push_back({a->record, meanOf(a->relevance, b->relevance)});
      ++a, ++b;
    } else {
      const bool isFirst = b == further.end() || (a != all.end() && a->record < b->record);
      const HIT& alone = isFirst ? *a++ : *b++;
      both.push_back({alone.record, reduced(alone.relevance)});
    }
  }
  return both;
}

}  // namespace

std::optional<HITLIST> hitsOf(const SearchLibrary& library, std::string_view keyword,
                              bool withFileNames) {
  std::vector<KEYDATA> matches = library.FindKeywordEntries(keyword);
  HITLIST hits;
  bool isAny = false;
  // The farthest first: each further word halves what those before have given.
  for (auto match = matches.rbegin(); match != matches.rend(); ++match) {
    const std::uint16_t relevance = withFileNames ? reduced(match->relevance) : match->relevance;
    isAny |= library.index().ReadHitLists(*match->entry, relevance, hits);
    std::size_t count = 0;
    for (const std::vector<HIT>& group : hits) count += group.size();
    // An index in which words share their hits was made to fill the memory.
    if (count > library.index().mostHits()) break;
  }
  // A word that was read but has no hits still counts, and gives empty lists instead of nothing.
  if (!isAny) return std::nullopt;
  for (std::vector<HIT>& group : hits) {
    sortByRecord(group);
    joinSameRecords(group);
  }
  return hits;
}

void MergeHitLists(HITLIST& all, const HITLIST& further) {
  for (std::size_t i = 0; i < groupCount; ++i) {
    if (!further[i].empty()) all[i] = merged(all[i], further[i]);
  }
}

}  // namespace medialibrary
