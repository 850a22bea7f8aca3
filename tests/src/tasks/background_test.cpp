// Work in the background: the user sees it, can stop it, and draws on meanwhile.
#include <gmock/gmock.h>

#include <thread>

#include "harness/BusyDialog.h"
#include "harness/RunningProgram.h"
#include "module/docview/files/Opening.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CMainFrame.h"
#include "module/tasks/WDlgThreadDlg.h"
#include "names/commands.h"
#include "names/dialogs/BackgroundTasks.h"
#include "names/texts/tasks.h"
#include "windows/Keys.h"
#include "windows/controls/CRowsCtrl.h"

namespace {

// Runs work beside the whole program and checks how it is stopped, what stays usable meanwhile and
// when its result arrives. The work that start() hands to the drawing spins until its progress is
// cancelled, so a test has to stop it or close the drawing. `stopped` is raised by the work
// itself, `ended` by the callback, and the two can differ, as when a drawing closes first. After a
// stop by dialog or Escape, settle() comes before the check of the callback.
struct BackgroundTasks : testing::Test {
  /// Goes on until somebody stops it.
  std::shared_ptr<WDocThreadInfo> start(bool isExclusive) {
    return program.document().operations().StartDocOperation({.name = "Counting",
                                                              .work =
                                                                  [this](Progress& progress) {
                                                                    while (!progress.isCancelled())
                                                                      std::this_thread::yield();
                                                                    // Counted before the result is returned, so whoever
                                                                    // has the result finds it counted.
                                                                    ++stopped;
                                                                    return Result();
                                                                  },
                                                              .ended = [this] { ++ended; },
                                                              .isExclusive = isExclusive});
  }

  // Atomic because several works can raise it, each from its own thread, while the test reads it.
  std::atomic<int> stopped = 0;
  int ended = 0;
  // Declared after the counters and so destroyed before them: work and callbacks hold `this` and
  // may still count while the program goes down.
  RunningProgram program;
};

}  // namespace

TEST_F(BackgroundTasks, AreListedUntilTheUserStopsThem) {
  using enum dialogs::BackgroundTasks::Control;
  auto task = start(false);
  ASSERT_TRUE(program.command(cmd::backgroundTasks));
  program.settle();
  CDialog& window = ShowDocThreadDialog(program.frame());
  auto& list = *window.GetDlgItem<CRowsCtrl>(tasks);
  // The only task is selected without a click, which gives the commands below something to act on.
  EXPECT_EQ(list.selectedRows().size(), 1u);

  // A task that is paused still hears that it shall stop.
  window.SendMessage(WM_COMMAND, int(lowerPriority));
  EXPECT_EQ(task->GetPriorityTextId().id, texts::taskLow.id);
  window.SendMessage(WM_COMMAND, int(pauseTask));
  EXPECT_TRUE(task->IsPaused());
  EXPECT_FALSE(window.GetDlgItem(raisePriority)->IsWindowEnabled());
  window.SendMessage(WM_COMMAND, int(stop));
  while (!task->isDone()) std::this_thread::yield();
  // Being done only means that the work is over. The callback and the empty list are checked after
  // the program has had its turn.
  program.settle();
  EXPECT_EQ(ended, 1);
  EXPECT_TRUE(WDocThreadInfo::all().empty());
  window.EndDialog(IDCANCEL);
}

TEST_F(BackgroundTasks, AreInSightWhenTheProgramEndsAndCanBeStoppedThen) {
  const InAHurry user(program.frame());
  bool isTold = false;
  LastingTask::start("Parts",
                     {.name = "Exporting",
                      .work =
                          [](Progress& progress) {
                            while (!progress.isCancelled()) std::this_thread::yield();
                            return Result::cancelled();
                          }},
                     [&](const Result& ended) { isTold = ended.isCancelled(); });
  // Or when he logs out.
  EXPECT_TRUE(program.frame().SendMessage(WM_QUERYENDSESSION).number());
  // There is no settle() in between: the callback has to run before the message is answered. It
  // also writes to a local of this test, so it must not come later than that.
  EXPECT_TRUE(isTold);
}

TEST_F(BackgroundTasks, SayThatMemoryWasMissing) {
  const auto task = program.document().operations().StartDocOperation(
      {.name = "Filling", .work = [](Progress&) -> Result { throw std::bad_alloc(); }});
  // What the work throws comes back as the reason of its result, and take() hands that over
  // without settle().
  EXPECT_THAT(task->take().reason(), testing::HasSubstr("not enough memory"));
}

TEST_F(BackgroundTasks, NeedingTheDrawingForThemselvesRunOneAtATime) {
  auto first = start(true);
  ASSERT_TRUE(first);
  // A second exclusive task is refused with an empty pointer, and its work never runs.
  EXPECT_FALSE(start(true));
  // Nobody keeps this pointer, yet the task goes on until the drawing closes.
  EXPECT_TRUE(start(false));
  EXPECT_FALSE(GetActiveVGDocIfIdle());
  first->RequestInterrupt();
  (void)first->take();
  // The task that isn't exclusive still runs here, but it doesn't keep the drawing from being
  // idle.
  EXPECT_TRUE(GetActiveVGDocIfIdle());

  // What is left ends with its drawing.
  program.document().SetModifiedFlag(false);
  program.document().OnCloseDocument();
  // The first task and the one that wasn't exclusive; the refused one would have made it 3.
  EXPECT_EQ(stopped, 2);
  // Neither callback ran: the result of the first was taken by hand, and the other lost its
  // drawing.
  EXPECT_EQ(ended, 0);
}

TEST_F(BackgroundTasks, KeepOnlyTheirOwnDrawingWaitingAndEscapeStopsThem) {
  WVGDoc& waiting = program.document();
  std::vector<int> heard;
  waiting.operations().WaitFor(
      "Reading",
      [](Progress& progress) {
        while (!progress.isCancelled()) std::this_thread::yield();
        return Result::cancelled();
      },
      [&](const Result& result) { heard.push_back(result.systemError()); });
  EXPECT_FALSE(program.command(cmd::insertPageAfter));
  // Closing has no effect while the drawing waits, so the reference stays good for the steps
  // below.
  waiting.OnCloseDocument();
  EXPECT_TRUE(heard.empty());

  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  ASSERT_NE(&program.document(), &waiting);
  EXPECT_TRUE(program.command(cmd::insertPageAfter));

  // Escape goes to the view in front, which belongs to the new drawing until now.
  bringToFront(waiting);
  program.settle();
  test_input::key(program.view(), VK_ESCAPE);
  while (waiting.IsExclusiveOperationRunning()) program.settle();
  program.settle();
  // Exactly one entry also shows that the attempt to close reported nothing.
  EXPECT_EQ(heard, std::vector{ECANCELED});
  // Short work has ended when the call returns.
  waiting.operations().WaitFor(
      "Reading", [](Progress&) { return Result(); },
      [&](const Result& result) { heard.push_back(result.systemError()); });
  // Checked without settle(), since the callback has to run before WaitFor() returns.
  EXPECT_EQ(heard.size(), 2u);
}
