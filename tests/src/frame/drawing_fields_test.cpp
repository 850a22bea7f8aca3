// The fields for paper, units, distances, display quality and smoothing.

#include <gtest/gtest.h>

#include "framework/Commands.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

using framework::ChoiceField;
using framework::NumberField;
using framework::SliderField;
using Step = SliderField::Step;

namespace {

constexpr double mm = unitsPerMillimetre;

class DrawingFields : public testing::Test {
 protected:
  // The kind must match the field: std::get throws on any other. place picks one of several fields
  // of a command, such as the second side of the paper. Tests keep the reference while values
  // change, so they read the current state through it.
  template <class Field>
  const Field& field(UINT command, std::size_t place = 0) {
    return std::get<Field>(program.frame().fieldsOf(command)[place]);
  }
  void choose(UINT command, const std::string& text) {
    const auto& list = field<ChoiceField>(command);
    const auto choices = list.choices();
    const auto row = std::ranges::find(choices, text, &framework::Choice::text);
    // A missing text ends only this helper, not the test, but keeps the end iterator from being
    // used as a row.
    ASSERT_NE(row, choices.end()) << text;
    list.choose(std::size_t(row - choices.begin()));
    EXPECT_EQ(list.shown().text, text);
  }
  WPrefsDoc& preferences() { return *program.document().GetDocPrefs(); }
  std::size_t steps() { return program.document().GetTransactionMgr()->GetNumUndos(); }

  RunningProgram program;
};

}  // namespace

TEST_F(DrawingFields, AnotherUnitLeavesTheGridWhereItIs) {
  const auto nameOf = [](Unit unit) { return units::name(unit, units::Form::full); };
  // A grid without lines is refused.
  EXPECT_FALSE(preferences().SetXGridFreq(0));
  ASSERT_TRUE(preferences().SetXGridFreq(1));
  choose(cmd::drawingUnits, nameOf(Unit::inch));
  // The frequency counts lines per unit: one per millimetre is 25.4 per inch, and the lines stay
  // where they are.
  EXPECT_DOUBLE_EQ(preferences().GetXGridFreq(), 25.4);
  EXPECT_EQ(preferences().GetWorldPageUnits(), Unit::inch);

  preferences().SetWorldScale(50);
  for (const Unit unit : units::lengths()) {
    choose(cmd::drawingUnits, nameOf(unit));
    EXPECT_EQ(preferences().GetYRulerUnits(), unit);
    // The reciprocal is the distance between two lines in the chosen unit; in base units it must
    // still be one millimetre, for instance 1 / 25.4 inch.
    EXPECT_NEAR(units::toBase(1 / preferences().GetXGridFreq(), unit), mm, 0.01) << nameOf(unit);
  }
  // With a scale of 50 the choice no longer changes the unit of the page, which stays at the inch
  // chosen before the scale was set.
  EXPECT_EQ(preferences().GetWorldPageUnits(), Unit::inch);
}

TEST_F(DrawingFields, PixelsAreThoseOfTheDrawingInEveryField) {
  // The resolution is stored per kilometre, so reading it per inch may differ slightly from 96;
  // hence the tolerance below.
  preferences().SetHPixelResolution(Resolution::perInch(96).perKilometre());
  preferences().SetVPixelResolution(Resolution::perInch(96).perKilometre());
  choose(cmd::drawingUnits, units::name(Unit::pixel, units::Form::full));
  preferences().SetOutlineThicknessUnits(Unit::pixel);
  int found = 0;
  for (const framework::Command& command : framework::Commands::all().list()) {
    for (const framework::Field& each : program.frame().fieldsOf(command.id)) {
      const auto* const number = std::get_if<NumberField>(&each);
      if (!number || number->format().unit != Unit::pixel) continue;
      ++found;
      EXPECT_NEAR(number->format().resolution.perInch(), 96, 0.01) << command.caption;
    }
  }
  // Without this the test would also pass if no field showed pixels at all.
  EXPECT_GT(found, 10);
}

TEST_F(DrawingFields, DistancesAreStepsWhenTheyDifferFromWhatIsShown) {
  for (const NumberField* box :
       {&field<NumberField>(cmd::nudgeDistance), &field<NumberField>(cmd::duplicateOffset),
        &field<NumberField>(cmd::duplicateOffset, 1)}) {
    const double shown = *box->value();
    // Setting the value already shown must leave no step to undo.
    box->change(shown);
    EXPECT_EQ(steps(), 0u);
    box->change(3 * mm);
    EXPECT_EQ(box->value(), 3 * mm);
    EXPECT_EQ(steps(), 1u);
    // Besides testing undo, this brings the count back to 0, from which the next field starts.
    ASSERT_TRUE(program.command(cmd::undo));
    EXPECT_EQ(box->value(), shown);
  }
}

TEST_F(DrawingFields, CopiesAreOffsetAlikeInAllDrawingsThatKeepNoOffset) {
  const NumberField& box = field<NumberField>(cmd::duplicateOffset);
  box.change(3 * mm);
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  // As a file would bring it.
  preferences().SetDupOffsetX(7 * mm);
  // This drawing does not keep an offset of its own, so the field shows the common 3 mm and not
  // the 7 mm set in it.
  EXPECT_EQ(box.value(), 3 * mm);
  box.change(7 * mm);
  EXPECT_EQ(box.value(), 7 * mm);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(box.value(), 3 * mm);

  // From here the drawing keeps its own offset: the 9 mm go into it, and the common value stays at
  // 3 mm.
  preferences().SetSaveDuplicatePlacementAndNudge(true);
  box.change(9 * mm);
  EXPECT_EQ(box.value(), 9 * mm);
  EXPECT_EQ(program.app().GetDefaultDocPrefs().GetDupOffsetX(), 3 * mm);
}

TEST_F(DrawingFields, TurningThePaperExchangesItsSides) {
  const auto size = [&] {
    return std::pair(*field<NumberField>(cmd::pageSize).value(),
                     *field<NumberField>(cmd::pageSize, 1).value());
  };
  ASSERT_TRUE(program.command(cmd::landscape));
  const auto [width, height] = size();
  // With equal sides an exchange could not be seen.
  ASSERT_GT(width, height);
  ASSERT_TRUE(program.command(cmd::portrait));
  EXPECT_EQ(size(), std::pair(height, width));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(size(), std::pair(width, height));
}

TEST_F(DrawingFields, QualityIsThatOfTheView) {
  choose(cmd::displayQuality, "Wireframe");
  EXPECT_EQ(program.view().GetViewPrefs().GetViewQuality(), 1);
}

TEST_F(DrawingFields, SmoothnessIsKeptWhenTheSliderIsLetGo) {
  const auto& slider = field<SliderField>(cmd::freehandSmoothing);
  const int before = slider.value();
  slider.follow(Step::slid, before + 1);
  // Sliding alone does not store anything yet; only letting go writes the preference.
  EXPECT_EQ(slider.value(), before);
  slider.follow(Step::released, before + 1);
  EXPECT_EQ(program.app().GetAppPrefs().GetCurveTightness(), before + 1);
}

TEST_F(DrawingFields, LiveSmoothingTellsTheToolOfEachPhase) {
  using Heard = std::vector<std::pair<int, int>>;
  // Static because a local class cannot use the ordinary variables of the function around it.
  static Heard heard;
  struct Listening : IDrawState {
    void HandleMessage(CZozivorView&, UINT message, WPARAM phase, LPARAM value) override {
      if (message == cmd::curveSmoothness) heard.emplace_back(phase.number(), value.number());
    }
    int GetStateNumber() const override { return 999; }
    GUID GetStateID() const override { return stateClass(3); }
  };
  RegisterStateFactory(stateClass(3), [] { return std::make_unique<Listening>(); });
  // The state must be the active one, since the slider sends its phases to the current tool.
  ASSERT_TRUE(SMCallState(stateClass(3), document::Ground::drawing));

  const auto& slider = field<SliderField>(cmd::curveSmoothness);
  slider.follow(Step::slid, 5);
  slider.follow(Step::slid, 0);
  slider.follow(Step::slid, 9);
  slider.follow(Step::rested, 9);
  slider.follow(Step::released, 9);
  // The first movement opens with phase 1, later ones are 2, resting is 4 and letting go is 3. The
  // exchange also empties the record for the next case.
  EXPECT_EQ(std::exchange(heard, {}), (Heard{{1, 5}, {2, 0}, {2, 9}, {4, 9}, {3, 9}}));
  slider.follow(Step::typed, 40);
  // A typed value has no movement before it, so the whole sequence is played at once: it opens
  // with 0, then 40 goes through phases 2, 4 and 3.
  EXPECT_EQ(std::exchange(heard, {}), (Heard{{1, 0}, {2, 40}, {4, 40}, {3, 40}}));
}
