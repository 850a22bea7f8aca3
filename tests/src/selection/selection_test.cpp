// What the program says of what is selected.

#include <gtest/gtest.h>

#include "document/operations/Arranging.h"
#include "harness/RunningProgram.h"
#include "module/frame/PropertyFields.h"
#include "module/selection/ObjectDescription.h"
#include "tools/base/Creation.h"

using document::PathType;

namespace {

class SelectionTest : public testing::Test {
 protected:
  WNodeHandle draw(PathType type, const document::Recipe& recipe) {
    const Result drawn =
        tools::create(program.view(), tools::shapeOf(type, recipe, Matrix::translation(0, 0)));
    EXPECT_TRUE(drawn) << drawn.reason();
    return program.document().TreeMgr()->FirstSelected();
  }
  void select(const document::Nodes& nodes) {
    program.document().TreeMgr()->ClearSel();
    for (const WNodeHandle& node : nodes) program.document().TreeMgr()->SelectNode(node);
  }
  std::string line() { return describeSelection(program.document()).line; }

  RunningProgram program;
  const std::int32_t mm = unitsPerMillimetre;
};

}  // namespace

TEST_F(SelectionTest, IsToldInWordsAndChoosesThePropertyBar) {
  const WNodeHandle rectangle =
      draw(PathType::rectangle, document::Recipe(document::RectangleRecipe{40 * mm, 20 * mm}));
  const WNodeHandle ellipse =
      draw(PathType::ellipse, document::Recipe(document::EllipseRecipe{10 * mm, 10 * mm}));

  struct {
    document::Nodes nodes;
    std::string line;
    std::string bar;
  } const cases[] = {
      {{}, "", "Nothing selected"},
      {{rectangle}, "Rectangle on layer Layer 1", "Rectangle"},
      {{ellipse}, "Ellipse on layer Layer 1", "Ellipse"},
      {{rectangle, ellipse}, "2 objects on layer Layer 1", "Several objects"},
  };
  for (const auto& each : cases) {
    select(each.nodes);
    EXPECT_EQ(line(), each.line);
    EXPECT_EQ(choosePropertyBar().name, each.bar) << each.line;
  }

  EXPECT_EQ(describeSelection(program.document()).details, "40 × 20 mm, centre 168.5, 115");
  ASSERT_TRUE(program.command(33580));  // group
  EXPECT_EQ(line(), "Group of 2 objects on layer Layer 1");
  EXPECT_EQ(choosePropertyBar().name, "Group");
  ASSERT_TRUE(program.command(33548));  // undo
  EXPECT_EQ(line(), "2 objects on layer Layer 1");
}

TEST_F(SelectionTest, EnablesWhatMakesSense) {
  EXPECT_FALSE(program.command(33580));
  EXPECT_FALSE(program.command(33555));
  draw(PathType::rectangle, document::Recipe(document::RectangleRecipe{40 * mm, 20 * mm}));
  EXPECT_FALSE(program.command(33580));  // a single object is no group
  EXPECT_FALSE(program.command(33581));
  EXPECT_TRUE(program.command(33556));  // duplicate
  EXPECT_TRUE(program.command(33555));  // delete
  EXPECT_FALSE(program.command(33555));
}
