/*
 * Turns an object into the places others can snap to, and an index back into its place.
 * findObjectPoints has a Finder offer what lies within reach, most of it with an index;
 * objectPoint later takes that index and works the place out anew from the object as it then is.
 * Both go through centreOf, sideOf, cornerOf and middleOf, so they agree only while these and the
 * numbering stay in step. Indices from 0 up are points of the path, while the other kinds count
 * downwards from constants in snapIndex.
 */
#include "document/snapping/ObjectPoints.h"

#include <cmath>
#include <map>
#include <numbers>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/Recipe.h"
#include "document/TextEdges.h"
#include "document/TextFrames.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/Rims.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "text/Layout.h"

namespace document {

namespace {

bool isBent(const Node& node) {
  return node.details && node.details->bends;
}

/// Null for bent shapes too: their outline has left the measures.
template <class Content>
const Content* recipeOf(const Node& node) {
  const bool hasMeasures = node.details && node.details->recipe && !isBent(node);
  return hasMeasures ? node.details->recipe->as<Content>() : nullptr;
}

/// A place on the box around an object, told from its middle by half its sizes. What lies on a
/// plane of the drawing has its box there, and keeps the place when it is laid onto that.
RealPoint onBox(const Version& version, const Node& object, RealPoint way) {
  const std::optional<Matrix> plane = planeUnder(object, version.data().drawingProfile);
  // On a plane the box is taken in the plane's flat coordinates, which the inverse gives, and the
  // place found there is mapped back to the page at the end.
  const geometry::Box box =
      plane ? boxIn(plane->inverted(), version, {object.id}) : geometry::Box(version.box(object));
  // From -1 to 1 a way runs from one edge to the other: with left 100 and right 300, -1 gives 100,
  // 0 gives 200 and 1 gives 300.
  const RealPoint place{(box.left + box.right + way.x * (box.right - box.left)) / 2,
                        (box.bottom + box.top + way.y * (box.top - box.bottom)) / 2};
  return plane ? plane->map(place) : place;
}

RealPoint centreOf(const Version& version, const Node& object) {
  // Recipe sizes are in the object's own coordinates, so half of them is the middle before the
  // transformation puts it on the page.
  const auto middle = [&](std::int32_t width, std::int32_t height) {
    return object.transformation.map(RealPoint{width / 2.0, height / 2.0});
  };
  // The box of an arc or of a triangle has another centre than the whole.
  if (const auto* ellipse = recipeOf<EllipseRecipe>(object)) {
    return middle(ellipse->width, ellipse->height);
  }
  if (const auto* polygon = recipeOf<PolygonRecipe>(object)) {
    return middle(polygon->width, polygon->height);
  }
  // The rim may be dereferenced unchecked, since isNut is true only if rimOfNut finds one for this
  // same object.
  if (isNut(version, object)) return rimOfNut(object)->middle;
  return onBox(version, object, {});
}

/// 0 for what is no circle on the page.
double circleRadius(const Node& object) {
  const auto* ellipse = recipeOf<EllipseRecipe>(object);
  if (!ellipse || std::abs(ellipse->width) != std::abs(ellipse->height)) return 0;
  const Matrix& m = object.transformation;
  // These are the squared lengths of what the transformation makes of the unit steps along x and
  // y. A circle stays one if they are equal and at right angles. Scaled by 3, across is 9, and a
  // width of 200 gives the radius 100 * 3 = 300. A matrix that flattens all to nothing has across
  // 0, fails the strict comparisons and gives 0.
  const double across = m.a * m.a + m.d * m.d, up = m.b * m.b + m.e * m.e;
  const bool staysRound =
      std::abs(m.a * m.b + m.d * m.e) < 1e-7 * across && std::abs(across - up) < 1e-7 * across;
  return staysRound ? std::abs(ellipse->width) / 2.0 * std::sqrt(across) : 0;
}

/// Top, bottom, left, right.
RealPoint sideOf(const Version& version, const Node& object, int side) {
  static constexpr RealPoint ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
  // The sides of a circle are told by directions on the page, so its top stays on top however it
  // is turned. For an arc this may be a place where nothing is drawn; findQuadrants sorts those
  // out.
  if (const double radius = circleRadius(object); radius > 0) {
    return centreOf(version, object) + ways[side] * radius;
  }
  return onBox(version, object, ways[side]);
}

// Corners 0 to 3 are top left, top right, bottom left and bottom right.
RealPoint cornerOf(const Version& version, const Node& object, int corner) {
  return onBox(version, object, {corner % 2 ? 1.0 : -1.0, corner < 2 ? 1.0 : -1.0});
}

/// Of an arc it lies elsewhere on the page than on the plane on which that was drawn.
RealPoint middleOf(const Version& version, const Node& object, const geometry::Segment& own) {
  // The middle of a line stays its middle under every such mapping, so lines need no plane. Half
  // the length of a curve depends on where it is measured.
  const std::optional<Matrix> plane =
      own.isLine ? std::nullopt : planeUnder(object, version.data().drawingProfile);
  const Matrix toFlat =
      plane ? then(object.transformation, plane->inverted()) : object.transformation;
  const geometry::Segment flat = own.mapped(toFlat);
  // Mapping a curve keeps its parameters: the one found on the flat copy names the same place on
  // the object's own segment, which is then mapped to the page.
  return object.transformation.map(own.at(flat.parameterAt(flat.length() / 2)));
}

// Goes through the points of one object once. It keeps references to the version, the object and
// the callback, so it must not outlive the call it is made for.
class Finder {
 public:
  Finder(const Version& version, const Node& object, SnapKinds kinds, RealPoint place, double reach,
         const std::function<void(SnapPoint)>& found)
      : version_(version),
        object_(object),
        kinds_(kinds),
        place_(place),
        reach_(reach),
        found_(found) {}

  void find() {
    if (kinds_.has(SnapKind::centre) && hasMiddle()) {
      offer(SnapKind::centre, centreOf(version_, object_), snapIndex::centre);
    }
    // Text ends here, whatever path it may have; its points come from its lines or its frame. The
    // centre has been offered before, so text and objects without a path can have one too.
    if (isText(object_)) return findInText();
    if (!object_.path) return;
    if (kinds_.has(SnapKind::centre)) findHoles();
    if (kinds_.has(SnapKind::node)) findNodes();
    // An ellipse gets quadrants in place of midpoints, and no midpoints even when quadrants aren't
    // asked for.
    if (object_.pathType == PathType::ellipse) {
      if (kinds_.has(SnapKind::quadrant)) findQuadrants();
    } else if (kinds_.has(SnapKind::midpoint)) {
      findMidpoints();
    }
  }

 private:
  bool isNear(RealPoint p) const { return length(p - place_) <= reach_; }

  /// The box around a connector has its middle beside the line, and that around the walls of a body
  /// where nothing is seen.
  bool hasMiddle() const { return object_.pathType != PathType::connector && !isWall(); }
  bool isWall() const { return bodyAround(version_, object_) && !isLid(version_, object_); }

  void offer(SnapKind kind, RealPoint p, int index, std::vector<RealPoint> directions = {}) {
    if (isNear(p)) found_({kind, p, object_.id, index, std::move(directions)});
  }

  RealPoint onPage(std::size_t point) const {
    return object_.transformation.map(RealPoint(object_.path->points[point]));
  }

  /// Each with the other ends of the straight segments that meet there.
  void findNodes() {
    const geometry::Path& path = *object_.path;
    std::map<std::size_t, std::vector<RealPoint>> nodes;
    for (std::size_t i = 0; i < path.points.size(); ++i) {
      // Naming the entry creates it, still without directions. Only nodes within reach get one, so
      // most objects end at the check below before their segments are walked.
      if (path.types[i].isNode() && isNear(onPage(i))) nodes[i];
    }
    if (nodes.empty()) return;
    const auto join = [&](std::size_t node, std::size_t other) {
      // Looked up with find, because the operator would add nodes that are out of reach.
      const auto found = nodes.find(node);
      if (found != nodes.end()) found->second.push_back(onPage(other));
    };
    std::size_t start = 0;
    for (const geometry::SegmentPlace segment : segmentsOf(path)) {
      const std::size_t first = segment.first(), last = segment.last();
      // Kept up to date before curves are skipped: a subpath that begins with a curve may still
      // close with a line, which must be joined to its own first node.
      if (path.types[first].isStart()) start = first;
      if (!segment.isLine()) continue;
      join(first, last);
      join(last, first);
      // The point that closes a subpath lies on its first node.
      if (path.types[last].isClosed() && path.points[last] == path.points[start])
        join(start, first);
    }
    for (auto& [node, directions] : nodes) {
      offer(SnapKind::node, onPage(node), int(node), std::move(directions));
    }
  }

  /// The middles of those that were cut into a plate, and of round ends.
  void findHoles() {
    // The search is already given the place and the reach, so what it finds goes to the callback
    // directly and not through offer.
    for (const HiddenPlace& each : hiddenPlacesNear(version_, object_, place_, reach_))
      if (each.kind == SnapKind::centre) found_(each);
  }

  void findQuadrants() {
    if (circleRadius(object_) > 0) {
      for (int side = 0; side < 4; ++side) {
        const RealPoint p = sideOf(version_, object_, side);
        // Of an arc only those quadrants count that its curve really reaches.
        if (isNear(p) && isOnPath(p)) offer(SnapKind::quadrant, p, snapIndex::firstSide - side);
      }
      return;
    }
    // The nodes between two curves are the ends of the axes; the others are those of an arc.
    const auto& types = object_.path->types;
    for (std::size_t i = 0; i < types.size(); ++i) {
      if (!types[i].isNode()) continue;
      // A curve leads to a node that is of that kind itself, or to one marked as closed if the
      // path's last point is of that kind. A node at an open end or beside a straight line has a
      // curve on one side only and is left out.
      const bool curveBefore =
          types[i].kind() == geometry::PointKind::curve ||
          (types[i].isClosed() && types.back().kind() == geometry::PointKind::curve);
      const bool curveBehind = i + 1 < types.size() && types[i + 1].isControl();
      if (curveBefore && curveBehind) offer(SnapKind::quadrant, onPage(i), int(i));
    }
  }

  bool isOnPath(RealPoint p) const {
    // A curve strays from the true circle by a few units.
    const double tolerance = 2 + circleRadius(object_) * 1e-3;
    // A copy, since it is moved onto the page, where the place and the tolerance are measured.
    geometry::Path path = *object_.path;
    path.transform(object_.transformation);
    return nearestPlace(path, p, tolerance).has_value();
  }

  /// Round walls begin and end where the eye sees no more of them: nothing lies in their middle.
  void findMidpoints() {
    const bool hasOnlyStraight = isWall();
    int index = snapIndex::firstMidpoint;
    for (const geometry::SegmentPlace place : segmentsOf(*object_.path)) {
      const geometry::Segment segment = place.segment();
      // The middle of a segment lies within its hull, so this cheap test spares measuring the
      // length of curves that are too far away.
      if ((segment.isLine || !hasOnlyStraight) &&
          segment.mapped(object_.transformation).hull().grown(reach_).contains(place_)) {
        offer(SnapKind::midpoint, middleOf(version_, object_, segment), index);
      }
      // Counts segments that were passed over too, because objectPoint counts all of them: the
      // third has firstMidpoint - 2 whether or not the others were offered.
      --index;
    }
  }

  void findInText() {
    // Where line ends are wanted and the lines are straight, they replace the points of the frame.
    // They have no index, so objectPoint can't find them again; each carries the other end as its
    // direction.
    if (kinds_.has(SnapKind::lineEnd) && hasStraightLines(object_)) {
      for (const text::Line& line : object_.details->layout->lines(object_.details->frame)) {
        const RealPoint start = object_.transformation.map(line.start);
        const RealPoint end = object_.transformation.map(line.end);
        offer(SnapKind::lineEnd, start, snapIndex::none, {end});
        // A line without length would otherwise offer one place twice.
        if (start != end) offer(SnapKind::lineEnd, end, snapIndex::none, {start});
      }
    } else if (kinds_.has(SnapKind::node)) {
      const auto offerOnBox = [&](RealPoint p, int index) {
        // Offer tests the distance again, but testing it here first spares the search along the
        // frame's path.
        if (isNear(p) && isOnFrame(p)) offer(SnapKind::node, p, index);
      };
      for (int i = 0; i < 4; ++i) {
        offerOnBox(cornerOf(version_, object_, i), snapIndex::firstCorner - i);
        offerOnBox(sideOf(version_, object_, i), snapIndex::firstSide - i);
      }
      findFramePoints();
    }
  }

  /// The box around words that fill a circle has its corners beside that.
  bool isOnFrame(RealPoint p) const {
    const text::Frame& frame = frameOf(object_);
    constexpr double tolerance = 0.1 * unitsPerMillimetre;
    return frame.kind != text::Frame::Kind::shape || !frame.path ||
           nearestPlace(*frame.path, p, tolerance, object_.transformation).has_value();
  }

  /// Where a frame really has its corners, however it is turned, and where the line that free text
  /// stands on enters and leaves its box.
  void findFramePoints() {
    const text::Frame& frame = frameOf(object_);
    const auto offerNode = [&](RealPoint p) { offer(SnapKind::node, p, snapIndex::none); };
    const Matrix& toPage = object_.transformation;
    if (isBent(object_)) {
      // This outline is used as it is, while the points of the other frames still go through
      // toPage.
      const geometry::Path outline = outlineOfFrame(object_);
      for (std::size_t i = 0; i < outline.points.size(); ++i) {
        if (outline.types[i].isNode()) offerNode(RealPoint(outline.points[i]));
      }
    } else if (frame.kind == text::Frame::Kind::box) {
      // The frame hangs down from its origin, and the slant shifts its lower edge: width 400,
      // height 200 and slant 50 give (0, 0), (400, 0), (450, -200) and (50, -200). The remainder
      // below joins the last corner to the first for the fourth side's middle.
      const RealPoint corners[] = {{0, 0},
                                   {double(frame.width), 0},
                                   {double(frame.width + frame.slant), -double(frame.height)},
                                   {double(frame.slant), -double(frame.height)}};
      for (int i = 0; i < 4; ++i) {
        offerNode(toPage.map(corners[i]));
        offerNode(toPage.map((corners[i] + corners[(i + 1) % 4]) * 0.5));
      }
    } else if (frame.kind == text::Frame::Kind::free) {
      const Rect& box = version_.box(object_);
      // The line runs through the object's origin along its own x direction. From (0, 0) with the
      // way (2, 1) it meets a right edge at x = 100 at y = 50, which counts if the box reaches
      // that high. An upright line has way.x 0 and meets only the bottom and top, a level one only
      // the left and right.
      const RealPoint foot = toPage.map(RealPoint()), way = toPage.mapVector({1, 0});
      for (const double x : {double(box.left), double(box.right)}) {
        const double y = foot.y + (x - foot.x) * way.y / way.x;
        if (way.x != 0 && y >= box.bottom && y <= box.top) offerNode({x, y});
      }
      for (const double y : {double(box.bottom), double(box.top)}) {
        const double x = foot.x + (y - foot.y) * way.x / way.y;
        if (way.y != 0 && x >= box.left && x <= box.right) offerNode({x, y});
      }
    } else if (frame.kind != text::Frame::Kind::curve && frame.path) {
      for (std::size_t i = 0; i < frame.path->points.size(); ++i) {
        if (frame.path->types[i].isNode()) offerNode(toPage.map(RealPoint(frame.path->points[i])));
      }
    }
  }

  const Version& version_;
  const Node& object_;
  SnapKinds kinds_;
  RealPoint place_;
  double reach_;
  const std::function<void(SnapPoint)>& found_;
};

}  // namespace

bool isNut(const Version& version, const Node& object) {
  // Free lines that run so may also be the silhouette of a cube.
  const bool mayBe = object.pathType == PathType::polygon || bodyOf(version, object);
  return mayBe && rimOfNut(object);
}

std::vector<const Node*> drawnAt(const Version& version, const Node& page, RealPoint place) {
  // The place becomes a box without size, grown by samePlace, so that what ends just beside it is
  // found as well.
  const Point there = rounded(place);
  return version.drawn(page, Rect::between(there, there).grown(samePlace));
}

std::vector<geometry::Segment> sidesOf(const Node& object) {
  std::vector<geometry::Segment> sides;
  if (!object.path) return sides;
  for (const geometry::SegmentPlace each : segmentsOf(*object.path))
    sides.push_back(each.segment().mapped(object.transformation));
  return sides;
}

std::optional<geometry::Segment> sideThrough(const Node& object, RealPoint place, double within) {
  if (!object.path) return std::nullopt;
  const auto on = nearestPlace(*object.path, place, within, object.transformation);
  if (!on) return std::nullopt;
  // The search gives the point at which the nearest segment ends; that segment is taken from the
  // path in the object's own coordinates and only then mapped to the page.
  return geometry::segmentEndingAt(*object.path, on->last).mapped(object.transformation);
}

bool isPartOfDimension(const Version& version, const Node& object) {
  // Asks the direct parent only: what lies deeper, in a group within a dimension, isn't counted.
  const Node* const whole = version.parent(object);
  return whole && whole->pathType == PathType::dimension;
}

double surroundedArea(const Version& version, const Node& object) {
  if (!object.path || !geometry::hasClosedSubpath(*object.path)) return HUGE_VAL;
  const Rect& box = version.box(object);
  // Made a double before multiplying: 100000 by 100000 units are more than 32 bits hold. The area
  // is that of the box, so it serves for comparing sizes, not for measuring.
  const double ofBox = double(box.width()) * box.height();
  return object.pathType == PathType::ellipse ? ofBox * std::numbers::pi / 4 : ofBox;
}

void findObjectPoints(const Version& version, const Node& object, SnapKinds kinds, RealPoint place,
                      double reach, const std::function<void(SnapPoint)>& found) {
  Finder(version, object, kinds, place, reach, found).find();
}

RealPoint touchingPlace(const Node& object, RealPoint from, RealPoint onCurve) {
  const auto* const ellipse = recipeOf<EllipseRecipe>(object);
  if (!ellipse || ellipse->width == 0 || ellipse->height == 0) return onCurve;
  // What touches a circle goes on to do so, however that is stretched and skewed.
  const double width = ellipse->width / 2.0, height = ellipse->height / 2.0;
  // Takes the circle of radius 1 around the origin to the ellipse on the page: the halves stretch
  // it and then move it, as a recipe's shape begins at 0 and not at its middle.
  const Matrix fromCircle = then(Matrix{width, 0, width, 0, height, height}, object.transformation);
  if (!fromCircle.isInvertible()) return onCurve;
  const RealPoint outside = fromCircle.inverted().map(from);
  const double distance = length(outside);
  // From within the circle or on it no two tangents lead away, and the place on the curve is kept.
  if (distance <= 1) return onCurve;
  // The spokes to both touching places stand at right angles to the tangents, so the cosine of
  // their angle to the way outside is 1 / distance. From (2, 0) that is 60 degrees to either side:
  // (0.5, 0.866) and (0.5, -0.866).
  const double middle = std::atan2(outside.y, outside.x), half = std::acos(1 / distance);
  const auto placeAt = [&](double angle) {
    return fromCircle.map(RealPoint{std::cos(angle), std::sin(angle)});
  };
  const RealPoint left = placeAt(middle + half), right = placeAt(middle - half);
  // Compared on the page, where onCurve lies; it tells which of the two tangents is meant.
  return length(left - onCurve) < length(right - onCurve) ? left : right;
}

std::optional<RealPoint> objectPoint(const Version& version, const Node& object, int index) {
  using namespace snapIndex;
  if (index == none || version.box(object).isEmpty()) return std::nullopt;
  if (index == centre) return centreOf(version, object);
  // The ranges rest on the order of the constants: firstCorner lies above firstSide and that above
  // firstMidpoint, with room for four indices in each of the first two.
  if (index <= firstCorner && index > firstSide) {
    return cornerOf(version, object, firstCorner - index);
  }
  if (index <= firstSide && index > firstMidpoint) {
    return sideOf(version, object, firstSide - index);
  }
  if (!object.path) return std::nullopt;
  if (index >= 0) {
    // The path may have lost points since the index was stored.
    if (std::size_t(index) >= object.path->points.size()) return std::nullopt;
    return object.transformation.map(RealPoint(object.path->points[index]));
  }
  // Has to come before the loop, which takes whatever is left for a midpoint.
  if (index <= firstHidden) return hiddenPoint(object, index);
  for (const geometry::SegmentPlace place : segmentsOf(*object.path)) {
    // Counts up to firstMidpoint, one step for each segment: firstMidpoint - 2 gets there at the
    // third. If the segments run out first, there is no such point.
    if (index++ == firstMidpoint) return middleOf(version, object, place.segment());
  }
  return std::nullopt;
}

}  // namespace document
