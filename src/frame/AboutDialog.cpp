/*
 * Fills in the box with the program's icon and version before the base class finishes setting it
 * up; the version is set into a loaded text.
 */
#include "module/frame/AboutDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"
#include "names/dialogs/About.h"
#include "names/texts/frame.h"
#include "windows/controls/CStatic.h"

namespace {

using enum dialogs::About::Control;
constexpr int iconSize = 64;

}  // namespace

bool AboutDialog::OnInitDialog() {
  GetDlgItem<CStatic>(icon)->SetIcon("pelitrex", iconSize);
  SetDlgItemText(version, filled(loadString(texts::aboutVersion), {g_pVGApp->GetAppVersion()}));
  return CDialog::OnInitDialog();
}
