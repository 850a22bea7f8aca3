/*
 * Lists the ways in which the data can be pasted and explains the selected one in a sentence. The
 * constructor keeps one format for each name, OnInitDialog() lists them in that order, and
 * OnFormat() turns the selected row into the index that chosen() uses. Rows and formats_ must stay
 * in step, so the list must not sort itself.
 */
#include "module/docservices/PasteSpecialDialog.h"

#include <algorithm>

#include "base/Strings.h"
#include "names/dialogs/PasteSpecial.h"
#include "names/texts/docservices.h"
#include "windows/controls/CListBox.h"

namespace {

using enum dialogs::PasteSpecial::Control;

TextId resultOf(PasteFormat::Kind kind) {
  using enum PasteFormat::Kind;
  if (kind == files) return texts::pasteAsFiles;
  if (kind == embeddedFiles || kind == fileIcons) return texts::pasteWholeFiles;
  if (kind == linkedFiles) return texts::pasteFollowingFiles;
  if (kind == picture) return texts::pasteAsPicture;
  return kind == text ? texts::pasteEditableText : texts::insertsEditableObjects;
}

}  // namespace

PasteSpecialDialog::PasteSpecialDialog(const std::vector<const PasteFormat*>& formats)
    : CDialog(dialogs::pasteSpecial) {
  for (const PasteFormat* format : formats) {
    const auto isCalledSo = [format](const PasteFormat* other) {
      // Compares the text of the names and not their addresses.
      return std::string_view(other->name.id) == format->name.id;
    };
    // The first of several with the same name stays, which is the best one.
    if (std::ranges::none_of(formats_, isCalledSo)) formats_.push_back(format);
  }
}

const MessageMap& PasteSpecialDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<PasteSpecialDialog>(CDialog::GetMessageMap())
                              .control(LBN_SELCHANGE, formatList, &PasteSpecialDialog::OnFormat)
                              .control(LBN_DBLCLK, formatList, &PasteSpecialDialog::OnOK);
  return map;
}

bool PasteSpecialDialog::OnInitDialog() {
  auto& list = *GetDlgItem<CListBox>(formatList);
  for (const PasteFormat* format : formats_) list.AddString(loadString(format->name));
  list.SetCurSel(0);
  // Selecting a row from code sends no LBN_SELCHANGE, so the sentence is filled in by hand.
  OnFormat();
  return CDialog::OnInitDialog();
}

void PasteSpecialDialog::OnFormat() {
  // Without a selection the list answers -1, which becomes the first row.
  chosen_ = std::max(GetDlgItem<CListBox>(formatList)->GetCurSel(), 0);
  SetDlgItemText(resultLabel, loadString(resultOf(chosen().kind)));
}
