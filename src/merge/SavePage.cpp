// Whether the data is kept in a file.

#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/files/Exporting.h"
#include "module/merge/DataFiles.h"
#include "module/merge/MergePages.h"
#include "names/dialogs/MergeSave.h"
#include "names/texts/dialogs.h"
#include "windows/Report.h"
#include "windows/controls/CEdit.h"

namespace merge {

namespace {

// Asks whether the records go to a file, and writes them when the wizard is finished. OnSetActive
// fills the controls from the data, refresh keeps them and the Finish button in step with the
// choice, and OnWizardFinish carries the answers back before it saves. ownFile_ remembers the path
// that may be overwritten without a question.
class SavePage : public CPropertyPage {
 public:
  explicit SavePage(CMergeData& data) : CPropertyPage(dialogs::mergeSave), data_(data) {}

 protected:
  using enum dialogs::MergeSave::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<SavePage>(CPropertyPage::GetMessageMap())
                                .command(saves, &SavePage::refresh)
                                .command(browse, &SavePage::OnBrowse)
                                .control(EN_CHANGE, file, &SavePage::refresh);
    return map;
  }

  bool OnSetActive() override {
    CheckDlgButton(saves, data_.savesToFile);
    CheckDlgButton(storesNumbering, data_.storesNumbering);
    SetDlgItemText(file, data_.outputPath);
    if (data_.savesToFile) ownFile_ = data_.outputPath;
    refresh();
    return true;
  }

  bool OnWizardFinish() override {
    data_.savesToFile = IsDlgButtonChecked(saves) != 0;
    data_.storesNumbering = IsDlgButtonChecked(storesNumbering) != 0;
    data_.outputPath = GetDlgItemText(file);
    // The name tells what whoever reads it will take it for.
    const std::vector<CFileDialog::Type> types = dataFileTypes();
    // Without its first sign a pattern such as "*.csv" becomes an ending. The types stand in the
    // order of SaveFormat, which counts from 1, so a match with the third gives SaveFormat(3). A
    // name with no known ending leaves the format as it was.
    for (std::size_t i = 0; i < types.size(); ++i) {
      if (endsWithIgnoringCase(data_.outputPath, types[i].patterns.substr(1)))
        data_.saveFormat = CMergeData::SaveFormat(i + 1);
    }
    // Without a file the wizard ends here, and the records are not marked as saved.
    if (!data_.savesToFile) return true;
    if (!mayBeReplaced()) return false;
    if (!succeeds(save(data_))) return false;
    // Comes after the writing has succeeded; a refusal or failure returns false before it and
    // keeps the wizard open.
    data_.markSaved();
    return true;
  }

 private:
  void refresh() {
    const bool isSaved = IsDlgButtonChecked(saves) != 0;
    for (const int control : {file, browse, storesNumbering}) enableItem(control, isSaved);
    // Finish waits for a name only when a file is wanted.
    const bool isReady = !isSaved || !GetDlgItemText(file).empty();
    GetSheet()->SetWizardButtons(PSWIZB_BACK | (isReady ? PSWIZB_FINISH : PSWIZB_DISABLEDFINISH));
  }

  /// A name that was typed may be that of anything.
  bool mayBeReplaced() const {
    const std::filesystem::path path = data_.outputPath;
    std::error_code none;
    // No is the default button, so a hasty Enter does not replace the file.
    return path == ownFile_ || !std::filesystem::exists(path, none) ||
           AfxMessageBox(filled(loadString(texts::fileReplace), {path.filename().string()}),
                         MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) == IDYES;
  }

  void OnBrowse() {
    CFileDialog dialog(CFileDialog::For::saving);
    dialog.types = dataFileTypes();
    // The reverse of the step in OnWizardFinish: formats count from 1, entries of the list from 0.
    dialog.type = int(data_.saveFormat) - 1;
    if (dialog.DoModal() != IDOK) return;
    ownFile_ = dialog.GetPathName();
    SetDlgItemText(file, ownFile_.string());
    refresh();
  }

  CMergeData& data_;
  /// Written before, or chosen among others.
  std::filesystem::path ownFile_;
};

}  // namespace

std::unique_ptr<CPropertyPage> makeSavePage(CMergeData& data) {
  return std::make_unique<SavePage>(data);
}

}  // namespace merge
