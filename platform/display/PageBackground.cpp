#include "display/PageBackground.h"

#include <algorithm>
#include <mutex>

#include "display/Canvas.h"
#include "document/FacingPages.h"
#include "document/PageData.h"
#include "fills/Shading.h"
#include "geometry/Shapes.h"
#include "raster/Image.h"

namespace display {
namespace {

using document::PageBackground;

/// Begins in the upper left corner.
fills::Fill tiles(const PageBackground& background, const Rect& area) {
  const raster::Image& image = *background.image;
  const auto length = [](std::int32_t own, int pixels, Resolution resolution) {
    return own > 0 ? own : toUnit(pixels * double(unitsPerInch) / resolution.perInch());
  };
  const std::int32_t width = length(background.width, image.width(), image.properties().horizontal);
  const std::int32_t height =
      length(background.height, image.height(), image.properties().vertical);
  fills::Fill fill;
  fill.content = fills::ImagePattern{
      .name = {}, .image = background.image, .tiling = {.width = width, .height = height}};
  fills::setTilePlace(
      fill, {.originY = std::int32_t(area.height() % height), .width = width, .height = height},
      {.box = area, .toPage = {}});
  return fill;
}

Rect areaOf(const document::Version& version, const document::Node& page, std::int32_t bleed) {
  const Rect paper = page.details->page->area();
  if (bleed == 0) return paper;
  Rect area = paper.grown(bleed);
  if (const document::FacingPage other = facing(version, page); other.page)
    other.distance < 0 ? area.left = paper.left : area.right = paper.right;
  return area;
}

PixelRect pixelsOf(const Rect& area, const Matrix& toPixels) {
  const Point corner = rounded(toPixels.map(RealPoint(area.left, area.top)));
  const Point opposite = rounded(toPixels.map(RealPoint(area.right, area.bottom)));
  // Printed sheets may show it mirrored or upside down.
  const auto [left, right] = std::minmax(corner.x, opposite.x);
  const auto [top, bottom] = std::minmax(corner.y, opposite.y);
  return {left, top, right, bottom};
}

/// All tiles of a picture are drawn with one shading, by several threads.
class TiledPaper {
 public:
  TiledPaper(const DrawnPath& paper, std::shared_ptr<const colour::Conversion> colours)
      : fill_(paper.fill), frame_{paper.fillBox, paper.matrix}, colours_(std::move(colours)) {}

  void draw(Canvas& canvas, const PixelRect& part, const Matrix& toPixels) {
    const auto shading = shadingFor(toPixels);
    if (!shading) return;
    std::vector<Pixel> pixels(std::size_t(part.width()) * part.height());
    for (int y = part.top; y < part.bottom; ++y) {
      shading->row(part.left, y, part.width(), &pixels[std::size_t(y - part.top) * part.width()]);
    }
    canvas.lay(part, pixels);
  }

 private:
  std::shared_ptr<const fills::TileShading> shadingFor(const Matrix& toPixels) {
    const std::lock_guard lock(mutex_);
    if (!shading_ || toPixels != toPixels_) {
      toPixels_ = toPixels;
      const auto picture =
          tilePicture(*fill_, fills::tileSizeInPixels(*fill_, frame_, toPixels), *colours_);
      shading_ = picture ? std::make_shared<fills::TileShading>(*fill_, picture, frame_, toPixels)
                         : nullptr;
    }
    return shading_;
  }

  fills::FillPtr fill_;
  fills::Frame frame_;
  std::shared_ptr<const colour::Conversion> colours_;
  std::mutex mutex_;
  Matrix toPixels_;
  std::shared_ptr<const fills::TileShading> shading_;
};

}  // namespace

std::optional<DrawnPath> pageBackground(const document::Version& version,
                                        const document::Node& page, std::int32_t bleed) {
  const auto& own = page.details->page->background;
  const auto& ofAll = version.masterPage().details->page->background;
  const PageBackground* const background = own ? own.get() : ofAll.get();
  if (!background || background->kind == PageBackground::Kind::none) return {};
  const bool isImage = background->kind == PageBackground::Kind::image;
  if (isImage && !background->image) return {};
  const Rect area = page.details->page->area();
  const Rect covered = areaOf(version, page, bleed);
  return DrawnPath{.path = std::make_shared<geometry::Path>(geometry::rectangle(covered)),
                   .fill = std::make_shared<fills::Fill>(isImage ? tiles(*background, area)
                                                                 : fills::Fill(background->colour)),
                   .fillBox = area};
}

std::optional<Decoration> paintedBackground(const document::Version& version,
                                            const document::Node& page, Point offset,
                                            std::shared_ptr<const colour::Conversion> colours,
                                            std::int32_t bleed) {
  std::optional<DrawnPath> paper = pageBackground(version, page, bleed);
  if (!paper) return {};
  const Rect area = areaOf(version, page, bleed);
  const Matrix move = Matrix::translation(offset.x, offset.y);
  if (const auto* uniform = paper->fill->as<fills::Uniform>()) {
    const colour::Rgb rgb = colours->rgb(uniform->colour);
    const Pixel colour = pixel(rgb.red, rgb.green, rgb.blue);
    return Decoration{.draw = [=](Canvas& canvas, const Matrix& toPixels) {
      canvas.fill(pixelsOf(area, then(move, toPixels)), colour);
    }};
  }
  const auto tiled = std::make_shared<TiledPaper>(*paper, std::move(colours));
  return Decoration{.draw = [=](Canvas& canvas, const Matrix& toPixels) {
    const Matrix pageToPixels = then(move, toPixels);
    const PixelRect part = pixelsOf(area, pageToPixels).intersected(canvas.area());
    if (!part.isEmpty()) tiled->draw(canvas, part, pageToPixels);
  }};
}

}  // namespace display
