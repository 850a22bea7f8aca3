#include "module/docservices/PasteSpecialDialog.h"

#include <algorithm>

#include "base/Strings.h"
#include "windows/controls/CListBox.h"

namespace {

constexpr int formatList = 100;
constexpr int resultLabel = 101;

const char* resultOf(PasteFormat::Kind kind) {
  using enum PasteFormat::Kind;
  if (kind == files) return "paste.as-files";
  if (kind == picture) return "paste.as-picture";
  return kind == text ? "paste.editable-text" : "29126";
}

}  // namespace

PasteSpecialDialog::PasteSpecialDialog(const std::vector<const PasteFormat*>& formats)
    : CDialog(9200) {
  for (const PasteFormat* format : formats) {
    if (std::ranges::count(formats_, std::string_view(format->name), &PasteFormat::name) == 0) {
      formats_.push_back(format);
    }
  }
}

const MessageMap& PasteSpecialDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<PasteSpecialDialog>(CDialog::GetMessageMap())
                              .control(LBN_SELCHANGE, formatList, &PasteSpecialDialog::OnFormat)
                              .control(LBN_DBLCLK, formatList, &PasteSpecialDialog::OnOK);
  return map;
}

bool PasteSpecialDialog::OnInitDialog() {
  auto& list = *GetDlgItem<CListBox>(formatList);
  for (const PasteFormat* format : formats_) list.AddString(loadString(format->name));
  list.SetCurSel(0);
  OnFormat();
  return CDialog::OnInitDialog();
}

void PasteSpecialDialog::OnFormat() {
  chosen_ = std::max(GetDlgItem<CListBox>(formatList)->GetCurSel(), 0);
  SetDlgItemText(resultLabel, loadString(resultOf(chosen().kind)));
}
