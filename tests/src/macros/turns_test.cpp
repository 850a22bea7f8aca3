// What users and macros leave behind for each other.
#include <random>

#include "application/Status.h"
#include "application/text/OnscreenText.h"
#include "base/Files.h"
#include "document/OneStep.h"
#include "document/TextFrames.h"
#include "document/operations/Transforms.h"
#include "harness/Seeds.h"
#include "harness/User.h"
#include "macros/MacroFile.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/News.h"
#include "module/controls/Busy.h"
#include "module/docview/PageCommands.h"
#include "module/docview/files/DocumentFile.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/TryOut.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/Scripts.h"
#include "module/printing/Printing.h"
#include "names/commands.h"
#include "src/macros/Written.h"
#include "src/states/Hand.h"
#include "windows/transfer/COleDataSource.h"

namespace {

/// Does something with the next messages: while a macro waits for the user.
class WhileItWaits : public CWnd {
 public:
  // Posts a message to itself, which arrives only when somebody fetches messages. A macro that
  // runs without a break never sees it, so the work happens exactly where the macro waits or calls
  // DoEvents.
  WhileItWaits(CWnd& parent, std::function<void()> work, int times = 1)
      : work_(std::move(work)), times_(times) {
    Create(&parent, {}, 0, WS_CHILD);
    PostMessage(now);
  }
  // Fails the test when the work ran less often than was asked, for instance because the macro
  // never let messages through.
  ~WhileItWaits() override { EXPECT_EQ(times_, 0); }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == now) {
      // The next message is posted before the work runs, so it can arrive even while the work
      // itself waits in a loop of its own. With times = 3 the first two calls post another and the
      // third does not.
      if (--times_ > 0) PostMessage(now);
      work_();
    }
    return CWnd::WindowProc(message, wParam, lParam);
  }

 private:
  static constexpr UINT now = 0x5002;
  std::function<void()> work_;
  int times_;
};

// Each test writes a macro or a handler, runs it with or without a user at work in between, and
// looks at what is left in the drawing, its history and the program.
class Turns : public testing::Test {
 protected:
  using Outcome = macros::Project::Outcome;

  /// As the user would, but for what he is told.
  Outcome start(const std::string& lines, std::function<void()> whileItWaits = {}, int times = 1) {
    write(forAllDrawings(),
          {{.name = "Make", .text = "Function Main()\n" + lines + "\nEnd Function\n"}});
    // Must come before the window below is made. Otherwise settling would fetch its message, and
    // the work would be done before the macro has begun.
    program.settle();
    // Lives until the macro has returned, and its end then checks that the user had all his turns.
    std::optional<WhileItWaits> user;
    if (whileItWaits) user.emplace(program.frame(), std::move(whileItWaits), times);
    return host().run(forAllDrawings(), "Make", "Main");
  }
  // For macros that are to come through: a fault or a stop fails the test. Whatever the lines
  // assign to Main comes back as text.
  std::string run(const std::string& lines, std::function<void()> whileItWaits = {},
                  int times = 1) {
    const Outcome outcome = start(lines, std::move(whileItWaits), times);
    EXPECT_FALSE(outcome.fault) << outcome.fault->text;
    EXPECT_FALSE(outcome.isStopped);
    return outcome.result.toText();
  }
  void hear(const std::string& event, const std::string& lines) {
    ASSERT_TRUE(host().InitVBA(true));
    writeHandlers(host().projectOf(program.document()),
                  "Private Sub Document_" + event + "\n" + lines + "\nEnd Sub\n");
    // Lets the program take up the new handlers before the test causes the event.
    program.settle();
  }
  void drawRectangle() {
    program.command(cmd::rectangleTool);
    hand.drag({0, 0}, {100'000, 100'000});
  }
  CTransactionMgr& history() { return *program.document().GetTransactionMgr(); }

  // Ends with a line break, so that it can be strung together with other lines.
  const std::string rectangle = "ActiveLayer.CreateRectangle 0, 1, 1, 0\n";
  // Declares its variables along with the call, so it can stand only once in a procedure; a second
  // one would declare them twice.
  const std::string waitForClick =
      "Dim x As Double, y As Double, k As Long\nActiveDocument.GetUserClick x, y, k, 1, False\n";

  // Stands before the hand, which is made from it and must go first.
  RunningProgram program;
  Hand hand{program};
};

}  // namespace

// ---- Macros end

TEST_F(Turns, WhatEndsAHandlerEndsTheMacroAndNothingElse) {
  // The handler ends at the first rectangle. That one stays, the second is never drawn, and End is
  // not reported as a fault. No group may be left open, or the user's next work would fall into
  // it.
  hear("ShapeCreate(Shape)", "End");
  EXPECT_FALSE(start(rectangle + rectangle).fault);
  EXPECT_EQ(hand.objects().size(), 1u);
  EXPECT_EQ(history().GetOpenGroups(), 0);
}

TEST_F(Turns, AMacroThatEndsWhileAnotherWaitsEndsAlone) {
  // Wait sets Done only behind its wait. Told reads it in a later run, so 1 shows that the End of
  // the other macro neither cut Wait short nor emptied the variable afterwards.
  write(forAllDrawings(), {{.name = "Make",
                            .text = "Public Done\nSub Wait()\n" + waitForClick +
                                    "Done = 1\nEnd Sub\nSub Stops()\nEnd\nEnd Sub\n"
                                    "Function Told()\nTold = Done\nEnd Function\n"}});
  program.settle();
  const WhileItWaits another(program.frame(),
                             [] { (void)host().runForUser(forAllDrawings(), "Make", "Stops"); });
  const Outcome outcome = host().run(forAllDrawings(), "Make", "Wait");
  EXPECT_FALSE(outcome.fault) << outcome.fault->text;
  EXPECT_FALSE(outcome.isStopped);
  EXPECT_EQ(host().run(forAllDrawings(), "Make", "Told").result.toText(), "1");
}

TEST_F(Turns, WhatAMacroHasSetForItselfGoesWithIt) {
  // The error comes last, when events are off, progress is shown and the window is hidden. The
  // macro has no chance to put them back itself.
  EXPECT_TRUE(start("EventsEnabled = False\nAppStatus.BeginProgress \"Working\", True\n"
                    "Application.Visible = False\nErr.Raise 1000")
                  .fault);
  EXPECT_TRUE(host().CanRaiseVBAEvents());
  EXPECT_FALSE(StatusIsProgressShown());
  EXPECT_TRUE(program.frame().IsWindowVisible());
}

TEST_F(Turns, MacrosKeepTheirFolderAndTheProgramItsOwn) {
  const std::string before = std::filesystem::current_path(), home = program.home();
  // The folder must be kept for macros without moving the process there, as relative paths of the
  // program would go astray.
  run("ChDir \"" + home + "\"");
  EXPECT_EQ(std::filesystem::current_path(), before);
  // Reads the folder that the run before has set, then sets the old one again, so that macros do
  // not stay in a home folder that goes with this test.
  EXPECT_EQ(run("Main = CurDir\nChDir \"" + before + "\""), home);
}

TEST_F(Turns, ADrawingThatAMacroHasSavedClosesWithoutAQuestion) {
  // Moving the origin changes the new drawing, and saving makes it unchanged again. No answer is
  // prepared, so a question would be one too many. The 1 that is left is the user's drawing.
  EXPECT_EQ(run("With CreateDocument\n.DrawingOriginX = 1\n.SaveAs \"" + program.home().string() +
                "/moved.plx\"\n.Close\nEnd With\nMain = Documents.Count"),
            "1");
}

TEST_F(Turns, AMacroThatGoesThroughAFolderGivesUpNoChangesOfTheUsers) {
  // The file is the one that the user has open, with a rectangle not yet saved. A macro that opens
  // it gets that same drawing, and its Modified = False must not throw the rectangle away: the
  // question comes, and Cancel turns into a fault.
  const std::string file = program.home() / "pump.plx";
  ASSERT_TRUE(program.document().DoSave(file));
  drawRectangle();
  User user(program.frame());
  user.answers("Save the changes", IDCANCEL);
  EXPECT_TRUE(
      start("With OpenDocument(\"" + file + "\")\n.Modified = False\n.Close\nEnd With").fault);
  EXPECT_EQ(hand.objects().size(), 1u);
  // Once they are saved, it gives up its own without a question.
  EXPECT_FALSE(start("With OpenDocument(\"" + file +
                     "\")\n.Save\nActiveLayer.CreateRectangle 0, 1, 1, 0\n.Modified = False\n"
                     ".Close\nEnd With")
                   .fault);
}

TEST_F(Turns, PrintSettingsOfMacrosAreForWhatTheyPrintThemselves) {
  // Nothing is printed here, so neither the settings of the drawing nor the last printer may have
  // taken over the file.
  run("ActiveDocument.PrintSettings.PrintToFile = True\n"
      "ActiveDocument.PrintSettings.FileName = \"parts.pdf\"");
  EXPECT_EQ(GetPrnDocument(program.document()).GetSettings().file, "");
  EXPECT_EQ(LastPrinter(), std::nullopt);
}

TEST_F(Turns, EscapeLetsAMacroTidyUpAndEndsItWhenPressedAgain) {
  // Whenever something is drawn.
  const Subscription pressing =
      news().stepDone.listen([&](WVGDoc&, const document::StepNews& step) {
        // News comes for other phases too; only a step that is done presses the key.
        if (step.phase == document::Phase::done) test_input::postKey(program.view(), VK_ESCAPE);
      });
  // The empty loop of 0.2 seconds gives the key time to be noticed before the macro asks or goes
  // on.
  const std::string work = "AppStatus.BeginProgress \"Working\", True\n" + rectangle +
                           "Dim began\nbegan = Timer\nDo While Timer < began + 0.2\nLoop\n";
  // One rectangle means one Escape. It only sets Aborted, and the macro still reaches its last
  // line.
  EXPECT_EQ(run(work + "Main = AppStatus.Aborted"), "True");
  // The second rectangle presses Escape again. This has to end the macro, as the loop behind it
  // has no end of its own.
  EXPECT_TRUE(start(work + rectangle + "Do\nLoop").isStopped);
}

TEST_F(Turns, AMacroThatCannotBeStoppedGoesOnUnlessTheUserInsists) {
  const Subscription pressing =
      news().stepDone.listen([&](WVGDoc&, const document::StepNews& step) {
        if (step.phase == document::Phase::done) test_input::postKey(program.view(), VK_ESCAPE);
      });
  // False says that this progress is not to be cancelled, so Escape leads to a question instead of
  // setting Aborted.
  const std::string work = "AppStatus.BeginProgress \"Working\", False\n" + rectangle +
                           "Dim began\nbegan = Timer\nDo While Timer < began + 0.2\nLoop\n";
  User user(program.frame());
  // No belongs to the first macro, which then finishes with Aborted still False. Yes belongs to
  // the second, whose loop ends in no other way.
  user.answers("not to be stopped", IDNO).answers("not to be stopped", IDYES);
  EXPECT_EQ(run(work + "Main = AppStatus.Aborted"), "False");
  EXPECT_TRUE(start(work + "Do\nLoop").isStopped);
}

TEST_F(Turns, AMacroTakesNoStepOfTheUsersAway) {
  // With room for only 3 steps, a macro that kept every rectangle as a step would push the user's
  // own step out of the history.
  history().SetNumUndosAllowed(3);
  int left = 0;
  const Subscription pressing = news().stepDone.listen([&](WVGDoc&, const document::StepNews&) {
    // Presses Escape once, at the tenth piece of news after the count was set; below zero it does
    // nothing. The last macro below has no other end.
    if (--left == 0) test_input::postKey(program.view(), VK_ESCAPE);
  });
  // How many steps remain of each macro: two rectangles fit and stay apart, while a failed, a long
  // or a stopped macro is left as a single step. With the user's one there are never more than 3.
  const struct {
    std::string lines;
    std::size_t steps;
  } cases[] = {{rectangle + rectangle, 2},
               {rectangle + rectangle + "Err.Raise 1000", 1},
               {"Dim i\nFor i = 1 To 9\n" + rectangle + "Next", 1},
               {"Do\n" + rectangle + "Loop", 1}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.lines);
    history().Init();
    drawRectangle();
    const std::size_t objects = hand.objects().size();
    // Set only after the user's rectangle, so that its news is not counted.
    left = 10;
    start(each.lines);
    EXPECT_EQ(history().GetNumUndos(), 1 + each.steps);
    // Undoes exactly the macro's steps and arrives at what the user had. One more undo must then
    // take his own rectangle, which shows that it was still there.
    for (std::size_t i = 0; i < each.steps; ++i) EXPECT_TRUE(history().Undo());
    EXPECT_EQ(hand.objects().size(), objects);
    EXPECT_TRUE(history().Undo());
    EXPECT_EQ(hand.objects().size(), objects - 1);
  }
}

TEST_F(Turns, OnlyWhatIsSeenStaysSelected) {
  // The macro selects on page 2 while page 1 is in front, and may work with that selection as long
  // as it runs, hence the 1. Afterwards the user would have something selected that he cannot see.
  EXPECT_EQ(run("ActiveDocument.AddPages 1\n"
                "ActiveDocument.Pages(2).ActiveLayer.CreateRectangle 0, 1, 1, 0\n"
                "ActiveDocument.Pages(1).Activate\n"
                "ActiveDocument.Pages(2).Shapes.All.CreateSelection\n"
                "Main = ActiveSelection.Shapes.Count"),
            "1");
  EXPECT_TRUE(program.document().selection().isEmpty());
}

namespace {

/// Types while macros let him. He comes to an end, also where each letter takes longer than his
/// break.
class Typist : public CWnd {
 public:
  explicit Typist(RunningProgram& program) : program_(program) {
    Create(&program.frame(), {}, 0, WS_CHILD);
    SetTimer(1, 1);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    // He types only between turns of macros, with the window in sight and a text open. Letters
    // pressed at other times could go elsewhere, and the record would no longer match the text.
    if (message == WM_TIMER && !com::MacrosTurn::now() && program_.frame().IsWindowVisible() &&
        OnscreenText::current() && typed.size() < most) {
      test_input::type(program_.view(), "8");
      typed += "8";
    }
    return CWnd::WindowProc(message, wParam, lParam);
  }
  // Begins with the letter that the test types before this window exists, so that it can be
  // compared with the whole text.
  std::string typed = "Q";

 private:
  static constexpr std::size_t most = 200;
  RunningProgram& program_;
};

// Puts macros together by chance from a seed, so that a failing case comes again with the same
// number.
class EndWalk : public Turns, public testing::WithParamInterface<int> {
 protected:
  // Both ends are included, which is why the calls for an index take one off the size.
  int any(int least, int most) { return std::uniform_int_distribution(least, most)(random_); }

  /// Ends by itself, by an error, End or Escape.
  std::string anyMacro() {
    // They change state without putting it back, and may come in any order and more than once,
    // such as a group opened twice or progress ended that never began.
    const std::string statements[] = {rectangle,
                                      "ActiveDocument.StartTransactionGroup \"Parts\"\n",
                                      "AppStatus.BeginProgress \"Working\", True\n",
                                      "AppStatus.EndProgress\n",
                                      "Application.Visible = False\n",
                                      "Optimization = True\n",
                                      "ActivePage.Shapes.All.CreateSelection\n",
                                      "ActivePage.Shapes.All.Move 1, 0\n",
                                      "For i = 1 To 50\nDoEvents\nNext\n"};
    // The last one draws for 0.1 seconds, long enough for an Escape in the queue to be met in the
    // middle of a step.
    const std::string ends[] = {
        "", "Err.Raise 1000\n", "End\n",
        "Dim began\nbegan = Timer\nDo While Timer < began + 0.1\n" + rectangle + "Loop\n"};
    std::string lines = "Dim i\n";
    for (int i = any(1, 8); i > 0; --i) lines += statements[any(0, int(std::size(statements)) - 1)];
    return lines + ends[any(0, int(std::size(ends)) - 1)];
  }
  /// The letters of all texts.
  std::string written() {
    // Another tool ends the typing, so that the letters are in the drawing before they are
    // gathered.
    program.command(cmd::pickTool);
    program.settle();
    std::string all;
    for (const document::Node* const object : hand.objects())
      if (isText(*object)) all += object->details->story->text();
    // Keeps only what was typed by hand, so that marks such as line ends do not spoil the
    // comparison.
    std::erase_if(all, [](char each) { return each != 'Q' && each != '8'; });
    return all;
  }

 private:
  std::mt19937 random_{std::mt19937::result_type(GetParam())};
};

}  // namespace

TEST_P(EndWalk, NothingOfAMacroStaysWhereverItEnds) {
  constexpr int rounds = 10;
  const User silent(program.frame());  // finds questions that nobody expects
  for (int round = 0; round < rounds; ++round) {
    // The handler may end the macro as well, at the first to ninth shape that it hears of. Until
    // then it names each shape, so it changes the drawing in the middle of the macro's step.
    hear("ShapeCreate(Shape)",
         "Static n\nn = n + 1\nIf n = " + std::to_string(any(1, 9)) + " Then End\nShape.Name = n");
    program.command(cmd::textTool);
    // Away from the rectangles of the macros, so that the click starts a text of its own.
    hand.click({0, -300'000});
    test_input::type(program.view(), "Q");
    program.settle();
    const std::string lines = anyMacro();
    SCOPED_TRACE(lines);
    Typist user(program);
    write(forAllDrawings(), {{.name = "Make", .text = "Sub Main()\n" + lines + "End Sub\n"}});
    program.settle();
    // In about half of the rounds Escape waits already when the macro starts.
    if (any(0, 1) == 0) test_input::postKey(program.view(), VK_ESCAPE);
    host().run(forAllDrawings(), "Make", "Main");
    const std::string typed = user.typed;
    // Before the settling, or its timer would go on typing letters that the copy above does not
    // know.
    user.DestroyWindow();
    program.settle();
    EXPECT_EQ(history().GetOpenGroups(), 0);
    EXPECT_FALSE(history().IsDoingTempTrans());
    EXPECT_FALSE(StatusIsProgressShown());
    EXPECT_FALSE(CZozivorDoc::s_bVBAOptimization);
    EXPECT_TRUE(program.frame().IsWindowVisible());
    // However the macro ended, and whatever was taken back with it, no letter of the user's may be
    // lost or doubled.
    EXPECT_EQ(written(), typed);
    // The next round starts in an empty drawing. It also shows that the program still takes
    // commands.
    ASSERT_TRUE(program.command(cmd::newDrawing));
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, EndWalk, seeds(2));

// ---- The user's turn in the middle of theirs

TEST_F(Turns, AMessageLeavesAStepWhole) {
  User user(program.frame());
  // Runs while the message is open, thus between the two rectangles of the group.
  user.does([&] {
    // Bars show what is done, and nobody sees what the macro has hidden.
    EXPECT_THAT(program.frame().GetWindowText(), testing::HasSubstr("*"));
    EXPECT_FALSE(program.frame().IsWindowVisible());
    test_input::answerMessage(IDOK);
  });
  run("Application.Visible = False\nActiveDocument.StartTransactionGroup \"Parts\"\n" + rectangle +
      "MsgBox \"Half of it\"\n" + rectangle + "ActiveDocument.EndTransactionGroup");
  // The message must not close the group: one undo, under the name that the macro gave, takes both
  // rectangles.
  EXPECT_EQ(history().GetNumUndos(), 1u);
  EXPECT_EQ(history().GetUndoName(), "Parts");
  ASSERT_TRUE(history().Undo());
  EXPECT_EQ(hand.objects().size(), 0u);
}

TEST_F(Turns, WhoIsAskedForAClickSeesWhatIsDoneAndCanUndoIt) {
  // Runs during the wait, when the user has to see the window and the shapes although the macro
  // has turned both off.
  const auto undo = [&] {
    EXPECT_FALSE(CZozivorDoc::s_bVBAOptimization);
    EXPECT_TRUE(program.frame().IsWindowVisible());
    EXPECT_TRUE(program.command(cmd::undo));
  };
  // The user undoes the first rectangle in the wait, and the second is drawn after it, so 1 is
  // left. The macro must find Optimization on again behind the wait, or it raises an error.
  run("Optimization = True\nApplication.Visible = False\n"
      "ActiveDocument.StartTransactionGroup \"Parts\"\n" +
          rectangle + waitForClick + "If Not Optimization Then Err.Raise 1000\n" + rectangle,
      undo);
  EXPECT_FALSE(CZozivorDoc::s_bVBAOptimization);
  EXPECT_EQ(hand.objects().size(), 1u);
}

TEST_F(Turns, AMinimisedEditorIsInNobodysWay) {
  host().ShowVBAEditor();
  CWnd& editor = *CWnd::FromHandle(host().editorWindow());
  editor.ShowWindow(SW_SHOWMINIMIZED);
  // A minimised window still counts as visible. So this tells whether the editor was hidden for
  // the wait, and the check afterwards whether it was opened up.
  run(waitForClick, [&] { EXPECT_TRUE(editor.IsWindowVisible()); });
  EXPECT_TRUE(editor.IsIconic());
}

TEST_F(Turns, MessagesOfTheUsersWorkReachHimWhileAMacroWaitsForItsOwn) {
  User user(program.frame());
  user.answers("Upload without", IDNO);
  const com::MacrosTurn turn(com::MacrosTurn::Cause::user);
  // Asked in the macro's turn, so it gets its answer without the user. The question below comes
  // out of the message loop, during the macro's wait, and must reach him.
  EXPECT_EQ(AfxMessageBox("Nobody reads this", MB_YESNO), IDNO);
  const WhileItWaits uploading(program.frame(), [] {
    EXPECT_EQ(AfxMessageBox("Upload without encryption?", MB_YESNO), IDNO);
  });
  // Works long enough for the waiting side to fetch the message in which the upload asks.
  runStoppable("A macro's export",
               [](Progress&) { std::this_thread::sleep_for(std::chrono::milliseconds(1500)); });
}

TEST_F(Turns, WhatTheUserHoldsTakesNothingOfAMacroBack) {
  drawRectangle();
  int moves = 5;
  const auto slide = [&moves] {
    // Five calls move the shape a little further, each as a new try, and the sixth lets go. That
    // makes the moves + 1 turns below, one for each DoEvents of the macro.
    if (moves-- == 0) return tryWhileHeld({});
    tryWhileHeld([] { (void)LogDistortMove(*GetActiveVGDoc(), {1000, 0}); });
  };
  run("Dim i\nFor i = 1 To 6\n" + rectangle + "DoEvents\nNext", slide, moves + 1);
  program.settle();
  // The user's rectangle and six of the macro's. Each new try takes back the one before it, and
  // must not take a rectangle along that was drawn in between.
  EXPECT_EQ(hand.objects().size(), 7u);
}

TEST_F(Turns, HandlersDoNotCutAStepInTwoInWhichAMacroWaits) {
  drawRectangle();
  // Selecting and drawing both set off Change, so the handler renames a shape while the macro
  // waits inside its group.
  hear("Change()", "ActivePage.Shapes(1).Name = \"n\" & ActivePage.Shapes.Count");
  run("ActiveDocument.StartTransactionGroup \"Parts\"\n" + rectangle +
      "ActivePage.Shapes(1).CreateSelection\n" + waitForClick + rectangle +
      "ActiveDocument.EndTransactionGroup");
  program.settle();
  // One undo has to take the whole group with the handler's names, and leave just the user's
  // rectangle.
  EXPECT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.objects().size(), 1u);
}

TEST_F(Turns, AHandlerMayWaitInTheMiddleOfAStep) {
  // DoEvents lets messages in while the new page is being inserted. The step must still count as
  // whole, or allOrNothing would report a failure.
  hear("PageActivate(Page)", "DoEvents");
  const auto insert = [&] { return InsertOnePage(program.document(), -1, false).result(); };
  EXPECT_TRUE(document::allOrNothing(program.document(), insert));
}

TEST_F(Turns, AMacroThatWaitsIsNotStartedAgainByItsKey) {
  write(forAllDrawings(),
        {{.name = "Make", .text = "Sub Main()\n" + rectangle + waitForClick + "End Sub\n"}});
  program.settle();
  const UINT command = macroCommands().commandOf("GlobalMacros.Make.Main");
  // Gives the same command again while the first run waits for its click. A second start would
  // draw a second rectangle.
  const WhileItWaits again(program.frame(), [&] { program.command(command); });
  EXPECT_TRUE(program.command(command));
  EXPECT_EQ(hand.objects().size(), 1u);
}

// ---- The user's work stays his

TEST_F(Turns, AMacroUndoesStepsAndNoLineThatIsHalfDrawn) {
  // Three clicks begin a line that is not in the drawing yet. The macro's undo takes its own
  // rectangle, hence 0 shapes, and Enter then finishes the line with all 3 nodes.
  program.command(cmd::bezierTool);
  for (const Point place : {Point{0, 0}, {200'000, 0}, {200'000, 200'000}}) hand.click(place);
  EXPECT_EQ(run(rectangle + "ActiveDocument.Undo\nMain = ActivePage.Shapes.Count"), "0");
  hand.key(VK_RETURN);
  ASSERT_EQ(hand.objects().size(), 1u);
  EXPECT_EQ(hand.nodesOf(0).size(), 3u);
}

TEST_F(Turns, WhoOnlyLooksEndsNothingThatTheUserTriesOut) {
  drawRectangle();
  const auto left = [&] { return program.document().version().box(*hand.objects().front()).left; };
  const std::int32_t before = left();
  tryWhileHeld([] { (void)LogDistortMove(*GetActiveVGDoc(), {1000, 0}); });
  // Only reads, so the shape stays where the user holds it, 1000 further on. The next macro draws,
  // and for that the try is taken back first, so that it does not become part of the macro's step.
  run("ActivePage.FindShape \"none\"");
  EXPECT_EQ(left(), before + 1000);
  run(rectangle);
  EXPECT_EQ(left(), before);
  tryWhileHeld({});
  EXPECT_EQ(hand.objects().size(), 2u);
}

TEST_F(Turns, WhereNothingIsPastedAMacroGetsNothing) {
  drawRectangle();
  // Puts nothing on the clipboard. The rectangle just drawn is still selected and must not be
  // handed out as the thing pasted.
  COleDataSource().SetClipboard();
  EXPECT_EQ(run("Main = ActiveLayer.Paste Is Nothing"), "True");
}

TEST_F(Turns, AHandlerLeavesTheUsersTypingAlone) {
  drawRectangle();
  // Changes the order of the shapes after every change, thus also under the text that is being
  // typed.
  hear("Change()", "ActivePage.Shapes(ActivePage.Shapes.Count).OrderToBack");
  program.command(cmd::textTool);
  hand.click({300'000, 300'000});
  test_input::type(program.view(), "M");
  // Lets the handler answer the first letter before the second is typed. Both must end up in the
  // same text, which is still open.
  program.settle();
  test_input::type(program.view(), "8");
  program.settle();
  ASSERT_TRUE(OnscreenText::current());
  EXPECT_EQ(OnscreenText::current()->stream().ParagraphLength(), 2);
}

TEST_F(Turns, AMacroColoursTheTextAndNotWhatTheUserHasMarked) {
  program.command(cmd::textTool);
  hand.click({0, 0});
  test_input::type(program.view(), "M8");
  program.settle();
  // Marks only the last letter. The macro speaks of the whole shape, so its colour must not go to
  // the marked letter alone, and reading it back gives 255.
  hand.key(VK_LEFT, {.shift = true});
  ASSERT_TRUE(OnscreenText::current() && OnscreenText::current()->stream().HasSelection());
  EXPECT_EQ(run("With ActivePage.Shapes(1)\n.Fill.UniformColor.RGBAssign 255, 0, 0\n"
                "Main = .Fill.UniformColor.RGBRed\nEnd With"),
            "255");
}

// ---- Handlers answer

TEST_F(Turns, UndoTakesBackWhatHandlersAnswered) {
  hear("Change()",
       "Dim s As Shape\nSet s = ActivePage.Shapes(ActivePage.Shapes.Count)\n"
       "s.Name = \"n\" & ActivePage.Shapes.Count");
  drawRectangle();
  hand.drag({200'000, 0}, {300'000, 100'000});
  EXPECT_EQ(hand.objects().size(), 2u);
  // The name that the handler gave belongs to the user's step. Were it a step of its own, this
  // undo would take only the name and leave 2 objects.
  program.command(cmd::undo);
  program.settle();
  EXPECT_EQ(hand.objects().size(), 1u);
  // Works only if the handler added no step in answer to the undo, as a new step would make redo
  // impossible.
  program.command(cmd::redo);
  program.settle();
  EXPECT_EQ(hand.objects().size(), 2u);
}

TEST_F(Turns, WhatHandlersDoWhenTheUserOnlySelectsIsAStepOfItsOwn) {
  drawRectangle();
  const WNodeHandle drawn = program.document().TreeMgr()->FirstSelected();
  program.command(cmd::pickTool);
  // Set up after the rectangle is drawn, so that only the change of the selection calls it.
  hear("Change()", rectangle);
  program.document().TreeMgr()->ClearSel();
  program.settle();
  EXPECT_EQ(hand.objects().size(), 2u);
  // Takes back the handler's rectangle alone; the user's own must still be there.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(drawn);
  program.settle();
  // Who looks at something after undo can still redo.
  program.document().TreeMgr()->SelectNode(drawn);
  program.settle();
  EXPECT_TRUE(program.command(cmd::redo));
}

TEST_F(Turns, AHandlersFaultIsNoneOfTheScriptThatDraws) {
  hear("ShapeCreate(Shape)", "Err.Raise 1000, , \"no such part\"");
  const auto file = program.home() / "draws.scs";
  ASSERT_TRUE(replaceFile(file, rectangle + rectangle));
  User user(program.frame());
  // One message for each rectangle. The script goes on after both, as the fault is the handler's
  // and not its own.
  user.answers("no such part", IDOK).answers("no such part", IDOK);
  StartScriptRun(file);
  program.settle();
  EXPECT_EQ(hand.objects().size(), 2u);
}

TEST_F(Turns, TwoDrawingsDoNotAnswerEachOtherForEver) {
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(host().InitVBA(true));
  // The first drawing answers in the second and the second in the first, so each answer would call
  // for another without end.
  int other = 2;
  for (CDocument* each : program.app().documents()) {
    writeHandlers(host().projectOf(static_cast<WVGDoc&>(*each)),
                  "Private Sub Document_Change()\nDocuments(" + std::to_string(other--) +
                      ").ActiveLayer.CreateRectangle 0, 1, 1, 0\nEnd Sub\n");
  }
  program.settle();
  drawRectangle();
  program.settle();
  // The rectangle drawn by hand. A 2 would mean that the other drawing had answered the answer.
  EXPECT_EQ(hand.objects().size(), 1u);
}

// ---- Nobody is there

TEST_F(Turns, AMacroReadsWhatAFileLoses) {
  const auto imperfect = program.home() / "imperfect.svg", whole = program.home() / "whole.svg";
  const std::string part = "<rect width='5' height='5'/></svg>";
  ASSERT_TRUE(replaceFile(imperfect,
                          "<svg xmlns='http://www.w3.org/2000/svg'><image width='9' "
                          "height='9' href='none.png'/>" +
                              part));
  ASSERT_TRUE(replaceFile(whole, "<svg xmlns='http://www.w3.org/2000/svg'>" + part));
  // The first piece closes the quotation mark behind the path. Both results are added to Main, so
  // the text reads: number and description of the first file, then those of the second.
  const std::string open = "OpenDocument \"", count = "\"\nMain = Main & Err.Number & ";
  const std::string read = run(open + imperfect.string() + count + "Err.Description\n" + open +
                               whole.string() + count + "Err.Description");
  // The number is 0 although there is a description, so a loss is told without being an error. The
  // second file loses nothing and must clear the description of the first, so the text ends with
  // its 0.
  EXPECT_THAT(read, testing::StartsWith("0Not everything could be taken over"));
  EXPECT_THAT(read, testing::EndsWith("0"));
}

TEST_F(Turns, WithoutAUserQuestionsAnswerThemselvesAndAFailedScriptEndsTheProgram) {
  const auto file = program.home() / "converts.scs";
  // Every question must answer itself with No, nothing or Cancel for the last line to be reached.
  // So the name of the missing file in the output shows that all of them did.
  ASSERT_TRUE(replaceFile(file,
                          "r = 0: g = 0: b = 0\n"
                          "If MsgBox(\"Replace?\", vbYesNo) = vbNo And InputBox(\"By\") = \"\" And "
                          "GetFolder() = \"\" And Not GetColor(r, g, b) And "
                          "Not CreateRGBColor(0, 0, 0).AssignFromDialog Then "
                          "OpenDocument \"/none.svg\"\n"));
  setenv("NO_USER", "1", 1);
  testing::internal::CaptureStderr();
  StartScriptRun(file);
  const std::string told = testing::internal::GetCapturedStderr();
  // Before the checks, so that later tests in this process have a user again.
  unsetenv("NO_USER");
  EXPECT_THAT(told, testing::HasSubstr("Replace?"));
  EXPECT_THAT(told, testing::HasSubstr("none.svg"));
  EXPECT_EQ(program.app().m_exitCode, 1);
}

TEST_F(Turns, BatchJobsEndAlsoWhenTheirMacrosPassOverWhatIsNotSaved) {
  const auto file = program.home() / "quits.scs";
  ASSERT_TRUE(replaceFile(file,
                          "ActiveLayer.CreateRectangle 0, 1, 1, 0\n"
                          "On Error Resume Next\nApplication.Quit\n"));
  setenv("NO_USER", "1", 1);
  StartScriptRun(file);
  // Quit has only been noted so far. The refusal over the unsaved rectangle comes once the program
  // is at rest, where the script can no longer pass over it, and then the code becomes 1.
  EXPECT_EQ(program.app().m_exitCode, 0);
  doWhatWaitsForRest();
  unsetenv("NO_USER");
  EXPECT_EQ(program.app().m_exitCode, 1);
}

// ---- Permission

TEST_F(Turns, NoMacroAllowsOthers) {
  macros::MacroFile strange;
  strange.project = {
      .name = "Strange",
      .modules = {{.name = "M", .text = "Sub Go()\nActiveDocument.AddPages 1\nEnd Sub\n"}}};
  const auto file = program.home() / "Strange.gmp";
  ASSERT_TRUE(macros::writeMacroFile(file, strange));
  macros::setSecurityLevel(macros::Level::askForOthers);
  User user(program.frame());
  user.answers("not written here", IDNO);
  // The outer macro was written here and may run, but that permission does not pass to the project
  // it loads. The user's No becomes a fault of the outer macro, and the drawing keeps its 1 page.
  EXPECT_TRUE(start("GMPManager.Projects.Load \"" + file.string() +
                    "\"\nGMPManager.RunMacro \"Strange\", \"M.Go\"")
                  .fault);
  EXPECT_EQ(program.document().version().pages().size(), 1u);
}
