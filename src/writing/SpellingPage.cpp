#include "module/writing/SpellingPage.h"

#include "base/Text.h"
#include "module/app/WVGApp.h"
#include "module/frame/OptionPages.h"
#include "module/frame/PreferencePage.h"
#include "module/writing/Writing.h"
#include "names/commands.h"
#include "names/dialogs/SpellingPage.h"
#include "names/texts/writing.h"
#include "spelling/UserWords.h"
#include "tools/base/Creation.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

namespace {

using enum dialogs::SpellingPage::Control;

constexpr int textPage = 12;

class WPageSpellOptions : public PreferencePage {
 public:
  WPageSpellOptions()
      : PreferencePage(dialogs::spellingPage, {{whileTyping, &WPrefsApp::GetSpellCheckWhileTyping,
                                                &WPrefsApp::SetSpellCheckWhileTyping},
                                               {inAllTexts, &WPrefsApp::GetSpellCheckAllTexts,
                                                &WPrefsApp::SetSpellCheckAllTexts}}) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    using Page = WPageSpellOptions;
    static const auto map = MessageMapOf<Page>(PreferencePage::GetMessageMap())
                                .command(dialogs::SpellingPage::add, &Page::OnAdd)
                                .command(dialogs::SpellingPage::remove, &Page::OnRemove)
                                .control(LBN_SELCHANGE, words, &Page::enableButtons)
                                .control(EN_CHANGE, word, &Page::enableButtons);
    return map;
  }

  bool OnInitDialog() override {
    words_ = spelling::UserWords::instance().all();
    show();
    return PreferencePage::OnInitDialog();
  }

  void OnOK() override {
    spelling::UserWords& kept = spelling::UserWords::instance();
    const std::set<std::string> before = kept.all();
    for (const std::string& each : before) {
      if (!words_.contains(each)) tools::report(kept.remove(each));
    }
    for (const std::string& each : words_) {
      if (!before.contains(each)) tools::report(kept.add(each));
    }
    PreferencePage::OnOK();
  }

 private:
  CListBox& list() const { return *GetDlgItem<CListBox>(words); }

  void show() {
    list().ResetContent();
    for (const std::string& each : words_) list().AddString(each);
    enableButtons();
  }

  void enableButtons() {
    enableItem(dialogs::SpellingPage::add, !trimmed(GetDlgItemText(word)).empty());
    enableItem(dialogs::SpellingPage::remove, list().GetCurSel() >= 0);
  }

  void OnAdd() {
    words_.emplace(trimmed(GetDlgItemText(word)));
    SetDlgItemText(word, "");
    SetModified();
    show();
  }

  void OnRemove() {
    if (list().GetCurSel() < 0) return;
    words_.erase(list().GetText(list().GetCurSel()));
    SetModified();
    show();
  }

  std::set<std::string> words_;
};

}  // namespace

void registerSpellingPage() {
  registerOptionPage({.number = spellingPage,
                      .parent = textPage,
                      .caption = texts::spellingOptionsPage,
                      .make = [] { return std::make_unique<WPageSpellOptions>(); }});
}

void addSpellingOptionsCommand(AppCommands& map) {
  for (const UINT command : {cmd::spellingOptions, cmd::alsoSpellingOptions})
    map.command(command, [](WVGApp&) { ShowOptionsSheet(spellingPage); });
}
