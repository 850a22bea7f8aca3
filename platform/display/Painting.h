// Paints what is played into a port, for previews, thumbnails and icons.
//
//   display::Painting painting({64, 64}, toPixels);
//   display::play(version, {}, painting.port());
//   const raster::Picture picture = painting.finish();
#pragma once

#include <memory>

#include "display/Pixel.h"
#include "display/Port.h"
#include "display/Scene.h"
#include "raster/Image.h"

namespace display {

class Painting {
 public:
  /// `toPixels` leads from page coordinates, y up, to pixels, y down.
  Painting(PixelSize size, const Matrix& toPixels, const Look& look = {});
  ~Painting();

  Port& port();
  /// The picture of all that was played. Once.
  raster::Picture finish(Pixel background = clearPixel);

 private:
  class Inside;
  std::unique_ptr<Inside> inside_;
};

/// The tile of a drawing pattern; null for one without a drawing.
std::shared_ptr<const raster::Picture> tileOf(const fills::DrawingPattern& pattern, PixelSize size,
                                              const Look& look);

}  // namespace display
