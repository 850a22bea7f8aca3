/*
 * Paints pages, objects and fills as pictures of inks: each ink becomes a grey picture of its own,
 * whose darkness is written into that ink's plane. A recorded page is split by Plates, sceneOf()
 * makes a scene of each plate, and the painted rows meet in one builder. Plates are painted on
 * white, so takePaperFrom() follows where the picture has an alpha. Fills go through a `paint`
 * that the caller gives instead. Beside that, a weighing port judges whether ink, light or grey
 * pictures prevail on a page, and pictures in black ink alone are turned to greys and back.
 */
#include "filters/exchange/InkedPicture.h"

#include <algorithm>

#include "colour/InkMixes.h"
#include "filters/exchange/BlackInk.h"
#include "filters/exchange/DrawingBuilder.h"
#include "filters/exchange/Feed.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/OtherColours.h"
#include "filters/foreign/Plates.h"
#include "geometry/Bounds.h"
#include "names/texts/drawing.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Profiles.h"

namespace filters {

using colour::Colour;
using colour::Model;

namespace {

/// What some pixels tell of a picture that is clear here and there.
struct Sample {
  /// How much it hides of its room: cut-out photographs do where they are, and shadows show what
  /// they lie on.
  double covered = 0;
  // Holds only for process inks, and only while no sample has any cyan, magenta or yellow. A
  // picture in light ends up false.
  bool isBlack = true;

  // Looks at 32 by 32 pixels spread evenly, whatever the size: with 320 rows, i = 40 reads row 10.
  // The image must have an alpha, which picture() checks before. Only an alpha of 255 counts as
  // covered, so a soft shadow can come out at 0.
  explicit Sample(const raster::Image& image) {
    constexpr int places = 32;
    const bool isInk = image.kind() == raster::Kind::cmyk;
    for (int i = 0; i < places * places; ++i) {
      const int y = image.height() * (i / places) / places;
      const int x = image.width() * (i % places) / places;
      covered += (image.alpha()->row(y)[x] == 255) / double(places * places);
      // For kinds other than process inks the offset is 0, so the pointer stays within rows that
      // have fewer bytes a pixel.
      const std::uint8_t* const inks = image.row(y) + 4 * std::size_t(x) * isInk;
      isBlack &= isInk && inks[0] + inks[1] + inks[2] == 0;
    }
  }
};

/// How much room is taken by colours of either kind. Greys look nearly alike in both, and count
/// where there is little else.
class Weighing : public foreign::Port {
 public:
  explicit Weighing(const Rect& part) : part_(part) {}

  void shape(const foreign::Shape& shape) override {
    // Room is that of the bounding box, not of the shape itself. The outline counts for a tenth of
    // the same box, however wide it is.
    const double room = roomOf(shape.matrix.mapBox(geometry::bounds(*shape.path)));
    weigh(shape.fill, room);
    weigh(shape.line.colour, leastShare * room);
  }
  void text(const foreign::Text& text) override {
    if (text.letters.empty()) return;
    // A rough box, from the first letter to one letter size behind the last. It needs at least one
    // letter, hence the return above.
    const Rect box = text.matrix.mapBox({toUnit(text.letters.front().x), toUnit(text.size),
                                         toUnit(text.letters.back().x + text.size), 0});
    weigh(text.fill, leastShare * roomOf(box));
  }
  void picture(const foreign::Picture& picture) override {
    if (!picture.image) return;
    const raster::Kind kind = picture.image->kind();
    const bool isGrey = kind == raster::Kind::grey || kind == raster::Kind::grey16 ||
                        kind == raster::Kind::blackWhite;
    const bool isInk = isGrey || kind == raster::Kind::cmyk || kind == raster::Kind::deviceN ||
                       picture.image->properties().duotone;
    double share = isGrey ? shareOfGrey : 1, covered = 1;
    if (picture.image->alpha()) {
      const Sample sample(*picture.image);
      covered = sample.covered;
      // A black shadow without any opaque sample comes to 0.1 * 0.001 = 0.0001 of its room, a
      // coloured cut-out that hides half of it to 0.5. The floor of a tenth keeps soft coloured
      // pictures from counting for nothing.
      share *= isGrey ? sample.covered
                      : std::max(sample.covered, leastShare) * (sample.isBlack ? shareOfGrey : 1);
    }
    const double room = roomOf(picture.matrix.mapBox({0, 1, 1, 0}));
    (isInk ? inks : light) += share * room;
    // Added without `share`, because isOnGreys() compares the room that is really covered, while
    // isOfInks() wants greys to count for next to nothing.
    if (isInk) (isGrey ? greyPictures : otherInks) += covered * room;
  }

  double inks = 0, light = 0;
  double greyPictures = 0, otherInks = 0;

 private:
  static constexpr double leastShare = 0.1;
  static constexpr double shareOfGrey = 0.001;

  double roomOf(const Rect& box) const {
    // A level or upright line has bounds without height or width. Grown by a tenth of a
    // millimetre, they still give some room instead of 0.
    const Rect seen = box.grown(unitsPerMillimetre / 10.0).intersected(part_);
    return double(seen.width()) * double(seen.height());
  }
  void weigh(const foreign::Paint& fill, double room) {
    if (!fill.gradient) return weigh(fill.colour, room);
    // Many begin in white or black.
    const auto& stops = fill.gradient->stops;
    // Each stop gets an equal part of the room: from white to a red over 100, the white adds
    // nothing and the red 50.
    for (const foreign::Stop& stop : stops) weigh(stop.colour, room / double(stops.size()));
  }
  void weigh(const colour::Colour& colour, double room) {
    // A spot ink is judged by the look it carries, but counts as ink below even if that look is
    // told in light.
    const colour::Colour look = colour.ink() ? colour::Colour(colour.ink()->look) : printed(colour);
    const colour::Rgb rgb = colour::Conversion::plain()->rgb(look);
    if (colour.isNone() || rgb == colour::Rgb{255, 255, 255}) return;
    const bool isGrey = rgb.red == rgb.green && rgb.green == rgb.blue;
    const bool isInk = colour.ink() || look.isCmyk() || look.model() == Model::grey;
    (isInk ? inks : light) += (isGrey ? shareOfGrey : 1) * room;
    // Greys aren't cut down here, so black text and lines weigh against the grey pictures in
    // isOnGreys().
    if (isInk) otherInks += room;
  }

  const Rect part_;
};

}  // namespace

// A tie goes to the inks, so a part with nothing coloured in it (0 >= 0) is one of inks too.
bool isOfInks(const foreign::Recording& page, const Rect& part) {
  Weighing weighing(part);
  page.play(weighing);
  return weighing.inks >= weighing.light;
}

// Unlike isOfInks(), this is false for an empty part: there must be a grey picture that takes some
// room.
bool isOnGreys(const foreign::Recording& page, const Rect& part) {
  Weighing weighing(part);
  page.play(weighing);
  return weighing.greyPictures > 0 && weighing.greyPictures >= weighing.otherInks;
}

// `tell` has to begin and end a page by itself, and only the first page gets into the scene. Empty
// if the builder can't finish a drawing.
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

// Paints the plates one after the other into a single builder, so only one plate's scene is held
// at a time. `look.colours` must be set, as its profile is read in any case.
Outcome<raster::Builder> paintInks(const foreign::Recording& page, const display::Look& look,
                                   const std::shared_ptr<const colour::Conversion>& press,
                                   const Matrix& toPixels, PixelSize size, bool keepsInks,
                                   const Progress* progress) {
  foreign::Recording told(page.page());
  // The press reads red, green and blue by its own profile. If the look has another one, the
  // colours are first told anew for the press, or the same numbers would be mixed into different
  // inks.
  if (const colour::ProfilePtr& own = look.colours->space().rgb; own != press->space().rgb) {
    foreign::OtherColours common(own, *press, told);
    page.play(common);
  } else {
    page.play(told);
  }
  foreign::Plates plates({.keepsInks = keepsInks}, press);
  const std::vector<foreign::Plate> all = plates.of(told);
  // One spot ink changes the layout for all: planes then follow the order of the plates, and the
  // properties name the ink of each. Without any, every plate goes to its fixed place among the
  // process inks, even if others are missing.
  const bool hasSpots = std::ranges::any_of(all, &foreign::Plate::isSpot);
  auto inks = raster::Builder::make(hasSpots ? raster::Kind::deviceN : raster::Kind::cmyk, size,
                                    int(all.size()));
  if (!inks) return inks;
  const auto planes = std::size_t(inks->planes());
  for (const foreign::Plate& plate : all) {
    // Has to be read before the ink is added below: for the third plate two inks are listed, so it
    // gets plane 2.
    const std::size_t plane = hasSpots ? inks->properties.inks.size() : plate.place;
    if (hasSpots) inks->properties.inks.push_back(plate.ink);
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
    // sceneOf() leaves the background clear. White makes bare paper come out as 255 and thus as no
    // ink.
    scene->background = display::white;
    const auto take = [&](PixelPoint place, std::span<const display::Pixel> row) {
      // Plates are in greys, so the lowest byte of a pixel is enough: 55 there means 200 of ink.
      // Steps of `planes` leave the bytes of the other inks alone.
      std::uint8_t* ink = inks->row(place.y) + planes * std::size_t(place.x) + plane;
      for (const display::Pixel pixel : row) {
        *ink = std::uint8_t(255 - (pixel & 0xFF));
        ink += planes;
      }
    };
    // A false answer doesn't tell its reason, so the progress is asked whether the user stopped
    // it.
    if (!display::paintRows(*std::move(scene), toPixels, size, take, progress))
      return progress && progress->isCancelled() ? Result::cancelled()
                                                 : Result::failure(texts::formatPictureTooLarge);
  }
  return inks;
}

namespace {

/// White paper has lightened what is clear.
void takePaperFrom(raster::Builder& inks, const raster::Image* alpha) {
  if (!alpha) return;
  for (int row = 0; row < alpha->height(); ++row) {
    std::uint8_t* ink = inks.row(row);
    for (int column = 0; column < alpha->width(); ++column) {
      // Undoes the blending with white: 200 of ink under an alpha of 128 was painted as 100, and
      // (100 * 255 + 64) / 128 gives 199 again. At least 1 avoids a division by zero, and the cap
      // at 255 catches what rounding adds.
      const int covers = std::max<int>(alpha->row(row)[column], 1);
      for (int i = 0; i < inks.planes(); ++i, ++ink)
        *ink = std::uint8_t(std::min((*ink * 255 + covers / 2) / covers, 255));
    }
  }
}

}  // namespace

Outcome<raster::ImagePtr> paintInks(const Seen& seen, const PagePicture& wanted,
                                    const std::shared_ptr<const colour::Conversion>& press) {
  // The picture in light comes first because it sets the size and lends its properties and alpha
  // to the inks.
  const auto light = paint(seen, wanted);
  if (!light) return light;
  const PixelSize size = (*light)->size();
  const Rect area = seen.area();

  foreign::RecordedPages recorder;
  Progress reading(wanted.progress);
  const FeedOptions how{.colours = wanted.colours,
                        .isForPress = true,
                        .hasOnlyInks = true,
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
  // Pages count upwards and pixel rows downwards, so y is turned over: the left top corner of the
  // area lands on pixel 0, 0.
  auto inks = paintInks(recorder.pages.front(), look, press,
                        {x, 0, -x * area.left, 0, -y, y * area.top}, size, false, wanted.progress);
  if (!inks) return inks.result();
  inks->properties = (*light)->properties();
  takePaperFrom(*inks, (*light)->alpha());
  return inks->finish();
}

Outcome<raster::ImagePtr> paintInks(const foreign::Recording& object, const display::Look& look,
                                    const std::shared_ptr<const colour::Conversion>& press,
                                    const Matrix& toPixels, const raster::Image& seen) {
  auto inks = paintInks(object, look, press, toPixels, seen.size(), true);
  if (!inks) return inks.result();
  auto whole = sceneOf(
      [&](foreign::Port& port) {
        port.beginPage(object.page());
        object.play(port);
        port.endPage();
      },
      look);
  if (!whole) return Result::failure(texts::formatNoPicture);
  // The alpha for takePaperFrom() comes from the object without its transparency, as the plates
  // were painted. With that of `seen`, a half clear object with 200 of ink would be divided by 128
  // and end at 255. The alpha of `seen` is only attached afterwards.
  const auto covered =
      raster::imageOf(display::pictureOf(*std::move(whole), toPixels, seen.size()));
  if (!covered) return covered;
  takePaperFrom(*inks, (*covered)->alpha());
  inks->properties.alpha = seen.properties().alpha;
  return inks->finish();
}

// Pictures of few shades count as greys, and those of other kinds, or none at all, as light.
raster::Kind kindOf(const fills::Fill& fill, bool hasOnlyInks) {
  using enum raster::Kind;
  if (const auto* pattern = fill.as<fills::ImagePattern>()) {
    const auto kind = pattern->image ? pattern->image->kind() : rgb;
    return kind == grey16 || kind == blackWhite ? grey : kind == cmyk || kind == grey ? kind : rgb;
  }
  std::vector<Colour> colours;
  for (const Colour* const colour : fill.colours()) colours.push_back(*colour);
  if (colours.empty()) return rgb;  // textures tell theirs by themselves
  const Model common = colour::commonModel(colours);
  if (common != Model::rgb) return common == Model::grey ? grey : cmyk;
  // White told in inks doesn't count, as it prints nothing: a gradient from a light red to such a
  // white stays in light even where all becomes inks.
  const bool hasInk = std::ranges::any_of(colours, [](const Colour& colour) {
    const bool isInk = colour.isCmyk() || colour.model() == Model::grey;
    return isInk && !colour::Conversion::plain()->looksSame(colour, Colour::white());
  });
  return hasOnlyInks && hasInk ? cmyk : rgb;
}

namespace {

/// Black where all of the ink is printed.
raster::ImagePtr plateOf(const raster::Image& inks, std::size_t ink) {
  auto plate = raster::Builder::make(raster::Kind::grey, inks.size());
  if (!plate) return nullptr;
  for (int y = 0; y < inks.height(); ++y) {
    const std::uint8_t* amount = inks.row(y) + ink;
    for (int x = 0; x < inks.width(); ++x, amount += 4) plate->row(y)[x] = 255 - *amount;
  }
  plate->properties = inks.properties();
  // The profile described the inks, and would be wrong for greys.
  plate->properties.profile = nullptr;
  return plate->finish();
}

}  // namespace

// Answers the same picture if it isn't in process inks, if a single pixel has another ink than
// black, or if no room can be had for the greys. The alpha isn't looked at, so colours under clear
// pixels count too.
raster::ImagePtr inGreys(const raster::ImagePtr& inks) {
  if (inks->kind() != raster::Kind::cmyk) return inks;
  for (int y = 0; y < inks->height(); ++y) {
    const std::uint8_t* amount = inks->row(y);
    for (int x = 0; x < inks->width(); ++x, amount += 4)
      if (amount[0] + amount[1] + amount[2] > 0) return inks;
  }
  const raster::ImagePtr greys = plateOf(*inks, 3);
  return greys ? greys : inks;
}

raster::ImagePtr inBlackInk(const raster::Image& image) {
  auto inks = raster::Builder::make(raster::Kind::cmyk, image.size());
  if (!inks || image.kind() != raster::Kind::rgb) return nullptr;
  for (int y = 0; y < image.height(); ++y) {
    const std::uint8_t* light = image.row(y);
    std::uint8_t* ink = inks->row(y);
    for (int x = 0; x < image.width(); ++x, light += 3, ink += 4) {
      // One coloured pixel ends it, since black ink alone couldn't show it.
      if (light[0] != light[1] || light[1] != light[2]) return nullptr;
      std::fill_n(ink, 3, std::uint8_t(0));
      ink[3] = 255 - *light;
    }
  }
  inks->properties = image.properties();
  inks->properties.profile = nullptr;
  return inks->finish();
}

// Paints the fill up to four times, with its colours replaced by the greys of one ink. `paint`
// must answer pictures of three bytes a pixel, all of the same size, as the first one sets the
// size and the alpha of the result.
Outcome<raster::ImagePtr> paintInks(
    const fills::Fill& fill, const colour::Conversion& press,
    const std::function<Outcome<raster::ImagePtr>(const fills::FillPtr&)>& paint) {
  std::vector<Colour> amounts;
  for (const Colour* const colour : fill.colours())
    amounts.push_back(press.convert(*colour, Model::cmyk255));
  raster::ImagePtr tile;
  if (const auto* pattern = fill.as<fills::ImagePattern>()) {
    // Inks are printed as they are, whatever press they were meant for.
    const raster::ImagePtr bare = raster::labelled(pattern->image, nullptr);
    auto inInks = raster::converted(*bare, raster::Kind::cmyk, press);
    if (!inInks) return inInks;
    tile = *inInks;
  }
  std::optional<raster::Builder> inks;
  for (std::size_t ink = 0; ink < 4; ++ink) {
    const auto prints = [ink](const Colour& colour) { return colour[ink] > 0; };
    // The palest have no ink at all, and still cover what lies below.
    const bool isNeeded = tile || (ink == 3 && !inks) || std::ranges::any_of(amounts, prints);
    // Black comes last and is painted if nothing was before, so `inks` is set at the end even for
    // a fill of plain white.
    if (!isNeeded) continue;
    auto plate = std::make_shared<fills::Fill>(fill);
    // Slots match the order in which the colours were read above. Those that are none stay none,
    // or they would begin to cover what lies below.
    for (std::size_t slot = 0; slot < amounts.size(); ++slot)
      if (!amounts[slot].isNone()) *plate->colour(slot) = Colour::grey(255 - amounts[slot][ink]);
    if (tile) plate->as<fills::ImagePattern>()->image = plateOf(*tile, ink);
    const auto painted = paint(plate);
    if (!painted) return painted;
    const raster::Image& greys = **painted;
    if (!inks) {
      auto made = raster::Builder::make(raster::Kind::cmyk, greys.size());
      if (!made) return made.result();
      inks = *std::move(made);
      inks->properties.alpha = greys.properties().alpha;
    }
    for (int y = 0; y < greys.height(); ++y) {
      std::uint8_t* amount = inks->row(y) + ink;
      // Turns the grey back into ink: 200 went in as 255 - 200 = 55 and comes out as 200.
      for (int x = 0; x < greys.width(); ++x, amount += 4) *amount = 255 - greys.row(y)[3 * x];
    }
  }
  return inks->finish();
}

}  // namespace filters
