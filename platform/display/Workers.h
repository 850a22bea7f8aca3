// The threads that draw: one for each core but one, which stays free for the user. All views share
// them, so that ten open drawings don't start seventy threads. They end soon after the last view,
// as each holds memory.
#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace display {

/// Something with pieces of work, for any number of threads at once.
class Job {
 public:
  virtual ~Job() = default;
  /// Does one piece. False when there is none to do now.
  virtual bool doPiece() = 0;
};

class Workers {
 public:
  static Workers& ofProgram();

  explicit Workers(unsigned threads) : count_(threads) {}
  ~Workers();

  void add(Job& job);
  /// Returns when no thread is in the job any more.
  void remove(Job& job);
  /// The job has pieces again. It comes before the others.
  void wake(Job& job);

 private:
  struct Entry {
    Job* job;
    bool hasWork = false;
    unsigned wakes = 0;
    int threads = 0;
  };

  struct Thread {
    bool hasEnded = false;
    std::jthread thread;
  };

  void run(Thread& self);

  const unsigned count_;
  std::mutex mutex_;
  std::condition_variable changed_;
  /// The one woken last comes first.
  std::vector<std::unique_ptr<Entry>> jobs_;
  bool isOver_ = false;
  std::vector<std::unique_ptr<Thread>> threads_;
};

}  // namespace display
