// Which settings of the active drawing new ones are to begin with.

#include "module/frame/PreferencePage.h"
#include "module/options/Pages.h"
#include "names/dialogs/DefaultsPage.h"

namespace {

using enum dialogs::DefaultsPage::Control;

// The check boxes that depend on keeps. That one must stay out of the list: OnKeep would disable
// it as soon as it is cleared, and the user could not set it again. A new group belongs both here
// and in the constructor's list.
constexpr int groups[] = {window, pages, rulers, guides, styles, saving, web};

class CSettingsDialog : public PreferencePage {
 public:
  CSettingsDialog()
      : PreferencePage(
            dialogs::defaultsPage,
            {{keeps, &WPrefsApp::GetSaveDocSettings, &WPrefsApp::SetSaveDocSettings},
             {window, &WPrefsApp::GetSaveWindowSettings, &WPrefsApp::SetSaveWindowSettings},
             {pages, &WPrefsApp::GetSavePageSettings, &WPrefsApp::SetSavePageSettings},
             {rulers, &WPrefsApp::GetSaveGridAndRulerSettings,
              &WPrefsApp::SetSaveGridAndRulerSettings},
             {guides, &WPrefsApp::GetSaveGuidelineSettings, &WPrefsApp::SetSaveGuidelineSettings},
             {styles, &WPrefsApp::GetSaveStyleSettings, &WPrefsApp::SetSaveStyleSettings},
             {saving, &WPrefsApp::GetSaveFileSavingSettings, &WPrefsApp::SetSaveFileSavingSettings},
             {web, &WPrefsApp::GetSaveInternetSettings, &WPrefsApp::SetSaveInternetSettings}}) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    // Built at the first call and shared by later ones. It starts from the base class's map, so
    // the messages handled there still arrive.
    static const auto map = MessageMapOf<CSettingsDialog>(PreferencePage::GetMessageMap())
                                .command(keeps, &CSettingsDialog::OnKeep);
    return map;
  }
  bool OnInitDialog() override {
    const bool focusToFirst = PreferencePage::OnInitDialog();
    showItem(web, options::canPublish());
    // A click hasn't happened yet when the page opens, so the handler is called by hand to bring
    // the groups in line with keeps. It reads that check box, so it has to come after the base
    // class's OnInitDialog.
    OnKeep();
    return focusToFirst;
  }

 private:
  // Only enables or disables the groups. Their check marks stay as they are, so they show again
  // unchanged when keeps is set once more.
  void OnKeep() {
    for (const int group : groups) enableItem(group, IsDlgButtonChecked(keeps));
  }
};

}  // namespace

options::Page options::makeDefaultsPage() {
  return std::make_unique<CSettingsDialog>();
}
