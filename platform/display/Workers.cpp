#include "display/Workers.h"

#include <algorithm>

#include "base/SignalStack.h"
#include "base/Threads.h"

namespace display {

Workers& Workers::ofProgram() {
  static Workers workers(workerCount());
  return workers;
}

void Workers::add(Job& job) {
  const std::lock_guard lock(mutex_);
  jobs_.push_back(std::make_unique<Entry>(Entry{&job}));
  while (threads_.size() < count_) {
    threads_.emplace_back([this](const std::stop_token& end) { run(end); });
  }
}

void Workers::remove(Job& job) {
  std::vector<std::jthread> idle;  // They end when nothing is locked any more.
  std::unique_lock lock(mutex_);
  const auto found = std::ranges::find(jobs_, &job, &Entry::job);
  if (found == jobs_.end()) return;
  Entry& entry = **found;
  entry.hasWork = false;
  entry.job = nullptr;
  changed_.wait(lock, [&] { return entry.threads == 0; });
  std::erase_if(jobs_, [&](const auto& other) { return other.get() == &entry; });
  if (jobs_.empty()) idle.swap(threads_);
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

void Workers::run(const std::stop_token& end) {
  const SignalStack signalStack;
  std::unique_lock lock(mutex_);
  const auto withWork = [this] {
    return std::ranges::find_if(jobs_, [](const auto& entry) { return entry->hasWork; });
  };
  while (changed_.wait(lock, end, [&] { return withWork() != jobs_.end(); })) {
    Entry& entry = **withWork();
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
