/*
 * Turns what a format cannot hold into simpler things. Gradients become stacks of areas in one
 * colour, or get more stops; transparent pictures are painted on white; turned ones are sampled
 * anew into an upright box. The functions share no state and can be called in any order. Those
 * that make pictures hand back the reason when there is no room for the result, instead of
 * throwing.
 */
#include "filters/foreign/Plain.h"

#include <algorithm>
#include <cmath>

#include "colour/InkMixes.h"
#include "raster/Builder.h"
#include "raster/Compose.h"
#include "raster/Stripes.h"

namespace foreign {

namespace {

constexpr int mostBands = 64;

// Needs at least one stop, and the stops in order of place. Before the first and after the last
// their own colours go on. Between stops at 0 and 0.5, the place 0.25 gives a part of 0.5, and so
// a mix of 50 percent.
colour::Colour colourAt(const Gradient& gradient, double place, const colour::Conversion& colours) {
  const auto next = std::ranges::lower_bound(gradient.stops, place, {}, &Stop::place);
  if (next == gradient.stops.begin()) return next->colour;
  if (next == gradient.stops.end()) return gradient.stops.back().colour;
  const Stop& before = *(next - 1);
  const double length = next->place - before.place;
  const double part = length > 0 ? (place - before.place) / length : 1;
  return colours.mix(before.colour, next->colour, part * 100);
}

}  // namespace

// Seven stops are put between two whose inks mix: from 0 to 0.8 they lie at 0.1, 0.2 and so on up
// to 0.7. Stops at the same place are a hard edge and get none.
std::vector<Stop> stopsInLight(const std::vector<Stop>& stops, const colour::Conversion& colours) {
  constexpr int parts = 8;
  std::vector<Stop> all;
  for (const Stop& stop : stops) {
    const bool isBent = !all.empty() && all.back().place < stop.place &&
                        colour::mixAsInks(all.back().colour, stop.colour);
    if (isBent) {
      // A copy, because adding to the list may move its elements.
      const Stop before = all.back();
      for (int i = 1; i < parts; ++i) {
        const double part = double(i) / parts;
        all.push_back({before.place + (stop.place - before.place) * part,
                       colours.mix(before.colour, stop.colour, 100 * part),
                       before.opacity + (stop.opacity - before.opacity) * part});
      }
    }
    all.push_back(stop);
  }
  return all;
}

// The first shape covers everything, and 64 more lie upon it. Each reaches on beneath the next, so
// that no gaps show between them. Without stops, or with a matrix that cannot be inverted, there
// are none.
std::vector<Shape> bandsOf(const Gradient& gradient, const geometry::Box& area,
                           const colour::Conversion& colours) {
  std::vector<Shape> bands;
  if (gradient.stops.empty() || !gradient.toPage.isInvertible()) return bands;
  // Far enough for everything that can be seen of the area.
  const Matrix toGradient = gradient.toPage.inverted();
  double reach = 2;
  for (const RealPoint corner : {RealPoint{area.left, area.bottom},
                                 {area.right, area.bottom},
                                 {area.right, area.top},
                                 {area.left, area.top}}) {
    const RealPoint p = toGradient.map(corner);
    reach = std::max({reach, std::abs(p.x), std::abs(p.y)});
  }
  // Half as much again leaves a margin around the corners; the upper bound keeps the coordinates
  // of very small gradients within reason.
  reach = std::min(reach * 1.5, 1e4);

  const int count = gradient.stops.size() > 1 ? mostBands : 1;
  for (int i = 0; i <= count; ++i) {
    auto path = std::make_shared<geometry::Path>();
    const auto at = [&](double x, double y) {
      return rounded(gradient.toPage.map(RealPoint{x, y}));
    };
    const double place = double(i) / count;
    if (gradient.isRadial && i > 0) {
      // From the outermost circle to the centre.
      const double radius = 1 - place + 1.0 / count;
      // The usual length of the handles with which a cubic curve comes close to a quarter of a
      // circle.
      constexpr double arm = 0.5522847498;
      constexpr RealPoint corners[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
      // The smaller the circle, the nearer its centre is to the light; the outermost stays around
      // the origin.
      const RealPoint centre = gradient.light * (1 - radius);
      path->moveTo(at(centre.x + radius, centre.y));
      for (int k = 0; k < 4; ++k) {
        const RealPoint a = corners[k] * radius, b = corners[(k + 1) % 4] * radius;
        const RealPoint c = centre + a + b * arm, d = centre + b + a * arm, e = centre + b;
        path->curveTo(at(c.x, c.y), at(d.x, d.y), at(e.x, e.y));
      }
    } else {
      // Band 1 begins at 0 and band 64 at 63/64, and all go on to the far end. The shape below
      // them begins before 0.
      const double from = i == 0 ? -reach : place - 1.0 / count;
      path->moveTo(at(from, -reach));
      path->lineTo(at(reach, -reach));
      path->lineTo(at(reach, reach));
      path->lineTo(at(from, reach));
    }
    path->close();
    // A band has the colour of its middle: the first of 64 that of 1/128. Circles count from the
    // rim, so there it is 127/128.
    const double middle = i == 0 ? 0 : place - 0.5 / count;
    Shape band;
    band.path = std::move(path);
    band.fill.colour = colourAt(gradient, gradient.isRadial ? 1 - middle : middle, colours);
    bands.push_back(std::move(band));
  }
  return bands;
}

// White has to be there before the picture is painted, since that is what shines through. The
// resolution is copied by hand, as the new picture knows nothing of the old one.
Outcome<raster::ImagePtr> onPaper(const raster::Image& image, raster::Kind kind,
                                  const colour::Conversion& colours) {
  auto paper = raster::Builder::make(kind, image.size());
  if (!paper) return paper.result();
  paper->fill(image.area(), colour::Colour::white(), colours);
  if (Result painted = raster::paint(*paper, image.area(), image, colours); !painted.ok()) {
    return painted;
  }
  paper->properties.horizontal = image.properties().horizontal;
  paper->properties.vertical = image.properties().vertical;
  return paper->finish();
}

Outcome<Picture> upright(const Picture& picture) {
  const raster::Image& from = *picture.image;
  const int right = from.width() - 1, bottom = from.height() - 1;
  const Matrix& m = picture.matrix;
  // The smallest upright box around the four corners. Turned by a quarter with a = 0, b = -200, c
  // = 200, d = 100, e = 0 and f = 0, it is 200 wide and 100 high and begins at 0.
  const Matrix around{std::abs(m.a) + std::abs(m.b),
                      0,
                      m.c + std::min(m.a, 0.0) + std::min(m.b, 0.0),
                      0,
                      std::abs(m.d) + std::abs(m.e),
                      m.f + std::min(m.d, 0.0) + std::min(m.e, 0.0)};
  // Both sides of the picture give their pixels to each side of the one around it.
  const double across = from.width() / std::hypot(m.a, m.d);
  const double up = from.height() / std::hypot(m.b, m.e);
  const auto pixels = [&](double a, double b) {
    return std::max(1, int(std::lround(std::abs(a) * across + std::abs(b) * up)));
  };
  // So 400 by 300 pixels turned by a quarter become 300 by 400, and without a turn they stay as
  // they are.
  const PixelSize size{pixels(m.a, m.b), pixels(m.d, m.e)};
  auto to = raster::Builder::make(raster::Kind::rgb, size);
  if (!to) return to.result();

  // Between the middles of pixels, which lie in rows from the top.
  const Matrix toUnits{1.0 / size.width,     0, 0.5 / size.width, 0, -1.0 / size.height,
                       1 - 0.5 / size.height};
  const Matrix toPixels{right + 1.0, 0, -0.5, 0, -(bottom + 1.0), bottom + 0.5};
  // Goes backwards, from each new pixel to its place in the old picture, so that no pixel is left
  // without a colour.
  const Matrix toSource = then(then(then(toUnits, around), m.inverted()), toPixels);
  raster::inStripes(size.height, size.width, [&](int first, int last) {
    for (int y = first; y < last; ++y) {
      std::uint8_t* pixel = to->row(y);
      for (int x = 0; x < size.width; ++x, pixel += 3) {
        RealPoint place = toSource.map(RealPoint{double(x), double(y)});
        // Places outside take the nearest edge, which also keeps all reading within the picture.
        place = {std::clamp(place.x, 0.0, double(right)), std::clamp(place.y, 0.0, double(bottom))};
        const int column = int(place.x), row = int(place.y);
        // In the last column the neighbour is the pixel itself, as the last row is its own
        // neighbour below.
        const std::size_t beside = column < right ? 3 : 0;
        const std::uint8_t* const above = from.row(row) + std::size_t(column) * 3;
        const std::uint8_t* const below =
            from.row(std::min(row + 1, bottom)) + std::size_t(column) * 3;
        for (std::size_t i = 0; i < 3; ++i) {
          pixel[i] = std::uint8_t(std::lround(
              std::lerp(std::lerp(above[i], above[i + beside], place.x - column),
                        std::lerp(below[i], below[i + beside], place.x - column), place.y - row)));
        }
      }
    }
  });
  return Picture{to->finish(), around};
}

}  // namespace foreign
