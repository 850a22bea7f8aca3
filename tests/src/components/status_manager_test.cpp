// What components write into the status bar.
#include "com/plugins/IVGStatusManager.h"

#include <gtest/gtest.h>

#include "application/Status.h"
#include "com/Automation.h"
#include "harness/RunningProgram.h"
#include "module/macros/Automation.h"
#include "module/selection/StatusBar.h"
#include "src/states/Hand.h"

namespace {

// Lengths handed over as bare numbers are in drawing units, so they are written as multiples of
// this, while at() already takes millimetres.
constexpr int mm = unitsPerMillimetre;

}  // namespace

TEST(StatusManager, TakesWhatComponentsTellOrGivesThemTheText) {
  using Out = IVGStatusManager::Out;
  using Window = IVGStatusManager::Window;
  using Drawn = IVGStatusManager::Drawn;
  using Offset = IVGStatusManager::Offset;
  RunningProgram program;
  Hand hand(program);
  const ComPtr<IDispatch> application = macros::automation().application();
  const VARIANT shown = com::get(*application, "ActiveWindow");
  const auto manager = application.as<IVGStatusManager>();
  ASSERT_TRUE(manager);
  IVGStatusManager& bar = *manager;
  // Two of the cases depend on these points: the move offset is added to the anchor at 1, 2, and
  // the ellipse case with its last flag set shows the cursor at 4, 5.
  bar.SetAnchorPointItf(at(1, 2));
  bar.SetCursorPointItf(at(4, 5));
  // The legs of 4 mm and 3 mm add up to the 7 mm expected for the whole curve, and node 1, the
  // corner between them, lies at 4, 0 mm.
  const ComponentPath line{{0, 0, ComponentPoint::start}, {4 * mm, 0}, {4 * mm, 3 * mm}};
  const struct {
    std::function<bool(Window, Out)> show;
    std::string part;
    // Where the text lands when the caller passes no string; a case that names no pane expects the
    // information pane.
    framework::Choice (*pane)() = &status::information;
  } cases[] = {
      {[&](Window window, Out out) { return window && bar.ShowLayerHint29004Itf(out); },
       "New spiral on Layer 1"},
      {[&](Window window, Out out) {
         // The call takes no window, so the lambda itself refuses a null one and the loop can
         // treat this case like the others.
         return window && bar.ShowLayerHintByKindItf(Drawn::callout, out);
       },
       "New callout"},
      {[&](Window window, Out out) { return bar.ShowDistanceItf(window, 3 * mm, out); }, "3 mm"},
      {[&](Window window, Out out) { return bar.ShowEllipseAnglesItf(window, 0, 90, false, out); },
       "90° in all"},
      {[&](Window window, Out out) {
         return bar.ShowToolOffsetTextItf(window, Offset::plain, at(0, 5), false, out);
       },
       "5 mm at 90°"},
      {[&](Window window, Out out) {
         // A zero offset has no direction, yet the angle must still come out as a plain 0.
         return bar.ShowToolOffsetTextItf(window, Offset::plain, {}, false, out);
       },
       "0 mm at 0°"},
      {[&](Window window, Out out) {
         // With the flag set the text gives the place reached, anchor 1, 2 plus offset 9, 0, and
         // belongs in the details pane.
         return bar.ShowToolOffsetTextItf(window, Offset::move, at(9, 0), true, out);
       },
       "(10; 2)", &status::details},
      {[&](Window window, Out out) {
         return bar.ShowToolOffsetTextItf(window, Offset::wordSpacing, at(3, 4), false, out);
       },
       "Word spacing: 5 mm"},
      {[&](Window window, Out out) {
         // The offset 3, 4 has length 5, and this form gives both the parts and the length.
         return bar.ShowToolOffsetTextItf(window, Offset::compact, at(3, 4), false, out);
       },
       "3, 4 mm (5 mm)"},
      {[&](Window window, Out out) {
         return bar.ShowNodeHintItf(window, IVGStatusManager::NodeHint::all, 6, 2, {}, true, false,
                                    out);
       },
       "Polygon with 6 nodes in 2 parts"},
      {[&](Window window, Out out) {
         return bar.ShowScaleInfoItf(window, {2, 3}, 2, {}, false, out);
       },
       "300"},
      {[&](Window window, Out out) {
         // An angle past 180 is shown from the other side: 190 - 360 = -170.
         return bar.ShowExtrudeInfoItf(window, 190, false, 3 * mm, out);
       },
       "3 mm, angle -170°"},
      {[&](Window window, Out out) { return bar.ShowCurveSegmentInfoItf(window, line, out); },
       "whole curve 7 mm"},
      {[&](Window window, Out out) {
         return bar.ShowNodeEditInfoItf(window, line, std::array<std::size_t, 1>{1}, out);
       },
       "after a line (corner) at 4, 0 mm", &status::details},
      {[&](Window window, Out out) { return bar.ShowEllipseAnglesItf(window, 0, 0, true, out); },
       "(4; 5)", &status::details},
      {[&](Window window, Out out) {
         // Left 1, top 4, right 3 and bottom 0 mm put the centre at (1 + 3) / 2 = 2 and (4 + 0) /
         // 2 = 2.
         return bar.ShowStoredRectInfoItf(window, {mm, 4 * mm, 3 * mm, 0}, true, out);
       },
       "centre (2; 2)", &status::details},
  };
  for (const auto& [show, part, pane] : cases) {
    bar.ClearSelectionInfoItf();
    const std::string before = pane().text;
    std::string text;
    EXPECT_FALSE(show(nullptr, nullptr));
    EXPECT_TRUE(show(shown.object(), &text));
    EXPECT_NE(text.find(part), text.npos) << text;
    // A caller that passes a string gets the text there and the pane stays as it was; the null
    // string below sends the same text to the pane.
    EXPECT_EQ(pane().text, before);
    EXPECT_TRUE(show(shown.object(), nullptr));
    EXPECT_EQ(pane().text, text);
  }

  hand.snapToMillimetres();
  // Snapping takes the pixel's place to a whole millimetre, so X reads 7.00 even if the pixel
  // itself lies slightly off.
  ASSERT_TRUE(bar.ShowSnappedPositionItf(shown.object(), hand.pixelOf(at(7, 30))));
  EXPECT_TRUE(status::position().text.starts_with("X 7.00")) << status::position().text;
  hand.move(at(20, 20));
  EXPECT_FALSE(status::position().text.starts_with("X 7.00"));

  // Who has stopped something else has not stopped this.
  bar.BeginProgressItf(true);
  ASSERT_TRUE(StatusRequestCancel());
  EXPECT_TRUE(bar.PumpKeyMessagesItf());
  bar.EndProgressItf();
  bar.SetProgressItf(10, "Counting");
  EXPECT_EQ(status::information().text, "Counting");
  // The cancel belonged to the progress that has ended, so this one, started without
  // BeginProgressItf, must not report it.
  EXPECT_FALSE(bar.PumpKeyMessagesItf());
  bar.SetProgressItf(100, "");
}
