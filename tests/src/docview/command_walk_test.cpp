// Editing commands in a random order, undone to the start: the drawing is written as it was.

#include <random>

#include "TestData.h"
#include "harness/Seeds.h"
#include "module/docview/LayerCommands.h"
#include "module/docview/WDrawingInfo.h"
#include "src/docview/Editing.h"
#include "src/docview/Walks.h"

namespace {

constexpr UINT commands[] = {
    33551, 33552, 33553, 33553, 33553, 33555, 33556, 33556, 33557, 34580, 34581, 33550,
    33573, 33574, 33575, 33576, 33579, 33580, 33581, 33582, 33583, 33584, 33586, 34016,
    33877, 33879, 33881, 33885, 33886, 33887, 33991, 33994, 33999, 34025, 34031, 33601,
    33710, 33712, 34010, 34011, 34012, 34012, 36905, 36903, 36904, 34017, 33808, 36622,
    36623, 36597, 36597, 36595, 36593, 36971, 36972, 36624, 36625, 36627, 33548, 33549,
};

class CommandWalk : public Editing, public testing::WithParamInterface<int> {};

}  // namespace

TEST_P(CommandWalk, IsUndoneToTheSameBytes) {
  ASSERT_TRUE(program.app().OpenFile(std::string(testData) + "/../../samples/bearing.plx"));
  program.settle();
  const Agreeing agreeing(program.frame());
  history().SetNumUndosAllowed(10'000);
  const WNodeHandle firstLayer = activeLayer();
  const document::NodeId lastId = drawing().snapshot().lastId;
  const std::string before = bytesOf(version(), lastId);
  const int objects = drawing().GetDrawingStatistics().objects;

  std::mt19937 random{unsigned(GetParam())};
  for (int done = 0; done < 2000;) {
    const auto there = editableObjects(version());
    if (there.size() < 3) {
      SetActiveLayerCommand(drawing(), layersOf(drawing())[random() % layersOf(drawing()).size()]);
      if (activeLayer().GetLocked() || !activeLayer().GetVisible()) continue;
      const int x = int(random() % 20);
      draw(square(x, int(random() % 20), 15));
      continue;
    }
    document::Nodes chosen;
    for (int i = int(random() % 3); i >= 0; --i) {
      chosen.push_back(drawing().handle(*there[random() % there.size()]));
    }
    select(chosen);
    const UINT command = commands[random() % std::size(commands)];
    const std::size_t steps = history().GetNumUndos();
    done += program.command(command);
    ASSERT_LE(history().GetNumUndos(), steps + 1) << command;
    ASSERT_TRUE(history().GetNumUndos() <= steps || !history().GetUndoName().empty()) << command;
  }
  EXPECT_GT(history().GetNumUndos(), 1000u);

  while (history().CanUndoTransaction()) ASSERT_TRUE(history().Undo());
  ASSERT_TRUE(drawing().SetActiveLayer(firstLayer));
  EXPECT_TRUE(bytesOf(version(), lastId) == before);
  EXPECT_FALSE(drawing().IsModified());
  EXPECT_EQ(drawing().GetDrawingStatistics().objects, objects);
}

INSTANTIATE_TEST_SUITE_P(Seeds, CommandWalk, seeds(1));
