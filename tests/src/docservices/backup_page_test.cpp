#include <fstream>

#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "names/dialogs/BackupPage.h"
#include "windows/controls/CButton.h"
#include "windows/dialogs/CPropertySheet.h"

using enum dialogs::BackupPage::Control;

TEST(BackupPage, TakesOnlyAFolderThatCanHoldCopies) {
  constexpr int number = 9;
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
