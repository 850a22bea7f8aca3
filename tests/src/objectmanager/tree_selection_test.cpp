// What can be chosen in the drawing's tree, by mouse and keyboard, and what becomes of layers
// there.
#include <gmock/gmock.h>

#include <ctime>

#include "application/IVGDockerCommands.h"
#include "document/EffectGroups.h"
#include "document/PageTree.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Symbols.h"
#include "effects/extrusion/Extrusion.h"
#include "harness/User.h"
#include "module/docview/LayerCommands.h"
#include "module/objectmanager/DrawingTree.h"
#include "module/objectmanager/TreeDrop.h"
#include "src/objectmanager/Tree.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// Fixture for what is chosen in the tree. The tests count on three objects in one layer, listed in
// parts from back to front, while the tree shows the frontmost on top.
class ChosenRows : public ObjectManager {
 protected:
  ChosenRows() {
    // Ids are kept and not node pointers, since a test changes the drawing and looks its objects
    // up again afterwards.
    for (const document::Node* object : hand.objects()) parts.push_back(object->id);
  }
  WVGDoc& drawing() { return program.document(); }
  const document::DocumentData& data() { return drawing().version().data(); }
  std::vector<document::NodeId> selected() { return drawing().selection().ids(); }
  // Goes past the rows: the selection is set in the drawing itself, so a test can see whether the
  // tree follows one that was not clicked there.
  void select(const std::vector<document::NodeId>& ids) {
    drawing().TreeMgr()->restore(document::Selection(ids));
    program.settle();
  }
  WNodeHandle layerOf(document::NodeId object) { return drawing().handle(object).GetAbove(); }
  WNodeHandle newLayer() {
    // EXPECT and not ASSERT, because a fatal assertion can only stand in a function that returns
    // void. The new layer is found as the active one, so the command has to make it so.
    EXPECT_TRUE(program.command(cmd::newLayer));
    program.settle();
    return drawing().handle(data().activeLayer);
  }
  /// Beside all rows.
  void clickNothing() {
    // The spot is 4 pixels above the lower edge. It misses the rows only while they don't fill the
    // window, so collapse the tree first if a test has many of them.
    const PixelRect area = tree().GetClientRect();
    test_input::click(tree(), {area.left + 40, area.bottom - 4});
    program.settle();
  }

  std::vector<document::NodeId> parts;
};

}  // namespace

TEST_F(ChosenRows, LieOnOnePage) {
  clickRow(parts[0]);
  clickRow(parts[1], {.control = true});
  EXPECT_THAT(selected(), UnorderedElementsAre(parts[0], parts[1]));

  // The new page becomes the active one, so the rectangle drawn next lies there and not beside the
  // parts.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(10, 10));
  program.command(cmd::pickTool);
  const document::NodeId other = hand.objects().front()->id;
  clickRow(other);
  // Control would normally add to the selection. As the two rows lie on different pages, it starts
  // anew instead: parts[0] alone is left, not other and parts[0], and its page becomes the active
  // one.
  clickRow(parts[0], {.control = true});
  EXPECT_THAT(selected(), ElementsAre(parts[0]));
  EXPECT_THAT(tree().selectedRows(), ElementsAre(parts[0]));
  EXPECT_EQ(data().activePage, layerOf(parts[0]).GetAbove().GetStaticID());
}

TEST_F(ChosenRows, StayOnThePageWhileAContainerIsOpen) {
  const WNodeHandle layer = layerOf(parts[0]);
  // With goesThere false the second page exists but the first stays active, which is the state the
  // refused click below is measured against.
  ASSERT_TRUE(LogPageCreate(drawing(), {.goesThere = false}));
  const document::Version version = drawing().latest();
  // The counterpart of the parts' layer on the second page. It refers into version, which is held
  // by value so that other can still be read after the later steps.
  const document::Node& other =
      *layerOnPage(version, *version.pages()[1],
                   version.find(layer.GetStaticID())->details->layer->onMasterPage);
  ASSERT_TRUE(LogInsetraPlaceInside({drawing(), {drawing().handle(parts[0])}},
                                    drawing().handle(parts[1]), false));
  // From here until the edit is stopped, parts[1] is an open container with parts[0] inside.
  ASSERT_TRUE(LogInsetraStartEdit(drawing(), drawing().handle(parts[1])));
  program.settle();
  clickRow(other.id);
  EXPECT_EQ(data().activePage, layer.GetAbove().GetStaticID());
  // The refusal lies in the drawing and not just in the tree: a direct call to change the page
  // fails too.
  EXPECT_FALSE(drawing().SetCurrentPage(drawing().handle(other.parent)));
  ASSERT_TRUE(LogInsetraStopEdit(drawing()));
  program.settle();
  // The same click as before, now with the container closed. It reaches the other page's layer,
  // which shows that the open container alone held it back.
  clickRow(other.id);
  EXPECT_EQ(data().activeLayer, other.id);
}

TEST_F(ChosenRows, OfBodiesLeaveLockedPartsWhole) {
  const WNodeHandle part = drawing().handle(parts[0]);
  const effects::Extrusion record{.type = effects::Extrusion::Type::parallelFront,
                                  .point = at(0, 10)};
  ASSERT_TRUE(LogExtrude({drawing(), {part}}, Each<effects::Extrusion>::alike(record)));
  ASSERT_TRUE(LogObjectLock({drawing(), {part}}));
  program.settle();
  const document::Version& version = drawing().version();
  const RowId body = effectFor(version, *version.find(parts[0]), document::PathType::extrude);
  // The extrusion has a row and an id of its own, but a click on it selects the part it was made
  // from.
  clickRow(body);
  EXPECT_THAT(selected(), ElementsAre(parts[0]));
  const WNodeHandle layer = newLayer();
  select({parts[0]});
  (void)objectmanager::moveSelectionToLayer(drawing(), layer);
  // The body must still lie in the same layer as its part. This would fail if the move took the
  // body along and left the locked part behind.
  EXPECT_EQ(drawing().handle(body).GetAbove(), part.GetAbove());
  // Delete is pressed with the locked part selected, and must not take the body away from under
  // it.
  hand.key(VK_DELETE);
  EXPECT_TRUE(version.find(body));
}

TEST_F(ChosenRows, EndWithAClickOnNothingWhereverTheyWereChosen) {
  // With all branches closed the selected part has no visible row. The click on nothing must clear
  // the selection all the same, not just unmark rows the tree is showing.
  tree().CollapseAll();
  select({parts[0]});
  clickNothing();
  EXPECT_THAT(selected(), IsEmpty());
}

TEST_F(ChosenRows, AreMarkedWhenTheirGroupIsOpened) {
  select(parts);
  ASSERT_TRUE(program.command(cmd::groupObjects));
  const RowId group = selected().front();
  // Selects a member while its group is still closed. The drawing has the selection but the tree
  // has no row to mark, so selectedRows is empty until the branch opens.
  select({parts[1]});
  ASSERT_THAT(tree().selectedRows(), IsEmpty());
  tree().Expand(group);
  EXPECT_THAT(tree().selectedRows(), ElementsAre(parts[1]));
}

TEST_F(ChosenRows, LeadTheKeyboardOverWhatCannotBeChosen) {
  const WNodeHandle lower = layerOf(parts[0]), upper = newLayer();
  tree().CollapseAll();
  select({parts[1]});
  // Opens the branches that CollapseAll closed, so that the next selection has a row which can
  // become the current one.
  tree().EnsureVisible(parts[1]);
  select({parts[0]});
  EXPECT_EQ(tree().currentRow(), parts[0]);
  select({parts[1]});
  tree().SetFocus();
  // The keyboard starts from the row of the last selection, though that was made outside the tree:
  // one step down from parts[1] is parts[0].
  test_input::key(tree(), VK_DOWN);
  program.settle();
  EXPECT_THAT(selected(), ElementsAre(parts[0])) << "the frontmost stands above";

  // Objects of a locked layer are passed over, and refuse a click.
  ASSERT_TRUE(LogLayerEditable(drawing(), lower, false));
  program.settle();
  // Opens the locked layer's branch, so that the rows of its objects really lie in the way of the
  // keys.
  tree().EnsureVisible(parts[2]);
  clickRow(upper.GetStaticID());
  test_input::key(tree(), VK_DOWN);
  test_input::key(tree(), VK_DOWN);
  program.settle();
  // After two steps down from the upper layer the current row is still a structural one such as a
  // layer, and none of the three locked objects.
  EXPECT_EQ(drawing().handle(tree().currentRow()).IsStructuralObject(), true);
  clickRow(parts[1]);
  EXPECT_THAT(selected(), IsEmpty());
}

TEST_F(ChosenRows, LeaveKeysOfCommandsToThese) {
  clickRow(parts[0]);
  tree().SetFocus();
  constexpr int textTool = 7;
  // A letter typed in the tree is a shortcut as it is in the drawing: it changes the tool and
  // leaves the chosen row alone.
  test_input::key(tree(), 'T');
  program.settle();
  EXPECT_EQ(SMGetBaseStateID(SMGetActiveStateMachine()), textTool);
  EXPECT_THAT(selected(), ElementsAre(parts[0]));
  test_input::key(tree(), 'D', {.control = true});
  program.settle();
  // Three parts and the copy of the selected one make four.
  EXPECT_EQ(hand.objects().size(), 4u);
}

TEST_F(ChosenRows, MayLieOnAnyLayerThatIsOpen) {
  newLayer();
  // The new layer is active and editing is now limited to it, yet a click on a row in the other
  // layer still selects there.
  ASSERT_TRUE(program.command(cmd::editOnAllLayers));
  ASSERT_FALSE(data().editsAllLayers);
  clickRow(parts[1]);
  EXPECT_THAT(selected(), ElementsAre(parts[1]));
}

TEST_F(ChosenRows, OfASymbolAreNotItsParts) {
  select({parts[0], parts[1]});
  const auto made = LogSymbolCreate(drawing(), "Screw");
  ASSERT_TRUE(made);
  program.settle();
  ASSERT_EQ(selected().size(), 1u);
  const document::NodeId instance = selected().front();
  tree().Expand(instance);
  program.settle();
  // The symbol's parts are found in the drawing as children of the instance, but even after Expand
  // they get no row: the rectangle asked for has no height.
  const document::NodeId inside = drawing().version().find(instance)->children.front();
  EXPECT_EQ(tree().GetRowRect(inside).height(), 0);
}

TEST_F(ChosenRows, StayWhileATextIsEdited) {
  program.command(cmd::textTool);
  hand.click(at(60, 60));
  test_input::type(program.view(), "Word");
  program.settle();
  // What is selected during editing is taken as it comes. The test only asks that a click in the
  // tree doesn't change it.
  const auto before = selected();
  clickRow(parts[0]);
  EXPECT_EQ(selected(), before);
}

TEST_F(ChosenRows, OfLayersAreNamedHiddenAndDeleted) {
  // The tree is left with the name of the new layer open for typing, which is why the text can be
  // sent without calling EditCell first.
  const WNodeHandle layer = newLayer();
  // A new one gets its name at once, whichever way it was made.
  test_input::type(tree(), "Notes");
  test_input::key(tree(), VK_RETURN);
  program.settle();
  EXPECT_EQ(layer.GetName(), "Notes");

  ASSERT_TRUE(LogLayerEditable(drawing(), layer, false));
  program.settle();
  // A locked layer can still be renamed. This time the name has to be opened by hand, as the layer
  // is no longer new.
  tree().EditCell(layer.GetStaticID());
  test_input::type(tree(), "Locked notes");
  test_input::key(tree(), VK_RETURN);
  program.settle();
  EXPECT_EQ(layer.GetName(), "Locked notes");

  // From its menu as by its column: on this page.
  const document::NodeId first = data().activePage;
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.settle();
  // The layer of the same name on the new page. It serves as the witness that hiding and showing
  // concern one page alone.
  const WNodeHandle elsewhere = drawing().handle(
      layerNamed(drawing().version(), *drawing().version().find(data().activePage), "Locked notes")
          ->id);
  // Needed before the command: the click chooses the layer and also goes back to the first page.
  clickRow(layer.GetStaticID());
  ASSERT_EQ(data().activePage, first);
  ASSERT_TRUE(program.command(cmd::layerVisible));
  EXPECT_FALSE(layer.GetVisible());
  EXPECT_TRUE(elsewhere.GetVisible());

  test_input::key(tree(), VK_DELETE);
  program.settle();
  // The handle turns false once its layer is gone. The three parts remain because they lie in the
  // other layer.
  EXPECT_FALSE(layer);
  EXPECT_EQ(hand.objects().size(), 3u);
}

TEST_F(ChosenRows, OfLayersAreForgottenOnceAnObjectIsSelected) {
  const WNodeHandle lower = layerOf(parts[0]), upper = newLayer();
  clickRow(lower.GetStaticID());
  clickRow(upper.GetStaticID(), {.control = true});
  ASSERT_EQ(chosenLayers(drawing()).size(), 2u);
  select({parts[0]});
  select({});
  // Selecting an object drops the choice of two layers for good. When the selection is emptied
  // again the answer is the active layer, not the two from before.
  EXPECT_THAT(chosenLayers(drawing()), ElementsAre(drawing().handle(data().activeLayer)));
}

TEST_F(ChosenRows, TakeNobodyToAnotherDrawingWhenTheNamedOneGoes) {
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  // Drawings are compared by address, as drawing() asks the program anew each time for its current
  // one.
  const WVGDoc* const here = &drawing();
  newLayer();
  // Changes what the tree lists right after newLayer, while the name of the new layer is still
  // open. Ending that must not activate the first drawing.
  ASSERT_TRUE(program.command(cmd::layersOnly));
  program.settle();
  EXPECT_EQ(&drawing(), here);
}

TEST_F(ChosenRows, LieInBranchesThatStayOpenWhileTheUserIsInAnotherDrawing) {
  const std::vector<RowId> open = tree().GetExpandedRows();
  ASSERT_TRUE(tree().IsExpanded(layerOf(parts[0]).GetStaticID()));
  // Taken before the new drawing is made, because afterwards the active view is that of the new
  // one.
  WVGView& view = *GetActiveVGView();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  view.GetParentFrame()->ActivateFrame(-1);
  program.settle();
  EXPECT_TRUE(tree().IsExpanded(layerOf(parts[0]).GetStaticID()));
  // The set of open rows must be the same as before, in whatever order they are told.
  EXPECT_THAT(tree().GetExpandedRows(), testing::UnorderedElementsAreArray(open));
}

TEST_F(ChosenRows, GetWhatIsMovedToALayer) {
  const WNodeHandle upper = newLayer();
  const document::NodeId page = data().activePage;
  const std::size_t steps = hand.steps();
  select({parts[0], parts[2]});
  // The command moves nothing yet. It waits for a click on a row to tell the layer.
  ASSERT_TRUE(program.command(cmd::moveToLayer));
  program.settle();
  {
    // Nothing but a layer takes them.
    User user(program.frame());
    // A click on the page's row brings a message and leaves the command waiting, so the next click
    // still moves the parts.
    user.answers("only go to a layer", IDYES);
    clickRow(page);
  }
  clickRow(upper.GetStaticID());
  EXPECT_EQ(layerOf(parts[0]), upper);
  EXPECT_EQ(layerOf(parts[2]), upper);
  EXPECT_NE(layerOf(parts[1]), upper);
  // Both objects move in one step, so a single undo takes them back.
  EXPECT_EQ(hand.steps(), steps + 1);
  // The command ended with the move: a click on a row selects again.
  clickRow(parts[1]);
  EXPECT_THAT(selected(), ElementsAre(parts[1]));
}

TEST_F(ChosenRows, AreThoseOfTheActivePageBesideATimeLine) {
  ASSERT_TRUE(program.command(cmd::newLayerOnEveryPage));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  DrawingTree rows;
  // Works on the rows without a window. With activePageOnly the layers stand at the top and no
  // page above them.
  rows.show(drawing().latest(), {.activePageOnly = true});
  std::vector<std::string> names;
  for (const RowId row : rows.rowsIn(topRow)) names.push_back(rows.cell(row, 0).text);
  EXPECT_THAT(names, ElementsAre("Guides", "Layer 1", "Layer 2"));

  ASSERT_TRUE(program.command(cmd::previousPage));
  // Another page means other layers, so the rows are reported as changed altogether. Row 1 is then
  // Layer 1 of the first page, with its three objects.
  EXPECT_TRUE(rows.show(drawing().latest(), {.activePageOnly = true}).all);
  EXPECT_THAT(rows.rowsIn(rows.rowsIn(topRow)[1]), testing::SizeIs(3));
}

TEST_F(ChosenRows, AreWhatOtherPanelsAreAbout) {
  const IVGDockerCommands& panels = GetDockerCommands();
  select({parts[1]});
  EXPECT_EQ(panels.GetEffectControlObject(drawing()), drawing().handle(parts[1]));
  select({parts[0], parts[1]});
  // With two objects selected there is none to control, rather than the first of them.
  EXPECT_FALSE(panels.GetEffectControlObject(drawing()));

  constexpr GUID rotation = "bb03c6a5-ca42-40d4-b554-ab933342a8c9"_guid;
  panels.ShowTransformPage(rotation);
  EXPECT_NE(panels.GetTransformPageGuid(), rotation) << "a closed panel stays closed";
  ASSERT_TRUE(program.command(cmd::technicalTransformation));
  // The same call as before, which had no effect while the panel was closed. It works now that the
  // command has opened it.
  panels.ShowTransformPage(rotation);
  EXPECT_EQ(panels.GetTransformPageGuid(), rotation);
}

TEST_F(ChosenRows, ComeByTheThousandAtOnce) {
  // Each round doubles the drawing: 3 objects become 6, then 12, and after 15 rounds 98304.
  for (int i = 0; i < 15; ++i) {
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    ASSERT_TRUE(program.command(cmd::duplicate));
  }
  // The clock starts after the duplicating, so it measures only what the program catches up on in
  // settle.
  const std::clock_t begin = std::clock();
  program.settle();
  // A tenth of a second, unless each new row asks for all that are chosen.
  EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 3);
  // Only the copies of the last round are selected, half of all objects: 3 times 2 to the 14th, or
  // 49152.
  EXPECT_EQ(tree().selectedRows().size(), 3u << 14);
}
