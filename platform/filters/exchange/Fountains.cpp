/*
 * Samples the colours of a fountain by place and writes them either as the stops of one gradient
 * or as a stack of plain areas. Run answers for the colour at a place; gradientOf decides how many
 * stops that takes, and bandsOf asks once for each band. Steps are made by these two, while Run
 * gives smooth colours. Run keeps references, so the fountain and the conversion have to outlive
 * it.
 */
#include "filters/exchange/Fountains.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "colour/Black.h"
#include "colour/InkMixes.h"
#include "fills/Shading.h"

namespace filters {
namespace {

using colour::Colour;
using fills::Fountain;
using fills::FountainBlend;

/// So many plain colours look like a smooth run.
constexpr int smoothBands = 96;
/// Where colours do not run straight from one to the next, so many stops follow them closely.
constexpr int bendStops = 33;

/// The colours of a fountain by their place from 0 to 1. Inks stay inks as far as that goes.
class Run {
 public:
  Run(const Fountain& fountain, const colour::Conversion& colours)
      : fountain_(fountain), colours_(colours) {
    if (isRound()) row_ = fills::colourRow(smooth(fountain), colours, 256);
  }

  bool isRound() const {
    return fountain_.blend == FountainBlend::clockwise ||
           fountain_.blend == FountainBlend::anticlockwise;
  }
  // The stops alone describe such a run. The midpoint counts only between exactly two stops, as in
  // at().
  bool isStraight() const {
    return !isRound() && (fountain_.stops.size() > 2 || fountain_.midPoint == 50);
  }

  // Takes places from 0 to 1 and, unless the run is round, needs at least two stops. With stops at
  // 0, 40 and 100, the place 0.7 lies halfway between the last two.
  foreign::Stop at(double place) const {
    if (isRound()) {
      const std::uint32_t c = row_[static_cast<std::size_t>(std::lround(place * 255))];
      return {place, Colour::rgb(int(c >> 16 & 255), int(c >> 8 & 255), int(c & 255))};
    }
    const auto& stops = fountain_.stops;
    std::size_t next = 1;
    while (next + 1 < stops.size() && place * 100 > stops[next].position) ++next;
    const fills::Stop& from = stops[next - 1];
    const fills::Stop& to = stops[next];
    // Two stops at one place would divide by 0, hence the least distance of 1.
    double part = std::clamp(
        (place * 100 - from.position) / std::max(1, to.position - from.position), 0.0, 1.0);
    if (stops.size() == 2) part = fills::shiftedToMidPoint(part, fountain_.midPoint);
    // At both ends the colour itself goes out unmixed, so that its inks stay.
    if (part <= 0) return {place, from.colour};
    if (part >= 1) return {place, to.colour};
    // An ink that runs out into the paper is there in tints.
    if (from.colour.isSpot() && isPaper(to.colour))
      return {place, from.colour.withTint(int(std::lround(from.colour.tint() * (1 - part))))};
    // From the paper to a tint of 80, a quarter of the way gives 20; in the case above, away from
    // such a tint, it gives 60.
    if (to.colour.isSpot() && isPaper(from.colour))
      return {place, to.colour.withTint(int(std::lround(to.colour.tint() * part)))};
    // The mix is one colour, so where a spot ink takes part, blend names both colours and the
    // share of the second.
    foreign::Stop mixed{place, colours_.mix(from.colour, to.colour, part * 100)};
    if (from.colour.isSpot() || to.colour.isSpot())
      mixed.blend = {.first = from.colour, .second = to.colour, .share = part};
    return mixed;
  }

 private:
  // Other models are converted first, so a white of light counts as paper if it turns into no ink
  // at all.
  bool isPaper(const Colour& colour) const {
    const Colour inks = colours_.convert(colour, colour::Model::cmyk);
    return !colour.isSpot() && !inks.isNone() && inks[0] + inks[1] + inks[2] + inks[3] == 0;
  }
  static Fountain smooth(Fountain fountain) {
    fountain.steps = 0;
    return fountain;
  }

  const Fountain& fountain_;
  const colour::Conversion& colours_;
  std::vector<std::uint32_t> row_;
};

bool isLight(const Colour& colour) {
  return !colour.isNone() && !colour.isSpot() && !colour.isCmyk() &&
         colour.model() != colour::Model::registration;
}

/// Where one colour is light and the other one ink, or will be, it is light that lies between them.
/// A run of inks alone would look otherwise.
void addLight(const fills::Stop& from, const fills::Stop& to, const colour::Conversion& colours,
              bool hasOnlyInks, std::vector<foreign::Stop>& stops) {
  const bool isFromLight = isLight(from.colour), isToLight = isLight(to.colour);
  // Holds if one side is light and the other CMYK, in either order, or if both are light but will
  // become inks.
  const bool hasInk = isFromLight ? to.colour.isCmyk() || (hasOnlyInks && isToLight)
                                  : isToLight && from.colour.isCmyk();
  if (!hasInk || colour::mixAsInks(from.colour, to.colour)) return;
  constexpr int parts = 16;
  // Only the 15 stops between, as the caller adds both ends. From 20 to 60, the eighth lies at 40
  // and goes out as 0.4.
  for (int i = 1; i < parts; ++i) {
    const double part = double(i) / parts,
                 place = from.position + (to.position - from.position) * part;
    stops.push_back({place / 100, colours.mix(from.colour, to.colour, part * 100)});
  }
}

}  // namespace

foreign::Gradient gradientOf(const Fountain& fountain, const fills::Frame& frame,
                             const colour::Conversion& colours, bool hasOnlyInks) {
  const fills::LaidFountain laid(fountain, frame);
  foreign::Gradient gradient;
  gradient.isRadial = laid.type == fills::FountainType::radial;
  gradient.toPage = laid.toUnit.inverted();
  gradient.light = laid.light;
  const Run run(fountain, colours);
  if (fountain.steps > 1) {
    // A step has two stops of one colour, and its end shares its place with the beginning of the
    // next, which makes a hard edge. Of 4 steps, the second reaches from 0.25 to 0.5 but has the
    // colour at a third, so that the last one shows the final colour.
    for (int i = 0; i < fountain.steps; ++i) {
      foreign::Stop stop = run.at(double(i) / (fountain.steps - 1));
      stop.place = double(i) / fountain.steps;
      gradient.stops.push_back(stop);
      stop.place = double(i + 1) / fountain.steps;
      gradient.stops.push_back(stop);
    }
  } else if (run.isStraight()) {
    const fills::Stop* before = nullptr;
    for (const fills::Stop& stop : fountain.stops) {
      if (before) addLight(*before, stop, colours, hasOnlyInks, gradient.stops);
      gradient.stops.push_back({stop.position / 100.0, stop.colour});
      before = &stop;
    }
  } else {
    for (int i = 0; i < bendStops; ++i) {
      gradient.stops.push_back(run.at(double(i) / (bendStops - 1)));
    }
  }
  // Radial fountains begin at their edge.
  if (gradient.isRadial) {
    // Order and places turn together, so that places go on rising: 0, 0.3 and 1 become 0, 0.7 and
    // 1.
    std::ranges::reverse(gradient.stops);
    for (foreign::Stop& stop : gradient.stops) stop.place = 1 - stop.place;
  }
  return gradient;
}

std::vector<foreign::Shape> bandsOf(const Fountain& fountain, const fills::Frame& frame,
                                    const Rect& area, const colour::Conversion& colours,
                                    bool hasOnlyInks) {
  const fills::LaidFountain laid(fountain, frame);
  const Matrix toPage = laid.toUnit.inverted();
  const Run run(fountain, colours);
  const int count = fountain.steps > 1 ? fountain.steps : smoothBands;

  // Far enough for everything that can be seen of the area.
  double reach = 1;
  for (const RealPoint corner : {RealPoint{double(area.left), double(area.top)},
                                 {double(area.right), double(area.top)},
                                 {double(area.right), double(area.bottom)},
                                 {double(area.left), double(area.bottom)}}) {
    const RealPoint p = laid.toUnit.map(corner);
    reach = std::max({reach, std::abs(p.x), std::abs(p.y)});
  }
  reach = std::min(reach, 1e4) * 1.5;

  std::vector<foreign::Shape> bands;
  for (int i = 0; i < count; ++i) {
    auto path = std::make_shared<geometry::Path>();
    const auto add = [&](double x, double y) {
      const Point p = rounded(toPage.map(RealPoint{x, y}));
      path->isEmpty() ? path->moveTo(p) : path->lineTo(p);
    };
    // Each band leaves a rim or a sector of the one before uncovered. Of 96 bands, the one at
    // index 48 has 0.5 left: a square half as wide, or half the circle.
    const double left = 1 - double(i) / count;
    if (i == 0 || laid.type == fills::FountainType::square) {
      // The first band lies under all others and fills the whole reach.
      const double half = i == 0 ? reach : left;
      add(-half, -half);
      add(half, -half);
      add(half, half);
      add(-half, half);
    } else {
      // The part of the circle to both sides of the axis.
      const double angle = std::numbers::pi * left;
      const int corners = std::max(2, static_cast<int>(angle * 4));
      add(0, 0);
      for (int k = -corners; k <= corners; ++k) {
        // Twice the reach, since the corners of the first square lie 1.41 times as far out as its
        // sides, and the straight lines between these points run inside the circle.
        add(reach * 2 * std::cos(angle * k / corners), reach * 2 * std::sin(angle * k / corners));
      }
    }
    path->close();
    foreign::Shape band;
    band.path = std::move(path);
    const foreign::Stop stop = run.at(count > 1 ? double(i) / (count - 1) : 0);
    band.fill.colour = stop.colour;
    // A colour has one ink, but a gradient several, also where it is black.
    if (stop.blend || (hasOnlyInks && printed(stop.colour) != stop.colour)) {
      // Two equal stops make a flat gradient, which brings the inks along beside the plain colour.
      band.fill.gradient = std::make_shared<foreign::Gradient>(
          foreign::Gradient{.toPage = toPage, .stops = {stop, stop}});
    }
    bands.push_back(std::move(band));
  }
  return bands;
}

}  // namespace filters
