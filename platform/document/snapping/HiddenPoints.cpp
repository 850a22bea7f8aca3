#include "document/snapping/HiddenPoints.h"

#include <algorithm>
#include <cmath>

#include "document/EffectGroups.h"
#include "document/snapping/ObjectPoints.h"
#include "document/snapping/Rims.h"

namespace document {

namespace {

// The places of each kind count downwards.
/// The middle of an arc, by its segment.
constexpr int firstArc = snapIndex::firstHidden;
/// The middle of a subpath.
constexpr int firstSubpath = snapIndex::firstHole;
/// A corner, by the segment before it and how many have taken its place.
constexpr int firstCorner = snapIndex::firstCutCorner;
constexpr int cornersOfSegment = 8;

/// None for lines that run alike.
std::optional<RealPoint> meeting(RealPoint start, RealPoint way, RealPoint other,
                                 RealPoint otherWay) {
  constexpr double leastAngle = 0.02;
  const double turn = cross(way, otherWay);
  if (std::abs(turn) <= leastAngle * length(way) * length(otherWay)) return std::nullopt;
  return start + way * (cross(other - start, otherWay) / turn);
}

/// Also of one that was drawn less exactly.
std::optional<RealPoint> middleOfQuarter(const geometry::Segment& arc) {
  // However it is stretched and skewed, each of its two radii runs as the curve does at the other.
  return meeting(arc.start, arc.end - arc.control2, arc.end, arc.control1 - arc.start);
}

/// Whether an arc is long enough to have its middle there: of the thousands in a map few are.
bool mayGoAround(const geometry::Segment& arc, RealPoint place, double within) {
  constexpr double farthest = 16;
  const geometry::Box hull = arc.hull();
  const double size = hull.right - hull.left + hull.top - hull.bottom;
  return hull.grown(within + farthest * size).contains(place);
}

class HiddenPoints {
 public:
  explicit HiddenPoints(const Node& object) : object_(object), path_(*object.path) {
    for (const geometry::SegmentPlace place : segmentsOf(path_)) segments_.push_back(place);
    for (std::size_t i = 0; i < path_.points.size(); ++i) {
      if (path_.types[i].isStart() || subpaths_.empty()) {
        subpaths_.emplace_back();
        starts_.push_back(i);
      }
      if (path_.types[i].isNode()) subpaths_.back().include(path_.points[i]);
    }
  }

  std::optional<RealPoint> at(int index) const {
    const auto own = index <= firstCorner    ? corner(firstCorner - index)
                     : index <= firstSubpath ? middleOfSubpath(std::size_t(firstSubpath - index))
                                             : middleOfArc(std::size_t(firstArc - index));
    return own ? std::optional(object_.transformation.map(*own)) : std::nullopt;
  }

  int find(RealPoint place, CutCorners corners) const {
    // The hole in the middle of a plate rather than the plate.
    int found = snapIndex::none;
    double least = HUGE_VAL;
    for (int i = 0; i < int(subpaths_.size()) && subpaths_.size() > 1; ++i) {
      const double size = double(subpaths_[i].width()) + double(subpaths_[i].height());
      if (size >= least || !isAt(firstSubpath - i, place)) continue;
      least = size;
      found = firstSubpath - i;
    }
    if (found != snapIndex::none) return found;
    for (int i = 0; i < int(segments_.size()); ++i)
      if (isAt(firstArc - i, place)) return firstArc - i;
    return corners == CutCorners::none ? snapIndex::none : findCorner(place, corners);
  }

  /// Of several the one of which the least was cut off.
  int findCorner(RealPoint place, CutCorners corners) const {
    int found = snapIndex::none;
    double least = HUGE_VAL;
    for (std::size_t side = 0; side < segments_.size(); ++side) {
      if (!segments_[side].isLine()) continue;
      const int first = int(side) * cornersOfSegment;
      const bool isOnce = corners == CutCorners::once;
      const int from = isOnce ? first + arcsBehind(side) - 1 : first;
      for (int i = from; i < (isOnce ? from + 1 : first + cornersOfSegment); ++i) {
        if (!isAt(firstCorner - i, place) || !leadToCorner(i) || cutOff(i) >= least) continue;
        least = cutOff(i);
        found = firstCorner - i;
      }
    }
    return found;
  }

  /// In whose place one line or arc runs now, or several that turn about one middle.
  std::vector<RealPoint> cutCorners() const {
    std::vector<RealPoint> found;
    for (std::size_t side = 0; side < segments_.size(); ++side) {
      if (!segments_[side].isLine()) continue;
      const int number = int(side) * cornersOfSegment + arcsBehind(side) - 1;
      if (corner(number) && leadToCorner(number))
        found.push_back(object_.transformation.map(*corner(number)));
    }
    return found;
  }

  std::vector<HiddenPlace> near(RealPoint place, double within) const {
    std::vector<HiddenPlace> found;
    for (std::size_t i = 0; i < segments_.size(); ++i) {
      const bool isCorner = segments_[i].isLine();
      if (!isCorner &&
          !mayGoAround(segments_[i].segment().mapped(object_.transformation), place, within))
        continue;
      const int number = int(i) * cornersOfSegment + (isCorner ? arcsBehind(i) - 1 : 0);
      const int index = isCorner ? firstCorner - number : firstArc - int(i);
      const auto there = at(index);
      if (!there || length(*there - place) > within) continue;
      if (!isCorner) {
        addCentres(found, i, *there);
      } else if (arcBehind(i)) {
        const auto [before, behind] = *sidesOf(number);
        found.push_back({{SnapKind::node, *there, object_.id, index},
                         object_.transformation.map(before.end),
                         object_.transformation.map(behind.start)});
      }
    }
    return found;
  }

  std::vector<SnapPoint> middlesOfCornersNear(RealPoint place, double within) const {
    std::vector<SnapPoint> found;
    for (std::size_t i = 0; i < segments_.size(); ++i) {
      if (segments_[i].isLine()) continue;
      const auto rim = rimOf(segments_[i].segment().mapped(object_.transformation));
      if (rim && rim->hasMiddle && length(rim->middle - place) <= within)
        found.push_back({SnapKind::centre, rim->middle, object_.id, firstArc - int(i)});
    }
    return found;
  }

  std::optional<RoundCorner> roundCornerAt(RealPoint place) const {
    for (std::size_t i = 0; i < segments_.size(); ++i) {
      const auto arc = segments_[i].isLine() ? arcBehind(i) : std::nullopt;
      const int index = firstCorner - int(i) * cornersOfSegment;
      const auto there = arc ? at(index) : std::nullopt;
      if (there && (isSamePlace(*there, place) || isSamePlace(arc->nearest(place).point, place)))
        return RoundCorner{{SnapKind::node, *there, object_.id, index}, *arc};
    }
    return std::nullopt;
  }

 private:
  bool isAt(int index, RealPoint place) const {
    const auto there = at(index);
    return there && isSamePlace(*there, place);
  }

  /// That of a hole or of a round end, and with the latter the middle of its slot.
  void addCentres(std::vector<HiddenPlace>& found, std::size_t arc, RealPoint centre) const {
    const std::size_t subpath = subpathOf(arc);
    std::optional<std::size_t> behind = next(arc);
    // The arcs of a fully rounded end have a side without length between them.
    if (behind && hasNoLength(*behind)) behind = next(*behind);
    // A single arc is that of a corner.
    const auto other = behind ? at(firstArc - int(*behind)) : std::nullopt;
    if (!other || !isSamePlace(centre, *other)) return;
    const SnapPoint place{SnapKind::centre, centre, object_.id, firstArc - int(arc)};
    const int indexOfMiddle = firstSubpath - int(subpath);
    const RealPoint middle = *at(indexOfMiddle);
    if (isSamePlace(middle, centre) || isHalfAround(subpath, centre)) {
      const geometry::Segment rim = segments_[arc].segment().mapped(object_.transformation);
      found.push_back({place, rim.start, rim.end});
      return;
    }
    // Where no hand can choose between the two, the first one is meant. A slot can also lie on its
    // plate as an object of its own; a keyway alone has no other end.
    if ((subpaths_.size() == 1 || isHole(subpath)) && hasOtherEnd(arc, middle * 2 - centre))
      found.push_back({{SnapKind::centre, middle, object_.id, indexOfMiddle}, centre, centre});
    found.push_back({place});
  }

  bool hasOtherEnd(std::size_t arc, RealPoint centre) const {
    for (auto i = next(arc); i && *i != arc; i = next(*i))
      if (const auto there = at(firstArc - int(*i)); there && isSamePlace(*there, centre))
        return true;
    return false;
  }

  /// Models have one half of a rim among their outlines, and the other one among inner edges.
  bool isHalfAround(std::size_t subpath, RealPoint centre) const {
    const std::size_t behind =
        subpath + 1 < starts_.size() ? starts_[subpath + 1] : path_.points.size();
    const RealPoint start(path_.points[starts_[subpath]]), end(path_.points[behind - 1]);
    return isSamePlace(object_.transformation.map((start + end) * 0.5), centre);
  }

  bool hasNoLength(std::size_t segment) const {
    const geometry::Segment side = segments_[segment].segment();
    return side.isLine && isSamePlace(side.start, side.end);
  }

  /// On the page, where it takes the place of the corner at the end of a side.
  std::optional<geometry::Segment> arcBehind(std::size_t side) const {
    const auto behind = next(side);
    if (!behind || segments_[*behind].isLine()) return std::nullopt;
    return segments_[*behind].segment().mapped(object_.transformation);
  }

  /// How many have taken the place of a corner: those of a sharp one turn by more than a quarter.
  int arcsBehind(std::size_t side) const {
    const auto middleOf = [&](std::optional<std::size_t> arc) {
      return arc ? at(firstArc - int(*arc)) : std::nullopt;
    };
    auto arc = next(side);
    const auto middle = middleOf(arc);
    for (int count = 1; middle && count < cornersOfSegment; ++count) {
      arc = next(*arc);
      const auto other = middleOf(arc);
      if (!other || !isSamePlace(*other, *middle)) return count;
    }
    return 1;
  }

  std::size_t subpathOf(std::size_t segment) const {
    const auto behind = std::ranges::upper_bound(starts_, segments_[segment].last());
    return std::size_t(behind - starts_.begin()) - 1;
  }

  bool isHole(std::size_t subpath) const {
    const Rect& hole = subpaths_[subpath];
    return std::ranges::any_of(
        subpaths_, [&](const Rect& each) { return each != hole && each.contains(hole); });
  }

  std::optional<RealPoint> middleOfSubpath(std::size_t subpath) const {
    return subpath < subpaths_.size() ? std::optional(subpaths_[subpath].centre()) : std::nullopt;
  }

  std::optional<RealPoint> middleOfArc(std::size_t segment) const {
    if (segment >= segments_.size() || segments_[segment].isLine()) return std::nullopt;
    const geometry::Segment arc = segments_[segment].segment();
    const auto rim = rimOf(arc);
    return rim && rim->hasMiddle ? rim->middle : middleOfQuarter(arc);
  }

  using Sides = std::pair<geometry::Segment, geometry::Segment>;
  /// The lines before and behind a corner.
  std::optional<Sides> sidesOf(int number) const {
    const std::size_t before(number / cornersOfSegment);
    if (before >= segments_.size() || !segments_[before].isLine()) return std::nullopt;
    std::optional<std::size_t> behind = next(before);
    for (int i = 0; i <= number % cornersOfSegment && behind; ++i) behind = next(*behind);
    if (!behind || !segments_[*behind].isLine()) return std::nullopt;
    return Sides(segments_[before].segment(), segments_[*behind].segment());
  }

  /// Where they would meet.
  std::optional<RealPoint> corner(int number) const {
    const auto sides = sidesOf(number);
    if (!sides) return std::nullopt;
    const auto& [a, b] = *sides;
    return meeting(a.start, a.end - a.start, b.start, b.end - b.start);
  }

  /// Whether the one leads on to that, and the other one on from there. Lines that only cross, as
  /// those of a pipe with several bends may on the page, have lost no corner.
  bool leadToCorner(int number) const {
    const auto [a, b] = *sidesOf(number);
    const RealPoint place = *corner(number);
    const auto leads = [](RealPoint way, RealPoint side) {
      return dot(way, side) >= -samePlace * length(side);
    };
    return leads(place - a.end, a.end - a.start) && leads(b.start - place, b.end - b.start);
  }

  /// By how much both end before that.
  double cutOff(int number) const {
    const auto [a, b] = *sidesOf(number);
    const RealPoint place = *corner(number);
    return length(a.end - place) + length(b.start - place);
  }

  std::optional<std::size_t> next(std::size_t segment) const {
    if (!segments_[segment].endsSubpath()) return segment + 1;
    if (!path_.types[segments_[segment].last()].isClosed()) return std::nullopt;
    while (segment > 0 && !segments_[segment - 1].endsSubpath()) --segment;
    return segment;
  }

  const Node& object_;
  const geometry::Path& path_;
  std::vector<geometry::SegmentPlace> segments_;
  std::vector<Rect> subpaths_;
  /// The first point of each.
  std::vector<std::size_t> starts_;
};

/// Whether what was extruded has a side that runs so. The line where a round body is seen to end is
/// none, and makes no corner with the others.
bool isSideOfShape(const Version& version, const Node& body, RealPoint way) {
  for (const NodeId id : controlsOf(body)) {
    const Node& shape = *version.find(id);
    if (!shape.path) continue;
    for (const geometry::SegmentPlace side : segmentsOf(*shape.path)) {
      const geometry::Segment line = side.segment().mapped(shape.transformation);
      // Fully rounded ends have sides without length.
      const bool isSide = line.isLine && !isSamePlace(line.start, line.end);
      if (isSide && !meeting({}, way, {}, line.end - line.start)) return true;
    }
  }
  return false;
}

}  // namespace

std::optional<RealPoint> hiddenPoint(const Node& object, int index) {
  return object.path ? HiddenPoints(object).at(index) : std::nullopt;
}

int hiddenPointAt(const Node& object, RealPoint place, CutCorners corners) {
  return object.path ? HiddenPoints(object).find(place, corners) : snapIndex::none;
}

bool hasCutCornerAt(const Node& object, RealPoint place) {
  return object.path && HiddenPoints(object).findCorner(place, CutCorners::once) != snapIndex::none;
}

std::vector<RealPoint> cutCornersOf(const Node& object) {
  return object.path ? HiddenPoints(object).cutCorners() : std::vector<RealPoint>();
}

std::vector<const Node*> drawnAround(const Version& version, const Node& page, RealPoint place,
                                     double within) {
  constexpr double farthest = 20 * unitsPerMillimetre;
  const Point there = rounded(place);
  auto objects = version.drawn(page, Rect::between(there, there).grown(farthest + within));
  std::erase_if(objects, [&](const Node* object) {
    const Rect& box = version.box(*object);
    return !box.grown(std::min(box.width(), box.height()) / 2 + within).contains(there);
  });
  return objects;
}

std::vector<HiddenPlace> hiddenPlacesNear(const Version& version, const Node& object,
                                          RealPoint place, double within) {
  // An ellipse shows its middle.
  if (!object.path || object.pathType == PathType::ellipse) return {};
  std::vector<HiddenPlace> places = HiddenPoints(object).near(place, within);
  const Node* const body = bodyAround(version, object);
  if (!body) return places;
  const bool isShape = std::ranges::count(controlsOf(*body), object.id) > 0;
  std::erase_if(places, [&](const HiddenPlace& each) {
    // The middles of other faces lie behind the body.
    if (each.kind == SnapKind::centre) return !isShape && !isLid(version, object);
    return !isSideOfShape(version, *body, each.arcStart - each.place) ||
           !isSideOfShape(version, *body, each.arcEnd - each.place);
  });
  return places;
}

std::vector<SnapPoint> middlesOfCornersNear(const Version& version, const Node& object,
                                            RealPoint place, double within) {
  if (!object.path || (shapeOfBody(version, object.id) != object.id && !isLid(version, object)))
    return {};
  if (object.pathType != PathType::ellipse)
    return HiddenPoints(object).middlesOfCornersNear(place, within);
  // The centre of a short arc lies beside its box.
  std::vector<SnapPoint> centre;
  findObjectPoints(version, object, {SnapKind::centre}, place, within,
                   [&](const SnapPoint& found) { centre.push_back(found); });
  return centre;
}

std::optional<RoundCorner> roundCornerAt(const Node& object, RealPoint place) {
  return object.path ? HiddenPoints(object).roundCornerAt(place) : std::nullopt;
}

}  // namespace document
