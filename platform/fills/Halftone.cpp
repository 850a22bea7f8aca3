/*
 * Breaks tints of one ink up into dots. A shape's height function is ranked once into a table of
 * thresholds for a cell; `Halftoning::of` decides whether a screen can be shown and works out the
 * way from pixels to cells; `row` then compares the strength of each pixel with the thresholds
 * beneath it. The place of a shape in the list links all this to the kind and function number in a
 * `Screen`.
 */
#include "fills/Halftone.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace fills {
namespace {

using colour::Colour;
using std::abs;
using std::numbers::pi;

// Drawings keep these by number: add at the end only.
constexpr DotShape shapes[] = {
    {"dot", [](double x, double y) { return 1 - x * x - y * y; },
     "{dup mul exch dup mul add 1 exch sub}", "SimpleDot"},
    {"line", [](double, double y) { return -abs(y); }, "{exch pop abs neg}", "Line"},
    {"chequer",
     [](double x, double y) {
       // Inside the rhomb around the centre heights are 0 or more, outside they are below 0. So
       // dots grow until they fill the rhomb, half of the cell, and then holes shrink towards the
       // corners.
       const double u = abs(x) - 1, v = abs(y) - 1;
       return u + v <= -1 ? 1 - x * x - y * y : u * u + v * v - 1;
     },
     "{abs exch abs 2 copy add 1 le{dup mul exch dup mul add 1 exch sub}"
     "{1 sub dup mul exch 1 sub dup mul add 1 sub}ifelse}",
     "Round"},
    {"square", [](double x, double y) { return -std::max(abs(x), abs(y)); },
     "{abs exch abs 2 copy lt{exch}if pop neg}", "Square"},
    {"grid", [](double x, double y) { return -std::min(abs(x), abs(y)); },
     "{abs exch abs 2 copy gt{exch}if pop neg}", "Cross"},
    {"rhomb", [](double x, double y) { return (0.9 * abs(x) + abs(y)) / 2; },
     "{abs exch abs 0.9 mul add 2 div}", "Rhomboid"},
    {"hole", [](double x, double y) { return x * x + y * y - 1; },
     "{dup mul exch dup mul add 1 sub}", "InvertedSimpleDot"},
    {"wave", [](double x, double y) { return (std::cos(pi * x) + std::cos(pi * y)) / 2; },
     "{180 mul cos exch 180 mul cos add 2 div}", "CosineDot"},
};

// Has to be a power of two: `row` wraps places around with a bit mask.
constexpr int cellSide = 128;
/// In pixels. Smaller cells would only shimmer.
constexpr double smallestCell = 4;

/// For each place of a cell, the strength from which on it has ink.
std::vector<std::uint8_t> thresholdsOf(const DotShape& shape) {
  constexpr int places = cellSide * cellSide;
  // The middle of each place, from -127/128 to 127/128, so that both halves of a cell are alike.
  const auto coordinate = [](int i) { return (2.0 * i + 1) / cellSide - 1; };
  std::vector<double> heights(places);
  for (int i = 0; i < places; ++i) {
    heights[i] = shape.height(coordinate(i % cellSide), coordinate(i / cellSide));
  }
  std::vector<int> order(places);
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, std::greater(), [&](int i) { return heights[i]; });
  std::vector<std::uint8_t> thresholds(places);
  for (int rank = 0; rank < places; ++rank) {
    // Ranks are spread evenly over 1 to 255, whatever heights the shape gives. Strength 0
    // therefore inks nothing, 255 everything, and 128 about half of the cell.
    thresholds[order[rank]] = std::uint8_t(1 + rank * 255 / places);
  }
  return thresholds;
}

const std::vector<std::uint8_t>& thresholdsAt(int place) {
  // Made at first use for all shapes and not changed afterwards, so a `Halftoning` can keep a
  // pointer to its table.
  static const auto all = [] {
    std::vector<std::vector<std::uint8_t>> tables;
    for (const DotShape& shape : shapes) tables.push_back(thresholdsOf(shape));
    return tables;
  }();
  return all[place];
}

}  // namespace

std::span<const DotShape> dotShapes() {
  return shapes;
}

int placeOfShape(const Screen& screen) {
  if (screen.kind != Screen::Kind::function) return int(screen.kind) - 1;
  // Function 1 stands at place 2, after dots and lines. `setShape` goes the other way: place 4
  // becomes function 3.
  const int place = screen.function + 1;
  return screen.function > 0 && place < std::ssize(shapes) ? place : -1;
}

void setShape(Screen& screen, int place) {
  screen.kind = Screen::Kind(std::min(place + 1, int(Screen::Kind::function)));
  screen.function = std::uint16_t(std::max(place - 1, 0));
}

const DotShape* shapeOf(const Screen& screen) {
  const int place = placeOfShape(screen);
  // A frequency of 0 counts as no shape, which also keeps `Halftoning::of` from dividing by it.
  return place < 0 || screen.frequency == 0 ? nullptr : &shapes[place];
}

bool canBeScreened(const Fill& fill) {
  return fill.screen() && std::ranges::any_of(fill.colours(), &Colour::isSpot);
}

Screen screenInUse(const Screen& screen, const Colour& colour) {
  return colour.isSpot() && shapeOf(screen) ? screen : Screen();
}

Screen screenInUse(const Fill& fill) {
  const Screen* screen = fill.screen();
  return screen && shapeOf(*screen) && canBeScreened(fill) ? *screen : Screen();
}

std::optional<Halftoning> Halftoning::of(const Screen& screen, const Colour& ink,
                                         const Matrix& pageToPixels,
                                         const colour::Conversion& conversion) {
  if (!ink.isSpot() || !shapeOf(screen)) return std::nullopt;
  const double cell = double(unitsPerInch) / screen.frequency;
  // The cell's size in pixels: at 300 pixels per inch, 60 cells per inch give 5 and are drawn, 100
  // give 3 and are not. Written with a "not" so that "not a number" is refused too.
  if (!(cell * pageToPixels.meanScale() >= smallestCell)) return std::nullopt;
  Halftoning made;
  made.thresholds_ = &thresholdsAt(placeOfShape(screen));
  const Matrix toPage =
      then(Matrix::scaling(cell, cell), Matrix::rotation(toDegrees(screen.angle)));
  // Turned round, the matrix leads from pixels to cells, where one cell is 1 wide.
  made.toCells_ = then(toPage, pageToPixels).inverted();
  made.ink_ = conversion.rgb(ink.withTint(100));
  return made;
}

std::optional<Halftoning> Halftoning::of(const Fill& fill, const Matrix& pageToPixels,
                                         const colour::Conversion& conversion) {
  const Screen screen = screenInUse(fill);
  if (!shapeOf(screen)) return std::nullopt;
  const auto colours = fill.colours();
  const Colour ink = **std::ranges::find_if(colours, &Colour::isSpot);
  // White is no ink but bare paper, so it may stand beside tints of the one ink.
  const auto isTint = [&](const Colour* colour) {
    return colour->ink() == ink.ink() || conversion.looksSame(*colour, Colour::white());
  };
  if (!std::ranges::all_of(colours, isTint)) return std::nullopt;
  return of(screen, ink, pageToPixels, conversion);
}

void Halftoning::row(int x, int y, int count, std::uint32_t* pixels) const {
  const int darkness = 3 * 255 - ink_.red - ink_.green - ink_.blue;
  // A white ink shows no dots, and would divide by zero below.
  if (darkness == 0) return;
  // Eight places in a pixel, no two in one row or column, make the edges of the dots smooth.
  constexpr int samples = 8;
  RealPoint offsets[samples];
  for (int i = 0; i < samples; ++i) {
    // 3 and 8 have no common divisor, so the second coordinate runs through 0, 3, 6, 1, 4, 7, 2, 5
    // and meets each value once.
    offsets[i] = toCells_.mapVector({(i + 0.5) / samples, (i * 3 % samples + 0.5) / samples});
  }
  const auto inCell = [](double place) {
    // The mask keeps only the place within a cell, for negative numbers too: -0.3 gives -39 and so
    // 89, as 0.7 does.
    return int(std::llround(place * cellSide - 0.5) & (cellSide - 1));
  };
  for (int i = 0; i < count; ++i) {
    const std::uint32_t tint = pixels[i];
    const int light = int((tint >> 16 & 255) + (tint >> 8 & 255) + (tint & 255));
    // How far the pixel is from white, measured by the full ink: white gives 0 and the ink itself
    // 255. For an ink of 255, 0, 0 the tint 255, 128, 128 gives 127.
    const int strength = (3 * 255 - light) * 255 / darkness;
    const RealPoint corner = toCells_.map(RealPoint(x + i, y));
    int inked = 0;
    for (const RealPoint offset : offsets) {
      const RealPoint p = corner + offset;
      inked += strength >= (*thresholds_)[inCell(p.y) * cellSide + inCell(p.x)];
    }
    const auto level = [inked](int ink) {
      // Between white and the ink by the samples that were hit: 4 of 8 turn a channel of 0 into
      // 128.
      return std::uint32_t(255 - (255 - ink) * inked / samples);
    };
    pixels[i] = 0xFF000000 | level(ink_.red) << 16 | level(ink_.green) << 8 | level(ink_.blue);
  }
}

}  // namespace fills
