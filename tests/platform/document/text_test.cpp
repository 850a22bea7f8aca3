// Texts of a document: typing, selecting, and what undo brings back.
#include <gtest/gtest.h>

#include "document/BegunText.h"
#include "document/Log.h"
#include "document/TEXT.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextData.h"
#include "harness/Unlogged.h"
#include "names/commands.h"
#include "platform/document/Dump.h"
#include "text/Sizes.h"

using document::NodeId;
using text::Step;

namespace {

// Edits texts through TEXT and checks the story, caret, selection and undo history that result.
// add() puts a text on the active layer and logs its creation as one undo step; the tests then
// change it. What is typed through TEXT gathers in an undo record until log() hands it to the
// history, so typed words must be logged before history.Undo() can take them back. Other changes
// go straight to document::log, while Unlogged::edit alters the document without a step.
class Texts : public testing::Test {
 protected:
  // Declared first because history and begun are built from it, and members are initialised in the
  // order of their declaration.
  ZAdadTransDoc document;
  CTransactionMgr& history = *document.GetTransactionMgr();
  const document::BegunText begun{document};

  text::CharacterFormat noto() {
    text::CharacterFormat format;
    for (text::Type& type : format.types) type.family = "Noto Sans";
    return format;
  }
  TEXT& add(std::string_view words, text::Frame frame = {}) {
    NodeId id = 0;
    // The text is made without a step and logged as createObject afterwards, so its creation is a
    // step that tests can find at the bottom of the history.
    EXPECT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      const auto layer = document::Spot::frontOf(draft.version().data().activeLayer);
      id = addText(draft, text::Story::of(words, noto()), std::move(frame), {}, layer);
      return Result();
    }));
    EXPECT_TRUE(document::log(document::Subject(document, {document.handle(id)}),
                              document::Operation::createObject));
    return *document.text(id);
  }
  static text::Frame box(std::int32_t width, std::int32_t height) {
    text::Frame frame;
    frame.kind = text::Frame::Kind::box;
    frame.width = width;
    frame.height = height;
    return frame;
  }
  /// As the program does after each key.
  void log(TEXT& text) {
    // Null when nothing waits to be logged, for instance while an input method is still composing;
    // the call then does nothing.
    const TEXT_GLOBALUNDORECORD* record = text.GetUndoRecord();
    if (!record) return;
    IDrawTextUndoData data{record->frame, *record};
    EXPECT_TRUE(document::log(document, document::Operation::type, data));
    // Logging must use up the record. If it stayed, the next call would log the same letters
    // again.
    EXPECT_FALSE(text.GetUndoRecord());
  }
  // Sends one byte at a time, so it suits ASCII words only. Letters that take several bytes in
  // UTF-8 must go to Type() whole, as the tests with Hebrew and Japanese do.
  void type(TEXT& text, std::string_view words) {
    for (const char c : words) {
      EXPECT_TRUE(text.Type({&c, 1}));
      log(text);
    }
  }
};

// Fourteen keys mean fourteen calls of log() but three undo steps: "Turn ", "the " and "shaft". A
// blank belongs to the word before it, so the second undo leaves "Turn " with the caret at offset
// 5, behind the blank.
TEST_F(Texts, TypingIsUndoneWordByWordAndLeavesTheCaretThere) {
  TEXT& text = add("");
  type(text, "Turn the shaft");
  EXPECT_EQ(text.story()->text(), "Turn the shaft");
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(text.story()->text(), "Turn the ");
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(text.story()->text(), "Turn ");
  EXPECT_EQ(text.GetCaret(), (text::Place{0, 5}));
  // After an undo, typing begins a step of its own.
  type(text, "it");
  // Had "it" been joined to the step of "Turn ", this undo would have emptied the text.
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(text.story()->text(), "Turn ");
  // Words that are written over others go at once.
  text.Select({0, 4});
  type(text, "Lift");
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(text.story()->text(), "Turn ");
  ASSERT_TRUE(history.Undo());
  EXPECT_TRUE(text.IsEmpty());
  EXPECT_EQ(history.CanUndoTransaction(), document::Operation::createObject);
}

TEST_F(Texts, AllThatIsDoneCanBeUndoneAndRedoneToTheSameBytes) {
  TEXT& text = add("one two\nthree", box(300'000, 60'000));
  const WNodeHandle second = add("four", box(300'000, 200'000)).FirstFrame();
  std::vector<std::string> states;
  // Keeps the dump from before each change, so states[i] is the document after i steps. A change
  // that did nothing would make the later comparison worthless, hence the check that the dump
  // differs.
  const auto step = [&](const std::function<void()>& change) {
    states.push_back(drawing::dump(document));
    change();
    // Returns at once when no record waits, so changes made through TEXT and those that call
    // document::log themselves can share this lambda.
    log(text);
    EXPECT_NE(drawing::dump(document), states.back()) << "step " << states.size();
  };
  TXT_SetAttributes bold;
  bold.character.types[0].style.weight = 700;
  bold.paragraph.alignment = text::Alignment::centre;
  // Names the fields that are meant to be applied; the others in the structure merely hold their
  // defaults.
  bold.set = {text::Field::weight, text::Field::alignment};

  step([&] { text.SetCaret({0, 3}), text.Delete(Step::previousWord); });
  step([&] { text.SelectUnitAt(1, TEXT::Unit::word), text.ApplyAttributes(bold); });
  step([&] {
    IDrawTextLinkFramesData data{text.FirstFrame(), second, {}, {}};
    EXPECT_TRUE(document::log(document, document::Operation::linkFrames, data));
  });
  step([&] { text.SetCaret({1, 0}), text.Paste(text.story()->copy({0, 5})); });
  step([&] { text.SelectAll(), text.ChangeCase(text::Case::upper); });
  step([&] {
    IDrawTextColumnsData data{Each<TXT_Columns>::alike({{{100'000, 20'000}, {0, 0}}, true})};
    EXPECT_TRUE(
        document::log(document::Subject(document, {second}), document::Operation::columns, data));
  });
  step([&] {
    EXPECT_TRUE(
        document::log(document::Subject(document, {second}), document::Operation::separateFrames));
  });
  step([&] { text.SelectAll(), text.DeleteSelection(); });
  // The state after the last step. Eight steps thus leave nine states.
  states.push_back(drawing::dump(document));

  // Nine states need eight undos: i starts at 8 and is lowered before the body runs, so the first
  // pass compares with states[7]. One undo for each state also shows that no two steps were
  // joined.
  for (std::size_t i = states.size() - 1; i-- > 0;) {
    ASSERT_TRUE(history.Undo());
    EXPECT_EQ(drawing::dump(document), states[i]) << "undone to " << i;
  }
  for (std::size_t i = 1; i < states.size(); ++i) {
    ASSERT_TRUE(history.Redo());
    EXPECT_EQ(drawing::dump(document), states[i]) << "redone to " << i;
  }
}

// Half of an outline lies outside the edge it follows, so a width of 20'000 may widen the box by
// 10'000 on each side and no further.
TEST_F(Texts, TakeNoMoreRoomThanTheirOutlinesNeed) {
  const WNodeHandle text = add("Hole").FirstFrame();
  const Rect bare = text.GetPreviewBBox();
  EXPECT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.change(text.GetStaticID(), [](document::Node& node) {
      node.outline = std::make_shared<fills::Outline>(20'000, colour::Colour::black());
    });
    return Result();
  }));
  EXPECT_EQ(text.GetPreviewBBox(), bare.grown(10'000));
}

// Ten rounds log an insertion and a deletion of 200'000 letters each. If the history did not count
// what they take up, far more than nine steps could still be undone at the end. At least one must
// survive, so the limit may drop old steps but not the newest.
TEST_F(Texts, LongOnesCountForTheMemoryOfTheHistory) {
  TEXT& text = add("");
  history.SetMemoryAllowed(50'000'000);
  const std::string words(200'000, 'x');
  for (int i = 0; i < 10; ++i) {
    ASSERT_TRUE(text.ReplaceSelection(words));
    log(text);
    text.SelectAll();
    ASSERT_TRUE(text.DeleteSelection());
    log(text);
  }
  int steps = 0;
  while (history.Undo()) ++steps;
  EXPECT_GT(steps, 0);
  EXPECT_LT(steps, 10);
}

TEST_F(Texts, SelectionsFollowWhatIsChanged) {
  TEXT& text = add("Lift the cover off");
  text.SetCaret({0, 5});
  EXPECT_TRUE(text.ExtendSelectionBy(Step::nextWord));
  EXPECT_EQ(text.GetSelectedText(), "the ");
  // With a selection, a move to the left goes to its start at 5, not one letter back from its end
  // at 9.
  EXPECT_TRUE(text.MoveCaret(Step::left));
  EXPECT_EQ(text.GetCaret().offset, 5);

  // What a program does in between leaves the user's caret at its letter.
  ASSERT_TRUE(text.BeginEdit(TEXT::EditState::onScreen));
  text.Select({9, 14});
  text.EndEdit();
  // The program's edit has a caret of its own. Its four letters at the front push "cover" from 9
  // to 13, and the user's selection has to move along.
  ASSERT_TRUE(text.BeginEdit(TEXT::EditState::byProgram));
  text.SetCaret({0, 0});
  EXPECT_TRUE(text.ReplaceSelection("Now "));
  text.EndEdit();
  ASSERT_TRUE(text.BeginEdit(TEXT::EditState::onScreen));
  EXPECT_EQ(text.GetSelectedText(), "cover");

  // With both flags false the search ignores case, so "OFF" finds "off".
  EXPECT_TRUE(text.FindText("OFF", false, false));
  EXPECT_TRUE(text.ChangeCase(text::Case::upper));
  EXPECT_EQ(text.GetSelectedText(), "OFF");
  // The only match is the one already selected, and the search goes on behind it without starting
  // again from the top.
  EXPECT_FALSE(text.FindText("off", false, false));
}

TEST_F(Texts, TypingGoesOnInAWordWhoseCaseWasChanged) {
  TEXT& text = add("Turn the bolt");
  // Between the t and the h of "the". Without a selection the whole word changes case, and the
  // caret must keep its place inside it for the x to land there.
  text.SetCaret({0, 6});
  EXPECT_TRUE(text.ChangeCase(text::Case::upper));
  EXPECT_TRUE(text.Type("x"));
  EXPECT_EQ(text.story()->text(), "Turn TxHE bolt");
}

TEST_F(Texts, WhatIsChosenAtTheCaretHoldsForTheNextLetters) {
  TEXT& text = add("ab");
  TXT_SetAttributes large;
  large.character.types[0].size = text::fromPoints(30);
  large.set = {text::Field::size};
  text.SetCaret({0, 1});
  // Nothing is selected, so no letter changes yet; the size waits at the caret. It has to outlast
  // the first letter, since y must get it as well as x.
  EXPECT_TRUE(text.ApplyAttributes(large));
  EXPECT_EQ(text.GetSelectionAttributes().character.types[0].size, text::fromPoints(30));
  EXPECT_TRUE(text.Type("x") && text.Type("y"));
  const auto sizeAt = [&](int offset) {
    return text.GetCharacterAttributes({0, offset}).character.types[0].size;
  };
  EXPECT_EQ(sizeAt(0), text::fromPoints(12));
  EXPECT_EQ(sizeAt(1), text::fromPoints(30));
  EXPECT_EQ(sizeAt(2), text::fromPoints(30));
  EXPECT_EQ(sizeAt(3), text::fromPoints(12));
}

TEST_F(Texts, TakeWhatInputMethodsCompose) {
  TEXT& text = add("前");
  text.MoveCaret(Step::textEnd);
  // Each composition replaces the one before it, so just the latest stands behind the first
  // letter.
  for (const char* composed : {"k", "か", "かば", "カバー"}) {
    EXPECT_TRUE(text.Compose(composed));
    EXPECT_EQ(text.story()->text(), "前" + std::string(composed));
    EXPECT_FALSE(text.GetUndoRecord()) << "nothing to log before it is finished";
  }
  // Counted in letters, not bytes: the three letters of the composition run from 1 to 4.
  EXPECT_EQ(text.GetComposition(), (text::Range{1, 4}));
  EXPECT_TRUE(text.Type("蓋"));
  log(text);
  EXPECT_EQ(text.story()->text(), "前蓋");
  EXPECT_TRUE(text.GetComposition().isEmpty());

  // An empty composition calls it off. No step may remain of it, or the undo below would not reach
  // the letter typed before.
  EXPECT_TRUE(text.Compose("ab") && text.Compose(""));
  EXPECT_FALSE(text.GetUndoRecord());
  ASSERT_TRUE(history.Undo());
  EXPECT_EQ(text.story()->text(), "前");
}

TEST_F(Texts, RunTheWayOfTheirFirstLetter) {
  TEXT& text = add("", box(800'000, 400'000));
  // Digits, full stops and blanks have no direction of their own, so the paragraph stays undecided
  // until the Hebrew letter turns it.
  text.Type("1. ");
  EXPECT_FALSE(text.IsRightToLeftStream());
  text.Type("ש");
  EXPECT_TRUE(text.IsRightToLeftStream());
  text.Type(" pump\npump ");
  text.Type("שלום");
  EXPECT_TRUE(text.story()->paragraph(0).format->isRightToLeft);
  text.SetCaret({0, 0});
  // The direction is left at its default and still listed in set, which makes left to right a
  // choice. The Hebrew letters typed in front must not overturn it.
  TXT_SetAttributes left;
  left.set = {text::Field::direction};
  text.ApplyAttributes(left);
  text.Type("של");
  EXPECT_FALSE(text.IsRightToLeftStream()) << "what the user has chosen stays";

  // A line from elsewhere goes on as it ran there.
  for (const bool runsLeft : {false, true}) {
    text::ParagraphFormat format;
    format.isRightToLeft = runsLeft;
    // The line starts with a Hebrew letter in both rounds, so its own format has to win over the
    // rule of the first letter.
    const auto line = text::Story::of("שלום, M6!", {}, format);
    TEXT& pasted = add("", box(800'000, 400'000));
    ASSERT_TRUE(pasted.Paste(line->copy({0, line->length()})));
    EXPECT_EQ(pasted.IsRightToLeftStream(), runsLeft);
  }
}

TEST_F(Texts, KeepALinkWhoseWordsAreCorrected) {
  TEXT& text = add("see manaul");
  TXT_SetAttributes link;
  link.character.link = "manual.html";
  link.set = {text::Field::link};
  const auto linkAt = [&](int place) {
    return text.GetCharacterAttributes({0, place}).character.link;
  };
  text.Select({4, 10});
  ASSERT_TRUE(text.ApplyAttributes(link));
  // The selection lies wholly within the link, so the new word takes the link over, from its first
  // letter to its last.
  ASSERT_TRUE(text.ReplaceSelection("manual"));
  EXPECT_EQ(linkAt(4), "manual.html");
  EXPECT_EQ(linkAt(9), "manual.html");
  text.Type(" now");
  EXPECT_EQ(linkAt(11), "");
  // This selection starts before the link and ends inside it. The new words follow its front,
  // which has no link.
  text.Select({0, 6});
  text.Type("the ma");
  EXPECT_EQ(linkAt(0), "");
}

TEST_F(Texts, DoWhatKeysAndMenusSend) {
  TEXT& text = add("Lift the cover off");
  const auto run = [&](int command) { EXPECT_TRUE(text.RunEditCommand(command)) << command; };
  // These commands are given by their distance from the first of their group, so they depend on
  // the order in which the group is numbered.
  constexpr int end = cmd::firstCaretMove + 17;
  constexpr int start = cmd::firstCaretMove + 16;
  constexpr int selectNextWord = cmd::firstCaretSelection + 4;
  run(end);
  EXPECT_EQ(text.GetCaret().offset, 18);
  run(start);
  run(selectNextWord);
  EXPECT_EQ(text.GetSelectedText(), "Lift ");
  run(cmd::bold);
  EXPECT_GE(text.GetCharacterAttributes({0, 0}).character.types[0].style.weight, 700);
  EXPECT_LT(text.GetCharacterAttributes({0, 6}).character.types[0].style.weight, 700);
  text.SetCaret({0, 8});
  // From offset 8 just "the" goes. The blanks on both sides stay, which leaves two in a row.
  run(cmd::deleteWordBefore);
  EXPECT_EQ(text.story()->text(), "Lift  cover off");
  EXPECT_FALSE(text.RunEditCommand(1));

  text.SelectAll();
  const auto larger = [](std::int32_t size) { return text::nextListedSize(size, true); };
  EXPECT_TRUE(text.ChangeSizes(larger));
  EXPECT_EQ(text.GetSelectionAttributes().character.types[0].size, text::fromPoints(14));
  // Sizes that come out as they were count as no change, and the call says so.
  EXPECT_FALSE(text.ChangeSizes([](std::int32_t size) { return size; }));
}

TEST_F(Texts, TheMouseFindsLettersInTurnedFrames) {
  TEXT& text = add("Lift the cover off", box(500'000, 100'000));
  const WNodeHandle frame = text.FirstFrame();
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.transform(frame.GetStaticID(), Matrix::rotation(30));
    draft.shift(frame.GetStaticID(), 70'000, -20'000);
    return Result();
  }));
  text.Select({5, 8});
  const auto caret = text.GetCaretInfo();
  ASSERT_TRUE(caret);
  // The middle of the caret behind "the", as a point in the turned and shifted frame. Finding
  // offset 8 from it again means the mouse position is turned back correctly.
  const Point middle = rounded((caret->foot + caret->head) * 0.5);
  text.SetCaret({0, 0});
  text.ExtendSelectionTo(frame, middle);
  EXPECT_EQ(text.GetSelectedText(), "Lift the");
  EXPECT_TRUE(text.IsPointInSelection(frame, {middle.x - 2'000, middle.y}));
  EXPECT_FALSE(text.IsPointInSelection(frame, {middle.x + 9'000, middle.y}));
}

TEST_F(Texts, RunOnBehindAFrameThatBecomesACurve) {
  // At a height of 60'000 one line fits, so "two" and "three" run on into the second frame. At
  // 200'000 all three fit and nothing is left for it.
  for (const auto& [height, rest] : {std::pair(60'000, "two\nthree"), std::pair(200'000, "")}) {
    const WNodeHandle first = add("one\ntwo\nthree", box(300'000, height)).FirstFrame();
    const WNodeHandle second = add("", box(300'000, 200'000)).FirstFrame();
    IDrawTextLinkFramesData data{first, second, {}, {}};
    ASSERT_TRUE(document::log(document, document::Operation::linkFrames, data));
    ASSERT_TRUE(
        document::log(document::Subject(document, {first}), document::Operation::convertToCurves));
    EXPECT_EQ(first.GetPathType(), document::PathType::curve);
    const document::Node& now = *document.version().find(second.GetStaticID());
    // The second frame must stand alone, with a story that starts at the first line the curve did
    // not take.
    EXPECT_EQ(framesOf(document.version(), now).size(), 1u);
    EXPECT_EQ(now.details->story->text(), rest);
  }
}

TEST_F(Texts, StayUsableWhenTheirFirstFrameIsDeletedAndAnswerWhenAllAre) {
  TEXT& text = add("one\ntwo", box(300'000, 100'000));
  const WNodeHandle first = text.FirstFrame();
  const WNodeHandle second = add("", box(300'000, 100'000)).FirstFrame();
  IDrawTextLinkFramesData data{first, second, {}, {}};
  ASSERT_TRUE(document::log(document, document::Operation::linkFrames, data));
  EXPECT_EQ(text.NextFrame(first), second);
  ASSERT_TRUE(
      document::log(document::Subject(document, {first}), document::Operation::deleteObjects));
  EXPECT_EQ(text.FirstFrame(), second);
  // The same TEXT reference goes on working although the frame it began in is gone.
  EXPECT_TRUE(text.Type("x"));
  EXPECT_EQ(document.text(second.GetStaticID())->ParagraphCount(), 2);

  ASSERT_TRUE(
      document::log(document::Subject(document, {second}), document::Operation::deleteObjects));
  EXPECT_FALSE(text.IsThere());
  EXPECT_TRUE(text.IsEmpty());
  // Each call has to answer false for the next to be tried, so this line covers all three.
  EXPECT_FALSE(text.Type("x") || text.MoveCaret(Step::textEnd) || text.GetCaretInfo());
  ASSERT_TRUE(history.Undo());
  EXPECT_TRUE(text.IsThere());
}

}  // namespace
