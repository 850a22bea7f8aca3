#include "document/Standing.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "base/Directions.h"
#include "document/CoveredAreas.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

using geometry::Path;

/// Out of a plane of the drawing, to the viewer. None for others.
RealPoint wayOutOf(const Matrix& plane, const CDrawingProfile& profile) {
  const auto [x, y, z] = profile.axes();
  const double toViewer = cross(x, y);
  if (isTurned(profile.matrixOf(EDrawingPlane::xy), plane)) return z;
  if (isTurned(profile.matrixOf(EDrawingPlane::xz), plane))
    return cross(z, x) * toViewer < 0 ? y * -1 : y;
  if (isTurned(profile.matrixOf(EDrawingPlane::zy), plane))
    return cross(y, z) * toViewer < 0 ? x * -1 : x;
  return {};
}

/// Of a group that was extruded as a whole all lies as that does.
const Node& extrudedWith(const Version& version, const Node& part) {
  for (const Node* each = &part; each; each = version.parent(*each))
    if (effectFor(version, *each, PathType::extrude) != noNode) return *each;
  return *version.find(shapeOfBody(version, part.id));
}

/// All that was drawn there before a part, the last one first. Of bodies the shapes.
std::vector<const Node*> partsBehind(const Version& version, const Node& part, const Rect& around) {
  std::vector<const Node*> parts;
  const Node* const page = version.pageOf(part);
  if (!page) return parts;
  const std::vector<const Node*> drawn = version.drawn(*page, around);
  const auto end = std::ranges::partition_point(
      drawn, [&](const Node* each) { return version.isBehind(*each, part); });
  const Node* last = nullptr;
  for (const Node* const each : std::ranges::subrange(drawn.begin(), end) | std::views::reverse) {
    const Node* const group = bodyOf(version, *each);
    if (group && group == std::exchange(last, group)) continue;
    parts.push_back(group ? version.find(controlsOf(*group).front()) : each);
  }
  return parts;
}

/// Of free lines only those do that lead around along its axes, as an L-shaped floor.
bool surelyLiesOn(const Matrix& plane, const Version& version, const Node& shape) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  if (ownPlaneOf(shape, profile)) return planeUnder(shape, profile) == plane;
  const RealPoint right = plane.mapVector({1, 0}), up = plane.mapVector({0, 1});
  return shape.path && geometry::hasClosedSubpath(*shape.path) &&
         std::ranges::all_of(sidesOf(shape), [&](const geometry::Segment& side) {
           const RealPoint way = side.end - side.start;
           return side.isLine && (isAlong(way, right) || isAlong(way, up));
         });
}

/// Models have more lines than anybody draws, and these don't lie as high as each other.
constexpr std::size_t mostTubes = 100;

/// Where lines begin, bend or end.
std::vector<RealPoint> endsOf(const Node& lines) {
  std::vector<RealPoint> ends;
  for (const geometry::Segment& side : sidesOf(lines)) {
    ends.push_back(side.start);
    ends.push_back(side.end);
  }
  return ends;
}

bool endsOn(const Version& version, const Node& face, const Node& lines) {
  const Rect& around = version.box(face);
  return face.path && std::ranges::any_of(endsOf(lines), [&](RealPoint end) {
           return around.contains(rounded(end)) && surrounds(face, end);
         });
}

}  // namespace

Standing::Standing(const Version& version, const Matrix& plane)
    : version_(version), ground_{plane, wayOutOf(plane, version.data().drawingProfile)} {}

const BuiltBody& Standing::built(const Node& shape) {
  return bodies_.try_emplace(shape.id, version_, shape, ground_).first->second;
}

bool Standing::isOnSheet(const Node& sheet, const Path& foot) const {
  return sheet.path && geometry::hasClosedSubpath(*sheet.path) &&
         version_.box(sheet).grown(touching).contains(foot.pointBox()) &&
         mayLieOn(ground_.plane, sheet, version_.data().drawingProfile) &&
         covers(areaOf(sheet), foot);
}

bool Standing::isTopOfBox(const Node& sheet) const {
  const auto leadsDown = [&](const Node* side) {
    if (!side->path || bodyOf(version_, *side) ||
        mayLieOn(ground_.plane, *side, version_.data().drawingProfile))
      return false;
    const RealPoint middle = version_.box(*side).centre();
    return std::ranges::any_of(sidesOf(*side), [&](const geometry::Segment& edge) {
      const RealPoint along = edge.end - edge.start;
      return cross(along, middle - edge.start) / cross(along, ground_.out) < -touching &&
             runsThrough(sheet, edge.start) && runsThrough(sheet, edge.at(0.5)) &&
             runsThrough(sheet, edge.end);
    });
  };
  return !bodyOf(version_, sheet) &&
         std::ranges::any_of(version_.drawn(*version_.pageOf(sheet), version_.box(sheet)),
                             leadsDown);
}

Height Standing::findBelow(const Node& part) {
  const BuiltBody& own = built(part);
  const bool wasDrawnByFoot = own.blocks().empty() || (!own.hasFront() && !own.endsWithShape());
  const bool isFloor =
      isTurned(version_.data().drawingProfile.matrixOf(EDrawingPlane::xz), ground_.plane);
  const std::vector<BuiltBody::Block> blocks =
      own.blocks().empty() ? std::vector{BuiltBody::Block{own.foot()}} : own.blocks();
  // Without a fill nobody sees whether it was drawn last: it lies on what was pulled up only if
  // that holds all of it.
  const bool isOutline = own.blocks().empty() && part.path && !isFilled(part) &&
                         geometry::hasClosedSubpath(*part.path);
  const bool isOfFrame = isTube(part);
  Height found{.base = &part};
  // Nobody draws walls: only what was pulled out of one is known to lie there.
  if (!wasDrawnByFoot && !isFloor) found.hanging = &part;
  if (ground_.out == RealPoint()) return found;
  Rect around = own.foot().pointBox();
  const RealPoint up = way(own.height());
  around.include(Matrix::translation(up.x, up.y).mapBox(around));
  if (isOfFrame) around.include(version_.box(part));
  double highest = 0;
  for (const Node* const each : partsBehind(version_, part, around)) {
    const Node& shape = *each;
    if (!bodyOf(version_, shape)) {
      if (found.level > 0 || found.hanging || !isOnSheet(shape, own.foot())) continue;
      const Height same = below(shape);
      const bool isRaised = same.level > 0;
      if (isRaised && !isFilled(shape)) continue;
      // All that stands on one floor, or on zones of it, is known to do so.
      const bool isGround = isFloor && surelyLiesOn(ground_.plane, version_, shape);
      if (isGround && found.base == &part && !isTopOfBox(part)) found.base = same.base;
      // What lies on a body is as high as that, also where the sheet juts out.
      if (isRaised) return {same.level, same.hanging, same.carrier, found.base};
      continue;
    }
    if (&shape == &part) continue;
    const BuiltBody& other = built(shape);
    // Nothing stands on the edge of a sheet that was made from a line.
    if (shape.path && !geometry::hasClosedSubpath(*shape.path)) continue;
    const auto inHole = other.levelOfHole(own);
    if (const auto level = inHole ? inHole : other.levelInBore(own)) {
      const Height ground = below(shape);
      return {ground.level + *level, ground.hanging, &shape, ground.base};
    }
    if (isOfFrame && !other.hasFront() && endsOn(version_, other.end(), part)) {
      const Height ground = below(shape);
      const double level = ground.level + other.height();
      if (level > highest) found = {highest = level, ground.hanging, &shape, &part};
      continue;
    }
    const auto known = below_.find(shape.id);
    if (known != below_.end() && known->second.level + other.height() < highest - touching)
      continue;
    if (other.blocks().empty() && other.end().path && found.level == 0) {
      const std::vector<double> passage = passageOver(own.foot(), areaOf(other.end()), ground_.out);
      if (!passage.empty() && passage.front() < 0 && passage.back() > 0) found.hanging = &shape;
    }
    const auto onSlope = other.levelOnSlope(own);
    for (const BuiltBody::Block& block : blocks) {
      for (const BuiltBody::Block& under : other.blocks()) {
        const auto touch = onSlope ? BuiltBody::Touch{*onSlope, true} : other.touchOf(block, under);
        if (!touch || (isOutline && !other.hasFront() && !other.holdsOnTop(under, areaOf(part))))
          continue;
        const Height ground = below(shape);
        // Nothing stands on a hole, whichever side of its plate that is in.
        const bool isHole = !isFilled(shape) && other.endsWithShape() && ground.carrier;
        if (isHole && isFilled(*ground.carrier)) continue;
        const auto [above, isOnTop] = *touch;
        const double level = ground.level + above;
        if (level <= highest - touching) continue;
        // What lies on several things at once is carried by the surest: a worktop by its cupboards,
        // and not by their doors. The next one in its row a cupboard only touches.
        const bool isSure = other.carries(own, under, above);
        const int doubts = !isOnTop ? 2 : isSure && !ground.hanging ? 0 : 1;
        const bool isCarriedSurely = found.carrier && found.level == highest;
        if (doubts == 0 && isCarriedSurely && level <= highest + touching) {
          alsoBelow_[part.id].push_back(&shape);
          continue;
        }
        const double reached = level - doubts * touching;
        if (reached <= highest) continue;
        highest = reached;
        alsoBelow_.erase(part.id);
        // Who draws a foot before the side of another body hangs it there above the floor. Others
        // may only be seen before that since what carried them has gone, or as they stand beside
        // it; and boards with gaps only seem to lie before each other on a wall.
        const bool isKnown =
            isFloor ? isOnTop || wasDrawnByFoot : isOnTop && (wasDrawnByFoot || isSure);
        found = {level, isKnown ? ground.hanging : &part, &shape, isSure ? ground.base : &part};
      }
    }
  }
  if (isFloor || found.carrier || wasDrawnByFoot) return found;
  return besideCarrier(part).value_or(found);
}

std::optional<Height> Standing::besideCarrier(const Node& part) {
  const BuiltBody& own = built(part);
  const CDrawingProfile& profile = version_.data().drawingProfile;
  if (!floor_) floor_ = std::make_unique<Standing>(version_, profile.matrixOf(EDrawingPlane::xz));
  const Height foot = floor_->below(part);
  if (!foot.carrier || foot.base == &part) return std::nullopt;
  const Node& carrier = *foot.carrier;
  const BuiltBody& other = built(carrier);
  const double top = floor_->below(carrier).level + floor_->built(carrier).height();
  if (other.blocks().empty() || std::abs(foot.level - top) > touching) return std::nullopt;

  const RealPoint place = placeOn(version_, own.end()), below = placeOn(version_, other.end());
  const double higher = floor_->at(own.end(), place).level - floor_->at(other.end(), below).level;
  const auto [x, y, z] = profile.axes();
  const RealPoint across = isAlong(ground_.out, x) ? z : x,
                  way = place - below - floor_->way(higher);
  const Height ground = at(other.end(), below);
  const double level = ground.level + cross(across, way) / cross(across, ground_.out);
  return Height{level - own.levelAt(own.end(), place), ground.hanging, &carrier, ground.base};
}

bool Standing::isTube(const Node& part) const {
  const CDrawingProfile& profile = version_.data().drawingProfile;
  const bool isFloor = isTurned(profile.matrixOf(EDrawingPlane::xz), ground_.plane);
  // Maps and traced pictures have more nodes than anybody draws.
  constexpr std::size_t mostPoints = 1000;
  return !isFloor && part.path && part.path->points.size() < mostPoints &&
         !bodyOf(version_, part) && !ownPlaneOf(part, profile) &&
         !surelyLiesOn(ground_.plane, version_, part) && !isPartOfDimension(version_, part);
}

std::vector<const Node*> Standing::frameOf(const Node& part) const {
  std::vector<const Node*> tubes{&part};
  if (!isTube(part)) return tubes;
  for (std::size_t i = 0; i < tubes.size() && tubes.size() < mostTubes; ++i)
    for (const RealPoint end : endsOf(*tubes[i])) {
      const Point there = rounded(end);
      const auto meets = [&](const Node* other) {
        return isTube(*other) && !below_.contains(other->id) &&
               std::ranges::find(tubes, other) == tubes.end() &&
               std::ranges::any_of(endsOf(*other),
                                   [&](RealPoint its) { return isSamePlace(its, end); });
      };
      std::ranges::copy_if(
          version_.drawn(*version_.pageOf(part), Rect::between(there, there).grown(samePlace)),
          std::back_inserter(tubes), meets);
    }
  return tubes;
}

Height Standing::below(const Node& part) {
  const Node& shape = extrudedWith(version_, part);
  if (const auto known = below_.find(shape.id); known != below_.end()) return known->second;
  // Nobody means to stack so many.
  constexpr int highest = 1000;
  if (stacked_ == highest) return {0, &shape};
  const std::vector<const Node*> frame = frameOf(shape);
  // Of a frame that is closed others may seem to lie on it.
  for (const Node* const tube : frame) below_[tube->id] = {.base = tube};
  ++stacked_;
  std::vector<Height> heights;
  for (const Node* const tube : frame) heights.push_back(findBelow(*tube));
  --stacked_;
  const Height ofFrame = std::ranges::max(heights, {}, &Height::level);
  for (std::size_t i = 0; i < frame.size(); ++i)
    below_[frame[i]->id] = frame.size() < mostTubes ? ofFrame : heights[i];
  return below_[shape.id];
}

bool Standing::isOn(const Node& part, const Node& other) {
  std::vector<const Node*> parts{&part};
  std::unordered_set<const Node*> known;
  const auto isOther = [&](const Node* carrier) {
    if (known.insert(carrier).second) parts.push_back(carrier);
    return carrier == &other;
  };
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const Node& shape = extrudedWith(version_, *parts[i]);
    const Height foot = below(shape);
    if (!foot.carrier || foot.base == &shape) continue;
    if (isOther(foot.carrier) || std::ranges::any_of(alsoBelow_[shape.id], isOther)) return true;
  }
  return false;
}

Height Standing::of(const Node& part) {
  const Node& shape = extrudedWith(version_, part);
  Height height = below(shape);
  const BuiltBody& body = built(shape);
  if (body.endsWithShape() && !body.hasFront()) height.level += body.height();
  return height;
}

Height Standing::onSide(const Node& part, RealPoint place) {
  const Matrix plane = *ownPlaneOf(part, version_.data().drawingProfile);
  const RealPoint right = plane.mapVector({1, 0}), up = plane.mapVector({0, 1});
  for (const Node* const shape : partsBehind(version_, part, version_.box(part))) {
    if (!part.path || !bodyOf(version_, *shape)) continue;
    const auto level =
        built(*shape).levelOnSide(areaOf(part), isAlong(right, ground_.out) ? up : right, place);
    if (!level) continue;
    const Height ground = below(*shape);
    return {ground.level + *level, ground.hanging, shape, ground.base};
  }
  return {0, &part};
}

Height Standing::at(const Node& part, RealPoint place) {
  const Node* const group = bodyOf(version_, part);
  if (!group) {
    if (!mayLieOn(ground_.plane, part, version_.data().drawingProfile)) return onSide(part, place);
    Height height = below(part);
    // Free lines may lead up from there.
    if (!surelyLiesOn(ground_.plane, version_, part)) height.base = nullptr;
    return height;
  }
  const Node& shape = *version_.find(controlsOf(*group).front());
  const BuiltBody& body = built(shape);
  if (body.blocks().empty()) return {0, &shape};
  Height height = below(shape);
  height.level += body.levelAt(part, place);
  return height;
}

Height Standing::at(RealPoint place) {
  const Node* const part = seenAt(place);
  return part ? at(*part, place) : Height();
}

const Node* Standing::seenAt(RealPoint place) const {
  const Node* const page = version_.find(version_.data().activePage);
  const Point there = rounded(place);
  const auto drawn = version_.drawn(*page, Rect::between(there, there).grown(samePlace));
  const auto isSeen = [&](const Node* each) {
    return each->path && bodyOf(version_, *each) &&
           (runsThrough(*each, place) || surrounds(*each, place));
  };
  const auto found = std::ranges::find_if(drawn | std::views::reverse, isSeen);
  return found == drawn.rend() ? nullptr : *found;
}

}  // namespace document
