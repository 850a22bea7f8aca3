/*
 * Copies a file or a whole tree into an unfinished folder in the place it is meant for, and
 * renames it to a free name only when it is whole. copyWhole() leads: copy() and copyOne() call
 * each other down the tree and note how each source looked, takeFreeName() then tries names
 * through renameWithoutReplacing(), and for a move removeCopied() deletes the sources last. The
 * small helpers answer errno values, with 0 for success, which failure() turns into a sentence for
 * the user.
 */
#include "folders/Copying.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <string_view>
#include <system_error>
#include <vector>

#include "base/FileCopy.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UnfinishedFolder.h"
#include "names/texts/folders.h"

namespace fs = std::filesystem;

namespace folders {
namespace {

/// "Part.svg", "Part (2).svg", "Part (3).svg"…
fs::path numbered(const fs::path& path, int number, bool isFolder) {
  // The first try of takeFreeName() is number 1, so it asks for the plain name.
  if (number < 2) return path;
  // A dot in the name of a folder begins no ending: the folder "Parts.v2" becomes "Parts.v2 (2)",
  // while the file "Part.v2.svg" becomes "Part.v2 (2).svg".
  const std::string ending = isFolder ? std::string() : path.extension().string();
  const std::string stem = isFolder ? path.filename().string() : path.stem().string();
  return path.parent_path() / (stem + " (" + std::to_string(number) + ")" + ending);
}

/// As it was before its copy was made.
struct Copied {
  fs::path path;
  struct stat state = {};
};
/// Folders after what is in them.
using AllCopied = std::vector<Copied>;

/// Of a file in a folder: that is brought to the disc as a whole, which is much quicker.
Result copyBytes(const fs::path& from, const fs::path& to, const Progress& progress) {
  const auto file = InputFile::open(from);
  if (!file) return file.result();
  // Reads errno when it is called, so nothing that may change errno can come between the failing
  // call and this.
  const auto fail = [&] { return failure(texts::folderCannotCopy, from.filename(), errno); };
  // With "x" it fails if the name exists instead of emptying that file; "e" keeps the descriptor
  // from programs that are started meanwhile.
  std::FILE* const copy = std::fopen(to.c_str(), "wxe");
  if (!copy) return fail();
  const auto write = [&](std::string_view bytes) {
    return std::fwrite(bytes.data(), 1, bytes.size(), copy) == bytes.size() ? Result() : fail();
  };
  const Result copied = readInPieces(*file, write, progress);
  // Shares tell only now that they are full.
  const bool isWhole = std::fclose(copy) == 0;
  // A failure while copying keeps its own reason; that of closing counts only if all went well
  // before.
  return copied && !isWhole ? fail() : copied;
}

/// Answers 0 or the reason.
int bringToDisc(const fs::path& folder) {
  const int open = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  // One call writes out the whole file system, and so all files of the copy. errno is kept before
  // close() can change it.
  const int error = open < 0 || ::syncfs(open) != 0 ? errno : 0;
  if (open >= 0) ::close(open);
  return error;
}

using CopyFile = Result (*)(const fs::path& from, const fs::path& to, const Progress& progress);

Result copy(const fs::path& from, const fs::path& to, Progress& progress, AllCopied& copied,
            CopyFile copyOfFile);

/// To a name that nothing has. What can't be copied ends it.
Result copyOne(const fs::path& from, const fs::path& to, Progress& progress, AllCopied& inside,
               CopyFile copyOfFile) {
  if (progress.isCancelled()) return Result::cancelled();
  std::error_code error;
  const std::string name = from.filename().string();
  // Does not follow links, so a link is copied as a link and never walked through. If this fails,
  // the status is of no known type and the error is told below.
  const fs::file_status status = fs::symlink_status(from, error);
  if (fs::is_symlink(status)) {
    fs::copy_symlink(from, to, error);
    return error ? failure(texts::folderCannotCopy, name, error.value()) : Result();
  }
  if (fs::is_regular_file(status)) {
    if (Result copied = copyOfFile(from, to, progress); !copied) return copied;
    // The owner can write the copy even if the source was read-only: 0444 becomes 0644. Failing to
    // set permissions or time does not fail the copy.
    fs::permissions(to, status.permissions() | fs::perms::owner_write, error);
    fs::last_write_time(to, fs::last_write_time(from, error), error);
    return {};
  }
  if (!fs::is_directory(status))
    return failure(texts::folderCannotCopy, name, error ? error.value() : EINVAL);
  // Unlike fs::create_directory(), this also fails if the folder is there already.
  if (::mkdir(to.c_str(), 0777) != 0) return failure(texts::folderCannotCopy, name, errno);
  for (fs::directory_iterator each(from, error), end; !error && each != end;
       each.increment(error)) {
    const fs::path& path = each->path();
    // Only the item at the top uses the function that was passed in; everything below it uses
    // copyBytes() and relies on bringToDisc() afterwards.
    if (Result copied = copy(path, to / path.filename(), progress, inside, &copyBytes); !copied)
      return copied;
  }
  return error ? failure(texts::folderCannotCopy, name, error.value()) : Result();
}

Result copy(const fs::path& from, const fs::path& to, Progress& progress, AllCopied& copied,
            CopyFile copyOfFile) {
  // Taken before the copying begins, so that a change made during it shows as a difference in
  // removeCopied().
  Copied now{from};
  (void)::lstat(from.c_str(), &now.state);
  const Result done = copyOne(from, to, progress, copied, copyOfFile);
  if (done) copied.push_back(std::move(now));
  return done;
}

/// Answers 0 or the reason. What has come or changed since it was copied stays.
int removeCopied(const AllCopied& copied) {
  int failed = 0;
  for (const auto& [path, before] : copied) {
    struct stat now = {};
    if (::lstat(path.c_str(), &now) != 0) continue;
    // Folders are not compared, since removing what was in them has changed their time. One that
    // has got something new is not empty, so std::remove() fails and it stays.
    const bool isSame = S_ISDIR(now.st_mode) || (now.st_size == before.st_size &&
                                                 now.st_mtim.tv_sec == before.st_mtim.tv_sec &&
                                                 now.st_mtim.tv_nsec == before.st_mtim.tv_nsec);
    const int error = !isSame ? EBUSY : std::remove(path.c_str()) == 0 ? 0 : errno;
    // The first reason is the one told, but the others are still removed.
    if (failed == 0) failed = error;
  }
  return failed;
}

}  // namespace

/// `text` names a sentence with a name in the place of %1 and the system's reason for %2.
Result failure(TextId text, const std::string& name, int error) {
  return Result::failure(filled(loadString(text), {name, std::generic_category().message(error)}),
                         error);
}

int takeFreeName(fs::path& path, bool isFolder, const std::function<int(const fs::path&)>& take) {
  constexpr int mostNumbers = 10'000;
  // Each number is added to the name as it was wanted; otherwise the third try would be "Part (2)
  // (3).svg".
  const fs::path wanted = path;
  int error = EEXIST;
  // Any answer but EEXIST ends the search, success and failure alike. After 9,999 taken names
  // EEXIST itself is answered.
  for (int number = 1; number < mostNumbers && error == EEXIST; ++number) {
    path = numbered(wanted, number, isFolder);
    error = take(path);
  }
  return error;
}

int renameWithoutReplacing(const fs::path& from, const fs::path& to) {
  if (::renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return 0;
  // Shares of other machines may not know how.
  if (errno != EINVAL) return errno;
  std::error_code error;
  // Looks at the link itself, so one that leads nowhere counts as taken too; rename() would
  // replace it.
  if (fs::exists(fs::symlink_status(to, error))) return EEXIST;
  return ::rename(from.c_str(), to.c_str()) == 0 ? 0 : errno;
}

Outcome<fs::path> copyWhole(const fs::path& from, const fs::path& to, bool moves,
                            Progress& progress) {
  const std::string name = from.filename().string();
  const auto unfinished = UnfinishedFolder::in(to.parent_path());
  if (!unfinished) return failure(texts::folderCannotCopy, name, unfinished.result().systemError());
  const fs::path made = unfinished->path() / name;
  AllCopied all;
  if (Result copied = copy(from, made, progress, all, &copyFile); !copied) return copied;
  std::error_code none;
  const bool isFolder = fs::is_directory(fs::symlink_status(made, none));
  // Before the rename, so that after a crash the final name does not stand for a folder whose
  // files never reached the disc.
  int named = isFolder ? bringToDisc(made) : 0;
  fs::path place = to;
  if (named == 0) {
    named = takeFreeName(place, isFolder,
                         [&](const fs::path& free) { return renameWithoutReplacing(made, free); });
  }
  if (named != 0) return failure(texts::folderCannotCopy, name, named);
  // The sources go only when the copy has its final name. If one can't be removed, the move is
  // told as failed, though the copy stays.
  const int removed = moves ? removeCopied(all) : 0;
  if (removed != 0) return failure(texts::folderCannotMove, name, removed);
  return place;
}

}  // namespace folders
