#include "base/Folders.h"

#include <sys/stat.h>

#include <QStandardPaths>
#include <cstdlib>
#include <string>

#include "base/OwnedFolder.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* ownName = "pelitrex";
/// What begins so is deleted once its program is gone: nothing else may be named like this.
constexpr std::string_view temporaryStart = "pelitrex-run-";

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

/// The folder of this run. What runs left that were killed is removed here.
class TemporaryHome {
 public:
  TemporaryHome() {
    for (OwnedFolder& left : OwnedFolder::takeAbandoned(parent(), temporaryStart)) left.remove();
  }
  ~TemporaryHome() { folder_.remove(); }

  const fs::path& path() const { return folder_.path(); }

 private:
  static fs::path parent() {
    std::error_code none;
    return fs::temp_directory_path(none);
  }

  OwnedFolder folder_ = OwnedFolder::create(parent(), temporaryStart);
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
