/*
 * Lets the user choose pages, bleed, marks and colours for a PDF and keeps the answer in `job`.
 * The constructor only fills `job`; OnInitDialog carries it over to the controls and then calls
 * `follow`. From then on the controls lead: each change ends in `follow`, which copies them into
 * `job`, asks the drawing's description for the pages and has the base class show the sheets.
 */
#include "module/printing/PublishDialog.h"

#include "base/Text.h"
#include "document/preferences/WPrefsDoc.h"
#include "names/dialogs/Publish.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::Publish::Control;
// The commands from here up to `curves` are bound as one range of numbers, so a new switch has to
// lie between these two to be followed.
constexpr int firstSwitch = marks;

using Range = PrintSettings::Range;
constexpr std::pair<int, Range> ranges[] = {{all, Range::all},
                                            {current, Range::current},
                                            {selectedOnly, Range::selection},
                                            {some, Range::pages}};

}  // namespace

PublishDialog::PublishDialog(const PrintDescription& described, const std::optional<Choice>& last)
    : SheetPreviewDialog(dialogs::publish, described), job(described.whole) {
  if (last) {
    job.layout = last->layout;
    job.pdf.model = last->model;
    job.pdf.keepsInks = last->keepsInks;
    job.pdf.textAsCurves = last->textAsCurves;
    return;
  }
  job.layout.bleed = toUnit(described.usualBleed());
  job.layout.marks.hasCropMarks = true;
  // Without a press the inks would be guessed, and everybody see other colours.
  if (hasPress()) job.pdf.model = colour::Model::cmyk;
  job.pdf.keepsInks = true;
}

bool PublishDialog::hasPress() const {
  return job.pdf.colours->space().cmyk != nullptr;
}

const MessageMap& PublishDialog::GetMessageMap() const {
  static const auto map =
      MessageMapOf<PublishDialog>(SheetPreviewDialog::GetMessageMap())
          .control(NBN_CHANGE, bleedBox, &PublishDialog::follow)
          .control(EN_CHANGE, numbers, &PublishDialog::OnNumbers)
          .commands(all, some, [](PublishDialog& dialog, UINT) { dialog.follow(); })
          .commands(firstSwitch, curves, [](PublishDialog& dialog, UINT) { dialog.follow(); });
  return map;
}

bool PublishDialog::OnInitDialog() {
  GetDlgItem<WNumbox>(bleedBox)->Initialize(
      description.lengths({0, PrintDescription::largestBleed}), job.layout.bleed);
  // Filling the field sends EN_CHANGE, at which OnNumbers would replace the range kept in `range_`
  // before the buttons have shown it.
  isShowing_ = true;
  SetDlgItemText(numbers, numbers_);
  const bool hasSelection = !description.selection.empty();
  enableItem(selectedOnly, hasSelection);
  if (range_ == Range::selection && !hasSelection) range_ = Range::all;
  for (const auto& [button, range] : ranges) CheckDlgButton(button, range == range_);
  CheckDlgButton(marks, job.layout.marks.hasCropMarks);
  // Without facing pages in the drawing, a layout remembered as facing comes up unticked, and
  // `follow` then sets it to single.
  const bool canFace = job.drawing.preferences().GetFacingPages();
  CheckDlgButton(spreads, canFace && job.layout.arrangement == print::Arrangement::facing);
  CheckDlgButton(cmyk, job.pdf.model == colour::Model::cmyk);
  CheckDlgButton(keepInks, job.pdf.keepsInks);
  CheckDlgButton(curves, job.pdf.textAsCurves);
  enableItem(spreads, canFace);
  isShowing_ = false;
  follow();
  return CDialog::OnInitDialog();
}

void PublishDialog::OnNumbers() {
  if (isShowing_) return;
  // Typing 2-4 moves the choice to `some`; a field that is empty or holds only blanks moves it
  // back to `all`. Buttons that are set from here send no click, hence the call of `follow`.
  CheckRadioButton(all, some, trimmed(GetDlgItemText(numbers)).empty() ? all : some);
  follow();
}

void PublishDialog::follow() {
  job.layout.bleed = toUnit(GetDlgItem<WNumbox>(bleedBox)->GetValue());
  job.layout.marks.hasCropMarks = IsDlgButtonChecked(marks);
  job.layout.arrangement =
      IsDlgButtonChecked(spreads) ? print::Arrangement::facing : print::Arrangement::single;
  job.pdf.model = IsDlgButtonChecked(cmyk) ? colour::Model::cmyk : colour::Model::none;
  job.pdf.keepsInks = IsDlgButtonChecked(keepInks);
  job.pdf.textAsCurves = IsDlgButtonChecked(curves);
  enableItem(keepInks, IsDlgButtonChecked(cmyk));
  showItem(noPress, IsDlgButtonChecked(cmyk) && !hasPress());
  numbers_ = GetDlgItemText(numbers);
  for (const auto& [button, range] : ranges) {
    if (IsDlgButtonChecked(button)) range_ = range;
  }
  PrintSettings settings;
  settings.range = range_;
  settings.pages = numbers_;
  // The settings hold nothing but range and numbers, so only pages, objects and records are taken
  // from the answer; taking all of it would replace the layout and PDF choices made above. After a
  // failure `job` keeps its former pages, but the reason is shown and OK is disabled.
  const Outcome<print::Job> wanted = description.jobFor(settings);
  if (wanted) {
    job.pages = wanted->pages;
    job.objects = wanted->objects;
    job.records = wanted->records;
  }
  const Result shown = showSheets(wanted ? Outcome<print::Job>(job) : wanted.result(), {});
  enableItem(IDOK, shown.ok());
}

void PublishDialog::OnOK() {
  follow();
  CDialog::OnOK();
}
