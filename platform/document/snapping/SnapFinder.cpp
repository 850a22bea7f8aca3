#include "document/snapping/SnapFinder.h"

#include <algorithm>
#include <numbers>

#include "base/Directions.h"
#include "document/EffectGroups.h"
#include "document/FacingPages.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/snapping/GridSnapping.h"
#include "document/snapping/HiddenPoints.h"
#include "document/snapping/MeasuredPoints.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Shapes.h"

namespace document {

namespace {

using geometry::Segment;

/// In degrees on the page.
std::vector<double> anglesOnPage(const SnapSettings& settings, const Matrix& plane) {
  std::vector<double> angles;
  for (const double flat : settings.guideAngles) {
    const double radians = flat * std::numbers::pi / 180;
    const RealPoint way = plane.mapVector({std::cos(radians), std::sin(radians)});
    angles.push_back(std::atan2(way.y, way.x) * 180 / std::numbers::pi);
  }
  return angles;
}

/// The mark on a guide that is nearest to the pointer; marks are counted from its first point, in
/// true lengths on the plane.
RealPoint tickOn(const SnapLine& guide, double spacing, const Matrix& plane) {
  const RealPoint way = guide.segment.end - guide.segment.start;
  const double step = spacing / length(plane.inverted().mapVector(way));
  const double along = dot(guide.nearest - guide.segment.start, way) / dot(way, way);
  return guide.segment.start + way * (std::round(along / step) * step);
}

/// Also of the page that faces it: guidelines lead across both. They are seen so far to the right
/// of where they lie on their page.
template <class See>
void forEachGuideline(const Version& version, const Node& page, See see) {
  const auto look = [&](const Node& shown, std::int32_t aside) {
    // A layer may be hidden on one page alone.
    const Version there = version.atPage(shown);
    for (const Node* owner : {&shown, &version.masterPage()}) {
      version.forEachChild(*owner, [&](const Node& layer) {
        if (layer.pathType != PathType::guidesLayer) return;
        version.forEachChild(layer, [&](const Node& line) {
          if (line.path && line.path->points.size() == 2 && isFree(there, line, toSee))
            see(line, aside);
        });
      });
    }
  };
  look(page, 0);
  if (const FacingPage other = facing(version, page); other.page) look(*other.page, other.distance);
}

/// What brings the sides of a dragged box onto guidelines.
class BoxOnGuidelines {
 public:
  BoxOnGuidelines(const Version& version, const Node& page, const SnapRequest& request)
      : pointer_(request.pointer) {
    for (const RealPoint corner : *request.dragged) box_.include(rounded(corner));
    forEachGuideline(version, page, [&](const Node& line, std::int32_t aside) {
      if (request.counts && !request.counts(line)) return;
      const Point a = line.transformation.map(line.path->points[0]);
      const Point b = line.transformation.map(line.path->points[1]);
      if (a.y == b.y) {
        across_.consider(a.y, {double(box_.top), double(box_.bottom)});
      } else if (a.x == b.x) {
        up_.consider(a.x + aside, {double(box_.left), double(box_.right)});
      }
    });
  }

  void offer(SnapChoice& choice, SnapKinds kinds, double reach) const {
    const bool isAcrossNear = std::abs(across_.move) <= reach;
    const bool isUpNear = std::abs(up_.move) <= reach;
    const auto at = [&](SnapKind kind, double x, double y) {
      choice.consider({kind, pointer_ + RealPoint{x, y}});
    };
    if (isAcrossNear && isUpNear && kinds.has(SnapKind::crossing)) {
      at(SnapKind::guidelineCorner, up_.move, across_.move);
    }
    if (!kinds.has(SnapKind::edge)) return;
    if (isAcrossNear && std::abs(across_.move) <= std::abs(up_.move)) {
      at(SnapKind::guidelineSide, 0, across_.move);
    } else if (isUpNear) {
      at(SnapKind::guidelineSide, up_.move, 0);
    }
  }

  /// The parts of guidelines that the box touches once the pointer has moved to a place.
  std::vector<SnapLine> touchedAt(RealPoint place) const {
    const RealPoint move = place - pointer_;
    std::vector<SnapLine> lines;
    const auto show = [&](RealPoint a, RealPoint b) {
      lines.push_back({Segment::line(a, b), false, SnapKind::guidelineSide});
    };
    const double left = box_.left + move.x, right = box_.right + move.x;
    const double top = box_.top + move.y, bottom = box_.bottom + move.y;
    if (std::abs(move.y - across_.move) < 1) show({left, across_.line}, {right, across_.line});
    if (std::abs(move.x - up_.move) < 1) show({up_.line, bottom}, {up_.line, top});
    return lines;
  }

 private:
  struct Nearest {
    /// How far the box has to move so that a side lies on the line.
    double move = HUGE_VAL;
    double line = 0;

    void consider(double at, std::array<double, 2> sides) {
      for (const double side : sides) {
        if (std::abs(at - side) < std::abs(move)) *this = {at - side, at};
      }
    }
  };
  RealPoint pointer_;
  Rect box_;
  Nearest across_;
  Nearest up_;
};

/// Several objects can have the same middle. Nobody means that of a part which others hide there.
SnapPoint meantBy(const SnapPoint& best, const std::vector<SnapPoint>& points,
                  const Version& version, const std::optional<MeasuredPoints>& seen) {
  if (best.kind != SnapKind::centre) return best;
  // What was drawn over a locked template is meant, but no words in that, nor an axis in its holes.
  const auto weigh = [&](const Node& object) {
    const double area = surroundedArea(version, object);
    const bool isBelow = isText(object) || isTemplate(version, object);
    const bool isHole = object.pathType == PathType::ellipse;
    return std::pair(isBelow ? (isHole ? 1 : 3) : (area < HUGE_VAL ? 0 : 2), area);
  };
  SnapPoint meant = best;
  std::pair least(3, HUGE_VAL);
  for (const SnapPoint& point : points) {
    if (point.kind != SnapKind::centre || !isSamePlace(point.place, best.place)) continue;
    const std::pair weight = weigh(*version.find(point.object));
    if (weight >= least ||
        (seen && point.object != best.object && seen->isPaintedOver(point.object, point.place)))
      continue;
    least = weight;
    meant = point;
  }
  return meant;
}

/// Nobody sees where the outline of a body has its middle, unless that is a nut, or the box around
/// an arc.
bool hasSeenMiddle(const Version& version, NodeId id) {
  const Node* const object = version.find(id);
  const bool isCurve = object && object->path && object->pathType != PathType::ellipse;
  return (shapeOfBody(version, id) == id || isNut(version, *object)) &&
         !(isCurve && surroundedArea(version, *object) == HUGE_VAL);
}

/// That in whose middle a point lies.
Segment sideAround(const Version& version, const SnapPoint& midpoint) {
  const std::vector<Segment> sides = sidesOf(*version.find(midpoint.object));
  return sides[std::size_t(snapIndex::firstMidpoint - midpoint.index)].mapped(
      Matrix::translation(midpoint.aside, 0));
}

/// Nobody sees the middle of an arc, nor the box around words that have no frame.
bool isUnseen(const Version& version, const SnapPoint& point) {
  if (point.kind == SnapKind::midpoint) return !sideAround(version, point).isLine;
  const Node* const object = version.find(point.object);
  return object && isText(*object) && frameOf(*object).kind != text::Frame::Kind::box &&
         (point.kind == SnapKind::node || point.kind == SnapKind::centre);
}

/// What a pointer means of all that lies around it.
class Search {
 public:
  Search(const Version& version, const Node& page, const SnapSettings& settings,
         const SnapRequest& request, const Surroundings& around, RealPoint hand)
      : version_(version),
        settings_(settings),
        request_(request),
        around_(around),
        reach_(settings.radius * request.pixel),
        points_(around.points()),
        choice_(request.pointer, reach_, request.pixel) {
    if (settings.ofObjects.has(SnapKind::node)) meant_.emplace(version, page, request, reach_);
    const bool measures = request.measures && meant_;
    if (measures) {
      std::erase_if(points_, [&](const SnapPoint& point) {
        return point.kind == SnapKind::centre && !hasSeenMiddle(version, point.object);
      });
      points_.insert(points_.end(), meant_->hidden().begin(), meant_->hidden().end());
    }
    // Nobody sees the box around words, and no part that is measured ends on a guide: they wait for
    // places where nothing else is.
    const auto isSeen = [&](const SnapPoint& point) {
      const Node* const object = version.find(point.object);
      return !(object && isText(*object)) && !(request.measures && point.kind == SnapKind::guide);
    };
    const auto waiting = std::ranges::stable_partition(points_, isSeen).begin();
    for (auto point = points_.begin(); point != waiting; ++point) considerPoint(*point, hand);
    const SnapPoint* const found = choice_.best();
    const bool isFound = found && !(measures && isHidden(*found));
    if (isFound) {
      points_.erase(waiting, points_.end());
    } else {
      for (auto point = waiting; point != points_.end(); ++point) considerPoint(*point, hand);
      if (measures)
        for (const SnapPoint& middle : meant_->middlesOfCorners(reach_))
          considerPoint(middle, hand);
    }
    if (settings.tickSpacing > 0 && !(request.measures && isFound)) considerTicks();
    if (request.dragged) {
      sides_.emplace(version, page, request);
      sides_->offer(choice_, settings.ofGuidelines, reach_);
    }
  }

  std::optional<Snapped> found() const {
    std::optional<Snapped> best = bestPlace();
    if (request_.onlyPoints && best && isFarFromLine(best->place)) return std::nullopt;
    // What is measured ends where it was drawn, on the grid or beside it.
    if (!settings_.grid || (request_.measures && best)) return best;
    // What a dragged line only crosses says nothing of where it is to lie.
    const bool isLine = request_.along && !request_.dragged;
    if (isLine && best && isOnEdge(*best) && !isHeldAlong(lineOf(*best), request_)) best.reset();
    const bool byLines = isLine && !best;
    return onGrid(std::move(best), placeOnGrid(version_, *settings_.grid, request_, byLines));
  }

 private:
  /// A point of a line is as near as that is to the pointer or to the hand.
  void considerPoint(const SnapPoint& point, RealPoint hand) {
    const bool isOnLine = point.line >= 0 && lineOf(point).kind == point.kind;
    const auto nearestTo = [&](RealPoint place) {
      return isOnLine ? nearestOn(lineOf(point), place) : point.place;
    };
    // The box that begins there would be left flat.
    if (const auto& from = request_.boxFrom) {
      constexpr double unseen = 3;
      if (length(request_.pointer - *from) <= reach_ &&
          length(nearestTo(*from) - *from) <= unseen * request_.pixel)
        return;
    }
    const RealPoint way = point.place - request_.pointer, wayOfHand = nearestTo(hand) - hand;
    choice_.consider(point, length(wayOfHand) < length(way) ? wayOfHand : way);
  }

  void considerTicks() {
    for (std::size_t i = 0; i < around_.lines().size(); ++i) {
      const SnapLine& line = around_.lines()[i];
      if (line.kind != SnapKind::guide) continue;
      choice_.consider({.kind = SnapKind::guideTick,
                        .place = tickOn(line, settings_.tickSpacing, request_.plane),
                        .line = int(i)});
    }
  }

  /// Of all but the grid.
  std::optional<Snapped> bestPlace() const {
    const SnapPoint* const nearest = choice_.best();
    if (!nearest) return std::nullopt;
    const SnapPoint best = meant_ ? meant_->meantBy(*nearest, points_, around_) : *nearest;
    Snapped snapped{meantBy(best, points_, version_, meant_), {}};
    for (const int line : {best.line, best.crossingLine}) {
      if (line >= 0 && around_.lines()[line].kind != SnapKind::edge)
        snapped.shown.push_back(around_.lines()[line]);
    }
    if (best.kind == SnapKind::guidelineCorner || best.kind == SnapKind::guidelineSide)
      snapped.shown = sides_->touchedAt(best.place);
    return snapped;
  }

  /// What is meant where the grid has a crossing near the pointer.
  std::optional<Snapped> onGrid(std::optional<Snapped> best, RealPoint crossing) const {
    const double distance = length(crossing - request_.pointer);
    if (distance >= reach_) return best;
    const Snapped onCrossing{{.kind = SnapKind::grid, .place = crossing}, {}};
    if (!best || isHidden(*best) || isUnseen(version_, *best)) return onCrossing;

    // A corner is meant where nobody can tell the grid from it, and any point that lies on that.
    const double same = best->kind <= SnapKind::lineEnd ? std::max(request_.pixel, 1.0) : 1;
    if (length(best->place - crossing) < same) return best;
    // Who keeps to a line can keep to the grid there, too.
    if (isOnLineOf(*best, crossing)) {
      best->place = crossing;
      return best;
    }
    const bool isSpot = request_.dragged && isOnEdge(*best);
    if (isSpot && isHeldAlong(lineOf(*best), request_)) {
      best->place = alongGrid(crossing, lineOf(*best), request_.plane);
      return best;
    }
    // Nobody sees where a held corner has to be for the rest to lie on the grid, nor how near that
    // comes to a corner or a hole beside it from which a line is drawn.
    const bool isHeldThere = request_.isHeldByPoint && best->kind < SnapKind::tangent;
    const bool isBesideGrid = (best->kind == SnapKind::node || isSeenMiddle(*best)) &&
                              !isOnGrid(best->place, *settings_.grid, request_.plane);
    const double missed = 4 * request_.pixel;
    if ((isHeldThere || isBesideGrid) && choice_.distance() < missed * missed) return best;
    const bool isNearer = distance * distance < choice_.distance();
    // The spot at which something is held is to lie on no line.
    return isNearer || isSpot ? onCrossing : best;
  }

  /// Whether solid parts lie in front of it, and have no side there.
  bool isHidden(const SnapPoint& point) const {
    const auto isHiddenPart = [&](NodeId object) {
      return meant_ && meant_->isPaintedOver(object, point.place);
    };
    return isHiddenPart(point.object) &&
           std::ranges::none_of(around_.lines(), [&](const SnapLine& line) {
             return line.kind == SnapKind::edge &&
                    length(nearestOn(line, point.place) - point.place) < request_.pixel &&
                    !isHiddenPart(line.object);
           });
  }

  /// Whether a line is so much nearer to the pointer that this was led to it, and not to the place.
  bool isFarFromLine(RealPoint place) const {
    const double missed = length(place - request_.pointer);
    return missed > reach_ / 2 && std::ranges::any_of(around_.lines(), [&](const SnapLine& line) {
             return 3 * line.distance < missed;
           });
  }

  static bool isOnEdge(const Snapped& snapped) {
    return snapped.kind == SnapKind::edge || snapped.kind == SnapKind::perpendicular;
  }

  /// That of a nut or a hole, also of one that was cut into a plate, but not of the plate itself.
  bool isSeenMiddle(const SnapPoint& point) const {
    if (point.kind != SnapKind::centre) return false;
    const Node& object = *version_.find(point.object);
    return object.pathType == PathType::ellipse || object.pathType == PathType::polygon ||
           isNut(version_, object) ||
           hiddenPointAt(object, point.place - RealPoint{double(point.aside), 0}) !=
               snapIndex::none;
  }

  /// Whether a place lies on the line to which something has snapped.
  bool isOnLineOf(const Snapped& snapped, RealPoint place) const {
    if (snapped.kind == SnapKind::guidelineSide) return !sides_->touchedAt(place).empty();
    const bool isLine = snapped.kind == SnapKind::edge || snapped.kind == SnapKind::guide;
    return isLine && isSamePlace(nearestOn(lineOf(snapped), place), place);
  }

  const SnapLine& lineOf(const SnapPoint& point) const { return around_.lines()[point.line]; }

  const Version& version_;
  const SnapSettings& settings_;
  const SnapRequest& request_;
  const Surroundings& around_;
  double reach_;
  std::vector<SnapPoint> points_;
  SnapChoice choice_;
  std::optional<MeasuredPoints> meant_;
  std::optional<BoxOnGuidelines> sides_;
};

}  // namespace

BoxCorners cornersOf(const Rect& box, const Matrix& place) {
  const auto at = [&](double x, double y) { return place.map(RealPoint{x, y}); };
  return {at(box.left, box.bottom), at(box.left, box.top), at(box.right, box.bottom),
          at(box.right, box.top)};
}

Surroundings SnapFinder::surroundings(const Version& version, const Node& page,
                                      const SnapSettings& settings, const SnapRequest& request,
                                      double reach) const {
  SnapKinds kinds = settings.ofObjects;
  kinds.add(SnapKind::guide);
  Surroundings around(version, page,
                      {.pointer = request.pointer,
                       .reach = reach,
                       .kinds = kinds,
                       .ofGuidelines = settings.ofGuidelines,
                       .anchor = request.anchor,
                       .counts = request.counts,
                       .plane = request.plane});
  const auto add = [&](const CDynamicGuideManager& guides, std::span<const double> angles,
                       bool alongLines) {
    for (const SnapLine& line : guides.near(request.pointer, reach, angles, alongLines))
      around.add(line);
  };
  for (const Rect& frame : request.frames) {
    const geometry::Path sides = geometry::rectangle(frame);
    for (const geometry::SegmentPlace side : segmentsOf(sides)) around.add({side.segment()});
  }
  add(lasting_, {}, true);
  if (settings.showsGuides) {
    add(visited_, anglesOnPage(settings, request.plane), settings.prolongsLines);
  }
  return around;
}

const Snapped* SnapFinder::find(const Version& version, const Node& page,
                                const SnapSettings& settings, const SnapRequest& wanted) {
  last_.reset();
  if (settings.isOff()) return nullptr;
  SnapRequest request = wanted;
  if (request.measures) {
    request.counts = [&](const Node& node) {
      return (!wanted.counts || wanted.counts(node)) &&
             !isColourBelowLines(version, page, node, wanted.pointer, wanted.pixel);
    };
  }

  const double reach = settings.radius * request.pixel;
  RealPoint hand = request.hand.value_or(request.pointer);
  // Where it was taken it doesn't count: nothing could be moved a little away from what it touched.
  if (request.anchor && length(hand - *request.anchor) <= reach) hand = request.pointer;
  const double farthest = reach + length(hand - request.pointer);
  const Surroundings around = surroundings(version, page, settings, request, farthest);

  last_ = Search(version, page, settings, request, around, hand).found();
  if (last_) learn(version, settings, request, around);
  return last();
}

void SnapFinder::learn(const Version& version, const SnapSettings& settings,
                       const SnapRequest& request, const Surroundings& around) {
  if (!settings.showsGuides) return;
  if (last_->kind <= SnapKind::lineEnd) visited_.add(last_->place, last_->directions);
  if (!request.anchor || !settings.makesParallels) return;

  std::optional<Segment> led;
  if (last_->kind == SnapKind::midpoint) {
    led = sideAround(version, *last_);
  } else if (last_->kind == SnapKind::edge || last_->kind == SnapKind::perpendicular) {
    const SnapLine& line = around.lines()[last_->line];
    if (line.kind == SnapKind::edge && !line.isEndless) led = line.segment;
  }
  if (!led || !led->isLine) return;
  const RealPoint way = led->end - led->start;
  const RealPoint aside = *request.anchor - led->start;
  // Nothing new for an anchor on the line itself.
  if (isAlong(aside, way)) return;
  lasting_.add(*request.anchor, {*request.anchor + way});
}

void SnapFinder::reset() {
  last_.reset();
  visited_.reset();
  lasting_.reset();
}

}  // namespace document
