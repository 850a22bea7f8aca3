#include "module/macros/OptionsPage.h"

#include "base/Strings.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/frame/OptionPages.h"
#include "module/macros/WVBAApp.h"
#include "names/dialogs/MacroOptions.h"
#include "names/texts/macros.h"
#include "windows/controls/CComboBox.h"

namespace {

using macros::Level;

class WSVBAPage : public CPropertyPage {
 public:
  WSVBAPage() : CPropertyPage(dialogs::macroOptions) {}

 protected:
  using enum dialogs::MacroOptions::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = [this] {
      MessageMapOf<WSVBAPage> map(CPropertyPage::GetMessageMap());
      for (const int button :
           {levelAll, levelAsk, levelKnown, trust, drawingsUnasked, filesUnasked, delay}) {
        map.command(button, &WSVBAPage::OnChange);
      }
      for (const int list : {drawings, files}) {
        map.control(CBN_SELENDOK, list, &WSVBAPage::OnChange);
      }
      return map;
    }();
    return map;
  }

  bool OnInitDialog() override {
    const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    constexpr int levels[] = {levelAll, levelAsk, levelKnown};
    CheckRadioButton(levelKnown, levelAll, levels[int(macros::securityLevel()) - 1]);
    CheckDlgButton(trust, preferences.GetTrustTemplate());
    CheckDlgButton(drawingsUnasked, !preferences.GetWarnUserForOpeningKVT());
    CheckDlgButton(filesUnasked, !preferences.GetWarnUserForOpeningGMP());
    for (const int list : {drawings, files}) {
      GetDlgItem<CComboBox>(list)->SetStrings({loadString(texts::macrosMethodOpen),
                                               loadString(texts::macrosMethodKeep),
                                               loadString(texts::macrosMethodDiscard)});
    }
    // A file of its own is opened or not.
    GetDlgItem<CComboBox>(files)->DeleteString(2);
    GetDlgItem<CComboBox>(drawings)->SetCurSel(preferences.GetMethodToOpenKVT() - 1);
    GetDlgItem<CComboBox>(files)->SetCurSel(std::min(preferences.GetMethodToOpenGMP(), 2) - 1);
    CheckDlgButton(delay, preferences.GetDelayLoadVBA());
    // Without macros in this run only their start can be chosen.
    if (WVBAApp::instance().GetVBAState() == WVBAApp::State::unavailable) {
      for (const int group : {security, newer}) enableItem(group, false);
      ShowWarningText(loadString(texts::macrosUnavailable));
    }
    enableLists();
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
    preferences.SetDelayLoadVBA(IsDlgButtonChecked(delay));
    const int checked = GetCheckedRadioButton(levelKnown, levelAll);
    macros::setSecurityLevel(checked == levelAll   ? Level::everything
                             : checked == levelAsk ? Level::askForOthers
                                                   : Level::onlyKnown);
    preferences.SetTrustTemplate(IsDlgButtonChecked(trust));
    preferences.SetWarnUserForOpeningKVT(!IsDlgButtonChecked(drawingsUnasked));
    preferences.SetWarnUserForOpeningGMP(!IsDlgButtonChecked(filesUnasked));
    preferences.SetMethodToOpenKVT(GetDlgItem<CComboBox>(drawings)->GetCurSel() + 1);
    preferences.SetMethodToOpenGMP(GetDlgItem<CComboBox>(files)->GetCurSel() + 1);
    for (macros::HostedProject* project : WVBAApp::instance().projects()) project->decideAnew();
    WVBAApp::instance().macrosChanged();
    CPropertyPage::OnOK();
  }

 private:
  void OnChange() {
    enableLists();
    SetModified();
  }

  void enableLists() {
    enableItem(drawings, IsDlgButtonChecked(drawingsUnasked));
    enableItem(files, IsDlgButtonChecked(filesUnasked));
  }
};

}  // namespace

void registerMacroOptions() {
  registerOptionPage({.number = macroOptionsPage,
                      .parent = optionsOf::workspace,
                      .caption = texts::macrosPage,
                      .make = [] { return std::make_unique<WSVBAPage>(); }});
}
