// Parts go that are measured, labelled, joined or cloned, and everything else goes on: what holds
// on to others follows them, and what held on to those that are gone stays where it was.
#include "document/MeasuringGround.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/operations/shapes/Ties.h"
#include "src/technical/MeasuringHand.h"

namespace {

using document::LinkRole;
using document::NodeId;

// Keeps a record beside the drawing: which parts are there, which corner each line holds, and
// where that corner was last. build() lays out four plates or bodies and hangs lines on them,
// change() makes one random edit in both drawing and record, and holds() compares the two. An end
// whose part is gone keeps its last place in the record, and so it is expected to stay there.
// Undoing takes drawing and record back together.
class GoneWalk : public MeasuringHand {
 protected:
  /// On a corner of a part, by the number of its node.
  struct End {
    NodeId part;
    std::size_t corner;
    // Read anew after a change while the part is there. Once it is gone, this is all that is left
    // to compare with.
    RealPoint place;
  };
  /// A dimension, a callout or a connector. Callouts have one end.
  struct Line {
    NodeId id;
    std::vector<End> ends;
  };
  struct Drawn {
    std::vector<NodeId> parts;
    std::vector<Line> lines;
  };

  document::Subject subject(const std::vector<NodeId>& parts) {
    return {drawing(), drawing().handles(parts)};
  }
  bool isThere(NodeId id) { return drawing().version().find(id) != nullptr; }
  RealPoint cornerOf(NodeId part, std::size_t corner) {
    return node(part).transformation.map(RealPoint(node(part).path->points[corner]));
  }
  /// Places are told in millimetres on the plane on which all lies.
  RealPoint onPage(RealPoint place) const { return plane_.GetMatrix().map(place * mm); }
  // The picture of the origin is taken off, so a shift in the matrix of the plane doesn't count
  // for a way.
  Point wayOf(RealPoint way) const { return rounded(onPage(way) - onPage({})); }

  // The corner is in millimetres, but the radius in units of the drawing.
  NodeId addPlate(RealPoint corner, std::int32_t radius = 0) {
    const document::Recipe plate(
        document::RectangleRecipe{30 * mm, 20 * mm, {radius, radius, radius, radius}});
    const Matrix place = Matrix::translation(corner.x * mm, corner.y * mm);
    EXPECT_TRUE(tools::create(program->view(), tools::shapeOf(document::PathType::rectangle, plate,
                                                              then(place, plane_.GetMatrix()))));
    return drawing().selection().first();
  }

  void build() {
    if (hand.knowsAllProjections) hand.chooseAnyProjection();
    constexpr UINT planes[] = {cmd::flatPlane, cmd::planeXY, cmd::planeZY, cmd::planeXZ};
    // The number picks the command and is cast to EDrawingPlane too, so the list above must keep
    // the order of that enum.
    const int plane = hand.number(4);
    ASSERT_TRUE(program->command(planes[plane]));
    plane_ = planeOf(EDrawingPlane(plane));
    areBodies_ = hand.number(3) == 0;
    done_ = (areBodies_ ? "bodies on plane " : "plates on plane ") + std::to_string(plane) + ", " +
            profile().GetName();
    drawn_ = {};
    before_.clear();
    // Plates are 30 mm wide and start 45 mm apart, which leaves gaps of 15 mm.
    for (int i = 0; i < 4; ++i) {
      const NodeId part = addPlate({i * 45., 5. * hand.number(3)});
      drawn_.parts.push_back(part);
      see(node(part));
      if (areBodies_) extrude(part, depth);
    }
    // Six tries, not six lines: one that finds no clear place or holds something else leaves no
    // record.
    for (int i = 0; i < 6; ++i) holdOnAny();
  }

  End anyCorner() {
    const NodeId part = hand.oneOf(drawn_.parts);
    const std::size_t corner = std::size_t(hand.number(4));
    return {part, corner, cornerOf(part, corner)};
  }
  void holdOnAny() {
    End from = anyCorner(), to = anyCorner();
    // What is measured from the rear of a body is drawn alone: that goes elsewhere when it is
    // turned.
    const bool isBehind = areBodies_ && hand.number(2);
    if (isBehind) from.place = from.place + RealPoint(depth);
    const UINT tool =
        hand.oneOf(std::vector{cmd::horizontalDimensionTool, cmd::verticalDimensionTool,
                               cmd::slantedDimensionTool, cmd::calloutTool, cmd::connectorTool});
    const RealPoint middle = (from.place + to.place) * 0.5;
    std::vector<End> ends{from, to};
    if (tool == cmd::connectorTool) {
      if (!hand.look({from.place, to.place},
                     [&] { return isClear(from.place) && isClear(to.place); }))
        return;
      ASSERT_TRUE(program->command(tool));
      hand.dragNear(from.place, to.place);
    } else if (tool == cmd::calloutTool) {
      const RealPoint aside = from.place + RealPoint(at(3, -20));
      if (!measure(tool, {from.place, aside}, aside + RealPoint(at(5, 0)))) return;
      ASSERT_TRUE(program->command(cmd::pickTool));
      ends = {from};
    } else if (length(to.place - from.place) < mm ||
               !measure(tool, {from.place, to.place}, middle + RealPoint(at(3, -25)))) {
      return;
    }
    // The line stays in the drawing but isn't recorded, so nothing is expected of it.
    if (isBehind) return;
    drawn_.lines.push_back({drawing().selection().first(), ends});
    // A side can be meant beside its corner.
    if (!holds(drawn_.lines.back())) drawn_.lines.pop_back();
  }

  // Also true of a line that is no longer in the drawing and of an emptied record, since the loop
  // then ends before it compares. An end that can't be found makes it false. Index 0 is the start
  // of the line.
  bool holds(const Line& line) {
    for (std::size_t i = 0; isThere(line.id) && i < line.ends.size(); ++i) {
      const auto end = document::endOf(node(line.id), i ? LinkRole::end : LinkRole::start);
      if (!end || length(*end - line.ends[i].place) > 0.02 * mm) return false;
    }
    return true;
  }

  /// Parts that have become one have other corners, and so have its clones.
  void become(NodeId whole, const std::vector<NodeId>& parts) {
    // Taken out before the whole is put in, so that it is listed once even if it has the number of
    // one of the parts.
    for (const NodeId part : parts) std::erase(drawn_.parts, part);
    drawn_.parts.push_back(whole);
    // Ends on joined parts go over to the whole, and then an end looks for a corner at its old
    // place. If it finds none, the line leaves the record. Ends on parts that are gone pass as
    // they are.
    std::erase_if(drawn_.lines, [&](Line& line) {
      return !std::ranges::all_of(line.ends, [&](End& end) {
        if (std::ranges::count(parts, end.part)) end.part = whole;
        if (!isThere(end.part)) return true;
        const std::size_t corners = node(end.part).path->points.size();
        // The field itself is the counter, so a match leaves the new number of the corner in it.
        for (end.corner = 0; end.corner < corners; ++end.corner)
          if (length(cornerOf(end.part, end.corner) - end.place) < 0.02 * mm) return true;
        return false;
      });
    });
  }

  void change() {
    const NodeId part = hand.oneOf(drawn_.parts), other = hand.oneOf(drawn_.parts);
    const document::Subject chosen = subject({part});
    const document::MeasuringGround ground(plane_);
    const int kind = hand.number(14);
    done_ += ", " + std::to_string(kind) + " of " + std::to_string(part);
    // Taken before the edit but put on the list after it, so that a return on the way leaves no
    // entry.
    const std::pair before(hand.steps(), drawn_);
    switch (kind) {
      case 0:
      case 1:
      case 2:
        // One part must remain, as the next change draws from this list.
        if (drawn_.parts.size() < 2) return;
        EXPECT_TRUE(LogObjectDelete(chosen));
        std::erase(drawn_.parts, part);
        break;
      case 3:
      case 4: {
        const int aside = hand.between(-9, 9), up = hand.between(1, 9);
        EXPECT_TRUE(LogDistortMove(chosen, wayOf({aside + 0.5, double(up)})));
        break;
      }
      case 5:
        select({part});
        std::get<framework::NumberField>(frame().fieldsOf(cmd::objectSize)[0])
            .change((25 + hand.number(9)) * mm);
        break;
      case 6:
        EXPECT_TRUE(LogDistortProjectedRotate(chosen, ground, 30 * angleUnitsPerDegree,
                                              rounded(cornerOf(part, 0))));
        break;
      case 7:
        EXPECT_TRUE(LogDistortProjectedStretch(chosen, ground, -1, 1));
        break;
      // The way grows with the list of changes: a clone made with three entries on it goes 40 + 3
      // = 43 mm, and the same again right after it 44 mm.
      case 8:
        // Nobody lays one clone exactly on another.
        if (const auto clone = LogClone(chosen, wayOf({0, 40. + double(before_.size())})))
          drawn_.parts.push_back(clone->front().GetStaticID());
        break;
      case 9:
        if (!areBodies_ && part != other) {
          using Shaping = IDrawShapingData;
          Shaping data{.kind = hand.number(2) ? Shaping::Kind::weld : Shaping::Kind::trim};
          if (LogWeld(subject({part, other}), data))
            become(data.result.GetStaticID(), {part, other});
        }
        break;
      case 10:
        // Several steps make up this one change, which is why undoing counts steps and not
        // changes.
        if (const auto group = LogGroup(subject(drawn_.parts))) {
          EXPECT_TRUE(LogDistortMove({drawing(), {*group}}, at(3, 5)));
          EXPECT_TRUE(LogUngroup({drawing(), {*group}}));
        }
        break;
      case 11:
        measureWhatGoes();
        break;
      case 12:
        pullAny();
        break;
      // Goes back to the step count from before the last change, which may be several steps or
      // none, and takes up the record of that moment. The places in that record are already right,
      // so it returns before they are read below.
      default:
        if (before_.empty()) return;
        while (hand.steps() > before_.back().first) ASSERT_TRUE(program->command(cmd::undo));
        drawn_ = before_.back().second;
        before_.pop_back();
        return;
    }
    before_.push_back(before);
    // Ends on parts that are there take the new place of their corner. The others are passed over,
    // so holds() expects them where their part left them.
    for (Line& line : drawn_.lines)
      for (End& end : line.ends)
        if (isThere(end.part)) end.place = cornerOf(end.part, end.corner);
  }

  /// A part is deleted between the clicks.
  void measureWhatGoes() {
    const double radius = hand.between(5, 9);
    const NodeId part = addPlate({0, -80}, toUnit(radius * mm));
    program->view().ZoomMgr()->ZoomToRect(drawing().version().box(node(part)).grown(10 * mm));
    ASSERT_TRUE(program->command(cmd::slantedDimensionTool));
    // First the middle of the rounded corner, then a point on its arc: 0.6 and 0.8 make a way of
    // length 1, so the two are one radius apart. With 5 mm they are (5, -75) and (2, -79).
    hand.clickNear(onPage({radius, radius - 80}));
    hand.clickNear(onPage(RealPoint{radius, radius - 80} - RealPoint{0.6, 0.8} * radius));
    // The third click must still finish the dimension, with the length that was picked before.
    EXPECT_TRUE(LogObjectDelete(subject({part})));
    hand.click(rounded(onPage({15, -70})));
    EXPECT_NEAR(figureOf(drawing().selection().first()), radius, 0.015) << done_;
  }

  /// An end is pulled to another corner.
  void pullAny() {
    if (drawn_.lines.empty()) return;
    Line& line = drawn_.lines[std::size_t(hand.number(int(drawn_.lines.size())))];
    // Leaves out callouts and the records that are emptied below.
    if (line.ends.size() < 2) return;
    const std::size_t which = std::size_t(hand.number(2));
    const End to = anyCorner();
    const RealPoint from = line.ends[which].place, other = line.ends[1 - which].place;
    // No other part is near that could be meant.
    seen.clear();
    for (const NodeId part : drawn_.parts)
      if (part != to.part) see(node(part));
    // The ends have to be more than 16 pixels apart before the pull and after it, so that one
    // isn't taken for the other.
    const bool seesThem = hand.look({from, to.place, other}, [&] {
      return isEmpty(to.place) && length(from - other) > 16 * hand.pixel() &&
             length(to.place - other) > 16 * hand.pixel();
    });
    if (!seesThem) return;
    select({line.id});
    ASSERT_TRUE(program->command(cmd::nodeTool));
    hand.drag(rounded(from), hand.near(to.place));
    ASSERT_TRUE(program->command(cmd::pickTool));
    line.ends[which] = to;
    // Emptied, not erased: without ends it passes holds(), while the line itself stays in the
    // drawing.
    if (!holds(line)) line = {};
  }

  const Point depth = at(8, 6);
  CDrawingPlane plane_;
  bool areBodies_ = false;
  Drawn drawn_;
  /// How many steps there were before each change, and what was there.
  std::vector<std::pair<std::size_t, Drawn>> before_;
  /// For whoever looks for a fault.
  std::string done_;
};

}  // namespace

TEST_P(GoneWalk, WhatHoldsOnToOthersFollowsThem) {
  drawing().GetDocPrefs()->SetSnapToGrid(false);
  for (int round = 0; round < 10; ++round) {
    build();
    // After a failure drawing and record may no longer agree, so further changes would tell
    // nothing new.
    for (int i = 0; i < 20 && !HasFailure(); ++i) {
      change();
      for (const Line& line : drawn_.lines)
        EXPECT_TRUE(holds(line)) << line.id << " when " << done_;
    }
    clear();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, GoneWalk, seeds(2));
INSTANTIATE_TEST_SUITE_P(AllProjections, GoneWalk, testing::Values(1001));
