// How a drawing is measured.

#include <gtest/gtest.h>

#include "document/snapping/SnapPreferences.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "module/guides/RulerUnits.h"

TEST(Rulers, OtherUnitsAndTheDialogLeaveGridAndScaleAlone) {
  RunningProgram program;
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  preferences.SetWorldScale(0.1);
  const document::DocumentGrid before = document::gridOf(preferences);

  setRulerUnits(program.document(), Unit::inch, Unit::centimetre);
  for (const UINT dialog : {33571u, 36906u}) {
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
