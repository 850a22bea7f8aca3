#include "base/FileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>

namespace {

constexpr auto longestWait = std::chrono::seconds(5);

}  // namespace

FileLock::FileLock(const std::filesystem::path& path) {
  file_ = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (file_ < 0) {
    const std::filesystem::path name =
        path.parent_path() / ("." + path.filename().string() + ".lock");
    file_ = ::open(name.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  }
  // Without a lock file in a folder that can't be written, the file can't be changed either.
  if (file_ < 0) return;
  const auto end = std::chrono::steady_clock::now() + longestWait;
  while (::flock(file_, LOCK_EX | LOCK_NB) != 0) {
    if (errno != EWOULDBLOCK && errno != EINTR) return;  // a file system without locks
    isBusy_ = std::chrono::steady_clock::now() > end;
    if (isBusy_) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

FileLock::~FileLock() {
  if (file_ >= 0) ::close(file_);
}
