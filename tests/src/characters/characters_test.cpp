// Characters chosen in the panel, typed, placed and made.
#include "application/text/OnscreenText.h"
#include "document/DocumentData.h"
#include "document/TUSR.h"
#include "fonts/Library.h"
#include "harness/User.h"
#include "module/characters/SymbolInfo.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/FontCharacter.h"
#include "names/dialogs/InsertCharacter.h"
#include "src/states/Hand.h"
#include "windows/controls/CListBox.h"

namespace {

namespace ui = dialogs::InsertCharacter;

class Characters : public testing::Test {
 protected:
  void SetUp() override {
    program.frame().MoveWindow({0, 0, 1280, 800});
    ASSERT_TRUE(program.command(cmd::insertCharacter));
    program.settle();
    panel = program.frame().dockerWindow(dockerIds::insertCharacter);
    ASSERT_TRUE(panel);
  }

  void choose(char32_t character) {
    panel->GetDlgItem(ui::code)->SetWindowText(std::to_string(std::uint32_t(character)));
    program.settle();
    ASSERT_EQ(symbolInfo().character(), character);
  }
  void press(int button) {
    const PixelRect box = panel->GetDlgItem(button)->GetClientRect();
    test_input::click(*panel->GetDlgItem(button), {box.right / 2, box.bottom / 2});
    program.settle();
  }

  RunningProgram program;
  Hand hand{program};
  CWnd* panel = nullptr;
};

TEST_F(Characters, AreTypedInTheirFontOrPlacedAsCurves) {
  choose(U'§');
  press(ui::insert);
  ASSERT_EQ(hand.objects().size(), 1u);
  EXPECT_EQ(hand.objects()[0]->pathType, document::PathType::curve);
  // In the size of 144 pt a paragraph sign is some 4 cm high.
  EXPECT_NEAR(hand.boxOf(0).height(), 400'000, 100'000);
  ASSERT_TRUE(program.command(cmd::undo));

  ASSERT_TRUE(program.command(cmd::textTool));
  hand.click(at(0, 0));
  test_input::type(program.view(), "Art. ");
  press(ui::insert);
  test_input::type(program.view(), " 5");
  program.settle();
  EXPECT_EQ(wordsIn(OnscreenText::current()->frame()), "Art. § 5");
  // One font, as the panel shows the text's own.
  TEXT& words = OnscreenText::current()->stream();
  words.Select({0, 8});
  EXPECT_TRUE(words.GetSelectionAttributes().has(text::Field::family));
}

TEST_F(Characters, ADraggedOneFallsWhereTheButtonIsLetGo) {
  choose(U'A');
  CWnd& grid = *panel->GetDlgItem(ui::grid);
  ASSERT_GE(symbolInfo().chosen, 0);
  const Point to = at(30, 20);
  test_input::press(grid, {5, 5});
  test_input::move(grid, {-40, 5});
  hand.move(at(0, 0));
  hand.move(to);
  hand.release(to);
  ASSERT_EQ(hand.objects().size(), 1u);
  EXPECT_NEAR(hand.boxOf(0).centre().x, to.x, 2 * hand.pixel());
  EXPECT_NEAR(hand.boxOf(0).centre().y, to.y, 2 * hand.pixel());
}

TEST_F(Characters, OneIsRepeatedOverThePageInOneStep) {
  choose(U'A');
  press(ui::tile);
  press(ui::insert);
  // One inch apart on A4, sideways.
  EXPECT_EQ(hand.objects().size(), 11u * 8u);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(hand.objects().empty());
}

TEST_F(Characters, AnObjectBecomesOneOfACopyOfTheFont) {
  ASSERT_TRUE(program.command(cmd::ellipseTool));
  hand.drag(at(-20, -10), at(20, 10));
  User user(program.frame());
  for (const char32_t code : {U'\uE000', U'\uE001'}) {
    SCOPED_TRACE(std::uint32_t(code));
    std::string family;
    user.inDialog([&](CDialog& dialog) {
      CListBox& list = *dialog.GetDlgItem<CListBox>(dialogs::FontCharacter::fonts);
      const int place = list.FindString("DejaVu Sans");
      ASSERT_GE(place, 0);
      list.SetCurSel(place);
      test_input::keyInDialog(VK_RETURN);
    });
    ASSERT_TRUE(program.command(cmd::createFontSymbol));
    program.settle();
    const auto font = fonts::Face::open(program.home() / "data/fonts/DejaVu Sans Custom.ttf");
    ASSERT_TRUE(font) << font.result().reason();
    EXPECT_EQ((*font)->family(), "DejaVu Sans Custom");
    EXPECT_TRUE((*font)->has(U'A'));
    ASSERT_TRUE((*font)->has(code));
    const Rect shape = (*font)->outline((*font)->glyph(code)).box;
    EXPECT_NEAR(shape.height(), (*font)->metrics().capitalHeight, fonts::em / 500);
    EXPECT_NEAR(shape.width(), 2 * shape.height(), fonts::em / 40);
    EXPECT_EQ(symbolInfo().character(), code);
  }
}

}  // namespace
