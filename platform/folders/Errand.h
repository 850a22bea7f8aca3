// Work that nobody waits for: a disc may be dead, or a server silent. Who sends somebody on an
// errand can go at any time; the work is then told to stop, ends when it can, and what it brings is
// dropped.
//
//   reading_ = Errand([folder, post](Progress& progress) { post(folder->list(..., progress)); });
#pragma once

#include <chrono>
#include <functional>
#include <memory>

#include "base/Threads.h"

class Errand {
 public:
  Errand() = default;
  /// In a thread of its own. The work keeps all that it needs, and tells by messages what it found.
  explicit Errand(std::function<void(Progress&)> work);
  Errand(Errand&&) noexcept = default;
  Errand& operator=(Errand&& other) noexcept;
  /// Tells the work to stop, and does not wait for it.
  ~Errand();

  bool isDone() const { return !progress_ || *isDone_; }
  /// Only for what nearly always takes no time. Answers whether it is done.
  bool waitFor(std::chrono::milliseconds patience) const;
  /// Null for one that was never sent.
  Progress* progress() const { return progress_.get(); }

  /// False when some have not come back in time.
  static bool waitForAll(std::chrono::milliseconds patience);
  /// For the end of the program. Those that never come back would use what is gone: then the
  /// process ends without cleaning up.
  static void endAll(std::chrono::milliseconds patience);

 private:
  std::shared_ptr<Progress> progress_;
  std::shared_ptr<std::atomic<bool>> isDone_;
};
