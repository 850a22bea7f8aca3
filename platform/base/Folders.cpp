#include "base/Folders.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QStandardPaths>
#include <cstdlib>
#include <string>

namespace fs = std::filesystem;

namespace {

constexpr const char* ownName = "pelitrex";
constexpr std::string_view temporaryStart = "pelitrex-";

/// The program's folder below a standard one; only its user can look into it.
fs::path own(const fs::path& standard) {
  const fs::path folder = standard / ownName;
  std::error_code none;
  fs::create_directories(standard, none);
  ::mkdir(folder.c_str(), 0700);
  return folder;
}

fs::path standard(QStandardPaths::StandardLocation location) {
  return QStandardPaths::writableLocation(location).toStdString();
}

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

/// The folder of this run. Its lock ends with the program, however that ends, and tells the next
/// start that it may be removed.
class TemporaryHome {
 public:
  TemporaryHome() {
    std::error_code none;
    const fs::path parent = fs::temp_directory_path(none);
    for (const auto& entry : fs::directory_iterator(parent, none)) {
      if (!entry.path().filename().string().starts_with(temporaryStart)) continue;
      const int left = lockedFolder(entry.path());
      if (left < 0) continue;
      fs::remove_all(entry.path(), none);
      ::close(left);
    }
    do {
      path_ = parent / std::string(temporaryStart).append("XXXXXX");
      std::string pattern = path_.string();
      // The path stays one that does not exist, so that whoever writes there is told why he can't.
      if (!::mkdtemp(pattern.data())) return;
      path_ = pattern;
      lock_ = lockedFolder(path_);
    } while (lock_ < 0);
  }
  ~TemporaryHome() {
    std::error_code none;
    if (lock_ < 0) return;
    fs::remove_all(path_, none);
    ::close(lock_);
  }

  const fs::path& path() const { return path_; }

 private:
  fs::path path_;
  int lock_ = -1;
};

}  // namespace

namespace folders {

fs::path program() {
  static const fs::path folder = [] {
    std::error_code none;
    const fs::path binaries = fs::read_symlink("/proc/self/exe", none).parent_path();
    return binaries.parent_path() / "share" / ownName;
  }();
  return folder;
}

fs::path settings() {
  return own(standard(QStandardPaths::GenericConfigLocation));
}

fs::path userData() {
  return own(standard(QStandardPaths::GenericDataLocation));
}

fs::path cache() {
  return own(standard(QStandardPaths::GenericCacheLocation));
}

fs::path state() {
  const char* named = std::getenv("XDG_STATE_HOME");
  const fs::path place = named ? named : "";
  return own(place.is_absolute() ? place
                                 : standard(QStandardPaths::HomeLocation) / ".local" / "state");
}

fs::path documents() {
  const fs::path folder = standard(QStandardPaths::DocumentsLocation);
  std::error_code none;
  fs::create_directories(folder, none);
  return folder;
}

fs::path temporary() {
  static const TemporaryHome home;
  return home.path();
}

fs::path find(std::string_view name) {
  const fs::path relative = fs::path(name).lexically_normal();
  // A name from a file must not lead out of the two folders.
  if (relative.empty() || relative.is_absolute() || *relative.begin() == "..") return {};
  std::error_code none;
  for (const fs::path& folder : {userData(), program()}) {
    if (fs::exists(folder / relative, none)) return folder / relative;
  }
  return {};
}

}  // namespace folders
