#include "base/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <optional>
#include <random>
#include <system_error>

#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UnfinishedFolder.h"
#include "names/texts/files.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view leftoverStart = ".pelitrex-";
constexpr std::string_view leftoverEnd = ".part";

class Descriptor {
 public:
  explicit Descriptor(int number) : number_(number) {}
  Descriptor(Descriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
  Descriptor& operator=(Descriptor&&) = delete;
  ~Descriptor() {
    if (number_ >= 0) ::close(number_);
  }

  operator int() const { return number_; }

 private:
  int number_;
};

/// `text` names a sentence with the path in the place of %1 and the system's reason for %2.
Result failure(TextId text, const fs::path& path, int error) {
  return Result::failure(
      filled(loadString(text), {path.string(), std::generic_category().message(error)}), error);
}

std::string randomName() {
  static thread_local std::mt19937_64 numbers{std::random_device{}()};
  char name[17];
  std::snprintf(name, sizeof name, "%016llx", static_cast<unsigned long long>(numbers()));
  return name;
}

/// Locks may not reach other machines that share a folder: each cleans up after itself.
const std::string& startOfOwnLeftovers() {
  static const std::string start = [] {
    char machine[256]{};
    (void)!::gethostname(machine, sizeof machine - 1);
    char mark[18];
    std::snprintf(mark, sizeof mark, "%016zx-", std::hash<std::string_view>()(machine));
    return std::string(leftoverStart) + mark;
  }();
  return start;
}

std::string leftoverName() {
  return startOfOwnLeftovers() + randomName().append(leftoverEnd);
}

/// The file that is meant when its name is a link, even to a file that does not exist yet.
fs::path behindLinks(fs::path path) {
  std::error_code none;
  for (int i = 0; i < 40 && fs::is_symlink(path, none); ++i) {
    path = path.parent_path() / fs::read_symlink(path, none);
  }
  return path;
}

void copyAttributes(int from, int to) {
  struct stat old {};
  if (::fstat(from, &old) != 0) return;
  // The owner can only be kept by the administrator, the group by its members.
  if (::fchown(to, old.st_uid, old.st_gid) != 0) (void)!::fchown(to, -1, old.st_gid);
  (void)!::fchmod(to, old.st_mode & 07777);

  std::string names(64 * 1024, '\0');
  const auto size = ::flistxattr(from, names.data(), names.size());
  names.resize(size > 0 ? static_cast<std::size_t>(size) : 0);
  for (std::size_t at = 0; at < names.size(); at += std::strlen(&names[at]) + 1) {
    std::string value(64 * 1024, '\0');
    const auto length = ::fgetxattr(from, &names[at], value.data(), value.size());
    if (length >= 0) (void)!::fsetxattr(to, &names[at], value.data(), std::size_t(length), 0);
  }
}

/// Tells others that whoever writes here lives. False when somebody who cleans up was quicker.
bool isLocked(int file, const fs::path& path) {
  struct stat now {};
  return ::flock(file, LOCK_EX | LOCK_NB) != 0 ? errno != EWOULDBLOCK
                                               : ::lstat(path.c_str(), &now) == 0;
}

/// A new file beside the one that it will replace.
class Replacement {
 public:
  Replacement(const fs::path& folder, mode_t mode) {
    do {
      path_ = folder / leftoverName();
      file_.emplace(::open(path_.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode));
      if (*file_ < 0 && errno != EEXIST) return;
    } while (*file_ < 0 || !isLocked(*file_, path_));
  }
  ~Replacement() {
    if (!isDone_ && *file_ >= 0) ::unlink(path_.c_str());
  }

  int file() const { return *file_; }

  bool takePlaceOf(const fs::path& path) {
    isDone_ = ::rename(path_.c_str(), path.c_str()) == 0;
    return isDone_;
  }

 private:
  fs::path path_;
  std::optional<Descriptor> file_;
  bool isDone_ = false;
};

Result writeAll(int file, std::string_view bytes, const fs::path& path) {
  while (!bytes.empty()) {
    const auto written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return failure(texts::fileCannotWrite, path, written < 0 ? errno : EIO);
    bytes.remove_prefix(static_cast<std::size_t>(written));
    // The disk begins now, not when all is there and somebody waits for it.
    constexpr ssize_t much = 1 << 18;
    if (written >= much) ::sync_file_range(file, 0, 0, SYNC_FILE_RANGE_WRITE);
  }
  return {};
}

}  // namespace

Result replaceFile(const fs::path& named, std::uint64_t expectedSize,
                   const std::function<Result(const Sink&)>& write) {
  const fs::path path = behindLinks(fs::absolute(named));

  // Only this tells whether the old file may be changed: a swap would replace a protected one too.
  const Descriptor old(::open(path.c_str(), O_WRONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY));
  const int oldError = old < 0 ? errno : 0;
  if (oldError != 0 && oldError != ENOENT) return failure(texts::fileCannotChange, named, oldError);
  struct stat state {};
  if (old >= 0 && (::fstat(old, &state) != 0 || !S_ISREG(state.st_mode))) {
    return failure(texts::fileCannotChange, named, EINVAL);
  }

  Replacement replacement(path.parent_path(), old >= 0 ? 0600 : 0666);
  const int file = replacement.file();
  if (file < 0) return failure(texts::fileCannotCreate, path.parent_path(), errno);
  if (old >= 0) copyAttributes(old, file);

  if (expectedSize > 0 && ::fallocate(file, 0, 0, static_cast<off_t>(expectedSize)) != 0 &&
      (errno == ENOSPC || errno == EDQUOT || errno == EFBIG)) {
    return failure(texts::fileNoRoom, named, errno);
  }

  std::uint64_t size = 0;
  const Result written = write([&](std::string_view bytes) {
    size += bytes.size();
    return writeAll(file, bytes, named);
  });
  if (!written) return written;
  if (size < expectedSize && ::ftruncate(file, static_cast<off_t>(size)) != 0) {
    return failure(texts::fileCannotWrite, named, errno);
  }

  if (::fsync(file) != 0) return failure(texts::fileCannotWrite, named, errno);
  if (!replacement.takePlaceOf(path)) return failure(texts::fileCannotSwap, named, errno);

  const Descriptor folder(::open(path.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  // Some file systems have no such thing as a folder that waits to be written.
  if (folder >= 0 && ::fsync(folder) != 0 && errno != EINVAL && errno != ENOTSUP) {
    return failure(texts::fileCannotSync, named, errno);
  }
  return {};
}

Result replaceFile(const fs::path& path, std::string_view content) {
  return replaceFile(path, content.size(), [&](const Sink& sink) { return sink(content); });
}

/// Names of before had no mark.
static bool isOfOtherMachine(std::string_view leftover) {
  const std::string& own = startOfOwnLeftovers();
  return leftover.find('-', leftoverStart.size()) == own.size() - 1 && !leftover.starts_with(own);
}

void removeLeftovers(const fs::path& folder) {
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(folder, none)) {
    const std::string name = entry.path().filename().string();
    if (!name.starts_with(leftoverStart) || !name.ends_with(leftoverEnd) || isOfOtherMachine(name))
      continue;
    const bool isFolder = fs::is_directory(entry.symlink_status(none));
    const Descriptor file(
        ::open(entry.path().c_str(), (isFolder ? O_RDONLY : O_WRONLY) | O_CLOEXEC | O_NOFOLLOW));
    if (file >= 0 && ::flock(file, LOCK_EX | LOCK_NB) == 0) fs::remove_all(entry.path(), none);
  }
}

Outcome<UnfinishedFolder> UnfinishedFolder::in(const fs::path& folder) {
  fs::path path;
  std::shared_ptr<const Descriptor> lock;
  do {
    path = folder / leftoverName();
    if (::mkdir(path.c_str(), 0700) != 0) return failure(texts::fileCannotCreate, folder, errno);
    lock = std::make_shared<const Descriptor>(
        ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  } while (!isLocked(*lock, path));
  return UnfinishedFolder({new fs::path(path), [lock](const fs::path* unfinished) {
                             std::error_code none;
                             fs::remove_all(*unfinished, none);
                             delete unfinished;
                           }});
}

Outcome<InputFile> InputFile::open(const fs::path& path) {
  Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY));
  if (file < 0) return failure(texts::fileCannotOpen, path, errno);
  struct stat state {};
  if (::fstat(file, &state) != 0) return failure(texts::fileCannotOpen, path, errno);
  if (!S_ISREG(state.st_mode)) {
    return failure(texts::fileCannotOpen, path, S_ISDIR(state.st_mode) ? EISDIR : EINVAL);
  }
  InputFile opened;
  opened.path_ = path;
  opened.file_ = std::make_shared<const Descriptor>(std::move(file));
  opened.size_ = static_cast<std::uint64_t>(state.st_size);
  return opened;
}

int InputFile::descriptor() const {
  return *static_cast<const Descriptor*>(file_.get());
}

Outcome<std::string> InputFile::read(std::uint64_t offset, std::size_t size) const {
  if (offset > size_ || size > size_ - offset) return failure(texts::fileTooShort, path_, EIO);
  std::string bytes(size, '\0');
  const int file = descriptor();
  for (std::size_t done = 0; done < size;) {
    const auto got = ::pread(file, &bytes[done], size - done, static_cast<off_t>(offset + done));
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return failure(texts::fileCannotRead, path_, errno);
    if (got == 0) return failure(texts::fileTooShort, path_, EIO);
    done += static_cast<std::size_t>(got);
  }
  return bytes;
}

Outcome<std::string> readFile(const fs::path& path, std::uint64_t limit) {
  const auto file = InputFile::open(path);
  if (!file) return file.result();
  if (file->size() > limit) return failure(texts::fileTooLarge, path, EFBIG);
  return file->read(0, file->size());
}

TemporaryFile::TemporaryFile(const fs::path& path)
    : path_(new fs::path(path), [](const fs::path* path) {
        std::error_code none;
        fs::remove_all(*path, none);
        delete path;
      }) {}

Outcome<TemporaryFile> TemporaryFile::create(std::string_view ending) {
  const fs::path path = folders::temporary() / (randomName() + std::string(ending));
  const Descriptor file(::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600));
  if (file < 0) return failure(texts::fileCannotCreate, path.parent_path(), errno);
  return TemporaryFile(path);
}

Outcome<TemporaryFile> TemporaryFile::createFolder() {
  const fs::path path = folders::temporary() / randomName();
  if (::mkdir(path.c_str(), 0700) != 0) {
    return failure(texts::fileCannotCreate, path.parent_path(), errno);
  }
  return TemporaryFile(path);
}
