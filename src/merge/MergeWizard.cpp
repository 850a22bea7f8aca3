// Leads the user from the question where the data is to the records that are printed.

#include "module/merge/MergeWizard.h"

#include "base/Strings.h"
#include "module/merge/MergePages.h"
#include "names/dialogs/MergeFields.h"
#include "names/dialogs/MergeSource.h"
#include "names/dialogs/MergeStart.h"
#include "names/texts/merge.h"

namespace merge {

namespace {

class StartPage : public CPropertyPage {
 public:
  explicit StartPage(CMergeData& data) : CPropertyPage(dialogs::mergeStart), data_(data) {}

 protected:
  using Source = CMergeData::Source;
  using enum dialogs::MergeStart::Control;

  bool OnSetActive() override {
    const bool isTyped = data_.sourceKind == Source::typed;
    CheckRadioButton(typed, existing, isTyped ? typed : existing);
    GetSheet()->SetWizardButtons(PSWIZB_NEXT);
    return true;
  }

  int OnWizardNext() override {
    const bool wantsTyped = IsDlgButtonChecked(typed) != 0;
    if (wantsTyped != (data_.sourceKind == Source::typed)) {
      data_.Clear();
      data_.sourceKind = wantsTyped ? Source::typed : Source::file;
    }
    return wantsTyped ? dialogs::mergeFields : dialogs::mergeSource;
  }

 private:
  CMergeData& data_;
};

}  // namespace

std::unique_ptr<CPropertyPage> makeStartPage(CMergeData& data) {
  return std::make_unique<StartPage>(data);
}

std::vector<CFileDialog::Type> dataFileTypes() {
  return {{loadString(texts::mergeFile1), "*.txt"},
          {loadString(texts::mergeFile2), "*.csv"},
          {loadString(texts::mergeFile3), "*.rtf"}};
}

bool RunPrintMergeWizard(CMergeData& data, FirstPage first) {
  CMergeData edited = data;
  WPropertySheet wizard(texts::mergeTitle, nullptr, int(first));
  wizard.SetWizardMode();
  const std::unique_ptr<CPropertyPage> pages[] = {makeStartPage(edited), makeSourcePage(edited),
                                                  makeFieldPage(edited), makeRecordPage(edited),
                                                  makeSavePage(edited)};
  for (const auto& page : pages) wizard.AddPage(*page);
  if (wizard.DoModal() != ID_WIZFINISH) return false;
  data = std::move(edited);
  return true;
}

}  // namespace merge
