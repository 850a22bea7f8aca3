// The files that pictures in drawings follow.
#pragma once

#include <map>
#include <set>
#include <string>

#include "base/Threads.h"
#include "document/PictureLinks.h"
#include "document/Version.h"
#include "filters/Filter.h"
#include "raster/Image.h"

namespace filters {

/// The file as it is now, whatever the link knows of it; nothing for one that is gone.
std::optional<document::PictureLink> presentLink(const document::PictureLink& link);

/// The same with the size of the picture, for which the file is looked into.
std::optional<document::PictureLink> measuredLink(const document::PictureLink& link);

/// Whether a drawing can follow files of this format as pictures: what is made of pixels, and EPS,
/// which is meant to be placed and printed as it is.
bool canBeFollowed(const Format& format);

/// The whole picture. It is decoded in the reader's process.
Outcome<raster::ImagePtr> readLinked(const document::PictureLink& link, Progress& progress);

/// What the drawing holds in its place: as large on the page, and large enough for the screen.
Outcome<raster::ImagePtr> readStandIn(const document::PictureLink& link, Progress& progress);

/// Drawings as they are printed and exported: with the whole pictures from the files, each of which
/// is read once. One that can't be read, or has changed since, stays what the drawing shows. For
/// one thread.
class LinkedPictures {
 public:
  document::Version in(const document::Version& drawing, Progress& progress);
  /// The names of the files that could not be taken.
  const std::set<std::string>& lost() const { return lost_; }

 private:
  std::set<std::string> lost_;
  std::map<std::pair<std::string, int>, raster::ImagePtr> read_;
};

/// The same when only some objects are wanted: files are read for them alone.
document::Version withWholePictures(const document::Version& drawing,
                                    const std::vector<document::NodeId>& objects);

/// What the user reads when files of linked pictures are gone or others, so that less than whole
/// pictures come out; empty when all are there.
std::string missingPictures(const document::Version& drawing);

/// Writes a drawing for other programs: with the whole pictures. What missingPictures() says may
/// have changed until then: `missing` tells how it was.
Result writeWhole(const Filter& filter, const std::filesystem::path& path,
                  const WriteRequest& request, Progress& progress, std::string* missing = nullptr);

}  // namespace filters
