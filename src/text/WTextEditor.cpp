#include "module/text/WTextEditor.h"

#include <algorithm>

#include "base/Text.h"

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

WTextEditor::WTextEditor(TEXT& text) : CDialog(dialog), text_(text) {}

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
  const std::string now = text_.story()->text();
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
  if (text_.story()->length() == int(now.size())) return;
  // The text has not taken all characters, such as control codes: the box must count as it does.
  const int caret = box().GetSel().end - (int(now.size()) - text_.story()->length());
  words_ = toUtf32(text_.story()->text());
  box().SetWindowText(text_.story()->text());
  box().SetSel({caret, caret});
}

void WTextEditor::OnFormat(UINT button) {
  const TextRange chosen = box().GetSel();
  text_.Select({positionOf(words_, chosen.start), positionOf(words_, chosen.end)});
  text_.RunEditCommand(boldOfText + int(button - bold));
  box().SetFocus();
}
