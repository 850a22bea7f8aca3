/*
 * Splits a recorded page into drawings of one ink each. To find the plates, the page is played to
 * a viewer that notes the inks of its colours and pictures; to draw one, it is played again
 * through a port that turns each paint, line and picture into shades of that ink. Both ask the
 * same inner object, which remembers the amounts of each colour, the samples of each picture and
 * its shade for each plate. Either can be done first, since what is missing is worked out when it
 * is asked for.
 */
#include "filters/foreign/Plates.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>
#include <unordered_map>

#include "filters/foreign/pdf/Colours.h"
#include "geometry/Shapes.h"
#include "raster/Builder.h"
#include "raster/Convert.h"
#include "raster/Duotone.h"

namespace foreign {

namespace {

using colour::Colour;
using colour::Model;
using raster::ImagePtr;
using raster::Kind;

/// From so much black on nobody sees what shines through.
constexpr double fullBlack = 0.95;
/// Less than one of 255 steps is no ink.
constexpr double leastInk = 0.5 / 255;

/// How much a colour gets of each ink, from 0 to 1.
struct Amounts {
  // Cyan, magenta, yellow and black, in the order of the places of their plates.
  std::array<double, 4> process{};
  // Null if the colour is made of process inks alone; the tint counts only along with it.
  const colour::Ink* spot = nullptr;
  double tint = 0;
  bool isInAll = false;

  // Spot inks are told apart by their names alone, not by their looks.
  double on(const Plate& plate) const {
    if (isInAll) return 1;
    if (!plate.isSpot()) return process[plate.place];
    return spot && spot->name == plate.name ? tint : 0;
  }
  /// Whether it says anything about the plate, be it that no ink is there. So do files that hold
  /// all inks: a spot colour that is printed over others leaves these alone, and a process colour
  /// those of which it has none.
  bool concern(const Plate& plate) const {
    if (isInAll) return true;
    if (plate.isSpot()) return spot && spot->name == plate.name;
    return !spot && process[plate.place] > 0;
  }
};

/// A picture whose samples are amounts of ink. Several inks may look at one sample.
struct InkedPicture {
  // One ink of the picture: the sample in its plane goes through the tones, and the result is
  // shared out to the plates by the amounts.
  struct Ink {
    Amounts amounts;
    std::size_t plane = 0;
    // From a sample to how much ink it means, where 255 is all of it.
    std::array<std::uint8_t, 256> tones{};
  };
  ImagePtr samples;
  std::vector<Ink> inks;
};

}  // namespace

// In grey, paper is 255 and full ink 0, so that an amount of 0.25 gives 191. In colour the same
// amount is a tint of 25 percent of a spot ink, or 64 of 255 of a process ink.
Colour shadeOf(const Plate& plate, double amount, bool isInColour) {
  if (!isInColour) return Colour::grey(int(std::lround(255 * (1 - amount))));
  if (plate.isSpot()) return plate.ink.withTint(int(std::lround(100 * amount)));
  return Colour(Model::cmyk255, {}).with(plate.place, int(std::lround(255 * amount)));
}

// What it remembers is kept as long as the plates are. References to its amounts and pictures stay
// valid while more are added, since neither kind of map moves its elements.
class Plates::Inside {
 public:
  Inside(const PlateRules& rules, std::shared_ptr<const colour::Conversion> colours)
      : rules_(rules),
        options_{.colours = std::move(colours), .model = Model::cmyk, .keepsInks = rules.keepsInks},
        colours_(options_) {}

  const Amounts& amountsOf(const Colour& colour);
  // A stop may be a blend of several colours, each with its share: half of a colour with 0.8 of
  // the ink adds 0.4.
  double amountOn(const Plate& plate, const Stop& stop) {
    double sum = 0;
    stop.forEachPart(
        [&](const Colour& colour, double share) { sum += share * amountsOf(colour).on(plate); });
    return sum;
  }
  const InkedPicture& inked(const ImagePtr& image);
  /// The picture in shades of the ink.
  ImagePtr onPlate(const ImagePtr& image, const Plate& plate);
  /// Nothing is painted where the plate stays as it is.
  Paint onPlate(const Paint& paint, const Plate& plate);
  Line onPlate(const Line& line, const Plate& plate);
  /// How far an area grows that has this fill and no outline.
  double spreadOf(const Paint& fill, const Line& line);

  const PlateRules& rules() const { return rules_; }

 private:
  Colour shadeOf(const Plate& plate, double amount) const {
    return foreign::shadeOf(plate, amount, rules_.isInColour);
  }
  // A plate without ink for an object is painted white there, which takes away what lies below.
  // Overprinting means not to paint at all: black text with this rule leaves the cyan plate
  // untouched, while a colour that has cyan in it is still painted there.
  bool isLeftAlone(const Plate& plate, const Amounts& amounts, bool overprints) const {
    const bool isOver = (overprints && rules_.keepsOverprint) ||
                        (rules_.overprintsBlack && amounts.process[3] >= fullBlack);
    return isOver && !amounts.concern(plate);
  }

  const PlateRules rules_;
  // Has to stand before the colours, which are made from it.
  const PdfOptions options_;
  const pdf::Colours colours_;
  std::unordered_map<Colour, Amounts> amounts_;
  std::map<ImagePtr, InkedPicture> pictures_;
  std::map<std::pair<ImagePtr, std::string>, ImagePtr> shades_;
};

// A colour is worked out when it is first met. One that is none keeps amounts of zero for all
// plates.
const Amounts& Plates::Inside::amountsOf(const Colour& colour) {
  const auto [place, isNew] = amounts_.try_emplace(colour);
  Amounts& amounts = place->second;
  if (!isNew || colour.isNone()) return amounts;
  amounts.isInAll = colour.model() == Model::registration;
  // Where inks are not kept, a spot colour goes the way of all others and is taken apart into
  // process inks.
  const colour::Ink* const ink = rules_.keepsInks ? colour.ink() : nullptr;
  if (ink) {
    const double tint = std::clamp(colour.tint() / 100.0, 0.0, 1.0);
    // Who calls an ink "Black" gets that of the press.
    const auto process = std::ranges::find(ofProcess(), ink->name, &Plate::name);
    if (process != ofProcess().end()) {
      amounts.process[process->place] = tint;
    } else {
      amounts.spot = ink;
      amounts.tint = tint;
    }
  } else if (!amounts.isInAll) {
    amounts.process = colours_.tone(colour).parts;
  }
  return amounts;
}

Paint Plates::Inside::onPlate(const Paint& paint, const Plate& plate) {
  if (paint.isNone()) return {};
  Paint shade = paint;
  // What should leave the plate alone is not painted in the first place, so the rest covers what
  // is below.
  shade.overprints = false;
  if (!paint.gradient) {
    const Amounts& amounts = amountsOf(paint.colour);
    if (isLeftAlone(plate, amounts, paint.overprints)) return {};
    shade.colour = shadeOf(plate, amounts.on(plate));
    return shade;
  }
  // A copy, as the recording keeps its gradient for the other plates.
  auto gradient = std::make_shared<Gradient>(*paint.gradient);
  // A gradient of process inks alone says something about all of them.
  bool hasSpot = false, isConcerned = false;
  for (const Stop& stop : gradient->stops) {
    stop.forEachPart([&](const Colour& colour, double) {
      const Amounts& amounts = amountsOf(colour);
      hasSpot = hasSpot || amounts.spot;
      isConcerned = isConcerned || amounts.concern(plate);
    });
  }
  isConcerned = isConcerned || (!plate.isSpot() && !hasSpot);
  // Only overprinting that the page asks for counts here. The rule for full black looks at single
  // colours, not at gradients.
  if (!isConcerned && paint.overprints && rules_.keepsOverprint) return {};
  for (Stop& stop : gradient->stops) {
    // The amount is read from the blend, so the blend can go only afterwards. It has to go,
    // because its colours are not shades of this plate.
    stop.colour = shadeOf(plate, amountOn(plate, stop));
    stop.blend.reset();
  }
  shade.gradient = std::move(gradient);
  return shade;
}

Line Plates::Inside::onPlate(const Line& line, const Plate& plate) {
  if (line.isNone()) return {};
  const Amounts& amounts = amountsOf(line.colour);
  if (isLeftAlone(plate, amounts, line.overprints)) return {};
  Line shade = line;
  shade.overprints = false;
  shade.colour = shadeOf(plate, amounts.on(plate));
  return shade;
}

// Light colours grow into dark ones, as the eye sees the shape by the darker of the two. The
// distance is weighed by how bright the colour looks: white spreads by all of it, black by
// nothing, and a yellow of 255, 255, 0 by 0.89 of it. Areas with an outline, a gradient,
// transparency or overprinting stay as they are.
double Plates::Inside::spreadOf(const Paint& fill, const Line& line) {
  const Spreading& spreading = rules_.spreading;
  if (!spreading.isOn || fill.colour.isNone() || fill.gradient || !line.isNone() ||
      fill.opacity < 1 || fill.overprints)
    return 0;
  if (spreading.isFixed) return spreading.distance;
  const colour::Rgb look = options_.colours->rgb(fill.colour);
  return spreading.distance * (0.3 * look.red + 0.59 * look.green + 0.11 * look.blue) / 255;
}

// Brings all kinds of pictures into one form, samples with tones and amounts, so that the plates
// need only one way to add them up. Duotones come first, because their kind alone does not tell
// that they have inks.
const InkedPicture& Plates::Inside::inked(const ImagePtr& image) {
  const auto [place, isNew] = pictures_.try_emplace(image);
  InkedPicture& picture = place->second;
  if (!isNew) return picture;
  std::array<std::uint8_t, 256> plain{};
  for (int i = 0; i < 256; ++i) plain[std::size_t(i)] = std::uint8_t(i);
  if (const raster::Duotone* duotone = image->properties().duotone.get()) {
    picture.samples = image;
    for (int i = 0; i < duotone->inkCount; ++i) {
      const auto& [colour, curve] = duotone->inks[std::size_t(i)];
      // The pixels are greys, and the curves begin with white.
      std::array<std::uint8_t, 256> tones = raster::toneTable(curve);
      // A white pixel is 255, but has to find the beginning of the curve, where there is no ink.
      std::ranges::reverse(tones);
      picture.inks.push_back({amountsOf(colour), 0, tones});
    }
  } else if (image->kind() == Kind::deviceN) {
    // The samples are amounts of ink already. The inks stand in the order of the planes.
    picture.samples = image;
    const std::vector<Colour>& inks = image->properties().inks;
    for (std::size_t i = 0; i < inks.size(); ++i)
      picture.inks.push_back({amountsOf(inks[i]), i, plain});
  } else {
    picture.samples = image;
    if (image->kind() != Kind::cmyk) {
      auto converted = raster::converted(*image, Kind::cmyk, *options_.colours);
      if (!converted) throw std::runtime_error(converted.reason());
      picture.samples = *converted;
    }
    for (std::size_t i = 0; i < 4; ++i) {
      Amounts amounts;
      // Each plane is all of one process ink, and goes to that plate and no other.
      amounts.process[i] = 1;
      picture.inks.push_back({amounts, i, plain});
    }
  }
  return picture;
}

// All inks that belong to the plate are added up for each pixel. The sums for the 256 possible
// samples of a plane are made beforehand, so that a pixel costs one look into a table for each
// plane.
ImagePtr Plates::Inside::onPlate(const ImagePtr& image, const Plate& plate) {
  ImagePtr& shade = shades_[{image, plate.name}];
  if (shade) return shade;
  const InkedPicture& picture = inked(image);
  const raster::Image& samples = *picture.samples;
  // What each sample adds, in 1/256.
  std::vector<std::array<int, 256>> added(std::size_t(samples.planes()));
  for (const InkedPicture::Ink& ink : picture.inks) {
    // An ink that is not on this plate gives 0 and adds nothing.
    const int part = int(std::lround(ink.amounts.on(plate) * 256));
    for (std::size_t i = 0; i < 256; ++i) added[ink.plane][i] += part * ink.tones[i];
  }
  const bool isGrey = !rules_.isInColour;
  auto made = raster::Builder::make(isGrey ? Kind::grey : Kind::cmyk, samples.size());
  if (!made) throw std::runtime_error(made.reason());
  std::array<double, 4> look{};
  // In colour, a pixel is the look of the full ink in process colours, made weaker by the amount.
  if (!isGrey)
    look = colours_.tone(plate.isSpot() ? colour::Colour(plate.ink.ink()->look) : plate.ink).parts;
  for (int y = 0; y < samples.height(); ++y) {
    const std::uint8_t* from = samples.row(y);
    std::uint8_t* to = made->row(y);
    for (int x = 0; x < samples.width(); ++x) {
      // Half of 256, so that the shift rounds. A tint of 0.5 is 128 parts; with a sample of 200
      // that makes 25600, with the half 25728, and shifted 100.
      int sum = 128;
      for (const auto& tones : added) sum += tones[*from++];
      // Several inks on one plate can add up to more than is possible.
      const int amount = std::min(sum >> 8, 255);
      if (isGrey) {
        *to++ = std::uint8_t(255 - amount);
      } else {
        for (const double part : look) *to++ = std::uint8_t(std::lround(part * amount));
      }
    }
  }
  made->properties.horizontal = samples.properties().horizontal;
  made->properties.vertical = samples.properties().vertical;
  // From the picture itself, since the samples may be a converted one.
  made->properties.alpha = image->properties().alpha;
  return shade = made->finish();
}

namespace {

/// Tells each colour and picture that is drawn.
template <class OnColour, class OnPicture>
class Viewer : public Port {
 public:
  Viewer(OnColour onColour, OnPicture onPicture)
      : onColour_(std::move(onColour)), onPicture_(std::move(onPicture)) {}
  void shape(const Shape& shape) override { see(shape.fill, shape.line); }
  void text(const Text& text) override { see(text.fill, text.line); }
  void picture(const Picture& picture) override {
    if (picture.image) onPicture_(picture.image);
  }

 private:
  void see(const Paint& fill, const Line& line) {
    // Where there is a gradient, the plain colour of the fill is not painted and must not call for
    // a plate.
    if (fill.gradient) {
      for (const Stop& stop : fill.gradient->stops)
        stop.forEachPart([this](const Colour& colour, double) { onColour_(colour); });
    } else if (!fill.colour.isNone()) {
      onColour_(fill.colour);
    }
    if (!line.isNone()) onColour_(line.colour);
  }

  OnColour onColour_;
  OnPicture onPicture_;
};

}  // namespace

Plates::Plates(const PlateRules& rules, std::shared_ptr<const colour::Conversion> colours)
    : inside_(std::make_unique<Inside>(rules, std::move(colours))) {}
// Stands here because the inner class has to be complete where it is deleted.
Plates::~Plates() = default;

// The place of each plate is also its index here and in the amounts. Black has to stay last, as
// the search for plates takes the last one when it needs any.
const std::array<Plate, 4>& Plates::ofProcess() {
  static const std::array<Plate, 4> plates{{{"Cyan", Colour::cmyk(100, 0, 0, 0), 0},
                                            {"Magenta", Colour::cmyk(0, 100, 0, 0), 1},
                                            {"Yellow", Colour::cmyk(0, 0, 100, 0), 2},
                                            {"Black", Colour::cmyk(0, 0, 0, 100), 3}}};
  return plates;
}

// Process plates come in their fixed order, and after them the spot inks as they are first met.
// Plates that would stay empty are left out.
std::vector<Plate> Plates::of(const Recording& page) {
  std::array<bool, 4> isUsed{};
  std::vector<Plate> spots;
  bool hasMarks = false;
  const auto use = [&](const Amounts& amounts) {
    // Marks in all inks are only noted: they call for no plate by themselves, but appear on all
    // that there are.
    hasMarks = hasMarks || amounts.isInAll;
    for (std::size_t i = 0; i < 4; ++i) isUsed[i] = isUsed[i] || amounts.process[i] > leastInk;
    if (!amounts.spot || amounts.tint <= leastInk) return;
    // The plate stands for the full ink, whatever tint was met, so that tints of one ink share a
    // plate.
    Plate plate{amounts.spot->name, Colour::ofInk(amounts.spot->name, amounts.spot->look)};
    if (std::ranges::find(spots, plate) == spots.end()) spots.push_back(std::move(plate));
  };
  Viewer viewer([&](const Colour& colour) { use(inside_->amountsOf(colour)); },
                [&](const ImagePtr& image) {
                  const InkedPicture& picture = inside_->inked(image);
                  const raster::Image& samples = *picture.samples;
                  for (const InkedPicture::Ink& ink : picture.inks) {
                    // An ink that a picture names but nowhere uses calls for no plate. The search
                    // ends at the first pixel that has some.
                    const auto hasInk = [&] {
                      const auto planes = std::size_t(samples.planes());
                      for (int y = 0; y < samples.height(); ++y) {
                        const std::uint8_t* const row = samples.row(y) + ink.plane;
                        for (int x = 0; x < samples.width(); ++x)
                          if (ink.tones[row[std::size_t(x) * planes]] > 0) return true;
                      }
                      return false;
                    };
                    if (hasInk()) use(ink.amounts);
                  }
                });
  page.play(viewer);
  std::vector<Plate> plates;
  for (const Plate& plate : ofProcess())
    if (isUsed[plate.place]) plates.push_back(plate);
  plates.insert(plates.end(), spots.begin(), spots.end());
  // What is in all inks alone needs one of them.
  if (plates.empty() && hasMarks) plates.push_back(ofProcess().back());
  return plates;
}

// Stands between the recording and the port, and hands on each object in shades of one plate, or
// not at all where the plate is left alone.
class Plates::Drawer : public Passing {
 public:
  Drawer(Inside& plates, const Plate& plate, const Rect& paper, Port& to)
      : Passing(to), plates_(plates), plate_(plate), everywhere_(paper.grown(paper.width())) {}
  void shape(const Shape& shape) override {
    Shape shade = shape;
    shade.fill = plates_.onPlate(shape.fill, plate_);
    shade.line = plates_.onPlate(shape.line, plate_);
    if (shade.fill.isNone() && shade.line.isNone()) return;
    draw(shade, [&] {
      // The original fill goes along with the shade, because the spread depends on how the colour
      // looks on the page, not on its grey on the plate.
      spread(shade, shape.fill, shape.line);
      to_.shape(shade);
    });
  }
  void text(const Text& text) override {
    Text shade = text;
    shade.fill = plates_.onPlate(text.fill, plate_);
    shade.line = plates_.onPlate(text.line, plate_);
    if (shade.fill.isNone() && shade.line.isNone()) return;
    // In points, as it is seen on the page with its matrix. Small letters would fill up if they
    // grew.
    const double size = text.size * text.matrix.meanScale() * 72 / unitsPerInch;
    draw(shade, [&] {
      if (size >= plates_.rules().spreading.leastText) spread(shade, text.fill, text.line);
      to_.text(shade);
    });
  }
  // Pictures do not overprint: where they have no ink for this plate, they still cover it with
  // white.
  void picture(const Picture& picture) override {
    if (picture.image)
      to_.picture({plates_.onPlate(picture.image, plate_), picture.matrix, picture.isSmooth});
  }

 private:
  /// A screen of its own ends with the object: that of the plate holds for all others.
  template <class Draw>
  void draw(const auto& shade, const Draw& all) {
    const fills::Screen usual;
    if (shade.fill.screen == usual && shade.line.screen == usual) return all();
    // The clip reaches beyond the paper and cuts off nothing on it. The group is there for its end
    // alone.
    to_.beginGroup(
        {.clip = std::make_shared<const geometry::Path>(geometry::rectangle(everywhere_))});
    all();
    to_.endGroup();
  }
  /// Below the area lies a line of the same ink, which takes nothing from what is there.
  template <class Drawn>
  void spread(Drawn area, const Paint& fill, const Line& line) {
    const double distance = plates_.spreadOf(fill, line);
    // Without ink on this plate there is nothing that could grow.
    if (distance <= 0 || plates_.amountsOf(fill.colour).on(plate_) <= leastInk) return;
    // Half of a line lies within the area, so it has to be twice as wide: a distance of 0.5 takes
    // a width of 1.
    area.line = {{.width = 2 * distance, .join = geometry::Join::round}, area.fill.colour};
    // Only after the line has taken its colour from it.
    area.fill = {};
    // With this mode the darker of the two stays, so that the line adds ink to lighter
    // surroundings and leaves darker ones alone.
    to_.beginGroup({.mergeMode = fills::MergeMode::darken});
    if constexpr (std::is_same_v<Drawn, Shape>) {
      to_.shape(area);
    } else {
      to_.text(area);
    }
    to_.endGroup();
  }

  Inside& plates_;
  const Plate& plate_;
  const Rect everywhere_;
};

// Can be called for each plate in turn with the same recording; colours and pictures that were met
// before are not worked out again.
void Plates::draw(const Recording& page, const Plate& plate, Port& to) {
  Drawer drawer(*inside_, plate, page.page().area, to);
  page.play(drawer);
}

}  // namespace foreign
