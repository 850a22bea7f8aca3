/*
 * Shows the entries in a modal dialog and returns the index of the chosen one. OK is enabled only
 * with a selection, and a double click acts like OK.
 */
#include "module/controls/ListDialog.h"

#include "names/dialogs/ChooseStyle.h"
#include "windows/controls/CListBox.h"
#include "windows/dialogs/CDialog.h"

namespace {

class ListDialog : public CDialog {
 public:
  ListDialog(int templateId, const std::vector<std::string>& entries)
      : CDialog(templateId), entries_(entries) {}

  int chosen = -1;

 protected:
  using enum dialogs::ChooseStyle::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<ListDialog>(CDialog::GetMessageMap())
                                .control(LBN_SELCHANGE, list, &ListDialog::enableButton)
                                .control(LBN_DBLCLK, list, &ListDialog::OnOK);
    return map;
  }

  bool OnInitDialog() override {
    // The index found later is a place in entries only while the list box keeps this order.
    for (const std::string& entry : entries_) GetDlgItem<CListBox>(list)->AddString(entry);
    enableButton();
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    // Read before the dialog closes, as its controls are gone afterwards. Without a selection the
    // dialog stays open.
    chosen = GetDlgItem<CListBox>(list)->GetCurSel();
    if (chosen >= 0) CDialog::OnOK();
  }

 private:
  void enableButton() { enableItem(IDOK, GetDlgItem<CListBox>(list)->GetCurSel() >= 0); }

  // Only a reference: the entries must outlive the dialog, as they do in chooseFromList.
  const std::vector<std::string>& entries_;
};

}  // namespace

int chooseFromList(int templateId, const std::vector<std::string>& entries) {
  ListDialog dialog(templateId, entries);
  return dialog.DoModal() == IDOK ? dialog.chosen : -1;
}
