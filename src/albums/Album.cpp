#include "module/albums/Album.h"

#include "base/Strings.h"
#include "module/controls/Busy.h"
#include "names/texts/albums.h"

namespace albums {

Outcome<std::vector<AlbumFile>> Album::files(bool goesDeeper) {
  if (const auto known = files_.find(goesDeeper); known != files_.end()) return known->second;
  const auto read = answerStoppable<Outcome<std::vector<AlbumFile>>>(
      loadString(texts::albumLooking), [&](Progress& progress) {
        hasSubfolders_ = haveSubfolders(chosen_);
        return filesOf(chosen_, progress, goesDeeper);
      });
  if (read) files_[goesDeeper] = *read;
  return read;
}

std::vector<AlbumFile> Album::filesOrFewer(bool& goesDeeper) {
  auto found = files(goesDeeper && hasSubfolders_);
  if (!found) {
    goesDeeper = false;
    found = files(false);
  }
  return found ? *std::move(found) : std::vector<AlbumFile>();
}

}  // namespace albums
