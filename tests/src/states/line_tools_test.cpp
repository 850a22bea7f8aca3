// Dimensions, callouts and connectors, which follow what they are tied to; and looks taken over.
#include <gtest/gtest.h>

#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "fills/Fill.h"
#include "src/states/Hand.h"
#include "text/Story.h"

namespace {

constexpr int mm = unitsPerMillimetre;

class LineTools : public testing::Test {
 protected:
  LineTools() {
    WPrefsDoc& preferences = *program.document().GetDocPrefs();
    preferences.SetXGridFreq(1);
    preferences.SetYGridFreq(1);
    EXPECT_TRUE(program.command(34575));  // snap to the grid
    EXPECT_TRUE(program.command(37781));
    hand.drag({-60 * mm, -20 * mm}, {0, 20 * mm});
    part = program.document().handle(*hand.objects().at(0));
  }

  std::string textOnPage() const {
    for (const document::Node* object : hand.objects()) {
      if (object->details && object->details->story) return object->details->story->text();
    }
    return {};
  }

  RunningProgram program;
  Hand hand{program};
  WNodeHandle part;
};

}  // namespace

TEST_F(LineTools, DimensionsSayHowLargeThingsAreAndFollowThem) {
  struct Case {
    UINT command;
    std::vector<Point> places;
    std::string text;
  };
  const std::vector<Case> cases = {
      {38691, {{-60 * mm, 20 * mm}, {0, 20 * mm}, {-30 * mm, 40 * mm}}, "60"},
      {38690, {{0, -20 * mm}, {0, 20 * mm}, {20 * mm, 0}}, "40"},
      {38692, {{-60 * mm, -20 * mm}, {0, 20 * mm}, {-40 * mm, 30 * mm}}, "72.11"},
      {38694, {{-60 * mm, -20 * mm}, {0, -20 * mm}, {-60 * mm, 20 * mm}, {-40 * mm, 0}}, "90°"},
      {38693, {{0, 20 * mm}, {20 * mm, 40 * mm}, {30 * mm, 40 * mm}}, "1"},
  };
  for (const Case& dimension : cases) {
    SCOPED_TRACE(dimension.command);
    ASSERT_TRUE(program.command(dimension.command));
    for (const Point& place : dimension.places) hand.click(place);
    EXPECT_EQ(textOnPage(), dimension.text);
    ASSERT_TRUE(program.command(33548));
    EXPECT_EQ(hand.objects().size(), 1u);
  }

  ASSERT_TRUE(program.command(38691));
  for (const Point& place : cases[0].places) hand.click(place);
  ASSERT_TRUE(LogDistortStretch({program.document(), {part}}, 2, 1));
  EXPECT_EQ(textOnPage(), "120");
  ASSERT_TRUE(program.command(33548));
  EXPECT_EQ(textOnPage(), "60");
}

TEST_F(LineTools, ConnectorsFollowTheObjectsAtTheirEnds) {
  for (const UINT tool : {38588u, 38589u}) {
    SCOPED_TRACE(tool);
    ASSERT_TRUE(program.command(tool));
    hand.drag({0, 20 * mm}, {60 * mm, 70 * mm});
    const auto ends = [&] {
      const document::Node& line = *hand.objects().at(1);
      return std::pair(line.transformation.map(line.path->points.front()),
                       line.transformation.map(line.path->points.back()));
    };
    EXPECT_EQ(ends(), std::pair(Point{0, 20 * mm}, Point{60 * mm, 70 * mm}));
    ASSERT_TRUE(LogDistortMove({program.document(), {part}}, {10 * mm, 0}));
    EXPECT_EQ(ends(), std::pair(Point{10 * mm, 20 * mm}, Point{60 * mm, 70 * mm}));
    ASSERT_TRUE(program.command(33548));
    ASSERT_TRUE(program.command(33548));
  }
}

TEST_F(LineTools, TheEyedropperTakesALookAndThePaintBucketGivesIt) {
  const auto red = std::make_shared<const fills::Fill>(colour::Colour::rgb(255, 0, 0));
  ASSERT_TRUE(LogFill({program.document(), {part}}, red));
  hand.drag({20 * mm, -20 * mm}, {60 * mm, 20 * mm});
  ASSERT_TRUE(program.command(40201));
  hand.click({-30 * mm, 5 * mm});
  hand.click({20 * mm, 0});  // on the outline
  const document::Node& other = *hand.objects().at(1);
  ASSERT_TRUE(other.fill);
  EXPECT_EQ(*other.fill, *red);
}
