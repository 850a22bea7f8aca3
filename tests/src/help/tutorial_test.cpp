// What the tutorial says is what happens: this goes through docs/manual/tutorial.md step by step.
#include <gmock/gmock.h>

#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "text/Story.h"

namespace {

struct Newcomer {
  RunningProgram program;
  Hand hand{program};

  void choose(std::initializer_list<UINT> commands) {
    for (const UINT command : commands) ASSERT_TRUE(program.command(command)) << command;
  }
  /// Into a field of the bar, in millimetres.
  void type(UINT field, std::initializer_list<double> values) {
    std::size_t place = 0;
    for (const double value : values) {
      program.numberField(field, place++).change(value * unitsPerMillimetre);
    }
    program.settle();
  }

  /// Of a shape on the page: how far to the right and up it lies decides.
  Point corner(std::size_t object, int right, int up) const {
    const std::vector<Point> nodes = hand.nodesOf(object);
    return *std::ranges::max_element(nodes, {}, [&](Point node) {
      return std::int64_t(node.x) * right * 4 + std::int64_t(node.y) * up;
    });
  }
  /// Those of the dimensions, in the order in which they were drawn.
  std::vector<std::string> numbers() const {
    std::vector<std::string> all;
    for (const document::Node* const object : hand.objects()) {
      if (object->details && object->details->story) all.push_back(object->details->story->text());
    }
    return all;
  }
};

}  // namespace

TEST(Tutorial, LeadsToTheDimensionedPlate) {
  Newcomer user;
  Hand& hand = user.hand;
  // 1. The front
  user.choose({cmd::planeXY, cmd::rectangleTool});
  hand.drag(at(-40, 0), at(10, -35));
  user.type(cmd::objectSize, {60, 10});
  // 2. The top
  user.choose({cmd::planeXZ, cmd::rectangleTool});
  hand.drag(at(-40, 40), at(10, 35));
  user.type(cmd::objectSize, {60, 40});
  user.choose({cmd::pickTool});
  hand.drag(user.corner(1, -1, 0), user.corner(0, -1, 1));
  EXPECT_LE(length(RealPoint(user.corner(1, -1, 0)) - RealPoint(user.corner(0, -1, 1))), 2);
  // 3. The side
  user.choose({cmd::planeZY, cmd::rectangleTool});
  hand.drag(at(60, 0), at(90, 10));
  user.type(cmd::objectSize, {40, 10});
  user.choose({cmd::pickTool});
  hand.drag(user.corner(2, -1, -1), user.corner(0, 1, -1));
  EXPECT_LE(length(RealPoint(user.corner(2, 1, 1)) - RealPoint(user.corner(1, 1, 0))), 2)
      << "the plate is open";
  // 4. The bore
  user.choose({cmd::planeXZ, cmd::ellipseTool});
  const Point middle = rounded(hand.boxOf(1).centre());
  hand.drag(middle, {middle.x + 60'000, middle.y}, {.shift = true});
  user.type(cmd::diameter, {20});
  EXPECT_LE(length(hand.boxOf(3).centre() - RealPoint(middle)), hand.pixel());
  // 5. Dimensions
  user.choose({cmd::planeXY, cmd::slantedDimensionTool});
  const Point lowLeft = user.corner(0, -1, -1), lowRight = user.corner(0, 1, -1);
  const Point below{lowLeft.x / 2 + lowRight.x / 2, lowRight.y - 50'000};
  for (const Point place : {lowLeft, lowRight, below}) hand.click(place);
  for (const Point place : {lowLeft, user.corner(0, -1, 1), {lowLeft.x - 100'000, lowLeft.y}})
    hand.click(place);
  user.choose({cmd::planeZY, cmd::slantedDimensionTool});
  for (const Point place :
       {lowRight, user.corner(2, 1, -1), {lowRight.x + 150'000, lowRight.y - 50'000}})
    hand.click(place);
  EXPECT_THAT(user.numbers(), testing::ElementsAre("60", "10", "40"));
}
