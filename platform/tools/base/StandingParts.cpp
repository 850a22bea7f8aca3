#include "tools/base/StandingParts.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/StandingBodies.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Areas.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "tools/base/HeldPoints.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

using document::Node;
using document::Version;

/// Where others can stand: an outline, or what a side of it has become in the body that was made
/// from that, as the top of a block that was drawn by its front.
struct Face {
  const Node* outline = nullptr;
  std::ptrdiff_t side = -1;
  bool operator==(const Face&) const = default;
};

/// Where an end is seen once the bodies above this height have been taken away.
struct Level {
  /// The one that stands there.
  const Node* part;
  RealPoint place;
  /// The top of the next body. None on the ground.
  Face below;
};

/// What is drawn at a place, the frontmost first.
auto drawnAt(const Version& version, RealPoint place) {
  const Point there = rounded(place);
  return version.drawn(*activePage(version), Rect::between(there, there)) | std::views::reverse;
}

bool surrounds(const Node& outline, RealPoint place) {
  return geometry::isInFill(*outline.path, outline.transformation.inverted().map(place));
}

/// Whether an outline has a side, a corner or a hole there. That of one end of a body isn't meant
/// by who holds on the corner that a round one of the other end would have.
bool reaches(const Version& version, const Node& outline, RealPoint place) {
  const End there = endOn(version, outline, {rounded(place)});
  return there.isTied() &&
         (there.point != document::snapIndex::none || document::runsThrough(outline, place));
}

/// Free lines don't tell their plane: they lie on any out of which bodies lead that stand there.
bool mayLieOn(const Matrix& plane, const Version& version, const Node& shape) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  auto own = planeUnder(shape, profile);
  if (!own) own = planeToldBy(shape, profile, EDrawingPlane::flat);
  return !own || document::isTurned(*own, plane);
}

bool leadsOutOf(const Matrix& plane, RealPoint way) {
  const RealPoint flat = plane.inverted().mapVector(way);
  return std::min(std::abs(flat.x), std::abs(flat.y)) > 1e-3 * length(flat);
}

/// Whether a body was drawn by its footprint there, and not by its front.
bool rises(const Version& version, const Matrix& plane, const Node& body) {
  return leadsOutOf(plane, wayOf(document::effectOf(body))) &&
         mayLieOn(plane, version, *version.find(document::controlsOf(body).front()));
}

/// Where the sides of an outline would meet, if the corner at the end of one is round.
RealPoint cornerAt(const Node& outline, RealPoint end) {
  const auto corner = document::roundCornerAt(outline, end);
  return corner ? corner->point.place : end;
}

/// The side of an outline that is seen at a place as a wall on this plane. `way` leads from there
/// to the other end of the body.
std::ptrdiff_t wallAt(const Matrix& plane, const Node& outline, RealPoint way, RealPoint place) {
  const std::vector<geometry::Segment> sides = sidesOf(outline);
  const auto isThere = [&](const geometry::Segment& side) {
    if (!side.isLine || leadsOutOf(plane, side.end - side.start)) return false;
    const RealPoint start = cornerAt(outline, side.start);
    const RealPoint along = cornerAt(outline, side.end) - start, from = place - start;
    const double area = cross(along, way);
    const auto isWithin = [&](double part) { return std::abs(part / area - 0.5) < 0.5 + 1e-4; };
    return isWithin(cross(from, way)) && isWithin(cross(along, from)) &&
           !surrounds(outline, side.at(0.5) + way * 1e-3);
  };
  const auto found = std::ranges::find_if(sides, isThere);
  return found != sides.end() ? found - sides.begin() : -1;
}

/// That of the end which is nearer to the viewer.
const Node& outlineOf(const Version& version, const Node& body) {
  const Node* const lid = document::lidOf(version, body);
  return lid ? *lid : *version.find(document::controlsOf(body).front());
}
/// From there to the other end.
RealPoint wayBehind(const Version& version, const Node& body) {
  return wayOf(document::effectOf(body)) * (document::lidOf(version, body) ? -1 : 1);
}

/// The face of a body on this plane that is seen at a place.
Face faceOf(const Version& version, const Matrix& plane, const Node& body, RealPoint place) {
  const Node& outline = outlineOf(version, body);
  if (!outline.path) return {};
  if (rises(version, plane, body)) {
    const bool isThere = reaches(version, outline, place) || surrounds(outline, place);
    return isThere ? Face{&outline} : Face();
  }
  const RealPoint way = wayBehind(version, body);
  if (leadsOutOf(plane, way)) return {};
  const std::ptrdiff_t side = wallAt(plane, outline, way, place);
  return side < 0 ? Face() : Face{&outline, side};
}

/// `tell` gets each face of a body on this plane, and what that covers on the page.
template <class Tell>
void forEachFace(const Version& version, const Matrix& plane, const Node& body, const Tell& tell) {
  const Node& outline = outlineOf(version, body);
  if (rises(version, plane, body)) {
    geometry::Path area = *outline.path;
    area.transform(outline.transformation);
    return tell(Face{&outline}, area);
  }
  const RealPoint way = wayBehind(version, body);
  for (const geometry::Segment& side : sidesOf(outline)) {
    const Face face = faceOf(version, plane, body, side.at(0.5) + way * 0.5);
    if (!face.outline) continue;
    geometry::Path area;
    area.moveTo(rounded(side.start));
    for (const RealPoint corner : {side.end, side.end + way, side.start + way})
      area.lineTo(rounded(corner));
    area.close();
    tell(face, area);
  }
}

/// What carries a body, also where that juts out: the legs of a table, a box below its lid, or the
/// rails across which a board lies.
Face carrierOf(const Version& version, const Matrix& plane, const Node& part) {
  const Node* const carried = document::bodyOf(version, part);
  if (!carried || !rises(version, plane, *carried)) return {};
  const Node& foot = *version.find(document::shapeOfBody(version, part.id));
  const geometry::Path footprint = document::footprintOf(version, foot);
  Face carrier;
  const Node* last = carried;
  // A rail that was drawn by its end has only sides there.
  for (const Node* const each : version.drawn(*activePage(version), version.box(foot))) {
    const Node* const body = document::bodyOf(version, *each);
    if (!body || body == carried || body == std::exchange(last, body)) continue;
    const Node& outline = outlineOf(version, *body);
    if (!outline.path || !version.isBehind(outline, part)) continue;
    forEachFace(version, plane, *body, [&](const Face& top, const geometry::Path& area) {
      if (!geometry::intersect(footprint, area).isEmpty()) carrier = top;
    });
  }
  return carrier;
}

Face faceBelow(const Version& version, const Matrix& plane, const Node& part, RealPoint place) {
  if (const Face carrier = carrierOf(version, plane, part); carrier.outline) return carrier;
  for (const Node* const each : drawnAt(version, place)) {
    const Node* const body = document::bodyOf(version, *each);
    const Face face = body ? faceOf(version, plane, *body, place) : Face();
    if (face.outline && version.isBehind(*face.outline, part)) return face;
  }
  return {};
}

std::optional<Level> levelOf(const Version& version, const Matrix& plane, const End& end) {
  const Node* const part = version.find(end.object);
  if (!part) return std::nullopt;
  const RealPoint place(end.place);
  const Node* const body = document::bodyOf(version, *part);
  Face face = body ? faceOf(version, plane, *body, place) : Face();
  // Without a fill its foot is seen through the top.
  const bool isOnTop = face.outline && (face.side >= 0 || reaches(version, *face.outline, place));
  if (!isOnTop) face = faceBelow(version, plane, *part, place);
  return Level{part, place, face};
}

/// The next one below. None under the ground, nor under a body that reaches down from its shape:
/// how high that is nobody knows.
std::optional<Level> levelBelow(const Version& version, const Matrix& plane, const Level& level) {
  const auto& [top, side] = level.below;
  if (!top || side >= 0 || !document::isLid(version, *top)) return std::nullopt;
  const Node& foot = *version.find(document::shapeOfBody(version, top->id));
  const RealPoint place = level.place - wayToTop(version, foot);
  return Level{top, place, faceBelow(version, plane, *top, place)};
}

bool isHigher(const Version& version, const Face& one, const Face& other) {
  return one.outline && (!other.outline || version.isBehind(*other.outline, *one.outline));
}

/// Whether a body hangs on the side of another one, as a terminal box on its motor: it covers that,
/// but couldn't stand in front of it on the same ground.
bool hangs(const Version& version, const Matrix& plane, const Node& part) {
  const Node* const body = document::bodyOf(version, part);
  if (!body || !rises(version, plane, *body)) return false;
  const Node& foot = *version.find(document::shapeOfBody(version, part.id));
  const Matrix flat = plane.inverted();
  const geometry::Box own = document::boxIn(flat, version, {foot.id});
  // What lies higher looks as if it stood farther away.
  const RealPoint away = flat.mapVector(wayToTop(version, foot));
  const auto isInFrontOf = [&](const Node& other) {
    const geometry::Box its = document::boxIn(flat, version, {other.id});
    const double across = away.x < 0 ? own.left - its.right : its.left - own.right;
    const double along = away.y < 0 ? own.bottom - its.top : its.bottom - own.top;
    return std::max(across, along) >= -2 * document::samePlace;
  };
  const auto isCovered = [&](const Node& piece) {
    return std::ranges::any_of(
        sidesOf(foot), [&](const geometry::Segment& side) { return surrounds(piece, side.start); });
  };
  const auto isHeldBy = [&](const Node* each) {
    const Node* const other = document::bodyOf(version, *each);
    if (!other || other == body || !each->path || !document::lidOf(version, *other) ||
        !version.isBehind(*each, foot) || !rises(version, plane, *other) || !isCovered(*each))
      return false;
    const Node& its = *version.find(document::shapeOfBody(version, each->id));
    return !isInFrontOf(its) && !faceBelow(version, plane, its, version.box(its).centre()).outline;
  };
  return std::ranges::any_of(version.drawn(*activePage(version), version.box(foot)), isHeldBy);
}

/// Whether both lie on one face. Bodies without any below them stand on the same ground.
bool areLevel(const Version& version, const Matrix& plane, const Level& one, const Level& other) {
  if (one.below == other.below && one.below.outline) return true;
  for (const Level* const level : {&one, &other})
    if (!level->below.outline && hangs(version, plane, *level->part)) return false;
  const auto isStanding = [&](const Level& level) {
    const Node* const body = document::bodyOf(version, *level.part);
    return body && rises(version, plane, *body);
  };
  if (one.below == other.below && isStanding(one) && isStanding(other)) return true;
  const auto isPlate = [&](const Node* each) {
    return each->path && geometry::hasClosedSubpath(*each->path) &&
           !document::bodyOf(version, *each) && mayLieOn(plane, version, *each);
  };
  const auto carries = [&](const Node& plate, const Level& level) {
    const bool isThere = reaches(version, plate, level.place) ||
                         (version.isBehind(plate, *level.part) && surrounds(plate, level.place));
    return isThere && (!level.below.outline || version.isBehind(*level.below.outline, plate));
  };
  return std::ranges::any_of(drawnAt(version, one.place), [&](const Node* each) {
    return isPlate(each) && carries(*each, one) && carries(*each, other);
  });
}

}  // namespace

double layOnFace(const Version& version, const Matrix& plane, std::span<End> ends) {
  End &first = ends.front(), &last = ends.back();
  std::optional<Level> from = levelOf(version, plane, first), to = levelOf(version, plane, last);
  // In flat drawings nothing stands on anything, and outlines can be long.
  if (from && to && !from->below.outline && !to->below.outline) return 0;
  // A face that lies in front of the one below the other end can't be below both.
  while (from && to && !areLevel(version, plane, *from, *to)) {
    std::optional<Level>& higher = isHigher(version, from->below, to->below) ? from : to;
    higher = levelBelow(version, plane, *higher);
  }
  // How high something is isn't measured on the face.
  if (!from || !to || document::isSamePlace(from->place, to->place)) return 0;
  const RealPoint wayOfFirst = from->place - first.place, wayOfLast = to->place - last.place;
  // From one to another that sticks out as far they are seen as far apart.
  if (document::isSamePlace(wayOfFirst, wayOfLast)) return 0;
  const auto lay = [&](End& end, RealPoint place) {
    if (document::isSamePlace(place, RealPoint(end.place))) return;
    const document::NodeId foot = document::shapeOfBody(version, end.object);
    const End there = endOn(version, *version.find(foot), {rounded(place)});
    // Below a head on its washer the head has no place of its own.
    end = there.isTied() ? there : End{rounded(place), foot};
    end.isFoot = true;
  };
  lay(first, from->place);
  lay(last, to->place);
  return std::max(length(wayOfFirst), length(wayOfLast));
}

}  // namespace tools
