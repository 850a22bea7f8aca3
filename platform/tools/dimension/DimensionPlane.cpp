#include "tools/dimension/DimensionPlane.h"

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/snapping/ObjectPoints.h"
#include "tools/base/Ties.h"
#include "tools/dimension/DimensionEnds.h"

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

/// Where faces of a body meet, an end is tied to one of them alone: whether any lies on that plane.
bool hasFaceOn(const document::Version& version, const document::Link& tie, DimensionRecipe recipe,
               const Matrix& plane) {
  if (planeUnderAll(version, {tie.node}) == plane) return true;
  const Point end = tiedPoint(recipe, tie.role);
  return std::ranges::any_of(drawnAt(version, tie, end), [&](const Node* object) {
    return object->path && planeUnder(*object, version.data().drawingProfile) == plane &&
           runsThrough(*object, RealPoint(end));
  });
}

/// The slanting plane of faces that are there at all ends.
std::optional<Matrix> planeOfFaces(const document::Version& version,
                                   const std::vector<document::Link>& ties,
                                   const DimensionRecipe& recipe) {
  if (std::ssize(ties) != endsOf(recipe)) return std::nullopt;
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
  const Point end = tiedPoint(recipe, tie.role);
  const RealPoint way = unitOrRight(RealPoint(recipe.end) - recipe.start);
  const auto runsAlong = [&](const Node* object) {
    if (!object->path || document::isPartOfDimension(version, *object)) return false;
    for (const geometry::SegmentPlace each : segmentsOf(*object->path)) {
      constexpr double leastAngle = 0.01;
      const geometry::Segment edge = each.segment().mapped(object->transformation);
      const RealPoint along = edge.end - edge.start;
      if (edge.isLine && std::abs(cross(along, way)) < leastAngle * length(along) &&
          (document::isSamePlace(edge.start, RealPoint(end)) ||
           document::isSamePlace(edge.end, RealPoint(end))))
        return true;
    }
    return false;
  };
  return std::ranges::any_of(drawnAt(version, tie, end), runsAlong);
}

/// Whether somebody measures between two places of a plane that lie as far apart along one of its
/// directions as along the other, and no part tells that it was drawn on another plane. Free lines
/// don't tell, unless edges run that way from both ends: so deep are boxes one behind the other.
bool measuresBetween(const document::Version& version, const std::vector<document::Link>& ties,
                     const DimensionRecipe& recipe) {
  if (recipe.kind == Kind::angular || ties.size() != 2) return false;
  const RealPoint flat =
      recipe.plane.inverted().mapVector(RealPoint(recipe.end) - RealPoint(recipe.start));
  if (std::abs(std::abs(flat.x) - std::abs(flat.y)) > 1e-3 * length(flat)) return false;
  const auto mayLieHere = [&](const document::Link& tie) {
    const auto own = planeUnderAll(version, {tie.node});
    return !own || document::isTurned(recipe.plane, *own) ||
           hasFaceOn(version, tie, recipe, recipe.plane);
  };
  const auto runsOn = [&](const document::Link& tie) { return hasEdgeAlong(version, tie, recipe); };
  return std::ranges::all_of(ties, mayLieHere) && !std::ranges::all_of(ties, runsOn);
}

/// Whether it is the face of an extruded body, or one of its sides.
bool isOfBody(const document::Version& version, const document::Link& tie) {
  const Node& shape = *version.find(document::shapeOfBody(version, tie.node));
  return effectFor(version, shape, document::PathType::extrude) != document::noNode;
}

/// As in cabinet projection, where the front is the page. Free lines don't tell.
bool lieOnFlatFront(const document::Version& version, const std::vector<document::Link>& ties) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  return document::isTurned(profile.matrixOf(EDrawingPlane::xy), {}) &&
         std::ranges::all_of(ties, [&](const document::Link& tie) {
           const Node* const part = version.find(tie.node);
           return part && document::isTurned(part->transformation, {}) &&
                  planeToldBy(*part, profile, EDrawingPlane::flat) == Matrix();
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

}  // namespace

void choosePlane(const document::Version& version, const std::vector<document::Link>& ties,
                 DimensionRecipe& recipe) {
  if (recipe.kind == Kind::leader) return;
  const CDrawingProfile& profile = version.data().drawingProfile;
  const bool isFlat = document::isTurned(recipe.plane, {});
  const auto isBody = [&](const document::Link& tie) { return isOfBody(version, tie); };
  std::optional<Matrix> ofParts = planeUnderAll(version, partsOf(ties));
  if (isFlat) {
    if (!ofParts && !lieOnPlanes(version, partsOf(ties))) return;
    // The edges of bodies lead from one height to another, and so do steps between two.
    const bool isAlongEdges =
        (!ofParts || ties.front().node != ties.back().node) &&
        (std::ranges::all_of(
             ties, [&](const document::Link& tie) { return hasEdgeAlong(version, tie, recipe); }) ||
         (std::ranges::all_of(ties, isBody) && planeBesideText(profile, recipe)));
    if (isAlongEdges) {
      ofParts.reset();
    } else if (!ofParts) {
      ofParts = planeOfFaces(version, ties, recipe);
    }
  } else if (!ofParts) {
    ofParts = lieOnFlatFront(version, ties) ? Matrix() : planeOfFaces(version, ties, recipe);
  }
  if (ofParts && document::isTurned(recipe.plane, *ofParts)) return;

  // What runs across a part may look as if it ran along an axis of another plane. How far parts lie
  // behind one another, and how much higher bodies are than others, the user measures on a plane
  // that he has chosen for it.
  const bool isAcrossOne =
      std::ssize(ties) == endsOf(recipe) &&
      std::ranges::count(ties, ties.front().node, &document::Link::node) == endsOf(recipe);
  if (ofParts && !runsAlongAxes(recipe, *ofParts)) {
    if (isFlat || isAcrossOne ||
        (std::ranges::none_of(ties, isBody) && !runsAlongAxes(recipe, recipe.plane)))
      recipe.plane = *ofParts;
    return;
  }
  // What runs down a part may run across the plane in use.
  if (!isFlat && ofParts && runsAlongAxes(recipe, recipe.plane))
    return measureOn(recipe.plane, recipe);
  // Of a gusset drawn with free lines the angle of 45 degrees looks like a right one of a box.
  // Nobody writes that at one.
  const bool isFreeAngle = recipe.kind == Kind::angular && !ofParts;
  if (!isFlat && (isFreeAngle || runsAlongAxes(recipe, recipe.plane) ||
                  measuresBetween(version, ties, recipe)))
    return;
  // So it may where that was drawn on the chosen plane, stretched and turned there by 45 degrees:
  // it lies like one that was stretched on the page.
  const Node* const part = isAcrossOne ? version.find(ties.front().node) : nullptr;
  if (!isFlat && part && !document::isTurned(part->transformation, {}) &&
      planeToldBy(*part, profile, EDrawingPlane::flat) == Matrix())
    return;

  if (const auto plane = planeBesideText(profile, recipe)) measureOn(*plane, recipe);
}

}  // namespace tools
