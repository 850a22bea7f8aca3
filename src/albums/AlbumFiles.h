// The pictures and drawings in whole folders.
#pragma once

#include <filesystem>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"

namespace filters {
class Filter;
}

namespace albums {

enum class Content { other, picture, drawing };

struct AlbumFile {
  std::filesystem::path path;
  /// Counted from the folder in which the first chosen one lies: so folders keep their names.
  std::filesystem::path place = {};
  Content content = Content::other;
  /// Of a folder in which something could not be read.
  std::string problem = {};
};

/// Told by what is in the file, whatever it is called.
Content contentOf(const std::filesystem::path& file);

/// `chosen` are files and folders. Links to folders are not entered.
Outcome<std::vector<AlbumFile>> filesOf(const std::vector<std::filesystem::path>& chosen,
                                        Progress& progress, bool goesDeeper = true);
/// Links do not count.
bool haveSubfolders(const std::vector<std::filesystem::path>& chosen);

/// "a.png", "a (2).png", "a (3).png"…
std::filesystem::path numbered(const std::filesystem::path& file, int number);

/// "a.png" for "a.jpg" and a format with that ending. The "5" of "plan 1.5" is none.
std::filesystem::path renamedFor(const filters::Filter& filter, std::filesystem::path file);

}  // namespace albums
