#include "module/filters/ImportDialogs.h"

#include <set>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docview/files/CodePages.h"
#include "module/docview/files/FilePreview.h"
#include "module/docview/files/FormatTypes.h"
#include "names/dialogs/ImportFile.h"
#include "names/dialogs/ImportPages.h"
#include "names/texts/exchange.h"
#include "print/PageRange.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"

namespace {

using enum dialogs::ImportFile::Control;

using enum dialogs::ImportPages::Control;

}  // namespace

ImportFileDialog::ImportFileDialog(bool isForText)
    : CFileDialog(isForText ? For::opening : For::openingSeveral), isForText_(isForText) {
  title = loadString(isForText ? texts::importText : texts::importTitle);
  types = readableTypes([=](const filters::Format& format) { return !isForText || format.isText; });
  for (const OtherFiles& other : otherFiles()) {
    const auto type = isForText ? std::nullopt : other.type();
    if (!type) continue;
    // Between that of all files that can be read, and that of all files.
    types.insert(types.end() - 1, *type);
    types.front().patterns += ';' + type->patterns;
  }
  options = &page_;
  optionsTemplate = dialogs::importFile;
  button = loadString(texts::importButton);
}

void ImportFileDialog::OnInitDone() {
  page_.CheckDlgButton(keepLayers, chosen.keepsLayers);
  for (const int control : {keepLayers, cropAndResample, linkToFile})
    page_.showItem(control, !isForText_);
  fillCodePages(*page_.GetDlgItem<CComboBox>(codePageList));
}

void ImportFileDialog::OnFileNameChange(const std::string& path) {
  const FilePreview preview = path.empty() ? FilePreview() : FilePreview::of(path);
  page_.GetDlgItem<CStatic>(pictureLabel)->SetBitmap(preview.picture);
  page_.SetDlgItemText(aboutLabel, preview.everything());
}

bool ImportFileDialog::OnFileNameOK(const std::vector<std::string>&) {
  chosen.keepsLayers = page_.IsDlgButtonChecked(keepLayers);
  chosen.cropsAndResamples = page_.IsDlgButtonChecked(cropAndResample);
  chosen.linksPictures = page_.IsDlgButtonChecked(linkToFile);
  chosen.codePage = codePageIn(*page_.GetDlgItem<CComboBox>(codePageList));
  return true;
}

/// What follows a file is what the file shows: one of the two is enough.
void ImportFileDialog::ImportPage::OnChoice(UINT button) {
  if (IsDlgButtonChecked(int(button))) {
    CheckDlgButton(int(button) == linkToFile ? cropAndResample : linkToFile, BST_UNCHECKED);
  }
}

const MessageMap& ImportFileDialog::ImportPage::GetMessageMap() const {
  static const auto map = MessageMapOf<ImportPage>(CDialog::GetMessageMap())
                              .command(linkToFile, &ImportPage::OnChoice)
                              .command(cropAndResample, &ImportPage::OnChoice);
  return map;
}

ImportPagesDialog::ImportPagesDialog(std::string name, int count)
    : CDialog(dialogs::importPages), name_(std::move(name)), count_(count) {}

bool ImportPagesDialog::OnInitDialog() {
  SetDlgItemText(countLabel,
                 filled(loadString(texts::importPageCount), {name_, std::to_string(count_)}));
  SetDlgItemText(numbers, "1-" + std::to_string(count_));
  return CDialog::OnInitDialog();
}

void ImportPagesDialog::OnOK() {
  const auto written = print::pagesIn(GetDlgItemText(numbers), count_);
  if (!written) {
    ShowWarningText(written.reason());
    GetDlgItem(numbers)->SetFocus();
    return;
  }
  std::set<int> seen;
  for (const int page : *written) {
    if (seen.insert(page).second) pages.push_back(page);
  }
  CDialog::OnOK();
}
