// How long one update of the feedback takes on a full screen: remove it, draw it at the new place,
// and copy what changed to the window.
#include <benchmark/benchmark.h>

#include "surface/DeviceContext.h"

namespace {

// Times how long moving an inverting outline by one step takes on a surface of 1920 x 1080 pixels.
// The three benchmarks hand update() a function that draws for a given step; update() draws the
// old step again to erase it, draws the next one and lets the window copy the changed areas. This
// works only as long as a step gives the same lines each time it is drawn.
constexpr PixelSize screen{1920, 1080};

class Window {
 public:
  Window() : shown_(std::size_t(screen.width) * screen.height) { show(); }

  CDC context() { return CDC(surface_, {0, 0, screen.width, screen.height}); }

  void show() {
    const auto pixels = surface_.pixels();
    // Taking the changes here also means that the call from the constructor deals with those of
    // the new surface before the timing begins.
    for (const PixelRect& area : surface_.takeChanges()) {
      for (int y = area.top; y < area.bottom; ++y) {
        // Rows lie one after another without gaps: an area with left 20 and top 20 starts at 20 *
        // 1920 + 20 = 38420.
        const std::size_t start = std::size_t(y) * screen.width + area.left;
        std::copy_n(pixels.data() + start, area.width(), shown_.data() + start);
      }
    }
    benchmark::DoNotOptimize(shown_.data());
  }

 private:
  surface::Surface surface_{screen, 1, surface::Feedback::above};
  std::vector<std::uint32_t> shown_;
};

/// `draw(context, step)` draws the feedback for a step of the mouse.
template <class Draw>
void update(benchmark::State& state, Draw draw) {
  Window window;
  CDC dc = window.context();
  dc.SelectObject(NULL_BRUSH);
  // This mode gives NOT (pen XOR pixel), so that the same line drawn twice restores what was below
  // it.
  dc.SetROP2(R2_NOTXORPEN);
  int step = 0;
  // Puts the first outline there, because each round begins by erasing one.
  draw(dc, step);
  for (auto _ : state) {
    draw(dc, step);
    // At most 99, so that the rubber band ends at 1899 and 1049, still inside the screen.
    step = (step + 1) % 100;
    draw(dc, step);
    window.show();
  }
}

void rubber_band(benchmark::State& state) {
  update(state, [](CDC& dc, int step) {
    const auto pen = dc.select(CPen{PS_DOT, 0, RGB(0, 0, 0)});
    dc.Rectangle(PixelRect{20, 20, 1800 + step, 950 + step});
  });
}
BENCHMARK(rubber_band)->Unit(benchmark::kMicrosecond);

void cross_hair(benchmark::State& state) {
  update(state, [](CDC& dc, int step) {
    dc.MoveTo(0, 500 + step);
    dc.LineTo(screen.width, 500 + step);
    dc.MoveTo(900 + step, 0);
    dc.LineTo(900 + step, screen.height);
  });
}
BENCHMARK(cross_hair)->Unit(benchmark::kMicrosecond);

void outlines_100(benchmark::State& state) {
  update(state, [](CDC& dc, int step) {
    for (int i = 0; i < 100; ++i) {
      // Ten columns and ten rows: outline 37 has column 7 and row 3, so it starts from 1260 and
      // 285, plus the step.
      const int x = i % 10 * 180 + step, y = i / 10 * 95 + step;
      const PixelPoint curve[] = {{x, y + 45},       {x, y - 15},        {x + 150, y - 15},
                                  {x + 150, y + 45}, {x + 150, y + 105}, {x, y + 105},
                                  {x, y + 45}};
      dc.PolyBezier(curve);
    }
  });
}
BENCHMARK(outlines_100)->Unit(benchmark::kMicrosecond);

}  // namespace
