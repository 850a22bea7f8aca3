#include "module/docview/files/WOpenTemplateDialog.h"

#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"

namespace {

constexpr int newDrawing = 1001;
constexpr int editing = 1002;
constexpr int contents = 1003;

}  // namespace

const MessageMap& WOpenTemplateDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WOpenTemplateDialog>(WTrackingDlg::GetMessageMap())
                              .commands(newDrawing, contents, &WOpenTemplateDialog::OnChoice);
  return map;
}

bool WOpenTemplateDialog::OnInitDialog() {
  SetWindowText(
      filled(loadString("template.open"), {std::filesystem::path(path_).filename().string()}));
  show();
  return WTrackingDlg::OnInitDialog();
}

void WOpenTemplateDialog::OnChoice() {
  if (!isForEditing_) wantsContents_ = IsDlgButtonChecked(contents);
  isForEditing_ = IsDlgButtonChecked(editing);
  show();
}

void WOpenTemplateDialog::show() {
  CheckRadioButton(newDrawing, editing, isForEditing_ ? editing : newDrawing);
  CheckDlgButton(contents, isWithContents());
  enableItem(contents, !isForEditing_);
}
