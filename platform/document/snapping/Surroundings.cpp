/*
 * Gathers the places near the pointer that can be snapped to, and picks one of them. The
 * constructor walks the objects of the page and of the one facing it, and stores their points and
 * those lines that come within reach. points() derives the rest from the stored lines: nearest
 * places, crossings, tangents and perpendiculars, so a caller's own lines have to be added before
 * it is called. SnapChoice takes the points one at a time and keeps the best so far, by squared
 * distances in which lines count as farther.
 */
#include "document/snapping/Surroundings.h"

#include <algorithm>

#include "document/FacingPages.h"
#include "document/Reach.h"
#include "document/TextEdges.h"
#include "document/TextFrames.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Crossings.h"
#include "text/Layout.h"

namespace document {

namespace {

using geometry::Segment;

/// More lines than this on one spot can't be told apart by hand: only the nearest are crossed.
constexpr std::size_t mostCrossed = 16;

/// The place of an endless line that is nearest to a point.
RealPoint footOn(const Segment& line, RealPoint p) {
  const RealPoint along = line.end - line.start;
  const double square = dot(along, along);
  // For a line from (0, 0) to (10, 0) and the point (3, 4) the factor is 30 / 100, which gives (3,
  // 0). A line without length has no direction, so its start is taken.
  return square > 0 ? line.start + along * (dot(p - line.start, along) / square) : line.start;
}

/// Leaves out what surely lies outside an area: crossings elsewhere need not be looked for.
Segment partNear(Segment s, const geometry::Box& area) {
  // Six halvings leave no less than 1/64 of the curve. It stops as soon as both halves are near,
  // since a crossing may lie in either.
  for (int i = 0; i < 6 && !s.isLine; ++i) {
    const auto [head, tail] = s.split(0.5);
    const bool isHeadNear = head.hull().touches(area), isTailNear = tail.hull().touches(area);
    if (isHeadNear == isTailNear) break;
    s = isHeadNear ? head : tail;
  }
  return s;
}

/// Edges that were rounded each on its own would cross anywhere.
bool lieAlike(const SnapLine& a, const SnapLine& b) {
  const RealPoint v = a.segment.end - a.segment.start, w = b.segment.end - b.segment.start;
  // Divided by the length of one line this is how far the other strays sideways over its own
  // length: (1000, 0) against (5000, 5) gives 5000 / 5000, about one unit. The length of an
  // endless line says nothing, so it isn't judged by that.
  const double turn = std::abs(::cross(v, w));
  return (!a.isEndless && turn <= samePlace * length(w)) ||
         (!b.isEndless && turn <= samePlace * length(v));
}

template <class Found>
void crossLines(const SnapLine& a, const SnapLine& b, Found found) {
  if (a.segment.isLine && b.segment.isLine) {
    const RealPoint v = a.segment.end - a.segment.start, w = b.segment.end - b.segment.start;
    const RealPoint gap = b.segment.start - a.segment.start;
    const double sine = ::cross(v, w);
    // This has to come before the division. It also catches lines without length, for which both
    // sides are 0.
    if (std::abs(sine) <= 1e-9 * length(v) * length(w) || lieAlike(a, b)) return;
    // t and u are places along a and b as parts of their lengths. For (0, 0) to (10, 0) and (4,
    // -2) to (4, 2) they are 0.4 and 0.5, so the lines cross at (4, 0).
    const double t = ::cross(gap, w) / sine, u = ::cross(gap, v) / sine;
    const auto isOn = [](const SnapLine& line, double place) {
      return line.isEndless || (place >= 0 && place <= 1);
    };
    if (isOn(a, t) && isOn(b, u)) found(a.segment.start + v * t);
    return;
  }
  if (a.isEndless || b.isEndless) {
    const SnapLine &line = a.isEndless ? a : b, &curve = a.isEndless ? b : a;
    for (const auto& crossing :
         crossingsWithLine(curve.segment, line.segment.start, line.segment.end)) {
      found(crossing.point);
    }
    return;
  }
  for (const auto& crossing : crossings(a.segment, b.segment)) found(crossing.point);
}

/// What a soft shadow consists of has a box that nobody sees.
bool isSoftShadow(const Version& version, const Node& object) {
  const Node* const effect = object.pathType == PathType::bitmap ? version.parent(object) : nullptr;
  return effect && effect->pathType == PathType::dropShadow;
}

/// Corners that meet on a slanting plane are rounded each on its own.
bool areSame(const SnapPoint& a, const SnapPoint& b) {
  const RealPoint apart = a.place - b.place;
  // The distance is squared, so points of two objects may lie two units apart, while those of one
  // object have to coincide.
  return a.kind == b.kind && dot(apart, apart) <= (a.object == b.object ? 0 : 4);
}

// Applied to squared distances, so 4 makes a line count as twice as far as it is. With a reach of
// 100 SnapChoice gives one out only from up to 50 away.
double weight(SnapKind kind) {
  switch (kind) {
    case SnapKind::baseline:
    case SnapKind::guidelineSide:
    case SnapKind::edge:
    case SnapKind::guide:
      return 4;
    default:
      return 1;
  }
}

}  // namespace

bool isTemplate(const Version& version, const Node& object) {
  return !isFree(version, object, {Bar::locked, Bar::lockedLayer});
}

RealPoint nearestOn(const SnapLine& line, RealPoint p) {
  return line.isEndless ? footOn(line.segment, p) : line.segment.nearest(p).point;
}

// Keeps a reference to the version, which has to outlive this object: points() looks objects up in
// it again.
Surroundings::Surroundings(const Version& version, const Node& page, SnapQuery query)
    : version_(version), query_(std::move(query)) {
  look(page, 0);
  if (const FacingPage other = facing(version, page); other.page) look(*other.page, other.distance);
}

void Surroundings::look(const Node& page, std::int32_t aside) {
  const RealPoint way{double(aside), 0};
  // The facing page is searched in its own coordinates, and what is found there is moved by way
  // afterwards. For a page seen 200 to the right, a pointer at 250 looks at 50.
  const RealPoint pointer = query_.pointer - way;
  const Point place = rounded(pointer);
  auto objects = version_.drawn(page, Rect::between(place, place).grown(query_.reach));
  // The first of those that share a point is meant.
  std::ranges::stable_partition(objects,
                                [&](const Node* object) { return !isTemplate(version_, *object); });
  for (const Node* object : objects) {
    if (!isText(*object) && isPartOfDimension(version_, *object)) continue;
    if (isSoftShadow(version_, *object)) continue;
    if (query_.counts && !query_.counts(*object)) continue;
    // What lies beside the papers is there once.
    if (aside != 0 && version_.layerOf(*object)->pathType == PathType::desktopLayer) continue;
    addLinesOf(*object, aside);
    if (object->pathType == PathType::guideline) continue;
    findObjectPoints(version_, *object, query_.kinds, pointer, query_.reach, [&](SnapPoint point) {
      // Asked before the shift, while the point is still in the coordinates of the object's own
      // page.
      if (isCutOff(version_, *object, rounded(point.place))) return;
      point.place = point.place + way;
      for (RealPoint& end : point.directions) end = end + way;
      point.aside = aside;
      objectPoints_.push_back(std::move(point));
    });
  }
}

void Surroundings::addLinesOf(const Node& object, std::int32_t aside) {
  const Matrix seen = then(object.transformation, Matrix::translation(aside, 0));
  if (object.details && object.details->layout) {
    if (!query_.kinds.has(SnapKind::baseline) || !hasStraightLines(object)) return;
    for (const text::Line& line : object.details->layout->lines(object.details->frame)) {
      add({Segment::line(line.start, line.end).mapped(seen), false, SnapKind::baseline, object.id,
           aside});
    }
    return;
  }
  if (!object.path) return;
  const bool isGuideline = object.pathType == PathType::guideline;
  const SnapKinds wanted = isGuideline ? query_.ofGuidelines : query_.kinds;
  // Crossings, tangents and perpendiculars are worked out from the edges, so these are stored even
  // when edges themselves aren't wanted. points() asks kindsOn() again before it offers anything.
  if (!wanted.hasAny(
          {SnapKind::edge, SnapKind::crossing, SnapKind::tangent, SnapKind::perpendicular})) {
    return;
  }
  for (const geometry::SegmentPlace place : segmentsOf(*object.path)) {
    add({place.segment().mapped(seen), isGuideline, SnapKind::edge, object.id, aside});
  }
}

void Surroundings::add(SnapLine line) {
  const RealPoint pointer = query_.pointer;
  // The hull is a cheap first test. It ends where the segment does, so endless lines can't be
  // judged by it.
  if (!line.isEndless && !line.segment.hull().grown(query_.reach).contains(pointer)) return;
  line.nearest = nearestOn(line, pointer);
  line.distance = length(line.nearest - pointer);
  if (line.distance <= query_.reach) lines_.push_back(line);
}

SnapKinds Surroundings::kindsOn(const SnapLine& line) const {
  const Node* object = version_.find(line.object);
  return object && object->pathType == PathType::guideline ? query_.ofGuidelines : query_.kinds;
}

std::vector<SnapPoint> Surroundings::points() const {
  std::vector<SnapPoint> points = objectPoints_;
  const auto offer = [&](SnapKind kind, RealPoint place, std::size_t line, int crossingLine = -1) {
    if (length(place - query_.pointer) > query_.reach) return;
    // What begins on a line doesn't lead to that from there.
    const bool isFromAnchor = kind == SnapKind::tangent || kind == SnapKind::perpendicular;
    if (isFromAnchor && isSamePlace(place, *query_.anchor)) return;
    const SnapLine& on = lines_[line];
    const Node* const object = version_.find(on.object);
    if (object && isCutOff(version_, *object, rounded(place - RealPoint{double(on.aside), 0})))
      return;
    points.push_back(
        {kind, place, on.object, snapIndex::none, {}, int(line), crossingLine, on.aside});
  };
  // Right angles hold on the plane, not on the page that shows it slanted, so feet are sought in
  // flat coordinates.
  const Matrix flat = query_.plane.inverted();
  std::vector<std::size_t> crossed;
  for (std::size_t i = 0; i < lines_.size(); ++i) {
    const SnapLine& line = lines_[i];
    const SnapKinds kinds = kindsOn(line);
    if (kinds.has(line.kind)) offer(line.kind, line.nearest, i);
    if (kinds.has(SnapKind::crossing)) {
      crossed.push_back(i);
      if (const auto loop = selfCrossing(line.segment)) offer(SnapKind::crossing, loop->point, i);
    }
    if (!query_.anchor) continue;
    if (kinds.has(SnapKind::tangent)) {
      const Node* const object = version_.find(line.object);
      const RealPoint way{double(line.aside), 0};
      for (const double t : line.segment.touches(*query_.anchor)) {
        const RealPoint place = line.segment.at(t);
        offer(SnapKind::tangent,
              object ? touchingPlace(*object, *query_.anchor - way, place - way) + way : place, i);
      }
    }
    if (kinds.has(SnapKind::perpendicular)) {
      const Segment drawn = line.segment.mapped(flat);
      const RealPoint anchor = flat.map(*query_.anchor);
      if (line.isEndless) {
        offer(SnapKind::perpendicular, query_.plane.map(footOn(drawn, anchor)), i);
      } else {
        for (const double t : drawn.feet(anchor)) {
          // Mapping keeps the parameter along a segment, so t from the flat copy serves for the
          // line as it is seen.
          offer(SnapKind::perpendicular, line.segment.at(t), i);
        }
      }
    }
  }

  if (crossed.size() > mostCrossed) {
    // Pairs grow with the square: 40 lines would make 780 of them, 16 make 120. The nearest come
    // first, but in no order among themselves.
    std::ranges::nth_element(crossed, crossed.begin() + mostCrossed, {},
                             [&](std::size_t i) { return lines_[i].distance; });
    crossed.resize(mostCrossed);
  }
  const RealPoint p = query_.pointer;
  const geometry::Box area = geometry::Box(p.x, p.y, p.x, p.y).grown(query_.reach);
  std::vector<SnapLine> near;
  for (const std::size_t i : crossed) {
    near.push_back(lines_[i]);
    near.back().segment = partNear(lines_[i].segment, area);
  }
  for (std::size_t i = 0; i < near.size(); ++i) {
    for (std::size_t k = i + 1; k < near.size(); ++k) {
      crossLines(near[i], near[k], [&](RealPoint place) {
        // The copies in near are shortened and numbered anew; crossed leads back to the numbers in
        // lines_, which are what callers get.
        offer(SnapKind::crossing, place, crossed[i], int(crossed[k]));
      });
    }
  }
  return points;
}

void SnapChoice::consider(const SnapPoint& point, RealPoint way) {
  const double square = dot(way, way);
  // Once something within reach is found, anything beyond it is dropped, even if its kind would
  // rank higher.
  if (distance_ <= reach_ && square > reach_) return;
  if (best_ && areSame(point, *best_)) {
    // The same place of two objects leads where either does.
    for (const RealPoint& end : point.directions)
      if (std::ranges::find(best_->directions, end) == best_->directions.end())
        best_->directions.push_back(end);
    return;
  }
  const double distance = square * weight(point.kind);
  if (best_ && !isBetter(point, distance)) return;
  best_ = point;
  distance_ = distance;
}

bool SnapChoice::isBetter(const SnapPoint& point, double distance) {
  if (point.kind == best_->kind)
    return distance == distance_ ? point.directions.size() > best_->directions.size()
                                 : distance < distance_;
  const bool isLesser = point.kind > best_->kind;
  // Nobody can choose between them: a corner is meant, and not where a guide leads past it.
  const RealPoint apart = point.place - best_->place;
  if (dot(apart, apart) < pixel_) return !isLesser;
  // A line never takes the pointer from a point close to it, nor keeps it from one. Nor does a
  // place that only the way from the anchor makes.
  if (std::max(point.kind, best_->kind) >= SnapKind::tangent) {
    // With a reach of 100 a quarter of its square is 2500. A node 40 away has 1600, so an edge
    // that passes at 10 doesn't displace it.
    if (isLesser && distance_ < reach_ / 4) return false;
    if (!isLesser && distance < reach_ / 4) return true;
  }
  // Otherwise a clear lead wins and near ties go to the lower kind. With a pixel of 2 a best of 25
  // loses to a lower kind at 28, but not to a higher one at 22.
  if (distance < distance_ - pixel_) return true;
  return distance < distance_ + pixel_ && !isLesser;
}

}  // namespace document
