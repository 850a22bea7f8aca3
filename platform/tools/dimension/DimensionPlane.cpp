#include "tools/dimension/DimensionPlane.h"

#include "base/Directions.h"
#include "document/CoveredAreas.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/SharedPlane.h"
#include "document/Standing.h"
#include "document/operations/shapes/Ties.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/Rims.h"
#include "geometry/Subpaths.h"
#include "tools/base/RoundBodies.h"
#include "tools/base/Ties.h"
#include "tools/dimension/DimensionEnds.h"
#include "tools/dimension/DimensionLines.h"
#include "tools/dimension/LeftPlane.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using document::Node;
using Kind = DimensionRecipe::Kind;

/// All that is measured there: dimensions tell nothing.
std::vector<const Node*> measuredAt(const document::Version& version, const Node& part,
                                    RealPoint place) {
  const Node* const page = version.pageShowing(part);
  if (!page) return {};
  std::vector<const Node*> drawn = document::drawnAt(version, *page, place);
  std::erase_if(drawn,
                [&](const Node* each) { return document::isPartOfDimension(version, *each); });
  return drawn;
}

/// An end of what is measured.
struct MeasuredEnd {
  document::LinkRole role{};
  /// Whether it was led aside from its corner.
  bool isApart = false;
  RealPoint place;
  /// From which it was led there, if it was.
  RealPoint corner;
  /// Null when it is gone.
  const Node* part = nullptr;
  /// On which that was drawn. None for free lines: they don't tell.
  std::optional<Matrix> plane;
  /// All that is drawn there.
  std::vector<const Node*> drawn;
  std::vector<HeldRim> rims;
};

/// A dimension, and all that is known of where its ends lie. Each is looked up once.
struct Measured {
  Measured(const document::Version& version, const std::vector<document::Link>& ties,
           const DimensionRecipe& recipe)
      : version(version), profile(version.data().drawingProfile), recipe(recipe) {
    DimensionRecipe places = recipe;
    for (const document::Link& tie : ties) {
      MeasuredEnd& end = ends.emplace_back();
      end.role = tie.role;
      end.isApart = tie.isApart;
      end.place = RealPoint(tiedPoint(places, tie.role));
      end.corner = end.place;
      end.part = version.find(tie.node);
      if (!end.part) continue;
      end.corner = heldPlace(version, tie, end.place);
      end.plane = planeUnderAll(version, {tie.node});
      // What is seen where an end was led isn't there.
      end.drawn = tie.isApart ? std::vector{end.part} : measuredAt(version, *end.part, end.place);
      end.rims = rimsAt(version, *end.part, tie.point, end.place);
    }
  }

  RealPoint way() const { return RealPoint(recipe.end) - recipe.start; }
  /// Whether it is one, with parts at both ends.
  bool isLength() const { return ends.size() == 2 && recipe.kind != Kind::angular; }

  const document::Version& version;
  const CDrawingProfile& profile;
  const DimensionRecipe& recipe;
  /// Those that hold on parts.
  std::vector<MeasuredEnd> ends;
};

/// The first slanting plane of the drawing that is meant.
template <class IsMeant>
std::optional<Matrix> findPlane(const Measured& all, const IsMeant& isMeant) {
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = all.profile.matrixOf(each);
    if (isMeant(plane)) return plane;
  }
  return std::nullopt;
}

bool isFaceOn(const Measured& all, const Node& object, const Matrix& plane) {
  return object.path && planeUnder(object, all.profile) == plane;
}

/// Where faces of a body meet, an end is tied to one of them alone: whether any lies on that plane.
bool hasFaceOn(const Measured& all, const MeasuredEnd& end, const Matrix& plane) {
  return end.plane == plane || std::ranges::any_of(end.drawn, [&](const Node* object) {
           return isFaceOn(all, *object, plane) && runsThrough(*object, end.place);
         });
}

/// Free lines don't tell.
bool liesOnPage(const Node& object, const CDrawingProfile& profile) {
  return ownPlaneOf(object, profile) == Matrix();
}

/// The plane of the parts at all ends, or of faces that are there.
std::optional<Matrix> faceOfAll(const Measured& all) {
  if (all.ends.empty()) return std::nullopt;
  const auto isOnFirst = [&](const MeasuredEnd& end) { return end.plane == all.ends[0].plane; };
  if (all.ends[0].plane && std::ranges::all_of(all.ends, isOnFirst)) return all.ends[0].plane;
  if (std::ssize(all.ends) != endsOf(all.recipe)) return std::nullopt;
  const auto isOnPage = [&](const MeasuredEnd& end) {
    return end.part && liesOnPage(*end.part, all.profile);
  };
  if (document::isFrontFlat(all.profile) && std::ranges::all_of(all.ends, isOnPage))
    return Matrix();
  return findPlane(all, [&](const Matrix& plane) {
    return std::ranges::all_of(all.ends,
                               [&](const MeasuredEnd& end) { return hasFaceOn(all, end, plane); });
  });
}

/// Whether a straight edge begins at this end and leads towards the other one.
bool hasEdgeAlong(const Measured& all, const MeasuredEnd& end) {
  const RealPoint way = all.way() * (end.role == document::LinkRole::start ? 1 : -1);
  return std::ranges::any_of(end.drawn, [&](const Node* object) {
    return std::ranges::any_of(sidesOf(*object), [&](const geometry::Segment& edge) {
      const bool begins = document::isSamePlace(edge.start, end.place);
      if (!edge.isLine || (!begins && !document::isSamePlace(edge.end, end.place))) return false;
      const RealPoint along = begins ? edge.end - edge.start : edge.start - edge.end;
      return isAlong(along, way) && dot(along, way) > 0;
    });
  });
}

/// Whether an outline of free lines has a corner here, as the cheek of a staircase has where treads
/// and risers meet it.
bool hasFreeCorner(const Measured& all, const MeasuredEnd& end) {
  return std::ranges::any_of(end.drawn, [&](const Node* object) {
    const bool isFree = object->path && !document::bodyAround(all.version, *object) &&
                        !ownPlaneOf(*object, all.profile);
    return isFree && object->path->types.front().isClosed() &&
           std::ranges::any_of(sidesOf(*object), [&](const geometry::Segment& edge) {
             return document::isSamePlace(edge.start, end.place);
           });
  });
}

/// Whether it is a face that shares a whole edge with one on that plane, as the front of a box does
/// with its top.
bool bordersFaceOn(const Measured& all, const MeasuredEnd& end, const Matrix& plane) {
  if (!end.part || !end.part->path) return false;
  const Matrix flat = plane.inverted();
  return std::ranges::any_of(sidesOf(*end.part), [&](const geometry::Segment& edge) {
    // Two planes share an axis alone: of outlines with thousands of sides few run along that.
    const RealPoint way = flat.mapVector(edge.end - edge.start);
    if (std::min(std::abs(way.x), std::abs(way.y)) > 0.01 * length(way)) return false;
    const auto isShared = [&](const geometry::Segment& other) {
      return document::isSamePlace((edge.start + edge.end) * 0.5,
                                   (other.start + other.end) * 0.5) &&
             (document::isSamePlace(edge.start, other.start) ||
              document::isSamePlace(edge.start, other.end));
    };
    const auto isNeighbour = [&](const Node* object) {
      return isFaceOn(all, *object, plane) && std::ranges::any_of(sidesOf(*object), isShared);
    };
    return std::ranges::any_of(measuredAt(all.version, *end.part, edge.start), isNeighbour);
  });
}

/// Whether it is the middle of its part and of all that surrounds that on its plane, as of a gauge
/// on its pipe. Unlike a corner, or a hole in a plate, it doesn't tell on which plane others lie.
bool isInMiddle(const Measured& all, const MeasuredEnd& end) {
  const auto isMiddleOf = [&](const Node& object) {
    const auto middle = objectPoint(all.version, object, document::snapIndex::centre);
    return middle && document::isSamePlace(*middle, end.place);
  };
  return end.part && isMiddleOf(*end.part) &&
         std::ranges::all_of(end.drawn, [&](const Node* object) {
           return !object->path || planeUnder(*object, all.profile) != end.plane ||
                  !surrounds(*object, end.place) || isMiddleOf(*object);
         });
}

/// Whether boxes stand on that plane: all at their feet, as on a floor that isn't drawn, or within
/// faces that are there, as on a base of which a corner is measured.
bool standOn(const Measured& all, const Matrix& plane) {
  const auto isFoot = [&](const MeasuredEnd& end) {
    return !hasFaceOn(all, end, plane) && bordersFaceOn(all, end, plane);
  };
  const auto isOnFace = [&](const MeasuredEnd& end) {
    return std::ranges::any_of(end.drawn, [&](const Node* object) {
      return isFaceOn(all, *object, plane) &&
             (runsThrough(*object, end.place) || surrounds(*object, end.place));
    });
  };
  return std::ranges::all_of(all.ends, isFoot) ||
         (std::ranges::any_of(all.ends, isFoot) && std::ranges::all_of(all.ends, isOnFace));
}

bool isOfBody(const Measured& all, const MeasuredEnd& end) {
  return end.part && bodyOf(all.version, *end.part);
}

/// Whether a plane may be that of all that is measured: free lines don't tell, and bodies have
/// sides beside what lies there, as beside a hole in their top.
bool mayLieOnPlane(const Measured& all, const Matrix& plane) {
  const auto isThere = [&](const MeasuredEnd& end) { return hasFaceOn(all, end, plane); };
  const bool isFaceThere = std::ranges::any_of(
      all.ends, [&](const MeasuredEnd& end) { return !isOfBody(all, end) && isThere(end); });
  return std::ranges::all_of(all.ends, [&](const MeasuredEnd& end) {
    return !end.plane || isThere(end) || hasFreeCorner(all, end) ||
           (isFaceThere && isOfBody(all, end));
  });
}

/// Whether it measures along an edge of an outline, or a piece of one.
bool runsAlong(const Measured& all, const Node& outline) {
  const RealPoint start(all.recipe.start), end(all.recipe.end);
  return runsThrough(outline, start) && runsThrough(outline, end) &&
         runsThrough(outline, (start + end) * 0.5);
}

/// The same for the face of a body: such an edge can run the same way on the page as the depth.
/// Where a body comes towards the viewer, its face is the one in front.
bool runsAlongFace(const Measured& all, const Node& body) {
  const Node* const lid = lidOf(all.version, body);
  return runsAlong(all, lid ? *lid : *all.version.find(controlsOf(body).front()));
}

/// Whether it leads as far across a plane as up. On that it can look like an edge that leads out of
/// it.
bool isDiagonalOn(const Matrix& plane, const Measured& all) {
  const RealPoint flat = plane.inverted().mapVector(all.way());
  return std::abs(std::abs(flat.x) - std::abs(flat.y)) <= 1e-3 * length(flat);
}

/// Free lines don't tell whether they are one.
bool lieOnOneFace(const Measured& all) {
  const auto isOnFirst = [&](const MeasuredEnd& end) { return end.part == all.ends[0].part; };
  return std::ssize(all.ends) == endsOf(all.recipe) && std::ranges::all_of(all.ends, isOnFirst) &&
         all.ends[0].part && ownPlaneOf(*all.ends[0].part, all.profile);
}

/// Whether an outline has sides along all three axes. A face that is seen in depth has them along
/// two: so one axis is only seen to run as a side that is askew.
bool leadsAlongAllAxes(const Node& outline, const CDrawingProfile& profile) {
  if (!outline.path || !geometry::hasClosedSubpath(*outline.path)) return false;
  const std::vector<geometry::Segment> sides = sidesOf(outline);
  return std::ranges::all_of(profile.axes(), [&](RealPoint axis) {
    return std::ranges::any_of(sides, [&](const geometry::Segment& side) {
      return side.isLine && isAlong(side.end - side.start, axis);
    });
  });
}

/// Of a gusset drawn with free lines the angle of 45 degrees looks like a right one of a box, which
/// nobody writes there. What lies as far apart along one direction of the plane in use as along the
/// other looks like an edge of a box, too: it is one where edges run that way from both ends,
/// unless both lie on one plate.
bool mayRunAcross(const Measured& all, const std::optional<Matrix>& face) {
  const Matrix& plane = all.recipe.plane;
  if (all.recipe.kind == Kind::angular) return !face;
  if (!all.isLength() || !isDiagonalOn(plane, all) || !mayLieOnPlane(all, plane)) return false;
  const auto isOfFace = [&](const Node* object) {
    const Node* const body = bodyOf(all.version, *object);
    return body ? runsAlongFace(all, *body)
                : runsAlong(all, *object) && leadsAlongAllAxes(*object, all.profile);
  };
  const auto isEdge = [&](const MeasuredEnd& end) { return hasEdgeAlong(all, end); };
  return lieOnOneFace(all) || std::ranges::any_of(all.ends[0].drawn, isOfFace) ||
         !std::ranges::all_of(all.ends, isEdge);
}

/// Whether an edge of a body runs from one end to the other. Where the face from which that was
/// extruded doesn't tell its plane, only edges that leave it count. What was led aside from its
/// corner may only be seen on an edge.
bool runsAlongBody(const Measured& all) {
  return all.isLength() && std::ranges::none_of(all.ends, &MeasuredEnd::isApart) &&
         std::ranges::any_of(all.ends[0].drawn, [&](const Node* side) {
           const Node* const body = document::bodyAround(all.version, *side);
           if (!body || !runsAlong(all, *side)) return false;
           const Node& shape = document::shapeOfBody(all.version, *side);
           return liesOnPage(shape, all.profile) || planeUnder(shape, all.profile) ||
                  !runsAlongFace(all, *body);
         });
}

/// Of those along whose axes it measures, the one on which its text stands more straight beside the
/// middle of its line.
std::optional<Matrix> planeBesideText(const CDrawingProfile& profile,
                                      const DimensionRecipe& recipe) {
  const RealPoint from(recipe.kind == Kind::angular ? recipe.vertex : recipe.start);
  const RealPoint way = RealPoint(recipe.end) - from;
  const RealPoint toText = RealPoint(recipe.text) - from - way * 0.5;
  double least = std::numeric_limits<double>::infinity();
  std::optional<Matrix> best;
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = profile.matrixOf(each);
    if (!runsAlongAxes(recipe, plane)) continue;
    const RealPoint line = plane.inverted().mapVector(way);
    const RealPoint text = plane.inverted().mapVector(toText);
    const double astray = std::abs(std::abs(line.x) > std::abs(line.y) ? text.x : text.y);
    if (astray >= least) continue;
    least = astray;
    best = plane;
  }
  return best;
}

/// In the corners of boxes several planes share a place. Where the front is the page, that is the
/// one in use.
bool mayLieOnPageFront(const Measured& all) {
  return document::isFrontFlat(all.profile) &&
         std::ranges::all_of(all.ends, [&](const MeasuredEnd& end) {
           const auto isFront = [&](const Node* object) {
             return object->path && liesOnPage(*object, all.profile) &&
                    runsThrough(*object, end.place);
           };
           return hasFreeCorner(all, end) || std::ranges::any_of(end.drawn, isFront);
         });
}

/// Free lines go along with plates that tell where they lie, unless they may lie on the page.
std::optional<Matrix> faceBesideFreeLines(const Measured& all) {
  if (document::isFrontFlat(all.profile)) return std::nullopt;
  return findPlane(all, [&](const Matrix& plane) {
    const auto isThere = [&](const MeasuredEnd& end) { return hasFaceOn(all, end, plane); };
    return std::ranges::any_of(all.ends, isThere) && mayLieOnPlane(all, plane);
  });
}

/// Whether both ends lie on circles about one middle. One can also be seen in line with the foot of
/// its disc.
bool lieAboutOneMiddle(const MeasuredEnd& start, const MeasuredEnd& end, const Matrix& plane) {
  const Matrix flat = plane.inverted();
  return std::ranges::any_of(start.rims, [&](const document::Rim& rim) {
    return rim.isCircleIn(flat) && std::ranges::any_of(end.rims, [&](const document::Rim& other) {
             return other.isCircleIn(flat) && document::isSamePlace(rim.middle, other.middle);
           });
  });
}

/// The plane on which that is round of which it measures the radius or the diameter. Free lines
/// don't tell it otherwise, and across the narrow side of an ellipse it looks like a height.
std::optional<Matrix> planeOfCircle(const Measured& all) {
  if (!all.isLength() || all.recipe.kind != Kind::slanted) return std::nullopt;
  const MeasuredEnd &start = all.ends[0], &end = all.ends[1];
  return findPlane(all, [&](const Matrix& plane) {
    const Matrix flat = plane.inverted();
    const auto isRadius = [&](const MeasuredEnd& onRim, const MeasuredEnd& middle) {
      return std::ranges::any_of(onRim.rims, [&](const document::Rim& rim) {
        return rim.isCircleIn(flat) && document::isSamePlace(rim.middle, middle.place);
      });
    };
    return lieAboutOneMiddle(start, end, plane) || isRadius(start, end) || isRadius(end, start);
  });
}

/// Whether it lies in the middle of an end of a round body, of which that is a circle on a plane.
bool isOnAxis(const Measured& all, const MeasuredEnd& end, const Matrix& plane) {
  if (!isOfBody(all, end)) return false;
  const Node& shape = document::shapeOfBody(all.version, *end.part);
  const auto rim = document::rimAround(shape);
  return rim && rim->isCircleIn(plane.inverted()) &&
         (document::isSamePlace(rim->middle, end.place) ||
          document::isSamePlace(rim->middle + wayToFarEnd(all.version, shape), end.place));
}

/// Whether it leads from the axis of a shaft to the rim of another piece, right across that on the
/// plane in use. In cabinet projection it can look like an edge in depth: where a washer lies as
/// far before a bolt as its radius, 10 mm would read 18.
bool leadsFromAxis(const Measured& all, RealPoint axis, RealPoint across, const Matrix& face) {
  const auto leads = [&](const MeasuredEnd& from, const MeasuredEnd& to) {
    const auto rim = rimRightAcross(to.rims, to.place, face, across);
    return rim && !document::isSamePlace(rim->middle, from.place) &&
           isAlong(rim->middle - from.place, axis) && isAlong(to.place - rim->middle, across) &&
           isOnAxis(all, from, face);
  };
  return leads(all.ends[0], all.ends[1]) || leads(all.ends[1], all.ends[0]);
}

/// The thick pieces of a shaft are seen to end nearer to the viewer than the thin ones, or less
/// near: on the plane in use 70 mm along both would read 66.46. They are measured on the plane that
/// holds the axis and leads from one end to the other.
std::optional<Matrix> planeAlongShaft(const Measured& all) {
  // The middles of two holes in a plate may also happen to lie along an axis on the page.
  const auto isPiece = [&](const MeasuredEnd& end) { return isOfBody(all, end); };
  if (!all.isLength() || std::ranges::none_of(all.ends, isPiece)) return std::nullopt;
  const Matrix& plane = all.recipe.plane;
  const RealPoint x = plane.mapVector({1, 0}), y = plane.mapVector({0, 1});
  // Each with the axis that leads out of it.
  constexpr std::array faces{EDrawingPlane::zy, EDrawingPlane::xz, EDrawingPlane::xy};
  for (std::size_t i = 0; i < faces.size(); ++i) {
    const RealPoint axis = all.profile.axes()[i];
    const bool isAcross = isAlong(axis, x);
    if (!isAcross && !isAlong(axis, y)) continue;
    // How much higher one end lies isn't measured along the shaft.
    if (all.recipe.kind == (isAcross ? Kind::vertical : Kind::horizontal)) return std::nullopt;
    const Matrix face = all.profile.matrixOf(faces[i]);
    const RealPoint across = isAcross ? y : x;
    if (leadsFromAxis(all, axis, across, face)) return plane;
    const auto first = rimRightAcross(all.ends[0].rims, all.ends[0].place, face, across);
    const auto last = rimRightAcross(all.ends[1].rims, all.ends[1].place, face, across);
    if (!first || !last || lieAboutOneMiddle(all.ends[0], all.ends[1], face) ||
        !isAlong(last->middle - first->middle, axis))
      continue;
    const RealPoint along = last->middle - first->middle, aside = all.way() - along;
    if (document::isSamePlace(aside, {}) || isAlong(aside, axis)) continue;
    if (all.recipe.kind == Kind::slanted) return planeHolding(all.profile, i, along, aside, plane);
    const double side = cross(axis, aside) * cross(axis, isAcross ? y : x) < 0 ? -1 : 1;
    const RealPoint out = aside * (side / length(face.inverted().mapVector(aside)));
    return isAcross ? Matrix{x.x, out.x, 0, x.y, out.y, 0} : Matrix{out.x, y.x, 0, out.y, y.y, 0};
  }
  return std::nullopt;
}

/// None for what was drawn on the page.
std::optional<Matrix> planeWhileFlat(const Measured& all) {
  if (const auto round = planeOfCircle(all)) return round;
  const auto isEdge = [&](const MeasuredEnd& end) { return hasEdgeAlong(all, end); };
  const auto isBody = [&](const MeasuredEnd& end) { return isOfBody(all, end); };
  const std::optional<Matrix> alongAxis = planeBesideText(all.profile, all.recipe);
  // The edges of bodies lead from one height to another, and so do steps between two.
  const bool leadsOutOfFace =
      alongAxis && !lieOnOneFace(all) &&
      (std::ranges::all_of(all.ends, isEdge) || std::ranges::all_of(all.ends, isBody));
  if (leadsOutOfFace) return alongAxis;
  if (!alongAxis && mayLieOnPageFront(all)) return std::nullopt;
  std::optional<Matrix> face = faceOfAll(all);
  if (!face && !alongAxis) face = faceBesideFreeLines(all);
  const bool runsAcross =
      face && !runsAlongAxes(all.recipe, *face) &&
      (!alongAxis || all.recipe.kind == Kind::angular || isDiagonalOn(*face, all));
  return runsAcross ? face : alongAxis;
}

/// How much higher the end lies than the start, where that is known. What was led out of the
/// measured plane lies as high on others as its corner.
std::optional<double> riseOf(const Measured& all, document::Standing& standing) {
  const MeasuredEnd &start = all.ends[0], &end = all.ends[1];
  return document::isTurned(all.recipe.plane, standing.ground().plane)
             ? standing.riseOnGround(*start.part, start.place, *end.part, end.place)
             : standing.rise(*start.part, start.corner, *end.part, end.corner);
}

/// How much higher above a plane the end is known to lie than the start, as it is seen.
RealPoint riseAbove(const Matrix& plane, const Measured& all) {
  if (!all.isLength() || !std::ranges::all_of(all.ends, &MeasuredEnd::part)) return {};
  const auto standing = document::standingOn(all.version, plane);
  return standing->way(riseOf(all, *standing).value_or(0));
}

/// Whether it leads to a place that is known to lie right above or below the other one. What was
/// led aside from its corner only seems to.
bool isHeight(const Measured& all) {
  const RealPoint axis = all.profile.axes()[1];
  if (std::abs(cross(all.way(), axis)) > document::sameHeight * length(axis) ||
      std::ranges::any_of(all.ends, &MeasuredEnd::isApart))
    return false;
  const RealPoint up = riseAbove(all.profile.matrixOf(EDrawingPlane::xz), all);
  return length(up) > document::sameHeight && length(all.way() - up) <= document::sameHeight;
}

std::optional<Matrix> planeWhileOneIsInUse(const Measured& all) {
  const Matrix& inUse = all.recipe.plane;
  if (const auto round = planeOfCircle(all)) return round;
  if (const auto along = planeAlongShaft(all)) return along;
  // What stands on the edge of its base touches top faces at both ends of its height.
  if (!runsAlongAxes(all.recipe, inUse) && (runsAlongBody(all) || isHeight(all)))
    return planeBesideText(all.profile, all.recipe);
  std::optional<Matrix> face = faceOfAll(all);
  // Of holes in two tops the chosen plane tells whether it is meant how much higher one is, or how
  // much deeper. Where they lie takes longest to find out.
  const auto isBody = [&](const MeasuredEnd& end) { return isOfBody(all, end); };
  if (face && face != inUse && all.recipe.kind != Kind::slanted &&
      (lieOnOneFace(all) || !runsAlongAxes(all.recipe, inUse)) &&
      std::ranges::none_of(all.ends, isBody) &&
      length(riseAbove(*face, all)) > document::sameHeight)
    face.reset();
  const bool runsAcross = face && !runsAlongAxes(all.recipe, *face);
  const auto lengthOn = [&](const Matrix& plane) {
    DimensionRecipe there = all.recipe;
    measureOn(plane, there);
    return linesOf(there, 0).value;
  };
  // It may look as if it ran along an axis of the plane in use. Between two sides a hand misses
  // that by so little that only the figure tells.
  constexpr double unseen = 0.005 * unitsPerMillimetre;
  const bool isElsewhere =
      runsAcross || (face && std::abs(lengthOn(*face) - lengthOn(inUse)) > unseen);
  // On the top of a body the chosen plane tells along which axis that is measured.
  const bool isAlongChosen =
      (all.recipe.kind == Kind::horizontal || all.recipe.kind == Kind::vertical) &&
      std::ranges::all_of(all.ends, isBody);
  if (isElsewhere && lieOnOneFace(all) && !isAlongChosen) return face;
  // How far parts lie behind one another, and how much higher bodies are than others, the user
  // measures on a plane that he has chosen for it.
  if (runsAlongAxes(all.recipe, inUse)) return inUse;
  // In the corners of boxes, and where risers meet the cheek of a staircase, several planes share a
  // place: the chosen one is meant. What lies on a flat front stays there. Where boxes stand behind
  // one another, no front holds both their feet. Between gauges on pipes nothing tells it.
  const auto isMiddle = [&](const MeasuredEnd& end) { return isInMiddle(all, end); };
  const bool isHere = (face && !face->isIdentity() && mayLieOnPlane(all, inUse)) ||
                      (runsAcross && standOn(all, inUse)) ||
                      std::ranges::any_of(all.ends, isBody) ||
                      std::ranges::all_of(all.ends, isMiddle);
  if (runsAcross) return isHere ? inUse : face;
  if (mayRunAcross(all, face)) return inUse;
  return planeBesideText(all.profile, all.recipe);
}

/// Whether it only happens to be seen along an axis, as from one corner to another that lies as far
/// to the left as to the back. How high both ends lie tells how far they are apart up and along the
/// ground.
bool onlySeemsAlongAxis(const Measured& all) {
  if (!all.isLength() || !std::ranges::all_of(all.ends, &MeasuredEnd::part) ||
      all.ends[0].part == all.ends[1].part || !planeBesideText(all.profile, all.recipe))
    return false;
  const auto isAskewAbove = [&](const Matrix& ground) {
    const auto standing = document::standingOn(all.version, ground);
    const auto rise = riseOf(all, *standing);
    if (!rise) return false;
    const RealPoint up = standing->way(*rise);
    if (length(up) > document::sameHeight) return length(all.way() - up) > document::sameHeight;
    return standing->ground().isFloor && document::isTurned(all.recipe.plane, ground) &&
           isAlong(all.way(), standing->way(1));
  };
  const Matrix floor = all.profile.matrixOf(EDrawingPlane::xz);
  return isAskewAbove(floor) || (all.recipe.plane != floor && isAskewAbove(all.recipe.plane));
}

}  // namespace

void choosePlane(const document::Version& now, const std::vector<document::Link>& ties,
                 DimensionRecipe& recipe, EDrawingPlane inUse) {
  if (recipe.kind == Kind::leader) return;
  const document::Version version = document::asDrawn(now, partsOf(ties), recipe.plane);
  recipe.plane =
      document::planeIn(version.data().drawingProfile, recipe.plane, now.data().drawingProfile);
  const bool isPage = document::isTurned(recipe.plane, {}), isFlat = inUse == EDrawingPlane::flat;
  if (isPage && isFlat && !lieOnPlanes(version, partsOf(ties))) return;
  const Measured all(version, ties, recipe);
  // What was led aside to be as high as the other end is meant to say so. It may only seem to lie
  // right above that.
  const bool isAlongChosen = recipe.kind == Kind::horizontal || recipe.kind == Kind::vertical;
  if ((measuresNothing(recipe) || isAlongChosen) &&
      std::ranges::any_of(all.ends, &MeasuredEnd::isApart))
    return;
  if (!(isPage && isFlat) && onlySeemsAlongAxis(all)) return;
  // Where the front lies as the page does, the user has chosen it for what has corners on it; but
  // an edge of a body leads where that does.
  if (isPage && !isFlat && mayLieOnPageFront(all) && !runsAlongBody(all)) return;
  const std::optional<Matrix> plane =
      isPage && isFlat ? planeWhileFlat(all) : planeWhileOneIsInUse(all);
  if (!plane) return;
  // Along an axis there is one length alone, whichever tool measures it.
  if (runsAlongAxes(recipe, *plane)) return measureOn(*plane, recipe);
  recipe.plane = *plane;
}

}  // namespace tools
