// Operations on texts as objects. Whatever becomes of a text, its letters stay where they stood.
#include <gmock/gmock.h>

#include <algorithm>

#include "com/Turn.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/Extract.h"
#include "document/Reach.h"
#include "document/StyledLook.h"
#include "document/TUSR.h"
#include "document/TextFields.h"
#include "document/TextFrames.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Styles.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/text/TextLog.h"
#include "fills/Lens.h"
#include "geometry/Subpaths.h"
#include "harness/Unlogged.h"
#include "names/commands.h"
#include "platform/document/Dump.h"
#include "styles/WStyleList.h"
#include "text/Layout.h"
#include "text/Sizes.h"

using document::Node;
using document::NodeId;

namespace {

// Puts texts through operations that break, combine, convert, link, restyle and refill them, and
// checks that words, looks and places survive. The selection is the state that the helpers share:
// adding a text selects it, operations given the bare document act on it, and the results are read
// from it again. The usual check takes the places of the letters before an operation and compares
// them afterwards, whatever objects the letters belong to by then. Places must therefore be taken
// before the change, and the right texts must be selected at both times. Expected words depend on
// where lines run, so frame sizes and font belong to the cases.
class TextOperations : public testing::Test {
 protected:
  ZAdadTransDoc document;

  // The lookup is not checked, so the id must exist in the current version. Where an operation may
  // have removed the text, ask for its handle instead.
  const Node& node(NodeId id) const { return *document.version().find(id); }
  /// Selected.
  NodeId add(std::string_view words, text::Frame frame = {}, text::Alignment alignment = {}) {
    // One family for the types of all scripts, so that line widths, and with them the expected
    // line ends, do not depend on a default font.
    text::CharacterFormat format;
    for (text::Type& type : format.types) type.family = "Noto Sans";
    text::ParagraphFormat paragraph;
    paragraph.alignment = alignment;
    NodeId id = 0;
    // EXPECT and not ASSERT, because a fatal assertion can only stand in a function that returns
    // nothing.
    EXPECT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      // Turned by 20 degrees and moved, so that an operation that treats page axes as text axes,
      // or loses the transformation, shows in the places. The frame is moved from and must not be
      // read after this.
      id = addText(draft, text::Story::of(words, format, paragraph), std::move(frame),
                   then(Matrix::rotation(20), Matrix::translation(50'000, 90'000)),
                   document::Spot::frontOf(draft.version().data().activeLayer));
      return Result();
    }));
    select({id});
    return id;
  }
  void select(std::vector<NodeId> ids) { document.TreeMgr()->restore(document::Selection(ids)); }
  std::vector<NodeId> selected() { return document.selection().ids(); }
  static text::Frame box(std::int32_t width, std::int32_t height) {
    text::Frame frame;
    frame.kind = text::Frame::Kind::box;
    frame.width = width;
    frame.height = height;
    return frame;
  }
  std::string wordsOf(NodeId id) const { return node(id).details->layout->story()->text(); }
  /// Where each letter of the selected texts stands on the page, from left to right.
  std::vector<Point> letters() {
    std::vector<Point> places;
    for (const NodeId id : selected()) {
      const document::Details& text = *node(id).details;
      // Only the glyphs of this text's own frame are taken, so linked frames that share a layout
      // do not count letters twice.
      for (const auto& glyph : text.layout->contents(text.frame).glyphs) {
        // Blanks at the end of a line are gone when that stands alone.
        if (text.layout->story()->characterAt(glyph.position) == U' ') continue;
        // The origin of each glyph goes through the glyph's matrix into the text and then through
        // the node's transformation onto the page. That makes places comparable between texts with
        // different transformations.
        const RealPoint at = node(id).transformation.map(glyph.matrix.map(RealPoint{}));
        // Rounded, so that the order does not hang on rounding errors.
        places.push_back({toUnit(at.x / 100), toUnit(at.y / 100)});
      }
    }
    // Sorted over all selected texts together, so neither the number of objects nor their order in
    // the selection matters. Equal x is settled by y.
    std::ranges::sort(places,
                      [](Point a, Point b) { return std::pair(a.x, a.y) < std::pair(b.x, b.y); });
    return places;
  }
  // Places are in steps of 100 units, so the tolerance of 2 means about 200 units on the page. The
  // ASSERT on the sizes keeps the loop within both lists, but it leaves only this helper and not
  // the calling test.
  void expectNear(const std::vector<Point>& places, const std::vector<Point>& expected) {
    ASSERT_EQ(places.size(), expected.size());
    for (std::size_t i = 0; i < places.size(); ++i) {
      EXPECT_NEAR(places[i].x, expected[i].x, 2) << i;
      EXPECT_NEAR(places[i].y, expected[i].y, 2) << i;
    }
  }
};

TEST_F(TextOperations, BreakTextsApartStepByStepAndPutThemTogether) {
  // Centred texts are included because a piece is narrower than its line and would shift if it
  // were placed by the line's anchor.
  for (const auto alignment : {text::Alignment::left, text::Alignment::centre}) {
    const NodeId id = add("Lift it\noff", {}, alignment);
    const auto places = letters();
    // Each call goes one level down: the text into two lines, the line \"Lift it\" into two words,
    // the word \"Lift\" into four letters.
    ASSERT_TRUE(LogTextBreakApart(document));
    EXPECT_EQ(selected().size(), 2u);
    EXPECT_FALSE(document.handle(id));
    expectNear(letters(), places);
    select({selected().front()});
    ASSERT_TRUE(LogTextBreakApart(document));
    EXPECT_THAT(selected(), testing::SizeIs(2));
    EXPECT_EQ(wordsOf(selected().front()), "Lift");
    const auto words = selected();
    select({words.front()});
    ASSERT_TRUE(LogTextBreakApart(document));
    EXPECT_EQ(selected().size(), 4u);
    EXPECT_TRUE(LogTextCombine(document));
    // Combining gives every piece a line of its own, so four letters do not become the word again.
    EXPECT_EQ(wordsOf(selected().front()), "L\ni\nf\nt");
    select({words.back()});
    ASSERT_TRUE(LogTextBreakApart(document));
    select({selected().front()});
    EXPECT_FALSE(LogTextBreakApart(document)) << "a letter has no parts";
  }
}

TEST_F(TextOperations, CombineTextsAsTheyAreReadAndLeaveParagraphsTheirLook) {
  for (const text::Frame& frame : {text::Frame(), box(900'000, 900'000)}) {
    const NodeId id = add("Lift it\noff\nand turn\nit", frame);
    if (frame.kind == text::Frame::Kind::box) {
      ASSERT_TRUE(LogTextEdit(document.handle(id), [](TEXT& text, document::Draft&) {
        // The range runs from within \"off\" to the end of \"and\". The second and third
        // paragraphs get bullets while the first and last do not, so a look that slips to a
        // neighbour is noticed.
        text.Select({9, 15});
        return text.RunEditCommand(cmd::bulletedList);
      }));
    }
    // Keeps the story itself, since the text that it came from is gone once it is broken apart.
    const auto before = node(id).details->story;
    ASSERT_TRUE(LogTextBreakApart(document));
    auto pieces = selected();
    // Selected in reverse, so that the words can only come out right if their places on the page
    // decide the order and not the selection.
    std::ranges::reverse(pieces);
    select(pieces);
    ASSERT_TRUE(LogTextCombine(document));
    const text::Story& after = *node(selected().front()).details->story;
    ASSERT_EQ(after.text(), before->text());
    for (int i = 0; i < after.paragraphCount(); ++i)
      EXPECT_EQ(*after.paragraph(i).format, *before->paragraph(i).format) << i;
  }
}

TEST_F(TextOperations, KeepWhatBeginsBehindAColumnBreak) {
  for (const int effect : {cmd::dropCap, cmd::bulletedList}) {
    text::Frame columns = box(900'000, 300'000);
    columns.columns = {{{1, 0}, {1, 0}}, true};
    // The second paragraph starts with the break in the first column, but its first visible letter
    // stands in the second column.
    const NodeId id = add("nut\n\fbolt", columns);
    ASSERT_TRUE(LogTextEdit(document.handle(id), [&](TEXT& text, document::Draft&) {
      // Position 5 is the \"b\" behind the break: three letters, the line end and the column break
      // come before it.
      text.Select({5, 6});
      return text.RunEditCommand(effect);
    }));
    ASSERT_TRUE(LogTextConvertToArtistic(document));
    // The column break becomes a line end. The bullet is written out once, in front of \"bolt\"
    // and not on the empty line before it, while a drop cap adds nothing to the words.
    EXPECT_EQ(wordsOf(id), effect == cmd::dropCap ? "nut\n\nbolt" : "nut\n\n\u2022\tbolt");
  }
}

TEST_F(TextOperations, WhatComesOfATextLooksLikeItAndTellsItsDataOnce) {
  const NodeId id = add("two\nlines");
  const auto clear = std::make_shared<const fills::Transparency>();
  const auto red = std::make_shared<const fills::Fill>(colour::Colour::rgb(255, 0, 0));
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    TXT_SetAttributes change;
    change.character.fill = red;
    change.set = {text::Field::fill};
    // Only \"two\" becomes red, so the lines differ in colour and cannot be treated as one look
    // throughout.
    setStory(draft, id, node(id).details->story->apply({0, 3}, change).story);
    draft.changeDetails(id, [&](document::Details& details) {
      details.transparency = clear;
      details.data = std::make_shared<const document::ObjectData>(1);
    });
    return Result();
  }));
  ASSERT_TRUE(LogObjectCreate({document, {document.handle(id)}}));
  for (const bool areCurves : {false, true}) {
    select({id});
    const Result done =
        areCurves ? LogConvertToCurves(document).result() : LogTextBreakApart(document).result();
    ASSERT_TRUE(done) << done.reason();
    std::vector<const document::Node*> pieces =
        everythingIn(document.version(), document.selection().ids());
    // The result may hold groups. Only the objects in them are pieces, two for either operation.
    std::erase_if(pieces, [](const document::Node* piece) {
      return piece->treeNodeType != document::TreeNodeType::object;
    });
    ASSERT_EQ(pieces.size(), 2u);
    // Data that every piece carried would be counted several times over, so exactly one piece may
    // keep it.
    EXPECT_EQ(
        std::ranges::count_if(
            pieces, [](const document::Node* piece) { return piece->details->data != nullptr; }),
        1);
    // Compares pointers: the pieces share the very transparency of the text, not one that is
    // merely alike.
    for (const document::Node* const piece : pieces)
      EXPECT_EQ(piece->details->transparency, clear) << areCurves;
    // Brings the text back, so that the next round can select the same id.
    ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  }
}

TEST_F(TextOperations, CurvesOfLettersThatAreStruckOutHaveNoHolesWhereTheLineCrossesThem) {
  const NodeId id = add("l");
  ASSERT_TRUE(LogTextEdit(document.handle(id), [](TEXT& text, document::Draft&) {
    TXT_SetAttributes change;
    // Each script has its own type, so the line is set in all of them and the fields named below
    // cover all scripts too.
    for (text::Type& type : change.character.types) type.strikeout = text::LineKind::thick;
    change.set = text::Fields::ofAllScripts(text::Field::strikeout);
    text.SelectAll();
    return text.ApplyAttributes(change);
  }));
  ASSERT_TRUE(LogConvertToCurves(document).result());
  // The letter is a single outline without a hole. One subpath means that letter and line were
  // united; left separate they would be two, and could cancel each other where they overlap.
  EXPECT_EQ(geometry::subpathsOf(*node(selected().front()).path).size(), 1u);
}

TEST_F(TextOperations, LettersStayAsLargeWhereTextsAreCombined) {
  const NodeId large = add("large");
  const NodeId small = add("small");
  // Doubles the size of the text through its transformation, not through its letters, and moves it
  // below the small one so that it is read second.
  const Matrix below = then(Matrix::scaling(2, 2), Matrix::translation(0, -900'000));
  ASSERT_TRUE(LogDistortMatrix({document, {document.handle(large)}}, below));
  const std::int32_t size = node(small).details->story->typingFormat(1)->types[0].size;
  select({small, large});
  ASSERT_TRUE(LogTextCombine(document));
  const text::Story& both = *node(small).details->story;
  ASSERT_EQ(both.text(), "small\nlarge");
  EXPECT_EQ(both.typingFormat(1)->types[0].size, size);
  // The combined text has only one transformation, that of the small text. The doubling must
  // therefore go into the letter size of the second line, read here at the end of the story.
  EXPECT_NEAR(both.typingFormat(both.length())->types[0].size, 2 * size, 1);
}

TEST_F(TextOperations, GiveTextsFramesAndTakeThemAway) {
  const NodeId id = add("Lift the cover\noff", {}, text::Alignment::left);
  const auto places = letters();
  ASSERT_TRUE(LogTextConvertToParagraph(document));
  EXPECT_EQ(node(id).pathType, document::PathType::paragraphText);
  // In artistic text the line end stayed within one paragraph; in a frame it parts two.
  EXPECT_EQ(node(id).details->layout->story()->paragraphCount(), 2);
  // The new frame must have room for all the lines, or letters would disappear through the
  // conversion.
  EXPECT_FALSE(node(id).details->layout->overflows());
  expectNear(letters(), places);

  // Lines that the frame made stay lines, and what it did not show is there again.
  const NodeId framed = add("Lift the cover off and turn the shaft", box(300'000, 110'000));
  // Makes sure that there are hidden words, without which the check below would not show that they
  // come back.
  ASSERT_TRUE(node(framed).details->layout->overflows());
  ASSERT_TRUE(LogTextConvertToArtistic(document));
  EXPECT_EQ(node(framed).pathType, document::PathType::artisticText);
  std::string words = wordsOf(framed);
  EXPECT_GE(std::ranges::count(words, '\n'), 1);
  // Each line end stands in place of the blank at which the frame wrapped. Turned back into
  // blanks, they must give the first words exactly, with none doubled or lost.
  std::ranges::replace(words, '\n', ' ');
  EXPECT_EQ(words, "Lift the cover off and turn the shaft");
}

TEST_F(TextOperations, KeepWhatOnlyFramesShow) {
  enum class Begins { plainly, withBullet, withCap };
  using Operation = Result (*)(const document::Subject&);
  // Drops the value that breaking apart returns besides its result, so that it fits the type of
  // the table. It captures nothing and so converts to a function pointer.
  const Operation breakApart = [](const document::Subject& texts) {
    return LogTextBreakApart(texts).result();
  };
  // In the expected words a bar parts objects. What the frame only drew becomes characters: the
  // bullet with its tab, a tab for the indent of each wrapped line, and a hyphen behind the soft
  // one where a word was divided. Rows that are false in the last column compare the words but not
  // the places.
  const struct {
    std::string_view words;
    Begins begins;
    Operation operation;
    std::string after;
    bool staysInPlace = true;
  } cases[] = {
      {"Oil it\nStop", Begins::withBullet, &LogTextConvertToArtistic, "•\tOil it\n•\tStop"},
      {"Oil the wheel", Begins::withBullet, &LogTextConvertToArtistic, "•\tOil\n\tthe\n\twheel"},
      {"Oil the wheel", Begins::withBullet, breakApart, "•\tOil|the|wheel"},
      {"Oil wheel\nStop", Begins::withCap, &LogTextConvertToArtistic, "Oil\nwheel\nStop", false},
      {"Oil wheel", Begins::withCap, breakApart, "Oil|wheel", false},
      {"Oil\nStop", Begins::withCap, breakApart, "Oil|Stop"},
      {"Main\u00ADtenance", Begins::plainly, &LogTextConvertToArtistic, "Main\u00AD-\ntenance"},
      {"Oil the wheel and the bolt twice", Begins::plainly, breakApart,
       "Oil the|wheel|and the|bolt twice", false},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.after);
    // The frame is so narrow that lines wrap where the table says. Another width or font would
    // change the expected words.
    const NodeId id = add(each.words, box(170'000, 180'000));
    TXT_SetAttributes change;
    change.paragraph.bullet.isOn = each.begins == Begins::withBullet;
    change.paragraph.dropCap.isOn = each.begins == Begins::withCap;
    if (each.begins == Begins::withBullet)
      change.paragraph.indents = {.first = 50'000, .left = 50'000};
    // Names all four fields, so that a bullet or cap that is not wanted is set to off rather than
    // left as it was.
    change.set = {text::Field::bullet, text::Field::dropCap, text::Field::firstIndent,
                  text::Field::leftIndent};
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      const auto& story = node(id).details->story;
      setStory(draft, id, story->apply({0, story->length()}, change).story);
      return Result();
    }));
    // Taken after the formatting, since bullets, caps and indents have moved the letters by then.
    const auto places = letters();
    ASSERT_TRUE(each.operation(document));
    std::string after;
    for (const NodeId piece : selected()) after += (after.empty() ? "" : "|") + wordsOf(piece);
    EXPECT_EQ(after, each.after);
    if (each.staysInPlace) expectNear(letters(), places);
  }
}

TEST_F(TextOperations, ParagraphsBeginOnceThoughTheirFramesArePartedWithin) {
  for (const bool hasBullet : {true, false}) {
    // Parting the first frame and parting the second are tried separately, as the rest of the
    // story is left on the other side each time.
    for (const int parted : {0, 1}) {
      const NodeId first = add("Oil the wheel and turn it twice", box(300'000, 120'000));
      const NodeId second = add("", box(300'000, 300'000));
      ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
        TXT_SetAttributes change;
        (hasBullet ? change.paragraph.bullet.isOn : change.paragraph.dropCap.isOn) = true;
        // The first line is indented by 50,000 and the others by 40,000. If the rest in the second
        // frame were taken for a new paragraph, its first line would shift by 10,000.
        change.paragraph.indents = {.first = 50'000, .left = 40'000};
        // The last line in the first frame ends a story after the parting. It must stay as wide as
        // it was in the middle of the paragraph, which the places show.
        change.paragraph.alignment = text::Alignment::full;
        change.set = {text::Field::bullet, text::Field::dropCap, text::Field::firstIndent,
                      text::Field::leftIndent, text::Field::alignment};
        // Linked before the format is applied, so that the paragraph already flows through both
        // frames.
        linkFrames(draft, first, second);
        const auto& story = node(first).details->story;
        setStory(draft, first, story->apply({0, story->length()}, change).story);
        return Result();
      }));
      select({first, second});
      const auto places = letters();
      const NodeId alone = parted == 0 ? first : second;
      ASSERT_TRUE(LogTextSeparateFrames({document, {document.handle(alone)}}));
      expectNear(letters(), places);
    }
  }
}

TEST_F(TextOperations, ParagraphsStayApartWhenAFrameBetweenThemGoes) {
  const NodeId frames[] = {add("Oil the wheel\nStop the belt", box(170'000, 60'000)),
                           add("", box(170'000, 120'000)), add("", box(170'000, 300'000))};
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    linkFrames(draft, frames[0], frames[1]);
    linkFrames(draft, frames[1], frames[2]);
    return Result();
  }));
  // Reads what one frame shows of the story, not the whole story, which linked frames have in
  // common.
  const auto shownIn = [&](NodeId frame) {
    const text::Layout& layout = *node(frame).details->layout;
    return layout.story()->text(layout.shown(node(frame).details->frame));
  };
  std::vector<std::string> words;
  for (const NodeId frame : frames) words.push_back(shownIn(frame));
  // The middle frame holds the only paragraph end. Without it \"Oil the\" and \"belt\" would run
  // together, though they belong to different paragraphs.
  ASSERT_THAT(words, testing::ElementsAre("Oil the ", "wheel\nStop the ", "belt"));
  ASSERT_TRUE(LogTextSeparateFrames({document, {document.handle(frames[1])}}));
  // All three are checked: the first and third must not take in each other's words, and the middle
  // one keeps its own.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(shownIn(frames[i]), words[std::size_t(i)]);
}

TEST_F(TextOperations, DividedWordsKeepTheirHyphenWhereFramesArePartedWithin) {
  for (const int parted : {0, 1}) {
    const NodeId frames[] = {add("Main\u00ADtenance", box(170'000, 60'000)),
                             add("", box(170'000, 60'000))};
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      linkFrames(draft, frames[0], frames[1]);
      return Result();
    }));
    ASSERT_TRUE(LogTextSeparateFrames({document, {document.handle(frames[parted])}}));
    // The word was divided at its soft hyphen by the frame's end. Once the story stops there no
    // divided line draws the hyphen any more, so it is written as a character. The result is the
    // same whichever frame is parted.
    EXPECT_EQ(wordsOf(frames[0]), "Main\u00AD-");
    EXPECT_EQ(wordsOf(frames[1]), "tenance");
  }
}

TEST_F(TextOperations, FramesTooLowForALineHaveNoPartInTheWordsOfOthers) {
  // The first height is less than a line needs, so such a frame is part of the chain but shows no
  // words.
  const auto low = box(170'000, 10'000), high = box(170'000, 60'000), last = box(170'000, 300'000);
  const auto linked = [&](std::vector<text::Frame> shapes) {
    std::vector<NodeId> frames;
    for (const text::Frame& shape : shapes)
      frames.push_back(add(frames.empty() ? "Main\u00ADtenance of the wheel" : "", shape));
    EXPECT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      for (std::size_t i = 1; i < frames.size(); ++i) linkFrames(draft, frames[i - 1], frames[i]);
      return Result();
    }));
    return frames;
  };
  const auto separate = [&](NodeId frame) {
    ASSERT_TRUE(LogTextSeparateFrames({document, {document.handle(frame)}}));
    EXPECT_EQ(wordsOf(frame), "");
  };
  // The chain begins with the low frame. Although the story was typed into it, all words go to the
  // frame that shows them.
  const auto begun = linked({low, last});
  separate(begun[0]);
  EXPECT_EQ(wordsOf(begun[1]), "Main\u00ADtenance of the wheel");

  auto between = linked({high, low, last});
  TXT_Attributes centred;
  centred.paragraph.alignment = text::Alignment::centre;
  centred.set = {text::Field::alignment};
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::paragraphText, "Title", centred));
  // The style goes to a frame without words, so the paragraph that starts in the first frame must
  // not become centred.
  ASSERT_TRUE(LogStyleApply({document, {document.handle(between[1])}}, "Title"));
  EXPECT_NE(node(between[0]).details->story->paragraph(0).format->alignment,
            text::Alignment::centre);
  separate(between[1]);
  // The first and last frames are still linked and share a story, so only the range of the last
  // frame is read.
  EXPECT_EQ(node(between[2]).details->story->text(rangeOfFrame(node(between[2]))),
            "tenance of the wheel");

  between = linked({high, low, last});
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    // Cut at the low frame, the chain falls into two stories. The first one has to end in a
    // written hyphen although the next frame in line shows nothing.
    splitStory(draft, between[1]);
    return Result();
  }));
  EXPECT_EQ(wordsOf(between[0]), "Main\u00AD-");
  EXPECT_EQ(wordsOf(between[2]), "tenance of the wheel");
}

TEST_F(TextOperations, StayInPlaceHoweverTheyGetAnotherAlignment) {
  const NodeId model = add("Title", {}, text::Alignment::right);
  TXT_Attributes centred;
  centred.paragraph.alignment = text::Alignment::centre;
  centred.set = {text::Field::alignment};
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::artisticText, "Title", centred));

  const NodeId id = add("Lift it", {}, text::Alignment::left);
  const document::Subject text(document, {document.handle(id)});
  // The clone takes over changes made to its master, so it has to stay in place as well as the
  // text that is restyled directly.
  const auto clones = LogClone(text, {0, -100'000});
  ASSERT_TRUE(clones);
  select({id, clones->front().GetStaticID()});
  // Taken once, before the first change. Comparing each step with these places keeps small shifts
  // from adding up unnoticed.
  const auto places = letters();
  const auto expectKept = [&](text::Alignment wanted) {
    // Selects both again, because the places are read from the selection and must cover the same
    // letters as before.
    select({id, clones->front().GetStaticID()});
    expectNear(letters(), places);
    for (const NodeId each : selected())
      EXPECT_EQ(node(each).details->story->paragraph(0).format->alignment, wanted);
  };
  ASSERT_TRUE(LogStyleApply(text, "Title"));
  expectKept(text::Alignment::centre);
  centred.paragraph.alignment = text::Alignment::right;
  ASSERT_TRUE(LogStyleUpdate(document, "Title", centred));
  expectKept(text::Alignment::right);
  // Puts the alignment back to centred. Copying from the model then really changes it to the right
  // instead of finding it so already.
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  ASSERT_TRUE(LogCopyStyle(text, document.handle(model), IDrawCopyStyleData::textAttributes));
  expectKept(text::Alignment::right);
}

TEST_F(TextOperations, KeepVerticalWritingAndRulesForLines) {
  const NodeId id = add("Lift it\noff");
  TXT_SetAttributes change;
  change.isVertical = true;
  change.rules = std::make_shared<const text::LineBreakRules>();
  change.set = {text::Field::verticalWriting, text::Field::lineBreakRules};
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    // The empty range suffices, since vertical writing and line break rules belong to the whole
    // story and not to its letters.
    setStory(draft, id, node(id).details->story->apply({}, change).story);
    return Result();
  }));
  const auto places = letters();
  const auto expectKept = [&] {
    expectNear(letters(), places);
    for (const NodeId each : selected()) {
      EXPECT_TRUE(node(each).details->story->isVertical());
      // The same rules object is expected, not an equal one.
      EXPECT_EQ(node(each).details->story->lineBreakRules(), change.rules);
      EXPECT_FALSE(node(each).details->layout->overflows());
    }
  };
  // The conversions follow one another on the selected results, so each starts from what the one
  // before left over.
  ASSERT_TRUE(LogTextConvertToParagraph(document));
  expectKept();
  ASSERT_TRUE(LogTextBreakApart(document));
  EXPECT_EQ(selected().size(), 2u);
  expectKept();
  ASSERT_TRUE(LogTextConvertToArtistic(document));
  expectKept();
}

TEST_F(TextOperations, MakeLettersAsLargeAsTheFrameAllows) {
  const NodeId id = add("Lift the cover off and turn the shaft", box(700'000, 500'000));
  ASSERT_TRUE(LogTextFitToFrame(document));
  const text::Layout& layout = *node(id).details->layout;
  EXPECT_FALSE(layout.overflows());
  // Not overflowing would also hold for tiny letters. The depth shows that the lines fill more
  // than 350,000 of the 500,000 units.
  EXPECT_GT(layout.depth(0), 350'000);
  // What is typed there later is not as large as the frame.
  const NodeId empty = add("", box(700'000, 500'000));
  const std::int32_t size = node(empty).details->story->typingFormat(0)->types[0].size;
  select({id, empty});
  // Succeeds although one of the two frames is empty; that one is passed over and keeps its size.
  ASSERT_TRUE(LogTextFitToFrame(document));
  EXPECT_EQ(node(empty).details->story->typingFormat(0)->types[0].size, size);
  // Behind the break of its only column there is no room in any size.
  const NodeId parted = add("Oil it\fStop", box(700'000, 500'000));
  EXPECT_FALSE(LogTextFitToFrame(document));
  EXPECT_EQ(node(parted).details->story->typingFormat(0)->types[0].size, size);
}

TEST_F(TextOperations, RefuseTextsThatAreBoundToOthers) {
  const NodeId first = add("one", box(300'000, 100'000));
  const NodeId second = add("two", box(300'000, 100'000));
  ASSERT_TRUE(LogTextLinkFrames(document.handle(first), document.handle(second)));
  EXPECT_FALSE(LogTextConvertToArtistic(document));
  EXPECT_FALSE(LogTextBreakApart(document));
  // Once the frames are parted, the same conversion that was refused above goes through.
  ASSERT_TRUE(LogTextSeparateFrames(document));
  EXPECT_TRUE(LogTextConvertToArtistic(document));
}

TEST_F(TextOperations, LinkedFramesShowLettersOfOneSizeAlsoWhenOneHasShrunkWithAGroup) {
  // The size on the page: the stored size taken through the transformation of the given frame. The
  // letter is counted in the story, which both frames share once they are linked.
  const auto sizeSeen = [this](NodeId frame, int letter) {
    const text::CharacterFormat look =
        node(frame).details->story->attributes({letter, letter + 1}).character;
    return double(sizeUnder(node(frame).transformation, look.types[0].size, true));
  };
  for (const bool isFirstSmall : {true, false}) {
    const NodeId first = add("Lift it", box(300'000, 100'000)),
                 second = add("off", box(400'000, 200'000));
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      // Halves one frame with its contents, so equal stored sizes no longer look equal in the two
      // frames.
      draft.transform(isFirstSmall ? first : second, Matrix::scaling(0.5, 0.5));
      return Result();
    }));
    const double sizes[] = {sizeSeen(first, 0), sizeSeen(second, 0)};
    const Rect room = document.version().box(node(second));
    ASSERT_TRUE(LogTextLinkFrames(document.handle(first), document.handle(second)));
    for (const NodeId frame : {first, second}) {
      EXPECT_NEAR(sizeSeen(frame, 0), sizes[0], 2) << isFirstSmall;
      // In the joined story \"Lift it\" takes 0 to 6 and its end 7, so the first letter of \"off\"
      // is 8. Each letter must have the same size seen through either frame.
      EXPECT_NEAR(sizeSeen(frame, 8), sizes[1], 2) << isFirstSmall;
    }
    // The scales are evened out within the frame; its width on the page must not change for that.
    EXPECT_NEAR(document.version().box(node(second)).width(), room.width(), 4);
  }
}

TEST_F(TextOperations, WordsKeepTheColourOfTheirFrameWhereverTheyFlow) {
  const NodeId first = add("Oil it\fLift it", box(300'000, 100'000)),
               second = add("", box(300'000, 100'000)), third = add("", box(300'000, 100'000));
  const fills::Fill red(colour::Colour::rgb(255, 0, 0)), black(colour::Colour::black());
  ASSERT_TRUE(LogLook({document, {document.handle(first)}}, fills::alike(black)));
  ASSERT_TRUE(LogTextLinkFrames(document.handle(first), document.handle(second)));
  ASSERT_TRUE(LogLook({document, {document.handle(second)}}, fills::alike(red)));
  ASSERT_TRUE(LogTextLinkFrames(document.handle(second), document.handle(third)));
  const auto isRed = [&](int letter) {
    return *document::lookOf(node(first), {letter, letter + 1}).character.fill == red;
  };
  EXPECT_FALSE(isRed(0));
  // The break is character 6, so 7 is the first letter in the second frame. The red given to that
  // frame reaches this letter but not the start of the story.
  EXPECT_TRUE(isRed(7));
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    // The new break moves \" it\" into the second frame and \"Lift it\" into the third, and shifts
    // what follows by one character.
    setStory(draft, first, node(first).details->story->replace({3, 3}, "\f").story);
    return Result();
  }));
  // Colours travel with the letters: 5 is the \"i\" that came from the black frame, 8 the \"L\"
  // that was red as character 7.
  EXPECT_FALSE(isRed(5)) << "in the second frame now";
  EXPECT_TRUE(isRed(8));
}

TEST_F(TextOperations, AFrameThatIsSavedAloneShowsTheSameWords) {
  const NodeId first = add("Oil it\fLift it", box(300'000, 100'000)),
               second = add("", box(300'000, 100'000));
  ASSERT_TRUE(LogTextLinkFrames(document.handle(first), document.handle(second)));
  for (const auto& [frame, words] : {std::pair(first, "Oil it"), {second, "Lift it"}}) {
    const document::Drawing part = document::extracted(document.snapshot(), {}, {frame});
    const Node& text = *part.version.find(frame);
    // Only the beginning is compared, as the range of a frame may end with the break that follows
    // its words.
    EXPECT_THAT(text.details->story->text(rangeOfFrame(text)), testing::StartsWith(words));
    // The layout of the part knows this one frame, so nothing in it still points to the frame that
    // was left behind.
    EXPECT_EQ(text.details->layout->frames().size(), 1u);
  }
}

TEST_F(TextOperations, CopiesFromTheMiddleOfAStoryGoOnFlowing) {
  std::vector<NodeId> frames;
  for (const char* const words : {"Oil it\fLift it\fStop", "", ""}) {
    frames.push_back(add(words, box(300'000, 100'000)));
    if (frames.size() > 1) {
      ASSERT_TRUE(LogTextLinkFrames(document.handle(frames[frames.size() - 2]),
                                    document.handle(frames.back())));
    }
  }
  std::vector<NodeId> copies;
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    // The second and third frames are copied without the first, so the copies need a story of
    // their own that begins with what the second one shows.
    copies = draft.copy({frames[1], frames[2]},
                        [](const Node& frame) { return document::Spot::frontOf(frame.parent); });
    return Result();
  }));
  // The copies are linked to each other, in order, and not to the frames that they were copied
  // from.
  EXPECT_EQ(framesOf(document.version(), node(copies[0])), copies);
  EXPECT_THAT(wordsOf(copies[0]), testing::StartsWith("Lift it"));
}

TEST_F(TextOperations, TheUserWritesWhereHeSeesItAndMacrosAnywhere) {
  const WNodeHandle layer = document.handle(document.version().data().activeLayer);
  // Runs once with the layer hidden and once with it locked, each opened again at the end of the
  // round.
  for (const auto close : {&LogLayerVisible, &LogLayerEditable}) {
    ASSERT_TRUE(close(document, layer, false, false));
    EXPECT_FALSE(createArtisticText(document, {}, "M8"));
    // Lasts to the end of the round, so the call above it is made as the user and the one below as
    // a macro.
    const com::MacrosTurn turn(com::MacrosTurn::Cause::user);
    EXPECT_TRUE(createArtisticText(document, {}, "M8"));
    ASSERT_TRUE(close(document, layer, true, false));
  }
}

TEST_F(TextOperations, LockedFramesAreNotLinked) {
  const NodeId first = add("one", box(300'000, 100'000));
  const NodeId second = add("two", box(300'000, 100'000));
  ASSERT_TRUE(LogObjectLock({document, {document.handle(second)}}));
  // The locked frame is refused as the target and, below, as the source of a link, because linking
  // changes the words of both.
  EXPECT_FALSE(LogTextLinkFrames(document.handle(first), document.handle(second)));
  EXPECT_FALSE(LogTextLinkFrames(document.handle(second), document.handle(first)));
  EXPECT_EQ(wordsOf(second), "two");
}

TEST_F(TextOperations, NewTextsLookAsTheirDefaultStyleSays) {
  const WNodeHandle text = createArtisticText(document, {10'000, 20'000}, "Lift it\noff");
  ASSERT_TRUE(text);
  EXPECT_EQ(textOf(text)->ParagraphCount(), 1);
  // Four, two and three letters; the blank and the line end are not counted.
  EXPECT_EQ(countOfLetters(text), 9);
  const auto& style = document.version().data().styles->defaultOf(styles::Kind::artisticText);
  EXPECT_EQ(attributesOf(text).character.types, style->GetProperties().character.types);
  EXPECT_EQ(node(text.GetStaticID()).fill, style->fill());

  const WNodeHandle frame = createFramedText(document, {0, 900'000, 600'000, 0});
  EXPECT_EQ(frame.GetObjectBBox(), (Rect{0, 900'000, 600'000, 0}));
  EXPECT_TRUE(setWords(frame, "Lift it\noff"));
  EXPECT_EQ(textOf(frame)->ParagraphCount(), 2);
  EXPECT_TRUE(fitFrameToText(frame));
  // Fitting moves only the lower edge up. The top edge stays at 900,000, as checked below.
  EXPECT_LT(frame.GetObjectBBox().height(), 200'000);
  EXPECT_TRUE(fitsItsFrame(frame));
  EXPECT_EQ(frame.GetObjectBBox().top, 900'000);

  const auto record = recordOfText(frame);
  EXPECT_TRUE(setWords(frame, ""));
  EXPECT_TRUE(restoreText(*record));
  EXPECT_EQ(wordsIn(frame), "Lift it\noff");
  // A rectangle without any size makes no frame, and asking an object that is no text for its text
  // gives a null pointer rather than a failure.
  EXPECT_FALSE(createFramedText(document, Rect()));
  EXPECT_EQ(textOf(document.handle(document::pagesRoot)), nullptr);
}

TEST_F(TextOperations, GiveFramesTheRoomThatTheirLinesNeed) {
  const Rect area{100'000, 900'000, 700'000, 100'000};
  const WNodeHandle columns = createFramedText(document, area);
  ASSERT_TRUE(setWords(columns, "Lift\nthe\ncover\noff\nand\nturn"));
  // Two columns of 250,000 with 100,000 between them use up the full width of 600,000.
  ASSERT_TRUE(setColumns(columns, {{{250'000, 100'000}, {250'000, 0}}}));
  ASSERT_TRUE(fitFrameToText(columns));
  const text::Layout& layout = *textOf(columns)->layout();
  EXPECT_FALSE(layout.overflows());
  // \"Lift\", \"the\" and \"cover\" with their line ends take characters 0 to 14. Starting the
  // second column at 15 shows that the six lines are shared out evenly, three to a column.
  EXPECT_EQ(layout.shown(0, 1).begin, 15) << "the second column begins with the fourth line";

  const WNodeHandle vertical = createFramedText(document, area);
  ASSERT_TRUE(setWords(vertical, "Lift\nthe\ncover"));
  TXT_SetAttributes change;
  change.isVertical = true;
  change.set = {text::Field::verticalWriting};
  ASSERT_TRUE(textOf(vertical)->ApplyAttributes(change));
  ASSERT_TRUE(fitFrameToText(vertical));
  const Rect box = vertical.GetObjectBBox();
  // Vertical lines follow each other from right to left, so fitting changes the width: the right
  // edge stays, the left one moves towards it, and the height is kept.
  EXPECT_EQ(box.height(), area.height());
  EXPECT_EQ(box.right, area.right);
  EXPECT_GT(box.left, area.left);
  EXPECT_TRUE(fitsItsFrame(vertical));
}

TEST_F(TextOperations, ReplaceWordsAndLooksWhereverTheyStand) {
  const NodeId id = add("turn it, Turn it back");
  const WNodeHandle text = document.handle(id);
  // Ignoring case, two places are found. The replacement contains the word itself, and it must not
  // be searched again or the count would never end.
  EXPECT_EQ(replaceWords(text, "turn", "turn turn", false), 2);
  EXPECT_EQ(wordsIn(text), "turn turn it, turn turn it back");
  // With case respected \"Back\" does not match \"back\", so the empty replacement deletes
  // nothing.
  EXPECT_EQ(replaceWords(text, "Back", "", true), 0);

  TXT_Attributes small;
  small.character.types[0].size = text::fromPoints(12);
  // Only the size is named, so only the size is compared in the search and changed in the
  // replacement.
  small.set = {text::Field::size};
  TXT_SetAttributes large = small;
  large.character.types[0].size = text::fromPoints(20);
  ASSERT_TRUE(LogTextReplace(document, small, large));
  EXPECT_EQ(attributesOf(text).character.types[0].size, text::fromPoints(20));
  // No letters of 12 points are left, and a replacement that finds nothing reports failure.
  EXPECT_FALSE(LogTextReplace(document, small, large));
}

TEST_F(TextOperations, FieldsAreFoundAgainWhateverStandsInThem) {
  const NodeId id = add("Dear ,\nyour ");
  const WNodeHandle object = document.handle(id);
  TEXT& text = *textOf(object);
  // Column 5 of the first line is between the blank and the comma.
  text.SetCaret({0, 5});
  ASSERT_TRUE(insertField(text, "Name"));
  text.MoveCaret(text::Step::textEnd);
  ASSERT_TRUE(insertField(text, "Part"));
  // Typed directly behind a field, this must not become part of it. It is still there after the
  // field has been filled below.
  EXPECT_TRUE(text.Type("!"));
  EXPECT_EQ(text.story()->text(), "Dear <Name>,\nyour <Part>!");
  EXPECT_EQ(fieldsOf(object), (std::vector<std::string>{"Name", "Part"}));
  const auto replace = [&](std::string_view field, const std::string& words) {
    // A null pointer leaves a field as it is, so one field can be filled while the others keep
    // what they have. No story comes back when no field has the name.
    const auto value = [&](std::string_view name) { return name == field ? &words : nullptr; };
    const auto story = withFields(*text.story(), value);
    return story && LogTextEdit(object, story);
  };
  // The empty value comes between two others, because a field without any letters must still be
  // found for the next one.
  for (const char* name : {"Ada", "", "Grace"}) EXPECT_TRUE(replace("Name", name));
  EXPECT_TRUE(replace("Part", "valve"));
  EXPECT_EQ(text.story()->text(), "Dear Grace,\nyour valve!");
  EXPECT_FALSE(replace("Place", "x"));
  EXPECT_TRUE(isFieldText(createFieldText(document, {}, "Name")));
  EXPECT_FALSE(isFieldText(document.handle(add("plain"))));
}

TEST_F(TextOperations, AreSetAnewWithNewFontsWithoutCountingAsAChange) {
  const NodeId id = add("Lift it");
  ASSERT_TRUE(LogObjectCreate(document));
  // From here on the document counts as unmodified, which is what the check after the new setting
  // relies on.
  document.markSaved(document.latest());
  const auto before = node(id).details->layout;
  const std::string stored = drawing::dump(node(id));
  setAllTextsAnew(document);
  EXPECT_NE(node(id).details->layout, before);
  // What would be stored is the same to the letter; only the layout, which is worked out from it,
  // is a new object.
  EXPECT_EQ(drawing::dump(node(id)), stored);
  EXPECT_EQ(node(id).details->layout->inkBox(0), before->inkBox(0));
  EXPECT_FALSE(document.isModified());

  // Undo brings back no lines that ran with the old fonts.
  ASSERT_TRUE(LogDistortMove({document, {document.handle(id)}}, {10, 0}));
  ASSERT_TRUE(document.GetTransactionMgr()->Undo());
  EXPECT_NE(node(id).details->layout, before);
}

}  // namespace
