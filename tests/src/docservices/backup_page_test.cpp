#include <fstream>

#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "names/dialogs/BackupPage.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CPropertySheet.h"

using enum dialogs::BackupPage::Control;

constexpr int number = 9;

TEST(BackupPage, TakesOnlyAFolderThatCanHoldCopies) {
  RunningProgram program;
  const auto file = program.home() / "file", wanted = program.home() / "new" / "copies";
  std::ofstream(file) << "no folder";
  const auto choose = [](const std::filesystem::path& path) {
    return [path](CDialog& sheet) {
      CPropertyPage& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
      page.GetDlgItem<CButton>(chosenFolder)->Click();
      page.SetDlgItemText(folder, path.string());
      sheet.PostMessage(WM_COMMAND, IDOK);
    };
  };
  User user(program.frame());
  user.inDialog(choose(file))
      .answers("can’t be kept", IDOK)
      .inDialog(choose("copies"))
      .answers("whole path", IDOK)
      .inDialog(choose(wanted))
      .answers("Make it?", IDYES);
  ASSERT_TRUE(ShowOptionsSheet(number));
  EXPECT_EQ(program.app().GetAppPrefs().GetAutoBackup(), wanted.string() + "/");
  EXPECT_TRUE(std::filesystem::is_directory(wanted));
}

TEST(BackupPage, TakesTheNearestTimeBetweenCopies) {
  RunningProgram program;
  const WPrefsApp& preferences = program.app().GetAppPrefs();
  struct Case {
    const char* typed;
    int minutes;
    bool isOn;
    const char* shown;
  };
  for (const auto& [typed, wanted, isOn, shown] : {Case{"90", 60, true, "60"},
                                                   {"15", 15, true, "15"},
                                                   {"often", 15, true, "15"},
                                                   {"-5", 0, false, "never"}}) {
    User user(program.frame());
    user.inDialog([&](CDialog& sheet) {
      CPropertyPage& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
      page.SetDlgItemText(minutes, typed);
      page.SendMessage(WM_COMMAND, {minutes, CBN_KILLFOCUS});
      EXPECT_EQ(page.GetDlgItemText(minutes), shown);
      sheet.PostMessage(WM_COMMAND, IDOK);
    });
    ASSERT_TRUE(ShowOptionsSheet(number));
    EXPECT_EQ(preferences.GetAutoBackupMins(), wanted) << typed;
    EXPECT_EQ(preferences.GetAutoBackupOn(), isOn) << typed;
  }
  // Who switches the copies on again gets some.
  User user(program.frame());
  user.inDialog([](CDialog& sheet) {
    dynamic_cast<CPropertySheet&>(sheet).GetActivePage()->GetDlgItem<CButton>(on)->Click();
    sheet.PostMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(ShowOptionsSheet(number));
  EXPECT_EQ(preferences.GetAutoBackupMins(), 20);
  EXPECT_TRUE(preferences.GetAutoBackupOn());
}
