#include "module/animation/FrameDialogs.h"

#include <cmath>

#include "base/Text.h"
#include "document/operations/TimeLines.h"
#include "effects/blend/KeyFrames.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/DeleteFrames.h"
#include "names/dialogs/InsertFrames.h"
#include "names/dialogs/LabelFrame.h"
#include "tools/base/Creation.h"
#include "windows/controls/WNumbox.h"

namespace ui = dialogs::InsertFrames;

namespace {

constexpr int mostFramesAtOnce = 999;
constexpr int longestLabel = 32;

}  // namespace

bool FrameCountDialog::OnInitDialog() {
  const NumberFormat format{.range = {1, mostFramesAtOnce}, .unit = Unit::integer};
  GetDlgItem<WNumbox>(countBox_)->Initialize(format, 1);
  CheckRadioButton(ui::after, ui::before, ui::after);
  return CDialog::OnInitDialog();
}

void FrameCountDialog::OnOK() {
  const int count = int(std::lround(GetDlgItem<WNumbox>(countBox_)->GetValue()));
  const bool isBefore = IsDlgButtonChecked(ui::before);
  CDialog::OnOK();
  if (GetActiveVGDoc()) tools::report(apply(count, isBefore));
}

WInsertFrameDialog::WInsertFrameDialog() : FrameCountDialog(dialogs::insertFrames, ui::count) {}

Result WInsertFrameDialog::apply(int count, bool isBefore) {
  WVGDoc& document = *GetActiveVGDoc();
  return LogFramesInsert(document, {document.GetActiveFrame(), count, isBefore});
}

WDeleteFrameDialog::WDeleteFrameDialog()
    : FrameCountDialog(dialogs::deleteFrames, dialogs::DeleteFrames::count) {}

bool WDeleteFrameDialog::OnInitDialog() {
  const bool isFocusLeft = FrameCountDialog::OnInitDialog();
  const WVGDoc* const document = GetActiveVGDoc();
  // Behind the last one there is nothing to delete.
  if (document && document->GetActiveFrame() >= document->GetLastFrameUsed())
    CheckRadioButton(ui::after, ui::before, ui::before);
  return isFocusLeft;
}

Result WDeleteFrameDialog::apply(int count, bool isBefore) {
  WVGDoc& document = *GetActiveVGDoc();
  return LogFramesDelete(document, {document.GetActiveFrame(), count, isBefore});
}

WLabelFrameDialog::WLabelFrameDialog() : CDialog(dialogs::labelFrame) {
  if (const WVGDoc* const document = GetActiveVGDoc())
    label_ = noteOf(document->version(), document->GetActiveFrame()).label;
}

void WLabelFrameDialog::DoDataExchange(CDataExchange& dx) {
  DDX_Text(dx, dialogs::LabelFrame::name, label_);
  DDV_MaxChars(dx, dialogs::LabelFrame::name, label_, longestLabel);
}

void WLabelFrameDialog::OnOK() {
  if (!UpdateData()) return;
  CDialog::OnOK();
  WVGDoc* const document = GetActiveVGDoc();
  if (!document) return;
  const int frame = document->GetActiveFrame();
  document::FrameNote note = noteOf(document->version(), frame);
  note.label = trimmed(label_);
  tools::report(LogFrameNote(*document, frame, note));
}
