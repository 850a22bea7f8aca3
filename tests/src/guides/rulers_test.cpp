// How a drawing is measured.

#include <gtest/gtest.h>

#include "document/snapping/SnapPreferences.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "module/controls/RulerScale.h"
#include "module/display/RulerUnits.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"

TEST(Rulers, OtherUnitsAndTheDialogLeaveGridAndScaleAlone) {
  RunningProgram program;
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  preferences.SetWorldScale(0.1);
  const document::DocumentGrid before = document::gridOf(preferences);

  setRulerUnits(program.document(), Unit::inch, Unit::centimetre);
  for (const UINT dialog : {cmd::rulerOptions, cmd::gridOptions}) {
    const Answering answering(program.frame());
    ASSERT_TRUE(program.command(dialog));
    EXPECT_EQ(preferences.GetXRulerUnits(), Unit::inch);
    EXPECT_EQ(preferences.GetYRulerUnits(), Unit::centimetre);
    EXPECT_NEAR(preferences.GetWorldScale(), 0.1, 1e-9);
    const document::DocumentGrid after = document::gridOf(preferences);
    EXPECT_NEAR(after.step.x, before.step.x, 1e-3);
    EXPECT_NEAR(after.step.y, before.step.y, 1e-3);
  }
}

TEST(Rulers, WriteRoundValuesAtAnyZoom) {
  struct Case {
    RulerPlace place;
    /// What 50 pixels are, in the unit.
    double length;
    std::vector<std::string> labels;
  };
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
    place.pixelsPerUnit = 50 / units::toBase(length, place.unit);
    std::vector<std::string> written;
    for (const RulerScale::Tick& tick : RulerScale(place).ticks(0, 400)) {
      if (!tick.label.empty() && written.size() < 5) written.push_back(tick.label);
    }
    EXPECT_EQ(written, labels) << length;
  }
}

TEST(Rulers, TheGridHasTheDistancesThatWereMeant) {
  struct Case {
    double frequency, worldScale, step;
  };
  for (const auto [frequency, worldScale, step] :
       {Case{4, 3, 63500}, Case{3.002, 1, 254000.0 / 3}, Case{0.3334, 1, 762000},
        Case{0.37, 1, 254000 / 0.37}, Case{0.004, 1, 63'500'000}}) {
    WPrefsDoc preferences;
    preferences.SetXRulerUnits(Unit::inch);
    preferences.SetXGridFreq(frequency);
    preferences.SetWorldScale(worldScale);
    preferences.SetDrawingOrigin({});
    const document::DocumentGrid grid = document::gridOf(preferences);
    EXPECT_NEAR(grid.step.x, step, 1e-6) << frequency;
    EXPECT_NEAR(grid.nearest({3.2 * step, 0}).x, 3 * step, 1e-3) << "on the line that is drawn";
  }
}
