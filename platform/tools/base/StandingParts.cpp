#include "tools/base/StandingParts.h"

#include <algorithm>
#include <ranges>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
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

/// What is drawn at a place, the frontmost first.
auto drawnAt(const Version& version, RealPoint place) {
  const Point there = rounded(place);
  return version.drawn(*activePage(version), Rect::between(there, there)) | std::views::reverse;
}

bool surrounds(const Node& outline, RealPoint place) {
  return geometry::isInFill(*outline.path, outline.transformation.inverted().map(place));
}

bool isSideOfBody(const Version& version, const Node& part) {
  return document::bodyAround(version, part) && !document::isLid(version, part);
}

/// Free lines don't tell their plane: they lie on any out of which bodies lead that stand there.
/// The sides of a body lie on several.
bool mayLieOn(const Matrix& plane, const Version& version, const Node& part) {
  if (isSideOfBody(version, part)) return true;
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

RealPoint wayToLid(const Version& version, const Node& lid) {
  return wayToTop(version, *version.find(document::shapeOfBody(version, lid.id)));
}

/// The one on which an end lies, if that sticks out of the plane.
const Node* lidAt(const Version& version, const Matrix& plane, const End& end) {
  const Node* const part = version.find(end.object);
  const Node* const lid = part ? lidAround(version, *part) : nullptr;
  if (!lid || !lid->fill || !endOn(version, *lid, {end.place}).isTied()) return nullptr;
  const bool sticksOut = leadsOutOf(plane, wayToLid(version, *lid));
  return sticksOut && mayLieOn(plane, version, *lid) ? lid : nullptr;
}

/// Whether others can stand on it there: no line, and no shape that lies below a body.
bool isFace(const Version& version, const Matrix& plane, const Node& part) {
  if (!part.path || !geometry::hasClosedSubpath(*part.path)) return false;
  const bool isBelowBody = !document::bodyAround(version, part) && lidAround(version, part);
  return !isBelowBody && mayLieOn(plane, version, part);
}

/// Where the sides of an outline would meet, if the corner at the end of one is round.
RealPoint cornerAt(const Node& outline, RealPoint end) {
  const auto corner = document::roundCornerAt(outline, end);
  return corner ? corner->point.place : end;
}

/// Whether a place lies on a face. Of the sides of a body that has to be one that is seen and lies
/// on the plane, as the top of one that was extruded from its front.
bool isOn(const Version& version, const Matrix& plane, const Node& face, RealPoint place) {
  if (!isSideOfBody(version, face)) return surrounds(face, place);
  const Node& body = *document::bodyAround(version, face);
  const Node* const lid = document::lidOf(version, body);
  const Node& front = lid ? *lid : *version.find(document::shapeOfBody(version, face.id));
  const RealPoint depth = wayOf(document::effectOf(body)) * (lid ? -1 : 1);
  return !leadsOutOf(plane, depth) &&
         std::ranges::any_of(document::sidesOf(front), [&](const geometry::Segment& edge) {
           if (!edge.isLine || leadsOutOf(plane, edge.end - edge.start)) return false;
           const RealPoint start = cornerAt(front, edge.start);
           const RealPoint along = cornerAt(front, edge.end) - start;
           const Matrix side{along.x, depth.x, start.x, along.y, depth.y, start.y};
           if (!side.isInvertible()) return false;
           const RealPoint there = side.inverted().map(place);
           constexpr double half = 0.5 + 1e-3;
           // The front hides those that lead away behind it.
           return std::max(std::abs(there.x - 0.5), std::abs(there.y - 0.5)) <= half &&
                  !surrounds(front, edge.at(0.5) + depth * 0.01);
         });
}

/// Where an end stands on a face, below all bodies between them. None where it doesn't, and where
/// nobody knows how high it stands, as on a block that reaches down from its shape.
std::optional<RealPoint> placeOn(const Version& version, const Node& face, const Matrix& plane,
                                 const End& end) {
  const Node *part = version.find(end.object), *top = lidAt(version, plane, end);
  RealPoint place(end.place);
  if (!part) return std::nullopt;
  // The sides of a body are one part, on which any corner of it holds.
  const bool isAtFace = isSideOfBody(version, face)
                            ? document::bodyOf(version, *part) == document::bodyOf(version, face) &&
                                  isOn(version, plane, face, place)
                            : endOn(version, face, {end.place}).isTied();
  if (!top && isAtFace) return place;
  const auto isBetween = [&](const Node* each) {
    return isFace(version, plane, *each) && document::bodyOf(version, *each) &&
           version.isBehind(*each, *part) && (each == &face || version.isBehind(face, *each)) &&
           isOn(version, plane, *each, place);
  };
  while (top != &face) {
    if (top) {
      if (!document::isLid(version, *top)) return std::nullopt;
      place = place - wayToLid(version, *top);
      part = top;
    }
    const auto drawn = drawnAt(version, place);
    const auto below = std::ranges::find_if(drawn, isBetween);
    const bool standsThere = version.isBehind(face, *part) && isOn(version, plane, face, place);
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
  };
  for (const End* const end : {&first, &last}) {
    const Node* const lid = lidAt(version, plane, *end);
    if (!lid) continue;
    for (const Node* const face :
         drawnAt(version, RealPoint(end->place) - wayToLid(version, *lid))) {
      if (!isFace(version, plane, *face)) continue;
      const auto from = placeOn(version, *face, plane, first),
                 to = placeOn(version, *face, plane, last);
      if (!from || !to) continue;
      // How far something sticks out isn't measured on the face.
      if (document::isSamePlace(*from, *to)) return 0;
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
