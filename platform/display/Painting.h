// Pictures in one go: of scenes, for thumbnails, files and printers; and of whatever is played into
// a port, for previews and icons.
//
//   raster::Picture page = display::pictureOf({.version = version, .pages = {{id, {}}}}, toPixels,
//   size);
//
//   display::Painting painting({64, 64}, toPixels);
//   display::play(version, {}, painting.port());
//   const raster::Picture picture = painting.finish();
#pragma once

#include <functional>
#include <memory>
#include <span>

#include "base/Threads.h"
#include "display/Pixel.h"
#include "display/Port.h"
#include "display/Scene.h"
#include "raster/Image.h"

namespace display {

/// The same pixels as a Renderer gives in the end. `toPixels` leads from the scene, y up, to
/// pixels, y down.
raster::Picture pictureOf(Scene scene, const Matrix& toPixels, PixelSize size);

/// The same for pictures too large to be held twice: `take` gets pieces of rows, from several
/// threads, with the place of each piece in the picture. False when it was cancelled.
bool paintRows(Scene scene, const Matrix& toPixels, PixelSize size,
               const std::function<void(PixelPoint, std::span<const Pixel>)>& take,
               const Progress* progress = nullptr);

/// Lenses that magnify or bend what lies behind them don't show it here, as in a scene they do.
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
