// How far long work in the user's thread has come. Work inside other work opens a level of its own
// and counts there; the status bar shows one percentage for all. Calls out of order are harmless.
//
// Work on a snapshot, in a thread of its own, reports through a Progress instead.
#pragma once

#include <chrono>
#include <string>
#include <vector>

class ProgressStack {
 public:
  static constexpr std::size_t mostLevels = 5;

  /// The meter is brought up to date once in so many seconds; -1 for every time.
  void BeginProgress(bool isCancellable, int interval = -1);
  void EndProgress();
  void ResetProgress();
  bool IsProgressActive() const { return !levels_.empty(); }
  /// While it is, nothing else does anything. Answers how it was.
  bool SetProgressSuppressed(bool isSuppressed);

  /// `weight` is the share of the outer level's total that the new one stands for.
  void PushProgressLevel(int weight);
  void PopProgressLevel();
  /// 100 to begin with.
  void SetProgressTotal(int total);

  // All three answer true when the user wants no more.
  bool SetProgress(int position, std::string text = {});
  bool StepProgress(int step = 1);
  bool UpdateProgressDisplay();

  /// From 0 to 100.
  int ComputeProgress() const;

 private:
  struct Level {
    int weight = 100;
    int total = 100;
    int position = 0;
    std::string text = {};
  };

  bool isRunning() const { return !isSuppressed_ && IsProgressActive(); }
  bool showWhenDue();
  bool isCancelled();

  std::vector<Level> levels_;
  std::chrono::seconds interval_{};
  std::chrono::steady_clock::time_point shown_;
  bool isSuppressed_ = false;
  bool isCancelled_ = false;
  /// Somebody else may be showing one already.
  bool ownsMeter_ = false;
};
