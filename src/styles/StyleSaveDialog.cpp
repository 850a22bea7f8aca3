#include "module/styles/StyleSaveDialog.h"

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/StyledLook.h"
#include "module/app/Messages.h"
#include "module/selection/StyleUse.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/styles.h"
#include "tools/base/Creation.h"
#include "windows/controls/CEdit.h"

const MessageMap& WStyleSaveDialog::GetMessageMap() const {
  using Dialog = WStyleSaveDialog;
  static const auto map = MessageMapOf<Dialog>(WTrackingDlg::GetMessageMap())
                              .control(EN_CHANGE, dialogs::SaveStyle::name, &Dialog::updateButton)
                              .notify(TVN_CHECKED, attributes,
                                      [](Dialog& dialog, NMTREEVIEW&) { dialog.updateButton(); });
  return map;
}

bool WStyleSaveDialog::OnInitDialog() {
  tree_.emplace(*GetDlgItem<WCheckTree>(attributes));
  tree_->Fill(request_.style->kind(), request_.flags);
  SetDlgItemText(dialogs::SaveStyle::name, request_.name);
  updateButton();
  return WTrackingDlg::OnInitDialog();
}

void WStyleSaveDialog::updateButton() {
  enableItem(IDOK, tree_ && !trimmed(GetDlgItemText(dialogs::SaveStyle::name)).empty() &&
                       tree_->isAnyChecked());
}

bool WStyleSaveDialog::mayTake(const std::string& name) {
  if (name == nameForUser(*request_.style)) return true;
  const WStylePtr other = styleShownAs(*document_.version().data().styles, name);
  if (!other) return true;
  const bool isOfKind = other->kind() == request_.style->kind();
  const std::string text =
      filled(loadString(isOfKind ? texts::styleReplace : texts::styleOtherKind), {name});
  return AfxMessageBox(
             text, isOfKind ? MB_OKCANCEL | MB_ICONQUESTION : MB_OK | MB_ICONEXCLAMATION) == IDOK &&
         isOfKind;
}

void WStyleSaveDialog::OnOK() {
  const std::string name(trimmed(GetDlgItemText(dialogs::SaveStyle::name)));
  if (!mayTake(name)) {
    GetDlgItem(dialogs::SaveStyle::name)->SetFocus();
    return;
  }
  request_.name = name;
  request_.flags = tree_->GetStyleFlags();
  WTrackingDlg::OnOK();
}

namespace {

/// What a style was made from belongs to it, and looks as before.
Result wearStyle(WVGDoc& document, const StyledObject& source, const WStyle& style) {
  if (OnscreenText::of(document)) {
    // The paragraphs keep what single words of them have of their own.
    TXT_SetAttributes change;
    change.paragraph.style = style.GetName();
    change.set.add(text::Field::style);
    return ApplyTextAttributes(document, change);
  }
  const document::Node& object = *document.version().find(source.object.GetStaticID());
  return document::departsFrom(style, object, document::lookOf(object))
             ? Result()
             : LogStyleApply({document, {source.object}}, style.GetName());
}

Result saveStyle(WVGDoc& document, const StyledObject& source,
                 const WStyleSaveDialog::Request& request) {
  const WStyleList& styles = *document.version().data().styles;
  const bool isSame = request.name == nameForUser(*source.style);
  const WStylePtr known =
      isSame ? styles.GetStyle(source.style->GetName()) : styleShownAs(styles, request.name);
  TXT_Attributes chosen = source.look;
  chosen.set = chosen.set & request.flags.fields();
  if (known) {
    TXT_Attributes own = known->parts().own;
    own.Merge(chosen);
    const Result updated = LogStyleUpdate(document, known->GetName(), own);
    if (!updated || isSame) return updated;
  } else if (const auto made = LogStyleSaveAs(document, source.style->kind(), request.name, chosen);
             !made) {
    return made.result();
  }
  const WStylePtr made = styleShownAs(*document.version().data().styles, request.name);
  return made ? wearStyle(document, source, *made) : Result();
}

}  // namespace

void SaveStyleFromSelection(WVGDoc& document) {
  const StyledObject source = GetStyleSourceObject(document);
  if (!source) return ShowWarningText(loadString(texts::styleNothingToSave));
  // A default style shapes all that has no other: a new name is offered.
  const std::string name = source.style->IsDefault()
                               ? MakeNewStyleName(document, source.style->kind())
                               : nameForUser(*source.style);
  WStyleSaveDialog::Request request{name, source.style, source.style->flags()};
  if (WStyleSaveDialog(document, request).DoModal() != IDOK) return;
  tools::report(
      document::allOrNothing(document, [&] { return saveStyle(document, source, request); }));
}
