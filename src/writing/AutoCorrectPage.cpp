// The page of the options for what is corrected while one types.

#include "names/dialogs/AutoCorrectPage.h"
#include "base/Text.h"
#include "module/frame/OptionPages.h"
#include "module/frame/PreferencePage.h"
#include "module/writing/AutoCorrect.h"
#include "module/writing/Replacements.h"
#include "module/writing/Writing.h"
#include "names/commands.h"
#include "names/texts/writing.h"
#include "tools/base/Creation.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

namespace {

using enum dialogs::AutoCorrectPage::Control;

constexpr int textPage = 12, ownPage = 16;

class WPageTypeAssist : public PreferencePage {
 public:
  WPageTypeAssist()
      : PreferencePage(
            dialogs::autoCorrectPage,
            {{sentences, &WPrefsApp::GetCapitaliseSentences, &WPrefsApp::SetCapitaliseSentences},
             {twoCapitals, &WPrefsApp::GetCorrectTwoCapitals, &WPrefsApp::SetCorrectTwoCapitals},
             {quotes, &WPrefsApp::GetTypographicQuotes, &WPrefsApp::SetTypographicQuotes},
             {replaces, &WPrefsApp::GetReplaceWhileTyping, &WPrefsApp::SetReplaceWhileTyping}}) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    using Page = WPageTypeAssist;
    static const auto map = MessageMapOf<Page>(PreferencePage::GetMessageMap())
                                .command(dialogs::AutoCorrectPage::add, &Page::OnAdd)
                                .command(dialogs::AutoCorrectPage::remove, &Page::OnRemove)
                                .control(LBN_SELCHANGE, list, &Page::showChosen)
                                .control(EN_CHANGE, from, &Page::enableButtons);
    return map;
  }

  bool OnInitDialog() override {
    // The program may run twice.
    forgetReplacements();
    all_ = replacements();
    fill();
    return PreferencePage::OnInitDialog();
  }

  void OnOK() override {
    if (all_ != replacements()) tools::report(keepReplacements(all_));
    PreferencePage::OnOK();
  }

 private:
  CListBox& box() const { return *GetDlgItem<CListBox>(list); }

  void fill() {
    box().ResetContent();
    for (const auto& [shorthand, words] : all_) box().AddString(shorthand + "  →  " + words);
    enableButtons();
  }

  void showChosen() {
    if (box().GetCurSel() < 0) return;
    const auto chosen = std::next(all_.begin(), box().GetCurSel());
    SetDlgItemText(from, chosen->first);
    SetDlgItemText(to, chosen->second);
    enableButtons();
  }

  void enableButtons() {
    enableItem(dialogs::AutoCorrectPage::add, !trimmed(GetDlgItemText(from)).empty());
    enableItem(dialogs::AutoCorrectPage::remove, box().GetCurSel() >= 0);
  }

  void OnAdd() {
    all_.insert_or_assign(std::string(trimmed(GetDlgItemText(from))),
                          std::string(trimmed(GetDlgItemText(to))));
    SetDlgItemText(from, "");
    SetDlgItemText(to, "");
    SetModified();
    fill();
  }

  void OnRemove() {
    if (box().GetCurSel() < 0) return;
    all_.erase(std::next(all_.begin(), box().GetCurSel()));
    SetModified();
    fill();
  }

  Replacements all_;
};

}  // namespace

void registerAutoCorrectPage() {
  registerOptionPage(
      {.number = ownPage, .parent = textPage, .caption = texts::autoCorrectPage, .make = [] {
         return std::make_unique<WPageTypeAssist>();
       }});
}

void addAutoCorrectCommand(AppCommands& map) {
  map.command(cmd::typingAssistantOptions, [](WVGApp&) { ShowOptionsSheet(ownPage); });
}
