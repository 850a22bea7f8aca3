// A program with three squares in its drawing, and the tree beside it.
#pragma once

#include <gtest/gtest.h>

#include "document/DocumentData.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/objectmanager/TreeDrop.h"
#include "names/commands.h"
#include "names/dialogs/ObjectManager.h"
#include "src/states/Hand.h"
#include "windows/controls/CRowsCtrl.h"

// Draws three squares, each 10 wide and starting 20 apart, opens the tree's docker and lets tests
// click rows and drop dragged ones there. Rows are scrolled into view before they are measured,
// and the program settles after each click or drop, so a test can look at the document straight
// away. What is dropped travels over the clipboard.
class ObjectManager : public testing::Test {
 protected:
  ObjectManager() {
    hand.snapToMillimetres();
    for (int i = 0; i < 3; ++i) {
      program.command(cmd::rectangleTool);
      hand.drag(at(i * 20, 0), at(i * 20 + 10, 10));
    }
    program.command(cmd::pickTool);
    hand.key(VK_ESCAPE);
    EXPECT_TRUE(program.frame().showDocker(dockerIds::objectManager, true));
    program.settle();
  }
  WDrawDockPPage& panel() {
    return dynamic_cast<WDrawDockPPage&>(*program.frame().dockerWindow(dockerIds::objectManager));
  }
  CRowsCtrl& tree() { return *panel().GetDlgItem<CRowsCtrl>(dialogs::ObjectManager::tree); }
  void clickRow(RowId row, test_input::Modifiers keys = {}) {
    tree().EnsureVisible(row);
    const PixelRect place = tree().GetRowRect(row);
    test_input::click(tree(), {place.left + 40, (place.top + place.bottom) / 2},
                      test_input::Button::left, keys);
    program.settle();
  }
  bool drop(const document::Nodes& rows, const WNodeHandle& onto, RowSpot::Side side) {
    return drop(rows, onto.GetStaticID(), side);
  }
  bool drop(const document::Nodes& rows, RowId onto, RowSpot::Side side) {
    objectmanager::offerRows(rows).SetClipboard();
    tree().EnsureVisible(onto);
    const PixelRect row = tree().GetRowRect(onto);
    // The height within the row decides the side: for a row from 100 to 120 the pointer lands at
    // 101 for above, 118 for below and 110 for on.
    const int y = side == RowSpot::Side::above   ? row.top + 1
                  : side == RowSpot::Side::below ? row.bottom - 2
                                                 : (row.top + row.bottom) / 2;
    const bool isTaken = test_input::drop(tree(), {row.left + 30, y}) != DROPEFFECT_NONE;
    program.settle();
    return isTaken;
  }

  // Must stay declared before hand, which is built with it.
  RunningProgram program;
  Hand hand{program};
};
