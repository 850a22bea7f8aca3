// Two programs that change the same file take turns.
#pragma once

#include <filesystem>

/// While it lives, no other program that asks for it changes the file. Reading needs no lock where
/// files change as a whole. The lock is a file of its own that stays, because the other one is
/// replaced. For files that belong together their folder is locked, which leaves nothing behind.
class FileLock {
 public:
  /// Waits for others, but not for ever.
  explicit FileLock(const std::filesystem::path& path);
  FileLock(const FileLock&) = delete;
  ~FileLock();

  /// Somebody else still had it at the end of all patience.
  bool isBusy() const { return isBusy_; }

 private:
  int file_;
  bool isBusy_ = false;
};
