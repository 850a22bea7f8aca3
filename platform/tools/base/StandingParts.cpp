#include "tools/base/StandingParts.h"

#include <algorithm>
#include <ranges>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/snapping/HiddenPoints.h"
#include "geometry/Hits.h"
#include "geometry/Ruler.h"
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

/// The face of a body on this plane that is seen at a place.
Face faceOf(const Version& version, const Matrix& plane, const Node& body, RealPoint place) {
  const Node* const lid = document::lidOf(version, body);
  const Node& outline = lid ? *lid : *version.find(document::controlsOf(body).front());
  if (!outline.path) return {};
  if (rises(version, plane, body)) {
    const bool isThere =
        endOn(version, outline, {rounded(place)}).isTied() || surrounds(outline, place);
    return isThere ? Face{&outline} : Face();
  }
  const RealPoint depth = wayOf(document::effectOf(body));
  if (leadsOutOf(plane, depth)) return {};
  const std::ptrdiff_t side = wallAt(plane, outline, lid ? depth * -1 : depth, place);
  return side < 0 ? Face() : Face{&outline, side};
}

/// The one below a place of a part.
Face faceBelow(const Version& version, const Matrix& plane, const Node& part, RealPoint place) {
  for (const Node* const each : drawnAt(version, place)) {
    const Node* const body = document::bodyOf(version, *each);
    const Face face = body ? faceOf(version, plane, *body, place) : Face();
    if (face.outline && version.isBehind(*face.outline, part)) return face;
  }
  return {};
}

/// The one below most of the outline of a body that was pulled up. Below a corner that reaches
/// beyond its edge, as those of bricks in a wall do, there is only air.
Face carrierOf(const Version& version, const Matrix& plane, const Node& part, RealPoint place) {
  const Node& foot = *version.find(document::shapeOfBody(version, part.id));
  std::vector<Face> faces;
  if (foot.path && wayToTop(version, foot) != RealPoint()) {
    constexpr int places = 64;
    const geometry::Ruler outline(*foot.path);
    for (int i = 0; i < places; ++i) {
      const RealPoint there = outline.at(outline.length() * i / places).point;
      const Face face = faceBelow(version, plane, part, foot.transformation.map(there));
      if (face.outline) faces.push_back(face);
    }
  }
  if (faces.empty()) return faceBelow(version, plane, part, place);
  return *std::ranges::max_element(
      faces, {}, [&](const Face& each) { return std::ranges::count(faces, each); });
}

/// From an end down to the ground, or onto a body that reaches down from its shape: how high that
/// is nobody knows. `below` finds the next face.
std::vector<Level> levelsBelow(const Version& version, const Matrix& plane, const End& end,
                               decltype(faceBelow)& below) {
  const Node* part = version.find(end.object);
  if (!part) return {};
  RealPoint place(end.place);
  const Node* const body = document::bodyOf(version, *part);
  Face face = body ? faceOf(version, plane, *body, place) : Face();
  // Without a fill its foot is seen through the top.
  const bool isOnTop =
      face.outline && (face.side >= 0 || endOn(version, *face.outline, {end.place}).isTied());
  if (!isOnTop) face = below(version, plane, *part, place);
  std::vector<Level> levels{{part, place, face}};
  while (face.outline && face.side < 0 && document::isLid(version, *face.outline)) {
    part = face.outline;
    place = place - wayToTop(version, *version.find(document::shapeOfBody(version, part->id)));
    face = below(version, plane, *part, place);
    levels.push_back({part, place, face});
  }
  return levels;
}

/// Whether both lie on one face. Bodies without any below them stand on the same ground.
bool areLevel(const Version& version, const Matrix& plane, const Level& one, const Level& other) {
  const auto isStanding = [&](const Level& level) {
    const Node* const body = document::bodyOf(version, *level.part);
    return body && rises(version, plane, *body);
  };
  if (one.below == other.below && (one.below.outline || (isStanding(one) && isStanding(other))))
    return true;
  const auto isPlate = [&](const Node* each) {
    return each->path && geometry::hasClosedSubpath(*each->path) &&
           !document::bodyOf(version, *each) && mayLieOn(plane, version, *each);
  };
  const auto carries = [&](const Node& plate, const Level& level) {
    const bool isThere = endOn(version, plate, {rounded(level.place)}).isTied() ||
                         (version.isBehind(plate, *level.part) && surrounds(plate, level.place));
    return isThere && (!level.below.outline || version.isBehind(*level.below.outline, plate));
  };
  return std::ranges::any_of(drawnAt(version, one.place), [&](const Node* each) {
    return isPlate(each) && carries(*each, one) && carries(*each, other);
  });
}

/// The highest levels below both ends that lie on one face.
std::optional<std::pair<Level, Level>> commonLevels(const Version& version, const Matrix& plane,
                                                    std::span<const End> ends,
                                                    decltype(faceBelow)& below) {
  const std::vector<Level> ofFirst = levelsBelow(version, plane, ends.front(), below),
                           ofLast = levelsBelow(version, plane, ends.back(), below);
  for (const Level& from : ofFirst)
    for (const Level& to : ofLast)
      if (areLevel(version, plane, from, to)) return std::pair(from, to);
  return std::nullopt;
}

}  // namespace

double layOnFace(const Version& version, const Matrix& plane, std::span<End> ends) {
  End &first = ends.front(), &last = ends.back();
  auto levels = commonLevels(version, plane, ends, faceBelow);
  // From one to another that sticks out as far they are seen as far apart.
  const auto areSeenSo = [&] {
    return !levels || document::isSamePlace(levels->first.place - first.place,
                                            levels->second.place - last.place);
  };
  const auto isInAir = [&](const Level& level) {
    return !level.below.outline && carrierOf(version, plane, *level.part, level.place).outline;
  };
  if (!areSeenSo() && (isInAir(levels->first) || isInAir(levels->second)))
    levels = commonLevels(version, plane, ends, carrierOf);
  if (areSeenSo()) return 0;
  const auto lay = [&](End& end, RealPoint place) {
    const double aside = length(place - end.place);
    if (aside <= document::samePlace) return aside;
    const document::NodeId foot = document::shapeOfBody(version, end.object);
    const End there = endOn(version, *version.find(foot), {rounded(place)});
    // Below a head on its washer the head has no place of its own.
    end = there.isTied() ? there : End{rounded(place), foot};
    end.isFoot = true;
    return aside;
  };
  const double ofFirst = lay(first, levels->first.place);
  return std::max(ofFirst, lay(last, levels->second.place));
}

}  // namespace tools
