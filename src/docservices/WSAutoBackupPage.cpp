// When changed drawings are copied, and where the copies go.

#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"
#include "module/docservices/AutoBackup.h"
#include "module/docservices/ServiceCommands.h"
#include "module/frame/OptionPages.h"
#include "names/dialogs/BackupPage.h"
#include "names/texts/options.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CFileDialog.h"

namespace fs = std::filesystem;

namespace {

using enum dialogs::BackupPage::Control;

constexpr int usualMinutes[] = {5, 10, 20, 30, 60};

/// Copies can be written there then. A folder that is missing is made if the user wants it; false
/// if not.
Outcome<bool> prepareFolder(const fs::path& folder) {
  std::error_code error;
  if (!folder.is_absolute()) return Result::failure(texts::backupFolderIsNoPath);
  if (!exists(folder, error)) {
    const std::string question = filled(loadString(texts::makeBackupFolder), {folder.string()});
    if (AfxMessageBox(question, MB_YESNO | MB_ICONQUESTION) != IDYES) return false;
    create_directories(folder, error);
  }
  if (!error && !is_directory(folder, error)) error = make_error_code(std::errc::not_a_directory);
  if (!error && ::access(folder.c_str(), W_OK | X_OK) != 0) {
    error = {errno, std::generic_category()};
  }
  if (!error) return true;
  return Result::failure(
      filled(loadString(texts::backupFolderIsUnusable), {folder.string(), error.message()}));
}

class WSAutoBackupPage : public CPropertyPage {
 public:
  WSAutoBackupPage() : CPropertyPage(dialogs::backupPage) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSAutoBackupPage>(CPropertyPage::GetMessageMap())
                                .command(on, &WSAutoBackupPage::OnChoice)
                                .command(ownFolder, &WSAutoBackupPage::OnChoice)
                                .command(chosenFolder, &WSAutoBackupPage::OnChoice)
                                .command(browse, &WSAutoBackupPage::OnBrowse);
    return map;
  }

  bool OnInitDialog() override {
    const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    CheckDlgButton(former, preferences.GetMakeBackupOnSave());
    CheckDlgButton(on, preferences.GetAutoBackupOn() && preferences.GetAutoBackupMins() > 0);
    CComboBox& choice = *GetDlgItem<CComboBox>(minutes);
    for (const int each : usualMinutes) choice.AddString(std::to_string(each));
    choice.SetWindowText(std::to_string(std::max(1, preferences.GetAutoBackupMins())));
    const std::string& chosen = preferences.GetAutoBackup();
    SetDlgItemText(folder, chosen);
    CheckRadioButton(ownFolder, chosenFolder, chosen.empty() ? ownFolder : chosenFolder);
    OnChoice();
    return CPropertyPage::OnInitDialog();
  }

  bool OnKillActive() override {
    if (!CPropertyPage::OnKillActive()) return false;
    if (!IsDlgButtonChecked(on)) return true;
    if (const auto typed = typedMinutes(); !typed) {
      tools::report(typed.result());
      return false;
    }
    if (IsDlgButtonChecked(ownFolder)) return true;
    const Outcome<bool> isReady = prepareFolder(GetDlgItemText(folder));
    if (!isReady) tools::report(isReady.result());
    return isReady && *isReady;
  }

  void OnOK() override {
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    preferences.SetMakeBackupOnSave(IsDlgButtonChecked(former));
    const bool isOn = IsDlgButtonChecked(on);
    if (isOn) {
      const bool isChosen = IsDlgButtonChecked(chosenFolder);
      preferences.SetAutoBackup(isChosen ? (fs::path(GetDlgItemText(folder)) / "").string() : "");
    }
    const auto typed = typedMinutes();
    SetAutoBackupTimer(typed ? int(*typed) : preferences.GetAutoBackupMins(), isOn);
    CPropertyPage::OnOK();
  }

 private:
  Outcome<double> typedMinutes() const {
    return units::parse(GetDlgItemText(minutes), Unit::integer, {}, {1, 60});
  }

  void OnChoice() {
    const bool isOn = IsDlgButtonChecked(on);
    for (const int control : {int(minutes), int(ownFolder), int(chosenFolder)}) {
      enableItem(control, isOn);
    }
    for (const int control : {int(folder), int(browse)}) {
      enableItem(control, isOn && IsDlgButtonChecked(chosenFolder));
    }
  }

  void OnBrowse() {
    CFileDialog dialog(CFileDialog::For::choosingFolder, this);
    dialog.title = loadString(texts::chooseBackupFolder);
    dialog.folder = GetDlgItemText(folder);
    if (dialog.DoModal() == IDOK) SetDlgItemText(folder, dialog.GetPathName());
  }
};

}  // namespace

void registerBackupPage() {
  registerOptionPage(
      {.number = 9, .parent = optionsOf::workspace, .caption = texts::backupPage, .make = [] {
         return std::make_unique<WSAutoBackupPage>();
       }});
}
