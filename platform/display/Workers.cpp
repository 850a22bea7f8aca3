#include "display/Workers.h"

#include <algorithm>
#include <chrono>

#include "base/SignalStack.h"
#include "base/Threads.h"

namespace display {

namespace {

/// Before the memory of a closed drawing is returned.
constexpr auto rest = std::chrono::milliseconds(500);

}  // namespace

Workers& Workers::ofProgram() {
  static Workers workers(workerCount());
  return workers;
}

Workers::~Workers() {
  {
    const std::lock_guard lock(mutex_);
    isOver_ = true;
  }
  changed_.notify_all();
  threads_.clear();
}

void Workers::add(Job& job) {
  const std::lock_guard lock(mutex_);
  jobs_.push_back(std::make_unique<Entry>(Entry{&job}));
  std::erase_if(threads_, [](const auto& thread) { return thread->hasEnded; });
  while (threads_.size() < count_) {
    Thread& thread = *threads_.emplace_back(std::make_unique<Thread>());
    thread.thread = std::jthread([this, &thread] { run(thread); });
  }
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
  if (jobs_.empty()) changed_.notify_all();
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

void Workers::run(Thread& self) {
  const SignalStack signalStack;
  std::unique_lock lock(mutex_);
  while (true) {
    const auto found =
        std::ranges::find_if(jobs_, [](const auto& entry) { return entry->hasWork; });
    if (found == jobs_.end()) {
      if (isOver_) return;
      if (!jobs_.empty()) {
        changed_.wait(lock);
      } else if (changed_.wait_for(lock, rest) == std::cv_status::timeout && jobs_.empty()) {
        self.hasEnded = true;
        return;
      }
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
