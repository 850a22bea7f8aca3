// Finds drawings by the keywords that were saved with them.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"

/// "bearing+steel, sketch" are drawings with both of the first two, and those with the third.
class KeywordQuery {
 public:
  explicit KeywordQuery(std::string_view text);

  /// `keywords` are parted by commas. Only whole ones count, in upper or lower case. Without a term
  /// every drawing is found.
  bool matches(std::string_view keywords) const;

 private:
  /// One of these has to be there with all its terms.
  std::vector<std::vector<std::string>> alternatives_;
};

struct FoundDrawing {
  std::filesystem::path path;
  std::uint64_t size = 0;
  std::filesystem::file_time_type changed;
  std::string keywords;
};

/// In the order of their names. Hidden files and folders, and those that can't be read, are left
/// out; links to folders are not followed. For any thread.
std::vector<FoundDrawing> searchDrawings(const std::filesystem::path& folder,
                                         const KeywordQuery& query, bool withSubfolders,
                                         Progress& progress);
