// The tree of the drawing: chosen there is chosen in the drawing and the other way round, and it
// hears what becomes of each object.
#include <gmock/gmock.h>

#include "document/DocumentData.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/dialogs/ObjectManager.h"
#include "src/states/Hand.h"
#include "windows/controls/CRowsCtrl.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

/// What a panel hears.
struct Listener : WWndPlugIn {
  std::optional<LRESULT> before(CWnd&, const MSG& message) override {
    if (message.message == WM_DOCKEREVENT) events.push_back(TreeEvent(message.wParam.low()));
    return {};
  }
  std::vector<TreeEvent> events;
};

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
  std::vector<TreeEvent> heardDuring(const std::function<void()>& work) {
    const auto listener = std::make_shared<Listener>();
    panel().AddPlugIn(listener);
    work();
    panel().RemovePlugIn(*listener);
    return listener->events;
  }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(ObjectManager, WhatIsChosenThereIsChosenInTheDrawingAndTheOtherWayRound) {
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.settle();
  const auto all = program.document().selection().ids();
  EXPECT_THAT(tree().selectedRows(), UnorderedElementsAreArray(all));

  clickRow(all[1]);
  EXPECT_THAT(program.document().selection().ids(), ElementsAre(all[1]));
  clickRow(all[2], {.control = true});
  EXPECT_EQ(program.document().selection().size(), 2u);

  // A layer is worked on, and holds nothing that could be moved as a whole.
  const document::NodeId layer = program.document().version().data().activeLayer;
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.settle();
  const document::NodeId page = program.document().version().find(layer)->parent;
  ASSERT_NE(program.document().version().data().activePage, page);
  clickRow(page);
  EXPECT_EQ(program.document().version().data().activePage, page);
  EXPECT_TRUE(program.document().selection().isEmpty());
}

TEST_F(ObjectManager, ItHearsWhatBecomesOfEachObject) {
  using enum TreeEvent;
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  const auto grouped = heardDuring([&] { program.command(cmd::groupObjects); });
  EXPECT_EQ(std::ranges::count(grouped, added), 1);
  EXPECT_EQ(std::ranges::count(grouped, moved), 3);
  // What belongs to one step stands between its beginning and its end.
  const auto begin = std::ranges::find(grouped, suspended);
  const auto end = std::ranges::find(begin + 1, grouped.end(), suspended);
  ASSERT_NE(end, grouped.end());
  EXPECT_EQ(*(end - 1), batchEnded);
  EXPECT_EQ(*(end - 2), changed);
  EXPECT_EQ(std::count(begin, end, moved), 3);

  const auto undone = heardDuring([&] { program.command(cmd::undo); });
  EXPECT_EQ(std::ranges::count(undone, removed), 1);
  EXPECT_EQ(std::ranges::count(undone, changesEnded), 1);

  const auto quiet = heardDuring([&] {
    CZozivorDoc::s_bVBAOptimization = true;
    program.command(cmd::redo);
    CZozivorDoc::s_bVBAOptimization = false;
  });
  EXPECT_THAT(quiet, ElementsAre());
  EXPECT_THAT(heardDuring([&] { program.command(cmd::newDrawing); }),
              testing::IsSupersetOf({otherDocument, controls}));
}
