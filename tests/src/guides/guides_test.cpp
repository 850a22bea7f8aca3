// Guidelines, and what the pointer snaps to in the window.
#include <gmock/gmock.h>

#include "application/snapping/CSnappingManager.h"
#include "application/snapping/SnapKeys.h"
#include "document/HelpLayers.h"
#include "document/Paper.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Transforms.h"
#include "harness/User.h"
#include "module/display/CRulerGridBehavior.h"
#include "module/display/RulerUnits.h"
#include "module/docview/GuidelineCommands.h"
#include "module/docview/PresetGuidelines.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/dialogs/GuideListPage.h"
#include "names/dialogs/PresetGuidesPage.h"
#include "src/states/Hand.h"
#include "tools/base/Creation.h"
#include "tools/base/SelectionBox.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/WNubixTreeCtrlSheet.h"

namespace {

using document::SnapKind;
using Kind = GUIDELINE::Kind;

// Lays, finds, moves and removes guidelines by commands, dialogs and the mouse, and checks where
// the pointer snaps. Guidelines are told apart by the line they lie on, measured from the zero of
// the rulers, so many tests subtract that zero from places on the page. Those laid from the
// settings of the drawing are replaced as a set when the settings or the paper change, while
// guides laid or moved by hand stay. Steps of the history are counted in many places, since a
// whole dialog or a repeated request may add one at most.
constexpr int mm = unitsPerMillimetre;

class Guides : public testing::Test {
 protected:
  // The entry may be left out where the command needs none, as for removing all. Adding without
  // one lays the default guideline, which has({}) then finds.
  bool execute(GuidelineCommand command, const GUIDELINE& entry = {}) {
    return ExecuteGuidelineCommand(program.document(), command, entry).ok();
  }
  // Goes by the line and not by how it was written down: a level guide is also found as a point
  // with an angle of 180 degrees.
  bool has(const GUIDELINE& entry) { return bool(FindGuideline(program.document(), entry)); }

  void drawCircle() {
    ASSERT_TRUE(program.command(cmd::ellipseTool));
    // With Control the drag gives a circle. Its box is kept so that places on the rim and the
    // centre can be worked out.
    hand.drag({-30 * mm, -30 * mm}, {30 * mm, 30 * mm}, {.control = true});
    circle = program.document().version().box(*hand.objects().front());
  }
  std::optional<SnapKind> snapsAt(Point place) {
    // A mouse that stays where it is tells nothing.
    test_input::move(program.view(), {1, 1});
    hand.move(place);
    // Null when nothing was in reach, which becomes an empty value and can be compared like the
    // others.
    const document::Snapped* snapped = program.view().GetSnappingMgr().last();
    return snapped ? std::optional(snapped->kind) : std::nullopt;
  }

  // Declared before the hand, which is made from it.
  RunningProgram program;
  Hand hand{program};
  Rect circle;
};

}  // namespace

TEST_F(Guides, AreFoundByTheirLineAndDeletedByTheirKind) {
  // Zero is moved off its usual place, so that a guide laid and looked for in different measures
  // would not be found.
  setZero(*program.document().GetDocPrefs(), program.document().version(), {7 * mm, -9 * mm});
  const GUIDELINE level{Kind::horizontal, {0, 10 * mm}}, upright{Kind::vertical, {5 * mm, 0}};
  const GUIDELINE rising{Kind::twoPoints, {0, 0}, {mm, mm}};
  const GUIDELINE falling{.kind = Kind::pointAndAngle, .angle = toAngle(-30)};
  for (const GUIDELINE& each : {level, upright, rising, falling}) {
    ASSERT_TRUE(execute(GuidelineCommand::add, each));
  }
  // Two equal points give no direction, so there is no line to lay.
  EXPECT_FALSE(execute(GuidelineCommand::add, {Kind::twoPoints, {mm, mm}, {mm, mm}}));
  EXPECT_TRUE(has({Kind::pointAndAngle, {50 * mm, 10 * mm}, {}, toAngle(180)}));
  // The rising guide passes through 0, 0 and one millimetre up and across, which is 45 degrees, so
  // it also passes through -20, -20.
  EXPECT_TRUE(has({Kind::pointAndAngle, {-20 * mm, -20 * mm}, {}, toAngle(45)}));
  // A single unit aside is another line.
  EXPECT_FALSE(has({Kind::horizontal, {0, 10 * mm + 1}}));

  // Both slanting guides are of one kind here, although one is given by two points and the other
  // by an angle.
  EXPECT_TRUE(execute(GuidelineCommand::removeSimilar, rising));
  EXPECT_TRUE(has(level) && has(upright) && !has(rising) && !has(falling));
  EXPECT_TRUE(execute(GuidelineCommand::remove, level));
  EXPECT_FALSE(execute(GuidelineCommand::remove, level));
  EXPECT_TRUE(execute(GuidelineCommand::removeAll));
  EXPECT_FALSE(has(upright));
  // Three commands changed something. The removal that failed in between left no step, or the
  // first two wouldn't all be back.
  for (int step = 0; step < 3; ++step) ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(has(level) && has(upright) && has(rising) && has(falling));
}

TEST_F(Guides, AreNotLaidWhereNobodyCouldMoveThem) {
  const document::Version& version = program.document().version();
  const document::Node& layer = *helpLayer(version, *version.find(version.data().activePage),
                                           document::PathType::guidesLayer);
  ASSERT_TRUE(LogLayerEditable(program.document(), program.document().handle(layer), false));
  EXPECT_FALSE(execute(GuidelineCommand::add));
  EXPECT_FALSE(has({}));

  drawCircle();
  User user(program.frame());
  // Set up before the command at the end, which opens the dialog and runs this while it is open.
  user.inDialog([&](CDialog& sheet) {
    CPropertyPage& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
    const auto click = [&page](int button) { page.GetDlgItem<CButton>(button)->Click(); };
    UserAbove above(sheet);
    // The answer has to be ready before the button is pressed, because the message about the lock
    // stands above the dialog and holds it up.
    above.answers("locked", IDOK);
    click(dialogs::GuideListPage::add);
    sheet.SendMessage(WM_COMMAND, ID_APPLY_NOW);
    // The refused guide must not stay in the list as if it had been laid.
    EXPECT_EQ(page.GetDlgItem<CListBox>(dialogs::GuideListPage::guideList)->GetCount(), 0);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::guideOptions));
}

TEST_F(Guides, BelongToTheirPage) {
  const GUIDELINE level{Kind::horizontal, {0, 10 * mm}};
  ASSERT_TRUE(execute(GuidelineCommand::add, level));
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_FALSE(has(level));
  ASSERT_TRUE(execute(GuidelineCommand::add, level));
  // Clears the second page. The guide with the same line on the first one has to survive.
  ASSERT_TRUE(execute(GuidelineCommand::removeAll));
  ASSERT_TRUE(program.command(cmd::previousPage));
  EXPECT_TRUE(has(level));
}

TEST_F(Guides, OfTheDrawingFollowItsPages) {
  const GUIDELINE own{Kind::horizontal, {0, 10 * mm}};
  ASSERT_TRUE(execute(GuidelineCommand::add, own));
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  preferences.SetUseColumnGuidelines(true);
  preferences.SetNumColumnGuidelines(3);
  preferences.SetDistanceBetweenGuidelines(5.0 * mm);
  const auto count = [&] { return guidelinesOnPage(program.document()).size(); };
  ASSERT_TRUE(ApplyPresetGuidelines(program.document()));
  ASSERT_TRUE(ApplyPresetGuidelines(program.document()));
  // Three columns with a gap have two lines each, which makes 6, and the user's own guide is the
  // seventh. Asking twice doubles nothing.
  EXPECT_EQ(count(), 7u);
  const std::int32_t right = program.view().zoom().page().right;
  EXPECT_TRUE(has({Kind::vertical, {right, 0}}));
  EXPECT_TRUE(program.command(cmd::undo));  // one step, however often they were asked for
  EXPECT_EQ(count(), 1u);
  EXPECT_TRUE(program.command(cmd::redo));
  // A lock keeps the hand off them, and not the page.
  ASSERT_TRUE(LogObjectLock({program.document(), guidelinesOnPage(program.document())}));

  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  // The own guide stays on its page, so the new one has the six of the columns.
  EXPECT_EQ(count(), 6u);
  IDrawPageSetupData setup;
  setup.width = 1000 * mm;
  setup.height = 500 * mm;
  ASSERT_TRUE(LogPageSetup(program.document(), setup));
  const std::int32_t zero = zeroOf(program.document().version()).x;
  // Paper 1000 mm wide reaches 500 mm to either side of its middle. Zero is read again, because
  // the paper may have moved it.
  EXPECT_TRUE(has({Kind::vertical, {500 * mm - zero, 0}}));
  EXPECT_FALSE(has({Kind::vertical, {right - zero, 0}}));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(has({Kind::vertical, {right, 0}}));

  EXPECT_EQ(preferences.GetHFrequencyForGuidelines(), 0.1) << "a new drawing's have a centimetre";
  // A copy is changed, and SetMeasures() hands it over. It fails and leaves the six lines alone,
  // but the preferences keep what was asked for.
  WPrefsDoc fine = preferences;
  fine.SetUseGridGuidelines(true);
  fine.SetHFrequencyForGuidelines(1e5);
  EXPECT_FALSE(SetMeasures(program.document(), fine)) << "more lines than a page can use";
  EXPECT_EQ(count(), 6u);
  EXPECT_TRUE(preferences.GetUseGridGuidelines()) << "what was set can be mended";
  CRulerGridBehavior rulers;
  rulers.LoadSettings(program.view());
  rulers.across.origin = mm;
  rulers.worldScale = 2;
  // Fails as well while the grid can't be laid, and yet the world scale arrives in the
  // preferences.
  EXPECT_FALSE(rulers.ApplySettings(program.view()));
  EXPECT_EQ(preferences.GetWorldScale(), 2);

  preferences.SetUseNubixPresets(true);
  preferences.SetPrintableAreaMargin(true);
  ASSERT_TRUE(ApplyPresetGuidelines(program.document()));
  // Four margins take the place of the six column lines.
  EXPECT_EQ(count(), 4u) << "the printer is asked first";
}

TEST_F(Guides, AreListedAndChangedByTheirValues) {
  const GUIDELINE level{Kind::horizontal, {0, 10 * mm}}, upright{Kind::vertical, {5 * mm, 0}};
  for (const GUIDELINE& each : {level, upright}) ASSERT_TRUE(execute(GuidelineCommand::add, each));
  using namespace dialogs;
  // The options open with the selected guide chosen in their list, so the change of its value
  // below meets this one.
  program.document().TreeMgr()->SelectNode(FindGuideline(program.document(), level));
  User user(program.frame());
  user.inDialog([&](CDialog& sheet) {
    CPropertyPage& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
    CListBox& list = *page.GetDlgItem<CListBox>(GuideListPage::guideList);
    ASSERT_EQ(list.GetCount(), 2);
    page.GetDlgItem<WNumbox>(GuideListPage::y)->SetValue(30 * mm);
    page.GetDlgItem<CButton>(GuideListPage::modify)->Click();
    // The second entry is the upright guide, which is removed.
    list.SetCurSel(1);
    page.GetDlgItem<CButton>(GuideListPage::removeChosen)->Click();
    // Added as a new one, so with the guide moved to 30 mm there are two again.
    page.GetDlgItem<WNumbox>(GuideListPage::angle)->SetValue(45);
    page.GetDlgItem<CButton>(GuideListPage::add)->Click();
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::guideOptions));
  EXPECT_TRUE(has({Kind::horizontal, {0, 30 * mm}}));
  EXPECT_FALSE(has(level) || has(upright));
  EXPECT_EQ(guidelinesOnPage(program.document()).size(), 2u);
  // Changing, removing and adding in one dialog make a single step.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(has(level) && has(upright));
}

TEST_F(Guides, ChangeAtOnceInTheListAndComeBackWithCancel) {
  const GUIDELINE level{Kind::horizontal, {0, 10 * mm}};
  const GUIDELINE other{Kind::horizontal, {-50 * mm, 20 * mm}};
  const GUIDELINE upright{Kind::vertical, {5 * mm, 0}};
  for (const GUIDELINE& each : {level, other, upright})
    ASSERT_TRUE(execute(GuidelineCommand::add, each));
  program.document().TreeMgr()->SelectNode(FindGuideline(program.document(), level));
  const std::size_t steps = hand.steps();
  // Cancel comes first and must leave all three guides, as the second round needs them again.
  for (const int answer : {IDCANCEL, IDOK}) {
    User user(program.frame());
    user.inDialog([&](CDialog& dialog) {
      auto& sheet = dynamic_cast<WNubixTreeCtrlSheet&>(dialog);
      // Remembered so that the test can leave this page of the dialog and come back to it.
      const HTREEITEM list = sheet.GetTreeCtrl()->GetSelectedItem();
      EXPECT_EQ(sheet.GetActivePage()
                    ->GetDlgItem<CListBox>(dialogs::GuideListPage::guideList)
                    ->GetCurSel(),
                0)
          << "level ones are listed from below";
      // Takes both level guides, though one is chosen, and the drawing shows it while the dialog
      // is still open.
      sheet.GetActivePage()->GetDlgItem<CButton>(dialogs::GuideListPage::removeKind)->Click();
      EXPECT_TRUE(has(upright) && !has(level) && !has(other));
      // The pages of the options show the drawing as it is, and this one what will be.
      sheet.GetTreeCtrl()->SelectItem(sheet.GetTreeCtrl()->GetParentItem(list));
      EXPECT_TRUE(has(level));
      sheet.GetTreeCtrl()->SelectItem(list);
      EXPECT_FALSE(has(level));
      sheet.SendMessage(WM_COMMAND, UINT(answer));
    });
    // Holds for both answers: a cancelled dialog isn't a command that failed.
    EXPECT_EQ(program.command(cmd::guideOptions), true);
    EXPECT_EQ(has(level) && has(other), answer == IDCANCEL);
    // The comparison counts as 0 or 1: no step after Cancel and one after OK.
    EXPECT_EQ(hand.steps(), steps + (answer == IDOK));
  }
}

TEST_F(Guides, ThatAllPagesShareComeOnce) {
  WVGDoc& document = program.document();
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  document.GetDocPrefs()->SetUseNubixPresets(true);
  document.GetDocPrefs()->SetPageBorderMargin(true);
  ASSERT_TRUE(ApplyPresetGuidelines(document));
  const document::Version& version = document.version();
  const document::Node* const layer = document::helpLayer(
      version, *version.find(version.data().activePage), document::PathType::guidesLayer);
  ASSERT_TRUE(LogLayerOnAllPages(document, document.handle(*layer), true));
  ASSERT_TRUE(ApplyPresetGuidelines(document));
  // Sharing the layer must not bring the four lines of the border twice.
  EXPECT_EQ(guidelinesOnPage(document).size(), 4u);
  const std::size_t steps = hand.steps();
  ASSERT_TRUE(ApplyPresetGuidelines(document));
  EXPECT_EQ(hand.steps(), steps) << "they are there already";
}

TEST_F(Guides, OfTheDrawingStayAsTheUserLeftThem) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetUseNubixPresets(true);
  document.GetDocPrefs()->SetPageBorderMargin(true);
  ASSERT_TRUE(ApplyPresetGuidelines(document));
  const Rect paper = program.view().zoom().page();
  const Point zero = zeroOf(document.version());
  // The page is measured in the drawing and a guide from zero, hence the difference.
  const GUIDELINE left{Kind::vertical, {paper.left - zero.x, 0}};
  const GUIDELINE right{Kind::vertical, {paper.right - zero.x, 0}};
  const GUIDELINE aside{Kind::vertical, {paper.left + 5 * mm - zero.x, 0}};
  // One of the four is deleted and another moved, the two ways in which a user can depart from the
  // settings.
  ASSERT_TRUE(execute(GuidelineCommand::remove, right));
  ASSERT_TRUE(LogDistortMove({document, {FindGuideline(document, left)}}, {5 * mm, 0}));
  const auto isAsLeft = [&] { return has(aside) && !has(left) && !has(right); };
  ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(guidelinesOnPage(document).size(), 4u) << "a new page has all";
  // This turns the second page. The first keeps its paper, so its guides have no reason to be laid
  // anew.
  ASSERT_TRUE(program.command(cmd::switchPageOrientation));
  ASSERT_TRUE(program.command(cmd::previousPage));
  EXPECT_TRUE(isAsLeft());
  // Its own paper is another one now.
  ASSERT_TRUE(program.command(cmd::switchPageOrientation));
  const Point turned = zeroOf(document.version());
  EXPECT_TRUE(has({Kind::vertical, {paper.left + 5 * mm - turned.x, 0}})) << "moved by hand";
  // Four new lines for the turned paper and the one moved by hand, which no longer counts among
  // those of the settings.
  EXPECT_EQ(guidelinesOnPage(document).size(), 5u);
}

TEST_F(Guides, TurnedByHandLeadThroughAPointOrAtWholeSteps) {
  program.command(cmd::rectangleTool);
  hand.drag({20 * mm, 30 * mm}, {60 * mm, 50 * mm});
  // The corner that the free turn has to catch.
  const Point corner{hand.boxOf(0).left, hand.boxOf(0).top};
  program.command(cmd::pickTool);
  for (const bool isInSteps : {false, true}) {
    // An angle of 7 degrees, so that a guide left where it was would not pass for one turned to a
    // whole step.
    ASSERT_TRUE(execute(GuidelineCommand::add, {.kind = Kind::pointAndAngle, .angle = toAngle(7)}));
    // A guide just added is selected.
    const WNodeHandle guide = program.document().TreeMgr()->FirstSelected();
    program.document().SetDistortMode(EDistortMode::turn);
    program.settle();
    // From the middle to the right, until an arrow lies there.
    tools::SelectionBox box(program.view(), tools::SelectionBox::Use::measuring);
    const double slope = std::tan(7 * std::numbers::pi / 180);
    Point arrow;
    // Goes along the guide by one millimetre at a time. At 100 mm to the right, the height is 100
    // times 0.1228, so about 12.3 mm. The limit of 1000 mm ends the search if there is no arrow.
    while (box.current().handleAt(hand.pixelOf(arrow)) != tools::Handle::turn) {
      arrow.x += mm;
      arrow.y = toUnit(arrow.x * slope);
      ASSERT_LT(arrow.x, 1000 * mm);
    }
    // Lets go a few pixels beside the corner, so the guide passes through it only if the pointer
    // snaps.
    hand.drag(arrow, hand.beside(corner, 3, 2), {.control = isInSteps});
    const auto& line = *program.document()
                            .version()
                            .find(guide.GetStaticID())
                            ->details->recipe->as<document::GuidelineRecipe>();
    const double angle = toDegrees(directionOf(line));
    if (isInSteps) {
      // The remainder is taken to the nearest multiple: with steps of 15, an angle of 14.999999
      // gives almost 0 and not almost 15.
      EXPECT_NEAR(std::remainder(angle, tools::constrainDegrees()), 0, 1e-5) << angle;
      // Zero is a whole step too, so this makes sure that the guide was turned upwards.
      EXPECT_GT(angle, 7);
    } else {
      const RealPoint way{std::cos(angle * std::numbers::pi / 180),
                          std::sin(angle * std::numbers::pi / 180)};
      // The way has length 1, so the cross product is the distance of the corner from the line, in
      // units of the drawing. Rounding may cost up to 10.
      EXPECT_NEAR(cross(way, RealPoint(corner) - RealPoint(line.through)), 0, 10);
    }
  }
}

TEST_F(Guides, OfTheDrawingTakeThePlaceOfTheOldOnesAndKeepToThePaper) {
  // The scale must not reach the margins: 20 mm typed below are 20 mm on the paper.
  program.document().GetDocPrefs()->SetWorldScale(50);
  const auto count = [&] { return guidelinesOnPage(program.document()).size(); };
  using namespace dialogs;
  const auto setColumns = [&](int columns) {
    User user(program.frame());
    user.inDialog([&](CDialog& dialog) {
      auto& sheet = dynamic_cast<WNubixTreeCtrlSheet&>(dialog);
      CTreeCtrl& tree = *sheet.GetTreeCtrl();
      const HTREEITEM presets = tree.GetSelectedItem();
      // The list of the page's guides knows the old ones.
      tree.SelectItem(tree.GetChildItem(tree.GetParentItem(presets)));
      tree.SelectItem(presets);
      CPropertyPage& page = *sheet.GetActivePage();
      for (const int box : {int(PresetGuidesPage::margins), int(PresetGuidesPage::columns)}) {
        // A click turns the box over, and in the second call it is ticked already.
        if (!page.IsDlgButtonChecked(box)) page.GetDlgItem<CButton>(box)->Click();
      }
      for (const int box : {int(PresetGuidesPage::topMargin), int(PresetGuidesPage::leftMargin)}) {
        page.GetDlgItem(box)->SetFocus();
        // Typed with the unit, so the result doesn't depend on the unit that the field shows.
        test_input::type(sheet, "20 mm");
      }
      page.GetDlgItem<WNumbox>(PresetGuidesPage::columnCount)->SetValue(columns);
      sheet.SendMessage(WM_COMMAND, ID_APPLY_NOW);
      // Comes after Apply and must add no second step, as a single undo below takes all of it
      // back.
      sheet.SendMessage(WM_COMMAND, IDOK);
    });
    ASSERT_TRUE(program.command(cmd::presetGuideOptions));
  };
  setColumns(3);
  const std::size_t ofThree = count();
  const Rect paper = program.view().zoom().page();
  const Point origin = zeroOf(program.document().version());
  EXPECT_TRUE(has({Kind::vertical, {paper.left + 20 * mm - origin.x, 0}}));
  EXPECT_TRUE(has({Kind::horizontal, {0, paper.top - 20 * mm - origin.y}}));
  setColumns(4);
  // Three columns without a gap have 4 lines and four have 5. The old lines are gone, or there
  // would be more.
  EXPECT_EQ(count(), ofThree + 1) << "columns without a gap share their lines";
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(count(), ofThree);
  EXPECT_EQ(program.document().version().preferences().GetNumColumnGuidelines(), 3);

  const WNodeHandle needless = guidelinesOnPage(program.document()).front();
  // Removed by hand. OK in a dialog where nothing was changed must not bring it back.
  ASSERT_TRUE(LogObjectDelete({program.document(), {needless}}));
  for (const UINT options : {cmd::presetGuideOptions, cmd::rulerOptions}) {
    User user(program.frame());
    user.inDialog([](CDialog& sheet) { sheet.SendMessage(WM_COMMAND, IDOK); });
    ASSERT_TRUE(program.command(options));
    EXPECT_EQ(count(), ofThree - 1) << "nothing new was asked for";
  }
  // One undo brings the line back, so neither dialog left a step.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(count(), ofThree);

  ASSERT_TRUE(program.command(cmd::duplicatePage));
  // The copy has its guides from the page it was made from, and they aren't laid a second time.
  EXPECT_EQ(count(), ofThree);
  ASSERT_TRUE(program.command(cmd::switchPageOrientation));
  const Rect turned = program.view().zoom().page();
  const std::int32_t zero = zeroOf(program.document().version()).y;
  // The margin is measured from the top of the turned paper.
  EXPECT_TRUE(has({Kind::horizontal, {0, turned.top - 20 * mm - zero}}));
  EXPECT_EQ(count(), ofThree);
}

TEST_F(Guides, OfTheDrawingGoBackTogetherWithTheUnitThatTheyFollow) {
  WVGDoc& document = program.document();
  document.GetDocPrefs()->SetUseNubixPresets(true);
  document.GetDocPrefs()->SetOneInchMargin(true);
  // Sets a known unit first, to which the undo has to return.
  setRulerUnits(document, Unit::millimetre, Unit::millimetre);
  ASSERT_TRUE(ApplyPresetGuidelines(document));
  setRulerUnits(document, Unit::inch, Unit::inch);
  // The margins follow the unit, so changing it touches the guides too. One undo has to take back
  // both.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(document.version().preferences().GetXRulerUnits(), Unit::millimetre);
}

TEST_F(Guides, TakeTheColoursOfTheDrawingAndTellTheirAngle) {
  ASSERT_TRUE(execute(GuidelineCommand::add, {.kind = Kind::pointAndAngle, .angle = toAngle(30)}));
  const WNodeHandle guide = program.document().TreeMgr()->FirstSelected();
  // Looks into the current version each time, since each change makes a new one.
  const auto colour = [&] {
    return program.document().version().find(guide.GetStaticID())->outline->colour;
  };
  const colour::Colour before = colour(), red = colour::Colour::rgb(255, 0, 0);
  // Both colours are red, so it doesn't matter which of them this guide takes.
  ASSERT_TRUE(SetGuidelineColours(program.document(), red, red));
  EXPECT_EQ(colour(), red);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(colour(), before);

  const auto& field = program.numberField(cmd::rotationAngle);
  // A field without a value counts as 0 here and fails.
  EXPECT_NEAR(field.value().value_or(0), 30, 1e-6);
  field.change(45);
  EXPECT_NEAR(field.value().value_or(0), 45, 1e-6);
}

TEST(GuidesOnPaper, EndAtItsBorderOrAtALargerFrame) {
  const Rect paper{-100, 50, 100, -50};
  using Ends = std::array<Point, 2>;
  // Through the middle at 45 degrees the line leaves by the lower and upper borders, where x is
  // -50 and 50 as y is.
  EXPECT_EQ(IntersectGuidelineWithPaper(paper, {toAngle(45), {}}), (Ends{{{-50, -50}, {50, 50}}}));
  // A height of 170 lies above the border at 50, so the line misses the paper. It ends 300 beyond
  // either side instead.
  EXPECT_EQ(IntersectGuidelineWithPaper(paper, {0, {0, 170}}), (Ends{{{-400, 170}, {400, 170}}}));
  // At the largest coordinate the ends must still run upwards, which a sum that overflows could
  // break.
  const Ends far = IntersectGuidelineWithPaper(paper, {toAngle(90), {INT32_MAX, 0}});
  EXPECT_LT(far[0].y, far[1].y);
}

TEST_F(Guides, AHeldKeyChoosesWhatThePointerSnapsTo) {
  drawCircle();
  const Point rim{circle.right, Point(rounded(circle.centre())).y};
  // Twenty pixels aside, whatever the zoom.
  const Point besideCentre =
      rounded(RealPoint(circle.centre()) + RealPoint{program.view().zoom().pixelsInDrawing(20), 0});
  EXPECT_EQ(snapsAt(rim), SnapKind::quadrant);
  EXPECT_EQ(snapsAt(besideCentre), std::nullopt);

  test_input::hold(program.view(), '7', true);
  // A held key takes the place of the usual choice: the quadrant is given up while the centre is
  // sought, even from a distance that gave nothing before.
  EXPECT_EQ(snapsAt(rim), std::nullopt);
  EXPECT_EQ(snapsAt(besideCentre), SnapKind::centre);
  // Two keys are as good as none.
  test_input::hold(program.view(), '6', true);
  EXPECT_EQ(snapsAt(rim), SnapKind::quadrant);
  test_input::hold(program.view(), '7', false);
  EXPECT_EQ(snapsAt(rim), SnapKind::edge);
  // Let go at the end, so that no key stays held.
  test_input::hold(program.view(), '6', false);
}

TEST(SnapKeys, AreOffWhenAProgramBegins) {
  // The first round leaves the key switched on, and the second has to find it off again.
  for (int start = 0; start < 2; ++start) {
    RunningProgram program;
    EXPECT_FALSE(isSnapKeyOn(cmd::stayAtPointer));
    ASSERT_TRUE(program.command(cmd::stayAtPointer));
    ASSERT_TRUE(isSnapKeyOn(cmd::stayAtPointer));
  }
}

TEST_F(Guides, AreSeenWhereThePointerKeepsToThemAlsoWithoutMarks) {
  drawCircle();
  WPrefsApp& preferences = tools::preferences();
  preferences.SetDynamicGuideOn(true);
  preferences.SetHighlightSnapNodes(false);
  const Point top{Point(rounded(circle.centre())).x, circle.top};
  const Point level{top.x + 60 * mm, top.y};
  // The pointer has to rest on the top of the circle first, since the guide to the right leads
  // from there.
  ASSERT_EQ(snapsAt(top), SnapKind::quadrant);
  ASSERT_EQ(snapsAt(level), SnapKind::guide);
  // Outside the circle, whose rim is 30 mm from the middle, so the ink can only be the guide's.
  EXPECT_TRUE(hand.seesInk({top.x + 45 * mm, top.y}));
  // Four pixels off the line a mark around the snapped place would show, and it is switched off.
  EXPECT_FALSE(hand.seesInk(hand.beside(level, 0, 4)));
}

TEST_F(Guides, LeadAlongTheSelectedCurveAndAwayFromIt) {
  drawCircle();
  const RealPoint centre = circle.centre();
  // The way 0.6, 0.8 has length 1, as 0.36 and 0.64 make 1. With a radius of 30 mm that is 18 and
  // 24 mm, on the rim but at no quadrant.
  const RealPoint outwards = RealPoint{0.6, 0.8} * (circle.width() / 2.0);
  ASSERT_EQ(snapsAt(rounded(centre + outwards)), SnapKind::edge);
  // The exact point on the curve and not the rounded place of the pointer, as the directions below
  // are worked out from it.
  const RealPoint rim = *program.view().GetSnappingMgr().GetLastSnapPoint();
  const RealPoint radius = rim - centre;
  // The way to the menu leads over empty paper.
  ASSERT_EQ(snapsAt(rounded(rim + radius)), std::nullopt);
  // Both commands go by the last point on the curve, although the pointer has moved off it since.
  ASSERT_TRUE(program.command(cmd::perpendicularGuide));
  ASSERT_TRUE(program.command(cmd::tangentGuide));
  EXPECT_EQ(snapsAt(rounded(rim + radius)), SnapKind::guide);
  // The radius turned by a right angle: 18, 24 becomes -24, 18, which runs along the tangent.
  EXPECT_EQ(snapsAt(rounded(rim + RealPoint{-radius.y, radius.x})), SnapKind::guide);
}
