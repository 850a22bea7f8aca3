// How a drawing is measured.

#include <gtest/gtest.h>

#include "base/Strings.h"
#include "document/TUSR.h"
#include "document/snapping/SnapPreferences.h"
#include "harness/Answering.h"
#include "harness/User.h"
#include "module/controls/RulerScale.h"
#include "module/display/RulerUnits.h"
#include "module/frame/CMainFrame.h"
#include "module/guides/WNewUnitDialog.h"
#include "names/commands.h"
#include "names/dialogs/GridPage.h"
#include "names/dialogs/RulerPage.h"
#include "names/texts/rulers.h"
#include "src/states/Hand.h"
#include "text/Story.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/WNubixTreeCtrlSheet.h"

namespace {

// Lengths in these tests are in the base units of the document. An inch has 254000 of them, as the
// grid cases at the end show, so a millimetre has 10000.
constexpr int mm = unitsPerMillimetre;

/// The page that the tree of the options names so.
CPropertyPage& pageCalled(CDialog& dialog, TextId name) {
  auto& sheet = dynamic_cast<WNubixTreeCtrlSheet&>(dialog);
  CTreeCtrl& tree = *sheet.GetTreeCtrl();
  // The search runs over the pages beside the open one, from the first child of their common
  // parent. It stops only at a match, so the name must be that of such a page.
  HTREEITEM item = tree.GetParentItem(tree.GetSelectedItem());
  for (item = tree.GetChildItem(item); tree.GetItemText(item) != loadString(name);) {
    item = tree.GetNextSiblingItem(item);
  }
  // Selecting the item is what turns the sheet to the page; only then is the active page the one
  // looked for.
  tree.SelectItem(item);
  return *sheet.GetActivePage();
}

}  // namespace

// The grid is kept as a frequency per ruler unit, so a change of units has to convert it: a step
// of 5 mm is 0.2 per millimetre but 5.08 per inch. Saying OK to either dialog without a change
// must keep the step and the scale, and nothing here may leave a step to undo.
TEST(Rulers, OtherUnitsAndTheDialogLeaveGridAndScaleAlone) {
  RunningProgram program;
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  for (const double scale : {1.0, 0.1}) {
    preferences.SetWorldScale(scale);
    const RealPoint before = document::gridStepOf(preferences);
    setRulerUnits(program.document(), Unit::inch, Unit::centimetre);
    for (const UINT dialog : {cmd::rulerOptions, cmd::gridOptions}) {
      const Answering answering(program.frame());
      ASSERT_TRUE(program.command(dialog));
      EXPECT_EQ(preferences.GetXRulerUnits(), Unit::inch);
      // One scale for both directions goes with one unit for both.
      EXPECT_EQ(preferences.GetYRulerUnits(), scale == 1 ? Unit::centimetre : Unit::inch);
      EXPECT_NEAR(preferences.GetWorldScale(), scale, 1e-9);
      const RealPoint after = document::gridStepOf(preferences);
      EXPECT_NEAR(after.x, before.x, 1e-3);
      EXPECT_NEAR(after.y, before.y, 1e-3);
    }
  }
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), 0u);
}

TEST(Rulers, AndGridAreSetTogetherAndToldAtTheScale) {
  RunningProgram program;
  User user(program.frame());
  user.inDialog([](CDialog& sheet) {
    using namespace dialogs;
    CPropertyPage& rulers = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
    CComboBox& unit = *rulers.GetDlgItem<CComboBox>(RulerPage::unitAcross);
    unit.SetCurSel(unit.FindStringExact(units::name(Unit::metre, units::Form::full)));
    // Setting a selection from code sends no notification, so the one that a user's choice would
    // cause is sent by hand. The page reacts to it at once, before the next control is used.
    rulers.SendMessage(WM_COMMAND, {RulerPage::unitAcross, CBN_SELENDOK});
    CComboBox& scale = *rulers.GetDlgItem<CComboBox>(RulerPage::typicalScale);
    scale.SetCurSel(scale.FindStringExact("1 : 50"));
    rulers.SendMessage(WM_COMMAND, {RulerPage::typicalScale, CBN_SELENDOK});
    rulers.GetDlgItem<WNumbox>(RulerPage::nudge)->SetUnit(Unit::inch);
    rulers.SendMessage(WM_COMMAND, {RulerPage::nudge, NBN_UNIT});
    // The grid page is opened after unit and scale were chosen but before OK, so it has to take
    // them from the ruler page and not from the document.
    CPropertyPage& grid = pageCalled(sheet, texts::gridPage);
    WNumbox& across = *grid.GetDlgItem<WNumbox>(GridPage::distanceAcross);
    // The field shows distances at the scale: 5 mm times 50 is 250 mm, or 0.25 m. `SetValue` below
    // still takes the length on paper, which is why the step ends up as 20 mm.
    EXPECT_EQ(across.GetWindowText(), "0.25 m") << "5 mm on paper";
    across.SetValue(20 * mm);
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::rulerOptions));
  const WPrefsDoc& preferences = program.document().version().preferences();
  EXPECT_EQ(preferences.GetWorldScale(), 50);
  // Only the unit across was chosen; the one down the page and that of the drawing's scale follow
  // it.
  EXPECT_EQ(preferences.GetYRulerUnits(), Unit::metre);
  EXPECT_EQ(preferences.GetWorldPageUnits(), Unit::metre);
  const auto& nudge = program.numberField(cmd::nudgeDistance);
  EXPECT_EQ(nudge.format().unit, Unit::inch) << "it has one of its own";
  EXPECT_NEAR(document::gridStepOf(preferences).x, 20 * mm, 1e-3);
  // Only the distance across was changed, so the other keeps its 5 mm.
  EXPECT_NEAR(document::gridStepOf(preferences).y, 5 * mm, 1e-3);
  nudge.change(3 * mm);
  EXPECT_EQ(nudge.format().unit, Unit::inch);
}

TEST(Rulers, TheirScaleStaysTrueInATitleBlock) {
  RunningProgram program;
  WVGDoc& document = program.document();
  // Three ways of writing: a scale with spaces, one without, and one inside other words. The first
  // two are rewritten, each with its own spacing; the third is left as it is.
  const WNodeHandle scale = createArtisticText(document, {}, "1 : 1"),
                    own = createArtisticText(document, {}, "1:1"),
                    view = createArtisticText(document, {}, "Scale 1 : 1");
  document.TreeMgr()->SelectNode(scale);
  ASSERT_TRUE(program.command(cmd::clone));
  const WNodeHandle clone = document.TreeMgr()->FirstSelected();
  const auto said = [](WNodeHandle text) { return textOf(text)->story()->text(); };
  for (const auto& [factor, words, ownWords] :
       {std::tuple{2.5, "1 : 2.5", "1:2.5"}, {50.0, "1 : 50", "1:50"}, {0.1, "10 : 1", "10:1"}}) {
    // Factors below 1 are turned round: 0.1 is told as 10 : 1 and not as 1 : 0.1.
    ASSERT_TRUE(setDrawingScale(document, factor));
    EXPECT_EQ(said(scale), words);
    EXPECT_EQ(said(clone), words);
    EXPECT_EQ(said(own), ownWords) << "as it was written";
    EXPECT_EQ(said(view), "Scale 1 : 1") << "who knows of what";
  }
  // One undo takes back the last factor together with the texts that followed it, so they return
  // to the 50 before it.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(said(scale), "1 : 50");
}

TEST(Rulers, CountInAUnitOfTheUsersOwnThatIsKept) {
  using namespace dialogs;
  RunningProgram program;
  User user(program.frame());
  user.inDialog([](CDialog& sheet) {
        CPropertyPage& rulers = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
        CComboBox& unit = *rulers.GetDlgItem<CComboBox>(RulerPage::unitAcross);
        // The last entry of the list is the one that opens the dialog for a new unit.
        unit.SetCurSel(unit.GetCount() - 1);
        // Posted, so that this answer is over before the nested dialog asks for the next one.
        rulers.PostMessage(WM_COMMAND, {RulerPage::unitAcross, CBN_SELENDOK});
      })
      .inDialog([](CDialog& dialog) {
        dialog.SetDlgItemText(NewUnit::name, "modules");
        dialog.SetDlgItemText(NewUnit::abbreviation, "mod");
        dialog.GetDlgItem<WNumbox>(NewUnit::length)->SetValue(125 * mm);
        dialog.SendMessage(WM_COMMAND, IDOK);
      })
      .inDialog([](CDialog& sheet) { sheet.SendMessage(WM_COMMAND, IDOK); });
  ASSERT_TRUE(program.command(cmd::rulerOptions));
  const Unit unit = program.document().version().preferences().GetYRulerUnits();
  EXPECT_EQ(units::name(unit), "mod");
  // Emptying the list in memory and reading it again shows that the unit was stored. The same
  // `Unit` value must still mean 125 mm, so two of them make 250 mm.
  ASSERT_TRUE(units::setCustomUnits({}));
  readCustomUnits();
  EXPECT_NEAR(units::toBase(2, unit), 250 * mm, 1e-6);
  // Custom units are shared by the whole process, so none may be left for the tests that follow.
  ASSERT_TRUE(units::setCustomUnits({}));
}

TEST(Rulers, UndoTakesBackAScaleWithWhatDimensionsTellOfIt) {
  RunningProgram program;
  Hand hand(program);
  ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
  // The first two clicks give the points to measure between, the third the place of the dimension.
  for (const Point& place : {at(-30, 0), at(30, 0), at(0, 20)}) hand.click(place);
  // Gives the text of the first object that has one, or an empty string. Without a dimension both
  // readings would be empty, and the check that the text differs would fail.
  const auto measured = [&] {
    for (const document::Node* object : hand.objects()) {
      if (object->details && object->details->story) return object->details->story->text();
    }
    return std::string();
  };
  const std::string before = measured();
  ASSERT_TRUE(setDrawingScale(program.document(), 100));
  EXPECT_NE(measured(), before);
  // A single undo must bring back both the scale and the text of the dimension.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(measured(), before);
  EXPECT_EQ(program.document().version().preferences().GetWorldScale(), 1);
  ASSERT_TRUE(program.command(cmd::redo));
  EXPECT_EQ(program.document().version().preferences().GetWorldScale(), 100);
}

TEST(Rulers, WriteRoundValuesAtAnyZoom) {
  struct Case {
    RulerPlace place;
    /// What 50 pixels are, in the unit.
    double length;
    std::vector<std::string> labels;
  };
  // The labelled step is the smallest round one that takes at least 50 pixels. With 3.7 mm to 50
  // pixels, 2 mm would take 27 and 5 mm takes 68, so 5 is chosen; a scale of 100 makes the same
  // step read 500. Values left of zero have no minus sign.
  const Case cases[] = {
      {{.unit = Unit::inch}, 0.3, {"1/2", "0", "1/2", "1", "1 1/2"}},
      {{.unit = Unit::inch}, 0.01, {"1/64", "0", "1/64", "1/32", "3/64"}},
      {{.unit = Unit::inch, .showsFractions = false}, 0.3, {"0.5", "0", "0.5", "1", "1.5"}},
      {{.unit = Unit::millimetre}, 3.7, {"5", "0", "5", "10", "15"}},
      {{.unit = Unit::metre}, 4e-6, {"0.000005", "0", "0.000005", "0.00001", "0.000015"}},
      {{.unit = Unit::millimetre, .worldScale = 100}, 3.7, {"500", "0", "500", "1000", "1500"}},
      {{.unit = Unit::millimetre}, 1e30, {}},
      {{.unit = Unit::millimetre}, 0, {}},
  };
  for (auto [place, length, labels] : cases) {
    // Turns the length of 50 pixels into pixels per base unit. A length of 0 makes this infinite
    // and 1e30 makes it almost nothing; both must give no labels.
    place.pixelsPerUnit = 50 / units::toBase(length, place.unit);
    std::vector<std::string> written;
    for (const RulerScale::Tick& tick : RulerScale(place).ticks(0, 400)) {
      // Ticks without a label are passed over, and five labels are enough to show the step.
      if (!tick.label.empty() && written.size() < 5) written.push_back(tick.label);
    }
    EXPECT_EQ(written, labels) << length;
  }
}

TEST(Rulers, TheGridHasTheDistancesThatWereMeant) {
  struct Case {
    double frequency, worldScale, step;
    Unit unit = Unit::inch;
  };
  // Frequencies close to a whole number, or to one whole unit in several, are taken as that: 3.002
  // as 3 lines to an inch, 0.3334 as a line every 3 inches. 0.37 is near neither and stays as it
  // is. The scale of 3 in the first case does not change the step on paper.
  for (const auto [frequency, worldScale, step, unit] :
       {Case{4, 3, 63500}, Case{3.002, 1, 254000.0 / 3}, Case{0.3334, 1, 762000},
        Case{0.37, 1, 254000 / 0.37}, Case{0.004, 1, 63'500'000},
        Case{1.0 / 15, 1, 15 * mm, Unit::millimetre}}) {
    WPrefsDoc preferences;
    preferences.SetXRulerUnits(unit);
    preferences.SetXGridFreq(frequency);
    preferences.SetWorldScale(worldScale);
    const document::DocumentGrid grid{{}, document::gridStepOf(preferences)};
    EXPECT_NEAR(grid.step.x, step, 1e-6) << frequency;
    // 3.2 steps lie nearest to the third line, so snapping must use the same corrected step as
    // drawing does.
    EXPECT_NEAR(grid.nearest({3.2 * step, 0}).x, 3 * step, 1e-3) << "on the line that is drawn";
  }
}
