// Somebody draws ordinary things, from pumps to bridges, and measures them from any corner to any
// other one. Then he moves parts with all that stands on them, makes them wider and pulls them
// apart, and mirrors, scales, groups and reopens it all: whatever a dimension says is true.
#include <numeric>

#include "document/EffectGroups.h"
#include "document/operations/Transforms.h"
#include "src/technical/BuildingHand.h"
#include "src/technical/Scenes.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace {

using document::NodeId;
using framework::NumberField;

// Keeps a model of boxes and rods in space next to the drawing. Parts are drawn, the spots that
// can be seen are gathered, and dimensions between them are kept as sizes. Each change is then
// made twice, in the drawing and in a copy of the model, and check() compares all figures with
// that copy.
class SceneWalk : public SeeingHand {
 protected:
  struct Part : Block {
    std::string name;
    scenes::By by;
    NodeId shape;

    // Something is carried if it stands on the top and overlaps it on the floor plan; boxes that
    // merely share an edge do not count. A pane has no foot to stand on, so it goes with whatever
    // holds its low corner.
    bool carries(const Part& other) const {
      if (other.by == scenes::pane && by != scenes::pane) return isAt(other.low);
      return std::abs(other.low[2] - high[2]) < 0.01 && other.low[0] < high[0] &&
             other.high[0] > low[0] && other.low[1] < high[1] && other.high[1] > low[1];
    }
    // One millimetre of margin on all sides lets touching neighbours count as well.
    bool isAt(Place place) const {
      for (int i = 0; i < 3; ++i)
        if (place[i] < low[i] - 1 || place[i] > high[i] + 1) return false;
      return true;
    }
  };
  using Parts = std::vector<Part>;
  /// A corner of a box, or the middle of the end of a rod that is seen.
  struct Spot {
    std::size_t part;
    // Not looked at for a rod, which has a single spot.
    int corner;

    Place in(const Parts& parts) const {
      const Part& there = parts[part];
      if (!isRound(there.by)) return there.corner(corner);
      const int axis = axisOf(there.by);
      Place middle;
      for (int i = 0; i < 3; ++i) middle[i] = std::midpoint(there.low[i], there.high[i]);
      // The end at low depth is seen, but for the other axes the high one: an upright rod from 0,
      // 0, 0 to 4, 4, 20 is measured at 2, 2, 20.
      middle[axis] = axis == 1 ? there.low[1] : there.high[axis];
      return middle;
    }
  };
  struct Size {
    NodeId dimension;
    Spot from, to;
    /// The axes along which it measures.
    std::vector<int> ways;

    // The length is worked out from whichever parts are handed in, so one size can be checked
    // against any state of the model. Differences of 3 and 4 along two ways give 5.
    double in(const Parts& parts) const {
      const Place start = from.in(parts), end = to.in(parts);
      double square = 0;
      for (const int way : ways) square += std::pow(end[way] - start[way], 2);
      return std::sqrt(square);
    }
  };

  void draw(const scenes::Body& body) {
    const int axis = axisOf(body.by);
    Part part{{body.low, body.low}, body.name, body.by, document::noNode};
    for (int i = 0; i < 3; ++i) part.high[i] += body.size[i];
    // What is drawn later covers what came before, so a scene has to list its parts from back to
    // front.
    for (const Part& each : parts_)
      ASSERT_TRUE(part.isInFrontOf(each) || !each.isInFrontOf(part)) << body.name << each.name;
    // Fronts are pushed back, and all else is pulled towards the viewer.
    const bool isFront = body.by == scenes::front, isPulledOut = axis == 1 && !isFront;
    Place from = part.low, to = part.high;
    // The outline is flattened onto the face from which the body is extruded. A part from 0 to 10
    // in depth that is pulled out is drawn at 10 and extruded by -10; a front is drawn at 0 and
    // pushed back by 10.
    from[axis] = to[axis] = (isPulledOut ? part.high : part.low)[axis];
    if (body.by == scenes::pane) {
      geometry::Path outline;
      outline.moveTo(rounded(onPage(part.low)));
      // A pane is a flat outline rather than a body, so its corners are walked round in order: 0,
      // 1, 5, 4.
      for (const int corner : {1, 5, 4}) outline.lineTo(rounded(onPage(part.corner(corner))));
      outline.close();
      ASSERT_TRUE(tools::createCurve(program->view(), std::move(outline)));
      ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::white()))));
      part.shape = drawing().selection().first();
      return parts_.push_back(part);
    }
    // Indexed by the axis that stands at right angles to the plane.
    constexpr EDrawingPlane planes[] = {EDrawingPlane::zy, EDrawingPlane::xy, EDrawingPlane::xz};
    using enum effects::Extrusion::Type;
    part.shape =
        addBody(planes[axis], from, to, along(axis, part.length(axis) * (isPulledOut ? -1 : 1)),
                isFront ? parallelBack : parallelFront, isRound(body.by));
    parts_.push_back(part);
  }
  void look() {
    lookAt({parts_.begin(), parts_.end()});
    for (const document::Node* const piece : hand.objects()) {
      const NodeId shape = document::shapeOfBody(drawing().version(), piece->id);
      const auto part = std::ranges::find(parts_, shape, &Part::shape);
      // Corners of boxes are computed from the model, but round outlines are taken from the pieces
      // that were really drawn.
      if (piece->path && part != parts_.end() && isRound(part->by)) see(*piece);
    }
    for (std::size_t i = 0; i < parts_.size(); ++i)
      for (int corner = 0; corner < (isRound(parts_[i].by) ? 1 : 8); ++corner) {
        const Spot spot{i, corner};
        const Place place = spot.in(parts_);
        // Where others touch it, one of them may be meant. A pane lies on what holds it.
        const auto count =
            std::ranges::count_if(parts_, [&](const Part& each) { return each.isAt(place); });
        // The place itself counts once, and for a pane its holder makes two.
        if (count == 1 + (parts_[i].by == scenes::pane) && isSeen(place) && isAlone(place))
          spots_.push_back(spot);
      }
  }

  void measure() {
    const Spot from = hand.oneOf(spots_), to = hand.oneOf(spots_);
    const Place start = from.in(parts_), end = to.in(parts_);
    // The plane lies across one axis, and first and last are the other two: 0 gives 1 and 2, 1
    // gives 0 and 2, 2 gives 0 and 1. Horizontal dimensions measure along first, vertical ones
    // along last.
    const int across = hand.number(3), first = across == 0, last = across == 2 ? 1 : 2;
    const UINT tool = hand.oneOf(std::vector<UINT>{
        cmd::horizontalDimensionTool, cmd::verticalDimensionTool, cmd::slantedDimensionTool});
    Size size{document::noNode, from, to, {tool == cmd::horizontalDimensionTool ? first : last}};
    if (tool == cmd::slantedDimensionTool) {
      // On one face, or over the ground.
      const bool isLevel = start[across] == end[across];
      // Ends that share a coordinate give no slanted line. On upright planes both must be on the
      // same part and equally deep; over the ground they may differ in height, which is then left
      // out: from 0, 0, 0 to 3, 4, 12 it is 5, not 13.
      if (start[first] == end[first] || start[last] == end[last] ||
          (across < 2 && (from.part != to.part || !isLevel)))
        return;
      size.ways = {first, last};
      // It is as long in space, also when an end leaves the plane.
      if (isLevel) size.ways.push_back(across);
    }
    if (size.in(parts_) < 1.5) return;
    constexpr UINT planes[] = {cmd::planeZY, cmd::planeXY, cmd::planeXZ};
    ASSERT_TRUE(program->command(planes[across]));
    // The last one would be changed by its handles.
    select({});
    const RealPoint words = (onPage(start) + onPage(end)) * 0.5 + RealPoint{12, 9} * mm;
    // Named with its class because the measure() here hides the inherited one.
    size.dimension = MeasuringHand::measure(tool, {onPage(start), onPage(end)}, words);
    if (!size.dimension) return;
    // A size that is wrong from the start is reported once and dropped, or it would fail again
    // after every change.
    if (isTrue(size, "measured on " + std::to_string(across), parts_)) sizes_.push_back(size);
  }
  // The wanted length comes from the parts handed in, while the message names places in parts_,
  // which are those before the change. The growth is for a drawing scaled as a whole.
  bool isTrue(const Size& size, const std::string& when, const Parts& parts, double growth = 1) {
    constexpr double rounding = 0.06;
    const double figure = figureOf(size.dimension), wanted = growth * size.in(parts);
    EXPECT_NEAR(figure, wanted, rounding)
        << scene_ << ", " << when << ": " << parts_[size.from.part].name
        << testing::PrintToString(size.from.in(parts_)) << " to " << parts_[size.to.part].name
        << testing::PrintToString(size.to.in(parts_)) << " along "
        << testing::PrintToString(size.ways);
    return std::abs(figure - wanted) <= rounding;
  }
  /// After something that is undone then, unless he goes on with it.
  void check(const std::string& when, const Parts& parts, double growth = 1) {
    program->settle();
    if (goesOn_) done_ += when + ", ";
    for (const Size& each : sizes_) (void)isTrue(each, goesOn_ ? done_ : when, parts, growth);
    // From here the changed copy is the model. Otherwise the drawing is undone back to steps_ and
    // parts_ remains valid as it was.
    if (goesOn_) parts_ = parts;
    while (!goesOn_ && hand.steps() > steps_) ASSERT_TRUE(program->command(cmd::undo));
  }

  void select(const std::vector<std::size_t>& parts) {
    std::vector<NodeId> shapes;
    for (const std::size_t each : parts) shapes.push_back(parts_[each].shape);
    tools::selectOnly(drawing(), shapes);
    program->settle();
  }
  std::vector<std::size_t> pileOn(std::size_t number) const {
    std::vector<std::size_t> pile{number};
    // The pile grows while it is walked, hence the index. If a base carries a column and that a
    // roof, it goes from the base alone to all three; the search keeps out what is already in it.
    for (std::size_t i = 0; i < pile.size(); ++i)
      for (std::size_t k = 0; k < parts_.size(); ++k)
        if (parts_[pile[i]].carries(parts_[k]) && std::ranges::find(pile, k) == pile.end())
          pile.push_back(k);
    return pile;
  }
  /// With all that stands on it.
  void move(std::size_t number, int way, double by) {
    const std::vector<std::size_t> pile = pileOn(number);
    // The change is made to a copy, since check() decides whether it lasts.
    Parts now = parts_;
    for (const std::size_t each : pile) now[each].low[way] += by, now[each].high[way] += by;
    select(pile);
    moveAlong(way, by);
    check("moved " + parts_[number].name + " along " + std::to_string(way), now);
  }
  /// By a quarter on the floor. What was drawn by another side than its foot turns on that.
  void turn(std::size_t number) {
    // Only a part drawn by its foot, with nothing standing on it, is turned.
    if (axisOf(parts_[number].by) != 2 || pileOn(number).size() > 1) return;
    Parts now = parts_;
    Part& part = now[number];
    // Both lengths change places about the same middle: 10 by 4 gives -3, so the first shrinks to
    // 4 and the second grows to 10.
    const double wider = (part.length(1) - part.length(0)) / 2;
    part.low[0] -= wider, part.high[0] += wider;
    part.low[1] += wider, part.high[1] -= wider;
    for (Size& size : sizes_) {
      for (Spot* const spot : {&size.from, &size.to})
        if (spot->part == number)
          spot->corner = (spot->corner & 4) | (spot->corner & 1) << 1 | (~spot->corner >> 1 & 1);
      // A dimension within the part turns with it and measures along the other axis. One that
      // leads to another part keeps its direction.
      for (int& way : size.ways)
        if (size.from.part == number && size.to.part == number && way < 2) way = 1 - way;
    }
    ASSERT_TRUE(program->command(cmd::planeXZ));
    select({number});
    const NumberField angle = std::get<NumberField>(frame().fieldsOf(cmd::rotationAngle)[0]);
    angle.change(angle.value().value_or(0) + 90);
    check("turned " + part.name, now);
  }
  /// On the plane on which it was drawn.
  void widen(std::size_t number, double by) {
    if (isRound(parts_[number].by) || parts_[number].by == scenes::pane) return;
    // A side is drawn with its width along axis 1, the others along axis 0. It grows by half to
    // either side, and what stands on it stays.
    const int way = parts_[number].by == scenes::side;
    Parts now = parts_;
    now[number].low[way] -= by / 2;
    now[number].high[way] += by / 2;
    select({number});
    std::get<NumberField>(frame().fieldsOf(cmd::objectSize)[0])
        .change(now[number].length(way) * mm);
    check("widened " + parts_[number].name, now);
  }
  void changeAll() {
    const auto selectAll = [&] { ASSERT_TRUE(program->command(cmd::selectAllObjects)); };
    for (const UINT plane : {cmd::planeXY, cmd::planeXZ, cmd::planeZY, cmd::flatPlane}) {
      selectAll();
      ASSERT_TRUE(program->command(plane) && program->command(cmd::mirrorLeftToRight));
      // Mirroring alters no length, so the model is handed in unchanged.
      check("mirrored with command " + std::to_string(plane), parts_);
    }
    selectAll();
    EXPECT_TRUE(LogDistortStretch(drawing(), 1.5, 1.5));
    check("scaled", parts_, 1.5);
    selectAll();
    ASSERT_TRUE(program->command(cmd::groupObjects));
    moveAlong(0, 9);
    check("grouped and moved", parts_);
    // Nothing is changed here: the figures have to return to the old ones after the undoing.
    check("undone", parts_);
    const auto numbers = reopen();
    // Reopening gives new ids, so dimensions and shapes are looked up by their old ones, and the
    // steps are counted anew.
    for (Size& each : sizes_) each.dimension = numbers.at(each.dimension);
    for (Part& each : parts_) each.shape = numbers.at(each.shape);
    steps_ = hand.steps();
    check("opened again", parts_);
  }

  /// What is new is measured, too. One change follows the other.
  void goOn() {
    for (int i = 0; i < 40; ++i) measure();
    ASSERT_TRUE(program->command(cmd::pickTool));
    goesOn_ = true;
    // The first part is left out, so a scene needs at least two.
    const auto any = [&] { return 1 + std::size_t(hand.number(int(parts_.size()) - 1)); };
    for (int i = 0; i < 4; ++i) {
      const std::size_t part = any();
      const int way = hand.number(3);
      if (way == 2)
        widen(part, hand.between(3, 11));
      else
        move(part, way, hand.between(3, 11));
    }
    for (int i = 0; i < 4; ++i) turn(any());
  }

  void work(const scenes::Scene& scene) {
    hand.chooseProjection(3);
    hand.distances = {5};
    scene_ = scene.name;
    for (const scenes::Body& each : scene.bodies) draw(each);
    // Comes after all drawing, because later parts may hide or touch the spots of earlier ones.
    look();
    for (int i = 0; i < 200; ++i) measure();
    EXPECT_GT(sizes_.size(), 3u);
    ASSERT_TRUE(program->command(cmd::pickTool));
    // Noted once the dimensions exist, or undoing a change would take them away too.
    steps_ = hand.steps();
    for (std::size_t i = 1; i < parts_.size(); ++i) {
      move(i, 0, 7);
      move(i, 1, 6);
      widen(i, 10);
    }
    for (std::size_t i = 1; i < parts_.size(); ++i) move(i, 2, 12);
    changeAll();
    goOn();
  }

 private:
  Parts parts_;
  // Gathered once by look(); they hold indices, not places, and so follow the parts.
  std::vector<Spot> spots_;
  std::vector<Size> sizes_;
  std::string scene_, done_;
  std::size_t steps_ = 0;
  bool goesOn_ = false;
};

}  // namespace

TEST_P(SceneWalk, MeasuresOrdinaryThings) {
  // Seed 1 takes the first scene, and seeds beyond the last one begin again from the front.
  work(scenes::all[std::size_t(GetParam() - 1) % scenes::all.size()]);
}

INSTANTIATE_TEST_SUITE_P(Seeds, SceneWalk, seeds(11));
