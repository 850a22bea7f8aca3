// Writes pages of a drawing as web pages. It works on a version, for any thread.
#pragma once

#include "base/Threads.h"
#include "module/web/OutputFolder.h"
#include "module/web/Publication.h"

namespace web {

/// What was written for one page.
struct PageReport {
  std::string fileName;
  std::string title;

  struct File {
    /// Below the folder.
    std::string name;
    std::uint64_t size = 0;
  };
  std::vector<File> files;
  /// Each once.
  std::vector<std::string> links;

  struct Picture {
    std::string name;
    PictureId id;
    PictureChoice choice;
    raster::ImagePtr image;
  };
  std::vector<Picture> pictures;

  std::uint64_t size() const;
};

/// Into a folder whose files take their places when the caller finishes it.
Outcome<std::vector<PageReport>> writePages(const Publication& publication, OutputFolder& folder,
                                            Progress& progress);

/// The page that a browser opens: the first, or that with its statistics.
std::string firstFileOf(const Publication& publication);

/// How a name in the list of formats is written as a file. `colours` tell what the picture's
/// numbers mean that says nothing itself.
Outcome<std::string> bytesOf(const raster::ImagePtr& image, const PictureChoice& choice,
                             const colour::Conversion& colours);
const char* endingOf(PictureFormat format);

}  // namespace web
