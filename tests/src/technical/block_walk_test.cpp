// Machines of blocks, steps, discs and holes: whatever touches a part, the one that was measured is
// meant.
#include <array>
#include <numbers>

#include "document/DocumentData.h"
#include "document/operations/Objects.h"
#include "document/operations/Projection.h"
#include "document/operations/Transforms.h"
#include "effects/extrusion/Extrusion.h"
#include "fills/Fill.h"
#include "src/technical/MeasuringHand.h"

namespace blocks {

/// In millimetres along the axes x, y and z, which all come towards the viewer.
using Place = std::array<double, 3>;

Place operator+(Place a, Place b) {
  return {a[0] + b[0], a[1] + b[1], a[2] + b[2]};
}
Place operator*(Place a, double b) {
  return {a[0] * b, a[1] * b, a[2] * b};
}
double distance(Place a, Place b) {
  return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
}

struct Edge {
  std::vector<Place> points;
  bool isRound = false;
  /// Places of it on the page that are seen, side by side.
  std::vector<RealPoint> seen{};

  bool runsThrough(Place place) const {
    for (std::size_t i = 1; i < points.size(); ++i) {
      const Place &a = points[i - 1], &b = points[i];
      if (distance(a, place) + distance(b, place) < distance(a, b) + 0.05) return true;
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
  /// Whether it lies anywhere between a place and the viewer.
  bool hides(Place place, Place toViewer) const {
    double near = 1e-3, far = HUGE_VAL;
    for (int i = 0; i < 3; ++i) {
      near = std::max(near, (low[i] - place[i]) / toViewer[i]);
      far = std::min(far, (high[i] - place[i]) / toViewer[i]);
    }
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
  // Nobody measures chords, nor askew from a hole to what lies on another plane.
  const int across = 3 - axes[0] - axes[1];
  const auto isBeside = [&](const Spot& each) {
    return each.isHole() && each.part->depth != across;
  };
  return !isBeside(from) && !isBeside(to) && !(isOne && from.part->isRound);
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
                    z = matrix(1).mapVector({0, -1});
    axes_ = {x, y, z};
    toViewer_ = {cross(y, z), cross(z, x), cross(x, y)};
    toViewer_ = toViewer_ * (1 / distance(toViewer_, {}));
  }

  /// On which the axes other than this one lie.
  Matrix matrix(int across) { return planeOf(planesAcross[across]).GetMatrix(); }
  RealPoint onPage(Place place) const {
    return (axes_[0] * place[0] + axes_[1] * place[1] + axes_[2] * place[2]) * double(mm);
  }

  void build() {
    parts_.clear();
    isFilled_ = hand.number(2);
    radius_ = hand.number(3) ? 0 : 3 * mm;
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
    const int count = part.isRound || hasStep ? 1 : 2;
    for (int i = 0; i < count; ++i)
      for (int k = 0; k < count; ++k) {
        if (hand.number(2)) continue;
        Part hole = part;
        hole.isRound = true;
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
    const auto flat = [&](Place place) { return rounded(plane.inverted().map(onPage(place))); };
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
    const double depth = part.high[part.depth] - part.low[part.depth];
    if (depth > 0) {
      const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                    .point = rounded(axes_[part.depth] * (-depth * mm))};
      EXPECT_TRUE(LogExtrude({drawing(), {part.face}}, Each<effects::Extrusion>::alike(body)));
    }
    parts_.push_back(part);
  }

  void findSpots() {
    spots_.clear();
    const auto add = [&](const Part& part, Place place, bool isSide = false) {
      if (isSeen(place, part))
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

  void findEdges() {
    edges_.clear();
    for (const Part& part : parts_)
      for (Edge& edge : part.edges()) {
        for (std::size_t i = 1; i < edge.points.size(); ++i) {
          const Place &a = edge.points[i - 1], &b = edge.points[i];
          const int count = int(std::ceil(distance(a, b)));
          for (int k = 0; k < count; ++k) {
            const Place on = a + (b + a * -1) * ((k + 0.5) / count);
            if (isSeen(on, part)) edge.seen.push_back(onPage(on));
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
      if (!isOn)
        for (const RealPoint each : edge.seen) least = std::min(least, length(each - here));
      // The middle of a hole is a place of its own.
      if (edge.isRound)
        consider((edge.points[0] + edge.points[edge.points.size() / 2]) * 0.5);
      else if (isOn)
        std::ranges::for_each(edge.points, consider);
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
    // Along edges and between holes it is the same whichever plane is in use.
    const bool isAnyPlane = isSlanted && (isAlongAxis || (from.isHole() && to.isHole()));
    const int inUse = isAnyPlane ? hand.number(3) : across;
    ASSERT_TRUE(program->command(isFlat ? cmd::flatPlane : planes[inUse]));
    const double size =
        isSlanted ? distance(from.place, to.place) : std::abs(from.place[way] - to.place[way]);
    const RealPoint aside = axes_[std::size_t(3 - across - way)];
    const document::NodeId dimension =
        MeasuringHand::measure(isSlanted      ? cmd::slantedDimensionTool
                               : isHorizontal ? cmd::horizontalDimensionTool
                                              : cmd::verticalDimensionTool,
                               {start, end}, (start + end) * 0.5 + aside * (8.0 * mm));
    if (!dimension) return;
    SCOPED_TRACE(testing::PrintToString(from.place) + " to " + testing::PrintToString(to.place) +
                 (isFlat ? " while drawing flat" : "") + (radius_ ? " of round corners" : "") +
                 ", pixels of " + std::to_string(hand.pixel() / mm));
    EXPECT_NEAR(figureOf(dimension), size, 0.015);
    moveOther(from, to, dimension);
    (void)drawing().GetTransactionMgr()->Undo();
  }

  /// Whatever else is moved, the figure stays.
  void moveOther(const Spot& from, const Spot& to, document::NodeId dimension) {
    const Part& moved = parts_[std::size_t(hand.number(int(parts_.size())))];
    if (&moved == from.part || &moved == to.part) return;
    for (const Edge& edge : moved.edges())
      if (edge.runsThrough(from.place) || edge.runsThrough(to.place)) return;
    const double before = figureOf(dimension);
    EXPECT_TRUE(LogDistortMove({drawing(), {moved.face}}, at(7, 5)));
    EXPECT_EQ(figureOf(dimension), before) << "when another one was moved";
    (void)drawing().GetTransactionMgr()->Undo();
  }

  std::array<RealPoint, 3> axes_;
  Place toViewer_;
  bool isFilled_ = false;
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
    build();
    for (int i = 0; i < 40; ++i) measure();
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, BlockWalk, seeds(1));
