#include "module/frame/AboutDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "windows/controls/CStatic.h"

namespace {

enum Control { icon = 100, version };
constexpr int iconSize = 64;

}  // namespace

bool AboutDialog::OnInitDialog() {
  GetDlgItem<CStatic>(icon)->SetIcon("pelitrex", iconSize);
  SetDlgItemText(version, filled(loadString("about.version"), {PROGRAM_VERSION}));
  return CDialog::OnInitDialog();
}
