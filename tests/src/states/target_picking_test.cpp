#include <gtest/gtest.h>

#include "Hand.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

TEST(TargetPicking, ACommandTakesTheObjectThatIsClickedNext) {
  RunningProgram program;
  Hand hand(program);
  constexpr std::int32_t mm = unitsPerMillimetre;
  const auto draw = [&](Point at) {
    document::Node square =
        tools::shapeOf(document::PathType::rectangle,
                       document::Recipe(document::RectangleRecipe{40 * mm, 40 * mm}),
                       Matrix::translation(at.x, at.y));
    square.fill = std::make_shared<fills::Fill>(colour::Colour::white());
    ASSERT_TRUE(tools::create(program.view(), std::move(square)));
  };
  draw({0, 0});
  draw({20 * mm, 20 * mm});  // selected

  ASSERT_TRUE(program.command(cmd::intersectWithClickedObject));
  hand.click({10 * mm, 10 * mm});
  const auto objects = hand.objects();
  ASSERT_EQ(objects.size(), 3u);
  EXPECT_EQ(program.document().version().box(*objects[1]),
            (Rect{20 * mm, 40 * mm, 40 * mm, 20 * mm}));

  ASSERT_TRUE(program.command(cmd::intersectWithClickedObject));
  hand.key(VK_ESCAPE);
  hand.click({10 * mm, 10 * mm});  // only selects
  EXPECT_EQ(hand.objects().size(), 3u);
}
