#include "base/InnerProgress.h"

#include <condition_variable>
#include <mutex>

InnerProgress::InnerProgress(const Progress& whole)
    : follower_([this, &whole](const std::stop_token& end) { follow(whole, end); }) {}

void InnerProgress::follow(const Progress& whole, const std::stop_token& end) {
  constexpr std::chrono::milliseconds period(20);
  std::mutex mutex;
  std::unique_lock lock(mutex);
  std::condition_variable_any ended;
  do {
    own_.pause(whole.isPaused());
    own_.setShare(whole.share());
    // Returns when the whole goes on.
    if (whole.isCancelled()) return own_.cancel();
  } while (!ended.wait_for(lock, end, period, [&end] { return end.stop_requested(); }));
}
