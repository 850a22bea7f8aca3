// All pages at a glance: chosen, moved, named and drawn.

#include <thread>

#include "application/PropertyRecords.h"
#include "document/NodeIds.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/text/TextLog.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/app/WVGApp.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/PageCommands.h"
#include "module/frame/CommandGates.h"
#include "module/pagesorter/PageOrder.h"
#include "module/pagesorter/WPageImageMgr.h"
#include "module/pagesorter/WSortViewPageNameEditBox.h"
#include "src/docview/Editing.h"

namespace {

// The tests make pages, open the sorter over the view and work it with mouse and keys at points
// reckoned from the same grid that it uses. makePages() has to come before open(), because the
// grid depends on the number of pages at that moment, and the ids noted there let order() tell
// where each page went. Results are read from the document and from the pages chosen in the
// sorter, often followed by an undo that shows how many steps were logged.
class PageSorter : public Editing {
 protected:
  // The height of a thumbnail whose page measures 297 by 210 and is drawn as wide as the grid's
  // side.
  static constexpr int heightOfPage = PageGrid::side * 210 / 297;

  void makePages(int count) {
    // The wider window leaves room for the four columns that open() demands, so the first four
    // pages lie in one row.
    PixelRect window = program.frame().GetWindowRect();
    window.right += 400;
    program.frame().MoveWindow(window);
    // The drawing has one page already, so for six pages five are made. The user stays on the
    // first one.
    ASSERT_TRUE(LogPageCreate(drawing(), {.count = count - 1, .page = 1, .goesThere = false}));
    // Moving a page does not change its id, so this list keeps the first order for later
    // comparison.
    for (const document::Node* page : version().pages()) made.push_back(page->id);
  }
  void open() {
    ASSERT_TRUE(program.command(cmd::pageSorter));
    program.settle();
    // Finds the sorter as the window that lies over a corner of the page view. If another kind of
    // window is there, the cast gives null and the test stops.
    sorter = dynamic_cast<WPageImageMgr*>(
        CWnd::WindowFromPoint(program.view().pageView()->ClientToScreen({5, 5})));
    ASSERT_TRUE(sorter);
    // Has to be reckoned as the sorter does it, or the clicks would miss their pages.
    grid =
        PageGrid::in(sorter->GetClientRect().width() - 12, sorter->pageCount(), heightOfPage, 16);
    ASSERT_GE(grid.columns, 4);
  }
  /// In the first row.
  PixelPoint middle(int page) const {
    const PixelPoint corner = grid.corner(page);
    return {corner.x + PageGrid::side / 2, corner.y + heightOfPage / 2};
  }
  PixelPoint name(int page) const {
    // From the middle down to the lower edge of the thumbnail, over the gap, and a little into the
    // line of the name.
    return {middle(page).x, middle(page).y + heightOfPage / 2 + PageGrid::gapAboveName + 8};
  }
  void drag(int page, PixelPoint to, test_input::Modifiers keys = {}) {
    // Pressed without the keys, since with Ctrl the press could take the page out of the choice.
    // The first short move starts the drag, and the keys count from there to the release.
    test_input::press(*sorter, middle(page));
    test_input::move(*sorter, {middle(page).x + 20, middle(page).y}, keys);
    test_input::move(*sorter, to, keys);
    test_input::release(*sorter, to, test_input::Button::left, keys);
    program.settle();
  }
  /// By the places that the pages had at first, counted from 0.
  std::vector<int> order() {
    std::vector<int> places;
    for (const document::Node* page : version().pages()) {
      // A result of 1, 0 means that the page which was second now comes first.
      places.push_back(int(std::ranges::find(made, page->id) - made.begin()));
    }
    return places;
  }
  std::vector<int> chosen() const {
    std::vector<int> numbers;
    for (const WNodeHandle& page : sorter->GetSelectedPageNodes()) {
      // These numbers count from 1, while order() and middle() count from 0.
      numbers.push_back(sorter->numberOf(page));
    }
    return numbers;
  }

  WPageImageMgr* sorter = nullptr;
  PageGrid grid;
  std::vector<document::NodeId> made;
};

using testing::ElementsAre;

}  // namespace

TEST_F(PageSorter, PutsPagesInOrderInOneStepEach) {
  makePages(6);
  open();
  test_input::click(*sorter, middle(0));
  test_input::click(*sorter, middle(3), test_input::Button::left, {.control = true});
  // Left of the middle means in front of that page. The first and the fourth page go together
  // before the third: 1, then 0 and 3, then 2, 4, 5.
  drag(3, {middle(2).x - 60, middle(2).y});
  EXPECT_THAT(order(), ElementsAre(1, 0, 3, 2, 4, 5));
  EXPECT_THAT(chosen(), ElementsAre(2, 3));
  drag(0, {middle(0).x + 5, middle(0).y});
  EXPECT_THAT(order(), ElementsAre(1, 0, 3, 2, 4, 5)) << "it was let go where it lay";
  // A single undo restores the first order, so the drop that moved nothing has left no step.
  ASSERT_TRUE(program.command(undo));
  EXPECT_THAT(order(), ElementsAre(0, 1, 2, 3, 4, 5));

  test_input::click(*sorter, middle(3));
  test_input::click(*sorter, middle(1), test_input::Button::left, {.shift = true});
  // Pages 1 to 3 are chosen and let go just before or just after the first of them, which is
  // inside their own block, so nothing may move.
  for (const int way : {-60, 60}) {
    drag(1, {middle(1).x + way, middle(1).y});
    EXPECT_THAT(order(), ElementsAre(0, 1, 2, 3, 4, 5)) << "they were let go among themselves";
  }

  // Chooses the first page alone, so that the drag after it takes one page and not the former
  // three.
  test_input::click(*sorter, middle(0));
  drag(1, {middle(0).x - 60, middle(0).y}, {.control = true});
  EXPECT_EQ(version().pages().size(), 7u);
  // With Ctrl a copy is put in front of the first page. The copy becomes the chosen one and has
  // number 1.
  EXPECT_THAT(chosen(), ElementsAre(1)) << "the copy";
  ASSERT_TRUE(program.command(undo));

  test_input::press(*sorter, middle(1));
  test_input::move(*sorter, middle(3));
  test_input::key(*sorter, VK_ESCAPE);
  // Escape has already ended the drag, so letting go over another page must not move anything.
  test_input::release(*sorter, middle(3));
  EXPECT_THAT(order(), ElementsAre(0, 1, 2, 3, 4, 5)) << "taken back";

  test_input::press(*sorter, middle(5));
  // The page goes while the button is still down on it. The move and release that follow must cope
  // with a page that no longer exists.
  ASSERT_TRUE(program.command(cmd::deletePage));
  test_input::move(*sorter, middle(1));
  test_input::release(*sorter, middle(1));
  EXPECT_THAT(order(), ElementsAre(0, 1, 2, 3, 4)) << "what the hand held is gone";
}

TEST_F(PageSorter, AnArticleFlowsAndLeadsFromPageToPageOnItsCopiesToo) {
  makePages(2);
  const auto frameOn = [&](int page) {
    // A frame is laid on the active page, so that page has to be turned to first.
    drawing().GoToPage(page);
    const WNodeHandle frame = createFramedText(drawing(), square(0, 0, 20));
    EXPECT_TRUE(LogObjectCreate({drawing(), {frame}}));
    return frame;
  };
  const WNodeHandle first = frameOn(0), second = frameOn(1);
  ASSERT_TRUE(setWords(first, "Oil the wheel now and then") && LogTextLinkFrames(first, second));
  ASSERT_TRUE(LogUrlUpdate({drawing(), {first}},
                           Each<URLINFO>::alike({.address = document::pageAddress(2)})));
  // The pages are handed over in reverse, yet the copies are to follow the order in the drawing:
  // page 3 is the copy of page 1 and page 4 that of page 2.
  const auto copies = copyPages(drawing(), drawing().handles({made[1], made[0]}), {1, false});
  ASSERT_TRUE(copies) << copies.reason();
  std::vector<document::NodeId> flow;
  // Collects the pages on which the copied text has its frames, in the order in which it flows. It
  // has to run through the copies and not back into the old frames.
  for (const document::Node* const text :
       document::everyTextIn(version(), document::idsOf(*copies)))
    for (const document::NodeId frame : framesOf(version(), *text))
      flow.push_back(version().pageOf(*version().find(frame))->id);
  EXPECT_EQ(flow, document::idsOf(*copies));
  std::vector<std::string> addresses;
  for (const document::Node* const each : document::everythingIn(version(), {document::pagesRoot}))
    if (const std::string address = webAddressOf(*each).address; !address.empty())
      addresses.push_back(address);
  // The original still leads to page 2, while the copy leads to page 4, the copy of page 2.
  EXPECT_THAT(addresses,
              testing::UnorderedElementsAre(document::pageAddress(2), document::pageAddress(4)));
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(version().pages().size(), 2u);
}

TEST_F(PageSorter, ChoosesByMouseAndKeysAndOpensAPage) {
  makePages(6);
  // Drawn before the sorter opens, so that there is something selected to be put aside and given
  // back.
  const WNodeHandle object = draw(square(0, 0));
  open();
  EXPECT_TRUE(selected().empty());
  EXPECT_THAT(chosen(), ElementsAre(1));
  test_input::click(*sorter, middle(3), test_input::Button::left, {.shift = true});
  EXPECT_THAT(chosen(), ElementsAre(1, 2, 3, 4));
  // Ctrl on a page that is chosen takes it out again.
  test_input::click(*sorter, middle(1), test_input::Button::left, {.control = true});
  EXPECT_THAT(chosen(), ElementsAre(1, 3, 4));
  select({object});  // in the list of objects
  // Choosing a page clears the selection of objects, even one made while the sorter was open.
  test_input::key(*sorter, VK_END);
  EXPECT_THAT(chosen(), ElementsAre(6));
  EXPECT_TRUE(selected().empty()) << "the bars are for the page";
  test_input::key(*sorter, VK_ESCAPE);
  program.settle();
  EXPECT_THAT(selected(), ElementsAre(object)) << "as it was before";
  EXPECT_TRUE(program.view().HasFocus());

  open();
  test_input::doubleClick(*sorter, middle(2));
  program.settle();
  EXPECT_EQ(version().data().activePage, made[2]);
  // The double click opened another page than the one the object lies on, so the earlier selection
  // is not brought back.
  EXPECT_TRUE(selected().empty());
}

TEST_F(PageSorter, LetsPagesBeNamedWhereTheirNamesStand) {
  makePages(3);
  open();
  // Types a new name into the field that is open and ends it with the given key. The field has to
  // vanish either way; only the name shows whether it was taken.
  const auto type = [&](int end) {
    auto* const field = sorter->GetDlgItem<WSortViewPageNameEditBox>(WSortViewPageNameEditBox::id);
    ASSERT_TRUE(field);
    test_input::type(*field, "Gearbox");
    test_input::key(*field, end);
    program.settle();
    EXPECT_FALSE(sorter->GetDlgItem(WSortViewPageNameEditBox::id));
  };
  test_input::click(*sorter, name(1));
  EXPECT_FALSE(sorter->GetDlgItem(WSortViewPageNameEditBox::id)) << "the first click only chooses";
  test_input::click(*sorter, name(1));
  type(VK_ESCAPE);
  EXPECT_EQ(drawing().pageName(1), "Page 2");
  // The command opens the field on the chosen page, here still the second, without a click on the
  // name.
  ASSERT_TRUE(program.command(cmd::renamePage));
  type(VK_RETURN);
  EXPECT_EQ(drawing().pageName(1), "Gearbox");

  // Who saves or closes means what he sees.
  ASSERT_TRUE(program.command(cmd::renamePage));
  test_input::type(*sorter->GetDlgItem(WSortViewPageNameEditBox::id), "Housing");
  // From here the drawing counts as saved, so only the name still being typed can be a reason to
  // ask.
  drawing().markSaved(version());
  User user(program.frame());
  user.answers("Save", IDCANCEL);
  ASSERT_TRUE(program.command(cmd::closeDrawing));
  // Closing was cancelled, yet the name is in: it was taken from the open field before the
  // question came.
  EXPECT_EQ(drawing().pageName(1), "Housing");
}

TEST_F(PageSorter, WalksTheHistoryOnlyAsFarAsItIsAboutPages) {
  makePages(2);
  draw(square(0, 0));
  // The history now has the square, the new name and the new size, in this order. The sorter can
  // undo the last two but not the first.
  ASSERT_TRUE(RenamePage(drawing(), drawing().handle(made[0]), "Cover"));
  ASSERT_TRUE(LogPageSize(drawing(), 100 * mm, 100 * mm));
  open();
  for (const UINT step : {undo, cmd::redo}) {
    ASSERT_TRUE(program.command(step));
    EXPECT_TRUE(selected().empty()) << "nobody would see it";
  }
  ASSERT_TRUE(program.command(cmd::deletePage));
  EXPECT_FALSE(CmdUIEnabled(drawing(), cmd::deleteSelection));
  EXPECT_EQ(version().pages().size(), 1u);
  EXPECT_FALSE(program.command(cmd::deletePage)) << "one page stays";
  // Takes back the deletion, the size and the name, so the first page has its old name again.
  for (int step = 0; step < 3; ++step) ASSERT_TRUE(program.command(undo)) << step;
  EXPECT_EQ(drawing().pageName(0), "Page 1");
  EXPECT_FALSE(program.command(undo)) << "the square belongs to the drawing";
  ASSERT_TRUE(program.command(cmd::redo));
  // Given a second time, the command closes the sorter. After that the name and then the square
  // can be undone.
  ASSERT_TRUE(program.command(cmd::pageSorter));
  ASSERT_TRUE(program.command(undo));
  EXPECT_TRUE(program.command(undo));
}

TEST_F(PageSorter, TheBarsWorkOnAllChosenPagesAndGiveTheKeyboardBack) {
  makePages(3);
  g_pVGApp->GetAppPrefs().SetApplyToCurrentPage(true);
  const auto isWide = [&](int page) {
    const document::PageData& data = *version().find(made[page])->details->page;
    return data.width > data.height;
  };
  // Turns the second page alone, so that the two pages chosen below differ and a command for both
  // is seen to work.
  ASSERT_TRUE(LogPageOrientation(drawing(), !isWide(1), drawing().handle(made[1])));
  const bool wide = isWide(0);
  open();
  test_input::click(*sorter, middle(0));
  test_input::click(*sorter, middle(1), test_input::Button::left, {.control = true});
  ASSERT_TRUE(program.command(wide ? cmd::landscape : cmd::portrait));
  EXPECT_EQ(isWide(1), wide);

  program.frame().focusDrawing();
  // Keys that go to the view while the sorter covers it have to work for the sorter: Ctrl+Z undoes
  // the turn, and End chooses the last page.
  test_input::key(program.view(), 'Z', {.control = true});
  program.settle();
  EXPECT_NE(isWide(1), wide) << "taken back";
  test_input::key(program.view(), VK_END);
  EXPECT_THAT(chosen(), ElementsAre(3));

  const auto isToldWide = [&] {
    return drawing().GetSelectionInfo().GetPropPageSize().isLandscape;
  };
  test_input::click(*sorter, middle(1));
  // The undo has left the second page unlike the first, so the bars must tell of the clicked page
  // and not of the active one.
  EXPECT_NE(isToldWide(), wide);
  ASSERT_TRUE(program.command(cmd::pageSorter));
  EXPECT_EQ(isToldWide(), wide) << "of the page on which the user works";
}

TEST_F(PageSorter, ChosenPagesKeepTheSideAndTheDirectionThatNobodyChanges) {
  constexpr std::int32_t mm = unitsPerMillimetre;
  makePages(2);
  g_pVGApp->GetAppPrefs().SetApplyToCurrentPage(true);
  ASSERT_TRUE(LogPageSize(drawing(), 300 * mm, 200 * mm, 0, drawing().handle(made[0])));
  ASSERT_TRUE(LogPageSize(drawing(), 100 * mm, 200 * mm, 0, drawing().handle(made[1])));
  open();
  test_input::click(*sorter, middle(0));
  test_input::click(*sorter, middle(1), test_input::Button::left, {.control = true});
  const auto sizes = [&] {
    std::vector<std::pair<int, int>> all;
    for (const document::NodeId page : made) {
      const document::PageData& data = *version().find(page)->details->page;
      // Turned into whole millimetres, so that the expected sizes can be read easily.
      all.emplace_back(data.width / mm, data.height / mm);
    }
    return all;
  };
  using Sizes = std::vector<std::pair<int, int>>;
  // The second number field of this command is the height. The widths of 300 and 100 mm were not
  // touched and have to stay different.
  const auto& height = program.numberField(cmd::pageSize, 1);
  height.change(150 * mm);
  EXPECT_EQ(sizes(), (Sizes{{300, 150}, {100, 150}}));
  std::get<framework::ChoiceField>(program.frame().fieldsOf(cmd::paperType)[0]).choose(1);
  const Sizes now = sizes();
  // Both pages get the same paper, but the first lies and the second stands, so the sides of one
  // are those of the other exchanged.
  EXPECT_EQ(now[0], std::pair(now[1].second, now[1].first));
}

TEST_F(PageSorter, LeavesThePagesAsTheyAreWhileAContainerIsOpen) {
  const WNodeHandle container = draw(square(0, 0, 30));
  draw(square(5, 5));
  // Puts the square just drawn into the container, which gives the container contents to edit.
  ASSERT_TRUE(LogInsetraPlaceInside(drawing(), container, false));
  makePages(2);
  select({container});
  ASSERT_TRUE(program.command(cmd::editContents));
  // Used before and after the sorter opens, since having it open must not make commands available
  // that an open container forbids.
  const auto refuseAll = [&] {
    for (const UINT command : {cmd::insertPageBefore, cmd::insertPagesAfterThese, cmd::deletePage,
                               cmd::switchPageOrientation, cmd::resizePage})
      EXPECT_FALSE(program.command(command)) << command;
  };
  refuseAll();
  for (const UINT command : {cmd::renamePage, cmd::goToPage})
    EXPECT_FALSE(program.command(command)) << command;
  open();
  refuseAll();
}

TEST_F(PageSorter, EndsWithItsWindowWhileTheUserWorksInAnother) {
  WVGView& worksIn = program.view();
  CMDIChildWnd* const window = program.frame().MDIGetActive();
  const PixelSize size = worksIn.GetClientRect().size();
  ASSERT_TRUE(program.command(cmd::newWindow));
  CMDIChildWnd* const other = program.frame().MDIGetActive();
  ASSERT_TRUE(program.command(cmd::pageSorter));
  // Goes back to the first window while the sorter stays open in the second.
  program.frame().MDIActivate(*window);
  program.settle();
  const WNodeHandle object = draw(square(0, 0));
  // The deletion has to take the object selected in this window and not a page of the sorter. The
  // undo then brings the object back, selected.
  for (const UINT command : {cmd::deleteSelection, cmd::undo})
    ASSERT_TRUE(program.command(command));
  EXPECT_THAT(selected(), ElementsAre(object)) << "where he sees it";
  // Closing the other window ends its sorter too, which must not bring an old selection into the
  // window where the user works.
  other->SendMessage(WM_CLOSE);
  program.settle();
  EXPECT_THAT(selected(), ElementsAre(object));
  EXPECT_EQ(worksIn.GetClientRect().size(), size) << "it fills its room as before";
}

TEST_F(PageSorter, ShowsWhatIsOnThePages) {
  makePages(2);
  draw(square(-50, -50, 100));
  const fills::FillPtr black = std::make_shared<fills::Fill>(colour::Colour::rgb(0, 0, 0));
  const auto colourOf = [&](int page) {
    // Thumbnails appear with some delay, so this looks again until the point is no longer white,
    // and gives up after 2000 rounds.
    for (int i = 0; i < 2000; ++i) {
      program.settle();
      if (test_input::colourAt(*sorter, middle(page)) != 0xFFFFFFFF) break;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return test_input::colourAt(*sorter, middle(page));
  };
  const document::NodeId square = drawing().selection().ids().front();
  const auto fill = [&](const fills::FillPtr& fill) {
    ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
      draft.change(square, [&](document::Node& node) { node.fill = fill; });
      return Result();
    }));
  };
  fill(black);
  open();
  EXPECT_EQ(colourOf(0), 0xFF000000);
  // Read at once, since an empty page stays white and waiting for another colour would use up all
  // the rounds. The first page is drawn by now.
  EXPECT_EQ(test_input::colourAt(*sorter, middle(1)), 0xFFFFFFFF);
  // Pages and drawings may go while their thumbnails are being drawn.
  ASSERT_TRUE(LogPageDelete(drawing(), 1));
  program.settle();
  EXPECT_EQ(sorter->pageCount(), 1);
  // The sorter is still open when the document goes. Settling once more lets whatever is left of
  // the drawing work run without it.
  program.document().OnCloseDocument();
  program.settle();
}
