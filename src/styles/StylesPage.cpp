// The page of the options where the styles of the drawing are changed: how they look, and what they
// set.

#include "names/dialogs/StylesPage.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "module/controls/WStyleTree.h"
#include "module/frame/DrawingOutlineDialog.h"
#include "module/frame/OptionPages.h"
#include "module/frame/TileSources.h"
#include "module/selection/ObjectDescription.h"
#include "module/selection/StyleUse.h"
#include "module/selection/text/TextAttributes.h"
#include "module/styles/Styles.h"
#include "module/text/TextFormatDialog.h"
#include "module/text/TextValues.h"
#include "names/texts/styles.h"
#include "panels/BoundFields.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListBox.h"

using styles::Kind;
using text::Field;

namespace {

constexpr int stylesPage = 36;

/// The style at which the page opens.
std::string firstShown;

class WSStylesPage : public CPropertyPage {
 public:
  WSStylesPage() : CPropertyPage(dialogs::stylesPage) {}

 protected:
  using enum dialogs::StylesPage::Control;

  const MessageMap& GetMessageMap() const override {
    using Page = WSStylesPage;
    static const auto map = [this] {
      MessageMapOf<Page> map(CPropertyPage::GetMessageMap());
      panels::BoundFields::listen(map, family, weight, &Page::OnField, &Page::OnOpenField);
      map.control(LBN_SELCHANGE, list, &Page::OnChoice)
          .notify(TVN_CHECKED, attributes,
                  [](Page& page, NMTREEVIEW&) {
                    if (!page.isShowing_) page.touch();
                  })
          .control(CBN_SELENDOK, shortcut, &Page::OnShortcut)
          .command(changeText, &Page::OnChangeText)
          .command(changeFill, &Page::OnChangeFill)
          .command(removeFill,
                   [](Page& page) {
                     page.now().look.character.fill = std::make_shared<const fills::Fill>();
                     page.tick({Field::fill});
                   })
          .command(changeOutline, &Page::OnChangeOutline);
      return map;
    }();
    return map;
  }

  bool OnInitDialog() override {
    tree_.emplace(*GetDlgItem<WCheckTree>(attributes));
    auto& names = *GetDlgItem<CListBox>(list);
    const WVGDoc* const document = GetActiveVGDoc();
    for (const WStylePtr& style : document->version().data().styles->GetArrayOfNamedStyles()) {
      names.AddString(nameForUser(*style));
      if (style->GetName() == firstShown) chosen_ = edited_.size();
      // In place of the usual font its name is shown.
      edited_.push_back(
          {style, asShown(style->GetProperties(), {}), style->flags(), style->hotKey()});
    }
    CComboBox& keys = *GetDlgItem<CComboBox>(shortcut);
    keys.AddString(loadString(texts::styleNoKey));
    for (char key = '0'; key <= '9'; ++key) keys.AddString(shortcutOf(key));
    const text_values::Letters letters = lettersOfStyle();
    fields_.bindFrom(family, text_values::family(letters), text_values::size(letters),
                     text_values::style(letters));
    names.SetCurSel(int(chosen_));
    show();
    return CPropertyPage::OnInitDialog();
  }

  void OnOK() override {
    if (WVGDoc* const document = GetActiveVGDoc()) {
      now().flags = tree_->GetStyleFlags();
      const Result kept = document::allOrNothing(*document, [&] {
        Result result;
        for (const Edited& each : edited_) {
          if (each.isChanged && result)
            result = UpdateStyleFromAttributes(*document, *each.style, each.flags, each.look);
        }
        return result ? keepShortcuts(*document) : result;
      });
      tools::report(kept);
      // After Apply the page goes on with them.
      for (Edited& each : edited_) {
        each.isChanged = each.isChanged && !kept;
        each.style = document->version().data().styles->GetStyle(each.style->GetName());
      }
    }
    CPropertyPage::OnOK();
  }

 private:
  struct Edited {
    WStylePtr style;
    TXT_Attributes look;
    STYLEFLAGS flags;
    /// '0' to '9', or 0.
    char hotKey = 0;
    bool isChanged = false;
  };

  Edited& now() { return edited_[chosen_]; }

  void touch() {
    now().isChanged = true;
    SetModified();
  }

  /// What is changed is meant to be set by the style.
  void tick(const text::Fields& fields) {
    now().flags = STYLEFLAGS::of(tree_->GetStyleFlags().fields() | fields);
    touch();
    show();
  }

  Result keepShortcuts(WVGDoc& document) const {
    const WStyleList& before = *document.version().data().styles;
    auto styles = std::make_shared<WStyleList>(before);
    for (const Edited& each : edited_) {
      if (each.hotKey != each.style->hotKey()) (void)styles->setHotKey(each.style->GetName(), 0);
    }
    for (const Edited& each : edited_) {
      if (each.hotKey != each.style->hotKey())
        (void)styles->setHotKey(each.style->GetName(), each.hotKey);
    }
    return *styles == before ? Result() : LogStyleKeepList(document, std::move(styles));
  }

  /// A key is for one style.
  void OnShortcut() {
    const int place = GetDlgItem<CComboBox>(shortcut)->GetCurSel();
    const char key = place > 0 ? char('0' + place - 1) : char(0);
    for (Edited& each : edited_) {
      if (key != 0 && each.hotKey == key) each.hotKey = 0;
    }
    now().hotKey = key;
    SetModified();
  }

  void show() {
    GetDlgItem<CComboBox>(shortcut)->SetCurSel(now().hotKey ? now().hotKey - '0' + 1 : 0);
    const Kind kind = now().style->kind();
    isShowing_ = true;
    tree_->Fill(kind, now().flags);
    isShowing_ = false;
    const document::Version& version = GetActiveVGDoc()->version();
    const styles::ColourStyles* const colours = version.data().colourStyles.get();
    SetDlgItemText(dialogs::StylesPage::fill,
                   describeFill(WFillHandle(now().look.character.fill).GetCGEFill(), colours));
    SetDlgItemText(outline,
                   describeOutline(WOutlineHandle(now().look.character.outline).GetCGEOutline(),
                                   version.preferences(), colours));
    for (const int control :
         {familyLabel, family, sizeLabel, size, weightLabel, weight, changeText})
      showItem(control, kind != Kind::graphic);
    fields_.show();
  }

  void OnChoice() {
    const int place = GetDlgItem<CListBox>(list)->GetCurSel();
    if (place < 0) return;
    now().flags = tree_->GetStyleFlags();
    chosen_ = std::size_t(place);
    show();
  }

  void OnField(UINT id) { tools::report(fields_.take(int(id))); }
  void OnOpenField(UINT id) { fields_.fill(int(id)); }

  text_values::Letters lettersOfStyle() {
    return {.attributes = [this] { return &now().look; },
            .apply =
                [this](const TXT_SetAttributes& change) {
                  now().look.Merge(change);
                  tick(change.set);
                },
            .words = [] { return std::string(); }};
  }

  void OnChangeText() {
    TextFormatDialog::edit(lettersOfStyle(), now().style->kind() == Kind::paragraphText);
  }

  void OnChangeFill() {
    const fills::FillPtr before = WFillHandle(now().look.character.fill).GetRefCountFill();
    panels::FillDialog dialog(*before, before->kind(), fillSubjectOf(*GetActiveVGDoc()));
    if (dialog.DoModal() != IDOK) return;
    now().look.character.fill = std::make_shared<const fills::Fill>(dialog.fill);
    tick({Field::fill});
  }

  void OnChangeOutline() {
    DrawingOutlineDialog dialog(*GetActiveVGDoc(),
                                WOutlineHandle(now().look.character.outline).GetCGEOutline());
    if (dialog.DoModal() != IDOK) return;
    dialog.keepUnit();
    now().look.character.outline = std::make_shared<const fills::Outline>(dialog.outline);
    tick({Field::outline});
  }

  std::optional<WStyleTree> tree_;
  panels::BoundFields fields_{*this};
  std::vector<Edited> edited_;
  std::size_t chosen_ = 0;
  /// Boxes that the page ticks itself are no change.
  bool isShowing_ = false;
};

}  // namespace

void editStyle(const std::string& style) {
  firstShown = style;
  ShowOptionsSheet(stylesPage);
  firstShown.clear();
}

void registerStylesPage() {
  registerOptionPage({.number = stylesPage,
                      .parent = optionsOf::document,
                      .caption = texts::stylePage,
                      .make = [] { return std::make_unique<WSStylesPage>(); }});
}
