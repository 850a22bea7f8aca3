#include "base/Result.h"

#include <cerrno>

#include "base/Strings.h"
#include "names/texts/drawing.h"

Result Result::failure(std::string reason, int systemError) {
  Result result;
  result.failed_ = true;
  result.systemError_ = systemError;
  result.reason_ = std::move(reason);
  return result;
}

Result Result::failure(TextId reason, int systemError) {
  Result result = failure(loadString(reason), systemError);
  result.text_ = reason;
  return result;
}

Result Result::cancelled() {
  return cancelled(texts::drawingCancelled);
}

Result Result::cancelled(TextId reason) {
  return failure(reason, ECANCELED);
}

bool Result::isCancelled() const {
  return systemError_ == ECANCELED;
}
