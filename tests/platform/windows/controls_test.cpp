// Controls of more than one part: the ball that turns, the tree of boxes, the slider with its
// field.

#include <gmock/gmock.h>

#include "OpenDialogs.h"
#include "windows/Keys.h"
#include "windows/controls/WCheckTree.h"
#include "windows/controls/WOldSlider.h"
#include "windows/controls/arcball/CArcballRTN.h"
#include "windows/dialogs/CDialog.h"

namespace {

using testing::ElementsAre;

// The numbers are those of the controls in the template, so the tree is 101 and the slider 102.
enum Control { ball = 100, tree, slider };

// Writes down what the controls tell their parent and then passes it on, so that the dialog works
// as usual.
struct ControlsDialog : Scripted<CDialog> {
  ControlsDialog() : Scripted(1) {}
  std::filesystem::path templateFile() const override { return drawn("controls.ui"); }
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) override {
    if (id == ball || id == slider) heard.push_back(code);
    return CDialog::OnCmdMsg(id, code, ui, info);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    // The code of a notification is in the upper half of wParam here.
    if (message == WM_NOTIFY && wParam.high() == TVN_CHECKED.code) ++ticks;
    return Scripted::WindowProc(message, wParam, lParam);
  }
  std::vector<int> heard;
  int ticks = 0;
};

struct Controls : OpenDialogs {
  // Returns only after the dialog has closed, so use may refer to locals of the test. An ASSERT in
  // it leaves only use itself, and the dialog still ends.
  void inDialog(const std::function<void()>& use) {
    dialog.script = [&] {
      use();
      dialog.EndDialog(IDOK);
    };
    dialog.DoModal();
  }
  ControlsDialog dialog;
};

// Adds up the differences of the four parts. A quaternion and its negative mean the same rotation
// but count as different here.
double unlike(const WQuaternion& a, const WQuaternion& b) {
  return std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.z - b.z) + std::abs(a.w - b.w);
}

}  // namespace

TEST_F(Controls, ABallTurnsWithThePointerAndSaysWhenItHas) {
  CArcballRTN turned;
  inDialog([&] {
    ASSERT_TRUE(turned.Attach(dialog, ball, true));
    // The ball has a radius of 100 pixels around (108, 108). A way along a sixth of it turns it by
    // a third.
    const int far = int(std::lround(100 * std::sin(std::numbers::pi / 3)));
    test_input::press(turned, {108, 108});
    test_input::move(turned, {108 + far, 108});
    // 87 pixels of 100 are nearly the sine of 60 degrees. The ball turns by twice that, 120
    // degrees, so y is sin 60 and w is cos 60. The tolerance covers the rounding to whole pixels.
    EXPECT_LT(unlike(turned.GetRotation(), {0, std::sqrt(0.75), 0, 0.5}), 0.02);
    test_input::release(turned, {108 + far, 108});
    EXPECT_EQ(dialog.heard.front(), ARN_BEGINDRAG);
    EXPECT_EQ(dialog.heard.back(), ARN_ENDDRAG);
    EXPECT_EQ(std::ranges::count(dialog.heard, ARCBALL_ROTATIONCHANGED), 1);

    // With Ctrl it keeps to its principal circles, in steps.
    turned.ResetRotation();
    test_input::press(turned, {110, 106}, test_input::Button::left, {.control = true});
    test_input::move(turned, {163, 112}, {.control = true});
    test_input::release(turned, {163, 112}, test_input::Button::left, {.control = true});
    // The pointer ends 55 pixels beside the centre and a little below it, but the result is
    // exactly 60 degrees about the upright axis. Steps leave no rounding to pixels, hence the
    // small tolerance.
    EXPECT_LT(unlike(turned.GetRotation(), {0, 0.5, 0, std::sqrt(0.75)}), 1e-6);

    // Beside the numbers there is no ball to drag.
    constexpr int toggle = 10;
    turned.SendMessage(WM_COMMAND, {toggle, BN_CLICKED});
    test_input::press(turned, {108, 140});
    test_input::release(turned, {150, 140});
    // The drag must leave the rotation from before the switch as it was.
    EXPECT_LT(unlike(turned.GetRotation(), {0, 0.5, 0, std::sqrt(0.75)}), 1e-6);
  });
}

TEST_F(Controls, AnImpossibleDirectionIsRefused) {
  CArcballRTN turned;
  inDialog([&] {
    ASSERT_TRUE(turned.Attach(dialog, ball, true));
    // The change is sent to the ball's window by hand, as the field would send it after typing.
    const auto enter = [&](int place, double value) {
      auto& number = *turned.GetDlgItem<WNumbox>(110 + place);
      number.SetValue(value);
      turned.SendMessage(WM_COMMAND, {110 + place, NBN_CHANGE});
    };
    enter(0, 30);
    enter(1, 40);
    // The fields hold hundredths of x, y and z. 0.09 and 0.16 leave 0.75 for the square of w.
    const WQuaternion before{0.3, 0.4, 0, std::sqrt(0.75)};
    EXPECT_LT(unlike(turned.GetRotation(), before), 1e-9);
    // 0.95 squared is 0.9025, and with 0.25 from the other two that is more than 1. No w fits, so
    // the rotation stays and the field goes back to 0.
    enter(2, 95);
    EXPECT_LT(unlike(turned.GetRotation(), before), 1e-9);
    EXPECT_EQ(turned.GetDlgItem<WNumbox>(112)->GetValue(), 0);
  });
}

TEST_F(Controls, ATickHoldsForTheWholeBranch) {
  inDialog([&] {
    auto& boxes = *dialog.GetDlgItem<WCheckTree>(tree);
    const HTREEITEM parts = boxes.InsertItem("Parts", WCheckTree::off);
    const HTREEITEM screws = boxes.InsertItem("Screws", WCheckTree::off, parts);
    const HTREEITEM nuts = boxes.InsertItem("Nuts", WCheckTree::on, parts);
    const HTREEITEM small = boxes.InsertItem("M3", WCheckTree::off, screws);
    // One branch is off and the other on, so their parent is neither.
    EXPECT_EQ(boxes.GetCheckState(parts), WCheckTree::partial);
    settle();
    boxes.Expand(parts);
    boxes.SelectItem(parts);
    boxes.SetFocus();
    test_input::key(boxes, VK_SPACE);
    for (const HTREEITEM each : {parts, screws, nuts, small})
      EXPECT_EQ(boxes.GetCheckState(each), WCheckTree::on);
    // Four boxes have changed, but the user ticked once and the dialog is told once.
    EXPECT_EQ(dialog.ticks, 1);
    boxes.SetCheckState(small, WCheckTree::off);
    // M3 is the only part of the screws, so they go off with it. The nuts are still on, which
    // makes the parent partial.
    EXPECT_EQ(boxes.GetCheckState(screws), WCheckTree::off);
    EXPECT_EQ(boxes.GetCheckStateByText("Parts"), WCheckTree::partial);
    // There is no such item, and partial is the answer for that.
    EXPECT_EQ(boxes.GetCheckStateByText("Bolts"), WCheckTree::partial);
  });
}

TEST_F(Controls, ASliderAndItsFieldShowOneValue) {
  inDialog([&] {
    auto& value = *dialog.GetDlgItem<WOldSlider>(slider);
    value.SetRange(0, 100, 10, 20);
    // Setting the range is not a change by the user, so the dialog must not hear of it.
    EXPECT_TRUE(dialog.heard.empty());
    value.SetFocus();
    test_input::key(value, VK_END);
    EXPECT_EQ(value.GetPos(), 100);
    test_input::key(value, VK_PRIOR);
    test_input::key(value, VK_NEXT);
    // The two keys go opposite ways, yet the value isn't back at 100. With equal steps, the first
    // was cut off at the end of the range.
    EXPECT_EQ(value.GetPos(), 98);
    EXPECT_FALSE(dialog.heard.empty());
  });
}
