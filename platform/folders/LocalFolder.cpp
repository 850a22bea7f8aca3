/*
 * Lists and changes a folder of this machine, and tells whether a path lies on another one. list()
 * reads the names in one thread and lets several ask for the details through itemIn(), which
 * itemAt() also uses for a single path. put() hands its files one by one to putOne(), which
 * renames where it can and calls copyWhole() where it can't. New names are taken through
 * renameWithoutReplacing() or takeFreeName(), so nothing that exists is replaced. path_ is brought
 * into one form by the constructor, and no method here changes it later.
 */
#include "folders/LocalFolder.h"

#include <dirent.h>
#include <fcntl.h>
#include <linux/magic.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <QFile>
#include <QStandardPaths>
#include <algorithm>
#include <cerrno>
#include <fstream>
#include <system_error>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "folders/Copying.h"
#include "folders/Places.h"
#include "names/texts/folders.h"

namespace fs = std::filesystem;

namespace folders {
namespace {

/// So many are handed over together; threads look at fewer each.
constexpr std::size_t mostAtOnce = 20'000, atATime = 1000;

bool canWrite(const fs::path& folder) {
  // To add, rename or remove something in a folder takes both rights on the folder itself.
  return ::access(folder.c_str(), W_OK | X_OK) == 0;
}

/// `name` lies in the folder that is open as `folder`.
std::optional<Item> itemIn(int folder, const fs::path& path, const char* name, bool isWritable) {
  struct stat own = {};
  struct stat target = {};
  // Fails for one that has gone since its name was read; list() then leaves it out.
  if (::fstatat(folder, name, &own, AT_SYMLINK_NOFOLLOW) != 0) return std::nullopt;
  const bool isLink = S_ISLNK(own.st_mode);
  // Type, size and time are those of what a link leads to, so a link to a folder has both isFolder
  // and isLink set.
  target = own;
  // One that leads nowhere is shown too, so that it can be deleted.
  if (isLink && ::fstatat(folder, name, &target, 0) != 0) target = own;
  const bool isFolder = S_ISDIR(target.st_mode);
  const auto changed =
      std::chrono::system_clock::time_point(std::chrono::seconds(target.st_mtim.tv_sec) +
                                            std::chrono::nanoseconds(target.st_mtim.tv_nsec));
  return Item{.address = (path / name).string(),
              .name = name,
              .isFolder = isFolder,
              .isLink = isLink,
              .isHidden = name[0] == '.',
              .size = isFolder ? std::nullopt : std::optional(std::uint64_t(target.st_size)),
              .changed = changed,
              .canRename = isWritable,
              .canRemove = isWritable,
              .takesFiles = isFolder && isWritable};
}

/// Answers 0 or the reason. Links go alone.
int removeAll(const fs::path& path, Progress& progress) {
  // removeForGood() knows a cancelled removal by this number.
  if (progress.isCancelled()) return ECANCELED;
  std::error_code error, none;
  if (fs::is_directory(fs::symlink_status(path, none))) {
    for (fs::directory_iterator each(path, error), end; !error && each != end;
         each.increment(error)) {
      if (const int failed = removeAll(each->path(), progress); failed != 0) return failed;
    }
  }
  // Goes after its contents, and only if they could be read to the end. One that is gone already
  // is no error.
  if (!error) fs::remove(path, error);
  return error.value();
}

/// On the disc of the user's own files there always is one. Elsewhere it may be that a file can't
/// be moved anyway.
bool lacksTrash(const fs::path& path) {
  struct stat own = {};
  struct stat there = {};
  const auto home = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
  const fs::path folder = path.parent_path();
  // Another device than that of the user's data means another file system. The folder must also be
  // writable, as otherwise missing rights may be the cause.
  return ::stat(home.toStdString().c_str(), &own) == 0 && ::stat(folder.c_str(), &there) == 0 &&
         own.st_dev != there.st_dev && ::access(folder.c_str(), W_OK) == 0;
}

}  // namespace

LocalFolder::LocalFolder(fs::path path) : path_(std::move(path)) {
  path_ = path_.lexically_normal();
  // "/srv/./Parts/" is "/srv/Parts/" by now and loses its last slash here, so that filename()
  // gives "Parts". The root "/" has no relative path and stays.
  if (!path_.has_filename() && path_.has_relative_path()) path_ = path_.parent_path();
}

std::string LocalFolder::name() const {
  // The root has no file name, so it is called by the word for the computer.
  return path_.has_filename() ? path_.filename().string() : loadString(texts::folderComputer);
}

std::string LocalFolder::icon() const {
  return path_.has_filename() ? "folder" : "computer";
}

std::string LocalFolder::parent() const {
  return path_.has_filename() ? path_.parent_path().string() : std::string();
}

Result LocalFolder::list(const Take& take, Progress& progress) const {
  const std::unique_ptr<DIR, int (*)(DIR*)> folder(::opendir(path_.c_str()), &::closedir);
  if (!folder) return failure(texts::folderCannotRead, path_.string(), errno);
  // Asked once for all items, since it depends on the folder and not on them.
  const bool isWritable = takesFiles();
  const int descriptor = ::dirfd(folder.get());
  std::vector<std::string> names;
  const auto flush = [&] {
    // Has its full size from the start, so each thread writes only to places of its own and needs
    // no lock.
    std::vector<std::optional<Item>> found(names.size());
    // Rounded up: 2,500 names make 3 pieces, the last with the names from 2,000 to 2,499.
    const std::size_t pieces = (names.size() + atATime - 1) / atATime;
    parallelFor(pieces, [&](std::size_t piece) {
      const std::size_t end = std::min((piece + 1) * atATime, names.size());
      // After a cancel the remaining places stay empty and are skipped below.
      for (std::size_t i = piece * atATime; i < end && !progress.isCancelled(); ++i)
        found[i] = itemIn(descriptor, path_, names[i].c_str(), isWritable);
    });
    std::vector<Item> some;
    some.reserve(found.size());
    for (std::optional<Item>& item : found) {
      if (item) some.push_back(*std::move(item));
    }
    names.clear();
    if (!some.empty()) take(std::move(some));
  };
  while (const dirent* entry = ::readdir(folder.get())) {
    // The entry may be overwritten by the next readdir(), so the name is copied.
    const std::string_view name = entry->d_name;
    if (name != "." && name != "..") names.emplace_back(name);
    if (names.size() == mostAtOnce) flush();
    if (progress.isCancelled()) return Result::cancelled();
  }
  // Hands over the last names, fewer than mostAtOnce. For an empty folder `take` is not called.
  flush();
  return progress.isCancelled() ? Result::cancelled() : Result();
}

std::string LocalFolder::wayToFill() const {
  return path_ == favourites() ? loadString(texts::folderNoFavourites) : std::string();
}

Subscription LocalFolder::watch(std::function<void()> changed) const {
  return watchFolder(path_, std::move(changed));
}

bool LocalFolder::takesFiles() const {
  return canWrite(path_);
}

Outcome<Item> LocalFolder::rename(const Item& item, const std::string& name) const {
  const fs::path from = item.address;
  // A slash would lead into another folder, and a zero byte would end the name early for the
  // system.
  const bool isName = !name.empty() && name != "." && name != ".." && name.find('/') == name.npos &&
                      name.find('\0') == name.npos;
  if (!isName) return Result::failure(filled(loadString(texts::folderNoName), {name}), EINVAL);
  const fs::path to = from.parent_path() / name;
  // An unchanged name counts as done; the rename would find it taken, by the item itself.
  const int error = from == to ? 0 : renameWithoutReplacing(from, to);
  if (error == EEXIST)
    return Result::failure(filled(loadString(texts::folderNameTaken), {name}), error);
  if (error != 0) return failure(texts::folderCannotRename, item.name, error);
  Item renamed = item;
  renamed.address = to.string();
  renamed.name = name;
  renamed.isHidden = name.front() == '.';
  return renamed;
}

Result LocalFolder::remove(const std::vector<Item>& items, Progress& progress) const {
  // A new account may not have the folder yet in which the trash lies.
  std::error_code none;
  fs::create_directories(
      QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation).toStdString(), none);
  // One failure does not stop the others; the last one is answered.
  Result removed;
  for (const Item& item : items) {
    if (progress.isCancelled()) return Result::cancelled();
    QFile file(QString::fromStdString(item.address));
    // For a link Qt looks for the trash where that leads to, and finds none if that is another disc
    // or nothing at all. Links need none.
    if (!file.moveToTrash() && !(item.isLink && ::unlink(item.address.c_str()) == 0)) {
      removed = Result::failure(filled(loadString(texts::folderCannotRemove),
                                       {item.name, file.errorString().toStdString()}),
                                lacksTrash(item.address) ? EXDEV : EIO);
    }
    progress.advance();
  }
  return removed;
}

Result LocalFolder::removeForGood(const std::vector<Item>& items, Progress& progress) const {
  for (const Item& item : items) {
    // Unlike remove(), this stops at the first failure. The items before it are gone by then.
    const int error = removeAll(item.address, progress);
    if (error == ECANCELED) return Result::cancelled();
    if (error != 0) return failure(texts::folderCannotDelete, item.name, error);
    progress.advance();
  }
  return {};
}

Outcome<Item> LocalFolder::makeFolder() const {
  fs::path path = path_ / loadString(texts::folderNew);
  // mkdir() tries and takes the name in one step, and its EEXIST leads to the next number.
  const int error = takeFreeName(path, true, [](const fs::path& free) {
    return ::mkdir(free.c_str(), 0777) == 0 ? 0 : errno;
  });
  const auto made = error == 0 ? itemAt(path) : std::nullopt;
  return made ? Outcome<Item>(*made)
              : Outcome<Item>(failure(texts::folderCannotMake, path_.string(), error));
}

namespace {

/// One of those that are put into `here`, which is the same folder as `path` without links. Answers
/// where it is now.
Outcome<fs::path> putOne(const fs::path& from, const fs::path& path, const fs::path& here,
                         bool moves, Progress& progress) {
  std::error_code error;
  const std::string name = from.filename().string();
  // Links, like those among the favourites, may lead back into what is copied.
  const fs::path source = fs::weakly_canonical(from.parent_path(), error);
  // For the source "/a/b", a target "/a/b/c" gives "c" and "/a/b" itself gives ".", both of which
  // are refused for folders; "/a/d" gives "../d" and is fine. Without this a folder would be
  // copied into itself.
  const fs::path within = here.lexically_relative(source / name);
  const bool isFolder = fs::is_directory(from, error);
  if (!within.empty() && *within.begin() != ".." && isFolder)
    return Result::failure(filled(loadString(texts::folderIntoItself), {name}), EINVAL);
  // It is where it should be. Going on would find its own name taken and rename it to "Part
  // (2).svg".
  if (moves && source == here) return from;
  fs::path to = path / name;
  // EXDEV means here that it has to be copied: a copy gets it at once, a move when the system
  // can't rename across file systems. As it is not EEXIST, takeFreeName() stops at it.
  const int moved = !moves ? EXDEV : takeFreeName(to, isFolder, [&](const fs::path& free) {
    return renameWithoutReplacing(from, free);
  });
  if (moved == 0) return to;
  if (moved != EXDEV) return failure(texts::folderCannotMove, name, moved);
  return copyWhole(from, path / name, moves, progress);
}

}  // namespace

Result LocalFolder::put(const std::vector<fs::path>& files, bool moves, Progress& progress) const {
  return put(files, moves, progress, [](const fs::path&, const fs::path&) {});
}

Result LocalFolder::put(const std::vector<fs::path>& files, bool moves, Progress& progress,
                        const Arrived& arrived) const {
  std::error_code error;
  // Resolved once, only for comparing; the new paths are made from path_, as the user knows it.
  const fs::path here = fs::weakly_canonical(path_, error);
  // Copies that a crash has ended fill the disc, and nobody sees them.
  removeLeftovers(path_);
  std::string reasons;
  int lastError = 0;
  for (const fs::path& each : files) {
    fs::path from = each.lexically_normal();
    // "Parts/" has an empty file name, and putOne() needs "Parts".
    if (!from.has_filename()) from = from.parent_path();
    const auto place = putOne(from, path_, here, moves, progress);
    progress.advance();
    if (place) {
      arrived(from, *place);
      continue;
    }
    if (place.result().isCancelled()) return place.result();
    // One that can't be had is no reason to leave out the others.
    reasons += (reasons.empty() ? "" : "\n") + place.reason();
    lastError = place.result().systemError();
    // With the disc or the user's share of it full, the rest are not tried.
    if (lastError == ENOSPC || lastError == EDQUOT) break;
  }
  return reasons.empty() ? Result() : Result::failure(reasons, lastError);
}

std::optional<Item> itemAt(const fs::path& path) {
  const fs::path folder = path.parent_path();
  // O_PATH needs no right to read the folder, and is enough for fstatat().
  const int open = ::open(folder.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
  if (open < 0) return std::nullopt;
  auto item = itemIn(open, folder, path.filename().c_str(), canWrite(folder));
  ::close(open);
  return item;
}

namespace {

/// What file systems that are programs call themselves in the list of all that is mounted.
bool isMountedByNetwork(dev_t disc) {
  constexpr std::string_view kinds[] = {"fuse.gvfsd-fuse", "fuse.kio-fuse",  "fuse.sshfs",
                                        "fuse.rclone",     "fuse.curlftpfs", "fuse.smbnetfs",
                                        "fuse.s3fs",       "fuse.glusterfs", "fuse.davfs"};
  // With spaces on both sides " 0:5 " does not match a line that has " 0:52 ".
  const std::string number =
      " " + std::to_string(major(disc)) + ":" + std::to_string(minor(disc)) + " ";
  std::ifstream mounts("/proc/self/mountinfo");
  for (std::string line; std::getline(mounts, line);) {
    const std::size_t kind = line.find(" - ");
    // The device stands before the " - " and the name of the file system after it. A number that
    // is not found gives npos, which is larger than `kind`, so that line is skipped too.
    if (kind == line.npos || line.find(number) > kind) continue;
    // From "… - fuse.sshfs host rw" this leaves "fuse.sshfs host rw", and the next line cuts it at
    // the space.
    const std::string_view name = std::string_view(line).substr(kind + 3);
    return std::ranges::count(kinds, name.substr(0, name.find(' '))) > 0;
  }
  return false;
}

}  // namespace

bool isOnOtherMachine(const fs::path& path) {
  constexpr std::uint32_t smb2 = 0xFE534D42, cifs = 0xFF534D42, program = 0x65735546;
  struct statfs system {};
  // A path that can't be asked counts as being on this machine.
  if (::statfs(path.c_str(), &system) != 0) return false;
  // f_type is signed on many platforms; cut to 32 bits, values with the highest bit set, such as
  // 0xFF534D42, still compare equal.
  const auto kind = std::uint32_t(system.f_type);
  // Local and remote file systems share this type, so the list of mounts has to tell them apart.
  if (kind == program) {
    struct stat state {};
    return ::stat(path.c_str(), &state) == 0 && isMountedByNetwork(state.st_dev);
  }
  return kind == NFS_SUPER_MAGIC || kind == SMB_SUPER_MAGIC || kind == smb2 || kind == cifs ||
         kind == AFS_SUPER_MAGIC || kind == CODA_SUPER_MAGIC;
}

}  // namespace folders
