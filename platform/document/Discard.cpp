#include "document/Discard.h"

#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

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

 private:
  void run() {
    const SignalStack signalStack;
    std::unique_lock lock(mutex_);
    while (!isEnding_ || !waiting_.empty()) {
      wake_.wait(lock, [this] { return isEnding_ || !waiting_.empty(); });
      std::vector<std::shared_ptr<void>> things = std::exchange(waiting_, {});
      lock.unlock();
      things.clear();
      lock.lock();
    }
  }

  std::mutex mutex_;
  std::condition_variable wake_;
  std::vector<std::shared_ptr<void>> waiting_;
  bool isEnding_ = false;
  std::thread thread_;
};

}  // namespace

void discardInBackground(std::shared_ptr<void> things) {
  static Worker worker;
  worker.take(std::move(things));
}

}  // namespace document
