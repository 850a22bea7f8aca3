#include "module/writing/TextLanguageDialog.h"

#include "base/Country.h"
#include "names/dialogs/TextLanguage.h"
#include "spelling/DictionaryFiles.h"
#include "spelling/Languages.h"
#include "windows/controls/CListBox.h"

using enum dialogs::TextLanguage::Control;

TextLanguageDialog::TextLanguageDialog(std::string now)
    : WTrackingDlg(dialogs::textLanguage),
      language(std::move(now)),
      all_(spelling::languagesOfTexts()) {
  // A drawing may come from somewhere with a language of its own.
  if (!language.empty() && std::ranges::count(all_, language) == 0)
    all_.insert(all_.begin(), language);
}

const MessageMap& TextLanguageDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<TextLanguageDialog>(WTrackingDlg::GetMessageMap())
                              .control(LBN_DBLCLK, languages, &TextLanguageDialog::OnOK);
  return map;
}

bool TextLanguageDialog::OnInitDialog() {
  CListBox& list = *GetDlgItem<CListBox>(languages);
  const std::vector<std::string> checked = spelling::languages();
  for (const std::string& each : all_) {
    const int place = list.AddString(nameOfDialect(each));
    if (std::ranges::count(checked, each) > 0) list.SetItemIcon(place, "dialog-ok-apply");
    if (each == language) list.SetCurSel(place);
  }
  WTrackingDlg::OnInitDialog();
  list.SetFocus();
  return false;
}

void TextLanguageDialog::OnOK() {
  const int chosen = GetDlgItem<CListBox>(languages)->GetCurSel();
  if (chosen >= 0) language = all_[std::size_t(chosen)];
  WTrackingDlg::OnOK();
}
