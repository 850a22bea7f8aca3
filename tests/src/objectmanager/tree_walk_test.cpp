// Somebody who clicks, drags and types in the drawing's tree without a plan.
#include <random>

#include "TestData.h"
#include "document/Pick.h"
#include "harness/OpenDrawing.h"
#include "harness/Seeds.h"
#include "module/objectmanager/DrawingTree.h"
#include "src/docview/Walks.h"
#include "src/objectmanager/Tree.h"

namespace {

// One entry is drawn at random, so layerEditable and undo, which stand here twice, come twice as
// often as the others: 2 times in 20 each.
constexpr UINT commands[] = {cmd::newLayer,       cmd::newLayerOnEveryPage,
                             cmd::layerVisible,   cmd::layerEditable,
                             cmd::layerEditable,  cmd::layerOnEveryPage,
                             cmd::groupObjects,   cmd::ungroup,
                             cmd::lock,           cmd::unlock,
                             cmd::moveToLayer,    cmd::insertPageAfter,
                             cmd::layersOnly,     cmd::showObjectDetails,
                             cmd::collapseAll,    cmd::showSelectionInList,
                             cmd::createRollover, cmd::undo,
                             cmd::undo,           cmd::redo};

class TreeWalk : public ObjectManager, public testing::WithParamInterface<int> {
 protected:
  WVGDoc& drawing() { return program.document(); }
  const document::Version& version() { return drawing().version(); }

  /// Pages, layers, objects and members of groups.
  document::Nodes allRows() {
    document::Nodes all;
    // A lambda cannot name itself, so it is handed itself as the first argument in order to go
    // down the tree.
    const auto add = [&](const auto& self, const document::Node& node) -> void {
      all.push_back(drawing().handle(node));
      // A link group is listed, but its children are not, so the walk never aims at them.
      if (node.treeNodeType == document::TreeNodeType::linkGroup) return;
      version().forEachChild(node, [&](const document::Node& child) { self(self, child); });
    };
    for (const document::Node* page : version().pages()) add(add, *page);
    return all;
  }
  /// On a single object a menu would open.
  static RowSpot::Side sideFor(const WNodeHandle& row) {
    return row.GetTreeNodeType() == document::TreeNodeType::group || row.IsStructuralObject()
               ? RowSpot::Side::on
               : RowSpot::Side::below;
  }
};

// Lists each row before the rows below it, so two trees compare equal only if they have the same
// rows in the same order.
std::vector<RowId> rowsBelow(const DrawingTree& tree, RowId parent = topRow) {
  std::vector<RowId> all;
  for (const RowId row : tree.rowsIn(parent)) {
    all.push_back(row);
    std::ranges::copy(rowsBelow(tree, row), std::back_inserter(all));
  }
  return all;
}

}  // namespace

TEST_P(TreeWalk, ChoosesOnOnePageAndIsUndoneToTheSameBytes) {
  ASSERT_TRUE(openDrawing(program, std::string(testData) + "/../../../samples/bearing.plx"));
  program.settle();
  const Agreeing agreeing(program.frame());
  const WNodeHandle firstLayer = drawing().handle(version().data().activeLayer);
  // Both calls of bytesOf get this id from the start, so that ids used up during the walk make no
  // difference to the comparison.
  const document::NodeId lastId = drawing().snapshot().lastId;
  const std::string before = bytesOf(version(), lastId);

  // A filter that follows the steps lists what a new one finds.
  DrawingTree followed;
  const DrawingTree::View view{.filter = "c"};
  // The seed is the test's parameter and the generator's sequence is fixed by the standard, so a
  // failing walk can be repeated.
  std::mt19937 random{unsigned(GetParam())};
  for (int i = 0; i < 220; ++i) {
    // Gathered anew in each round, because the step before may have removed or added rows.
    const document::Nodes rows = allRows();
    const WNodeHandle row = rows[random() % rows.size()];
    // Of ten steps on average four are clicks, one is an arrow key, three are drops and two are
    // commands.
    const unsigned action = random() % 10;
    if (action < 4) {
      // 1 is Control and 2 is Shift; 0 and 3 are both plain clicks, which makes up half of them.
      const unsigned keys = random() % 4;
      clickRow(row.GetStaticID(), {.control = keys == 1, .shift = keys == 2});
    } else if (action < 5) {
      const int key = random() % 2 ? VK_DOWN : VK_UP;
      test_input::key(tree(), key, {.shift = random() % 3 == 0});
    } else if (action < 8) {
      const WNodeHandle other = rows[random() % rows.size()];
      // Half of the drops carry the whole selection, if there is one, and the others a single row
      // that need not be selected.
      const bool isSelection = random() % 2 && !drawing().selection().isEmpty();
      drop(isSelection ? drawing().TreeMgr()->selectedNodes() : document::Nodes{other}, row,
           random() % 2 ? RowSpot::Side::above : sideFor(row));
    } else {
      // The result is ignored, since a command drawn at random may not be possible just then.
      program.command(commands[random() % std::size(commands)]);
    }
    program.settle();
    followed.show(drawing().latest(), view);
    // Has no past to go wrong by: built from nothing in each round, it is the measure for
    // followed, which is brought up to date from step to step.
    DrawingTree anew;
    anew.show(drawing().latest(), view);
    ASSERT_EQ(rowsBelow(followed), rowsBelow(anew)) << i << " after " << action;
    // The rule behind every choice: what is selected lies on the active page or on a master page.
    for (const document::NodeId id : drawing().selection().ids()) {
      const document::Node* const page = version().pageOf(*version().find(id));
      ASSERT_TRUE(page->flags.master || page->id == version().data().activePage)
          << i << " after " << action;
    }
  }

  CTransactionMgr& history = *drawing().GetTransactionMgr();
  // Guards against a walk that hardly changed anything, for which the comparison below would prove
  // nothing.
  EXPECT_GT(history.GetNumUndos(), 10u);
  while (history.CanUndoTransaction()) ASSERT_TRUE(history.Undo());
  // Sets the active layer back by hand, so that the place where the walk ended doesn't count as a
  // difference.
  ASSERT_TRUE(drawing().SetActiveLayer(firstLayer));
  // Compared inside EXPECT_TRUE, so that a failure doesn't print both drawings in full.
  EXPECT_TRUE(bytesOf(version(), lastId) == before);
}

INSTANTIATE_TEST_SUITE_P(Seeds, TreeWalk, seeds(2));
