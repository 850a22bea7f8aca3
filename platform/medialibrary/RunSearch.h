// Finds files of media libraries by keywords, the best first.
#pragma once

#include "base/Threads.h"
#include "medialibrary/WSearchResult.h"

namespace medialibrary {

/// What somebody looks for.
struct WSearchQuery {
  std::string keywords;
  MediaGroups groups = MediaGroups().set();
  /// Files whose name is a keyword come first, whatever words lead to them.
  bool withFileNames = true;
};

/// In capitals. Blanks, commas, semicolons, brackets and double quotes part them.
std::vector<std::string> SplitKeywords(std::string_view text);

/// What a search has found. It keeps the libraries as they were searched, so any thread may read it
/// at any time.
class ResultList {
 public:
  ResultList() = default;
  ResultList(Libraries libraries, std::vector<RelevanceItem> items)
      : libraries_(std::move(libraries)), items_(std::move(items)) {}

  std::size_t GetResultCount() const { return items_.size(); }
  /// Some of them; those that are damaged are left out. See ReadResultRecord().
  std::vector<WSearchResult> GetResults(std::size_t first, std::size_t count,
                                        const Progress& progress) const;

 private:
  Libraries libraries_;
  std::vector<RelevanceItem> items_;
};

/// Searches those that are selected. Without a keyword nothing is found.
ResultList RunSearch(const Libraries& libraries, const WSearchQuery& query);

}  // namespace medialibrary
