#include "module/albums/CExportStatusDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/albums/CConfirmDialog.h"
#include "module/albums/CompactPath.h"
#include "names/dialogs/ExportStatus.h"
#include "names/texts/albums.h"
#include "windows/controls/CProgressCtrl.h"

namespace albums {

using enum dialogs::ExportStatus::Control;

const MessageMap& CExportStatusDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<CExportStatusDialog>(CDialog::GetMessageMap())
                              .message(WM_TIMER, &CExportStatusDialog::refresh);
  return map;
}

bool CExportStatusDialog::OnInitDialog() {
  constexpr int period = 100;
  SetTimer(1, period);
  refresh();
  return CDialog::OnInitDialog();
}

void CExportStatusDialog::refresh() {
  const ExportBatch::Step step = batch_->present();
  constexpr std::size_t longest = 60;
  SetDlgItemText(action, filled(loadString(texts::albumStep),
                                {std::to_string(step.number), std::to_string(batch_->size())}));
  SetDlgItemText(item, CompactPath(step.from.string(), longest));
  SetDlgItemText(output, CompactPath(step.to.string(), longest));
  auto& progress = *GetDlgItem<CProgressCtrl>(bar);
  progress.SetRange(0, int(batch_->size()));
  progress.SetPos(int(step.number));
}

void CExportStatusDialog::OnCancel() {
  const Answer answer = CConfirmDialog::Ask(yes | no, yes, loadString(texts::albumExportTitle),
                                            loadString(texts::albumReallyStop));
  if (answer == yes) stop_();
}

}  // namespace albums
