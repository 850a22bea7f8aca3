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
