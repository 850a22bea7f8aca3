/*
 * Leads the user from one misspelt word to the next in a window that stays open beside the
 * drawing. begin() sets up the scopes and a tour of the texts, and creates the window only if
 * advance() finds an error. The buttons change or skip the word and then call goOn(), which shows
 * the next one or closes the window. The dialog object is a single static one that outlives its
 * window, so begin() has to set its state anew. A timer closes the window when its drawing is no
 * longer the active one.
 */
#include "module/writing/SpellingDialog.h"

#include <algorithm>
#include <set>

#include "application/text/OnscreenText.h"
#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/TUSR.h"
#include "module/frame/OptionPages.h"
#include "module/selection/UncoveredSelection.h"
#include "module/writing/SpellingPage.h"
#include "names/dialogs/CheckSpelling.h"
#include "names/texts/writing.h"
#include "spelling/Checking.h"
#include "spelling/Dictionary.h"
#include "spelling/UserWords.h"
#include "tools/base/Creation.h"
#include "tools/text/TextEditing.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListBox.h"

namespace control = dialogs::CheckSpelling;

namespace {

// In milliseconds: a closed or changed drawing is noticed within about a third of a second.
constexpr int watchTime = 300;

SpellingDialog& theDialog() {
  static SpellingDialog one;
  return one;
}

// The scope of whole texts leaves the switch, because its name also depends on whether texts were
// selected when the list was gathered.
TextId nameOf(WritingScope scope, bool isOfSelected) {
  switch (scope) {
    case WritingScope::word:
      return texts::spellingScopeWord;
    case WritingScope::sentence:
      return texts::spellingScopeSentence;
    case WritingScope::paragraph:
      return texts::spellingScopeParagraph;
    case WritingScope::selectedLetters:
      return texts::spellingScopeSelected;
    case WritingScope::drawing:
      return texts::spellingScopeDrawing;
    case WritingScope::texts:
      break;
  }
  return isOfSelected ? texts::spellingScopeTexts : texts::spellingScopeText;
}

/// None while a text is edited: then that one is meant.
std::vector<WritingPiece> selectedTexts(WVGDoc& document) {
  return textInHand(document) ? std::vector<WritingPiece>()
                              : piecesOf(document, WritingScope::texts);
}

/// Languages that nobody can check, by their names.
std::string withoutDictionary(const std::vector<WritingPiece>& pieces) {
  // A set, so that each language is named once, however many runs use it, and in sorted order.
  std::set<std::string> names;
  for (const WritingPiece& piece : pieces) {
    const auto story = textOf(piece.text)->story();
    for (int i = 0; i < story->paragraphCount(); ++i) {
      // An empty paragraph still has a format with a language, but no word that would need a
      // dictionary.
      if (story->paragraph(i).length() == 0) continue;
      for (const text::Run& run : story->paragraph(i).runs) {
        if (!spelling::Dictionary::of(run.format->language))
          names.insert(nameOfDialect(run.format->language));
      }
    }
  }
  std::string all;
  for (const std::string& name : names) all += (all.empty() ? "" : ", ") + name;
  return all;
}

}  // namespace

SpellingDialog* SpellingDialog::shown() {
  // The object exists even while closed, so its window handle tells whether it is shown.
  return theDialog().GetSafeHwnd() ? &theDialog() : nullptr;
}

SpellingDialog::SpellingDialog() : WTrackingDlg(dialogs::checkSpelling) {}

const MessageMap& SpellingDialog::GetMessageMap() const {
  using Dialog = SpellingDialog;
  // The button for ignoring leads straight to goOn: the word is skipped here and nothing is
  // remembered, so it is found again elsewhere.
  static const auto map =
      MessageMapOf<Dialog>(WTrackingDlg::GetMessageMap())
          .command(control::replace, &Dialog::replace)
          .command(control::replaceAll, &Dialog::replaceAll)
          .command(control::ignore, &Dialog::goOn)
          .command(control::ignoreAll, &Dialog::ignoreAll)
          .command(control::add, &Dialog::add)
          .command(control::options, [](Dialog&) { ShowOptionsSheet(spellingPage); })
          .control(CBN_SELCHANGE, control::scope, &Dialog::chooseScope)
          .control(LBN_SELCHANGE, control::suggestions, &Dialog::chooseSuggestion)
          .control(LBN_DBLCLK, control::suggestions, &Dialog::replace)
          .message(WM_ACTIVATE, &Dialog::OnActivate)
          .message(WM_TIMER, &Dialog::OnTimer);
  return map;
}

void SpellingDialog::begin(WVGDoc& document) {
  SpellingDialog& dialog = theDialog();
  // A check under way goes on where it is; the window only comes to the front.
  if (dialog.GetSafeHwnd()) return dialog.SetActiveWindow();
  // Replacements for all places hold for one check only, and would otherwise survive in the static
  // object.
  dialog.always_.clear();
  // A click beside a text begins a new one, which nobody wants to have checked.
  const OnscreenText* const edited = OnscreenText::of(document);
  // Must come before the scopes are gathered, or the empty text would be what they are built on.
  if (edited && edited->stream().story()->length() == 0) tools::endTextEditing();
  dialog.inDocument_ = document.handle(document::pagesRoot);
  dialog.scopes_ = GetScopes(document);
  dialog.selected_ = selectedTexts(document);
  dialog.tour_ = TextTour(document, dialog.scopes_.current);
  if (const std::string missing = withoutDictionary(dialog.tour_.pieces()); !missing.empty())
    AfxMessageBox(filled(loadString(texts::spellingNoDictionary), {missing}));
  // When nothing is wrong, advance() has already said so, and no window is created.
  if (dialog.advance()) dialog.Create(dialogs::checkSpelling);
}

bool SpellingDialog::OnInitDialog() {
  fillScopes();
  showWord();
  SetTimer(1, watchTime);
  WTrackingDlg::OnInitDialog();
  CenterIfNotRestored(AfxGetMainWnd());
  uncoverSelection(*this);
  GetDlgItem(control::replacement)->SetFocus();
  // False tells Windows that the focus has been set here and must not be moved to the first
  // control.
  return false;
}

void SpellingDialog::fillScopes() {
  CComboBox& list = *GetDlgItem<CComboBox>(control::scope);
  list.ResetContent();
  for (const WritingScope each : scopes_.all) {
    const int place = list.AddString(loadString(nameOf(each, !selected_.empty())));
    if (each == scopes_.current) list.SetCurSel(place);
  }
}

/// The user may have gone to other words. Those that are being checked stay chosen.
void SpellingDialog::OnActivate(WPARAM isActive) {
  WVGDoc* const document = GetActiveVGDoc();
  // Nothing is gathered anew when the window loses activation, when another drawing is in front,
  // or when the user is still in the text that the tour has reached.
  if (!isActive.number() || !document || inDocument_.GetDocument() != document ||
      tour_.isAt(textInHand(*document)))
    return;
  const WritingScope now = scopes_.current;
  scopes_ = GetScopes(*document);
  scopes_.current = now;
  // The scope in use may no longer be offered for the new place. It is added again so that
  // fillScopes() can select it.
  if (std::ranges::count(scopes_.all, now) == 0) scopes_.all.push_back(now);
  // While the selected texts are being checked, the list of them must not be replaced.
  if (now != WritingScope::texts) selected_ = selectedTexts(*document);
  fillScopes();
}

bool SpellingDialog::advance() {
  // Words with a replacement for all places are changed without asking, and the search goes on.
  // After "teh" was replaced everywhere by "the", the window stops only at other errors.
  while (tour_.next(&spelling::nextError)) {
    const auto wanted = always_.find(tour_.words());
    if (wanted == always_.end()) return true;
    const std::string words = wanted->second;
    tour_.replace(words);
  }
  AfxMessageBox(loadString(texts::spellingDone), MB_OK | MB_ICONINFORMATION);
  return false;
}

bool SpellingDialog::goOn() {
  // Needs an open window, since either outcome acts on it: the next word is filled in or the
  // window ends.
  const bool isMore = advance();
  isMore ? showWord() : EndDialog(IDOK);
  return isMore;
}

void SpellingDialog::showWord() {
  const std::string wrong = tour_.words();
  SetDlgItemText(control::word, wrong);
  CListBox& list = *GetDlgItem<CListBox>(control::suggestions);
  list.ResetContent();
  const spelling::Dictionary* const dictionary = spelling::Dictionary::of(tour_.language());
  if (dictionary) {
    for (const std::string& each : dictionary->suggest(wrong)) list.AddString(each);
  }
  if (list.GetCount() > 0) list.SetCurSel(0);
  // Without suggestions the wrong word itself is proposed, ready to be edited by hand.
  SetDlgItemText(control::replacement, list.GetCount() > 0 ? list.GetText(0) : wrong);
  uncoverSelection(*this);
}

void SpellingDialog::chooseSuggestion() {
  const CListBox& list = *GetDlgItem<CListBox>(control::suggestions);
  // GetCurSel is -1 while no line is selected; the field then keeps what it has.
  if (list.GetCurSel() >= 0) SetDlgItemText(control::replacement, list.GetText(list.GetCurSel()));
}

void SpellingDialog::replace() {
  const std::string words = GetDlgItemText(control::replacement);
  // An unchanged word is left alone, so Enter on it merely goes on.
  if (words != tour_.words()) tour_.replace(words);
  goOn();
}

void SpellingDialog::replaceAll() {
  // Stored before replace(), which moves the tour on: by then words() would be the next error, and
  // advance() would already have passed later places.
  if (!tour_.words().empty()) always_[tour_.words()] = GetDlgItemText(control::replacement);
  replace();
}

void SpellingDialog::ignoreAll() {
  spelling::UserWords::instance().ignore(GetDlgItemText(control::word));
  goOn();
}

void SpellingDialog::add() {
  // A word that could not be saved is reported, but the check goes on.
  tools::report(spelling::UserWords::instance().add(GetDlgItemText(control::word)));
  goOn();
}

void SpellingDialog::chooseScope() {
  const int place = GetDlgItem<CComboBox>(control::scope)->GetCurSel();
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || place < 0) return;
  scopes_.current = scopes_.all[std::size_t(place)];
  // Whole texts come from the list kept earlier, because the selection now may be just the text
  // being corrected. The new tour then seeks its first error at once, which may also end the
  // check.
  tour_ = scopes_.current == WritingScope::texts && !selected_.empty()
              ? TextTour(selected_)
              : TextTour(*document, scopes_.current);
  goOn();
}

/// The drawing may have been closed, or another one come to the front.
void SpellingDialog::OnTimer() {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document || inDocument_.GetDocument() != document) EndDialog(IDCANCEL);
}
