// The page of the options for where lines of Chinese, Japanese and Korean text may break. It holds
// for the selected texts, or else for all of the drawing and for new ones.

#include "names/dialogs/LineBreakPage.h"
#include "application/text/KeptLineBreaks.h"
#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "module/frame/OptionPages.h"
#include "module/selection/text/TextAttributes.h"
#include "module/writing/Writing.h"
#include "module/writing/WritingScope.h"
#include "names/texts/writing.h"
#include "styles/WStyleList.h"
#include "tools/base/Creation.h"
#include "tools/text/TextEditing.h"
#include "windows/controls/CComboBox.h"

namespace {

using Characters = text::LineBreakRules::Characters;

// The page is registered under this number, so no other page of the options may use it.
constexpr int ownPage = 71;

// The selected index of the list of languages is used directly as an index here, so the box must
// keep the order in which OnInitDialog adds the names.
constexpr const char* languages[] = {"zh-CN", "zh-TW", "ja", "ko"};
// Entry i belongs to the control notAtStart + i, so the three edit fields need consecutive ids in
// just this order.
constexpr std::u32string Characters::*const parts[] = {&Characters::notAtStart,
                                                       &Characters::notAtEnd, &Characters::hanging};

Result ApplyFarEastOptions(WVGDoc& document, const text::LineBreakRules& rules) {
  TXT_SetAttributes change;
  change.rules = std::make_shared<const text::LineBreakRules>(rules);
  change.set = {text::Field::lineBreakRules};
  // Copied before editing ends, so that ending it cannot change which texts count as chosen.
  const document::Nodes chosen = currentText(document).texts;
  tools::endTextEditing();
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::lineBreaksStep));
    for (const WNodeHandle& text :
         chosen.empty() ? textsFree(document, document::toSelect) : chosen) {
      // Fetched anew in each pass, since the LogTextEdit of the pass before may have changed the
      // document.
      const document::Version& version = document.version();
      // What holds no text or may not be changed is passed over and does not make the step fail.
      if (!textOf(text) ||
          !isFree(version, *version.find(text.GetStaticID()), document::toChange))
        continue;
      const Result logged = LogTextEdit(text, textOf(text)->story()->apply({}, change).story);
      if (!logged) return logged;
    }
    // With nothing chosen, the loop has reached only texts that exist, so the change goes through
    // ApplyTextAttributes as well.
    return chosen.empty() ? ApplyTextAttributes(document, change) : Result();
  });
}

class LineBreakPage : public CPropertyPage {
 public:
  LineBreakPage() : CPropertyPage(dialogs::lineBreakPage) {}

 protected:
  using enum dialogs::LineBreakPage::Control;

  const MessageMap& GetMessageMap() const override {
    using Page = LineBreakPage;
    static const auto map = MessageMapOf<Page>(CPropertyPage::GetMessageMap())
                                .control(CBN_SELCHANGE, language, &Page::show)
                                .control(EN_CHANGE, notAtStart, &Page::take)
                                .control(EN_CHANGE, notAtEnd, &Page::take)
                                .control(EN_CHANGE, hanging, &Page::take);
    return map;
  }

  bool OnInitDialog() override {
    WVGDoc& document = *GetActiveVGDoc();
    const document::Nodes& chosen = currentText(document).texts;
    SetDlgItemText(texts,
                   loadString(chosen.empty() ? texts::lineBreaksAll : texts::lineBreaksSelected));
    // Where several texts are selected, the first one speaks for all of them. A text without rules
    // of its own shows the default ones.
    const auto& now = chosen.empty()
                          ? GetAttributesOfNewText(document, styles::Kind::paragraphText).rules
                          : textOf(chosen.front())->story()->lineBreakRules();
    rules_ = before_ = now ? *now : text::LineBreakRules();
    CComboBox& list = *GetDlgItem<CComboBox>(language);
    for (const char* const each : languages) list.AddString(nameOfDialect(each));
    // SetCurSel sends no CBN_SELCHANGE, so show() has to be called by hand.
    list.SetCurSel(0);
    show();
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    // Reads the fields of the visible language once more; the edits of the other languages are
    // already in rules_, because each change went through take().
    take();
    WVGDoc* const document = GetActiveVGDoc();
    if (rules_ != before_ && document) {
      keepLineBreakRules(rules_);
      tools::report(ApplyFarEastOptions(*document, rules_));
      // From here on, a second OK without further edits applies nothing.
      before_ = rules_;
    }
    CPropertyPage::OnOK();
  }

 private:
  // GetCurSel gives -1 when nothing is selected; max turns that into the first language instead of
  // reading before the array.
  Characters& shown() {
    return *rules_.of(languages[std::max(0, GetDlgItem<CComboBox>(language)->GetCurSel())]);
  }

  void show() {
    // Setting a field sends EN_CHANGE. Without the flag, take() would run after the first field
    // and store the other two, still filled for the previous language, under the new one.
    isShowing_ = true;
    for (int i = 0; i < int(std::size(parts)); ++i)
      SetDlgItemText(notAtStart + i, toUtf8(shown().*parts[i]));
    isShowing_ = false;
  }

  void take() {
    if (isShowing_) return;
    for (int i = 0; i < int(std::size(parts)); ++i)
      shown().*parts[i] = toUtf32(GetDlgItemText(notAtStart + i));
    SetModified();
  }

  text::LineBreakRules rules_, before_;
  bool isShowing_ = false;
};

}  // namespace

void registerLineBreakPage() {
  // OnInitDialog dereferences the active document, so the page may be offered only while there is
  // one.
  registerOptionPage({.number = ownPage,
                      .parent = optionsOf::document,
                      .caption = texts::lineBreaksPage,
                      .make = [] { return std::make_unique<LineBreakPage>(); },
                      .isOffered = [] { return GetActiveVGDoc() != nullptr; }});
}
