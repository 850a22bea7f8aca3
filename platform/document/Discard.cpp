#include "document/Discard.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "base/Memory.h"
#include "base/Pool.h"
#include "base/SignalStack.h"

namespace document {

namespace {

class Worker {
 public:
  Worker() : thread_([this] { run(); }) {}
  ~Worker() {
    {
      const std::lock_guard lock(mutex_);
      isEnding_ = true;
    }
    wake_.notify_one();
    thread_.join();
  }

  void take(std::shared_ptr<void> things) {
    {
      const std::lock_guard lock(mutex_);
      waiting_.push_back(std::move(things));
    }
    wake_.notify_one();
  }

  void returnMemoryLater() {
    {
      const std::lock_guard lock(mutex_);
      hasMemoryToReturn_ = true;
    }
    wake_.notify_one();
  }

 private:
  void run() {
    const SignalStack signalStack;
    std::unique_lock lock(mutex_);
    const auto hasWork = [this] { return isEnding_ || !waiting_.empty(); };
    while (!isEnding_ || !waiting_.empty()) {
      wake_.wait(lock, [&] { return hasWork() || hasMemoryToReturn_; });
      if (hasMemoryToReturn_ && !wake_.wait_for(lock, std::chrono::seconds(1), hasWork)) {
        hasMemoryToReturn_ = false;
        lock.unlock();
        pools::returnPages();
        returnFreeMemory();
        lock.lock();
        continue;
      }
      std::vector<std::shared_ptr<void>> things = std::exchange(waiting_, {});
      lock.unlock();
      things.clear();
      lock.lock();
    }
  }

  std::mutex mutex_;
  std::condition_variable wake_;
  std::vector<std::shared_ptr<void>> waiting_;
  bool hasMemoryToReturn_ = false;
  bool isEnding_ = false;
  std::thread thread_;
};

Worker& worker() {
  static Worker worker;
  return worker;
}

}  // namespace

void discardInBackground(std::shared_ptr<void> things) {
  worker().take(std::move(things));
}

void returnMemoryLater() {
  worker().returnMemoryLater();
}

}  // namespace document
