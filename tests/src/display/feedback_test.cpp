// What lies above and around the drawing, at any zoom.

#include <gtest/gtest.h>

#include <array>

#include "application/snapping/CSnapTip.h"
#include "application/transient/CTransientObjectMgr.h"
#include "display/Painting.h"
#include "document/CDrawingProfile.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "src/states/Hand.h"

namespace {

// Blank paper; a pixel of any other colour counts as drawn.
constexpr std::uint32_t white = 0xFFFFFFFF;

struct Line : Tarmis::CBaseTransientObject {
  std::array<Point, 2> ends;
  bool isDotted = false;

  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.PopPenStyle();  // One too many does no harm.
    surface.PushPenStyle({.dotted = isDotted, .width = 3});
    surface.DrawPolyline(ends);
    surface.PopPenStyle();
  }
};

}  // namespace

TEST(Feedback, ALongLineLiesRightAtTheHighestZoomAndGoesWithoutATrace) {
  RunningProgram program;
  WVGView& view = program.view();
  // At this zoom the ends of the line lie far outside the view, so the test covers pixel
  // coordinates of extreme size.
  view.ZoomMgr()->zoomTo(WZoomManager::largestPercent);
  view.ZoomMgr()->centreOn({0, 0});
  view.finishPicture();
  const auto marked = [&] {
    program.settle();
    int count = 0;
    for (int i = -20; i < 20; ++i) {
      // The line rises one unit for every two across, so the points (2i, i) lie exactly on it.
      // With i from -20 to 19 a solid line marks 40 of them and a missing one none.
      count += test_input::colourAt(view, view.zoom().toPixels({2 * i, i})) != white;
    }
    return count;
  };
  Tarmis::CTransientObjectMgr& feedback = view.GetTransientObjectMgr();
  Line line;
  line.ends = {Point{-200'000'000, -100'000'000}, Point{200'000'000, 100'000'000}};
  feedback.AddObject(line);
  feedback.UpdateObjects();
  EXPECT_EQ(marked(), 40);

  feedback.HideObjects();
  feedback.HideObjects();
  // Hiding is counted: after two hides one show is not enough, and the line returns with the
  // second.
  feedback.ShowObjects();
  EXPECT_EQ(marked(), 0);
  feedback.ShowObjects();
  EXPECT_EQ(marked(), 40);

  feedback.RemoveObject(line);
  EXPECT_EQ(marked(), 0);

  line.isDotted = true;
  feedback.AddObject(line);
  feedback.UpdateObjects();
  // A dotted line leaves some of the 40 points blank but must still mark a good share of them.
  EXPECT_GT(marked(), 10);
  EXPECT_LT(marked(), 40);
  // The line is declared after the program and so destroyed before it, which is why it is taken
  // off the view first.
  feedback.RemoveObject(line);
}

TEST(Feedback, TheProjectedGridIsTheSameInOtherTilesAndLiesWhereThingsSnap) {
  RunningProgram program;
  WPrefsDoc& preferences = *program.document().GetDocPrefs();
  preferences.SetGridVisible(true);
  preferences.SetXGridFreq(0.137);
  const Matrix plane = CDrawingProfile().matrixOf(EDrawingPlane::xz);
  // Puts the drawing's origin at pixel 150, 100, the middle of the 300 by 200 picture, with y
  // turned to run downwards.
  const Matrix toPixels{4e-4, 0, 150, 0, -4e-4, 100};
  for (const bool asLines : {true, false}) {
    preferences.SetGridShowAsLines(asLines);
    const document::Version version = program.document().latest();
    const Desktop desktop = desktopOf(version, plane, {});
    const display::Scene scene = desktop.scene(version, {});
    const raster::Picture picture = display::pictureOf(scene, toPixels, {300, 200});
    const raster::Picture part =
        display::pictureOf(scene, then(toPixels, Matrix::translation(-37, -53)), {200, 100});
    for (int y = 0; y < part.height; ++y) {
      // Pixel x, y of the part is pixel x + 37, y + 53 of the whole. The part reaches to 237 and
      // 153 there, so the comparison stays inside the picture.
      ASSERT_TRUE(std::equal(part.row(y), part.row(y) + part.width, picture.row(y + 53) + 37));
    }
    const document::DocumentGrid& grid = desktop.grid->grid;
    const auto colourAt = [&](RealPoint place) {
      const RealPoint pixel = toPixels.map(place);
      return picture.row(int(pixel.y))[int(pixel.x)];
    };
    // The place where a point at the origin would snap must also be where the grid is drawn.
    const RealPoint crossing = grid.nearest({}, plane);
    EXPECT_NE(colourAt(crossing), white);
    // Half a step both ways is the middle of a cell, blank in either style.
    EXPECT_EQ(colourAt(crossing + plane.mapVector(grid.step * 0.5)), white);
    // Half a step along x alone lies between two crossings: on a line if lines are drawn, on blank
    // paper if only the crossings are marked.
    EXPECT_EQ(colourAt(crossing + plane.mapVector({grid.step.x / 2, 0})) != white, asLines);
  }
}

TEST(Feedback, AViewOfOnePixelTakesEveryZoom) {
  RunningProgram program;
  WVGView& view = program.view();
  program.document().GetDocPrefs()->SetGridVisible(true);
  // Left, top, right and bottom leave a window one pixel wide and one high.
  view.MoveWindow({30, 30, 31, 31});
  // Both zooms are extreme on purpose, as is the first centre; getting through the painting at all
  // is the main point here.
  for (const double percent : {0.0, 1e30}) {
    view.ZoomMgr()->zoomTo(percent);
    for (const RealPoint place : {RealPoint{1e30, -1e30}, RealPoint{7000, 7000}}) {
      view.ZoomMgr()->centreOn(place);
      view.finishPicture();
      program.settle();
    }
  }
  EXPECT_EQ(test_input::colourAt(view, {0, 0}), white);
}

TEST(Feedback, TipsKeepClearOfEachOtherAndInSight) {
  RunningProgram program;
  const WZoomManager& zoom = program.view().zoom();
  const PixelRect view = program.view().GetClientRect();
  Tarmis::CSnapTip name, silent, measures;
  name.SetText("Midpoint");
  silent.SetPosition(&name);
  // This tip hangs on the silent one, which has no text and hangs on the name, so it must keep
  // clear of the name through an empty link.
  measures.SetText("120.5 × 80 mm");
  measures.SetPosition(&silent);
  // Five places each way, outside the view, close to its edges and in the middle, make 25 anchors
  // in which a tip may have to change sides.
  for (const int x : {-500, 3, view.right / 2, view.right - 40, view.right + 500}) {
    for (const int y : {-500, 3, view.bottom / 2, view.bottom - 40, view.bottom + 500}) {
      const Point anchor = zoom.toDrawing(PixelPoint{x, y});
      const PixelRect first = name.GetBounds(zoom, anchor);
      const PixelRect second = measures.GetBounds(zoom, anchor);
      EXPECT_TRUE(first.intersected(second).isEmpty()) << x << ' ' << y;
      for (const PixelRect& tip : {first, second}) {
        // A tip must have some size and must not cover the very point it describes.
        EXPECT_FALSE(tip.isEmpty() || tip.contains({x, y})) << x << ' ' << y;
        // Cutting the tip to the view changes nothing only if it lies wholly inside.
        EXPECT_EQ(tip.intersected(view), tip) << x << ' ' << y;
      }
    }
  }
}

TEST(Feedback, ATrailGrowsFollowsTheViewAndGoesWhole) {
  RunningProgram program;
  Hand hand(program);
  ASSERT_TRUE(program.command(cmd::freehandTool));
  hand.hold(at(0, 0), at(20, 0));
  hand.move(at(20, 20));
  // Scrolling in the middle of the stroke checks that the part already drawn moves along with the
  // view.
  program.view().ZoomMgr()->ScrollView(30, 0);
  hand.move(at(-20, 20));
  // One place on each of the three legs, the last of them drawn after the scroll.
  const std::array places = {at(10, 0), at(20, 10), at(-10, 20)};
  for (const Point place : places) EXPECT_TRUE(hand.seesInk(place));
  // Escape comes while the button is still down, so the release afterwards must not leave a
  // finished curve behind.
  hand.key(VK_ESCAPE);
  hand.release(at(-20, 20));
  for (const Point place : places) EXPECT_FALSE(hand.seesInk(place));
}
