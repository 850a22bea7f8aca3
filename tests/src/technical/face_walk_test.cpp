// Lamps, terminals and bosses stand on a door, a wall or a housing, whichever way that faces. They
// are measured on it, and the figures stay true whatever is moved or made longer, and in a drawing
// that was opened again.
#include "document/PointSharing.h"
#include "document/operations/Transforms.h"
#include "fills/Alike.h"
#include "src/technical/BuildingHand.h"

namespace {

using document::NodeId;

class FaceWalk : public BuildingHand {
 protected:
  struct Part {
    NodeId shape;
    Place low, high;
    bool isRound;
    /// The one on which it stands.
    std::size_t below;
    /// How far it has come off its place.
    double lifted = 0;
  };
  /// On the seen end of a part, or a corner at its foot: from 0 to 2 across and up.
  struct Spot {
    std::size_t part;
    int across = 0, up = 0;
    bool isFoot = false;
  };
  struct Measured {
    NodeId dimension;
    Spot from, to;
    /// Across, up or slanted.
    int way;
    /// What sticks out as far as the other one is measured there, and not at its foot.
    bool isOnEnds;
  };
  struct Thing {
    Place corner{}, size{};
    bool isRound = false;
    /// How high it is, if there is one.
    std::optional<double> head{};
  };

  Place placeOf(const Spot& spot) const {
    const Part& part = parts_[spot.part];
    return {std::lerp(part.low[0], part.high[0], spot.across / 2.0),
            std::lerp(part.low[1], part.high[1], spot.up / 2.0),
            spot.isFoot ? part.low[2] : part.high[2]};
  }
  double sizeOf(const Measured& each) const {
    const Place from = placeOf(each.from), to = placeOf(each.to);
    return each.way < 2
               ? std::abs(to[each.way] - from[each.way])
               : std::hypot(to[0] - from[0], to[1] - from[1], each.isOnEnds ? to[2] - from[2] : 0);
  }

  void add(Place low, Place size, bool isRound = false, std::size_t below = 0) {
    const Place high{low[0] + size[0], low[1] + size[1], low[2] + size[2]};
    parts_.push_back({addBlock(low, high, isRound), low, high, isRound, below});
  }

  /// An outline, a plate, or a housing that was drawn by its back or its front.
  void addBase() {
    enum { outline, plate, fromBack, fromFront };
    const int kind = hand.number(4);
    add({}, {100, 70, kind == fromBack ? hand.between(3, 30) * 1.0 : 0});
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack,
                                  .point = rounded(onPage({0, 0, -20}))};
    if (kind == outline) EXPECT_TRUE(LogLook(drawing(), fills::alike(fills::Fill())));
    if (kind == fromFront)
      EXPECT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
  }
  Thing someThing() {
    Thing thing;
    for (const int axis : {0, 1}) {
      thing.corner[axis] = hand.between(5, 11);
      thing.size[axis] = hand.between(5, 18);
    }
    thing.isRound = hand.number(2);
    if (thing.isRound) thing.size[1] = thing.size[0];
    if (hand.number(4) == 0) return thing;
    thing.size[2] = hand.between(2, 25);
    // Not as high as it is set in: corners of both would be seen in line.
    if (std::min(thing.size[0], thing.size[1]) >= 8 && hand.number(3) == 0)
      thing.head = hand.number(3) ? hand.between(3, 10) : 0;
    return thing;
  }
  void build() {
    parts_.clear();
    measured_.clear();
    steps_.clear();
    hand.chooseProjection(3);
    face = hand.oneOf(std::vector(slantingPlanes.begin(), slantingPlanes.end()));
    addBase();
    away_ = planeOf(face).GetInverseMatrix().mapVector(wayOut());
    // What is farther away is drawn first.
    for (const int row : {1, 0}) {
      Thing thing = someThing();
      for (const int column : {2, 1, 0}) {
        // Often like the one beside it.
        if (hand.number(2)) thing = someThing();
        if (hand.number(4) == 0) continue;
        const double left = 32 * (away_.x > 0 ? column : 2 - column) + thing.corner[0];
        const double low = 32 * (away_.y > 0 ? row : 1 - row) + thing.corner[1];
        add({left, low, parts_[0].high[2]}, thing.size, thing.isRound);
        if (thing.head)
          add({left + 2, low + 2, parts_.back().high[2]},
              {thing.size[0] - 4, thing.size[1] - 4, *thing.head}, thing.isRound,
              parts_.size() - 1);
      }
    }
  }

  void lookAtAll() {
    seen.clear();
    const document::Version& version = drawing().version();
    for (const document::Node* const piece : hand.objects()) {
      const bool isCovered = document::wayToTop(version, *piece) != RealPoint();
      if (piece->path && !isCovered && !document::isPartOfDimension(version, *piece)) see(*piece);
    }
  }
  Spot someSpot() {
    Spot spot{std::size_t(hand.number(int(parts_.size())))};
    const Part& part = parts_[spot.part];
    const int across = 2 * hand.number(2), up = 2 * hand.number(2), kind = hand.number(4);
    // In the middle, or where it reaches farthest.
    spot.across = part.isRound && kind != 0 ? 1 : across;
    spot.up = part.isRound && kind != 1 ? 1 : up;
    // The corner behind it isn't seen.
    const bool isBehind = across == (away_.x > 0 ? 2 : 0) && up == (away_.y > 0 ? 2 : 0);
    spot.isFoot = !part.isRound && part.high[2] > part.low[2] && !isBehind && kind == 0;
    return spot;
  }
  /// Whether a corner or a middle of another part, nearer or farther away, is seen right there, or
  /// the edge of the base: nothing tells which one is meant, and the dimension may hold on that.
  bool isInLine(const Spot& spot) {
    const Place place = placeOf(spot);
    const auto& [low, high] = std::tie(parts_[0].low, parts_[0].high);
    const geometry::Box face(low[0], low[1], high[0], high[1]);
    const double out = place[2] - high[2];
    const RealPoint behind = RealPoint{place[0], place[1]} + away_ * out;
    if (out > 0 && face.grown(0.02).contains(behind) && !face.grown(-0.02).contains(behind))
      return true;
    for (std::size_t i = 0; i < parts_.size(); ++i)
      for (int k = 0; k < 18 && i != spot.part; ++k) {
        const Place other = placeOf({i, k % 3, k / 3 % 3, k > 8});
        if (other != place && document::isSamePlace(onPage(other), onPage(place))) return true;
      }
    return false;
  }
  void measure() {
    const Spot from = someSpot(), to = someSpot();
    const Place start = placeOf(from), end = placeOf(to);
    Measured made{document::noNode, from, to, hand.number(3), start[2] == end[2]};
    // Nobody sees above which place something hovers that has come off its face.
    const bool hovers =
        parts_[from.part].lifted != parts_[0].lifted || parts_[to.part].lifted != parts_[0].lifted;
    if (from.part == to.part || hovers || sizeOf(made) < 3 || isInLine(from) || isInLine(to) ||
        isHidden(parts_[from.part].shape, start) || isHidden(parts_[to.part].shape, end))
      return;
    ASSERT_TRUE(program->command(face == EDrawingPlane::xy   ? cmd::planeXY
                                 : face == EDrawingPlane::zy ? cmd::planeZY
                                                             : cmd::planeXZ));
    constexpr UINT tools[] = {cmd::horizontalDimensionTool, cmd::verticalDimensionTool,
                              cmd::slantedDimensionTool};
    const RealPoint beside = onPage(made.way == 1 ? Place{-12, 0, 0} : Place{0, -12, 0});
    made.dimension = MeasuringHand::measure(tools[made.way], {onPage(start), onPage(end)},
                                            (onPage(start) + onPage(end)) * 0.5 + beside);
    if (!made.dimension) return;
    measured_.push_back(made);
    check(made);
  }
  void check(const Measured& each) {
    EXPECT_NEAR(figureOf(each.dimension), sizeOf(each), 0.025)
        << profile().GetName() << ", face " << int(face) << ", from part " << each.from.part
        << " at " << testing::PrintToString(placeOf(each.from)) << " to " << each.to.part << " at "
        << testing::PrintToString(placeOf(each.to)) << ", way " << each.way << ", after" << steps_;
  }

  /// With all that stands on it.
  std::vector<std::size_t> withThoseOn(std::size_t part) const {
    std::vector<std::size_t> all{part};
    for (std::size_t i = part + 1; i < parts_.size(); ++i)
      if (std::ranges::count(all, parts_[i].below)) all.push_back(i);
    return all;
  }
  /// Whether it stays on what it stands on, and beside all others there.
  bool fits(const Part& part, Place step) const {
    const Part& below = parts_[part.below];
    const auto isWithin = [&](int axis) {
      return part.low[axis] + step[axis] >= below.low[axis] &&
             part.high[axis] + step[axis] <= below.high[axis];
    };
    const auto isBeside = [&](const Part& other, int axis) {
      return part.high[axis] + step[axis] <= other.low[axis] ||
             part.low[axis] + step[axis] >= other.high[axis];
    };
    return isWithin(0) && isWithin(1) && std::ranges::all_of(parts_, [&](const Part& other) {
             return &other == &part || &other == &below || other.below != part.below ||
                    isBeside(other, 0) || isBeside(other, 1);
           });
  }
  void move(std::size_t part) {
    const int axis = hand.number(3), size = hand.between(2, 8);
    Place step{};
    step[axis] = axis == 2 || hand.number(2) ? size : -size;
    if (part > 0 && !fits(parts_[part], step)) return;
    std::vector<NodeId> moved;
    for (const std::size_t i : withThoseOn(part)) {
      for (const int each : {0, 1, 2}) {
        parts_[i].low[each] += step[each];
        parts_[i].high[each] += step[each];
      }
      parts_[i].lifted += step[2];
      moved.push_back(parts_[i].shape);
    }
    // An axis that leads out of the face lies on the others.
    const EDrawingPlane beside = face == EDrawingPlane::xy ? EDrawingPlane::zy : EDrawingPlane::xy;
    EXPECT_TRUE(LogDistortMove({drawing(), drawing().handles(moved)}, rounded(onPage(step)), false,
                               planeOf(axis == 2 ? beside : face).GetMatrix()));
    steps_ += " moving " + std::to_string(part) + " by " + testing::PrintToString(step);
  }
  void lengthen(Part& part) {
    part.high[2] += hand.between(1, 9);
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = rounded(onPage({0, 0, part.high[2] - part.low[2]}))};
    EXPECT_TRUE(LogExtrude({drawing(), drawing().handles({part.shape})},
                           Each<effects::Extrusion>::alike(body)));
    steps_ += " lengthening " + std::to_string(&part - parts_.data());
  }
  void changeSomething() {
    const std::size_t i = std::size_t(hand.number(int(parts_.size())));
    Part& part = parts_[i];
    const int what = hand.number(6);
    if (what == 0) {
      const auto numbers = reopen();
      for (Part& each : parts_) each.shape = numbers.at(each.shape);
      for (Measured& each : measured_) each.dimension = numbers.at(each.dimension);
      steps_ += " opening it again";
    } else if (what < 3 && i > 0 && part.high[2] > part.low[2] && withThoseOn(i).size() == 1) {
      lengthen(part);
    } else {
      move(i);
    }
    program->settle();
    for (const Measured& each : measured_) check(each);
  }

  /// What sticks out of the face is seen shifted that way on it.
  RealPoint away_;
  std::vector<Part> parts_;
  std::vector<Measured> measured_;
  std::string steps_;
};

}  // namespace

TEST_P(FaceWalk, TellsWhereThingsStandOnAFace) {
  for (int round = 0; round < 3; ++round) {
    SCOPED_TRACE(round);
    build();
    for (int i = 0; i < 8; ++i) {
      lookAtAll();
      for (int k = 0; k < 5; ++k) measure();
      changeSomething();
    }
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, FaceWalk, seeds(1));
