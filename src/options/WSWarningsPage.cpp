// Warnings that the user may have switched off when they came.

#include "module/frame/SwitchRows.h"
#include "module/options/Pages.h"
#include "names/dialogs/WarningsPage.h"
#include "names/texts/options.h"
#include "windows/dialogs/CPropertySheet.h"

namespace {

// Each row ties a text to the getter and setter of one application preference, so the page itself
// knows no single warning. Another one needs just another row here.
constexpr SwitchRows::Switch allWarnings[] = {
    {texts::warnOfCmykBitmaps, &WPrefsApp::GetWarnUserForConvertBitmapToCmyk,
     &WPrefsApp::SetWarnUserForConvertBitmapToCmyk},
    {texts::warnOfLensesOnInks, &WPrefsApp::GetWarnUserForSpotLens,
     &WPrefsApp::SetWarnUserForSpotLens},
    {texts::askForFormatsOfPastedText, &WPrefsApp::GetDispTXTWarning_ImportPaste,
     &WPrefsApp::SetDispTXTWarning_ImportPaste},
    {texts::warnOfLostPages, &WPrefsApp::GetWarnUserForSaveAsMultiPage,
     &WPrefsApp::SetWarnUserForSaveAsMultiPage},
    {texts::warningsUnknownObjects, &WPrefsApp::GetWarnUserForOpenUnknownObject,
     &WPrefsApp::SetWarnUserForOpenUnknownObject},
};

class WSWarningsPage : public CPropertyPage {
 public:
  WSWarningsPage() : CPropertyPage(dialogs::warningsPage) {}

 protected:
  bool OnInitDialog() override {
    // The rows are made here and not in the constructor because GetDlgItem needs the control's
    // window, which exists once the dialog is being initialised.
    rows_ = SwitchRows::show(*GetDlgItem<CRowsCtrl>(dialogs::WarningsPage::warnings),
                             texts::warningsShown, allWarnings);
    return CPropertyPage::OnInitDialog();
  }
  void OnOK() override {
    // Until OnInitDialog has run, rows_ is null, so it has to come first. What the rows hold goes
    // back to the preferences here, before the base class ends the page.
    rows_->store();
    CPropertyPage::OnOK();
  }

 private:
  std::shared_ptr<SwitchRows> rows_;
};

}  // namespace

options::Page options::makeWarningsPage() {
  return std::make_unique<WSWarningsPage>();
}
