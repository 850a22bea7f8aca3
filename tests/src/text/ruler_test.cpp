// The ruler above a text that is being edited.
#include <gmock/gmock.h>

#include "document/operations/Transforms.h"
#include "src/text/Writing.h"
#include "tools/text/TextEditing.h"

namespace writing {
namespace {

// Drags marks on the ruler window and reads the result from the attributes of the text being
// edited, or from its layout. The fixture opens a text 80 mm wide, and places along the ruler are
// millimetres from its left edge, while heights are pixels from the upper edge of the view. The
// height of a press decides which mark is taken. Since the ruler belongs to the editing, tests
// that begin to edit anew look its window up again.
constexpr std::int32_t mm = unitsPerMillimetre;

// Holds the window found above the open text. The pointer isn't owned and is good for as long as
// that ruler stands.
class TextRulerTest : public Writing {
 protected:
  void SetUp() override {
    writeIn(at(-40, 20), at(40, -20), "Bolt\tM8");
    ruler = CWnd::WindowFromPoint(onScreen(10, -8));
  }
  /// So far from the left edge of the text, and from the upper edge of the view.
  PixelPoint onScreen(int millimetres, int down) {
    const int x = program.view().zoom().toPixels(at(millimetres - 40, 0)).x;
    return program.view().ClientToScreen({x, down});
  }
  // Moves sideways first and then up or down, so a mark reaches its new place before it can leave
  // the ruler. The messages go to the ruler even where the place is outside it, as they do while a
  // window has captured the mouse.
  void drag(int from, int down, int to, int toDown) {
    const auto place = [&](int x, int y) { return ruler->ScreenToClient(onScreen(x, y)); };
    test_input::press(*ruler, place(from, down));
    test_input::move(*ruler, place(to, down));
    test_input::move(*ruler, place(to, toDown));
    test_input::release(*ruler, place(to, toDown));
    program.settle();
  }
  const text::ParagraphFormat& now() { return GetCurrentTextAttributes(document()).paragraph; }

  CWnd* ruler = nullptr;
};

TEST_F(TextRulerTest, MovesIndentsAndTabStopsWithTheMouse) {
  drag(30, -8, 30, -8);
  ASSERT_EQ(now().tabs.stops.size(), 1u);
  EXPECT_NEAR(now().tabs.stops[0].position, 30 * mm, mm);
  drag(30, -8, 50, -8);
  EXPECT_NEAR(now().tabs.stops[0].position, 50 * mm, mm);
  drag(50, -8, 50, 60);
  EXPECT_TRUE(now().tabs.stops.empty()) << "dragged off";

  drag(0, -18, 10, -18);
  EXPECT_NEAR(now().indents.first, 10 * mm, mm);
  EXPECT_EQ(now().indents.left, 0);
  drag(0, -1, 5, -1);
  EXPECT_NEAR(now().indents.first, 15 * mm, mm) << "together";
  EXPECT_NEAR(now().indents.left, 5 * mm, mm);
  drag(15, -18, 0, -18);
  // The first line is at 0 now and the left indent at 5. Moving both by 4 to the left would put
  // the first line outside the frame, so nothing moves.
  drag(5, -1, 1, -1);
  EXPECT_NEAR(now().indents.left, 5 * mm, mm) << "the first line is at the edge already";
  drag(80, -2, 70, -2);
  EXPECT_NEAR(now().indents.right, 10 * mm, mm);
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(now().indents.right, 0);

  ASSERT_TRUE(program.command(pickTool));
  program.settle();
  EXPECT_NE(CWnd::WindowFromPoint(onScreen(10, -8)), ruler);
}

TEST_F(TextRulerTest, LeavesParagraphsWhatIsNotMoved) {
  type("\r\t2");
  ASSERT_TRUE(program.command(cmd::increaseIndent));
  // An empty stop to replace means that this one is added. It goes to the second paragraph, where
  // the caret is, so the paragraphs differ in indent and stops before both are selected.
  ASSERT_TRUE(ApplyTextAttributes(document(), eachTabStop({}, text::TabStop{60 * mm})));
  const auto own = [&](int paragraph) { return *edited().story()->paragraph(paragraph).format; };
  const std::int32_t indent = own(1).indents.left;
  ASSERT_GT(indent, 0);
  hand.key('A', {.control = true});
  ASSERT_EQ(edited().GetSelection().length(), edited().story()->length());
  drag(80, -2, 70, -2);
  drag(30, -8, 30, -8);
  for (const int paragraph : {0, 1}) {
    EXPECT_NEAR(own(paragraph).indents.right, 10 * mm, mm);
    // Paragraph 0 stays at 0 and paragraph 1 keeps its indent. The click at 30 gives both one more
    // stop, which makes 1 and 2.
    EXPECT_EQ(own(paragraph).indents.left, paragraph * indent);
    EXPECT_EQ(own(paragraph).tabs.stops.size(), paragraph + 1u);
  }
}

TEST_F(TextRulerTest, MovesTheBulletAndGivesTheKeyboardBack) {
  ASSERT_TRUE(program.command(cmd::bulletedList));
  ASSERT_TRUE(program.command(cmd::increaseIndent));
  program.settle();
  // Whole millimetres, rounded down, which is near enough to take hold of the mark. The larger
  // indent before has moved the bullet away from the edge.
  const int place = now().indents.bullet / mm;
  ASSERT_GT(place, 1);
  const text::Indents before = now().indents;
  drag(place, -10, place + 2, -10);
  EXPECT_NEAR(now().indents.bullet, (place + 2) * mm, mm);
  EXPECT_EQ(now().indents.left, before.left);
  // A click on a mark changes nothing.
  ruler->SetFocus();
  drag(80, -2, 80, -2);
  EXPECT_EQ(CWnd::GetFocus(), &program.view());
}

TEST_F(TextRulerTest, MovesGuttersAndLeavesEqualColumnsEqual) {
  // Lists widths and gutters in turn, in whole millimetres. The gutter behind the last column
  // separates nothing and is dropped.
  const auto widths = [&] {
    std::vector<int> found;
    for (const auto& column : edited().layout()->columns(0).columns) {
      found.push_back(int(std::lround(double(column.width) / mm)));
      found.push_back(int(std::lround(double(column.gutter) / mm)));
    }
    found.pop_back();
    return found;
  };
  TXT_SetAttributes change;
  change.set = {text::Field::columns};
  change.columns = {.columns = {{35 * mm, 10 * mm}, {35 * mm, 10 * mm}}, .areEqual = false};
  ASSERT_TRUE(ApplyTextAttributes(document(), change));
  program.settle();
  ruler = CWnd::WindowFromPoint(onScreen(40, -8));
  drag(40, -8, 30, -8);
  EXPECT_THAT(widths(), testing::ElementsAre(25, 10, 45));
  // Near its left edge, at 25, the gutter isn't moved but widened. The edge goes 6 to the left
  // like the mouse: 25 - 6 = 19, 10 + 6 = 16, and the last column stays 45.
  drag(26, -8, 20, -8);
  EXPECT_THAT(widths(), testing::ElementsAre(19, 16, 45)) << "an edge";
  ASSERT_TRUE(program.command(undo));
  EXPECT_THAT(widths(), testing::ElementsAre(25, 10, 45));

  change.columns = {.columns = {{35 * mm, 10 * mm}, {35 * mm, 10 * mm}}, .areEqual = true};
  ASSERT_TRUE(ApplyTextAttributes(document(), change));
  program.settle();
  // Equal columns share the change. The edge goes 3 outwards and the other one follows, so the
  // gutter is 10 + 6 = 16 and the columns have (80 - 16) / 2 = 32 each.
  drag(44, -8, 47, -8);
  EXPECT_THAT(widths(), testing::ElementsAre(32, 16, 32));
}

TEST_F(TextRulerTest, TellsAnEnlargedTextAsItIsSeen) {
  const WNodeHandle text = OnscreenText::current()->frame();
  select({text});
  ASSERT_TRUE(LogDistortMatrix(document(), Matrix::scaling(0.5, 0.5, RealPoint(at(-40, 20)))));
  // 0.5 times 3.4 is 1.7, so the frame is seen 80 * 1.7 = 136 mm wide. The columns below fill just
  // that: 60 + 10 + 66.
  ASSERT_TRUE(LogDistortMatrix(document(), Matrix::scaling(3.4, 3.4, RealPoint(at(-40, 20)))));
  ASSERT_TRUE(tools::editText({text}));
  program.settle();
  ruler = CWnd::WindowFromPoint(onScreen(10, -8));
  drag(70, -8, 70, -8);
  drag(70, -8, 60, -8);
  ASSERT_EQ(now().tabs.stops.size(), 1u);
  EXPECT_EQ(now().tabs.stops[0].position, 60 * mm) << "a whole mark of the ruler";
  const auto placeOfLetter = [&](int position) {
    const auto line = edited().layout()->caretLine({position});
    // Without the shift of the matrix, this is the distance from where the text begins, as it is
    // seen.
    return matrixOfText(text).map(line->foot).x - matrixOfText(text).c;
  };
  EXPECT_NEAR(placeOfLetter(5), 60 * mm, 100);

  drag(0, -18, 10, -18);
  EXPECT_NEAR(placeOfLetter(0), 10 * mm, 100);
  TXT_SetAttributes change;
  change.set = {text::Field::columns};
  change.columns = {.columns = {{60 * mm, 10 * mm}, {66 * mm, 0}}, .areEqual = false};
  ASSERT_TRUE(ApplyTextAttributes(document(), change));
  program.settle();
  ruler = CWnd::WindowFromPoint(onScreen(65, -8));
  drag(65, -8, 55, -8);
  const auto& columns = GetCurrentTextAttributes(document()).columns.columns;
  EXPECT_NEAR(columns[0].width, 50 * mm, mm);
  EXPECT_NEAR(columns[0].gutter, 10 * mm, mm / 10);

  // Texts that were enlarged in other ways have the same then.
  const WNodeHandle other = writeIn(at(-40, -30), at(40, -60), "Nut\tM8");
  select({text, other});
  EXPECT_TRUE(GetCurrentTextAttributes(document()).has(text::Field::hyphenation));
  change.set = text::Fields::ofAllScripts(text::Field::size) |
               text::Fields{text::Field::tabs, text::Field::leftIndent, text::Field::bullet};
  for (text::Type& type : change.character.types) type.size = text::fromPoints(12);
  change.paragraph.tabs.stops = {{.position = 50 * mm}};
  change.paragraph.indents.left = 5 * mm;
  change.paragraph.bullet = {.isOn = true, .size = text::fromPoints(20)};
  ASSERT_TRUE(ApplyTextAttributes(document(), change));
  EXPECT_TRUE((change.set - GetCurrentTextAttributes(document()).set).isEmpty());
  const text::TabStop shown = GetCurrentTextAttributes(document()).paragraph.tabs.stops.front();
  // The stop is named by the place where it is seen. In the enlarged text 50 mm are kept as about
  // 29.4, so a comparison of kept numbers would miss it there.
  ASSERT_TRUE(
      ApplyTextAttributes(document(), eachTabStop(shown, text::TabStop{.position = 45 * mm})));
  for (const WNodeHandle& each : {text, other}) {
    const TXT_Attributes own = asShown(textOf(each)->story()->attributes({0, 1}), each);
    ASSERT_EQ(own.paragraph.tabs.stops.size(), 1u);
    EXPECT_NEAR(own.paragraph.tabs.stops.front().position, 45 * mm, 10);
  }
}

TEST_F(TextRulerTest, StandsUprightBesideVerticalText) {
  TXT_SetAttributes change;
  change.isVertical = true;
  change.set = {text::Field::verticalWriting};
  ASSERT_TRUE(ApplyTextAttributes(document(), change));
  program.settle();
  // Lines begin at the upper edge of the frame.
  const auto place = [&](int millimetres) {
    const int y = program.view().zoom().toPixels(at(0, 20 - millimetres)).y;
    return program.view().ClientToScreen({-8, y});
  };
  CWnd* const upright = CWnd::WindowFromPoint(place(10));
  test_input::click(*upright, upright->ScreenToClient(place(30)));
  program.settle();
  ASSERT_EQ(now().tabs.stops.size(), 1u);
  EXPECT_NEAR(now().tabs.stops[0].position, 30 * mm, mm);
}

}  // namespace
}  // namespace writing
