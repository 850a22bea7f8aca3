/*
 * Asks for a name in a modal dialog, which OK closes only when the caller's check accepts the
 * trimmed text.
 */
#include "module/controls/NameDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/controls/DialogItems.h"
#include "names/dialogs/PaperName.h"
#include "tools/base/Creation.h"

std::string askForName(TextId title, const std::string& now,
                       const std::function<Result(const std::string& name)>& check) {
  std::string name;
  const auto answer = [&](CDialog& dialog, const MSG& message) -> std::optional<LRESULT> {
    if (message.message == WM_INITDIALOG) {
      dialog.SetWindowText(loadString(title));
      dialog.SetDlgItemText(dialogs::PaperName::name, now);
    }
    if (!isPressed(IDOK, message)) return std::nullopt;
    name = trimmed(dialog.GetDlgItemText(dialogs::PaperName::name));
    const Result usable = check(name);
    if (usable) return std::nullopt;
    tools::report(usable);
    // An answer of 0 marks the click as handled, so the dialog stays open and the name can be
    // corrected.
    return 0;
  };
  // After a cancel, name may still hold a refused text, hence the check for IDOK.
  return RunModalDialogBox(nullptr, answer, dialogs::paperName) == IDOK ? name : "";
}
