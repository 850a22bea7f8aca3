// Machines, cabinets and benches stand in a hall, as groups, symbols or clones. They are copied in
// rows, moved, spread, made smaller and changed: each stands where it should, and all distances
// between them and to the walls are true.
#include <numeric>

#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/operations/Containers.h"
#include "document/operations/Pages.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "src/technical/BuildingHand.h"
#include "tools/base/Pointing.h"

namespace {

using document::NodeId;
using Numbers = std::vector<std::size_t>;

// Keeps a model of the hall in millimetres: designs as lists of blocks, machines that have a
// place, a size and a design, and dimensions between two corners. Copies and moves are tried on
// the model first and given up if something would be covered; then the tools do the same in the
// drawing. check() maps the corners of the model to the page and looks for them among the drawn
// points, and compares the figures of dimensions with the distances in the model.
class HallWalk : public SeeingHand {
 protected:
  /// Symbols follow all others of their design, and clones their original.
  enum Kind { wall, group, symbol, original, clone };
  struct Machine {
    NodeId object;
    Kind kind;
    /// Of the lower end of its blocks, and how large it is drawn.
    Place at;
    // Index into designs_. Symbols and clones share it with those they follow, while a copied
    // group gets one of its own.
    std::size_t design;
    double size = 1;
  };
  using Machines = std::vector<Machine>;
  // Indexes into machines_ and into the blocks of its design. They stay good for a round, as
  // machines are added at the end and none is taken out before build() starts anew.
  struct Spot {
    std::size_t machine, block;
    int corner;
  };
  struct Distance {
    NodeId dimension;
    Spot from, to;
    // The axis that is measured: 0 from left to right, 1 from front to back.
    int way;
  };

  const std::vector<Block>& blocksOf(const Machine& machine) const {
    return designs_[machine.design];
  }
  // Size counts from the place of the machine: at 10 and with size 0.8, a block from 4 to 20 goes
  // from 13.2 to 26.
  static Block placed(const Machine& machine, const Block& block) {
    Block there;
    for (int i = 0; i < 3; ++i) {
      there.low[i] = machine.at[i] + block.low[i] * machine.size;
      there.high[i] = machine.at[i] + block.high[i] * machine.size;
    }
    return there;
  }
  Place placeOf(const Spot& spot) const {
    const Machine& machine = machines_[spot.machine];
    return placed(machine, blocksOf(machine)[spot.block]).corner(spot.corner);
  }
  // Blocks are joined in the measures of the design and placed once at the end, so that place and
  // size count a single time.
  Block roomOf(const Machine& machine) const {
    Block room = blocksOf(machine).front();
    for (const Block& each : blocksOf(machine))
      for (int i = 0; i < 3; ++i) {
        room.low[i] = std::min(room.low[i], each.low[i]);
        room.high[i] = std::max(room.high[i], each.high[i]);
      }
    return placed(machine, room);
  }
  /// Whether each has a room of its own, and none covers what stands in front of it.
  bool isRight(const Machines& machines) const {
    // The list is in the order of drawing, and later ones lie over earlier ones. So a machine has
    // to be in front of all that come before it, not just of the last.
    for (std::size_t i = 0; i < machines.size(); ++i)
      for (std::size_t k = 0; k < i; ++k)
        if (!roomOf(machines[i]).isInFrontOf(roomOf(machines[k]))) return false;
    return true;
  }
  static Machine moved(Machine machine, Place way) {
    for (int i = 0; i < 3; ++i) machine.at[i] += way[i];
    return machine;
  }

  /// Its blocks in the order in which they are drawn.
  std::vector<Block> someDesign() {
    // Two rules hold for all three kinds: the first block stands on the ground, as cornerOf()
    // finds a machine by it, and the last one is on top, as drag() grabs it and raise() makes it
    // higher. Even the narrowest machine, 20 mm wide, has 5 mm between its heads: one ends at 7
    // and the other begins at 12.
    const double width = hand.between(20, 34), depth = hand.between(14, 24),
                 height = hand.between(12, 30), thick = hand.between(2, 4),
                 head = hand.between(6, 14), over = hand.number(3);
    const int kind = hand.number(3);
    // A machine with two heads.
    if (kind == 0)
      return {{{0, 0, 0}, {width, depth, height}},
              {{over, over + 1, height}, {7, depth - over, height + head}},
              {{width - 8, over, height}, {width - over, depth - over, height + head - 3}}};
    // A cabinet on its plinth, with a case on it.
    if (kind == 1)
      return {{{over, over, 0}, {width - over, depth - over, thick}},
              {{0, 0, thick}, {width, depth, thick + height}},
              {{3, 4, thick + height}, {width - 5, depth - 2, thick + height + head}}};
    // A bench with a vice.
    return {{{over, over, 0}, {over + thick, depth - over, height}},
            {{width - over - thick, over, 0}, {width - over, depth - over, height}},
            {{0, 0, height}, {width, depth, height + thick}},
            {{width - 9, 0, height + thick}, {width - 4, 5, height + thick + 4}}};
  }
  void add(Place at, const std::vector<Block>& design, Kind kind) {
    std::vector<NodeId> parts;
    // It has no node until its blocks are put together. The design number is the index that the
    // push below will fill.
    const Machine machine{document::noNode, kind, at, designs_.size()};
    for (const Block& each : design) {
      const Block block = placed(machine, each);
      parts.push_back(addBlock(block.low, block.high));
    }
    designs_.push_back(design);
    machines_.push_back(machine);
    tools::selectOnly(drawing(), parts);
    // The clone is made while the blocks are still loose, then grouped and put beside them. Only
    // then are the blocks selected again, to be grouped as the original. The original comes first
    // in machines_, on which raise() relies.
    if (kind == original) {
      // The next one is made of clones of its blocks.
      ASSERT_TRUE(program->command(cmd::clone) && program->command(cmd::groupObjects));
      const double gap = hand.between(3, 20);
      addCopy({document::noNode, clone, at, machine.design}, along(0, stepBeside(machine, 0, gap)));
      moveToPlace();
      tools::selectOnly(drawing(), parts);
    }
    if (kind == symbol) EXPECT_TRUE(LogSymbolCreate(drawing(), ""));
    if (kind == group || kind == original) EXPECT_TRUE(program->command(cmd::groupObjects));
    // With an original the clone is already last in the list, so the new machine is found by its
    // missing node.
    std::ranges::find(machines_, document::noNode, &Machine::object)->object =
        drawing().selection().first();
  }
  // The copy has to be selected when this is called. A copied original has no clones, so it counts
  // as a group, and a group gets its own design: otherwise raising one would raise the other in
  // the model too.
  void addCopy(const Machine& machine, Place way) {
    Machine copy = moved(machine, way);
    copy.object = drawing().selection().first();
    if (copy.kind == original) copy.kind = group;
    if (copy.kind == group) {
      designs_.push_back(std::vector(blocksOf(copy)));
      copy.design = designs_.size() - 1;
    }
    machines_.push_back(copy);
  }
  /// The last one, which is selected.
  void moveToPlace() {
    // Where a command drops a copy doesn't matter: it goes the way from where its first block is
    // drawn to where the model has it.
    const Machine& machine = machines_.back();
    const RealPoint wanted = onPage(placed(machine, blocksOf(machine).front()).low);
    EXPECT_TRUE(LogDistortMove(drawing(), rounded(wanted - cornerOf(machine.object))));
  }
  /// Rows are drawn from the back to the front, and from the left to the right.
  void build() {
    machines_.clear();
    designs_.clear();
    distances_.clear();
    hand.chooseProjection(3);
    tell("in " + std::to_string(onPage({1, 0, 0}).y / mm));
    // The ground is a block without height, and some rounds do without it. Ground and walls come
    // before all machines, so that change() can leave them out by their count.
    if (hand.number(2)) add({-130, -95, 0}, {{{0, 0, 0}, {250, 190, 0}}}, wall);
    add({-130, 85, 0}, {{{0, 0, 0}, {250, 4, 40}}}, wall);
    add({-130, -95, 0}, {{{0, 0, 0}, {4, 180, 40}}}, wall);
    // A machine starts at most 9 mm behind the line of its row and is at most 24 mm deep. So the
    // row at -5 ends by 28, before the one at 45 begins.
    for (const double back : {45., -5., -55.}) {
      const double left = hand.between(-110, -95), front = back + hand.between(0, 9);
      // Group, symbol or original: this rests on the order of Kind, as does the comparison in
      // shrink().
      const Kind kind = Kind(hand.between(group, original));
      add({left, front, 0}, someDesign(), kind);
      // After an original the last machine is its clone, so the row is made of copies of that one.
      copyInRow(machines_.size() - 1, 0, hand.between(3, 20), hand.between(1, 3));
    }
    check();
  }

  /// The places of each block, in the order in which they were drawn.
  std::vector<std::pair<NodeId, std::vector<RealPoint>>> drawn(NodeId machine) {
    // The order in which shapes turn up has to be kept, because check() compares them one by one
    // with the blocks of the design. A shape can be shown in several pieces, whose points are
    // gathered under it.
    std::vector<std::pair<NodeId, std::vector<RealPoint>>> blocks;
    const document::Version& version = drawing().version();
    for (const document::Node* const piece : hand.objects()) {
      const NodeId shape = document::shapeOfBody(version, piece->id);
      if (!piece->path || document::outermost(version, *version.find(shape)).id != machine)
        continue;
      auto block = std::ranges::find(blocks, shape, [](const auto& each) { return each.first; });
      if (block == blocks.end()) block = blocks.insert(block, {shape, {}});
      for (const Point each : piece->path->points)
        block->second.push_back(piece->transformation.map(RealPoint(each)));
    }
    return blocks;
  }
  /// Where the lower end of its first block is drawn, at the left and in front.
  RealPoint cornerOf(NodeId machine) {
    // The machine must be drawn, as the first of its blocks is taken without asking whether there
    // is one.
    const document::Node& foot = node(drawn(machine).front().first);
    const Rect box = foot.path->pointBox();
    return foot.transformation.map(RealPoint{double(box.left), double(box.bottom)});
  }
  /// Nobody sees how high it would hang there.
  Place onGround(RealPoint way) {
    // The plane XZ serves as the ground, so its inverse matrix turns a way on the page into one to
    // the right and to the back. The height is set to 0.
    const RealPoint flat = planeOf(EDrawingPlane::xz).GetInverseMatrix().mapVector(way);
    return {flat.x / mm, flat.y / mm, 0};
  }
  void check() {
    SCOPED_TRACE(done_);
    for (std::size_t i = 0; i < machines_.size(); ++i) {
      const auto blocks = drawn(machines_[i].object);
      // Ends the check if the numbers differ, since the loop below takes the blocks of both by the
      // same index.
      ASSERT_EQ(blocks.size(), blocksOf(machines_[i]).size()) << i;
      for (std::size_t k = 0; k < blocks.size(); ++k)
        // No side shows the corner at the left, behind and below.
        for (const int corner : {0, 1, 3, 4, 5, 6, 7}) {
          const RealPoint place = onPage(placeOf({i, k, corner}));
          // Which drawn point belongs to which corner isn't known, so the nearest one counts.
          double nearest = HUGE_VAL;
          for (const RealPoint each : blocks[k].second)
            nearest = std::min(nearest, length(each - place) / mm);
          EXPECT_LT(nearest, 0.02)
              << "corner " << corner << " of block " << k << " of " << i << ", kind "
              << machines_[i].kind << ", size " << machines_[i].size;
        }
    }
    for (const Distance& each : distances_) check(each);
  }
  void check(const Distance& each) {
    // Figures have no sign: from -126 to -95 is 31, and so is the way back.
    const Place from = placeOf(each.from), to = placeOf(each.to);
    EXPECT_NEAR(figureOf(each.dimension), std::abs(to[each.way] - from[each.way]), 0.015)
        << "from " << testing::PrintToString(from) << " on " << each.from.machine << " to "
        << testing::PrintToString(to) << " on " << each.to.machine << ", way " << each.way;
  }

  void look() {
    std::vector<Block> blocks;
    for (const Machine& machine : machines_)
      for (const Block& each : blocksOf(machine)) blocks.push_back(placed(machine, each));
    lookAt(std::move(blocks));
  }
  Spot someSpot() {
    // Walls and ground can be drawn too, which is how distances to them come about.
    const std::size_t machine = std::size_t(hand.number(int(machines_.size())));
    const int blocks = int(blocksOf(machines_[machine]).size());
    const std::size_t block = std::size_t(hand.number(blocks));
    return {machine, block, hand.number(8)};
  }
  void measure() {
    const Spot from = someSpot(), to = someSpot();
    const int way = hand.number(2);
    const Place start = placeOf(from), end = placeOf(to);
    if (from.machine == to.machine || std::abs(end[way] - start[way]) < 1) return;
    for (const Place place : {start, end})
      if (!isSeen(place) || !isAlone(place)) return;
    ASSERT_TRUE(program->command(cmd::planeXZ));
    // Dimensions of the first axis are laid 10 mm to the front, and those of the second 10 mm to
    // the left, from the middle between both places.
    const RealPoint beside = onPage(way == 0 ? Place{0, -10, 0} : Place{-10, 0, 0});
    const NodeId dimension = MeasuringHand::measure(
        way == 0 ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool,
        {onPage(start), onPage(end)}, (onPage(start) + onPage(end)) * 0.5 + beside);
    if (!dimension) return;
    // From now on check() reads it after every change, so distances pile up during a round.
    distances_.push_back({dimension, from, to, way});
    SCOPED_TRACE(done_ + "\nmeasured");
    check(distances_.back());
  }

  void change() {
    const int way = hand.number(2),
              walls = int(std::ranges::count(machines_, wall, &Machine::kind));
    // Walls are first in the list, so the draw begins after them: with a ground and two walls the
    // lowest number is 3.
    const std::size_t number = std::size_t(hand.between(walls, int(machines_.size()) - 1));
    ASSERT_TRUE(program->command(cmd::planeXZ));
    switch (hand.number(11)) {
      case 0:
        return copyInRow(number, way, hand.between(3, 20), hand.between(1, 2));
      case 1:
      case 2:
        return copyBeside(number, way, hand.between(3, 20));
      case 3:
      case 4:
        return drag(number, way);
      case 5:
        return spread(number, way);
      case 6:
        return shrink(number);
      case 7:
        return groupAgain(number);
      case 8:
        return openAgain();
      case 9:
        return raise(number);
      default:
        return move(number, way);
    }
  }
  void select(const Numbers& machines) {
    std::vector<NodeId> objects;
    for (const std::size_t each : machines) objects.push_back(machines_[each].object);
    tools::selectOnly(drawing(), objects);
    program->settle();
  }
  /// For whoever looks for a fault.
  void tell(const std::string& what) { done_ += "\n  " + what; }
  void tell(const std::string& what, std::size_t number, int way, double by) {
    tell(what + " " + std::to_string(number) + ", axis " + std::to_string(way) + ", " +
         std::to_string(by) + " mm");
  }

  /// To the right or to the front, so that each covers those before it.
  double stepBeside(const Machine& machine, int way, double gap) const {
    // A room 30 wide and a gap of 5 give a step of 35 to the right. If it is 20 deep, the step to
    // the front is -25, as places in front have the smaller numbers.
    return (roomOf(machine).length(way) + gap) * (way == 0 ? 1 : -1);
  }
  bool hasRoom(const Machine& machine, int way, double step, int count = 1) const {
    // Copies are drawn last and so go to the end of the list, which means that they must stand in
    // front of all that is already there.
    Machines all = machines_;
    for (int i = 1; i <= count; ++i) all.push_back(moved(machine, along(way, i * step)));
    return isRight(all);
  }
  /// The first copy is moved to its place, and the next ones go on in the same way.
  void copyInRow(std::size_t number, int way, double gap, int count) {
    // A copy, not a reference: addCopy() makes the list longer, which can move its elements.
    const Machine machine = machines_[number];
    const double step = stepBeside(machine, way, gap);
    if (!hasRoom(machine, way, step, count)) return;
    tell(std::to_string(count) + " copies of", number, way, step);
    select({number});
    // Ways count from the first machine and not from the copy before: with a step of 35 the third
    // copy is 105 away. The model expects this of the later copies too, though only the first is
    // moved here.
    for (int i = 1; i <= count; ++i) {
      ASSERT_TRUE(program->command(cmd::duplicate));
      addCopy(machine, along(way, i * step));
      if (i == 1) moveToPlace();
    }
  }
  /// By the gap between them, or over another page or drawing.
  void copyBeside(std::size_t number, int way, double gap) {
    Machine machine = machines_[number];
    const double step = stepBeside(machine, way, gap);
    if (!hasRoom(machine, way, step)) return;
    const UINT over = hand.oneOf(std::vector{0u, cmd::insertPageAfter, cmd::newDrawing});
    tell("copy over " + std::to_string(over) + " of", number, way, step);
    select({number});
    // Goes over the clipboard twice: pasted into the new page or drawing, copied again from there,
    // and pasted once more when that is gone.
    if (over) {
      ASSERT_TRUE(program->command(cmd::copy) && program->command(over));
      program->settle();
      ASSERT_TRUE(program->command(cmd::paste) && program->command(cmd::copy));
      if (over == cmd::newDrawing) {
        drawing().SetModifiedFlag(false);
        drawing().OnCloseDocument();
        program->settle();
        // The original of a clone doesn't come along.
        if (machine.kind == clone) machine.kind = group;
      } else {
        ASSERT_TRUE(program->command(cmd::deletePage));
      }
      ASSERT_TRUE(program->command(cmd::paste));
    } else {
      using enum technical::MoveAxis;
      // The tool is given the gap, and axis.distance() has to make the whole step of it, which is
      // what the model expects.
      const auto axis =
          technical::along(drawing(), program->view().activePlane(), way == 0 ? x : z);
      const double by = axis.distance(way == 0 ? gap * mm : -gap * mm);
      EXPECT_TRUE(technical::moveExactly(drawing(), rounded(axis.unit * by), 1, axis.plane));
    }
    // Recorded before it is moved, because moveToPlace() works on the last machine in the list.
    addCopy(machine, along(way, step));
    if (over) moveToPlace();
  }

  void move(std::size_t number, int way) {
    const double by = hand.between(-20, 20);
    // Tried on a copy of the list and taken over at the end, so a move that would cover something
    // leaves drawing and model alone.
    Machines wanted = machines_;
    wanted[number] = moved(wanted[number], along(way, by));
    if (!isRight(wanted)) return;
    tell("moved", number, way, by);
    select({number});
    // In cabinet projection places on the page tell how far something stands to the right.
    const auto& field = std::get<framework::NumberField>(frame().fieldsOf(cmd::objectPosition)[0]);
    if (way == 0 && onPage({1, 0, 0}).y == 0 && hand.number(2))
      field.change(*field.value() + by * mm);
    else
      moveAlong(way, by);
    machines_ = wanted;
  }
  /// By the front of what stands on its top, over the ground; with a copy or without.
  void drag(std::size_t number, int way) {
    const Machine machine = machines_[number];
    const double by = hand.between(8, 60) * (way == 0 ? 1 : -1);
    const bool isCopied = hand.number(2);
    const Block top = placed(machine, blocksOf(machine).back());
    // The middle of its front face: halfway in width and height, at the smallest depth.
    const Place front{(top.low[0] + top.high[0]) / 2, top.low[1], (top.low[2] + top.high[2]) / 2};
    const RealPoint from = onPage(front), to = from + onPage(along(way, by));
    // 10 mm must take more than 40 pixels, so that a pixel is less than a quarter of a millimetre.
    const auto isLarge = [&] { return 10 * mm > 40 * hand.pixel(); };
    // A dimension may lie over it.
    const auto there = document::shownAt(drawing().version(), rounded(from), 2 * mm);
    const bool isOnTop =
        document::outermost(drawing().version(), *there.front()).id == machine.object;
    if (!isOnTop || !hand.look({from, to}, isLarge)) return;
    ASSERT_TRUE(program->command(cmd::pickTool));
    // Without its handles.
    select({});
    const RealPoint before = cornerOf(machine.object);
    const Point start = hand.near(from), end = hand.near(to);
    hand.hold(start, end);
    // The right button, clicked while the left one is still held, leaves the original and makes a
    // copy.
    if (isCopied) test_input::click(program->view(), hand.pixelOf(end), test_input::Button::right);
    hand.release(end);
    // The pointer keeps to corners: what he got is true now.
    const Place step = onGround(cornerOf(drawing().selection().first()) - before);
    tell(isCopied ? "dragged copy of" : "dragged", number, way, step[way]);
    EXPECT_LT(length(onPage(step) - onPage(along(way, by))), 20 * hand.pixel()) << done_;
    Machines wanted = machines_;
    if (isCopied)
      wanted.push_back(moved(machine, step));
    else
      wanted[number] = moved(machine, step);
    // This can be asked only now, as the place is known from the drawing. One undo takes the drag
    // back, and the model hasn't been touched yet.
    if (!isRight(wanted))
      ASSERT_TRUE(program->command(cmd::undo));
    else if (isCopied)
      addCopy(machine, step);
    else
      machines_ = wanted;
  }
  /// All that are like one and stand in its row. Nobody aligns machines: that works on the page.
  void spread(std::size_t number, int way) {
    const Machine& first = machines_[number];
    Numbers row;
    for (std::size_t i = 0; i < machines_.size(); ++i) {
      const Machine& each = machines_[i];
      const bool isInRow = std::abs(each.at[1 - way] - first.at[1 - way]) < 1e-3;
      // Compares sizes and the upper ends of blocks, not design numbers, because copied groups
      // have numbers of their own although they look alike.
      if (isInRow && each.size == first.size &&
          std::ranges::equal(blocksOf(each), blocksOf(first), {}, &Block::high, &Block::high))
        row.push_back(i);
    }
    // The outer two stay where they are, so there must be at least one between them.
    if (row.size() < 3) return;
    std::ranges::sort(row, {}, [&](std::size_t each) { return machines_[each].at[way]; });
    Machines wanted = machines_;
    const double from = wanted[row.front()].at[way], to = wanted[row.back()].at[way];
    // Even steps between the outer two: of machines at -100, -70 and 20, the middle one goes to
    // -40.
    for (std::size_t i = 0; i < row.size(); ++i)
      wanted[row[i]].at[way] = std::lerp(from, to, double(i) / double(row.size() - 1));
    if (!isRight(wanted)) return;
    tell("spread as", number, way, 0);
    select(row);
    using Side = IDrawAlignDistributeData::Side;
    // For machines that are alike, equal steps between edges, middles or gaps come to the same, so
    // one expected result serves all three.
    const Side side = hand.oneOf(std::vector{Side::first, Side::centre, Side::gaps});
    (void)LogDistribute(drawing(), {.horizontal = side, .vertical = side});
    machines_ = wanted;
  }
  /// One machine, or all that is drawn.
  void shrink(std::size_t number) {
    const bool isAll = hand.number(2);
    Numbers smaller{number};
    if (isAll) {
      smaller.resize(machines_.size());
      std::iota(smaller.begin(), smaller.end(), 0);
    }
    // A copy, since the loop below changes this machine too while the others still need its old
    // place. When all are chosen it is the ground or a wall, which shrinks in no other way, so
    // that happens at most once in a round.
    const Machine first = machines_[smaller.front()];
    // Clones become smaller with their original, each about its own middle.
    if (first.size < 1 || (!isAll && first.kind >= original)) return;
    // Between tops of one height it isn't known that one of them gets lower.
    const auto isOnTops = [&](const Distance& each) {
      return (each.from.machine == number || each.to.machine == number) &&
             placeOf(each.from)[2] == placeOf(each.to)[2];
    };
    if (!isAll && std::ranges::any_of(distances_, isOnTops)) return;
    tell(isAll ? "smaller: all and" : "smaller:", number, 0, 0);
    select({number});
    if (isAll) ASSERT_TRUE(program->command(cmd::selectAllObjects));
    const auto ground = document::MeasuringGround::byHand(
        drawing().version(), document::selectedNow(drawing()), program->view().activePlane());
    constexpr double size = 0.8;
    EXPECT_TRUE(technical::scaleExactly(drawing(), ground, size, size, document::centreOfBox, 0));
    // About the middle of all, wherever that is.
    const Place corner = blocksOf(first).front().low, there = onGround(cornerOf(first.object));
    for (const std::size_t each : smaller) {
      Machine& machine = machines_[each];
      machine.size *= size;
      for (int i = 0; i < 3; ++i)
        machine.at[i] = there[i] + (machine.at[i] - first.at[i] - corner[i] * first.size) * size;
    }
  }
  void groupAgain(std::size_t number) {
    if (machines_[number].kind == symbol) return;
    tell("grouped again", number, 0, 0);
    select({number});
    ASSERT_TRUE(program->command(cmd::ungroup) && program->command(cmd::groupObjects));
    // The new group is another node, so its number is read anew. Blocks and dimensions are
    // expected to stay as they are.
    machines_[number].object = drawing().selection().first();
  }
  void openAgain() {
    tell("opened again");
    // Gives the new number for an old one. at() throws if a number is missing, so a lost machine
    // or dimension ends the test here.
    const auto numbers = reopen();
    for (Machine& each : machines_) each.object = numbers.at(each.object);
    for (Distance& each : distances_) each.dimension = numbers.at(each.dimension);
  }
  /// What stands on its top.
  void raise(std::size_t number) {
    // Clones follow the one from which they were made.
    if (machines_[number].kind == clone)
      number =
          std::size_t(std::ranges::find(machines_, machines_[number].design, &Machine::design) -
                      machines_.begin());
    // For a clone the number is now that of the first machine with its design, which is the
    // original, as add() lists it before its clone.
    const Machine& machine = machines_[number];
    // Changed in the design itself, so check() expects all symbols or clones that share it to be
    // higher as well.
    Block& top = designs_[machine.design].back();
    const double height = top.length(2) + hand.between(1, 6);
    tell("raised", number, 2, height);
    top.high[2] = top.low[2] + height;
    const WNodeHandle object = drawing().handle(machine.object);
    const NodeId shape = drawn(machine.object).back().first;
    // The block lies inside the symbol, so the symbol is opened for the change and closed again
    // afterwards.
    if (machine.kind == symbol) EXPECT_TRUE(LogInsetraStartEdit(drawing(), object));
    tools::selectOnly(drawing(), {shape});
    // Designs are in full size: a top that is 10 high is drawn 8 high on a machine of size 0.8.
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelFront,
                                  .point = rounded(onPage({0, 0, height * machine.size}))};
    EXPECT_TRUE(LogExtrude(drawing(), Each<effects::Extrusion>::alike(body)));
    if (machine.kind == symbol) EXPECT_TRUE(LogInsetraStopEdit(drawing()));
  }

  std::vector<std::vector<Block>> designs_;
  // In the order of drawing, with ground and walls first. isRight(), change() and raise() depend
  // on this order.
  Machines machines_;
  std::vector<Distance> distances_;
  std::string done_;
};

}  // namespace

TEST_P(HallWalk, TellsHowFarApartMachinesStand) {
  hand.distances = {60, 90};
  EXPECT_TRUE(LogPageSize(drawing(), 420 * mm, 297 * mm, 0));
  for (int round = 0; round < 3 && !HasFailure(); ++round) {
    done_ = "round " + std::to_string(round);
    build();
    // look() comes before measuring, because the change before it may have moved or covered
    // corners. check() then goes over all machines and all dimensions of the round, also those
    // that the change didn't touch.
    for (int i = 0; i < 10 && !HasFailure(); ++i) {
      look();
      for (int k = 0; k < 8 && !HasFailure(); ++k) measure();
      change();
      check();
    }
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, HallWalk, seeds(1));
