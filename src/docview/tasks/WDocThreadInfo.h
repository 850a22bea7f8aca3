// A long piece of work for a drawing, in a thread of its own while the user goes on. It works on a
// version of the drawing, so that nobody waits for anybody. The status bar shows how far it is, and
// the list of background tasks lets the user pause and stop it.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/TextId.h"
#include "base/Threads.h"

struct DocOperation {
  /// What the user reads: "Saving bearing.plx".
  std::string name;
  /// It may touch only what it holds itself, and asks `progress` often whether it shall go on.
  std::function<Result(Progress& progress)> work;
  /// In the user's thread, when the work has ended and nobody has taken its result yet. That can be
  /// done now, or later.
  std::function<void()> ended = {};
  /// Tools and commands wait for it, and no second one begins meanwhile.
  bool isExclusive = false;
  /// Its files may lie on a machine that no longer answers: when it does not end soon after the
  /// user has stopped it, nobody waits any more.
  bool canBeLeft = false;
};

class WDocThreadInfo : public std::enable_shared_from_this<WDocThreadInfo> {
 public:
  /// Begins the work. `owner` is the title of its drawing.
  static std::shared_ptr<WDocThreadInfo> start(std::string owner, DocOperation operation);
  /// Stops it and waits for its end.
  ~WDocThreadInfo();
  WDocThreadInfo(const WDocThreadInfo&) = delete;
  WDocThreadInfo& operator=(const WDocThreadInfo&) = delete;

  /// Those that are under way, the last one first.
  static std::vector<std::shared_ptr<WDocThreadInfo>> all();

  /// No other has the same, also later.
  std::uint64_t number() const { return number_; }
  const std::string& GetOwnerTitle() const { return owner_; }
  const std::string& GetName() const { return operation_.name; }
  bool IsExclusive() const { return operation_.isExclusive; }
  /// From 0 to 100.
  int GetProgressStep() const;

  void RequestInterrupt();
  /// It waits where it reports next how far it is.
  void Suspend();
  void Resume();
  bool IsPaused() const { return progress().isPaused(); }
  void RaisePriority();
  void LowerPriority();
  bool CanRaisePriority() const;
  bool CanLowerPriority() const;
  TextId GetPriorityTextId() const;

  /// It has ended, and is no longer in the list.
  bool isOver() const { return isOver_; }
  bool isDone() const { return task_.isDone(); }
  /// Returns when it has ended. The window stays alive meanwhile, and the user may stop it.
  void wait();
  /// Waits for its end whatever the user does. Can be asked once.
  Result take();

 private:
  class Meter;

  WDocThreadInfo(std::string owner, DocOperation operation);

  Progress& progress() const { return *progress_; }
  void onEnd();
  void leave();
  /// It was stopped, and hangs all the same.
  bool isStuck();

  const std::uint64_t number_;
  std::string owner_;
  DocOperation operation_;
  std::unique_ptr<Meter> meter_;
  Task<Result> task_;
  Progress* progress_;
  bool isOver_ = false;
  std::optional<std::chrono::steady_clock::time_point> stopped_;
};
