// Somebody who measures parts of which the size is known, with a hand that misses a little.
#pragma once

#include <map>

#include "document/Within.h"
#include "document/operations/Effects.h"
#include "document/operations/Objects.h"
#include "effects/extrusion/Extrusion.h"
#include "harness/OpenDrawing.h"
#include "harness/Seeds.h"
#include "src/frame/Shapes.h"
#include "src/states/UnsteadyHand.h"
#include "tools/dimension/Dimension.h"

class MeasuringHand : public WithShapes, public testing::WithParamInterface<int> {
 protected:
  /// Comes near enough to see the places, clicks on them with a tool, and puts the words where the
  /// last one lies. None where he can't come so near.
  document::NodeId measure(UINT tool, const std::vector<RealPoint>& places, RealPoint words,
                           std::optional<RealPoint> unmarked = {}) {
    std::vector<RealPoint> inView = places;
    inView.push_back(words);
    const bool seesThem = hand.look(inView, [&] {
      for (std::size_t i = 1; i < places.size(); ++i)
        if (length(places[i] - places[0]) < 16 * hand.pixel()) return false;
      return std::ranges::all_of(
          places, [&](RealPoint each) { return each == unmarked ? isEmpty(each) : isClear(each); });
    });
    if (!seesThem) return document::noNode;
    EXPECT_TRUE(program->command(tool));
    for (const RealPoint place : places) hand.clickNear(place);
    hand.click(rounded(words));
    return drawing().selection().first();
  }
  /// 0 where there is none.
  double figureOf(document::NodeId dimension) {
    const document::Node* drawn = drawing().version().find(dimension);
    if (!drawn || !tools::dimensionOf(*drawn)) return 0;
    const std::string words = tools::wordsOf(drawing().version(), *drawn);
    // Behind the sign of a diameter.
    return std::stod(words.substr(std::min(words.find_first_of("0123456789"), words.size())));
  }
  /// Before the next drawing.
  void clear() {
    ASSERT_TRUE(program->command(cmd::pickTool));
    ASSERT_TRUE(program->command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(drawing()));
    seen.clear();
  }

  /// Saves the drawing and opens it again. Tells what number each object has now.
  std::map<document::NodeId, document::NodeId> reopen() {
    const auto numbers = [this] {
      std::vector<document::NodeId> all;
      document::forEachOnPages(drawing().version(),
                               [&](const document::Node& each) { all.push_back(each.id); });
      return all;
    };
    const std::string path = program->home() / "own.plx";
    const std::vector<document::NodeId> before = numbers();
    EXPECT_TRUE(drawing().DoSave(path));
    drawing().OnCloseDocument();
    EXPECT_TRUE(openDrawing(*program, path));
    const std::vector<document::NodeId> after = numbers();
    EXPECT_EQ(before.size(), after.size());
    std::map<document::NodeId, document::NodeId> now;
    for (std::size_t i = 0; i < std::min(before.size(), after.size()); ++i)
      now[before[i]] = after[i];
    return now;
  }

  const CDrawingProfile& profile() { return drawing().version().data().drawingProfile; }
  CDrawingPlane planeOf(EDrawingPlane plane) { return profile().planeOf(plane); }

  /// What has been drawn is seen from now on, whatever becomes of it.
  void see(const document::Node& part) {
    const bool isCircle = part.pathType == document::PathType::ellipse;
    std::ranges::move(linesOf(*part.path, part.transformation, isCircle), std::back_inserter(seen));
  }
  /// The plate that was seen last becomes as deep.
  void extrude(document::NodeId plate, Point depth) {
    const effects::Extrusion body{.type = effects::Extrusion::Type::parallelBack, .point = depth};
    EXPECT_TRUE(
        LogExtrude({drawing(), drawing().handles({plate})}, Each<effects::Extrusion>::alike(body)));
    const RealPoint way(depth);
    for (const SeenLine& side : std::vector(seen.end() - 4, seen.end())) {
      const RealPoint start = side[0].start, end = side[0].end;
      seen.push_back({geometry::Segment::line(start, start + way)});
      seen.push_back({geometry::Segment::line(start + way, end + way)});
    }
  }
  /// Whether nothing else is seen so near to a place that somebody could mean that.
  virtual bool isClear(RealPoint place) const {
    return std::ranges::all_of(seen, [&](const SeenLine& line) { return hand.tells(place, line); });
  }
  /// A hand that means a place doesn't click so near to another corner that it could miss that way.
  bool isAwayFromCorners(RealPoint place) const {
    return std::ranges::none_of(seen, [&](const SeenLine& edge) {
      return std::ranges::any_of(std::array{edge[0].start, edge[0].end}, [&](RealPoint end) {
        return length(end - place) > 0.02 * mm && length(end - place) < 12 * hand.pixel();
      });
    });
  }

  /// Where nothing marks a place, as in the middle of a round corner, all must be farther away.
  bool isEmpty(RealPoint place) const {
    return std::ranges::all_of(seen, [&](const SeenLine& line) {
      return length(nearestOn(line, place) - place) > 16 * hand.pixel();
    });
  }

  UnsteadyHand hand{*program, GetParam()};
  std::vector<SeenLine> seen;
};
