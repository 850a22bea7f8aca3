#include "base/Result.h"

Result Result::failure(std::string reason, int systemError) {
  Result result;
  result.failed_ = true;
  result.systemError_ = systemError;
  result.reason_ = std::move(reason);
  return result;
}
