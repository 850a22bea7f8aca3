/*
 * Works out how high parts stand above a plane, from the order in which they were drawn and the
 * shapes of their bodies. standingOn() hands out a shared Standing for a version and ground; its
 * below() finds where a shape comes down and remembers that by id. The other questions, about
 * places, contact and differences in height, build on this answer. Finding it asks for the heights
 * of what lies behind, so calls nest from part to part; `stacked_` counts how deep, and
 * provisional entries in `below_` end circles.
 */
#include "document/Standing.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>
#include <utility>

#include "base/Directions.h"
#include "document/CoveredAreas.h"
#include "document/Descent.h"
#include "document/Discard.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/Stacking.h"
#include "document/TubeFrames.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

/// Nobody means to stack so many.
constexpr int highest = 1000;
/// In a longer row of things that touch each other the first ones are looked at first.
constexpr int longestRow = highest / 2;

/// Of a group that was extruded as a whole all lies as that does. What the top of it shows lies on
/// that.
const Node& extrudedWith(const Version& version, const Node& part) {
  // Climbs to the first node with an extrusion and takes that for the whole. If this is a body and
  // the part lies deeper in it than a direct child, the part stands for itself.
  const Node* inside = nullptr;
  for (const Node* each = &part; each; inside = each, each = version.parent(*each))
    if (effectFor(version, *each, PathType::extrude) != noNode)
      return isBody(*each) && inside && inside != &part ? part : *each;
  return shapeOfBody(version, part);
}

/// The last one that was asked comes first.
std::vector<std::shared_ptr<Standing>>& latest() {
  // Each thread has a list of its own, so a Standing, which changes its maps while it answers,
  // isn't shared between threads by way of this list.
  thread_local std::vector<std::shared_ptr<Standing>> latest;
  return latest;
}

}  // namespace

const Node* originalUnder(const Version& version, const Node& copy) {
  if (!copy.path || copy.path->isEmpty()) return nullptr;
  const auto depthOf = [&](const Node& shape) {
    const Node* const body = bodyOf(version, shape);
    return body ? wayOf(effectOf(*body)) : RealPoint();
  };
  const auto isSame = [&](const Node* other) {
    return other != &copy && other->path && other->transformation == copy.transformation &&
           (other->path == copy.path || *other->path == *copy.path) &&
           depthOf(*other) == depthOf(copy);
  };
  // An equal path with an equal transformation starts at the same point, so it is enough to look
  // around this one corner.
  const Point corner = copy.transformation.map(copy.path->points.front());
  const std::vector<const Node*> parts = partsBehind(version, copy, Rect::between(corner, corner));
  const auto found = std::ranges::find_if(parts, isSame);
  return found == parts.end() ? nullptr : *found;
}

RealPoint wayOutOf(const Matrix& plane, const CDrawingProfile& profile) {
  const auto [x, y, z] = profile.axes();
  // The signs of two cross products tell whether an axis points to the viewer or away. With x =
  // (1, 0), y = (0.5, -0.5) and z = (0, -1), cross(x, y) and cross(z, x) have opposite signs, so
  // the way out of the xz plane is y reversed: (-0.5, 0.5).
  const double toViewer = cross(x, y);
  if (isTurned(profile.matrixOf(EDrawingPlane::xy), plane)) return z;
  if (isTurned(profile.matrixOf(EDrawingPlane::xz), plane))
    return cross(z, x) * toViewer < 0 ? y * -1 : y;
  if (isTurned(profile.matrixOf(EDrawingPlane::zy), plane))
    return cross(y, z) * toViewer < 0 ? x * -1 : x;
  return {};
}

CDrawingProfile projectionOfPage(const CDrawingProfile& profile) {
  if (isFrontFlat(profile)) return profile;
  return CDrawingProfile({0, toAngle(90), profile.zAxis, 1, 1, 1, {}});
}

StandingGround standingGround(const Matrix& plane, const CDrawingProfile& profile, bool isWall) {
  return {plane, wayOutOf(plane, profile), isTurned(profile.matrixOf(EDrawingPlane::xz), plane),
          isWall || !isTurned(plane, {})};
}

std::shared_ptr<Standing> standingOn(const Version& version, const Matrix& plane, bool isWall) {
  const StandingGround ground = standingGround(plane, version.data().drawingProfile, isWall);
  // The floor, a wall and the measured plane, before a change and after it.
  constexpr std::size_t most = 4;
  auto& all = latest();
  auto known =
      std::ranges::find_if(all, [&](const auto& each) { return each->isFor(version, ground); });
  if (known == all.end()) {
    if (all.size() == most) {
      discardInBackground(std::move(all.back()));
      all.pop_back();
    }
    // Asks for the end again, since pop_back() has made the old end in `known` invalid.
    known = all.insert(all.end(), std::make_shared<Standing>(version, ground));
  }
  // Moves the one in use to the front and keeps the order of the others: from A, B, C, D with C in
  // use comes C, A, B, D. So the last one is the one that has waited longest.
  std::rotate(all.begin(), known, known + 1);
  return all.front();
}

// Empties the list of the calling thread only.
void forgetStandings() {
  discard(std::exchange(latest(), {}));
}

Standing::Standing(const Version& version, const StandingGround& ground)
    : version_(version.toKeep()), ground_(ground) {}

// Builds a body at the first question only. The reference stays valid while others are built,
// which callers need that hold two bodies at once.
const BuiltBody& Standing::built(const Node& shape) {
  return bodies_.try_emplace(shape.id, version_, shape, ground_).first->second;
}

// Doesn't work out where a body stands: false may also mean that nobody has asked for it yet.
bool Standing::isKnownToEndBelow(const Node& shape, double level) {
  const auto known = below_.find(shape.id);
  return known != below_.end() && known->second.level + built(shape).height() < level;
}

Height Standing::findBelow(const Node& part, const std::vector<const Node*>& whole) {
  // The descent gets this object to ask for the heights of other parts, so below() may be entered
  // again from here.
  const Descent descent(*this, version_, part, whole);
  if (!descent.alsoOn().empty()) alsoBelow_[part.id] = descent.alsoOn();
  const Height& found = descent.end();
  if (ground_.isFloor || found.carrier || !found.hanging) return found;
  return besideCarrier(part).value_or(found);
}

// Finds the height on this plane by way of the floor. findBelow() returns earlier if this ground
// is the floor itself, so the floor's own answers don't come through here.
std::optional<Height> Standing::besideCarrier(const Node& part) {
  const BuiltBody& own = built(part);
  const CDrawingProfile& profile = version_.data().drawingProfile;
  if (!floor_) floor_ = standingOn(version_, profile.matrixOf(EDrawingPlane::xz));
  const Height foot = floor_->below(part);
  if (!foot.carrier || foot.base == &part) return std::nullopt;
  const Node& carrier = *foot.carrier;
  const BuiltBody& other = built(carrier);
  const double top = floor_->below(carrier).level + floor_->built(carrier).height();
  // The part must stand right on the top of its carrier. With a carrier from 0 to 300 a foot at
  // 300 will do; one that meets the carrier further down tells nothing here.
  if (std::abs(foot.level - top) > touching) return std::nullopt;

  const RealPoint place = placeOn(version_, own.end()), below = placeOn(version_, other.end());
  // How much higher above the floor the end of the part lies than that of its carrier. With this
  // and the distance at which both are seen, rise() can tell how far apart they are on this plane.
  const double higher = floor_->at(own.end(), place).level - floor_->at(other.end(), below).level;
  const Height ground = at(other.end(), below);
  const double level = ground.level + rise(place - below, *floor_, higher);
  // So far the level is that of the part's end; without the end's own height above the foot it
  // becomes that of the foot.
  return Height{level - own.levelAt(own.end(), place), ground.hanging, &carrier, ground.base};
}

Height Standing::below(const Node& part) {
  const Node& shape = extrudedWith(version_, part);
  if (const auto known = below_.find(shape.id); known != below_.end()) return known->second;
  // Equality is meant: lookAtRowBehind() raises the count before it asks, so calls nested in it
  // don't start another look.
  if (stacked_ == longestRow) lookAtRowBehind(shape);
  // Gives up at this depth without remembering it, so that a later question from less deep may
  // still find the real height.
  if (stacked_ == highest) return {0, &shape};
  if (const Node* const original = originalUnder(version_, shape)) {
    ++stacked_;
    const Height foot = below(*original);
    --stacked_;
    return below_[shape.id] = foot;
  }
  // Others whose height is known already are reported to frameOf(), since the entries of all
  // members are written anew below.
  std::vector<const Node*> whole = frameOf(
      shape, version_, ground_.plane, [&](const Node& other) { return below_.contains(other.id); });
  if (whole.size() == 1) whole = shaftOf(shape);
  // Of a frame that is closed others may seem to lie on it.
  for (const Node* const each : whole) below_[each->id] = {.base = each};
  // By now each member has a provisional entry at level 0 with itself as base. A descent that
  // comes back to one of them gets this answer instead of going round without end.
  ++stacked_;
  std::vector<Height> feet;
  for (const Node* const each : whole) {
    const Height foot = findBelow(*each, whole);
    // What lies on one of them carries no other.
    feet.push_back(below_[each->id] = standsOn(foot, whole) ? Height{.base = each} : foot);
  }
  --stacked_;
  const auto axisOf = [&](std::size_t i) { return built(*whole[i]).levelOfAxis().value_or(0); };
  // Looks for the member whose axis comes to lie highest, as that one holds up the rest.
  // Differences within `touching` don't count, so the earlier one is kept.
  std::size_t carried = 0;
  for (std::size_t i = 1; i < whole.size(); ++i)
    if (feet[i].level + axisOf(i) > feet[carried].level + axisOf(carried) + touching) carried = i;
  // The others are raised until their axes are level with that one. With feet at 0 and 40 and axes
  // 10 and 15 above them, the axes lie at 10 and 55; so the first foot rises to 40 + 15 - 10 = 45
  // and gets the second member as its carrier. From `mostTubes` members on each keeps its own
  // foot.
  for (std::size_t i = 0; i < whole.size(); ++i)
    below_[whole[i]->id] = i == carried || whole.size() >= mostTubes
                               ? feet[i]
                               : Height{feet[carried].level + axisOf(carried) - axisOf(i),
                                        feet[carried].hanging, whole[carried], feet[carried].base};
  return below_[shape.id];
}

void Standing::lookAtRowBehind(const Node& last) {
  std::vector<const Node*> row{&last};
  std::unordered_set<const Node*> found{&last};
  // The row grows while it is walked through, so this also finds what lies behind the parts just
  // found. An index is needed, since push_back() may move the elements.
  for (std::size_t i = 0; i < row.size(); ++i)
    for (const Node* const each : partsBehind(version_, *row[i], boxWithBody(version_, *row[i])))
      if (bodyOf(version_, *each) && !below_.contains(each->id) && found.insert(each).second)
        row.push_back(each);
  row.erase(row.begin());
  // With the hindmost first each call of below() finds most of what it needs remembered, and the
  // calls nest less deeply.
  std::ranges::sort(
      row, [&](const Node* one, const Node* other) { return version_.isBehind(*one, *other); });
  ++stacked_;
  for (const Node* const each : row) (void)below(*each);
  --stacked_;
}

// Follows the carriers as far as they are remembered and asks for nothing new, so it can be used
// while the whole is still being worked out.
bool Standing::standsOn(const Height& foot, const std::vector<const Node*>& whole) const {
  const Node* carrier = foot.carrier;
  while (carrier) {
    const Node& shape = extrudedWith(version_, *carrier);
    if (std::ranges::find(whole, &shape) != whole.end()) return true;
    const auto known = below_.find(shape.id);
    carrier = known == below_.end() ? nullptr : known->second.carrier;
  }
  return false;
}

std::vector<const Node*> Standing::shaftOf(const Node& piece) {
  std::vector<const Node*> pieces{&piece};
  const Node* const page = version_.pageShowing(piece);
  if (!page) return pieces;
  // Each piece found adds the ends of its own axis to the search. Pieces that are in `below_`
  // already stay out, since below() would overwrite their heights.
  for (std::size_t i = 0; i < pieces.size(); ++i)
    for (const RealPoint end : built(*pieces[i]).endsOfAxis())
      for (const Node* const each : drawnAt(version_, *page, end)) {
        if (!bodyOf(version_, *each)) continue;
        const Node& shape = shapeOfBody(version_, *each);
        if (std::ranges::find(pieces, &shape) == pieces.end() && !below_.contains(shape.id) &&
            built(shape).continuesShaft(built(*pieces[i])))
          pieces.push_back(&shape);
      }
  std::ranges::sort(
      pieces, [&](const Node* one, const Node* other) { return version_.isBehind(*one, *other); });
  return pieces;
}

Height Standing::on(const Node& body, double above) {
  const Height foot = below(body);
  return {foot.level + above, foot.hanging, &body, foot.base};
}

bool Standing::isOn(const Node& part, const Node& other) {
  std::vector<const Node*> parts{&part};
  std::unordered_set<const Node*> known;
  // Both tests a carrier and queues it, each one once, so carriers shared by several parts are
  // followed a single time.
  const auto isOther = [&](const Node* carrier) {
    if (known.insert(carrier).second) parts.push_back(carrier);
    return carrier == &other;
  };
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const Node& shape = extrudedWith(version_, *parts[i]);
    const Height foot = below(shape);
    // A part that is its own base is not surely carried by anything, so the search doesn't go on
    // from it.
    if (foot.base == &shape) continue;
    if ((foot.carrier && isOther(foot.carrier)) ||
        std::ranges::any_of(alsoBelow_[shape.id], isOther))
      return true;
  }
  return false;
}

bool Standing::areBeside(const Node& part, const Node& other) {
  const Height low = below(part), high = below(other);
  // Others only come down to something because they touch that.
  const auto isKnown = [](const Height& foot, const Node& shape) {
    return !foot.carrier || foot.base != &shape;
  };
  if (!isKnown(low, part) || !isKnown(high, other)) return false;
  const double higher = high.level - low.level;
  const auto touch = [&](const BuiltBody::Block& own, const BuiltBody::Block& its) {
    // Heights count from each body's own foot, so `higher` brings the other's onto those of this
    // one. With blocks from 0 to 100 and from 50 to 80 and `higher` = 10, the second reaches from
    // 60 to 90, and the two overlap.
    if (own.low >= its.high + higher + touching || its.low + higher >= own.high + touching)
      return false;
    const std::vector<double> passage = passageOver(its.foot, own.foot, ground_.out);
    return !passage.empty() && higher > passage.front() - touching &&
           higher < passage.back() + touching;
  };
  return std::ranges::any_of(built(part).blocks(), [&](const BuiltBody::Block& own) {
    return std::ranges::any_of(built(other).blocks(),
                               [&](const BuiltBody::Block& its) { return touch(own, its); });
  });
}

bool Standing::areStacked(const Node& part, const Node& other) {
  const Node &shape = shapeOfBody(version_, part), &next = shapeOfBody(version_, other);
  return isOn(shape, next) || isOn(next, shape) || areBeside(shape, next);
}

bool Standing::mayHoverAbove(const Node& part, const Node& other) const {
  const Rect box = boxWithBody(version_, part), below = boxWithBody(version_, other);
  const RealPoint way = box.centre() - below.centre(), up = ground_.out;
  // The smaller part may lie off the middle by half of what the lower one is wider: above a width
  // of 100 one of 40 has 30 to either side. If it is wider than the lower one, only `sameHeight`
  // is left.
  const double aside = std::abs(cross(way, unitOrRight(up))),
               room = std::max(0.0, (double(below.width()) - double(box.width())) / 2);
  return version_.isBehind(other, part) && dot(way, up) > 0 && aside <= room + sameHeight &&
         !areAsLarge(box, below);
}

std::optional<double> Standing::rise(const Node& part, RealPoint place, const Node& other,
                                     RealPoint there) {
  const Height low = at(part, place), high = at(other, there);
  // Levels can only be compared if both places have a base and these are the same, or the parts or
  // their bases touch. Otherwise the difference would rest on a guess.
  if (!low.base || !high.base ||
      (low.base != high.base && !areStacked(part, other) && !areBeside(*low.base, *high.base)))
    return std::nullopt;
  return high.level - low.level;
}

std::optional<double> Standing::riseOnGround(const Node& part, RealPoint place, const Node& other,
                                             RealPoint there) {
  const auto known = rise(part, place, other, there);
  if (known || !ground_.isFloor) return known;
  const Height low = at(part, place), high = at(other, there);
  // The line between the two places tells which of the parts is the upper one, and only that one
  // is asked whether it hovers.
  const bool leadsUp = dot(there - place, ground_.out) > 0;
  const bool mayHover = leadsUp ? mayHoverAbove(other, part) : mayHoverAbove(part, other);
  return low.hanging || high.hanging || mayHover ? std::nullopt
                                                 : std::optional(high.level - low.level);
}

// Takes away what the height above the other plane adds, then measures along the way out of this
// one; the cross product drops any shift along `across`. With across = (1, 0), ways out (0, -1)
// here and (0.5, 0.5) there, seen = (3, -4) and higher = 2, what is left is (2, -5), and the
// result is 5.
double Standing::rise(RealPoint seen, const Standing& other, double higher) const {
  const RealPoint right = ground_.plane.mapVector({1, 0}), up = ground_.plane.mapVector({0, 1}),
                  across = isAlong(right, other.ground_.out) ? up : right;
  return cross(across, seen - other.way(higher)) / cross(across, ground_.out);
}

Height Standing::of(const Node& part) {
  const Node& shape = extrudedWith(version_, part);
  Height height = below(shape);
  const BuiltBody& body = built(shape);
  // Such a body ends at its outline, so the outline lies a whole height above the foot.
  if (body.endsWithShape() && !body.hasFront()) height.level += body.height();
  return height;
}

double Standing::levelOf(const Height& height) {
  Height lowest = height;
  while (lowest.carrier) lowest = below(*lowest.carrier);
  // Goes down to the lowest carrier, and if something hangs there, takes off how high its outline
  // lies above its foot. With 50 for that, a level of 50 becomes 0 and one of 80 becomes 30.
  const Node* const hanging = lowest.hanging;
  return height.level - (hanging ? of(*hanging).level - below(*hanging).level : 0);
}

std::optional<Height> Standing::onFace(const Node& part, RealPoint place) {
  const std::vector<Matrix> planes = likelyFacesUnder(part, version_.data().drawingProfile);
  if (!part.path || planes.empty()) return std::nullopt;
  const geometry::Path area = areaOf(part);
  // The nearest body behind the part comes first, so the first face that holds it decides.
  for (const Node* const shape : partsBehind(version_, part, version_.box(part))) {
    if (!bodyOf(version_, *shape)) continue;
    const BuiltBody& body = built(*shape);
    for (const Matrix& plane : planes) {
      if (isTurned(plane, ground_.plane)) {
        for (const BuiltBody::Block& block : body.blocks())
          if (body.holdsOnTop(block, area)) return on(*shape, block.high);
        continue;
      }
      const RealPoint right = plane.mapVector({1, 0}), up = plane.mapVector({0, 1});
      if (const auto level =
              body.levelOnSide(area, isAlong(right, ground_.out) ? up : right, place))
        return on(*shape, *level);
    }
  }
  return std::nullopt;
}

std::optional<Standing::SlopeOfBody> Standing::findSlope(const Node& sheet) {
  for (const Node* const each : partsBehind(version_, sheet, version_.box(sheet))) {
    if (!bodyOf(version_, *each)) {
      // Panels lie on the roof that leans on its walls.
      if (!each->path || !geometry::hasClosedSubpath(*each->path)) continue;
      // This may lead back to findSlope() for the panel, so a sheet can lie on a sheet that lies
      // on a body.
      const auto& found = slopeUnder(*each);
      if (found && found->slope.holds(sheet)) return found;
    } else if (const auto slope = built(*each).slopeUnder(sheet)) {
      return SlopeOfBody{*slope, on(*each, 0)};
    }
  }
  return std::nullopt;
}

const std::optional<Standing::SlopeOfBody>& Standing::slopeUnder(const Node& sheet) {
  // The empty entry is made before the search, so a question about the same sheet from within it
  // ends at once. The reference survives further entries.
  const auto [known, isNew] = slopes_.try_emplace(sheet.id);
  std::optional<SlopeOfBody>& slope = known->second;
  const bool mayLieThere = isNew && sheet.path && !bodyAround(version_, sheet) &&
                           runsTwoWays(sheet) && !ownPlaneOf(sheet, version_.data().drawingProfile);
  if (mayLieThere && stacked_ < highest) {
    ++stacked_;
    slope = findSlope(sheet);
    --stacked_;
  }
  return slope;
}

// For parts outside a body the cases go from the surest to the least sure: a slope, this plane
// itself, a face of a body, and at last a plane on which the part merely may lie.
Height Standing::at(const Node& part, RealPoint place, bool isSeen) {
  const Node* const group = bodyOf(version_, part);
  const Node* const around = version_.parent(part);
  // A bore lies as high as the plate with which it was extruded.
  if (!group && around && !isStructural(around->treeNodeType) && !bodyAround(version_, *around) &&
      bodyOf(version_, *around) && built(*around).endsWithShape())
    return of(part);
  if (!group) {
    if (const auto& under = slopeUnder(part)) return under->at(under->levelAt(place));
    const CDrawingProfile& profile = version_.data().drawingProfile;
    if (surelyLiesOn(ground_.plane, part, profile)) return below(part);
    if (const auto face = onFace(part, place)) return *face;
    if (!mayLieOn(ground_.plane, part, profile)) return {0, &part};
    // Free lines may lead up from there.
    Height height = below(part);
    // Without a base rise() returns nothing for this part, though its level can still be used.
    height.base = nullptr;
    return height;
  }
  const Node& shape = *version_.find(controlsOf(*group).front());
  const BuiltBody& body = built(shape);
  if (body.blocks().empty()) return {0, &shape};
  Height height = below(shape);
  // below() gives the foot of the body; what the place adds is its height within the body.
  height.level += body.levelAt(part, place, isSeen);
  return height;
}

Height Standing::at(RealPoint place) {
  const Node* const part = seenAt(place);
  return part ? at(*part, place, true) : Height();
}

const Node* Standing::seenAt(RealPoint place) const {
  const Node* const page = version_.find(version_.data().activePage);
  const auto drawn = drawnAt(version_, *page, place);
  const auto isSeen = [&](const Node* each) {
    return each->path && bodyOf(version_, *each) &&
           (runsThrough(*each, place) || surrounds(*each, place));
  };
  // The list begins with the hindmost, so the search runs from its end to find what the viewer
  // sees.
  const auto found = std::ranges::find_if(drawn | std::views::reverse, isSeen);
  return found == drawn.rend() ? nullptr : *found;
}

}  // namespace document
