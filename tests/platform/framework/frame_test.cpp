/*
 * Drives a whole frame window by simulated clicks and keys and checks its bars, panels, number
 * fields, menus and customising pages. FrameTest points the settings at a fresh temporary folder,
 * starts the application and opens a Frame, which counts what its commands do. Much of the work is
 * only posted, so the tests call settle() before they look at the result. A new start of the
 * program is imitated by destroying the frame and calling open() again, with the same settings
 * folder.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QApplication>
#include <QEventLoop>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>
#include <QTimer>
#include <QToolBar>

#include "base/Files.h"
#include "framework/Commands.h"
#include "framework/CustomiseBarsPage.h"
#include "framework/CustomiseKeysPage.h"
#include "framework/WCmnUI_MDIFrameWnd.h"
#include "framework/WorkspaceFile.h"
#include "names/commands.h"
#include "names/dialogs/CustomiseBars.h"
#include "names/dialogs/CustomiseKeys.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"
#include "windows/MessageLoop.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/CTreeCtrl.h"
#include "windows/dialogs/CPropertySheet.h"
#include "windows/native/TestInput.h"

namespace {

using framework::Docker;
using framework::NumberField;
using framework::PropertyBar;

constexpr GUID notes = "12121212-0000-0000-0000-000000000000"_guid;
constexpr GUID broken = "34343434-0000-0000-0000-000000000000"_guid;
constexpr GUID colours = "56565656-0000-0000-0000-000000000000"_guid;
constexpr GUID styles = "78787878-0000-0000-0000-000000000000"_guid;
constexpr double mm = unitsPerMillimetre;

// A frame with one number field, a single property bar and four panels, one of which cannot be
// made. Its handlers only count or record, so a test can tell how often something ran.
struct Frame : WCmnUI_MDIFrameWnd {
  int made = 0;
  int saved = 0;
  int asked = 0;
  double x = 10 * mm;
  // Holds each value that the field wrote, in order. Its size thus shows whether an entry was
  // ignored or written.
  std::vector<double> changes;
  std::function<void()> onSaveAll = [] {};

  Frame() {
    const auto format = [] {
      return NumberFormat{.range = {-1000 * mm, 1000 * mm}, .unit = Unit::millimetre};
    };
    // The field reads x through the first function and writes it through the second, which also
    // records the value. The format allows -1000 mm to 1000 mm.
    registerFields(cmd::objectPosition,
                   {NumberField{{"X", ""},
                                84,
                                format,
                                [this] { return std::optional(x); },
                                [this](double value) { changes.push_back(x = value); }}});
    // The window is a child of the panel's parent, but the object belongs to whoever receives the
    // unique_ptr.
    const auto make = [](CWnd& parent) {
      auto window = std::make_unique<CWnd>();
      window->Create(&parent, {0, 0, 100, 100});
      return window;
    };
    registerDocker({notes, "Notes", make});
    registerDocker({colours, "Colours", make});
    registerDocker({styles, "Styles", make});
    registerDocker({broken, "Broken", [](CWnd&) -> std::unique_ptr<CWnd> { return nullptr; }});
    choosePropertyBar = [] { return PropertyBar{"Group", {"Group", ""}}; };
  }

  const MessageMap& GetMessageMap() const override {
    // Built once and shared by all frames, which is why the handlers take the frame as self and
    // capture nothing. Commands not named here go on to the map of the base class.
    static const auto map = MessageMapOf<Frame>(WCmnUI_MDIFrameWnd::GetMessageMap())
                                .command(cmd::newDrawing, [](Frame& self) { ++self.made; })
                                .command(cmd::saveAll, [](Frame& self) { self.onSaveAll(); })
                                .command(cmd::saveDrawing, [](Frame& self) { ++self.saved; })
                                .update(cmd::saveDrawing, [](Frame& self, CCmdUI& ui) {
                                  ++self.asked;
                                  // The command has a handler but is always disabled. If saved
                                  // ever rises, a button or key got past this state.
                                  ui.Enable(false);
                                });
    return map;
  }
};

/// A sheet that is open while `use` works with it.
struct Sheet : CPropertySheet {
  explicit Sheet(std::function<void(Sheet&)> script) : CPropertySheet("Options"), use(script) {}
  std::function<void(Sheet&)> use;

  bool OnInitDialog() override {
    // Posted and not sent, so the script runs from the message loop of DoModal and not in the
    // middle of the sheet's own preparation.
    PostMessage(WM_USER);
    return CPropertySheet::OnInitDialog();
  }
  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<Sheet>(CPropertySheet::GetMessageMap()).message(WM_USER, [](Sheet& self) {
          self.use(self);
        });
    return map;
  }
};

// Gives the Qt window behind the frame, for checks that need Qt's own menus and bars. It takes the
// first main window among the top-level ones, and null if there is none.
const QMainWindow* mainWindow() {
  for (const QWidget* window : QApplication::topLevelWidgets()) {
    if (const auto* main = qobject_cast<const QMainWindow*>(window)) return main;
  }
  return nullptr;
}

class FrameTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(settings);
    // Both variables have to be set before AfxWinInit and the frame, so that neither can read or
    // write the settings of the person who runs the tests.
    setenv("XDG_CONFIG_HOME", settings->path().c_str(), 1);
    setenv("XDG_DATA_HOME", settings->path().c_str(), 1);
    ASSERT_TRUE(AfxWinInit("test", {}));
    open();
  }
  void TearDown() override { AfxWinTerm(); }

  void open() {
    // Also used for a second start within a test. The old frame has to be destroyed first, since
    // both pointers are simply replaced here.
    app.m_pMainWnd = frame = new Frame;
    ASSERT_TRUE(frame->LoadFrame(1, WS_OVERLAPPEDWINDOW, nullptr));
    frame->MoveWindow({0, 0, 1400, 800});
    frame->ShowWindow(SW_SHOW);
    settle();
  }
  /// Opens a page, lets `use` work with it and closes it by OK.
  void openPage(CPropertyPage& page, const std::function<void()>& use) {
    // The script runs inside DoModal, which would not return without the IDOK sent at its end. The
    // sheet is settled before use() so that its controls are ready, and the frame afterwards so
    // that it can take over the changes.
    Sheet sheet([&](Sheet& self) {
      settle();
      use();
      self.SendMessage(WM_COMMAND, IDOK);
    });
    sheet.AddPage(page);
    EXPECT_EQ(sheet.DoModal(), IDOK);
    settle();
  }
  /// A window manager gives a window the focus, or another size, when it finds the time.
  template <class IsDone>
  bool waitUntil(IsDone isDone) {
    // Gives up after five seconds, so a window that never gets its focus or size fails the test
    // instead of hanging it. The condition is checked once more at the end, since it may have come
    // true in the last turn.
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    while (!isDone() && std::chrono::steady_clock::now() < patience) settle();
    return isDone();
  }
  void focus(PixelPoint place) {
    test_input::click(*frame, place);
    // This ASSERT leaves only focus() and not the test that called it.
    ASSERT_TRUE(waitUntil([] { return CWnd::GetFocus() != nullptr; }));
  }
  void settle() {
    // A message of its own gives TakeTurn something to take even if nothing else is waiting. The
    // loop then goes on until there is no more work, including work that was posted on the way.
    PostMessage({}, WM_USER);
    while (app.TakeTurn() == CWinApp::Turn::busy) {
    }
  }

  // Declared before app, so the folder is destroyed after it and is still there while the
  // application shuts down.
  Outcome<TemporaryFile> settings = TemporaryFile::createFolder();
  CWinApp app;
  Frame* frame = nullptr;
};

}  // namespace

TEST_F(FrameTest, ToolbarButtonsAndKeysStartWhatIsEnabled) {
  // Pixels within the frame, which depend on the standard toolbar and its button sizes. If buttons
  // are moved or added in front, these places have to follow.
  const PixelPoint newButton{16, 40}, saveButton{72, 40};
  test_input::click(*frame, newButton);
  test_input::key(*frame, 'N', {.control = true});
  settle();
  // One from the click and one from Ctrl+N.
  EXPECT_EQ(frame->made, 2);

  // Without this check, a count of 0 below would not show that the frame had asked for the state
  // of the command at all.
  EXPECT_GT(frame->asked, 0);
  test_input::click(*frame, saveButton);
  test_input::key(*frame, 'S', {.control = true});
  settle();
  EXPECT_EQ(frame->saved, 0);
}

TEST_F(FrameTest, NumbersTakeUnitsAndSumsAndKeepTheOldValueOverNonsense) {
  const PixelPoint box{130, 74};
  const auto enter = [&](const char* text) {
    focus(box);
    test_input::type(*CWnd::GetFocus(), text);
    test_input::key(*CWnd::GetFocus(), VK_RETURN);
    settle();
  };
  // 25.4 mm + 4.6 mm makes 30 mm, the single change expected below. The three entries that follow
  // must not reach the setter: two are no numbers, and the last equals the present value.
  enter("1 in + 4.6mm");
  enter("x");
  enter("");
  enter("30 mm");  // no change
  EXPECT_THAT(frame->changes, testing::ElementsAre(testing::DoubleNear(30 * mm, 1e-6)));

  focus(box);
  // The arrow key steps the value up and writes it at once, which is the second change. The 7
  // typed afterwards is dropped by Escape, so there is no third.
  test_input::key(*CWnd::GetFocus(), VK_UP);
  test_input::type(*CWnd::GetFocus(), "7");
  test_input::key(*CWnd::GetFocus(), VK_ESCAPE);
  settle();
  EXPECT_EQ(frame->changes.size(), 2u);
  EXPECT_GT(frame->x, 30 * mm);
  // 5 km is 5,000,000 mm, far above the upper end of the range, and so becomes 1000 mm.
  enter("5 km");
  EXPECT_EQ(frame->x, 1000 * mm) << "the nearest that is allowed";
}

TEST_F(FrameTest, PanelsHaveAWindowOnlyWhileTheyAreOpen) {
  EXPECT_FALSE(frame->dockerWindow(notes));
  EXPECT_TRUE(frame->showDocker(notes, true));
  settle();
  EXPECT_TRUE(frame->isDockerVisible(notes));
  // Only the handle is kept, since the window is destroyed with the panel. Looking the handle up
  // afterwards is harmless and gives null.
  const HWND window = frame->dockerWindow(notes)->GetSafeHwnd();
  EXPECT_TRUE(frame->showDocker(notes, false));
  settle();
  EXPECT_FALSE(frame->isDockerVisible(notes));
  EXPECT_FALSE(CWnd::FromHandle(window));

  // The maker of this panel returns null, so opening it has to fail and leave nothing visible. An
  // identifier that was never registered fails likewise.
  EXPECT_FALSE(frame->showDocker(broken, true));
  EXPECT_FALSE(frame->isDockerVisible(broken));
  EXPECT_FALSE(frame->showDocker(nullGuid, true));
}

TEST_F(FrameTest, BehindAPanelThatIsClosedThatOfBeforeComesBack) {
  // The order matters: colours is opened last and lies in front, with notes before it and styles
  // before that. Closing colours therefore has to bring back notes, not styles.
  for (const GUID& panel : {styles, notes, colours}) {
    frame->showDocker(panel, true);
    settle();
  }
  frame->showDocker(colours, false);
  settle();
  EXPECT_TRUE(frame->isDockerVisible(notes));
  EXPECT_FALSE(frame->isDockerVisible(styles));
}

TEST_F(FrameTest, TheNextStartFindsBarsAndPanelsWhereTheyWere) {
  frame->showDocker(notes, true);
  frame->showBar(framework::toolbox, false);
  settle();
  // A narrow window hides panels, but does not forget them.
  frame->MoveWindow({0, 0, 900, 700});
  EXPECT_TRUE(waitUntil([&] { return !frame->isDockerVisible(notes); }));
  // Saved while the panel is hidden for want of room. The saved state therefore has to tell a
  // panel that is open but hidden from one that was closed.
  ASSERT_TRUE(frame->Save());
  frame->DestroyWindow();
  settle();
  // The new frame is 1400 wide again, so the panel has room to show.
  open();
  EXPECT_TRUE(frame->isDockerVisible(notes));
  EXPECT_TRUE(frame->dockerWindow(notes));
  EXPECT_FALSE(frame->isBarVisible(framework::toolbox));
  EXPECT_TRUE(frame->isBarVisible(framework::propertyBar));
}

TEST_F(FrameTest, APanelThatFloatsComesBackFloatingAndDocksAgain) {
  frame->showDocker(notes, true);
  frame->floatDocker(notes, true);
  settle();
  ASSERT_TRUE(frame->Save());
  frame->DestroyWindow();
  settle();
  open();
  EXPECT_TRUE(frame->isDockerFloating(notes) && frame->isDockerVisible(notes));
  frame->floatDocker(notes, false);
  settle();
  EXPECT_TRUE(!frame->isDockerFloating(notes) && frame->isDockerVisible(notes));
}

TEST_F(FrameTest, TheUserRearrangesMenusAndBars) {
  // A copy, because the page replaces the workspace that this would otherwise refer to.
  const auto before = frame->workspace().menus[0].items;
  framework::CustomiseBarsPage page(*frame);
  openPage(page, [&] {
    auto& tree = *page.GetDlgItem<CTreeCtrl>(dialogs::CustomiseBars::tree);
    const HTREEITEM file = tree.GetChildItem(tree.GetRootItem());
    // Selects the first entry of the first menu, New. Moving it down swaps it with the second, so
    // before[1] comes first and New is at index 1.
    tree.SelectItem(tree.GetChildItem(file));
    page.SendMessage(WM_COMMAND, dialogs::CustomiseBars::down);
    page.SetDlgItemText(dialogs::CustomiseBars::filter, "save a");
    // The filter has narrowed the list so that its first row is Save All. It is added behind the
    // selected entry, which puts it at index 2.
    page.GetDlgItem<CListBox>(dialogs::CustomiseBars::commands)->SetCurSel(0);
    page.SendMessage(WM_COMMAND, dialogs::CustomiseBars::addition);
    // A menu of one command, which is then empty and chosen.
    page.SendMessage(WM_COMMAND, dialogs::CustomiseBars::newMenu);
    // Adds one command to the new menu, then removes that command and, with the second removal,
    // the menu itself. So the File menu grows by Save All alone.
    for (const int button : {dialogs::CustomiseBars::addition, dialogs::CustomiseBars::removal,
                             dialogs::CustomiseBars::removal}) {
      page.SendMessage(WM_COMMAND, button);
    }
  });
  const auto& after = frame->workspace().menus[0].items;
  ASSERT_EQ(after.size(), before.size() + 1);
  EXPECT_EQ(after[0].command, before[1].command);
  EXPECT_EQ(after[1].command, cmd::newDrawing);
  EXPECT_EQ(after[2].command, cmd::saveAll);
  EXPECT_TRUE(frame->workspace().contextMenus == framework::factoryWorkspace().contextMenus);
  settle();
  // The toolbar still has to work after the frame has taken over the changed workspace.
  test_input::click(*frame, {16, 40});
  settle();
  EXPECT_EQ(frame->made, 1);
}

TEST_F(FrameTest, MenusListTheCommandsOfComponentsWithoutTheirFields) {
  constexpr UINT gear = cmd::firstComponentCommand, teeth = gear + 1;
  framework::Commands::offer({.id = gear, .caption = "Gear"});
  framework::Commands::offer(
      {.id = teeth, .kind = framework::Command::Kind::box, .caption = "Teeth"});
  QStringList listed;
  for (const QAction* const each : mainWindow()->menuBar()->actions()) {
    each->menu()->popup({});
    // The text may carry a & before its shortcut letter, as in "&Gear", which would not match the
    // plain caption.
    for (const QAction* const entry : each->menu()->actions()) listed += entry->text().remove('&');
    each->menu()->hide();
  }
  EXPECT_TRUE(listed.contains("Gear"));
  EXPECT_FALSE(listed.contains("Teeth"));
  // Commands keeps offered entries outside the frame, so they would otherwise turn up in later
  // tests.
  for (const UINT id : {gear, teeth}) framework::Commands::withdraw(id);
}

TEST_F(FrameTest, AMenuOutlivesItsCommandThatRearrangesMenus) {
  // QPointer becomes null when the menu is deleted, so the test can ask whether it still exists
  // without touching freed memory.
  const QPointer<QMenu> menu = mainWindow()->menuBar()->actions().front()->menu();
  menu->popup({});
  // As that of an open dialog.
  const auto runEventLoop = [] {
    QEventLoop loop;
    QTimer::singleShot(0, &loop, &QEventLoop::quit);
    loop.exec();
  };
  frame->onSaveAll = [&] {
    // Even an unchanged workspace makes the frame build its menus anew. The old menu must survive
    // the inner event loop, because its own command is still running, and may go only in the loop
    // after trigger().
    ASSERT_TRUE(frame->setWorkspace(frame->workspace()));
    runEventLoop();
    EXPECT_TRUE(menu);
  };
  // Qt returns the list by value, so it is kept here: the search needs its begin and end from the
  // same list.
  const auto actions = menu->actions();
  const auto isSaveAll = [](const QAction* each) { return each->data().toUInt() == cmd::saveAll; };
  (*std::ranges::find_if(actions, isSaveAll))->trigger();
  runEventLoop();
  EXPECT_FALSE(menu);
}

TEST_F(FrameTest, AToolbarOfTheUsersOwnHasTheNameThatWasTyped) {
  framework::CustomiseBarsPage page(*frame);
  openPage(page, [&] {
    auto& tree = *page.GetDlgItem<CTreeCtrl>(dialogs::CustomiseBars::tree);
    // The second item at the top level holds the toolbars; the first holds the menus. The same
    // button thus makes a toolbar here.
    tree.SelectItem(tree.GetNextSiblingItem(tree.GetRootItem()));
    page.SendMessage(WM_COMMAND, dialogs::CustomiseBars::newMenu);
    settle();
    // The new toolbar's name is ready for editing at once, so the keys go to the page without a
    // click, and Return confirms them.
    test_input::type(page, "Wiring");
    test_input::key(page, VK_RETURN);
    settle();
  });
  EXPECT_EQ(frame->workspace().toolbars.back().name, "Wiring");
}

TEST_F(FrameTest, AToolbarOfTheUsersOwnIsShownAndAWorkspaceThatCouldNotBeReadIsRefused) {
  framework::Workspace own = frame->workspace();
  own.toolbars.push_back({0, 0, "Mine", {}, {{cmd::newDrawing, 0, "", {}, {}}}});
  ASSERT_TRUE(frame->setWorkspace(own));
  EXPECT_TRUE(frame->toolbars().back().isVisible);
  settle();
  std::map<QString, int> rows;
  for (const QToolBar* bar : mainWindow()->findChildren<QToolBar*>())
    rows[bar->windowTitle()] = bar->y();
  // Equal heights mean the same row: the new toolbar stands beside the first one instead of
  // starting a row above the property bar.
  EXPECT_EQ(rows["Mine"], rows[QString::fromStdString(own.toolbars.front().name)]);
  EXPECT_GT(rows["Properties"], rows["Mine"]);

  for (const char* name : {"12 tools", "KEYS", "# mine"}) {
    own.toolbars.back().name = name;
    EXPECT_FALSE(frame->setWorkspace(own)) << name;
  }
  // A refused workspace must leave the previous one in force, including the toolbar's name.
  EXPECT_EQ(frame->toolbars().back().name, "Mine");
}

TEST_F(FrameTest, TheUserGivesCommandsOtherKeys) {
  framework::CustomiseKeysPage page(*frame);
  openPage(page, [&] {
    page.SetDlgItemText(dialogs::CustomiseKeys::filter, "new");
    CRowsCtrl& list = *page.GetDlgItem<CRowsCtrl>(dialogs::CustomiseKeys::commands);
    settle();
    // The row has to be scrolled into view first, or its rectangle could lie outside the list and
    // the click would miss it.
    list.EnsureVisible(cmd::newDrawing);
    const PixelRect row = list.GetRowRect(cmd::newDrawing);
    test_input::click(list, {row.left + 40, (row.top + row.bottom) / 2});
    settle();
    page.GetDlgItem(dialogs::CustomiseKeys::pressed)->SetFocus();
    // Only tried, so it stays with its command.
    test_input::key(page, 'Z', {.control = true});
    settle();
    EXPECT_EQ(page.GetDlgItemText(dialogs::CustomiseKeys::taken),
              "Ctrl+Z no longer starts \"Undo\".");
    test_input::key(page, 'S', {.control = true});
    settle();
    EXPECT_EQ(page.GetDlgItemText(dialogs::CustomiseKeys::taken),
              "Ctrl+S no longer starts \"Save\".");
  });
  frame->SetFocus();
  test_input::key(*frame, 'S', {.control = true});
  test_input::key(*frame, 'N', {.control = true});
  settle();
  // Ctrl+S now starts New, and Ctrl+N no longer does, so two key presses give one drawing. Had the
  // old key stayed, this would be 2.
  EXPECT_EQ(frame->made, 1);
  // Ctrl+Z was replaced by Ctrl+S before OK, so Undo must have no changed keys of its own.
  EXPECT_FALSE(frame->workspace().keys.contains(cmd::undo));

  // The next start knows them too.
  frame->DestroyWindow();
  settle();
  open();
  test_input::key(*frame, 'S', {.control = true});
  settle();
  // The count belongs to the new frame and began at 0. No Save() was called, so the keys have to
  // be kept without it.
  EXPECT_EQ(frame->made, 1);
}
