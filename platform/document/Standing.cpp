#include "document/Standing.h"

#include <algorithm>
#include <ranges>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/Shapes.h"

namespace document {

namespace {

using geometry::Path;

Path areaOf(const Node& outline) {
  Path area = *outline.path;
  area.transform(outline.transformation);
  return area;
}

/// What a line covers that is led along a way.
Path areaOf(RealPoint start, RealPoint end, RealPoint way) {
  Path area;
  area.moveTo(rounded(start));
  for (const RealPoint corner : {end, end + way, start + way}) area.lineTo(rounded(corner));
  area.close();
  return area;
}

Path areaAround(RealPoint place) {
  const Point there = rounded(place);
  return geometry::rectangle(Rect::between(there, there).grown(samePlace));
}

/// What a part covers of those below it. Others beside it share its outline.
Path footOf(const Version& version, const Node& part) {
  Path foot = part.path ? areaOf(part) : geometry::rectangle(version.box(part));
  foot.transform(Matrix::scaling(0.999, 0.999, version.box(part).centre()));
  return foot;
}

bool overlap(const Path& one, const Path& other) {
  return one.pointBox().touches(other.pointBox()) &&
         (geometry::isInFill(other, RealPoint(one.points.front())) ||
          geometry::isInFill(one, RealPoint(other.points.front())) ||
          !geometry::crossings(one, other).empty());
}

bool leadsOutOf(const Matrix& plane, RealPoint way) {
  const RealPoint flat = plane.inverted().mapVector(way);
  return std::min(std::abs(flat.x), std::abs(flat.y)) > 1e-3 * length(flat);
}

/// A body, beginning at that of its ends which is nearer to the viewer.
struct Body {
  const Node* end;
  /// From there to the other one.
  RealPoint depth;
};
Body bodyFrom(const Version& version, const Node& shape) {
  const Node& body = *bodyOf(version, shape);
  const Node* const lid = lidOf(version, body);
  return lid ? Body{lid, wayOf(effectOf(body)) * -1} : Body{&shape, wayOf(effectOf(body))};
}

/// Where the sides of an outline would meet, if the corner at the end of one is round.
RealPoint cornerAt(const Node& outline, RealPoint end) {
  const auto corner = roundCornerAt(outline, end);
  return corner ? corner->point.place : end;
}

bool surrounds(const Node& outline, RealPoint place) {
  return geometry::isInFill(*outline.path, outline.transformation.inverted().map(place));
}

/// Free lines don't tell their plane: they lie on any out of which bodies lead that stand there.
bool mayLieOn(const Matrix& plane, const Version& version, const Node& shape) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  auto own = planeUnder(shape, profile);
  if (!own) own = planeToldBy(shape, profile, EDrawingPlane::flat);
  return !own || isTurned(*own, plane);
}

}  // namespace

Standing::Standing(const Version& version, const Matrix& plane,
                   std::function<bool(const Node& shape)> carries)
    : version_(version), plane_(plane), carries_(std::move(carries)) {}

bool Standing::isPulledUp(const Node& shape) const {
  const Node* const body = bodyOf(version_, shape);
  return body && leadsOutOf(plane_, wayOf(effectOf(*body))) && mayLieOn(plane_, version_, shape);
}

const std::vector<Standing::Top>& Standing::topsOf(const Node& shape) {
  const auto [known, isNew] = tops_.try_emplace(shape.id);
  std::vector<Top>& tops = known->second;
  if (!isNew) return tops;
  const auto [end, depth] = bodyFrom(version_, shape);
  if (!end->path || depth == RealPoint()) return tops;
  if (isPulledUp(shape))
    tops.push_back(
        {{&shape, end == &shape ? std::nullopt : std::optional(depth * -1)}, areaOf(*end)});
  if (leadsOutOf(plane_, depth)) return tops;
  // It was drawn by its front: some sides of that have become faces on the plane.
  for (const geometry::Segment& side : sidesOf(*end)) {
    const bool isSeen = side.isLine && !leadsOutOf(plane_, side.end - side.start) &&
                        !surrounds(*end, side.at(0.5) + depth * 1e-3);
    if (isSeen)
      tops.push_back({{&shape, std::nullopt},
                      areaOf(cornerAt(*end, side.start), cornerAt(*end, side.end), depth)});
  }
  return tops;
}

Face Standing::find(const Path& area, const Node* part, bool isFoot) {
  const Node* const page =
      version_.pageOf(part ? *part : *version_.find(version_.data().activePage));
  if (!page) return {};
  const std::vector<const Node*> drawn = version_.drawn(*page, area.pointBox());
  // What was drawn later doesn't carry it.
  const auto end = std::ranges::partition_point(
      drawn, [&](const Node* each) { return !part || version_.isBehind(*each, *part); });
  Face found;
  Path footOfFound;
  const Node *last = nullptr, *holder = nullptr;
  for (const Node* const each : std::ranges::subrange(drawn.begin(), end) | std::views::reverse) {
    const Node* const body = bodyOf(version_, *each);
    if (!body || (found.body && (!isFoot || body == last))) continue;
    const Node& shape = *version_.find(controlsOf(*body).front());
    if (&shape == part || (carries_ && !carries_(shape))) continue;
    const std::vector<Top>& tops = topsOf(shape);
    // Standing before a body, nothing covers that with its foot.
    if (isFoot && !found.body && !tops.empty() && tops[0].face.height && each->path &&
        overlap(area, areaOf(*each)))
      holder = &shape;
    if (body == std::exchange(last, body)) continue;
    for (const auto& [face, covered] : tops) {
      // A board lies on the highest of those beside each other.
      if (found.body) {
        if (overlap(footOfFound, covered)) continue;
        const auto heights = heightsOf(found, face);
        if (!heights || length(heights->second) <= length(heights->first)) continue;
      }
      if (!overlap(area, covered)) continue;
      found = face;
      footOfFound = footOf(version_, shape);
    }
  }
  return holder && !found.body ? beside(*part, *holder) : found;
}

Face Standing::beside(const Node& part, const Node& holder) const {
  const Matrix flat = plane_.inverted();
  const geometry::Box own = boxIn(flat, version_, {part.id}),
                      its = boxIn(flat, version_, {holder.id});
  // What lies higher looks as if it stood farther away: so high that it lies right before the
  // other.
  const RealPoint up = wayToTop(version_, part), away = flat.mapVector(up);
  const double across = away.x < 0 ? its.right - own.left : own.right - its.left;
  const double along = away.y < 0 ? its.top - own.bottom : own.top - its.bottom;
  const double times = std::min(across / std::abs(away.x), along / std::abs(away.y));
  return {&holder, up * std::max(times, 0.0)};
}

Face Standing::below(const Node& part) {
  const Node& shape = *version_.find(shapeOfBody(version_, part.id));
  const auto known = below_.find(shape.id);
  if (known != below_.end()) return known->second;
  const bool isFoot = isPulledUp(shape);
  const Path area = isFoot ? footOf(version_, shape) : areaAround(version_.box(shape).centre());
  return below_[shape.id] = find(area, &shape, isFoot);
}

Face Standing::at(const Node& part, RealPoint place) {
  const Node* const body = bodyOf(version_, part);
  // What lies on another plane doesn't tell how high that is above this one.
  if (!body) return mayLieOn(plane_, version_, part) ? below(part) : Face{&part, std::nullopt};
  const Path there = areaAround(place);
  const Node& shape = *version_.find(controlsOf(*body).front());
  const Node& end = *bodyFrom(version_, shape).end;
  const bool isStanding = isPulledUp(shape);
  for (const auto& [face, covered] : topsOf(shape)) {
    // Without a fill the foot is seen through the top.
    const bool isThere = !isStanding ? overlap(there, covered)
                                     : &part == &end || runsThrough(end, place) ||
                                           hiddenPointAt(end, place, 1) != snapIndex::none;
    if (isThere) return face;
  }
  if (isStanding) return below(shape);
  const Face face = find(there, &shape, false);
  return face.body ? face : Face{&shape, std::nullopt};
}

Face Standing::at(RealPoint place) {
  return find(areaAround(place), nullptr, false);
}

std::optional<std::pair<RealPoint, RealPoint>> Standing::heightsOf(Face one, Face other) {
  RealPoint ofOne, ofOther;
  while (one.body != other.body) {
    // What was drawn before can't stand on the other.
    const bool isOne = one.body && (!other.body || version_.isBehind(*other.body, *one.body));
    Face& higher = isOne ? one : other;
    if (!higher.height) return std::nullopt;
    RealPoint& height = isOne ? ofOne : ofOther;
    height = height + *higher.height;
    higher = below(*higher.body);
  }
  // One may hang on the side of the body.
  if (one.height && other.height && *one.height != *other.height)
    return std::pair(ofOne + *one.height, ofOther + *other.height);
  return std::pair(ofOne, ofOther);
}

}  // namespace document
