/*
 * Works out where fountains, tiles and hatches lie on the page, and writes places told on the page
 * back into the fill. A fountain goes through an upright box, in which its arrow is found;
 * LaidFountain turns that arrow into a matrix, and `at` reads from it how far the colours have
 * run. Tiles and hatches lie by `fill.placement`, which counts from the object's lower left
 * corner, so the object's own move stays out of the sums until that corner is added at the end.
 * Whatever changes how a fill follows its object first reads its place on the page, then sets the
 * flags, then solves for a placement that gives the same place again.
 */
#include "fills/Placement.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "geometry/Segment.h"

namespace fills {
namespace {

constexpr double degreesPerRadian = 180 / std::numbers::pi;

Matrix withoutMove(Matrix m) {
  m.c = m.f = 0;
  return m;
}

RealPoint direction(double degrees) {
  return Matrix::rotation(degrees).mapVector({1, 0});
}

double degreesOf(RealPoint v) {
  return std::atan2(v.y, v.x) * degreesPerRadian;
}

// The part of a matrix that turns and mirrors, without stretching.
Matrix turnOf(const Matrix& matrix) {
  const Matrix turn = Matrix::rotation(matrix.rotationDegrees());
  // The mirroring comes before the turn and only turns y over, so the x axis still points where
  // the rotation puts it.
  return matrix.determinant() < 0 ? then(Matrix::scaling(1, -1), turn) : turn;
}

// A fountain keeps its shape when its object is stretched, but turns with it: it lies in the box
// that the object would have if it were not turned.
struct Upright {
  explicit Upright(const Frame& frame) : toPage(turnOf(frame.toPage)) {
    // What is left of the object's matrix once its turn is taken off: stretch and skew. A skew can
    // push any corner outwards, so all four are included. A box of 100 by 50, stretched to twice
    // its width and then turned by 90 degrees, gives an upright box of 200 by 50.
    const Matrix stretch = then(withoutMove(frame.toPage), toPage.inverted());
    for (const RealPoint corner :
         {RealPoint(frame.box.left, frame.box.bottom), RealPoint(frame.box.right, frame.box.bottom),
          RealPoint(frame.box.left, frame.box.top), RealPoint(frame.box.right, frame.box.top)}) {
      box.include(stretch.map(corner));
    }
    // The move is put back only now: the inverse above had to be that of the turn alone.
    toPage.c = frame.toPage.c;
    toPage.f = frame.toPage.f;
  }

  double width() const { return box.right - box.left; }
  double height() const { return box.top - box.bottom; }
  RealPoint at(double x, double y) const {
    return {box.left + x * width(), box.bottom + y * height()};
  }

  geometry::Box box;
  Matrix toPage;
};

// The arrow of a fountain in the upright box.
FountainSpan spanOf(const Fountain& fountain, const Upright& frame) {
  // A span of its own is kept in parts of the upright box, and then angle, pad and centre are not
  // read. A start of (0.5, 0.25) in a box of 200 by 100 lies 100 and 25 from its lower left
  // corner.
  if (fountain.span) {
    return {frame.at(fountain.span->start.x, fountain.span->start.y),
            frame.at(fountain.span->end.x, fountain.span->end.y)};
  }
  const bool hasAngle = fountain.type != FountainType::radial;
  const bool hasPad = fountain.type != FountainType::conical;
  const RealPoint along = direction(hasAngle ? toDegrees(fountain.angle) : 0);
  // The pad is a percentage taken off at both ends: 20 leaves 0.6 of the length, and 50 leaves
  // none.
  const double padded = hasPad ? 1 - fountain.edgePad / 50.0 : 1;
  if (fountain.type == FountainType::linear) {
    // Half the extent of the box as seen along the arrow, so that the first and last colours just
    // meet the corners. For 200 by 100 this is 100 at 0 degrees and about 106 at 45, before the
    // pad.
    const double half =
        (std::abs(along.x) * frame.width() + std::abs(along.y) * frame.height()) / 2 * padded;
    const RealPoint centre = frame.at(0.5, 0.5);
    return {centre - along * half, centre + along * half};
  }
  // The others reach to the corner that is farthest from their centre.
  const RealPoint centre = frame.at(0.5 + fountain.centreX / 100.0, 0.5 + fountain.centreY / 100.0);
  double reach = 0;
  for (const RealPoint corner : {frame.at(0, 0), frame.at(1, 0), frame.at(0, 1), frame.at(1, 1)}) {
    const RealPoint way = corner - centre;
    // Square rings are measured by the greater of the distances along and across the arrow, the
    // others by the straight distance. A corner 100 along and 50 across is 100 away for a square
    // and about 112 for the rest.
    reach = std::max(reach, fountain.type == FountainType::square
                                ? std::max(std::abs(dot(way, along)), std::abs(cross(along, way)))
                                : length(way));
  }
  return {centre, centre + along * (reach * padded)};
}

struct TileSize {
  double width;
  double height;
};

// In the coordinates in which the tiles lie: the page's, or the object's when they follow it.
TileSize sizeOf(const Tiling& tiling, const Frame& frame) {
  // Relative sizes are percentages of the box in the path's own coordinates: 50 in a box 3000 wide
  // makes tiles 1500 wide.
  if (!tiling.isRelative()) return {double(tiling.width), double(tiling.height)};
  return {frame.box.width() * tiling.width / 100.0, frame.box.height() * tiling.height / 100.0};
}

// Tiles and hatches are laid from here.
RealPoint cornerOf(const Frame& frame) {
  // This is the corner of the path's own box, wherever it ends up: after a half turn it is the
  // upper right one on the page.
  return frame.toPage.map(RealPoint(frame.box.left, frame.box.bottom));
}

// Of tiles whose size is counted in `sizeOf`.
Matrix placementOnPage(const Fill& fill, bool follows, const Frame& frame) {
  return follows ? then(fill.placement, withoutMove(frame.toPage)) : fill.placement;
}

// Keeps the size of tiles on the page in their numbers, and only their turn and skew in the matrix.
void setTiles(Fill& fill, const Stretching& onPage, RealPoint origin, const Frame& frame) {
  // Only the sign of y stays in the matrix, because the numbers hold sizes without a sign.
  // Stretches of 300 and -200 become a tile of 300 by 200 with a y of -1.
  Stretching unit = onPage;
  unit.x = 1;
  unit.y = std::copysign(1, onPage.y);
  Matrix placement = unit.matrix();
  placement.c = origin.x;
  placement.f = origin.y;
  Tiling& tiling = *fill.tiling();
  tiling.width = std::max(1, toUnit(onPage.x));
  tiling.height = std::max(1, toUnit(std::abs(onPage.y)));
  // `placementOnPage` applies the object's matrix again to tiles that follow, so it is taken out
  // here. Callers must have made sure that it can be inverted.
  fill.placement =
      tiling.followsObject ? then(placement, withoutMove(frame.toPage).inverted()) : placement;
}

// The result holds no move. Callers that want to keep the origin read it from `placementOnPage`.
Stretching tilesOnPage(const Fill& fill, const Frame& frame) {
  const Tiling& tiling = *fill.tiling();
  const TileSize size = sizeOf(tiling, frame);
  return Stretching::of(then(Matrix::scaling(size.width, size.height),
                             placementOnPage(fill, tiling.followsObject, frame)));
}

// From lines to the page without the move to the object.
Matrix linesToPage(const Fill& fill, const Hatch& hatch, const Frame& frame) {
  const Matrix object = withoutMove(frame.toPage);
  const double scale = hatch.scale > 0 ? hatch.scale : 1;
  const Matrix scaled = then(Matrix::scaling(scale, scale), fill.placement);
  // After the placement, the object's matrix carries the whole hatch along; before it, it acts on
  // the lines alone. The first case wins, so `linesFollowObject` has no effect while the whole
  // hatch follows.
  if (hatch.followsObject) return then(scaled, object);
  return hatch.linesFollowObject ? then(object, scaled) : scaled;
}

bool setHatchFollows(Fill& fill, bool whole, bool lines, const Frame& frame) {
  Hatch& hatch = *fill.as<Hatch>();
  const Matrix object = withoutMove(frame.toPage);
  if (!object.isInvertible()) return false;
  // Has to be read under the old flags. Each branch below solves `linesToPage` under the new flags
  // for the placement that gives this same matrix.
  const Matrix before = linesToPage(fill, hatch, frame);
  const double scale = hatch.scale > 0 ? hatch.scale : 1;
  // `linesToPage` applies the hatch's scale again, so it must not end up in the placement as well.
  const Matrix unscaled = Matrix::scaling(1 / scale, 1 / scale);
  hatch.followsObject = whole;
  hatch.linesFollowObject = lines;
  if (whole) {
    fill.placement = then(then(unscaled, before), object.inverted());
  } else if (lines) {
    fill.placement = then(unscaled, then(object.inverted(), before));
  } else {
    fill.placement = then(unscaled, before);
  }
  return true;
}

}  // namespace

// Maps a direction instead of adding angles, because mirroring reverses them: 30 degrees in an
// object that is only turned over reads as -30 on the page.
Angle angleOnPage(Angle ofFountain, const Matrix& toPage) {
  return toAngle(degreesOf(turnOf(toPage).mapVector(direction(toDegrees(ofFountain)))));
}

Angle angleInObject(Angle onPage, const Matrix& toPage) {
  return toAngle(degreesOf(turnOf(toPage).inverted().mapVector(direction(toDegrees(onPage)))));
}

LaidFountain::LaidFountain(const Fountain& fountain, const Frame& frame) : type(fountain.type) {
  const Upright upright(frame);
  const FountainSpan span = spanOf(fountain, upright);
  const RealPoint way = span.end - span.start;
  // An object without extent has the fountain's colours side by side in one unit.
  const double squared = std::max(dot(way, way), 1.0);
  const RealPoint along = squared > 1 ? way : RealPoint{1, 0};
  // Takes the start of the arrow to (0, 0) and its end to (1, 0), with the same scale across. For
  // an arrow from (100, 0) to (300, 0), x becomes x / 200 - 0.5, so 200 falls on 0.5.
  const Matrix fromBox{along.x / squared,  along.y / squared, -dot(span.start, along) / squared,
                       -along.y / squared, along.x / squared, -cross(along, span.start) / squared};
  // Breadth counts across the arrow as a part of its length: with 0.5, a place half a length to
  // the side already lies at 1.
  const double breadth = fountain.span ? fountain.span->breadth : 1;
  toUnit = then(then(upright.toPage.inverted(), fromBox), Matrix::scaling(1, 1 / breadth));
  if (fountain.span && type == FountainType::radial) light = fountain.span->light;
}

double distanceFromLight(RealPoint place, RealPoint light) {
  // The circles keep their centres between the light and the middle of the edge: this one passes
  // through the place.
  const RealPoint way = place - light;
  // The circle of size r has its centre at (1 - r) * light. Putting the place on it gives room *
  // r² - 2 * ahead * r - |way|² = 0, and the root that is not negative is returned. The light has
  // to be nearer than 1 to the centre, or `room` is no longer positive. With the light at (0.5, 0)
  // and the place at (1, 0), room is 0.75, ahead 0.25 and the result 1.
  const double room = 1 - dot(light, light);
  const double ahead = dot(way, light);
  return (ahead + std::sqrt(ahead * ahead + room * dot(way, way))) / room;
}

double LaidFountain::at(RealPoint page) const {
  const RealPoint p = toUnit.map(page);
  switch (type) {
    case FountainType::linear:
      return std::clamp(p.x, 0.0, 1.0);
    case FountainType::radial:
      return std::clamp(1 - distanceFromLight(p, light), 0.0, 1.0);
    case FountainType::conical:
      // 1 on the right half of the x axis, 0.5 at a right angle to it and 0 on the left half. The
      // angle never exceeds pi, so no clamping is needed.
      return 1 - std::abs(std::atan2(p.y, p.x)) / std::numbers::pi;
    case FountainType::square:
      return std::clamp(1 - std::max(std::abs(p.x), std::abs(p.y)), 0.0, 1.0);
  }
  return 0;
}

FountainSpan arrowOf(const Fountain& fountain, const Frame& frame) {
  const Upright upright(frame);
  const FountainSpan span = spanOf(fountain, upright);
  return {upright.toPage.map(span.start), upright.toPage.map(span.end)};
}

bool setArrow(Fountain& fountain, const FountainSpan& onPage, const Frame& frame) {
  const Upright upright(frame);
  const Matrix back = upright.toPage.inverted();
  // On a straight line only the way along it counts.
  const auto partOf = [](double way, double whole) { return whole > 0 ? way / whole : 0; };
  const auto part = [&](RealPoint page) -> RealPoint {
    const RealPoint p = back.map(page);
    return {partOf(p.x - upright.box.left, upright.width()),
            partOf(p.y - upright.box.bottom, upright.height())};
  };
  const RealPoint start = part(onPage.start), end = part(onPage.end);
  // Nothing has been written yet, so a refused arrow leaves the fountain as it was. In a box
  // without height both y parts are 0, which makes an upright arrow on a level line end here too.
  if (start == end) return false;
  // A span that is already there keeps its breadth and its light.
  if (!fountain.span) fountain.span.emplace();
  fountain.span->start = start;
  fountain.span->end = end;
  if (fountain.type != FountainType::radial) {
    fountain.angle = toAngle(degreesOf(back.mapVector(onPage.end - onPage.start)));
  }
  if (fountain.type != FountainType::linear) {
    // From a part of the box to percent from its middle, the reverse of what `spanOf` does: 0.75
    // becomes 25.
    const auto offset = [](double part) {
      return static_cast<int>(std::lround(std::clamp(part - 0.5, -1.0, 1.0) * 100));
    };
    fountain.centreX = offset(fountain.span->start.x);
    fountain.centreY = offset(fountain.span->start.y);
  }
  return true;
}

std::optional<TilePlace> tilePlace(const Fill& fill, const Frame& frame) {
  const Tiling* tiling = fill.tiling();
  if (!tiling) return std::nullopt;
  const Stretching size = tilesOnPage(fill, frame);
  const Matrix placement = placementOnPage(fill, tiling->followsObject, frame);
  return TilePlace{toUnit(placement.c),           toUnit(placement.f), toAngle(size.skewDegrees),
                   toAngle(size.rotationDegrees), toUnit(size.x),      toUnit(std::abs(size.y))};
}

bool setTilePlace(Fill& fill, const TilePlace& place, const Frame& frame) {
  const Tiling* tiling = fill.tiling();
  const auto isSize = [](std::int32_t size) {
    return size == 0 || (size >= Tiling::smallest && size <= Tiling::greatest);
  };
  // Everything is checked before the first change. At 90 degrees of skew the sides of a tile would
  // fall together.
  if (!tiling || std::abs(toDegrees(place.skew)) > 89 || !isSize(place.width) ||
      !isSize(place.height) ||
      (tiling->followsObject && !withoutMove(frame.toPage).isInvertible())) {
    return false;
  }
  Stretching size = tilesOnPage(fill, frame);
  if (place.width) size.x = place.width;
  if (place.height) size.y = place.height;
  size.skewDegrees = toDegrees(place.skew);
  size.rotationDegrees = toDegrees(place.rotation);
  setTiles(fill, size, {double(place.originX), double(place.originY)}, frame);
  return true;
}

Matrix tileToPage(const Fill& fill, const Frame& frame) {
  const Tiling* tiling = fill.tiling();
  if (!tiling) return {};
  const TileSize size = sizeOf(*tiling, frame);
  const RealPoint corner = cornerOf(frame);
  return then(then(Matrix::scaling(size.width, size.height),
                   placementOnPage(fill, tiling->followsObject, frame)),
              Matrix::translation(corner.x, corner.y));
}

bool setFollowsObject(Fill& fill, bool on, const Frame& frame) {
  if (const Hatch* hatch = fill.as<Hatch>()) {
    return hatch->followsObject == on || setHatchFollows(fill, on, hatch->linesFollowObject, frame);
  }
  Tiling* tiling = fill.tiling();
  if (!tiling) return false;
  if (tiling->followsObject == on) return true;
  if (!withoutMove(frame.toPage).isInvertible()) return false;
  // Size and origin are read while the old flag holds; `setTiles` then looks at the new one.
  const Stretching size = tilesOnPage(fill, frame);
  const Matrix placement = placementOnPage(fill, tiling->followsObject, frame);
  tiling->followsObject = on;
  setTiles(fill, size, {placement.c, placement.f}, frame);
  return true;
}

bool setLinesFollowObject(Fill& fill, bool on, const Frame& frame) {
  const Hatch* hatch = fill.as<Hatch>();
  // While the hatch follows as a whole, this changes the flag and the placement works out the
  // same.
  return hatch &&
         (hatch->linesFollowObject == on || setHatchFollows(fill, hatch->followsObject, on, frame));
}

Matrix hatchToPage(const Fill& fill, const Frame& frame) {
  const Hatch* hatch = fill.as<Hatch>();
  if (!hatch) return {};
  const RealPoint corner = cornerOf(frame);
  return then(linesToPage(fill, *hatch, frame), Matrix::translation(corner.x, corner.y));
}

Stretching Stretching::of(const Matrix& m) {
  Stretching s;
  s.x = m.xScale();
  // An x axis shrunk to nothing has no direction to read a rotation from.
  s.rotationDegrees = s.x == 0 ? 0 : m.rotationDegrees();
  // With the rotation undone, the image of the y axis shows the rest: its height is the stretch,
  // negative when mirrored, and its lean is the skew. If x goes to (2, 0) and y to (1, 1), the
  // stretches are 2 and 1 and the skew is 45 degrees.
  const RealPoint up = Matrix::rotation(-s.rotationDegrees).mapVector({m.b, m.e});
  s.y = up.y;
  s.skewDegrees = up.y == 0 ? 0 : std::atan(up.x / up.y) * degreesPerRadian;
  return s;
}

Matrix Stretching::matrix() const {
  // The order has to match `of`. As the skew comes after the stretch, sizes can be replaced
  // without changing either angle.
  return then(then(Matrix::scaling(x, y), Matrix::skewing(skewDegrees, 0)),
              Matrix::rotation(rotationDegrees));
}

}  // namespace fills
