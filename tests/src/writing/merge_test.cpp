// All texts of a drawing go out into a file and come back changed.
#include <fstream>

#include "base/Files.h"
#include "base/Text.h"
#include "document/TextFields.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "src/text/Writing.h"
#include "text/MergeFile.h"
#include "tools/dimension/Dimension.h"

namespace writing {
namespace {

// Each test makes a round trip: save the drawing, export its texts, change the file with read and
// write, and import it. The drawing has to be saved first, because importing into an unsaved one
// only brings a message.
struct Merging : Writing {
  const std::string drawing = (program.home() / "Plan.plx").string();
  const std::string file = (program.home() / "Plan.txt").string();

  void exportTexts() {
    User user(program.frame());
    user.choosesFile(file);
    ASSERT_TRUE(program.command(cmd::saveTextForEditing));
  }
  // A given answer is part of a message that must appear and is closed with OK. Left empty, it
  // means that no message is expected.
  void importTexts(const std::string& answer = {}) {
    User user(program.frame());
    // The choice of the file is prepared before the command runs, because the dialog opens and
    // closes within the command.
    user.choosesFile(file);
    if (!answer.empty()) user.answers(answer, IDOK);
    ASSERT_TRUE(program.command(cmd::readEditedText));
  }
  text::MergeFile read() const { return *text::readMergeFile(*readFile(file, 1 << 20)); }
  void write(const text::MergeFile& merge) const {
    // Binary mode keeps line ends as writeMergeFile made them. In text mode Windows would put a
    // carriage return before each line feed.
    std::ofstream(file, std::ios::binary) << text::writeMergeFile(merge);
  }
};

TEST_F(Merging, OnlyWhatWasEditedChangesAndKeepsItsLook) {
  const WNodeHandle free = writeAt(at(-40, 20), "Turn the bolt\nnow");
  const WNodeHandle framed = writeIn(at(-40, 0), at(40, -40), "First bold word\n\nThird");
  // Letters 6 to 10 are the word \"bold\" of the first paragraph.
  edited().Select({6, 10});
  ASSERT_TRUE(program.command(bold));
  select({});
  ASSERT_TRUE(document().DoSave(drawing));
  exportTexts();
  // An import of the untouched file must leave the very same version, so texts that are equal to
  // those in the file aren't written anew.
  const document::Version before = document().latest();
  importTexts();
  EXPECT_TRUE(document().version().isSameAs(before));

  text::MergeFile merge = read();
  ASSERT_EQ(merge.texts.size(), 2u);
  // U+2028 stands for a line break within one paragraph and comes back as a line feed. The framed
  // text gets a fourth paragraph, so their number may change as well.
  merge.texts[0].paragraphs = {U"Drehen\u2028jetzt"};
  merge.texts[1].paragraphs = {U"First bold words", U"New", U"", U"Third"};
  write(merge);
  importTexts();
  EXPECT_EQ(wordsIn(free), "Drehen\njetzt");
  EXPECT_EQ(wordsIn(framed), "First bold words\nNew\n\nThird");
  // In \"First bold words\" letter 7 lies in \"bold\" and keeps its weight of 700. Letter 12 lies
  // in \"words\", which was regular and has only grown by a letter, so it stays at 400.
  EXPECT_EQ(lookAt(framed, 7).types[0].style.weight, 700);
  EXPECT_EQ(lookAt(framed, 12).types[0].style.weight, 400);
  // One undo takes back the changes to both texts, since an import is a single step.
  ASSERT_TRUE(program.command(undo));
  EXPECT_TRUE(document().version().isSameAs(before));
}

TEST_F(Merging, WordsThatStayKeepTheirLookAndFieldsTheirMeaningBetweenOthers) {
  const WNodeHandle text = writeAt(at(-40, 20), "Das Teil wiegt ");
  insertField(edited(), "weight");
  type(" kg, also M8 nehmen");
  const int screw = int(wordsIn(text).find("M8"));
  // Only the two letters of M8 become bold; the test follows them to another place in the
  // sentence.
  edited().Select({screw, screw + 2});
  ASSERT_TRUE(program.command(bold));
  select({});
  ASSERT_TRUE(document().DoSave(drawing));
  exportTexts();
  text::MergeFile merge = read();
  EXPECT_EQ(merge.texts[0].paragraphs[0], U"Das Teil wiegt <weight> kg, also M8 nehmen");
  merge.texts[0].paragraphs = {U"The part weighs <weight> pounds: take M8 then"};
  // Nearly every word differs from the exported ones. M8 and the field are what the import can
  // recognise again.
  write(merge);
  importTexts();

  const text::Story& story = *textOf(text)->story();
  const int bolt = int(story.text().find("M8"));
  // The bold weight must have moved with M8 exactly: the letter before it and the one behind it
  // are regular.
  EXPECT_EQ(lookAt(text, bolt - 1).types[0].style.weight, 400);
  EXPECT_EQ(lookAt(text, bolt).types[0].style.weight, 700);
  EXPECT_EQ(lookAt(text, bolt + 2).types[0].style.weight, 400);
  const std::string twelve = "12";
  // Every field is filled with 12. Had <weight> come back as plain letters, it would stay in the
  // text as it is. The callback returns a pointer, so the string is a variable that outlives the
  // call.
  const auto filled = withFields(story, [&](std::string_view) { return &twelve; });
  ASSERT_TRUE(filled);
  EXPECT_EQ(filled->text(), "The part weighs 12 pounds: take M8 then");
}

TEST_F(Merging, FieldsThatComeBackInAnotherOrderStayWhatTheyAre) {
  const WNodeHandle text = writeIn(at(-40, 20), at(40, -20), "The ");
  insertField(edited(), "name");
  type(" weighs ");
  insertField(edited(), "weight");
  type("\nNo. ");
  insertField(edited(), "number");
  select({});
  ASSERT_TRUE(document().DoSave(drawing));
  const auto fill = [](std::string_view name) {
    // The map is static because the callback hands out pointers to its values. Its names are the
    // three fields used here, and std::less<> allows looking them up by string_view.
    static const std::map<std::string, std::string, std::less<>> values{
        {"name", "bolt"}, {"weight", "12"}, {"number", "7"}};
    return &values.find(name)->second;
  };
  // The fields change places, come twice, move to the other paragraph or are written with a
  // capital letter, as <Name> is. Each must still be filled with its own value.
  const std::map<std::u32string, std::string> cases{
      {U"<weight> is the <name>\nNo. <number>", "12 is the bolt\nNo. 7"},
      {U"<number>: <weight>, <weight>\n<name>", "7: 12, 12\nbolt"},
      {U"The <Name> weighs 1 <weight>\n<number>", "The bolt weighs 1 12\n7"}};
  exportTexts();
  text::MergeFile merge = read();
  for (const auto& [words, expected] : cases) {
    // Each case has exactly one line feed, which parts it into the two paragraphs of the text.
    const std::size_t end = words.find(U'\n');
    merge.texts[0].paragraphs = {words.substr(0, end), words.substr(end + 1)};
    write(merge);
    importTexts();
    EXPECT_EQ(withFields(*textOf(text)->story(), fill)->text(), expected);
    // The next case starts again from the exported text and not from the result of this one.
    ASSERT_TRUE(program.command(undo));
  }
}

TEST_F(Merging, WordsOfALanguageThatRunsTheOtherWayDoSoInTheSamePlace) {
  const WNodeHandle text = writeAt(at(-40, 20), "Oil the wheel.");
  select({});
  const Rect before = text.GetObjectBBox();
  ASSERT_TRUE(document().DoSave(drawing));
  exportTexts();
  text::MergeFile merge = read();
  // Hebrew letters are enough to turn the direction of the text; nothing else in the file asks for
  // it.
  merge.texts[0].paragraphs = {U"\u05e9\u05de\u05df \u05d0\u05ea \u05d4\u05d2\u05dc\u05d2\u05dc."};
  write(merge);
  importTexts();
  EXPECT_TRUE(textOf(text)->IsRightToLeftStream());
  // Text that runs to the left could end up on the other side of its starting point. Its left edge
  // may shift by 10'000 units at most, a length that the dimension below would show as 1.
  EXPECT_NEAR(text.GetObjectBBox().left, before.left, 10'000);
}

TEST_F(Merging, AFileThatDoesNotFitChangesNothing) {
  writeAt(at(-40, 20), "one");
  writeAt(at(-40, -20), "two");
  select({});
  {
    // Only the message is prepared and no file is chosen: a drawing without a file is turned away
    // before that question.
    User user(program.frame());
    user.answers("Save the drawing first", IDOK);
    ASSERT_TRUE(program.command(cmd::readEditedText));
  }
  ASSERT_TRUE(document().DoSave(drawing));
  exportTexts();
  const text::MergeFile merge = read();
  const document::Version before = document().latest();

  // The first text is changed in all the files that follow, so any import that goes through in
  // spite of its message would show in the version.
  text::MergeFile other = merge;
  other.texts[0].paragraphs = {U"changed"};
  other.title = "Other Plan";
  write(other);
  importTexts("another drawing");
  other.title = merge.title;
  // One text is left in the file against 2 in the drawing, and its number is 0, so neither the
  // count nor the numbers fit.
  other.texts.pop_back();
  for (text::MergedText& text : other.texts) text.number = 0;
  write(other);
  importTexts("2 texts");
  // The file breaks off in the middle of a word, so it can't be read as a whole merge file.
  std::ofstream(file) << "n#a#l#P#\n@ATXT\nchan";
  importTexts("damaged");
  EXPECT_TRUE(document().version().isSameAs(before));
}

TEST_F(Merging, ATextWithoutLettersGoesWithItsClones) {
  const WNodeHandle text = writeAt(at(-40, 20), "one");
  writeAt(at(-40, -20), "two");
  select({text});
  ASSERT_TRUE(program.command(cmd::clone));
  select({});
  ASSERT_TRUE(document().DoSave(drawing));
  exportTexts();
  text::MergeFile merge = read();
  // Three texts are seen in the drawing, but a clone shares its words with its original, so they
  // go out once.
  ASSERT_EQ(merge.texts.size(), 2u);
  merge.texts[0].paragraphs = {U""};
  write(merge);
  importTexts();
  // A free text without letters has nothing left to show. It disappears together with its clone,
  // and one undo brings back both.
  EXPECT_EQ(texts(), Words{"two"});
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(texts().size(), 3u);
}

TEST_F(Merging, WordsFindTheirTextsThoughTheDrawingHasChanged) {
  const WNodeHandle gone = writeAt(at(-40, 20), "one");
  const WNodeHandle kept = writeAt(at(-40, -20), "two");
  select({});
  ASSERT_TRUE(document().DoSave(drawing));
  exportTexts();
  text::MergeFile merge = read();
  for (text::MergedText& text : merge.texts) text.paragraphs[0] += U" more";
  write(merge);

  select({kept});
  // The duplicate is made after the export, so the file knows nothing of it. It has the same words
  // as the original and must not be taken for it.
  ASSERT_TRUE(program.command(cmd::duplicate));
  const WNodeHandle added = document().TreeMgr()->FirstSelected();
  select({gone});
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  ASSERT_TRUE(document().DoSave(drawing));
  // The deleted text is reported, but the other one is still changed: a missing text doesn't stop
  // the import.
  importTexts("no longer has 1 of");
  EXPECT_EQ(wordsIn(kept), "two more");
  EXPECT_EQ(wordsIn(added), "two");
}

TEST_F(Merging, DimensionsTellWhatTheyMeasureNowThoughTheirWordsWereExportedBefore) {
  document::DimensionRecipe recipe;
  // The test reads 400'000 units as 40, so the dimension says \"40 wide\" at first and \"50 wide\"
  // after the change to 500'000.
  recipe.end = {400'000, 0};
  recipe.showsUnits = false;
  recipe.suffix = " wide";
  WNodeHandle dimension, figure;
  // Applies a change to the drawing and saves it at once, so that it is ready for an export or
  // import. The handles stand outside because the change fills them in by reference.
  const auto edit = [&](const std::function<void(document::Draft&)>& change) {
    ASSERT_TRUE(Unlogged::edit(document(), [&](document::Draft& draft) {
      change(draft);
      return Result();
    }));
    ASSERT_TRUE(document().DoSave(drawing));
  };
  edit([&](document::Draft& draft) {
    const auto spot = document::Spot::frontOf(draft.version().data().activeLayer);
    dimension = document().handle(tools::addDimension(draft, recipe, "", {}, spot));
  });
  // The words belong to a text object of the dimension and not to the dimension itself, so that
  // object is what the test reads.
  figure = document().handle(tools::textObjectOf(document().version(), dimension.GetStaticID()));
  exportTexts();
  text::MergeFile merge = read();
  merge.texts[0].paragraphs = {U"40 breit"};
  write(merge);
  recipe.end = {500'000, 0};
  edit([&](document::Draft& draft) {
    tools::changeDimension(draft, dimension.GetStaticID(), recipe, {});
  });
  // The file still speaks of 40 while the dimension measures 50. Its words are left out and
  // reported like those of a missing text, so that no outdated measure gets into the drawing.
  importTexts("no longer has 1 of");
  EXPECT_EQ(wordsIn(figure), "50 wide");
  // With the present measure in it, the translated text is accepted.
  merge.texts[0].paragraphs = {U"50 breit"};
  write(merge);
  importTexts();
  EXPECT_EQ(wordsIn(figure), "50 breit");
}

}  // namespace
}  // namespace writing
