// Levers, rings, slots, arcs and pies are measured as they were drawn, and the figures follow
// whatever becomes of them.
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "fills/Fill.h"
#include "src/technical/MeasuredLines.h"
#include "src/technical/MeasuringHand.h"

namespace {

using document::NodeId;
using document::PathType;
using Shaping = IDrawShapingData;

/// Places and sizes are told in millimetres on the plane on which all lies.
class RoundWalk : public MeasuringHand {
 protected:
  document::Subject subject(const std::vector<NodeId>& parts) {
    return {drawing(), drawing().handles(parts)};
  }

  // The new node is found through the selection, so this counts on creation leaving it selected.
  NodeId add(document::Node node) {
    if (isFilled_) node.fill = std::make_shared<const fills::Fill>(colour::Colour::white());
    EXPECT_TRUE(tools::create(program->view(), std::move(node)));
    return drawing().selection().first();
  }
  // The shape is set on its corner in flat millimetres first and only then carried onto the
  // drawing plane. The other way round, the corner would be counted along the page instead of
  // along the plane.
  NodeId add(PathType type, const document::Recipe& recipe, RealPoint corner) {
    const Matrix place = Matrix::translation(corner.x * mm, corner.y * mm);
    return add(tools::shapeOf(type, recipe, then(place, plane_)));
  }
  NodeId addBar(RealPoint corner, double width, double height, double radius = 0) {
    const std::int32_t round = toUnit(radius * mm);
    return add(PathType::rectangle,
               document::Recipe(document::RectangleRecipe{
                   toUnit(width * mm), toUnit(height * mm), {round, round, round, round}}),
               corner);
  }
  // The angles reach the recipe as whole degrees, with the end brought back below 360: an arc from
  // 300 by 90 ends at 30. A full turn thus ends at the angle where it begins. The corner handed on
  // is that of the whole circle, also when only a piece of it is drawn.
  NodeId addDisc(const Arc& arc, bool isPie = false) {
    const std::int32_t size = toUnit(2 * arc.radius * mm);
    const int begins = int(arc.begins), ends = int(arc.begins + arc.turns) % 360;
    return add(PathType::ellipse,
               document::Recipe(document::EllipseRecipe{size, size, begins * angleUnitsPerDegree,
                                                        ends * angleUnitsPerDegree, isPie}),
               arc.middle - RealPoint{arc.radius, arc.radius});
  }
  /// As other programs draw it, without nodes where it reaches farthest.
  NodeId addLever(const std::array<Arc, 2>& ends) {
    geometry::Path path;
    for (const Arc& end : ends)
      for (const geometry::Segment& each : end.seenOn(Matrix())) {
        const Point start = rounded(each.start);
        if (path.isEmpty()) path.moveTo(start);
        // The second arc starts elsewhere than the first one ended, and the line between them is
        // one straight side of the lever; closing the path gives the other. Where segments already
        // meet, no line of zero length is added.
        if (path.points.back() != start) path.lineTo(start);
        appendSegment(path, each);
      }
    path.close();
    document::Node lever;
    lever.pathType = PathType::curve;
    lever.path = std::make_shared<const geometry::Path>(std::move(path));
    // The arcs already hold their place on the plane, so no corner is added here as for the other
    // shapes.
    lever.transformation = plane_;
    return add(std::move(lever));
  }
  // For a trim, callers put the body first and what is cut from it second. The id of the result
  // stands for the part from then on.
  NodeId shaped(Shaping::Kind kind, const std::vector<NodeId>& parts) {
    Shaping data{.kind = kind};
    EXPECT_TRUE(LogWeld(subject(parts), data));
    return data.result.GetStaticID();
  }

  // Draws one of seven kinds and notes beside it which arcs and sides its outline has. The index
  // is taken before the node joins parts_, so it is the one the node gets. Each kind adds one node
  // and at least one arc, on which change() relies when it drills.
  void addPart(RealPoint corner) {
    const std::size_t part = parts_.size();
    const double radius = hand.between(8, 16), reach = 5 * hand.between(7, 12), height = 2 * radius;
    const RealPoint middle = corner + RealPoint{radius, radius},
                    other = middle + RealPoint{reach, 0};
    const Arc disc{part, middle, radius}, hole{part, middle, radius / 2};
    // The right half of a circle: from 270 degrees through 0 to 90.
    const Arc end{part, other, radius, 270, 180};
    // The top runs backwards, from right to left, so top.to lies straight above foot.from and the
    // lug's upright edge can join those two.
    const Side foot{part, {middle.x, corner.y}, {other.x, corner.y}},
        top{part, foot.to + RealPoint{0, height}, foot.from + RealPoint{0, height}};
    const int kind = hand.number(7), begins = 15 * hand.number(24),
              turns = 15 * hand.between(4, 20);
    drawn_ += ", " + std::to_string(kind) + " of " +
              testing::PrintToString(std::array{radius, reach, corner.x, corner.y});
    switch (kind) {
      case 0: {  // a lever
        const double small = hand.between(4, 7), tilt = 5 * hand.number(18);
        // The straight sides touch both circles at this angle to either side of the line between
        // the middles. With radius 10, small 5 and reach 50 it is acos(0.1), about 84.3 degrees:
        // the big arc turns by 191.5 and the small one by 168.5, together a full turn.
        const double half = std::acos((radius - small) / reach) * 180 / std::numbers::pi;
        const std::array ends{
            Arc{part, middle, radius, tilt + half, 360 - 2 * half},
            Arc{part, middle + towards(tilt) * reach, small, tilt - half, 2 * half}};
        drawn_ += ", tilted by " + std::to_string(tilt);
        parts_.push_back(addLever(ends));
        std::ranges::copy(ends, std::back_inserter(arcs_));
        // The end of either arc is joined to the beginning of the other, which gives the same two
        // lines that addLever() draws.
        for (const auto& [from, to] : {std::pair(ends[0], ends[1]), {ends[1], ends[0]}})
          sides_.push_back({part, from.at(from.begins + from.turns), to.at(to.begins)});
        break;
      }
      case 1:  // a ring
        parts_.push_back(shaped(Shaping::Kind::trim, {addDisc(disc), addDisc(hole)}));
        arcs_.insert(arcs_.end(), {disc, hole});
        break;
      case 2:  // a slot
        // Corners rounded by half the height leave a half circle at either end. Their middles are
        // reach apart, and the bar is longer than that by one radius on both sides.
        parts_.push_back(addBar(corner, reach + height, height, radius));
        sides_.insert(sides_.end(), {foot, top});
        arcs_.insert(arcs_.end(), {end, {part, middle, radius, 90, 180}});
        break;
      case 3:  // an arc or a pie
      case 4: {
        const Arc piece{part, middle, radius, double(begins), double(turns)};
        drawn_ += ", from " + std::to_string(begins) + " by " + std::to_string(turns);
        parts_.push_back(addDisc(piece, kind == 4));
        arcs_.push_back(piece);
        if (kind == 4)
          for (const double edge : {piece.begins, piece.begins + piece.turns})
            sides_.push_back({part, middle, piece.at(edge)});
        break;
      }
      case 5:  // a lug
        // The bar ends at the middle of the disc, whose left half vanishes into it, so only the
        // right half is left to measure.
        parts_.push_back(shaped(Shaping::Kind::weld, {addBar({middle.x, corner.y}, reach, height),
                                                      addDisc({part, other, radius})}));
        sides_.insert(sides_.end(), {foot, top, {part, top.to, foot.from}});
        arcs_.push_back(end);
        break;
      default: {  // a disc that is cut off straight
        const double off = hand.between(4, int(radius / 2));
        // The cut meets the circle at this angle above and below the middle. A radius of 16 cut
        // off at 8 gives acos(0.5), or 60 degrees, and leaves an arc from 60 by 240.
        const double half = std::acos(off / radius) * 180 / std::numbers::pi;
        const RealPoint cut = middle + RealPoint{off, 0};
        // The bar sticks out by 5 below and above and ends to the right of the disc, so just its
        // left edge shapes the result.
        parts_.push_back(shaped(Shaping::Kind::trim, {addDisc(disc), addBar({cut.x, corner.y - 5},
                                                                            height, height + 10)}));
        arcs_.push_back({part, middle, radius, half, 360 - 2 * half});
        sides_.push_back({part, disc.at(-half), disc.at(half)});
      }
    }
  }

  void build() {
    parts_.clear();
    arcs_.clear();
    sides_.clear();
    isFilled_ = hand.number(2);
    if (hand.knowsAllProjections) hand.chooseAnyProjection();
    constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
    const int plane = hand.number(4);
    ASSERT_TRUE(program->command(planes[plane]));
    // Read after the plane is chosen and before the first part is added, since add() places the
    // parts through it.
    plane_ = program->view().drawingPlane();
    drawn_ = " on plane " + std::to_string(plane) + ", " + profile().GetName();
    addPart({});
    // This starts 90 up to stay clear of the first part: even a steep lever gets no higher than
    // about 16 + 60 + 7 = 83.
    addPart({5. * hand.between(-2, 4), 90});
    for (const NodeId each : parts_) see(node(each));
    // Nothing marks a centre, but the pointer keeps to it.
    for (const Arc& each : arcs_) {
      // A line from the centre to itself serves as a mere point among the seen segments.
      const RealPoint centre = plane_.map(each.middle * mm);
      seen.push_back({geometry::Segment::line(centre, centre)});
    }
  }

  /// Beside its ends these are meant.
  static bool runsThrough(const Arc& arc, double degrees) {
    constexpr double beside = 20;
    // Adding 720 keeps the remainder positive when the arc begins beyond the asked angle. On an
    // arc from 270 by 180, the angle 0 gives 90 and counts; the angle 90 gives 180, which is not
    // below 160, and does not.
    const double way = std::fmod(degrees - arc.begins + 720, 360);
    return arc.turns == 360 || (way > beside && way < arc.turns - beside);
  }

  // What the chosen arcs cannot offer is dropped silently, so a call may make no dimension. Both
  // arcs may be the same one or belong to different parts.
  void measureAny() {
    const Arc arc = hand.oneOf(arcs_), other = hand.oneOf(arcs_);
    const UINT tool = hand.oneOf(std::vector{
        cmd::horizontalDimensionTool, cmd::verticalDimensionTool, cmd::slantedDimensionTool});
    const double angle = 15 * hand.number(24);
    const double outermost = (tool == cmd::verticalDimensionTool ? 90 : 0) + 180 * hand.number(2);
    const Spot middle{arc.part, arc.middle};
    switch (hand.number(5)) {
      case 0:
        if (runsThrough(arc, angle))
          tell("radius", cmd::slantedDimensionTool, middle, {arc.part, arc.at(angle)});
        break;
      case 1: {
        const double way = tool == cmd::slantedDimensionTool ? angle : outermost;
        // Both ends have to lie on the arc and 20 degrees inside it, so a piece must turn by more
        // than 220 degrees to have a diameter here.
        if (runsThrough(arc, way) && runsThrough(arc, way + 180))
          tell("diameter", tool, {arc.part, arc.at(way)}, {arc.part, arc.at(way + 180)});
        break;
      }
      case 2:
        // Arcs about one middle, like those of a ring, give a length of zero, which tell() drops.
        if (arc.turns >= 180 && other.turns >= 180)
          tell("middles", tool, middle, {other.part, other.middle});
        break;
      case 3: {
        // The second place looks the same way as the first or the opposite way. The angle may come
        // to 450, which runsThrough() brings back into one turn.
        const double far = outermost + 180 * hand.number(2);
        if (tool != cmd::slantedDimensionTool && runsThrough(arc, outermost) &&
            runsThrough(other, far))
          tell("outermost places", tool, {arc.part, arc.at(outermost)},
               {other.part, other.at(far)});
        break;
      }
      default: {
        if (sides_.empty()) break;
        const Side side = hand.oneOf(sides_);
        // The side decides the tool here, not the choice above. As the distance is taken square to
        // the side, any place between 0.2 and 0.8 of its length has to give the same figure.
        const RealPoint way = side.to - side.from, place = side.at(0.2 + 0.1 * hand.number(7));
        const bool isUpright = std::abs(way.x) < 0.01;
        const double far = (isUpright ? 0 : 90) + 180 * hand.number(2);
        if ((isUpright || std::abs(way.y) < 0.01) && runsThrough(arc, far))
          tell("side to outermost place",
               isUpright ? cmd::horizontalDimensionTool : cmd::verticalDimensionTool,
               {side.part, place}, {arc.part, arc.at(far)});
      }
    }
  }

  // Measures between two spots, compares the figure with the truth while parts change, and undoes
  // it all so that the next measurement finds the drawing as it was built.
  void tell(const char* what, UINT tool, const Spot& from, const Spot& to) {
    changes_.assign(parts_.size(), Matrix());
    // The truth comes from the places as drawn and the changes noted since. It is not read from
    // the drawing, so it cannot repeat an error of the dimension.
    const auto truth = [&] {
      const RealPoint way = changes_[to.part].map(to.place) - changes_[from.part].map(from.place);
      return tool == cmd::horizontalDimensionTool ? std::abs(way.x)
             : tool == cmd::verticalDimensionTool ? std::abs(way.y)
                                                  : length(way);
    };
    if (truth() < 2) return;
    // Counted before measuring, so that the undoing below takes away the dimension as well.
    const std::size_t steps = hand.steps();
    const RealPoint along = to.place - from.place;
    // The text goes beside the middle by 0.3 of the length: from 0, 0 to 40, 0 it stands at 20,
    // 12.
    const RealPoint words = (from.place + to.place) * 0.5 + RealPoint{-along.y, along.x} * 0.3;
    const auto onPage = [&](RealPoint place) { return plane_.map(place * mm); };
    const NodeId dimension = measure(tool, {onPage(from.place), onPage(to.place)}, onPage(words));
    if (!dimension) return;
    ++measured_;
    done_ = "measured";
    if (hand.number(4) == 0) {
      const bool isStart = hand.number(2);
      pullAnew(dimension, isStart, onPage(isStart ? from.place : to.place));
    }
    // Changes may give parts new ids. Undoing brings back the old nodes, so the old ids have to
    // return with them.
    const std::vector<NodeId> before = parts_;
    for (int i = 0; i < 4; ++i) {
      const double figure = figureOf(dimension);
      if (std::abs(figure - truth()) > 0.015) {
        ADD_FAILURE() << what << ": " << figure << " for " << truth() << " with tool " << tool
                      << " from " << from.place.x << ", " << from.place.y << " to " << to.place.x
                      << ", " << to.place.y << " when " << done_ << drawn_ << ", pixels of "
                      << hand.pixel() / mm;
        break;
      }
      change();
    }
    while (hand.steps() > steps) ASSERT_TRUE(program->command(cmd::undo));
    parts_ = before;
  }

  /// An end that is pulled away and back measures as if the dimension were drawn there.
  void pullAnew(NodeId dimension, bool isStart, RealPoint place) {
    done_ += isStart ? ", start pulled" : ", end pulled";
    // Looked up anew for both drags, because the first one moves the end from which the second has
    // to start.
    const auto end = [&] {
      const document::DimensionRecipe& recipe = *tools::dimensionOf(node(dimension));
      return isStart ? recipe.start : recipe.end;
    };
    const RealPoint words(tools::dimensionOf(node(dimension))->text);
    select({dimension});
    ASSERT_TRUE(program->command(cmd::nodeTool));
    hand.drag(end(), rounded(place + (words - place) * 0.6));
    hand.drag(end(), hand.near(place));
    ASSERT_TRUE(program->command(cmd::pickTool));
  }

  void change() {
    const std::size_t part = std::size_t(hand.number(int(parts_.size())));
    const document::Subject chosen = subject({parts_[part]});
    const int kind = hand.number(7);
    done_ += ", " + std::to_string(kind) + " of " + std::to_string(part);
    // Changes are told in millimetres on the plane, but the drawing is distorted in page units. So
    // the page is taken back to the plane, changed there and put on the page again; the same
    // change is appended to what the truth uses.
    const auto become = [&](const Matrix& change) {
      const Matrix plane = then(Matrix::scaling(mm, mm), plane_);
      EXPECT_TRUE(LogDistortMatrix(chosen, then(plane.inverted(), then(change, plane))));
      changes_[part] = then(changes_[part], change);
    };
    switch (kind) {
      case 0: {
        // The half keeps the two distances from being equal: 3 aside and 3 up become 3 and 3.5.
        const int aside = hand.between(-5, 5), up = hand.between(1, 7);
        return become(Matrix::translation(aside, up + 0.5));
      }
      case 1:
        // As far across as up looks on a plane as if it had been pulled out of that.
        return become(then(Matrix::scaling(1.5, 1.5), Matrix::translation(0, -3)));
      case 2:
        // On the page a lone arc would be held on its other side, where it may not run.
        if (!plane_.isIdentity()) become(Matrix::scaling(-1, 1));
        break;
      case 3:
        // The curve has an id of its own, which later changes need. Nothing has moved, so changes_
        // stays.
        if (const auto curves = LogConvertToCurves(chosen))
          parts_[part] = curves->front().GetStaticID();
        break;
      case 4: {  // a hole is drilled
        const Arc& arc = *std::ranges::find(arcs_, part, &Arc::part);
        // The hole follows the part to where it is now. At 0.7 of the radius it fits between the
        // two circles of a ring, since the inner one ends at 0.5, and it leaves the measured
        // outline alone.
        const RealPoint middle = changes_[part].map(arc.middle + RealPoint{0, arc.radius * 0.7});
        parts_[part] = shaped(Shaping::Kind::trim, {parts_[part], addDisc({part, middle, 1})});
        break;
      }
      case 5:
        if (const auto group = LogGroup(subject(parts_)))
          EXPECT_TRUE(LogUngroup({drawing(), {*group}}));
        break;
      default:
        EXPECT_TRUE(LogObjectDelete(chosen));
        ASSERT_TRUE(program->command(cmd::undo));
    }
  }

  Matrix plane_;
  bool isFilled_ = false;
  // The ids at present, replaced when a change makes a new node. The indices stay, and arcs, sides
  // and changes_ go by them.
  std::vector<NodeId> parts_;
  std::vector<Arc> arcs_;
  std::vector<Side> sides_;
  /// What became of each part since it was measured.
  std::vector<Matrix> changes_;
  // Runs on through all rounds, as build() does not reset it.
  int measured_ = 0;
  /// For whoever looks for a fault.
  std::string drawn_, done_;
};

}  // namespace

TEST_P(RoundWalk, TellsHowFarRoundPartsReach) {
  // Snapping would shift the points that the hand picks away from the computed places.
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  for (int round = 0; round < 10; ++round) {
    build();
    for (int i = 0; i < 25; ++i) measureAny();
    clear();
  }
  // Many tries may come to nothing, so the number made is put on record.
  RecordProperty("measured", measured_);
}

INSTANTIATE_TEST_SUITE_P(Seeds, RoundWalk, seeds(3));
INSTANTIATE_TEST_SUITE_P(AllProjections, RoundWalk, testing::Values(1001));
