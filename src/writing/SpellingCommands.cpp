// What the menu of a misspelt word offers, and the commands that go through texts.

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Country.h"
#include "base/Text.h"
#include "module/docview/WVGView.h"
#include "module/selection/text/TextAttributes.h"
#include "module/writing/SpellingDialog.h"
#include "module/writing/TextLanguageDialog.h"
#include "module/writing/ThesaurusDialog.h"
#include "module/writing/Writing.h"
#include "module/writing/WritingScope.h"
#include "names/commands.h"
#include "spelling/Checking.h"
#include "spelling/Dictionary.h"
#include "spelling/DictionaryFiles.h"
#include "spelling/UserWords.h"
#include "tools/base/Creation.h"

namespace {

// Both ends of the range of commands count, hence the one added.
constexpr std::size_t mostOffered = cmd::lastSuggestion - cmd::firstSuggestion + 1;

/// The word at the caret, or that is selected.
struct Spelt {
  text::Range range;
  std::string word;
  std::string language;
};

// Gives nothing when no text is edited, when no word is at the place, or when the selection runs
// past the word. With a word from 4 to 7, a selection from 4 to 6 is accepted and one from 4 to 9
// is not.
std::optional<Spelt> wordInHand(const WVGDoc& document) {
  const OnscreenText* const edited = OnscreenText::of(document);
  if (!edited) return std::nullopt;
  const text::Story& story = *edited->stream().story();
  const text::Range selected = edited->stream().GetSelection();
  const text::Range word = spelling::wordAround(story, selected.begin);
  if (word.isEmpty() || selected.end > word.end) return std::nullopt;
  // The language at the first letter stands for the whole word, even if it changes further on.
  const text::Place place = story.place(word.begin);
  return Spelt{word, story.text(word),
               story.paragraph(place.paragraph).formatAt(place.offset)->language};
}

// Builds on wordInHand and drops words that are spelt correctly, so the commands for errors need
// no check of their own.
std::optional<Spelt> errorInHand(const WVGDoc& document) {
  auto spelt = wordInHand(document);
  if (!spelt || !spelling::isMisspelt(toUtf32(spelt->word), spelt->language)) return std::nullopt;
  return spelt;
}

/// Finding them takes a while, and each entry of the menu asks.
const std::vector<std::string>& suggestionsFor(const Spelt& spelt) {
  // Remembers the last word only. The range is not compared, as the same word elsewhere has the
  // same suggestions. The reference returned stays valid, but its content changes with the next
  // call for another word or language.
  static Spelt last;
  static std::vector<std::string> found;
  if (last.word != spelt.word || last.language != spelt.language) {
    spelling::Dictionary* const dictionary = spelling::Dictionary::of(spelt.language);
    // Without a dictionary the list is empty, and that answer is remembered too.
    found = dictionary ? dictionary->suggest(spelt.word) : std::vector<std::string>();
    last = spelt;
  }
  return found;
}

template <class Change>
void changeWord(WVGDoc& document, const Spelt& spelt, Change&& change) {
  // The document must have a text under editing, and the range must come from its present story,
  // since it is selected as it stands. The result of the change is handed back to OnscreenText.
  OnscreenText::of(document)->change([&](TEXT& text) {
    text.Select(spelt.range);
    return change(text);
  });
  if (WVGView* const view = GetActiveVGView()) view->GetTransientObjectMgr().UpdateObjects();
}

void correct(WVGDoc& document, UINT command) {
  // The word and its suggestions are looked up again instead of being taken from the menu, so the
  // place is checked against the list as it is now.
  const auto spelt = errorInHand(document);
  const std::size_t place = command - cmd::firstSuggestion;
  if (!spelt || place >= suggestionsFor(*spelt).size()) return;
  // Copied, because the list is static and a later call for another word would overwrite it during
  // the change.
  const std::string word = suggestionsFor(*spelt)[place];
  changeWord(document, *spelt, [&](TEXT& text) { return text.ReplaceSelection(word); });
}

void updateCorrection(WVGDoc& document, CCmdUI& ui) {
  const auto spelt = errorInHand(document);
  const std::size_t place = ui.m_nID - cmd::firstSuggestion;
  // Entries beyond the suggestions are emptied and disabled: with three suggestions, places 0 to 2
  // get words and the rest get no text.
  const bool isOffered = spelt && place < std::min(mostOffered, suggestionsFor(*spelt).size());
  ui.SetText(isOffered ? suggestionsFor(*spelt)[place] : "");
  ui.Enable(isOffered);
}

void updateWithError(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(errorInHand(document).has_value());
}

void addWord(WVGDoc& document) {
  // Adding gives a result that is reported, while ignoring a word has none to show.
  if (const auto spelt = errorInHand(document))
    tools::report(spelling::UserWords::instance().add(spelt->word));
}

void ignoreWord(WVGDoc& document) {
  if (const auto spelt = errorInHand(document)) spelling::UserWords::instance().ignore(spelt->word);
}

// Languages

TXT_SetAttributes inLanguage(const std::string& language) {
  TXT_SetAttributes change;
  change.character.language = language;
  change.set = {text::Field::language};
  return change;
}

const std::vector<std::string>& offeredLanguages() {
  // Asked for once, so that a place in the menu means the same language when it is drawn and when
  // it is chosen.
  static const std::vector<std::string> all = spelling::languages();
  return all;
}

/// Of the word in hand or, where letters are selected, of those.
void ApplyTextLanguage(WVGDoc& document, UINT command) {
  const std::size_t place = command - cmd::firstDictionary;
  const OnscreenText* const edited = OnscreenText::of(document);
  // The range of commands may be longer than the list of languages; places beyond its end do
  // nothing.
  if (!edited || place >= offeredLanguages().size()) return;
  const TXT_SetAttributes change = inLanguage(offeredLanguages()[place]);
  const auto spelt = wordInHand(document);
  // With a mere caret, the word around it is selected for the change and the caret is put back
  // afterwards. With a selection, or with no word at the caret, ApplyTextAttributes decides what
  // is changed.
  if (spelt && !edited->stream().HasSelection()) {
    const text::Range caret = edited->stream().GetSelection();
    changeWord(document, *spelt, [&](TEXT& text) {
      const bool isDone = text.ApplyAttributes(change);
      // Setting a language leaves the number of letters alone, so the old position still fits.
      text.Select(caret);
      return isDone;
    });
  } else {
    tools::report(ApplyTextAttributes(document, change));
  }
}

void updateLanguage(WVGDoc& document, CCmdUI& ui) {
  const std::size_t place = ui.m_nID - cmd::firstDictionary;
  const bool isOffered = OnscreenText::of(document) && place < offeredLanguages().size();
  ui.SetText(isOffered ? nameOfDialect(offeredLanguages()[place]) : "");
  ui.Enable(isOffered);
  const TXT_Attributes& now = GetCurrentTextAttributes(document);
  // isOffered comes first because it also guards the index into the list. The check mark needs a
  // language among the current attributes.
  ui.SetCheck(isOffered && now.has(text::Field::language) &&
              now.character.language == offeredLanguages()[place]);
}

void SetWritingToolsLanguage(WVGDoc& document) {
  const TXT_Attributes& now = GetCurrentTextAttributes(document);
  // Begins without a language when the current attributes name none. If it is still empty after
  // OK, nothing is applied.
  TextLanguageDialog dialog(now.has(text::Field::language) ? now.character.language : "");
  if (dialog.DoModal() == IDOK && !dialog.language.empty())
    tools::report(ApplyTextAttributes(document, inLanguage(dialog.language)));
}

void updateThesaurus(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(textInHand(document) != nullptr);
}

}  // namespace

void addSpellingCommands(DocumentCommands& map) {
  // The commands given as ranges share one handler each, which subtracts the first id to get the
  // place in its list. The ids of a range must therefore be consecutive.
  map.command(cmd::checkSpelling, &SpellingDialog::begin)
      .update(cmd::checkSpelling, [](WVGDoc&, CCmdUI& ui) { ui.Enable(); })
      .command(cmd::replaceWord, &ThesaurusDialog::run)
      .update(cmd::replaceWord, &updateThesaurus)
      .commands(cmd::firstSuggestion, cmd::lastSuggestion, &correct)
      .updates(cmd::firstSuggestion, cmd::lastSuggestion, &updateCorrection)
      .command(cmd::addToDictionary, &addWord)
      .update(cmd::addToDictionary, &updateWithError)
      .command(cmd::ignoreWord, &ignoreWord)
      .update(cmd::ignoreWord, &updateWithError)
      .command(cmd::markIgnoredWords,
               [](WVGDoc&) { spelling::UserWords::instance().stopIgnoring(); })
      .update(
          cmd::markIgnoredWords,
          [](WVGDoc&, CCmdUI& ui) { ui.Enable(spelling::UserWords::instance().isIgnoringAny()); })
      .commands(cmd::firstDictionary, cmd::lastDictionary, &ApplyTextLanguage)
      .updates(cmd::firstDictionary, cmd::lastDictionary, &updateLanguage)
      .command(cmd::textLanguage, &SetWritingToolsLanguage)
      .update(cmd::textLanguage, [](WVGDoc& document, CCmdUI& ui) {
        ui.Enable(!currentText(document).texts.empty());
      });
}
