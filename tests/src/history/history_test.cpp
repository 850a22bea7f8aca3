// Going back and forth among the steps of a drawing.
#include "harness/User.h"
#include "module/frame/DockerEvents.h"
#include "module/history/HistoryRows.h"
#include "module/history/Steps.h"
#include "module/history/WUndoRedoDlg.h"
#include "names/dialogs/Steps.h"
#include "names/dialogs/UndoHistory.h"
#include "src/docview/Editing.h"
#include "src/states/Hand.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/CRowsCtrl.h"

namespace {

// Four squares with their left sides at 0, 20, 40 and 60 are drawn, each as a step of its own. So
// the number of boxes tells where in the history a test stands: four less the steps taken back.
class History : public Editing {
 protected:
  History() {
    for (int i = 0; i < 4; ++i) draw(square(20 * i, 0));
  }
};

}  // namespace

TEST_F(History, AnyStepIsOneClickAway) {
  namespace ui = dialogs::UndoHistory;
  ASSERT_TRUE(program.command(cmd::undoHistory));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::undoHistory));
  CRowsCtrl& rows = *panel.GetDlgItem<CRowsCtrl>(ui::steps);
  const auto click = [&](RowId row, test_input::Modifiers keys = {}) {
    const PixelRect place = rows.GetRowRect(row);
    test_input::click(rows, {place.left + 30, place.top + place.height() / 2},
                      test_input::Button::left, keys);
    program.settle();
  };
  // Rows count the steps done, with row 0 for the state before the first one. At least four are
  // needed here, since all - 2 below must not go under zero.
  const RowId all = HistoryRows::present();
  ASSERT_GE(all, 4u);
  EXPECT_THAT(rows.selectedRows(), testing::ElementsAre(all));
  EXPECT_EQ(HistoryRows().cell(all, 0).text, "Create rectangle");
  click(all - 2);
  EXPECT_EQ(boxes().size(), 2u);
  EXPECT_THAT(rows.selectedRows(), testing::ElementsAre(all - 2));
  click(0);
  EXPECT_TRUE(boxes().empty());
  // Shift would stretch the selection in a usual list. Here one row stays selected, because the
  // selection marks the present step.
  click(all, {.shift = true});
  EXPECT_EQ(boxes().size(), 4u);
  EXPECT_THAT(rows.selectedRows(), testing::ElementsAre(all));

  User user(program.frame());
  user.answers("Clear", IDYES);
  panel.GetDlgItem<CButton>(ui::clear)->Click();
  program.settle();
  EXPECT_FALSE(program.command(undo));
  EXPECT_EQ(boxes().size(), 4u);
}

TEST_F(History, ATextWithoutLettersIsNoPartOfWhatTheHistoryBeginsWith) {
  ASSERT_TRUE(program.command(cmd::undoHistory));
  ASSERT_TRUE(program.command(cmd::textTool));
  Hand hand(program);
  hand.click({0, -30 * mm});
  User user(program.frame());
  user.answers("Clear", IDYES);
  program.frame()
      .dockerWindow(dockerIds::undoHistory)
      ->GetDlgItem<CButton>(dialogs::UndoHistory::clear)
      ->Click();
  program.settle();
  // Escape ends the text that was still open, without a letter in it, while the history was
  // cleared. It must leave neither an object beside the four squares nor a step to take back.
  hand.key(VK_ESCAPE);
  EXPECT_EQ(hand.objects().size(), 4u);
  EXPECT_FALSE(program.command(undo));
}

TEST_F(History, AChosenStepIsMeantWhateverIsHalfDrawn) {
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  Hand(program).click({0, 0});
  // The dimension has just its first point and is not a step yet. Two steps back therefore means
  // two squares, which leaves 4 - 2 = 2.
  GoInHistory(2);
  EXPECT_EQ(boxes().size(), 2u);
}

TEST_F(History, TheListOfTheButtonTakesAllStepsDownToTheClickedOne) {
  WUndoRedoDlg list(drawing(), true);
  ASSERT_TRUE(list.Create(WUndoRedoDlg::layout, &program.frame()));
  CListBox& steps = *list.GetDlgItem<CListBox>(dialogs::Steps::steps);
  // Index 2 takes in the rows 0 to 2, so three steps. A changed selection just marks them; the
  // click is what ends the list.
  steps.SetCurSel(2);
  list.SendMessage(WM_COMMAND, {dialogs::Steps::steps, LBN_SELCHANGE});
  EXPECT_EQ(steps.GetSelItems().size(), 3u);
  EXPECT_FALSE(list.isDone());
  list.SendMessage(WM_COMMAND, {dialogs::Steps::steps, LBN_CLICKED});
  EXPECT_TRUE(list.isDone());
  ASSERT_EQ(list.chosen(), 3);

  GoInHistory(list.chosen());
  EXPECT_EQ(boxes().size(), 1u);
  // Positive numbers go back and negative ones forward: 4 - 3 = 1 box, then 1 + 2 = 3.
  GoInHistory(-2);
  EXPECT_EQ(boxes().size(), 3u);
}
