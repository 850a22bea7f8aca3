// Machines of blocks, steps, discs and holes: whatever touches a part, the one that was measured is
// meant.
#include <algorithm>
#include <array>
#include <numbers>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Transforms.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/extrusion/Extrusion.h"
#include "fills/Fill.h"
#include "src/technical/MeasuringHand.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "tools/extrude/ExtrudeTool.h"

namespace blocks {

/// In millimetres along the axes x, y and z, or against those that lead away from the viewer.
using Place = std::array<double, 3>;

Place operator+(Place a, Place b) {
  return {a[0] + b[0], a[1] + b[1], a[2] + b[2]};
}
Place operator*(Place a, double b) {
  return {a[0] * b, a[1] * b, a[2] * b};
}
double dot(Place a, Place b) {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}
double distance(Place a, Place b) {
  return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
}

struct Edge {
  std::vector<Place> points;
  bool isRound = false;
  /// The pieces of it that are seen, on the page.
  SeenLine seen{};

  /// If it is round.
  Place middle() const { return (points[0] + points[points.size() / 2]) * 0.5; }
  /// Where that reaches farthest along the axes.
  std::vector<Place> quadrants() const {
    std::vector<Place> all;
    for (std::size_t axis = 0; axis < 3; ++axis) {
      const auto [low, high] =
          std::ranges::minmax(points, {}, [&](Place each) { return each[axis]; });
      for (const Place& end : {low, high}) {
        all.push_back(middle());
        all.back()[axis] = end[axis];
      }
    }
    return all;
  }
  /// Of a rim more than a bit must be seen.
  bool marksPlaces() const { return seen.size() > (isRound ? points.size() / 4 : 0); }

  bool runsThrough(Place place) const {
    for (std::size_t i = 1; i < points.size(); ++i) {
      const Place back = points[i - 1] * -1, way = points[i] + back, there = place + back;
      const double along = std::clamp(dot(way, there) / std::max(dot(way, way), 1e-9), 0.0, 1.0);
      if (distance(there, way * along) < 0.05) return true;
    }
    return false;
  }
};

/// A face towards the viewer, and the body behind it.
struct Part {
  WNodeHandle face;
  /// The axis along which it is deep. The face lies where that is highest.
  int depth;
  Place low, high;
  bool isRound;
  std::vector<Place> outline{};
  /// Names all that hold together.
  int whole = 0;
  /// A hole in the middle of a disc.
  bool isInDisc = false;
  /// It touches nothing that was drawn before, as beside a disc: it may seem to do so lower down.
  bool isFree = false;

  bool contains(Place place) const {
    const int across = (depth + 1) % 3, up = (depth + 2) % 3;
    if (place[depth] <= low[depth] || place[depth] >= high[depth]) return false;
    bool isInside = false;
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const Place &a = outline[i], &b = outline[(i + 1) % outline.size()];
      if ((a[up] > place[up]) == (b[up] > place[up])) continue;
      const double t = (place[up] - a[up]) / (b[up] - a[up]);
      if (place[across] < std::lerp(a[across], b[across], t)) isInside = !isInside;
    }
    return isInside;
  }
  /// Whether it lies on another one. A disc can stand free beside the corner of a block.
  bool touches(const Part& other) const {
    constexpr double near = 0.05;
    for (int way = 0; way < 3; ++way) {
      if (low[way] != other.high[way]) continue;
      const int across = (way + 1) % 3, up = (way + 2) % 3;
      Place here = low, there = low;
      here[way] += near;
      there[way] -= near;
      for (double x = low[across] + near; x < high[across]; x += 0.5)
        for (double y = low[up] + near; y < high[up]; y += 0.5) {
          here[across] = there[across] = x;
          here[up] = there[up] = y;
          if (contains(here) && other.contains(there)) return true;
        }
    }
    return false;
  }
  /// Whether it lies anywhere between a place and the viewer.
  bool hides(Place place, Place toViewer) const {
    double near = 1e-3, far = HUGE_VAL;
    for (int i = 0; i < 3; ++i) {
      near = std::max(near, (low[i] - place[i]) / toViewer[i]);
      far = std::min(far, (high[i] - place[i]) / toViewer[i]);
    }
    // What stands right on it may be narrow.
    if (near < far && contains(place + toViewer * (near + 0.02))) return true;
    constexpr int steps = 20;
    for (int i = 0; i < steps && near < far - 1e-3; ++i)
      if (contains(place + toViewer * std::lerp(near, far, (i + 0.5) / steps))) return true;
    return false;
  }
  Place atBack(Place place) const {
    place[depth] = low[depth];
    return place;
  }
  std::vector<Edge> edges() const {
    std::vector<Edge> edges;
    std::vector<Place> back;
    for (const Place& each : outline) back.push_back(atBack(each));
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const std::size_t next = (i + 1) % outline.size();
      // Of a disc only the two lines where it is seen to end.
      if (!isRound || i % (outline.size() / 2) == 0) edges.push_back({{outline[i], back[i]}});
      if (isRound) continue;
      edges.push_back({{outline[i], outline[next]}});
      edges.push_back({{back[i], back[next]}});
    }
    if (isRound) {
      for (std::vector<Place> rim : {outline, back}) {
        rim.push_back(rim.front());
        edges.push_back({rim, true});
      }
    }
    return edges;
  }
};

/// Where something can be pointed at.
struct Spot {
  const Part* part;
  Place place;
  /// Where a disc is seen to end it only tells how deep that is.
  bool isSide = false;
  /// How far it lies from any other corner, and from edges that don't lead there.
  double clearance = 0;

  bool isHole() const { return part->low[part->depth] == part->high[part->depth]; }
};

std::vector<int> axesBetween(Place a, Place b) {
  std::vector<int> axes;
  for (int i = 0; i < 3; ++i)
    if (std::abs(a[i] - b[i]) > 0.01) axes.push_back(i);
  return axes;
}

/// Whether anybody wants to know how far they are apart, and can see it on one plane.
bool isMeasured(const Spot& from, const Spot& to) {
  const std::vector<int> axes = axesBetween(from.place, to.place);
  const bool isOne = from.part == to.part;
  if (from.isSide || to.isSide)
    return isOne && from.isSide && to.isSide && axes == std::vector{from.part->depth};
  if (axes.size() != 2) return axes.size() == 1;
  // As far to one side as to the other it looks like an edge that leads into the depth.
  const auto wayAlong = [&](int axis) { return std::abs(from.place[axis] - to.place[axis]); };
  if (std::abs(wayAlong(axes[0]) - wayAlong(axes[1])) < 0.01) return false;
  // Nobody measures chords, also from one rim to another around it, nor askew from a hole to what
  // lies on another plane.
  const auto hasOneMiddle = [&](int axis) {
    return std::abs(from.part->low[axis] + from.part->high[axis] - to.part->low[axis] -
                    to.part->high[axis]) < 0.01;
  };
  const int depth = from.part->depth;
  const bool isChord = from.part->isRound && to.part->isRound && depth == to.part->depth &&
                       hasOneMiddle((depth + 1) % 3) && hasOneMiddle((depth + 2) % 3);
  const int across = 3 - axes[0] - axes[1];
  const auto isBeside = [&](const Spot& each) {
    return each.isHole() && each.part->depth != across;
  };
  return !isBeside(from) && !isBeside(to) && !isChord;
}

class BlockWalk : public MeasuringHand {
 protected:
  static constexpr UINT planes[] = {cmd::planeZY, cmd::planeXZ, cmd::planeXY};
  static constexpr EDrawingPlane planesAcross[] = {EDrawingPlane::zy, EDrawingPlane::xz,
                                                   EDrawingPlane::xy};

  BlockWalk() {
    drawing().GetDocPrefs()->SetSnapToGrid(false);
    hand.chooseProjection();
    const RealPoint x = matrix(2).mapVector({1, 0}), y = matrix(2).mapVector({0, 1}),
                    z = profile().wayToViewer();
    axes_ = {x, y, z};
    toViewer_ = {cross(y, z), cross(z, x), cross(x, y)};
    for (std::size_t i = 0; i < 3; ++i) {
      if (toViewer_[i] < 0) axes_[i] = axes_[i] * -1;
      toViewer_[i] = std::abs(toViewer_[i]);
    }
    toViewer_ = toViewer_ * (1 / distance(toViewer_, {}));
  }

  /// On which the axes other than this one lie.
  Matrix matrix(int across) { return planeOf(planesAcross[across]).GetMatrix(); }
  RealPoint onPage(Place place) const {
    const RealPoint built = axes_[0] * place[0] + axes_[1] * place[1] + axes_[2] * place[2];
    return moved_.map(built * double(mm));
  }

  void build(int round, bool mayBeRounded = true) {
    parts_.clear();
    moved_ = {};
    isFilled_ = hand.number(2);
    // Without a fill also edges behind others are seen of these.
    arePulledUp_ = isFilled_ && round % 2;
    radius_ = mayBeRounded && hand.number(3) == 0 ? 3 * mm : 0;
    hand.distances = radius_ ? std::vector{200.0} : std::vector{20.0, 40.0, 70.0};
    add({});
    for (int i = 0; i < 12; ++i) {
      const Part other = hand.oneOf(parts_);
      if (other.low[other.depth] == other.high[other.depth]) continue;
      Place corner = other.low;
      const int way = hand.number(3);
      corner[way] = other.high[way];
      if (hand.number(2)) corner[(way + 1) % 3] += 4;
      add(corner);
    }
    findEdges();
    findSpots();
  }

  void add(Place low) {
    Part part{.depth = hand.number(3), .low = low, .high = low, .isRound = hand.number(3) == 0};
    for (double& each : part.high) each += 4 * (2 + hand.number(9));
    const int across = (part.depth + 1) % 3, up = (part.depth + 2) % 3;
    if (part.isRound) part.high[up] = low[up] + part.high[across] - low[across];
    // It is painted over all others, so none may lie in front of it.
    const auto isBehind = [&](const Part& each) {
      for (int i = 0; i < 3; ++i)
        if (each.high[i] <= part.low[i]) return true;
      return false;
    };
    if (!std::ranges::all_of(parts_, isBehind)) return;
    const bool hasStep = !part.isRound && hand.number(3) == 0;
    draw(part, hasStep);
    // One in the middle, or some beside each other.
    const int count = part.isRound ? 1 : 2;
    for (int i = 0; i < count; ++i)
      for (int k = 0; k < count; ++k) {
        if (hand.number(2) || (hasStep && i + k == 2)) continue;
        Part hole = part;
        hole.isRound = true;
        hole.isInDisc = part.isRound;
        hole.low[part.depth] = part.high[part.depth];
        const double size =
            std::min(part.high[across] - low[across], part.high[up] - low[up]) / count;
        const auto lay = [&](int axis, int cell) {
          hole.low[axis] += size / 4 + cell * (part.high[axis] - low[axis]) / count;
          hole.high[axis] = hole.low[axis] + size / 2;
        };
        lay(across, i);
        lay(up, k);
        draw(hole, false);
      }
  }

  void draw(Part part, bool hasStep) {
    const int across = (part.depth + 1) % 3, up = (part.depth + 2) % 3;
    const auto at = [&](double right, double above) {
      Place place = part.high;
      place[across] = std::lerp(part.low[across], part.high[across], right);
      place[up] = std::lerp(part.low[up], part.high[up], above);
      return place;
    };
    if (part.isRound) {
      const RealPoint depth = axes_[part.depth];
      const double first = std::atan2(cross(axes_[up], depth), cross(axes_[across], depth));
      constexpr int count = 64;
      for (int i = 0; i < count; ++i) {
        const double angle = first + i * 2 * std::numbers::pi / count;
        part.outline.push_back(at(0.5 + 0.5 * std::cos(angle), 0.5 + 0.5 * std::sin(angle)));
      }
    } else if (hasStep) {
      part.outline = {at(0, 0), at(1, 0), at(1, 0.5), at(0.5, 0.5), at(0.5, 1), at(0, 1)};
    } else {
      part.outline = {at(0, 0), at(1, 0), at(1, 1), at(0, 1)};
    }
    const Matrix plane = matrix(part.depth);
    const double depth = part.high[part.depth] - part.low[part.depth];
    const bool isPulledUp = arePulledUp_ && depth > 0;
    const auto flat = [&](Place place) {
      return rounded(plane.inverted().map(onPage(isPulledUp ? part.atBack(place) : place)));
    };
    document::Node face;
    if (hasStep) {
      geometry::Path path;
      for (const Place& each : part.outline)
        &each == &part.outline[0] ? path.moveTo(flat(each)) : path.lineTo(flat(each));
      path.close();
      face.pathType = document::PathType::curve;
      face.path = std::make_shared<const geometry::Path>(path);
      face.transformation = plane;
    } else {
      const Rect box = Rect::between(flat(at(0, 0)), flat(at(1, 1)));
      const RealPoint corner = plane.map(Point{box.left, box.bottom});
      const auto width = std::int32_t(box.width()), height = std::int32_t(box.height());
      const document::Recipe recipe =
          part.isRound ? document::Recipe(document::EllipseRecipe{width, height})
                       : document::Recipe(document::RectangleRecipe{
                             width, height, {radius_, radius_, radius_, radius_}});
      face =
          tools::shapeOf(part.isRound ? document::PathType::ellipse : document::PathType::rectangle,
                         recipe, then(plane, Matrix::translation(corner.x, corner.y)));
    }
    if (isFilled_) face.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
    EXPECT_TRUE(tools::create(program->view(), face));
    part.face = drawing().TreeMgr()->FirstSelected();
    if (depth > 0) {
      using enum effects::Extrusion::Type;
      const effects::Extrusion body{
          .type = isPulledUp ? parallelFront : parallelBack,
          .point = rounded(axes_[part.depth] * ((isPulledUp ? depth : -depth) * mm))};
      EXPECT_TRUE(LogExtrude({drawing(), {part.face}}, Each<effects::Extrusion>::alike(body)));
    }
    part.whole = depth > 0 ? int(parts_.size()) : parts_.back().whole;
    const auto mayBeOnAxis = [&](const Part& each) {
      return looksOnAxis(part, each) && part.touches(each);
    };
    const auto touches = [&](const Part& each) { return part.touches(each); };
    part.isFree = depth > 0 && !parts_.empty() && std::ranges::none_of(parts_, touches);
    if (std::ranges::none_of(parts_, mayBeOnAxis))
      for (const Part& each : parts_)
        if (!each.isFree && touches(each)) join(each.whole, part.whole);
    parts_.push_back(part);
  }
  /// What touches a rod, aside from its axis, may be seen with its middle in line with that: as a
  /// disc or a knob on it, unless it is too narrow.
  bool looksOnAxis(const Part& part, const Part& rod) const {
    const std::size_t depth = std::size_t(rod.depth);
    Place aside = ((part.low + part.high) + (rod.low + rod.high) * -1) * 0.5;
    aside[depth] = 0;
    bool mayHold = true;
    for (std::size_t i = 0; i < 3; ++i)
      mayHold &= i == depth || part.high[i] - part.low[i] >= rod.high[i] - rod.low[i];
    const bool isDisc = part.isRound && part.depth == rod.depth;
    return rod.isRound && (isDisc || mayHold) && distance(aside, {}) > 0.01 &&
           isAlong(onPage(aside) - onPage({}), axes_[depth]);
  }
  void join(int whole, int other) {
    for (Part& each : parts_)
      if (each.whole == whole) each.whole = other;
  }

  void findSpots() {
    spots_.clear();
    const auto add = [&](const Part& part, Place place, bool isSide = false) {
      if (isSeen(place, part) && isMarked(place))
        spots_.push_back({&part, place, isSide, clearanceAt(onPage(place), place)});
    };
    for (const Part& part : parts_) {
      if (!part.isRound) {
        for (const Place& each : part.outline) {
          add(part, each);
          add(part, part.atBack(each));
        }
        continue;
      }
      const Place &side = part.outline[0], &other = part.outline[part.outline.size() / 2];
      const Place middle = (side + other) * 0.5;
      for (const int axis : {(part.depth + 1) % 3, (part.depth + 2) % 3})
        for (const Place& end : {part.low, part.high}) {
          Place place = middle;
          place[axis] = end[axis];
          add(part, place);
        }
      if (part.low[part.depth] == part.high[part.depth]) {
        add(part, middle);
      } else {
        for (const Place& each : {side, part.atBack(side), other, part.atBack(other)})
          add(part, each, true);
      }
    }
  }

  bool isClear(RealPoint place) const override {
    return radius_ <= 6 * hand.pixel() && std::ranges::none_of(spots_, [&](const Spot& each) {
             return length(onPage(each.place) - place) < 1 && each.clearance < 8 * hand.pixel();
           });
  }

  /// What has no fill hides only its own edges.
  bool isSeen(Place place, const Part& of) const {
    if (of.contains(place + toViewer_ * 0.02)) return false;
    return !isFilled_ || std::ranges::none_of(parts_, [&](const Part& part) {
      return part.hides(place, toViewer_);
    });
  }

  /// Whether lines are seen to meet there. Where blocks touch, the corner of one can lie amid an
  /// edge of the other.
  bool isMarked(Place place) const {
    const RealPoint here = onPage(place);
    std::vector<RealPoint> ways;
    for (const Edge& edge : edges_) {
      if (!edge.marksPlaces()) continue;
      if (edge.isRound && distance(edge.middle(), place) < 0.05) return true;
      if (!edge.runsThrough(place)) continue;
      for (const geometry::Segment& piece : edge.seen)
        if (length(piece.nearest(here).point - here) < 0.1 * mm)
          ways.push_back(unitOrRight(piece.end - piece.start));
    }
    return std::ranges::any_of(ways,
                               [&](RealPoint way) { return std::abs(cross(way, ways[0])) > 0.01; });
  }

  void findEdges() {
    edges_.clear();
    for (const Part& part : parts_)
      for (Edge& edge : part.edges()) {
        for (std::size_t i = 1; i < edge.points.size(); ++i) {
          const Place &a = edge.points[i - 1], &b = edge.points[i];
          const int count = int(std::ceil(distance(a, b)));
          for (int k = 0; k < count; ++k) {
            const auto at = [&](double place) { return a + (b + a * -1) * (place / count); };
            if (isSeen(at(k + 0.5), part))
              edge.seen.push_back(geometry::Segment::line(onPage(at(k)), onPage(at(k + 1))));
          }
        }
        edges_.push_back(std::move(edge));
      }
  }

  double clearanceAt(RealPoint here, Place place) const {
    double least = HUGE_VAL;
    for (const Edge& edge : edges_) {
      const bool isOn = edge.runsThrough(place);
      const auto consider = [&](Place other) {
        if (distance(other, place) > 0.05) least = std::min(least, length(onPage(other) - here));
      };
      if (!isOn && !edge.seen.empty())
        least = std::min(least, length(nearestOn(edge.seen, here) - here));
      // The middle of a hole is a place of its own.
      if (edge.isRound) consider(edge.middle());
      if (isOn) std::ranges::for_each(edge.isRound ? edge.quadrants() : edge.points, consider);
      // With round corners, the edge of another part that touches this one runs beside it.
      const bool isEnd =
          std::ranges::any_of(edge.points, [&](Place end) { return distance(end, place) < 0.05; });
      if (radius_ > 0 && isOn && !edge.isRound && !isEnd) least = 0;
    }
    return least;
  }

  void measure() {
    const Spot from = hand.oneOf(spots_);
    const bool isOne = hand.number(2);
    std::vector<Spot> others = spots_;
    std::erase_if(others, [&](const Spot& each) {
      return (each.part == from.part) != isOne || !isMeasured(from, each);
    });
    if (others.empty()) return;
    const Spot to = hand.oneOf(others);
    const RealPoint start = onPage(from.place), end = onPage(to.place);

    const std::vector<int> axes = axesBetween(from.place, to.place);
    const bool isAlongAxis = axes.size() == 1;
    const int way = hand.oneOf(axes);
    const int across = isAlongAxis ? (way + 1 + hand.number(2)) % 3 : 3 - axes[0] - axes[1];
    const auto isOnFace = [&](const Spot& each) {
      return across == each.part->depth && each.place[across] == each.part->high[across];
    };
    const bool isFlat =
        (isAlongAxis || (radius_ == 0 && isOne && isOnFace(from) && isOnFace(to))) &&
        hand.number(2);
    const bool isSlanted = isFlat || (radius_ == 0 && hand.number(3) == 0);
    const bool isHorizontal = across == 0 ? way == 2 : way == 0;
    // Along edges and between holes it is the same whichever plane is in use, but not from the
    // middle of one disc to that of another.
    const bool areInDiscs = from.part->isInDisc && to.part->isInDisc;
    const bool isAnyPlane =
        isSlanted && (isAlongAxis || (from.isHole() && to.isHole() && !areInDiscs));
    const int inUse = isAnyPlane ? hand.number(3) : across;
    // Where no edge joins blocks, the way between them may look as long across that plane as up.
    const RealPoint flat = matrix(inUse).inverted().mapVector(end - start);
    const bool looksAslant = std::abs(std::abs(flat.x) - std::abs(flat.y)) < 0.001 * length(flat);
    if (isAlongAxis && !isFlat && looksAslant && !isJoined(from, to)) return;
    ASSERT_TRUE(program->command(isFlat ? cmd::flatPlane : planes[inUse]));
    const double size =
        moved_.meanScale() *
        (isSlanted ? distance(from.place, to.place) : std::abs(from.place[way] - to.place[way]));
    const RealPoint aside = axes_[std::size_t(3 - across - way)];
    const document::NodeId dimension =
        MeasuringHand::measure(isSlanted      ? cmd::slantedDimensionTool
                               : isHorizontal ? cmd::horizontalDimensionTool
                                              : cmd::verticalDimensionTool,
                               {start, end}, (start + end) * 0.5 + aside * (8.0 * mm));
    if (!dimension) return;
    SCOPED_TRACE(told(from, to) + (isFlat ? " while drawing flat" : "") +
                 (radius_ ? " of round corners" : ""));
    // Nobody knows how high something hangs that touches nothing.
    if (from.part->whole == to.part->whole) EXPECT_NEAR(figureOf(dimension), size, 0.015);
    moveOther(from, to, dimension);
    (void)drawing().GetTransactionMgr()->Undo();
  }

  bool isJoined(const Spot& from, const Spot& to) const {
    return std::ranges::any_of(edges_, [&](const Edge& edge) {
      return !edge.seen.empty() && edge.runsThrough(from.place) && edge.runsThrough(to.place);
    });
  }
  std::string told(const Spot& from, const Spot& to) {
    return drawing().version().data().drawingProfile.GetName() + ", " +
           testing::PrintToString(from.place) + " to " + testing::PrintToString(to.place) +
           ", pixels of " + std::to_string(hand.pixel() / mm);
  }

  /// Whatever else is moved, the figure stays.
  void moveOther(const Spot& from, const Spot& to, document::NodeId dimension) {
    const Part& moved = parts_[std::size_t(hand.number(int(parts_.size())))];
    if (&moved == from.part || &moved == to.part || !moved.face.NodeInUse()) return;
    for (const Edge& edge : moved.edges())
      if (edge.runsThrough(from.place) || edge.runsThrough(to.place)) return;
    const double before = figureOf(dimension);
    EXPECT_TRUE(LogDistortMove({drawing(), {moved.face}}, at(7, 5)));
    EXPECT_EQ(figureOf(dimension), before) << "when another one was moved";
    (void)drawing().GetTransactionMgr()->Undo();
  }

  using Places = std::vector<RealPoint>;
  /// All nodes of a face and of the body behind it.
  struct Body {
    document::NodeId face;
    Places nodes;
  };
  std::vector<Body> bodies() {
    std::vector<Body> all;
    const document::Version& version = drawing().version();
    for (const document::Node* const piece : hand.objects()) {
      if (document::isPartOfDimension(version, *piece) || !piece->path) continue;
      const document::NodeId face = shapeOfBody(version, piece->id);
      auto body = std::ranges::find(all, face, &Body::face);
      if (body == all.end()) body = all.insert(all.end(), {face, {}});
      for (const Point node : piece->path->points)
        body->nodes.push_back(piece->transformation.map(RealPoint(node)));
    }
    return all;
  }
  static void expectSame(const Body& is, const Body& was, const Matrix& change = {}) {
    ASSERT_EQ(is.nodes.size(), was.nodes.size());
    double farthest = 0;
    for (std::size_t i = 0; i < is.nodes.size(); ++i)
      farthest = std::max(farthest, length(is.nodes[i] - change.map(was.nodes[i])));
    EXPECT_LT(farthest, 0.02 * mm);
  }

  void select(const std::vector<const Part*>& parts) {
    std::vector<document::NodeId> faces;
    for (const Part* const part : parts) faces.push_back(part->face.GetStaticID());
    tools::selectOnly(drawing(), faces);
  }
  /// Maybe as a group.
  void selectWhole() {
    if (hand.number(2))
      ASSERT_TRUE(program->command(cmd::selectAllObjects));
    else
      select(all());
    if (hand.number(3) == 0) ASSERT_TRUE(program->command(cmd::groupObjects));
  }
  std::vector<const Part*> all() const {
    std::vector<const Part*> all;
    for (const Part& part : parts_) all.push_back(&part);
    return all;
  }
  bool isBesideHandles(RealPoint place) {
    tools::SelectionBox box(program->view(), tools::SelectionBox::Use::measuring);
    for (int i = int(tools::Handle::bottomLeft); i <= int(tools::Handle::middle); ++i)
      if (length(box.current().shownAt(tools::Handle(i)) - place) < 12 * hand.pixel()) return true;
    return false;
  }
  /// Half as far away as the next corner, what is led can catch on the middle of a short side.
  bool isBesideMiddle(RealPoint place) const {
    return std::ranges::any_of(edges_, [&](const Edge& edge) {
      const RealPoint middle = (onPage(edge.points.front()) + onPage(edge.points.back())) * 0.5;
      return !edge.isRound && !hand.tells(place, middle);
    });
  }
  /// Whether he sees what he leads and where to.
  bool look(RealPoint from, RealPoint to, bool isFree = false) {
    return hand.look({from, to}, [&] {
      return length(to - from) > 16 * hand.pixel() && isClear(from) && (isFree || isClear(to)) &&
             !isBesideMiddle(from) && (isFree || !isBesideMiddle(to)) &&
             // From nearer, the lines are so wide that they cover others.
             hand.pixel() > 0.05 * mm;
    });
  }

  void moveWhole() {
    const RealPoint from = onPage(hand.oneOf(spots_).place);
    const RealPoint to = from + at(hand.between(-60, 60), hand.between(-60, 60));
    selectWhole();
    if (!look(from, to, true) || isBesideHandles(from)) return;
    const std::vector<Body> before = bodies();
    const Point start = hand.near(from), end = hand.near(to);
    const bool isCopied = hand.number(3) == 0;
    hand.hold(start, end);
    if (isCopied) test_input::click(program->view(), hand.pixelOf(end), test_input::Button::right);
    hand.release(end);
    if (isCopied) {
      const std::vector<Body> both = bodies();
      ASSERT_EQ(both.size(), 2 * before.size());
      // Copies may lie behind their originals.
      for (const Body& body : before)
        expectSame(*std::ranges::find(both, body.face, &Body::face), body);
      select(all());
      EXPECT_TRUE(LogObjectDelete(drawing()));
    }
    const std::vector<Body> now = bodies();
    const RealPoint way = now[0].nodes[0] - before[0].nodes[0];
    EXPECT_LT(length(way - (to - from)), 16 * hand.pixel());
    moved_ = Matrix::translation(way.x, way.y);
    for (std::size_t i = 0; i < before.size(); ++i) expectSame(now[i], before[i], moved_);
  }

  /// By a corner of the frame: that keeps the form of all.
  void scaleWhole() {
    selectWhole();
    const int number = 2 * hand.number(4), growth = hand.oneOf(std::vector{50, 150, 200});
    tools::SelectionBox box(program->view(), tools::SelectionBox::Use::measuring);
    const auto placeOf = [&](int corner) {
      return box.current().placeOf(tools::Handle(int(tools::Handle::bottomLeft) + corner % 8));
    };
    const RealPoint fixed = placeOf(number + 4), corner = placeOf(number);
    const RealPoint way = (corner - fixed) * (growth / 100.0 - 1);
    if (!hand.look({fixed, corner, corner + way}, [] { return true; })) return;
    const std::vector<Body> before = bodies();
    // Who misses it towards a corner of a part means that.
    const Point start =
        rounded(box.current().shownAt(tools::Handle(int(tools::Handle::bottomLeft) + number)));
    hand.drag(start, hand.near(start + way));
    const std::vector<Body> now = bodies();
    ASSERT_EQ(now.size(), before.size());
    // Pixels decide how large it is now.
    const auto reach = [&](const std::vector<Body>& bodies) {
      geometry::Box all;
      for (const Body& body : bodies)
        for (const RealPoint node : body.nodes) all.include(node);
      return all;
    };
    const geometry::Box was = reach(before), is = reach(now);
    const double scale = (is.right - is.left) / (was.right - was.left);
    const double least = std::min(was.right - was.left, was.top - was.bottom);
    EXPECT_NEAR(scale, growth / 100.0, 16 * hand.pixel() / least);
    moved_ = then(then(Matrix::translation(-was.left, -was.bottom), Matrix::scaling(scale, scale)),
                  Matrix::translation(is.left, is.bottom));
    for (std::size_t i = 0; i < before.size(); ++i) expectSame(now[i], before[i], moved_);
  }

  /// Some of the parts are laid onto another one.
  void moveSome() {
    std::vector<const Part*> held = all();
    std::erase_if(held, [&](const Part*) { return hand.number(2); });
    const Spot from = hand.oneOf(spots_), to = hand.oneOf(spots_);
    const auto isHeld = [&](const Part* part) { return std::ranges::count(held, part) > 0; };
    if (!isHeld(from.part) || isHeld(to.part) || from.isSide || to.isSide) return;
    select(held);
    const RealPoint start = onPage(from.place), end = onPage(to.place);
    if (!look(start, end) || isBesideHandles(start)) return;
    const std::vector<Body> before = bodies();
    SCOPED_TRACE(told(from, to));
    hand.dragNear(start, end);
    const std::vector<Body> now = bodies();
    for (std::size_t i = 0; i < before.size(); ++i) {
      const bool goesAlong = std::ranges::any_of(
          held, [&](const Part* part) { return part->face.GetStaticID() == before[i].face; });
      const RealPoint way = goesAlong ? end - start : RealPoint();
      expectSame(now[i], before[i], Matrix::translation(way.x, way.y));
    }
  }

  /// By a corner of its face, which others may share, until its edges reach to another one.
  void deepen() {
    const Spot from = hand.oneOf(spots_), to = hand.oneOf(spots_);
    const Part& part = *from.part;
    const RealPoint start = onPage(from.place), end = onPage(to.place);
    const bool isOnFace = !arePulledUp_ && from.place[part.depth] == part.high[part.depth];
    if (from.isHole() || part.isRound || !isOnFace || to.part == &part || to.isSide ||
        !look(start, end))
      return;
    // The tool shows how far it reaches already.
    const RealPoint middle(drawing().version().box(node(part.face.GetStaticID())).centre());
    const RealPoint back = onPage(part.atBack(part.high)) - onPage(part.high);
    if (length(middle + back - start) < 12 * hand.pixel()) return;
    SCOPED_TRACE(told(from, to));
    const std::vector<Body> before = bodies();
    select({&part});
    ASSERT_TRUE(program->command(cmd::extrudeTool));
    tools::newExtrusion() = {.type = effects::Extrusion::Type::parallelBack};
    hand.dragNear(start, end);
    const document::Version& version = drawing().version();
    const auto deep = effects::extrusionOf(version, *version.find(part.face.GetStaticID()));
    ASSERT_TRUE(deep);
    EXPECT_LT(length(RealPoint(deep->point) - (end - start)), 0.01 * mm);
    const std::vector<Body> now = bodies();
    for (std::size_t i = 0; i < before.size(); ++i)
      if (before[i].face != part.face.GetStaticID()) expectSame(now[i], before[i]);
  }

  void goOn() {
    using Intention = std::pair<const char*, void (BlockWalk::*)()>;
    static constexpr Intention intentions[] = {{"move the whole", &BlockWalk::moveWhole},
                                               {"scale the whole", &BlockWalk::scaleWhole},
                                               {"move some", &BlockWalk::moveSome},
                                               {"deepen", &BlockWalk::deepen}};
    const auto& [name, act] = intentions[hand.number(int(std::size(intentions)))];
    SCOPED_TRACE(name);
    const std::size_t steps = hand.steps();
    ASSERT_TRUE(program->command(cmd::pickTool));
    (this->*act)();
    const auto look = [&] {
      findEdges();
      findSpots();
    };
    const bool isElsewhere = !moved_.isIdentity();
    if (isElsewhere) look();
    for (int i = 0; i < 3 && isElsewhere; ++i) measure();
    while (hand.steps() > steps) ASSERT_TRUE(program->command(cmd::undo));
    moved_ = {};
    if (isElsewhere) look();
  }

  std::array<RealPoint, 3> axes_;
  /// What has become of the whole since it was built.
  Matrix moved_;
  Place toViewer_;
  bool isFilled_ = false;
  /// They stand on their shapes.
  bool arePulledUp_ = false;
  /// Of corners. They are measured along the axes, from so far that these look sharp.
  int radius_ = 0;
  std::vector<Part> parts_;
  std::vector<Edge> edges_;
  std::vector<Spot> spots_;
};

}  // namespace blocks

using blocks::BlockWalk;

TEST_P(BlockWalk, TellsHowLargeEachBlockIs) {
  for (int round = 0; round < 4; ++round) {
    SCOPED_TRACE(round);
    build(round);
    for (int i = 0; i < 40; ++i) measure();
    clear();
  }
}

TEST_P(BlockWalk, KeepsAssembliesTogether) {
  for (int round = 0; round < 2; ++round) {
    SCOPED_TRACE(round);
    build(round, false);
    for (int i = 0; i < 20; ++i) goOn();
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, BlockWalk, seeds(1));
INSTANTIATE_TEST_SUITE_P(AllProjections, BlockWalk, testing::Values(1001));
