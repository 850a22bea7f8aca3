#include "module/text/WTextEditor.h"

#include <algorithm>

#include "base/Text.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/text/TextLog.h"
#include "tools/base/Creation.h"

namespace {

constexpr int dialog = 9130;
constexpr int words = 100;
constexpr UINT bold = 101;
constexpr UINT underline = 103;
/// What a text calls the first of the buttons.
constexpr int boldOfText = 33686;

/// How many characters stand before a place that counts UTF-16 units.
int positionOf(std::u32string_view text, int units) {
  int position = 0;
  for (const char32_t character : text) {
    if (units <= 0) break;
    units -= character > 0xFFFF ? 2 : 1;
    ++position;
  }
  return position;
}

}  // namespace

WTextEditor::WTextEditor(WNodeHandle text)
    : CDialog(dialog),
      node_(text),
      text_(*TUSRGetTextStreamPtr(text)),
      before_(*TUSRCreateUndoRecord(text)) {}

const MessageMap& WTextEditor::GetMessageMap() const {
  static const auto map = MessageMapOf<WTextEditor>(CDialog::GetMessageMap())
                              .control(EN_CHANGE, words, &WTextEditor::OnWords)
                              .commands(bold, underline, &WTextEditor::OnFormat);
  return map;
}

CEdit& WTextEditor::box() const {
  return *GetDlgItem<CEdit>(words);
}

bool WTextEditor::OnInitDialog() {
  text_.BeginEdit(TEXT::EditState::byProgram);
  const std::string now = TUSRGetTextString(node_);
  words_ = toUtf32(now);
  box().SetWindowText(now);
  box().SelectAll();
  return CDialog::OnInitDialog();
}

void WTextEditor::OnWords() {
  const std::u32string now = toUtf32(box().GetWindowText());
  if (now == words_) return;
  // Only what has changed, so that all other letters keep their look.
  const auto [old, fresh] = std::ranges::mismatch(words_, now);
  const int begin = int(old - words_.begin());
  std::size_t same = 0;
  while (same < std::min(words_.size(), now.size()) - begin &&
         words_[words_.size() - 1 - same] == now[now.size() - 1 - same]) {
    ++same;
  }
  text_.Select({begin, int(words_.size() - same)});
  text_.ReplaceSelection(toUtf8(std::u32string_view(now).substr(begin, now.size() - same - begin)));
  words_ = now;
}

void WTextEditor::OnFormat(UINT button) {
  const TextRange chosen = box().GetSel();
  text_.Select({positionOf(words_, chosen.start), positionOf(words_, chosen.end)});
  text_.RunEditCommand(boldOfText + int(button - bold));
  box().SetFocus();
}

void WTextEditor::OnOK() {
  text_.EndEdit();
  ZAdadTransDoc& document = *node_.GetDocument();
  if (text_.story() != before_.story) {
    // Free text without letters could not be seen any more.
    if (text_.IsEmpty() && text_.LineBreaksAreCharacters()) {
      (void)document.edit([this](document::Draft& draft) {
        draft.remove(node_.GetStaticID());
        return Result();
      });
    }
    tools::report(LogTextEdit(before_));
  }
  CDialog::OnOK();
}

void WTextEditor::OnCancel() {
  text_.EndEdit();
  text_.ClearUndoRecords();
  node_.GetDocument()->GetTransactionMgr()->TakeBackUnlogged();
  CDialog::OnCancel();
}
