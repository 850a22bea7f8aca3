#include "document/BuiltBody.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <utility>

#include "base/Directions.h"
#include "document/CoveredAreas.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Bounds.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"

namespace document {

namespace {

using geometry::Path;

/// Where an outline begins and ends above a place, from below.
std::vector<double> levelsAbove(RealPoint place, const std::vector<geometry::Segment>& sides,
                                RealPoint way) {
  std::vector<double> levels;
  for (const geometry::Segment& side : sides)
    for (const auto& there : crossingsWithLine(side, place, place + way)) levels.push_back(there.u);
  std::ranges::sort(levels);
  // At a node two sides end.
  const auto isSame = [](double one, double other) { return other - one <= samePlace; };
  levels.erase(std::ranges::unique(levels, isSame).begin(), levels.end());
  return levels;
}

bool leadsOutOf(const Matrix& plane, RealPoint way) {
  const RealPoint flat = plane.inverted().mapVector(way);
  return std::min(std::abs(flat.x), std::abs(flat.y)) > 1e-3 * length(flat);
}

/// Where the sides of an outline would meet, if the corner at the end of one is round.
RealPoint cornerAt(const Node& outline, RealPoint end) {
  const auto corner = roundCornerAt(outline, end);
  return corner ? corner->point.place : end;
}

double radiusOf(const Rim& rim, RealPoint way) {
  return length(rim.towards(way) - rim.middle);
}

/// Whether one of two things reaches as far as the other or farther at both ends.
bool areInLine(double low, double high, double lowOfOther, double highOfOther) {
  const double below = lowOfOther - low, above = high - highOfOther;
  return std::min(below, above) > -touching || std::max(below, above) < touching;
}

/// What was lifted off a slope juts out at the ridge, and doesn't reach the eaves.
bool hoversAbove(const Path& slope, const Path& sheet) {
  const RealPoint start(slope.points[0]), end(slope.points[1]), far(slope.points[2]);
  const RealPoint up = end - start, across = far - end;
  const Matrix lies{across.x, up.x, start.x, across.y, up.y, start.y};
  const geometry::Box box = geometry::exactBounds(sheet, lies.inverted());
  constexpr double aside = 0.02;
  const double atRidge = box.top - 1, atEaves = box.bottom;
  return std::min(atRidge, atEaves) > aside || std::max(atRidge, atEaves) < -aside;
}

/// Of a group that was extruded as a whole, the plate that reaches around all its members.
const Node& plateOf(const Version& version, const Node& end) {
  if (end.path) return end;
  const Node* plate = &end;
  const Rect around = version.box(end);
  version.forEachChild(end, [&](const Node& member) {
    const Node& own = plateOf(version, member);
    if (plate == &end && own.path && version.box(own) == around) plate = &own;
  });
  return *plate;
}

Path shifted(Path area, RealPoint way) {
  area.transform(Matrix::translation(way.x, way.y));
  return area;
}

}  // namespace

geometry::Box StandingGround::boxAround(const Path& area, double higher) const {
  const RealPoint up = out * higher;
  return geometry::exactBounds(area, then(Matrix::translation(up.x, up.y), plane.inverted()));
}

RealPoint middleOf(const geometry::Box& box) {
  return {std::midpoint(box.left, box.right), std::midpoint(box.bottom, box.top)};
}

double lengthOf(const geometry::Box& box) {
  return std::max(box.right - box.left, box.top - box.bottom);
}

BuiltBody::BuiltBody(const Version& version, const Node& shape, const StandingGround& ground)
    : ground_(ground), shape_(&shape), end_(&shape) {
  if (const Node* const group = bodyOf(version, shape)) {
    const Node* const lid = lidOf(version, *group);
    endsWithShape_ = !lid;
    end_ = lid ? lid : &plateOf(version, shape);
    depth_ = wayOf(effectOf(*group)) * (lid ? -1 : 1);
  }
  if (depth_ != RealPoint() && ground_.out != RealPoint() && end_->path) {
    if (!leadsOutOf(ground_.plane, depth_)) {
      buildFromFront(version);
    } else if (isAlong(depth_, ground_.out)) {
      buildFromFoot();
    }
  }
  if (blocks_.empty()) foot_ = areaAround(placeOn(version, shape));
}

void BuiltBody::buildFromFoot() {
  foot_ = shifted(areaOf(*end_), depth_);
  height_ = length(depth_) / length(ground_.out);
  blocks_ = {{foot_, 0, height_}};
  rim_ = rimAround(*end_);
}

void BuiltBody::buildFromFront(const Version& version) {
  const RealPoint right = ground_.plane.mapVector({1, 0}), up = ground_.plane.mapVector({0, 1});
  const RealPoint across = isAlong(depth_, right) ? up : right;
  const Matrix front{across.x, ground_.out.x, 0, across.y, ground_.out.y, 0};
  const geometry::Box box = boxIn(front.inverted(), version, {end_->id});
  const RealPoint lowest = way(box.bottom);
  front_ = then(front, Matrix::translation(lowest.x, lowest.y));
  height_ = box.top - box.bottom;
  rim_ = rimAround(*end_);
  foot_ = areaOf(front_->map(RealPoint{box.left, 0}), front_->map(RealPoint{box.right, 0}), depth_);
  // From one end of a level side to the next it is as high everywhere.
  const Matrix flat = front_->inverted();
  const std::vector<geometry::Segment> sides = sidesOf(*end_);
  std::vector<double> borders{box.left, box.right};
  for (const geometry::Segment& side : sides) {
    const RealPoint along = flat.mapVector(side.end - side.start);
    if (!side.isLine || std::abs(along.x) <= samePlace) continue;
    if (std::abs(along.y) > samePlace) {
      slopes_.push_back(side);
      continue;
    }
    for (const RealPoint end : {side.start, side.end})
      borders.push_back(flat.map(cornerAt(*end_, end)).x);
  }
  std::ranges::sort(borders);
  for (std::size_t i = 1; i < borders.size(); ++i) {
    const RealPoint left = front_->map(RealPoint{borders[i - 1], 0}),
                    right = front_->map(RealPoint{borders[i], 0});
    if (isSamePlace(left, right)) continue;
    const std::vector<double> levels = levelsAbove((left + right) * 0.5, sides, ground_.out);
    for (std::size_t k = 1; k < levels.size(); k += 2)
      blocks_.push_back({areaOf(left, right, depth_), levels[k - 1], levels[k]});
  }
  if (blocks_.empty()) blocks_ = {{foot_, 0, height_}};
}

double BuiltBody::levelAt(const Node& part, RealPoint place, bool isSeen) const {
  const Node& end = *end_;
  // Without a fill the other end is seen through it.
  const auto isOnEnd = [&](RealPoint there) {
    return runsThrough(end, there) ||
           hiddenPointAt(end, there, CutCorners::once) != snapIndex::none;
  };
  // Where a round body is seen to end, its shape holds places at both ends. In isometry those of a
  // disc as thick as its radius are seen at each other.
  const bool isHeldAtFarEnd = &part == shape_ && !endsWithShape();
  const bool isCovered = isSeen && &part == &end && isFilled(end) && surrounds(end, place);
  const bool isFar = !isCovered && isOnEnd(place - depth_) && (isHeldAtFarEnd || !isOnEnd(place));
  const bool isOnSide = !isFar && &part != &end && !isOnEnd(place);
  const double deep = isOnSide ? partBelow(end, depth_, place).value_or(1) : isFar;
  return front_ ? front_->inverted().map(place - depth_ * deep).y : height_ * (1 - deep);
}

std::optional<double> BuiltBody::levelOnSide(const Path& area, RealPoint across,
                                             RealPoint place) const {
  std::optional<double> level;
  const auto consider = [&](const Path& side, const Matrix& lies) {
    if (covers(side, area))
      level = std::max(level.value_or(-HUGE_VAL), lies.inverted().map(place).y);
  };
  if (front_ && isAlong(front_->mapVector({1, 0}), across)) consider(areaOf(*end_), *front_);
  for (const Block& block : blocks_)
    for (const geometry::SegmentPlace each : segmentsOf(block.foot)) {
      const geometry::Segment edge = each.segment();
      const RealPoint along = edge.end - edge.start;
      // Other sides are turned away from the viewer.
      const bool isSeen = geometry::isInFill(block.foot, edge.at(0.5) + way(touching));
      if (isSeen && edge.isLine && isAlong(along, across))
        consider(areaOf(edge.start, edge.end, way(block.high)),
                 {along.x, ground_.out.x, edge.start.x, along.y, ground_.out.y, edge.start.y});
    }
  return level;
}

bool BuiltBody::hidesMuch(const Block& own, const Block& other) const {
  const RealPoint centre = other.foot.pointBox().centre();
  Path inner = other.foot;
  inner.transform({0.5, 0, centre.x / 2, 0, 0.5, centre.y / 2});
  const std::vector<double> seen = passageOver(inner, own.foot, ground_.out);
  return !seen.empty() && seen.front() < own.high - other.low - touching &&
         seen.back() > own.low - other.high + touching;
}

std::vector<Slope> BuiltBody::seenSlopes() const {
  std::vector<Slope> slopes;
  for (const geometry::Segment& side : sidesOf(*end_)) {
    const RealPoint along = side.end - side.start;
    const bool isSlanting =
        side.isLine && leadsOutOf(ground_.plane, along) && !isAlong(along, ground_.out);
    // Other sides are turned away from the viewer.
    if (!isSlanting || surrounds(*end_, side.at(0.5) + unitOrRight(depth_) * touching)) continue;
    const auto levelOf = [&](RealPoint place) {
      return front_ ? front_->inverted().map(place).y : height_;
    };
    const RealPoint across = front_ ? depth_ : along,
                    up = front_ ? along * (1 / (levelOf(side.end) - levelOf(side.start)))
                                : depth_ * (-1 / height_),
                    foot = side.start - up * levelOf(side.start);
    slopes.push_back(
        {areaOf(side.start, side.end, depth_), {across.x, up.x, foot.x, across.y, up.y, foot.y}});
  }
  return slopes;
}

std::optional<Slope> BuiltBody::slopeUnder(const Node& sheet) const {
  if (blocks_.empty()) return std::nullopt;
  for (const Slope& slope : seenSlopes())
    if (slope.holds(sheet) && !hoversAbove(slope.area, areaOf(sheet))) return slope;
  // Others have level faces only.
  if (!slopes_.empty()) return std::nullopt;
  for (const Block& block : blocks_)
    if (const auto slope = slopeLeaningOn(shifted(block.foot, way(block.high)), block.high, sheet,
                                          ground_.plane, ground_.out))
      return slope;
  return std::nullopt;
}

std::optional<double> BuiltBody::levelOfHole(const BuiltBody& hole) const {
  // Where nothing has a fill, any other body may stand on it.
  const bool leadsIn =
      (hole.endsWithShape() && isFilled(*shape_)) || isSamePlace(hole.depth_, depth_);
  if (isFilled(*hole.shape_) || hole.blocks_.empty() || !leadsIn) return std::nullopt;
  const Path rim = areaOf(*hole.end_);
  if (hole.front_)
    return levelOnSide(rim, hole.front_->mapVector({1, 0}), hole.front_->map(RealPoint()));
  for (const Block& block : blocks_)
    if (holdsOnTop(block, rim)) return block.high - hole.height_;
  return std::nullopt;
}

std::optional<double> BuiltBody::levelInBore(const BuiltBody& part) const {
  // Shapes with measures have no bore.
  if (!part.rim_ || shape_->pathType != PathType::curve) return std::nullopt;
  for (const geometry::Segment& side : sidesOf(*end_)) {
    const auto bore = rimOf(side);
    const auto level = bore ? levelIn(*bore, part) : std::nullopt;
    if (level && !surrounds(*end_, bore->middle + (side.at(0.5) - bore->middle) * 0.99))
      return level;
  }
  return std::nullopt;
}

std::optional<double> BuiltBody::levelIn(const Rim& bore, const BuiltBody& part) const {
  const RealPoint out = ground_.out;
  if (!bore.hasMiddle || front_.has_value() != part.front_.has_value() ||
      radiusOf(*part.rim_, out) > radiusOf(bore, out) + samePlace)
    return std::nullopt;
  if (front_) {
    const bool isOnAxis =
        isAlong(part.depth_, depth_) &&
        std::abs(cross(part.rim_->middle - bore.middle, depth_)) <= touching * length(depth_);
    const double level = levelOfAxis(bore) - part.levelOfAxis(*part.rim_);
    return isOnAxis ? std::optional(level) : std::nullopt;
  }
  const RealPoint up = part.rim_->middle + part.depth_ - bore.middle - depth_;
  const double level = dot(up, out) / dot(out, out);
  const bool isWithin = level > -touching && level < height_ - touching;
  return isWithin && isSamePlace(up, way(level)) ? std::optional(level) : std::nullopt;
}

std::optional<double> BuiltBody::levelOnShaft(const BuiltBody& part) const {
  if (!rim_ || part.blocks_.empty()) return std::nullopt;
  const Matrix& plane = ground_.plane;
  const geometry::Box foot = ground_.boxAround(part.foot_);
  std::array size{foot.right - foot.left, foot.top - foot.bottom, part.height_};
  const std::size_t axis = !front_ ? 2 : isAlong(depth_, plane.mapVector({1, 0})) ? 0 : 1;
  const double reach = std::exchange(size[axis], HUGE_VAL) / 2;
  const double radius = length(face().inverted().mapVector(rim_->first));
  if (std::ranges::min(size) < 2 * radius - samePlace) return std::nullopt;

  const RealPoint along = rim_->middle + depth_ - plane.map(middleOf(foot)) - way(part.height_ / 2);
  const double share = dot(along, depth_) / dot(depth_, depth_);
  const double shaft = front_ ? length(plane.inverted().mapVector(depth_)) : height_,
               place = share * shaft;
  const double common = std::min(shaft, place + reach) - std::max(0.0, place - reach);
  if (common <= touching || !isSamePlace(along, depth_ * share)) return std::nullopt;
  return (front_ ? levelOfAxis(*rim_) : place) - part.height_ / 2;
}

std::optional<double> BuiltBody::levelOfAxis() const {
  return rim_ && front_ ? std::optional(levelOfAxis(*rim_)) : std::nullopt;
}

std::vector<RealPoint> BuiltBody::endsOfAxis() const {
  if (!rim_ || !front_) return {};
  return {rim_->middle, rim_->middle + depth_};
}

bool BuiltBody::continuesShaft(const BuiltBody& other) const {
  const std::vector<RealPoint> own = endsOfAxis(), its = other.endsOfAxis();
  return !own.empty() && !its.empty() && isAlong(depth_, other.depth_) &&
         (isSamePlace(own[0], its[1]) || isSamePlace(own[1], its[0]));
}

std::optional<BuiltBody::Wheel> BuiltBody::wheel() const {
  if (blocks_.empty()) return std::nullopt;
  const Matrix flat = face().inverted();
  const geometry::Box box = geometry::exactBounds(*end_->path, then(end_->transformation, flat));
  const double radius = (box.right - box.left + box.top - box.bottom) / 4;
  const RealPoint middle = middleOf(box);
  int outermost = 0;
  for (const geometry::Segment& side : sidesOf(*end_))
    for (const RealPoint place : {side.start, side.at(0.5)}) {
      const double reach = length(flat.map(place) - middle) / radius;
      if (reach > 1.06) return std::nullopt;
      outermost += reach > 0.94;
    }
  return outermost < 8 ? std::nullopt : std::optional(Wheel{face().map(middle), radius});
}

bool BuiltBody::meshesWith(const BuiltBody& other) const {
  if (!isAlong(depth_, other.depth_)) return false;
  const auto one = wheel(), two = one ? other.wheel() : std::nullopt;
  if (!two) return false;
  const RealPoint way = two->middle + other.depth_ - one->middle - depth_;
  // One stands on the other.
  const auto carries = [&](const Block& block) { return other.holdsOnTop(block, foot_); };
  if (isAlong(way, depth_) || std::ranges::any_of(other.blocks_, carries)) return false;
  const double overlap = one->radius + two->radius - length(face().inverted().mapVector(way));
  // So long are the teeth of the smallest ones.
  return overlap > 0 && overlap < 0.4 * std::min(one->radius, two->radius);
}

bool BuiltBody::holdsOnTop(const Block& block, const Path& area) const {
  return covers(shifted(block.foot, way(block.high)), area);
}

std::optional<BuiltBody::Touch> BuiltBody::touchOf(const BuiltBody& other, const Block& block,
                                                   const Block& own) const {
  if (const auto level = levelOnSlope(other)) return Touch{*level, true};
  if (!slopes_.empty())
    for (const Slope& slope : seenSlopes())
      if (const auto level = slope.levelOfFoot(other.foot_)) return Touch{*level, true};
  return touchOf(block, own);
}

std::optional<BuiltBody::Touch> BuiltBody::touchOf(const Block& other, const Block& own) const {
  const std::vector<double> passage = passageOver(other.foot, own.foot, ground_.out);
  const double top = own.high - other.low;
  const auto next = std::ranges::upper_bound(passage, top - touching);
  if (next == passage.begin() || passage.back() - passage.front() <= touching) return std::nullopt;
  const auto coversAt = [&](double level) {
    return overlap(shifted(own.foot, way(level)), other.foot);
  };
  // What stands in a housing has walls around it and nothing below.
  const bool isOnTop = next != passage.end() && coversAt((next[-1] + *next) / 2);
  // Of two walls that meet at the corner of a room the one behind may have been drawn later. Where
  // one would hide much of the other, it lies on the side.
  const bool isBehind =
      std::abs(passage.front()) <= touching && !hidesMuch(own, other) && !hidesMuch(other, own);
  const double above = isOnTop ? top : isBehind ? 0 : next[-1];
  if (above <= own.low - other.high + touching) return std::nullopt;
  return Touch{above, isOnTop, passage.front()};
}

std::vector<BuiltBody::Post> BuiltBody::asPostOf(const Block& other, const Block& own) const {
  const geometry::Box board = ground_.boxAround(other.foot), post = ground_.boxAround(own.foot);
  const double thick = other.high - other.low, high = own.high - own.low;
  const bool isPost = high > thick && 4 * lengthOf(post) < lengthOf(board);
  const bool isRail = high < thick && 4 * lengthOf(board) < lengthOf(post);
  // Other things only happen to be seen in line with each other.
  if (!isPost && !isRail) return {};
  const RealPoint up = ground_.plane.inverted().mapVector(ground_.out);
  std::vector<Post> posts{{(board.left - post.left) / up.x, Post::left},
                          {(board.left - post.right) / up.x, Post::left},
                          {(board.right - post.left) / up.x, Post::right},
                          {(board.right - post.right) / up.x, Post::right},
                          {(board.bottom - post.bottom) / up.y, Post::front},
                          {(board.bottom - post.top) / up.y, Post::front},
                          {(board.top - post.bottom) / up.y, Post::rear},
                          {(board.top - post.top) / up.y, Post::rear}};
  std::erase_if(
      posts, [&](const Post& each) { return meetingAt(each.level, other, own) != Meeting::touch; });
  return posts;
}

bool BuiltBody::clashesWith(const BuiltBody& other, double level) const {
  return std::ranges::any_of(blocks_, [&](const Block& own) {
    return std::ranges::any_of(other.blocks_, [&](const Block& its) {
      return meetingAt(level, its, own) == Meeting::clash;
    });
  });
}

BuiltBody::Meeting BuiltBody::meetingAt(double level, const Block& other, const Block& own) const {
  const double low = other.low + level, high = other.high + level;
  if (low > own.high - touching || high < own.low + touching) return Meeting::none;
  const geometry::Box area = ground_.boxAround(other.foot),
                      post = ground_.boxAround(own.foot, level);
  const double wide = std::min(area.right, post.right) - std::max(area.left, post.left),
               deep = std::min(area.top, post.top) - std::max(area.bottom, post.bottom);
  if (std::min(wide, deep) < touching)
    return std::min(wide, deep) > -touching && std::max(wide, deep) > touching ? Meeting::touch
                                                                               : Meeting::none;
  // One that leads through the other is longer at both ends, and nowhere wider. If it were as wide,
  // it would cut that in two.
  const std::array ends{std::pair(low - own.low, own.high - high),
                        std::pair(post.left - area.left, area.right - post.right),
                        std::pair(post.bottom - area.bottom, area.top - post.top)};
  const auto leadsThrough = [&](int sign) {
    return std::ranges::all_of(ends, [&](const std::pair<double, double>& each) {
      const auto [least, most] = std::minmax({each.first * sign, each.second * sign});
      return least > -touching && most > touching;
    });
  };
  return leadsThrough(1) || leadsThrough(-1) ? Meeting::touch : Meeting::clash;
}

std::optional<double> BuiltBody::levelOnSlope(const BuiltBody& other) const {
  if (!isAlong(other.depth_, depth_)) return std::nullopt;
  const double deep = length(other.depth_) / length(depth_);
  std::optional<double> highest;
  for (const geometry::Segment& side : other.slopes_)
    for (const geometry::Segment& slope : slopes_) {
      const RealPoint along = slope.end - slope.start;
      // Some slopes are seen from their edges.
      if (!isAlong(side.end - side.start, along) || isAlong(along, depth_)) continue;
      // How much nearer to the viewer the body begins, in parts of the depth of the other one.
      const double nearer = cross(slope.start - side.start, along) / cross(depth_, along);
      const RealPoint toSlope = depth_ * nearer;
      const auto placeOf = [&](RealPoint end) {
        return dot(end + toSlope - slope.start, along) / dot(along, along);
      };
      const auto [from, to] = std::minmax({placeOf(side.start), placeOf(side.end)});
      const bool isOver = from < 1 && to > 0 && nearer > -1 && nearer < deep;
      if (!isOver || !surrounds(*other.end_, side.at(0.5) + way(touching)) ||
          !surrounds(*end_, slope.at(0.5) - way(touching)))
        continue;
      const RealPoint foot = other.front_->map(RealPoint()) + toSlope;
      highest = std::max(highest.value_or(-HUGE_VAL), front_->inverted().map(foot).y);
    }
  return highest;
}

bool BuiltBody::isCarriedBy(const geometry::Box& other, bool isBeside) const {
  const geometry::Box own = ground_.boxAround(foot_);
  const bool isHeld =
      isBeside || other.contains(middleOf(own)) || (ground_.isFloor && !mayBeLiftedOff(other));
  return areInLine(own.left, own.right, other.left, other.right) +
             areInLine(own.bottom, own.top, other.bottom, other.top) + isHeld >
         1;
}

bool BuiltBody::mayBeLiftedOff(const geometry::Box& other) const {
  const geometry::Box own = ground_.boxAround(foot_);
  const RealPoint up = ground_.plane.inverted().mapVector(ground_.out);
  const double across = up.x < 0 ? own.left - other.left : own.right - other.right,
               along = up.y < 0 ? own.bottom - other.bottom : own.top - other.top;
  const geometry::Box below =
      ground_.boxAround(foot_, -std::max({0.0, across / up.x, along / up.y})).grown(-touching);
  return other.contains({below.left, below.bottom}) && other.contains({below.right, below.top});
}

}  // namespace document
