#include "module/dialogs/PrintDialog.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "document/PaperTypes.h"
#include "print/PageRange.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"

namespace {

constexpr int printerList = 100;
constexpr int copiesBox = 101;
constexpr int collate = 102;
constexpr int firstRange = 110;
constexpr int selection = 112;
constexpr int lastRange = 113;
constexpr int numbers = 114;
constexpr int paperList = 120;
constexpr int firstFit = 121;
constexpr int lastFit = 123;
constexpr int bleedBox = 124;
constexpr int marks = 125;

}  // namespace

const MessageMap& PrintDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<PrintDialog>(CDialog::GetMessageMap())
                              .control(CBN_SELENDOK, paperList, &PrintDialog::OnPaper)
                              .control(EN_CHANGE, numbers, [](PrintDialog& dialog) {
                                dialog.CheckRadioButton(firstRange, lastRange, lastRange);
                              });
  return map;
}

void PrintDialog::showPrinters() {
  printers_ = print::printers();
  auto& list = *GetDlgItem<CComboBox>(printerList);
  int chosen = int(printers_.size());
  for (std::size_t i = 0; i < printers_.size(); ++i) {
    const print::Printer& printer = printers_[i];
    list.AddString(printer.description);
    const bool isMeant = settings.printer.empty() ? printer.isDefault
                                                  : printer.name == settings.printer;
    if (isMeant) chosen = int(i);
  }
  list.AddString(loadString("print.to-file"));
  list.SetCurSel(chosen);
}

void PrintDialog::showPapers() {
  auto& list = *GetDlgItem<CComboBox>(paperList);
  list.AddString(loadString("print.page-size"));
  int chosen = 0;
  for (const document::PaperType& paper : document::paperTypes()) {
    if (paper.width == settings.layout.paperWidth) chosen = list.GetCount();
    list.AddString(std::string(paper.name));
  }
  list.SetCurSel(chosen);
  OnPaper();
}

void PrintDialog::OnPaper() {
  const bool hasPaper = GetDlgItem<CComboBox>(paperList)->GetCurSel() > 0;
  for (int control = firstFit; control <= lastFit; ++control) enableItem(control, hasPaper);
}

bool PrintDialog::OnInitDialog() {
  showPrinters();
  showPapers();
  GetDlgItem<WNumbox>(copiesBox)->Initialize({.range = {1, 999}, .unit = Unit::integer},
                                             settings.copies);
  CheckDlgButton(collate, settings.isCollated);
  enableItem(selection, hasSelection_);
  const bool isGone = settings.range == PrintSettings::Range::selection && !hasSelection_;
  SetDlgItemText(numbers, settings.pages);
  CheckRadioButton(firstRange, lastRange, isGone ? firstRange : firstRange + int(settings.range));
  CheckRadioButton(firstFit, lastFit, firstFit + int(settings.layout.fit));
  GetDlgItem<WNumbox>(bleedBox)->Initialize(
      {.range = {0, 50 * unitsPerMillimetre}, .unit = units::ofCountry()}, settings.layout.bleed);
  CheckDlgButton(marks, settings.layout.hasCropMarks);
  return CDialog::OnInitDialog();
}

void PrintDialog::OnOK() {
  settings.range = PrintSettings::Range(GetCheckedRadioButton(firstRange, lastRange) - firstRange);
  settings.pages = GetDlgItemText(numbers);
  if (settings.range == PrintSettings::Range::pages) {
    if (const auto pages = print::pagesIn(settings.pages, pageCount_); !pages) {
      AfxMessageBox(pages.reason(), MB_OK | MB_ICONEXCLAMATION);
      GetDlgItem(numbers)->SetFocus();
      return;
    }
  }
  const int printer = GetDlgItem<CComboBox>(printerList)->GetCurSel();
  settings.printer = printer >= 0 && printer < int(printers_.size()) ? printers_[printer].name : "";
  settings.copies = int(std::lround(GetDlgItem<WNumbox>(copiesBox)->GetValue()));
  settings.isCollated = IsDlgButtonChecked(collate);
  print::SheetLayout& layout = settings.layout;
  const int paper = GetDlgItem<CComboBox>(paperList)->GetCurSel();
  layout.paperWidth = paper > 0 ? document::paperTypes()[paper - 1].width : 0;
  layout.paperHeight = paper > 0 ? document::paperTypes()[paper - 1].height : 0;
  layout.fit = print::SheetLayout::Fit(GetCheckedRadioButton(firstFit, lastFit) - firstFit);
  layout.bleed = toUnit(GetDlgItem<WNumbox>(bleedBox)->GetValue());
  layout.hasCropMarks = IsDlgButtonChecked(marks);
  CDialog::OnOK();
}
