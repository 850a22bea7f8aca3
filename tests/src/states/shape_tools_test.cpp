// What the shape tools draw, cut and rub out, by mouse and keys.
#include <gtest/gtest.h>

#include "src/states/Hand.h"

namespace {

constexpr int mm = unitsPerMillimetre;

class ShapeTools : public testing::Test {
 protected:
  Rect boxOf(const document::Node* object) const {
    return program.document().version().box(*object);
  }
  /// So far the hand can miss a place, since it points at pixels.
  double pixel() { return program.view().zoom().pixelsInDrawing(1); }

  mutable RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(ShapeTools, EachDrawsIntoItsBoxAsOneStep) {
  struct Case {
    UINT command;
    std::size_t objects;
  };
  const Point from{60 * mm, 60 * mm}, to{120 * mm, 100 * mm};
  for (const Case& tool :
       {Case{37781, 1}, Case{37377, 1}, Case{37478, 1}, Case{37579, 1}, Case{37680, 12}}) {
    SCOPED_TRACE(tool.command);
    ASSERT_TRUE(program.command(tool.command));
    hand.press(from);
    hand.move(to);
    hand.key(VK_ESCAPE);
    hand.release(to);
    EXPECT_EQ(hand.objects().size(), 0u);

    hand.drag(from, to);
    ASSERT_EQ(hand.objects().size(), tool.objects);
    Rect box;
    for (const document::Node* object : hand.objects()) box.include(boxOf(object));
    EXPECT_TRUE(Rect::between(from, to).grown(2 * pixel()).contains(box));
    EXPECT_GT(box.width(), 54 * mm);
    ASSERT_TRUE(program.command(33548));
    EXPECT_EQ(hand.objects().size(), 0u);
  }
}

TEST_F(ShapeTools, ControlMakesSidesEqualAndShiftCentresThem) {
  ASSERT_TRUE(program.command(37781));
  hand.drag({100 * mm, 100 * mm}, {130 * mm, 110 * mm}, {.control = true, .shift = true});
  const Rect box = boxOf(hand.objects().at(0));
  EXPECT_EQ(box.width(), box.height());
  EXPECT_NEAR(box.centre().x, 100 * mm, pixel());
  EXPECT_NEAR(double(box.width()), 60 * mm, 4 * pixel());
}

TEST_F(ShapeTools, TheKnifePartsShapesBetweenTwoPlacesOfTheirOutline) {
  ASSERT_TRUE(program.command(37781));
  hand.drag({60 * mm, 60 * mm}, {120 * mm, 100 * mm});
  ASSERT_TRUE(program.command(40002));
  hand.click({80 * mm, 60 * mm});
  hand.click({80 * mm, 100 * mm});
  ASSERT_EQ(hand.objects().size(), 2u);
  const double widths[] = {double(boxOf(hand.objects()[0]).width()),
                           double(boxOf(hand.objects()[1]).width())};
  EXPECT_NEAR(std::min(widths[0], widths[1]), 20 * mm, 3 * pixel());
  EXPECT_NEAR(widths[0] + widths[1], 60 * mm, 3 * pixel());
  ASSERT_TRUE(program.command(33548));
  EXPECT_EQ(hand.objects().size(), 1u);
}

TEST_F(ShapeTools, TheEraserTakesAwayWhatItIsDrawnOver) {
  ASSERT_TRUE(program.command(37781));
  hand.drag({60 * mm, 60 * mm}, {120 * mm, 100 * mm});
  ASSERT_TRUE(program.command(40101));
  hand.drag({55 * mm, 100 * mm}, {125 * mm, 100 * mm});
  EXPECT_NEAR(boxOf(hand.objects().at(0)).top, 97.5 * mm, 2 * pixel());
  ASSERT_TRUE(program.command(33548));
  EXPECT_NEAR(boxOf(hand.objects().at(0)).top, 100 * mm, 2 * pixel());
}

TEST_F(ShapeTools, ThePointerSnapsToWhatIsThere) {
  ASSERT_TRUE(program.command(37781));
  hand.drag({60 * mm, 60 * mm}, {120 * mm, 100 * mm});
  const Rect first = boxOf(hand.objects().at(0));
  hand.drag({121 * mm, 101 * mm}, {150 * mm, 130 * mm});
  const Rect second = boxOf(hand.objects().at(1));
  EXPECT_EQ(second.left, first.right);
  EXPECT_EQ(second.bottom, first.top);
}
