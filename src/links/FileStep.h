// Changes of a drawing for which files have to be read. That comes first and takes its time; then
// the drawing changes at once, in one step.
#pragma once

#include <functional>
#include <string>

#include "module/docview/WVGDoc.h"

namespace links {

struct FileStep {
  /// What the user reads meanwhile.
  std::string caption;
  /// For any thread: it touches only what it holds itself.
  std::function<Result(Progress&)> read;
  std::function<Result()> change;
};

/// Only this drawing waits. The user hears of a failure, and `then` of how it has ended.
void doBesideWork(WVGDoc& document, FileStep step, std::function<void(const Result&)> then = {});
/// For those who need the answer, such as macros; the user can stop it.
Result doAndWait(const FileStep& step);

}  // namespace links
