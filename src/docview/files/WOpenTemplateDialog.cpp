#include "module/docview/files/WOpenTemplateDialog.h"

#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/dialogs/OpenTemplate.h"
#include "names/texts/saving.h"

namespace {

using enum dialogs::OpenTemplate::Control;

}  // namespace

const MessageMap& WOpenTemplateDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WOpenTemplateDialog>(WTrackingDlg::GetMessageMap())
                              .commands(newDrawing, contents, &WOpenTemplateDialog::OnChoice);
  return map;
}

bool WOpenTemplateDialog::OnInitDialog() {
  SetWindowText(
      filled(loadString(texts::templateOpen), {std::filesystem::path(path_).filename().string()}));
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
