// Preferences as the options show and keep them.

#include "framework/Sounds.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "names/dialogs/DefaultsPage.h"
#include "names/dialogs/DrawingGeneralPage.h"
#include "names/dialogs/EditingPage.h"
#include "names/dialogs/GeneralPage.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

namespace {

class Options : public testing::Test {
 protected:
  using Step = std::function<void(CPropertyPage&)>;

  /// Opens a page, changes it and ends the options.
  bool change(int page, const Step& change, int end = IDOK) {
    User user(program.frame());
    user.inDialog([&](CDialog& sheet) {
      change(*dynamic_cast<CPropertySheet&>(sheet).GetActivePage());
      sheet.SendMessage(WM_COMMAND, UINT(end));
    });
    return ShowOptionsSheet(page);
  }
  WPrefsApp& preferences() { return program.app().GetAppPrefs(); }

  RunningProgram program;
};

constexpr int generalPage = 1, editingPage = 3, defaultsPage = 22, drawingPage = 23;

}  // namespace

TEST_F(Options, TakeNumbersAndSwitchesOnlyWithOk) {
  const auto setAngle = [](CPropertyPage& page) {
    page.GetDlgItem<WNumbox>(dialogs::EditingPage::constrainAngle)->SetValue(22.5);
    page.CheckDlgButton(dialogs::EditingPage::centred, false);
  };
  const int before = preferences().GetConstrainAngle();
  EXPECT_FALSE(change(editingPage, setAngle, IDCANCEL));
  EXPECT_EQ(preferences().GetConstrainAngle(), before);
  EXPECT_TRUE(change(editingPage, setAngle));
  EXPECT_EQ(preferences().GetConstrainAngle(), 22'500'000);
  EXPECT_FALSE(preferences().GetAutoCenterInsetra());
}

TEST_F(Options, ChangeHowTheProgramBehavesAtOnce) {
  EXPECT_TRUE(change(generalPage, [](CPropertyPage& page) {
    page.GetDlgItem<CComboBox>(dialogs::GeneralPage::start)->SetCurSel(5);
    page.GetDlgItem<WNumbox>(dialogs::GeneralPage::undoLevels)->SetValue(1);
    page.SetDlgItemText(dialogs::GeneralPage::resolution, "250");
    page.CheckDlgButton(dialogs::GeneralPage::sounds, true);
  }));
  EXPECT_EQ(preferences().GetStartUpAppDisplay(), 6);
  EXPECT_EQ(preferences().GetRenderResolution(), 250);
  EXPECT_FALSE(registeredSoundEvents().empty());
  ASSERT_TRUE(program.command(cmd::landscape));
  ASSERT_TRUE(program.command(cmd::portrait));
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), 1u);
}

TEST_F(Options, KeepTheDrawingsSettingsForNewOnesWhenAsked) {
  const auto fillOpen = [](CPropertyPage& page) {
    page.CheckDlgButton(dialogs::DrawingGeneralPage::fillsOpen, true);
    page.GetDlgItem<CComboBox>(dialogs::DrawingGeneralPage::quality)->SetCurSel(1);
  };
  EXPECT_TRUE(change(drawingPage, fillOpen));
  EXPECT_TRUE(program.document().version().preferences().GetFillOpenCurve());
  EXPECT_EQ(program.view().GetViewPrefs().GetViewQuality(), 1);
  EXPECT_FALSE(program.app().GetDefaultDocPrefs().GetFillOpenCurve());
  EXPECT_TRUE(change(defaultsPage, [](CPropertyPage& page) {
    page.GetDlgItem<CButton>(dialogs::DefaultsPage::keeps)->Click();
  }));
  EXPECT_TRUE(program.app().GetDefaultDocPrefs().GetFillOpenCurve());
}
