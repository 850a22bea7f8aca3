#include "tools/dimension/DimensionPlane.h"

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/Rims.h"
#include "geometry/Hits.h"
#include "tools/base/Ties.h"
#include "tools/dimension/DimensionEnds.h"
#include "tools/dimension/DimensionLines.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using document::Node;
using document::NodeId;
using Kind = DimensionRecipe::Kind;

/// All that is drawn where an end lies.
std::vector<const Node*> drawnAt(const document::Version& version, const document::Link& tie,
                                 Point end) {
  const Node* const part = version.find(tie.node);
  const Node* const page = part ? version.pageOf(*part) : nullptr;
  if (!page) return {};
  return version.drawn(*page, Rect::between(end, end).grown(document::samePlace));
}

/// Free lines don't tell on which plane they lie.
bool isFree(const document::Version& version, const Node& object) {
  return object.path && !document::isPartOfDimension(version, object) &&
         !document::bodyAround(version, object) &&
         !planeToldBy(object, version.data().drawingProfile, EDrawingPlane::flat);
}

bool isFaceOn(const document::Version& version, const Node& object, const Matrix& plane) {
  return object.path && planeUnder(object, version.data().drawingProfile) == plane;
}

/// Where faces of a body meet, an end is tied to one of them alone: whether any lies on that plane.
bool hasFaceOn(const document::Version& version, const document::Link& tie, DimensionRecipe recipe,
               const Matrix& plane) {
  if (planeUnderAll(version, {tie.node}) == plane) return true;
  const Point end = tiedPoint(recipe, tie.role);
  return std::ranges::any_of(drawnAt(version, tie, end), [&](const Node* object) {
    return isFaceOn(version, *object, plane) && runsThrough(*object, RealPoint(end));
  });
}

/// As in cabinet projection.
bool isPageFront(const CDrawingProfile& profile) {
  return document::isTurned(profile.matrixOf(EDrawingPlane::xy), {});
}

/// Free lines don't tell.
bool liesOnPage(const Node& object, const CDrawingProfile& profile) {
  return document::isTurned(object.transformation, {}) &&
         planeToldBy(object, profile, EDrawingPlane::flat) == Matrix();
}

bool lieOnFlatFront(const document::Version& version, const std::vector<document::Link>& ties) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  return isPageFront(profile) && std::ranges::all_of(ties, [&](const document::Link& tie) {
           const Node* const part = version.find(tie.node);
           return part && liesOnPage(*part, profile);
         });
}

/// The plane of the parts at all ends, or of faces that are there.
std::optional<Matrix> faceOfAll(const document::Version& version,
                                const std::vector<document::Link>& ties,
                                const DimensionRecipe& recipe) {
  if (const auto common = planeUnderAll(version, partsOf(ties))) return common;
  if (std::ssize(ties) != endsOf(recipe)) return std::nullopt;
  if (lieOnFlatFront(version, ties)) return Matrix();
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = version.data().drawingProfile.matrixOf(each);
    if (std::ranges::all_of(ties, [&](const document::Link& tie) {
          return hasFaceOn(version, tie, recipe, plane);
        }))
      return plane;
  }
  return std::nullopt;
}

/// Whether a straight edge begins at this end and runs the way that is measured.
bool hasEdgeAlong(const document::Version& version, const document::Link& tie,
                  DimensionRecipe recipe) {
  const RealPoint end(tiedPoint(recipe, tie.role));
  const RealPoint way = unitOrRight(RealPoint(recipe.end) - recipe.start) *
                        (tie.role == document::LinkRole::start ? 1 : -1);
  const auto runsAlong = [&](const Node* object) {
    if (document::isPartOfDimension(version, *object)) return false;
    return std::ranges::any_of(sidesOf(*object), [&](const geometry::Segment& edge) {
      constexpr double leastAngle = 0.01;
      const bool begins = document::isSamePlace(edge.start, end);
      if (!edge.isLine || (!begins && !document::isSamePlace(edge.end, end))) return false;
      const RealPoint along = begins ? edge.end - edge.start : edge.start - edge.end;
      return std::abs(cross(along, way)) < leastAngle * length(along) && dot(along, way) > 0;
    });
  };
  // Edges of others that stand in its corners don't tell how the cheek of a staircase lies.
  const Node* const part = version.find(tie.node);
  if (part && isFree(version, *part)) return runsAlong(part);
  return std::ranges::any_of(drawnAt(version, tie, rounded(end)), runsAlong);
}

/// Whether an outline of free lines has a corner here, as the cheek of a staircase has where treads
/// and risers meet it.
bool hasFreeCorner(const document::Version& version, const document::Link& tie,
                   DimensionRecipe recipe) {
  const Point end = tiedPoint(recipe, tie.role);
  return std::ranges::any_of(drawnAt(version, tie, end), [&](const Node* object) {
    return isFree(version, *object) &&
           std::ranges::any_of(sidesOf(*object), [&](const geometry::Segment& edge) {
             return object->path->types.front().isClosed() &&
                    document::isSamePlace(edge.start, RealPoint(end));
           });
  });
}

/// Whether it is a face that shares a whole edge with one on that plane, as the front of a box does
/// with its top.
bool bordersFaceOn(const document::Version& version, const document::Link& tie,
                   const Matrix& plane) {
  const Node* const part = version.find(tie.node);
  if (!part || !part->path) return false;
  const Matrix toFlat = plane.inverted();
  return std::ranges::any_of(sidesOf(*part), [&](const geometry::Segment& edge) {
    // Two planes share an axis alone: of outlines with thousands of sides few run along that.
    const RealPoint way = toFlat.mapVector(edge.end - edge.start);
    if (std::min(std::abs(way.x), std::abs(way.y)) > 0.01 * length(way)) return false;
    const auto isShared = [&](const geometry::Segment& other) {
      return document::isSamePlace((edge.start + edge.end) * 0.5,
                                   (other.start + other.end) * 0.5) &&
             (document::isSamePlace(edge.start, other.start) ||
              document::isSamePlace(edge.start, other.end));
    };
    return std::ranges::any_of(drawnAt(version, tie, rounded(edge.start)), [&](const Node* object) {
      return isFaceOn(version, *object, plane) && std::ranges::any_of(sidesOf(*object), isShared);
    });
  });
}

/// Whether boxes stand on that plane: all at their feet, as on a floor that isn't drawn, or within
/// faces that are there, as on a base of which a corner is measured.
bool standOn(const document::Version& version, const std::vector<document::Link>& ties,
             DimensionRecipe recipe, const Matrix& plane) {
  const auto isFoot = [&](const document::Link& tie) {
    return !hasFaceOn(version, tie, recipe, plane) && bordersFaceOn(version, tie, plane);
  };
  const auto isOnFace = [&](const document::Link& tie) {
    const Point end = tiedPoint(recipe, tie.role);
    return std::ranges::any_of(drawnAt(version, tie, end), [&](const Node* object) {
      return isFaceOn(version, *object, plane) &&
             (runsThrough(*object, RealPoint(end)) ||
              geometry::isInFill(*object->path,
                                 object->transformation.inverted().map(RealPoint(end))));
    });
  };
  return std::ranges::all_of(ties, isFoot) ||
         (std::ranges::any_of(ties, isFoot) && std::ranges::all_of(ties, isOnFace));
}

bool isOfBody(const document::Version& version, const document::Link& tie) {
  return bodyOf(version, *version.find(tie.node)) != nullptr;
}

/// Whether a plane may be that of all that is measured: free lines don't tell, and bodies have
/// sides beside what lies there, as beside a hole in their top.
bool mayLieOnPlane(const document::Version& version, const std::vector<document::Link>& ties,
                   const DimensionRecipe& recipe, const Matrix& plane) {
  const auto isThere = [&](const document::Link& tie) {
    return hasFaceOn(version, tie, recipe, plane);
  };
  const bool isFaceThere = std::ranges::any_of(
      ties, [&](const document::Link& tie) { return !isOfBody(version, tie) && isThere(tie); });
  return std::ranges::all_of(ties, [&](const document::Link& tie) {
    return !planeUnderAll(version, {tie.node}) || isThere(tie) ||
           hasFreeCorner(version, tie, recipe) || (isFaceThere && isOfBody(version, tie));
  });
}

/// Whether a whole edge of the face of a body leads from one end to the other. It can run the same
/// way on the page as the depth. Where a body comes towards the viewer, its face is the one in
/// front.
bool isEdgeOfFace(const document::Version& version, const Node& body,
                  const DimensionRecipe& recipe) {
  const Node* const lid = lidOf(version, body);
  const RealPoint start(recipe.start), end(recipe.end);
  return std::ranges::any_of(
      sidesOf(lid ? *lid : *version.find(controlsOf(body).front())),
      [&](const geometry::Segment& edge) {
        return (document::isSamePlace(edge.start, start) && document::isSamePlace(edge.end, end)) ||
               (document::isSamePlace(edge.start, end) && document::isSamePlace(edge.end, start));
      });
}

/// Whether it measures such an edge, and the face may lie on the plane in use, as the depth leaves
/// that.
bool runsAlongFace(const document::Version& version, const std::vector<document::Link>& ties,
                   const DimensionRecipe& recipe) {
  return std::ranges::any_of(drawnAt(version, ties[0], recipe.start), [&](const Node* object) {
    const Node* const body = bodyOf(version, *object);
    if (!body || !isEdgeOfFace(version, *body, recipe)) return false;
    const RealPoint depth = recipe.plane.inverted().mapVector(wayOf(document::effectOf(*body)));
    return std::min(std::abs(depth.x), std::abs(depth.y)) > 0.01 * length(depth);
  });
}

/// Whether it leads as far across a plane as up. On that it can look like an edge that leads out of
/// it.
bool isDiagonalOn(const Matrix& plane, const DimensionRecipe& recipe) {
  const RealPoint flat = plane.inverted().mapVector(RealPoint(recipe.end) - recipe.start);
  return std::abs(std::abs(flat.x) - std::abs(flat.y)) <= 1e-3 * length(flat);
}

/// Of a gusset drawn with free lines the angle of 45 degrees looks like a right one of a box, which
/// nobody writes there. What lies as far apart along one direction of the plane in use as along the
/// other looks like an edge of a box, too: it is one where edges run that way from both ends.
bool mayRunAcross(const document::Version& version, const std::vector<document::Link>& ties,
                  const DimensionRecipe& recipe, const std::optional<Matrix>& face) {
  if (recipe.kind == Kind::angular) return !face;
  if (ties.size() != 2 || !isDiagonalOn(recipe.plane, recipe)) return false;
  // One that was stretched and turned there by 45 degrees lies like one stretched on the page.
  const auto isEdgeOfBox = [&](const document::Link& tie) {
    const Node* const part = version.find(tie.node);
    const bool isStretched =
        part && !document::isTurned(part->transformation, {}) &&
        planeToldBy(*part, version.data().drawingProfile, EDrawingPlane::flat) == Matrix();
    return !isStretched && hasEdgeAlong(version, tie, recipe);
  };
  return mayLieOnPlane(version, ties, recipe, recipe.plane) &&
         (runsAlongFace(version, ties, recipe) || !std::ranges::all_of(ties, isEdgeOfBox));
}

/// Whether an edge of a body runs from one end to the other: along an axis of the face from which
/// it was extruded, or where it leaves that.
bool runsAlongBody(const document::Version& version, const std::vector<document::Link>& ties,
                   const DimensionRecipe& recipe) {
  if (ties.size() != 2 || recipe.kind == Kind::angular) return false;
  const auto runsAll = [&](const Node& object) {
    const RealPoint start(recipe.start), end(recipe.end);
    return runsThrough(object, start) && runsThrough(object, end) &&
           runsThrough(object, (start + end) * 0.5);
  };
  return std::ranges::any_of(drawnAt(version, ties[0], recipe.start), [&](const Node* side) {
    const Node* const body = document::bodyAround(version, *side);
    if (!body || !runsAll(*side)) return false;
    const Node& shape = *version.find(document::shapeOfBody(version, side->id));
    const auto face = planeUnder(shape, version.data().drawingProfile);
    if (face && runsAlongAxes(recipe, *face)) return true;
    const RealPoint depth = wayOf(document::effectOf(*body));
    const RealPoint way = RealPoint(recipe.end) - recipe.start;
    return std::abs(cross(depth, way)) < 0.01 * length(depth) * length(way) && !runsAll(shape) &&
           !isEdgeOfFace(version, *body, recipe);
  });
}

/// Whether it leads from one edge of a body to another one, beside that on the plane in use: across
/// a face there, also where it looks like an axis of another plane.
bool runsAcrossFace(const document::Version& version, const std::vector<document::Link>& ties,
                    const DimensionRecipe& recipe) {
  if (ties.size() != 2 || recipe.kind == Kind::angular) return false;
  const Matrix flat = recipe.plane.inverted();
  const auto isOn = [](const geometry::Segment& edge, Point place) {
    return edge.isLine &&
           document::isSamePlace(edge.nearest(RealPoint(place)).point, RealPoint(place));
  };
  const auto areBeside = [&](const geometry::Segment& edge, const geometry::Segment& other) {
    const RealPoint way = flat.mapVector(edge.end - edge.start);
    const auto isAcross = [&](RealPoint corner) {
      const RealPoint there = flat.mapVector(corner - edge.start);
      return std::abs(dot(there, way)) <= document::samePlace * length(way);
    };
    return std::min(std::abs(way.x), std::abs(way.y)) <= document::samePlace &&
           isAlong(other.end - other.start, edge.end - edge.start) &&
           (isAcross(other.start) || isAcross(other.end));
  };
  return std::ranges::any_of(drawnAt(version, ties[0], recipe.start), [&](const Node* object) {
    if (!document::bodyAround(version, *object)) return false;
    const std::vector<geometry::Segment> edges = sidesOf(*object);
    return std::ranges::any_of(edges, [&](const geometry::Segment& edge) {
      return isOn(edge, recipe.start) &&
             std::ranges::any_of(edges, [&](const geometry::Segment& other) {
               return isOn(other, recipe.end) && areBeside(edge, other);
             });
    });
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

/// Free lines don't tell whether they are one.
bool lieOnOneFace(const document::Version& version, const std::vector<document::Link>& ties,
                  const DimensionRecipe& recipe) {
  const auto isOnFirst = [&](const document::Link& tie) { return tie.node == ties[0].node; };
  return std::ssize(ties) == endsOf(recipe) && std::ranges::all_of(ties, isOnFirst) &&
         planeToldBy(*version.find(ties[0].node), version.data().drawingProfile,
                     EDrawingPlane::flat);
}

/// In the corners of boxes several planes share a place. Where the front is the page, that is the
/// one in use.
bool mayLieOnPageFront(const document::Version& version, const std::vector<document::Link>& ties,
                       DimensionRecipe recipe) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  return isPageFront(profile) && std::ranges::all_of(ties, [&](const document::Link& tie) {
           const Point end = tiedPoint(recipe, tie.role);
           const auto isFront = [&](const Node* object) {
             return object->path && liesOnPage(*object, profile) &&
                    runsThrough(*object, RealPoint(end));
           };
           return hasFreeCorner(version, tie, recipe) ||
                  std::ranges::any_of(drawnAt(version, tie, end), isFront);
         });
}

/// Free lines go along with plates that tell where they lie, unless they may lie on the page.
std::optional<Matrix> faceBesideFreeLines(const document::Version& version,
                                          const std::vector<document::Link>& ties,
                                          const DimensionRecipe& recipe) {
  if (isPageFront(version.data().drawingProfile)) return std::nullopt;
  for (const EDrawingPlane each : slantingPlanes) {
    const Matrix plane = version.data().drawingProfile.matrixOf(each);
    const auto isThere = [&](const document::Link& tie) {
      return hasFaceOn(version, tie, recipe, plane);
    };
    if (std::ranges::any_of(ties, isThere) && mayLieOnPlane(version, ties, recipe, plane))
      return plane;
  }
  return std::nullopt;
}

/// The plane on which that is round of which it measures the radius or the diameter. Free lines
/// don't tell it otherwise, and across the narrow side of an ellipse it looks like a height.
std::optional<Matrix> planeOfCircle(const document::Version& version,
                                    const std::vector<document::Link>& ties,
                                    DimensionRecipe recipe) {
  if (ties.size() != 2 || recipe.kind != Kind::slanted) return std::nullopt;
  const auto rimUnder = [&](const document::Link& tie) {
    const Node* const part = version.find(tie.node);
    return part ? document::rimAt(*part, RealPoint(tiedPoint(recipe, tie.role))) : std::nullopt;
  };
  const auto first = rimUnder(ties[0]), last = rimUnder(ties[1]);
  const auto& rim = first ? first : last;
  const RealPoint middle = first ? first->middle : RealPoint(recipe.start);
  const RealPoint other = last ? last->middle : RealPoint(recipe.end);
  if (!rim || !document::isSamePlace(middle, other)) return std::nullopt;
  for (const EDrawingPlane each : slantingPlanes) {
    const CDrawingPlane plane = version.data().drawingProfile.planeOf(each);
    if (rim->isCircleIn(plane.GetInverseMatrix())) return plane.GetMatrix();
  }
  return std::nullopt;
}

/// The middle of the circle on which an end lies, if that is one on a plane: at either end of a
/// body, as at the shoulder of a shaft. Of free lines an edge may meet it there.
std::optional<RealPoint> middleAround(const document::Version& version, const document::Link& tie,
                                      DimensionRecipe recipe, const CDrawingPlane& plane) {
  const Node* const shape = version.find(document::shapeOfBody(version, tie.node));
  if (!shape) return std::nullopt;
  const Node* const body = bodyOf(version, *shape);
  const RealPoint end(tiedPoint(recipe, tie.role));
  const RealPoint depth = body ? wayOf(document::effectOf(*body)) : RealPoint();
  for (const geometry::Segment& side : sidesOf(*shape)) {
    for (const RealPoint way : {RealPoint(), depth}) {
      const RealPoint there = end - way;
      if (side.isLine || !side.hull().grown(document::samePlace).contains(there) ||
          !document::isSamePlace(side.nearest(there).point, there))
        continue;
      const auto rim = document::rimOf(side);
      if (rim && rim->hasMiddle && rim->isCircleIn(plane.GetInverseMatrix()))
        return rim->middle + way;
    }
  }
  return std::nullopt;
}

/// The thick pieces of a shaft are seen to end nearer to the viewer than the thin ones, or less
/// near: on the plane in use 70 mm along both would read 66.46. They are measured on the plane that
/// holds the axis and leads from one end to the other.
std::optional<Matrix> planeAlongShaft(const document::Version& version,
                                      const std::vector<document::Link>& ties,
                                      const DimensionRecipe& recipe) {
  if (ties.size() != 2 || recipe.kind == Kind::angular) return std::nullopt;
  const CDrawingProfile& profile = version.data().drawingProfile;
  const RealPoint x = recipe.plane.mapVector({1, 0}), y = recipe.plane.mapVector({0, 1});
  // Each with the axis that leads out of it.
  constexpr std::array faces{EDrawingPlane::zy, EDrawingPlane::xz, EDrawingPlane::xy};
  for (std::size_t i = 0; i < faces.size(); ++i) {
    const RealPoint axis = profile.axes()[i];
    const bool isAcross = isAlong(axis, x);
    if (!isAcross && !isAlong(axis, y)) continue;
    const CDrawingPlane face = profile.planeOf(faces[i]);
    const auto first = middleAround(version, ties[0], recipe, face);
    const auto last = first ? middleAround(version, ties[1], recipe, face) : std::nullopt;
    if (!last || document::isSamePlace(*first, *last) || !isAlong(*last - *first, axis)) continue;
    const RealPoint aside = RealPoint(recipe.end) - recipe.start - (*last - *first);
    if (document::isSamePlace(aside, {}) || isAlong(aside, axis)) continue;
    const double side = cross(axis, aside) * cross(axis, isAcross ? y : x) < 0 ? -1 : 1;
    const RealPoint out = aside * (side / length(face.GetInverseMatrix().mapVector(aside)));
    return isAcross ? Matrix{x.x, out.x, 0, x.y, out.y, 0} : Matrix{out.x, y.x, 0, out.y, y.y, 0};
  }
  return std::nullopt;
}

/// None for what was drawn on the page.
std::optional<Matrix> planeWhileFlat(const document::Version& version,
                                     const std::vector<document::Link>& ties,
                                     const DimensionRecipe& recipe) {
  if (!lieOnPlanes(version, partsOf(ties))) return std::nullopt;
  if (const auto round = planeOfCircle(version, ties, recipe)) return round;
  const auto isEdge = [&](const document::Link& tie) { return hasEdgeAlong(version, tie, recipe); };
  const auto isBody = [&](const document::Link& tie) { return isOfBody(version, tie); };
  const std::optional<Matrix> alongAxis = planeBesideText(version.data().drawingProfile, recipe);
  // The edges of bodies lead from one height to another, and so do steps between two.
  const bool leadsOutOfFace =
      alongAxis && !lieOnOneFace(version, ties, recipe) &&
      (std::ranges::all_of(ties, isEdge) || std::ranges::all_of(ties, isBody));
  if (leadsOutOfFace) return alongAxis;
  if (!alongAxis && mayLieOnPageFront(version, ties, recipe)) return std::nullopt;
  std::optional<Matrix> face = faceOfAll(version, ties, recipe);
  if (!face && !alongAxis) face = faceBesideFreeLines(version, ties, recipe);
  const bool runsAcross =
      face && !runsAlongAxes(recipe, *face) &&
      (!alongAxis || recipe.kind == Kind::angular || isDiagonalOn(*face, recipe));
  return runsAcross ? face : alongAxis;
}

std::optional<Matrix> planeWhileOneIsInUse(const document::Version& version,
                                           const std::vector<document::Link>& ties,
                                           const DimensionRecipe& recipe) {
  if (const auto round = planeOfCircle(version, ties, recipe)) return round;
  if (const auto along = planeAlongShaft(version, ties, recipe)) return along;
  // What stands on the edge of its base touches top faces at both ends of its height.
  if (!runsAlongAxes(recipe, recipe.plane) && runsAlongBody(version, ties, recipe))
    return planeBesideText(version.data().drawingProfile, recipe);
  if (runsAcrossFace(version, ties, recipe)) return recipe.plane;
  const std::optional<Matrix> face = faceOfAll(version, ties, recipe);
  if (face && document::isTurned(recipe.plane, *face)) return recipe.plane;
  const bool runsAcross = face && !runsAlongAxes(recipe, *face);
  const auto lengthOn = [&](const Matrix& plane) {
    DimensionRecipe there = recipe;
    measureOn(plane, there);
    return linesOf(there, 0).value;
  };
  // It may look as if it ran along an axis of the plane in use. Between two sides a hand misses
  // that by so little that only the figure tells.
  constexpr double unseen = 0.005 * unitsPerMillimetre;
  const bool isElsewhere =
      runsAcross || (face && std::abs(lengthOn(*face) - lengthOn(recipe.plane)) > unseen);
  if (isElsewhere && lieOnOneFace(version, ties, recipe)) return face;
  // How far parts lie behind one another, and how much higher bodies are than others, the user
  // measures on a plane that he has chosen for it.
  if (runsAlongAxes(recipe, recipe.plane)) return recipe.plane;
  const auto isBody = [&](const document::Link& tie) { return isOfBody(version, tie); };
  // In the corners of boxes, and where risers meet the cheek of a staircase, several planes share a
  // place: the chosen one is meant. What lies on a flat front stays there. Where boxes stand behind
  // one another, no front holds both their feet.
  const bool isHere =
      (face && !face->isIdentity() && mayLieOnPlane(version, ties, recipe, recipe.plane)) ||
      (runsAcross && standOn(version, ties, recipe, recipe.plane)) ||
      std::ranges::any_of(ties, isBody);
  if (runsAcross) return isHere ? recipe.plane : face;
  if (mayRunAcross(version, ties, recipe, face)) return recipe.plane;
  return planeBesideText(version.data().drawingProfile, recipe);
}

}  // namespace

void choosePlane(const document::Version& version, const std::vector<document::Link>& ties,
                 DimensionRecipe& recipe, EDrawingPlane inUse) {
  if (recipe.kind == Kind::leader) return;
  // Where the front lies as the page does, the user has chosen it for what has corners on it; but
  // an edge of a body leads where that does.
  const bool isPage = document::isTurned(recipe.plane, {}), isFlat = inUse == EDrawingPlane::flat;
  if (isPage && !isFlat && mayLieOnPageFront(version, ties, recipe) &&
      !runsAlongBody(version, ties, recipe))
    return;
  const std::optional<Matrix> plane = isPage && isFlat
                                          ? planeWhileFlat(version, ties, recipe)
                                          : planeWhileOneIsInUse(version, ties, recipe);
  if (!plane) return;
  // Along an axis there is one length alone, whichever tool measures it.
  if (runsAlongAxes(recipe, *plane)) return measureOn(*plane, recipe);
  recipe.plane = *plane;
}

}  // namespace tools
