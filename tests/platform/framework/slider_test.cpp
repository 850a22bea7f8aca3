/*
 * Drives real Qt sliders inside SliderBox and records each step they report with its value. The
 * fixture starts and ends the application around each test, and heldAt and letThemRest supply
 * moved sliders and the waiting. Each recorder keeps a reference to its Steps, so the list has to
 * outlive the box that writes to it.
 */
#include <gtest/gtest.h>

#include <QCoreApplication>

#include "framework/native/SliderBox.h"
#include "windows/MessageLoop.h"

namespace {

using framework::SliderBox;
using Step = framework::SliderField::Step;
using Steps = std::vector<std::pair<Step, int>>;

class Sliders : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(AfxWinInit("test", {})); }
  void TearDown() override { AfxWinTerm(); }

  /// Its handle has just been dragged to a value, and is still held.
  static std::unique_ptr<SliderBox> heldAt(int value, Steps& steps) {
    const auto note = [&steps](Step step, int now) { steps.emplace_back(step, now); };
    auto box =
        std::make_unique<SliderBox>(framework::SliderField{{}, [] { return 0; }, note}, [] {});
    handleOf(*box).setSliderDown(true);
    handleOf(*box).setValue(value);
    return box;
  }
  static QSlider& handleOf(SliderBox& box) { return *box.findChild<QSlider*>(); }

  /// Another slider is the clock: once that has rested, all that were moved before it have.
  static void letThemRest() {
    Steps steps;
    // The clock's list holds slid at first and gets its second entry when the clock rests.
    const auto clock = heldAt(1, steps);
    while (steps.size() < 2) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  }
};

}  // namespace

TEST_F(Sliders, RestOnceAfterEachMoveAndEachForItself) {
  Steps held, letGo, gone;
  const auto first = heldAt(5, held), second = heldAt(6, letGo);
  handleOf(*first).setValue(9);
  handleOf(*second).setSliderDown(false);
  heldAt(7, gone).reset();
  letThemRest();
  // A second wait would reveal a rest that is told twice for one move.
  letThemRest();
  // The field itself gives 0, so a refresh that moved a held handle would lose the 9.
  first->refresh();
  EXPECT_EQ(handleOf(*first).value(), 9);
  handleOf(*first).setValue(12);
  letThemRest();

  using enum framework::SliderField::Step;
  EXPECT_EQ(held, (Steps{{slid, 5}, {slid, 9}, {rested, 9}, {slid, 12}, {rested, 12}}));
  EXPECT_EQ(letGo, (Steps{{slid, 6}, {released, 6}}));
  EXPECT_EQ(gone, (Steps{{slid, 7}}));
}
