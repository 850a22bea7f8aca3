// Text written in the drawing, with mouse and keys, as users do it.
#include "src/text/Writing.h"

#include <cstdlib>

#include "application/Status.h"
#include "com/Turn.h"
#include "document/Answer.h"
#include "document/EffectGroups.h"
#include "document/UnderWay.h"
#include "document/operations/Arranging.h"
#include "document/operations/BitmapMaking.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Properties.h"
#include "document/operations/Styles.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "effects/envelope/Envelope.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/shadow/Shadow.h"
#include "harness/User.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/ShapingCommands.h"
#include "module/docview/files/Exporting.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/ColourDrop.h"
#include "module/text/TextValues.h"
#include "windows/transfer/COleDataSource.h"

namespace writing {
namespace {

// Plays the user with mouse, keys and commands, and compares the words, objects and undo steps
// that result. A click or drag with the text tool opens a text, which OnscreenText::current()
// gives until something ends the writing; keys go to it in the meantime. A text that has no
// letters yet stands in the document but is no step, so undo, export and other people's changes
// have to cope with it. Tests share one document and history from their first line to their last,
// hence the undos between cases.
TEST_F(Writing, AClickBeginsATextThatUndoTakesBackWordByWord) {
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  ASSERT_TRUE(OnscreenText::current());
  type("Turn the bolt");
  EXPECT_EQ(texts(), Words{"Turn the bolt"});
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{"Turn the "});
  type("nut");
  EXPECT_EQ(texts(), Words{"Turn the nut"});
  // The three words are three steps. With them gone the text is still open and empty, and as its
  // beginning is no step, the next undo has nothing to take back.
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{""}) << "the caret waits for other words";
  EXPECT_FALSE(program.command(undo));
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(program.command(redo));
  EXPECT_EQ(texts(), Words{"Turn the nut"});
}

TEST_F(Writing, AClickBesideATextEndsItAndKeysMeanToolsAgain) {
  writeAt(middle, "Bolt");
  hand.click(at(0, -60));
  EXPECT_FALSE(OnscreenText::current());
  EXPECT_EQ(texts(), Words{"Bolt"});
  // The click before only ended the first text, though it went to the same empty place. It takes
  // this second one to begin another.
  hand.click(at(0, -60));
  type("Nut");
  EXPECT_EQ(texts(), (Words{"Bolt", "Nut"}));
}

TEST_F(Writing, OnlyWhatTakesTheTextAwayEndsTheWriting) {
  ASSERT_TRUE(program.command(rectangleTool));
  hand.drag(at(-40, 40), at(-20, 20));
  writeAt(middle, "Bolt");
  for (const UINT command : {cmd::toBack, cmd::zoomToAllObjects}) {
    ASSERT_TRUE(program.command(command));
    // The letter shows that the text still has the keyboard after the command: two commands, two
    // letters.
    type("s");
  }
  EXPECT_EQ(texts(), Words{"Boltss"});
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  EXPECT_FALSE(OnscreenText::current());
}

TEST_F(Writing, FramedTextIsForTheWebFromItsFirstLetterOnWhenThatIsWanted) {
  preferences().SetAutoHTMLText(true);
  const WNodeHandle frame = writeIn(at(0, 40), at(60, 0), "Order ");
  // Asked before more is typed, because the setting has to work when the text begins and not when
  // it ends.
  EXPECT_TRUE(isWebText(frame));
  type("now");
  EXPECT_EQ(texts(), Words{"Order now"});
}

TEST_F(Writing, ATextWithoutLettersTakesNothingAlongThatOthersHaveChanged) {
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  // A copy, because the list in the version is shared and must not change under it.
  const auto styles = std::make_shared<WStyleList>(*document().version().data().styles);
  TXT_Attributes red;
  red.character.fill = std::make_shared<const fills::Fill>(colour::Colour::rgb(200, 0, 0));
  red.set = {text::Field::fill};
  styles->changeDefaults(changesGraphic, red);
  ASSERT_TRUE(LogStyleKeepList(document(), styles));
  program.settle();
  EXPECT_EQ(*document().version().data().styles, *styles);
  // An empty list means no text at all, unlike a list with one empty word, which is a text without
  // letters. The open text has gone, but the change of styles has to stay.
  EXPECT_EQ(texts(), Words{});
}

TEST_F(Writing, ATextWithoutLettersHoldsUpNoUndoWhenAHandlerDrawsEachTime) {
  ASSERT_TRUE(program.command(rectangleTool));
  hand.drag(at(-40, 40), at(-20, 20));
  const WNodeHandle part = document().handle(*hand.objects().front());
  // Stands for a macro that answers each change with a change of its own. The part may have been
  // undone by then, so its handle is asked first.
  const auto handler = [&] {
    program.settle();
    const com::MacrosTurn macros(com::MacrosTurn::Cause::event);
    const document::Answer answer(document());
    if (part) (void)LogDistortMove({document(), {part}}, {500, 0});
  };
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  handler();
  ASSERT_TRUE(OnscreenText::current()) << "the user writes on";
  constexpr int enough = 5;
  // If the handler's change became a new step after each undo, the user would never get to the
  // beginning. The limit of 5 lets the test fail then instead of running on.
  for (int i = 0; i < enough && program.command(undo); ++i) handler();
  EXPECT_FALSE(program.command(undo));
  EXPECT_TRUE(hand.objects().empty());
}

TEST_F(Writing, MacrosUndoAndWriteFilesWithoutATextThatHasNoLetters) {
  ASSERT_TRUE(program.command(rectangleTool));
  hand.drag(at(-40, 40), at(-20, 20));
  CTransactionMgr& history = *document().GetTransactionMgr();
  // Undo must take back the rectangle and not the empty text, and redo must bring it again. The
  // second macro leaves the version as the writing of a file does.
  const std::function<void()> macros[] = {
      [&] { EXPECT_TRUE(history.Undo() && history.Redo()); },
      [&] { document::leave(document(), document::Ground::version, document::Cause::file); }};
  for (const auto& macro : macros) {
    ASSERT_TRUE(program.command(textTool));
    hand.click(middle);
    // The rectangle and the text that has no letters. After the macro the rectangle alone is left,
    // with the one step that drew it.
    ASSERT_EQ(hand.objects().size(), 2u);
    const com::MacrosTurn turn(com::MacrosTurn::Cause::user);
    macro();
    EXPECT_EQ(hand.objects().size(), 1u);
    EXPECT_EQ(hand.steps(), 1u);
  }
}

TEST_F(Writing, ATextIsPlacedByNumbersBeforeItHasLetters) {
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  const WNodeHandle text = OnscreenText::current()->frame();
  const std::int32_t left = text.GetObjectBBox().left;
  // The change is made while the text is empty, and the writing has to survive it: the same text
  // takes the letters further down.
  EXPECT_TRUE(placeWithinReach(document(), [&] { return LogDistortMove(document(), {500, 0}); }));
  EXPECT_EQ(text.GetObjectBBox().left, left + 500);
  EXPECT_TRUE(LogLook(document(), Each<fills::Fill>::alike(fills::Fill(colour::Colour::white()))));
  type("Bolt");
  EXPECT_EQ(texts(), Words{"Bolt"});
}

TEST_F(Writing, ATextOnACurveIsPlacedThereBeforeItHasLetters) {
  ASSERT_TRUE(program.command(ellipseTool));
  hand.drag(at(-40, 40), at(40, -40));
  // With the ellipse no longer selected, it is the click at its highest point, (0, 40), that puts
  // the text on the curve.
  document().TreeMgr()->ClearSel();
  ASSERT_TRUE(program.command(textTool));
  hand.click(at(0, 40));
  ASSERT_TRUE(OnscreenText::current());
  // Set before the first letter, the distance has to be found again in the frame once there are
  // words.
  text_values::distanceFromPath().change(20'000);
  type("round");
  EXPECT_EQ(texts(), Words{"round"});
  EXPECT_EQ(frameOfText(textObjects().back())->fit.distance, 20'000);
}

TEST_F(Writing, ATextWithoutLettersLeavesNoTrace) {
  const document::Version before = document().latest();
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  hand.key(VK_ESCAPE);
  EXPECT_FALSE(OnscreenText::current());
  // Compares whole versions, so a leftover that isn't drawn would be noticed too.
  EXPECT_TRUE(document().version().isSameAs(before));
  EXPECT_FALSE(program.command(undo));

  // One that had letters comes back as it was.
  hand.click(middle);
  type("ab");
  ASSERT_TRUE(program.command(selectAll));
  hand.key(VK_BACK);
  hand.key(VK_ESCAPE);
  EXPECT_EQ(texts(), Words{});
  // Deleting the letters and the end of the empty text come back in one step: the first undo gives
  // "ab", not a text without letters.
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{"ab"});
}

TEST_F(Writing, ATextWithoutLettersHasNoCurves) {
  const document::Version before = document().latest();
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  ASSERT_EQ(document().selection().ids().size(), 1u);
  User user(program.frame());
  user.answers("", IDOK);
  program.command(cmd::convertToCurves);
  EXPECT_TRUE(document().version().isSameAs(before));
}

TEST_F(Writing, WordsThatHaveNoRoomAreNotLostWhenTheOthersBecomeCurves) {
  const WNodeHandle first = writeIn(at(-60, 40), at(0, 32), "Loosen the bolt\nLift the cover"),
                    second = writeIn(at(20, 40), at(80, 32), "Take out the seal\nClean the shaft");
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(LogTextLinkFrames(first, second));
  // Cancel comes first because it leaves the texts as they are for the second round. After OK none
  // is left, in the second frame either. The question names the words that would get no curves,
  // with a space for the line break.
  for (const int answer : {IDCANCEL, IDOK}) {
    select({first});
    User user(program.frame());
    user.answers("“Take out the seal Clean the shaft”", answer);
    ASSERT_TRUE(program.command(cmd::convertToCurves));
    EXPECT_EQ(texts().empty(), answer == IDOK);
  }
}

TEST_F(Writing, ATextWithoutLettersGoesBeforeTheDrawingIsWrittenSomewhere) {
  const document::Version before = document().latest();
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  (void)exportRequestOf(document(), {});
  EXPECT_TRUE(document().version().isSameAs(before));
  EXPECT_FALSE(OnscreenText::current());
}

TEST_F(Writing, ATextIsLeftWhenAnEffectBendsIt) {
  // The text is still open when the effect is added.
  const WNodeHandle text = writeAt(middle, "bolt");
  ASSERT_TRUE(LogEnvelopeAdd({document(), {text}}));
  hand.move(at(0, -40));
  EXPECT_FALSE(OnscreenText::current());
  EXPECT_EQ(texts(), Words{"bolt"});
}

TEST_F(Writing, TheMouseSelectsWhatKeysAndTheClipboardReplace) {
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  type("left right");
  const auto caret = OnscreenText::current()->stream().GetCaretInfo();
  // The caret stands behind the last letter. Half its height and a little to the left is a place
  // within "right", wherever the font puts the word.
  const Point inRight = rounded((caret->foot + caret->head) * 0.5 - RealPoint{5'000, 0});
  hand.doubleClick(inRight);
  EXPECT_EQ(OnscreenText::current()->stream().GetSelectedText(), "right");
  // Made bold before it is copied, so the clipboard carries the weight along.
  ASSERT_TRUE(program.command(bold));
  ASSERT_TRUE(program.command(copy));
  hand.key(VK_HOME);
  ASSERT_TRUE(program.command(paste));
  type(" ");
  // After the paste and the space the caret stands before "left". Shift selects the "l", and the
  // typed "L" takes its place.
  hand.key(VK_RIGHT, {.shift = true});
  type("L");
  EXPECT_EQ(texts(), Words{"right Left right"});
  TEXT& text = OnscreenText::current()->stream();
  EXPECT_EQ(text.GetCharacterAttributes({0, 1}).character.types[0].style.weight, 700);
  // The weight came with the pasted word. What was typed at first still has 400.
  EXPECT_EQ(text.GetCharacterAttributes({0, 8}).character.types[0].style.weight, 400);

  // A click outside ends the text, the next one begins another; a click comes back to the first.
  for (int i = 0; i < 2; ++i) hand.click(at(0, -40));
  type("two");
  hand.click(inRight);
  ASSERT_TRUE(program.command(selectAll));
  EXPECT_EQ(OnscreenText::current()->stream().GetSelectedText(), "right Left right");
}

TEST_F(Writing, WhatAnInputMethodComposesBecomesTextWhenItIsFinished) {
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  // The first string is what the input method has finished, the second what it is still composing.
  test_input::compose(program.view(), "", "にほ");
  // Replaces what was being composed before. The letters are seen in the text already, but they
  // are no step yet, so there is nothing to undo.
  test_input::compose(program.view(), "", "日本");
  EXPECT_EQ(texts(), Words{"日本"});
  EXPECT_FALSE(program.command(undo));
  // One message finishes two letters and begins the next one, so the finished ones have to stay
  // when the rest is replaced.
  test_input::compose(program.view(), "日本", "ご");
  test_input::compose(program.view(), "語", "");
  EXPECT_EQ(texts(), Words{"日本語"});
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{});
}

TEST_F(Writing, WordsThatAreNotFinishedAreNoPartOfSomebodyElsesStep) {
  ASSERT_TRUE(program.command(rectangleTool));
  hand.drag(at(-40, 40), at(-20, 20));
  const document::Subject part(document(), {document().handle(*hand.objects().front())});
  ASSERT_TRUE(program.command(textTool));
  hand.click(middle);
  type("two ");
  test_input::compose(program.view(), "", "にほ");
  // Another change comes while letters are being composed. Its step may hold "two ", which was
  // typed, but not the unfinished letters, or undo and redo would bring them back as text.
  ASSERT_TRUE(LogDistortMove(part, {500, 0}));
  CTransactionMgr& history = *document().GetTransactionMgr();
  ASSERT_TRUE(history.Undo() && history.Redo());
  EXPECT_EQ(texts(), Words{"two "});
}

TEST_F(Writing, APageOfTextsIsUndoneToNothingAndRedone) {
  // Writes one text and ends it, so that the next click begins another. A failed ASSERT leaves
  // just this lambda, not the test.
  const auto write = [&](Point place, std::string_view words, std::optional<UINT> look = {}) {
    ASSERT_TRUE(program.command(textTool));
    hand.click(place);
    type(words);
    if (look) {
      ASSERT_TRUE(program.command(selectAll));
      ASSERT_TRUE(program.command(*look));
    }
    hand.key(VK_ESCAPE);
  };

  // A story in two frames, and a shape that it makes way for.
  ASSERT_TRUE(program.command(textTool));
  hand.drag(at(-90, 95), at(-10, 65));
  ASSERT_TRUE(OnscreenText::current());
  for (int i = 0; i < 8; ++i) type("Turn the bolt until the shaft stands still. ");
  const WNodeHandle first = OnscreenText::current()->frame();
  EXPECT_FALSE(fitsItsFrame(first));
  // A click on the outlet takes up the words that have no room, and the next drag draws the frame
  // that they run into. The first frame fits afterwards because the story goes on elsewhere.
  hand.click(handle(Kind::outlet));
  hand.drag(at(10, 95), at(90, 45));
  ASSERT_TRUE(OnscreenText::current());
  EXPECT_TRUE(fitsItsFrame(first));
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(program.command(ellipseTool));
  hand.drag(at(-60, 88), at(-45, 73));
  // Taken before the wrap: the ellipse lies within the first frame, so fewer letters must fit
  // there once the lines make way.
  const int shownBefore = textOf(first)->layout()->shown(0).end;
  ASSERT_TRUE(program.command(wrapText));
  EXPECT_LT(textOf(first)->layout()->shown(0).end, shownBefore);

  // Text on a circle begins where the circle is clicked.
  document().TreeMgr()->ClearSel();
  ASSERT_TRUE(program.command(ellipseTool));
  hand.drag(at(-60, -10), at(0, -70));
  document().TreeMgr()->ClearSel();
  write(at(-30, -10), "around the wheel", bold);
  EXPECT_TRUE(isFittedText(textObjects().back()));

  write(at(60, -30), "السلام عليكم", bold);
  write(at(20, -60), "ねじを右に回す", italic);
  const Words all = texts();
  ASSERT_EQ(all.size(), 4u);
  EXPECT_EQ(all[3], "ねじを右に回す");
  program.view().finishPicture();
  program.settle();
  // With PICTURES set to a folder, the page is saved there to be looked at. The test checks the
  // same without it.
  if (const char* folder = std::getenv("PICTURES")) {
    program.savePicture(std::string(folder) + "/texts.png");
  }

  // Undos count up and redos count down, both until the command refuses. Zero at the end means
  // that as many steps came back as were taken.
  int steps = 0;
  while (program.command(undo)) ++steps;
  EXPECT_TRUE(hand.objects().empty());
  while (program.command(redo)) --steps;
  EXPECT_EQ(steps, 0);
  EXPECT_EQ(texts(), all);
  EXPECT_FALSE(OnscreenText::current());
}

TEST_F(Writing, ControlWithASignPutsAnAccentOnTheNextLetter) {
  writeAt(middle, "-");
  const struct {
    int key;
    bool shift;
    const char* typed;
  } keys[] = {{VK_OEM_7, false, "ee"},
              {VK_OEM_7, false, "xe"},
              {VK_OEM_1, true, "Y"},
              {VK_OEM_COMMA, true, "c"}};
  for (const auto& each : keys) {
    hand.key(each.key, {.control = true, .shift = each.shift});
    type(each.typed);
  }
  // The accent goes to one letter: "ee" gives "ée". An "x" can't have it and uses it up, so the
  // "e" behind it is plain, and the last "c" stays as it was typed.
  EXPECT_EQ(texts(), Words{"-éexeŸc"});
  hand.key(VK_TAB);
  EXPECT_TRUE(program.view().HasFocus());
}

TEST_F(Writing, MegabytesOfAnythingAreKeptInAFrameThatHasNoRoomForThem) {
  const WNodeHandle frame = writeIn(at(0, 20), at(10, 0), "");
  // Letters of this size leave next to no room in a frame 10 mm wide, so nearly the whole text is
  // beyond its end.
  ASSERT_TRUE(text_values::size().type("200"));
  std::string words;
  while (words.size() < 3'000'000) words += "Turn\x01 the \xFF bolt\r\n";
  COleDataSource source;
  source.CacheData(formats::text, words + "end");
  source.SetClipboard();
  ASSERT_TRUE(program.command(paste));
  const std::string kept = wordsIn(frame);
  // The control character is dropped, the byte that is no UTF-8 becomes U+FFFD, and a line end of
  // two characters becomes one.
  EXPECT_TRUE(kept.starts_with("Turn the \uFFFD bolt\nTurn") && kept.ends_with("\nend"));
  EXPECT_EQ(std::ranges::count(kept, '\n'), std::ranges::count(words, '\n'));
  EXPECT_FALSE(fitsItsFrame(frame));
  type("!");
  EXPECT_TRUE(wordsIn(frame).ends_with("end!"));

  // Without a frame they would reach beyond the world: the user is told, and goes on where he was.
  const WNodeHandle free = writeAt(at(-60, -40), "ac");
  // Puts the caret between "a" and "c". The paste that is refused must leave it there, so that the
  // "b" gives "abc".
  hand.key(VK_LEFT);
  ASSERT_TRUE(program.command(paste));
  EXPECT_FALSE(StatusGetMessageText().empty());
  type("b");
  EXPECT_EQ(wordsIn(free), "abc");
}

TEST_F(Writing, TheInsideOfAShapeIsFilled) {
  ASSERT_TRUE(program.command(rectangleTool));
  hand.drag(at(-40, 40), at(40, -40));
  document().TreeMgr()->ClearSel();
  ASSERT_TRUE(program.command(textTool));
  const PixelPoint edge = hand.pixelOf(at(-40, 0));
  // Eight pixels inside the left edge. Counted in pixels, the distance to the edge is the same for
  // the hand at whatever zoom.
  hand.click(program.view().zoom().toDrawing(PixelPoint{edge.x + 8, edge.y}));
  type("inside");
  const WNodeHandle text = textObjects().back();
  const WNodeHandle shape = shapeFilledBy(text);
  ASSERT_EQ(shape.GetPathType(), document::PathType::rectangle);
  EXPECT_EQ(frameOfText(text)->width, shape.GetObjectBBox().width());
  select({shape});
  ASSERT_TRUE(program.command(cmd::duplicate));
  EXPECT_EQ(texts(), (Words{"inside", "inside"}));
  ASSERT_TRUE(program.command(undo));
  // The two differ on purpose: cut takes the words away with their shape, while delete leaves them
  // as a text.
  for (const auto& [command, left] :
       {std::pair(cmd::cut, Words{}), {cmd::deleteSelection, {"inside"}}}) {
    select({shape});
    ASSERT_TRUE(program.command(command));
    EXPECT_EQ(texts(), left);
    ASSERT_TRUE(program.command(undo));
  }
  ASSERT_TRUE(LogDropShadowSet({document(), {shape}}, Each<effects::Shadow>::alike({})));
  const document::Node& box = *document().version().find(shape.GetStaticID());
  // The shadow alone is selected, yet the box that casts it and its words have to go as well.
  select(document().handles(effectsOn(document().version(), box)));
  ASSERT_TRUE(program.command(cmd::cut));
  EXPECT_EQ(texts(), Words{}) << "its shadow was clicked";
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(undo));
  const auto layer = LogLayerCreate(document(), {});
  ASSERT_TRUE(layer && LogLayerMoveTo({document(), {shape}}, *layer));
  // The shape alone was moved to the layer, and its words have to be there too.
  EXPECT_EQ(text.GetAbove(), *layer);
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(program.command(ellipseTool));
  hand.drag(at(-60, 60), at(60, -60));
  const WNodeHandle container = document().TreeMgr()->FirstSelected();
  ASSERT_TRUE(LogInsetraPlaceInside({document(), {shape}}, container, false));
  EXPECT_EQ(text.GetAbove(), shape.GetAbove());
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(LogSymbolCreate({document(), {shape}}, "Box"));
  const document::Version& version = document().version();
  // The symbol is the one thing left on the layer, so the words went into it with the box.
  EXPECT_EQ(version.find(version.data().activeLayer)->children.size(), 1u);
  ASSERT_TRUE(program.command(undo));
  // The symbol is undone already, so this step is the word that was typed. It would be another one
  // if a case above had left a step behind.
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts(), Words{});
}

TEST_F(Writing, WordsAndTheirShapeStayTogetherWhicheverOfThemGoesElsewhere) {
  std::vector<WNodeHandle> shapes, words;
  for (const int left : {-40, -20}) {
    ASSERT_TRUE(program.command(rectangleTool));
    hand.drag(at(left, left), at(left + 40, left + 30));
    shapes.push_back(document().TreeMgr()->FirstSelected());
    ASSERT_TRUE(LogLook(document(), fills::alike(fills::Fill(colour::Colour::white()))));
    ASSERT_TRUE(program.command(textTool));
    // Begins to write in the shape that is selected, without a click. The boxes overlap and are
    // filled, so their order decides what is seen.
    hand.key(VK_RETURN, {.control = true});
    type("step");
    hand.key(VK_ESCAPE);
    words.push_back(textObjects().back());
  }
  ASSERT_TRUE(program.command(ellipseTool));
  hand.drag(at(-90, -90), at(-60, -60));
  const WNodeHandle container = document().TreeMgr()->FirstSelected();
  const auto sends = [&](UINT command) {
    return [this, command] { return program.command(command); };
  };
  const auto puts = [&](Result (*put)(const document::Subject&, WNodeHandle), int beside) {
    return [this, put, beside, &shapes] { return bool(put(document(), shapes[beside])); };
  };
  // Seven ways to the same end. A number of 0 or 1 chooses a box or its words, 2 chooses both.
  const struct {
    const char* name;
    std::function<bool()> change;
    int chosen;
  } changes[] = {{"to the front", sends(cmd::toFront), 0},
                 {"to the back", sends(cmd::toBack), 1},
                 {"raised", sends(cmd::raise), 0},
                 {"lowered", sends(cmd::lower), 1},
                 {"reversed", sends(cmd::reverseOrder), 2},
                 {"in front of the other", puts(&LogArrangeBeforeObject, 1), 0},
                 {"behind the other", puts(&LogArrangeAfterObject, 0), 1}};
  // Runs the table with the shapes selected and then with their words, which must make no
  // difference.
  for (const std::vector<WNodeHandle>& chosen : {shapes, words}) {
    for (const auto& each : changes) {
      SCOPED_TRACE(each.name);
      select(each.chosen == 2 ? chosen : std::vector{chosen[std::size_t(each.chosen)]});
      ASSERT_TRUE(each.change());
      std::vector<WNodeHandle> order;
      for (const document::Node* const node : hand.objects())
        if (document().handle(*node) != container) order.push_back(document().handle(*node));
      // From back to front. At first it was box 0, its words, box 1, its words; now the pairs have
      // changed places and the words still lie right on their boxes. The ellipse is left out, as
      // it is no part of a pair.
      EXPECT_EQ(order, (std::vector{shapes[1], words[1], shapes[0], words[0]}));
      ASSERT_TRUE(program.command(undo));
    }
    // Behind their own filled box the words would be hidden, so the order is refused.
    select({words[0]});
    EXPECT_FALSE(LogArrangeAfterObject(document(), shapes[0])) << "nobody would see them";
    select({chosen[0]});
    ASSERT_TRUE(program.command(cmd::createRollover));
    EXPECT_EQ(words[0].GetAbove(), shapes[0].GetAbove());
    ASSERT_TRUE(program.command(undo));
    ASSERT_TRUE(LogInsetraPlaceInside({document(), {chosen[0]}}, container, false));
    EXPECT_EQ(words[0].GetAbove(), shapes[0].GetAbove());
    ASSERT_TRUE(program.command(undo));
  }
}

TEST_F(Writing, WhoPointsBetweenTheLettersInAShapeMeansThat) {
  const fills::Fill red(colour::Colour::rgb(200, 0, 0));
  // EXPECT and not ASSERT, because a lambda that returns a value can't be left by a failed ASSERT.
  const auto draw = [&](Point corner, Point opposite, const fills::Fill& fill) {
    EXPECT_TRUE(program.command(rectangleTool));
    hand.drag(corner, opposite);
    EXPECT_TRUE(LogLook(document(), fills::alike(fill)));
    return document().TreeMgr()->FirstSelected();
  };
  const WNodeHandle step = draw(at(-60, -20), at(0, 20), fills::Fill(colour::Colour::white()));
  ASSERT_TRUE(program.command(textTool));
  hand.key(VK_RETURN, {.control = true});
  type("Begin");
  const WNodeHandle words = OnscreenText::current()->frame();
  hand.key(VK_ESCAPE);
  const WNodeHandle other = draw(at(20, -20), at(60, 20), red);
  // Both places are within the box. The first is below the line of words, the second on the third
  // letter.
  const Point between = at(-20, -10), letter = placeOf(words, 2);
  const auto clicks = [&](UINT command, Point place) {
    EXPECT_TRUE(program.command(command));
    hand.click(place);
  };
  // Looks the box up anew, since a deed or an undo leaves another version with another node.
  const auto node = [&] { return document().version().find(step.GetStaticID()); };
  const std::tuple<const char*, std::function<void()>, std::function<bool()>> deeds[] = {
      {"paints",
       [&] {
         // The first click takes red from the other box, the second gives it to the one with the
         // words.
         EXPECT_TRUE(program.command(cmd::eyedropperTool));
         hand.click(at(40, 0));
         hand.click(between);
       },
       [&] { return *node()->fill == red; }},
      {"drops a colour",
       [&] {
         ColourDrop().drop({.colour = colour::Colour::rgb(200, 0, 0),
                            .at = program.view().ClientToScreen(hand.pixelOf(between))});
       },
       [&] { return *node()->fill == red; }},
      {"lays a shadow",
       [&] {
         // Followers are the words and the new shadow, hence 2.
         EXPECT_TRUE(program.command(cmd::dropShadowTool));
         hand.drag(between, at(-10, -20));
       },
       [&] { return node()->details && node()->details->links.followers.size() == 2; }},
      {"welds", [&] { clicks(cmd::weldToClickedObject, between); }, [&] { return !other; }},
      {"fills it with others", [&] { clicks(cmd::placeInContainer, between); },
       [&] { return !node()->children.isEmpty(); }},
      // Letters can't be meant here.
      {"welds by a letter", [&] { clicks(cmd::weldToClickedObject, letter); },
       [&] { return !other && words; }},
      {"fills it by a letter", [&] { clicks(cmd::placeInContainer, letter); },
       [&] { return !node()->children.isEmpty(); }},
      {"gives its look by a letter",
       [&] { EXPECT_TRUE(LogCopyStyle(document(), words, IDrawCopyStyleData::fill)); },
       [&] { return *document().version().find(other.GetStaticID())->fill == *node()->fill; }}};
  for (const auto& [name, act, isDone] : deeds) {
    SCOPED_TRACE(name);
    select({other});
    // A deed may take more than one step, so undo goes on until the count is back and the next
    // deed finds the same drawing.
    const std::size_t steps = hand.steps();
    act();
    EXPECT_TRUE(isDone());
    while (hand.steps() > steps) ASSERT_TRUE(program.command(undo));
  }
}

/// As whoever drags a frame around a chart selects them.
TEST_F(Writing, WordsStayWhatTheyAreBesideTheirBoxes) {
  const auto boxWith = [&](Point corner, Point opposite, std::string_view words) {
    program.command(rectangleTool);
    hand.drag(corner, opposite);
    EXPECT_TRUE(LogLook(document(), fills::alike(fills::Fill(colour::Colour::white()))));
    const WNodeHandle box = document().TreeMgr()->FirstSelected();
    // Ends what was being done before, so the click means the new box. It goes 8 pixels inside the
    // left edge, halfway up.
    beginAnew();
    hand.click(hand.beside({corner.x, corner.y / 2 + opposite.y / 2}, 8, 0));
    type(words);
    EXPECT_EQ(shapeFilledBy(OnscreenText::current()->frame()), box);
    return box;
  };
  const WNodeHandle first = boxWith(at(-60, 40), at(0, 10), "Pump"),
                    second = boxWith(at(-20, 20), at(50, -10), "Valve");
  const WNodeHandle words = textObjects().back();

  select({words});
  ASSERT_TRUE(program.command(cmd::duplicate));
  ASSERT_TRUE(LogDistortMove(document(), {10'000, 0}));
  const auto left = [&] { return document().TreeMgr()->FirstSelected().GetObjectBBox().left; };
  // Measures from the box, though the words were selected: the copy that is selected afterwards is
  // compared with it. The next duplicate has to go on by the same distance.
  const std::int64_t once = left(), step = once - second.GetObjectBBox().left;
  ASSERT_TRUE(program.command(cmd::duplicate));
  EXPECT_NEAR(left() - once, step, 2) << "the row goes on";
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(program.command(undo));

  for (const WNodeHandle& chosen : {second, words}) {
    select({chosen});
    // Box and words become one picture, whichever was selected. Of four objects three are left:
    // the first box, its words and the picture.
    ASSERT_TRUE(LogConvertToBitmap(document(), {.dotsPerInch = 72}));
    EXPECT_EQ(texts(), Words{"Pump"}) << "the picture has the others";
    EXPECT_EQ(hand.objects().size(), 3u);
    ASSERT_TRUE(program.command(undo));
  }

  select({});
  // The drag goes around both boxes and selects them with their words, four objects.
  hand.drag(at(-70, 50), at(60, -20));
  ASSERT_EQ(document().selection().size(), 4u);
  ASSERT_TRUE(LogDropShadowSet(document(), Each<effects::Shadow>::alike({})));
  ASSERT_TRUE(LogExtrude(document(), Each<effects::Extrusion>::alike({})));
  const document::Version& version = document().version();
  // Shadow and extrusion make two for the box. Its words are selected too but get none, or letters
  // would cast a shadow inside their box.
  EXPECT_EQ(effectsOn(version, *version.find(second.GetStaticID())).size(), 2u);
  EXPECT_TRUE(effectsOn(version, *version.find(words.GetStaticID())).empty());
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(undo));
  const document::Nodes all = document().TreeMgr()->selectedNodes();
  ASSERT_TRUE(program.command(cmd::dropShadowTool));
  hand.drag(at(30, 0), at(40, -5));
  // The drag begins on the second box, so that one alone is meant, though four objects were
  // selected.
  EXPECT_EQ(document().TreeMgr()->selectedNodes(), document::Nodes{second});
  ASSERT_TRUE(program.command(undo));
  IDrawShapingData weld = usualShaping(IDrawShapingData::Kind::weld);
  // Boxes and words are handed over, but just the boxes are joined. The result takes the place of
  // the second one, and the handle of the first has nothing to point to.
  ASSERT_TRUE(RunShapingOnObjects(document(), weld, all, {second}));
  ASSERT_EQ(hand.objects().size(), 3u);
  EXPECT_FALSE(document::isText(*hand.objects().front())) << "they lie on the whole";
  EXPECT_EQ(*hand.objects().front()->fill, fills::Fill(colour::Colour::white()));
  EXPECT_EQ(texts(), (Words{"Pump", "Valve"}));
  EXPECT_FALSE(first);
}

TEST_F(Writing, AClickOnAPartBeginsATextUnlessAnotherOneIsSeenThroughIt) {
  const WNodeHandle behind = writeAt(at(0, 0), "Spare part");
  program.command(rectangleTool);
  hand.drag(at(-30, -30), at(40, 30));
  ASSERT_TRUE(LogLook(document(), fills::alike(fills::Fill(colour::Colour::white()))));
  const WNodeHandle part = document().TreeMgr()->FirstSelected();
  // The filled part hides the text behind it, so the click can't mean that one.
  EXPECT_NE(writeAt(at(10, 1), "x"), behind);
  ASSERT_TRUE(LogTransparency({document(), {part}}, Each<fills::Transparency>::alike({})));
  // Through the transparent part the letters are seen, and the click goes on with their text.
  EXPECT_EQ(writeAt(at(2, 1), "x"), behind);
}

TEST_F(Writing, WordsInACellGoWhereTheirGridGoes) {
  ASSERT_TRUE(program.command(cmd::graphPaperTool));
  hand.drag(at(-40, 30), at(40, -30));
  const WNodeHandle grid = document().TreeMgr()->FirstSelected();
  document().TreeMgr()->ClearSel();
  ASSERT_TRUE(program.command(textTool));
  const PixelPoint edge = hand.pixelOf(at(-40, 20));
  hand.click(program.view().zoom().toDrawing(PixelPoint{edge.x + 8, edge.y}));
  type("M8");
  const WNodeHandle words = textObjects().back(), cell = shapeFilledBy(words);
  ASSERT_TRUE(cell);
  ASSERT_TRUE(program.command(rectangleTool));
  // Drawn over the grid, so that bringing the grid to the front has something to pass. The words
  // must go along and still lie in front of their cell.
  hand.drag(at(-50, 40), at(50, -40));
  select({grid});
  ASSERT_TRUE(program.command(cmd::toFront));
  const document::Version& version = document().version();
  EXPECT_TRUE(
      version.isBehind(*version.find(cell.GetStaticID()), *version.find(words.GetStaticID())));
  const std::int32_t width = cell.GetObjectBBox().width();
  ASSERT_TRUE(LogDistortStretch(document(), 2, 1));
  // A stretch to one side goes into the width of the frame and leaves the matrix a mere shift.
  // Equal scaling goes into the matrix instead, so the letters become half as large.
  EXPECT_EQ(frameOfText(words)->width, 2 * width);
  EXPECT_TRUE(matrixOfText(words).isTranslation()) << "letters aren't distorted";
  ASSERT_TRUE(LogDistortStretch(document(), 0.5, 0.5));
  EXPECT_DOUBLE_EQ(matrixOfText(words).e, 0.5) << "all gets smaller";
  ASSERT_TRUE(program.command(copy));
  ASSERT_TRUE(program.command(paste));
  EXPECT_EQ(texts(), (Words{"M8", "M8"}));
  select({grid});
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  // The words go with the grid that is deleted, and the pasted grid keeps its own.
  EXPECT_EQ(texts(), Words{"M8"});
}

TEST_F(Writing, ADoubleClickOfThePickToolGoesOnWhereItPoints) {
  const WNodeHandle text = writeAt(middle, "hex nut");
  select({});
  // Puts the caret before the "n", at 4, and selects nothing: a selected word would be replaced by
  // what is typed.
  hand.doubleClick(placeOf(text, 4));
  type("lock ");
  EXPECT_EQ(texts(), Words{"hex lock nut"});
}

TEST_F(Writing, PassesWordsInTheDirectionOfTheKeyWhicheverWayTheyRun) {
  for (const char* words : {"hex nut", "\u05d0\u05d5\u05dd \u05de\u05e9"}) {
    writeAt(middle, words);
    const bool runsLeft = edited().IsRightToLeftStream();
    edited().Select({});
    hand.key(runsLeft ? VK_LEFT : VK_RIGHT, {.control = true});
    // Both first words have three letters and a space, so the next word begins at 4. Where the
    // text runs to the left, the left key leads there.
    EXPECT_EQ(edited().caret().position, 4) << words;
    hand.key(runsLeft ? VK_RIGHT : VK_LEFT, {.control = true});
    EXPECT_EQ(edited().caret().position, 0) << words;
  }
}

TEST_F(Writing, GoesOnWhenTheOptionsClose) {
  writeAt(middle, "Bolt");
  for (const UINT command : {cmd::pageSetup, cmd::rulerOptions}) {
    User user(program.frame());
    user.inDialog([](CDialog& sheet) { sheet.SendMessage(WM_COMMAND, IDOK); });
    ASSERT_TRUE(program.command(command));
    // No click comes between, so the letter arrives only if the closed dialog gave the keyboard
    // back to the text.
    type("s");
  }
  EXPECT_EQ(texts(), Words{"Boltss"});
}

TEST_F(Writing, GoesOnAtTheCaretAfterSaving) {
  const WNodeHandle text = writeAt(middle, "hex nut");
  // From the end at 7 back to 4, before "nut". A caret that saving had moved would put "lock "
  // elsewhere.
  for (int i = 0; i < 3; ++i) hand.key(VK_LEFT);
  // With a name given beforehand, saving has no need to ask for one; there is no User here to
  // answer.
  document().SetPathName((program.home() / "nut.plx").string());
  ASSERT_TRUE(program.command(cmd::saveDrawing));
  type("lock ");
  EXPECT_EQ(wordsIn(text), "hex lock nut");
}

}  // namespace
}  // namespace writing
