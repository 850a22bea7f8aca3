#include "module/printing/PublishDialog.h"

#include "document/preferences/WPrefsDoc.h"
#include "names/dialogs/Publish.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::Publish::Control;
constexpr int firstSwitch = marks;

}  // namespace

PublishDialog::PublishDialog(const PrintDescription& described)
    : SheetPreviewDialog(dialogs::publish, described), job(described.whole) {}

const MessageMap& PublishDialog::GetMessageMap() const {
  static const auto map =
      MessageMapOf<PublishDialog>(SheetPreviewDialog::GetMessageMap())
          .control(NBN_CHANGE, bleedBox, &PublishDialog::follow)
          .commands(firstSwitch, curves, [](PublishDialog& dialog, UINT) { dialog.follow(); });
  return map;
}

bool PublishDialog::OnInitDialog() {
  GetDlgItem<WNumbox>(bleedBox)->Initialize(
      {.range = {0, PrintDescription::largestBleed}, .unit = description.unit()},
      description.usualBleed());
  for (const int control : {marks, cmyk, keepInks}) CheckDlgButton(control, true);
  enableItem(spreads, job.drawing.preferences().GetFacingPages());
  follow();
  return CDialog::OnInitDialog();
}

void PublishDialog::follow() {
  job.layout.bleed = toUnit(GetDlgItem<WNumbox>(bleedBox)->GetValue());
  job.layout.hasCropMarks = IsDlgButtonChecked(marks);
  job.layout.arrangement =
      IsDlgButtonChecked(spreads) ? print::Arrangement::facing : print::Arrangement::single;
  job.pdf.model = IsDlgButtonChecked(cmyk) ? colour::Model::cmyk : colour::Model::none;
  job.pdf.keepsInks = IsDlgButtonChecked(keepInks);
  job.pdf.textAsCurves = IsDlgButtonChecked(curves);
  enableItem(keepInks, IsDlgButtonChecked(cmyk));
  (void)showSheets(job, {});
}

void PublishDialog::OnOK() {
  follow();
  CDialog::OnOK();
}
