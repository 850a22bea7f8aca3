// The pictures of patterns and textures: objects with the same fill share them.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "fills/Fill.h"
#include "raster/Image.h"

namespace display {

/// For any thread.
class TileStore {
 public:
  using Picture = std::shared_ptr<const raster::Picture>;

  /// Calls `make` when the picture is not there yet.
  Picture get(const fills::FillPtr& fill, PixelSize size, const std::function<Picture()>& make);
  void clear();

 private:
  static constexpr std::size_t mostPixels = 32 << 20;

  struct Key {
    /// Held, so that no other fill can come to lie at its place.
    fills::FillPtr fill;
    int width;
    int height;
    friend auto operator<=>(const Key&, const Key&) = default;
  };

  std::mutex mutex_;
  std::map<Key, Picture> pictures_;
  std::size_t pixels_ = 0;
};

}  // namespace display
