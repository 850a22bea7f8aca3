#include "module/docview/CloneRevertDialog.h"

#include <algorithm>
#include <array>

#include "names/dialogs/CloneRevert.h"

namespace {

/// The boxes stand in the order of the parts.
using enum dialogs::CloneRevert::Control;
constexpr int firstBox = fill;
using Parts = std::array<bool, 5>;

/// For as long as the program runs.
Parts lastChoice = {true, true, true, true, true};

}  // namespace

bool CloneRevertDialog::OnInitDialog() {
  const Parts own = {own_.fill, own_.outline, own_.shape, own_.transformation, own_.colourMask};
  for (std::size_t i = 0; i < own.size(); ++i) {
    CheckDlgButton(firstBox + int(i), lastChoice[i]);
    enableItem(firstBox + int(i), own[i]);
  }
  enableItem(IDOK, std::ranges::count(own, true) > 0);
  return WTrackingDlg::OnInitDialog();
}

void CloneRevertDialog::OnOK() {
  for (std::size_t i = 0; i < lastChoice.size(); ++i) {
    lastChoice[i] = IsDlgButtonChecked(firstBox + int(i));
  }
  WTrackingDlg::OnOK();
}

document::OwnOfClone CloneRevertDialog::chosen() const {
  return {lastChoice[0], lastChoice[1], lastChoice[2], lastChoice[3], lastChoice[4]};
}
