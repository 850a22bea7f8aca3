// Text that comes from other programs.
#include "document/operations/BitmapMaking.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "fills/Alike.h"
#include "fonts/Library.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "names/dialogs/PastedText.h"
#include "src/text/Writing.h"
#include "text/Sizes.h"
#include "tools/text/TextEditing.h"
#include "windows/transfer/COleDataSource.h"

using namespace writing;

// Puts text on the clipboard, as another program would or by a copy within the drawing, pastes it,
// and reads words, look and frames back from the document. A COleDataSource is filled with
// CacheData before SetClipboard hands it over; the paste then goes into the text being written, or
// makes a new one. Where the program asks something, the User with the answer has to stand ready
// before the command. Undo restores the drawing between the cases of a test, so their order
// counts.
TEST_F(Writing, TheUserSaysOnceHowTextOfOtherProgramsLooks) {
  COleDataSource source;
  source.CacheData(formats::richText, "{\\rtf1{\\fonttbl{\\f0 Elsewhere;}}\\f0\\fs96\\b Bold}");
  source.CacheData(formats::text, "Bold");
  source.SetClipboard();
  int written = 0;
  const auto write = [&] { return writeAt(at(-60, 100 - 30 * written++), "A"); };
  // Pastes behind a fresh "A" and returns its frame. The answer is laid ready first, because the
  // question comes while the command runs. A choice of 0 means that no question is expected.
  const auto pasted = [&](int choice, bool isLast) {
    const WNodeHandle frame = write();
    User user(program.frame());
    if (choice != 0) {
      user.inDialog([=](CDialog& dialog) {
        for (const int each : {dialogs::PastedText::keepsAll, dialogs::PastedText::keepsFormats,
                               dialogs::PastedText::keepsNothing}) {
          dialog.CheckDlgButton(each, each == choice);
        }
        dialog.CheckDlgButton(dialogs::PastedText::never, isLast);
        dialog.SendMessage(WM_COMMAND, choice == IDCANCEL ? IDCANCEL : IDOK);
      });
    }
    EXPECT_TRUE(program.command(paste));
    return frame;
  };
  const text::CharacterFormat around = lookAt(write(), 0);
  const text::Type usual = around.type(text::ScriptGroup::latin);

  EXPECT_EQ(wordsIn(pasted(IDCANCEL, false)), "A");
  // Letter 0 is the typed "A", so the pasted word begins at 1. Rich text counts sizes in half
  // points, which makes \fs96 a size of 48 points.
  text::Type look = lookAt(pasted(dialogs::PastedText::keepsAll, false), 1).types[0];
  EXPECT_EQ(look.family, "Elsewhere");
  EXPECT_EQ(look.size, text::fromPoints(48));
  look = lookAt(pasted(dialogs::PastedText::keepsNothing, false), 1).types[0];
  EXPECT_EQ(look, usual);
  // The last choice goes on without a question.
  for (const int choice : {int(dialogs::PastedText::keepsFormats), 0}) {
    // The first pass answers and ticks the box, the second meets no dialog. Both take family and
    // size from the words around, but the bold of the source stays, so the style must differ.
    look = lookAt(pasted(choice, true), 1).types[0];
    EXPECT_EQ(look.family, usual.family);
    EXPECT_EQ(look.size, usual.size);
    EXPECT_NE(look.style, usual.style);
  }
}

TEST_F(Writing, WordsLookInAnotherTextAsWhereTheyComeFrom) {
  const auto sizeOf = [](const WNodeHandle& text, int letter) {
    return sizeUnder(matrixOfText(text), lookAt(text, letter).types[0].size, true);
  };
  // A letter without a fill of its own shows that of its text, so the text object is asked then.
  const auto fillOf = [&](const WNodeHandle& text, int letter) {
    const fills::FillPtr own = lookAt(text, letter).fill;
    return own ? *own : *document().version().find(text.GetStaticID())->fill;
  };
  const fills::Fill red(colour::Colour::rgb(255, 0, 0));
  const WNodeHandle bolt = writeAt(at(-60, 40), "bolt");
  const WNodeHandle nut = writeAt(at(-60, -40), "nut ");
  select({bolt});
  ASSERT_TRUE(LogLook(document(), fills::alike(red)));
  // One text grows threefold, the other shrinks to 0.3. To look the same after the paste, "bolt"
  // has to be ten times as large as its new neighbours.
  ASSERT_TRUE(LogDistortMatrix(document(), Matrix::scaling(3, 3, RealPoint(at(-60, 40)))));
  select({nut});
  ASSERT_TRUE(LogDistortMatrix(document(), Matrix::scaling(0.3, 0.3, RealPoint(at(-60, -40)))));
  const std::int32_t size = sizeOf(bolt, 0), usual = lookAt(nut, 0).types[0].size;

  ASSERT_TRUE(tools::editText({bolt}));
  edited().SelectAll();
  ASSERT_TRUE(program.command(copy));
  ASSERT_TRUE(tools::editText({nut}));
  edited().Select({4, 4});
  ASSERT_TRUE(program.command(paste));
  EXPECT_EQ(wordsIn(nut), "nut bolt");
  EXPECT_NEAR(sizeOf(nut, 4), size, 2);
  EXPECT_EQ(fillOf(nut, 4), red);
  EXPECT_FALSE(fillOf(nut, 0) == red);

  // Within a text they are exactly like the others.
  edited().Select({0, 3});
  ASSERT_TRUE(program.command(copy));
  edited().Select({3, 3});
  ASSERT_TRUE(program.command(paste));
  EXPECT_EQ(wordsIn(nut), "nutnut bolt");
  EXPECT_EQ(lookAt(nut, 4).types[0].size, usual);
  // Letter 4 is the "u" of the inserted "nut". Its whole look is compared, so a paste within a
  // text may neither convert the size nor give the letters a fill of their own.
  EXPECT_EQ(lookAt(nut, 4), lookAt(nut, 0));
}

TEST_F(Writing, AFrameThatIsCutOutTakesItsWordsAlong) {
  const WNodeHandle first = writeIn(at(-60, 40), at(0, 30), "one\rtwo\rthree\rfour\rfive");
  const WNodeHandle second = writeIn(at(-60, 20), at(0, 10), "six");
  hand.key(VK_ESCAPE);
  ASSERT_TRUE(LogTextLinkFrames(first, second));
  const std::string whole = wordsIn(first);
  // Positions in the joined story, taken before the cut because the story is divided afterwards.
  const auto shown = document::rangeOfFrame(*document().version().find(second.GetStaticID()));
  select({second});
  ASSERT_TRUE(program.command(cmd::cut));
  // The paragraph end before the cut words goes too, hence the 1. If the second frame began with
  // "three" at 8, the first would keep the 7 letters of "one\ntwo".
  EXPECT_EQ(wordsIn(first), whole.substr(0, std::size_t(shown.begin - 1)));
  ASSERT_TRUE(program.command(paste));
  EXPECT_EQ(texts().size(), 2u);
  EXPECT_EQ(texts().front() + "\n" + texts().back(), whole);
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(wordsIn(first), whole);

  // So does one that becomes a symbol, or a picture; but a picture leaves what it can't show.
  ASSERT_TRUE(LogSymbolCreate({document(), {second}}, "Note"));
  EXPECT_EQ(texts().front() + "\n" + texts().back(), whole);
  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(LogConvertToBitmap({document(), {first}}, {}));
  EXPECT_EQ(wordsIn(second), whole.substr(std::size_t(shown.begin)));
  ASSERT_TRUE(program.command(undo));
  for (const bool hasRoom : {false, true}) {
    // Without room for the rest of the story, the picture takes no words away and the first frame
    // keeps the whole. Once the frame is fitted, its words go into the picture.
    if (hasRoom) ASSERT_TRUE(fitFrameToText(second));
    ASSERT_TRUE(LogConvertToBitmap({document(), {second}}, {}));
    EXPECT_EQ(wordsIn(first), hasRoom ? whole.substr(0, std::size_t(shown.begin - 1)) : whole);
    ASSERT_TRUE(program.command(undo));
  }
}

TEST_F(Writing, ATextThatIsPastedHasRoomForAllItsWords) {
  constexpr int mm = unitsPerMillimetre;
  std::string paragraph;
  for (int i = 0; i < 40; ++i) paragraph += "tighten ";
  for (const auto& [width, height] : {std::pair(297, 210), {105, 148}}) {
    ASSERT_TRUE(LogPageSize(document(), width * mm, height * mm));
    std::string words;
    // The page has room for them, but not where their lines are shorter than it has room for.
    while (document().version().pages().size() == 1) {
      // A round adds 40 words and a paragraph end, 321 letters, and pastes the lot anew. A paste
      // that stays on one page is undone here; the one that opens another page ends the loop and
      // is undone behind it, so the next size starts with one page.
      COleDataSource source;
      source.CacheData(formats::text, words += paragraph + "\n");
      source.SetClipboard();
      ASSERT_TRUE(program.command(paste));
      EXPECT_TRUE(fitsItsFrame(lastFrameOf(textObjects().back()))) << width << ' ' << words.size();
      if (document().version().pages().size() == 1) ASSERT_TRUE(program.command(undo));
    }
    ASSERT_TRUE(program.command(undo));
  }
}

TEST_F(Writing, ALongTextFillsPagesWithinTheMarginsOfTheDrawing) {
  WPrefsDoc& preferences = *document().GetDocPrefs();
  preferences.SetLeftMargin(35 * unitsPerMillimetre);
  preferences.SetTopMargin(30 * unitsPerMillimetre);
  preferences.SetRightMargin(10 * unitsPerMillimetre);
  preferences.SetBottomMargin(25 * unitsPerMillimetre);
  std::string words;
  for (int i = 0; i < 2000; ++i) words += "tighten ";
  COleDataSource source;
  source.CacheData(formats::text, words);
  source.SetClipboard();
  ASSERT_TRUE(program.command(paste));
  const document::Version& version = document().version();
  EXPECT_GT(version.pages().size(), 1u);
  for (const document::Node* page : version.pages()) {
    const Rect paper = page->details->page->area();
    for (const document::Node* text : version.drawn(*page, paper)) {
      EXPECT_EQ(version.box(*text).left - paper.left, 35 * unitsPerMillimetre);
      // Heights grow upwards, so paper and text change places between the top and the bottom. The
      // frame on the last page has to reach the lower margin too, however few words are left for
      // it.
      EXPECT_EQ(paper.top - version.box(*text).top, 30 * unitsPerMillimetre);
      EXPECT_EQ(paper.right - version.box(*text).right, 10 * unitsPerMillimetre);
      EXPECT_EQ(version.box(*text).bottom - paper.bottom, 25 * unitsPerMillimetre);
    }
  }
}

TEST_F(Writing, ATableIsNoWiderThanThePageHasRoomForIt) {
  ASSERT_TRUE(LogPageSize(document(), 148 * unitsPerMillimetre, 210 * unitsPerMillimetre));
  COleDataSource source;
  // Cell edges are in twentieths of a point: 9638 of them are about 170 mm, more than the 148 mm
  // of the page, so the columns have to be made narrower.
  source.CacheData(
      formats::richText,
      "{\\rtf1\\trowd\\cellx2835\\cellx5670\\cellx9638\\intbl Seal\\cell 4711\\cell\\qr 12.50"
      "\\cell\\row}");
  source.SetClipboard();
  User user(program.frame());
  user.inDialog([](CDialog& outlines) { outlines.SendMessage(WM_COMMAND, IDOK); });
  ASSERT_TRUE(program.command(paste));
  const WNodeHandle table = textObjects().back();
  EXPECT_EQ(wordsIn(table), "Seal\t4711\t12.50");
  EXPECT_LE(textOf(table)->story()->paragraph(0).format->tabs.stops.back().position,
            frameOfText(table)->width);
  EXPECT_LE(frameOfText(table)->width, 112 * unitsPerMillimetre);
}

TEST_F(Writing, OtherProgramsGetTheFontAndTheBulletsOfAList) {
  writeIn(at(-60, 40), at(0, 0), "Take\rTurn");
  edited().SelectAll();
  ASSERT_TRUE(program.command(cmd::bulletedList));
  ASSERT_TRUE(program.command(copy));
  const std::string words = COleDataObject::clipboard().GetData(formats::richText).value_or("");
  EXPECT_NE(words.find("\\u8226\\'3f\\tab Take"), std::string::npos) << words;
  const std::string font = "{\\f0 " + fonts::Library::installed().defaultFamily() + ";}";
  EXPECT_NE(words.find(font), std::string::npos) << words;
}
