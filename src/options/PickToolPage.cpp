// How objects are selected and moved.

#include "names/dialogs/PickToolPage.h"
#include "module/frame/PreferencePage.h"
#include "module/options/Pages.h"

namespace {

using enum dialogs::PickToolPage::Control;

// Ties each of four check boxes to a getter and a setter of the program's preferences. The box for
// the other constraining key has no entry there.
class PickToolPage : public PreferencePage {
 public:
  PickToolPage()
      : PreferencePage(
            dialogs::pickToolPage,
            {{easyPicking, &WPrefsApp::GetEasyUnfillSelection, &WPrefsApp::SetEasyUnfillSelection},
             {showsObjects, &WPrefsApp::GetShowObjectsWhenMoving,
              &WPrefsApp::SetShowObjectsWhenMoving},
             {crosshairs, &WPrefsApp::GetFullScreenCrossHairs, &WPrefsApp::SetFullScreenCrossHairs},
             {controlConstrains, &WPrefsApp::GetTraditionalTesmavoreKeys,
              &WPrefsApp::SetTraditionalTesmavoreKeys}}) {}

 protected:
  bool OnInitDialog() override {
    const bool focusToFirst = PreferencePage::OnInitDialog();
    // This box shows the opposite of controlConstrains, which is read from the dialog. So the base
    // class has to fill its boxes first.
    CheckDlgButton(shiftConstrains, !IsDlgButtonChecked(controlConstrains));
    return focusToFirst;
  }
};

}  // namespace

options::Page options::makePickToolPage() {
  return std::make_unique<PickToolPage>();
}
