// The fields that move, stretch or turn a copy of the selected objects where the user wants that.
#pragma once

/// What they change while it lives belongs together: the first one makes the copy, and all others
/// change that.
class OneCopy {
 public:
  OneCopy();
  ~OneCopy();
  OneCopy(const OneCopy&) = delete;
  OneCopy& operator=(const OneCopy&) = delete;
};
