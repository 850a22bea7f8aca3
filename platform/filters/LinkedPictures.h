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
/// The same for the user's thread, and for those whose end it waits for: what lies on a machine
/// that doesn't answer is gone for now.
std::optional<document::PictureLink> linkWithinReach(const document::PictureLink& link);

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
  /// The same of one picture, whether it follows a file or not.
  raster::ImagePtr imageOf(const document::Node& picture, Progress& progress);
  /// What the user reads of files that could not be taken; empty when all were there.
  std::string missing() const;

 private:
  /// Null when it can't be taken.
  raster::ImagePtr read(const document::PictureLink& link, Progress& progress);

  /// The names of such files.
  std::set<std::string> lost_;
  std::map<std::pair<std::string, int>, raster::ImagePtr> read_;
};

/// The same before anything is read.
std::string missingPictures(const Outgoing& drawing);

}  // namespace filters
