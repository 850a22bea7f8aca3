// Words that are misspelt, looked for and replaced, as users do it.
#include <set>

#include "document/DocumentData.h"
#include "document/operations/Properties.h"
#include "effects/envelope/Envelope.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/CPresetManager.h"
#include "module/selection/StyleUse.h"
#include "module/writing/FindTextDialog.h"
#include "module/writing/SpellingDialog.h"
#include "names/dialogs/CheckSpelling.h"
#include "names/dialogs/FindText.h"
#include "names/dialogs/Thesaurus.h"
#include "spelling/Dictionary.h"
#include "spelling/UserWords.h"
#include "src/text/Writing.h"
#include "styles/WStyleList.h"
#include "tools/text/TextEditing.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListBox.h"

namespace writing {
namespace {

// Looks at spelling as a user sees it: marks are read from the pixels of the view, suggestions
// from the captions of the menu, and the dialogs are worked through their controls.
struct Spelling : Writing {
  Spelling() { spelling::Dictionary::of("en-US"); }

  // Asks for the caption as a menu does before it opens. A disabled command gives an empty string,
  // so it can't pass for a suggestion.
  std::string captionOf(UINT command) {
    CCmdUI ui(command);
    ui.DoUpdate(program.frame());
    return ui.isEnabled() ? ui.text() : "";
  }
  /// Whether the lower edge of a word has red in it.
  bool isMarked(WNodeHandle frame, int position) {
    // Pending messages and the picture have to be finished first; otherwise the pixels could still
    // show the state before the last change.
    program.settle();
    program.view().finishPicture();
    const auto line = textOf(frame)->layout()->caretLine({position});
    // The lower end of the caret before the given letter is taken from the layout to the drawing
    // and then to pixels. The mark is looked for from there to the right.
    const PixelPoint foot = hand.pixelOf(rounded(matrixOfText(frame).map(line->base)));
    // Looks at 7 columns and 4 rows, a small patch under one letter, so the marks of neighbouring
    // words stay out of it if the view is zoomed in far enough.
    for (int x = foot.x + 1; x < foot.x + 8; ++x) {
      for (int y = foot.y; y < foot.y + 4; ++y) {
        const std::uint32_t colour = test_input::colourAt(program.view(), {x, y});
        // The colour holds red in bits 16 to 23 and green in bits 8 to 15. Pure red, 0xFF0000,
        // gives 255 and 0 and counts; white gives 255 and 255 and doesn't.
        if ((colour >> 16 & 255) > 150 && (colour >> 8 & 255) < 120) return true;
      }
    }
    return false;
  }
  // Serves the tests of both dialogs, with the spelling dialog first. Throwing ends the test with
  // a reason when neither is open.
  CDialog& dialog() {
    CDialog* open = SpellingDialog::shown();
    if (!open) open = FindTextDialog::shown();
    if (!open) throw std::runtime_error("no dialog is open");
    return *open;
  }
  void press(int button) {
    // Settling afterwards matters because the tests read the dialog and the texts right after a
    // press.
    dialog().GetDlgItem<CButton>(button)->Click();
    program.settle();
  }
};

TEST_F(Spelling, AMisspeltWordIsMarkedAndCorrectedFromItsMenu) {
  const WNodeHandle text = writeAt(middle, "Tighen hte");
  // The zoom makes the mark large enough to be found in pixels. It is set again after typing,
  // since the text has become wider.
  program.view().ZoomMgr()->ZoomToRect(text.GetObjectBBox().grown(20'000));
  // In \"Tighen hte\" letter 1 lies in the first word and letter 8 in the second, where the caret
  // still stands.
  EXPECT_TRUE(isMarked(text, 1));
  EXPECT_FALSE(isMarked(text, 8)) << "it is still being typed";
  type(" nut");
  program.view().ZoomMgr()->ZoomToRect(text.GetObjectBBox().grown(20'000));
  // The word is finished now that another one follows, so its mark appears. Letter 12 lies in
  // \"nut\", which is spelt correctly.
  EXPECT_TRUE(isMarked(text, 8));
  EXPECT_FALSE(isMarked(text, 12));

  // The suggestions belong to the word at the caret, so it goes into \"hte\" before the menu is
  // asked.
  edited().SetCaret({0, 8});
  OnscreenText::current()->refresh();
  // The place of \"the\" among the suggestions isn't fixed, so their captions are searched. If it
  // isn't there, the command ends up behind the last suggestion.
  UINT command = cmd::firstSuggestion;
  while (command <= cmd::lastSuggestion && captionOf(command) != "the") ++command;
  ASSERT_TRUE(program.command(command));
  EXPECT_EQ(texts(), Words{"Tighen the nut"});
  EXPECT_FALSE(isMarked(text, 8));
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{"Tighen hte nut"});

  edited().SetCaret({0, 2});
  ASSERT_TRUE(program.command(cmd::addToDictionary));
  EXPECT_FALSE(isMarked(text, 1));
  // The added word is right from now on, so there is nothing to suggest for it.
  EXPECT_FALSE(program.command(cmd::firstSuggestion));
  // Another start finds it on the disk.
  spelling::UserWords::instance().forget();
  // Capital letters make no difference to an added word.
  EXPECT_TRUE(spelling::UserWords::instance().has("TIGHEN"));
}

TEST_F(Spelling, AnAddedWordIsRightWithEitherApostropheAndWhereItMayBeDivided) {
  // The first word has a typographic apostrophe and a soft hyphen in it, the second a plain
  // apostrophe and no hyphen. Adding the first must make both right.
  const WNodeHandle text = writeAt(middle, "O\u2019Bri\u00ADenn O'Brienn nut");
  edited().SetCaret({0, 2});
  ASSERT_TRUE(program.command(cmd::addToDictionary));
  // A second attempt is refused because the word is already known.
  EXPECT_FALSE(program.command(cmd::addToDictionary));
  // Counted in characters, position 12 is the B of the second word, which was never added itself.
  EXPECT_FALSE(isMarked(text, 12));
}

TEST_F(Spelling, WordsKeepTheirLanguageWhateverLookTheyTakeOver) {
  const WNodeHandle english = writeAt(at(-40, 20), "Assembly"), german = writeAt(middle, "Montage");
  TXT_SetAttributes language;
  language.character.language = "de-DE";
  // Only the language is named as set, so the other attributes of the text stay as they were.
  language.set = {text::Field::language};
  select({german});
  ASSERT_TRUE(ApplyTextAttributes(document(), language));
  select({english});
  constexpr int ofTexts = 13;
  CPresetManager& presets = CPresetManager::ofProgram();
  // A preset and a style are both made from the English text. Applying them to the German one, and
  // then copying the look directly, are three ways by which the language could wrongly come along.
  ASSERT_TRUE(presets.SavePreset(ofTexts, "Title", presets.find(ofTexts)->present(document())));
  ASSERT_TRUE(CreateStyleFromObject(document(), styles::Kind::artisticText, english));
  select({german});
  // The style that was just made is taken from the end of the list, so nothing may add another one
  // in between.
  const std::string style =
      document().version().data().styles->GetArrayOfNamedStyles().back()->GetName();
  ASSERT_TRUE(ApplyStyleToSelection(document(), style));
  EXPECT_EQ(lookAt(german, 0).language, "de-DE");
  ASSERT_TRUE(presets.ApplyPreset(document(), ofTexts, "Title"));
  EXPECT_EQ(lookAt(german, 0).language, "de-DE");
  ASSERT_TRUE(LogCopyStyle(document(), english, IDrawCopyStyleData::textAttributes));
  EXPECT_EQ(lookAt(german, 0).language, "de-DE");
}

TEST_F(Spelling, TheDialogGoesThroughAllTexts) {
  writeAt(at(-40, 20), "Tighen it");
  writeAt(at(-40, -20), "Tighen and loosn hte nut");
  select({});
  ASSERT_TRUE(program.command(cmd::checkSpelling));
  using namespace dialogs::CheckSpelling;
  EXPECT_EQ(dialog().GetDlgItemText(word), "Tighen");
  // The word in the dialog is selected in its text as well, so the user sees where it stands.
  EXPECT_EQ(OnscreenText::current()->stream().GetSelectedText(), "Tighen");
  dialog().SetDlgItemText(replacement, "Tighten");
  // Corrects \"Tighen\" in both texts at once, which is why the second text begins with \"loosn\"
  // and not with the same word again.
  press(replaceAll);
  EXPECT_EQ(dialog().GetDlgItemText(word), "loosn");
  press(ignore);
  EXPECT_EQ(dialog().GetDlgItemText(word), "hte");
  dialog().SetDlgItemText(replacement, "the");
  // The last correction ends the check with a message, so the answer has to be ready before the
  // button is pressed.
  User user(program.frame());
  user.answers("complete", IDOK);
  press(dialogs::CheckSpelling::replace);
  // The ignored word stays misspelt while those before and behind it are corrected.
  EXPECT_EQ(texts(), (Words{"Tighten it", "Tighten and loosn the nut"}));
  EXPECT_FALSE(SpellingDialog::shown());
}

TEST_F(Spelling, TheDrawingIsCheckedFromTheActivePageOnAndNotATextThatWasOnlyBegun) {
  writeAt(middle, "Tighen it");
  // The first text stays behind on the page before, and the new page is the active one.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  // The lower text is written before the upper one, so an order by creation would differ from the
  // order on the page.
  writeAt(at(-40, -20), "hte nut");
  writeAt(at(-40, 20), "loosn it");
  // A click starts a text that has no letters yet. Being edited doesn't make it the limit of the
  // check, as it would a text with words.
  beginAnew();
  hand.click(at(-40, 50));
  ASSERT_TRUE(OnscreenText::current());
  ASSERT_TRUE(program.command(cmd::checkSpelling));
  using namespace dialogs::CheckSpelling;
  // The active page comes first, from top to bottom, and then the other page. The last word isn't
  // ignored, since that would finish the check and bring up its message.
  for (const char* wrong : {"loosn", "hte", "Tighen"}) {
    EXPECT_EQ(dialog().GetDlgItemText(word), wrong);
    if (wrong != std::string("Tighen")) press(ignore);
  }
  press(IDCANCEL);
}

TEST_F(Spelling, SelectedTextsStayTheOnesThatAreCheckedWhileOneIsCorrected) {
  const WNodeHandle first = writeAt(at(-40, 20), "Tighen it");
  const WNodeHandle second = writeAt(at(-40, -20), "loosn it");
  const WNodeHandle other = writeAt(at(-40, -50), "hte nut");
  select({second, first});
  ASSERT_TRUE(program.command(cmd::checkSpelling));
  using namespace dialogs::CheckSpelling;
  auto& scopes = *dialog().GetDlgItem<CComboBox>(scope);
  EXPECT_EQ(scopes.GetLBText(scopes.GetCurSel()), "Selected text objects");
  // A set, because the test leaves open in which order the two texts come.
  std::set<std::string> wrong;
  for (int i = 0; i < 2; ++i) {
    wrong.insert(dialog().GetDlgItemText(word));
    // The second word is left as it is; ignoring it too would end the check.
    if (i == 0) press(ignore);
  }
  EXPECT_EQ(wrong, (std::set<std::string>{"Tighen", "loosn"}));
  // Choosing the same scope again starts the check anew. It must cover both texts, although
  // correcting one has changed what is selected, so a single press on ignore can't finish it.
  dialog().SendMessage(WM_COMMAND, {scope, CBN_SELCHANGE});
  EXPECT_TRUE(SpellingDialog::shown());
  press(ignore);
  ASSERT_TRUE(SpellingDialog::shown()) << "both are checked again";

  // Who has gone to another text finds its paragraphs in the list.
  ASSERT_TRUE(tools::editText({other}));
  // The dialog renews its list when the user comes back to it. A text being edited adds
  // \"Paragraph\", but the scope that was chosen stays.
  dialog().SendMessage(WM_ACTIVATE, true);
  EXPECT_GE(scopes.FindStringExact("Paragraph"), 0);
  EXPECT_EQ(scopes.GetLBText(scopes.GetCurSel()), "Selected text objects");
  press(IDCANCEL);
}

TEST_F(Spelling, EscapeInTheDrawingClosesTheDialogAlone) {
  const WNodeHandle text = writeAt(middle, "Tighen it");
  select({text});
  ASSERT_TRUE(program.command(cmd::checkSpelling));
  ASSERT_TRUE(SpellingDialog::shown());
  // The key goes to the view and not to the dialog. It may close only one thing, so the text is
  // still being edited afterwards.
  test_input::postKey(program.view(), VK_ESCAPE);
  program.settle();
  EXPECT_FALSE(SpellingDialog::shown());
  EXPECT_TRUE(OnscreenText::current());
}

TEST_F(Spelling, AnotherWordTakesThePlaceOfTheOneAtTheCaret) {
  writeAt(middle, "A quick turn");
  // Letter 4 lies inside \"quick\": the whole word around the caret is replaced without being
  // selected.
  edited().SetCaret({0, 4});
  User user(program.frame());
  // What to do in the dialog is set up beforehand, because the command doesn't return until the
  // dialog is closed.
  user.inDialog([](CDialog& dialog) {
    using namespace dialogs::Thesaurus;
    auto& list = *dialog.GetDlgItem<CListBox>(dialogs::Thesaurus::words);
    const int place = list.FindStringExact("speedy");
    ASSERT_GE(place, 0);
    dialog.SetDlgItemText(replacement, list.GetText(place));
    test_input::keyInDialog(VK_RETURN);
  });
  ASSERT_TRUE(program.command(cmd::replaceWord));
  EXPECT_EQ(texts(), Words{"A speedy turn"});
}

TEST_F(Spelling, WordsAreFoundAndReplacedInTheWholeDrawing) {
  writeAt(at(-40, 20), "bolt and Bolt");
  writeIn(at(-40, 0), at(40, -40), "a bolt\nbolts");
  writeAt(at(-40, -50), "bolt");
  select({});
  ASSERT_TRUE(program.command(cmd::replaceText));
  using namespace dialogs::FindText;
  // Capitals don't matter for this search: \"Bolt\" is found as well, and \"bolts\" by its first
  // four letters.
  dialog().SetDlgItemText(wanted, "bolt");
  program.settle();
  press(next);
  EXPECT_EQ(edited().GetSelection(), (text::Range{0, 4}));
  dialog().SetDlgItemText(dialogs::FindText::words, "nut");
  press(dialogs::FindText::replace);
  EXPECT_EQ(texts()[0], "nut and Bolt");
  // Replacing one word moves on to the next match, so the following press on next already leads
  // into the second text.
  EXPECT_EQ(edited().GetSelectedText(), "Bolt");
  press(next);
  EXPECT_EQ(edited().GetSelection(), (text::Range{2, 6}));
  dialog().SetDlgItemText(dialogs::FindText::words, "");
  // An empty replacement deletes the matches. Four are left: \"Bolt\", two in the framed text and
  // the one in the last text.
  press(replaceAll);
  // A free text without letters goes.
  EXPECT_EQ(texts(), (Words{"nut and ", "a \ns"}));
  EXPECT_THAT(dialog().GetDlgItemText(answer), testing::HasSubstr("4"));
  // One undo restores all the texts, including the one that had gone, but not the single
  // replacement made before.
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), (Words{"nut and Bolt", "a bolt\nbolts", "bolt"}));

  dialog().SetDlgItemText(wanted, "washer");
  program.settle();
  press(next);
  EXPECT_THAT(dialog().GetDlgItemText(answer), testing::HasSubstr("washer"));
  press(dialogs::FindText::close);
}

TEST_F(Spelling, WhileATextIsEditedOnlyThatIsSearched) {
  const WNodeHandle other = writeAt(at(-40, 20), "bolt");
  // The two long words differ only in their last letter. If the search text were cut to 150
  // letters, both would match and the second would be changed too.
  writeAt(at(-40, -20), std::string(150, 'x') + "y and " + std::string(150, 'x') + "z");
  edited().Select({0, 151});
  ASSERT_TRUE(program.command(cmd::replaceText));
  using namespace dialogs::FindText;
  // However long the selected words are, all of them are looked for.
  EXPECT_EQ(dialog().GetDlgItemText(wanted), std::string(150, 'x') + "y");
  dialog().SetDlgItemText(dialogs::FindText::words, "w");
  press(replaceAll);
  EXPECT_EQ(texts()[1], "w and " + std::string(150, 'x') + "z");
  dialog().SetDlgItemText(wanted, "bolt");
  program.settle();
  // The word exists only in the other text. The search must neither change that text nor open it.
  press(next);
  EXPECT_EQ(wordsIn(other), "bolt");
  EXPECT_NE(OnscreenText::current()->frame(), other);
  press(dialogs::FindText::close);
}

TEST_F(Spelling, ABentTextIsFoundOnItsPage) {
  const WNodeHandle text = writeAt(at(-40, 20), "bolt");
  select({text});
  ASSERT_TRUE(LogEnvelopeAdd(program.document()));
  // The page of the text is kept, because inserting another one makes that the active page.
  const document::NodeId page = program.document().version().data().activePage;
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_TRUE(program.command(cmd::findText));
  using namespace dialogs::FindText;
  dialog().SetDlgItemText(wanted, "bolt");
  program.settle();
  press(next);
  // The search has to turn back to the page of the text. There the bent text is selected as an
  // object.
  EXPECT_EQ(program.document().version().data().activePage, page);
  EXPECT_TRUE(program.document().selection().contains(text.GetStaticID()));
  press(dialogs::FindText::close);
}

}  // namespace
}  // namespace writing
