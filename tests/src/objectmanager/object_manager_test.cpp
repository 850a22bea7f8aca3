// The tree of the drawing: chosen there is chosen in the drawing and the other way round.
#include <gmock/gmock.h>

#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Sounds.h"
#include "document/operations/Symbols.h"
#include "document/operations/TimeLines.h"
#include "document/operations/WebObjects.h"
#include "document/operations/text/TextLog.h"
#include "effects/blend/KeyFrames.h"
#include "effects/shadow/Shadow.h"
#include "module/objectmanager/DrawingTree.h"
#include "module/objectmanager/TreeDrop.h"
#include "names/commands.h"
#include "src/objectmanager/Tree.h"
#include "tools/base/Pointing.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

}  // namespace

// Checks that the tree and the drawing keep one selection between them, whichever side changes it,
// and that rows dropped elsewhere regroup, relayer or change page as undoable steps. Tests click,
// type or drop on the real tree, or leave a drop open and let a command finish it, and then look
// at the document through handles that outlast its versions. The later fixture adds names and a
// group of two. In the tree, what lies in front stands higher.
TEST_F(ObjectManager, WhatIsChosenThereIsChosenInTheDrawingAndTheOtherWayRound) {
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  program.settle();
  const auto all = program.document().selection().ids();
  EXPECT_THAT(tree().selectedRows(), UnorderedElementsAreArray(all));

  clickRow(all[1]);
  EXPECT_THAT(program.document().selection().ids(), ElementsAre(all[1]));
  // With control held, a click adds to the selection, and the newest comes first: after 1, then 0,
  // then 2 the order is 2, 0, 1.
  for (const int row : {0, 2}) clickRow(all[row], {.control = true});
  EXPECT_THAT(program.document().selection().ids(), ElementsAre(all[2], all[0], all[1]))
      << "the last one first";
  // Pressed in the tree, Delete removes the objects themselves and not just their rows.
  test_input::key(tree(), VK_DELETE);
  program.settle();
  EXPECT_TRUE(hand.objects().empty());
  ASSERT_TRUE(program.command(cmd::undo));

  // A layer is worked on, and holds nothing that could be moved as a whole.
  const document::NodeId layer = program.document().version().data().activeLayer;
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.settle();
  const document::NodeId page = program.document().version().find(layer)->parent;
  // The new page has become the active one, so the click below really has to change pages.
  ASSERT_NE(program.document().version().data().activePage, page);
  clickRow(page);
  EXPECT_EQ(program.document().version().data().activePage, page);
  EXPECT_TRUE(program.document().selection().isEmpty());
}

TEST_F(ObjectManager, EscapeBehindAClickMeansTheDrawingAndBehindKeysOnlyLeadsBackThere) {
  const document::NodeId first = hand.objects().front()->id;
  clickRow(first);
  // A key pressed after the click changes what Escape does: the focus returns to the drawing and
  // the selection stays.
  test_input::key(tree(), VK_UP);
  test_input::key(tree(), VK_ESCAPE);
  program.settle();
  EXPECT_FALSE(program.document().selection().isEmpty());
  EXPECT_EQ(CWnd::GetFocus(), &program.view());
  clickRow(first);
  // Right after a click Escape goes to the drawing's own meaning and empties the selection.
  test_input::key(tree(), VK_ESCAPE);
  program.settle();
  EXPECT_TRUE(program.document().selection().isEmpty());
}

TEST_F(ObjectManager, ListsWhatIsDrawnIntoTheSymbolThatIsEdited) {
  tools::selectOnly(program.document(), {hand.objects().front()->id});
  ASSERT_TRUE(LogSymbolCreate(program.document(), "Part"));
  ASSERT_TRUE(program.command(cmd::editSymbol));
  program.settle();
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 40), at(10, 50));
  // The new square lies inside the symbol and not on the page, and the tree still needs a row for
  // it.
  EXPECT_THAT(tree().selectedRows(), ElementsAre(program.document().selection().ids().front()));
}

TEST_F(ObjectManager, OpensTheRowInWhichASelectedEffectLies) {
  const WNodeHandle object = program.document().handle(*hand.objects().front());
  ASSERT_TRUE(LogDropShadowSet({program.document(), {object}}, Each<effects::Shadow>::alike({})));
  const document::Version& version = program.document().version();
  // The version is taken after the shadow has been set; an earlier one would not contain the
  // effect.
  const document::NodeId shadow =
      effectFor(version, *version.find(object.GetStaticID()), document::PathType::dropShadow);
  tools::selectOnly(program.document(), {shadow});
  program.settle();
  EXPECT_THAT(tree().selectedRows(), ElementsAre(shadow));
}

TEST_F(ObjectManager, ACommandThatWaitsForAnObjectTakesItFromThere) {
  const auto before = hand.objects();
  // Objects are listed from the back to the front, so the first is the lowest.
  const document::NodeId lowest = before.front()->id, highest = before.back()->id;
  program.document().TreeMgr()->restore(document::Selection({lowest}));
  ASSERT_TRUE(program.command(cmd::inFrontOfObject));
  // The click answers the waiting command and names its target. It must not select the clicked
  // object, so the lowest one stays chosen after it has moved to the front.
  clickRow(highest);
  EXPECT_EQ(hand.objects().back()->id, lowest);
  EXPECT_THAT(program.document().selection().ids(), ElementsAre(lowest));
}

TEST_F(ObjectManager, ShowsThePageToWhichTheUserGoes) {
  ASSERT_TRUE(LogPageCreate(program.document(), {.count = 40, .goesThere = false}));
  program.settle();
  // Far down first and then back up, so the tree has to scroll both ways.
  for (const int page : {30, 2}) {
    program.document().GoToPage(page);
    program.settle();
    const document::DocumentData& data = program.document().version().data();
    // Both the page's row and that of its active layer must fit into the window completely.
    for (const RowId row : {data.activePage, data.activeLayer}) {
      const PixelRect place = tree().GetRowRect(row);
      EXPECT_GE(place.top, 0) << page;
      EXPECT_LE(place.bottom, tree().GetClientRect().bottom) << page;
    }
  }
}

TEST_F(ObjectManager, OpensForWhoRenamesALayerElsewhere) {
  // Settles first, because the docker may open only after the command has returned. The window may
  // also be missing altogether while the docker is closed.
  const auto isOpen = [this] {
    program.settle();
    const CWnd* const panel = program.frame().dockerWindow(dockerIds::objectManager);
    return panel && panel->IsWindowVisible();
  };
  program.frame().showDocker(dockerIds::objectManager, false);
  ASSERT_TRUE(program.command(cmd::newLayer));
  EXPECT_FALSE(isOpen()) << "nobody wants a list who adds a layer";
  ASSERT_TRUE(program.command(cmd::renameLayer));
  EXPECT_TRUE(isOpen());
  // Typed at the frame and not at the tree: the command must have left the name open for editing
  // with the keyboard on it.
  test_input::type(program.frame(), "Walls");
  test_input::key(program.frame(), VK_RETURN);
  program.settle();
  const document::Version& version = program.document().version();
  EXPECT_TRUE(document::layerNamed(version, *version.pages().front(), "Walls"));
}

namespace {

/// Takes rows to other places of the tree.
class DraggedRows : public ObjectManager {
 protected:
  DraggedRows() {
    for (const char* name : {"Cover", "Ring", "Screw"}) {
      // The number of parts so far is the index of the next object, so the names go from the back
      // to the front: Cover, Ring, Screw. The objects are looked up anew each time, since a
      // renaming makes another version.
      parts.push_back(drawing().handle(editableObjects(drawing().version())[parts.size()]->id));
      EXPECT_TRUE(LogLayerRename(drawing(), parts.back(), name));
    }
    // Cover and Ring form the group, while Screw stays beside it on the layer.
    const auto made = LogGroup({drawing(), {parts[0], parts[1]}});
    EXPECT_TRUE(made);
    group = *made;
    // The group must have its row before it can be expanded, and the members need theirs before a
    // test drops anything on them.
    program.settle();
    tree().Expand(group.GetStaticID());
    program.settle();
  }
  WVGDoc& drawing() { return program.document(); }

  document::Nodes parts;
  // Turns false when the group is dissolved and true again when an undo restores it.
  WNodeHandle group;
};

}  // namespace

TEST_F(DraggedRows, ChangeGroupsAndLayersAndComeBack) {
  using enum RowSpot::Side;
  const WNodeHandle layer = group.GetAbove();
  ASSERT_TRUE(drop({parts[2]}, group, on));
  EXPECT_EQ(parts[2].GetAbove(), group);
  ASSERT_TRUE(drop({parts[2]}, parts[0], below));
  // The next object is the one that stands below in the tree.
  EXPECT_EQ(parts[0].GetNext(), parts[2]);

  // A group of one is none.
  ASSERT_TRUE(drop({parts[1], parts[2]}, group, above));
  EXPECT_FALSE(group);
  EXPECT_EQ(parts[0].GetAbove(), layer);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(parts[1].GetAbove(), group);

  ASSERT_TRUE(program.command(cmd::newLayer));
  program.settle();
  const WNodeHandle upper = drawing().handle(drawing().version().data().activeLayer);
  // Dropped on a layer, the group moves as a whole; the drop after it moves a layer among the
  // layers.
  ASSERT_TRUE(drop({group}, upper, on));
  EXPECT_EQ(group.GetAbove(), upper);
  ASSERT_TRUE(drop({layer}, upper, above));
  EXPECT_EQ(layer.GetNext(), upper);

  // Drawing the squares was part of the history too, so going back to its start leaves an empty
  // drawing.
  while (drawing().GetTransactionMgr()->CanUndoTransaction()) {
    ASSERT_TRUE(drawing().GetTransactionMgr()->Undo());
  }
  program.settle();
  EXPECT_TRUE(editableObjects(drawing().version()).empty());
}

TEST_F(DraggedRows, LeaveNoGroupOfOneWhenACommandTakesThemToALayer) {
  // The shadow lies in the group beside the ring, but must not count as a second member that keeps
  // the group alive.
  ASSERT_TRUE(LogDropShadowSet({drawing(), {parts[1]}}, Each<effects::Shadow>::alike({})));
  ASSERT_TRUE(program.command(cmd::newLayer));
  program.settle();
  const WNodeHandle upper = drawing().handle(drawing().version().data().activeLayer);
  tools::selectOnly(drawing(), {parts[0].GetStaticID()});
  ASSERT_TRUE(program.command(cmd::moveToLayer));
  // The command waits for a layer, and the click on the layer's row supplies it.
  clickRow(upper.GetStaticID());
  EXPECT_EQ(parts[0].GetAbove(), upper);
  EXPECT_FALSE(group);
  EXPECT_TRUE(parts[1]);
  EXPECT_THAT(drawing().selection().ids(), ElementsAre(parts[0].GetStaticID()));
}

TEST_F(DraggedRows, AreFollowedToTheirNewPage) {
  const document::NodeId first = drawing().version().data().activePage;
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.settle();
  const document::NodeId second = drawing().version().data().activePage;
  ASSERT_NE(second, first);
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(10, 10));
  program.command(cmd::pickTool);
  const WNodeHandle other = drawing().handle(editableObjects(drawing().version())[0]->id);

  // The target lies on the first page while the second is active, so the program has to follow the
  // object there and select it.
  ASSERT_TRUE(drop({other}, parts[2], RowSpot::Side::above));
  EXPECT_EQ(other.GetNext(), parts[2]);
  EXPECT_EQ(drawing().version().data().activePage, first);
  EXPECT_EQ(drawing().selection().ids(), std::vector{other.GetStaticID()});
  // The active layer has to change with the page; otherwise the next object would be drawn on a
  // layer of the page just left.
  EXPECT_EQ(drawing().handle(drawing().version().data().activeLayer).GetAbove().GetStaticID(),
            first);
}

TEST_F(DraggedRows, OfALayerOnEveryPageComeToThePageWhereItIsDropped) {
  const WNodeHandle layer = group.GetAbove();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const WNodeHandle second = drawing().handle(drawing().version().data().activePage);
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(10, 10));
  program.command(cmd::pickTool);
  const WNodeHandle own = drawing().handle(editableObjects(drawing().version())[0]->id);
  ASSERT_TRUE(LogLayerOnAllPages(drawing(), layer, true));

  // What another page had on it stays there, and has its row.
  DrawingTree rows;
  rows.show(drawing().latest(), {});
  const document::NodeId there = own.GetAbove().GetStaticID();
  // The layer that holds the second page's own square is still listed there, even though the
  // shared layer now appears on every page.
  EXPECT_THAT(rows.rowsIn(second.GetStaticID()), testing::Contains(there));
  ASSERT_TRUE(LogObjectDelete({drawing(), {own}}));
  EXPECT_TRUE(rows.show(drawing().latest(), {}).all);
  // With its last object gone, the page's own layer loses its row.
  EXPECT_THAT(rows.rowsIn(second.GetStaticID()), testing::Not(testing::Contains(there)));

  ASSERT_TRUE(drawing().SetActivePage(layer.GetAbove()));
  program.settle();
  ASSERT_TRUE(drop({group.GetAbove()}, second, RowSpot::Side::on));
  // The layer now hangs directly below the second page, so it has stopped being one for all pages.
  EXPECT_EQ(group.GetAbove().GetAbove(), second);
}

TEST_F(ObjectManager, ANewLayerIsForAllPagesWhereTheseAreChosenAndNeverOneOfTheWeb) {
  const auto active = [this] {
    const document::Version& version = program.document().version();
    return version.find(version.data().activeLayer);
  };
  // With the master page chosen, the button makes a layer for all pages, as the flag below shows.
  clickRow(document::masterPage);
  panel().SendMessage(WM_COMMAND, dialogs::ObjectManager::newLayer);
  program.settle();
  EXPECT_TRUE(active()->flags.master);
  const document::NodeId before = active()->id;
  const auto web = LogLayerCreateHtml(program.document(), "Web", colour::Colour::black());
  ASSERT_TRUE(web);
  program.settle();
  clickRow(web->GetStaticID());
  // A click on the web layer's row must not make it the active one, so the layer from before stays
  // in use.
  EXPECT_EQ(active()->id, before);
}

TEST_F(DraggedRows, GoIntoTheMiddleOfTheObjectThatIsToHoldThem) {
  // Puts down who was dragged and where to, for the command that follows to carry out.
  objectmanager::leaveOpen({.dragged = {parts[2]}, .target = parts[0]});
  ASSERT_TRUE(program.command(cmd::dropInsideObject));
  // Between the screw and the object that holds it lies one level for the contents, hence two
  // steps up.
  EXPECT_EQ(parts[2].GetAbove().GetAbove(), parts[0]);
  // The squares are equally large, so being centred in one another means having the same box.
  EXPECT_EQ(parts[2].GetObjectBBox(), parts[0].GetObjectBBox());
}

TEST_F(DraggedRows, LeaveTheObjectSelectedInWhichTheyWerePlaced) {
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(10, 10));
  program.command(cmd::pickTool);
  const WNodeHandle other = drawing().handle(editableObjects(drawing().version())[0]->id);
  objectmanager::leaveOpen({.dragged = {other}, .target = parts[2]});
  ASSERT_TRUE(program.command(cmd::dropInsideObject));
  EXPECT_EQ(other.GetAbove().GetAbove(), parts[2]);
  // What is selected is the holder, not the object that went into it.
  EXPECT_EQ(drawing().selection().ids(), std::vector{parts[2].GetStaticID()});
}

TEST_F(DraggedRows, GoIntoTheirOwnGroupThoughThatHasOnlyTwo) {
  const document::Nodes two{parts[0], parts[1]};
  // Groups the same two once more, so the pair is a group with exactly two members.
  const WNodeHandle pair = *LogGroup({drawing(), two});
  objectmanager::leaveOpen({.dragged = {two[0]}, .target = pair});
  ASSERT_TRUE(program.command(cmd::dropInsideObject));
  // Taking one out leaves a single member and the group would dissolve, so the ring that remains
  // becomes the holder itself.
  EXPECT_EQ(two[0].GetAbove().GetAbove(), two[1]);
}

TEST_F(DraggedRows, AreGroupedWithTheWordsInThemThatStayInFront) {
  const WNodeHandle words = createFramedText(drawing(), parts[2].GetObjectBBox());
  // The order matters: the text must be in the document before it can be placed inside the square.
  ASSERT_TRUE(LogObjectCreate({drawing(), {words}}) && LogTextPlaceInsidePath(words, parts[2]));
  // Runs in both directions, the words onto their square and the square onto its words. Either way
  // both must end in one group with the words in front, where the square does not cover them.
  for (const auto& [dragged, target] : {std::pair(words, parts[2]), {parts[2], words}}) {
    objectmanager::leaveOpen({.dragged = {dragged}, .target = target});
    ASSERT_TRUE(program.command(cmd::groupWithObject));
    EXPECT_EQ(words.GetAbove(), parts[2].GetAbove());
    EXPECT_EQ(words.GetAbove().GetTreeNodeType(), document::TreeNodeType::group);
    const document::Version& version = drawing().version();
    EXPECT_TRUE(version.isBehind(*version.find(parts[2].GetStaticID()),
                                 *version.find(words.GetStaticID())));
    // Puts the words back into the square, so that the second direction starts from the same
    // state.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

TEST_F(DraggedRows, KeepTheirLayersOnAnotherPage) {
  const std::string lower = group.GetAbove().GetName();
  ASSERT_TRUE(program.command(cmd::newLayer));
  const WNodeHandle upper = drawing().handle(drawing().version().data().activeLayer);
  // Now the group lies on the lower layer and the screw on the upper one, and both are dropped
  // together.
  ASSERT_TRUE(LogLayerMoveTo({drawing(), {parts[2]}}, upper));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  program.settle();
  const WNodeHandle page = drawing().handle(drawing().version().data().activePage);
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  ASSERT_TRUE(drop({group, parts[2]}, page, RowSpot::Side::on));
  // Two objects and the layers they need on the new page are still a single step for undo.
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps + 1);
  EXPECT_EQ(group.GetAbove().GetAbove(), page);
  EXPECT_EQ(parts[2].GetAbove().GetAbove(), page);
  // Each goes to a layer with the name of its old one, instead of both landing on the same layer.
  EXPECT_EQ(group.GetAbove().GetName(), lower);
  EXPECT_EQ(parts[2].GetAbove().GetName(), upper.GetName());
}

TEST_F(DraggedRows, NeverLandWhereTheyCannotLie) {
  using enum RowSpot::Side;
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  // The cover is a member of the group, so this would put the group inside itself.
  EXPECT_FALSE(drop({group}, parts[0], above));
  EXPECT_FALSE(drop({group}, group, on));
  EXPECT_FALSE(drop({parts[2]}, drawing().handle(document::masterPage), on));
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps);

  ASSERT_TRUE(program.command(cmd::newLayer));
  const WNodeHandle locked = drawing().handle(drawing().version().data().activeLayer);
  // The new layer was editable, so the command locks it.
  ASSERT_TRUE(program.command(cmd::layerEditable));
  program.settle();
  EXPECT_FALSE(drop({parts[2]}, locked, on));
}

TEST_F(DraggedRows, GoIntoTheStateOfARolloverOnWhichTheyAreDropped) {
  using enum document::MouseState;
  using enum RowSpot::Side;
  const WNodeHandle layer = group.GetAbove();
  ASSERT_TRUE(LogROCreate({drawing(), {group}}));
  // The rollover is found three levels above the group that was made into it.
  const WNodeHandle rollover = group.GetAbove().GetAbove().GetAbove();
  // Looks in the current version at each call, since the pointer belongs to one version only. A
  // state that holds nothing gives null.
  const auto in = [&](document::MouseState state) {
    const document::Version& version = drawing().version();
    return stateOf(version, *version.find(rollover.GetStaticID()), state);
  };
  program.settle();
  tree().Expand(rollover.GetStaticID());
  program.settle();
  clickRow(in(normal)->id);
  EXPECT_TRUE(drawing().selection().isEmpty()) << "nobody has made that group";

  ASSERT_TRUE(drop({parts[2]}, in(over)->id, on));
  // The state already held its own content from the rollover's creation, so the screw is the
  // second child there, and the normal state keeps its one.
  EXPECT_EQ(in(over)->children.size(), 2u);
  EXPECT_EQ(in(normal)->children.size(), 1u);
  EXPECT_EQ(drawing().selection().ids(), std::vector{rollover.GetStaticID()});
  const auto boxOf = [&](const WNodeHandle& node) {
    return drawing().version().box(*drawing().version().find(node.GetStaticID()));
  };
  EXPECT_TRUE(boxOf(rollover).contains(boxOf(parts[2]))) << "else it would be cut off";

  // One that is left there stays in its state, and an empty state keeps its row.
  ASSERT_TRUE(drop({parts[2]}, layer, on));
  EXPECT_EQ(in(over)->children.size(), 1u);
  // With the screw gone the box shrinks again and no longer covers the place beside the group.
  EXPECT_FALSE(boxOf(rollover).contains(boxOf(parts[2])));
  ASSERT_TRUE(drop({group}, layer, on));
  // The group was the only content of the normal state, so the state itself is gone from the
  // document.
  EXPECT_EQ(in(normal), nullptr);
  DrawingTree rows;
  rows.show(drawing().latest(), {});
  // The row for an empty state stands last below the rollover. It belongs to no object, so the
  // state is read from the row's id.
  const RowId empty = rows.rowsIn(rollover.GetStaticID()).back();
  EXPECT_EQ(DrawingTree::emptyStateOf(empty), normal);
  ASSERT_TRUE(drop({group}, empty, on));
  EXPECT_EQ(in(normal)->children.size(), 1u);

  // Dropping into a state has to work while the rollover is open for editing too.
  ASSERT_TRUE(LogInsetraStartEdit(drawing(), rollover));
  program.settle();
  ASSERT_TRUE(drop({group}, in(over)->id, on));
  EXPECT_EQ(in(over)->children.size(), 2u);
}

TEST_F(DraggedRows, TheirLayersAreHiddenByAClickAndFoundByTheirWords) {
  const WNodeHandle layer = group.GetAbove();
  const PixelRect row = tree().GetRowRect(layer.GetStaticID());
  // The eye is the first of four columns at the right.
  const int eye = tree().GetClientRect().right - 4 * 22 + 8;
  test_input::click(tree(), {eye, (row.top + row.bottom) / 2});
  program.settle();
  EXPECT_FALSE(layer.GetVisible());
  ASSERT_TRUE(program.command(cmd::undo));

  // Dragged on over other eyes, the pointer gives them the same state, chosen or not.
  ASSERT_TRUE(program.command(cmd::newLayer));
  program.settle();
  const WNodeHandle upper = drawing().handle(drawing().version().data().activeLayer);
  clickRow(layer.GetStaticID());
  clickRow(upper.GetStaticID(), {.control = true});
  const PixelRect above = tree().GetRowRect(upper.GetStaticID());
  const PixelRect below = tree().GetRowRect(layer.GetStaticID());
  test_input::press(tree(), {eye, (above.top + above.bottom) / 2});
  // The upper layer was hidden by the press. The move must hand on that state and not switch the
  // lower layer for itself, or it could end up visible.
  test_input::move(tree(), {eye, (below.top + below.bottom) / 2});
  test_input::release(tree(), {eye, (below.top + below.bottom) / 2});
  program.settle();
  EXPECT_FALSE(layer.GetVisible());
  EXPECT_FALSE(upper.GetVisible());
  ASSERT_TRUE(program.command(cmd::undo));

  // A sound has an eye of its own.
  const auto sound = CreateAudioObject(drawing(), "Bell", std::make_shared<const std::string>());
  ASSERT_TRUE(sound) << sound.reason();
  program.settle();
  // The sound's row lies below its object's and can be measured only once that is expanded.
  tree().Expand(sound->GetAbove().GetStaticID());
  program.settle();
  const auto modeOf = [&] {
    return GetObjectAudioMode(*drawing().version().find(sound->GetStaticID()));
  };
  const PixelRect ofSound = tree().GetRowRect(sound->GetStaticID());
  test_input::click(tree(), {eye, (ofSound.top + ofSound.bottom) / 2});
  program.settle();
  EXPECT_EQ(modeOf(), AUDIOSETTINGS::Mode::off);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(modeOf(), AUDIOSETTINGS::Mode::on);
  // This second undo takes back the sound itself, so the rest of the test works without it.
  ASSERT_TRUE(program.command(cmd::undo));

  panel().SetDlgItemText(dialogs::ObjectManager::filter, "cov");
  program.settle();
  EXPECT_GT(tree().GetRowRect(parts[0].GetStaticID()).height(), 0);
  // The filter ignores case and finds Cover. A row that is filtered out has no height.
  EXPECT_EQ(tree().GetRowRect(parts[2].GetStaticID()).height(), 0);

  tree().EditCell(parts[0].GetStaticID());
  // The new name does not match the filter any more, but must still reach the object whose row was
  // being edited.
  test_input::type(tree(), "Lid");
  test_input::key(tree(), VK_RETURN);
  program.settle();
  EXPECT_EQ(parts[0].GetName(), "Lid");
}

TEST_F(ObjectManager, KeyFramesAreToldApartByTheirFrames) {
  WVGDoc& document = program.document();
  const document::NodeId part = hand.objects().front()->id;
  const auto last = LogKeyFrameInsert({document, {document.handle(part)}}, 5);
  ASSERT_TRUE(last) << last.reason();
  program.settle();
  DrawingTree rows;
  rows.show(document.latest(), {});
  for (const auto& [keyFrame, frame] : {std::pair(part, 1), {last->GetStaticID(), 5}}) {
    const RowCell cell = rows.cell(keyFrame, DrawingTree::name);
    EXPECT_THAT(cell.text, testing::EndsWith("(frame " + std::to_string(frame) + ")"));
    // What can be edited is the beginning of the shown text, without the frame, so renaming does
    // not write the frame into the name.
    EXPECT_EQ(cell.text.find(*cell.edited), 0u);
    clickRow(keyFrame);
    EXPECT_EQ(document.GetActiveFrame(), frame) << "where it is seen";
  }
  ASSERT_TRUE(LogKeyFrameDelete({document, {*last}}));
  ASSERT_TRUE(LogObjectTimeLine(document.handle(part), {3, 5}));
  // Frame 1 lies outside the object's time from 3 to 5, so the click has to move to frame 3, the
  // first in which it can be seen.
  document.SetActiveFrame(1);
  program.settle();
  clickRow(part);
  EXPECT_EQ(document.GetActiveFrame(), 3);
  EXPECT_EQ(document.selection().ids(), std::vector{part});
}
