#include "base/Threads.h"

#include <algorithm>
#include <exception>
#include <mutex>
#include <vector>

#include "base/SignalStack.h"

double Progress::fraction() const {
  const std::size_t total = total_;
  return total == 0 ? 0 : std::min(1.0, double(done_) / double(total));
}

void Progress::giveWay() const {
  using namespace std::chrono_literals;
  using Clock = std::chrono::steady_clock;
  while (paused_ && !cancelled_) std::this_thread::sleep_for(20ms);

  thread_local Clock::time_point awake = Clock::now();
  const auto worked = std::min<Clock::duration>(Clock::now() - awake, 500ms);
  const int share = share_;
  if (worked < 5ms || share >= wholeShare) return;
  std::this_thread::sleep_for(worked * (wholeShare - share) / share);
  awake = Clock::now();
}

unsigned workerCount() {
  // The system reads a file each time that it is asked.
  static const unsigned count = std::max(2u, std::thread::hardware_concurrency()) - 1;
  return count;
}

void parallelFor(std::size_t count, const std::function<void(std::size_t)>& work,
                 unsigned threads) {
  std::atomic<std::size_t> next = 0;
  std::mutex mutex;
  std::exception_ptr thrown;
  const auto run = [&] {
    try {
      for (std::size_t i = 0; (i = next++) < count;) work(i);
    } catch (...) {
      const std::lock_guard lock(mutex);
      if (!thrown) thrown = std::current_exception();
      next = count;
    }
  };

  {
    std::vector<std::jthread> helpers;
    for (std::size_t i = 1; i < std::min<std::size_t>(threads, count); ++i) {
      helpers.emplace_back([&run] {
        const SignalStack signalStack;
        run();
      });
    }
    run();
  }
  if (thrown) std::rethrow_exception(thrown);
}
