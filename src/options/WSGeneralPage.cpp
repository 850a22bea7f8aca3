// How the active drawing is painted.

#include "framework/Commands.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/options/Pages.h"
#include "names/commands.h"
#include "names/dialogs/DrawingGeneralPage.h"
#include "windows/controls/CComboBox.h"

namespace {

using enum dialogs::DrawingGeneralPage::Control;

// Shows and stores how the active drawing is painted. Two check boxes are read from the drawing's
// preferences and written back to them, while the quality belongs to the view and is changed by
// sending it a command. An active view must exist both when the page opens and when it is
// accepted.
class WSGeneralPage : public CPropertyPage {
 public:
  WSGeneralPage() : CPropertyPage(dialogs::drawingGeneralPage) {}

 protected:
  bool OnInitDialog() override {
    WVGView& view = *GetActiveVGView();
    const WPrefsDoc& preferences = view.GetDocument()->version().preferences();
    CheckDlgButton(fillsOpen, preferences.GetFillOpenCurve());
    CheckDlgButton(inflates, preferences.GetAutoInflateBitmapsForEffects());
    CComboBox& qualities = *GetDlgItem<CComboBox>(quality);
    // The entries are added in the order of the command numbers, so the place in the list is the
    // command less firstQuality. Both SetCurSel here and OnOK count on that.
    for (UINT command = cmd::firstQuality; command <= cmd::lastQuality; ++command) {
      qualities.AddString(framework::Commands::all().find(command)->caption);
    }
    qualities.SetCurSel(view.GetViewPrefs().GetViewQuality());
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    WVGView& view = *GetActiveVGView();
    WPrefsDoc& preferences = *view.GetDocument()->GetDocPrefs();
    preferences.SetFillOpenCurve(IsDlgButtonChecked(fillsOpen));
    preferences.SetAutoInflateBitmapsForEffects(IsDlgButtonChecked(inflates));
    const int chosen = GetDlgItem<CComboBox>(quality)->GetCurSel();
    // The third entry has index 2 and sends firstQuality + 2.
    view.SendMessage(WM_COMMAND, cmd::firstQuality + UINT(chosen));
    CPropertyPage::OnOK();
  }
};

}  // namespace

options::Page options::makeDrawingPage() {
  return std::make_unique<WSGeneralPage>();
}
