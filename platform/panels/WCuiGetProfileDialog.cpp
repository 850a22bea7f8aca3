/*
 * Lets the user pick a colour profile from the catalogue or from a file on disk. The list is
 * filled once at the start, with files_ running parallel to its rows. Both ways out store their
 * path in file_ before the dialog closes with OK.
 */
#include "panels/WCuiGetProfileDialog.h"

#include <algorithm>

#include "base/Strings.h"
#include "names/dialogs/GetProfile.h"
#include "names/texts/panels.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CFileDialog.h"

namespace {

using colour::Device;
using enum dialogs::GetProfile::Control;

}  // namespace

WCuiGetProfileDialog::WCuiGetProfileDialog(WAppColorInfo& colours)
    : CDialog(dialogs::getProfile), colours_(colours) {}

const MessageMap& WCuiGetProfileDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WCuiGetProfileDialog>(CDialog::GetMessageMap())
                              .command(browse, &WCuiGetProfileDialog::OnBrowse);
  return map;
}

bool WCuiGetProfileDialog::OnInitDialog() {
  CComboBox& list = *GetDlgItem<CComboBox>(profiles);
  for (const Device device :
       {Device::drawing, Device::screen, Device::press, Device::printer, Device::scanner}) {
    for (const auto& group : colours_.catalogue().groups(device)) {
      for (const auto& profile : group) {
        // Many serve for several devices.
        if (std::ranges::count(files_, profile.file) > 0) continue;
        files_.push_back(profile.file);
        list.AddString(profile.name);
      }
    }
  }
  list.SetCurSel(files_.empty() ? -1 : 0);
  // Without rows there is no selection to look up, so OK must not be possible; browsing still is.
  enableItem(IDOK, !files_.empty());
  return CDialog::OnInitDialog();
}

void WCuiGetProfileDialog::OnBrowse() {
  CFileDialog dialog(CFileDialog::For::opening);
  dialog.title = loadString(texts::profilesChoose);
  dialog.types = {{loadString(texts::profilesFiles), "*.icc;*.icm"}};
  if (dialog.DoModal() != IDOK) return;
  file_ = dialog.GetPathName();
  // Ends the dialog directly, because OnOK would replace the path with the row chosen in the list.
  EndDialog(IDOK);
}

void WCuiGetProfileDialog::OnOK() {
  // No selection is -1, which becomes a huge index here and makes at() throw.
  file_ = files_.at(std::size_t(GetDlgItem<CComboBox>(profiles)->GetCurSel()));
  CDialog::OnOK();
}
