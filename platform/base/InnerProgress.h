// For work that is a part of other work and counts steps of its own.
#pragma once

#include "base/Threads.h"

/// Its steps are none of the whole, but it rests, gives way and ends with that.
class InnerProgress {
 public:
  explicit InnerProgress(const Progress& whole);

  Progress& operator*() { return own_; }

 private:
  void follow(const Progress& whole, const std::stop_token& end);

  Progress own_;
  std::jthread follower_;
};
