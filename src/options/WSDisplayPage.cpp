// How drawings appear on the screen.

#include "module/app/WVGApp.h"
#include "module/frame/PreferencePage.h"
#include "module/options/Pages.h"
#include "names/dialogs/DisplayPage.h"

namespace {

using enum dialogs::DisplayPage::Control;

// Binds check boxes and one number box to the program's preferences through getter and setter
// pointers, and leaves loading and storing to PreferencePage. The overrides add what such a table
// cannot express: a second radio button derived from the first when the page opens, and tooltips
// that are switched at once when the page is accepted.
class WSDisplayPage : public PreferencePage {
 public:
  WSDisplayPage()
      : PreferencePage(
            dialogs::displayPage,
            {{autoPan, &WPrefsApp::GetAutoPan, &WPrefsApp::SetAutoPan},
             {manualRefresh, &WPrefsApp::GetManualRefresh, &WPrefsApp::SetManualRefresh},
             {selection, &WPrefsApp::GetSelectionAfterDrawing,
              &WPrefsApp::SetSelectionAfterDrawing},
             {nodes, &WPrefsApp::GetNodeTracking, &WPrefsApp::SetNodeTracking},
             {outlines, &WPrefsApp::GetOutlineSelectedObjects,
              &WPrefsApp::SetOutlineSelectedObjects},
             {smoothBitmaps, &WPrefsApp::GetUseAABitmapsInEnhancedView,
              &WPrefsApp::SetUseAABitmapsInEnhancedView},
             {toolTips, &WPrefsApp::GetShowPopUpHelp, &WPrefsApp::SetShowPopUpHelp},
             {pageBorder, &WPrefsApp::GetShowPageBorderInFullScreenPreview,
              &WPrefsApp::SetShowPageBorderInFullScreenPreview},
             {enhancedPreview, &WPrefsApp::GetUseEnhancedViewForFullScreenPreview,
              &WPrefsApp::SetUseEnhancedViewForFullScreenPreview}},
            {{steps, &WPrefsApp::GetFountainSteps, &WPrefsApp::SetFountainSteps, {2, 256}}}) {}

 protected:
  bool OnInitDialog() override {
    const bool focusToFirst = PreferencePage::OnInitDialog();
    // The normal preview has no preference of its own, so its button is the opposite of the
    // enhanced one. The base class must have set that one before it is read here.
    CheckDlgButton(normalPreview, !IsDlgButtonChecked(enhancedPreview));
    return focusToFirst;
  }

  void OnOK() override {
    PreferencePage::OnOK();
    // Comes after the base class has stored the check boxes, because it reads the preference and
    // not the control.
    EnableToolTips(g_pVGApp->GetAppPrefs().GetShowPopUpHelp());
  }
};

}  // namespace

options::Page options::makeDisplayPage() {
  return std::make_unique<WSDisplayPage>();
}
