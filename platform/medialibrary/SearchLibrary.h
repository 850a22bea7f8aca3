// A media library as it is searched: its words in order, and the list of its files.
#pragma once

#include "medialibrary/ImageIndex.h"
#include "medialibrary/ImageList.h"

namespace medialibrary {

/// A word that begins with a keyword.
struct KEYDATA {
  const DictionaryEntry* entry = nullptr;
  std::uint16_t relevance = 0;
};

/// It never changes, so any thread may search it.
class SearchLibrary {
 public:
  /// The list stands beside the index, with the ending ".lst".
  static Outcome<SearchLibrary> OpenLibrary(const std::filesystem::path& index);
  static std::optional<SearchLibrary> from(ImageIndex index, ImageList list);

  const ImageIndex& index() const { return index_; }
  const ImageList& list() const { return list_; }
  MediaGroups GetLibraryGroups() const { return index_.groups(); }

  /// All that begin with the keyword, which is in capitals. The nearest come first: that with 100
  /// is the word itself.
  std::vector<KEYDATA> FindKeywordEntries(std::string_view keyword) const;

 private:
  SearchLibrary(ImageIndex index, ImageList list, std::vector<DictionaryEntry> words);

  ImageIndex index_;
  ImageList list_;
  std::vector<DictionaryEntry> words_;
};

}  // namespace medialibrary
