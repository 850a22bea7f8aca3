// Somebody who measures parts of which the size is known, with a hand that misses a little.
#pragma once

#include "harness/Seeds.h"
#include "src/frame/Shapes.h"
#include "src/states/UnsteadyHand.h"
#include "tools/dimension/Dimension.h"

class MeasuringHand : public WithShapes, public testing::WithParamInterface<int> {
 protected:
  /// Clicks on the places with a tool, and puts the words where the last one lies.
  document::NodeId measure(UINT tool, const std::vector<RealPoint>& places, RealPoint words) {
    EXPECT_TRUE(program->command(tool));
    for (const RealPoint place : places) hand.clickNear(place);
    hand.click(rounded(words));
    return drawing().selection().first();
  }
  std::string figureOf(document::NodeId dimension) {
    return tools::wordsOf(drawing().version(), node(dimension));
  }
  /// Before the next drawing.
  void clear() {
    ASSERT_TRUE(program->command(cmd::pickTool));
    ASSERT_TRUE(program->command(cmd::selectAllObjects));
    ASSERT_TRUE(LogObjectDelete(drawing()));
  }

  UnsteadyHand hand{*program, GetParam()};
};
