// Work for the user that does not end with its drawing: printing, exporting. He draws on meanwhile.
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
  LastingTask(const LastingTask&) = delete;
  LastingTask& operator=(const LastingTask&) = delete;

  bool isDone() const { return task_->isDone(); }
  void RequestInterrupt() { task_->RequestInterrupt(); }
  /// Waits for the end and tells of it, if nobody has been told yet.
  void finish();

 private:
  LastingTask(std::string owner, DocOperation operation, std::function<void(const Result&)> ended);

  std::function<void(const Result&)> ended_;
  std::shared_ptr<WDocThreadInfo> task_;
};

/// All that are under way are brought to their end.
void FinishLastingTasks();
