// Panels, gaskets, floor plans and wiring, by somebody who never uses projection. Parts lie where
// they were put, and dimensions tell how far apart that is, whatever is typed, pulled and copied.
#include <map>

#include "document/Reach.h"
#include "document/Stacking.h"
#include "document/operations/Symbols.h"
#include "src/technical/MeasuredLines.h"
#include "src/technical/MeasuringHand.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"

namespace {

using document::NodeId;
using Places = std::vector<RealPoint>;
using Numbers = std::vector<std::size_t>;

// Keeps its own account of a drawing that is changed at random. add enters shapes into parts_,
// measureFrom enters dimensions into measured_, step changes the drawing and the account alike,
// and isTrue compares the two. The ends of a distance name their parts by index into parts_, so an
// entry may only be taken from the end of that, before anything refers to it.
class FlatWalk : public MeasuringHand {
 protected:
  /// What is selected and moved as one.
  struct Part {
    // Of a box with a hole this is the group or the symbol around both, which is why the pieces
    // have to be looked up before their nodes can be compared.
    NodeId drawn;
    /// Of a disc, the ends of its axes.
    Places corners;
    RealPoint middle;
    bool isDisc = false, hasHole = false;

    // Changes the account only. Whoever calls this must have changed the drawing in the same way,
    // or isTrue reports the part as lying elsewhere.
    void put(const Matrix& way) {
      for (RealPoint& each : corners) each = way.map(each);
      middle = way.map(middle);
    }
  };
  struct Distance {
    UINT tool;
    std::array<Spot, 2> ends;

    // What the dimension ought to show, in millimetres. For a way of 30 to the right and 40 up
    // that is 30, 40 or 50, depending on the tool.
    double truth() const {
      const RealPoint way = (ends[1].place - ends[0].place) * (1. / mm);
      return tool == cmd::horizontalDimensionTool ? std::abs(way.x)
             : tool == cmd::verticalDimensionTool ? std::abs(way.y)
                                                  : length(way);
    }
  };
  // Each entry of meant is one reading of the same two clicks. isTrue strikes out those that no
  // longer agree with the figure, and the dimension is wrong once none is left.
  struct Measured {
    NodeId dimension;
    /// Where parts touch, any of them may be held, until a change tells which.
    std::vector<Distance> meant;
  };

  // Shapes are drawn at rounded coordinates while the account keeps exact ones, so places count as
  // the same within a fiftieth of a millimetre.
  static bool isSame(RealPoint a, RealPoint b) { return length(a - b) < 0.02 * mm; }

  // Drawing

  std::size_t add(document::Node shape, Part part) {
    // Creating a shape leaves it selected, and that is how its number is found. The part comes in
    // millimetres and is scaled to the units of the document here, after which every place in
    // parts_ is in those units.
    EXPECT_TRUE(tools::create(program->view(), std::move(shape)));
    part.drawn = drawing().selection().first();
    part.put(Matrix::scaling(mm, mm));
    parts_.push_back(std::move(part));
    return parts_.size() - 1;
  }
  std::size_t addOutline(const Places& corners, RealPoint middle) {
    geometry::Path path;
    // Only the path is rounded. The corners handed on below stay exact, so that errors do not add
    // up in the account over many steps.
    path.moveTo(rounded(corners[0] * mm));
    for (const RealPoint each : std::span(corners).subspan(1)) path.lineTo(rounded(each * mm));
    path.close();
    document::Node shape;
    shape.pathType = document::PathType::curve;
    shape.path = std::make_shared<const geometry::Path>(std::move(path));
    return add(std::move(shape), {{}, corners, middle});
  }
  std::size_t addBox(RealPoint from, RealPoint size) {
    const RealPoint to = from + size;
    return addOutline({from, {to.x, from.y}, to, {from.x, to.y}}, (from + to) * 0.5);
  }
  std::size_t addDisc(RealPoint middle, double radius) {
    const auto size = std::int32_t(2 * radius * mm);
    // An ellipse is placed by the corner of the box around it, so a disc of radius 2 about (6, 6)
    // starts at (4, 4) and is 4 wide.
    const RealPoint corner = (middle - RealPoint{radius, radius}) * mm;
    Places ends;
    for (const double angle : {0, 90, 180, 270}) ends.push_back(middle + towards(angle) * radius);
    const document::Recipe disc(document::EllipseRecipe{size, size});
    return add(
        tools::shapeOf(document::PathType::ellipse, disc, Matrix::translation(corner.x, corner.y)),
        {{}, ends, middle, true});
  }
  /// As a group or a symbol.
  std::size_t addBoxWithHole(RealPoint corner, RealPoint size, RealPoint hole) {
    // Both are added as parts of their own first. The disc is the last entry then, so it can be
    // dropped after grouping without changing the index of the box.
    const std::size_t box = addBox(corner, size), disc = addDisc(hole, 2);
    tools::selectOnly(drawing(), {parts_[box].drawn, parts_[disc].drawn});
    if (hand.number(2))
      EXPECT_TRUE(program->command(cmd::groupObjects));
    else
      EXPECT_TRUE(LogSymbolCreate(drawing(), ""));
    parts_[box].drawn = drawing().selection().first();
    // The hole marks a place that can be clicked, so it becomes the middle of the whole. The
    // corners stay those of the box.
    parts_[box].middle = parts_[disc].middle;
    parts_[box].hasHole = true;
    parts_.pop_back();
    return box;
  }
  /// A lamp, a window, a nut or a switch.
  std::size_t addDevice(RealPoint middle) {
    // Each kind offers other places to measure: ends of axes, plain corners, corners with a marked
    // middle, or the six corners of a nut.
    const int kind = hand.number(4);
    if (kind == 0) return addDisc(middle, 3);
    if (kind == 1) return addBox(middle - RealPoint{4, 4}, {8, 8});
    if (kind == 2)
      return addBoxWithHole(middle - RealPoint{4, 5}, {8, 10}, middle + RealPoint{0, 1});
    Places corners;
    for (int i = 0; i < 6; ++i) corners.push_back(middle + towards(60 * i + 30) * 5);
    return addOutline(corners, middle);
  }
  void addRow(std::size_t part, int count, RealPoint step) {
    // The parts are chosen once. Each copy is left selected, so the next duplicate starts from it.
    // With a count of 4 and a step of 15 the copies lie at 15, 30 and 45, and only the first of
    // them is put in place by typing.
    choose({part}, false);
    for (int i = 1; i < count; ++i) {
      copy({part}, step, i > 1);
      part = parts_.size() - 1;
    }
  }

  void drawPanel() {
    const double width = hand.between(100, 150), height = hand.between(50, 80);
    addBox({0, 0}, {width, height});
    for (const double x : {6., width - 6})
      for (const double y : {6., height - 6}) addDisc({x, y}, 2);
    for (const double y : {18., height - 14}) {
      // The row begins at 22 and has four devices, so the middle of the last one lies at 22 + 3 *
      // 18 = 76 at most, within a plate that is at least 100 wide.
      const double step = hand.between(14, 18);
      addRow(addDevice({22, y}), 4, {step, 0});
    }
  }
  /// Its upper corners are cut off at 30 degrees.
  void drawGasket() {
    const double width = hand.between(60, 90), height = hand.between(55, 70);
    // The cut runs 10 across and 10 times the root of 3, about 17.3, down, which makes 30 degrees
    // with the upright side.
    const double side = height - 10 * std::sqrt(3.);
    const RealPoint middle{width / 2, height / 2};
    addOutline({{0, 0}, {width, 0}, {width, side}, {width - 10, height}, {10, height}, {0, side}},
               middle);
    addDisc(middle, hand.between(10, 14));
    // The step is chosen so that the second hole lies at half the width and the third one 14 from
    // the right side, as far as the first one from the left.
    for (const double y : {6., height - 6}) addRow(addDisc({14, y}, 2.5), 3, {width / 2 - 14, 0});
  }
  /// Walls with a door, a cupboard, a table and chairs.
  void drawFloor() {
    const double width = hand.between(90, 140), depth = hand.between(60, 90);
    // The door is 18 wide. Even when it begins at 50 in a wall of 90, a piece of 22 is left beside
    // it.
    const double door = hand.between(15, 50), step = hand.between(10, 14);
    addBox({0, depth - 5}, {width, 5});
    for (const double x : {0., width - 5}) addBox({x, 5}, {5, depth - 10});
    addBox({0, 0}, {door, 5});
    addBox({door + 18, 0}, {width - door - 18, 5});
    addBox({door, 0}, {18, 2});
    addBox({5, depth - 25}, {30, 20});
    addDisc({width / 2 + 5, depth / 2}, 9);
    addRow(addBox({width - 15, 11}, {10, 10}), 3, {0, step});
  }
  /// Terminals side by side, and what they lead to.
  void drawWiring() {
    // The terminals are 8 wide and 8 apart, so they touch. A corner between two of them belongs to
    // both, and spotsAt answers with more than one part there.
    addRow(addBoxWithHole({0, 0}, {8, 30}, {4, 5}), hand.between(4, 7), {8, 0});
    addRow(addDevice({6, 50}), 3, {18, 0});
  }

  // Measuring

  std::vector<const document::Node*> piecesOf(const Part& part) {
    return document::piecesOf(drawing().version(), {part.drawn}, {});
  }
  void seeAll() {
    // Refills what MeasuringHand knows of the lines in the drawing. This has to be done again
    // after each change, before a place is judged by isClear.
    seen.clear();
    for (const Part& part : parts_)
      for (const document::Node* const piece : piecesOf(part)) see(*piece);
  }
  // Asks more than the base class does: an unmarked middle must have nothing else there, and the
  // place must be told apart from the middles of discs and holes. For an unmarked middle those of
  // all parts count.
  bool isClear(RealPoint place) const override {
    // Nothing marks the middle of a window.
    const bool isUnmarked = std::ranges::any_of(parts_, [&](const Part& part) {
      return !part.isDisc && !part.hasHole && isSame(place, part.middle);
    });
    return MeasuringHand::isClear(place) && (!isUnmarked || isEmpty(place)) &&
           std::ranges::all_of(parts_, [&](const Part& part) {
             return !(isUnmarked || part.isDisc || part.hasHole) || hand.tells(place, part.middle);
           });
  }
  /// All that can be meant at a place.
  std::vector<Spot> spotsAt(RealPoint place) const {
    // A part is meant by its middle, by an end of an axis if it is a disc, and otherwise by any
    // place along its outline, so an edge that only passes through the place counts as well.
    std::vector<Spot> spots;
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      const Places& corners = parts_[i].corners;
      bool isThere = isSame(place, parts_[i].middle);
      for (std::size_t k = 0; k < corners.size(); ++k) {
        const RealPoint next = corners[(k + 1) % corners.size()];
        const auto side = geometry::Segment::line(corners[k], next);
        isThere |= isSame(place, parts_[i].isDisc ? next : side.nearest(place).point);
      }
      if (isThere) spots.push_back({i, place});
    }
    return spots;
  }
  void measureFrom(RealPoint from, RealPoint to, UINT tool, RealPoint words) {
    // Each part at one end is combined with each at the other. Where two touching terminals meet
    // at the start and one disc lies at the end, that gives two readings.
    Measured measured{};
    for (const Spot& start : spotsAt(from))
      for (const Spot& end : spotsAt(to)) measured.meant.push_back({tool, {start, end}});
    // All readings share the same two places, so the first one tells the length. Both lists have
    // an entry because the places were taken from parts. Less than 2 mm is left out.
    if (measured.meant[0].truth() < 2) return;
    seeAll();
    measured.dimension = measure(tool, {from, to}, words);
    // Without a dimension there is nothing to follow, so the attempt is forgotten.
    if (measured.dimension) measured_.push_back(std::move(measured));
  }
  /// Corners and middles, one after the other or all from the first.
  void measureRow() {
    const bool isUp = hand.number(2), isChain = hand.number(2);
    Places ends;
    for (int i = 0; i < 4; ++i) {
      const Part& part = hand.oneOf(parts_);
      const RealPoint corner = hand.oneOf(part.corners);
      ends.push_back(part.isDisc || hand.number(3) == 0 ? part.middle : corner);
    }
    // Sorted along the way that is measured, so that each dimension runs from a lower to a higher
    // coordinate.
    std::ranges::sort(ends, {}, isUp ? &RealPoint::y : &RealPoint::x);
    for (std::size_t i = 1; i < ends.size(); ++i) {
      const RealPoint from = ends[isChain ? i - 1 : 0], middle = (from + ends[i]) * 0.5;
      const double aside = -(isChain ? 10 : 10 + 8 * double(i)) * mm;
      measureFrom(from, ends[i], isUp ? cmd::verticalDimensionTool : cmd::horizontalDimensionTool,
                  isUp ? RealPoint{aside, middle.y} : RealPoint{middle.x, aside});
    }
  }
  /// A radius, or a side from corner to corner.
  void measureShape() {
    const Part& part = hand.oneOf(parts_);
    const RealPoint from = part.isDisc ? part.middle : part.corners[0], to = part.corners[1];
    // A quarter turn to the right of the way, scaled to 8 mm: for a side that runs from left to
    // right the words lie below it.
    const RealPoint way = to - from, aside = RealPoint{way.y, -way.x} * (8 * mm / length(way));
    measureFrom(from, to, cmd::slantedDimensionTool, (from + to) * 0.5 + aside);
  }

  // Changing

  /// Types how much more it is to be. Answers how many times as much that is.
  double type(UINT command, bool isSecond, double more, double times = 1) {
    // The flag is used as an index: false takes the first field of the command, true the second
    // one.
    const auto field = std::get<framework::NumberField>(frame().fieldsOf(command)[isSecond]);
    const double before = field.value().value_or(0), wanted = before * times + more;
    field.change(wanted);
    program->settle();
    // Only step uses the answer, and only for a size, which isn't 0. For a position or an angle it
    // has no meaning.
    return wanted / before;
  }
  /// Maybe with the dimensions that measure only these.
  void choose(const Numbers& parts, bool withDimensions) {
    EXPECT_TRUE(program->command(cmd::pickTool));
    std::vector<NodeId> all;
    for (const std::size_t part : parts) all.push_back(parts_[part].drawn);
    // Every reading must lie within the chosen parts. Otherwise a dimension that may hold on
    // another part would be moved along although nobody can tell what it should show.
    const auto isWithin = [&](const Distance& distance) {
      return std::ranges::all_of(
          distance.ends, [&](const Spot& end) { return std::ranges::count(parts, end.part) > 0; });
    };
    for (const Measured& each : measured_)
      if (withDimensions && std::ranges::all_of(each.meant, isWithin))
        all.push_back(each.dimension);
    tools::selectOnly(drawing(), all);
    program->settle();
  }
  RealPoint middleOfChosen() { return drawing().GetSelectionInfo().GetSelectionBBox().centre(); }

  /// The first copy is put in its place, and the next ones go on.
  void copy(const Numbers& chosen, RealPoint step, bool goesOn) {
    const document::Version& version = drawing().version();
    // The copies get new numbers but are stacked in the same order as their originals, so both
    // lists can be paired by position.
    const std::vector<NodeId> from = inStackingOrder(version, drawing().selection().ids());
    const RealPoint way = step * mm, wanted = middleOfChosen() + way;
    EXPECT_TRUE(program->command(cmd::duplicate));
    program->settle();
    // How far the duplicate still is from where it should be. Later copies in a row get no such
    // correction: they are expected to repeat the step by themselves, and isTrue finds out if they
    // do not.
    const RealPoint rest = wanted - middleOfChosen();
    if (!goesOn) type(cmd::objectPosition, false, rest.x);
    if (!goesOn) type(cmd::objectPosition, true, rest.y);
    const std::vector<NodeId> to = inStackingOrder(version, drawing().selection().ids());
    ASSERT_EQ(from.size(), to.size());
    std::map<NodeId, NodeId> copies;
    for (std::size_t i = 0; i < from.size(); ++i) copies[from[i]] = to[i];
    std::map<std::size_t, std::size_t> numbers;
    for (const std::size_t part : chosen) {
      numbers[part] = parts_.size();
      parts_.push_back(Part(parts_[part]));
      parts_.back().drawn = copies[parts_[part].drawn];
      parts_.back().put(Matrix::translation(way.x, way.y));
    }
    // Runs over a copy of the list because entries are added to it on the way. Only dimensions
    // that were selected have copies, and choose took those only if both ends lie on chosen parts,
    // so each end has an entry in numbers.
    for (Measured each : std::vector(measured_)) {
      if (!copies.contains(each.dimension)) continue;
      each.dimension = copies[each.dimension];
      for (Distance& distance : each.meant)
        for (Spot& end : distance.ends) end = {numbers[end.part], end.place + way};
      measured_.push_back(std::move(each));
    }
  }
  /// The upper or the right side by its handle, until it is level with a corner of another part.
  Matrix pull(const Numbers& chosen, const Rect& box, bool isUp) {
    const std::size_t other = std::size_t(hand.number(int(parts_.size())));
    const RealPoint side = isUp ? RealPoint{0, box.height() / 2.} : RealPoint{box.width() / 2., 0};
    const RealPoint middle = box.centre(), from = middle + side, to = parts_[other].corners[0];
    // New length over old one, with the opposite side fixed. For a box from 0 to 40 that is pulled
    // to 60, half a side is 20, so 60 * 20 / (20 * 20) / 2 = 1.5.
    const double factor = dot(to - middle + side, side) / dot(side, side) / 2;
    // Nothing is pulled to a part that moves along, to a disc, or so far that the box would shrink
    // below a third or grow beyond three times its size. The empty matrix tells follow that
    // nothing changed.
    if (std::ranges::count(chosen, other) || parts_[other].isDisc || factor < 0.3 || factor > 3)
      return {};
    tools::SelectionBox handles(program->view(), tools::SelectionBox::Use::measuring);
    RealPoint handle;
    seeAll();
    const auto isAmidSide = [&](RealPoint place) {
      return std::ranges::any_of(
          seen, [&](const SeenLine& line) { return !hand.tells(place, line[0].at(0.5)); });
    };
    // That lies beside the side, which is led to nothing else.
    const bool seesThem = hand.look({from, to}, [&] {
      // The handle is shown at some distance from the side, and the side keeps that distance while
      // it is dragged. So both the target and the place beside it must be clear, and the way must
      // be more than a few pixels long.
      handle = handles.current().shownAt(isUp ? tools::Handle::top : tools::Handle::right);
      return isClear(to) && isClear(to + from - handle) && !isAmidSide(to + from - handle) &&
             std::abs(factor - 1) * length(side) > 8 * hand.pixel();
    });
    if (!seesThem) return {};
    hand.dragNear(handle, to);
    // The side opposite the handle stays where it is, so the account is scaled about that.
    return Matrix::scaling(isUp ? 1 : factor, isUp ? factor : 1, middle - side);
  }

  /// The truth follows what was done to some parts.
  void follow(const Numbers& parts, const Matrix& way) {
    for (const std::size_t part : parts) parts_[part].put(way);
    // Whether an end moves depends on the part that a reading names, so readings of one dimension
    // may part here. The next look at its figure tells which one was right.
    const auto goes = [&](const Spot& end) { return std::ranges::count(parts, end.part) > 0; };
    for (Measured& each : measured_)
      for (Distance& distance : each.meant) {
        // With all that it measures, or about an end that stays.
        const bool isTurned =
            std::abs(way.b) > 0.5 && std::ranges::all_of(distance.ends, [&](const Spot& end) {
              // A quarter turn makes b one in size, while a half turn or a mirroring leaves it at
              // 0. Only then do horizontal and vertical change places.
              return goes(end) || isSame(way.map(end.place), end.place);
            });
        if (isTurned && distance.tool != cmd::slantedDimensionTool)
          distance.tool = distance.tool == cmd::verticalDimensionTool ? cmd::horizontalDimensionTool
                                                                      : cmd::verticalDimensionTool;
        for (Spot& end : distance.ends)
          if (goes(end)) end.place = way.map(end.place);
      }
  }

  void step() {
    Numbers chosen{std::size_t(hand.number(int(parts_.size())))};
    // Choice 0 takes one part alone, 1 adds about a third of the others, 2 takes all. Moving has
    // two of the nine kinds and so comes up more often.
    const int choice = hand.number(3), kind = hand.number(9);
    for (std::size_t i = 0; i < parts_.size(); ++i)
      if (i != chosen[0] && (choice == 2 || (choice == 1 && hand.number(3) == 0)))
        chosen.push_back(i);
    const bool withDimensions = hand.number(2), isUp = hand.number(2);
    choose(chosen, withDimensions);
    // Written before the change, so that a failure in the middle of it is told as well.
    done_ += "\n" + std::to_string(kind) + (isUp ? " up" : " across") +
             (withDimensions ? " with dimensions, " : ", ") + testing::PrintToString(chosen);
    // The box is read before anything changes, because sizes, angles and mirrorings are taken
    // about its middle as it was.
    const Rect box = drawing().GetSelectionInfo().GetSelectionBBox();
    const double more = hand.between(1, 9) * mm;
    const auto stretched = [&](double factor) {
      return Matrix::scaling(isUp ? 1 : factor, isUp ? factor : 1, box.centre());
    };
    Matrix way;
    if (kind < 2) {
      type(cmd::objectPosition, isUp, more);
      way = Matrix::translation(isUp ? 0 : more, isUp ? more : 0);
    } else if (kind == 2) {
      const int angle = 90 * hand.between(1, 3);
      type(cmd::rotationAngle, false, angle);
      way = Matrix::rotation(angle, box.centre());
    } else if (kind == 3) {
      EXPECT_TRUE(program->command(isUp ? cmd::mirrorTopToBottom : cmd::mirrorLeftToRight));
      way = stretched(-1);
    } else if (kind == 4) {
      way = stretched(type(cmd::objectSize, isUp, more));
    } else if (kind == 5) {
      type(cmd::objectScale, isUp, 0, 1.25);
      way = stretched(1.25);
    } else if (kind == 6 && parts_.size() < 30) {
      // The copy goes 100 mm up. The way stays empty, since the originals have not moved and copy
      // enters the new parts itself.
      copy(chosen, {more / mm, 100}, false);
    } else if (kind == 7 && !withDimensions) {
      way = pull(chosen, box, isUp);
    } else if (kind == 8) {
      measureRow();
    }
    follow(chosen, way);
  }

  /// Whether all parts are where they were put, and the dimensions say so.
  bool isTrue() {
    for (const Part& part : parts_) {
      // All nodes of the part, also of those inside a group or symbol, as they lie on the page.
      // Each corner of the account must be found among them.
      Places nodes;
      for (const document::Node* const piece : piecesOf(part))
        for (const Point each : piece->path->points)
          nodes.push_back(piece->transformation.map(RealPoint(each)));
      for (const RealPoint corner : part.corners)
        if (std::ranges::none_of(nodes, [&](RealPoint each) { return isSame(each, corner); })) {
          ADD_FAILURE() << "part " << &part - parts_.data() << " lies elsewhere" << done_;
          return false;
        }
    }
    for (Measured& each : measured_) {
      const double figure = figureOf(each.dimension);
      // Kept for the message, since all readings are gone by the time it is written.
      const Distance first = each.meant[0];
      // Figures have two decimals, which leaves a difference of up to 0.005 by rounding alone. A
      // reading that was struck out does not come back later.
      std::erase_if(each.meant, [&](const Distance& distance) {
        return std::abs(figure - distance.truth()) > 0.015;
      });
      if (!each.meant.empty()) continue;
      ADD_FAILURE() << figure << " for " << first.truth() << " from part " << first.ends[0].part
                    << " to " << first.ends[1].part << done_;
      return false;
    }
    return true;
  }

  std::vector<Part> parts_;
  std::vector<Measured> measured_;
  /// For whoever looks for a fault.
  std::string done_;
};

}  // namespace

TEST_P(FlatWalk, TellsHowFlatPartsLie) {
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  drawing().SetDistortMode(EDistortMode::stretch);
  for (int round = 0; round < 4; ++round) {
    parts_.clear();
    measured_.clear();
    const int scene = hand.number(4);
    done_ = "\nscene " + std::to_string(scene);
    if (scene == 0) drawPanel();
    if (scene == 1) drawGasket();
    if (scene == 2) drawFloor();
    if (scene == 3) drawWiring();
    for (int i = 0; i < 3; ++i) measureRow();
    for (int i = 0; i < 3; ++i) measureShape();
    const std::size_t steps = hand.steps();
    // The account has no undo of its own, so it is copied here and put back once the drawing has
    // been taken back to the same number of steps.
    const auto before = std::pair(parts_, measured_);
    // The comparison comes before each step, so the walk ends at the first fault, and the text in
    // done_ names the step that caused it.
    for (int i = 0; i < 8 && isTrue(); ++i) step();
    if (!isTrue()) return;
    while (hand.steps() > steps) ASSERT_TRUE(program->command(cmd::undo));
    std::tie(parts_, measured_) = before;
    done_ += "\nundone";
    if (!isTrue()) return;
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, FlatWalk, seeds(1));
