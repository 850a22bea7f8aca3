/*
 * Prints by way of a temporary PDF file. printReport turns report lines into a CTextPrint,
 * printText adds the page label and wraps its writing in a function, and printSheets asks for
 * printer, copies and paper, then has send make the file and pass it to the printer. Whatever
 * fails on the way comes back as a Result and is reported in printSheets.
 */
#include "module/documentinfo/PrintReport.h"

#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/PaperTypes.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/PrintInformation.h"
#include "names/texts/documentinfo.h"
#include "print/Printers.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

namespace documentinfo {

namespace {

// Expects at least one printer. `order` and `paper` are filled in OnOK, so they mean something
// only after DoModal has returned IDOK.
class PrinterDialog : public CDialog {
 public:
  explicit PrinterDialog(std::vector<print::Printer> all)
      : CDialog(dialogs::printInformation), all_(std::move(all)) {}

  print::Order order;
  /// None for the one that the printer takes usually.
  std::optional<document::PaperType> paper;

 protected:
  using enum dialogs::PrintInformation::Control;

  bool OnInitDialog() override {
    CComboBox& list = *GetDlgItem<CComboBox>(printers);
    for (const print::Printer& each : all_) list.AddString(each.description);
    const auto usual = std::ranges::find_if(all_, &print::Printer::isDefault);
    // Without a default printer the first is selected, so there is always a selection for OnOK.
    list.SetCurSel(usual == all_.end() ? 0 : int(usual - all_.begin()));
    WNumbox& box = *GetDlgItem<WNumbox>(copies);
    box.SetFormat({.range = {1, 999}, .unit = Unit::integer});
    box.SetValue(1);
    CComboBox& sizes = *GetDlgItem<CComboBox>(papers);
    // This entry comes before the paper types and shifts them by one: entry 3 is paperTypes()[2].
    sizes.AddString(loadString(texts::informationUsualPaper));
    for (const document::PaperType& each : document::paperTypes()) sizes.AddString(each.name);
    sizes.SetCurSel(0);
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    // The list was filled in the order of all_, so its index fits both.
    order.printer = all_[std::size_t(GetDlgItem<CComboBox>(printers)->GetCurSel())].name;
    order.copies = int(std::lround(GetDlgItem<WNumbox>(copies)->GetValue()));
    const int chosen = GetDlgItem<CComboBox>(papers)->GetCurSel();
    // Entry 0 leaves `paper` empty, which send takes as the printer's usual paper.
    if (chosen > 0) paper = document::paperTypes()[std::size_t(chosen) - 1];
    CDialog::OnOK();
  }

 private:
  std::vector<print::Printer> all_;
};

using Write = std::function<bool(const std::filesystem::path&, const print::Paper&)>;

// Checks printer and paper before it writes anything, so the early returns leave no file behind.
Result send(const Write& write, const print::Order& order,
            const std::optional<document::PaperType>& wanted, Progress& progress) {
  const Outcome<print::Abilities> abilities = print::abilitiesOf(order.printer);
  if (!abilities) return abilities.result();
  const std::filesystem::path file = folders::temporary() / "drawing-information.pdf";
  const print::Stock& stock = abilities->stock;
  // Empty if the printer doesn't hold the wanted paper, or has no usual one.
  const auto held = wanted ? stock.holding(wanted->shortSide(), wanted->longSide()) : stock.usual;
  if (!held) return Result::failure(texts::informationNoPaper);
  const print::Paper& paper = *held;
  // Nothing goes to the printer if the file couldn't be written.
  const Result sent = write(file, paper) ? print::send({{file, paper}}, order, progress)
                                         : Result::failure(texts::informationNotPrinted);
  std::error_code none;
  // Removed whether or not printing worked. An error here is dropped, since the result of sending
  // is what counts.
  std::filesystem::remove(file, none);
  return sent;
}

}  // namespace

void printSheets(const Write& write, const std::string& job) {
  std::vector<print::Printer> printers = print::printers();
  // The dialog would have nothing to select, so this is reported instead.
  if (printers.empty()) {
    return tools::report(Result::failure(texts::informationNoPrinter));
  }
  PrinterDialog dialog(std::move(printers));
  if (dialog.DoModal() != IDOK) return;
  // The dialog doesn't know the job's name; it has to be in the order before sending.
  dialog.order.title = job;
  tools::report(answerStoppable<Result>(
      loadString(texts::informationPrinting),
      [&](Progress& progress) { return send(write, dialog.order, dialog.paper, progress); }));
}

// Takes the text by value, as it sets the page label in its own copy.
void printText(CTextPrint text, const std::string& job) {
  text.pageNumber = loadString(texts::informationPage);
  // The text is held by reference, which works because it lives until printSheets returns. A
  // result of 0 from writing counts as a failure.
  printSheets(
      [&](const auto& file, const print::Paper& paper) { return text.write(file, paper) > 0; },
      job);
}

void printReport(const WVGDoc& document, const Lines& lines) {
  CTextPrint text{.title = filled(loadString(texts::informationOf), {document.GetTitle()})};
  for (const Line& line : lines) {
    // A tab parts name and value, as in textOf. Lines without a value, such as headings and the
    // empty ones between sections, get no tab.
    text.lines.push_back(
        {line.value.empty() ? line.name : line.name + '\t' + line.value, line.isHeading});
  }
  printText(std::move(text), filled(loadString(texts::informationJob), {g_pVGApp->GetAppName()}));
}

}  // namespace documentinfo
