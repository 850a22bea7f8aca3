#include "display/Tiles.h"

#include <algorithm>
#include <atomic>

#include "base/Threads.h"

namespace display {

void forTiles(const PixelRect& area, const std::function<void(Canvas&, const PixelRect&)>& draw) {
  const std::size_t columns = (area.width() + tileSide - 1) / tileSide;
  const std::size_t rows = (area.height() + tileSide - 1) / tileSide;
  std::atomic<std::size_t> next = 0;
  const auto drawSome = [&](std::size_t) {
    Canvas canvas;
    for (std::size_t i = 0; (i = next++) < columns * rows;) {
      const int left = area.left + int(i % columns) * tileSide;
      const int top = area.top + int(i / columns) * tileSide;
      draw(canvas, PixelRect{left, top, left + tileSide, top + tileSide}.intersected(area));
    }
  };
  // Small pictures are done before a thread has started.
  parallelFor(std::min<std::size_t>(workerCount(), (columns * rows + 3) / 4), drawSome);
}

raster::Picture drawInTiles(const PixelRect& area,
                            const std::function<void(Canvas&, const PixelRect&)>& draw) {
  const PixelSize size = area.size();
  if (size.isEmpty()) return {};
  raster::Picture picture{size.width, size.height,
                          std::vector<Pixel>(std::size_t(size.width) * size.height)};
  forTiles(area, [&](Canvas& canvas, const PixelRect& tile) {
    draw(canvas, tile);
    for (int y = tile.top; y < tile.bottom; ++y) {
      std::copy_n(canvas.row(y), tile.width(),
                  &picture.pixels[std::size_t(y - area.top) * size.width + tile.left - area.left]);
    }
  });
  return picture;
}

}  // namespace display
