#include "module/states/CopyPropertiesDialog.h"

#include "document/operations/Properties.h"
#include "names/dialogs/CopyProperties.h"
#include "windows/dialogs/CDialog.h"

namespace {

using Part = IDrawCopyStyleData;

/// For as long as the program runs.
int lastParts = Part::pen | Part::outlineColour | Part::fill;

class CopyPropertiesDialog : public CDialog {
 public:
  CopyPropertiesDialog() : CDialog(dialogs::copyProperties) {}

 protected:
  using enum dialogs::CopyProperties::Control;
  /// The boxes stand in the order of the parts' bits.
  static constexpr int boxes[] = {pen, outlineColour, fill, textAttributes};

  bool OnInitDialog() override {
    for (int i = 0; i < int(std::size(boxes)); ++i) CheckDlgButton(boxes[i], lastParts >> i & 1);
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    lastParts = 0;
    for (int i = 0; i < int(std::size(boxes)); ++i) {
      if (IsDlgButtonChecked(boxes[i])) lastParts |= 1 << i;
    }
    CDialog::OnOK();
  }
};

}  // namespace

bool ShowCopyPropertiesDialog(int& parts) {
  if (CopyPropertiesDialog().DoModal() != IDOK) return false;
  parts = lastParts;
  return parts != 0;
}
