/*
 * Gathers the statistics of a drawing once, when the dialog opens, and builds the report from them
 * again whenever a section is ticked or unticked. The lines are in rows_, which the list shows as
 * its model; saving and printing take the same lines, so they contain just the sections that are
 * ticked. Which sections are shown is remembered for the next dialog while the program runs.
 */
#include "module/documentinfo/CDocInfoDialog.h"

#include <bitset>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/controls/Busy.h"
#include "module/documentinfo/PrintReport.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/DrawingInformation.h"
#include "names/texts/documentinfo.h"
#include "tools/base/Creation.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/dialogs/CFileDialog.h"

using documentinfo::Section;
using enum dialogs::DrawingInformation::Control;

namespace {

/// As the user has left the dialog the last time.
std::bitset<documentinfo::sections> shownSections = ~std::bitset<documentinfo::sections>();

/// As other programs of the desktop know text of two bytes for each letter.
std::string toUtf16File(const std::string& text) {
  // Low byte first, with the mark U+FEFF at the start: the text A becomes the bytes FF FE 41 00.
  std::string bytes;
  for (const char16_t unit : u'\uFEFF' + toUtf16(text)) {
    bytes += char(unit & 0xFF);
    bytes += char(unit >> 8);
  }
  return bytes;
}

}  // namespace

CDocInfoDialog::CDocInfoDialog(WVGDoc& document)
    : WTrackingDlg(dialogs::drawingInformation), document_(document) {}

const MessageMap& CDocInfoDialog::GetMessageMap() const {
  // The check boxes from showFile to showOutlines share a handler. Their numbers must follow each
  // other in the order of Section, since showFile + i stands for Section(i) throughout.
  static const auto map = MessageMapOf<CDocInfoDialog>(WTrackingDlg::GetMessageMap())
                              .commands(showFile, showOutlines, &CDocInfoDialog::ShowReport)
                              .command(saveButton, &CDocInfoDialog::OnSaveAsText)
                              .command(printButton, &CDocInfoDialog::OnPrint);
  return map;
}

bool CDocInfoDialog::OnInitDialog() {
  const document::Version version = document_.version();
  bool isStopped = false;
  // Cancelling may leave statistics_ incomplete; isStopped remembers it for the end of this
  // method.
  runStoppable(loadString(texts::informationTitle), [&](Progress& progress) {
    statistics_ = documentinfo::collectStatistics(version, progress);
    isStopped = progress.isCancelled();
  });
  SetDlgItemText(title, filled(loadString(texts::informationOf), {document_.GetTitle()}));
  for (int i = 0; i < documentinfo::sections; ++i) CheckDlgButton(showFile + i, shownSections[i]);
  list_ = GetDlgItem<CRowsCtrl>(report);
  list_->SetColumns({{"", 0}, {"", 190}});
  // The model must be there before ShowReport, which fills it.
  list_->SetModel(rows_ = std::make_shared<ReportRows>());
  ShowReport();
  // Posted and not called, so that the dialog closes only after its initialization is through.
  if (isStopped) PostMessage(WM_COMMAND, IDCANCEL);
  return WTrackingDlg::OnInitDialog();
}

void CDocInfoDialog::ShowReport() {
  rows_->lines.clear();
  for (int i = 0; i < documentinfo::sections; ++i) {
    if (!IsDlgButtonChecked(showFile + i)) continue;
    // Moves the lines over, as describe makes new ones for each call.
    std::ranges::move(documentinfo::describe(Section(i), document_, statistics_),
                      std::back_inserter(rows_->lines));
    // An empty line closes each section, the last one too.
    rows_->lines.emplace_back();
  }
  list_->Refresh();
}

void CDocInfoDialog::OnOK() {
  // Only OK remembers the choice; after Cancel the next dialog opens with the former one.
  for (int i = 0; i < documentinfo::sections; ++i) {
    shownSections[i] = IsDlgButtonChecked(showFile + i) != 0;
  }
  WTrackingDlg::OnOK();
}

void CDocInfoDialog::OnSaveAsText() {
  CFileDialog dialog(CFileDialog::For::saving, this);
  dialog.types = {{loadString(texts::informationTextFiles), "*.txt"}};
  if (dialog.DoModal() != IDOK) return;
  // A failure to write is reported, and the dialog stays open.
  tools::report(replaceFile(dialog.GetPathName(), toUtf16File(documentinfo::textOf(rows_->lines))));
}

void CDocInfoDialog::OnPrint() {
  documentinfo::printReport(document_, rows_->lines);
}
