#include "filters/exchange/InkedPicture.h"

#include <algorithm>

#include "filters/exchange/DrawingBuilder.h"
#include "filters/exchange/Feed.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/OtherColours.h"
#include "filters/foreign/Plates.h"
#include "geometry/Bounds.h"
#include "names/texts/drawing.h"
#include "raster/Builder.h"

namespace filters {
namespace {

/// How much room is taken by colours of either kind. Greys look nearly alike in both, and count
/// where there is little else.
class Weighing : public foreign::Port {
 public:
  explicit Weighing(const Rect& part) : part_(part) {}

  void shape(const foreign::Shape& shape) override {
    const double room = roomOf(shape.matrix.mapBox(geometry::bounds(*shape.path)));
    weigh(shape.fill, room);
    weigh(shape.line.colour, leastShare * room);
  }
  void text(const foreign::Text& text) override {
    if (text.letters.empty()) return;
    const Rect box = text.matrix.mapBox({toUnit(text.letters.front().x), toUnit(text.size),
                                         toUnit(text.letters.back().x + text.size), 0});
    weigh(text.fill, leastShare * roomOf(box));
  }
  void picture(const foreign::Picture& picture) override {
    if (!picture.image || picture.image->kind() == raster::Kind::grey) return;
    const raster::Kind kind = picture.image->kind();
    const bool isInk = kind == raster::Kind::cmyk || kind == raster::Kind::deviceN ||
                       picture.image->properties().duotone;
    // Shadows show what they lie on.
    const double share = picture.image->alpha() ? leastShare : 1;
    (isInk ? inks : light) += share * roomOf(picture.matrix.mapBox({0, 1, 1, 0}));
  }

  double inks = 0, light = 0;

 private:
  static constexpr double leastShare = 0.1;
  static constexpr double shareOfGrey = 0.001;

  double roomOf(const Rect& box) const {
    const Rect seen = box.grown(unitsPerMillimetre / 10.0).intersected(part_);
    return double(seen.width()) * double(seen.height());
  }
  void weigh(const foreign::Paint& fill, double room) {
    if (!fill.gradient) return weigh(fill.colour, room);
    // Many begin in white or black.
    const auto& stops = fill.gradient->stops;
    for (const foreign::Stop& stop : stops) weigh(stop.colour, room / double(stops.size()));
  }
  void weigh(const colour::Colour& colour, double room) {
    const colour::Colour look = colour.ink() ? colour::Colour(colour.ink()->look) : colour;
    const colour::Rgb rgb = colour::Conversion::plain()->rgb(look);
    if (rgb == colour::Rgb{255, 255, 255}) return;
    const bool isGrey = rgb.red == rgb.green && rgb.green == rgb.blue;
    (look.isCmyk() ? inks : light) += (isGrey ? shareOfGrey : 1) * room;
  }

  const Rect part_;
};

}  // namespace

bool isOfInks(const foreign::Recording& page, const Rect& part) {
  Weighing weighing(part);
  page.play(weighing);
  return weighing.inks >= weighing.light;
}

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

Outcome<raster::Builder> paintInks(const foreign::Recording& page, const display::Look& look,
                                   const std::shared_ptr<const colour::Conversion>& press,
                                   const Matrix& toPixels, PixelSize size,
                                   const Progress* progress) {
  foreign::Recording told(page.page());
  if (const colour::ProfilePtr& own = look.colours->space().rgb; own != press->space().rgb) {
    foreign::OtherColours common(own, *press, told);
    page.play(common);
  } else {
    page.play(told);
  }
  auto inks = raster::Builder::make(raster::Kind::cmyk, size);
  if (!inks) return inks;
  foreign::Plates plates({.keepsInks = false}, press);
  for (const foreign::Plate& plate : plates.of(told)) {
    auto scene = sceneOf(
        [&](foreign::Port& port) {
          port.beginPage(told.page());
          plates.draw(told, plate, port);
          port.endPage();
        },
        {.antialiased = look.antialiased,
         .widensThinLines = false,
         .sharpestMitre = look.sharpestMitre});
    if (!scene) return Result::failure(texts::formatNoPicture);
    scene->background = display::white;
    const auto take = [&](PixelPoint place, std::span<const display::Pixel> row) {
      std::uint8_t* ink = inks->row(place.y) + 4 * std::size_t(place.x) + plate.place;
      for (const display::Pixel pixel : row) {
        *ink = std::uint8_t(255 - (pixel & 0xFF));
        ink += 4;
      }
    };
    if (!display::paintRows(*std::move(scene), toPixels, size, take, progress))
      return progress && progress->isCancelled() ? Result::cancelled()
                                                 : Result::failure(texts::formatPictureTooLarge);
  }
  return inks;
}

Outcome<raster::ImagePtr> paintInks(const Seen& seen, const PagePicture& wanted,
                                    const std::shared_ptr<const colour::Conversion>& press) {
  const auto light = paint(seen, wanted);
  if (!light) return light;
  const PixelSize size = (*light)->size();
  const Rect area = seen.area();

  foreign::RecordedPages recorder;
  Progress reading(wanted.progress);
  const FeedOptions how{.colours = wanted.colours,
                        .isForPress = true,
                        .sharpestMitre = wanted.sharpestMitre,
                        .isInkByInk = true,
                        .area = area,
                        .hasAllPages = false,
                        .hasFacingPages = true};
  if (!feed(seen, recorder, how, &reading)) return Result::cancelled();
  const double x = size.width / double(area.width());
  const double y = size.height / double(area.height());
  const display::Look look{.antialiased = wanted.antialiased,
                           .sharpestMitre = wanted.sharpestMitre,
                           .colours = wanted.colours};
  auto inks = paintInks(recorder.pages.front(), look, press,
                        {x, 0, -x * area.left, 0, -y, y * area.top}, size, wanted.progress);
  if (!inks) return inks.result();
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
