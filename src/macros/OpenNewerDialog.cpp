#include "module/macros/OpenNewerDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "com/Turn.h"
#include "module/app/IAppHost.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/NewerMacros.h"
#include "names/texts/macros.h"
#include "windows/dialogs/WTrackingDlg.h"

namespace {

class NewerDialog : public WTrackingDlg {
 public:
  NewerDialog(TextId text, const std::string& name)
      : WTrackingDlg(dialogs::newerMacros),
        text_(filled(loadString(text), {g_pVGApp->GetAppName(), name})) {}

  bool asksAgain = true;

 protected:
  using enum dialogs::NewerMacros::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map =
        MessageMapOf<NewerDialog>(WTrackingDlg::GetMessageMap())
            .command(leaveOut, [](NewerDialog& dialog) { dialog.end(NewerMacros::discard); });
    return map;
  }
  bool OnInitDialog() override {
    SetDlgItemText(message, text_);
    return WTrackingDlg::OnInitDialog();
  }
  void OnOK() override { end(NewerMacros::load); }
  void OnCancel() override { end(NewerMacros::keep); }

 private:
  void end(NewerMacros choice) {
    asksAgain = !IsDlgButtonChecked(never);
    EndDialog(int(choice));
  }
  std::string text_;
};

/// The user wants no such file any more, as long as the program runs.
bool refusesAll = false;

bool canBeAsked() {
  return !com::MacrosTurn::now() && g_pVGApp->host().hasUser();
}

}  // namespace

NewerMacros askAboutNewerMacros(const WVGDoc& document) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  if (preferences.GetWarnUserForOpeningKVT()) {
    // What he has wanted for another drawing could cost this one its macros.
    if (!canBeAsked()) return NewerMacros::keep;
    NewerDialog dialog(texts::macrosNewerInDrawing, document.GetTitle());
    preferences.SetMethodToOpenKVT(dialog.DoModal());
    preferences.SetWarnUserForOpeningKVT(dialog.asksAgain);
  }
  return NewerMacros(preferences.GetMethodToOpenKVT());
}

bool mayOpenNewerMacros(const std::filesystem::path& file) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  if (preferences.GetWarnUserForOpeningGMP() && !refusesAll) {
    if (!canBeAsked()) return false;
    NewerDialog dialog(texts::macrosNewerInFile, file.string());
    preferences.SetMethodToOpenGMP(dialog.DoModal());
    preferences.SetWarnUserForOpeningGMP(dialog.asksAgain);
  }
  const auto method = NewerMacros(preferences.GetMethodToOpenGMP());
  refusesAll |= method == NewerMacros::discard;
  return method == NewerMacros::load;
}
