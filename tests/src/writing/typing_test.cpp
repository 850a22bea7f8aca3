// What happens to text while it is typed, and what else commands make of it.
#include "base/Files.h"
#include "base/Folders.h"
#include "document/operations/Objects.h"
#include "document/operations/text/TextLog.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "module/writing/FindTextDialog.h"
#include "module/writing/WritingScope.h"
#include "names/dialogs/AutoCorrectPage.h"
#include "names/dialogs/EditText.h"
#include "names/dialogs/FindText.h"
#include "names/dialogs/LineBreakPage.h"
#include "names/dialogs/TextEncoding.h"
#include "src/text/Writing.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CPropertySheet.h"

namespace writing {
namespace {

// The cases end in a space because a word is corrected once something ends it. The first pass has
// the three options off and leaves plain replacements such as "teh" to "the". The second has them
// on and expects the third column.
TEST_F(Writing, IsCorrectedAsTheOptionsSay) {
  WPrefsApp& options = preferences();
  const struct {
    const char* typed;
    const char* replaced;
    /// With all other corrections too.
    const char* corrected;
  } cases[] = {
      {"M8 (c) teh nut, ", "M8 © the nut, ", "M8 © the nut, "},
      {"see teh. ", "see the. ", "See the. "},
      {"THe end. is MM ", "THe end. is MM ", "The end. Is MM "},
      {"say \"yes\" it's ", "say \"yes\" it's ", "Say “yes” it’s "},
      {"one\nteh ", "one\nthe ", "One\nthe "},
      {"a1b x.y 3mm ", "a1b x.y 3mm ", "a1b x.y 3mm "},
  };
  // Counts on through both passes, so the twelve texts stand at heights from 40 down to -48, 8
  // apart, and no click lands where an earlier text was begun.
  int row = 0;
  for (const bool all : {false, true}) {
    options.SetCapitaliseSentences(all);
    options.SetCorrectTwoCapitals(all);
    options.SetTypographicQuotes(all);
    for (const auto& each : cases) {
      const WNodeHandle text = writeAt(at(-60, 40 - 8 * row++), each.typed);
      // The last case is the same in both columns: a word with a digit in it gets no capital, and
      // neither does the "y" after the stop in "x.y", where no space follows.
      EXPECT_EQ(wordsIn(text), all ? each.corrected : each.replaced);
    }
  }
  // A paragraph ends a word too.
  const WNodeHandle framed = writeIn(at(20, 0), at(60, -40), "teh\nnut");
  // The options are still on from the last pass, yet the replaced word is expected as "the" and
  // not "The".
  EXPECT_EQ(wordsIn(framed), "the\nnut");
  // Who meant what he typed takes the correction alone back, and writes on.
  double y = 40;
  // The list of replacements changes "teh", while "washer" can only be changed by the capital for
  // a sentence, which is still on. Undo has to take back either kind.
  for (const std::string typed : {"teh ", "washer "}) {
    writeAt(at(20, y -= 10), typed);
    ASSERT_TRUE(program.command(undo));
    // The space that set off the correction has to survive the undo. If undo took the typing back
    // as well, the text would be shorter than what was typed.
    EXPECT_EQ(texts().back(), typed);
    // Typed without another click, so this also shows that the text is still open with its caret
    // at the end: "teh " becomes "teh nut".
    test_input::type(program.view(), "nut");
    EXPECT_EQ(texts().back(), typed + "nut");
  }
}

TEST_F(Writing, IsCorrectedAsASecondStartOfTheProgramWasToldToo) {
  (void)writeAt(at(-60, 40), "teh ");
  // Written past the running program, after it has already corrected a word, as another running
  // copy would do it. A tab parts the wrong word from the right one.
  ASSERT_TRUE(replaceFile(folders::userData() / "replacements.txt", "dia\t⌀\n"));
  User user(program.frame());
  // What is to happen in the dialog is handed over before the command that opens it, because the
  // command returns only when the dialog has closed.
  user.inDialog([](CDialog& sheet) {
    CPropertyPage& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
    page.SetDlgItemText(dialogs::AutoCorrectPage::from, "mm2");
    page.SetDlgItemText(dialogs::AutoCorrectPage::to, "mm²");
    page.SendMessage(WM_COMMAND, dialogs::AutoCorrectPage::add);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::typingAssistantOptions));
  // Both entries have to work: the one from the file, which the running program did not write
  // itself, and the one added in the dialog. Saving the dialog's list over the file unread would
  // lose "dia".
  EXPECT_EQ(wordsIn(writeAt(at(-60, 0), "dia 8, mm2 ")), "⌀ 8, mm² ");
}

// The letters stand for bytes read with the Western code page. For example "ä" is byte E4 there,
// and E4 is "д" in the Cyrillic one, so the same bytes give "долт".
TEST_F(Writing, ThatWasOpenedWithAWrongEncodingIsReadAnew) {
  const struct {
    const char* taken;
    const char* language;
    const char* written;
  } cases[] = {{"äîëò М8", "Cyrillic", "долт М8"}, {"ùìåí M8", "Hebrew", "שלום M8"}};
  for (const auto& each : cases) {
    const WNodeHandle text = writeAt(middle, each.taken);
    ASSERT_TRUE(program.command(pickTool));
    User user(program.frame());
    user.inDialog([&each](CDialog& dialog) {
      auto& list = *dialog.GetDlgItem<CComboBox>(dialogs::TextEncoding::written);
      list.SetCurSel(list.FindString(each.language));
      // Choosing an entry by SetCurSel sends no notification, so the dialog is told by hand.
      // Without it the preview would not follow the choice.
      dialog.SendMessage(WM_COMMAND, WPARAM(dialogs::TextEncoding::written, CBN_SELCHANGE));
      EXPECT_EQ(dialog.GetDlgItemText(dialogs::TextEncoding::preview), each.written);
      test_input::keyInDialog(VK_RETURN);
    });
    ASSERT_TRUE(program.command(cmd::textEncoding));
    EXPECT_EQ(wordsIn(text), each.written);
    // Hebrew has to turn the direction of the text too, not just its letters. The string_view
    // makes this a comparison of characters instead of pointers.
    EXPECT_EQ(runsFromRight(text), std::string_view(each.language) == "Hebrew");
    // The next case writes at the same place, and a click there would otherwise meet this text.
    ASSERT_TRUE(program.command(cmd::deleteSelection));
  }
}

TEST_F(Writing, StaysTextOnWebPagesOnALayerOfItsOwn) {
  const WNodeHandle text = writeIn(at(-40, 30), at(40, -10), "one");
  select({text});
  // Looks the layer up anew at each call, from the first selected object, so something has to be
  // selected whenever it is called.
  const auto layer = [&] { return document().version().layerOf(*hand.objects().front())->id; };
  const document::NodeId before = layer();
  ASSERT_TRUE(program.command(cmd::bulletedList));
  // Taken after the bullets are set, so that the list's indents can be compared once the text has
  // been converted.
  const text::Indents listed = textOf(text)->story()->paragraph(0).format->indents;
  ASSERT_TRUE(program.command(cmd::webCompatibleText));
  EXPECT_TRUE(isWebText(text));
  EXPECT_EQ(textOf(text)->story()->paragraph(0).format->indents, listed);
  ASSERT_TRUE(program.command(undo));
  EXPECT_FALSE(isWebText(text));
  ASSERT_TRUE(program.command(redo));
  // The same command turns web text back into ordinary text, which has to return to the layer it
  // came from.
  select({text});
  ASSERT_TRUE(program.command(cmd::webCompatibleText));
  EXPECT_EQ(layer(), before);
}

TEST_F(Writing, OfAsiaBreaksWhereTheDrawingSaysSo) {
  const WNodeHandle old = writeIn(at(-60, 40), at(-20, 10), "螺丝");
  ASSERT_TRUE(program.command(pickTool));
  // Changes the rules through the options sheet. What is selected at the time decides whom they
  // concern: with nothing selected the drawing, otherwise the selected text.
  const auto forbid = [&](const char* sign) {
    User user(program.frame());
    user.inDialog([sign](CDialog& options) {
      CWnd* const page = dynamic_cast<CPropertySheet&>(options).GetActivePage();
      page->GetDlgItem(dialogs::LineBreakPage::notAtStart)->SetWindowText(sign);
      options.SendMessage(WM_COMMAND, IDOK);
    });
    constexpr int lineBreakPage = 71;
    EXPECT_TRUE(ShowOptionsSheet(lineBreakPage));
  };
  const auto forbiddenIn = [](const WNodeHandle& text) {
    // A story may have no rules at all, which counts here as no forbidden signs.
    const auto& rules = textOf(text)->story()->lineBreakRules();
    return rules ? rules->of("zh-CN")->notAtStart : U"";
  };
  select({});
  forbid("丝");
  const WNodeHandle fresh = writeIn(at(20, 40), at(60, 10), "螺丝");
  // The old text was written before the rule was set and the fresh one after it, and the drawing's
  // rule has to reach both.
  EXPECT_EQ(forbiddenIn(old), U"丝");
  EXPECT_EQ(forbiddenIn(fresh), U"丝");
  // What is selected can have rules of its own.
  ASSERT_TRUE(program.command(pickTool));
  select({old});
  forbid("螺");
  EXPECT_EQ(forbiddenIn(old), U"螺");
  // The fresh text keeps the drawing's rule, so the change made for the selected text has not
  // leaked into the drawing.
  EXPECT_EQ(forbiddenIn(fresh), U"丝");
}

TEST_F(Writing, LosesTheWordThatIsSelectedWhoeverFoundIt) {
  const WNodeHandle text = writeAt(middle, "n\u00ADut nut nut");
  // Characters 5 to 8, the end not included, are the second "nut", as the soft hyphen counts as a
  // character. The field for the wanted words is not filled in by the test, and no search is made
  // first.
  edited().Select({5, 8});
  ASSERT_TRUE(program.command(cmd::replaceText));
  FindTextDialog& dialog = *FindTextDialog::shown();
  dialog.SetDlgItemText(dialogs::FindText::words, "bolt");
  const auto replace = [&] {
    dialog.GetDlgItem<CButton>(dialogs::FindText::replace)->Click();
    program.settle();
  };
  replace();
  EXPECT_EQ(wordsIn(text), "n\u00ADut bolt nut");
  // These four characters are "nut" with its soft hyphen. The word has to be replaced although it
  // differs from a plain "nut" by that invisible sign.
  edited().Select({0, 4});
  replace();
  EXPECT_EQ(wordsIn(text), "bolt bolt nut");
  dialog.EndDialog(IDCANCEL);
}

TEST_F(Writing, IsReplacedEverywhereAfterASearchThatWasClosed) {
  for (const int y : {-20, 20}) {
    const WNodeHandle text = createArtisticText(document(), at(0, y), "nut");
    ASSERT_TRUE(LogObjectCreate({document(), {text}}));
  }
  // Asks for the dialog at each press, because it is closed and opened again in between and a kept
  // pointer would outlive it.
  const auto press = [&](int button) {
    FindTextDialog::shown()->GetDlgItem<CButton>(button)->Click();
    program.settle();
  };
  const auto open = [&](UINT command) {
    ASSERT_TRUE(program.command(command));
    FindTextDialog::shown()->SetDlgItemText(dialogs::FindText::wanted, "nut");
    FindTextDialog::shown()->SetDlgItemText(dialogs::FindText::words, "bolt");
    program.settle();
  };
  // A text that the user has opened himself is meant alone.
  writeAt(at(40, 0), "nut");
  open(cmd::replaceText);
  press(dialogs::FindText::replaceAll);
  press(dialogs::FindText::close);
  EXPECT_THAT(texts(), testing::ElementsAre("nut", "nut", "bolt"));

  ASSERT_TRUE(program.command(pickTool));
  select({});
  // The search goes to a text by itself. That text must not count as one the user opened, or the
  // replacement below would stop at it and leave the other "nut" as it is.
  open(cmd::findText);
  press(dialogs::FindText::next);
  press(dialogs::FindText::close);
  open(cmd::replaceText);
  press(dialogs::FindText::replaceAll);
  press(dialogs::FindText::close);
  EXPECT_THAT(texts(), testing::Each("bolt"));
}

TEST_F(Writing, ThatIsReplacedEverywhereGoesOnBeingFollowedByItsClones) {
  const WNodeHandle text = writeAt(at(0, 0), "nut");
  ASSERT_TRUE(program.command(pickTool));
  const document::Nodes clones{LogClone({document(), {text}}, at(0, 20))->front(),
                               LogClone({document(), {text}}, at(0, -20))->front()};
  // Words added at the end give this clone a text that differs from the original, so later edits
  // of the original no longer reach it.
  ASSERT_TRUE(LogTextEdit(clones[1], textOf(clones[1])->story()->replace({3, 3}, " A").story));
  // A clone stands before its original on purpose. The new words contain the wanted one, so
  // replacing a text twice would show as "nut M8 M8".
  const document::Nodes all{clones[0], text, clones[1]};
  EXPECT_EQ(ReplaceAllText(document(), all, "nut", "nut M8", true), 3);
  EXPECT_THAT(texts(), testing::UnorderedElementsAre("nut M8", "nut M8", "nut M8 A"));
  // The clone that still follows is no piece of its own, which leaves the original and the clone
  // with its own words.
  EXPECT_EQ(piecesOf(document(), WritingScope::drawing).size(), 2) << "to be corrected";
  ASSERT_TRUE(LogTextEdit(text, textOf(text)->story()->replace({0, 3}, "bolt").story));
  EXPECT_THAT(texts(), testing::UnorderedElementsAre("bolt M8", "bolt M8", "nut M8 A"));
  // Replacing all the words by nothing removes the text, and the clone that follows it goes too.
  EXPECT_EQ(ReplaceAllText(document(), {text}, "bolt M8", "", true), 1);
  EXPECT_THAT(texts(), testing::ElementsAre("nut M8 A")) << "it has words of its own";
}

TEST_F(Writing, InAWindowOfItsOwnIsSearchedAndReplacedThereToo) {
  const WNodeHandle text = writeAt(middle, "nut and nut");
  ASSERT_TRUE(program.command(pickTool));
  select({text});
  // Cancel comes first because it must leave "nut and nut" in place for the second round, which
  // needs the same words to replace.
  for (const int button : {IDCANCEL, IDOK}) {
    User user(program.frame());
    user.inDialog([&](CDialog& editor) {
      test_input::key(*editor.GetDlgItem(dialogs::EditText::words), 'H', {.control = true});
      ASSERT_TRUE(FindTextDialog::shown());
      FindTextDialog& dialog = *FindTextDialog::shown();
      dialog.SetDlgItemText(dialogs::FindText::wanted, "nut");
      dialog.SetDlgItemText(dialogs::FindText::words, "bolt");
      dialog.GetDlgItem<CButton>(dialogs::FindText::replaceAll)->Click();
      // The timer message is sent by hand, so the check need not wait for a real tick.
      editor.SendMessage(WM_TIMER, 1);
      EXPECT_EQ(editor.GetDlgItemText(dialogs::EditText::words), "bolt and bolt");
      editor.SendMessage(WM_COMMAND, button);
    });
    ASSERT_TRUE(program.command(cmd::editText));
    EXPECT_EQ(wordsIn(text), button == IDOK ? "bolt and bolt" : "nut and nut");
    // The test never closes the search dialog itself, so it has to go with the editor that opened
    // it, whichever button was pressed.
    EXPECT_FALSE(FindTextDialog::shown());
  }
}

}  // namespace
}  // namespace writing
