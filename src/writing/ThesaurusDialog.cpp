#include "module/writing/ThesaurusDialog.h"

#include "application/text/OnscreenText.h"
#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/WVGView.h"
#include "module/writing/WritingScope.h"
#include "names/dialogs/Thesaurus.h"
#include "names/texts/writing.h"
#include "windows/controls/CListBox.h"

namespace control = dialogs::Thesaurus;

namespace {

/// On the screen, with some room around it; empty where no text is edited there.
PixelRect placeOfCaret() {
  const OnscreenText* const text = OnscreenText::current();
  const WVGView* const view = GetActiveVGView();
  const auto caret = text && view ? text->stream().GetCaretInfo() : std::nullopt;
  if (!caret) return {};
  constexpr int room = 24;
  const auto at = [view](RealPoint place) {
    return view->ClientToScreen(view->zoom().toPixels(rounded(place)));
  };
  const PixelPoint foot = at(caret->foot), head = at(caret->head);
  return PixelRect{std::min(foot.x, head.x), std::min(foot.y, head.y), std::max(foot.x, head.x),
                   std::max(foot.y, head.y)}
      .grown(room);
}

}  // namespace

ThesaurusDialog::ThesaurusDialog(std::string word, std::string language)
    : WTrackingDlg(dialogs::thesaurus),
      replacement(word),
      word_(std::move(word)),
      language_(std::move(language)) {}

void ThesaurusDialog::run(WVGDoc& document) {
  if (!textInHand(document)) return;
  TextTour tour(document, WritingScope::word);
  const auto wholePiece = [](const text::Story&, int from, int end) {
    return from < end ? std::optional(text::Range{from, end}) : std::nullopt;
  };
  const bool isAtWord = tour.next(wholePiece);
  const std::string language = isAtWord ? tour.language() : "en-US";
  if (!spelling::hasThesaurus(language)) {
    AfxMessageBox(filled(loadString(texts::thesaurusMissing), {nameOfDialect(language)}));
    return;
  }
  ThesaurusDialog dialog(tour.words(), language);
  if (dialog.DoModal() == IDOK && !dialog.replacement.empty() && isAtWord)
    tour.replace(dialog.replacement);
}

const MessageMap& ThesaurusDialog::GetMessageMap() const {
  using Dialog = ThesaurusDialog;
  static const auto map = MessageMapOf<Dialog>(WTrackingDlg::GetMessageMap())
                              .command(control::lookUp, &Dialog::lookUp)
                              .control(LBN_SELCHANGE, control::meanings, &Dialog::chooseMeaning)
                              .control(LBN_SELCHANGE, control::words, &Dialog::chooseWord)
                              .control(LBN_DBLCLK, control::words, &Dialog::goOn);
  return map;
}

void ThesaurusDialog::DoDataExchange(CDataExchange& dx) {
  DDX_Text(dx, control::word, word_);
  DDX_Text(dx, control::replacement, replacement);
}

bool ThesaurusDialog::OnInitDialog() {
  const bool isFocusLeft = WTrackingDlg::OnInitDialog();
  CenterIfNotRestored(AfxGetMainWnd());
  // The word stays in sight.
  const PixelRect now = GetWindowRect(), word = placeOfCaret();
  if (!now.intersected(word).isEmpty()) {
    const PixelRect below = onScreen(now.moved(0, word.bottom - now.top));
    MoveWindow(below.top >= word.bottom ? below : onScreen(now.moved(0, word.top - now.bottom)));
  }
  lookUp();
  return isFocusLeft;
}

void ThesaurusDialog::lookUp() {
  meanings_ = spelling::meaningsOf(trimmed(GetDlgItemText(control::word)), language_);
  CListBox& list = *GetDlgItem<CListBox>(control::meanings);
  list.ResetContent();
  for (const spelling::Meaning& meaning : meanings_) list.AddString(meaning.name);
  if (!meanings_.empty()) list.SetCurSel(0);
  chooseMeaning();
}

void ThesaurusDialog::chooseMeaning() {
  const int place = GetDlgItem<CListBox>(control::meanings)->GetCurSel();
  CListBox& list = *GetDlgItem<CListBox>(control::words);
  list.ResetContent();
  if (place < 0 || place >= int(meanings_.size())) return;
  for (const std::string& word : meanings_[std::size_t(place)].words) list.AddString(word);
}

void ThesaurusDialog::chooseWord() {
  const CListBox& list = *GetDlgItem<CListBox>(control::words);
  if (list.GetCurSel() >= 0) SetDlgItemText(control::replacement, list.GetText(list.GetCurSel()));
}

void ThesaurusDialog::goOn() {
  const CListBox& list = *GetDlgItem<CListBox>(control::words);
  if (list.GetCurSel() < 0) return;
  SetDlgItemText(control::word, list.GetText(list.GetCurSel()));
  lookUp();
}
