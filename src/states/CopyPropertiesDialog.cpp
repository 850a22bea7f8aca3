/*
 * Asks which properties to copy and remembers the answer for the next time. The tick boxes and the
 * bits of lastParts are turned into each other by position: the dialog fills its boxes from
 * lastParts, OnOK writes them back, and ShowCopyPropertiesDialog hands the result out.
 */
#include "module/states/CopyPropertiesDialog.h"

#include "document/operations/Properties.h"
#include "names/dialogs/CopyProperties.h"
#include "windows/controls/CButton.h"
#include "windows/dialogs/WTrackingDlg.h"

namespace {

using Part = IDrawCopyStyleData;

/// For as long as the program runs.
int lastParts = Part::pen | Part::outlineColour | Part::fill;

class CopyPropertiesDialog : public WTrackingDlg {
 public:
  explicit CopyPropertiesDialog(bool hasText)
      : WTrackingDlg(dialogs::copyProperties), hasText_(hasText) {}

 protected:
  using enum dialogs::CopyProperties::Control;
  /// The boxes stand in the order of the parts' bits.
  static constexpr int boxes[] = {pen, outlineColour, fill, textAttributes};

  bool OnInitDialog() override {
    for (int i = 0; i < int(std::size(boxes)); ++i) CheckDlgButton(boxes[i], lastParts >> i & 1);
    // Unticked as well as greyed, so that chosen() does not count it for OK.
    if (!hasText_) CheckDlgButton(textAttributes, 0);
    enableItem(textAttributes, hasText_);
    enableItem(IDOK, chosen() != 0);
    return WTrackingDlg::OnInitDialog();
  }

  bool OnCommand(WPARAM wParam, LPARAM lParam) override {
    const bool isDone = WTrackingDlg::OnCommand(wParam, lParam);
    // The base class may have closed the dialog while handling the command; then there are no
    // boxes left to read.
    if (*this && wParam.high() == BN_CLICKED) enableItem(IDOK, chosen() != 0);
    return isDone;
  }

  void OnOK() override {
    // A box that could not be ticked says nothing of what is wanted for texts.
    lastParts = chosen() | (hasText_ ? 0 : lastParts & Part::textAttributes);
    WTrackingDlg::OnOK();
  }

 private:
  // Box i gives bit i: the first and third ticked make 1 | 4 = 5.
  int chosen() const {
    int parts = 0;
    for (int i = 0; i < int(std::size(boxes)); ++i) {
      if (IsDlgButtonChecked(boxes[i])) parts |= 1 << i;
    }
    return parts;
  }

  const bool hasText_;
};

}  // namespace

bool ShowCopyPropertiesDialog(bool hasText, int& parts) {
  if (CopyPropertiesDialog(hasText).DoModal() != IDOK) return false;
  // lastParts may still hold the text bit from an earlier time, so it is masked out where there is
  // no text.
  parts = hasText ? lastParts : lastParts & ~Part::textAttributes;
  return parts != 0;
}
