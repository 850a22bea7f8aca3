#include "module/printing/PublishDialog.h"

#include "application/RulerFormat.h"
#include "base/Text.h"
#include "document/preferences/WPrefsDoc.h"
#include "names/dialogs/Publish.h"
#include "print/PageRange.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::Publish::Control;
constexpr int firstSwitch = marks;

}  // namespace

PublishDialog::PublishDialog(const PrintDescription& described)
    : SheetPreviewDialog(dialogs::publish, described), job(described.whole) {
  job.layout.bleed = toUnit(described.usualBleed());
  job.layout.hasCropMarks = true;
  job.pdf.model = colour::Model::cmyk;
  job.pdf.keepsInks = true;
}

const MessageMap& PublishDialog::GetMessageMap() const {
  static const auto map =
      MessageMapOf<PublishDialog>(SheetPreviewDialog::GetMessageMap())
          .control(NBN_CHANGE, bleedBox, &PublishDialog::follow)
          .control(EN_CHANGE, numbers, &PublishDialog::follow)
          .commands(firstSwitch, curves, [](PublishDialog& dialog, UINT) { dialog.follow(); });
  return map;
}

bool PublishDialog::OnInitDialog() {
  GetDlgItem<WNumbox>(bleedBox)->Initialize(
      paperLength(description.rulers(), {0, PrintDescription::largestBleed}), job.layout.bleed);
  SetDlgItemText(numbers, numbers_);
  CheckDlgButton(marks, job.layout.hasCropMarks);
  CheckDlgButton(spreads, job.layout.arrangement == print::Arrangement::facing);
  CheckDlgButton(cmyk, job.pdf.model == colour::Model::cmyk);
  CheckDlgButton(keepInks, job.pdf.keepsInks);
  CheckDlgButton(curves, job.pdf.textAsCurves);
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
  numbers_ = GetDlgItemText(numbers);
  const std::size_t count = description.whole.pages.size();
  const auto wanted = trimmed(numbers_).empty() ? Outcome<std::vector<int>>(std::vector<int>())
                                                : print::pagesIn(numbers_, int(count));
  job.pages = description.whole.pages;
  if (wanted && !wanted->empty()) {
    job.pages.clear();
    for (const int number : *wanted)
      job.pages.push_back(description.whole.pages[std::size_t(number - 1)]);
  }
  const Result shown = showSheets(wanted ? Outcome<print::Job>(job) : wanted.result(), {});
  enableItem(IDOK, shown.ok());
}

void PublishDialog::OnOK() {
  follow();
  CDialog::OnOK();
}
