#include "filters/exchange/InkedPicture.h"

#include <algorithm>

#include "filters/exchange/DrawingBuilder.h"
#include "filters/exchange/Feed.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/OtherColours.h"
#include "filters/foreign/Plates.h"
#include "names/texts/drawing.h"
#include "raster/Builder.h"

namespace filters {

std::optional<display::Scene> sceneOf(const std::function<void(foreign::Port&)>& tell,
                                      const display::Look& look) {
  class Curves : public foreign::Passing {
   public:
    using Passing::Passing;
    // They stand where they will be printed, and nothing is set anew.
    void text(const foreign::Text& text) override { drawLetters(withLetters(text), to_); }
  };
  DrawingBuilder builder;
  Curves curves(builder);
  tell(curves);
  const auto drawn = builder.finish();
  if (!drawn) return {};
  const document::NodeId page = drawn->version.pages().front()->id;
  display::Scene scene = Outgoing::made(drawn->version).seenInSmall().scene(page, look);
  scene.background = display::clearPixel;
  return scene;
}

Outcome<raster::ImagePtr> paintInks(const Seen& seen, const PagePicture& wanted,
                                    const std::shared_ptr<const colour::Conversion>& press) {
  const auto light = paint(seen, wanted);
  if (!light) return light;
  const PixelSize size = (*light)->size();
  const Rect area = seen.area();

  foreign::RecordedPages recorder;
  std::optional<foreign::OtherColours> told;
  const colour::ProfilePtr& own = wanted.colours->space().rgb;
  if (own != press->space().rgb) told.emplace(own, *press, recorder);
  Progress reading(wanted.progress);
  const FeedOptions how{.colours = wanted.colours,
                        .isForPress = true,
                        .sharpestMitre = wanted.sharpestMitre,
                        .isInkByInk = true,
                        .area = area,
                        .hasAllPages = false,
                        .hasFacingPages = true};
  if (!feed(seen, told ? static_cast<foreign::Port&>(*told) : recorder, how, &reading))
    return Result::cancelled();
  const foreign::Recording& page = recorder.pages.front();

  auto inks = raster::Builder::make(raster::Kind::cmyk, size);
  if (!inks) return inks.result();
  const double x = size.width / double(area.width());
  const double y = size.height / double(area.height());
  const Matrix toPixels{x, 0, -x * area.left, 0, -y, y * area.top};
  foreign::Plates plates({.keepsInks = false}, press);
  for (const foreign::Plate& plate : plates.of(page)) {
    auto scene = sceneOf(
        [&](foreign::Port& port) {
          port.beginPage(page.page());
          plates.draw(page, plate, port);
          port.endPage();
        },
        {.antialiased = wanted.antialiased,
         .widensThinLines = false,
         .sharpestMitre = wanted.sharpestMitre});
    if (!scene) return Result::failure(texts::formatNoPicture);
    scene->background = display::white;
    const auto take = [&](PixelPoint place, std::span<const display::Pixel> row) {
      std::uint8_t* ink = inks->row(place.y) + 4 * std::size_t(place.x) + plate.place;
      for (const display::Pixel pixel : row) {
        *ink = std::uint8_t(255 - (pixel & 0xFF));
        ink += 4;
      }
    };
    if (!display::paintRows(*std::move(scene), toPixels, size, take, wanted.progress))
      return wanted.progress && wanted.progress->isCancelled()
                 ? Result::cancelled()
                 : Result::failure(texts::formatPictureTooLarge);
  }
  inks->properties = (*light)->properties();
  // White paper has lightened what is clear.
  if (const raster::Image* const alpha = (*light)->alpha()) {
    for (int row = 0; row < size.height; ++row) {
      std::uint8_t* ink = inks->row(row);
      for (int column = 0; column < size.width; ++column) {
        const int covers = std::max<int>(alpha->row(row)[column], 1);
        for (int i = 0; i < 4; ++i, ++ink)
          *ink = std::uint8_t(std::min((*ink * 255 + covers / 2) / covers, 255));
      }
    }
  }
  return inks->finish();
}

}  // namespace filters
