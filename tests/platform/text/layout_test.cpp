#include "text/Layout.h"

#include <gmock/gmock.h>

#include <random>

#include "fills/Fill.h"
#include "geometry/Shapes.h"
#include "platform/text/support.h"

using namespace text;
using testing::ElementsAre;

namespace {

constexpr std::string_view passage =
    "Remove the four screws from the cover, lift it off towards the front and turn the shaft by "
    "hand "
    "until the mark on the wheel stands opposite the notch. Then fasten the bracket again.";

std::shared_ptr<const Story> story(std::string_view text, Alignment alignment = Alignment::none) {
  ParagraphFormat format;
  format.alignment = alignment;
  return Story::of(text, noto(), format);
}

/// Every character up to the end of what is shown stands in one line, and lines follow each other.
void expectWhole(const Layout& layout) {
  int next = 0;
  for (int frame = 0; frame < int(layout.frames().size()); ++frame) {
    for (const Line& line : layout.lines(frame)) {
      ASSERT_GE(line.range.begin, next);
      for (int i = next; i < line.range.begin; ++i) {
        const char32_t c = layout.story()->characterAt(i);
        ASSERT_TRUE(c == U' ' || c == U'\n' || c == lineBreak || c == columnBreak) << i;
      }
      next = std::max(next, line.range.end);
    }
  }
  EXPECT_LE(next, layout.shownEnd());
}

void expectSame(const Layout& a, const Layout& b) {
  ASSERT_EQ(a.shownEnd(), b.shownEnd());
  for (int frame = 0; frame < int(a.frames().size()); ++frame) {
    const auto one = a.contents(frame).glyphs;
    const auto other = b.contents(frame).glyphs;
    ASSERT_EQ(one.size(), other.size()) << "frame " << frame;
    for (std::size_t i = 0; i < one.size(); ++i) {
      ASSERT_EQ(one[i].glyph, other[i].glyph);
      ASSERT_EQ(one[i].position, other[i].position);
      ASSERT_NEAR(one[i].matrix.c, other[i].matrix.c, 1) << "at " << one[i].position;
      ASSERT_NEAR(one[i].matrix.f, other[i].matrix.f, 1) << "at " << one[i].position;
    }
  }
}

std::vector<Frame> mixedFrames() {
  Frame columns = box(900000, 300000);
  columns.columns = {{{3, 1}, {3, 1}, {3, 0}}, true};
  Frame around = box(700000, 400000);
  around.obstacles = {{circle({300000, -200000}, 90000), Wrap::contourBoth, 10000}};
  Frame round;
  round.kind = Frame::Kind::shape;
  round.path = circle({300000, -300000}, 280000);
  Frame curve;
  curve.kind = Frame::Kind::curve;
  curve.path = circle({0, 0}, 200000);
  return {columns, around, round, curve, box(600000, 500000)};
}

}  // namespace

// A layout that was brought up to date edit by edit must equal one that is made anew.
TEST(Layout, StaysTrueThroughRandomEdits) {
  const std::vector<std::string> words = {
      "bracket ", "office ",  "fi", "שלום ",  "نص عربي ", "\n",   "12.5 ", "\t",
      "(a) ",     "日本語。", "é̂ ", "AV To ", "\u2028",   "long", "— ",    "\f"};
  std::mt19937 random(11);
  const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
  auto text = story(std::string(passage) + "\n" + std::string(passage));
  std::vector<Frame> frames = mixedFrames();
  auto layout = Layout::of(text, frames);
  for (int step = 0; step < 400; ++step) {
    const int begin = below(text->length() + 1);
    const int end = std::min(text->length(), begin + below(text->length() > 1500 ? 300 : 8));
    switch (below(6)) {
      case 0:
        text = with(text, {begin, end + 10}, {Field::weight}, [&](TXT_SetAttributes& change) {
          change.character.types[0].style.weight = below(2) ? 700 : 400;
        });
        break;
      case 1:
        text = with(text, {begin, begin}, {Field::alignment, Field::direction, Field::firstIndent},
                    [&](TXT_SetAttributes& change) {
                      change.paragraph.alignment = Alignment(below(6));
                      change.paragraph.isRightToLeft = below(4) == 0;
                      change.paragraph.indents.first = below(3) * 20000;
                    });
        break;
      case 2:
        frames[below(int(frames.size()))].obstacles = {
            {circle({below(600000), -below(400000)}, 40000), Wrap(below(7)), 5000}};
        frames[below(int(frames.size()))].verticalAlignment = VerticalAlignment(below(4));
        break;
      default:
        text = text->replace({begin, end}, words[below(int(words.size()))]).story;
    }
    layout = layout->updated(text, frames);
    expectWhole(*layout);
    expectSame(*layout, *Layout::of(text, frames));
    if (HasFatalFailure()) FAIL() << "at step " << step;
  }
}

TEST(Layout, ColumnsBeginWhereLinesDo) {
  Frame frame = box(400'000, 60'000);
  frame.columns = {{{3, 1}, {3, 0}}, true};
  for (const bool runsLeft : {false, true}) {
    const auto text = with(story(runsLeft ? "\u05d0\u05d1\n\u05d2\u05d3\n\u05d4" : "ab\ncd\ne"), {},
                           {Field::direction}, [&](TXT_SetAttributes& change) {
                             change.paragraph.isRightToLeft = runsLeft;
                           });
    const auto layout = Layout::of(text, {frame});
    const auto lines = layout->lines(0);
    ASSERT_FALSE(lines.empty());
    EXPECT_EQ(lines.front().start.x > 200'000, runsLeft);
    EXPECT_NE(lines.back().start.x > 200'000, runsLeft);
    EXPECT_EQ(layout->shown(0, runsLeft ? 1 : 0).begin, 0);
    EXPECT_EQ(lines.front().column, runsLeft ? 1 : 0);
  }
}

// The same in a single paragraph that is shaped in many pieces.
TEST(Layout, StaysTrueInsideALongParagraph) {
  std::string long_;
  for (int i = 0; i < 40; ++i) long_ += passage;
  auto text = story(long_);
  const std::vector<Frame> frames(4, box(900000, 1000000));
  auto layout = Layout::of(text, frames);
  std::mt19937 random(5);
  for (int step = 0; step < 150; ++step) {
    const int begin = int(random() % unsigned(text->length()));
    text = text->replace({begin, begin + int(random() % 12)}, step % 3 ? "AV " : "x").story;
    layout = layout->updated(text);
    expectSame(*layout, *Layout::of(text, frames));
    if (HasFatalFailure()) FAIL() << "at step " << step;
  }

  // All lines stand behind a bullet that is as heavy as the first letter.
  std::string list;
  for (int i = 0; i < 40; ++i) list += "nut\u2028";
  text =
      with(story(list), {0, 1},
           Fields::ofAllScripts(Field::weight) | Fields{Field::bullet, Field::leftIndent},
           [](TXT_SetAttributes& change) {
             for (Type& type : change.character.types) type.style.weight = 700;
             change.paragraph.bullet = {.isOn = true, .family = {}, .style = {}, .character = U'M'};
             change.paragraph.indents.left = 1000;
           });
  layout = Layout::of(text, frames);
  text = text->erase({0, 1}).story;
  expectSame(*layout->updated(text), *Layout::of(text, frames));

  // What stands behind a break stays in its column.
  text = story(list + "\f" + list);
  layout = Layout::of(text, frames);
  for (int end = text->length(); text->characterAt(end - 1) != U'\f'; end -= 4) {
    const auto typed = text->replace({end, end}, "s").story;
    expectSame(*layout->updated(typed), *Layout::of(typed, frames));
  }

  // It grows beyond what is shaped in one piece.
  std::string rows;
  for (int i = 0; i < 52; ++i) rows += "nut and nut\u2028";
  text = story(rows);
  layout = Layout::of(text, frames);
  text = text->replace({300, 300}, "bolt").story;
  expectSame(*layout->updated(text), *Layout::of(text, frames));
}

TEST(Layout, FlowsThroughFramesAndMarksWhatIsLeft) {
  const auto text = story(passage);
  const auto layout = Layout::of(text, {box(380000, 130000), box(680000, 60000)});
  EXPECT_THAT(linesOf(*layout), ElementsAre("Remove the four", "screws from the",
                                            "cover, lift it off towards the front"));
  EXPECT_TRUE(layout->overflows());
  EXPECT_EQ(text->text({layout->shownEnd(), text->length()}).substr(0, 3), "and");
  EXPECT_EQ(layout->shown(1), (Range{32, 69}));
  EXPECT_FALSE(layout->updated(text, {box(3000000, 3000000)})->overflows());
}

TEST(Layout, KeepsTextThatNoFrameCanTake) {
  const auto text = story("word\nWWWWWWWWWWWWWWWW end");
  for (const Frame& frame : {box(0, 0), box(1000, 900000), box(900000, 1000)}) {
    const auto layout = Layout::of(text, {frame});
    EXPECT_EQ(layout->shownEnd(), 0);
    EXPECT_TRUE(layout->contents(0).glyphs.empty());
    EXPECT_FALSE(layout->caretLine({0}).has_value());
  }
  EXPECT_EQ(Layout::of(text, {})->shownEnd(), 0);
  // A word longer than the line is cut between letters.
  EXPECT_THAT(linesOf(*Layout::of(text, {box(200000, 900000)})),
              ElementsAre("word", "WWWWW", "WWWWW", "WWWWW", "W end"));
}

TEST(Layout, AlignsAndJustifies) {
  const auto ends = [](Alignment alignment) {
    const auto layout = Layout::of(story(passage, alignment), {box(900000, 900000)});
    return layout->lines(0);
  };
  for (const Line& line : ends(Alignment::right)) EXPECT_NEAR(line.end.x, 900000, 2);
  for (const Line& line : ends(Alignment::centre)) {
    EXPECT_NEAR(line.start.x + line.end.x, 900000, 2);
  }
  auto full = ends(Alignment::full);
  EXPECT_LT(full.back().end.x, 800000);
  full.pop_back();
  for (const Line& line : full) {
    EXPECT_NEAR(line.start.x, 0, 2);
    EXPECT_NEAR(line.end.x, 900000, 2);
  }
  EXPECT_NEAR(ends(Alignment::forced).back().end.x, 900000, 2);

  // The open plane has no edges: the text stands at its origin.
  const auto title = Layout::of(story("Title", Alignment::right), {Frame{}});
  EXPECT_NEAR(title->lines(0)[0].end.x, 0, 2);
  EXPECT_EQ(title->lines(0)[0].start.y, 0);
}

// Else they could neither be read nor found in a PDF.
TEST(Layout, KeepsWordsTogetherInNarrowJustifiedLines) {
  for (const std::int32_t width : {180000, 230000, 300000, 400000}) {
    const auto layout = Layout::of(story(passage, Alignment::full), {box(width, 3000000)});
    const auto free = Layout::of(story(passage), {Frame{}});
    for (const Line& line : layout->lines(0)) {
      EXPECT_LT(line.end.x, width + 2);
      for (int i = line.range.begin + 1; i < line.range.end; ++i) {
        if (layout->story()->characterAt(i) == U' ' || layout->story()->characterAt(i - 1) == U' ')
          continue;
        const auto widthIn = [&](const Layout& in) {
          return in.caretLine({i, true})->base.x - in.caretLine({i - 1})->base.x;
        };
        ASSERT_LT(widthIn(*layout) - widthIn(*free), fromPoints(12) / 10) << width << " at " << i;
      }
    }
  }
}

TEST(Layout, SpacesLinesAndParagraphs) {
  const auto baselines = [](const Spacing& spacing) {
    const auto text =
        with(story("one\u2028two\nthree"), {0, 9},
             {Field::spacingUnit, Field::lineSpacing, Field::spaceBefore, Field::spaceAfter},
             [&](TXT_SetAttributes& change) { change.paragraph.spacing = spacing; });
    std::vector<double> found;
    for (const Line& line : Layout::of(text, {box(900000, 900000)})->lines(0)) {
      found.push_back(line.start.y);
    }
    return std::vector{found[0] - found[1], found[1] - found[2]};
  };
  const double height = fromPoints(12) * 1.362;  // as the font says
  const auto near = [](double value) { return testing::DoubleNear(value, 3); };
  EXPECT_THAT(baselines({}), ElementsAre(near(height), near(height)));
  EXPECT_THAT(baselines({.line = whole * 2, .before = whole * 3 / 2, .after = whole}),
              ElementsAre(near(2 * height), near(3.5 * height)));
  EXPECT_THAT(
      baselines({.unit = SpacingUnit::length, .line = 60000, .before = 5000, .after = 7000}),
      ElementsAre(near(60000), near(72000)));
  EXPECT_THAT(baselines({.unit = SpacingUnit::typeSize, .line = whole}),
              ElementsAre(near(fromPoints(12)), near(fromPoints(12))));
}

TEST(Layout, SetsTabs) {
  const auto text = with(story("a\tb\t12.50\tc"), {0, 0}, {Field::tabs}, [](TXT_SetAttributes& c) {
    c.paragraph.tabs.stops = {{200000, TabAlignment::right},
                              {400000, TabAlignment::decimal, true},
                              {600000, TabAlignment::centre}};
  });
  const auto layout = Layout::of(text, {box(900000, 900000)});
  const auto x = [&](Caret caret) { return layout->caretLine(caret)->base.x; };
  EXPECT_NEAR(x({3, true}), 200000, 3);
  EXPECT_NEAR(x({6}), 400000, 3) << "the decimal point";
  EXPECT_NEAR(x({10}) + x({11, true}), 1200000, 6);
  const auto dotsOf = [&](int tab) {
    return std::ranges::count(layout->contents(0).glyphs, tab, &PlacedGlyph::position);
  };
  EXPECT_GT(dotsOf(3), 5);
  EXPECT_EQ(dotsOf(1), 0) << "only the second stop has dots";
}

TEST(Layout, KeepsWhatStandsBehindTabsInANarrowerColumn) {
  const struct {
    TabAlignment alignment;
    std::size_t lines;
  } cases[] = {{TabAlignment::left, 4},
               {TabAlignment::right, 2},
               {TabAlignment::centre, 2},
               {TabAlignment::decimal, 2}};
  for (const auto& each : cases) {
    const auto text =
        with(story("Beer\t3.50\nWine\t12.00"), {0, 15}, {Field::tabs}, [&](TXT_SetAttributes& c) {
          c.paragraph.tabs.stops = {{800000, each.alignment, true}};
        });
    const auto layout = Layout::of(text, {box(600000, 900000)});
    EXPECT_FALSE(layout->overflows());
    EXPECT_EQ(layout->lines(0).size(), each.lines);
    if (each.lines == 2) EXPECT_NEAR(layout->caretLine({9, true})->base.x, 600000, 3);
  }
}

TEST(Layout, FilledLinesEndAtTheEdgeBehindTabsToo) {
  const auto text = story("Wine of the hills, red or white\t5 of 12 bottles", Alignment::full);
  for (int width = 600000; width < 1200000; width += 10000) {
    for (const Line& line : Layout::of(text, {box(width, 900000)})->lines(0))
      EXPECT_LE(line.end.x, width + 10) << width;
  }
}

TEST(Layout, AlignsNumbersBeforeTheirPointOrTheirUnit) {
  const struct {
    const char* number;
    int before;
  } cases[] = {{"28.5 kg", 2}, {"40 kg", 2},   {"1 250 kg", 5}, {"1,250.5", 5}, {"40", 2},
               {"40mm", 2},    {"M8 40.5", 5}, {"$ 3.50", 3},   {"none", 4},    {"4 x 2.5", 1}};
  for (const auto& each : cases) {
    const auto text = with(story("a\t" + std::string(each.number)), {0, 0}, {Field::tabs},
                           [](TXT_SetAttributes& c) {
                             c.paragraph.tabs.stops = {{400000, TabAlignment::decimal}};
                           });
    const auto layout = Layout::of(text, {box(900000, 900000)});
    EXPECT_NEAR(layout->caretLine({2 + each.before, true})->base.x, 400000, 3) << each.number;
  }
  // Where text runs to the left, numbers don't.
  for (const auto& [number, before] : std::initializer_list<std::pair<std::string, int>>{
           {"12.5", 2}, {"1,250.75", 5}, {"40 \u05e7", 2}, {"40", 2}}) {
    const auto text = with(story("\u05d0\t" + number), {0, 0}, {Field::tabs, Field::direction},
                           [](TXT_SetAttributes& c) {
                             c.paragraph.tabs.stops = {{400000, TabAlignment::decimal}};
                             c.paragraph.isRightToLeft = true;
                           });
    const auto glyphs = Layout::of(text, {box(900000, 900000)})->contents(0).glyphs;
    const auto last = std::ranges::find(glyphs, 1 + before, &PlacedGlyph::position);
    ASSERT_NE(last, glyphs.end());
    const double width = last->face->advance(last->glyph) * last->matrix.a;
    EXPECT_NEAR(last->matrix.c + width, 500000, 3) << number;
  }
}

TEST(Layout, MakesWayForObstacles) {
  Frame frame = box(900000, 600000);
  const auto ball = circle({450000, -300000}, 150000);
  for (const Wrap wrap : {Wrap::contourLeft, Wrap::contourRight, Wrap::contourBoth, Wrap::boxLeft,
                          Wrap::boxRight, Wrap::boxBoth, Wrap::boxAboveAndBelow}) {
    frame.obstacles = {{ball, wrap, 10000}};
    const auto layout = Layout::of(story(std::string(passage) + std::string(passage)), {frame});
    bool isLeft = false;
    bool isRight = false;
    for (const PlacedGlyph& glyph : layout->contents(0).glyphs) {
      const Rect ink = glyph.matrix.mapBox(glyph.face->outline(glyph.glyph).box);
      if (ink.isEmpty()) continue;
      EXPECT_GT(length(ink.centre() - RealPoint{450000, -300000}), 150000) << int(wrap);
      const bool isBeside = ink.bottom < -200000 && ink.top > -400000;
      isLeft |= isBeside && ink.left < 300000;
      isRight |= isBeside && ink.right > 600000;
    }
    using enum Wrap;
    EXPECT_EQ(isLeft, wrap != contourRight && wrap != boxRight && wrap != boxAboveAndBelow);
    EXPECT_EQ(isRight, wrap != contourLeft && wrap != boxLeft && wrap != boxAboveAndBelow);
  }
}

TEST(Layout, TextOfOneColumnTakesNoNoticeOfAPictureInTheOther) {
  Frame frame = box(900000, 600000);
  frame.columns = {{{400000, 100000}, {400000, 0}}, true};
  std::string words;
  for (int i = 0; i < 8; ++i) words += passage;
  const auto lettersBeside = [&](bool isPictureAtLeft) {
    const auto layout = Layout::of(story(words), {frame});
    int count = 0;
    for (const PlacedGlyph& glyph : layout->contents(0).glyphs) {
      const Rect ink = glyph.matrix.mapBox(glyph.face->outline(glyph.glyph).box);
      count += !ink.isEmpty() && (ink.left > 450000) == isPictureAtLeft && ink.top < -150000 &&
               ink.bottom > -300000;
    }
    return count;
  };
  for (const bool isAtLeft : {true, false}) {
    frame.obstacles.clear();
    const int usual = lettersBeside(isAtLeft);
    ASSERT_GT(usual, 0);
    const Point middle{isAtLeft ? 200000 : 700000, -200000};
    for (const Wrap wrap : {Wrap::contourLeft, Wrap::boxRight, Wrap::boxAboveAndBelow}) {
      frame.obstacles = {{circle(middle, 150000), wrap, 10000}};
      EXPECT_GT(lettersBeside(isAtLeft), usual / 2) << int(wrap) << isAtLeft;
    }
  }
}

TEST(Layout, FlowsBesideAPictureAsInANarrowerFrame) {
  const auto shaped = [](std::string_view words, const ParagraphFormat& format) {
    return Story::of(words, noto(), format);
  };
  ParagraphFormat list, initial, indented, numbered, contents;
  list.bullet.isOn = true;
  list.indents = {.first = 50000, .left = 50000};
  initial.dropCap = {.isOn = true, .lines = 2, .distance = 5000};
  indented.indents.first = 40000;
  numbered.indents.left = 60000;
  contents.tabs.stops = {{850000, TabAlignment::right, true}};
  const std::string steps = "1.\t" + std::string(passage);
  constexpr int width = 900000, wide = 300000, height = 900000;
  for (const auto& text :
       {shaped(passage, list), shaped(passage, initial), shaped(passage, indented),
        shaped(steps, numbered), shaped("Screws\t12\nBrackets\t14", contents)}) {
    const auto narrower = Layout::of(text, {box(width - wide, height)})->contents(0).glyphs;
    for (const int left : {0, width - wide}) {
      // Tab stops count from the edge of the column, wherever pictures are.
      if (left == 0 && text->paragraphCount() > 1) continue;
      Frame frame = box(width, height);
      const Rect picture{left, 0, left + wide, -height};
      frame.obstacles = {
          {std::make_shared<const geometry::Path>(geometry::rectangle(picture)), Wrap::boxBoth, 0}};
      const auto beside = Layout::of(text, {frame})->contents(0).glyphs;
      ASSERT_EQ(beside.size(), narrower.size()) << text->text();
      for (std::size_t i = 0; i < beside.size(); ++i) {
        ASSERT_NEAR(beside[i].matrix.c, narrower[i].matrix.c + (left == 0 ? wide : 0), 3)
            << text->text({i > 0 ? beside[i].position : 0, text->length()});
        ASSERT_NEAR(beside[i].matrix.f, narrower[i].matrix.f, 3);
      }
    }
  }
}

TEST(Layout, LosesNoLettersAndPutsNoneOnOthersOrOnPictures) {
  for (unsigned seed = 0; seed < 400; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    std::vector<Paragraph> paragraphs;
    for (int i = 0; i < 3; ++i) {
      ParagraphFormat format{.alignment = Alignment(below(6))};
      format.indents = {
          .right = below(3) * 20000, .first = below(4) * 20000, .left = below(4) * 20000};
      format.dropCap = {.isOn = below(4) == 0, .isHanging = below(4) == 0, .lines = 2 + below(3)};
      format.bullet.isOn = !format.dropCap.isOn && below(4) == 0;
      format.tabs.stops = {{200000 + below(40) * 10000, TabAlignment(below(4))}};
      const std::string_view words = i == 1 ? "Screws\t12\tNuts\t14 or more" : passage;
      const auto made = Story::of(words, noto(), format);
      paragraphs.push_back(made->paragraph(0));
    }
    constexpr int width = 800000;
    Frame frame = box(width, 9'000'000);
    frame.verticalAlignment = VerticalAlignment(below(4));
    const int left = below(8) * 100000 - 100000, top = -below(5) * 50000;
    const Rect picture{left, top, left + 100000 + below(4) * 100000, top - 250000};
    frame.obstacles = {
        {std::make_shared<const geometry::Path>(geometry::rectangle(picture)), Wrap::boxBoth, 0}};
    const auto layout = Layout::of(Story::of(paragraphs), {frame});
    ASSERT_FALSE(layout->overflows());
    constexpr int bearing = 6000;
    std::vector<Rect> letters;
    for (const PlacedGlyph& glyph : layout->contents(0).glyphs) {
      const Rect ink = glyph.matrix.mapBox(glyph.face->outline(glyph.glyph).box);
      if (ink.isEmpty()) continue;
      ASSERT_TRUE(ink.left > -bearing && ink.right < width + bearing);
      ASSERT_FALSE(picture.grown(-bearing).contains(rounded(ink.centre())));
      for (const Rect& other : letters) {
        const auto across = std::min(other.right, ink.right) - std::max(other.left, ink.left);
        const auto up = std::min(other.top, ink.top) - std::max(other.bottom, ink.bottom);
        ASSERT_FALSE(up > bearing && 2 * across > std::min(other.width(), ink.width()));
      }
      letters.push_back(ink);
    }
  }
}

TEST(Layout, PutsNoSingleLettersBesideObstacles) {
  const auto lines = [&](std::string_view words) {
    Frame frame = box(400000, 300000);
    const Rect wall{90000, 0, 400000, -100000};
    frame.obstacles = {
        {std::make_shared<const geometry::Path>(geometry::rectangle(wall)), Wrap::boxBoth, 0}};
    return linesOf(*Layout::of(story(words), {frame}));
  };
  EXPECT_THAT(lines("It is a bolt of steel"), ElementsAre("It is", "a bolt of steel"));
  EXPECT_THAT(lines("It"), ElementsAre("It")) << "all that there is";
  EXPECT_THAT(lines("It\u2028is a bolt"), ElementsAre("It", "is a", "bolt"));
}

TEST(Layout, FillsShapes) {
  Frame frame;
  frame.kind = Frame::Kind::shape;
  frame.path = circle({500000, -500000}, 500000);
  const auto highest = [](const Layout& layout) {
    return layout.lines(0).front().start.y + layout.lines(0).front().ascent;
  };
  using enum VerticalAlignment;
  for (const VerticalAlignment alignment : {top, centre, bottom, full}) {
    frame.verticalAlignment = alignment;
    for (const std::string& words :
         {std::string(passage), std::string(passage) + " " + std::string(passage)}) {
      const auto layout = Layout::of(story(words), {frame});
      EXPECT_FALSE(layout->overflows());
      const auto lines = layout->lines(0);
      for (const Line& line : lines) {
        for (const RealPoint end : {line.start, line.end})
          EXPECT_LE(length(end - RealPoint{500000, -500000}), 500000 + 300) << int(alignment);
      }
      const double below = 1000000 + lines.back().start.y + lines.back().descent;
      if (alignment == centre) EXPECT_NEAR(-highest(*layout), below, 2000);
      if (alignment == bottom) EXPECT_LT(below, -highest(*layout) / 3);
    }
  }
  frame.verticalAlignment = centre;
  const auto linked = Layout::of(story("Start\fStop"), {frame, frame});
  EXPECT_NEAR(linked->lines(0)[0].start.y, linked->lines(1)[0].start.y, 2000);
}

TEST(Layout, WritesAlongCurves) {
  Frame frame;
  frame.kind = Frame::Kind::curve;
  frame.path = circle({0, 0}, 300000);
  const auto text = story("around");
  const auto place = [&](Caret caret) {
    return Layout::of(text, {frame})->caretLine(caret).value();
  };
  // Outside, centred at the top, read from left to right.
  EXPECT_NEAR(length(place({0}).base), 300000, 100);
  EXPECT_GT(length(place({0}).head), 330000);
  EXPECT_LT(place({0}).base.x, -50000);
  EXPECT_NEAR(place({0}).base.x, -place({6, true}).base.x, 100);
  EXPECT_GT(place({0}).base.y, 200000);

  frame.fit.placement = int(FITTEXTDATA::ClosedPlacement::bottom);
  frame.fit.isOnOtherSide = true;
  EXPECT_LT(length(place({0}).head), 270000) << "inside";
  EXPECT_LT(place({0}).base.x, -50000);
  EXPECT_LT(place({0}).base.y, -200000);

  // Over the ridge of a roof it stands in the middle, unless it is to keep to one side of that.
  auto roof = std::make_shared<geometry::Path>();
  roof->moveTo({-300000, 0});
  roof->lineTo({0, 300000});
  roof->lineTo({300000, 0});
  Frame above{.kind = Frame::Kind::curve, .path = roof};
  above.fit.placement = int(FITTEXTDATA::OpenPlacement::middle);
  for (const bool avoidsCorners : {false, true}) {
    above.fit.avoidsCorners = avoidsCorners;
    const auto laid = Layout::of(text, {above});
    const double begin = laid->caretLine({0})->base.x, end = laid->caretLine({6, true})->base.x;
    EXPECT_EQ(begin * end > 0, avoidsCorners);
    if (!avoidsCorners) EXPECT_NEAR(begin, -end, 100);
  }

  // What is longer than the curve goes on in the next frame.
  const auto layout = Layout::of(story(passage), {frame, box(900000, 900000)});
  EXPECT_EQ(layout->lines(0).size(), 1u);
  EXPECT_FALSE(layout->overflows());
  frame.isEndless = true;
  EXPECT_EQ(Layout::of(story(passage), {frame})->lines(0).size(), 1u);
}

TEST(Layout, DividesWords) {  // by the patterns of the package hyphen-en-us
  const auto lines = [](std::string_view text, bool isOn) {
    const auto hyphenated = with(story(text), {0, 0}, {Field::hyphenation}, [&](auto& change) {
      change.paragraph.hyphenation = {.isOn = isOn, .zone = 20000};
    });
    return linesOf(*Layout::of(hyphenated, {box(250000, 900000)}));
  };
  EXPECT_THAT(lines("the illustration", false), ElementsAre("the", "illustration"));
  EXPECT_THAT(lines("the illustration", true), ElementsAre("the illustra", "tion"));
  EXPECT_THAT(lines("the illu\u00ADstration", false), ElementsAre("the illu\u00AD", "stration"));
  EXPECT_THAT(lines("the Illustration", true), ElementsAre("the", "Illustration"));
}

TEST(Layout, PutsBulletsAndDropCapsBesideTheText) {
  auto text = with(story(passage), {0, 0},
                   {Field::bullet, Field::bulletIndent, Field::firstIndent, Field::leftIndent},
                   [](TXT_SetAttributes& change) {
                     change.paragraph.bullet.isOn = true;
                     change.paragraph.indents = {.bullet = 10000, .first = 50000, .left = 50000};
                   });
  auto layout = Layout::of(text, {box(900000, 900000)});
  const PlacedGlyph bullet = layout->contents(0).glyphs.front();
  EXPECT_EQ(bullet.length, 0);
  EXPECT_NEAR(bullet.matrix.c, 10000, 3);
  for (const Line& line : layout->lines(0)) EXPECT_NEAR(line.start.x, 50000, 3);
  const auto centred = [](TXT_SetAttributes& change) {
    change.paragraph.alignment = Alignment::centre;
  };
  layout = Layout::of(with(text, {0, 0}, {Field::alignment}, centred), {box(9000000, 900000)});
  EXPECT_GT(layout->lines(0)[0].start.x, 1000000);
  EXPECT_NEAR(layout->contents(0).glyphs.front().matrix.c, layout->lines(0)[0].start.x - 40000, 3);

  text = with(story(passage), {0, 0}, {Field::dropCap}, [](TXT_SetAttributes& change) {
    change.paragraph.dropCap = {.isOn = true, .lines = 2, .distance = 5000};
  });
  layout = Layout::of(text, {box(900000, 900000)});
  const auto lines = layout->lines(0);
  EXPECT_EQ(lines[0].range.begin, 1);
  EXPECT_GT(lines[0].start.x, 60000);
  EXPECT_EQ(lines[0].start.x, lines[1].start.x);
  EXPECT_EQ(lines[2].start.x, 0);
  const PlacedGlyph cap = layout->contents(0).glyphs.front();
  EXPECT_NEAR(cap.matrix.f, lines[1].start.y, 3);
  EXPECT_EQ(layout->caretAt(0, {5000, -30000}), (Caret{0}));

  const auto listed = with(text, {0, 0}, {Field::bullet},
                           [](TXT_SetAttributes& change) { change.paragraph.bullet.isOn = true; });
  EXPECT_EQ(Layout::of(listed, {box(900000, 900000)})->lines(0)[0].range.begin, 0);

  // A blank, a tab or a break is none.
  for (const std::string_view unseen : {" ", "\t", "\u2028"})
    EXPECT_EQ(Layout::of(text->replace({0, 0}, unseen).story, {box(900000, 900000)})
                  ->lines(0)[0]
                  .range.begin,
              0);

  Frame below = box(900000, 900000);
  below.obstacles = {
      {std::make_shared<const geometry::Path>(geometry::rectangle({0, 0, 900000, -300000}))}};
  layout = Layout::of(text, {below});
  EXPECT_LT(layout->lines(0)[0].start.y, -300000);
  EXPECT_NEAR(layout->contents(0).glyphs.front().matrix.f, layout->lines(0)[1].start.y, 3);
}

// The words before the break leave its line some room in the first column, or none.
TEST(Layout, BeginsParagraphsWhereTheirColumnBreaksLead) {
  Frame frame = box(900000, 300000);
  frame.columns = {{{1, 0}, {1, 0}, {1, 0}}, true};
  for (const int lines : {1, 2, 3, 4, 5}) {
    std::string before;
    for (int i = 0; i < lines; ++i) before += "nut\n";
    const int start = int(before.size());
    for (const Field effect : {Field::bullet, Field::dropCap}) {
      const auto text =
          with(story(before + "\fbolt"), {start, start}, {effect}, [&](TXT_SetAttributes& change) {
            change.paragraph.bullet.isOn = change.paragraph.dropCap.isOn = true;
          });
      const auto layout = Layout::of(text, {frame});
      const PlacedGlyph& first = layout->contents(0).glyphs[std::size_t(3 * lines)];
      EXPECT_EQ(first.sign != 0, effect == Field::bullet);
      EXPECT_NEAR(first.matrix.c, 300000, 9000) << lines;
      EXPECT_EQ(layout->lines(0).back().column, 1) << lines;
      EXPECT_GE(layout->caretLine({start})->foot.y, -frame.height);
      EXPECT_EQ(layout->step({start + 3}, Step::lineStart).position, start + 1);
    }
  }
}

TEST(Layout, ShowsTheTextWhereADropCapWouldLeaveItNoRoom) {
  const auto text = with(story(passage), {0, 0}, {Field::dropCap, Field::rightIndent},
                         [](TXT_SetAttributes& change) {
                           change.paragraph.dropCap = {.isOn = true, .isHanging = true};
                           change.paragraph.indents.right = 100000;
                         });
  for (int width = 150000; width < 500000; width += 10000)
    EXPECT_FALSE(Layout::of(text, {box(width, 9000000)})->overflows()) << width;
}

TEST(Layout, MovesTextVerticallyInItsFrame) {
  const auto firstAndLast = [](VerticalAlignment alignment) {
    Frame frame = box(900000, 900000);
    frame.verticalAlignment = alignment;
    const auto layout = Layout::of(story("one\ntwo\nthree"), {frame});
    const auto lines = layout->lines(0);
    EXPECT_EQ(layout->caretAt(0, lines[1].start).position, 4);
    return std::pair(lines[0].start.y + lines[0].ascent, lines[2].start.y + lines[2].descent);
  };
  EXPECT_NEAR(firstAndLast(VerticalAlignment::top).first, 0, 2);
  EXPECT_NEAR(firstAndLast(VerticalAlignment::bottom).second, -900000, 2);
  const auto [top, bottom] = firstAndLast(VerticalAlignment::centre);
  EXPECT_NEAR(top + bottom, -900000, 4);
  EXPECT_NEAR(firstAndLast(VerticalAlignment::full).first, 0, 2);
  EXPECT_NEAR(firstAndLast(VerticalAlignment::full).second, -900000, 2);
}

TEST(Layout, KeepsProhibitedCharactersFromTheStartOfLines) {
  // Ten ideographs, then a full stop that would begin the second line.
  const auto text = story("一二三四五六七八九十。一二");
  const double letter = Layout::of(text, {Frame{}})->lines(0)[0].end.x / 13;
  const auto lines = linesOf(*Layout::of(text, {box(int(letter * 10.5), 900000)}));
  EXPECT_THAT(lines, ElementsAre("一二三四五六七八九", "十。一二"));

  auto rules = std::make_shared<LineBreakRules>();
  rules->of("ja")->notAtEnd = U"八九";
  auto own = with(text, {0, 13}, {Field::language, Field::lineBreakRules}, [&](auto& change) {
    change.character.language = "ja";
    change.rules = rules;
  });
  EXPECT_EQ(linesOf(*Layout::of(own, {box(int(letter * 10.5), 900000)}))[0], "一二三四五六七");
  rules = std::make_shared<LineBreakRules>();
  rules->of("ja")->hanging = U"。";
  own = with(own, {0, 0}, {Field::lineBreakRules}, [&](auto& change) { change.rules = rules; });
  EXPECT_EQ(linesOf(*Layout::of(own, {box(int(letter * 10.5), 900000)}))[0],
            "一二三四五六七八九十。");
}

TEST(Layout, TakesCommasFromTheFontOfTheLettersBesideThem) {
  // Several installed fonts have them, for scripts that set them elsewhere.
  for (const char* words : {"前に、モ。", "「前に」", "前「ISO」"}) {
    const auto layout = Layout::of(story(words), {Frame{}});
    const fonts::Face* const face = layout->contents(0).glyphs[1].face;
    for (const PlacedGlyph& glyph : layout->contents(0).glyphs) {
      const bool isLatin = layout->story()->characterAt(glyph.position) < 0x80;
      EXPECT_EQ(glyph.face == face, !isLatin) << words;
    }
  }
}

TEST(Layout, TakesLettersFromAFontThatHasTheirAccentsToo) {
  CharacterFormat format = noto();
  for (Type& type : format.types) type.family = "DejaVu Serif";
  const auto layout = Layout::of(Story::of("v\u20D7 e\u0301", format, {}), {Frame{}});
  for (const PlacedGlyph& glyph : layout->contents(0).glyphs) {
    EXPECT_NE(glyph.glyph, 0);
    EXPECT_EQ(glyph.face->family() == "DejaVu Serif", glyph.position > 2);
  }
}

TEST(Layout, WritesVertically) {
  const auto text = with(story("一二三四"), {0, 0}, {Field::verticalWriting},
                         [](TXT_SetAttributes& change) { change.isVertical = true; });
  const auto layout = Layout::of(text, {box(400000, 100000)});
  const auto glyphs = layout->contents(0).glyphs;
  ASSERT_EQ(glyphs.size(), 4u);
  const auto middle = [&](int i) {
    return glyphs[i].matrix.mapBox(glyphs[i].face->outline(glyphs[i].glyph).box).centre();
  };
  EXPECT_GT(middle(0).x, 340000) << "the first line stands at the right";
  EXPECT_LT(middle(1).y, middle(0).y - 20000);
  EXPECT_NEAR(middle(1).x, middle(0).x, 500);
  EXPECT_LT(middle(2).x, middle(0).x - 40000);
  EXPECT_GT(glyphs[0].matrix.a, 0) << "letters stand upright";

  // The long dash runs down, and the comma stays small, whatever the font has for them.
  const auto signs = Layout::of(text->replace({0, 4}, "モー、").story, {box(400000, 400000)});
  const auto boxes = signs->contents(0).glyphs;
  ASSERT_EQ(boxes.size(), 3u);
  const auto sizeOf = [](const PlacedGlyph& glyph) {
    return glyph.matrix.mapBox(glyph.face->outline(glyph.glyph).box);
  };
  EXPECT_GT(sizeOf(boxes[1]).height(), 4 * sizeOf(boxes[1]).width());
  EXPECT_LT(sizeOf(boxes[2]).height(), 20000);
}

TEST(Layout, DrawsWhatTheFormatsSay) {
  const auto glyphsOf = [](const std::shared_ptr<const Story>& text) {
    return Layout::of(text, {Frame{}})->contents(0).glyphs;
  };
  const auto plain = story("office");
  EXPECT_EQ(glyphsOf(plain).size(), 4u) << "ffi is one glyph";
  const auto spaced = with(plain, {0, 6}, {Field::kerning},
                           [](TXT_SetAttributes& change) { change.character.kerning = whole / 2; });
  EXPECT_EQ(glyphsOf(spaced).size(), 6u);
  const auto coloured = with(plain, {2, 3}, {Field::fill}, [](TXT_SetAttributes& change) {
    change.character.fill = std::make_shared<const fills::Fill>(colour::Colour::black());
  });
  const auto parts = glyphsOf(coloured);
  ASSERT_EQ(parts.size(), 6u) << "letters of different colours stay apart";
  EXPECT_TRUE(parts[2].format->fill);
  EXPECT_FALSE(parts[3].format->fill);

  const auto turned =
      with(story("a"), {0, 1}, {Field::angle, Field::verticalShift}, [](auto& change) {
        change.character.angle = toAngle(90);
        change.character.verticalShift = whole;
      });
  const Matrix matrix = glyphsOf(turned)[0].matrix;
  EXPECT_NEAR(matrix.a, 0, 1e-9);
  EXPECT_GT(matrix.d, 0);
  EXPECT_NEAR(matrix.f, fromPoints(12), 3);

  const auto lined =
      with(story("two words"), {0, 9}, {Field::underline, Field::strikeout}, [](auto& c) {
        c.character.types[0].underline = LineKind::thinWords;
        c.character.types[0].strikeout = LineKind::doubled;
      });
  const auto lines = Layout::of(lined, {Frame{}})->contents(0).decorations;
  EXPECT_EQ(lines.size(), 4u) << "two under the words, two through all";
  EXPECT_LT(lines[0].outline.pointBox().top, 0);
  EXPECT_GT(lines[2].outline.pointBox().bottom, 0);
}
