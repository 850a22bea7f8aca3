// What a drawing keeps beside its objects: counts, and how far long work has come.

#include "application/Status.h"
#include "harness/Unlogged.h"
#include "module/docview/ProgressStack.h"
#include "module/docview/WDrawingInfo.h"
#include "names/commands.h"
#include "src/docview/Editing.h"

using Services = Editing;

TEST_F(Services, StatisticsFollowEveryChangeAndOutliveTheirDrawing) {
  select({draw(square(0, 0)), draw(square(20, 0))});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  ASSERT_TRUE(program.command(cmd::lock));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  draw(square(0, 0));
  const ComPtr<WDrawingInfo> counts(&drawing().GetDrawingStatistics());
  const auto all = [&] {
    return std::array{counts->objects, counts->lockedObjects, counts->currentPage.objects,
                      counts->pages, counts->editLevel};
  };
  EXPECT_EQ(all(), (std::array{3, 1, 1, 2, -1}));
  drawing().GoToPage(0);
  ASSERT_TRUE(program.command(cmd::deletePage));
  drawing().GetDrawingStatistics();
  EXPECT_EQ(all(), (std::array{1, 0, 1, 1, -1}));

  drawing().OnCloseDocument();
  program.settle();
  unsigned objects = 0;
  EXPECT_EQ(counts.as<IDrawDrawingInfo>()->GetNumObjects(&objects), S_OK);
  EXPECT_EQ(objects, 1u);
}

TEST_F(Services, StatisticsFollowWhatAGroupTakesToAnotherPage) {
  select({draw(square(0, 0)), draw(square(20, 0))});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  const document::NodeId group = drawing().selection().first();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(drawing().GetDrawingStatistics().currentPage.objects, 0);
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    draft.move(group, document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));
  EXPECT_EQ(drawing().GetDrawingStatistics().currentPage.objects, 2);
}

TEST_F(Services, ProgressOfInnerWorkCountsByItsShare) {
  ProgressStack& progress = drawing().progress();
  progress.PushProgressLevel(50);  // nothing has begun
  EXPECT_FALSE(progress.IsProgressActive());

  progress.BeginProgress(true);
  progress.PushProgressLevel(50);
  progress.SetProgressTotal(10);
  EXPECT_FALSE(progress.SetProgress(5, "inner"));
  ASSERT_TRUE(StatusGetProgress());
  EXPECT_EQ(StatusGetProgress()->percent, 25);
  EXPECT_EQ(StatusGetProgress()->text, "inner");
  progress.SetProgressTotal(0);
  EXPECT_EQ(progress.ComputeProgress(), 0);
  progress.PopProgressLevel();
  progress.PopProgressLevel();
  EXPECT_EQ(StatusGetProgress()->percent, 50);

  progress.SetProgressSuppressed(true);
  progress.StepProgress(10);
  progress.EndProgress();
  progress.SetProgressSuppressed(false);
  EXPECT_EQ(progress.ComputeProgress(), 50);
  progress.EndProgress();
  EXPECT_FALSE(StatusIsProgressShown());
}
