// When changed drawings are copied, and where the copies go.

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <system_error>

#include "base/Answering.h"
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

constexpr int usualMinutes[] = {0, 5, 10, 20, 30, 60};
// Used when copying is switched on while the interval is still 0.
constexpr int presetMinutes = 20;

// 0 appears as a word instead of a number, so OnMinutes has to recognise that word again.
std::string textOf(int minutes) {
  return minutes == 0 ? loadString(texts::neverCopied) : std::to_string(minutes);
}

/// Copies can be written there then. A folder that is missing is made if the user wants it; false
/// if not.
Outcome<bool> prepareFolder(const fs::path& folder) {
  std::error_code error;
  // Tested before any access to the disk, as a relative path would depend on the current folder.
  if (!folder.is_absolute()) return Result::failure(texts::backupFolderIsNoPath);
  // A folder that doesn't answer gets its error here, and the later tests are then skipped, so
  // none of them can hang on it.
  if (!isAnswering(folder)) {
    error = make_error_code(std::errc::timed_out);
  } else if (!exists(folder, error)) {
    const std::string question = filled(loadString(texts::makeBackupFolder), {folder.string()});
    if (AfxMessageBox(question, MB_YESNO | MB_ICONQUESTION) != IDYES) return false;
    create_directories(folder, error);
  }
  // An earlier error has to be kept: is_directory would clear it on success. A plain file of that
  // name ends here as well.
  if (!error && !is_directory(folder, error)) error = make_error_code(std::errc::not_a_directory);
  // Making files in a folder needs the right to enter it besides the right to write. errno is read
  // at once, before another call can change it.
  if (!error && ::access(folder.c_str(), W_OK | X_OK) != 0) {
    error = {errno, std::generic_category()};
  }
  if (!error) return true;
  return Result::failure(
      filled(loadString(texts::backupFolderIsUnusable), {folder.string(), error.message()}));
}

// The controls hold what the user has chosen, except for the interval, whose last valid value is
// in minutes_. Preferences are written in OnOK alone, so leaving by another way changes none of
// them.
class WSAutoBackupPage : public CPropertyPage {
 public:
  WSAutoBackupPage() : CPropertyPage(dialogs::backupPage) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSAutoBackupPage>(CPropertyPage::GetMessageMap())
                                .command(on, &WSAutoBackupPage::OnSwitch)
                                .control(CBN_SELENDOK, minutes, &WSAutoBackupPage::OnMinutes)
                                .control(CBN_KILLFOCUS, minutes, &WSAutoBackupPage::OnMinutes)
                                .command(ownFolder, &WSAutoBackupPage::OnChoice)
                                .command(chosenFolder, &WSAutoBackupPage::OnChoice)
                                .command(browse, &WSAutoBackupPage::OnBrowse);
    return map;
  }

  bool OnInitDialog() override {
    const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    CheckDlgButton(former, preferences.GetMakeBackupOnSave());
    // An interval of 0 shows as switched off, even if the preference says on.
    CheckDlgButton(on, preferences.GetAutoBackupOn() && preferences.GetAutoBackupMins() > 0);
    CComboBox& choice = *GetDlgItem<CComboBox>(minutes);
    for (const int each : usualMinutes) choice.AddString(textOf(each));
    minutes_ = preferences.GetAutoBackupMins();
    // Set as text and not by selecting an entry, so a stored interval that isn't in the list, such
    // as 7, is shown too.
    choice.SetWindowText(textOf(minutes_));
    const std::string& chosen = preferences.GetAutoBackup();
    SetDlgItemText(folder, chosen);
    CheckRadioButton(ownFolder, chosenFolder, chosen.empty() ? ownFolder : chosenFolder);
    // Needs the check box and the radio buttons as set above, since it enables the other controls
    // by them.
    OnChoice();
    return CPropertyPage::OnInitDialog();
  }

  bool OnKillActive() override {
    if (!CPropertyPage::OnKillActive()) return false;
    // Takes over what is still in the field. This may clear the switch, so the switch is read
    // again afterwards.
    if (IsDlgButtonChecked(on)) OnMinutes();
    // The folder matters only if copies are made and go to a chosen place.
    if (!IsDlgButtonChecked(on) || IsDlgButtonChecked(ownFolder)) return true;
    const Outcome<bool> isReady = prepareFolder(GetDlgItemText(folder));
    if (!isReady) tools::report(isReady.result());
    // The page stays open after a failure, which has been reported, and also after a no to making
    // the folder, which needs no message.
    return isReady && *isReady;
  }

  void OnOK() override {
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    preferences.SetMakeBackupOnSave(IsDlgButtonChecked(former));
    const bool isOn = IsDlgButtonChecked(on);
    // While switched off, the stored folder is left as it was.
    if (isOn) {
      const bool isChosen = IsDlgButtonChecked(chosenFolder);
      // Appending an empty part makes the path end in a separator: /home/a becomes /home/a/, and
      // /home/a/ stays. An empty string means the own folder, as OnInitDialog reads it.
      preferences.SetAutoBackup(isChosen ? (fs::path(GetDlgItemText(folder)) / "").string() : "");
    }
    SetAutoBackupTimer(minutes_, isOn);
    CPropertyPage::OnOK();
  }

 private:
  /// What was typed becomes the nearest that there is.
  void OnMinutes() {
    const std::string chosen = GetDlgItemText(minutes);
    // Text that is neither a number nor the word for never leaves minutes_ alone, and the field
    // gets the former value back below.
    if (const auto typed = units::parse(chosen, Unit::integer)) {
      // Numbers needn't be in the list: 7 stays 7, 90 becomes 60, and anything below 0 becomes 0.
      minutes_ = int(std::clamp(*typed, 0.0, double(std::ranges::max(usualMinutes))));
    } else if (chosen == textOf(0)) {
      minutes_ = 0;
    }
    SetDlgItemText(minutes, textOf(minutes_));
    // An interval of 0 is the same as switched off, so the switch follows and the other controls
    // are disabled.
    if (minutes_ > 0) return;
    CheckDlgButton(on, false);
    OnChoice();
  }

  void OnSwitch() {
    // Switched on with an interval of 0, nothing would ever be copied, so it becomes 20.
    if (IsDlgButtonChecked(on) && minutes_ == 0) {
      minutes_ = presetMinutes;
      SetDlgItemText(minutes, textOf(minutes_));
    }
    OnChoice();
  }

  void OnChoice() {
    const bool isOn = IsDlgButtonChecked(on);
    for (const int control : {int(minutes), int(ownFolder), int(chosenFolder)}) {
      enableItem(control, isOn);
    }
    // These two need both the switch and the choice of a folder.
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

  /// 0 for never.
  int minutes_ = presetMinutes;
};

}  // namespace

void registerBackupPage() {
  registerOptionPage(
      {.number = 9, .parent = optionsOf::workspace, .caption = texts::backupPage, .make = [] {
         return std::make_unique<WSAutoBackupPage>();
       }});
}
