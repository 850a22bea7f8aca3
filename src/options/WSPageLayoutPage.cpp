// How pages lie beside each other, on the screen and on printed sheets.

#include "base/Strings.h"
#include "module/options/Pages.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/PageLayoutPage.h"
#include "print/Faces.h"
#include "windows/controls/CComboBox.h"

namespace {

using enum dialogs::PageLayoutPage::Control;
using print::Arrangement;

class WSPageLayoutPage : public WSPageInfoPageBase {
 public:
  WSPageLayoutPage() : WSPageInfoPageBase(dialogs::pageLayoutPage) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSPageLayoutPage>(WSPageInfoPageBase::GetMessageMap())
                                .control(CBN_SELENDOK, layout, &WSPageLayoutPage::OnChoice)
                                .command(facing, &WSPageLayoutPage::OnChoice);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    const IDrawPageSetupData& setup = GetPageInfo().setup;
    CComboBox& choice = *GetDlgItem<CComboBox>(layout);
    for (int each = 0; each < int(Arrangement::labels); ++each) {
      choice.AddString(loadString("print.arrangement-" + std::to_string(each)));
    }
    // They are counted from 1.
    choice.SetCurSel(setup.layout - 1);
    CheckDlgButton(facing, setup.hasFacingPages);
    CheckDlgButton(leftFirst, setup.isLeftPageFirst);
    return focusToFirst;
  }

  bool OnSetActive() override {
    enableItem(layout, !GetPageInfo().isForLabels());
    OnChoice();
    return WSPageInfoPageBase::OnSetActive();
  }

  bool OnKillActive() override {
    IDrawPageSetupData& setup = GetPageInfo().setup;
    setup.layout = int(chosen()) + 1;
    setup.hasFacingPages = canFace() && IsDlgButtonChecked(facing);
    if (hasSides()) setup.isLeftPageFirst = IsDlgButtonChecked(leftFirst);
    return WSPageInfoPageBase::OnKillActive();
  }

 private:
  Arrangement chosen() const { return Arrangement(GetDlgItem<CComboBox>(layout)->GetCurSel()); }
  /// Cards have no pages that face each other.
  bool canFace() const { return !GetPageInfo().isForLabels() && chosen() <= Arrangement::booklet; }
  bool hasSides() const {
    return canFace() && (IsDlgButtonChecked(facing) || chosen() == Arrangement::facing);
  }

  void OnChoice() {
    enableItem(facing, canFace());
    enableItem(leftFirst, hasSides());
  }
};

}  // namespace

options::Page options::makePageLayoutPage() {
  return std::make_unique<WSPageLayoutPage>();
}
