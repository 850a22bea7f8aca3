// A joiner or a metalworker draws benches, shelves and machine frames: each post by its foot, each
// rail by its end and each board by its top. He measures them, makes them longer, and moves, copies
// and removes parts: all lie where they should, and all dimensions are true.
#include <map>

#include "document/DocumentData.h"
#include "document/MeasuringGround.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "src/technical/BuildingHand.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"

namespace {

using document::NodeId;

class FrameWalk : public SeeingHand {
 protected:
  /// The first three have the number of the axis along which they are long.
  enum Kind { rail, deepRail, post, board };
  struct Part : Block {
    Part(Kind kind, Place low, Place high) : Block{low, high}, kind(kind) {}
    Kind kind;
    NodeId shape = document::noNode;

    bool isLong(int way) const { return kind == board ? way < 2 : way == kind; }
    Part moved(int way, double by) const {
      Part there = *this;
      there.low[way] += by;
      there.high[way] += by;
      return there;
    }
    /// Face to face.
    bool touches(const Part& other) const {
      int faces = 0;
      for (int i = 0; i < 3; ++i) {
        const double common = std::min(high[i], other.high[i]) - std::max(low[i], other.low[i]);
        if (common < -0.01) return false;
        faces += common < 0.01;
      }
      return faces == 1;
    }
  };
  using Parts = std::vector<Part>;
  struct Spot {
    NodeId part;
    int corner;
    Place place;
  };
  struct Size {
    NodeId dimension;
    Spot from, to;
    int way;
    bool isSlanted;
  };

  void build() {
    parts_.clear();
    sizes_.clear();
    hand.chooseProjection(3);
    const double width = hand.between(60, 110), depth = hand.between(35, 60),
                 height = hand.between(35, 80), side = hand.between(3, 6);
    Parts planned;
    for (const double y : {0., depth - side})
      for (const double x : {0., width - side})
        planned.push_back({post, {x, y, 0}, {x + side, y + side, height}});
    // The rails are as thick as the posts, or thinner and flush with them.
    const double thick = side - hand.number(2), high = hand.between(3, 6);
    const int levels = hand.between(1, 3);
    const bool hasShelves = hand.number(2), hasSides = hand.number(3);
    for (int i = 0; i < levels; ++i) {
      const double top = height - i * std::floor((height - 8) / levels), bottom = top - high;
      for (const double y : {0., depth - thick})
        planned.push_back({rail, {side, y, bottom}, {width - side, y + thick, top}});
      for (const double x : {0., width - thick})
        if (hasSides)
          planned.push_back({deepRail, {x, side, bottom}, {x + thick, depth - side, top}});
      if (hasShelves && i > 0)
        planned.push_back({board, {side, 0, top}, {width - side, depth, top + 2}});
    }
    // In an order in which it looks right.
    while (!planned.empty()) {
      const auto next = std::ranges::find_if(planned, [&](const Part& each) {
        return std::ranges::none_of(planned, [&](const Part& other) {
          return each.isInFrontOf(other) && !other.isInFrontOf(each);
        });
      });
      ASSERT_NE(next, planned.end());
      add(*next);
      planned.erase(next);
    }
    if (hand.number(3)) addTop(width, depth, height, hasSides);
  }
  void add(Part part) {
    const int axis = std::min<int>(part.kind, 2);
    const double depth = part.length(axis) * (axis == 1 ? 1 : -1);
    Place from = part.low, to = part.high;
    (axis == 1 ? to : from)[axis] = (axis == 1 ? from : to)[axis];
    constexpr EDrawingPlane planes[] = {EDrawingPlane::zy, EDrawingPlane::xy, EDrawingPlane::xz};
    part.shape = part.kind == post ? addBlock(part.low, part.high)
                                   : addBody(planes[axis], from, to, along(axis, depth),
                                             effects::Extrusion::Type::parallelBack);
    parts_.push_back(part);
  }
  /// A single board, or the one at the left or behind and copies of it. Those behind each other lie
  /// on the rails at the sides.
  void addTop(double width, double depth, double height, bool hasSides) {
    const double over = hand.number(4), thick = hand.between(2, 3), gap = hand.between(1, 4);
    const int count = hand.between(1, 5), way = hand.number(2) && hasSides;
    Part first{board, {-over, -over, height}, {width + over, depth + over, height + thick}};
    const double size = std::floor((first.length(way) - gap * (count - 1)) / count);
    (way == 0 ? first.high[0] : first.low[1]) =
        way == 0 ? first.low[0] + size : first.high[1] - size;
    add(first);
    copy(parts_.back(), way, (size + gap) * (way == 0 ? 1 : -1), count - 1);
  }
  /// The first copy is moved to its place, and the next ones go on in the same way.
  void copy(Part part, int way, double step, int count) {
    const auto place = [&] { return node(part.shape).transformation.map(RealPoint()); };
    tools::selectOnly(drawing(), {part.shape});
    for (int i = 0; i < count; ++i) {
      const RealPoint wanted = place() + onPage(along(way, step));
      ASSERT_TRUE(program->command(cmd::duplicate));
      part = part.moved(way, step);
      part.shape = document::shapeOfBody(drawing().version(), drawing().selection().first());
      if (i == 0) EXPECT_TRUE(LogDistortMove(drawing(), rounded(wanted - place())));
      parts_.push_back(part);
    }
  }

  void look() {
    lookAt({parts_.begin(), parts_.end()});
    spots_.clear();
    for (const Part& part : parts_)
      for (int i = 0; i < 8; ++i)
        if (isSeen(part.corner(i))) spots_.push_back({part.shape, i, part.corner(i)});
  }

  void measure() {
    const int across = hand.number(3), first = across == 0, last = across == 2 ? 1 : 2;
    const int way = hand.number(2) ? first : last, aside = first + last - way;
    // On the faces that are seen on this plane.
    std::vector<Spot> spots = spots_;
    std::erase_if(spots, [&](const Spot& each) {
      return (each.corner >> across & 1) == (across == 1) || !isAlone(each.place);
    });
    if (spots.empty()) return;
    Spot from = hand.oneOf(spots);
    const bool isOne = hand.number(2);
    std::erase_if(spots, [&](const Spot& each) {
      return (each.part == from.part) != isOne ||
             std::abs(each.place[across] - from.place[across]) > 0.01;
    });
    if (spots.empty()) return;
    Spot to = hand.oneOf(spots);
    const double size = std::abs(to.place[way] - from.place[way]),
                 askew = std::abs(to.place[aside] - from.place[aside]);
    // As far to one side as to the other it looks like an edge that leads into the depth.
    if (size < 1 || std::abs(size - askew) < 0.01) return;
    const bool isSlanted = askew < 0.01 && hand.number(2);
    for (Spot* const spot : {&from, &to})
      if (!isSlanted && hand.number(2)) slide(*spot, aside);
    constexpr UINT planes[] = {cmd::planeZY, cmd::planeXY, cmd::planeXZ};
    ASSERT_TRUE(program->command(planes[across]));
    const RealPoint start = onPage(from.place), end = onPage(to.place);
    const NodeId dimension =
        MeasuringHand::measure(isSlanted      ? cmd::slantedDimensionTool
                               : way == first ? cmd::horizontalDimensionTool
                                              : cmd::verticalDimensionTool,
                               {start, end}, (start + end) * 0.5 + onPage(along(aside, -10)));
    if (!dimension) return;
    tell("measured", dimension, way, size);
    EXPECT_NEAR(figureOf(dimension), size, 0.015)
        << testing::PrintToString(from.place) << testing::PrintToString(to.place) << done_;
    holdOn(from, dimension, document::LinkRole::start, way);
    holdOn(to, dimension, document::LinkRole::end, way);
    sizes_.push_back({dimension, from, to, way, isSlanted});
  }
  /// Anywhere on the side that runs along an axis from there.
  void slide(Spot& spot, int way) {
    const Part& part = *find(spot.part);
    Place place = spot.place;
    place[way] = std::lerp(part.low[way], part.high[way], 0.1 * hand.between(2, 8));
    if (isSeen(place) && isAlone(place)) spot.place = place;
  }
  /// Where parts touch each other, either of them may be meant.
  void holdOn(Spot& spot, NodeId dimension, document::LinkRole end, int way) {
    const NodeId tied = node(dimension).details->links.find(end);
    const Part* const part =
        tied ? find(document::shapeOfBody(drawing().version(), tied)) : nullptr;
    ASSERT_TRUE(part) << done_;
    spot.part = part->shape;
    constexpr std::array corners{0, 1, 2, 3, 4, 5, 6, 7};
    spot.corner = std::ranges::min(corners, {}, [&](int each) {
      const Place corner = part->corner(each);
      return std::pair(std::round(100 * std::abs(corner[way] - spot.place[way])),
                       distance(corner, spot.place));
    });
  }

  const Part* find(NodeId shape) const {
    const auto found = std::ranges::find(parts_, shape, &Part::shape);
    return found == parts_.end() ? nullptr : &*found;
  }
  /// Whether each has a room of its own, none covers what lies in front of it, and none hangs in
  /// the air.
  static bool isRight(const Parts& parts) {
    for (std::size_t i = 0; i < parts.size(); ++i) {
      for (std::size_t k = 0; k < i; ++k)
        if (!parts[i].isInFrontOf(parts[k])) return false;
      const auto isHeld = [&](const Part& other) { return other.touches(parts[i]); };
      if (parts[i].low[2] > 0 && std::ranges::none_of(parts, isHeld)) return false;
    }
    return true;
  }

  void change() {
    if (parts_.size() < 5) return;
    const std::size_t number = std::size_t(hand.number(int(parts_.size())));
    const Part part = parts_[number];
    const int way = hand.number(3), kind = hand.number(7);
    const double ahead = way == 1 ? -1 : 1;
    Parts changed = parts_;
    if (kind < 3) {
      if (part.isLong(way)) lengthen(part, way, ahead * hand.between(2, 15));
    } else if (kind == 3) {
      if (part.kind == board && way < 2) pull(number, way, ahead * hand.between(2, 9));
    } else if (kind == 4 && part.kind != post) {
      // Who takes a post away doesn't leave its rails in the air.
      changed.erase(changed.begin() + std::ptrdiff_t(number));
      if (!isRight(changed)) return;
      tell("removed", part.shape, 0, 0);
      parts_ = changed;
      EXPECT_TRUE(LogObjectDelete({drawing(), drawing().handles({part.shape})}));
    } else if (part.kind == post || part.isLong(way) != (part.kind == board)) {
      // Boards lie side by side, and rails above each other, as rungs do.
    } else if (kind == 5) {
      const int count = hand.between(1, 3);
      const double step = ahead * (part.length(way) + hand.between(1, 9));
      for (int i = 1; i <= count; ++i) changed.push_back(part.moved(way, i * step));
      if (part.length(way) > 30 || !isRight(changed)) return;
      tell("copied", part.shape, way, step);
      copy(part, way, step, count);
    } else {
      const double by = hand.between(1, 9) * (hand.number(2) ? 1 : -1);
      changed[number] = part.moved(way, by);
      if (!isRight(changed)) return;
      tell("moved", part.shape, way, by);
      parts_ = changed;
      move({part.shape}, way, by);
    }
  }
  void move(const std::vector<NodeId>& shapes, int way, double by) {
    tools::selectOnly(drawing(), shapes);
    moveAlong(way, by);
  }

  /// All becomes longer from the middle of a part on: what lies beyond is moved, with the rails
  /// that end there.
  void lengthen(const Part& at, int way, double by) {
    const double cut = (at.low[way] + at.high[way]) / 2;
    Parts changed = parts_, longer;
    std::vector<NodeId> moved;
    for (Part& part : changed) {
      const bool isLow = part.high[way] <= cut, isHigh = part.low[way] >= cut;
      if (way == 1 ? isHigh : isLow) continue;
      const bool isCut = !isLow && !isHigh;
      if (isCut && !part.isLong(way)) return;
      if (!isCut || part.kind < post) moved.push_back(part.shape);
      if (isCut) {
        (way == 1 ? part.low : part.high)[way] += by;
        longer.push_back(part);
      } else {
        part = part.moved(way, by);
      }
    }
    tell("longer", at.shape, way, by);
    parts_ = changed;
    if (!moved.empty()) move(moved, way, by);
    for (const Part& part : longer) {
      tools::selectOnly(drawing(), {part.shape});
      const double size = part.length(way);
      if (part.kind == board) {
        constexpr int left = 4, top = 2;
        program->app().GetAppPrefs().SetAnchor(way == 0 ? left : top);
        const auto& fields = frame().fieldsOf(cmd::objectSize);
        std::get<framework::NumberField>(fields[std::size_t(way)]).change(size * mm);
        continue;
      }
      using enum effects::Extrusion::Type;
      const effects::Extrusion body{.type = part.kind == post ? parallelFront : parallelBack,
                                    .point = rounded(onPage(along(way, way ? size : -size)))};
      EXPECT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
    }
  }

  /// By a handle of the frame around a board.
  void pull(std::size_t number, int way, double wanted) {
    Parts changed = parts_;
    Part& part = changed[number];
    const RealPoint unit = onPage(along(way, 1)), corner = onPage(part.corner(way == 1 ? 5 : 7)),
                    half = onPage(along(1 - way, part.length(1 - way) / 2));
    double& end = (way == 1 ? part.low : part.high)[way];
    end += wanted;
    const bool seesHandles = hand.look({corner, corner + unit * wanted, onPage(part.low)},
                                       [&] { return length(half) > 16 * hand.pixel(); });
    if (!seesHandles || !isRight(changed)) return;
    tell("pulled", part.shape, way, wanted);
    ASSERT_TRUE(program->command(cmd::planeXZ) && program->command(cmd::pickTool));
    tools::selectOnly(drawing(), {part.shape});
    tools::SelectionBox frame(program->view(), tools::SelectionBox::Use::measuring);
    const RealPoint handle =
        frame.current().shownAt(way == 0 ? tools::Handle::right : tools::Handle::bottom);
    hand.drag(rounded(handle), hand.near(handle + unit * wanted));
    // Nobody hits a length exactly, and the pointer keeps to corners: what he got is true now.
    const document::MeasuringGround top(planeOf(EDrawingPlane::xz));
    const RealPoint size = top.sizeOf(drawing().version(), {part.shape});
    end += ((way == 0 ? size.x : size.y) / mm - part.length(way)) * (way == 1 ? -1 : 1);
    if (isRight(changed))
      parts_ = changed;
    else
      ASSERT_TRUE(program->command(cmd::undo));
  }

  void check() {
    std::map<NodeId, std::vector<RealPoint>> drawn;
    for (const document::Node* const piece : hand.objects())
      for (std::size_t i = 0; piece->path && i < piece->path->points.size(); ++i)
        drawn[document::shapeOfBody(drawing().version(), piece->id)].push_back(
            piece->transformation.map(RealPoint(piece->path->points[i])));
    for (const Part& part : parts_)
      for (int i = 0; i < 8; ++i) {
        const auto isThere = [&](RealPoint each) {
          return length(each - onPage(part.corner(i))) < 0.02 * mm;
        };
        // No side shows the corner at the left, behind and below.
        EXPECT_TRUE(i == 2 || std::ranges::any_of(drawn[part.shape], isThere))
            << "corner " << i << " of " << part.shape << done_;
      }
    std::erase_if(sizes_, [&](const Size& each) {
      const Part *const from = find(each.from.part), *const to = find(each.to.part);
      if (!from || !to) return true;
      const Place start = from->corner(each.from.corner), end = to->corner(each.to.corner);
      const double size = std::abs(end[each.way] - start[each.way]);
      // It isn't straight any more.
      if (each.isSlanted && distance(start, end) > size + 0.001) return true;
      EXPECT_NEAR(figureOf(each.dimension), size, 0.015) << each.dimension << done_;
      return false;
    });
  }

  /// For whoever looks for a fault.
  void tell(const char* what, NodeId id, int way, double by) {
    done_ += std::string("\n  ") + what + " " + std::to_string(id) + ", axis " +
             std::to_string(way) + ", " + std::to_string(by) + " mm";
  }

  Parts parts_;
  std::vector<Spot> spots_;
  std::vector<Size> sizes_;
  std::string done_;
};

}  // namespace

TEST_P(FrameWalk, TellsHowLargeAFrameIsWhateverBecomesOfIt) {
  for (int round = 0; round < 3; ++round) {
    build();
    done_ = " in round " + std::to_string(round) + ":";
    for (int i = 0; i < 12 && !HasFailure(); ++i) {
      look();
      for (int k = 0; k < 3 && !HasFailure(); ++k) measure();
      change();
      check();
    }
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, FrameWalk, seeds(1));
