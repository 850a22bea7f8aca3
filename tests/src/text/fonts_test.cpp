// The font box, and the fields that stand beside it on the bar.
#include "application/Status.h"
#include "harness/OpenDrawing.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "module/selection/text/EditedText.h"
#include "module/text/TextValues.h"
#include "names/commands.h"
#include "names/dialogs/EditText.h"
#include "panels/FontSample.h"
#include "src/text/Writing.h"
#include "windows/controls/CEdit.h"

namespace writing {
namespace {

// Gives the tests a program window that is active and wide enough for the bar, because they type
// into its fields with the keyboard, as a user does.
struct Fonts : Writing {
  void SetUp() override {
    program.frame().MoveWindow({0, 0, 1400, 800});
    program.frame().SetActiveWindow();
    program.settle();
  }
  /// Past the toolbar.
  void goToFontBox() {
    // F6 goes from one part of the window to the next, and the second press reaches the font box.
    for (int i = 0; i < 2; ++i) hand.key(VK_F1 + 5);
  }
};

TEST_F(Fonts, ValuesOfTheBarWaitForEachOtherAndMakeOneStep) {
  const WNodeHandle text = writeAt(middle, "nut");
  // The family and the size are chosen together and differ from this in both, so a case that
  // applied just one of them would fail.
  const text::Type before = lookAt(text, 0).types[0];
  text::Type chosen = before;
  chosen.family = "Noto Serif";
  chosen.size = text::fromPoints(36);
  text::Type alsoBold = chosen;
  alsoBold.style.weight = 700;
  const struct {
    const char* what;
    std::function<void()> leave;
    text::Type after;
  } cases[] = {
      {"Enter", [&] { hand.key(VK_RETURN); }, chosen},
      {"the drawing", [&] { program.view().SetFocus(); }, chosen},
      {"a button", [&] { program.command(bold); }, alsoBold},
      {"Escape", [&] { hand.key(VK_ESCAPE); }, before},
      {"another text", [&] { document().TreeMgr()->ClearSel(); }, chosen},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    select({text});
    program.settle();
    const std::size_t steps = hand.steps();
    goToFontBox();
    // Left unfinished on purpose; the box completes it to "Noto Serif".
    type("noto seri");
    hand.key(VK_TAB);
    type("36");
    hand.key(VK_TAB);
    // Tab moves between the fields without applying anything, so the text still looks as before.
    EXPECT_EQ(lookAt(text, 0).types[0], before);
    each.leave();
    program.view().SetFocus();
    program.settle();
    EXPECT_EQ(lookAt(text, 0).types[0], each.after);
    // The comparison adds 1 where the look has changed and 0 after Escape, so family, size and
    // even bold together count as one step.
    ASSERT_EQ(hand.steps(), steps + (each.after != before));
    // After Escape there is no step of this round, and an undo would take back the writing of the
    // text itself.
    if (each.after != before) program.command(undo);
  }
}

TEST_F(Fonts, TheListBeginsWithThoseOfTheDrawingAndShowsWhatEachCanWrite) {
  const WNodeHandle text = writeAt(middle, "Hex nut\rWasher");
  // With nothing selected the sample is the word at the caret, which stands at the end of the last
  // line after typing.
  EXPECT_EQ(GetFontSample(document()), "Washer");
  edited().Select({0, 3});
  EXPECT_EQ(GetFontSample(document()), "Hex");
  text_values::change(text::Fields::ofAllScripts(text::Field::family),
                      [](TXT_Attributes& look) { look.character.types[0].family = "Missing"; });
  const framework::ChoiceField box = text_values::family();
  EXPECT_EQ(box.choices().front(), (framework::Choice{"Missing", "dialog-warning"}));
  // A name that is refused must leave the family as it was, even one that is itself missing.
  EXPECT_FALSE(box.type("No such font"));
  EXPECT_EQ(lookAt(text, 0).types[0].family, "Missing");

  // Draws a sample and copies its pixels, because the bitmap they belong to ends with the call.
  // Two samples can then be compared as plain lists.
  const auto ink = [](const char* family, const char* words) {
    const CBitmap sample = panels::fontSample(family, words, {200, 26}, 1);
    const auto pixels = sample.picture().pixels();
    return std::vector(pixels.begin(), pixels.end());
  };
  EXPECT_TRUE(ink("Missing", "Hex").empty());
  EXPECT_NE(ink("Noto Sans", "Hex"), ink("Noto Serif", "Hex"));
  EXPECT_NE(ink("Noto Sans", "Hex"), ink("Noto Sans", "nut"));
  // It has no Latin letters, and must not borrow them.
  EXPECT_EQ(ink("Noto Sans Thai", "Hex"), ink("Noto Sans Thai", "nut"));
  // Though neither can write "Hex", the two fonts must still be told apart by their samples.
  EXPECT_NE(ink("Noto Sans Thai", "Hex"), ink("Noto Serif Thai", "Hex"));
}

TEST_F(Fonts, ThatAreNotInstalledAreToldWhenTheirDrawingIsOpened) {
  writeAt(middle, "Hex nut");
  edited().Select({0, 3});
  text_values::change(text::Fields::ofAllScripts(text::Field::family),
                      [](TXT_Attributes& look) { look.character.types[0].family = "Missing"; });
  const std::string path = program.home() / "nut.plx";
  ASSERT_TRUE(document().DoSave(path));
  // The document is closed after saving, so the message must come from reading the file again.
  document().OnCloseDocument();
  ASSERT_TRUE(openDrawing(program, path));
  EXPECT_THAT(StatusGetMessageText(), testing::EndsWith(": Missing"));
}

TEST_F(Fonts, TheWindowForTheWordsHasTheSameBox) {
  constexpr int words = dialogs::EditText::words, fontBox = dialogs::EditText::family;
  const WNodeHandle text = writeAt(middle, "hex nut");
  const std::size_t steps = hand.steps();
  User user(program.view());
  // Arranged before the command, because the answers are given while the window is open.
  user.inDialog([&](CDialog& dialog) {
    // The plain question is about editing on the page; with true it counts the window as well.
    EXPECT_FALSE(CurrentlyEditingTextOnscreen(document()));
    EXPECT_TRUE(CurrentlyEditingTextOnscreen(document(), true));
    dialog.GetDlgItem<CEdit>(words)->SetSel({4, 7});
    dialog.SetDlgItemText(fontBox, "noto seri");
    // Setting the text from outside moves no focus, so the message that the box has been left is
    // sent by hand, and that makes it take the font.
    dialog.SendMessage(WM_COMMAND, {fontBox, CBN_KILLFOCUS});
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::editText));
  // Letters 4 to 6 are "nut". The space before them keeps its font, which shows that the selection
  // in the window was heeded.
  EXPECT_NE(lookAt(text, 3).types[0].family, "Noto Serif");
  EXPECT_EQ(lookAt(text, 4).types[0].family, "Noto Serif");
  EXPECT_EQ(hand.steps(), steps + 1);
}

}  // namespace
}  // namespace writing
