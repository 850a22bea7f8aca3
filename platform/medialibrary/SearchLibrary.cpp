/*
 * Opens the index and the list of a library as a pair and finds the words that begin with a
 * keyword. The dictionary is read once and kept sorted, so that a lookup is a binary search
 * followed by a short walk.
 */
#include "medialibrary/SearchLibrary.h"

#include <algorithm>

#include "base/FileLock.h"
#include "base/Strings.h"
#include "medialibrary/Relevance.h"
#include "names/texts/media-library.h"

namespace medialibrary {

namespace {

// Counts the bytes that begin a UTF-8 character, so "é" counts as one letter.
std::size_t lettersOf(std::string_view text) {
  return std::size_t(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

}  // namespace

SearchLibrary::SearchLibrary(ImageIndex index, ImageList list, std::vector<DictionaryEntry> words)
    : index_(std::move(index)), list_(std::move(list)), words_(std::move(words)) {
  // FindKeywordEntries() relies on this order. Checking it takes one pass, so words that are
  // already sorted cost little.
  if (!std::ranges::is_sorted(words_, {}, &DictionaryEntry::word))
    std::ranges::stable_sort(words_, {}, &DictionaryEntry::word);
}

Outcome<SearchLibrary> SearchLibrary::OpenLibrary(const std::filesystem::path& path) {
  // Another program may just replace both files.
  const FileLock turn(path.parent_path());
  auto index = ImageIndex::open(path);
  if (!index) return index.result();
  auto list = ImageList::open(std::filesystem::path(path).replace_extension(".lst"));
  if (!list) return list.result();
  if (auto library = from(*std::move(index), *std::move(list))) return *std::move(library);
  return Result::failure(texts::libraryDamaged);
}

std::optional<SearchLibrary> SearchLibrary::from(ImageIndex index, ImageList list) {
  auto words = index.ReadDictionary();
  if (!words) return std::nullopt;
  return SearchLibrary(std::move(index), std::move(list), *std::move(words));
}

std::vector<KEYDATA> SearchLibrary::FindKeywordEntries(std::string_view keyword) const {
  std::vector<KEYDATA> matches;
  const std::size_t letters = lettersOf(keyword);
  // Words with the same beginning stand side by side, so the walk ends at the first that lacks it.
  for (auto entry = std::ranges::lower_bound(words_, keyword, {}, &DictionaryEntry::word);
       entry != words_.end() && entry->word.starts_with(keyword); ++entry) {
    const std::size_t all = lettersOf(entry->word);
    // For "CAT", the word "CATTLE" has 3 letters more: 3 * 100 / (6 + 3) is 33, which gives 67.
    // Equal lengths are treated apart, which also avoids dividing by 0 when both are empty.
    const std::size_t distance =
        all == letters ? 0 : (all - letters) * wholeRelevance / (all + letters);
    // The pointer leads into words_, so the matches must not outlive the library.
    matches.push_back({&*entry, std::uint16_t(wholeRelevance - distance)});
  }
  return bestFirst(matches);
}

}  // namespace medialibrary
