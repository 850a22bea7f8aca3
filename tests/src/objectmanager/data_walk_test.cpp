// Somebody who works in the table of object data without a plan.
#include <random>

#include "TestData.h"
#include "document/operations/ObjectData.h"
#include "harness/OpenDrawing.h"
#include "harness/Seeds.h"
#include "names/dialogs/DataSheet.h"
#include "src/docview/Walks.h"
#include "src/frame/Shapes.h"
#include "windows/controls/CSheetCtrl.h"
#include "windows/transfer/COleDataSource.h"

namespace {

namespace ui = dialogs::DataSheet;

// Drives the table of object data in a sample drawing with up to 200 random keys, texts, clipboard
// contents and commands, then undoes the whole history and expects the bytes from before. The seed
// is the test's parameter, so a walk that fails can be repeated. The arrays here are what the walk
// draws from.
constexpr int buttons[] = {ui::undo,      ui::undo,  ui::redo,  ui::cut,
                           ui::copyCells, ui::paste, ui::paste, ui::clearCells};
constexpr UINT columnCommands[] = {cmd::sumGroupMembers,         cmd::showColumnTotal,
                                   cmd::indentGroupMembers,      cmd::italicFixedValues,
                                   cmd::listSelectedObjectsOnly, cmd::list2GroupLevels};
constexpr const char* clips[] = {
    "",          "\t\t",          "7\t8\r\n\r\n\"a\tb\"\t",
    "1,5 kg\n-", "\"open\tquote", "01.02.2026\tx\ty\tz\t1\t2\t3\t4\t5\t6"};

class DataWalk : public WithShapes, public testing::WithParamInterface<int> {};

}  // namespace

TEST_P(DataWalk, IsUndoneToTheSameBytes) {
  ASSERT_TRUE(openDrawing(*program, std::string(testData) + "/../../../samples/bearing.plx"));
  ASSERT_TRUE(program->command(cmd::selectAllObjects));
  program->settle();
  // Kept from before the walk, so that both byte strings are made with the same last id.
  const document::NodeId lastId = drawing().snapshot().lastId;
  const std::string before = bytesOf(drawing().version(), lastId);
  std::mt19937 random{unsigned(GetParam())};
  const auto any = [&random](const auto& all) { return all[random() % std::size(all)]; };

  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(ui::sheet);
        // Return closes the dialog where the table has no use for it.
        for (int i = 0; i < 200 && dialog.GetSafeHwnd(); ++i) {
          // Of eight values, 0 to 2 press a cursor key, 3 types, 4 fills the clipboard, 5 and 6
          // press a button and 7 sends a column command.
          const unsigned action = random() % 8;
          if (action < 3) {
            test_input::key(sheet, any(std::array{VK_DOWN, VK_RIGHT, VK_UP, VK_LEFT, VK_NEXT}),
                            {.control = random() % 5 == 0, .shift = random() % 3 == 0});
          } else if (action < 4) {
            test_input::type(sheet, any(clips));
            // The window is asked for again, because the typing may already have closed the
            // dialog.
            if (random() % 2 && dialog.GetSafeHwnd()) test_input::key(sheet, VK_RETURN);
          } else if (action < 5) {
            COleDataSource data;
            data.CacheData(formats::text, any(clips));
            data.SetClipboard();
          } else if (action < 7) {
            // Undo and paste stand twice among the eight buttons, so each comes up in about a
            // quarter of the draws.
            dialog.SendMessage(WM_COMMAND, any(buttons));
          } else {
            dialog.SendMessage(WM_COMMAND, any(columnCommands));
          }
          program->settle();
        }
      },
      IDCLOSE);

  // Goes back to the start of the history, so the comparison needs a history that was empty when
  // the first bytes were taken.
  CTransactionMgr& history = *drawing().GetTransactionMgr();
  while (history.CanUndoTransaction()) ASSERT_TRUE(history.Undo());
  EXPECT_TRUE(bytesOf(drawing().version(), lastId) == before);
}

INSTANTIATE_TEST_SUITE_P(Seeds, DataWalk, seeds(2));
