#include "document/MeasuringPlane.h"

#include <algorithm>
#include <numbers>

#include "base/Directions.h"
#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

constexpr double tolerance = 1e-4;

Matrix withoutMove(Matrix matrix) {
  matrix.c = matrix.f = 0;
  return matrix;
}

bool hasSquareAxes(const Matrix& m) {
  const double across = std::hypot(m.a, m.d), up = std::hypot(m.b, m.e);
  return std::abs(m.a * m.b + m.d * m.e) <= tolerance * across * up;
}

/// It turns, mirrors and scales, but distorts nothing.
bool isSimilarity(const Matrix& m) {
  const double x = std::hypot(m.a, m.d), y = std::hypot(m.b, m.e);
  return hasSquareAxes(m) && std::abs(x - y) <= tolerance * x;
}

/// What was skewed on the page keeps its area and one side. That runs straight across or up, unless
/// it was turned as well: then it is still as long as it was drawn.
bool isOnlySkewed(const Matrix& m) {
  const double area = std::abs(m.determinant());
  const auto isKept = [&](double x, double y) {
    const double side = std::hypot(x, y);
    const bool isUpright = std::min(std::abs(x), std::abs(y)) <= tolerance * side;
    return std::abs(side * side - area) <= tolerance * area &&
           (isUpright || std::abs(side - 1) <= tolerance);
  };
  return isKept(m.a, m.d) || isKept(m.b, m.e);
}

bool isNearIdentity(const Matrix& m) {
  return isSimilarity(m) && std::abs(m.a - 1) <= tolerance && std::abs(m.e - 1) <= tolerance;
}

/// The known one, if it is that.
Matrix asKnown(const Matrix& plane, const CDrawingProfile& profile) {
  const auto is = [&](const Matrix& known) {
    return isNearIdentity(then(plane, known.inverted()));
  };
  if (is({})) return {};
  for (const EDrawingPlane each : slantingPlanes)
    if (const Matrix known = profile.matrixOf(each); is(known)) return known;
  return plane;
}

Matrix seenOn(const Matrix& plane, const Matrix& transformation) {
  return then(plane, then(withoutMove(transformation), plane.inverted()));
}

/// It turns, mirrors and scales, or stretches along the axes.
bool keepsToAxes(const Matrix& m) {
  const double most = tolerance * std::max(std::abs(m.a), std::abs(m.e));
  return isSimilarity(m) || (std::abs(m.b) <= most && std::abs(m.d) <= most);
}

/// What a transformation is on the slanting plane on which it only turns, mirrors or stretches.
std::optional<Matrix> changeOnPlane(const Matrix& transformation, const CDrawingProfile& profile) {
  if (isSimilarity(transformation)) return std::nullopt;
  for (const EDrawingPlane each : slantingPlanes) {
    const CDrawingPlane plane = profile.planeOf(each);
    // Whatever is laid onto one that only scales is stretched.
    if (hasSquareAxes(plane.GetMatrix())) continue;
    const Matrix there = seenOn(plane.GetMatrix(), transformation);
    if (keepsToAxes(there)) return there;
  }
  return std::nullopt;
}

/// What gets longer along an axis of a plane stays there. Made twice as long, it looks like
/// something that was laid onto another plane and turned there by 45 degrees.
bool isStretchedOnPlane(const Matrix& transformation, const CDrawingProfile& profile) {
  const auto there = changeOnPlane(transformation, profile);
  return there && !isSimilarity(*there);
}

/// What becomes of a plane on which something was measured when that is moved, turned, mirrored,
/// scaled or laid onto another plane.
struct PlaneMotion {
  /// Lengths there are true again.
  Matrix plane;
  /// How much longer they have become.
  double growth = 1;
};
/// None for what is stretched to one side or skewed.
std::optional<PlaneMotion> motionOf(const Matrix& plane, const Matrix& transformation,
                                    const CDrawingProfile& profile) {
  const Matrix now = then(plane, withoutMove(transformation));
  const auto grownBy = [&](const Matrix& change) {
    const double growth = change.meanScale();
    return PlaneMotion{asKnown(then(Matrix::scaling(1 / growth, 1 / growth), now), profile),
                       growth};
  };
  if (!now.isInvertible()) return std::nullopt;
  // Something scaled could look like something laid onto a plane that only scales.
  if (isSimilarity(transformation)) return grownBy(transformation);
  if (isStretchedOnPlane(transformation, profile)) return std::nullopt;
  if (isSimilarity(now)) return grownBy(now);
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix there = then(now, profile.planeOf(each).GetInverseMatrix());
    if (isSimilarity(there)) return grownBy(there);
  }
  return std::nullopt;
}

/// Shapes with measures, texts, pictures and symbols lie on one plane.
bool isMadeFlat(const Node& object) {
  return isText(object) || object.treeNodeType == TreeNodeType::symbolInstance ||
         object.pathType == PathType::bitmap || (object.details && object.details->recipe);
}

/// So do the curves that were made from them, and remember it. Free lines may lead from one to
/// another.
bool tellsPlane(const Node& object) {
  return isMadeFlat(object) || (object.details && object.details->plane);
}

std::optional<Matrix> ifOfDrawing(const Matrix& plane, const CDrawingProfile& profile) {
  const auto isPlane = [&](EDrawingPlane each) { return profile.matrixOf(each) == plane; };
  const bool isOfDrawing = plane.isIdentity() || std::ranges::any_of(slantingPlanes, isPlane);
  return isOfDrawing ? std::optional(plane) : std::nullopt;
}

/// The one that it remembers. Who lies on planes that the drawing had before tells it by its shape.
std::optional<Matrix> planeKnownOf(const Node& object, const CDrawingProfile& profile) {
  if (!object.details || !object.details->plane || !tellsPlane(object)) return std::nullopt;
  return ifOfDrawing(*object.details->plane, profile);
}

/// By how it lies, the page among them.
std::optional<Matrix> planeOf(const Matrix& transformation, const CDrawingProfile& profile) {
  if (const auto slanting = planeLaidOnto(transformation, profile)) return slanting;
  return hasSquareAxes(transformation) ? std::optional(Matrix()) : std::nullopt;
}

/// What was turned, mirrored, or stretched along an axis of a slanting plane stays there. What
/// comes to lie askew on the page may have been laid onto one.
bool staysOn(const Matrix& plane, const Matrix& before, const Matrix& after) {
  if (!after.isInvertible() || !before.isInvertible()) return false;
  if (plane.isIdentity() && !hasSquareAxes(after)) return false;
  return staysOnPlane(plane, then(before.inverted(), after));
}

/// The plane onto which something was laid from another one, if any. Who doesn't know his comes
/// from the page, as far as anybody can see.
std::optional<Matrix> laidOnto(const std::optional<Matrix>& from, const Matrix& before,
                               const Matrix& after, const CDrawingProfile& profile) {
  if (!after.isInvertible() || !before.isInvertible()) return std::nullopt;
  const Matrix change = withoutMove(then(before.inverted(), after));
  const Matrix now = asKnown(from ? then(*from, change) : change, profile);
  return from || !now.isIdentity() ? ifOfDrawing(now, profile) : std::nullopt;
}

std::ptrdiff_t countAlong(RealPoint axis, const std::vector<geometry::Segment>& sides) {
  return std::ranges::count_if(sides, [&](const geometry::Segment& side) {
    const RealPoint way = side.end - side.start;
    return side.isLine && way != RealPoint() && isAlong(way, axis);
  });
}

/// Whether free lines lead around along the axes of a plane, as an L-shaped floor or a plot of
/// land, of which some sides may be askew.
bool leadsAroundOn(const Matrix& plane, const Node& object, const CDrawingProfile& profile) {
  if (!object.path || !geometry::hasClosedSubpath(*object.path)) return false;
  const std::vector<geometry::Segment> sides = sidesOf(object);
  const RealPoint right = plane.mapVector({1, 0}), up = plane.mapVector({0, 1});
  const auto across = countAlong(right, sides), upright = countAlong(up, sides);
  const auto staysThere = [&](RealPoint axis) {
    return isAlong(axis, right) || isAlong(axis, up) || countAlong(axis, sides) == 0;
  };
  // A single side may only look as if it ran there, as the slope of a gable.
  return std::min(across, upright) > 0 && across + upright > 2 &&
         std::ranges::all_of(profile.axes(), staysThere);
}

}  // namespace

std::optional<Matrix> planeLaidOnto(const Matrix& transformation, const CDrawingProfile& profile) {
  const Matrix whole = withoutMove(transformation);
  if (!whole.isInvertible() || isSimilarity(whole)) return std::nullopt;
  // Free lines that were stretched on their plane look as if they lay on another one.
  if (isStretchedOnPlane(whole, profile)) return std::nullopt;
  // On the page, too, shapes are stretched, and skewed by the angle of an axis. On a plane those
  // are as upright that were turned there by 45 degrees.
  const bool isOfPage = hasSquareAxes(whole) || isOnlySkewed(whole);
  for (const EDrawingPlane each : slantingPlanes) {
    const CDrawingPlane plane = profile.planeOf(each);
    const Matrix there = then(whole, plane.GetInverseMatrix());
    if (isOfPage ? isSimilarity(there) : hasSquareAxes(there)) return plane.GetMatrix();
  }
  return std::nullopt;
}

bool isSkewed(const Matrix& m) {
  return !hasSquareAxes(m);
}

bool isSkewedOffPage(const Matrix& m) {
  const bool isStretchedLast = hasSquareAxes({m.a, m.d, 0, m.b, m.e, 0});
  return isSkewed(m) && !isStretchedLast;
}

bool staysOnPlane(const Matrix& plane, const Matrix& transformation) {
  return keepsToAxes(seenOn(plane, transformation));
}

bool keepsLengths(const Matrix& plane, const Matrix& transformation,
                  const CDrawingProfile& profile) {
  const auto motion = motionOf(plane, transformation, profile);
  return motion && std::abs(motion->growth - 1) <= tolerance;
}

std::optional<double> growthOnPlane(const Matrix& transformation, const CDrawingProfile& profile,
                                    const std::optional<Matrix>& known) {
  if (known) {
    // Half a turn looks the same on the page.
    if (isSimilarity(seenOn(*known, transformation))) return transformation.meanScale();
    if (!isSimilarity(transformation)) return 1;
  }
  const auto there = changeOnPlane(transformation, profile);
  if (!there) return std::nullopt;
  return isSimilarity(*there) ? there->meanScale() : 1;
}

bool isTurned(const Matrix& plane, const Matrix& other) {
  return isSimilarity(then(plane, other.inverted()));
}

bool isFrontFlat(const CDrawingProfile& profile) {
  return isSimilarity(profile.matrixOf(EDrawingPlane::xy));
}

bool runsAlongAxes(RealPoint way, const Matrix& plane) {
  return isAlong(way, plane.mapVector({1, 0})) || isAlong(way, plane.mapVector({0, 1}));
}

bool runsAlongAxes(const DimensionRecipe& dimension, const Matrix& plane) {
  const bool isAngle = dimension.kind == DimensionRecipe::Kind::angular;
  // Judged on the page, planes that share an axis agree.
  const auto runsAlongAxis = [&](Point from, Point to) {
    return runsAlongAxes(RealPoint(to) - RealPoint(from), plane);
  };
  return isAngle ? runsAlongAxis(dimension.vertex, dimension.start) &&
                       runsAlongAxis(dimension.vertex, dimension.end)
                 : runsAlongAxis(dimension.start, dimension.end);
}

bool measuresNothing(const DimensionRecipe& dimension) {
  using Kind = DimensionRecipe::Kind;
  if (dimension.kind == Kind::angular || dimension.kind == Kind::leader) return false;
  RealPoint way =
      dimension.plane.inverted().mapVector(RealPoint(dimension.end) - RealPoint(dimension.start));
  if (dimension.kind == Kind::horizontal) way.y = 0;
  if (dimension.kind == Kind::vertical) way.x = 0;
  return length(way) <= samePlace;
}

void measureOn(const Matrix& plane, DimensionRecipe& dimension) {
  using Kind = DimensionRecipe::Kind;
  dimension.plane = plane;
  if (dimension.kind != Kind::horizontal && dimension.kind != Kind::vertical) return;
  const RealPoint flat =
      plane.inverted().mapVector(RealPoint(dimension.end) - RealPoint(dimension.start));
  dimension.kind = std::abs(flat.x) > std::abs(flat.y) ? Kind::horizontal : Kind::vertical;
}

namespace {

/// What runs along an axis of a plane that is turned, mirrored or scaled, and stands on that, goes
/// on standing there with its text, if it comes onto a plane of the drawing. Tells whether it does.
bool goesOnStanding(DimensionRecipe& dimension, const Matrix& base, const Matrix& transformation,
                    const CDrawingProfile& profile, PlaneMotion& motion) {
  if (!isSimilarity(seenOn(base, transformation))) return false;
  const Matrix change = withoutMove(transformation), &plane = dimension.plane;
  const RealPoint way = RealPoint(dimension.end) - dimension.start;
  RealPoint x = plane.mapVector({1, 0}), y = plane.mapVector({0, 1});
  RealPoint& along = isAlong(way, x) ? x : y;
  along = change.mapVector(along) * (1 / motion.growth);
  const Matrix now{x.x, y.x, 0, x.y, y.y, 0};
  if (std::ranges::none_of(slantingPlanes, [&](EDrawingPlane each) {
        return isTurned(now, profile.matrixOf(each));
      }))
    return false;
  const RealPoint middle = dimension.start + way * 0.5;
  const Matrix text = then(then(plane.inverted(), now), change.inverted());
  dimension.text =
      rounded(middle + text.mapVector(RealPoint(dimension.text) - middle) * motion.growth);
  motion.plane = asKnown(now, profile);
  return true;
}

}  // namespace

std::optional<double> layAlong(DimensionRecipe& dimension, const Matrix& transformation,
                               const CDrawingProfile& profile) {
  if (transformation.isTranslation()) return 1;
  auto motion = motionOf(dimension.plane, transformation, profile);
  const bool isOfPage = isSimilarity(dimension.plane) && !isFrontFlat(profile);
  if (!motion && !isOfPage && !measuresNothing(dimension) &&
      runsAlongAxes(dimension, dimension.plane))
    for (const EDrawingPlane each : slantingPlanes) {
      const Matrix plane = profile.matrixOf(each);
      if (runsAlongAxes(dimension, plane)) motion = motionOf(plane, transformation, profile);
      if (!motion) continue;
      if (!goesOnStanding(dimension, plane, transformation, profile, *motion))
        measureOn(plane, dimension);
      break;
    }
  // What is stretched on its plane stays there.
  if (!motion) return std::nullopt;
  dimension.plane = motion->plane;
  return motion->growth;
}

Recipe movedAlong(const Recipe& recipe, const Matrix& transformation,
                  const CDrawingProfile& profile) {
  Recipe moved = recipe;
  if (auto* const dimension = std::get_if<DimensionRecipe>(&moved.content))
    layAlong(*dimension, transformation, profile);
  return mapped(std::move(moved), transformation);
}

bool isFlatInItself(const Node& object) {
  return tellsPlane(object) && object.treeNodeType != TreeNodeType::symbolInstance;
}

std::optional<Matrix> planeUnder(const Node& object, const CDrawingProfile& profile) {
  const auto own = ownPlaneOf(object, profile);
  return own == Matrix() ? std::nullopt : own;
}

std::optional<Matrix> ownPlaneOf(const Node& object, const CDrawingProfile& profile) {
  if (const auto known = planeKnownOf(object, profile)) return known;
  if (const auto slanting = planeLaidOnto(object.transformation, profile)) return slanting;
  return tellsPlane(object) ? std::optional(Matrix()) : std::nullopt;
}

std::optional<CDrawingProfile> otherProjectionUnder(const Node& shape, const CDrawingProfile& now) {
  const Matrix& m = shape.transformation;
  if (!isSkewed(m) || ownPlaneOf(shape, now) != Matrix()) return std::nullopt;
  // The three edges of a cube, seen at right angles, reach as far across as up, and not aslant.
  const double across = 1 - m.a * m.a - m.b * m.b, up = 1 - m.d * m.d - m.e * m.e,
               aslant = -m.a * m.d - m.b * m.e;
  if (std::min(across, up) < -tolerance || std::abs(across * up - aslant * aslant) > tolerance)
    return std::nullopt;
  const double larger = std::sqrt(std::max({across, up, tolerance}));
  const RealPoint out =
      across > up ? RealPoint{larger, aslant / larger} : RealPoint{aslant / larger, larger};
  // It was most likely seen from the same side: what stands upright still does.
  const std::array known = now.axes();
  std::array<RealPoint, 3> axes{m.mapVector({1, 0}), m.mapVector({0, 1}), out};
  const auto likeness = [&](std::size_t edge, std::size_t axis) {
    return std::abs(dot(unit(axes[edge]), unit(known[axis])));
  };
  for (const std::size_t edge : {0, 2})
    if (likeness(edge, 1) > likeness(1, 1)) std::swap(axes[edge], axes[1]);
  if (likeness(0, 0) + likeness(2, 2) < likeness(2, 0) + likeness(0, 2))
    std::swap(axes[0], axes[2]);
  for (std::size_t i = 0; i < axes.size(); ++i)
    if (dot(axes[i], known[i]) < 0) axes[i] = axes[i] * -1;
  const auto angleOf = [](RealPoint way) {
    return toAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi);
  };
  const auto& [x, y, z] = axes;
  const CDrawingProfile other(
      {angleOf(x), angleOf(y), angleOf(z), length(x), length(y), length(z), {}});
  return other.isValid() ? std::optional(other) : std::nullopt;
}

std::optional<Matrix> faceUnder(const Node& object, const CDrawingProfile& profile) {
  if (const auto own = ownPlaneOf(object, profile)) return own;
  for (const EDrawingPlane each : slantingPlanes)
    if (const Matrix plane = profile.matrixOf(each); leadsAroundOn(plane, object, profile))
      return plane;
  return std::nullopt;
}

std::vector<Matrix> likelyFacesUnder(const Node& object, const CDrawingProfile& profile) {
  if (const auto face = faceUnder(object, profile)) return {*face};
  std::vector<Matrix> likely;
  if (!object.path || !geometry::hasClosedSubpath(*object.path)) return likely;
  const std::vector<geometry::Segment> sides = sidesOf(object);
  std::ptrdiff_t most = 1;
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = profile.matrixOf(each);
    const auto count =
        countAlong(plane.mapVector({1, 0}), sides) + countAlong(plane.mapVector({0, 1}), sides);
    if (count > most) likely.clear();
    if (count >= most) likely.push_back(plane);
    most = std::max(most, count);
  }
  return likely;
}

bool mayLieOn(const Matrix& plane, const Node& object, const CDrawingProfile& profile) {
  const auto face = faceUnder(object, profile);
  return !face || isTurned(*face, plane);
}

bool surelyLiesOn(const Matrix& plane, const Node& object, const CDrawingProfile& profile) {
  const auto own = ownPlaneOf(object, profile);
  return own ? isTurned(*own, plane) : leadsAroundOn(plane, object, profile);
}

void rememberPlane(Node& object, const Matrix& before, const CDrawingProfile& profile,
                   const std::optional<Matrix>& movedOn) {
  if (!tellsPlane(object)) return;
  const std::optional<Matrix> known = object.details ? object.details->plane : std::nullopt;
  std::optional<Matrix> plane = known ? known : planeOf(before, profile);
  if (!plane || (movedOn != plane && !staysOn(*plane, before, object.transformation)))
    plane = laidOnto(plane, before, object.transformation, profile);
  // Curves that forget theirs would be free lines, also once they are turned back.
  if (!plane && !isMadeFlat(object) && before.isInvertible())
    plane = withoutMove(then(*known, then(before.inverted(), object.transformation)));
  if (plane == known || (!known && plane == planeOf(object.transformation, profile))) return;
  auto details =
      object.details ? std::make_shared<Details>(*object.details) : std::make_shared<Details>();
  details->plane = plane;
  object.details = std::move(details);
}

std::optional<Matrix> planeOfCurvesFrom(const Node& shape, const CDrawingProfile& profile) {
  const std::optional<Matrix> own = ownPlaneOf(shape, profile);
  // Nobody would know whether such a shape is the front of something or a label.
  const bool mayBeFront = own == Matrix() && isFrontFlat(profile) && !isText(shape);
  return mayBeFront ? std::nullopt : own;
}

bool isUpsideDown(RealPoint way) {
  const RealPoint seen = unitOrRight(way);
  // Edges that were traced or drawn by hand are upright to who reads them: up to three degrees.
  constexpr double upright = 0.053;
  return seen.x < -upright || (seen.x <= upright && seen.y < 0);
}

double turnOf(const Matrix& transformation) {
  const double turn = transformation.determinant() < 0
                          ? then(Matrix::scaling(-1, 1), transformation).rotationDegrees()
                          : transformation.rotationDegrees();
  // Half a turn can come out as either.
  return turn < -180 + 1e-6 ? 180 : turn;
}

Matrix changeSinceDrawn(const Node& object, const Matrix& plane, const CDrawingProfile& profile) {
  const Matrix& lies = object.transformation;
  const auto since = [&](const Matrix& drawn) {
    return seenOn(plane, then(drawn.inverted(), lies));
  };
  if (isFlatInItself(object)) return since(ownPlaneOf(object, profile).value_or(Matrix()));
  // Others lie as they were made, unless they were laid onto this plane from the page or another.
  std::vector<Matrix> drawn{plane, {}};
  for (const EDrawingPlane each : slantingPlanes)
    drawn.push_back(then(profile.matrixOf(each).inverted(), plane));
  for (const bool mayBeStretched : {false, true})
    for (const Matrix& each : drawn)
      if (const Matrix change = since(each);
          mayBeStretched ? !isSkewedOffPage(change) : isSimilarity(change))
        return change;
  return since({});
}

}  // namespace document
