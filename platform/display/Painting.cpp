#include "display/Painting.h"

#include <algorithm>

#include "base/Threads.h"
#include "display/ScenePainter.h"
#include "display/Sketcher.h"
#include "display/TileStore.h"
#include "display/Tiles.h"
#include "display/Zoom.h"

namespace display {

namespace {

/// A scene as it is seen in a picture.
struct View {
  View(Scene scene, const Matrix& toPixels, PixelSize size)
      : zoom(toPixels), visible(zoom.visible(size)) {
    painter.move(zoom.toPixels, ScenePainter::windowAround(visible));
    painter.show(std::move(scene));
  }

  const Zoom zoom;
  const PixelRect visible;
  ScenePainter painter;
};

}  // namespace

raster::Picture pictureOf(Scene scene, const Matrix& toPixels, PixelSize size) {
  if (size.isEmpty()) return {};
  const View view(std::move(scene), toPixels, size);
  return drawInTiles(view.visible, [&](Canvas& canvas, const PixelRect& tile) {
    view.painter.draw(canvas, tile, [] { return false; });
  });
}

bool paintRows(Scene scene, const Matrix& toPixels, PixelSize size,
               const std::function<void(PixelPoint, std::span<const Pixel>)>& take,
               const Progress* progress) {
  const View view(std::move(scene), toPixels, size);
  const PixelRect& visible = view.visible;
  const std::function<bool()> isStopped = [progress] {
    return progress && progress->isCancelled();
  };
  forTiles(visible, [&](Canvas& canvas, const PixelRect& tile) {
    if (isStopped() || !view.painter.draw(canvas, tile, isStopped)) return;
    for (int y = tile.top; y < tile.bottom; ++y) {
      take({tile.left - visible.left, y - visible.top}, {canvas.row(y), std::size_t(tile.width())});
    }
  });
  return !isStopped();
}

class Painting::Inside {
 public:
  Inside(PixelSize size, const Matrix& toPixels, const Look& look)
      : size(size),
        look(look),
        sketcher({.look = this->look,
                  .toPixels = toPixels,
                  .window = ScenePainter::windowAround({0, 0, size.width, size.height}),
                  .tiles = tiles}) {}

  PixelSize size;
  Look look;
  TileStore tiles;
  Sketcher sketcher;
};

Painting::Painting(PixelSize size, const Matrix& toPixels, const Look& look)
    : inside_(std::make_unique<Inside>(size, toPixels, look)) {}
Painting::~Painting() = default;

Port& Painting::port() {
  return inside_->sketcher;
}

raster::Picture Painting::finish(Pixel background) {
  const Sketch sketch = inside_->sketcher.take();
  return drawInTiles({0, 0, inside_->size.width, inside_->size.height},
                     [&](Canvas& canvas, const PixelRect& tile) {
                       canvas.begin(tile, background, inside_->look.antialiased);
                       sketch.draw(canvas);
                     });
}

std::shared_ptr<const raster::Picture> tileOf(const fills::DrawingPattern& pattern, PixelSize size,
                                              const Look& look) {
  if (!pattern.drawing || pattern.drawing->extent.isEmpty() || size.isEmpty()) return nullptr;
  const Rect& extent = pattern.drawing->extent;
  const double x = size.width / std::max(double(extent.width()), 1.0);
  const double y = size.height / std::max(double(extent.height()), 1.0);
  Painting painting(size, {x, 0, -x * extent.left, 0, -y, y * extent.top}, look);
  for (const fills::DrawingPattern::Shape& shape : pattern.drawing->shapes) {
    painting.port().path({.path = std::make_shared<const geometry::Path>(shape.path),
                          .fill = shape.fill,
                          .outline = shape.outline});
  }
  return std::make_shared<const raster::Picture>(painting.finish());
}

}  // namespace display
