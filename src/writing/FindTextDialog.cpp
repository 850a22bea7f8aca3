#include "module/writing/FindTextDialog.h"

#include "application/text/OnscreenText.h"
#include "base/Country.h"
#include "base/Strings.h"
#include "document/OneStep.h"
#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "module/selection/UncoveredSelection.h"
#include "module/selection/text/EditedText.h"
#include "module/selection/text/OtherWords.h"
#include "module/writing/Writing.h"
#include "names/commands.h"
#include "names/dialogs/FindText.h"
#include "names/texts/writing.h"
#include "text/Search.h"
#include "tools/base/Creation.h"
#include "tools/text/TextEditing.h"
#include "windows/controls/CEdit.h"

namespace control = dialogs::FindText;

namespace {

constexpr int watchTime = 300;

FindTextDialog& theDialog() {
  static FindTextDialog one;
  return one;
}

}  // namespace

int ReplaceAllText(WVGDoc& document, const document::Nodes& texts, std::string_view wanted,
                   std::string_view words, bool matchesCase) {
  int count = 0;
  const auto replace = [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::findTextStep));
    // All are read first: clones go along with their originals.
    std::vector<std::pair<WNodeHandle, std::shared_ptr<const text::Story>>> changed;
    for (const WNodeHandle& text : texts) {
      auto [story, here] = withReplacedWords(text, wanted, words, matchesCase);
      count += here;
      if (here > 0 && !isSaidByOther(text, texts)) changed.emplace_back(text, std::move(story));
    }
    Result logged;
    for (const auto& [text, story] : changed) {
      // A group of clones loses what its original loses.
      if (!text) continue;
      logged = logOtherWords(text, story);
      if (!logged) return logged;
    }
    return logged;
  };
  tools::report(
      withEditedText(document, [&] { return document::allOrNothing(document, replace); }));
  return count;
}

FindTextDialog* FindTextDialog::shown() {
  return theDialog().GetSafeHwnd() ? &theDialog() : nullptr;
}

FindTextDialog::FindTextDialog() : WTrackingDlg(dialogs::findText) {}

const MessageMap& FindTextDialog::GetMessageMap() const {
  using Dialog = FindTextDialog;
  static const auto map = MessageMapOf<Dialog>(WTrackingDlg::GetMessageMap())
                              .command(control::next, &Dialog::findNext)
                              .command(control::replace, &Dialog::replace)
                              .command(control::replaceAll, &Dialog::replaceAll)
                              .command(control::matchCase, &Dialog::OnChange)
                              .control(EN_CHANGE, control::wanted, &Dialog::OnChange)
                              .message(WM_TIMER, &Dialog::OnTimer);
  return map;
}

void FindTextDialog::open(WVGDoc& document, bool replaces) {
  FindTextDialog& dialog = theDialog();
  dialog.begin(document, replaces);
  if (!dialog.GetSafeHwnd()) {
    dialog.Create(dialogs::findText);
    return;
  }
  dialog.showMode();
  dialog.SetActiveWindow();
}

void FindTextDialog::begin(WVGDoc& document, bool replaces) {
  inDocument_ = document.handle(document::pagesRoot);
  replaces_ = replaces;
  TEXT* const text = textInHand(document);
  // What was found last is being edited, but the user goes on in the whole drawing, even if the
  // window was closed meanwhile.
  const WNodeHandle before = alone_;
  if (!GetSafeHwnd())
    alone_ = text && !(found_ && text == textOf(found_)) ? text->FirstFrame() : WNodeHandle();
  if (text && text->HasSelection()) {
    const std::string selected = text->GetSelectedText();
    if (selected.find('\n') == std::string::npos) wanted_ = selected;
  }
  if (alone_ != before || !tour_.isWhereUserIs(document)) tour_ = {};
}

bool FindTextDialog::OnInitDialog() {
  showMode();
  SetTimer(1, watchTime);
  WTrackingDlg::OnInitDialog();
  GetDlgItem(control::wanted)->SetFocus();
  return false;
}

void FindTextDialog::OnCancel() {
  words_ = GetDlgItemText(control::words);
  WTrackingDlg::OnCancel();
}

void FindTextDialog::showMode() {
  SetWindowText(loadString(replaces_ ? texts::findTextTitleReplace : texts::findTextTitle));
  SetDlgItemText(control::wanted, wanted_);
  GetDlgItem<CEdit>(control::wanted)->SelectAll();
  SetDlgItemText(control::words, words_);
  CheckDlgButton(control::matchCase, matchesCase_);
  for (const int id : {control::wordsLabel, control::words, control::replace, control::replaceAll})
    showItem(id, replaces_);
  OnChange();
}

void FindTextDialog::OnChange() {
  const std::pair before(wanted_, matchesCase_);
  wanted_ = GetDlgItemText(control::wanted);
  matchesCase_ = IsDlgButtonChecked(control::matchCase) != 0;
  for (const int id : {control::next, control::replace, control::replaceAll})
    enableItem(id, !wanted_.empty());
  if (before != std::pair(wanted_, matchesCase_)) tour_ = {};
  tell({});
}

void FindTextDialog::tell(const std::string& answer) {
  SetDlgItemText(control::answer, answer);
}

TextTour::Search FindTextDialog::search() const {
  return
      [wanted = wanted_, matchesCase = matchesCase_](const text::Story& story, int from, int end) {
        const auto found = text::find(story, wanted, from, matchesCase);
        return found && found->end <= end ? found : std::nullopt;
      };
}

void FindTextDialog::beginTour(WVGDoc& document) {
  if (!tour_.pieces().empty()) return;
  // Also those that are locked: they stay as they are, but the user may look for them.
  tour_ = TextTour(
      wholeTexts(alone_ ? document::Nodes{alone_} : textsFree(document, document::toChoose)));
  hasFound_ = false;
}

bool FindTextDialog::findNext() {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || wanted_.empty()) return false;
  tell({});
  beginTour(*document);
  // The user may have put the caret somewhere else.
  if (const TEXT* const text = textInHand(*document)) tour_.goTo(*text, text->GetSelection().end);
  const auto goOn = [&] {
    hasFound_ = tour_.next(search());
    if (hasFound_) uncoverSelection(*this);
    if (hasFound_ && !alone_) rememberFound(*document);
    return hasFound_;
  };
  const bool wasAny = hasFound_;
  if (goOn()) return true;
  // What stands before the place where the search began has not been looked at yet, nor has what
  // was written since.
  tour_ = {};
  beginTour(*document);
  if (!wasAny && goOn()) return true;
  tell(wasAny ? loadString(texts::findTextNoMore)
              : filled(loadString(texts::findTextNotFound), {wanted_}));
  if (wasAny && !alone_) tools::endTextEditing();
  return false;
}

void FindTextDialog::rememberFound(WVGDoc& document) {
  const TEXT* const text = textInHand(document);
  found_ = text ? text->FirstFrame() : WNodeHandle();
  textLeft_ = onscreenTextChanged().listen([this] {
    const OnscreenText* const edited = OnscreenText::current();
    if (!edited || &edited->stream() != textOf(found_)) found_ = {};
  });
}

/// What the user has selected, whoever found it; bent text is only selected by the search.
void FindTextDialog::replace() {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || wanted_.empty()) return;
  beginTour(*document);
  const std::string words = GetDlgItemText(control::words);
  if (TEXT* const text = textInHand(*document)) {
    const text::Range selected = text->GetSelection();
    if (text::find(*text->story(), wanted_, selected.begin, matchesCase_) == selected) {
      const auto change = [&](TEXT& in) { return in.ReplaceSelection(words); };
      OnscreenText* const edited = OnscreenText::of(*document);
      hasFound_ = edited ? edited->change(change) : change(*text);
    }
  } else if (!tour_.words().empty() && !tour_.replace(words)) {
    findNext();
    return tell(loadString(texts::findTextLocked));
  }
  findNext();
}

void FindTextDialog::replaceAll() {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || wanted_.empty()) return;
  if (textInDialog()) {
    // Its window decides what becomes of the changes.
    const int here =
        replaceWords(textInDialog(), wanted_, GetDlgItemText(control::words), matchesCase_);
    return tellReplaced(here);
  }
  const document::Nodes texts =
      alone_ ? document::Nodes{alone_} : textsFree(*document, document::toSelect);
  const std::string words = GetDlgItemText(control::words);
  const int count = ReplaceAllText(*document, texts, wanted_, words, matchesCase_);
  if (count > 0 && !alone_) wordsReplaced().tell({wanted_, words, matchesCase_});
  tellReplaced(count, !alone_ && isInLockedText(*document));
}

bool FindTextDialog::isInLockedText(const WVGDoc& document) const {
  const document::Version& version = document.version();
  return std::ranges::any_of(textsFree(document, document::toChoose), [&](const WNodeHandle& each) {
    const document::Node& node = *version.find(each.GetStaticID());
    return !isFree(version, node, document::toChange) &&
           text::find(*node.details->story, wanted_, 0, matchesCase_);
  });
}

void FindTextDialog::tellReplaced(int count, bool isLeftInLocked) {
  tour_ = {};
  std::string answer;
  if (count > 1) answer = filled(loadString(texts::findTextReplaced), {withSeparators(count)});
  if (count == 1) answer = loadString(texts::findTextOneReplaced);
  if (count == 0 && !isLeftInLocked)
    answer = filled(loadString(texts::findTextNotFound), {wanted_});
  if (isLeftInLocked) answer += (answer.empty() ? "" : " ") + loadString(texts::findTextLocked);
  tell(answer);
}

void FindTextDialog::OnTimer() {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document || inDocument_.GetDocument() != document) return EndDialog(IDCANCEL);
  // It was opened for that text alone.
  const TEXT* const text = textInHand(*document);
  if (alone_ && (!text || text != textOf(alone_))) EndDialog(IDCANCEL);
}

void addFindTextCommands(DocumentCommands& map) {
  map.command(cmd::findText, [](WVGDoc& document) { FindTextDialog::open(document, false); })
      .command(cmd::replaceText, [](WVGDoc& document) { FindTextDialog::open(document, true); });
}
