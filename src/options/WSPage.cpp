// What is shown around and on the paper.

#include "module/docview/WVGDoc.h"
#include "module/options/Pages.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/PageMarksPage.h"

namespace {

using enum dialogs::PageMarksPage::Control;

// Shows three marks around the paper as check boxes. The border is part of the page info shared
// with the other pages, while the printable area and the bleed are preferences of the active
// drawing, which must exist.
class WSPage : public WSPageInfoPageBase {
 public:
  WSPage() : WSPageInfoPageBase(dialogs::pageMarksPage) {}

 protected:
  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    const WPrefsDoc& preferences = GetActiveVGDoc()->version().preferences();
    CheckDlgButton(border, GetPageInfo().setup.isBorderVisible);
    CheckDlgButton(printable, preferences.GetPrintBorderVisible());
    CheckDlgButton(bleed, preferences.GetBleedVisible());
    return focusToFirst;
  }

  void OnOK() override {
    // Set before the base class handles OK at the end, so that it finds the new value in the page
    // info.
    GetPageInfo().setup.isBorderVisible = IsDlgButtonChecked(border);
    WPrefsDoc& preferences = *GetActiveVGDoc()->GetDocPrefs();
    preferences.SetPrintBorderVisible(IsDlgButtonChecked(printable));
    preferences.SetBleedVisible(IsDlgButtonChecked(bleed));
    WSPageInfoPageBase::OnOK();
  }
};

}  // namespace

options::Page options::makePageMarksPage() {
  return std::make_unique<WSPage>();
}
