#include "document/Standing.h"

#include <algorithm>
#include <ranges>

#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/PointSharing.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Bounds.h"
#include "geometry/Crossings.h"
#include "geometry/Hits.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

using geometry::Path;

/// Nearer than this, parts touch, and things are as high as each other.
constexpr double touching = 2 * samePlace;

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

/// Where on a way, in parts of it, an area that is led along begins or ends to cover a foot.
std::vector<double> passageOver(const Path& foot, const Path& area, RealPoint way) {
  std::vector<double> passage;
  const auto include = [&](const Path& outline, const Path& other, RealPoint along) {
    for (const geometry::SegmentPlace side : segmentsOf(outline))
      // Those around a curve are near enough: what is round touches others at its ends.
      for (const Point corner : other.points)
        for (const auto& there :
             crossingsWithLine(side.segment(), RealPoint(corner), corner + along))
          passage.push_back(there.u);
  };
  include(foot, area, way);
  include(area, foot, way * -1);
  std::ranges::sort(passage);
  return passage;
}

bool overlap(const Path& one, const Path& other) {
  return geometry::isInFill(one, other.points.front()) ||
         geometry::isInFill(other, one.points.front()) || !geometry::crossings(one, other).empty();
}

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

bool covers(const Path& face, const Path& other) {
  for (const geometry::SegmentPlace side : segmentsOf(other)) {
    const RealPoint corner = side.segment().start;
    if (!geometry::isInFill(face, corner) && !geometry::nearestPlace(face, corner, touching))
      return false;
  }
  return true;
}

bool surrounds(const Node& outline, RealPoint place) {
  return geometry::isInFill(*outline.path, outline.transformation.inverted().map(place));
}

bool isFilled(const Node& shape) {
  return shape.fill && !shape.fill->isNone();
}

/// Where something flat is seen. In the middle of a line, or of a zone around a machine, there may
/// be others.
RealPoint placeOn(const Version& version, const Node& shape) {
  const RealPoint middle = version.box(shape).centre();
  const std::vector<geometry::Segment> sides = sidesOf(shape);
  return sides.empty() || (isFilled(shape) && surrounds(shape, middle)) ? middle
                                                                        : sides.front().at(0.5);
}

/// Of a group that was extruded as a whole all lies as that does.
const Node& extrudedWith(const Version& version, const Node& part) {
  for (const Node* each = &part; each; each = version.parent(*each))
    if (effectFor(version, *each, PathType::extrude) != noNode) return *each;
  return *version.find(shapeOfBody(version, part.id));
}

std::optional<Matrix> planeOf(const Version& version, const Node& shape) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  const auto own = planeUnder(shape, profile);
  return own ? own : planeToldBy(shape, profile, EDrawingPlane::flat);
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

/// Free lines don't tell their plane: they lie on any out of which bodies lead that stand there.
bool mayLieOn(const Matrix& plane, const Version& version, const Node& shape) {
  const auto own = planeOf(version, shape);
  return !own || isTurned(*own, plane);
}

/// Of free lines only those do that lead around along its axes, as an L-shaped floor.
bool surelyLiesOn(const Matrix& plane, const Version& version, const Node& shape) {
  if (planeOf(version, shape)) return planeUnder(shape, version.data().drawingProfile) == plane;
  const RealPoint right = plane.mapVector({1, 0}), up = plane.mapVector({0, 1});
  return shape.path && geometry::hasClosedSubpath(*shape.path) &&
         std::ranges::all_of(sidesOf(shape), [&](const geometry::Segment& side) {
           const RealPoint way = side.end - side.start;
           return side.isLine && (isAlong(way, right) || isAlong(way, up));
         });
}

}  // namespace

Standing::Standing(const Version& version, const Matrix& plane)
    : version_(version), plane_(plane), out_(wayOutOf(plane, version.data().drawingProfile)) {}

Path Standing::topOf(const Block& block) const {
  const RealPoint up = way(block.high);
  Path top = block.foot;
  top.transform(Matrix::translation(up.x, up.y));
  return top;
}

const Standing::Body& Standing::built(const Node& shape) {
  const auto [known, isNew] = bodies_.try_emplace(shape.id);
  Body& body = known->second;
  if (!isNew) return body;
  const Node* const group = bodyOf(version_, shape);
  const Node* const lid = group ? lidOf(version_, *group) : nullptr;
  body.end = lid ? lid : &shape;
  if (group) body.depth = wayOf(effectOf(*group)) * (lid ? -1 : 1);
  if (body.depth != RealPoint() && out_ != RealPoint() && body.end->path) {
    if (!leadsOutOf(plane_, body.depth)) {
      buildFromFront(body);
    } else if (isAlong(body.depth, out_) && mayLieOn(plane_, version_, shape)) {
      body.foot = areaOf(*body.end);
      body.foot.transform(Matrix::translation(body.depth.x, body.depth.y));
      body.height = length(body.depth) / length(out_);
      body.blocks = {{body.foot, 0, body.height}};
      for (const geometry::Segment& side : sidesOf(*body.end))
        if (const auto rim = rimOf(side);
            rim && (!body.rim || radiusOf(*rim, out_) > radiusOf(*body.rim, out_)))
          body.rim = rim;
    }
  }
  if (body.blocks.empty()) body.foot = areaAround(placeOn(version_, shape));
  return body;
}

void Standing::buildFromFront(Body& body) const {
  const RealPoint right = plane_.mapVector({1, 0}), up = plane_.mapVector({0, 1});
  const RealPoint across = isAlong(body.depth, right) ? up : right;
  const Matrix front{across.x, out_.x, 0, across.y, out_.y, 0};
  const geometry::Box box = boxIn(front.inverted(), version_, {body.end->id});
  const RealPoint lowest = way(box.bottom);
  body.front = then(front, Matrix::translation(lowest.x, lowest.y));
  body.height = box.top - box.bottom;
  body.foot = areaOf(body.front->map(RealPoint{box.left, 0}),
                     body.front->map(RealPoint{box.right, 0}), body.depth);
  // From one end of a level side to the next it is as high everywhere.
  const Matrix flat = body.front->inverted();
  const std::vector<geometry::Segment> sides = sidesOf(*body.end);
  std::vector<double> borders{box.left, box.right};
  for (const geometry::Segment& side : sides) {
    const RealPoint along = flat.mapVector(side.end - side.start);
    if (!side.isLine || std::abs(along.x) <= samePlace) continue;
    if (std::abs(along.y) > samePlace) {
      body.slopes.push_back(side);
      continue;
    }
    for (const RealPoint end : {side.start, side.end})
      borders.push_back(flat.map(cornerAt(*body.end, end)).x);
  }
  std::ranges::sort(borders);
  for (std::size_t i = 1; i < borders.size(); ++i) {
    const RealPoint left = body.front->map(RealPoint{borders[i - 1], 0}),
                    right = body.front->map(RealPoint{borders[i], 0});
    if (isSamePlace(left, right)) continue;
    const std::vector<double> levels = levelsAbove((left + right) * 0.5, sides, out_);
    for (std::size_t k = 1; k < levels.size(); k += 2)
      body.blocks.push_back({areaOf(left, right, body.depth), levels[k - 1], levels[k]});
  }
  if (body.blocks.empty()) body.blocks = {{body.foot, 0, body.height}};
}

double Standing::levelAt(const Body& body, const Node& part, RealPoint place) const {
  const Node& end = *body.end;
  // Without a fill the other end is seen through it.
  const auto isOnEnd = [&](RealPoint there) {
    return runsThrough(end, there) || hiddenPointAt(end, there, 1) != snapIndex::none;
  };
  const bool isNear = &part == &end || isOnEnd(place);
  if (!body.front) return isNear ? body.height : 0;
  double deep = isNear ? 0 : 1;
  if (!isNear && !isOnEnd(place - body.depth)) {
    // Of the sides that run there the one is seen that begins nearest to the viewer.
    const auto consider = [&](double begin) {
      if (begin >= 0) deep = std::min(deep, begin);
    };
    for (const geometry::Segment& side : sidesOf(end)) {
      const RealPoint along = place - side.start;
      if (std::abs(cross(along, body.depth)) <= samePlace * length(body.depth))
        consider(dot(along, body.depth) / dot(body.depth, body.depth));
      for (const auto& there : crossingsWithLine(side, place, place - body.depth))
        consider(there.u);
    }
  }
  return body.front->inverted().map(place - body.depth * deep).y;
}

std::optional<double> Standing::levelOnSide(const Body& body, const Path& area, RealPoint across,
                                            RealPoint place) const {
  std::optional<double> level;
  const auto consider = [&](const Path& side, const Matrix& lies) {
    if (covers(side, area))
      level = std::max(level.value_or(-HUGE_VAL), lies.inverted().map(place).y);
  };
  if (body.front && isAlong(body.front->mapVector({1, 0}), across))
    consider(areaOf(*body.end), *body.front);
  for (const Block& block : body.blocks)
    for (const geometry::SegmentPlace each : segmentsOf(block.foot)) {
      const geometry::Segment edge = each.segment();
      const RealPoint along = edge.end - edge.start;
      // Other sides are turned away from the viewer.
      const bool isSeen = geometry::isInFill(block.foot, edge.at(0.5) + way(touching));
      if (isSeen && edge.isLine && isAlong(along, across))
        consider(areaOf(edge.start, edge.end, way(block.high)),
                 {along.x, out_.x, edge.start.x, along.y, out_.y, edge.start.y});
    }
  return level;
}

std::optional<double> Standing::levelIn(const Node& plate, const Node& hole) {
  const Body &own = built(hole), &other = built(plate);
  const bool isPulledIn = own.end == &hole && isFilled(plate);
  const bool isAlike =
      isSamePlace(own.depth, other.depth) && (own.end == &hole) == (other.end == &plate);
  if (isFilled(hole) || own.blocks.empty() || !(isPulledIn || isAlike)) return std::nullopt;
  if (own.front)
    return levelOnSide(other, areaOf(*own.end), own.front->mapVector({1, 0}),
                       own.front->map(RealPoint()));
  for (const Block& block : other.blocks)
    if (covers(topOf(block), areaOf(*own.end))) return block.high - own.height;
  return std::nullopt;
}

std::optional<double> Standing::levelInBore(const Node& bored, const Node& part) {
  const Body &own = built(part), &other = built(bored);
  // Shapes with measures have no bore.
  if (!own.rim || !other.rim || bored.pathType != PathType::curve) return std::nullopt;
  for (const geometry::Segment& side : sidesOf(*other.end)) {
    const auto bore = rimOf(side);
    if (!bore || std::abs(radiusOf(*bore, out_) - radiusOf(*own.rim, out_)) > samePlace) continue;
    const RealPoint up = own.rim->middle + own.depth - bore->middle - other.depth;
    const double level = dot(up, out_) / dot(out_, out_);
    const bool isWithin = level > -touching && level < other.height - touching;
    const RealPoint inside = bore->middle + (side.at(0.5) - bore->middle) * 0.99;
    if (isWithin && isSamePlace(up, way(level)) && !surrounds(*other.end, inside)) return level;
  }
  return std::nullopt;
}

std::optional<Standing::Touch> Standing::touchOf(const Block& block, const Block& under) const {
  const std::vector<double> passage = passageOver(block.foot, under.foot, out_);
  const double top = under.high - block.low;
  const auto next = std::ranges::upper_bound(passage, top - touching);
  if (next == passage.begin() || passage.back() - passage.front() <= touching) return std::nullopt;
  // What stands in a housing has walls around it and nothing below.
  const double side = next[-1];
  const auto coversAt = [&](double level) {
    const RealPoint up = way(level);
    Path area = under.foot;
    area.transform(Matrix::translation(up.x, up.y));
    return overlap(area, block.foot);
  };
  const bool isOnTop = next != passage.end() && coversAt((side + *next) / 2);
  const double above = isOnTop ? top : side;
  if (above <= under.low - block.high + touching) return std::nullopt;
  return Touch{above, isOnTop};
}

std::optional<double> Standing::levelOnSlope(const Body& body, const Body& under) const {
  if (!isAlong(body.depth, under.depth)) return std::nullopt;
  const double deep = length(body.depth) / length(under.depth);
  std::optional<double> highest;
  for (const geometry::Segment& side : body.slopes)
    for (const geometry::Segment& slope : under.slopes) {
      const RealPoint along = slope.end - slope.start;
      // Some slopes are seen from their edges.
      if (!isAlong(side.end - side.start, along) || isAlong(along, under.depth)) continue;
      // How much nearer to the viewer the body begins, in parts of the depth of the other one.
      const double nearer = cross(slope.start - side.start, along) / cross(under.depth, along);
      const RealPoint toSlope = under.depth * nearer;
      const auto placeOf = [&](RealPoint end) {
        return dot(end + toSlope - slope.start, along) / dot(along, along);
      };
      const auto [from, to] = std::minmax({placeOf(side.start), placeOf(side.end)});
      const bool isOver = from < 1 && to > 0 && nearer > -1 && nearer < deep;
      if (!isOver || !surrounds(*body.end, side.at(0.5) + way(touching)) ||
          !surrounds(*under.end, slope.at(0.5) - way(touching)))
        continue;
      const RealPoint foot = body.front->map(RealPoint()) + toSlope;
      highest = std::max(highest.value_or(-HUGE_VAL), under.front->inverted().map(foot).y);
    }
  return highest;
}

bool Standing::isCarried(const Body& body, const Block& by, double level) const {
  const RealPoint up = way(level);
  const Matrix flat = plane_.inverted();
  const geometry::Box own = geometry::exactBounds(body.foot, flat),
                      other = geometry::exactBounds(by.foot,
                                                    then(Matrix::translation(up.x, up.y), flat));
  return areInLine(own.left, own.right, other.left, other.right) +
             areInLine(own.bottom, own.top, other.bottom, other.top) +
             areInLine(level, level + body.height, by.low, by.high) >
         1;
}

bool Standing::isOnSheet(const Node& sheet, const Path& foot) const {
  return sheet.path && geometry::hasClosedSubpath(*sheet.path) &&
         version_.box(sheet).grown(touching).contains(foot.pointBox()) &&
         mayLieOn(plane_, version_, sheet) && covers(areaOf(sheet), foot);
}

bool Standing::isTopOfBox(const Node& sheet) const {
  const auto leadsDown = [&](const Node* side) {
    if (!side->path || bodyOf(version_, *side) || mayLieOn(plane_, version_, *side)) return false;
    const RealPoint middle = version_.box(*side).centre();
    return std::ranges::any_of(sidesOf(*side), [&](const geometry::Segment& edge) {
      const RealPoint along = edge.end - edge.start;
      return cross(along, middle - edge.start) / cross(along, out_) < -touching &&
             runsThrough(sheet, edge.start) && runsThrough(sheet, edge.at(0.5)) &&
             runsThrough(sheet, edge.end);
    });
  };
  return !bodyOf(version_, sheet) &&
         std::ranges::any_of(version_.drawn(*version_.pageOf(sheet), version_.box(sheet)),
                             leadsDown);
}

Height Standing::findBelow(const Node& part) {
  const Body& own = built(part);
  const bool wasDrawnByFoot = own.blocks.empty() || (!own.front && own.end != &part);
  const bool isFloor = isTurned(version_.data().drawingProfile.matrixOf(EDrawingPlane::xz), plane_);
  const std::vector<Block> blocks = own.blocks.empty() ? std::vector{Block{own.foot}} : own.blocks;
  // Without a fill nobody sees whether it was drawn last: it lies on what was pulled up only if
  // that holds all of it.
  const bool isOutline =
      own.blocks.empty() && part.path && !isFilled(part) && geometry::hasClosedSubpath(*part.path);
  Height found{.base = &part};
  // Nobody draws walls: only what was pulled out of one is known to lie there.
  if (!wasDrawnByFoot && !isFloor) found.hanging = &part;
  if (out_ == RealPoint()) return found;
  Rect around = own.foot.pointBox();
  const RealPoint up = way(own.height);
  around.include(Matrix::translation(up.x, up.y).mapBox(around));
  double highest = 0;
  for (const Node* const each : partsBehind(version_, part, around)) {
    const Node& shape = *each;
    if (!bodyOf(version_, shape)) {
      if (found.level > 0 || found.hanging || !isOnSheet(shape, own.foot)) continue;
      // What lies on a body is as high as that, also where the sheet juts out.
      const Height same = below(shape);
      if (same.level > 0 && isFilled(shape)) return {same.level, same.hanging, same.carrier, &part};
      // All that stands on one floor, or on zones of it, is known to do so.
      const bool isGround = isFloor && same.level == 0 && surelyLiesOn(plane_, version_, shape);
      if (isGround && found.base == &part && !isTopOfBox(part)) found.base = same.base;
      continue;
    }
    if (&shape == &part) continue;
    const Body& other = built(shape);
    // Nothing stands on the edge of a sheet that was made from a line.
    if (shape.path && !geometry::hasClosedSubpath(*shape.path)) continue;
    const auto inHole = levelIn(shape, part);
    if (const auto level = inHole ? inHole : levelInBore(shape, part)) {
      const Height ground = below(shape);
      return {ground.level + *level, ground.hanging, &shape, ground.base};
    }
    const auto known = below_.find(shape.id);
    if (known != below_.end() && known->second.level + other.height < highest) continue;
    if (other.blocks.empty() && other.end->path && found.level == 0) {
      const std::vector<double> passage = passageOver(own.foot, areaOf(*other.end), out_);
      if (!passage.empty() && passage.front() < 0 && passage.back() > 0) found.hanging = &shape;
    }
    const auto onSlope = levelOnSlope(own, other);
    for (const Block& block : blocks) {
      for (const Block& under : other.blocks) {
        const auto touch = onSlope ? Touch{*onSlope, true} : touchOf(block, under);
        if (!touch || (isOutline && !other.front && !covers(topOf(under), areaOf(part)))) continue;
        const Height ground = below(shape);
        // Nothing stands on a hole, whichever side of its plate that is in.
        const bool isHole = !isFilled(shape) && other.end == &shape && ground.carrier;
        if (isHole && isFilled(*ground.carrier)) continue;
        const auto [above, isOnTop] = *touch;
        const double level = ground.level + above;
        if (level <= highest) continue;
        // What lies on several things at once is carried by the surest: a worktop by its cupboards,
        // and not by their doors. The next one in its row a cupboard only touches.
        const bool isSure = isCarried(own, under, above);
        const int doubts = !isOnTop ? 2 : isSure && !ground.hanging ? 0 : 1;
        const double reached = level - doubts * touching;
        if (reached <= highest) continue;
        highest = reached;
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
  const Body& own = built(part);
  const CDrawingProfile& profile = version_.data().drawingProfile;
  if (!floor_) floor_ = std::make_unique<Standing>(version_, profile.matrixOf(EDrawingPlane::xz));
  const Height foot = floor_->below(part);
  if (!foot.carrier || foot.base == &part) return std::nullopt;
  const Node& carrier = *foot.carrier;
  const Body& other = built(carrier);
  const double top = floor_->below(carrier).level + floor_->built(carrier).height;
  if (other.blocks.empty() || std::abs(foot.level - top) > touching) return std::nullopt;

  const RealPoint place = placeOn(version_, *own.end), below = placeOn(version_, *other.end);
  const double higher = floor_->at(*own.end, place).level - floor_->at(*other.end, below).level;
  const auto [x, y, z] = profile.axes();
  const RealPoint across = isAlong(out_, x) ? z : x, way = place - below - floor_->way(higher);
  const Height ground = at(*other.end, below);
  const double level = ground.level + cross(across, way) / cross(across, out_);
  return Height{level - levelAt(own, *own.end, place), ground.hanging, &carrier, ground.base};
}

Height Standing::below(const Node& part) {
  const Node& shape = extrudedWith(version_, part);
  if (const auto known = below_.find(shape.id); known != below_.end()) return known->second;
  // Nobody means to stack so many.
  constexpr int highest = 1000;
  if (stacked_ == highest) return {0, &shape};
  ++stacked_;
  const Height found = findBelow(shape);
  --stacked_;
  return below_[shape.id] = found;
}

Height Standing::of(const Node& part) {
  const Node& shape = extrudedWith(version_, part);
  Height height = below(shape);
  const Body& body = built(shape);
  if (body.end == &shape && !body.front) height.level += body.height;
  return height;
}

Height Standing::onSide(const Node& part, RealPoint place) {
  const Matrix plane = *planeOf(version_, part);
  const RealPoint right = plane.mapVector({1, 0}), up = plane.mapVector({0, 1});
  for (const Node* const shape : partsBehind(version_, part, version_.box(part))) {
    if (!part.path || !bodyOf(version_, *shape)) continue;
    const auto level =
        levelOnSide(built(*shape), areaOf(part), isAlong(right, out_) ? up : right, place);
    if (!level) continue;
    const Height ground = below(*shape);
    return {ground.level + *level, ground.hanging, shape, ground.base};
  }
  return {0, &part};
}

Height Standing::at(const Node& part, RealPoint place) {
  const Node* const group = bodyOf(version_, part);
  if (!group) {
    if (!mayLieOn(plane_, version_, part)) return onSide(part, place);
    Height height = below(part);
    // Free lines may lead up from there.
    if (!surelyLiesOn(plane_, version_, part)) height.base = nullptr;
    return height;
  }
  const Node& shape = *version_.find(controlsOf(*group).front());
  const Body& body = built(shape);
  if (body.blocks.empty()) return {0, &shape};
  Height height = below(shape);
  height.level += levelAt(body, part, place);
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
