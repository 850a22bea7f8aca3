// Scripts, their tools, plug-ins, and macros that wait for the user.
#include <numbers>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Strings.h"
#include "com/Automation.h"
#include "harness/User.h"
#include "module/app/News.h"
#include "module/docservices/Pasting.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/PropertyFields.h"
#include "module/macros/Automation.h"
#include "module/macros/GlobalMacroObjects.h"
#include "module/macros/MacroCommands.h"
#include "module/macros/ScriptManager.h"
#include "module/macros/ScriptTools.h"
#include "module/macros/Scripts.h"
#include "module/macros/UserInput.h"
#include "module/macros/WVBAApp.h"
#include "module/selection/StatusBar.h"
#include "names/commands.h"
#include "names/dialogs/ScriptManager.h"
#include "names/texts/macros.h"
#include "src/states/Hand.h"
#include "windows/controls/CRowsCtrl.h"

namespace fs = std::filesystem;

namespace {

/// A script that draws one object.
constexpr auto drawing =
    "' Draws a frame.\nRem For tests.\nActiveLayer.CreateRectangle 0, 1, 1, 0\n";

// Settles first, so that what a command or a script has put off is done before the objects are
// counted.
std::size_t objects(RunningProgram& program) {
  program.settle();
  return Hand(program).objects().size();
}

}  // namespace

// A script named after an event runs from the user's folder without a question, while one that is
// dropped on a drawing asks first. In both cases the counts of objects tell whether it has run.
TEST(Scripts, RunWhenSomethingHappensAndAfterAQuestionWhenDropped) {
  RunningProgram program;
  const fs::path event = folders::userData() / "OnNew.scs", dropped = program.home() / "frame.scs";
  ASSERT_TRUE(replaceFile(event, drawing));
  ASSERT_TRUE(replaceFile(dropped, drawing));
  // Remarks with an apostrophe and with Rem both belong to the description. Each keeps its own
  // line, and the first statement ends it.
  EXPECT_EQ(ReadScriptDescription(dropped), "Draws a frame.\nFor tests.");
  ASSERT_TRUE(program.command(cmd::newDrawing));
  EXPECT_EQ(objects(program), 1u);
  // From here on only the dropped script can draw, so the counts below are its own.
  fs::remove(event);

  User user(program.frame());
  // The answers are used up in order. After No the drawing keeps its 1 object, after Yes it has 2.
  // Placing the file counts as done both times, since a refused script is no failure.
  user.answers("is a script", IDNO).answers("is a script", IDYES);
  EXPECT_TRUE(PlaceFilesInDocument(program.document(), {dropped.string()}));
  EXPECT_EQ(objects(program), 1u);
  EXPECT_TRUE(PlaceFilesInDocument(program.document(), {dropped.string()}));
  EXPECT_EQ(objects(program), 2u);

  // This script closes the very drawing on which it was dropped. Modified is set to False first,
  // as a question about saving would find no answer here. Of the two open drawings one is left.
  ASSERT_TRUE(replaceFile(dropped, "ActiveDocument.Modified = False\nActiveDocument.Close\n"));
  user.answers("is a script", IDYES);
  EXPECT_TRUE(PlaceFilesInDocument(program.document(), {dropped.string()}));
  program.settle();
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
}

TEST(Scripts, ThePanelRunsWhatIsChosenThere) {
  RunningProgram program;
  const fs::path folder = ResolveScriptPath();
  ASSERT_TRUE(replaceFile(folder / "Frame.scs", drawing));
  ASSERT_TRUE(program.command(cmd::scripts));
  CWnd& panel = *program.frame().dockerWindow(scriptManagerPanel);
  panel.GetDlgItem<CRowsCtrl>(dialogs::ScriptManager::scripts)->SelectRows({0});
  // In order of names this script comes before Frame.scs, which was chosen as row 0. Once the list
  // is read anew, the choice has to follow the script and not the row; otherwise Run would add a
  // page and the count of objects would stay 0.
  ASSERT_TRUE(replaceFile(folder / "Another.scs", "ActiveDocument.AddPages 1\n"));
  news().anythingChanged.tell();
  program.settle();
  panel.SendMessage(WM_COMMAND, WPARAM(dialogs::ScriptManager::run));
  EXPECT_EQ(objects(program), 1u);
}

// ActiveDocument must be the drawing that the event is about, also while all are closed one after
// the other and the one in front changes.
TEST(Scripts, FindTheDrawingInFrontOfWhichTheyHear) {
  RunningProgram program;
  const fs::path trace = program.home() / "trace.txt";
  // Opens for Append and closes again in each run, so that every event leaves one line behind
  // those before it.
  const std::string write =
      "Open \"" + trace.string() + "\" For Append As #1\nPrint #1, ActiveDocument.Name\nClose #1\n";
  for (const char* event : {"OnNew.scs", "OnClose.scs"})
    ASSERT_TRUE(replaceFile(folders::userData() / event, write));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  ASSERT_TRUE(program.command(cmd::closeAllDrawings));
  const auto names = readFile(trace, 1000);
  ASSERT_TRUE(names);
  // The first two lines come from the new drawings, the other three from closing 1, 2 and 3 in
  // turn.
  EXPECT_EQ(*names, "Drawing 2\r\nDrawing 3\r\nDrawing 1\r\nDrawing 2\r\nDrawing 3\r\n");
}

TEST(Scripts, OfTheEndWaitUntilTheSessionEnds) {
  RunningProgram program;
  ASSERT_TRUE(replaceFile(folders::userData() / "OnExit.scs", "CreateDocument\n"));
  // This message only asks whether the session may end, and another program can still refuse. So
  // the answer has to be yes, but the script must not have made its drawing yet: the count stays
  // 1.
  EXPECT_TRUE(program.frame().SendMessage(WM_QUERYENDSESSION).number());
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
}

TEST(Scripts, AMessageOfTheProgramEndsTheScriptThatCausedIt) {
  RunningProgram program;
  const fs::path script = program.home() / "open.scs";
  ASSERT_TRUE(replaceFile(script, "OpenDocument \"/nowhere/at-all.plx\"\nCreateDocument\n"));
  User user(program.frame());
  user.answers("Line 1", IDOK);
  StartScriptRun(script);
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
}

TEST(Scripts, GoOnBehindACallThatFailed) {
  RunningProgram program;
  const fs::path script = program.home() / "open.scs", trace = program.home() / "trace.txt";
  // The trace is opened before errors are passed over, so that only the missing drawing can fail
  // unnoticed. Err must still describe that failure one line later.
  ASSERT_TRUE(replaceFile(script, "Open \"" + trace.string() +
                                      "\" For Output As #1\nOn Error Resume Next\n"
                                      "OpenDocument \"/none.svg\"\n"
                                      "Print #1, Err.Description\n"));
  StartScriptRun(script);
  const auto told = readFile(trace, 1000);
  ASSERT_TRUE(told);
  EXPECT_THAT(*told, testing::HasSubstr("none.svg"));
}

// Quit comes first in the script, yet the lines behind it must still run, even one that waits for
// the user and so lets messages through. Opening the trace for output creates the file, which is
// the proof that the last line was reached.
TEST(Scripts, QuittingWaitsForTheEndOfTheScript) {
  RunningProgram program;
  const fs::path script = program.home() / "quit.scs", trace = program.home() / "trace.txt";
  ASSERT_TRUE(replaceFile(script, "Quit\nr = ActiveDocument.GetUserClick(x, y, s, 1)\nOpen \"" +
                                      trace.string() + "\" For Output As #1\n"));
  WVBAApp::instance().InitVBA(true);
  // Put off, because the script has to start from within the message loop that runUntilClosed
  // turns; started here, it would quit before there is a loop to end.
  WVBAApp::instance().doLater([&] { StartScriptRun(script); });
  // Belongs to no window and asks for nothing. It only gives the loop a message to fetch.
  PostMessage({}, WM_USER);
  EXPECT_EQ(program.runUntilClosed(), 0);
  EXPECT_TRUE(fs::exists(trace));
}

TEST(Scripts, EscapeEndsAnEndlessLoopThatLetsTheUserWork) {
  RunningProgram program;
  const fs::path script = program.home() / "loop.scs";
  ASSERT_TRUE(replaceFile(script, "Do\nDoEvents\nLoop\n"));
  // Posted before the script starts, as StartScriptRun does not return while the loop runs. The
  // key lies in the queue until DoEvents fetches it; if it went unheeded, this test would never
  // end.
  test_input::postKey(program.view(), VK_ESCAPE);
  StartScriptRun(script);
  EXPECT_FALSE(IsScriptRunning());
}

// The script runs in the middle of closing. Both must be seen: the trace that it leaves, and the
// drawing gone afterwards.
TEST(Scripts, ClosingGoesOnAfterItsScript) {
  RunningProgram program;
  const fs::path trace = program.home() / "trace.txt";
  ASSERT_TRUE(replaceFile(folders::userData() / "OnClose.scs",
                          "Open \"" + trace.string() + "\" For Output As #1\nClose #1\n"));
  ASSERT_TRUE(program.command(cmd::closeDrawing));
  program.settle();
  EXPECT_TRUE(fs::exists(trace));
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);
}

TEST(Scripts, MayCloseOtherDrawingsButNotTheOneThatTheyHearOf) {
  RunningProgram program;
  const fs::path script = folders::userData() / "OnClose.scs";
  // The script tries to close the drawing that is being closed already. That is refused with a
  // message, and the closing under way still comes to its end.
  ASSERT_TRUE(replaceFile(script, "ActiveDocument.Close\n"));
  User user(program.frame());
  user.answers("cannot be closed", IDOK);
  ASSERT_TRUE(program.command(cmd::closeDrawing));
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);

  // Now the script closes another drawing while all are being closed, so the list shrinks under
  // the one who goes through it. The condition keeps Documents(2) from being asked for when only
  // one is left.
  ASSERT_TRUE(replaceFile(script, "If Documents.Count > 1 Then Documents(2).Close\n"));
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(program.command(cmd::closeAllDrawings));
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);
}

TEST(ScriptTools, ConvertThereAndBack) {
  RunningProgram program;
  const auto tools = CreateScriptToolsObject();
  const auto call = [&](const char* name, std::vector<VARIANT> arguments) {
    return com::call(*tools, name, std::move(arguments));
  };
  EXPECT_DOUBLE_EQ(call("AngleConvert", {1, 2, 180.0}).toDouble(), std::numbers::pi);
  EXPECT_DOUBLE_EQ(call("UnitConvert", {1, 2, 1.0}).toDouble(), 2.54);
  // Goes there and back through each unit, so it shows that both directions agree, not how large a
  // unit is.
  for (const char* unit : {"Ciceros", "Didots", "Picas", "Points", "Inches"}) {
    const VARIANT inside = call((std::string("From") + unit).c_str(), {3.0});
    EXPECT_DOUBLE_EQ(call((std::string("To") + unit).c_str(), {inside}).toDouble(), 3) << unit;
  }
  // 1F is 1 * 16 + 15 = 31. Further down, 1G fails as a whole, rather than being read up to the
  // letter that does not fit.
  EXPECT_EQ(call("FromHex", {"1F"}).toInteger(), 31);
  // Whole days stand before the point and the time of day behind it: 15 hours, 4 minutes and 5
  // seconds as parts of a day.
  const com::Date time{46000 + 15.0 / 24 + 4.0 / 1440 + 5.0 / 86400};
  // A single letter gives no leading zero, a double one does: h is 3, HH is 15, m is 4 and mm is
  // 04. What stands in quotes is copied, so 'h' stays a letter.
  EXPECT_EQ(call("FormatTime", {time, "h:mm tt, HH 'h' m:ss t"}).toText(), "3:04 PM, 15 h 4:05 P");
  EXPECT_THROW(call("FromHex", {"1G"}), com::Error);
  EXPECT_THROW(call("UnitConvert", {1, 8, 1.0}), com::Error);

  const std::string old = (program.home() / "old").string(),
                    other = (program.home() / "other").string();
  ASSERT_TRUE(replaceFile(old, "old"));
  ASSERT_TRUE(replaceFile(other, "other"));
  // Without the third argument a file that exists is not replaced. With 1 it is, but a source that
  // is missing must leave the target as it was; hence the content is read after both refusals.
  EXPECT_FALSE(call("MoveFile", {other, old}).toBool());
  EXPECT_FALSE(call("MoveFile", {program.home().string() + "/none", old, 1}).toBool());
  EXPECT_EQ(*readFile(old, 10), "old");
  EXPECT_TRUE(call("MoveFile", {other, old, 1}).toBool());
  EXPECT_EQ(*readFile(old, 10), "other");

  // Names without an ending are among all names, too.
  const fs::path folder = program.home() / "parts";
  // The folder is the only entry when the first name is asked for, so the result does not depend
  // on the order of the directory. Neither bolts nor list has a point in its name.
  fs::create_directories(folder / "bolts");
  const std::string all = (folder / "*.*").string();
  EXPECT_EQ(call("FindFirstFile", {all, 16}).toText(), "bolts");
  ASSERT_TRUE(replaceFile(folder / "list", "1"));
  EXPECT_TRUE(call("DeleteFiles", {all}).toBool());
  EXPECT_FALSE(fs::exists(folder / "list"));

  User user(program.frame());
  // The user types no ending, so the one that the caller passed is added: screws becomes
  // screws.csv.
  user.choosesFile((folder / "screws").string());
  EXPECT_EQ(call("GetFileName", {"All files|*.*", "", 1, "", "csv"}).toText(),
            (folder / "screws.csv").string());
}

TEST(GlobalMacroObjects, MakeFilesButNeverOverOthers) {
  RunningProgram program;
  ASSERT_TRUE(WVBAApp::instance().InitVBA(true));
  const auto manager = CreateGMPManagerObject();
  const VARIANT projects = com::get(*manager, "Projects");
  IDispatch& all = *projects.object();
  // A name with a space is refused, and the error reaches the caller.
  EXPECT_THROW(com::call(all, "Create", {"My Macros"}), com::Error);
  const VARIANT made = com::call(all, "Create", {"Tools"});
  const fs::path file = com::get(*made.object(), "FullName").toText();
  EXPECT_EQ(file.filename(), "Tools.gmp");
  const VARIANT macros = com::get(*made.object(), "Macros");
  com::call(*macros.object(), "Add", {"Test"});
  EXPECT_EQ(com::get(*com::get(*macros.object(), "Item", {"Test"}).object(), "Name").toText(),
            "Macros.Test");
  // Names of projects are found whatever their case, here and with TOOLS at the end.
  EXPECT_NO_THROW(com::call(*manager, "RunMacro", {"tools", "Macros.Test"}));
  com::call(*macros.object(), "Add", {"Other"});
  com::call(*com::get(*macros.object(), "Item", {"Test"}).object(), "Delete");
  // Two macros were added and one deleted, so the other must have survived.
  EXPECT_EQ(com::get(*macros.object(), "Count").toInteger(), 1);

  // Once unloaded, the project is in no list any more, but its file remains. Create therefore has
  // to heed the file too, and fail without changing a byte of it.
  com::call(*made.object(), "Unload");
  const std::string before = *readFile(file, 1 << 20);
  EXPECT_THROW(com::call(all, "Create", {"Tools"}), com::Error);
  EXPECT_EQ(*readFile(file, 1 << 20), before);
  com::call(all, "Load", {"Tools.gmp"});
  const fs::path library = program.home() / "Library.gmp";
  fs::copy(file, library);
  // Loading what is loaded already is no error, so the second round must pass like the first.
  for (int run = 0; run < 2; ++run)
    EXPECT_NO_THROW(com::call(all, "Load", {library.string(), true}));
  EXPECT_EQ(com::get(*com::get(all, "Item", {"TOOLS"}).object(), "Name").toText(), "Tools");
}

/// Of the plug-in, when the bars and the keys are made.
static UINT knownToBars = 0;

// Each program here is a new start in the same home folder, so what one run has stored is there
// for the next. The scopes end one program before the next begins.
TEST(Plugins, AddCommandsAndWorkWithTheDrawing) {
  const auto home = TemporaryFile::createFolder();
  {
    RunningProgram program({}, home->path());
    fs::create_directories(folders::userData() / "Plugins");
    // The plug-in is found from the place of the running test itself, two folders up, and not from
    // the current folder.
    fs::copy(fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "plugins/frame.npg",
             folders::userData() / "Plugins");
  }
  // Runs whenever a later program makes its frame, and keeps the number that the command has at
  // that moment: 0 in the first run with the plug-in, the stored one in the next.
  addFields([](WCmnUI_FrameWrkMgr&) { knownToBars = macroCommands().commandOf("FrameInCorner"); });
  {
    RunningProgram program({}, home->path());
    EXPECT_EQ(knownToBars, 0u);
    EXPECT_NE(macroCommands().commandOf("FrameInCorner"), 0u);
    program.quit();
  }
  {
    RunningProgram program({}, home->path());
    const UINT frame = macroCommands().commandOf("FrameInCorner");
    EXPECT_EQ(frame, knownToBars) << "the user's bars and keys go by its number";
    ASSERT_TRUE(program.command(frame));
    ASSERT_EQ(objects(program), 1u);
    const document::Node& node = *Hand(program).objects().front();
    EXPECT_EQ(program.document().version().box(node).width(), 1'800'000);
    User user(program.frame());
    user.answers("Save the changes", IDNO);
    ASSERT_TRUE(program.command(cmd::closeDrawing));
    // Without a drawing the command must refuse, as it has nothing to draw on.
    EXPECT_FALSE(program.command(frame));
    program.quit();
  }
  // One that is gone takes its command along.
  fs::remove(folders::userData() / "Plugins" / "frame.npg");
  RunningProgram last({}, home->path());
  EXPECT_EQ(macroCommands().commandOf("FrameInCorner"), 0u);
}

TEST(UserInput, WaitsForAClickUntilEscapeOrTheEndOfTheDrawing) {
  RunningProgram program;
  ASSERT_TRUE(WVBAApp::instance().InitVBA(true));
  Hand hand(program);
  // Run returns only when there is an answer, so what the user does is put off first and happens
  // during the wait. The long default time merely ends a test that has gone wrong.
  const auto wait = [&](std::function<void()> meanwhile, int milliseconds = 60'000) {
    WVBAApp::instance().doLater(std::move(meanwhile));
    CGetUserClick runner(program.document(), std::chrono::milliseconds(milliseconds), {}, true);
    const UserAnswer answer = runner.Run();
    return std::pair(answer, runner.first);
  };
  // Beside a point of the grid, which counts although the drawing's own switch is off.
  const auto clicked = wait([&] {
    hand.move(at(10, 10));
    // Looked at in here, because the prompt stands only while the wait lasts.
    EXPECT_EQ(status::prompt().text, loadString(texts::macrosWantsClick));
    // Pressed 2000 units to the right of the point; the answer below is the point itself.
    hand.press({at(30, 20).x + 2000, at(30, 20).y});
  });
  EXPECT_EQ(clicked.first, UserAnswer::given);
  EXPECT_EQ(clicked.second, at(30, 20));
  EXPECT_EQ(wait([&] { hand.key(VK_ESCAPE); }).first, UserAnswer::cancelled);
  EXPECT_EQ(wait([] {}, 10).first, UserAnswer::timedOut);
  // While the frame of an area is dragged out.
  WVBAApp::instance().doLater([&] {
    hand.press(at(10, 10));
    hand.move(at(30, 20));
    // Closes the drawing under a drag that is not finished. The wait has to end as cancelled, long
    // before its minute is over.
    program.document().OnCloseDocument();
  });
  EXPECT_EQ(CGetUserArea(program.document(), std::chrono::minutes(1)).Run(), UserAnswer::cancelled);
}
