// Snapping, dynamic guides and zooming as the options set them.

#include "application/TrueSize.h"
#include "base/Settings.h"
#include "document/snapping/SnapPreferences.h"
#include "framework/Commands.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "names/dialogs/DynamicGuidesPage.h"
#include "names/dialogs/GridPage.h"
#include "names/dialogs/RulerPage.h"
#include "names/dialogs/ScreenResolution.h"
#include "names/dialogs/SnappingPage.h"
#include "names/dialogs/ZoomPage.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"
#include "windows/native/TestInput.h"

namespace {

// Each test changes an option page through `change`, which queues the answer, runs the command
// that opens the sheet and returns once OK has been handled. Then it reads the result through
// `settings`, or from the preferences directly. googletest builds a new fixture for each test, so
// every test has a program of its own; what is static, such as the keys of commands, outlives it
// and must be reset by hand.
class Options : public testing::Test {
 protected:
  /// Opens a page, changes it and says OK.
  void change(UINT command, const std::function<void(CPropertyPage&)>& change) {
    // The answer has to be registered before the command runs, as the command returns only when
    // the sheet is closed. The lambda may therefore hold the parameter `change` by reference.
    User user(program.frame());
    user.inDialog([&](CDialog& sheet) {
      change(*dynamic_cast<CPropertySheet&>(sheet).GetActivePage());
      sheet.SendMessage(WM_COMMAND, IDOK);
    });
    // A failed assertion here leaves only this helper; the test that called it goes on with its
    // next line.
    ASSERT_TRUE(program.command(command));
  }
  // Computed afresh at each call from both the application's and the document's preferences, so a
  // call made while a sheet is still open sees what Apply has stored.
  document::SnapSettings settings() {
    return document::snapSettings(program.app().GetAppPrefs(), program.document().version());
  }

  RunningProgram program;
};

using testing::ElementsAre;

}  // namespace

// The switch of the grid sits among the kinds, so choosing none or all must move it along with the
// kinds of objects. Index 2, the third entry of the list, stands for a radius of 15.
TEST_F(Options, ChooseWhatThePointerSnapsTo) {
  using namespace dialogs;
  change(cmd::snappingOptions, [](CPropertyPage& page) {
    page.GetDlgItem<CButton>(SnappingPage::selectNone)->Click();
    page.GetDlgItem<CComboBox>(SnappingPage::radius)->SetCurSel(2);
  });
  EXPECT_TRUE(settings().ofObjects.isEmpty());
  EXPECT_EQ(settings().radius, 15);
  EXPECT_FALSE(settings().grid);
  change(cmd::snappingOptions,
         [](CPropertyPage& page) { page.GetDlgItem<CButton>(SnappingPage::selectAll)->Click(); });
  EXPECT_TRUE(settings().ofObjects.has(document::SnapKind::baseline));
  EXPECT_TRUE(settings().grid);
}

TEST_F(Options, OfSnappingLeaveAloneWhatIsSetElsewhere) {
  // With gravity off while the page is open, OK must not store that as an empty choice of kinds.
  program.app().GetAppPrefs().SetGravityOn(false);
  change(cmd::snappingOptions, [&](CPropertyPage&) {
    // As the page of the grid does, which got its OK before.
    program.document().GetDocPrefs()->SetSnapToGrid(true);
  });
  // Gravity is back on for the checks, so that they tell of the kinds chosen and not of the
  // switch.
  program.app().GetAppPrefs().SetGravityOn(true);
  EXPECT_FALSE(settings().ofObjects.isEmpty());
  EXPECT_TRUE(settings().grid);
}

TEST_F(Options, TellTheKeyThatSwitchesDynamicGuides) {
  framework::Commands::changeKeys({{cmd::dynamicGuides, "Alt+Y"}});
  std::string caption;
  change(cmd::dynamicGuideOptions, [&](CPropertyPage& page) {
    caption = page.GetDlgItemText(dialogs::DynamicGuidesPage::guides);
  });
  // Keys are shared by the whole process, so they are put back before the check. The caption was
  // copied out of the page, which is gone by now.
  framework::Commands::changeKeys({});
  EXPECT_TRUE(caption.ends_with("(Alt+Y)")) << caption;
}

TEST_F(Options, MarkRulersAsTheirUnitIsDivided) {
  using namespace dialogs;
  const WPrefsDoc& drawing = *program.document().GetDocPrefs();
  // Types a number of marks, says OK and returns what the document then holds: 5 is kept as 5, but
  // 10 is stored as 0.
  const auto set = [&](double marks) {
    change(cmd::rulerOptions, [=](CPropertyPage& page) {
      page.GetDlgItem<WNumbox>(RulerPage::ticks)->SetValue(marks);
    });
    return drawing.GetMinorTick();
  };
  EXPECT_EQ(set(5), 5);
  EXPECT_EQ(set(10), 0) << "other units are divided in their own way";
}

TEST_F(Options, ShareTheSwitchOfTheGrid) {
  using namespace dialogs;
  constexpr int snappingPage = 5, gridPage = 35;
  constexpr RowId gridRow = 9;
  const auto isTicked = [](CPropertyPage& page) {
    return page.GetDlgItem<CButton>(GridPage::snapToGrid)->GetCheck() != 0;
  };
  // The grid page and the snapping page show one switch. It goes on with Apply here, then off by a
  // click on the other page, and this page must show that before anything is applied again.
  change(cmd::gridOptions, [&](CPropertyPage& grid) {
    CPropertySheet& sheet = *grid.GetSheet();
    const CWnd& apply = *sheet.GetDlgItem(ID_APPLY_NOW);
    grid.GetDlgItem(GridPage::distanceAcross)->SetFocus();
    test_input::type(sheet, "7");
    EXPECT_TRUE(apply.IsWindowEnabled());
    grid.GetDlgItem<CButton>(GridPage::snapToGrid)->Click();
    // A click with the mouse on Apply stores the values but leaves the sheet open, so the settings
    // can be checked from inside the answer.
    test_input::click(*sheet.GetDlgItem(ID_APPLY_NOW), {10, 10});
    EXPECT_TRUE(settings().grid);
    EXPECT_FALSE(apply.IsWindowEnabled());

    ASSERT_TRUE(ShowOptionPage(grid, snappingPage));
    CRowsCtrl& kinds = *sheet.GetActivePage()->GetDlgItem<CRowsCtrl>(SnappingPage::kinds);
    const PixelRect row = kinds.GetRowRect(gridRow);
    // The click lands near the left end of the row, at half its height, where it turns the tick.
    test_input::click(kinds, {row.left + 10, (row.top + row.bottom) / 2});
    EXPECT_TRUE(apply.IsWindowEnabled());
    ASSERT_TRUE(ShowOptionPage(*sheet.GetActivePage(), gridPage));
    EXPECT_FALSE(isTicked(grid));
  });
  EXPECT_FALSE(settings().grid);
}

TEST_F(Options, OfSnappingCanSwitchAllOfIt) {
  using namespace dialogs;
  Settings file(program.app().settingsFile());
  // The file says 0 for snapping to objects, yet after OK that preference must be on, with gravity
  // alone carrying the switch for all snapping.
  file.set("Tarmis", "SnapToObjectSnapping", std::int64_t(0));
  ASSERT_TRUE(file.save());
  change(cmd::snappingOptions, [](CPropertyPage& page) {
    page.GetDlgItem<WNumbox>(SnappingPage::pixels)->SetValue(22);
    page.GetDlgItem<CButton>(SnappingPage::snaps)->Click();
  });
  const WPrefsApp& preferences = program.app().GetAppPrefs();
  EXPECT_FALSE(preferences.GetGravityOn());
  EXPECT_TRUE(preferences.GetSnapToObject());
  EXPECT_EQ(preferences.GetGravityRadius(), 22);
}

TEST_F(Options, ChooseTheAnglesOfDynamicGuides) {
  using namespace dialogs;
  const auto add = [](CPropertyPage& page, double angle) {
    page.GetDlgItem<WNumbox>(DynamicGuidesPage::angle)->SetValue(angle);
    page.GetDlgItem<CButton>(DynamicGuidesPage::add)->Click();
  };
  change(cmd::dynamicGuideOptions, [&](CPropertyPage& page) {
    // Adding leaves the angle chosen, so the button for removing takes 45 away again; it is
    // missing from the full list at the end. The angles added after hiding are shown, and the list
    // comes out in ascending order, not in the order of adding.
    add(page, 45);
    page.GetDlgItem<CButton>(DynamicGuidesPage::removeChosen)->Click();
    page.GetDlgItem<CButton>(DynamicGuidesPage::hideAll)->Click();
    add(page, 22.5);
    add(page, -30);
  });
  EXPECT_THAT(settings().guideAngles, ElementsAre(-30, 22.5));
  // The others are only hidden.
  change(cmd::dynamicGuideOptions, [](CPropertyPage& page) {
    page.GetDlgItem<CButton>(DynamicGuidesPage::showAll)->Click();
  });
  EXPECT_THAT(settings().guideAngles, ElementsAre(-30, 0, 22.5, 90, 135));
}

TEST_F(Options, ACalibratedScreenShowsThingsInTrueSize) {
  using namespace dialogs;
  constexpr int zoomPage = 50;
  User user(program.frame());
  // This first answer only says OK, which must not count as measuring the screen.
  user.inDialog([](CDialog& sheet) { sheet.SendMessage(WM_COMMAND, IDOK); });
  ASSERT_TRUE(ShowOptionsSheet(zoomPage));
  EXPECT_FALSE(measuredResolution()) << "nobody has measured it";
  user.inDialog([](CDialog& sheet) {
        CPropertyPage& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
        page.GetDlgItem<CButton>(ZoomPage::isTrueSize)->Click();
        // Posted and not sent, so that this answer can return before the dialog of the rulers
        // opens and takes the next answer in the queue.
        page.PostMessage(WM_COMMAND, ZoomPage::calibrate);
      })
      .inDialog([](CDialog& rulers) {
        rulers.GetDlgItem<WNumbox>(dialogs::ScreenResolution::across)->SetValue(192);
        rulers.SendMessage(WM_COMMAND, IDOK);
      })
      .inDialog([](CDialog& sheet) { sheet.SendMessage(WM_COMMAND, IDOK); });
  ASSERT_TRUE(ShowOptionsSheet(zoomPage));
  ASSERT_TRUE(program.command(cmd::actualSize));
  // `pixelsInDrawing(1)` is the length in the drawing that one pixel covers, so the quotient is
  // the pixels to an inch. Times the scale of the view it must give the 192 entered above: 96 at a
  // scale of 2, for example.
  const double pixelsOfInch = unitsPerInch / program.view().zoom().pixelsInDrawing(1);
  EXPECT_NEAR(pixelsOfInch * program.view().GetScale(), 192, 1e-6);
}
