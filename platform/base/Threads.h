// Long work away from the user's hand: with progress, and an end when nobody wants it any more.
#pragma once

#include <atomic>
#include <chrono>
#include <cstddef>
#include <functional>
#include <future>
#include <memory>
#include <thread>
#include <utility>

/// Shared by a piece of work and whoever waits for it. All members are for any thread.
class Progress {
 public:
  Progress() = default;
  /// For work within other work: it counts steps of its own, but rests, gives way and ends with the
  /// whole.
  explicit Progress(const Progress* whole) : whole_(whole) {}

  void setTotal(std::size_t steps) { total_ = steps; }
  void advance(std::size_t steps = 1) { done_ += steps; }
  /// From 0 to 1.
  double fraction() const;

  void cancel() { cancelled_ = true; }
  /// Work asks this often, and leaves things as they were when it is so. Here it also waits while
  /// it is paused, and gives way to others.
  bool isCancelled() const {
    if (paused_ || share_ < wholeShare) giveWay();
    return cancelled_ || (whole_ && whole_->isCancelled());
  }

  void pause(bool on) { paused_ = on; }
  bool isPaused() const { return paused_; }
  /// How much of its time the work may use, in hundredths.
  void setShare(int share) { share_ = share; }
  int share() const { return share_; }

 private:
  static constexpr int wholeShare = 100;

  void giveWay() const;

  const Progress* whole_ = nullptr;
  std::atomic<std::size_t> total_ = 0;
  std::atomic<std::size_t> done_ = 0;
  std::atomic<bool> cancelled_ = false;
  std::atomic<bool> paused_ = false;
  std::atomic<int> share_ = wholeShare;
};

/// A piece of work in a thread of its own. Its end cancels the work and waits for it.
template <class Answer>
class Task {
 public:
  /// `finished` is called in the worker's thread, when the answer is there.
  explicit Task(std::function<Answer(Progress&)> work, std::function<void()> finished = {})
      : progress_(std::make_shared<Progress>()) {
    std::packaged_task<Answer()> task(
        [progress = progress_, work = std::move(work)] { return work(*progress); });
    answer_ = task.get_future();
    thread_ = std::thread([task = std::move(task), finished = std::move(finished)]() mutable {
      task();
      if (finished) finished();
    });
  }
  Task(Task&&) noexcept = default;
  Task& operator=(Task&&) = delete;
  ~Task() {
    if (!thread_.joinable()) return;
    progress_->cancel();
    thread_.join();
  }

  Progress& progress() { return *progress_; }
  bool isDone() const {
    return !answer_.valid() ||
           answer_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  }
  /// Waits for the answer, or throws what the work has thrown. Can be asked once.
  Answer take() { return answer_.get(); }

 private:
  std::shared_ptr<Progress> progress_;
  std::future<Answer> answer_;
  std::thread thread_;
};

/// How many threads heavy work should take: all cores but one, which stays free for the user.
unsigned workerCount();

/// Calls work(0) to work(count - 1) from several threads, this one among them, and returns when all
/// are done. Every call must be free to run beside the others.
void parallelFor(std::size_t count, const std::function<void(std::size_t)>& work,
                 unsigned threads = workerCount());
