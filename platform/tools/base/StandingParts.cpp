#include "tools/base/StandingParts.h"

#include <algorithm>
#include <ranges>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

using document::Node;
using document::Version;

/// The end of a body that was pulled up from its shape; null for other parts.
const Node* lidAround(const Version& version, const Node& part) {
  const Node* const body = document::bodyOf(version, part);
  return body ? document::lidOf(version, *body) : nullptr;
}

/// The one on which an end lies.
const Node* lidAt(const Version& version, const End& end) {
  const Node* const part = version.find(end.object);
  const Node* const lid = part ? lidAround(version, *part) : nullptr;
  return lid && lid->fill && endOn(version, *lid, {end.place}).isTied() ? lid : nullptr;
}

/// What is drawn at a place, the frontmost first.
auto drawnAt(const Version& version, RealPoint place) {
  const Point there = rounded(place);
  return version.drawn(*activePage(version), Rect::between(there, there)) | std::views::reverse;
}

bool surrounds(const Node& outline, RealPoint place) {
  return geometry::isInFill(*outline.path, outline.transformation.inverted().map(place));
}

/// Free lines don't tell their plane: they lie on any out of which bodies lead that stand there.
bool mayLieOn(const Matrix& plane, const Version& version, const Node& part) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  const Node& shape = *version.find(document::shapeOfBody(version, part.id));
  auto own = planeUnder(shape, profile);
  if (!own) own = planeToldBy(shape, profile, EDrawingPlane::flat);
  return !own || document::isTurned(*own, plane);
}

bool leadsOutOf(const Matrix& plane, RealPoint way) {
  const RealPoint flat = plane.inverted().mapVector(way);
  return std::min(std::abs(flat.x), std::abs(flat.y)) > 1e-3 * length(flat);
}

/// Whether others can stand on it: no line, no wall of a body, and no shape that lies below one.
bool isFace(const Version& version, const Node& part) {
  if (!part.path || !geometry::hasClosedSubpath(*part.path)) return false;
  const Node* const lid = lidAround(version, part);
  return lid ? lid == &part : !document::bodyAround(version, part);
}

/// Where an end stands on a face, below all bodies between them. None where it doesn't, and where
/// nobody knows how high it stands, as on a block that reaches down from its shape.
std::optional<RealPoint> placeOn(const Version& version, const Node& face, const End& end) {
  const Node *part = version.find(end.object), *top = lidAt(version, end);
  RealPoint place(end.place);
  if (!part) return std::nullopt;
  if (!top && endOn(version, face, {end.place}).isTied()) return place;
  const auto isBetween = [&](const Node* each) {
    return isFace(version, *each) && document::bodyOf(version, *each) &&
           version.isBehind(*each, *part) && (each == &face || version.isBehind(face, *each)) &&
           surrounds(*each, place);
  };
  while (top != &face) {
    if (top) {
      if (!document::isLid(version, *top)) return std::nullopt;
      place = place - wayToTop(version, *version.find(document::shapeOfBody(version, top->id)));
      part = top;
    }
    const auto drawn = drawnAt(version, place);
    const auto below = std::ranges::find_if(drawn, isBetween);
    const bool standsThere = version.isBehind(face, *part) && surrounds(face, place);
    if (below == drawn.end()) return standsThere ? std::optional(place) : std::nullopt;
    top = *below;
  }
  return place;
}

}  // namespace

double layOnFace(const Version& version, const Matrix& plane, std::span<End> ends) {
  End &first = ends.front(), &last = ends.back();
  const auto lay = [&](End& end, RealPoint place) {
    if (document::isSamePlace(place, RealPoint(end.place))) return;
    const document::NodeId foot = document::shapeOfBody(version, end.object);
    const End there = endOn(version, *version.find(foot), {rounded(place)});
    // Below a head on its washer the head has no place of its own.
    end = there.isTied() ? there : End{rounded(place), foot};
    end.isFoot = true;
  };
  for (const End* const end : {&first, &last}) {
    const Node* const lid = lidAt(version, *end);
    if (!lid) continue;
    const Node& shape = *version.find(document::shapeOfBody(version, lid->id));
    const RealPoint way = wayToTop(version, shape);
    if (!leadsOutOf(plane, way) || !mayLieOn(plane, version, shape)) continue;
    for (const Node* const face : drawnAt(version, RealPoint(end->place) - way)) {
      if (!isFace(version, *face) || !mayLieOn(plane, version, *face)) continue;
      const auto from = placeOn(version, *face, first), to = placeOn(version, *face, last);
      if (!from || !to) continue;
      const RealPoint ofFirst = *from - first.place, ofLast = *to - last.place;
      // From one to another that sticks out as far they are seen as far apart.
      if (document::isSamePlace(ofFirst, ofLast)) return 0;
      lay(first, *from);
      lay(last, *to);
      return std::max(length(ofFirst), length(ofLast));
    }
  }
  return 0;
}

}  // namespace tools
