#include "module/printing/PrintDialog.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/PaperTypes.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "names/dialogs/Print.h"
#include "names/texts/print.h"
#include "windows/CWaitCursor.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"

namespace {

using print::Arrangement;
using Fit = print::SheetLayout::Fit;
using Range = PrintSettings::Range;

using enum dialogs::Print::Control;
// In the order of the ranges.
constexpr int firstRange = all;
constexpr int lastRange = some;

constexpr int mostCopies = 999;
constexpr int mostLabelsInLine = 99;
constexpr double largestGap = 100 * unitsPerMillimetre;

/// With the texts of a name and the numbers up to that of the last choice.
template <class Choice>
void fill(CComboBox& list, const std::string& name, Choice last, Choice chosen) {
  for (int i = 0; i <= int(last); ++i) list.AddString(loadString(name + std::to_string(i)));
  list.SetCurSel(int(chosen));
}

bool isSameSize(const print::Paper& paper, std::int32_t width, std::int32_t height) {
  return std::abs(paper.width - width) <= print::paperTolerance &&
         std::abs(paper.height - height) <= print::paperTolerance;
}

}  // namespace

PrintDialog::PrintDialog(const PrintDescription& described, PrintSettings first, For purpose)
    : SheetPreviewDialog(dialogs::print, described),
      settings(std::move(first)),
      purpose_(purpose) {}

const MessageMap& PrintDialog::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<PrintDialog> map(SheetPreviewDialog::GetMessageMap());
    map.control(CBN_SELCHANGE, printerList, &PrintDialog::OnPrinter)
        .control(CBN_SELCHANGE, arrangementList, &PrintDialog::OnArrangement)
        .control(EN_CHANGE, numbers, &PrintDialog::OnNumbers);
    const auto follow = [](PrintDialog& dialog) { (void)dialog.follow(); };
    for (const int list : {paperList, fitList}) map.control(CBN_SELCHANGE, list, follow);
    for (const int box :
         {copiesBox, overlapBox, bleedBox, columnsBox, rowsBox, gapAcrossBox, gapDownBox}) {
      map.control(NBN_CHANGE, box, follow);
    }
    for (const int button : {grey, marks, hasBleed}) map.command(button, follow);
    for (int button = firstRange; button <= lastRange; ++button) map.command(button, follow);
    return map;
  }();
  return map;
}

int PrintDialog::choiceIn(int list) const {
  return std::max(0, GetDlgItem<CComboBox>(list)->GetCurSel());
}

double PrintDialog::numberIn(int box) const {
  return GetDlgItem<WNumbox>(box)->GetValue();
}

void PrintDialog::showPrinters() {
  printers_ = print::printers();
  auto& list = *GetDlgItem<CComboBox>(printerList);
  for (const print::Printer& printer : printers_) list.AddString(printer.description);
  printers_.push_back({});
  list.AddString(loadString(texts::printToFile));
  auto chosen = std::ranges::find_if(printers_, [this](const print::Printer& printer) {
    return printer.name == settings.printer;
  });
  if (chosen == printers_.end())
    chosen = std::ranges::find_if(printers_, &print::Printer::isDefault);
  list.SetCurSel(chosen == printers_.end() ? 0 : int(chosen - printers_.begin()));

  GetDlgItem<WNumbox>(copiesBox)->Initialize({.range = {1, mostCopies}, .unit = Unit::integer},
                                             settings.copies);
  CheckDlgButton(collate, settings.isCollated);
  CheckDlgButton(grey, settings.isGrey);
  fill(*GetDlgItem<CComboBox>(sidesList), "print.sides-", print::Order::Sides::shortEdge,
       settings.sides);
}

void PrintDialog::showLayout() {
  const print::SheetLayout& layout = settings.layout;
  fill(*GetDlgItem<CComboBox>(arrangementList), "print.arrangement-", Arrangement::labels,
       layout.arrangement);
  fill(*GetDlgItem<CComboBox>(fitList), "print.fit-", Fit::cut, layout.fit);
  const NumberFormat gap = paperLength(description.rulers(), {0, largestGap});
  const NumberFormat count{.range = {0, mostLabelsInLine}, .unit = Unit::integer};
  GetDlgItem<WNumbox>(overlapBox)->Initialize(gap, layout.overlap);
  GetDlgItem<WNumbox>(columnsBox)->Initialize(count, layout.labels.columns);
  GetDlgItem<WNumbox>(rowsBox)->Initialize(count, layout.labels.rows);
  GetDlgItem<WNumbox>(gapAcrossBox)->Initialize(gap, layout.labels.gapAcross);
  GetDlgItem<WNumbox>(gapDownBox)->Initialize(gap, layout.labels.gapDown);
  GetDlgItem<WNumbox>(bleedBox)->Initialize(
      paperLength(description.rulers(), {0, PrintDescription::largestBleed}),
      layout.bleed > 0 ? layout.bleed : description.usualBleed());
  CheckDlgButton(hasBleed, layout.bleed > 0);
  CheckDlgButton(marks, layout.hasCropMarks);
}

void PrintDialog::showPapers() {
  auto& list = *GetDlgItem<CComboBox>(paperList);
  list.ResetContent();
  list.AddString(loadString(texts::printPageSize));
  list.SetCurSel(0);
  papers_.assign(1, {});
  for (const document::PaperType& type : document::paperTypes()) {
    const std::int32_t width = type.shortSide(), height = type.longSide();
    const std::optional<print::Paper> paper = abilities_.stock.holding(width, height);
    if (!paper || !isSameSize(*paper, width, height)) continue;
    papers_.push_back({width, height});
    const int line = list.AddString(std::string(type.name));
    if (isSameSize(*paper, settings.layout.paperWidth, settings.layout.paperHeight))
      list.SetCurSel(line);
  }
}

bool PrintDialog::OnInitDialog() {
  const CWaitCursor wait;
  if (purpose_ == For::printing) {
    SetDlgItemText(IDOK, loadString(texts::printPrint));
  } else {
    SetWindowText(loadString(texts::printSetUp));
  }
  showPrinters();
  showLayout();
  const bool hasSelection = !description.selection.empty();
  if (settings.range == Range::selection && !hasSelection) settings.range = Range::all;
  enableItem(selectedOnly, hasSelection);
  // The records belong to this drawing alone.
  const bool isForSeveral = purpose_ == For::printing && description.whole.records.count == 0 &&
                            !description.whole.madePage;
  const bool hasOthers = isForSeveral && g_pVGApp->documents().size() > 1;
  if (settings.range == Range::drawings && !hasOthers) settings.range = Range::all;
  showItem(drawings, isForSeveral);
  enableItem(drawings, hasOthers);
  SetDlgItemText(numbers, settings.pages);
  CheckRadioButton(firstRange, lastRange, firstRange + int(settings.range));
  isShowing_ = false;
  OnPrinter();
  return CDialog::OnInitDialog();
}

void PrintDialog::OnPrinter() {
  const CWaitCursor wait;
  const std::string& name = printers_[std::size_t(choiceIn(printerList))].name;
  // One that is gone says so when it is to print.
  const auto told = name.empty() ? print::Abilities() : print::abilitiesOf(name);
  abilities_ = told ? *told : print::Abilities();
  showPapers();
  (void)follow();
}

void PrintDialog::OnArrangement() {
  const auto arrangement = Arrangement(choiceIn(arrangementList));
  if (arrangement == Arrangement::booklet) {
    GetDlgItem<CComboBox>(sidesList)->SetCurSel(int(print::Order::Sides::shortEdge));
  }
  if (arrangement == Arrangement::labels && choiceIn(paperList) == 0 &&
      settings.layout.labels.width == 0) {
    GetDlgItem<CComboBox>(paperList)->SelectString(units::ofCountry() == Unit::inch ? "Letter"
                                                                                    : "A4");
  }
  (void)follow();
}

void PrintDialog::OnNumbers() {
  if (isShowing_) return;
  CheckRadioButton(firstRange, lastRange, lastRange);
  (void)follow();
}

void PrintDialog::readControls() {
  settings.printer = printers_[std::size_t(choiceIn(printerList))].name;
  settings.copies = int(std::lround(numberIn(copiesBox)));
  settings.isCollated = IsDlgButtonChecked(collate);
  settings.sides = print::Order::Sides(abilities_.printsBothSides ? choiceIn(sidesList) : 0);
  settings.isGrey = IsDlgButtonChecked(grey);
  settings.range = Range(GetCheckedRadioButton(firstRange, lastRange) - firstRange);
  settings.pages = GetDlgItemText(numbers);
  const print::Paper& paper = papers_[std::size_t(choiceIn(paperList))];
  settings.layout = {.arrangement = Arrangement(choiceIn(arrangementList)),
                     .paperWidth = paper.width,
                     .paperHeight = paper.height,
                     .fit = Fit(choiceIn(fitList)),
                     .overlap = toUnit(numberIn(overlapBox)),
                     .bleed = IsDlgButtonChecked(hasBleed) ? toUnit(numberIn(bleedBox)) : 0,
                     .hasCropMarks = IsDlgButtonChecked(marks) != 0,
                     .labels = labelsInBoxes()};
}

LabelSheet PrintDialog::labelsInBoxes() const {
  const LabelSheet described = labelSheetOf(description.whole.drawing.preferences());
  const LabelSheet shown{toUnit(numberIn(columnsBox)), toUnit(numberIn(rowsBox)),
                         toUnit(numberIn(gapAcrossBox)), toUnit(numberIn(gapDownBox))};
  const auto layout = [](const LabelSheet& labels) {
    return std::tie(labels.columns, labels.rows, labels.gapAcross, labels.gapDown);
  };
  return layout(shown) == layout(described) ? described : shown;
}

void PrintDialog::enableControls() {
  const bool hasPrinter = !settings.printer->empty();
  const bool isLabels = settings.layout.arrangement == Arrangement::labels;
  enableItem(copiesBox, hasPrinter);
  enableItem(collate, hasPrinter && settings.copies > 1);
  enableItem(sidesList, abilities_.printsBothSides);
  if (!abilities_.printsBothSides) GetDlgItem<CComboBox>(sidesList)->SetCurSel(0);
  showItem(stoppedLabel, abilities_.isStopped);
  showItem(sizeGroup, !isLabels);
  showItem(labelGroup, isLabels);
  enableItem(overlapBox, settings.layout.fit == Fit::tiled);
  enableItem(bleedBox, IsDlgButtonChecked(hasBleed));
}

Result PrintDialog::follow() {
  if (isShowing_) return {};
  readControls();
  enableControls();
  return showSheets(description.jobFor(settings), abilities_.stock);
}

void PrintDialog::OnOK() {
  if (const Result possible = follow(); !possible) {
    ShowWarningText(possible.reason());
    return;
  }
  CDialog::OnOK();
}
