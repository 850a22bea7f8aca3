#include "display/Workers.h"

#include <algorithm>

#include "base/SignalStack.h"
#include "base/Threads.h"

namespace display {

Workers& Workers::ofProgram() {
  static Workers workers(workerCount());
  return workers;
}

Workers::Workers(unsigned threads) {
  for (unsigned i = 0; i < threads; ++i) threads_.emplace_back([this] { run(); });
}

Workers::~Workers() {
  {
    const std::lock_guard lock(mutex_);
    isOver_ = true;
  }
  changed_.notify_all();
  for (std::thread& thread : threads_) thread.join();
}

void Workers::add(Job& job) {
  const std::lock_guard lock(mutex_);
  jobs_.push_back(std::make_unique<Entry>(Entry{&job}));
}

void Workers::remove(Job& job) {
  std::unique_lock lock(mutex_);
  const auto found = std::ranges::find(jobs_, &job, &Entry::job);
  if (found == jobs_.end()) return;
  Entry& entry = **found;
  entry.hasWork = false;
  entry.job = nullptr;
  changed_.wait(lock, [&] { return entry.threads == 0; });
  std::erase_if(jobs_, [&](const auto& other) { return other.get() == &entry; });
}

void Workers::wake(Job& job) {
  {
    const std::lock_guard lock(mutex_);
    const auto found = std::ranges::find(jobs_, &job, &Entry::job);
    if (found == jobs_.end()) return;
    (*found)->hasWork = true;
    ++(*found)->wakes;
    std::rotate(jobs_.begin(), found, found + 1);
  }
  changed_.notify_all();
}

void Workers::run() {
  const SignalStack signalStack;
  std::unique_lock lock(mutex_);
  while (true) {
    const auto found =
        std::ranges::find_if(jobs_, [](const auto& entry) { return entry->hasWork; });
    if (found == jobs_.end()) {
      if (isOver_) return;
      changed_.wait(lock);
      continue;
    }
    Entry& entry = **found;
    Job& job = *entry.job;
    const unsigned wakes = entry.wakes;
    ++entry.threads;
    lock.unlock();
    const bool wasThere = job.doPiece();
    lock.lock();
    --entry.threads;
    // Unless there is new work since it was asked.
    if (!wasThere && entry.wakes == wakes) entry.hasWork = false;
    if (!entry.job && entry.threads == 0) changed_.notify_all();
  }
}

}  // namespace display
