#include "base/OwnedFolder.h"

#include <dirent.h>
#include <fcntl.h>
#include <stdlib.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <memory>
#include <string>
#include <system_error>

#include "base/Destroy.h"

namespace fs = std::filesystem;

namespace {

/// Opens a folder and locks it; -1 when somebody else has it or it is gone.
int lockedFolder(const fs::path& path) {
  const int folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
  struct stat state {};
  if (folder >= 0 && ::flock(folder, LOCK_EX | LOCK_NB) == 0 && ::fstat(folder, &state) == 0 &&
      state.st_nlink > 0 && state.st_uid == ::geteuid()) {
    return folder;
  }
  if (folder >= 0) ::close(folder);
  return -1;
}

}  // namespace

OwnedFolder OwnedFolder::create(const fs::path& parent, std::string_view start) {
  const fs::path pattern = parent / std::string(start).append("XXXXXX");
  for (;;) {
    std::string name = pattern.string();
    if (!::mkdtemp(name.data())) return {pattern, -1};
    // Another program may have found it before it was locked, and taken it.
    if (const int lock = lockedFolder(name); lock >= 0) return {name, lock};
  }
}

std::vector<OwnedFolder> OwnedFolder::takeAbandoned(const fs::path& parent,
                                                    std::string_view start) {
  std::vector<OwnedFolder> taken;
  // Thousands of others may lie beside them, and the standard library makes a path of each.
  const std::unique_ptr<DIR, Destroy<&::closedir>> all(::opendir(parent.c_str()));
  while (const dirent* const entry = all ? ::readdir(all.get()) : nullptr) {
    if (!std::string_view(entry->d_name).starts_with(start)) continue;
    const fs::path path = parent / entry->d_name;
    if (const int lock = lockedFolder(path); lock >= 0) taken.push_back({path, lock});
  }
  return taken;
}

OwnedFolder::~OwnedFolder() {
  if (lock_ >= 0) ::close(lock_);
}

void OwnedFolder::remove() {
  std::error_code none;
  if (lock_ >= 0) fs::remove_all(path_, none);
}
