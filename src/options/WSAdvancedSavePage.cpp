// How the active drawing is packed in its file.

#include "module/docview/WVGDoc.h"
#include "module/options/Pages.h"
#include "names/dialogs/SavingPage.h"

namespace {

using enum dialogs::SavingPage::Control;

class WSAdvancedSavePage : public CPropertyPage {
 public:
  WSAdvancedSavePage() : CPropertyPage(dialogs::savingPage) {}

 protected:
  bool OnInitDialog() override {
    const WPrefsDoc& preferences = GetActiveVGDoc()->version().preferences();
    CheckDlgButton(objects, preferences.GetUseGraphicObjCompression());
    CheckDlgButton(bitmaps, preferences.GetUseBitmapCompression());
    return CPropertyPage::OnInitDialog();
  }
  void OnOK() override {
    WPrefsDoc& preferences = *GetActiveVGDoc()->GetDocPrefs();
    preferences.SetUseGraphicObjCompression(IsDlgButtonChecked(objects));
    preferences.SetUseBitmapCompression(IsDlgButtonChecked(bitmaps));
    CPropertyPage::OnOK();
  }
};

}  // namespace

options::Page options::makeSavingPage() {
  return std::make_unique<WSAdvancedSavePage>();
}
