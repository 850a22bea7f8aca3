// What a user does who looks for objects, and who replaces what he has found.
#include <gmock/gmock.h>

#include "application/text/OnscreenText.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "document/TUSR.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Rollovers.h"
#include "document/operations/TimeLines.h"
#include "harness/User.h"
#include "module/finding/CFRWFindPage.h"
#include "module/finding/DetailDialogs.h"
#include "module/finding/SavedSearches.h"
#include "names/dialogs/FindEllipses.h"
#include "names/dialogs/FindFills.h"
#include "names/dialogs/FindOutlines.h"
#include "names/dialogs/FindStart.h"
#include "names/dialogs/FindSummary.h"
#include "names/dialogs/FindWhat.h"
#include "names/dialogs/FoundObjects.h"
#include "names/dialogs/ReplaceOutline.h"
#include "names/dialogs/ReplaceStart.h"
#include "src/docview/Editing.h"
#include "src/states/Hand.h"
#include "windows/controls/WCheckTree.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
namespace control = dialogs::FoundObjects;

// Plays a user who fills in the wizards for finding and replacing, then works with the window that
// stays open with the results. A test draws squares whose outline widths tell them apart, starts a
// search by the wizard or by OpenFindPage, presses buttons in the window, and reads its answer,
// the selection and the undo history. What the user will do in a dialog is set up before the
// command that opens it, since the command comes back only when the dialog has closed.
class Searching : public Editing {
 protected:
  // Makes a square and gives it an outline of that many millimetres. Tests find objects again by
  // this width, so those not meant to be found get another one, such as 0.5 or 0.7.
  WNodeHandle drawWith(double width, int left, int bottom = 0) {
    const WNodeHandle object = draw(square(left, bottom));
    EXPECT_TRUE(LogLook({drawing(), {object}}, fills::alike(fills::Outline(toUnit(width * mm)))));
    return object;
  }
  int widthOf(const WNodeHandle& object) { return node(object).outline->width; }

  // To be asked again after each Next or Back, as another page is then the active one. The cast to
  // a reference throws if the dialog is no property sheet.
  static CPropertyPage& pageOf(CDialog& wizard) {
    return *dynamic_cast<CPropertySheet&>(wizard).GetActivePage();
  }
  static void press(CWnd& dialog, int button) { dialog.SendMessage(WM_COMMAND, button); }
  // Setting the check mark does not by itself tell the page, so the click is sent after it for the
  // page's own handler.
  static void tick(CDialog& page, int box) {
    page.CheckDlgButton(box, 1);
    press(page, box);
  }
  // The value is set from outside, so the page has to be told of the change as if the user had
  // typed it.
  static void enter(CDialog& page, int box, double millimetres) {
    page.GetDlgItem<WNumbox>(box)->SetValue(millimetres * mm);
    page.SendMessage(WM_COMMAND, {box, NBN_CHANGE});
  }

  /// As he chooses them in the wizard.
  void searchForOutlines(double width) {
    // Chooses the outline type and its width and leaves the rest as the wizard offers it.
    // Afterwards the window is open and the first object found is selected.
    User user(program.frame());
    user.inDialog([&](CDialog& wizard) {
      press(wizard, ID_WIZNEXT);
      CPropertyPage& what = pageOf(wizard);
      auto& tree = *what.GetDlgItem<WCheckTree>(dialogs::FindWhat::outlines);
      tree.SetCheckState(tree.FindItemByText("Outline"), WCheckTree::on);
      press(wizard, ID_WIZNEXT);
      CPropertyPage& outline = pageOf(wizard);
      // A failed ASSERT leaves just this lambda, not the test that called it.
      ASSERT_EQ(outline.templateId(), dialogs::findOutlines);
      tick(outline, dialogs::FindOutlines::hasWidth);
      enter(outline, dialogs::FindOutlines::width, width);
      press(wizard, ID_WIZNEXT);
      press(wizard, ID_WIZFINISH);
    });
    ASSERT_TRUE(program.command(cmd::findObjects));
    program.settle();
  }

  // Needs the window to be open, as the pointer is followed unchecked.
  static CDialog& window() { return *CFRWFindPage::GetFindPage(); }
  static std::string answer() { return window().GetDlgItemText(control::answer); }
  // Settles after the click, so that answer and selection can be read at once.
  void pressInWindow(int button) {
    press(window(), button);
    program.settle();
  }
};

}  // namespace

TEST_F(Searching, ThinLinesOfAllPagesBecomeWiderInOneStep) {
  const WNodeHandle thin = drawWith(0.35, 0);
  const WNodeHandle wide = drawWith(0.7, 20);
  const WNodeHandle grouped = drawWith(0.35, 40);
  ASSERT_TRUE(LogGroup({drawing(), {grouped, drawWith(0.5, 60)}}));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  const WNodeHandle onSecondPage = drawWith(0.35, 0);
  // Counted after the drawing is made, so that the replacement can be measured alone.
  const std::size_t steps = history().GetNumUndos();

  User user(program.frame());
  user.inDialog([&](CDialog& wizard) {
    // The first page offers a group of radio buttons, from colour to letters; the choice decides
    // which page Next leads to.
    pageOf(wizard).CheckRadioButton(dialogs::ReplaceStart::colour, dialogs::ReplaceStart::letters,
                                    dialogs::ReplaceStart::outline);
    press(wizard, ID_WIZNEXT);
    CPropertyPage& page = pageOf(wizard);
    tick(page, dialogs::ReplaceOutline::fromWidth);
    enter(page, dialogs::ReplaceOutline::width, 0.35);
    // Enter takes the number, and ends nothing.
    CWnd& width = *page.GetDlgItem(dialogs::ReplaceOutline::width);
    // The box needs the focus first, or the key would not be meant for it. Had Enter closed the
    // wizard, the steps below would have no page to work on.
    width.SetFocus();
    test_input::key(width, VK_RETURN);
    tick(page, dialogs::ReplaceOutline::toWidth);
    enter(page, dialogs::ReplaceOutline::newWidth, 0.5);
    press(wizard, ID_WIZFINISH);
  });
  ASSERT_TRUE(program.command(cmd::replaceObjects));
  program.settle();
  // The window starts with the object on the page that is open, here the second page, and not with
  // number 1 of the list.
  EXPECT_EQ(answer(), "Object 3 of 3.");
  EXPECT_THAT(selected(), ElementsAre(onSecondPage));
  pressInWindow(control::replaceAll);
  EXPECT_EQ(answer(), "3 objects were changed.");
  // Three places are covered: a loose object, a member of a group and an object on another page.
  for (const WNodeHandle& each : {thin, grouped, onSecondPage}) EXPECT_EQ(widthOf(each), mm / 2);
  EXPECT_EQ(widthOf(wide), toUnit(0.7 * mm));
  // One step for three objects on two pages, so a single undo brings all of them back.
  EXPECT_EQ(history().GetNumUndos(), steps + 1);
  ASSERT_TRUE(program.command(cmd::undo));
  for (const WNodeHandle& each : {thin, grouped, onSecondPage})
    EXPECT_EQ(widthOf(each), toUnit(0.35 * mm));
}

TEST_F(Searching, ColoursAreReplacedWhereTheSelectedObjectHasThem) {
  std::vector<WNodeHandle> pipes;
  // Two squares in the same place, one red and one blue, so that just the colour tells them apart.
  for (const auto& colour : {colour::Colour::rgb(200, 0, 0), colour::Colour::rgb(0, 0, 200)}) {
    pipes.push_back(draw(square(0, 0)));
    fills::Outline outline(mm);
    outline.colour = colour;
    EXPECT_TRUE(LogLook({drawing(), {pipes.back()}}, fills::alike(outline)));
  }
  for (const WNodeHandle& pipe : pipes) {
    // Selected before the command, because the wizard takes the colour to look for from the
    // selection. The second round fails if it still offers the red of the first.
    select({pipe});
    User user(program.frame());
    user.inDialog([&](CDialog& wizard) {
      pageOf(wizard).CheckRadioButton(dialogs::ReplaceStart::colour, dialogs::ReplaceStart::letters,
                                      dialogs::ReplaceStart::colour);
      // Nothing is entered on the colour page: the old colour comes from the selected object, and
      // the new one is the white that is offered.
      press(wizard, ID_WIZNEXT);
      press(wizard, ID_WIZFINISH);
    });
    ASSERT_TRUE(program.command(cmd::replaceObjects));
    program.settle();
    pressInWindow(control::replaceAll);
    EXPECT_EQ(node(pipe).outline->colour, colour::Colour::white());
    // 2 is IDCANCEL, which closes the window so that the next round can start the command anew.
    pressInWindow(2);
  }
}

TEST_F(Searching, StepsFollowWhatBecomesOfTheDrawing) {
  const WNodeHandle first = drawWith(0.35, 0);
  const WNodeHandle second = drawWith(0.35, 20);
  const WNodeHandle third = drawWith(0.35, 40);
  searchForOutlines(0.35);
  // With the window open the command is refused.
  EXPECT_FALSE(program.command(cmd::findObjects));
  // The object drawn last comes first, so the order here is third, second, first.
  EXPECT_THAT(selected(), ElementsAre(third));

  // The next one goes, and one that comes is found too.
  ASSERT_TRUE(LogObjectDelete({drawing(), {second}}));
  pressInWindow(control::next);
  EXPECT_THAT(selected(), ElementsAre(first));
  EXPECT_EQ(answer(), "Object 2 of 2.");
  pressInWindow(control::next);
  EXPECT_THAT(answer(), HasSubstr("no more objects"));
  // Undo brings the second object back. The search had come to its end, so Next begins again at
  // the front, now with three objects.
  ASSERT_TRUE(program.command(cmd::undo));
  pressInWindow(control::next);
  EXPECT_EQ(answer(), "Object 1 of 3.");
  EXPECT_FALSE(window().GetDlgItem(control::previous)->IsWindowEnabled());
  pressInWindow(control::next);
  pressInWindow(control::previous);
  EXPECT_EQ(answer(), "Object 1 of 3.");

  // Without a drawing there is nothing to show, and nothing to fall over.
  User user(program.frame());
  // Closing a changed drawing asks whether to save it; No lets it go.
  user.answers("Save", IDNO);
  ASSERT_TRUE(program.command(cmd::closeDrawing));
  pressInWindow(control::next);
  pressInWindow(control::selectAll);
  pressInWindow(2);
  EXPECT_FALSE(CFRWFindPage::IsFindPageOpen());
}

// The lock is on the group and not on its member, yet the member counts as locked. The 0.5 mm
// object in the same group has another width and is not counted at all.
TEST_F(Searching, LockedObjectsStayAsTheyAreAndAreCounted) {
  const WNodeHandle free = drawWith(0.35, 0);
  const WNodeHandle locked = drawWith(0.35, 20);
  const auto group = LogGroup({drawing(), {locked, drawWith(0.5, 40)}});
  ASSERT_TRUE(LogObjectLock({drawing(), {*group}}));
  finding::OutlineReplacement wider;
  // The inner pair is a value and whether it is on: a condition that is off asks for nothing.
  wider.from.width = {{{toUnit(0.35 * mm), true}}};
  wider.to.width = {{{mm, true}}};
  // False looks through the whole drawing, true through the selected objects only.
  CFRWFindPage::OpenFindPage(wider, false);
  pressInWindow(control::replaceAll);
  EXPECT_EQ(answer(), "One object was changed. One is locked and stays as it was.");
  EXPECT_EQ(widthOf(free), mm);
  EXPECT_EQ(widthOf(locked), toUnit(0.35 * mm));
}

TEST_F(Searching, ATextThatIsBeingWrittenChangesWithTheOthers) {
  const WNodeHandle line = drawWith(0.35, 0);
  const std::size_t steps = history().GetNumUndos();
  ASSERT_TRUE(program.command(cmd::textTool));
  Hand(program).click({30 * mm, 30 * mm});
  const WNodeHandle words = OnscreenText::current()->frame();
  // The objects are named by their ids, without a search, so both replacements are offered to the
  // line and to the text alike.
  const auto replace = [&](const finding::Replacement& what) {
    return bool(ApplyReplacement(drawing(), what, {line.GetStaticID(), words.GetStaticID()}));
  };
  finding::OutlineReplacement wider;
  wider.to.width = {{{mm, true}}};
  // This comes before the first letter is typed, so the text is still empty.
  EXPECT_TRUE(replace(wider));
  test_input::type(program.view(), "M8");
  finding::LetterReplacement larger;
  larger.to.size = {{text::fromPoints(48), true}};
  EXPECT_TRUE(replace(larger));
  // Typing goes on after the replacement, so the text must still be open for writing and the
  // cursor still at its end.
  test_input::type(program.view(), "x20");
  EXPECT_EQ(wordsIn(words), "M8x20");
  // One run means that the letters typed before and after the change of size have the same style.
  EXPECT_EQ(node(words).details->story->paragraph(0).runs.size(), 1u);
  EXPECT_EQ(widthOf(line), mm);
  // Choosing another tool ends the writing before the steps are undone.
  ASSERT_TRUE(program.command(cmd::pickTool));
  while (history().GetNumUndos() > steps) ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(widthOf(line), toUnit(0.35 * mm));
  // Undoing back to the count from before the text leaves the line alone in the drawing.
  EXPECT_EQ(boxes().size(), 1u);
}

TEST_F(Searching, ClearingTheDetailsLeavesNoCondition) {
  // Three different conditions are on at the start, so that clearing has something to take away.
  CFindInfo info;
  info.ellipse.shape = {finding::EllipseTest::Shape::arc, true};
  info.ellipse.hasAngles = true;
  info.ellipse.size.width.isOn = true;
  User user(program.frame());
  user.inDialog([](CDialog& details) {
    press(details, dialogs::FindEllipses::clear);
    // Clearing happens in the dialog; OK is what brings the result into info.
    press(details, IDOK);
  });
  finding::editDetails(info, finding::Kind::ellipse);
  EXPECT_FALSE(info.ellipse.shape.isOn || info.ellipse.hasAngles || info.ellipse.size.width.isOn);
}

TEST_F(Searching, ASampleOfAPatternIsMadeOfAFileAndStaysWhileItIsOff) {
  using enum dialogs::FindFills::Control;
  // A small file of the test's own, in the folder of the user's data.
  const std::filesystem::path file = folders::userData() / "tile.svg";
  ASSERT_TRUE(replaceFile(file,
                          "<svg xmlns='http://www.w3.org/2000/svg' width='8mm' height='4mm'>"
                          "<rect width='9' height='9'/></svg>"));
  drawWith(0.35, 0);
  User user(program.frame());
  user.inDialog([&](CDialog& wizard) {
    press(wizard, ID_WIZNEXT);
    auto& tree = *pageOf(wizard).GetDlgItem<WCheckTree>(dialogs::FindWhat::fills);
    tree.SetCheckState(tree.FindItemByText("Bitmap pattern"), WCheckTree::on);
    press(wizard, ID_WIZNEXT);
    CPropertyPage& fills = pageOf(wizard);
    ASSERT_EQ(fills.templateId(), dialogs::findFills);
    {
      // The sheet for the sample opens on top of the wizard and the file dialog on top of the
      // sheet, so each level needs a user of its own.
      UserAbove above(wizard);
      above.inDialog([&](CDialog& sheet) {
        EXPECT_EQ(dynamic_cast<CPropertySheet&>(sheet).GetPageCount(), 1);
        UserAbove inSheet(sheet);
        // Prepared before OK is pressed: the first OK finds no picture and opens the file dialog,
        // the second accepts the sheet with the picture chosen.
        inSheet.choosesFile(file);
        // Without a picture it asks for one.
        press(sheet, IDOK);
        press(sheet, IDOK);
      });
      // This click opens the sheet, so what happens in it had to be set up above.
      tick(fills, likeSample);
    }
    EXPECT_TRUE(fills.IsDlgButtonChecked(likeSample));
    // Turning the sample off and on again opens no sheet to fill in: the picture is kept
    // meanwhile, as the finished search shows.
    tick(fills, anyFill);
    EXPECT_FALSE(fills.IsDlgButtonChecked(likeSample));
    tick(fills, likeSample);
    press(wizard, ID_WIZNEXT);
    press(wizard, ID_WIZFINISH);
  });
  ASSERT_TRUE(program.command(cmd::findObjects));
  program.settle();
  const auto& sample =
      CFRWFindPage::GetFindPage()->search()->samples[std::size_t(finding::FillType::image)];
  ASSERT_TRUE(sample.isOn);
  EXPECT_EQ(sample.value->kind(), fills::FillKind::imagePattern);
}

TEST_F(Searching, WhoThinksBetterOfEditingKeepsHisSearch) {
  drawWith(0.35, 0);
  searchForOutlines(0.35);
  // A copy, since the window's own search is what must be shown not to change.
  const CFindInfo before = *CFRWFindPage::GetFindPage()->search();
  User user(program.frame());
  user.inDialog([](CDialog& wizard) {
    // Editing opens the wizard at the choice of types, with no start page before it and with the
    // present search filled in.
    auto& tree = *pageOf(wizard).GetDlgItem<WCheckTree>(dialogs::FindWhat::outlines);
    EXPECT_EQ(tree.GetCheckStateByText("Outline"), WCheckTree::on);
    tree.SetCheckState(tree.FindItemByText("Outline"), WCheckTree::off);
    press(wizard, ID_WIZNEXT);
    // The mark has been taken away and Next pressed by now, so Cancel must drop a change that a
    // page had already passed on.
    press(wizard, IDCANCEL);
  });
  pressInWindow(control::edit);
  EXPECT_EQ(*CFRWFindPage::GetFindPage()->search(), before);
  EXPECT_EQ(answer(), "Object 1 of 1.");
}

TEST_F(Searching, ANewSearchKeepsNothingOfAnOlderOne) {
  namespace start = dialogs::FindStart;
  drawWith(0.35, 0);
  User user(program.frame());
  user.inDialog([](CDialog& wizard) {
    // Chooses where the search comes from on the start page and goes on from there.
    const auto from = [&](int origin) {
      pageOf(wizard).CheckRadioButton(start::newSearch, start::likeSelected, origin);
      press(wizard, ID_WIZNEXT);
    };
    // Tells whether the page for the types has outlines marked, and checks that it is that page.
    const auto asksOutline = [&] {
      EXPECT_EQ(pageOf(wizard).templateId(), dialogs::findWhat);
      return pageOf(wizard)
                 .GetDlgItem<WCheckTree>(dialogs::FindWhat::outlines)
                 ->GetCheckStateByText("Outline") == WCheckTree::on;
    };
    from(start::likeSelected);
    // A search like the selected object leads to a summary first; its edit button goes on to the
    // types, where the outline of the object is marked.
    press(pageOf(wizard), dialogs::FindSummary::edit);
    EXPECT_TRUE(asksOutline());
    press(wizard, ID_WIZBACK);
    // The wizard still holds what it took from the object, and a new search has to drop it.
    from(start::newSearch);
    EXPECT_FALSE(asksOutline());
    press(wizard, IDCANCEL);
  });
  ASSERT_TRUE(program.command(cmd::findObjects));
}

TEST_F(Searching, OnlySelectedObjectsAreLookedAtWhenThatIsWanted) {
  const WNodeHandle meant = drawWith(0.35, 0);
  const WNodeHandle other = drawWith(0.35, 20);
  finding::OutlineReplacement wider;
  wider.from.width = {{{toUnit(0.35 * mm), true}}};
  wider.to.width = {{{mm, true}}};
  select({meant});
  // True limits the search to what is selected now, so the other object is not counted although it
  // has the same width.
  CFRWFindPage::OpenFindPage(wider, true);
  EXPECT_EQ(answer(), "Object 1 of 1.");
  // One after the other, each a step.
  pressInWindow(control::replace);
  EXPECT_EQ(widthOf(meant), mm);
  EXPECT_EQ(widthOf(other), toUnit(0.35 * mm));
  // The changed object no longer has the old width, and the other still has it but was not
  // selected.
  EXPECT_EQ(answer(), "No objects were found.");
}

TEST_F(Searching, AReplacementInAContainerIsTakenBackAtOnce) {
  const WNodeHandle inner[] = {drawWith(0.35, 0), drawWith(0.35, 40)};
  for (const WNodeHandle& each : inner) {
    // The container gets the place of its content and a width that the search does not match.
    const WNodeHandle container = drawWith(0.7, each == inner[0] ? 0 : 40);
    ASSERT_TRUE(LogInsetraPlaceInside({drawing(), {each}}, container, false));
  }
  finding::OutlineReplacement wider;
  wider.from.width = {{{toUnit(0.35 * mm), true}}};
  wider.to.width = {{{mm, true}}};
  CFRWFindPage::OpenFindPage(wider, false);
  EXPECT_EQ(answer(), "Object 1 of 2.");
  pressInWindow(control::replace);
  // The sum leaves open which of the two comes first: exactly one must have become wider.
  EXPECT_EQ(widthOf(inner[0]) + widthOf(inner[1]), mm + toUnit(0.35 * mm));
  // One undo must reach the replacement itself, even though the window may have opened a container
  // to show the object.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(widthOf(inner[0]) + widthOf(inner[1]), 2 * toUnit(0.35 * mm));
}

TEST_F(Searching, SavedSearchesStandInTheMenu) {
  const std::string file = program.home() / "thin.fin";
  drawWith(0.35, 0);
  searchForOutlines(0.35);
  const CFindInfo search = *CFRWFindPage::GetFindPage()->search();
  User user(program.frame());
  user.choosesFile(file);
  finding::askWhereToSave(search);
  // One search was saved, so the menu has a first entry and no second.
  EXPECT_FALSE(program.command(cmd::firstRecentSearch + 1));
  ASSERT_TRUE(program.command(cmd::firstRecentSearch));
  EXPECT_EQ(*CFRWFindPage::GetFindPage()->search(), search);

  // Who wants to keep his search, and then does not say where, still has it.
  CFindInfo other = search;
  // Now the window holds a search that differs from the saved one, and choosing another from the
  // menu asks whether to save it.
  other.noOutline = true;
  CFRWFindPage::OpenFindPage(other);
  // Yes to saving, then Cancel where the file is to be chosen: the entry is not opened, and the
  // unsaved search stays.
  user.answers("Save", IDYES).cancels();
  ASSERT_TRUE(program.command(cmd::firstRecentSearch));
  EXPECT_EQ(*CFRWFindPage::GetFindPage()->search(), other);

  // A file that has gone leaves the menu and the present search alone.
  std::filesystem::remove(file);
  user.answers("no longer there", IDOK);
  // The command still counts as carried out, since it shows the message and drops the entry. That
  // is why the same command is refused afterwards.
  ASSERT_TRUE(program.command(cmd::firstRecentSearch));
  EXPECT_TRUE(CFRWFindPage::IsFindPageOpen());
  EXPECT_FALSE(program.command(cmd::firstRecentSearch));
}

TEST_F(Searching, AllAreSelectedOnceGroupsAndContainersAreOpen) {
  const WNodeHandle alone = drawWith(0.35, 0);
  const WNodeHandle inGroup = drawWith(0.35, 20);
  ASSERT_TRUE(LogGroup({drawing(), {inGroup, drawWith(0.7, 30)}}));
  const WNodeHandle inside = drawWith(0.35, 42, 2);
  ASSERT_TRUE(LogInsetraPlaceInside({drawing(), {inside}}, drawWith(0.7, 40), false));
  const auto locked = LogGroup({drawing(), {drawWith(0.35, 60), drawWith(0.7, 70)}});
  ASSERT_TRUE(LogObjectLock({drawing(), {*locked}}));
  // Four objects match: one alone, one in a group, one in a container and one in a locked group.
  searchForOutlines(0.35);
  EXPECT_EQ(answer(), "Object 1 of 4.");
  pressInWindow(control::next);
  // It can be worked on: its container is open.
  EXPECT_THAT(selected(), ElementsAre(inside));
  // The depth is 0 in the first container and -1 when none is open.
  EXPECT_EQ(depthInContainers(drawing()), 0);
  // Searching again while the container is open still finds all four, so the open container does
  // not narrow the search.
  CFRWFindPage::OpenFindPage(CFindInfo(*CFRWFindPage::GetFindPage()->search()));
  EXPECT_EQ(answer(), "Object 1 of 4.");
  pressInWindow(control::next);
  pressInWindow(control::next);
  EXPECT_THAT(selected(), ElementsAre(inGroup));
  EXPECT_EQ(depthInContainers(drawing()), -1);
  {
    User user(program.frame());
    // Cancelling the second question also drops the Yes to the first: the selection stays at the
    // one object shown.
    user.answers("in containers", IDYES).answers("in groups", IDCANCEL);
    pressInWindow(control::selectAll);
    EXPECT_EQ(selected().size(), 1u);
  }
  User user(program.frame());
  // Groups may be taken apart and containers may not. So 2 of 4 are selected, and the one in the
  // container and the locked one are left out.
  user.answers("in containers", IDNO).answers("in groups", IDYES);
  pressInWindow(control::selectAll);
  EXPECT_EQ(answer(),
            "2 objects are selected. 2 were left out: they are locked, or in groups or "
            "containers.");
  EXPECT_THAT(selected(), testing::UnorderedElementsAre(alone, inGroup));
  // Taking the group apart is a step in the history, and one undo puts the object back into it.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(version().parent(node(inGroup))->treeNodeType, document::TreeNodeType::group);
}

TEST_F(Searching, WhatItHasOpenedIsNoLimitForTheNextAndCostsNoRedo) {
  drawWith(0.35, 0);
  const WNodeHandle inside = drawWith(0.35, 22, 2);
  ASSERT_TRUE(LogInsetraPlaceInside({drawing(), {inside}}, drawWith(0.7, 20), false));
  // Drawn and undone just to have something to redo.
  drawWith(0.7, 40);
  ASSERT_TRUE(program.command(cmd::undo));
  searchForOutlines(0.35);
  EXPECT_THAT(selected(), ElementsAre(inside));
  // Showing the object opened its container; if that were an ordinary change, the redo would be
  // gone.
  ASSERT_TRUE(program.command(cmd::redo));

  const CFindInfo search = *CFRWFindPage::GetFindPage()->search();
  // Closing the window leaves the container open, so the second round starts inside it and must
  // still count both objects.
  for (const char* const time : {"opens it", "finds it open"}) {
    CFRWFindPage::OpenFindPage(CFindInfo(search));
    EXPECT_EQ(answer(), "Object 1 of 2.") << time;
    EXPECT_EQ(depthInContainers(drawing()), 0) << time;
    pressInWindow(IDCANCEL);
  }
}

TEST_F(Searching, MembersOfASelectedGroupAreStillMeantOnceItIsTakenApart) {
  const document::Nodes thin{drawWith(0.35, 0), drawWith(0.35, 20)};
  const auto group = LogGroup({drawing(), thin});
  ASSERT_TRUE(group);
  select({*group});
  finding::OutlineReplacement wider;
  wider.from.width = {{{toUnit(0.35 * mm), true}}};
  wider.to.width = {{{mm, true}}};
  // The search is limited to the group, which no longer exists once its members are selected. They
  // must still belong to the search when everything is replaced.
  CFRWFindPage::OpenFindPage(wider, true);
  User user(program.frame());
  user.answers("in groups", IDYES);
  pressInWindow(control::selectAll);
  pressInWindow(control::replaceAll);
  for (const WNodeHandle& each : thin) EXPECT_EQ(widthOf(each), mm);
}

TEST_F(Searching, AllAreSelectedInARolloverThatIsOpen) {
  const document::Nodes thin{drawWith(0.35, 0), drawWith(0.35, 20)};
  ASSERT_TRUE(LogROCreate({drawing(), thin}));
  const WNodeHandle rollover =
      drawing().handle(*document::containerOf(version(), node(thin.front())));
  ASSERT_TRUE(LogInsetraStartEdit(drawing(), rollover));
  searchForOutlines(0.35);
  // No user stands ready for a question: the rollover is open, so its objects can be selected
  // where they are.
  pressInWindow(control::selectAll);
  EXPECT_THAT(selected(), testing::UnorderedElementsAreArray(thin));
  ASSERT_TRUE(LogInsetraStopEdit(drawing()));
  // The rollover still has its normal state, so selecting inside it took nothing out.
  EXPECT_TRUE(stateOf(version(), node(rollover), document::MouseState::normal));

  // From outside they are taken out of it.
  User user(program.frame());
  user.answers("in containers", IDYES);
  CFRWFindPage::OpenFindPage(CFindInfo(*CFRWFindPage::GetFindPage()->search()));
  pressInWindow(control::selectAll);
  // Other objects may be selected along with these two.
  EXPECT_THAT(selected(), testing::IsSupersetOf(thin));
}

TEST_F(Searching, GoesToTheFrameInWhichAnObjectIsSeen) {
  drawWith(0.7, 0);
  const WNodeHandle late = drawWith(0.35, 20);
  // The object is seen from frame 20 to 30, and the search goes to the first of these.
  ASSERT_TRUE(LogObjectTimeLine(late, {20, 30}));
  searchForOutlines(0.35);
  EXPECT_EQ(drawing().GetActiveFrame(), 20);
  EXPECT_THAT(selected(), ElementsAre(late));
}
