// How long the hand waits in a real view of 1920 x 1080 pixels that shows 100,000 objects.
#include <benchmark/benchmark.h>

#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Shapes.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "platform/display/Crowd.h"

namespace {

struct CrowdedView {
  CrowdedView() {
    PixelRect window = program.frame().GetWindowRect();
    program.settle();
    window.right += crowd::view.width - view().zoom().size().width;
    window.bottom += crowd::view.height - view().zoom().size().height;
    program.frame().MoveWindow(window);
    crowd::addTo(program.document(), 100'000);
    program.settle();
    view().ZoomMgr()->zoomTo(100);
    finish();
  }

  WVGView& view() { return program.view(); }
  void finish() {
    view().finishPicture();
    program.settle();
  }

  RunningProgram program;
};

/// One update of a rubber band across half of the view, until it is in the window's picture.
void feedback(benchmark::State& state) {
  struct Band : Tarmis::CBaseTransientObject {
    void moveTo(Point place) {
      corner = place;
      changed();
    }
    void Draw(Tarmis::IDrawingSurface& surface) override {
      surface.DrawCurve(geometry::rectangle(Rect::between({-1'500'000, -800'000}, corner)));
    }
    Point corner;
  } band;
  CrowdedView crowded;
  Tarmis::CTransientObjectMgr& marks = crowded.view().GetTransientObjectMgr();
  marks.AddObject(band);
  int step = 0;
  for (auto _ : state) {
    const int aside = ++step % 50 * 9000;
    band.moveTo({1'000'000 + aside, 500'000 + aside});
    marks.UpdateObjects();
  }
  marks.RemoveObject(band);
}
BENCHMARK(feedback)->Unit(benchmark::kMillisecond);

/// A notch of the wheel while the picture is still being drawn, until the window shows the answer.
void input_during_redraw_100k(benchmark::State& state) {
  CrowdedView crowded;
  WVGView& view = crowded.view();
  int turn = 120;
  for (auto _ : state) {
    view.SendMessage(WM_MOUSEWHEEL, {0, turn = -turn}, view.ClientToScreen({900, 500}));
    view.UpdateWindow();
  }
}
BENCHMARK(input_during_redraw_100k)->Unit(benchmark::kMillisecond)->UseRealTime();

/// By 40 pixels, until the window shows the sharp picture.
void scroll_in_view_100k(benchmark::State& state) {
  CrowdedView crowded;
  int way = 40;
  for (auto _ : state) {
    crowded.view().ZoomMgr()->ScrollView(way = -way, 0);
    crowded.view().finishPicture();
  }
}
BENCHMARK(scroll_in_view_100k)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
