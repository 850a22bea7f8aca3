// The commands for pages and layers, with their dialogs.

#include "application/StatusTexts.h"
#include "document/PageTree.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/LayerCommands.h"
#include "module/docview/LayerDialog.h"
#include "module/docview/PageCommands.h"
#include "module/docview/PageCopy.h"
#include "module/docview/PageSetup.h"
#include "module/frame/CommandGates.h"
#include "names/commands.h"
#include "names/dialogs/LayerProperties.h"
#include "platform/windows/OpenDialogs.h"
#include "src/docview/Editing.h"
#include "windows/controls/CButton.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Pages = Editing;
using Layers = Editing;

// From one page, the dialog's insertion makes three and lands on page 2. Inserting after page 2
// then lands on 4, not 3, because the new page goes behind the whole spread 2-3 instead of
// splitting it.
TEST_F(Pages, ComeInPairsBesideTheSpreadAndNeverPassTheLimit) {
  ASSERT_TRUE(LogPageFacingOn(drawing(), false));
  ASSERT_TRUE(confirm(cmd::insertPages));
  EXPECT_EQ(version().pages().size(), 3u);
  EXPECT_EQ(currentPageNumber(drawing()), 2);
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(currentPageNumber(drawing()), 4);

  // The limit is 999 pages. The count is passed by reference and can be cut down by the call, so
  // it is a variable and not a literal.
  int count = 994;
  ASSERT_TRUE(InsertPagesAfter(drawing(), count, 0));
  ASSERT_TRUE(InsertPageAtStartOrEnd(drawing(), false));
  EXPECT_EQ(version().pages().size(), 999u);
  // At the limit the single insertions fail, while InsertPagesAfter still succeeds and lowers the
  // count to 0, the number that found room. A caller must therefore read the count as well as the
  // result.
  EXPECT_FALSE(program.command(cmd::insertPageAfter));
  EXPECT_FALSE(InsertOnePage(drawing(), -1, false));
  EXPECT_TRUE(InsertPagesAfter(drawing(), count, 1));
  EXPECT_EQ(count, 0);
}

TEST_F(Pages, OfASpreadKeepTheirOwnNames) {
  ASSERT_TRUE(LogPageFacingOn(drawing(), true));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  // Two long names that differ in every letter, so a name that is cut short or taken from the
  // other page would show.
  const std::string names[] = {std::string(63, 'l'), std::string(63, 'r')};
  for (const int page : {0, 1}) {
    ASSERT_TRUE(LogLayerRename(drawing(), drawing().handle(*version().pages()[page]), names[page]));
  }
  // The names are read back only after both renames; checking inside the first loop would miss a
  // second rename that overwrites the first.
  for (const int page : {0, 1}) EXPECT_EQ(drawing().pageName(page), names[page]);
}

TEST_F(Pages, TurningThemIsNoChange) {
  constexpr int besideThePaper = -500;
  draw(square(besideThePaper, 0, 20));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  // GoToPage counts from 0, while currentPageNumber counts from 1. Starting on the first page
  // makes both steps of the loop below real turns.
  drawing().GoToPage(0);
  // Drawing and inserting have already marked the drawing as modified, so the flag is cleared to
  // let only the page turns count.
  drawing().SetModifiedFlag(false);
  for (const int page : {1, 0}) {
    drawing().GoToPage(page);
    EXPECT_FALSE(drawing().IsModified());
  }
  // The step undone is the insertion of the page, which shows that turning pages left no step of
  // its own on top. Undoing is itself a change, so the flag is set again.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(version().pages().size(), 1u);
  EXPECT_TRUE(drawing().IsModified());
}

TEST_F(Pages, TheFrameOfASetupGoesIntoTheSameDrawingAndStep) {
  WVGDoc& first = drawing();
  ASSERT_TRUE(program.command(cmd::newDrawing));  // another one is active
  IDrawPageSetupData setup = pageSetupOf(first);
  // A side of 100 mm around the origin gives a frame from -50 to 50, hence the square expected
  // below.
  setup.width = setup.height = 100 * mm;
  ASSERT_TRUE(ApplyPageInfoToDocument(first, setup, true));
  EXPECT_EQ(first.TreeMgr()->FirstSelected().GetObjectBBox(), square(-50, -50, 100));
  // One undo step has to cover both the setup and its frame, and the active drawing must stay
  // empty.
  EXPECT_EQ(first.GetTransactionMgr()->GetNumUndos(), 1u);
  EXPECT_THAT(boxes(), IsEmpty());

  ASSERT_TRUE(program.command(cmd::layerEditable));  // a locked layer takes no frame
  // The refusal must be complete: with the frame impossible, the rest of the setup may not be
  // applied either, so the whole version is compared.
  const document::Version before = drawing().latest();
  EXPECT_FALSE(ApplyPageInfoToDocument(drawing(), setup, true));
  EXPECT_TRUE(version().isSameAs(before));
}

TEST_F(Pages, AreNotFramedWhereTheLayerOfTheFacingOneIsLocked) {
  ASSERT_TRUE(LogPageFacingOn(drawing(), true));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  // The lock is put on the second page's layer, and the frame is then asked for from the first
  // page. One locked side is enough to refuse the frame for both.
  ASSERT_TRUE(LogLayerEditable(drawing(), activeLayer(), false, true));
  ASSERT_TRUE(program.command(cmd::previousPage));
  const document::Version before = drawing().latest();
  EXPECT_FALSE(AddPageFrame(drawing()));
  EXPECT_TRUE(version().isSameAs(before));
}

TEST_F(Pages, AreNotTurnedInThePreviewOfAnOpenContainer) {
  const WNodeHandle container = draw(square(0, 0, 30));
  draw(square(5, 5));
  ASSERT_TRUE(LogInsetraPlaceInside(drawing(), container, false));
  // A second page gives the key somewhere to go; with a single page the number would stay 1 in any
  // case.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  ASSERT_TRUE(program.command(cmd::previousPage));
  select({container});
  ASSERT_TRUE(program.command(cmd::editContents));
  ASSERT_TRUE(program.command(cmd::fullScreenPreview));
  program.settle();
  test_input::key(*ZAdadPreviewWindow::current(), VK_NEXT);
  program.settle();
  EXPECT_EQ(currentPageNumber(drawing()), 1);
  // The key must not close the preview either. The window is then destroyed here so that it does
  // not outlive the test.
  ASSERT_TRUE(ZAdadPreviewWindow::current()) << "it only beeps";
  ZAdadPreviewWindow::current()->DestroyWindow();
}

TEST_F(Pages, ACopyHasAllObjectsLockedOrNotAndTheUserStaysOnHisLayer) {
  const WNodeHandle first = activeLayer();
  draw(square(0, 0));
  // Both kinds of lock are covered: this square is locked itself, the next one through its layer.
  ASSERT_TRUE(program.command(cmd::lock));
  ASSERT_TRUE(program.command(cmd::newLayer));
  draw(square(20, 0));
  ASSERT_TRUE(program.command(cmd::layerEditable));
  SetActiveLayerCommand(drawing(), first);
  ASSERT_TRUE(program.command(cmd::duplicatePage));
  EXPECT_EQ(currentPageNumber(drawing()), 2);
  EXPECT_THAT(boxes(), ElementsAre(square(0, 0), square(20, 0)));
  // The copied page has layers of its own, so the layer is compared by name and not by handle.
  EXPECT_EQ(activeLayer().GetName(), first.GetName());
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(version().pages().size(), 1u);
}

TEST_F(Pages, AnyPageIsCopiedAndTheUserMayStay) {
  draw(square(0, 0));
  const WNodeHandle first = activeLayer().GetAbove();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const auto copy = CopyPageToNewPage(drawing(), first, 1, true, false);
  ASSERT_TRUE(copy) << copy.reason();
  EXPECT_EQ(version().pages().front()->id, copy->GetStaticID());
  // The user was on page 2. The copy goes in front of everything, so that same page is now number
  // 3.
  EXPECT_EQ(currentPageNumber(drawing()), 3);
  EXPECT_EQ(version().box(node(*copy)), version().box(node(first)));
  // The master root is not a page that can be copied. The refusal leaves no undo step, so the undo
  // below takes back the successful copy.
  EXPECT_FALSE(CopyPageToNewPage(drawing(), drawing().handle(document::masterRoot), 1, false));
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(version().pages().size(), 2u);
}

TEST_F(Layers, AreMadeOrderedFilledAndDeletedButForTheLast) {
  const WNodeHandle first = activeLayer();
  const WNodeHandle object = draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::newLayer));
  EXPECT_EQ(activeLayer().GetName(), "Layer 2");
  // Layer names must be unique, so renaming to a name already in use is refused.
  EXPECT_FALSE(LogLayerRename(drawing(), activeLayer(), first.GetName()));
  draw(square(5, 5));
  // The boxes come in stacking order: moving the first layer past the second turns (0, 0), (5, 5)
  // into (5, 5), (0, 0).
  ASSERT_TRUE(LogLayerMove(drawing(), first, activeLayer(), false));
  EXPECT_THAT(boxes(), ElementsAre(square(5, 5), square(0, 0)));

  select({object});
  ASSERT_TRUE(LogLayerMoveTo(drawing(), activeLayer()));
  EXPECT_EQ(object.GetAbove(), activeLayer());
  ASSERT_TRUE(program.command(cmd::lock));
  // What lies on other pages would go unseen.
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_TRUE(confirm(cmd::deleteLayer));
  // The handle survived the move to another layer, but becomes empty once its object is deleted,
  // even though the object was locked and on another page.
  EXPECT_FALSE(object);
  ASSERT_TRUE(program.command(cmd::previousPage));
  ASSERT_EQ(activeLayer(), first);
  EXPECT_FALSE(LogLayerDelete(drawing(), {first}));
}

TEST_F(Layers, WhoLeavesOneForAllPagesComesBackToHisOwn) {
  const std::string own = activeLayer().GetName();
  ASSERT_TRUE(program.command(cmd::newLayer));
  ASSERT_TRUE(program.command(cmd::newLayer));
  // The user's own layer is made active again with two others beside it, so coming back to it
  // cannot be a matter of there being just one choice.
  SetActiveLayerCommand(drawing(), drawing().handle(*document::layerNamed(
                                       version(), *version().pages().front(), own)));
  ASSERT_TRUE(program.command(cmd::newLayerOnEveryPage));
  ASSERT_NE(activeLayer().GetName(), own);
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  // The new page has its own layers, so the match is by name. The user does not stay on the layer
  // for all pages, although it was the active one.
  EXPECT_EQ(activeLayer().GetName(), own);
}

/// It would take away what is being edited.
TEST_F(Layers, StayAsTheyAreWhileAContainerIsOpen) {
  ASSERT_TRUE(program.command(cmd::newLayer));
  const WNodeHandle container = draw(square(0, 0, 30));
  draw(square(5, 5));
  ASSERT_TRUE(LogInsetraPlaceInside(drawing(), container, false));
  constexpr UINT commands[] = {cmd::newLayer,         cmd::newLayerOnEveryPage, cmd::layerSettings,
                               cmd::layerVisible,     cmd::layerPrintable,      cmd::layerEditable,
                               cmd::layerOnEveryPage, cmd::deleteLayer};
  // The commands are checked as enabled first; otherwise their being disabled later could have
  // some other cause than the open container.
  for (const UINT command : commands) EXPECT_TRUE(CmdUIEnabled(drawing(), command)) << command;
  select({container});
  ASSERT_TRUE(program.command(cmd::editContents));
  for (const UINT command : commands) EXPECT_FALSE(CmdUIEnabled(drawing(), command)) << command;
}

TEST_F(Layers, ThatAreLockedKeepNothingOutOfAContainerOnAnotherOne) {
  const WNodeHandle container = draw(square(0, 0, 100));
  ASSERT_TRUE(LogInsetraPlaceInside({drawing(), {draw(square(10, 10))}}, container, false));
  ASSERT_TRUE(program.command(cmd::newLayer));
  ASSERT_TRUE(LogLayerEditable(drawing(), activeLayer(), false));
  // With no container open, new objects would go to the active layer, which is locked, so creation
  // fails and the status text warns.
  EXPECT_FALSE(createArtisticText(drawing(), {}, "M8"));
  EXPECT_NE(status::layerWarning(version()), "");
  // The active layer stays locked, but the open container is now the place in use and lies on
  // another layer, so the warning goes away.
  ASSERT_TRUE(LogInsetraStartEdit(drawing(), container));
  EXPECT_EQ(status::layerWarning(version()), "");
  EXPECT_TRUE(createArtisticText(drawing(), {}, "M8"));
  draw(square(20, 20));
  // Three children: the square placed at the start, the text and the square just drawn.
  EXPECT_EQ(version().find(placeInUse(version()))->children.size(), 3u);
}

TEST_F(Layers, CreatingOneFailsWhenNothingIsLogged) {
  draw(square(0, 0));
  // The optional tells a listener that never ran from a creation that failed; an empty value would
  // not equal false.
  std::optional<bool> isMade;
  const Subscription meanwhile =
      drawing().changed.listen([&](const auto&) { isMade = CreateNewLayer(drawing()).ok(); });
  // The listener runs while the undo is still under way, and a layer asked for at that moment must
  // be reported as not made.
  ASSERT_TRUE(history().Undo());
  EXPECT_EQ(isMade, false);
}

TEST_F(Layers, TheirDialogLeavesAloneWhatTheyDoNotShare) {
  const WNodeHandle shown = activeLayer();
  ASSERT_TRUE(program.command(cmd::newLayer));
  ASSERT_TRUE(program.command(cmd::layerVisible));
  Scripted<LayerPropertiesDialog> dialog({shown, activeLayer()});
  // DoModal does not return until the dialog closes, so the clicks must be set up before it is
  // called.
  dialog.script = [&] {
    // One layer is visible and the other hidden, so the box shows neither state. A name cannot be
    // shared, so its field is disabled for two layers.
    EXPECT_EQ(dialog.IsDlgButtonChecked(dialogs::LayerProperties::visible), BST_INDETERMINATE);
    EXPECT_FALSE(dialog.GetDlgItem<CWnd>(dialogs::LayerProperties::nameBox)->IsWindowEnabled());
    dialog.GetDlgItem<CButton>(dialogs::LayerProperties::printable)->Click();
    dialog.GetDlgItem<CButton>(IDOK)->Click();
  };
  ASSERT_EQ(dialog.DoModal(), IDOK);
  // The dialog only collects the changes; they reach the drawing here. Visibility was not touched
  // and stays different, while the one click on printable turns it off for both.
  ASSERT_TRUE(LogLayerEdit(drawing(), dialog.changes));
  EXPECT_TRUE(shown.GetVisible());
  EXPECT_FALSE(activeLayer().GetVisible());
  EXPECT_FALSE(node(shown).flags.isPrintableItself || node(activeLayer()).flags.isPrintableItself);
}
