/*
 * Gathers the files of an export in a temporary directory inside the destination folder and moves
 * them to their places at the end. add() and addCopy() write into that directory and note each new
 * name in names_, and finish() walks that list to check, flush and rename. The destructor removes
 * the directory with whatever is still in it, so an object dropped before finish() leaves no new
 * files behind.
 */
#include "module/web/OutputFolder.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <utility>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/web.h"

namespace web {

namespace fs = std::filesystem;

namespace {

Result notWritten(const fs::path& path, const std::string& why, int error) {
  return Result::failure(filled(loadString(texts::htmlNotWritten), {path.string(), why}), error);
}

/// So that all of it is there before it takes the place of something else.
Result flush(const fs::path& file) {
  const int handle = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
  const bool isOnDisk = handle >= 0 && ::fsync(handle) == 0;
  // Taken before close(), which may set errno itself.
  const int error = errno;
  if (handle >= 0) ::close(handle);
  return isOnDisk ? Result() : notWritten(file, std::strerror(error), error);
}

}  // namespace

bool staysInside(const fs::path& path) {
  // Iterating a path that ends in a slash yields an empty last part, so "a/" is refused as well as
  // "a/../b" and "/a".
  return !path.empty() && path.is_relative() &&
         std::ranges::none_of(path, [](const fs::path& part) {
           return part == ".." || part == "." || part.empty();
         });
}

Outcome<OutputFolder> OutputFolder::open(const fs::path& folder) {
  std::string gathering = (folder / ".export-XXXXXX").string();
  // mkdtemp() writes the chosen name over the six X's in place, so the string has to be writable
  // and is used afterwards as the directory's path.
  if (!::mkdtemp(gathering.data())) return notWritten(folder, std::strerror(errno), errno);
  return OutputFolder(folder, gathering);
}

// The other object must end up with an empty gathering_, or its destructor would remove the
// directory that this one now uses.
OutputFolder::OutputFolder(OutputFolder&& other) noexcept
    : folder_(std::move(other.folder_)),
      gathering_(std::exchange(other.gathering_, {})),
      names_(std::move(other.names_)),
      copies_(std::move(other.copies_)) {}

OutputFolder::~OutputFolder() {
  std::error_code ignored;
  if (!gathering_.empty()) fs::remove_all(gathering_, ignored);
}

Result OutputFolder::add(const std::string& name, std::string_view bytes) {
  const fs::path path = gathering_ / name;
  if (!staysInside(name)) return notWritten(name, std::strerror(EINVAL), EINVAL);
  std::error_code error;
  fs::create_directories(path.parent_path(), error);
  if (error) return notWritten(folder_ / name, error.message(), error.value());
  // Streams need not set errno, so a value left from an earlier call must not be taken for the
  // reason; EIO stands in when there is none.
  errno = 0;
  std::ofstream file(path, std::ios::binary | std::ios::trunc);
  file.write(bytes.data(), std::streamsize(bytes.size()));
  // Closing writes out what is still buffered, so the stream is tested only after that.
  file.close();
  if (!file) {
    const int reason = errno != 0 ? errno : EIO;
    return notWritten(folder_ / name, std::strerror(reason), reason);
  }
  if (!hasNew(name)) names_.push_back(name);
  return {};
}

Outcome<std::string> OutputFolder::addCopy(const std::string& folder, const fs::path& file,
                                           std::string_view bytes) {
  // The key is the folder together with the source path; a repeated call gets the earlier name,
  // whatever bytes it brings.
  const auto known = copies_.find({folder, file});
  if (known != copies_.end()) return known->second;
  const auto isTaken = [&](const std::string& name) {
    if (hasNew(name)) return true;
    std::error_code none;
    if (!fs::exists(folder_ / name, none)) return false;
    // From the last time it may be the same.
    const auto present = readFile(folder_ / name, bytes.size());
    return !present || *present != bytes;
  };
  const std::string stem = folder + file.stem().string(), ending = file.extension().string();
  std::string name = stem + ending;
  // With "a.png" and "a-2.png" taken by other contents, the copy becomes "a-3.png".
  for (int next = 2; isTaken(name); ++next) name = stem + '-' + std::to_string(next) + ending;
  if (Result added = add(name, bytes); !added) return added;
  copies_[{folder, file}] = name;
  return name;
}

bool OutputFolder::has(const std::string& name) const {
  std::error_code none;
  return hasNew(name) || fs::exists(folder_ / name, none);
}

bool OutputFolder::hasNew(const std::string& name) const {
  return std::ranges::count(names_, name) > 0;
}

Result OutputFolder::finish() {
  std::error_code error;
  // Whatever can be known beforehand keeps all files back.
  for (const std::string& name : names_) {
    const fs::path place = folder_ / name;
    fs::create_directories(place.parent_path(), error);
    if (error) return notWritten(place, error.message(), error.value());
    if (fs::is_directory(place, error)) return notWritten(place, std::strerror(EISDIR), EISDIR);
    if (::access(place.parent_path().c_str(), W_OK) != 0)
      return notWritten(place, std::strerror(errno), errno);
  }
  // Every file is flushed before the first rename, so that a failure here leaves the destination's
  // files as they were.
  for (const std::string& name : names_) {
    if (Result flushed = flush(gathering_ / name); !flushed) return flushed;
  }
  for (const std::string& name : names_) {
    fs::rename(gathering_ / name, folder_ / name, error);
    if (error) return notWritten(folder_ / name, error.message(), error.value());
  }
  return {};
}

}  // namespace web
