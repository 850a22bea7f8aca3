// The look of texts, changed by commands, fields and dialogs.
#include <fstream>

#include "document/ChosenLetters.h"
#include "document/Clones.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "fills/Library.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/text/TextFormatDialog.h"
#include "module/text/TextValues.h"
#include "module/text/ZAdadTextCommands.h"
#include "names/commands.h"
#include "names/dialogs/EditText.h"
#include "names/dialogs/TextFormat.h"
#include "src/text/Writing.h"
#include "text/Sizes.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CEdit.h"
#include "windows/transfer/COleDataSource.h"

namespace writing {
namespace {

// Asks for the format at the caret just behind the letter, which is that of the letter before the
// caret. So position 0 asks at 1, and the last letter of a story can be asked for as well.
int weightAt(WNodeHandle frame, int position) {
  return textOf(frame)->story()->typingFormat(position + 1)->types[0].style.weight;
}

TEST_F(Writing, AColourGoesToTheSelectedLettersOrToWhatIsTypedNext) {
  const WNodeHandle text = writeAt(middle, "red black");
  const fills::Fill red(colour::Colour::rgb(255, 0, 0));
  edited().Select({0, 3});
  ASSERT_TRUE(LogLook(document(), fills::alike(red)));
  ASSERT_TRUE(LogOutline(document(), colour::Colour::rgb(0, 0, 255)));
  // Colouring must leave the words selected, for the outline and the overprinting that follow go
  // to the same letters.
  EXPECT_EQ(edited().GetSelectedText(), "red");
  EXPECT_TRUE(lookAt(text, 2).fill && lookAt(text, 2).outline);
  EXPECT_FALSE(lookAt(text, 3).fill || lookAt(text, 3).outline);
  // The command is a switch: the first call turns overprinting on for the red letters and the
  // second turns it off.
  for (const bool on : {true, false}) {
    ASSERT_TRUE(program.command(cmd::overprintFill));
    EXPECT_EQ(lookAt(text, 2).fill->overprints, on);
  }

  // Now nothing is selected, so the colour waits for the next letter. "red black" has letters 0 to
  // 8, and the typed mark is letter 9.
  hand.key(VK_END);
  ASSERT_TRUE(LogLook(document(), fills::alike(red)));
  type("!");
  EXPECT_FALSE(lookAt(text, 8).fill);
  EXPECT_TRUE(lookAt(text, 9).fill);

  // Dropped on the text, it colours all of it.
  ASSERT_TRUE(LogLook({document(), {text}}, fills::alike(red)));
  EXPECT_FALSE(hasSeveralColours(text));
  EXPECT_EQ(*document().version().find(text.GetStaticID())->fill, red);
}

TEST_F(Writing, LettersHaveTheLookOfTheirTextWhereTheyHaveNoneOfTheirOwn) {
  writeAt(middle, "first");
  ASSERT_TRUE(program.command(cmd::useAsDefaults));
  const auto object = [&](WNodeHandle text) {
    return *document().version().find(text.GetStaticID());
  };
  const WNodeHandle text = writeAt(at(0, 30), "thin thick");
  // The letters depend on the object's own look in what follows, so it must have one.
  ASSERT_TRUE(object(text).fill && !object(text).fill->isNone());

  const colour::Colour red = colour::Colour::rgb(255, 0, 0);
  ASSERT_TRUE(LogOutline({document(), {text}}, red));
  edited().Select({5, 10});
  // The command brings a width and no colour. The letters of "thick" have no outline of their own
  // yet, so they take the red of their text, while "thin" outside the selection still has none.
  ASSERT_TRUE(program.command(cmd::pen070));
  EXPECT_EQ(lookAt(text, 6).outline->colour, red);
  EXPECT_FALSE(lookAt(text, 0).outline);
  // Of letters that differ only the width changes.
  ASSERT_TRUE(LogOutline(document(), colour::Colour::rgb(0, 0, 255)));
  edited().SelectAll();
  // Now "thick" is blue and "thin" has the red of the text. One width goes to both and each keeps
  // its colour.
  ASSERT_TRUE(program.command(cmd::pen070));
  EXPECT_EQ(lookAt(text, 0).outline->colour, red);
  EXPECT_EQ(lookAt(text, 0).outline->width, lookAt(text, 6).outline->width);
  EXPECT_EQ(lookAt(text, 6).outline->colour, colour::Colour::rgb(0, 0, 255));
}

TEST_F(Writing, WhatAllLettersHaveIsChangedAndCopiedAsThatOfTheText) {
  const colour::Colour red = colour::Colour::rgb(255, 0, 0);
  const WNodeHandle text = writeAt(middle, "red");
  // The colours are given to the letters, not to the object. As all of them have the same, later
  // changes of the object must treat them as its own.
  edited().SelectAll();
  WTBItemsMgr().applyFillColour(red);
  WTBItemsMgr().applyOutlineColour(red);
  const WNodeHandle other = writeAt(at(0, 30), "other words");
  beginAnew();
  select({text});
  ASSERT_TRUE(program.command(cmd::pen070));
  const document::Node& now = *document().version().find(text.GetStaticID());
  // The pen changes the width alone, so the red that was given to the letters has to appear in the
  // outline of the object.
  EXPECT_EQ(now.outline->colour, red);
  // The place of the command among the pen commands is the number of its preset.
  EXPECT_EQ(now.outline->width, fills::presetPen(int(cmd::pen070 - cmd::firstPen)).width);

  // A clone in another colour still says what the text says.
  WNodeHandle clone;
  ASSERT_TRUE(Unlogged::edit(document(), [&](document::Draft& draft) {
    const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
    clone = document().handle(document::addClone(draft, text.GetStaticID(), spot));
    return Result();
  }));
  ASSERT_TRUE(LogLook({document(), {clone}}, fills::alike(fills::Fill(colour::Colour::black()))));
  // The words are changed in the original, and the clone must follow although it has a colour of
  // its own.
  ASSERT_TRUE(setWords(text, "red too"));
  EXPECT_EQ(textOf(clone)->story()->text(), "red too");

  // Where words lead to is no look of theirs.
  TXT_SetAttributes linked;
  linked.character.link = "parts.html";
  linked.set = {text::Field::link};
  // The link is put on the first five letters, "other", by writing a changed story back. Copying a
  // style afterwards must not remove it.
  ASSERT_TRUE(LogTextEdit(other, textOf(other)->story()->apply({0, 5}, linked).story));
  select({other});
  ASSERT_TRUE(LogCopyStyle(document(), text, IDrawCopyStyleData::textAttributes));
  EXPECT_EQ(lookAt(other, 1).link, "parts.html");
  // Its letters become as large as those of the other one are seen.
  ASSERT_TRUE(LogDistortMatrix({document(), {text}}, Matrix::scaling(3, 3, RealPoint(middle))));
  ASSERT_TRUE(LogCopyStyle(document(), text, IDrawCopyStyleData::textAttributes));
  const auto sizeOf = [](const WNodeHandle& each) {
    return sizeUnder(matrixOfText(each), lookAt(each, 1).types[0].size, true);
  };
  EXPECT_NEAR(sizeOf(other), sizeOf(text), 2);

  // It goes to the letters that the node tool has chosen, and to no others.
  using Copied = IDrawCopyStyleData;
  select({other});
  ChosenLetters::choose(other, {{0, 5}});
  ASSERT_TRUE(LogCopyStyle(document(), text, Copied::pen | Copied::outlineColour | Copied::fill));
  // Letter 0 is in "other", which was chosen, and letter 8 is in "words", which was not. The same
  // comparison must hold for the first and fail for the second.
  for (const int letter : {0, 8}) {
    const auto& look = lookAt(other, letter);
    EXPECT_EQ(look.fill && *look.fill == fills::Fill(red), letter == 0);
    EXPECT_EQ(look.outline && look.outline->colour == red, letter == 0);
  }
}

TEST_F(Writing, AllWordsAreFormattedThoughTheyEndInAnotherFrame) {
  std::string words;
  for (int i = 0; i < 9; ++i) words += "Turn the bolt now. ";
  // Nine sentences are 171 letters, too many for 40 by 15 mm, so the end of the story goes on into
  // the frame that is linked next.
  const WNodeHandle first = writeIn(at(-90, 50), at(-50, 35), words);
  hand.click(handle(Kind::outlet));
  hand.drag(at(-20, 0), at(20, -15));
  hand.key(VK_ESCAPE);
  hand.doubleClick(placeOf(first, 3));
  // Selecting all from within the first frame must take in the letters that stand in the second
  // one too.
  hand.key('A', {.control = true});
  ASSERT_TRUE(program.command(bold));
  for (const int letter : {0, int(words.size()) - 1}) EXPECT_EQ(weightAt(first, letter), 700);
}

TEST_F(Writing, ThePreferenceSaysHowFarAChangeOfAFrameReaches) {
  std::string words;
  for (int i = 0; i < 9; ++i) words += "Turn the bolt now. ";
  const WNodeHandle first = writeIn(at(-90, 50), at(-50, 35), words);
  hand.click(handle(Kind::outlet));
  hand.drag(at(-20, 0), at(20, -15));
  hand.key(VK_ESCAPE);
  const WNodeHandle second = nextFrameOf(first);
  const int last = int(words.size()) - 1;
  // Range 0 changes the selected frame alone, 1 also what comes behind it, and 2 the whole story.
  // The second frame has nothing behind it, so 1 leaves the start at 400 there, and 2 makes it
  // bold.
  const struct {
    int range;
    WNodeHandle selected;
    int atStart, atEnd;
  } cases[] = {{0, first, 700, 400},
               {0, second, 400, 700},
               {1, first, 700, 700},
               {1, second, 400, 700},
               {2, second, 700, 700}};
  for (const auto& each : cases) {
    preferences().SetFormattingRange(each.range);
    select({each.selected});
    ASSERT_TRUE(program.command(bold));
    EXPECT_EQ(weightAt(first, 0), each.atStart) << each.range;
    EXPECT_EQ(weightAt(first, last), each.atEnd) << each.range;
    // Undone in each round, because bold is a switch and a second call could turn off what the
    // first turned on.
    ASSERT_TRUE(program.command(undo));
  }
  // Others say it themselves.
  TXT_SetAttributes thin;
  for (text::Type& type : thin.character.types) type.style.weight = 300;
  thin.set = text::Fields::ofAllScripts(text::Field::weight);
  // The preference still stands at 2 from the last case, and the second frame is still selected.
  // The scope given here overrules it, so the start stays at 400.
  ASSERT_TRUE(ApplyTextAttributes(document(), thin, TextScope::frame));
  EXPECT_EQ(weightAt(first, 0), 400);
  EXPECT_EQ(weightAt(first, last), 300);
  // Words of other frames stay as they are written.
  ASSERT_TRUE(LogTextChangeCase(document(), text::Case::upper));
  const std::string now = textOf(first)->story()->text();
  EXPECT_TRUE(now.starts_with("Turn the bolt") && now.ends_with("BOLT NOW. ")) << now;
}

TEST_F(Writing, EmptyParagraphsAreIndentedWithTheOthers) {
  const WNodeHandle text = writeIn(at(-90, 50), at(-20, 0), "");
  hand.key(VK_ESCAPE);
  // The words are set from outside, because paragraph 1 has to be empty. It has no letters that
  // could carry a change, so the indent must go to paragraphs and not to letters.
  ASSERT_TRUE(setWords(text, "One\n\nThree"));
  const auto left = [&](int paragraph) {
    return textOf(text)->story()->paragraph(paragraph).format->indents.left;
  };
  select({text});
  ASSERT_TRUE(program.command(cmd::increaseIndent));
  const std::int32_t step = left(0);
  EXPECT_GT(step, 0);
  EXPECT_EQ(left(1), step);
  EXPECT_EQ(left(2), step);
}

TEST_F(Writing, ListsOfSeveralLevelsKeepThemWhileTheyAreWritten) {
  const WNodeHandle text = writeIn(at(-90, 50), at(-20, 0), "One\rTwo");
  // The caret stands in "Two", so this indents that paragraph alone and makes the second level.
  ASSERT_TRUE(program.command(cmd::increaseIndent));
  edited().SelectAll();
  const auto left = [&](int paragraph) {
    return textOf(text)->story()->paragraph(paragraph).format->indents.left;
  };
  const std::int32_t step = left(1);
  for (const UINT command : {cmd::increaseIndent, cmd::bulletedList}) {
    const std::int32_t before = left(0);
    ASSERT_TRUE(program.command(command));
    EXPECT_GT(left(0), before);
    // Both paragraphs move by the same amount, so the distance between the levels stays the step
    // measured at the start, also when bullets are added.
    EXPECT_EQ(left(1), left(0) + step);
    EXPECT_EQ(edited().GetSelectedText(), "One\nTwo");
  }
}

TEST_F(Writing, ParagraphsBeginWithABulletOrADropCap) {
  writeIn(at(-60, 40), at(0, 0), "bolt");
  // Bullet and drop cap exclude each other, and turning one on turns the other off. The third
  // round shows that the indent made for the bullet goes with it.
  for (const UINT effect : {cmd::dropCap, cmd::bulletedList, cmd::dropCap}) {
    ASSERT_TRUE(program.command(effect));
    const text::ParagraphFormat& format = *edited().story()->paragraph(0).format;
    EXPECT_EQ(format.bullet.isOn, effect == cmd::bulletedList);
    EXPECT_EQ(format.dropCap.isOn, effect == cmd::dropCap);
    EXPECT_EQ(format.indents.first > 0, effect == cmd::bulletedList);
  }
}

TEST_F(Writing, FramesKeepTheNumberOfTheirColumnsWithAnotherGutter) {
  std::vector<WNodeHandle> frames;
  for (const int count : {2, 4}) {
    // With 2 columns the frame reaches from 20 to -10 mm and with 4 from -20 to -50, so the two do
    // not touch.
    frames.push_back(writeIn(at(-90, 60 - 20 * count), at(-10, 30 - 20 * count), "Bolt"));
    text_values::columnCount().change(count);
  }
  select(frames);
  // The selected frames differ in their number of columns. The new gutter goes to both without
  // making the numbers alike.
  text_values::gutter().change(20'000);
  for (const WNodeHandle& frame : frames) {
    const auto& columns = textOf(frame)->layout()->columns(0).columns;
    EXPECT_EQ(columns.size(), frame == frames[0] ? 2u : 4u);
    EXPECT_EQ(columns[0].gutter, 20'000);
  }
}

TEST_F(Writing, FramesMayFollowTheWidthOfTheirColumns) {
  const WNodeHandle frame = writeIn(at(-90, 60), at(-50, 30), "Bolt");
  text_values::frameFollowsColumns().change(true);
  // The width of the one column, which each column keeps from now on. Two columns and a gutter of
  // 2 mm then need twice this width and 2 mm more.
  const std::int32_t before = frameOfText(frame)->width;
  text_values::columnCount().change(2);
  text_values::gutter().change(20'000);
  const auto& columns = textOf(frame)->layout()->columns(0).columns;
  EXPECT_NEAR(columns[1].width, before, 1);
  EXPECT_NEAR(frameOfText(frame)->width, 2 * before + 20'000, 1);

  // The first column stays where it is, also where it is the one at the right.
  const WNodeHandle hebrew = writeIn(at(0, 60), at(40, 30), "בורג");
  // Hebrew runs from the right, so the first column is at the right and that edge has to stay
  // while the frame gains a column on its left.
  const auto edgeOf = [&] { return matrixOfText(hebrew).c + frameOfText(hebrew)->width; };
  const double edge = edgeOf();
  text_values::columnCount().change(2);
  EXPECT_NEAR(edgeOf(), edge, 2);

  select({frame});
  // Once the frame no longer follows, going back to one column leaves it as wide as two columns
  // had made it.
  text_values::frameFollowsColumns().change(false);
  text_values::columnCount().change(1);
  EXPECT_NEAR(frameOfText(frame)->width, 2 * before + 20'000, 1);
}

TEST_F(Writing, WhatIsDoneToATextAndItsCopyIsDoneToBoth) {
  const WNodeHandle text = writeAt(middle, "bolt");
  beginAnew();
  // The copy lies 20 mm below the original and has a story of its own, so a command must be
  // carried out twice to reach both.
  const auto copies = LogObjectDuplicate({document(), {text}}, {0, -200'000});
  ASSERT_TRUE(copies);
  const WNodeHandle copy = copies->front();
  select({text, copy});
  ASSERT_TRUE(program.command(cmd::bold));
  ASSERT_TRUE(LogTextChangeCase(document(), text::Case::upper));
  for (const WNodeHandle& each : {text, copy}) {
    EXPECT_GT(weightAt(each, 0), 400);
    EXPECT_EQ(textOf(each)->story()->text(), "BOLT");
  }
  // Letters that the node tool has chosen are meant alone.
  select({copy});
  // The copy is selected as a whole, yet the chosen range counts: just its first letter becomes
  // small.
  ChosenLetters::choose(copy, {{0, 1}});
  ASSERT_TRUE(LogTextChangeCase(document(), text::Case::lower));
  EXPECT_EQ(textOf(copy)->story()->text(), "bOLT");
}

TEST_F(Writing, SizesAreSteppedPastClonesAndShownAsMixed) {
  const WNodeHandle master = writeAt(at(-60, 60), "master");
  const WNodeHandle one = writeAt(at(-60, 30), "one");
  const WNodeHandle two = writeAt(at(-60, 0), "two");
  // Ends the work on the last text before the clone is added outside the undo steps.
  select({});
  WNodeHandle clone;
  ASSERT_TRUE(Unlogged::edit(document(), [&](document::Draft& draft) {
    const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
    clone = document().handle(document::addClone(draft, master.GetStaticID(), spot));
    return Result();
  }));
  const std::int32_t size = lookAt(one, 0).types[0].size;
  preferences().SetFontSizeIncrement(2);
  // The clone stands between the two others, so the command has to pass over it and still reach
  // the one behind.
  select({one, clone, two});
  EXPECT_EQ(text_values::size().shown().text, "12 pt");
  const std::size_t steps = document().GetTransactionMgr()->GetNumUndos();
  ASSERT_TRUE(program.command(cmd::increaseFontSize));
  // Two points are 7056 units, as one point is 3528.
  EXPECT_EQ(lookAt(one, 0).types[0].size, size + 7056);
  EXPECT_EQ(lookAt(two, 0).types[0].size, size + 7056);
  EXPECT_EQ(lookAt(clone, 0).types[0].size, size);
  // Changing several texts is one step for undo.
  EXPECT_EQ(document().GetTransactionMgr()->GetNumUndos(), steps + 1);
  // The clone still has 12 pt and the others now have 14, so the field has no single size to show.
  EXPECT_EQ(text_values::size().shown().text, "");
}

TEST_F(Writing, AlignmentLeavesFreeTextInItsPlaceAndMovesTextOnACurve) {
  const WNodeHandle free = writeAt(at(-60, 60), "a long line\rshort");
  const Rect box = free.GetObjectBBox();
  for (const UINT command : {cmd::centreText, cmd::alignTextRight}) {
    ASSERT_TRUE(program.command(command));
    // The short line moves within the text, but the box must not wander to the side by more than
    // 0.3 mm.
    EXPECT_NEAR(free.GetObjectBBox().centre().x, box.centre().x, 3'000);
  }

  select({});
  ASSERT_TRUE(program.command(ellipseTool));
  // The ellipse reaches from -10 to -70 mm, so the click at (-30, -10) meets its highest point and
  // the words go along the curve.
  hand.drag(at(-60, -10), at(0, -70));
  const WNodeHandle round = writeAt(at(-30, -10), "wheel");
  // Nobody has chosen an alignment here: text on a closed curve starts out centred on the place
  // that was clicked.
  EXPECT_EQ(GetCurrentTextAttributes(document()).paragraph.alignment, text::Alignment::centre);
  ASSERT_TRUE(program.command(cmd::alignTextRight));
  // Here the text itself moves. Aligned right, it lies clear to the right of its former place, and
  // the undo brings back the place and keeps the words.
  EXPECT_GT(round.GetObjectBBox().left, at(-5, 0).x);
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(wordsIn(round), "wheel");
  EXPECT_LT(round.GetObjectBBox().left, at(-30, 0).x);
}

TEST_F(Writing, ALookChosenWithoutTextIsThatOfNewTextOnly) {
  const WNodeHandle old = writeAt(at(-60, 60), "old");
  beginAnew();
  // Nothing is selected, so the size has no text to go to and becomes that of the next one.
  ASSERT_TRUE(text_values::size().type("30"));
  // A text that is begun, given a look and left empty takes nothing with it.
  const std::size_t steps = document().GetTransactionMgr()->GetNumUndos();
  hand.click(middle);
  // The text has no words yet. The command must neither end the editing nor leave a step behind
  // when the text is given up empty.
  ASSERT_TRUE(program.command(bold));
  EXPECT_TRUE(OnscreenText::current());
  hand.key(VK_ESCAPE);
  EXPECT_EQ(document().GetTransactionMgr()->GetNumUndos(), steps);
  const WNodeHandle fresh = writeAt(middle, "new");
  EXPECT_NEAR(lookAt(fresh, 0).types[0].size, text::fromPoints(30), 1);
  EXPECT_EQ(lookAt(old, 0).types[0].size, text::fromPoints(12));
}

TEST_F(Writing, TheFormatWindowFollowsTheTextAndSetsColumnsAndTabs) {
  constexpr int columnCount = dialogs::TextFormat::columns, addStop = dialogs::TextFormat::addStop;
  const WNodeHandle frame = writeIn(at(0, 20), at(80, -20), "a\tb");
  // A length on the page now counts double in the drawing, which is why the tab stop at 20 mm is
  // shown as 40 mm further down.
  document().GetDocPrefs()->SetWorldScale(2);
  ASSERT_TRUE(program.command(cmd::textFormat));
  TextFormatDialog& dialog = *TextFormatDialog::shown();
  // A point 1 mm right of and 2 mm below the frame's upper left corner, where the first letter
  // stands. The window has to open without covering it.
  const PixelPoint firstLetter = program.view().zoom().toPixels(at(1, 18));
  EXPECT_FALSE(dialog.GetWindowRect().contains(program.view().ClientToScreen(firstLetter)));
  WNumbox& columns = *dialog.GetDlgItem<WNumbox>(columnCount);
  columns.SetValue(2);
  // Setting the value alone tells the window nothing, so the notice that a user's change would
  // cause is sent by hand.
  dialog.SendMessage(WM_COMMAND, {columnCount, NBN_CHANGE});
  program.settle();
  EXPECT_EQ(edited().layout()->columnCount(0), 2);
  dialog.GetDlgItem<CButton>(addStop)->Click();
  program.settle();
  // Position 2 is the "b" behind the tab, which now begins at the new stop, 200'000 units from the
  // start of its line.
  EXPECT_NEAR(edited().layout()->caretLine({2})->base.x, 200'000, 10);
  EXPECT_EQ(dialog.GetDlgItem(dialogs::TextFormat::position)->GetWindowText(), "40 mm");

  // The columns and the tab stop were two steps. The window has to show the one column again after
  // the refresh.
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(undo));
  dialog.refresh();
  EXPECT_EQ(columns.GetValue(), 1);
  EXPECT_EQ(wordsIn(frame), "a\tb");
  ASSERT_TRUE(program.command(cmd::textFormat));
  EXPECT_FALSE(TextFormatDialog::shown());
}

TEST_F(Writing, TheFormatWindowGivesBulletsAndDropCapsTheirLook) {
  using enum dialogs::TextFormat::Control;
  const WNodeHandle frame = writeIn(at(-40, 30), at(40, -30), "Bolt\rNut");
  edited().SelectAll();
  ASSERT_TRUE(program.command(cmd::textFormat));
  TextFormatDialog& dialog = *TextFormatDialog::shown();
  const auto own = [&](int paragraph) {
    return *textOf(frame)->story()->paragraph(paragraph).format;
  };
  // Sets a number and sends the notice for it, as typing would, then lets the program act before
  // anything is looked at.
  const auto set = [&](int box, double value) {
    dialog.GetDlgItem<WNumbox>(box)->SetValue(value);
    dialog.SendMessage(WM_COMMAND, {std::uint16_t(box), NBN_CHANGE});
    program.settle();
  };
  dialog.GetDlgItem<CButton>(bullet)->Click();
  program.settle();
  EXPECT_TRUE(own(1).bullet.isOn);
  CWnd& signs = *dialog.GetDlgItem(sign);
  // The sign is typed as a user does it: the field is emptied, gets the plus and is closed with
  // Enter, which applies it.
  signs.SetFocus();
  signs.SetWindowText("");
  test_input::type(signs, "+");
  test_input::key(signs, VK_RETURN);
  program.settle();
  set(signSize, text::fromPoints(20));
  // Kept to show that indenting the sign pushes the text on by the same 30'000, so that the
  // distance between them stays.
  const std::int32_t behind = own(1).indents.left;
  set(signIndent, 30'000);
  for (const int paragraph : {0, 1}) {
    EXPECT_EQ(own(paragraph).indents.left, behind + 30'000) << "the text goes along";
    EXPECT_EQ(own(paragraph).bullet.character, U'+');
    EXPECT_EQ(own(paragraph).bullet.size, text::fromPoints(20));
    EXPECT_EQ(own(paragraph).indents.bullet, 30'000);
  }
  dialog.GetDlgItem<CButton>(signHangs)->Click();
  program.settle();
  // A hanging sign leaves the text no distance of its own: its left indent is that of the sign.
  EXPECT_EQ(own(0).indents.left, own(0).indents.bullet);
  dialog.GetDlgItem<CButton>(dropCap)->Click();
  program.settle();
  set(capLines, 4);
  EXPECT_TRUE(own(0).dropCap.isOn);
  EXPECT_EQ(own(0).dropCap.lines, 4);

  // With anything but text selected it would change what nobody sees.
  ASSERT_TRUE(program.command(rectangleTool));
  hand.drag(at(-80, 40), at(-60, 20));
  dialog.refresh();
  // With a rectangle selected the controls are off as a whole, so a change cannot go to a text
  // that is not shown as selected.
  EXPECT_FALSE(dialog.GetDlgItem(everything)->IsWindowEnabled());
  TextFormatDialog::toggle();
}

TEST_F(Writing, ASizeThatIsTypedIsNotCompletedToALongerOne) {
  preferences().SetEditTextOnScreen(false);
  ASSERT_TRUE(program.command(textTool));
  User user(program.view());
  // The window opens with the click at the end and holds the program until it is closed, so what
  // is done in it is arranged first.
  user.inDialog([](CDialog& dialog) {
    CWnd& size = *dialog.GetDlgItem(dialogs::EditText::size);
    test_input::awaitFocus();
    size.SetFocus();
    size.SetWindowText("");
    test_input::type(size, "15");
    // Typed letter by letter, the 15 has to stand as it is, even if the list has a longer entry
    // that begins with it.
    EXPECT_EQ(size.GetWindowText(), "15");
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
  });
  hand.click(middle);
}

TEST_F(Writing, KeysInTheFormatWindowDoNotMoveTheText) {
  const WNodeHandle text = writeAt(middle, "bolt");
  select({text});
  const Matrix place = matrixOfText(text);
  ASSERT_TRUE(program.command(cmd::textFormat));
  TextFormatDialog& dialog = *TextFormatDialog::shown();
  dialog.SetActiveWindow();
  program.settle();
  CWnd& capitals = *dialog.GetDlgItem(dialogs::TextFormat::capitals);
  capitals.SetFocus();
  // The arrow key must choose the next entry of the list, small capitals, and must not reach the
  // drawing, where arrows would shift the selected text.
  test_input::key(capitals, VK_DOWN);
  program.settle();
  EXPECT_EQ(matrixOfText(text), place);
  EXPECT_EQ(lookAt(text, 0).types[0].capitals, text::Capitals::small);
  // In a field that has nothing typed the drawing is undone.
  CWnd& kerning = *dialog.GetDlgItem(dialogs::TextFormat::kerning);
  kerning.SetFocus();
  // The field has no typing of its own to take back, so Control with Z undoes the last step of the
  // drawing, the capitals.
  test_input::key(kerning, 'Z', {.control = true});
  program.settle();
  EXPECT_EQ(lookAt(text, 0).types[0].capitals, text::Capitals::asTyped);
  TextFormatDialog::toggle();
}

TEST_F(Writing, AFrameGrowsWithItsTextForThoseWhoWantIt) {
  preferences().SetExpandShrinkTxtFrame(true);
  const WNodeHandle frame = writeIn(at(-60, 40), at(0, 30), "1\r2\r3\r4\r5");
  EXPECT_TRUE(fitsItsFrame(frame));

  // Thirty narrow letters. As capitals they are wider, need more lines and so a higher frame.
  const WNodeHandle line = writeIn(at(-60, -20), at(0, -30), std::string(30, 'l'));
  hand.key(VK_ESCAPE);
  select({line});
  const std::size_t steps = document().GetTransactionMgr()->GetNumUndos();
  const auto height = line.GetObjectBBox().height();
  ASSERT_TRUE(program.command(cmd::upperCase));
  EXPECT_GT(line.GetObjectBBox().height(), height);
  // The growth belongs to the step of the command that caused it, so one undo takes back both.
  EXPECT_EQ(document().GetTransactionMgr()->GetNumUndos(), steps + 1);

  // Whoever else writes there. Another colour needs no other frame.
  const auto story = textOf(line)->story();
  ASSERT_TRUE(LogTextEdit(line, story->replace({0, 0}, "Many more words that come first").story));
  EXPECT_TRUE(fitsItsFrame(line));
  ASSERT_TRUE(LogDistortMatrix({document(), {line}}, Matrix::scaling(1, 2)));
  const auto stretched = line.GetObjectBBox().height();
  // Stretched to twice its height, the frame has room to spare. A new colour must not make it fit
  // its text again.
  ASSERT_TRUE(
      LogLook({document(), {line}}, fills::alike(fills::Fill(colour::Colour::rgb(9, 9, 9)))));
  EXPECT_EQ(line.GetObjectBBox().height(), stretched);
  // How low it is the user may tell, and its copies are as low.
  ASSERT_TRUE(LogDistortStretch({document(), {line}}, 1, 0.1));
  const auto copies = LogObjectDuplicate({document(), {line}}, {});
  ASSERT_TRUE(copies);
  EXPECT_EQ(copies->front().GetObjectBBox(), line.GetObjectBBox());
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(undo));
  // Made narrower, it gets the lines that its text needs.
  ASSERT_TRUE(LogDistortStretch({document(), {line}}, 0.2, 1));
  EXPECT_GT(line.GetObjectBBox().height(), stretched);
  EXPECT_TRUE(fitsItsFrame(line));
  ASSERT_TRUE(program.command(undo));

  // So it does beside a picture, and when the frame before it leaves it more words.
  const WNodeHandle second = writeIn(at(20, -40), at(60, -50), "bolt");
  const WNodeHandle linked = writeIn(at(-60, -40), at(0, -70), "a\rb\rc\rd\re");
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(LogTextLinkFrames(linked, second));
  const std::size_t stepsBefore = document().GetTransactionMgr()->GetNumUndos();
  select({second});
  // Without the second frame its word comes back to the first one, which must grow in the same
  // step; the single undo below depends on that.
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  EXPECT_TRUE(fitsItsFrame(linked));
  ASSERT_TRUE(program.command(undo));
  // The first frame falls from 30 mm to 12, so more of the five lines go on to the frame behind
  // it.
  ASSERT_TRUE(LogDistortStretch({document(), {linked}}, 1, 0.4));
  EXPECT_TRUE(fitsItsFrame(linked));
  document().TreeMgr()->ClearSel();
  ASSERT_TRUE(program.command(rectangleTool));
  // The picture covers the upper half of the second frame, from -35 to -45 mm, and once the text
  // wraps around it the words need room elsewhere.
  hand.drag(at(15, -35), at(65, -45));
  ASSERT_TRUE(program.command(wrapText));
  EXPECT_TRUE(fitsItsFrame(linked));
  while (document().GetTransactionMgr()->GetNumUndos() > stepsBefore) program.command(undo);

  // Or when it comes to a picture only now, below it or on its left.
  const struct {
    UINT direction;
    Point corner, opposite;
  } pictures[] = {{cmd::horizontalText, at(15, -30), at(65, -40)},
                  {cmd::verticalText, at(30, 0), at(40, -50)}};
  for (const auto& picture : pictures) {
    // One letter in a frame that ends at -20 mm. In the first case the picture begins at -30, so
    // the text meets it only when it has grown to five lines.
    const WNodeHandle note = writeIn(at(20, -10), at(60, -20), "1");
    hand.key(VK_ESCAPE);
    select({note});
    program.command(picture.direction);
    document().TreeMgr()->ClearSel();
    ASSERT_TRUE(program.command(rectangleTool));
    hand.drag(picture.corner, picture.opposite);
    ASSERT_TRUE(program.command(wrapText));
    const auto one = textOf(note)->story();
    ASSERT_TRUE(LogTextEdit(note, one->replace({0, 1}, "1\n2\n3\n4\n5").story));
    EXPECT_TRUE(fitsItsFrame(note)) << runsDown(note);
    while (document().GetTransactionMgr()->GetNumUndos() > stepsBefore) program.command(undo);
  }

  // A clone grows with the words that it gets.
  select({frame, line});
  ASSERT_TRUE(program.command(cmd::groupObjects));
  ASSERT_TRUE(program.command(cmd::clone));
  // The three hundred letters go in front of the kept story, which replaces what the text says
  // now. The group and its clone both have to make room.
  ASSERT_TRUE(LogTextEdit(line, story->replace({0, 0}, std::string(300, 'l')).story));
  for (const WNodeHandle& text : textObjects()) EXPECT_TRUE(fitsItsFrame(text));
  // The edit, the clone and the group are taken back one by one.
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(program.command(undo));

  // One that the text has not reached yet keeps its size.
  const WNodeHandle next = writeIn(at(20, 40), at(80, 0), "6");
  hand.key(VK_ESCAPE);
  // The second frame is emptied before it is linked, so that no words of its own are added to the
  // story.
  ASSERT_TRUE(setWords(next, ""));
  ASSERT_TRUE(LogTextLinkFrames(frame, next));
  const Rect before = next.GetObjectBBox();
  select({frame});
  // A change to the first frame lays out the whole story again. The words end before the second
  // frame, which must not shrink to nothing for lack of them.
  text_values::alignment().choose(2);
  EXPECT_EQ(next.GetObjectBBox(), before);
}

TEST_F(Writing, WithoutEditingOnTheScreenAWindowWorksOnTheSameStory) {
  constexpr int words = dialogs::EditText::words;
  preferences().SetEditTextOnScreen(false);
  ASSERT_TRUE(program.command(textTool));
  // The cases build on each other, and the steps are counted from the beginning. Cancelled windows
  // and words that stay the same add none, the control character is dropped from what is typed,
  // and an emptied text is removed as a step.
  const struct {
    const char* typed;
    int button;
    Words after;
    std::size_t steps;
  } cases[] = {
      {"", IDOK, {}, 0},         {"nut", IDCANCEL, {}, 0},       {"nut", IDOK, {"nut"}, 1},
      {"nut", IDOK, {"nut"}, 1}, {"bolt", IDCANCEL, {"nut"}, 1}, {"n\x01uts", IDOK, {"nuts"}, 2},
      {"", IDOK, {}, 3}};
  for (const auto& each : cases) {
    User user(program.view());
    // Must come before the click, which opens the window and returns when it has been closed.
    user.inDialog([&](CDialog& dialog) {
      dialog.SetDlgItemText(words, each.typed);
      dialog.SendMessage(WM_COMMAND, each.button);
    });
    // On an empty page the click begins a new text; otherwise it has to meet a letter, so that the
    // window opens on the words that are there.
    hand.click(texts().empty() ? middle : placeOf(textObjects().front(), 1));
    EXPECT_EQ(texts(), each.after);
    EXPECT_EQ(document().GetTransactionMgr()->GetNumUndos(), each.steps);
  }
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{"nuts"});

  const std::filesystem::path file = program.home() / "bolts.txt";
  // The stream ends with the statement, so the file is written and closed before it is offered to
  // the window.
  std::ofstream(file) << "bolts";
  COleDataSource files;
  files.CacheFiles({file});
  files.SetClipboard();
  User user(program.view());
  user.inDialog([&](CDialog& dialog) {
    // Dropped near the upper left corner, the words of the file come before those already in the
    // window.
    EXPECT_EQ(test_input::drop(*dialog.GetDlgItem(words), {5, 5}), DROPEFFECT_COPY);
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  hand.click(placeOf(textObjects().front(), 1));
  EXPECT_EQ(texts(), Words{"boltsnuts"});
}

TEST_F(Writing, AStepBesideTheWindowForWordsKeepsNoneThatAreCancelled) {
  preferences().SetEditTextOnScreen(false);
  ASSERT_TRUE(program.command(textTool));
  for (const auto& [button, after] :
       {std::pair(IDCANCEL, Words()), {IDOK, Words{"nut"}}, {IDCANCEL, Words{"nut"}}}) {
    User user(program.view());
    const std::size_t pages = document().version().pages().size();
    user.inDialog([&, button = button](CDialog& dialog) {
      // Where the window is cancelled this types words that differ from those on the page, so that
      // they would show if they were kept.
      dialog.SetDlgItemText(dialogs::EditText::words, texts() == after ? "bolt" : "nut");
      // A step is made while the window is open. It has to stay when the words beside it are
      // cancelled, as the count of pages shows.
      EXPECT_TRUE(LogPageCreate(document(), {.goesThere = false}));
      dialog.SendMessage(WM_COMMAND, button);
    });
    hand.click(texts().empty() ? middle : placeOf(textObjects().front(), 1));
    EXPECT_EQ(texts(), after);
    EXPECT_EQ(document().version().pages().size(), pages + 1);
  }
}

TEST_F(Writing, AStepBesideTheWindowForWordsTakesNoneAlong) {
  const WNodeHandle text = writeIn(at(-60, 40), at(0, 30), "nut");
  program.command(cmd::pickTool);
  select({text});
  User user(program.view());
  user.inDialog([&](CDialog& dialog) {
    // The words typed before the page is added and those typed after it are two steps, with the
    // page between them.
    dialog.SetDlgItemText(dialogs::EditText::words, "bolt");
    EXPECT_TRUE(LogPageCreate(document(), {.goesThere = false}));
    dialog.SetDlgItemText(dialogs::EditText::words, "bolts");
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::editText));
  const auto state = [&] { return std::pair(wordsIn(text), document().version().pages().size()); };
  EXPECT_EQ(state(), std::pair(std::string("bolts"), std::size_t(2)));
  // Going back from "bolts" on two pages: first the last letters go, then the page, then the first
  // change. Neither kind of step takes the other along.
  for (const auto& before : {std::pair("bolt", 2), {"bolt", 1}, {"nut", 1}}) {
    ASSERT_TRUE(program.command(undo));
    EXPECT_EQ(state(), std::pair(std::string(before.first), std::size_t(before.second)));
  }
}

TEST_F(Writing, TheWindowForWordsChangesNoneButThoseThatAreWritten) {
  const WNodeHandle text = writeIn(at(-60, 40), at(60, 0), "M8 \u00D7 40 mm bolt");
  program.command(cmd::pickTool);
  // The text is given spaces that do not break, which an edit field could easily give back as
  // common ones.
  ASSERT_TRUE(setWords(text, "M8\u00A0\u00D7 40\u00A0mm bolt"));
  select({text});
  User user(program.view());
  user.inDialog([&](CDialog& dialog) {
    CEdit& words = *dialog.GetDlgItem<CEdit>(dialogs::EditText::words);
    // Nothing is selected at this place, so the letter is just added at the end. The words before
    // it must keep their special spaces.
    words.SetSel({16, 16});
    words.ReplaceSel("s");
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::editText));
  EXPECT_EQ(wordsIn(text), "M8\u00A0\u00D7 40\u00A0mm bolts");
}

TEST_F(Writing, AFreeTextThatLosesItsWordsInTheWindowGoesWithItsClones) {
  const WNodeHandle text = writeAt(middle, "bolt");
  select({text});
  ASSERT_TRUE(program.command(cmd::clone));
  // The original is selected again, so that the window works on it and not on its clone.
  select({text});
  User user(program.view());
  user.inDialog([](CDialog& dialog) {
    dialog.GetDlgItem(dialogs::EditText::words)->SetWindowText("");
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::editText));
  EXPECT_TRUE(hand.objects().empty());
  // Text and clone went in one step, since one undo brings both back.
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), (Words{"bolt", "bolt"}));
}

TEST_F(Writing, ControlWithOneOfTheShiftKeysChoosesTheDirection) {
  const WNodeHandle frame = writeIn(at(-60, 40), at(60, 0), "M8 \u05D0\u05D5\u05DD");
  // Presses Control and then the Shift key, does something or nothing, and lets go in the opposite
  // order. The answer is the direction of the text afterwards.
  const auto chord = [&](int shift, const std::function<void()>& meanwhile) {
    for (const int key : {VK_CONTROL, shift}) test_input::hold(program.view(), key, true);
    meanwhile();
    for (const int key : {shift, VK_CONTROL}) test_input::hold(program.view(), key, false);
    program.settle();
    return runsFromRight(frame);
  };
  const test_input::Modifiers both{.control = true, .shift = true};
  // With a key or a click in between, the two keys belong to that and choose no direction.
  EXPECT_FALSE(chord(VK_RSHIFT, [&] { hand.key(VK_LEFT, both); }));
  EXPECT_FALSE(chord(VK_RSHIFT, [&] { hand.click(placeOf(frame, 1), both); }));
  // Pressed and released alone, the right Shift turns the text to run from the right; the other
  // Shift below turns it back.
  EXPECT_TRUE(chord(VK_RSHIFT, [] {}));
  EXPECT_FALSE(chord(VK_SHIFT, [] {}));
  // The direction is an ordinary step, so undoing the last chord leaves the text running from the
  // right.
  ASSERT_TRUE(program.command(undo));
  EXPECT_TRUE(runsFromRight(frame));
}

TEST_F(Writing, LettersAreFittedToTheirFrameWhileTheyAreEdited) {
  const WNodeHandle frame = writeIn(at(-60, 40), at(0, 30), "1\r2\r3\r4\r5");
  // Without the preference for growing frames five lines stay too many for 10 mm, so there is
  // something to fit.
  ASSERT_FALSE(fitsItsFrame(frame));
  ASSERT_TRUE(program.command(cmd::fitTextToFrame));
  EXPECT_TRUE(fitsItsFrame(frame));
  // The letters may not shrink more than they need to: of the 100'000 units of height the text
  // must use more than 95'000.
  EXPECT_GT(edited().layout()->depth(0), 95'000);
  ASSERT_TRUE(program.command(undo));
  EXPECT_FALSE(fitsItsFrame(frame));
}

TEST_F(Writing, OthersMakeEditAndChangeATextThroughTheProgramsCommands) {
  IVGTextCommands& commands = ZAdadTextCommands::instance();
  const WNodeHandle frame = writeIn(at(-60, 40), at(0, 30), "nut");
  commands.EndOnscreenTextEdit();
  // The point lies in the frame, but the text there is no longer being edited, so no frame is
  // given. After the editing is begun again the same point finds it.
  EXPECT_FALSE(commands.GetEditedTextFrameAtPoint(program.view(), at(-30, 35)));
  select({});
  ASSERT_TRUE(commands.BeginOnscreenTextEdit(frame));
  type("s");
  EXPECT_EQ(commands.GetEditedTextFrameAtPoint(program.view(), at(-30, 35)), frame);
  commands.EndOnscreenTextEdit();

  const std::int32_t size = commands.GetTextFontInfo(frame)->size;
  // Nothing is selected from here on, so the commands must work on the frame that they are handed.
  select({});
  // A command number past the last step is refused, and the size that is compared below must not
  // have changed through it.
  EXPECT_FALSE(commands.StepFontSize(document(), frame, cmd::lastFontSizeStep + 1));
  EXPECT_TRUE(commands.StepFontSize(document(), frame, cmd::firstFontSizeStep + 2));
  // The step lowers the size by one point, which is 3528 units.
  EXPECT_EQ(commands.GetTextFontInfo(frame)->size, size - 3528);

  // The record holds the text as it is before the change, so it has to be made first.
  auto record = commands.CreateTextUndoRecord(frame);
  setWords(frame, "bolt");
  EXPECT_TRUE(commands.LogTextUndoRecord(record));
  // A record can be logged once. The second attempt is refused, and the single undo below takes
  // the text from "bolt" back to "nuts".
  EXPECT_FALSE(commands.LogTextUndoRecord(record));
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{"nuts"});
}

}  // namespace
}  // namespace writing
