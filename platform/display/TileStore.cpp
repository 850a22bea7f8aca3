#include "display/TileStore.h"

namespace display {

TileStore::Picture TileStore::get(const fills::FillPtr& fill, PixelSize size,
                                  const std::function<Picture()>& make) {
  const Key key{fill, size.width, size.height};
  {
    const std::lock_guard lock(mutex_);
    const auto found = pictures_.find(key);
    if (found != pictures_.end()) return found->second;
  }
  // Two threads may make the same picture: better than one that waits.
  const Picture made = make();
  if (!made) return made;
  const std::lock_guard lock(mutex_);
  if (pixels_ > mostPixels) {
    pictures_.clear();
    pixels_ = 0;
  }
  const auto [place, isNew] = pictures_.emplace(key, made);
  if (isNew) pixels_ += made->pixels.size();
  return place->second;
}

void TileStore::clear() {
  const std::lock_guard lock(mutex_);
  pictures_.clear();
  pixels_ = 0;
}

}  // namespace display
