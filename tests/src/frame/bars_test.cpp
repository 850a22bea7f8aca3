// Bars that come and go, the keyboard in them, and the windows between them.

#include <gmock/gmock.h>

#include <set>

#include "Shapes.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "com/Turn.h"
#include "document/Paper.h"
#include "document/operations/Styles.h"
#include "document/operations/Transforms.h"
#include "framework/CustomiseBarsPage.h"
#include "framework/ItemIds.h"
#include "framework/WorkspaceFile.h"
#include "framework/native/TestBars.h"
#include "harness/User.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/WStyleCategory.h"
#include "module/frame/WVGEventBroadcaster.h"
#include "names/commands.h"
#include "names/dialogs/CustomiseBars.h"
#include "panels/PaletteBar.h"
#include "windows/MDIArrangement.h"
#include "windows/controls/CListBox.h"

namespace {

// Function keys have consecutive codes, so VK_F1 + 5 is F6; VK_F1 + 9 further down is F10 in the
// same way.
constexpr int f6 = VK_F1 + 5;

// Input goes to the main frame, and key and type let the program settle after it, so an
// expectation on the next line sees the finished result. Tests that restart the program call SetUp
// again where they need the size and activation of the frame.
struct Bars : WithShapes {
  void SetUp() override {
    frame().MoveWindow({0, 0, 1400, 800});
    frame().SetActiveWindow();
    program->settle();
  }
  void key(int key, test_input::Modifiers modifiers = {}) {
    test_input::key(frame(), key, modifiers);
    program->settle();
  }
  void type(const char* text) {
    test_input::type(frame(), text);
    program->settle();
  }
  // Horizontal centre in millimetres from the zero of the drawing, so it compares directly with
  // what is typed into the position field, such as 70. It reads the drawing that is current at the
  // call, not the one in which the shape was drawn.
  double middleOf(document::NodeId id) {
    const document::Version& version = drawing().version();
    return (version.box(node(id)).centre().x - zeroOf(version).x) / mm;
  }
};

}  // namespace

TEST_F(Bars, StayAwayUntilTheFactorysWorkspaceComesBack) {
  // The commands are switches: each bar is shown at first, and running its command hides it.
  for (const UINT command : {cmd::showToolbox, cmd::showStatusBar}) {
    EXPECT_TRUE(state(command).check());
    program->command(command);
  }
  // The menu is dropped as well, so that the comparison after the restart covers more than the two
  // hidden bars.
  framework::Workspace own = frame().workspace();
  own.menus.pop_back();
  ASSERT_TRUE(frame().setWorkspace(own));
  EXPECT_FALSE(state(cmd::showStatusBar).check());

  restart();
  EXPECT_FALSE(state(cmd::showToolbox).check() || state(cmd::showStatusBar).check());
  EXPECT_EQ(frame().workspace(), own);

  // An ordinary start has just kept the user's own workspace; only this argument brings the
  // factory's back, bars and menus alike.
  restart({"-FACTORY"});
  EXPECT_TRUE(state(cmd::showToolbox).check());
  EXPECT_EQ(frame().workspace(), framework::factoryWorkspace());
}

// A merge of three states: both workspaces begin as copies of the same one, each is changed
// differently, and the result must hold the changes of both.
TEST_F(Bars, KeepWhatIsChangedMeanwhileInASecondStartOfTheProgram) {
  const framework::Workspace before = frame().workspace();
  framework::Workspace theirs = before, ours = before;
  theirs.keys[cmd::about] = "Ctrl+Alt+F11";
  theirs.toolbars.pop_back();
  // This goes to the manager and past the frame, as a second running program would write. The
  // frame still works from the earlier state.
  ASSERT_TRUE(frame().GetWorkspaceManager().write(theirs));
  ours.keys[cmd::duplicate] = "Ctrl+Alt+F12";
  // This workspace still has the toolbar that the other one removed and lacks its new key. Simply
  // overwriting what was stored would therefore fail the comparison below.
  ASSERT_TRUE(frame().setWorkspace(ours));
  // From here on this is the expected merge: the other side's key and missing toolbar, plus the
  // key set here.
  theirs.keys[cmd::duplicate] = "Ctrl+Alt+F12";
  EXPECT_EQ(frame().workspace().write(), theirs.write());
}

TEST_F(Bars, AndPanelsOfTheOfficeStandWhereItHasPutThem) {
  WWorkspaceManager& workspaces = frame().GetWorkspaceManager();
  ASSERT_TRUE(workspaces._SetCurrentWorkspace("Office"));
  framework::Workspace ofOffice = frame().workspace();
  // The added toolbar is the last in the list, which is why the end of the test looks at back().
  ofOffice.toolbars.push_back({0, 0, "Office", {}, {{cmd::newDrawing, 0, "", {}, {}}}});
  ASSERT_TRUE(frame().setWorkspace(ofOffice));
  ASSERT_TRUE(frame().showDocker(dockerIds::objectStyles, true));
  // Office must not be the current workspace while its folder is moved away.
  ASSERT_TRUE(workspaces._SetCurrentWorkspace("Standard"));
  const Outcome<TemporaryFile> server = TemporaryFile::createFolder();
  // Moved and not copied, so that after the restart Office can only come from the network folder.
  // Renaming needs both folders on one file system.
  std::filesystem::rename(folders::userData() / "workspaces" / "Office", server->path() / "Office");
  Settings settings(program->app().settingsFile());
  settings.set("Workspaces", "Network", server->path().string());
  // The setting must be in the file before the restart, as the next start has to find the folder
  // through it.
  ASSERT_TRUE(settings.save());
  restart();
  SetUp();
  ASSERT_TRUE(frame().GetWorkspaceManager()._SetCurrentWorkspace("Office"));
  EXPECT_TRUE(frame().isDockerOpen(dockerIds::objectStyles));
  EXPECT_TRUE(frame().toolbars().back().isVisible);
}

TEST_F(Bars, TheKeyboardGoesThroughThemAllAndBackToTheDrawing) {
  const auto shape = draw();
  const double before = middleOf(shape);
  int stops = 0;
  // The keyboard starts in the drawing, so the condition can only be tested after the first F6.
  // The limit of ten ends the loop if the focus never returns.
  do {
    key(f6);
    if (auto* palette = dynamic_cast<panels::PaletteBar*>(CWnd::GetFocus())) {
      // Two steps down and Return take the entry at index 1. Return also gives the keyboard back
      // to the drawing, so the loop ends at this stop without another F6.
      for (const int each : {VK_DOWN, VK_DOWN, VK_RETURN}) key(each);
      EXPECT_EQ(fillOf(shape), fills::Fill(palette->entries()[1].colour));
    }
  } while (++stops < 10 && !program->view().HasFocus());
  // Toolbar, property bar, toolbox, objects, properties, and the palette, which hands it back.
  EXPECT_EQ(stops, 6);
  // The check inside the loop runs only if the palette got the focus; this one runs in any case.
  EXPECT_FALSE(fillOf(shape).isNone());
  EXPECT_EQ(middleOf(shape), before);  // the arrows have nudged nothing
}

TEST_F(Bars, ArrowKeysGoOnThroughAListAndLeaveTheDrawingAlone) {
  const auto shape = draw();
  const double before = middleOf(shape);
  // Looks the shape up anew at each call, since every change of the outline makes the earlier
  // result stale.
  const auto width = [&] { return drawing().version().find(shape)->outline->width; };
  // The first F6 reaches the toolbar, the second the property bar.
  key(f6);
  key(f6);
  // Over place, size and angle to the width of the outline.
  for (int field = 0; field < 6; ++field) key(VK_TAB);
  // The set begins with the width before any key. Three presses must each add a value not seen
  // yet, which makes four; a list that lost the keyboard after the first press would stop at two.
  std::set<std::int32_t> widths{width()};
  for (int i = 0; i < 3; ++i) {
    key(VK_DOWN);
    widths.insert(width());
  }
  EXPECT_EQ(widths.size(), 4u);
  // Arrow keys that reached the drawing would have nudged the shape.
  EXPECT_EQ(middleOf(shape), before);
}

// The outline fields are there for a single object. Selecting everything takes the list away while
// it has the focus, and the keyboard must not be lost with it.
TEST_F(Bars, AListThatGoesLeavesTheKeyboardToTheDrawing) {
  draw();
  draw({60 * mm, 0});
  key(f6);
  key(f6);
  // To the style of the outline, a list without text.
  for (int field = 0; field < 7; ++field) key(VK_TAB);
  // Without this the last expectation could hold although the keyboard never left the drawing.
  ASSERT_FALSE(program->view().HasFocus());
  // In a field with text this would select the text; a list without text leaves it to the drawing,
  // where it selects both shapes.
  key('A', {.control = true});
  ASSERT_FALSE(drawing().GetSelectionInfo().single());
  EXPECT_TRUE(program->view().HasFocus());
}

TEST_F(Bars, AValueThatIsHalfTypedCountsBeforeTheNextCommand) {
  const auto shape = draw();
  key(f6);
  key(f6);
  // Replaced before it ever counts: Ctrl+A marks it and the next typing overwrites it, leaving 70
  // mm in the field.
  type("12 mm");
  key('A', {.control = true});  // belongs to the field
  type("70 mm");
  key('D', {.control = true});  // duplicate
  // The value has to be applied before the copy is made. The other way round the copy would be
  // offset from the old place.
  EXPECT_NEAR(middleOf(shape), 70, 0.001);
  // The copy is now the single selected object. The offset is kept in base units, so it is divided
  // by mm before it is added to 70.
  EXPECT_NEAR(middleOf(drawing().GetSelectionInfo().single()->id),
              70 + drawing().GetDocPrefs()->GetDupOffsetX() / double(mm), 0.001);
}

TEST_F(Bars, AValueThatIsHalfTypedDoesNotEndWhatCanBeRedone) {
  const auto shape = draw();
  const double before = middleOf(shape);
  // A move of 5 mm that is undone at once leaves exactly this step to be redone.
  ASSERT_TRUE(LogDistortMove({drawing(), {drawing().handle(shape)}}, {5 * mm, 0}));
  ASSERT_TRUE(program->command(undo));
  test_input::BarUser user{frame(), [this] { program->settle(); }};
  const auto items = user.items();
  const auto itemOf = [&](UINT command) {
    return *std::ranges::find(items, command, &test_input::ShownItem::command);
  };
  ASSERT_TRUE(user.typeInto(itemOf(cmd::objectPosition), "70"));
  // Clicking takes the focus from the field, which would normally apply the 70. As a new step that
  // would discard what can be redone, so the typed value has to give way.
  EXPECT_EQ(user.use(itemOf(cmd::redo), test_input::BarUser::Means::mouse),
            test_input::BarUser::Use::done);
  program->settle();
  // The redone move counts, 5 mm from the start, and not the typed 70.
  EXPECT_NEAR(middleOf(shape), before + 5, 0.001);
  EXPECT_FALSE(state(cmd::redo).isEnabled());
}

TEST_F(Bars, AValueThatIsHalfTypedStaysWithWhatItWasTypedFor) {
  const auto shape = draw(), other = draw({60 * mm, 0});
  const double place = middleOf(shape);
  // Puts the focus into the drawing first, so that two F6 always end in the same field, wherever
  // the keyboard was before.
  const auto typeForShape = [&](const char* text) {
    select({shape});
    program->view().SetFocus();
    key(f6);
    key(f6);
    type(text);
  };
  const auto handle = [this](document::NodeId id) { return drawing().handle(id); };
  // What is no number yet disturbs no macro.
  typeForShape("5+");
  {
    // Messages are collected as errors during this turn, so an empty takeError shows that the
    // unfinished "5+" raised none when the selection changed.
    com::MacrosTurn macro(com::MacrosTurn::Cause::user, com::MacrosTurn::Messages::areErrors);
    EXPECT_TRUE(drawing().TreeMgr()->SelectNode(handle(other)));
    EXPECT_EQ(macro.takeError(), "");
  }
  // An unfinished entry is dropped and not applied in part, say as 5.
  EXPECT_EQ(middleOf(shape), place);
  key(VK_DELETE);
  EXPECT_TRUE(handle(other)) << "the key was meant for the field";

  // The user types on while a macro does something else.
  typeForShape("7");
  {
    const com::MacrosTurn macro(com::MacrosTurn::Cause::event);
    ASSERT_TRUE(LogDistortMove({drawing(), {handle(other)}}, {mm, 0}));
  }
  // Completes the 7 to 70. If the macro had applied or cleared the field, the shape would end at
  // another place.
  type("0");
  // This drawing stays open in the background, so the reference remains valid after the new one
  // comes to the front.
  const WVGDoc& before = drawing();
  ASSERT_TRUE(program->command(cmd::newDrawing));
  program->settle();
  ASSERT_NE(&drawing(), &before);
  const document::Version& version = before.version();
  // middleOf would look into the new drawing, where the shape does not exist. This one stays with
  // the first drawing and is used for all three remaining cases.
  const auto middle = [&] {
    return (version.box(*version.find(shape)).centre().x - zeroOf(version).x) / double(mm);
  };
  EXPECT_NEAR(middle(), 70, 0.001);

  // Another drawing is only brought to the front, or this one is closed.
  WVGView& next = program->view();
  before.views().front()->GetParentFrame()->ActivateFrame(-1);
  program->settle();
  typeForShape("30");
  next.GetParentFrame()->ActivateFrame(-1);
  program->settle();
  EXPECT_NEAR(middle(), 30, 0.001);
  before.views().front()->GetParentFrame()->ActivateFrame(-1);
  program->settle();
  // With the flag cleared, only the half-typed 50 can make the drawing ask whether to save.
  drawing().SetModifiedFlag(false);
  typeForShape("50");
  User user(frame());
  user.answers("Save the changes", IDCANCEL);
  // False means that closing was cancelled. The value was applied before the question and stays in
  // spite of the answer.
  EXPECT_FALSE(drawing().SaveModified());
  EXPECT_NEAR(middle(), 50, 0.001);
}

TEST_F(Bars, AValueIsSeenInTheDrawingWhileItIsHeldAndIsOneStep) {
  const auto shape = draw();
  const double before = middleOf(shape);
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  key(f6);
  key(f6);
  // Kept because the key is pressed and released on the same control, without the helper that
  // settles after each key.
  CWnd& field = *CWnd::GetFocus();
  // Three presses without a release, as the keyboard repeats a key that is held down.
  for (int i = 0; i < 3; ++i) test_input::hold(field, VK_UP, true);
  const double held = middleOf(shape);
  EXPECT_GT(held, before);
  test_input::hold(field, VK_UP, false);
  program->settle();
  EXPECT_EQ(middleOf(shape), held);
  // The three repeats make one step, and so the single undo below goes back to the very beginning.
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps + 1);
  ASSERT_TRUE(program->command(undo));
  EXPECT_EQ(middleOf(shape), before);
}

TEST_F(Bars, AFieldChangesAllSelectedObjectsOfItsKindInOneStep) {
  const auto first = draw(), second = draw({60 * mm, 0});
  select({first, second});
  const auto radiusOf = [&](document::NodeId id) {
    return node(id).details->recipe->as<document::RectangleRecipe>()->corners[0];
  };
  // Taken once and used with three different selections below: the field works on what is selected
  // at the time of the call.
  const auto radius = std::get<framework::NumberField>(frame().fieldsOf(cmd::cornerRadius)[0]);
  radius.change(3 * mm);
  EXPECT_EQ(std::pair(radiusOf(first), radiusOf(second)), std::pair(3 * mm, 3 * mm));
  EXPECT_EQ(radius.value(), 3 * mm);
  select({first});
  radius.change(2 * mm);
  select({first, second});
  // The radii are 2 mm and 3 mm now, and a field without a common value shows none.
  EXPECT_FALSE(radius.value()) << "they differ";
  // The first undo takes back the 2 mm, the second the 3 mm of both shapes. Had the common change
  // been a step for each shape, one radius would still be 3 mm.
  ASSERT_TRUE(program->command(undo));
  ASSERT_TRUE(program->command(undo));
  EXPECT_EQ(std::pair(radiusOf(first), radiusOf(second)), std::pair(0, 0));
}

TEST_F(Bars, APanelShowsItsControlsAlsoAfterARestart) {
  constexpr GUID panel = "a2f385ec-72c6-4364-bead-4cd09e6dda93"_guid;
  ASSERT_TRUE(program->command(cmd::colourPalettes));
  // The first round looks at the panel just opened, the second at the one that the restart brought
  // back.
  for (int start = 0; start < 2; ++start) {
    SetUp();
    ASSERT_TRUE(frame().dockerWindow(panel));
    EXPECT_TRUE(frame().dockerWindow(panel)->IsWindowVisible());
    EXPECT_GT(frame().dockerWindow(panel)->GetClientRect().width(), 200);
    restart();
  }
}

TEST_F(Bars, TheKeyboardOpensTheMenuOfTheSelection) {
  // The menu keeps control until it is closed, so the test itself can press nothing meanwhile. A
  // timer message still arrives in the menu's loop, and this window uses it to choose.
  struct Choosing : CWnd {
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
      if (message == WM_TIMER) {
        for (const int each : {VK_DOWN, VK_RETURN}) test_input::key(*this, each);
      }
      return CWnd::WindowProc(message, wParam, lParam);
    }
  } choosing;
  choosing.Create(&frame(), {0, 0, 1, 1});
  const auto shape = draw();
  // It must be running before the menu opens, because the next line returns only when the menu is
  // gone.
  choosing.SetTimer(1, 20);
  key(VK_F1 + 9, {.shift = true});
  EXPECT_FALSE(drawing().version().find(shape));  // the first entry cuts it
}

TEST_F(Bars, WithoutADrawingTheyChangeWhatNewOnesBeginWith) {
  ASSERT_TRUE(program->command(cmd::closeAllDrawings));
  program->settle();
  const auto lengths = units::lengths();
  // The rows of the list are in the order of units::lengths(), so the position of the unit there
  // is the row to choose.
  std::get<framework::ChoiceField>(frame().fieldsOf(cmd::drawingUnits)[0])
      .choose(std::ranges::find(lengths, Unit::point) - lengths.begin());
  std::get<framework::NumberField>(frame().fieldsOf(cmd::nudgeDistance)[0]).change(3 * mm);
  ASSERT_TRUE(program->command(cmd::newDrawing));
  EXPECT_EQ(drawing().GetDocPrefs()->GetXRulerUnits(), Unit::point);
  EXPECT_EQ(drawing().GetDocPrefs()->GetNudgeOffset(), 3 * mm);
}

TEST_F(Bars, WindowsAreTiledAndBecomeTabsAgain) {
  program->command(cmd::newDrawing);
  program->settle();
  // Windows shown as tabs have nothing to go back to and none that is minimised, so both commands
  // are disabled.
  EXPECT_FALSE(state(cmd::showAsTabs).isEnabled() ||
               state(cmd::arrangeMinimisedWindows).isEnabled());
  ASSERT_TRUE(program->command(cmd::tileBeside));
  program->settle();
  const auto windows = frame().mdiChildren();
  EXPECT_TRUE(windows[0]->IsWindowVisible() && windows[1]->IsWindowVisible());
  // Side by side without overlapping: the right edge of the first may at most touch the left edge
  // of the second.
  EXPECT_LE(windows[0]->GetWindowRect().right, windows[1]->GetWindowRect().left);
  EXPECT_EQ(frame().MDIGetActive(), windows[1]);
  EXPECT_TRUE(state(cmd::showAsTabs).isEnabled());

  program->command(cmd::closeDrawing);
  program->settle();
  // The one window that is left fills the area again, so there is nothing to turn into tabs.
  EXPECT_FALSE(state(cmd::showAsTabs).isEnabled());
}

TEST_F(Bars, AWindowBesideOthersIsMinimisedAndMaximisedByCommands) {
  program->command(cmd::newDrawing);
  ASSERT_TRUE(program->command(cmd::tileBeside));
  program->settle();
  ASSERT_TRUE(program->command(SC_MINIMIZE));
  EXPECT_TRUE(HasMDIChildWithIconicState(frame(), true));
  ASSERT_TRUE(program->command(SC_RESTORE));
  EXPECT_FALSE(HasMDIChildWithIconicState(frame(), true));
  // Maximising one window turns all of them into tabs again, not only that one.
  ASSERT_TRUE(program->command(SC_MAXIMIZE));
  program->settle();
  EXPECT_TRUE(areMDIChildrenTabs(frame()));
}

TEST_F(Bars, FilesOfOneNameAreToldApartByTheirFolders) {
  for (const char* folder : {"left", "right"}) {
    const auto path = home->path() / folder / "plate.plx";
    std::filesystem::create_directories(path.parent_path());
    program->command(cmd::newDrawing);
    ASSERT_TRUE(program->document().DoSave(path.string()));
  }
  program->settle();
  // The folder is added only because two open drawings share the name; once one of them is closed,
  // the plain name is enough.
  EXPECT_EQ(program->view().GetParentFrame()->GetWindowText(), "plate.plx – right");
  program->command(cmd::closeDrawing);
  program->settle();
  EXPECT_EQ(program->view().GetParentFrame()->GetWindowText(), "plate.plx");
}

TEST_F(Bars, ClosingADrawingLeavesTheOthersTheirSize) {
  const PixelRect whole = program->view().GetWindowRect();
  program->command(cmd::newDrawing);
  program->command(cmd::closeDrawing);
  program->settle();
  EXPECT_EQ(program->view().GetWindowRect(), whole);
}

TEST_F(Bars, ADrawingThatClosesWhileTheUserIsElsewhereLeavesTheKeyboardToTheNext) {
  draw();
  // Nothing is selected, so that the single object selected at the end can only come from the Tab
  // key.
  select({});
  program->command(cmd::newDrawing);
  // The new drawing closes while the program is not in front, when the focus cannot simply be
  // passed on.
  test_input::leaveProgram();
  program->command(cmd::closeDrawing);
  program->settle();
  test_input::key(program->view(), VK_TAB);
  EXPECT_EQ(drawing().GetSelectionInfo().GetNumSelected(), 1) << "by the pick tool";
}

TEST_F(Bars, TheStylesOfTheDrawingAreCommandsWhateverTheirLength) {
  // Far longer than a usual menu text, to show that a name is not cut on its way into the command.
  const std::string name(300, 'x');
  TXT_Attributes look;
  look.character.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(1, 2, 3));
  look.set = {text::Field::fill};
  ASSERT_TRUE(LogStyleNew(drawing(), styles::Kind::graphic, name, look));
  const auto styles = drawing().version().data().styles->GetArrayOfNamedStyles();
  // Commands are numbered by the position of the style, and the new one is last: with 5 styles its
  // command is firstCommand + 4, and firstCommand + 5 has no text.
  const UINT command = WStyleCategory::firstCommand + UINT(styles.size()) - 1;
  EXPECT_EQ(state(command).text(), name);
  EXPECT_EQ(state(command + 1).text(), "");
  EXPECT_THAT(frame().describeCommand(command), testing::HasSubstr(name));
  // Nothing is selected yet, so there is nothing to give the style to.
  EXPECT_FALSE(program->command(command));

  const auto shape = draw();
  ASSERT_TRUE(program->command(command));
  EXPECT_EQ(fillOf(shape), *look.character.fill);
  // Those of texts come first, and are of no use to it.
  EXPECT_FALSE(state(WStyleCategory::firstCommand).isEnabled());
}

TEST_F(Bars, TheDataSourceTellsOfToolsAndDrawingsOnce) {
  WAppDataSource& source = frame().GetAppFrameworkDataSource();
  int tools = 0, drawings = 0;
  const Subscription a = source.Register("ActiveTool", [&] { ++tools; });
  const Subscription b = source.Register("ToolboxEnable", [&] { ++drawings; });
  program->command(cmd::rectangleTool);
  program->settle();
  // A second round with nothing changed must not tell of the tool again.
  program->settle();
  EXPECT_EQ(tools, 1);
  EXPECT_EQ(source.GetProperty("ActiveTool"),
            WBaseDataSource::Value(toText(*framework::itemOfCommand(cmd::rectangleTool))));

  program->command(cmd::newDrawing);
  EXPECT_EQ(drawings, 1);
  program->command(cmd::closeAllDrawings);
  program->settle();
  EXPECT_EQ(drawings, 2);
  // The property follows the drawings and cannot be set from outside; it stays 0 while none is
  // open.
  EXPECT_FALSE(source.SetProperty("ToolboxEnable", 1));
  EXPECT_EQ(source.GetProperty("ToolboxEnable"), WBaseDataSource::Value(0));
}

TEST_F(Bars, AtTheFootTellOfTheMachineWhenTheUserPutsThatThere) {
  for (const UINT command : {cmd::timeOfDay, cmd::dateOfToday, cmd::memoryUsed, cmd::swapSpace}) {
    const auto* const display = std::get_if<framework::Display>(&frame().fieldsOf(command)[0]);
    ASSERT_TRUE(display);
    EXPECT_FALSE(display->shown().text.empty()) << command;
  }
  framework::CustomiseBarsPage page(frame());
  CPropertySheet sheet("");
  sheet.AddPage(page);
  User user(frame());
  // The steps are handed over beforehand, because DoModal returns only when the dialog has been
  // closed.
  user.inDialog([&](CDialog& dialog) {
    using namespace dialogs;
    CTreeCtrl& tree = *page.GetDlgItem<CTreeCtrl>(CustomiseBars::tree);
    tree.SelectItem(tree.children(TVI_ROOT).back());
    // The filter narrows the list until the wanted command is in its first row. Adding "Save all"
    // has no effect at the foot and "Memory used" has, so one item is added, not two.
    for (const char* words : {"Save all", "Memory used"}) {
      page.SetDlgItemText(CustomiseBars::filter, words);
      page.GetDlgItem<CListBox>(CustomiseBars::commands)->SetCurSel(0);
      page.SendMessage(WM_COMMAND, CustomiseBars::addition);
    }
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  const std::size_t before = frame().workspace().statusBar.size();
  EXPECT_EQ(sheet.DoModal(), IDOK);
  ASSERT_EQ(frame().workspace().statusBar.size(), before + 1) << "a command does nothing there";
  EXPECT_EQ(frame().workspace().statusBar.back().command, cmd::memoryUsed);
}

TEST(EventBroadcaster, KeepsASuspendedEventForTheLastResumeWhoeverLeaves) {
  WVGEventBroadcaster events;
  int heard = 0;
  const Subscription stays = events.Register("Change", [&] { ++heard; });
  // Adds 100 and not 1, so that a call to the listener that has left would show in the sum.
  Subscription leaves = events.Register("Change", [&] { heard += 100; });
  events.SuspendEvent("Change");
  events.SuspendEvent("Change");
  events.BroadcastEvent("Change");
  leaves.reset();
  events.BroadcastEvent("Change");
  // Suspensions are counted: after two, the first resume still holds the event back.
  events.ResumeEvent("Change");
  EXPECT_EQ(heard, 0);
  events.ResumeEvent("Change");
  // Two broadcasts while suspended reach the remaining listener as one.
  EXPECT_EQ(heard, 1);

  events.SuspendEvent("Change");
  events.BroadcastEvent("Change");
  // With false, the broadcast that was held back is dropped, and the further resume finds nothing
  // to deliver.
  events.ResumeEvent("Change", false);
  events.ResumeEvent("Change");
  EXPECT_EQ(heard, 1);
}

TEST_F(Bars, AFlyoutComesBackWithTheToolThatWasUsedLast) {
  ASSERT_TRUE(program->command(cmd::bezierTool));
  restart();
  // The flyout first shows some tool of its own; after the restart it must be the one that was
  // used.
  EXPECT_EQ(state(cmd::curveTools).flyoutTool(), cmd::bezierTool);
}
