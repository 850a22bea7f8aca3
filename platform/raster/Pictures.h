// The painted forms of an image, made when they are first asked for.
#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "raster/Image.h"

namespace raster {

struct Image::Pictures {
 public:
  std::shared_ptr<const Picture> get(const Image& image, int halvings,
                                     const colour::Conversion& conversion);

 private:
  std::mutex mutex_;
  /// For which colours the pictures were made.
  colour::WorkingSpace space_;
  std::weak_ptr<const Picture> full_;
  /// The first is half as large as the image, every other half as large as the one before.
  std::vector<std::shared_ptr<const Picture>> reduced_;
};

}  // namespace raster
