#include "application/PageFrame.h"

#include <mutex>

#include "display/Canvas.h"
#include "document/PageData.h"
#include "fills/Shading.h"
#include "raster/Image.h"

namespace {

constexpr int shadowWidth = 7;

PixelRect pixelsOf(const Rect& page, const Matrix& toPixels) {
  const Point corner = rounded(toPixels.map(RealPoint{double(page.left), double(page.top)}));
  const Point opposite = rounded(toPixels.map(RealPoint{double(page.right), double(page.bottom)}));
  return {corner.x, corner.y, std::max(opposite.x, corner.x + 1), std::max(opposite.y, corner.y + 1)};
}

/// An image that is laid over a page again and again, from its upper left corner.
class Tiles {
 public:
  Tiles(const Rect& page, const document::PageBackground& background,
        std::shared_ptr<const colour::Conversion> colours)
      : frame_{.box = page, .toPage = {}}, colours_(std::move(colours)) {
    const raster::Image& image = *background.image;
    const auto length = [](std::int32_t own, int pixels) {
      return own > 0 ? own : toUnit(pixels * double(unitsPerInch) / pixelsPerInch);
    };
    const std::int32_t width = length(background.width, image.width());
    const std::int32_t height = length(background.height, image.height());
    fill_.content = fills::ImagePattern{
        .name = {}, .image = background.image, .tiling = {.width = width, .height = height}};
    fills::setTilePlace(fill_,
                        {.originY = std::int32_t(page.height() % height),
                         .width = width,
                         .height = height},
                        frame_);
  }

  void draw(display::Canvas& canvas, const PixelRect& part, const Matrix& toPixels) {
    const auto shading = shadingFor(toPixels);
    if (!shading) return;
    std::vector<display::Pixel> pixels(std::size_t(part.width()) * part.height());
    for (int y = part.top; y < part.bottom; ++y) {
      shading->row(part.left, y, part.width(),
                   pixels.data() + std::size_t(y - part.top) * part.width());
    }
    canvas.lay(part, pixels);
  }

 private:
  static constexpr double pixelsPerInch = 96;

  /// All tiles of a picture are drawn with one, by several threads.
  std::shared_ptr<const fills::TileShading> shadingFor(const Matrix& toPixels) {
    const std::lock_guard lock(mutex_);
    if (!shading_ || toPixels != toPixels_) {
      toPixels_ = toPixels;
      const auto picture =
          tilePicture(fill_, fills::tileSizeInPixels(fill_, frame_, toPixels), *colours_);
      shading_ = picture ? std::make_shared<fills::TileShading>(fill_, picture, frame_, toPixels)
                         : nullptr;
    }
    return shading_;
  }

  fills::Frame frame_;
  std::shared_ptr<const colour::Conversion> colours_;
  fills::Fill fill_;
  std::mutex mutex_;
  Matrix toPixels_;
  std::shared_ptr<const fills::TileShading> shading_;
};

}  // namespace

display::Decoration pageFrame(const Rect& page) {
  return {.draw = [page](display::Canvas& canvas, const Matrix& toPixels) {
    const PixelRect paper = pixelsOf(page, toPixels);
    // Boxes of one faint grey lie on each other: the shadow grows darker towards the paper.
    constexpr display::Pixel faint = display::pixel(0, 0, 0, 5);
    for (int width = shadowWidth; width > 0; --width) {
      canvas.fill(paper.grown(width), faint);
    }
    canvas.fill(paper, display::white);
  }};
}

display::Decoration pageBackground(const Rect& page,
                                   std::shared_ptr<const document::PageBackground> background,
                                   std::shared_ptr<const colour::Conversion> colours) {
  using Kind = document::PageBackground::Kind;
  if (background->kind == Kind::image && background->image) {
    const auto tiles = std::make_shared<Tiles>(page, *background, std::move(colours));
    return {.draw = [page, tiles](display::Canvas& canvas, const Matrix& toPixels) {
      const PixelRect part = pixelsOf(page, toPixels).intersected(canvas.area());
      if (!part.isEmpty()) tiles->draw(canvas, part, toPixels);
    }};
  }
  const colour::Rgb rgb = colours->rgb(background->colour);
  const display::Pixel colour = background->kind == Kind::colour
                                    ? display::pixel(rgb.red, rgb.green, rgb.blue)
                                    : display::white;
  return {.draw = [page, colour](display::Canvas& canvas, const Matrix& toPixels) {
    canvas.fill(pixelsOf(page, toPixels), colour);
  }};
}
