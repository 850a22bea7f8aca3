/*
 * Runs work on other threads and checks that no part is left out or done twice, that exceptions
 * reach the caller, and that pausing and cancelling take effect.
 */
#include "base/Threads.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <vector>

TEST(Threads, EveryPartIsDoneOnceAndAFailureReachesTheCaller) {
  std::vector<int> done(1000);
  parallelFor(
      done.size(), [&](std::size_t i) { ++done[i]; }, 4);
  EXPECT_EQ(done, std::vector<int>(1000, 1));

  const auto failing = [](std::size_t i) {
    if (i == 5) throw std::runtime_error("five");
  };
  EXPECT_THROW(parallelFor(100, failing, 4), std::runtime_error);
}

TEST(Threads, ATaskThatNobodyWantsAnyMoreEnds) {
  std::atomic<bool> finished = false;
  {
    // The work ends only when cancelled, so leaving the block must cancel it and wait for the
    // closing call, which sets finished.
    Task<int> task(
        [](Progress& progress) {
          while (!progress.isCancelled()) std::this_thread::yield();
          return 0;
        },
        [&] { finished = true; });
    EXPECT_FALSE(task.isDone());
  }
  EXPECT_TRUE(finished);
}

TEST(Threads, WorkWithinOtherWorkRestsAndEndsWithIt) {
  Progress whole;
  const Progress part(&whole);
  EXPECT_FALSE(part.isCancelled());
  whole.pause(true);
  std::atomic<bool> goesOn = false;
  std::thread worker([&] {
    // While the whole is paused this call does not return; cancelling lets it answer true.
    EXPECT_TRUE(part.isCancelled());
    goesOn = true;
  });
  std::this_thread::sleep_for(std::chrono::milliseconds(5));
  EXPECT_FALSE(goesOn);
  whole.cancel();
  worker.join();
}
