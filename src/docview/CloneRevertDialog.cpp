#include "module/docview/CloneRevertDialog.h"

#include <algorithm>
#include <array>

#include "module/controls/DialogItems.h"
#include "names/dialogs/CloneRevert.h"

namespace {

/// The boxes stand in the order of the parts.
constexpr int firstBox = dialogs::CloneRevert::fill;
using Parts = std::array<bool, 5>;

void show(CDialog& dialog, const Parts& own, const Parts& chosen) {
  for (int i = 0; i < int(own.size()); ++i) {
    dialog.CheckDlgButton(firstBox + i, chosen[i]);
    dialog.enableItem(firstBox + i, own[i]);
  }
  dialog.enableItem(IDOK, std::ranges::count(own, true) > 0);
}

}  // namespace

std::optional<document::OwnOfClone> ChooseCloneParts(document::OwnOfClone own) {
  // For as long as the program runs.
  static Parts chosen = {true, true, true, true, true};
  const Parts parts = {own.fill, own.outline, own.shape, own.transformation, own.colourMask};
  const auto procedure = [&](CDialog& dialog, const MSG& message) -> std::optional<LRESULT> {
    if (message.message == WM_INITDIALOG) show(dialog, parts, chosen);
    if (isPressed(IDOK, message)) {
      for (int i = 0; i < int(chosen.size()); ++i) {
        chosen[i] = dialog.IsDlgButtonChecked(firstBox + i);
      }
    }
    return {};
  };
  if (RunModalDialogBox(nullptr, procedure, dialogs::cloneRevert) != IDOK) return {};
  return document::OwnOfClone{chosen[0], chosen[1], chosen[2], chosen[3], chosen[4]};
}
