// Text read, changed and formatted by macros.
#include <gtest/gtest.h>

#include <QLocale>

#include "TestData.h"
#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/StyledLook.h"
#include "document/TextFrames.h"
#include "document/operations/Styles.h"
#include "document/operations/Transforms.h"
#include "effects/blend/KeyFrames.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"
#include "styles/WStyleList.h"
#include "tools/dimension/Dimension.h"

namespace {

// Runs macros that read, change and format text, and later ones that set dimensions, list the
// parts of a drawing and follow objects from frame to frame. Most tests are tables of macro lines
// with the answer they should give; inText puts a new paragraph text before these lines, while
// answerOf takes a whole macro. Answers are values joined without separators, or the line number
// and message of an error. The tests of parts lists and frames also reach into the document in
// C++, to make what they need or to measure what is drawn.
const std::string samples = std::string(testData) + "/../../../samples/";
// Opened by the tests of dimensions and parts lists, which rely on the names of its shapes, such
// as "Thickness", "Cover" and "Callout 1".
const std::string bearing = samples + "bearing.plx";

/// With paragraphs of several words in a frame of 100 by 50 mm, as `s`.
struct TextMacroTest : MacroTest {
  std::string inText(const std::string& words, const std::string& lines) {
    return answerOf(
        "Dim s As TextRange, t As Text\nSet t = ActiveLayer.CreateParagraphText(0, 50, 100, 0, " +
        words + ").Text\nSet s = t.Story\n" + lines);
  }
};

// Characters, words, paragraphs and lines are numbered from 1, while Range takes positions between
// letters from 0. The break at the end of a paragraph belongs to it and to its last word: "One
// two" and the break make 8 letters.
TEST_F(TextMacroTest, PartsOfAText) {
  // 8 letters in the first paragraph and 11 in the second make 19; with 5 words, 2 paragraphs and
  // 2 lines the first answer is "19522".
  const std::string words = R"("One two" & vbCr & "three, four")";
  // A part behind the end is empty, as Words(99) is, but changing one is refused from 21 on, two
  // behind the last letter. A second argument counts parts, and -1 takes all the rest. In Range,
  // -1 is the end and -3 becomes the start: Range(-3, -1) has all 19 letters. Ends in the wrong
  // order are exchanged, so Range(5, 2) ends at 5. An empty range belongs to the word, line and
  // paragraph it stands in.
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      {"Answer = s.Characters.Count & s.Words.Count & s.Paragraphs.Count & s.Lines.Count", "19522"},
      // A word has the blanks behind it.
      {"For Each w In s.Words\nAnswer = Answer & \"[\" & w.Text & \"]\"\nNext",
       "[One ][two\r][three][, ][four]"},
      {"Answer = s.Words(2, 2).Text", "two\rthree"},
      {"Answer = s.Words(4, -1).Text", ", four"},
      {"Answer = s.Words.Last.Text & s.Words(99).Length", "four0"},
      {"Answer = s.Paragraphs(1).Length & s.Paragraphs(1).Paragraphs.Count", "81"},
      {"Answer = s.Lines(1).Lines.Count & s.Lines(2).Text", "1three, four"},
      {"Answer = s.Range(5, 5).Words.All.Text", "two\r"},
      {"Set s = s.Range(19, 19)\nAnswer = s.Words(1).Text & s.Lines(1).Text & s.Paragraphs.Count",
       "fourthree, four1"},
      {"Answer = s.LanguageID <> 0", "True"},
      {"Answer = s.Characters(19).Text & s.Characters(20).Length", "r0"},
      {"s.Characters(21).Delete", "4: Index must be from 1 to 20."},
      {"Answer = s.Columns.Count & t.Frames.Count & t.Frame.Range.Length", "1119"},
      {"Answer = t.Range(5, 2).End & t.Range(-3, -1).Length & t.Range(5, -3).End", "5195"},
  };
  for (const auto& each : cases) EXPECT_EQ(inText(words, each.lines), each.answer) << each.lines;
}

// A range is tied to its place and not to its letters, so it has to move when something before it
// changes. The three words are alike on purpose: looking for the text again would find the wrong
// one.
TEST_F(TextMacroTest, RangesStayWithTheirWords) {
  const std::string words = R"("ab ab ab")";
  // In the second case 6 letters take the place of 3, so the third word moves from 6 to 9 and the
  // second from 3 to 6. In the third, "x " before it puts the third word at 5, deleting that puts
  // it at 3, and Undo at 5 again. InsertAfter and Replace answer with the range of the new
  // letters, which doesn't grow when more is added behind it.
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      {"For Each w In s.Words\nw.InsertBefore \"<\"\nw.InsertAfter \">\"\nNext\nAnswer = s.Text",
       "<ab ><ab ><ab>"},
      {"Set l = s.Words(3)\nSet m = s.Words(2)\ns.Words(1).Text = \"ab ab \"\nm.Bold = True\n"
       "Answer = l.Start & m.Start & m.Text",
       "96ab "},
      {"s.Words(1).Text = \"x \"\nSet l = s.Words(3)\ns.Words(1).Delete\nAnswer = l.Start\n"
       "ActiveDocument.Undo\nAnswer = Answer & l.Start",
       "35"},
      {"s.Text = \"\"\nSet a = s.InsertAfter(\"Torque\")\ns.InsertAfter \" 25 Nm\"\n"
       "Answer = a.Text & s.Length",
       "Torque12"},
      {"Set n = s.Words(2).Replace(\"x\")\nAnswer = n.Start & n.Length & s.Text", "31ab xab"},
  };
  for (const auto& each : cases) EXPECT_EQ(inText(words, each.lines), each.answer) << each.lines;
}

// Whatever line ends are written, the story has one sign between paragraphs, and a break at the
// very end adds no paragraph: a, break, b, line break and c are 5 letters in 2 paragraphs.
TEST_F(TextMacroTest, WordsAreWritten) {
  // Find tells the letter, or with kvtWords the word, and -1 when there is none. So "52-11" is
  // letter 5, word 2, nothing from letter 2 on, and letter 1 when the search may start over.
  // Replace with True as its last argument changes both places. Import puts the words before what
  // is there.
  const struct {
    const char* lines;
    // Null where only the start of the message is compared, as it comes from opening a file.
    const char* answer;
  } cases[] = {
      {"s.Text = \"a\" & vbCrLf & \"b\" & vbVerticalTab & \"c\" & vbLf\nAnswer = s.Length & "
       "s.Paragraphs.Count & (s.Text = \"a\" & vbCr & \"b\" & vbVerticalTab & \"c\")",
       "52True"},
      // Beyond 16 bits a letter is still one.
      {"s.Text = ChrW(&HD83D) & ChrW(&HDE00) & \"!\"\nAnswer = s.Length", "2"},
      {"s.ChangeCase 2\nAnswer = s", "RED GREEN"},
      {"s.Words(1).Copy\ns.Words(2).Paste\nAnswer = s.Text", "red red "},
      {"t.Replace \"re\", \"o\", False, 1, True\nAnswer = t.Contents", "od goen"},
      {"Answer = t.Find(\"GREEN\") & t.Find(\"green\", True, 1, False, kvtWords) & "
       "t.Find(\"red\", False, 2) & t.Find(\"red\", False, 2, True)",
       "52-11"},
      {"t.Contents = \"\"\nAnswer = s.IsEmpty", "True"},
      {"Answer = ActiveLayer.CreateArtisticText(0, 0, \"x\", Font:=\"Nowhere\").Text.Story.Font = "
       "s.Font",
       "True"},
      {"Dim f\nf = Environ(\"TMPDIR\") & \"/macro-text.txt\"\nt.Export f, 2, 1, kvtWords\n"
       "t.Import f\nAnswer = t.Contents\nKill f",
       "greenred green"},
      {"t.Import \"/nowhere/a.txt\"", nullptr},
      {"t.Export \"/nowhere/a.txt\", 1, 1", nullptr},
  };
  for (const auto& each : cases) {
    const std::string answer = inText(R"("red green")", each.lines);
    if (each.answer) {
      EXPECT_EQ(answer, each.answer) << each.lines;
    } else {
      EXPECT_TRUE(answer.starts_with("4: ")) << answer;
    }
  }
}

TEST_F(TextMacroTest, EachAttributeComesBackAsItWasSet) {
  const struct {
    const char* name;
    // Written as the macro prints it, since the same text is assigned and compared: UseHyphenation
    // gives -1, where Bold gives True.
    const char* value;
    // A value that must be refused, or null where the attribute is True or False. For Style it is
    // 16, the answer for letters of different styles, which can be read but not set.
    const char* refused;
  } cases[] = {
      {"Bold", "True", nullptr},
      {"Italic", "True", nullptr},
      {"Style", "3", "16"},
      {"Underline", "2", "7"},
      {"Strikeout", "6", "-1"},
      {"Overline", "1", "7"},
      {"Script", "1", "3"},
      {"Effect", "2", "3"},
      {"Size", "10.5", "3001"},
      {"Angle", "45", "361"},
      {"ShiftA", "20", "10001"},
      {"ShiftB", "-20", "-10001"},
      {"ExtendedFontValue", "30", "-101"},
      {"LanguageID", "1031", "70000"},
      {"Alignment", "2", "6"},
      {"FirstLineIndent", "7", "-1"},
      {"LeftIndent", "5", "30000"},
      {"RightIndent", "4", "-1"},
      {"MinWordSpacing", "70", "301"},
      {"MaxWordSpacing", "200", "59"},
      {"MaxCharSpacing", "150", "-101"},
      {"WordSpacing", "110", "2001"},
      {"CharSpacing", "50", "-101"},
      {"LineSpacing", "150", "72001"},
      {"SpaceBefore", "120", "-1"},
      {"SpaceAfter", "30", "-1"},
      {"UseHyphenation", "-1", "1"},
      {"HyphenationDistance", "8", "-1"},
      {"HyphenationCount1", "7", "2001"},
      {"HyphenationCount2", "4", "-1"},
      {"HyphenationCount3", "5", "-1"},
      {"HyphenationFlag2", "True", nullptr},
  };
  for (const auto& each : cases) {
    const std::string name = each.name;
    // One step, which leaves nothing else behind.
    EXPECT_EQ(inText(R"("red green")", "Dim o\no = s." + name + "\ns." + name + " = " + each.value +
                                           "\nAnswer = s." + name + "\nActiveDocument.Undo\nIf s." +
                                           name + " <> o Then Answer = \"not undone\""),
              each.value)
        << name;
    if (!each.refused) continue;
    EXPECT_TRUE(inText(R"("red green")", "s." + name + " = " + each.refused).starts_with("4: "))
        << name;
  }
}

// Asks what a stretch tells when its letters differ, and what stays when it is formatted as a
// whole. The size of different letters is Application.UnsetSingleValue, their CharSet and
// LanguageID are -1 and their Style is 16. Setting one property of an outline or a bullet for the
// whole stretch leaves the others as each letter or paragraph has them.
TEST_F(TextMacroTest, LookOfStretches) {
  // Some answers in numbers: 150 percent of 10 points become 15 when SetLineSpacing changes to
  // type 1, and 50 percent behind a paragraph become 5. Letters of 12 points stretched to twice
  // their size tell 24, and setting 12 afterwards makes them look like 12. A paragraph frame that
  // is stretched keeps its letters at 12. "2001" is size 20 for both words and an underline for
  // the second. A bullet is no letter, so Length stays 9. Property4 of a new StructSpaceProperties
  // is 3 and stays so when Property3 is set.
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      {"s.Words(1).Size = 8\nAnswer = (s.Size = Application.UnsetSingleValue) & s.Words(1).Size",
       "True8"},
      {"s.Words(1).Italic = True\ns.Bold = True\nAnswer = s.Words(1).Style & s.Words(2).Style & "
       "s.Style",
       "3116"},
      {"s.Words(2).LanguageID = 1049\nAnswer = s.Words(1).CharSet & s.Words(2).CharSet & s.CharSet "
       "& "
       "s.LanguageID",
       "0204-1-1"},
      // Where a font is not installed, letters keep theirs.
      {"f = s.Font\ns.Font = \"No such font\"\nSet p = CreateStructFontProperties\np.Property1 = "
       "\"No such font\"\np.Property3 = 20\nt.FontPropertiesInRange(1, 2, kvtWords) = p\n"
       "s.InsertAfter \"!\", 0, -1, \"No such font\"\nAnswer = (s.Font = f) & s.Size & s.Text",
       "True20red green!"},
      // What stays keeps its distance in the new unit.
      {"s.Size = 10\ns.SetLineSpacing 2, 150, -1, 50\ns.SetLineSpacing 1, -1\nAnswer = "
       "s.LineSpacing & \" \" & s.SpaceAfter & \" \" & s.SpaceBefore",
       "15 5 0"},
      {"s.Words(2).Fill.ApplyUniformFill CreateRGBColor(255, 0, 0)\ns.Words(1).Fill.ApplyNoFill\n"
       "Answer = s.Words(2).Fill.UniformColor.RGBRed & s.Words(1).Fill.Type",
       "2550"},
      {"s.ApplyBulletEffect \"\", \"\", 9, 0, 2, True\nAnswer = s.ParagraphEffect & "
       "s.BulletSymbol & s.BulletSize & s.BulletIndent & s.BulletHangingIndent & s.Length",
       "1!92True9"},
      {"s.ApplyDropCapEffect 3, 1, False\ns.DropCapLines = 4\nAnswer = s.ParagraphEffect & "
       "s.DropCapLines & s.BulletSymbol\ns.RemoveParagraphEffect\nAnswer = Answer & "
       "s.ParagraphEffect",
       "240"},
      {"s.DropCapLines = 11", "4: DropCapLines must be from 2 to 10."},
      {"Answer = (t.FontProperties(2) Is t.FontProperties(2)) & (t.FontProperties(2) Is "
       "t.FontProperties(0))",
       "TrueFalse"},
      {"t.FontProperties.Property3 = 20\nDim p\nSet p = CreateStructFontProperties\n"
       "p.Property4 = 1\nt.FontPropertiesInRange(2, 1, kvtWords) = p\nAnswer = s.Size & "
       "s.Words(1).Underline & s.Words(2).Underline",
       "2001"},
      // Numbers mean what the type says, whichever comes first.
      {"Dim p\nSet p = CreateStructSpaceProperties\np.Property3 = 18\np.Property4 = 1\n"
       "t.SpaceProperties = p\nAnswer = s.LineSpacingType & \" \" & s.LineSpacing",
       "1 18"},
      {"s.SetLineSpacing 1, 18, 5\nDim p\nSet p = CreateStructSpaceProperties\nAnswer = "
       "p.Property4\np.Property3 = 150\nAnswer = Answer & p.Property4\nt.SpaceProperties = p\n"
       "Answer = Answer & s.LineSpacingType & \" \" & s.LineSpacing",
       "330 150"},
      {"s.Words(2).InsertBefore vbCr\ns.Paragraphs(1).LineSpacing = 200\n"
       "t.SpaceProperties.Property4 = 2\nAnswer = t.SpaceProperties.Property4 & \" \" & "
       "(s.Paragraphs(1).LineSpacing > s.Paragraphs(2).LineSpacing)",
       "2 True"},
      // Each keeps what is not named.
      {"s.Words(1).Outline.Width = 1\ns.Words(2).Outline.Width = 2\ns.Outline.Color = "
       "CreateRGBColor(200, 0, 0)\n"
       "Answer = s.Words(1).Outline.Width & s.Words(2).Outline.Width & "
       "s.Words(2).Outline.Color.RGBRed",
       "12200"},
      {"s.Words(2).InsertBefore vbCr\ns.Paragraphs(2).LeftIndent = 10\n"
       "s.Paragraphs(1).ApplyBulletEffect \"\", \"\", 9, 0, 2, True\ns.RemoveParagraphEffect\n"
       "Answer = s.Paragraphs(1).LeftIndent & \" \" & s.Paragraphs(2).LeftIndent",
       "2 10"},
      // As large as it looks.
      {"Set a = ActiveLayer.CreateArtisticText(0, 0, \"M8\")\na.Text.Story.Size = 12\n"
       "a.Stretch 2, 2\nAnswer = a.Text.Story.Size\na.Text.Story.Size = 12\n"
       "Answer = Answer & \" \" & a.Text.Story.Size",
       "24 12"},
      {"t.HyphenationSettings.Setting4 = 9\nAnswer = s.HyphenationCount1 & s.HyphenationCount2",
       "93"},
      // Letters and paragraphs that differ keep what isn't named.
      {"s.Words(1).Outline.SetProperties 1, Color:=CreateRGBColor(255, 0, 0)\n"
       "s.Characters(5).Outline.SetProperties 2, Color:=CreateRGBColor(0, 0, 255)\n"
       "s.Outline.Width = 3\nAnswer = s.Characters(1).Outline.Color.RGBRed & "
       "s.Characters(5).Outline.Color.RGBBlue & "
       "s.Characters(1).Outline.Width",
       "2552553"},
      {"s.Words(2).InsertBefore vbCr\n"
       "s.Paragraphs(1).ApplyBulletEffect \"a\", \"\", 9, 0, 2, True\n"
       "s.Paragraphs(2).ApplyBulletEffect \"b\", \"\", 9, 0, 8, True\n"
       "s.BulletSize = 7\ns.BulletHangingIndent = False\n"
       "Answer = s.Paragraphs(1).BulletSymbol & s.Paragraphs(2).BulletSymbol & "
       "s.Paragraphs(1).LeftIndent & s.Paragraphs(2).LeftIndent\ns.RemoveParagraphEffect\n"
       "Answer = Answer & s.Paragraphs(1).FirstLineIndent & s.Paragraphs(2).FirstLineIndent",
       "ab2828"},
      // Letters are as large as they look.
      {"s.Size = 12\nt.ConvertToArtistic\nActiveShape.Stretch 2\nAnswer = t.Story.Size\n"
       "t.Story.Size = 12\nAnswer = Answer & \" \" & t.Story.Size\nActiveShape.Stretch 0.5\n"
       "Answer = Answer & \" \" & t.Story.Size",
       "24 12 6"},
      // A frame that was turned back is resized without them.
      {"s.Size = 12\nActiveShape.Rotate 10\nActiveShape.Rotate -10\nActiveShape.Stretch 2\n"
       "Answer = t.Story.Size",
       "12"},
  };
  for (const auto& each : cases)
    EXPECT_EQ(inText(R"("red green")", each.lines), each.answer) << each.lines;
}

// Lets the same long text flow around a turned rectangle and then around a turned paragraph text
// of the same box. The lengths of all lines are collected for each, and have to be equal. Both
// shapes are deleted after each round, so that the second finds no obstacle of the first.
TEST_F(TextMacroTest, LinesFollowTheFrameOfTurnedWordsAsTheyFollowABox) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, t As Shape, l, i, told(1)
For i = 0 To 1
If i = 0 Then Set s = ActiveLayer.CreateRectangle(30, 60, 90, 40) Else Set s = ActiveLayer.CreateParagraphText(30, 60, 90, 40, "Sale")
s.TextWrap = 0: s.Rotate 45
Set t = ActiveLayer.CreateParagraphText(0, 100, 120, 0, Replace(Space(60), " ", "all summer "))
For Each l In t.Text.Story.Lines: told(i) = told(i) & l.Length & " ": Next
s.Delete: t.Delete
Next
Check told(1), told(0))"),
            "");
}

// The user goes on where he was.
TEST_F(TextMacroTest, TextThatTheUserIsEditing) {
  // The selection stays on "green" though the word before it gets longer. Changing the text and
  // making it bold are two steps, hence two Undos back to "red green", while the text is still
  // being edited.
  EXPECT_EQ(inText(R"("red green")",
                   "t.BeginEdit\ns.Words(2).Select\ns.Words(1).Text = \"blue \"\ns.Words(1).Bold = "
                   "True\nAnswer = t.IsEditing & t.Selection.Text & s.Text\nActiveDocument.Undo\n"
                   "ActiveDocument.Undo\nAnswer = Answer & s.Text"),
            "Truegreenblue greenred green");

  // Writing over the selection leaves an empty one behind the new words, so the "!" follows
  // "blue". Bold and size chosen at the caret behind 4 letters apply to the fifth, the new "x",
  // and not to the "g" after it. The text of a clone and one in an envelope can't be edited this
  // way. Another drawing in front doesn't hinder it.
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      // Who writes where the user is leaves him behind the new words.
      {"t.BeginEdit\ns.Words(2).Select\nt.Selection.Text = \"blue\"\nt.Selection.Text = \"!\"\n"
       "Answer = s.Text & t.Selection.Length",
       "red blue!0"},
      // What is chosen at the caret is for the next letters.
      {"t.BeginEdit\nt.Range(4, 4).Select\nt.Selection.Bold = True\nt.Selection.Size = 20\n"
       "Answer = t.Selection.Bold\nt.Selection.Text = \"x\"\nAnswer = Answer & "
       "s.Characters(5).Bold & "
       "s.Characters(5).Size & s.Characters(6).Bold",
       "TrueTrue20False"},
      {"CreateDocument\nt.BeginEdit\nAnswer = t.IsEditing", "True"},
      {"t.ConvertToArtistic\nSet c = ActiveShape.Clone\nc.Text.BeginEdit",
       "6: The text was not changed: it is locked, or would get too long."},
      {"t.ConvertToArtistic\nActiveShape.CreateEnvelope 1\nt.BeginEdit",
       "6: The text was not changed: it is locked, or would get too long."},
  };
  for (const auto& each : cases)
    EXPECT_EQ(inText(R"("red green")", each.lines), each.answer) << each.lines;
}

// The second number is read as "7" with the break of its paragraph behind it, and IsNumeric has to
// accept that. 12, 7 and 5 make "1275".
TEST_F(TextMacroTest, NumbersAreFoundAtTheEndOfParagraphsToo) {
  EXPECT_EQ(
      inText(
          R"("12 apples, 7" & vbCr & "5 pears")",
          "Dim w As TextRange\nFor Each w In s.Words\nIf IsNumeric(w.Text) Then Answer = Answer & "
          "Val(w.Text)\nNext"),
      "1275");
}

// Stops are kept in the order of their positions: the one at 50 was added first and has Index 2
// once there is one at 20. A stop at 20.1 takes the place of that at 20, so one is left, with the
// new alignment. The object of a deleted stop refuses to answer.
TEST_F(TextMacroTest, TabStops) {
  // In the last case the frame is stretched to twice its size, so stop, indent and gutter are told
  // as 40, 10 and 20. What is set afterwards is meant as it is seen: 25 comes before 40, and two
  // equal columns with a gutter of 15 in a frame 200 wide are 92.5 each, whatever width was given.
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      {"Set b = s.TabStops.Add(50, kvtRightTab, True)\nSet a = s.TabStops.Add(20)\na.Leader = "
       "True\nAnswer = b.Index & b.Alignment & a.Leader & s.TabStops.Count & "
       "s.TabStops(1).Position",
       "21True220"},
      {"s.TabStops.Add 20\ns.TabStops.Add 20.1, kvtDecimalTab\nAnswer = s.TabStops.Count & "
       "s.TabStops(1).Alignment",
       "13"},
      {"s.TabStops.AddEvery 10\nAnswer = s.TabStops.Count\ns.TabStops.Clear\nAnswer = Answer & "
       "s.TabStops.Count",
       "320"},
      {"Set a = s.TabStops.Add(20)\na.Delete\nAnswer = a.Position",
       "6: What this object stands for is gone."},
      {"s.TabStops.Add 20, 4", "4: Alignment must be from 0 to 3."},
      // What was enlarged is told as it is seen.
      {"Dim f As Shape\nSet f = ActiveLayer.Shapes(1)\ns.TabStops.Add 20\ns.LeftIndent = 5\n"
       "t.Frame.SetColumns 2, False, Array(40, 10, 50)\nf.Stretch 2, 2, True\nAnswer = "
       "s.TabStops(1).Position & s.LeftIndent & t.Frame.ColumnGutter(1)\ns.TabStops.Add 25\n"
       "t.Frame.SetColumns 2, True, Array(90, 15)\nAnswer = Answer & \" \" & "
       "s.TabStops(1).Position & s.TabStops(2).Position & t.Frame.ColumnGutter(1) & "
       "t.Frame.ColumnWidth(1)",
       "401020 25401592.5"},
  };
  for (const auto& each : cases)
    EXPECT_EQ(inText(R"("red green")", each.lines), each.answer) << each.lines;
}

// LinkTo makes one story of two: the words of `b` follow in a new paragraph, and both frames then
// tell the same contents. Both fit into the first frame, so an empty range at the end, at 13,
// belongs to frame 1.
TEST_F(TextMacroTest, Frames) {
  const std::string linked =
      "Dim b As Shape, f As TextFrame\nSet f = t.Frame\nSet b = "
      "ActiveLayer.CreateParagraphText(0, -10, 100, -60, \"end\")\nf.LinkTo b\n";
  // Columns of different widths need each width and each gutter, 3 measures for 2 columns. Equal
  // ones need at most a gutter and share the rest: (100 - 5) / 2 is 47.5, and (100 - 2 * 8) / 3 is
  // 28. Vertical justification belongs to a frame and not to the story, so the next one keeps 0.
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      {"Answer = t.Frames.Count & f.Next.Index & f.IsFirst & f.Next.IsLast & "
       "(f.Previous Is Nothing) & b.Text.Contents",
       "22TrueTrueTruered green\rend"},
      // An empty one belongs to the frame where the caret would stand.
      {"Answer = t.Range(-1, -1).Frames(1).Index & s.Range(13, 13).Frames(1).Index", "11"},
      {"f.Next.UnLink\nAnswer = t.Frames.Count & b.Text.Frames.Count", "11"},
      {"f.SetColumns 2, False, Array(40, 10, 50)\nAnswer = f.ColumnCount & f.ColumnWidth(2) & "
       "f.ColumnGutter(1)",
       "25010"},
      {"f.SetColumns 2, False, Array(40, 10)", "8: These columns need 3 measures."},
      {"f.SetColumns 2, True\nAnswer = f.ColumnWidth(1) & \" \" & f.ColumnGutter(1)", "47.5 5"},
      {"f.SetColumns 3, True, Array(20, 8)\nAnswer = f.ColumnWidth(1) & \" \" & f.ColumnGutter(1)",
       "28 8"},
      {"f.VerticalJustification = kvtBottomJustification\nAnswer = f.VerticalJustification & "
       "f.Next.VerticalJustification",
       "20"},
  };
  for (const auto& each : cases)
    EXPECT_EQ(inText(R"("red green")", linked + each.lines), each.answer) << each.lines;
}

// UnLink cuts the chain before the frame it is called on. That frame takes along the paragraphs
// that stand in it and the frames behind it.
TEST_F(TextMacroTest, AStoryIsDividedBetweenItsParagraphs) {
  // The frames are 6 mm high, so that each has room for one line of 12 points and one of the three
  // paragraphs lies in each.
  const std::string linked = R"(Dim a As Shape, b As Shape, c As Shape
Set a = ActiveLayer.CreateParagraphText(0, 50, 100, 44, "one" & vbCr & "two" & vbCr & "three")
Set b = ActiveLayer.CreateParagraphText(0, 40, 100, 34, "")
Set c = ActiveLayer.CreateParagraphText(0, 30, 100, 24, "")
a.Text.Story.Size = 12
a.Text.Frame.LinkTo b
b.Text.Frame.LinkTo c
)";
  const std::string told =
      "\nAnswer = Replace(a.Text.Contents & \"|\" & b.Text.Contents & \"|\" & "
      "c.Text.Frames.Count, vbCr, \"/\")";
  // The second frame leaves with the third: `a` keeps "one", and the others share the rest in 2
  // frames.
  EXPECT_EQ(answerOf(linked + "a.Text.Frame.Next.UnLink" + told), "one|two/three|2");
  // Cut one frame later, `a` and `b` still share a story and both tell "one/two", while `c` is
  // alone.
  EXPECT_EQ(answerOf(linked + "a.Text.Frame.Next.Next.UnLink" + told), "one/two|one/two|1");
  // A range stays with its words, wherever they go.
  const std::string ranges =
      "Dim r As TextRange, q As TextRange\nSet r = a.Text.Story.Words(3)\nSet q = "
      "a.Text.Story.Words(1)\nb.Text.Frame.UnLink\nb.Text.Story.InsertBefore \"so \"\nAnswer = "
      "r.Text & q.Text & r.Start";
  // `r` was taken from the story of `a` and is now in that of `b`. Behind "so two" and a break,
  // "three" starts at 7.
  EXPECT_EQ(answerOf(linked + ranges), "threeone7");
}

// Type is 0 for artistic text, 1 for paragraph text and 2 on a path. FitToPath works on artistic
// text here and answers with the effect, of type 3. Where something is refused, the number tells
// which line was: 4 is the first of the case, 5 the second. Artistic text must not become empty,
// as paragraph text may, and has no indents.
TEST_F(TextMacroTest, KindsOfText) {
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      {"t.ConvertToArtistic\nAnswer = t.Type\nt.ConvertToParagraph\nAnswer = Answer & t.Type",
       "01"},
      {"Set c = ActiveLayer.CreateRectangle(0, 0, 90, 60)\nt.ConvertToArtistic\nSet e = "
       "t.FitToPath(c)\nAnswer = t.Type & e.Type & t.Frame.IsOnPath & t.Frame.CanSetColumns",
       "23TrueFalse"},
      {"t.MakeHTMLCompatible\nAnswer = t.IsHTMLCompatible\nt.MakeHTMLCompatible False\n"
       "Answer = Answer & t.IsHTMLCompatible",
       "TrueFalse"},
      {"Set c = ActiveShape\nw = Round(c.UntransformedWidth)\nc.Rotate 45\n"
       "Answer = (Round(c.UntransformedWidth) = w)",
       "True"},
      {"t.ConvertToArtistic\nt.Contents = \"\"", "5: This needs some text."},
      {"t.ConvertToArtistic\ns.LeftIndent = 3",
       "5: This cannot be done with an object of this kind."},
      {"Answer = ActiveLayer.CreateRectangle(0, 0, 9, 6).Text.Type",
       "4: This cannot be done with an object of this kind."},
      {"ActiveShape.Delete\nAnswer = s.Start", "5: What this object stands for is gone."},
  };
  for (const auto& each : cases)
    EXPECT_EQ(inText(R"("red green")", each.lines), each.answer) << each.lines;
}

// A SnapPoint from Point2 is a copy: moving it changes nothing until it is assigned back. After
// two such moves and one Undo, `p` is therefore 5 mm ahead of the dimension. The text follows the
// measure and is no longer "10".
TEST_F(TextMacroTest, DimensionsAreSetAndMoved) {
  const std::string made =
      "Dim d As Dimension, l As DimensionLinear, p As SnapPoint\n"
      "OpenDocument \"" +
      bearing +
      "\"\nActiveDocument.Unit = kvtMillimeter\n"
      "Set d = ActivePage.Shapes.FindShape(\"Thickness\").Dimension\nSet l = d.Linear\n";
  const struct {
    const char* lines;
    const char* answer;
  } cases[] = {
      {"d.Prefix = \"t = \"\nd.Precision = 1\nAnswer = d.Type & l.Type & d.TextShape.Text.Contents",
       "02t = 10"},
      // Twice: it stays the same dimension.
      {"Set p = l.Point2\np.PositionX = p.PositionX + 5\nl.Point2 = p\np.PositionX = p.PositionX "
       "+ 5\nl.Point2 = p\nAnswer = (l.Point2.PositionX = p.PositionX) & "
       "(d.TextShape.Text.Contents <> \"10\")\nActiveDocument.Undo\nAnswer = Answer & "
       "Round(p.PositionX - l.Point2.PositionX, 3)",
       "TrueTrue5"},
      {"d.Precision = 11", "6: Precision must be from 0 to 10."},
      {"Answer = d.Angular.PositionX", "6: This cannot be done with an object of this kind."},
  };
  for (const auto& each : cases) EXPECT_EQ(answerOf(made + each.lines), each.answer) << each.lines;
}

// Runs ListParts from the sample macro, which writes a list of numbered parts and gives the
// callouts the same numbers. The sample is also handed over as the module "Parts" with each macro,
// so that the cases can call it.
TEST_F(TextMacroTest, ASampleListsThePartsOfADrawing) {
  const auto sample = readFile(samples + "macros/PartsList.bas", 1 << 16);
  ASSERT_TRUE(sample);
  ASSERT_TRUE(WVBAApp::instance().InitVBA(true));
  const auto* const installed = WVBAApp::instance().globals().findProject("PartsList");
  ASSERT_TRUE(installed);
  // The text of the last module in the installed project has to equal the sample file. Who edits
  // the one must make the other anew, or this fails before any case runs.
  EXPECT_EQ(installed->content().modules.back().text, *sample) << "draw_samples makes it anew";
  const std::string list = "Dim s As Shape, i As Long, t As TextRange\n";
  // Revert goes back to the file, so that what one case changed doesn't reach the next.
  const std::string open = list + "OpenDocument(\"" + bearing + "\").Revert\n";
  // Tells the callouts in the order of their names. As ListParts names them by number, the answer
  // is "12345" after any list of five parts.
  const std::string numbers =
      "For i = 1 To 5\nAnswer = Answer & ActivePage.Shapes.FindShape(\"Callout \" & i)."
      "Dimension.TextShape.Text.Contents\nNext\n";
  // Tells the callouts in the order in which the page has them, which doesn't depend on their
  // names. "53421" thus shows that each still points at its own part. At the end "11111" means
  // that all five point at the one part that covers the others.
  const std::string callouts =
      "For Each s In ActivePage.FindShapes(\"\", kvtDimensionShape)\nIf s.Dimension.Type = "
      "kvtCallout Then Answer = Answer & s.Dimension.TextShape.Text.Contents\nNext\n";
  // Before all others
  const std::string first =
      "ActiveLayer.CreateRectangle(-90, -80, -80, -90).ObjectData(\"Part number\") = \"A0\"\n";
  // The list has a heading, so five parts make 6 paragraphs, and Paragraphs(4) is part 3. Its
  // columns are number, part number, name, quantity and material. Quantities multiply on the way
  // down: 3 of a part in a group that counts 4 make 12. A quantity of 0 leaves out what is drawn
  // again: the symbol itself and the one that counts 4 make 5, without the two grouped copies.
  // `first` adds a part that sorts before the others, so "53421" becomes "64532".
  const struct {
    std::string lines;
    const char* answer;
  } cases[] = {
      // The callouts of the ring and the cover change places, but point at the same parts.
      {open +
           "ListParts\nSet t = ActivePage.Shapes.FindShape(\"Parts list\").Text.Story\n"
           "Answer = t.Paragraphs.Count & t.TabStops.Count & \" \" & "
           "Replace(t.Paragraphs(4).Text, vbTab, \"|\")\n" +
           numbers +
           "Answer = Answer & ActivePage.Shapes.FindShape(\"Cover\").ObjectData(\"Callout\")",
       "64 3|BU-204-04|Cover|1|Aluminium\r123453"},
      // Another number puts the flange behind all others. A second list takes the place of the
      // first.
      {open +
           "ActiveDocument.DataFields(\"Callout\").Delete\n"
           "ActiveDocument.DataFields(\"Material\").Delete\nListParts\n"
           "ActivePage.Shapes.FindShape(\"Flange\").ObjectData(\"Part number\") = \"BU-204-10\"\n"
           "ActivePage.Shapes.FindShape(\"Bearing\").ObjectData(\"Part number\") = \"BU-204-9\"\n"
           "Set s = ActivePage.Shapes.FindShape(\"Callout 1\")\nListParts\n"
           "Answer = ActivePage.FindShapes(\"Parts list\").Count & s.Name & "
           "s.Dimension.TextShape.Text.Contents & \" \"\n" +
           numbers,
       "1Callout 33 12345"},
      // Imported models are groups, and their parts count as often as before.
      {open + "Dim before As String\nListParts\n"
              "before = ActivePage.Shapes.FindShape(\"Parts list\").Text.Story\n"
              "ActivePage.Shapes.All.CreateSelection: ActiveSelection.Group\nListParts\n"
              "Set t = ActivePage.FindShape(\"Parts list\").Text.Story\n"
              "Answer = t.Paragraphs.Count & (t.Text = before)",
       "6True"},
      // In a new drawing, below the frame of its template.
      {list + "CreateDocumentFromTemplate \"" + samples +
           "../resources/templates/iso/A3 landscape.kvd\"\n"
           "ActiveDocument.Unit = kvtMillimeter\nDim x#, y#, w#, h#\n"
           "ActiveLayer.CreateRectangle(100, 100, 150, 50).ObjectData(\"Part number\") = 7\n"
           "ListParts\nActivePage.FindShape(\"Parts list\").GetBoundingBox x, y, w, h\n"
           "Answer = Round(x) & \" \" & Round(y + h)",
       "30 277"},
      // Beside the symbol that is being edited, and not in it.
      {list + "CreateDocument\nSet s = ActiveLayer.CreateRectangle(0, 1, 1, 0)\n"
              "s.ObjectData(\"Part number\") = \"4711000123456789\"\n"
              "s.ConvertToSymbol(\"Bolt\").Symbol.Definition.RunDefinitionCommand\nListParts\n"
              "Answer = Replace(ActivePage.FindShape(\"Parts list\", Recursive:=False).Text.Story."
              "Paragraphs(2).Text, vbTab, \"|\")",
       "1|4711000123456789|Bolt|1|"},
      // In place of the table that another template has for it.
      {list + "CreateDocumentFromTemplate \"" + samples +
           "../resources/templates/manuals/Spare parts.kvd\"\n"
           "ActiveDocument.Unit = kvtMillimeter\nDim x#, y#, w#, h#\n"
           "ActiveLayer.CreateRectangle(100, 250, 150, 200).ObjectData(\"Part number\") = 7\n"
           "ListParts\nActivePage.FindShape(\"Parts list\").GetBoundingBox x, y, w, h\n"
           "Answer = Round(x) & \" \" & Round(y + h) & ActivePage.FindShapes(\"\", "
           "kvtGroupShape).Count",
       "15 1030"},
      // All pages have one list, which stays where it is. What is no number is written as it
      // stands.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)\n"
              "s.ObjectData(\"Part number\") = \"A1\"\nListParts\n"
              "s.Name = \"Pin\"\nActiveDocument.AddPages 1\nActiveDocument.Pages(2).Activate\n"
              "Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)\n"
              "s.ObjectData(\"Part number\") = \"A1\": s.ObjectData(\"Quantity\") = \"5 pcs\"\n"
              "ListParts\nAnswer = ActivePage.FindShapes(\"Parts list\").Count & \" \" & "
              "Replace(ActiveDocument.Pages(1).FindShape(\"Parts list\").Text.Story.Paragraphs(2)"
              ".Text, vbTab, \"|\")",
       "0 1|A1|Pin|1 + 5 pcs|"},
      // Each place of a symbol is the part that one of them is.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0).ConvertToSymbol(\"Bolt\")\n"
              "s.Duplicate 20\ns.ObjectData(\"Part number\") = \"B1\"\nListParts\n"
              "Answer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story.Paragraphs(2)"
              ".Text, vbTab, \"|\")",
       "1|B1|Bolt|2|"},
      // So it is in another symbol.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0).ConvertToSymbol(\"Bolt\")\n"
              "s.Duplicate 20\ns.ObjectData(\"Part number\") = \"B1\"\n"
              "ActivePage.Shapes.All.ConvertToSymbol \"Pair\"\nListParts\n"
              "Answer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story.Paragraphs(2)"
              ".Text, vbTab, \"|\")",
       "1|B1|Bolt|2|"},
      // The body of a part is none beside it.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)\n"
              "s.CreateExtrude kvtExtrudeFrontParallel, kvtVPLockedToShape, 0, 5, 20, "
              "kvtExtrudeObjectFill\n"
              "For Each s In ActivePage.Shapes\ns.ObjectData(\"Part number\") = \"B2\"\nNext\n"
              "ListParts\nAnswer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story."
              "Paragraphs(2).Text, vbTab, \"|\")",
       "1|B2||1|"},
      // An assembly is one, however many parts tell their quantity in it. As a symbol it still has
      // these parts.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)\n"
              "s.ObjectData(\"Part number\") = \"S1\": s.ObjectData(\"Quantity\") = 4\n"
              "ActiveLayer.CreateRectangle 20, 10, 30, 0\n"
              "Set s = ActivePage.Shapes.All.Group\n"
              "s.Duplicate(0, 20).ConvertToSymbol \"Pair\"\n"
              "s.ObjectData(\"Part number\") = \"A1\"\nListParts\n"
              "Set t = ActivePage.FindShape(\"Parts list\").Text.Story\n"
              "Answer = Replace(t.Paragraphs(2).Text & t.Paragraphs(3).Text, vbTab, \"|\")",
       "1|A1||1|\r2|S1||8|"},
      // The parts are the same behind a hidden housing, ...
      {open +
           "ListParts\nSet s = ActivePage.CreateLayer(\"Housing\").CreateRectangle(-50, 500, 500, "
           "-50)\ns.Fill.UniformColor = CreateRGBColor(255, 255, 255)\n"
           "s.ObjectData(\"Part number\") = \"Z\": s.Layer.Visible = False\nListParts\n" +
           callouts,
       "53421"},
      // ... on a layer for all pages, whichever is shown, ...
      {open +
           "ActivePage.Layers(\"Parts\").Master = True\nActiveDocument.AddPages 2\n"
           "ActiveDocument.Pages(2).SetSize 800, 700\nActiveDocument.Pages(2).Activate\n"
           "ListParts\nAnswer = ActivePage.Index & ActivePage.FindShapes(\"Parts list\").Count\n"
           "ActiveDocument.Pages(1).Activate\n" +
           callouts,
       "2153421"},
      // ... and in an assembly with a number of its own.
      {open +
           "ListParts\nActivePage.Layers(\"Parts\").Shapes.All.Group.ObjectData(\"Part number\") "
           "= \"Z\"\nListParts\n" +
           callouts,
       "53421"},
      // A symbol of all has callouts that point at its parts, too.
      {open + "Set s = ActivePage.Shapes.All.ConvertToSymbol(\"Unit\")\n" + first +
           "ListParts\nFor Each s In s.Shapes.FindShapes(\"\", kvtDimensionShape)\n"
           "If s.Dimension.Type = kvtCallout Then Answer = Answer & "
           "s.Dimension.TextShape.Text.Contents\nNext",
       "64532"},
      // So has one that lies only in another symbol.
      {open + "ActivePage.Shapes.All.ConvertToSymbol(\"Unit\").ConvertToSymbol \"Machine\"\n" +
           first +
           "ListParts\nSet s = ActivePage.FindShape(\"\", kvtSymbolShape)\n"
           "For Each s In s.Shapes.FindShape(\"\", kvtSymbolShape).Shapes.FindShapes(\"\", "
           "kvtDimensionShape)\nIf s.Dimension.Type = kvtCallout Then Answer = Answer & "
           "s.Dimension.TextShape.Text.Contents\nNext",
       "64532"},
      // In this drawing groups don't add up quantities, and have their own.
      {open +
           "ListParts\nActivePage.Layers(\"Parts\").Shapes.All.Group.ObjectData(\"Quantity\") = 2\n"
           "ListParts\nAnswer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story."
           "Paragraphs(4).Text, vbTab, \"|\")",
       "3|BU-204-04|Cover|2|Aluminium\r"},
      // Four assemblies have four times the parts. What is drawn again, as in a detail, has none.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "ActiveLayer.CreateRectangle(0, 10, 10, 0).ObjectData(\"Part number\") = \"S1\"\n"
              "ActiveLayer.CreateRectangle 20, 10, 30, 0\n"
              "Set s = ActivePage.Shapes.All.ConvertToSymbol(\"Pair\")\n"
              "s.Duplicate 0, 20: s.Duplicate 0, 40\n"
              "ActivePage.Shapes.Range(1, 2).Group.ObjectData(\"Quantity\") = 0\n"
              "s.Duplicate(0, 60).ObjectData(\"Quantity\") = 4\nListParts\n"
              "Answer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story.Paragraphs(2)"
              ".Text, vbTab, \"|\")",
       "1|S1||5|"},
      // So it is with a detail that is cut out by a circle.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "Set s = ActiveLayer.CreateRectangle(0, 20, 40, 0)\n"
              "s.ObjectData(\"Part number\") = \"S1\"\n"
              "s.Duplicate(100).AddToInsetra ActiveLayer.CreateEllipse(110, 25, 140, 5)\n"
              "ActivePage.Shapes(1).ObjectData(\"Quantity\") = 0\nListParts\n"
              "Answer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story.Paragraphs(2)"
              ".Text, vbTab, \"|\")",
       "1|S1||1|"},
      // There are four of an assembly whose parts tell how many are in it, also where groups show
      // the sum of these.
      {list + "CreateDocument\nActiveDocument.Unit = kvtMillimeter\n"
              "Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)\n"
              "s.ObjectData(\"Part number\") = \"S1\": s.ObjectData(\"Quantity\") = 3\n"
              "ActiveLayer.CreateRectangle 20, 10, 30, 0\n"
              "ActivePage.Shapes.All.Group.ObjectData(\"Quantity\") = 4\n"
              "ActiveDocument.DataFields(\"Quantity\").OptionFlag3 = True\nListParts\n"
              "Answer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story.Paragraphs(2)"
              ".Text, vbTab, \"|\")",
       "1|S1||12|"},
  };
  // The text of the sample goes along with each macro, as it defines ListParts.
  for (const auto& each : cases)
    EXPECT_EQ(answerOf(each.lines, {{.name = "Parts", .text = *sample}}), each.answer)
        << each.lines;

  // Steps fill their sheet: nothing is covered.
  User user(program.frame());
  // The answer has to be ready before the macro runs, since ListParts asks in the middle of it.
  // The list then lies to the right of the sheet, which is 210 mm wide.
  user.answers("no room", IDOK);
  EXPECT_EQ(answerOf(list + "CreateDocumentFromTemplate \"" + samples +
                         "../resources/templates/manuals/Assembly steps.kvd\"\n"
                         "ActiveDocument.Unit = kvtMillimeter\nDim x#, y#, w#, h#\n"
                         "ActiveLayer.CreateRectangle(30, 250, 60, 220).ObjectData(\"Part "
                         "number\") = 7\nListParts\n"
                         "ActivePage.FindShape(\"Parts list\").GetBoundingBox x, y, w, h\n"
                         "Answer = x > 210",
                     {{.name = "Parts", .text = *sample}}),
            "True");

  // The table of this template has room for fewer rows. Smaller letters stay when the list changes.
  user.answers("no room for all parts", IDOK);
  // 24 parts and the heading make 25 paragraphs. The second ListParts writes into the list that is
  // there, and so the 7 points set between the two calls stay.
  EXPECT_EQ(answerOf(list + "CreateDocumentFromTemplate \"" + samples +
                         "../resources/templates/manuals/Spare parts.kvd\"\n"
                         "ActiveDocument.Unit = kvtMillimeter\nFor i = 1 To 24\n"
                         "ActiveLayer.CreateRectangle(50, 250, 60, 220).ObjectData(\"Part "
                         "number\") = i\nNext\nListParts\n"
                         "Set t = ActivePage.FindShape(\"Parts list\").Text.Story\nt.Size = 7\n"
                         "ListParts\nAnswer = t.Size & \" \" & t.Paragraphs.Count",
                     {{.name = "Parts", .text = *sample}}),
            "7 25");

  // The callout of a part that was deleted would be taken for that of another one.
  user.answers("point at no part: 1", IDOK);
  // Without the flange one callout points at nothing, and the message counts it. The macro itself
  // ends without an error.
  EXPECT_EQ(answerOf(open + "ActivePage.Shapes.FindShape(\"Flange\").Delete\nListParts",
                     {{.name = "Parts", .text = *sample}}),
            "");

  // The part added by `first` moves all other numbers up by one. A locked callout can't be
  // rewritten, so it keeps the 1 that now belongs to another part, and the user is told.
  user.answers("keep their old number: 1", IDOK);
  EXPECT_EQ(answerOf(open + first + "ActivePage.FindShape(\"Callout 1\").Locked = True\nListParts",
                     {{.name = "Parts", .text = *sample}}),
            "");

  // The body of an extruded part is that part, too. This one covers all others.
  EXPECT_EQ(answerOf(open + R"(Set s = ActiveLayer.CreateRectangle(-50, -10, 500, -20)
s.Fill.UniformColor = CreateRGBColor(255, 255, 255)
s.ObjectData("Part number") = "A0"
s.CreateExtrude kvtExtrudeFrontParallel, kvtVPLockedToShape, 0, 500, 20, kvtExtrudeObjectFill
ListParts
)" + callouts,
                     {{.name = "Parts", .text = *sample}}),
            "11111");
}

TEST_F(TextMacroTest, APartsListHasTheDecimalSignOfTheCountry) {
  // A copy of the default locale, which holds for the whole process and would reach later tests.
  const QLocale before;
  QLocale::setDefault(QLocale(QLocale::German, QLocale::Germany));
  // The macro itself is written with a point, 2.5, in any country; the list shows "2,5". EXPECT
  // and not ASSERT, so that the locale is put back even after a difference.
  EXPECT_EQ(
      answerOf("Dim s As Shape\nSet s = ActiveLayer.CreateRectangle(0, 10, 10, 0)\n"
               "s.ObjectData(\"Part number\") = \"H1\": s.ObjectData(\"Quantity\") = 2.5\n"
               "ListParts\nAnswer = Replace(ActivePage.FindShape(\"Parts list\").Text.Story."
               "Paragraphs(2).Text, vbTab, \"|\")",
               {{.name = "Parts", .text = *readFile(samples + "macros/PartsList.bas", 1 << 16)}}),
      "1|H1||2,5|");
  QLocale::setDefault(before);
}

// A part with a key frame exists in more than one state but is listed once, with the quantity 1. A
// callout gets the number of the part where its line ends, not of one that it touches on its way.
TEST_F(TextMacroTest, APartsListCountsWhatFliesOnceAndNumbersCalloutsByTheirTips) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, i
For i = 1 To 2
Set s = ActiveLayer.CreateRectangle(100 * i, 20, 100 * i + 20, 0)
s.Name = "P" & i: s.ObjectData("Part number") = i
Next)"),
            "");
  WVGDoc& drawing = program.document();
  // Finds a node by its name in the version of the moment. There must be one, as the result of the
  // search is used without asking.
  const auto part = [&](const char* name) {
    const auto all = everything(drawing.version());
    return *std::ranges::find(all, name, &document::Node::name);
  };
  const Point first = rounded(drawing.version().box(*part("P1")).centre());
  const Point second = rounded(drawing.version().box(*part("P2")).centre());
  // Gives P2 a second state at frame 5, which must not count as a second part.
  ASSERT_TRUE(LogKeyFrameInsert({drawing, {drawing.handle(*part("P2"))}}, 5));
  // It bends farther from its number than it ends.
  const document::DimensionRecipe callout{.kind = document::DimensionRecipe::Kind::leader,
                                          .start = first,
                                          .end = first,
                                          .vertex = second,
                                          .text = {first.x, first.y + 30 * unitsPerMillimetre}};
  // The callout is made with the wrong number "2" on purpose. Its line bends at P2 and ends at P1,
  // so ListParts has to change it to "1".
  ASSERT_TRUE(Unlogged::edit(drawing, [&](document::Draft& draft) {
    tools::addDimension(draft, callout, "2", {},
                        document::Spot::frontOf(draft.version().data().activeLayer));
    return Result();
  }));
  EXPECT_EQ(
      answerOf("ListParts\nAnswer = ActivePage.FindShape(\"\", kvtDimensionShape).Dimension."
               "TextShape.Text.Contents & \" \" & Replace(ActivePage.FindShape(\"Parts "
               "list\").Text.Story.Paragraphs(3).Text, vbTab, \"|\")",
               {{.name = "Parts", .text = *readFile(samples + "macros/PartsList.bas", 1 << 16)}}),
      "1 2|2|P2|1|");
}

// Looks at drawn sizes in single frames, first of a text whose words change, then of a dimension
// between a part that stands still and one that moves.
TEST_F(TextMacroTest, WhatFliesCanBeReadOnItsWay) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
ActiveLayer.CreateArtisticText(0, 90, "One").Name = "Words"
Set a = ActiveLayer.CreateRectangle(0, 20, 10, 0)
Set b = ActiveLayer.CreateRectangle(20, 20, 30, 0): b.Name = "Part"
ActiveLayer.CreateLinearDimension 0, a.SnapPoints(-1), b.SnapPoints(-1), TextY:=50)"),
            "");
  WVGDoc& drawing = program.document();
  // Gives the named object a state at `frame` and moves that state by `way`, so that the object is
  // on its way in the frames between. The answer is the handle of the new state and not of the
  // object, so that a test can change the end alone.
  const auto keyFrame = [&](const char* name, int frame, Point way) {
    const auto all = everything(drawing.version());
    const document::Node& node = **std::ranges::find(all, name, &document::Node::name);
    const auto end = LogKeyFrameInsert({drawing, {drawing.handle(node)}}, frame);
    EXPECT_TRUE(end) << end.reason();
    EXPECT_TRUE(LogDistortMove({drawing, {*end}}, way));
    return *end;
  };
  // Tells the width and height of everything drawn on the first page in one frame, in drawing
  // order, so two frames can be compared as a whole.
  const auto sizesIn = [&](int frame) {
    const document::Version version = drawing.version().atFrame(frame);
    const document::Node& page = *version.pages().front();
    std::vector<std::pair<double, double>> sizes;
    for (const document::Node* const each : version.drawn(page, version.paintedBox(page))) {
      // Sizes are rounded to tenths of a millimetre, so that small differences from calculating a
      // frame don't count. The point after 10 keeps the division from dropping a remainder.
      constexpr double tenth = unitsPerMillimetre / 10.;
      const Rect& box = version.box(*each);
      sizes.emplace_back(std::round(box.width() / tenth), std::round(box.height() / tenth));
    }
    return sizes;
  };
  const WNodeHandle words = keyFrame("Words", 9, {0, 10 * unitsPerMillimetre});
  // Changes the words of the state at frame 9 alone; the text at the start remains "One".
  ASSERT_TRUE(Unlogged::edit(drawing, [&](document::Draft& draft) {
    setStory(draft, words.GetStaticID(), text::Story::of("Twenty"));
    return Result();
  }));
  // The text was made first and is drawn first, so front() is its size.
  EXPECT_EQ(sizesIn(5).front(), sizesIn(1).front()) << "the first word until the second one comes";
  keyFrame("Part", 9, {40 * unitsPerMillimetre, 0});
  // In a group whose parts go different ways, too, dimensions say what they measure in each frame.
  const auto before = sizesIn(5);
  // Each object now moves inside a group, and the group gets a key frame of its own at 20. Frame 5
  // has to look as before: if the dimension moved with the group as a mere picture, its size would
  // differ.
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  ASSERT_TRUE(program.command(cmd::groupObjects));
  ASSERT_TRUE(LogKeyFrameInsert(drawing, 20));
  EXPECT_EQ(sizesIn(5), before);
}

// A new line takes its width and dashes from the layer it is drawn on: 0.18 mm and two dashes on
// "Centre lines", 0.5 mm on "Parts".
TEST_F(TextMacroTest, TemplatesHaveStylesForWhatTheyAreMadeFor) {
  EXPECT_EQ(answerOf("Dim s As Shape\nCreateDocumentFromTemplate \"" + samples +
                     "../resources/templates/manuals/Assembly steps.kvd\"\n"
                     "ActiveDocument.Unit = kvtMillimeter\n"
                     "Set s = ActivePage.Layers(\"Centre lines\").CreateLineSegment(0, 0, 50, 0)\n"
                     "Check Round(s.Outline.Width, 2), 0.18\n"
                     "Check s.Outline.Style.DashCount, 2\n"
                     "ActivePage.Layers(\"Parts\").Activate\n"
                     "Check ActiveLayer.CreateLineSegment(0, 0, 50, 0).Outline.Width, 0.5"),
            "");
  WVGDoc& drawing = program.document();
  // Kept for the end of the test, where the same list is handed back to the drawing.
  const auto styles = drawing.version().data().styles;
  for (const char* name : {"Step number", "Step text", "Instructions"})
    EXPECT_TRUE(styles->GetStyle(name)) << name;

  const document::Version sheet = drawing.latest();
  // Each text in the template must have a style of its own, not the default one, and look exactly
  // as that style says. Otherwise a change of the style would not show in it as expected.
  for (const document::Node* const text : everyText(sheet)) {
    const WStylePtr style = styleOf(sheet, *text);
    EXPECT_FALSE(style->IsDefault() || departsFrom(*style, *text, document::lookOf(*text)))
        << text->details->story->text();
  }

  // Who chooses another line for what he draws next gets that there, too.
  const std::string line =
      "Answer = Round(ActiveLayer.CreateLineSegment(0, 0, 9, 0).Outline.Width, 2)";
  EXPECT_EQ(answerOf("ActivePage.Layers(\"Centre lines\").Activate\n" + line), "0.18");
  // The list is the one read above, so no style in it is altered. Keeping it as the user's choice
  // is enough to put the 0.5 before the width of the layer, which is still "Centre lines".
  ASSERT_TRUE(LogStyleKeepList(drawing, styles, true));
  EXPECT_EQ(answerOf(line), "0.5");
}

}  // namespace

// The text stays the same object when it goes into the ellipse, so `t` is `a`, with its words and
// now wider than 80. One Undo makes it narrow again, and Redo puts it back. The last attempt is
// refused because the ellipse has its text already, and the message is what follows the slash.
TEST_F(TextMacroTest, AnyTextIsPlacedInsideAShapeOnce) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, s As Shape, t As Shape
Set a = ActiveLayer.CreateArtisticText(0, 90, "In here"): Set s = ActiveLayer.CreateEllipse(0, 50, 90, 0)
Set t = s.PlaceTextInside(a): Answer = (t Is a) & t.Text.Contents & (t.SizeWidth > 80)
Check ActivePage.Shapes(1) Is t, True
ActiveDocument.Undo: Answer = Answer & (a.SizeWidth < 80): ActiveDocument.Redo
On Error Resume Next: s.PlaceTextInside ActiveLayer.CreateParagraphText(0, 90, 50, 70, "Too late")
Answer = Answer & "/" & Err.Description)"),
            "TrueIn hereTrueTrue/Text cannot be placed inside this object.");
}

// The text is cloned first, then set on the curve of the ellipse, then placed inside that same
// ellipse. The clone has to stay linked through both changes of kind: it tells "Others" though the
// new words were given to `t` alone.
TEST_F(TextMacroTest, ATextThatGoesFromACurveIntoAShapeKeepsItsClones) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, t As Shape, c As Shape
Set s = ActiveLayer.CreateEllipse(0, 50, 90, 0): Set t = ActiveLayer.CreateArtisticText(0, 90, "In here")
Set c = t.Clone(0, 100): t.Text.FitToPath s: s.PlaceTextInside t
t.Text.Contents = "Others": Answer = c.Text.Contents)"),
            "Others");
}
