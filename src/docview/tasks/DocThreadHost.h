// The background operations of one drawing. When that is closed they end, unless somebody else
// keeps them.
#pragma once

#include "module/docview/tasks/WDocThreadInfo.h"

class WVGDoc;

class DocThreadHost {
 public:
  explicit DocThreadHost(WVGDoc& owner) : owner_(owner) {}
  ~DocThreadHost();
  DocThreadHost(const DocThreadHost&) = delete;
  DocThreadHost& operator=(const DocThreadHost&) = delete;

  /// Null while one is under way that nothing else may run beside.
  std::shared_ptr<WDocThreadInfo> StartDocOperation(DocOperation operation);
  /// Long work that the drawing waits for, while the user may go on with others. `then` hears how
  /// it has ended: before this returns when that takes no time, or else when the user has nothing
  /// in his hand, unless the drawing has gone.
  void WaitFor(std::string name, std::function<Result(Progress& progress)> work,
               std::function<void(const Result&)> then);
  /// Whether the drawing is taken up by an exclusive operation.
  bool IsDocThreadHostBusy() const { return FindExclusiveDocThreadInfo() != nullptr; }
  WDocThreadInfo* FindExclusiveDocThreadInfo() const;

 private:
  WVGDoc& owner_;
  std::vector<std::weak_ptr<WDocThreadInfo>> operations_;
};
