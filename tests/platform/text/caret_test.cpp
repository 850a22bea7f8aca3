#include <gmock/gmock.h>

#include "platform/text/support.h"

using namespace text;

namespace {

std::shared_ptr<const Layout> laid(std::string_view text, bool isRightToLeft = false,
                                   const Frame& frame = box(500000, 500000)) {
  ParagraphFormat format;
  format.isRightToLeft = isRightToLeft;
  return Layout::of(Story::of(text, noto(), format), {frame});
}

double x(const Layout& layout, Caret caret) {
  return layout.caretLine(caret).value().base.x;
}

RealPoint middle(const CaretLine& line) {
  return (line.foot + line.head) * 0.5;
}

}  // namespace

// A click on a caret must find it again, in any script and frame.
TEST(Caret, IsFoundWhereItStands) {
  Frame shape;
  shape.kind = Frame::Kind::shape;
  shape.path = circle({250000, -250000}, 250000);
  Frame curve;
  curve.kind = Frame::Kind::curve;
  curve.path = shape.path;
  for (const Frame& frame : {box(500000, 500000), Frame{}, shape, curve}) {
    for (const std::string_view text :
         {"office fittings é̂ and more text than one line takes", "אבג abc דהו 123 זחט",
          "نص عربي with English", "日本語の文章", "अनुच्छेद"}) {
      for (const bool isRightToLeft : {false, true}) {
        const auto layout = laid(text, isRightToLeft, frame);
        for (int i = 0; i <= layout->shownEnd(); ++i) {
          for (const bool isBehind : {false, true}) {
            const auto line = layout->caretLine({i, isBehind});
            if (!line) continue;
            const auto again = layout->caretLine(layout->caretAt(0, middle(*line)));
            ASSERT_TRUE(again);
            EXPECT_LT(length(again->base - line->base), 30) << text << " at " << i << isBehind;
          }
        }
      }
    }
  }
}

TEST(Caret, HasTwoPlacesWhereLinesAndDirectionsMeet) {
  const auto wrapped = laid("wwwwwwwwwwwwwwwwwwwwwwwwwwwwww");
  const int end = wrapped->lines(0)[0].range.end;
  const auto behind = wrapped->caretLine({end, true}).value();
  const auto before = wrapped->caretLine({end, false}).value();
  EXPECT_GT(behind.base.y, before.base.y + 10000);
  EXPECT_EQ(before.base.x, 0);

  // "abc" from the left, then Hebrew from its right end.
  const auto mixed = laid("abcאבג");
  EXPECT_LT(x(*mixed, {3, true}) + 20000, x(*mixed, {3, false}));
  EXPECT_NEAR(x(*mixed, {3, true}), x(*mixed, {6, true}), 2);
}

TEST(Caret, StandsInsideLigatures) {
  const auto layout = laid("fi");
  ASSERT_EQ(layout->contents(0).glyphs.size(), 1u);
  EXPECT_NEAR(x(*layout, {1}) * 2, x(*layout, {2, true}), 2);
}

TEST(Caret, SelectsWhatIsSeen) {
  // Logical "c ab" of a right-to-left word and its neighbours is two areas on the screen.
  const auto mixed = laid("abc אבג");
  EXPECT_EQ(mixed->selection({0, 7}, 0).size(), 1u);
  EXPECT_EQ(mixed->selection({2, 5}, 0).size(), 2u);
  const auto lines = laid("one\n\ntwo");
  const auto all = lines->selection({0, 8}, 0);
  ASSERT_EQ(all.size(), 3u) << "an empty paragraph shows that it is selected";
  EXPECT_NEAR(all[0][0].y, all[1][2].y, fromPoints(12));
  EXPECT_TRUE(lines->selection({3, 3}, 0).empty());
}

TEST(Caret, GoesWhereTheKeysSay) {
  using enum Step;
  const auto layout = laid("One two, three é̂x\nnext paragraph that is longer than a line\n\nend");
  const std::tuple<int, Step, int> cases[] = {
      {0, nextCharacter, 1},      {15, nextCharacter, 17},     {17, previousCharacter, 15},
      {18, nextCharacter, 19},    {19, previousCharacter, 18}, {0, nextWord, 4},
      {9, previousWord, 7},       {7, previousWord, 4},        {18, nextWord, 19},
      {5, paragraphStart, 0},     {5, paragraphEnd, 18},       {25, previousParagraph, 19},
      {19, previousParagraph, 0}, {5, nextParagraph, 19},      {5, textEnd, 65},
      {50, textStart, 0},         {65, nextCharacter, 65},     {0, previousCharacter, 0},
      {63, lineStart, 62},        {62, lineEnd, 65},           {25, frameEnd, 65}};
  for (const auto& [from, step, to] : cases) {
    EXPECT_EQ(layout->step({from}, step).position, to) << from << " by " << int(step);
  }

  // Up and down keep to one column through shorter lines.
  std::optional<double> goal;
  const double column = x(*layout, {30});
  Caret caret{30};
  std::vector<double> columns;
  for (const Step step : {lineDown, lineDown, lineDown, lineUp, lineUp, lineUp}) {
    caret = layout->step(caret, step, goal);
    columns.push_back(x(*layout, caret));
  }
  EXPECT_EQ(caret.position, 30);
  EXPECT_NEAR(columns[0], column, 20000);
  EXPECT_EQ(columns[1], 0) << "the empty paragraph";
}

TEST(Caret, GoesAsTheEyeSeesIt) {
  const auto layout = laid("ab אב cd");
  std::vector<double> places{x(*layout, {0})};
  Caret caret{0};
  for (int i = 0; i < 8; ++i) {
    caret = layout->step(caret, Step::right);
    places.push_back(x(*layout, caret));
  }
  for (int i = 1; i <= 8; ++i) EXPECT_GT(places[i], places[i - 1]) << i;
  EXPECT_EQ(caret.position, 8);
  for (int i = 7; i >= 0; --i) {
    caret = layout->step(caret, Step::left);
    EXPECT_NEAR(x(*layout, caret), places[i], 2) << i;
  }
}

TEST(Caret, PassesFromFrameToFrame) {
  const auto text = Story::of("one\ntwo\nthree", noto());
  const auto layout = Layout::of(text, {box(500000, 130000), box(500000, 130000)});
  EXPECT_EQ(layout->step({5}, Step::lineDown).position, 9);
  EXPECT_EQ(layout->step({9}, Step::lineUp).position, 5);
  EXPECT_EQ(layout->caretLine({9})->frame, 1);
  EXPECT_TRUE(layout->isOnText(0, {5000, -30000}));
  EXPECT_FALSE(layout->isOnText(0, {400000, -30000}));
}
