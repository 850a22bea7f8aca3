#include "module/dialogs/LayerDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/LayerData.h"
#include "document/PageTree.h"

namespace {

constexpr int printable = 1000;
constexpr int master = 1001;
constexpr int visible = 1002;
constexpr int editable = 1003;
constexpr int nameBox = 1004;
constexpr int overridesColours = 1006;

}  // namespace

LayerPropertiesDialog::LayerPropertiesDialog(const document::Node& layer)
    : CDialog(280),
      name_(layer.name()),
      flags_(layer.flags),
      isOrdinary_(document::isOrdinaryLayer(layer)),
      overridesColours_(layer.details->layer->overridesColours) {}

bool LayerPropertiesDialog::OnInitDialog() {
  SetDlgItemText(nameBox, name_);
  CheckDlgButton(visible, flags_.visible);
  CheckDlgButton(printable, flags_.printable);
  CheckDlgButton(editable, !flags_.locked);
  CheckDlgButton(master, flags_.master);
  CheckDlgButton(overridesColours, overridesColours_);
  enableItem(nameBox, isOrdinary_);
  enableItem(master, isOrdinary_);
  return CDialog::OnInitDialog();
}

void LayerPropertiesDialog::OnOK() {
  const auto take = [this](int control, bool before, std::optional<bool>& change) {
    const bool now = IsDlgButtonChecked(control);
    if (now != before) change = now;
  };
  const std::string name(trimmed(GetDlgItemText(nameBox)));
  if (name.empty()) {
    AfxMessageBox(loadString("layer.no-name"), MB_OK | MB_ICONEXCLAMATION);
    return;
  }
  if (name != name_) changes.name = name;
  take(visible, flags_.visible, changes.isVisible);
  take(printable, flags_.printable, changes.isPrintable);
  take(editable, !flags_.locked, changes.isEditable);
  take(master, flags_.master, changes.isMaster);
  take(overridesColours, overridesColours_, changes.overridesColour);
  CDialog::OnOK();
}
