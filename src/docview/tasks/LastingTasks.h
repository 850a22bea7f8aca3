// Work for the user that does not end with its drawing: printing, exporting, fetching. He draws on
// meanwhile. When he ends the program he sees what is still under way, and waits for it or stops
// it.
#pragma once

#include <filesystem>

#include "module/docview/tasks/WDocThreadInfo.h"

class LastingTask : public std::enable_shared_from_this<LastingTask> {
 public:
  /// `ended` hears the result in the user's thread, once he neither types nor drags. What is still
  /// being written to the same `place` is stopped first: it would write over what the user wants
  /// now.
  static std::shared_ptr<LastingTask> start(std::string owner, DocOperation operation,
                                            std::function<void(const Result&)> ended,
                                            const std::filesystem::path& place = {});
  /// What is still being written there, or null.
  static std::shared_ptr<LastingTask> at(const std::filesystem::path& place);
  /// For whoever writes there himself.
  static void stopWriting(const std::filesystem::path& place);
  LastingTask(const LastingTask&) = delete;
  LastingTask& operator=(const LastingTask&) = delete;

  bool isDone() const { return task_->isDone(); }
  void RequestInterrupt() { task_->RequestInterrupt(); }
  /// Returns when it has ended. The user sees how far it is, and may stop it.
  void wait() { task_->wait(); }
  /// Waits for the end and tells of it, if nobody has been told yet.
  void finish();

 private:
  LastingTask(std::string owner, DocOperation operation, std::function<void(const Result&)> ended);

  std::function<void(const Result&)> ended_;
  std::shared_ptr<WDocThreadInfo> task_;
};

/// All that are under way are brought to their end, in the user's sight.
void WaitForLastingTasks();
/// The same when there is no window any more.
void FinishLastingTasks();
