// How the program starts and behaves.

#include "base/Strings.h"
#include "framework/Commands.h"
#include "module/app/StartupAction.h"
#include "module/app/WVGApp.h"
#include "module/docview/RenderResolution.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PreferencePage.h"
#include "module/frame/SoundEvents.h"
#include "module/options/Pages.h"
#include "names/commands.h"
#include "names/dialogs/GeneralPage.h"
#include "names/texts/options.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/WindowPositions.h"

namespace {

using enum dialogs::GeneralPage::Control;

// The order here is the order in the list, and OnOK uses the chosen place as an index into this
// table. An entry that can be left out must therefore stand at the end.
constexpr std::pair<StartupAction, TextId> starts[] = {
    {StartupAction::ask, texts::startWithWelcome},
    {StartupAction::newDrawing, texts::startWithNewDrawing},
    {StartupAction::open, texts::startWithOpening},
    {StartupAction::lastDrawing, texts::startWithLastDrawing},
    {StartupAction::fromTemplate, texts::startWithTemplate},
    {StartupAction::tutorial, texts::startWithTutorial},
    {StartupAction::news, texts::startWithNews},
    {StartupAction::nothing, texts::startWithNothing},
    // The last one, for only some know its address.
    {StartupAction::webPage, texts::startWithWebPage},
};
// Only suggestions. Other numbers can be typed, within the limits in typedResolution.
constexpr const char* usualResolutions[] = {"72", "96", "100", "150", "200", "300"};

// Keeps settings of the whole program. PreferencePage handles the plain switches and the undo
// levels, while the start action, the resolution and the window positions are handled here.
// OnKillActive holds the page until the typed resolution can be read, and OnOK stores everything
// and passes it on to the drawings that are open.
class WSMiscellaneousPage : public PreferencePage {
 public:
  WSMiscellaneousPage()
      : PreferencePage(
            dialogs::generalPage,
            {{overprints, &WPrefsApp::GetDispOverprint, &WPrefsApp::SetDispOverprint},
             {sounds, &WPrefsApp::GetEnableSoundEffects, &WPrefsApp::SetEnableSoundEffects}},
            {{undoLevels, &WPrefsApp::GetUndoLevels, &WPrefsApp::SetUndoLevels, {1, 99'999}}}) {}

 protected:
  bool OnInitDialog() override {
    const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    CComboBox& choice = *GetDlgItem<CComboBox>(start);
    for (const auto& [action, name] : starts) {
      // Without its command the web page is not offered. Being last, it shifts no other entry by
      // its absence.
      if (action == StartupAction::webPage &&
          !framework::Commands::all().find(cmd::productWebsite)) {
        continue;
      }
      const int place = choice.AddString(loadString(name));
      // A stored action that is not in the list leaves nothing selected, and OnOK then keeps it as
      // it is.
      if (int(action) == preferences.GetStartUpAppDisplay()) choice.SetCurSel(place);
    }
    CComboBox& resolutions = *GetDlgItem<CComboBox>(resolution);
    for (const char* each : usualResolutions) resolutions.AddString(each);
    resolutions.SetWindowText(std::to_string(preferences.GetRenderResolution()));
    CheckDlgButton(positions, windowPositions::isEnabled());
    return PreferencePage::OnInitDialog();
  }

  bool OnKillActive() override {
    // Returning false keeps the user on this page, with the reason shown, until the text can be
    // read as a resolution.
    const Result typed = typedResolution().result();
    if (!typed) tools::report(typed);
    return typed && PreferencePage::OnKillActive();
  }

  void OnOK() override {
    // Goes first, because the undo levels read below are stored by it.
    PreferencePage::OnOK();
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    const int chosen = GetDlgItem<CComboBox>(start)->GetCurSel();
    if (chosen >= 0) preferences.SetStartUpAppDisplay(int(starts[chosen].first));
    if (const auto typed = typedResolution()) preferences.SetRenderResolution(int(*typed));
    for (CDocument* each : g_pVGApp->documents()) {
      auto& drawing = static_cast<WVGDoc&>(*each);
      // Drawings that are already open have their own undo manager and would otherwise keep the
      // old limit.
      drawing.GetTransactionMgr()->SetNumUndosAllowed(preferences.GetUndoLevels());
      takeRenderResolution(drawing);
    }
    windowPositions::enable(IsDlgButtonChecked(positions));
    // Follows the storing of the sound switch, so that the registration meets the new setting.
    RegisterSoundEvents();
  }

 private:
  Outcome<double> typedResolution() const {
    // A whole number from 60 to 1000. OnKillActive and OnOK both go through here and so agree on
    // what is accepted.
    return units::parse(GetDlgItemText(resolution), Unit::integer, {}, {60, 1000});
  }
};

}  // namespace

options::Page options::makeGeneralPage() {
  return std::make_unique<WSMiscellaneousPage>();
}
