// Flat drawings of plates and their holes are measured as they were drawn, and the figures follow.
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "fills/Fill.h"
#include "src/technical/MeasuredLines.h"
#include "src/technical/MeasuringHand.h"
#include "tools/base/Pointing.h"

namespace {

using document::NodeId;
using document::PathType;

/// All places are told as they are before the plate is turned.
class PlateWalk : public MeasuringHand {
 protected:
  // Takes millimetres on the unturned plate to the page, turn included.
  RealPoint onPage(RealPoint place) { return place_.map(place * mm); }
  document::Subject subject(const std::vector<NodeId>& parts) {
    return {drawing(), drawing().handles(parts)};
  }
  std::vector<NodeId> all() {
    std::vector<NodeId> all;
    for (const std::vector<NodeId>& part : parts_) all.insert(all.end(), part.begin(), part.end());
    return all;
  }

  /// Outlines are those of plates and holes. They can have a fill, and be combined.
  void add(std::size_t part, document::Node node, bool isOutline) {
    if (isFilled_ && isOutline)
      node.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
    EXPECT_TRUE(tools::create(program->view(), std::move(node)));
    // Only ever grows the list. A part equal to its present size begins a new one, a smaller
    // number adds to a part that is there.
    parts_.resize(std::max(parts_.size(), part + 1));
    // Counts on the new object being the selected one.
    parts_[part].push_back(drawing().selection().first());
    if (isOutline) outlines_.push_back(parts_[part].back());
  }
  // Needs at least one corner. Outlines are closed, while centre lines stay open and get no fill.
  void addLines(std::size_t part, const std::vector<RealPoint>& corners, bool isOutline) {
    geometry::Path path;
    path.moveTo(rounded(corners.front() * mm));
    for (const RealPoint corner : std::span(corners).subspan(1)) path.lineTo(rounded(corner * mm));
    if (isOutline) path.close();
    document::Node node;
    node.pathType = PathType::curve;
    node.path = std::make_shared<const geometry::Path>(std::move(path));
    node.transformation = place_;
    add(part, std::move(node), isOutline);
  }
  void addRectangle(std::size_t part, RealPoint corner, RealPoint size, double radius) {
    const auto round = std::int32_t(radius * mm);
    const document::RectangleRecipe recipe{
        std::int32_t(size.x * mm), std::int32_t(size.y * mm), {round, round, round, round}};
    // Shifted first and turned after, so the corner is told on the unturned plate. The other way
    // round it would be shifted along the page.
    const Matrix place = then(Matrix::translation(corner.x * mm, corner.y * mm), place_);
    add(part, tools::shapeOf(PathType::rectangle, document::Recipe(recipe), place), true);
  }
  void addCircle(const Arc& arc, bool isOutline = true) {
    const auto size = std::int32_t(2 * arc.radius * mm);
    // A whole circle of 360 becomes 0 here and an open one of 270 stays as it is. Where an arc
    // begins is not passed on, so an open one has to begin at 0.
    const document::EllipseRecipe recipe{size, size, 0, int(arc.turns) % 360 * angleUnitsPerDegree};
    const RealPoint corner = (arc.middle - RealPoint{arc.radius, arc.radius}) * mm;
    const Matrix place = then(Matrix::translation(corner.x, corner.y), place_);
    add(arc.part, tools::shapeOf(PathType::ellipse, document::Recipe(recipe), place), isOutline);
    arcs_.push_back(arc);
  }

  // The turn and the zoom are settled before anything is drawn, as shapes take the turn with them
  // and words are placed by clicking. Joining comes last, when all parts are there.
  void build() {
    parts_.clear();
    outlines_.clear();
    corners_.clear();
    sides_.clear();
    arcs_.clear();
    axes_.clear();
    isFilled_ = hand.number(2);
    place_ = Matrix::rotation(hand.number(2) * 30);
    const int width = 50 + hand.number(50), height = 40 + hand.number(20);
    // Words are typed into holes.
    const Rect plate = Rect::between({}, Point(width * mm, height * mm));
    program->view().ZoomMgr()->ZoomToRect(place_.mapBox(plate).grown(10 * mm));
    addPlate(width, height);
    if (hand.number(4) == 0) {
      addFlange({std::round(width / 2.), std::round(height / 2.)});
    } else {
      // Holes get at least 20 of the width each. The longest slot takes 18, so neighbours don't
      // touch: three holes on a width of 60 are at 10, 30 and 50.
      const int holes = 1 + hand.number(width / 20);
      for (int i = 0; i < holes; ++i) {
        // Keeps the middle at least 14 from the lower and the upper edge, clear of notches and
        // steps, which are 6 deep at most.
        const double x = std::round(width * (i + 0.5) / holes), y = 14 + hand.number(height - 27);
        const double radius = 2 + hand.number(4);
        // The present number of parts makes each hole a part of its own, which can be moved
        // without the plate.
        addHole(parts_.size(), {x, y}, radius, hand.number(8));
      }
    }
    putTogether();
    seeLines();
  }

  void addPlate(double width, double height) {
    const double cut = 3 + hand.number(4), left = width - 2 * cut, top = height - cut;
    const int kind = hand.number(5);
    drawn_ = (isFilled_ ? "filled plate " : "plate ") + std::to_string(kind);
    if (!place_.isIdentity()) drawn_ = "turned " + drawn_;
    // Down the left side, along the bottom, then up on the right. Each kind adds its own corners
    // and keeps going counterclockwise, as the round corners below need it.
    std::vector<RealPoint> outline{{0, height}, {0, 0}, {width, 0}};
    // With a cut of 4 on a plate of 60 by 40 the corner is replaced by 60, 36 and 56, 40.
    if (kind == 1) {  // with a chamfer
      outline.insert(outline.end(), {{width, top}, {width - cut, height}});
    } else if (kind == 2) {  // with a step
      outline.insert(outline.end(), {{width, top}, {left, top}, {left, height}});
    } else if (kind == 3) {  // with a notch
      outline.insert(
          outline.end(),
          {{width, height}, {20 + cut, height}, {20 + cut, top}, {20, top}, {20, height}});
    } else {
      outline.push_back({width, height});
    }
    const double radius = kind == 4 ? cut : 0;
    if (kind == 0 || kind == 4) {
      addRectangle(0, {}, {width, height}, radius);
      // Only the plate is drawn so far, so it alone is converted. Its id is used on afterwards.
      if (hand.number(3) == 0) EXPECT_TRUE(LogConvertToCurves(subject(outlines_)));
    } else {
      addLines(0, outline, true);
    }
    // Side number i starts at corner number i. measureAny() relies on this to find the two sides
    // of an angle, and so the plate has to come before slots, which add sides as well.
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const RealPoint from = outline[i], to = outline[(i + 1) % outline.size()];
      const RealPoint way = (to - from) * (1 / length(to - from));
      sides_.push_back({0, from + way * radius, to - way * radius});
      if (radius == 0) {
        corners_.push_back({0, from});
      } else {
        // The middle lies one radius along the side and one to its left. At the lower left corner
        // the way is 1, 0, so the arc begins at 180 and ends at 270 degrees.
        arcs_.push_back({0, from + (way + RealPoint{-way.y, way.x}) * radius, radius,
                         degreesOf(way) + 180, 90});
      }
    }
  }

  /// Holes on a circle around another one.
  void addFlange(RealPoint middle) {
    const double radius = 9 + hand.number(3);
    // Taken before the first circle is added, as the number of parts grows with it. The whole
    // flange is thus one part and moves as one.
    const std::size_t part = parts_.size();
    // The circle through the middles of the holes is only a guide line: no outline, so it is
    // neither filled nor joined with the plate.
    addCircle({part, middle, radius}, false);
    const int holes = 3 + hand.number(4), kind = hand.number(4);
    for (int i = 0; i < holes; ++i)
      addHole(part, middle + towards(360. * i / holes) * radius, 2, kind);
    addHole(part, middle, 4, hand.number(4));
  }

  void addHole(std::size_t part, RealPoint middle, double radius, int kind) {
    drawn_ += ", hole " + std::to_string(kind);
    if (kind == 5) {  // a slot
      // A radius of 3 and a reach of 4 give a box of 14 by 6, whose short sides are half circles
      // around the two ends of the reach.
      const RealPoint reach{3. + hand.number(2), 0}, up{0, radius};
      const RealPoint half{reach.x + radius, radius};
      addRectangle(part, middle - half, half * 2, radius);
      for (const RealPoint side : {up, up * -1})
        sides_.push_back({part, middle - reach + side, middle + reach + side});
      arcs_.push_back({part, middle - reach, radius, 90, 180});
      arcs_.push_back({part, middle + reach, radius, 270, 180});
      return;
    }
    // Of a stepped hole the wider circle is the outline, and the inner one just a line within it.
    if (kind == 4) addCircle({part, middle, radius + 1.5});  // with a step
    addCircle({part, middle, radius}, kind != 4);
    if (kind == 1) {  // with centre lines
      for (const RealPoint way : {RealPoint{radius + 2, 0}, RealPoint{0, radius + 2}}) {
        addLines(part, {middle - way, middle + way}, false);
        // Kept apart from the sides: centre lines are seen, but no figure is taken from them.
        axes_.push_back({part, middle - way, middle + way});
      }
    }
    // An open circle just outside the rim. It has a middle to measure to, but no diameter, as
    // measureAny() asks for a whole circle there.
    if (kind == 2) addCircle({part, middle, radius + 0.5, 0, 270}, false);  // tapped
    // Smaller holes stay plain, those around a flange among them, as their radius is 2.
    if (kind == 3 && radius > 3) {
      EXPECT_TRUE(program->command(cmd::textTool));
      hand.click(rounded(onPage(middle)));
      test_input::type(program->view(), "A");
      EXPECT_TRUE(program->command(cmd::pickTool));
      // Taken once the pick tool has ended the typing. The words are the last object then, and are
      // moved until their box is centred in the hole.
      const NodeId words = hand.objects().back()->id;
      const RealPoint way = onPage(middle) - drawing().version().box(node(words)).centre();
      EXPECT_TRUE(LogDistortMove(subject({words}), rounded(way)));
      parts_[part].push_back(words);
    }
  }

  /// All in a group, or plate and holes combined or cut into one path.
  void putTogether() {
    // Two of the five ways leave the parts as they are, and each can then be moved alone.
    const int way = hand.number(5);
    drawn_ += ", together " + std::to_string(way);
    if (way == 0 || way > 3) return;
    std::vector<NodeId> whole = all();
    if (way == 1) {
      whole = {LogGroup(subject(whole))->GetStaticID()};
    } else {
      // Outlines are swallowed by the joined path, so their ids are dropped and that of the result
      // is put in their place. Centre lines, guide circles and words stay objects of their own.
      std::erase_if(whole, [&](NodeId id) { return std::ranges::count(outlines_, id) > 0; });
      IDrawShapingData data{.kind = IDrawShapingData::Kind::trim, .isShaping = way == 2};
      EXPECT_TRUE(LogWeld(subject(outlines_), data));
      whole.push_back(data.result.GetStaticID());
      // Behind the rest, or a filled path would cover the lines and words in its holes.
      tools::selectOnly(drawing(), {whole.back()});
      (void)program->command(cmd::toBack);
    }
    // All is one part from here on, so moving it leaves the figures alone. Corners need no change,
    // being of part 0 from the start.
    parts_ = {whole};
    for (Side& each : sides_) each.part = 0;
    for (Arc& each : arcs_) each.part = 0;
  }

  void seeLines() {
    for (const std::vector<Side>& lines : {sides_, axes_})
      for (const Side& each : lines) seen.push_back(each.seenOn(place_));
    for (const Arc& each : arcs_) seen.push_back(each.seenOn(place_));
  }

  // Can only refuse more places than the base does.
  bool isClear(RealPoint place) const override {
    return MeasuringHand::isClear(place) && isAwayFromCorners(place);
  }

  /// Of an angle the corner comes first.
  void tell(const std::string& what, UINT tool, const std::vector<Spot>& ends) {
    // The truth is taken from the page, since level and upright mean those of the page even for a
    // turned plate. A length of 40 along a side turned by 30 degrees is 34.64 across and 20 up.
    std::vector<RealPoint> places;
    for (const Spot& end : ends) places.push_back(onPage(end.place));
    const RealPoint from = places[0], to = places.back(), way = to - from;
    double truth = length(way) / mm;
    if (tool == cmd::horizontalDimensionTool) truth = std::abs(way.x) / mm;
    if (tool == cmd::verticalDimensionTool) truth = std::abs(way.y) / mm;
    RealPoint words = (from + to) * 0.5 + RealPoint{-way.y, way.x} * 0.3;
    const bool isAngle = ends.size() > 2;
    if (isAngle) {
      // Brings the difference into the range from -180 to 180 first: directions of 350 and 10 are
      // 20 apart, not 340.
      truth = std::abs(std::remainder(degreesOf(way) - degreesOf(places[1] - from), 360));
      words = (to + places[1]) * 0.5;
    }
    // Drops an end chosen twice, and ends that lie straight above or beside each other for the
    // tool in use.
    if (truth < 1) return;

    SCOPED_TRACE(what + " of " + drawn_ + ", from " + std::to_string(ends[0].place.x) + ", " +
                 std::to_string(ends[0].place.y) + " to " + std::to_string(ends.back().place.x) +
                 ", " + std::to_string(ends.back().place.y) + ", tool " + std::to_string(tool) +
                 ", pixels of " + std::to_string(hand.pixel() / mm));
    // Counted before the dimension is drawn. Undoing back to this number at the end gives the next
    // figure the drawing as it was built.
    const std::size_t steps = hand.steps();
    const NodeId dimension = measure(tool, places, words);
    if (!dimension) return;
    ++measured_;
    // A figure that is wrong from the start is not followed any further, so one fault isn't told
    // several times.
    if (expect("drawn", dimension, truth)) {
      if (hand.number(2)) {
        const std::size_t part = std::size_t(hand.number(int(parts_.size())));
        // The part moves by half the way from the first end to the last. For a length of 40 that
        // makes 20 if it holds the first end, 60 if it holds the other, and 40 if it holds both or
        // neither.
        double factor = 1;
        if (ends[0].part == part) factor -= 0.5;
        if (ends[1].part == part) factor += 0.5;
        EXPECT_TRUE(LogDistortMove(subject(parts_[part]), rounded(way * 0.5)));
        expect("moved", dimension, isAngle ? truth : factor * truth);
      } else {
        // Stretching both directions alike keeps angles and makes 60 of a length of 40.
        EXPECT_TRUE(LogDistortStretch(subject(all()), 1.5, 1.5));
        expect("stretched", dimension, isAngle ? truth : 1.5 * truth);
      }
      ASSERT_TRUE(program->command(cmd::undo));
      expect("undone", dimension, truth);
    }
    while (hand.steps() > steps) ASSERT_TRUE(program->command(cmd::undo));
  }
  bool expect(const char* when, NodeId dimension, double truth) {
    const double figure = figureOf(dimension);
    // Differences of a hundredth pass. The answer lets the caller stop, while the failure itself
    // doesn't end the test.
    if (std::abs(figure - truth) < 0.011) return true;
    ADD_FAILURE() << figure << " for " << truth << " when " << when;
    return false;
  }

  // Draws all it may need beforehand, then leaves out what the plate doesn't offer. There is an
  // arc to choose at any time, since each plate gets a hole or a flange.
  void measureAny() {
    const UINT tool = hand.oneOf(std::vector{
        cmd::horizontalDimensionTool, cmd::verticalDimensionTool, cmd::slantedDimensionTool});
    const Arc arc = hand.oneOf(arcs_), otherArc = hand.oneOf(arcs_);
    const Side side = hand.oneOf(sides_), otherSide = hand.oneOf(sides_);
    const Spot middle{arc.part, arc.middle}, otherMiddle{otherArc.part, otherArc.middle};
    // From 0.2 to 0.8, so ends on sides and arcs keep away from where those begin and end.
    const double share = 0.2 + 0.1 * hand.number(7);
    const double angle = arc.begins + arc.turns * share;
    // True for circles, open ones and the ends of slots, but not for round corners, which turn by
    // 90.
    const bool hasMiddle = arc.turns >= 180;
    switch (hand.number(8)) {
      case 0:
        // Plates with round corners have none of these.
        if (!corners_.empty()) {
          const Spot corner = hand.oneOf(corners_);
          tell("corners", tool, {corner, hand.oneOf(corners_)});
        }
        break;
      case 1:
        if (hasMiddle && !corners_.empty())
          tell("corner and hole", tool, {hand.oneOf(corners_), middle});
        break;
      case 2:
        if (hasMiddle && otherArc.turns >= 180) tell("holes", tool, {middle, otherMiddle});
        break;
      case 3:
        if (arc.turns == 360) tellDiameter(arc, tool, angle);
        break;
      case 4:
        tell("radius", cmd::slantedDimensionTool, {middle, {arc.part, arc.at(angle)}});
        break;
      case 5:
        if (hasMiddle) tellFrom(side, "side and hole", middle);
        break;
      case 6:
        // Only parallel sides have one distance. The same side taken twice gives 0, which tell()
        // drops.
        if (std::abs(cross(side.to - side.from, otherSide.to - otherSide.from)) < 0.001)
          tellFrom(side, "sides", {otherSide.part, otherSide.at(share)});
        break;
      default:
        if (!corners_.empty()) {
          const std::size_t number = std::size_t(hand.number(int(corners_.size())));
          // One side ends where the next begins, and that shared corner is the start of the
          // second. With four corners the side after number 3 is number 0, never one of a slot.
          const Side &before = sides_[number], &after = sides_[(number + 1) % corners_.size()];
          tell("angle", cmd::angularDimensionTool,
               {{0, after.from}, {0, before.at(share)}, {0, after.at(1 - share / 2)}});
        }
    }
  }
  void tellDiameter(const Arc& hole, UINT tool, double angle) {
    const RealPoint across =
        tool == cmd::horizontalDimensionTool ? RealPoint{1, 0} : RealPoint{0, 1};
    // A level or upright diameter has to run along the page, so that direction is turned back onto
    // the plate. On a plate turned by 30 the level one is at -30 there, and its full length is
    // what the tool should tell.
    if (tool != cmd::slantedDimensionTool) angle = degreesOf(place_.inverted().mapVector(across));
    tell("diameter", tool, {{hole.part, hole.at(angle)}, {hole.part, hole.at(angle + 180)}});
  }
  /// At right angles to a side.
  void tellFrom(const Side& side, const char* what, const Spot& to) {
    const RealPoint way = side.to - side.from;
    // The foot of the perpendicular as a share of the side. From 0, 0 to 60, 0 and with a middle
    // at 15, 20 it is 900 / 3600 = 0.25, so the figure starts at 15, 0 and tells 20. Feet near or
    // beyond the ends are left out.
    const double share = dot(to.place - side.from, way) / dot(way, way);
    if (share < 0.05 || share > 0.95) return;
    tell(what, cmd::slantedDimensionTool, {{side.part, side.at(share)}, to});
  }

  bool isFilled_ = false;
  Matrix place_;
  // The index is the part number that spots, sides and arcs carry.
  std::vector<std::vector<NodeId>> parts_;
  // Needed until the parts are put together, and not brought up to date after that.
  std::vector<NodeId> outlines_;
  std::vector<Spot> corners_;
  std::vector<Side> sides_, axes_;
  std::vector<Arc> arcs_;
  /// For whoever looks for a fault.
  std::string drawn_;
  int measured_ = 0;
};

}  // namespace

TEST_P(PlateWalk, TellsWhatWasDrawn) {
  WPrefsDoc& preferences = *drawing().GetDocPrefs();
  for (int round = 0; round < 10; ++round) {
    // The grid of the round before would still be on and could shift what is clicked while
    // building.
    preferences.SetSnapToGrid(false);
    build();
    const int step = hand.oneOf(std::vector{0, 1, 5});
    // The larger of step and 1 avoids dividing by 0 where there is no grid. A step of 5 gives 0.2.
    preferences.SetXGridFreq(1.0 / std::max(step, 1));
    preferences.SetYGridFreq(1.0 / std::max(step, 1));
    preferences.SetSnapToGrid(step > 0);
    SCOPED_TRACE(std::to_string(round) + ", grid of " + std::to_string(step));
    for (int i = 0; i < 12; ++i) measureAny();
    clear();
  }
  // Many tries are dropped without a failure, so the report tells how many figures were really
  // measured.
  RecordProperty("measured", measured_);
}

INSTANTIATE_TEST_SUITE_P(Seeds, PlateWalk, seeds(2));
