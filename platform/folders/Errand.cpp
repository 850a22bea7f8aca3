/*
 * Runs work in detached threads and counts those that have not ended, so that the end of the
 * program can wait for them. An Errand and its thread share progress_ and isDone_, so either may
 * go first. Every thread raises and lowers the count in running(), on which waitForAll() sleeps
 * and by which endAll() decides how to leave.
 */
#include "folders/Errand.h"

#include <unistd.h>

#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <thread>

namespace {

struct Running {
  std::mutex mutex;
  std::condition_variable changed;
  int count = 0;
};

/// Never ends, since a thread may outlive everything else.
Running& running() {
  static Running& all = *new Running;
  return all;
}

}  // namespace

Errand::Errand(std::function<void(Progress&)> work)
    : progress_(std::make_shared<Progress>()), isDone_(std::make_shared<std::atomic<bool>>(false)) {
  {
    // Counted before the thread starts, so waitForAll() can't miss one that is just beginning.
    const std::lock_guard lock(running().mutex);
    ++running().count;
  }
  std::thread([progress = progress_, isDone = isDone_, work = std::move(work)]() mutable {
    work(*progress);
    // Destroys what the work has captured before isDone() turns true and before the count falls.
    work = {};
    *isDone = true;
    std::unique_lock lock(running().mutex);
    --running().count;
    // When what the thread has for itself is gone, too.
    std::notify_all_at_thread_exit(running().changed, std::move(lock));
  }).detach();
}

Errand& Errand::operator=(Errand&& other) noexcept {
  if (progress_ && progress_ != other.progress_) progress_->cancel();
  progress_ = std::move(other.progress_);
  isDone_ = std::move(other.isDone_);
  return *this;
}

Errand::~Errand() {
  if (progress_) progress_->cancel();
}

bool Errand::waitFor(std::chrono::milliseconds patience) const {
  const auto end = std::chrono::steady_clock::now() + patience;
  while (!isDone() && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::microseconds(50));
  return isDone();
}

bool Errand::waitForAll(std::chrono::milliseconds patience) {
  Running& all = running();
  std::unique_lock lock(all.mutex);
  return all.changed.wait_for(lock, patience, [&all] { return all.count == 0; });
}

void Errand::endAll(std::chrono::milliseconds patience) {
  if (waitForAll(patience)) return;
  // Called before all that was made until now goes.
  ::on_exit(
      [](int code, void*) {
        // Asks again without waiting, as the last ones may have come back since.
        if (waitForAll({})) return;
        std::fflush(nullptr);
        ::_exit(code);
      },
      nullptr);
}
