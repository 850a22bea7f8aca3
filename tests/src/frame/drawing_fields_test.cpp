// The fields for paper, units, distances, display quality and smoothing.

#include <gtest/gtest.h>

#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "tools/base/StateMachine.h"

using framework::ChoiceField;
using framework::NumberField;
using framework::SliderField;
using Step = SliderField::Step;

namespace {

constexpr UINT undo = 33548;
constexpr double mm = unitsPerMillimetre;

class DrawingFields : public testing::Test {
 protected:
  template <class Field>
  const Field& field(UINT command, std::size_t place = 0) {
    return std::get<Field>(program.frame().fieldsOf(command)[place]);
  }
  void choose(UINT command, const std::string& text) {
    const auto& list = field<ChoiceField>(command);
    const auto choices = list.choices();
    const auto row = std::ranges::find(choices, text, &framework::Choice::text);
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
  constexpr UINT unitBox = 35839;
  const auto nameOf = [](Unit unit) { return units::name(unit, units::Form::full); };
  EXPECT_FALSE(preferences().SetXGridFreq(0));
  ASSERT_TRUE(preferences().SetXGridFreq(1));
  choose(unitBox, nameOf(Unit::inch));
  EXPECT_DOUBLE_EQ(preferences().GetXGridFreq(), 25.4);
  EXPECT_EQ(preferences().GetWorldPageUnits(), Unit::inch);

  preferences().SetWorldScale(50);
  for (const Unit unit : units::lengths()) {
    choose(unitBox, nameOf(unit));
    EXPECT_EQ(preferences().GetYRulerUnits(), unit);
    EXPECT_NEAR(units::toBase(1 / preferences().GetXGridFreq(), unit), mm, 0.01) << nameOf(unit);
  }
  EXPECT_EQ(preferences().GetWorldPageUnits(), Unit::inch);
}

TEST_F(DrawingFields, DistancesAreStepsWhenTheyDifferFromWhatIsShown) {
  for (const NumberField* box :
       {&field<NumberField>(35824), &field<NumberField>(35826), &field<NumberField>(35826, 1)}) {
    const double shown = *box->value();
    box->change(shown);
    EXPECT_EQ(steps(), 0u);
    box->change(3 * mm);
    EXPECT_EQ(box->value(), 3 * mm);
    EXPECT_EQ(steps(), 1u);
    ASSERT_TRUE(program.command(undo));
    EXPECT_EQ(box->value(), shown);
  }
}

TEST_F(DrawingFields, CopiesAreOffsetAlikeInAllDrawingsThatKeepNoOffset) {
  constexpr UINT newDrawing = 32854;
  const NumberField& box = field<NumberField>(35826);
  box.change(3 * mm);
  ASSERT_TRUE(program.command(newDrawing));
  program.settle();
  // As a file would bring it.
  preferences().SetDupOffsetX(7 * mm);
  EXPECT_EQ(box.value(), 3 * mm);
  box.change(7 * mm);
  EXPECT_EQ(box.value(), 7 * mm);
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(box.value(), 3 * mm);

  preferences().SetSaveDuplicatePlacementAndNudge(true);
  box.change(9 * mm);
  EXPECT_EQ(box.value(), 9 * mm);
  EXPECT_EQ(program.app().GetDefaultDocPrefs().GetDupOffsetX(), 3 * mm);
}

TEST_F(DrawingFields, TurningThePaperExchangesItsSides) {
  constexpr UINT pageSize = 35650, portrait = 35980, landscape = 35981;
  const auto size = [&] {
    return std::pair(*field<NumberField>(pageSize).value(),
                     *field<NumberField>(pageSize, 1).value());
  };
  ASSERT_TRUE(program.command(landscape));
  const auto [width, height] = size();
  ASSERT_GT(width, height);
  ASSERT_TRUE(program.command(portrait));
  EXPECT_EQ(size(), std::pair(height, width));
  ASSERT_TRUE(program.command(undo));
  EXPECT_EQ(size(), std::pair(width, height));
}

TEST_F(DrawingFields, QualityIsThatOfTheView) {
  choose(35814, "Wireframe");
  EXPECT_EQ(program.view().GetViewPrefs().GetViewQuality(), 1);
}

TEST_F(DrawingFields, SmoothnessIsKeptWhenTheSliderIsLetGo) {
  const auto& slider = field<SliderField>(35986);
  const int before = slider.value();
  slider.follow(Step::slid, before + 1);
  EXPECT_EQ(slider.value(), before);
  slider.follow(Step::released, before + 1);
  EXPECT_EQ(program.app().GetAppPrefs().GetCurveTightness(), before + 1);
}

TEST_F(DrawingFields, LiveSmoothingTellsTheToolOfEachPhase) {
  using Heard = std::vector<std::pair<int, int>>;
  static Heard heard;
  struct Listening : IDrawState {
    void HandleMessage(CZozivorView&, UINT message, WPARAM phase, LPARAM value) override {
      if (message == 33935) heard.emplace_back(phase.number(), value.number());
    }
    int GetStateNumber() const override { return 999; }
    GUID GetStateID() const override { return stateClass(3); }
  };
  RegisterStateFactory(stateClass(3), [] { return std::make_unique<Listening>(); });
  ASSERT_TRUE(SMCallState(stateClass(3)));

  const auto& slider = field<SliderField>(33935);
  slider.follow(Step::slid, 5);
  slider.follow(Step::slid, 0);
  slider.follow(Step::slid, 9);
  slider.follow(Step::rested, 9);
  slider.follow(Step::released, 9);
  EXPECT_EQ(std::exchange(heard, {}), (Heard{{1, 5}, {2, 0}, {2, 9}, {4, 9}, {3, 9}}));
  slider.follow(Step::typed, 40);
  EXPECT_EQ(std::exchange(heard, {}), (Heard{{1, 0}, {2, 40}, {4, 40}, {3, 40}}));
}
