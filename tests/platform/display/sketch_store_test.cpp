#include "display/SketchStore.h"

#include <gtest/gtest.h>

#include <barrier>
#include <thread>

// After a change of the zoom all threads find old sketches, and replace them at once.
TEST(SketchStore, ThreadsThatReplaceOldSketchesDoNotMeet) {
  constexpr int threads = 8, zooms = 300;
  constexpr document::NodeId objects = 400;
  display::SketchStore store(std::size_t(1) << 30);
  std::atomic<int> wrong = 0;
  std::barrier nextZoom(threads, [&]() noexcept {
    store.outdate();
    store.begin();
  });
  const auto draw = [&] {
    for (int zoom = 0; zoom < zooms; ++zoom) {
      for (document::NodeId id = 1; id <= objects; ++id) {
        const display::Sketch* sketch = store.find(id);
        display::Sketch made;
        if (!sketch) {
          made.steps.resize(100);
          made.below = std::size_t(zoom) * objects + id;
          sketch = store.keep(id, made);
        }
        if (!sketch) sketch = &made;
        wrong += sketch->below != std::size_t(zoom) * objects + id;
      }
      nextZoom.arrive_and_wait();
    }
  };
  std::vector<std::jthread> all;
  for (int i = 0; i < threads; ++i) all.emplace_back(draw);
  all.clear();
  EXPECT_EQ(wrong, 0);
  EXPECT_GT(store.bytes(), 0u);
}

// Most sketches are drawn once and thrown away: a drawing of any size needs no more room for them.
TEST(SketchStore, SketchesThatNobodyKeepsLeaveTheirRoom) {
  const auto make = [] {
    display::Sketch sketch;
    sketch.steps.resize(10);
    return sketch;
  };
  make();
  const std::size_t before = display::sketchMemory::slabBytes();
  for (int i = 0; i < 100'000; ++i) make();
  EXPECT_EQ(display::sketchMemory::slabBytes(), before);
  display::SketchStore store(std::size_t(1) << 30);
  for (document::NodeId id = 1; id <= 10'000; ++id) {
    display::Sketch sketch = make();
    sketch.below = id;
    store.keep(id, sketch);
  }
  for (document::NodeId id = 1; id <= 10'000; ++id) ASSERT_EQ(store.find(id)->below, id);
  EXPECT_GT(display::sketchMemory::slabBytes(), before);
  store.clear();
  EXPECT_LE(display::sketchMemory::slabBytes(), before + (std::size_t(1) << 18));
}
