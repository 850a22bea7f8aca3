// Panels that put objects in their place and cut their corners.
#include "document/snapping/SnapPreferences.h"
#include "harness/User.h"
#include "module/arrange/AlignDistribute.h"
#include "module/arrange/Panels.h"
#include "module/docview/ViewInUse.h"
#include "names/dialogs/AlignAndDistribute.h"
#include "names/dialogs/Corners.h"
#include "names/dialogs/PositionPanel.h"
#include "names/dialogs/SizePanel.h"
#include "src/docview/Editing.h"
#include "src/states/Hand.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

using testing::ElementsAre;

namespace {

// Works the arranging panels through their controls and compares the boxes, paths and undo steps
// that result. The helpers find a control, act on it and let the program settle, so that the panel
// has caught up before the next line looks at it. Tests that use select on an open panel have to
// settle by themselves. What the alignment panel is set to belongs to the whole program, so its
// tests reset that before they open it.
class Arranging : public Editing {
 protected:
  /// Nothing of this asks anything.
  User user{program.frame()};

  // A panel that is no CDialog makes the cast to a reference throw, which ends the test.
  CDialog& open(const GUID& panel) {
    EXPECT_TRUE(program.frame().showDocker(panel, true));
    program.settle();
    return dynamic_cast<CDialog&>(*program.frame().dockerWindow(panel));
  }
  // Reads the state before the click, because the click may change it. The click is sent even to a
  // disabled button, so the caller has to look at the result.
  bool press(CDialog& panel, int button) {
    CButton& control = *panel.GetDlgItem<CButton>(button);
    const bool isEnabled = control.IsWindowEnabled();
    control.Click();
    program.settle();
    return isEnabled;
  }
  // SetCurSel alone notifies nobody, so the messages that a user's choice would cause are sent
  // around it, in their order.
  void choose(CDialog& panel, int list, int place) {
    CComboBox& control = *panel.GetDlgItem<CComboBox>(list);
    panel.SendMessage(WM_COMMAND, {list, CBN_DROPDOWN});
    control.SetCurSel(place);
    panel.SendMessage(WM_COMMAND, {list, CBN_SELENDOK});
    program.settle();
  }
  // The length is in units of the document, hence the factor mm in the callers. The panel learns
  // of the new value through the message.
  void enter(CDialog& panel, int field, std::int32_t length) {
    panel.GetDlgItem<WNumbox>(field)->SetValue(length);
    panel.SendMessage(WM_COMMAND, {field, NBN_CHANGE});
    program.settle();
  }
};

}  // namespace

TEST_F(Arranging, AlignsAndDistributesInOneStepWhatThePanelSays) {
  namespace ui = dialogs::AlignAndDistribute;
  AlignDistributeInfo::ofProgram() = {};
  const WNodeHandle first = draw(square(0, 0)), second = draw(square(15, 20)),
                    last = draw(square(60, 50));
  ASSERT_TRUE(program.command(cmd::alignAndDistribute));
  CDialog& panel = open(arrange::alignPanel);
  select({first, second, last});
  program.settle();
  // Three objects are selected, but no way to align or distribute is chosen yet.
  EXPECT_FALSE(panel.GetDlgItem(ui::apply)->IsWindowEnabled());

  EXPECT_TRUE(press(panel, ui::alignTop));
  EXPECT_TRUE(press(panel, ui::gapsAcross));
  const std::size_t steps = history().GetNumUndos();
  EXPECT_TRUE(press(panel, ui::apply));
  // The outer squares stay at 0 and 60. Between 10 and 60 the middle one leaves 40 mm, so both
  // gaps are 20 and it starts at 30.
  EXPECT_THAT(boxes(), ElementsAre(square(0, 50), square(30, 50), square(60, 50)));
  // Both directions together make a single step to undo.
  EXPECT_EQ(history().GetNumUndos(), steps + 1);
  ASSERT_TRUE(program.command(undo));

  // A direction is either aligned or distributed.
  EXPECT_TRUE(press(panel, ui::alignLeft));
  EXPECT_FALSE(panel.IsDlgButtonChecked(ui::gapsAcross));

  // One alone has nothing but the page to go by.
  select({first});
  program.settle();
  EXPECT_FALSE(panel.GetDlgItem(ui::apply)->IsWindowEnabled());
  constexpr int pageCentre = 2;
  choose(panel, ui::target, pageCentre);
  EXPECT_TRUE(press(panel, ui::apply));
  // The square now reaches from -5 to 5 both ways, so its middle lies on the centre of the page,
  // not its left or top edge.
  EXPECT_EQ(version().box(node(first)), square(-5, -5));
}

TEST_F(Arranging, AlignsToAPointThatTheUserClicks) {
  namespace ui = dialogs::AlignAndDistribute;
  // The assignment yields the program's own settings, not a copy, so the target set next is what
  // the panel finds.
  AlignDistributeInfo& info = AlignDistributeInfo::ofProgram() = {};
  info.target = AlignDistributeInfo::Target::point;
  const WNodeHandle object = draw(square(0, 0));
  CDialog& panel = open(arrange::alignPanel);
  EXPECT_TRUE(press(panel, ui::alignLeft));
  EXPECT_TRUE(press(panel, ui::apply));
  Hand hand(program);
  // Snapping makes the click land on exactly 30 mm, which the comparison below needs.
  hand.snapToMillimetres();
  hand.click(at(30, 5));
  EXPECT_EQ(version().box(node(object)).left, 30 * mm);
}

TEST_F(Arranging, AlignsToTheGridOfThePlaneInUse) {
  AlignDistributeInfo info;
  info.target = AlignDistributeInfo::Target::grid;
  info.horizontal.side = info.vertical.side = AlignDistributeInfo::Side::second;
  const document::DocumentGrid grid = document::gridOf(version());
  const WNodeHandle object = draw(square(1, 2));
  // The square isn't put back between the rounds. The second starts where the first left it, and
  // has to be off the grid of its own plane again.
  for (const UINT command : {cmd::planeXY, cmd::firstPlane}) {
    SCOPED_TRACE(command);
    ASSERT_TRUE(program.command(command));
    const Matrix plane = matrixOfPlaneInUse(drawing());
    // Measures the box along the axes of the plane, takes its left bottom corner back into the
    // drawing and gives the distance to the nearest point of the grid there.
    const auto astray = [&] {
      const geometry::Box box = document::boxIn(plane.inverted(), version(), {node(object).id});
      const RealPoint corner = plane.map(RealPoint{box.left, box.bottom});
      return length(grid.nearest(corner, plane) - corner);
    };
    EXPECT_GT(astray(), 10);
    ApplyAlignDistribute(drawing(), info);
    EXPECT_LE(astray(), 2);
  }
}

TEST_F(Arranging, CutsAllCornersOrThoseThatAreChosen) {
  namespace ui = dialogs::Corners;
  const WNodeHandle object = draw(square(0, 0));
  ASSERT_TRUE(program.command(cmd::roundAndBevelCorners));
  CDialog& panel = open(arrange::cornersPanel);
  press(panel, ui::chamfer);
  enter(panel, ui::distanceA, 2 * mm);
  EXPECT_FALSE(panel.GetDlgItem(ui::distanceB)->IsWindowEnabled());
  const std::size_t steps = history().GetNumUndos();
  EXPECT_TRUE(press(panel, ui::apply));
  constexpr std::size_t closing = 1;
  // Each of the four corners turns into two points, and one more closes the path.
  EXPECT_EQ(node(object).path->points.size(), 8 + closing);

  ASSERT_TRUE(program.command(undo));
  ASSERT_TRUE(program.command(cmd::convertToCurves));
  ASSERT_TRUE(program.command(cmd::nodeTool));
  program.settle();
  // With the node tool only chosen nodes are cut, and none is chosen before the click.
  EXPECT_FALSE(panel.GetDlgItem(ui::apply)->IsWindowEnabled());
  Hand(program).click(at(10, 10));
  EXPECT_TRUE(press(panel, ui::apply));
  EXPECT_EQ(node(object).path->points.size(), 5 + closing);
  // The first cut was undone, so converting to curves and cutting the single corner are the two
  // steps left.
  EXPECT_EQ(history().GetNumUndos(), steps + 2);
}

TEST_F(Arranging, PlacesBesideAndGivesSizesAboutAnAnchor) {
  const WNodeHandle object = draw(square(0, 0));
  {
    namespace ui = dialogs::PositionPanel;
    CDialog& panel = open(arrange::positionPanel);
    EXPECT_TRUE(press(panel, ui::right));
    EXPECT_TRUE(press(panel, ui::duplicate));
    EXPECT_THAT(boxes(), ElementsAre(square(0, 0), square(10, 0)));
    // A typed way is that of no anchor, and goes on.
    enter(panel, ui::vertical, 20 * mm);
    EXPECT_TRUE(press(panel, ui::apply));
    EXPECT_TRUE(press(panel, ui::apply));
    // The duplicate starts at (10, 0) and stays selected. Each apply adds the 10 across that is
    // still set and the 20 typed, so it passes (20, 20) on its way to (30, 40).
    EXPECT_EQ(boxes().back(), square(30, 40));
  }
  select({object});
  namespace ui = dialogs::SizePanel;
  CDialog& panel = open(arrange::sizePanel);
  press(panel, ui::bottomLeft);
  // Pressing a checked option would switch it off. With it on, the height follows the typed width,
  // so 30 by 30 comes out.
  if (!panel.IsDlgButtonChecked(ui::option)) press(panel, ui::option);
  enter(panel, ui::width, 30 * mm);
  EXPECT_TRUE(press(panel, ui::apply));
  EXPECT_EQ(version().box(node(object)), square(0, 0, 30));
  select({});
  program.settle();
  EXPECT_EQ(panel.GetDlgItem<WNumbox>(ui::width)->GetValue(), 0);
}

TEST_F(Arranging, NothingIsPlacedBeyondWhatCanBeTyped) {
  const WNodeHandle object = draw(square(0, 0));
  namespace ui = dialogs::PositionPanel;
  CDialog& panel = open(arrange::positionPanel);
  enter(panel, ui::horizontal, 20'000 * mm);
  EXPECT_TRUE(press(panel, ui::apply));
  EXPECT_EQ(version().box(node(object)).left, 20'000 * mm);
  // A second step would lead to 40,000 mm. The program objects with a message instead, and the
  // object stays where the first step put it.
  user.answers("range", IDOK);
  EXPECT_TRUE(press(panel, ui::apply));
  EXPECT_EQ(version().box(node(object)).left, 20'000 * mm);
}

TEST_F(Arranging, TextsStandOnOneLineWhileTheyAreSpread) {
  namespace ui = dialogs::AlignAndDistribute;
  AlignDistributeInfo::ofProgram() = {};
  Hand hand(program);
  document::Nodes texts;
  for (const auto& [x, y] : {std::pair(0, 0), {30, 12}, {80, 5}}) {
    ASSERT_TRUE(program.command(cmd::textTool));
    hand.click(at(x, y));
    test_input::type(program.view(), "nn");
    // Leaving the text tool ends the typing and leaves the new text as the one selected.
    ASSERT_TRUE(program.command(cmd::pickTool));
    program.settle();
    texts.push_back(drawing().TreeMgr()->FirstSelected());
  }
  select(texts);
  CDialog& panel = open(arrange::alignPanel);
  choose(panel, ui::textOrigin, 0);
  EXPECT_FALSE(panel.GetDlgItem(ui::alignBottom)->IsWindowEnabled());
  EXPECT_TRUE(press(panel, ui::gapsAcross));
  EXPECT_TRUE(press(panel, ui::apply));
  const std::vector<Rect> now = boxes();
  ASSERT_EQ(now.size(), 3u);
  // The letters n have nothing below their line, so equal bottoms mean one common line, though the
  // texts were set at heights 0, 12 and 5.
  EXPECT_EQ(now[0].bottom, now[2].bottom);
  EXPECT_EQ(now[1].bottom, now[2].bottom);
  EXPECT_NEAR(now[1].left - now[0].right, now[2].left - now[1].right, 2);
}
