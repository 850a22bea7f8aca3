/*
 * Gathers the folders that can hold swapped pixels, in order of preference: the cache folder, then
 * mounted disks, then the folder for temporary files. Disks are told apart by their device number,
 * so that a file system mounted twice, or holding the cache already, is not offered again.
 */
#include "module/options/SwapFolders.h"

#include <linux/magic.h>
#include <mntent.h>
#include <sys/stat.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <algorithm>

#include "base/Folders.h"

namespace fs = std::filesystem;

namespace {

/// Those that can be taken out are mounted there.
bool isRemovable(const fs::path& place) {
  // The closing slash matters: "/media/usb" matches, "/mediafiles" doesn't.
  const std::string path = place.string();
  return path.starts_with("/media/") || path.starts_with("/run/media/");
}

std::vector<fs::path> fixedDisks() {
  std::vector<fs::path> disks;
  std::FILE* const table = setmntent("/proc/self/mounts", "r");
  // Without the table the cache and temporary folders remain.
  if (!table) return disks;
  while (const mntent* entry = getmntent(table)) {
    // Copied, since getmntent may overwrite its entry at the next call.
    const std::string device = entry->mnt_fsname;
    if (device.starts_with("/dev/") && !device.starts_with("/dev/loop") &&
        !isRemovable(entry->mnt_dir)) {
      disks.push_back(entry->mnt_dir);
    }
  }
  endmntent(table);
  return disks;
}

bool isInMemory(const fs::path& folder) {
  struct statfs system = {};
  // A folder that can't be examined counts as not in memory.
  return statfs(folder.c_str(), &system) == 0 &&
         (system.f_type == TMPFS_MAGIC || system.f_type == RAMFS_MAGIC);
}

}  // namespace

std::vector<fs::path> options::swapFolders() {
  std::vector<fs::path> folders{folders::cache()};
  std::vector<dev_t> seen;
  // Not a mere question: a new device is marked as seen at once.
  const auto isNew = [&seen](const fs::path& folder) {
    struct stat about = {};
    if (stat(folder.c_str(), &about) != 0 || !S_ISDIR(about.st_mode)) return false;
    if (std::ranges::count(seen, about.st_dev) > 0) return false;
    seen.push_back(about.st_dev);
    return true;
  };
  (void)isNew(folders.front());
  for (const fs::path& disk : fixedDisks()) {
    // Access is tested first, so that a mount without write access doesn't use up its device for
    // another mount that has it.
    if (access(disk.c_str(), W_OK | X_OK) == 0 && isNew(disk)) folders.push_back(disk);
  }
  std::error_code error;
  const fs::path temporary = fs::temp_directory_path(error);
  if (!error && !isInMemory(temporary) && std::ranges::count(folders, temporary) == 0) {
    folders.push_back(temporary);
  }
  return folders;
}
