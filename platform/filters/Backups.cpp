#include "filters/Backups.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <iterator>
#include <system_error>

#include "base/Answering.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/BackupRecords.h"
#include "names/texts/drawing.h"
#include "names/texts/files.h"

namespace fs = std::filesystem;

namespace filters {
namespace {

constexpr std::string_view ownStart = "run-";
constexpr const char* recordName = "copies.ini";
constexpr std::string_view key = "FileRecovery";
constexpr std::string_view originKey = "Origins";
/// What was replaced, saved or given up, but could not be deleted. Nobody is offered it.
constexpr std::string_view uselessKey = "Useless";
constexpr std::string_view ending = ".PLX";
/// File systems take 255 bytes; the rest is for a number and the ending.
constexpr std::size_t longestName = 200;

fs::path created(const fs::path& folder) {
  std::error_code none;
  fs::create_directories(folder, none);
  return folder;
}

/// The title up to its first point, as a part of a file's name.
std::string stemOf(std::string_view title) {
  std::string stem =
      toUpper(loadString(texts::backupPrefix) + std::string(title.substr(0, title.find('.'))));
  for (char& c : stem) {
    if (c == '/' || static_cast<unsigned char>(c) < ' ') c = '_';
  }
  if (stem.size() > longestName) {
    stem.resize(longestName);
    while (!isUtf8(stem)) stem.pop_back();
  }
  return stem;
}

/// Whether it was there; nothing when it stays. The user may wait for this.
std::optional<bool> deleted(const fs::path& file) {
  if (!isAnswering(file)) return std::nullopt;
  std::error_code failed;
  const bool wasThere = fs::remove(file, failed);
  return failed ? std::nullopt : std::optional(wasThere);
}

bool isThere(const fs::path& file) {
  std::error_code none;
  return fs::file_size(file, none) > 0 && !none;
}

BackupCopy copyIn(const Settings& settings, const std::string& file) {
  return {file, settings.text(key, file).value_or(""), settings.text(originKey, file).value_or("")};
}

std::vector<BackupCopy> recordedIn(const Settings& settings) {
  std::vector<BackupCopy> copies;
  for (const std::string& file : settings.names(key)) copies.push_back(copyIn(settings, file));
  return copies;
}

fs::path nameOfReserve() {
  std::error_code unknown;
  const fs::path temporary = fs::temp_directory_path(unknown);
  return (unknown ? "/tmp" : temporary) / ("pelitrex-" + std::to_string(::geteuid()));
}

void describeIn(Settings& copies, const BackupCopy& copy) {
  copies.set(key, copy.file.string(), copy.title);
  copies.set(originKey, copy.file.string(), copy.origin.native());
}

/// As long as the program runs, nobody may take over what could not be removed.
void keepLocked(OwnedFolder folder) {
  static std::mutex mutex;
  static std::vector<OwnedFolder> kept;
  const std::lock_guard lock(mutex);
  kept.push_back(std::move(folder));
}

}  // namespace

fs::path reserveForBackups() {
  const fs::path folder = nameOfReserve();
  struct stat state {};
  const bool isPrivate = ::lstat(folder.c_str(), &state) == 0 && S_ISDIR(state.st_mode) &&
                         state.st_uid == ::geteuid() && (state.st_mode & 077) == 0;
  return isPrivate ? folder : fs::path();
}

fs::path createOwnForBackups() {
  return created(folders::state() / "backups");
}

fs::path createReserveForBackups() {
  ::mkdir(nameOfReserve().c_str(), 0700);
  return reserveForBackups();
}

Backups::Own::Own(const fs::path& records)
    : folder(OwnedFolder::create(created(records), ownStart)), copies(folder.path() / recordName) {}

Backups::Backups(const fs::path& records) : records_(records) {}

Result Backups::record(const BackupCopy& copy) {
  if (!own_) own_.emplace(records_);
  describeIn(own_->copies, copy);
  Result saved = own_->copies.save();
  if (saved) return saved;
  // A copy without a record would never be found: all of them move to where there is room.
  const fs::path reserve = createReserveForBackups();
  if (reserve.empty() || own_->folder.path().parent_path() == reserve) return saved;
  Own moved(reserve);
  for (const BackupCopy& each : recordedIn(own_->copies)) describeIn(moved.copies, each);
  for (const std::string& file : own_->copies.names(uselessKey))
    moved.copies.set(uselessKey, file, 1);
  if (!moved.copies.save()) {
    moved.folder.remove();
    return saved;
  }
  own_->folder.remove();
  keepLocked(std::move(own_->folder));
  own_.emplace(std::move(moved));
  return {};
}

Result Backups::describe(const BackupCopy& copy) {
  const std::lock_guard lock(mutex_);
  return record(copy);
}

Outcome<fs::path> Backups::add(const fs::path& folder, std::string_view title) {
  std::error_code none;
  const bool isUsable = !folder.empty() && isAnswering(folder) && fs::is_directory(folder, none);
  const fs::path place = isUsable ? folder : createOwnForBackups();
  const std::string stem = stemOf(title);
  for (int n = 1;; ++n) {
    const std::string number = n == 1 ? "" : "_" + std::to_string(n);
    const fs::path file = place / (stem + number).append(ending);
    // Another program may look for a name at the same time: only one creates the file.
    const int made = ::open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (made < 0 && errno == EEXIST) continue;
    if (made < 0) {
      return Result::failure(filled(loadString(texts::fileCannotCreate),
                                    {place.string(), std::generic_category().message(errno)}),
                             errno);
    }
    ::close(made);
    const std::lock_guard lock(mutex_);
    const Result recorded = record({file, std::string(title)});
    if (recorded) return file;
    fs::remove(file, none);
    return recorded;
  }
}

void Backups::remove(const fs::path& file) {
  const std::lock_guard lock(mutex_);
  if (!own_ || !own_->copies.text(key, file.string())) return;
  if (!deleted(file)) {
    own_->copies.set(uselessKey, file.string(), 1);
    return (void)record(copyIn(own_->copies, file.string()));
  }
  for (const std::string_view each : {key, originKey, uselessKey})
    own_->copies.remove(each, file.string());
  (void)own_->copies.save();
}

void Backups::leaveForLater(const fs::path& file) {
  const std::lock_guard lock(mutex_);
  left_.insert(file);
}

int Backups::removeAll() {
  const std::lock_guard lock(mutex_);
  if (!own_) return 0;
  int removed = 0;
  bool isEmptied = left_.empty();
  for (const BackupCopy& copy : recordedIn(own_->copies)) {
    if (left_.contains(copy.file)) continue;
    if (const auto wasThere = deleted(copy.file)) {
      removed += *wasThere;
      continue;
    }
    own_->copies.set(uselessKey, copy.file.string(), 1);
    (void)record(copy);
    isEmptied = false;
  }
  // Whoever takes the record over finds the files that are still there.
  if (isEmptied) own_->folder.remove();
  own_.reset();
  left_.clear();
  return removed;
}

std::optional<BackupCopy> backupCopyAt(const fs::path& file, const fs::path& records) {
  std::error_code none;
  for (const fs::path& folder : {records, reserveForBackups()}) {
    for (const fs::directory_entry& run : fs::directory_iterator(folder, none)) {
      for (const BackupCopy& copy : recordedIn(Settings(run.path() / recordName)))
        if (isAnswering(copy.file) && fs::equivalent(copy.file, file, none)) return copy;
    }
  }
  return std::nullopt;
}

std::vector<BackupCopy> Backups::takeOver(const fs::path& origin) {
  const std::lock_guard lock(mutex_);
  std::vector<BackupCopy> found;
  std::vector<OwnedFolder> abandoned = OwnedFolder::takeAbandoned(records_, ownStart);
  if (const fs::path reserve = reserveForBackups(); !reserve.empty())
    std::ranges::move(OwnedFolder::takeAbandoned(reserve, ownStart), std::back_inserter(abandoned));
  std::set<std::string> useless;
  for (const OwnedFolder& left : abandoned)
    for (std::string& file : Settings(left.path() / recordName).names(uselessKey))
      useless.insert(std::move(file));
  for (OwnedFolder& left : abandoned) {
    Settings copies(left.path() / recordName);
    bool isEmptied = true;
    for (const BackupCopy& copy : recordedIn(copies)) {
      if ((!origin.empty() && copy.origin != origin) || !isAnswering(copy.file)) {
        isEmptied = false;
        continue;
      }
      // A record that had to move may have left one behind.
      if (std::ranges::count(found, copy.file, &BackupCopy::file) > 0) continue;
      if (useless.contains(copy.file.string())) {
        if (deleted(copy.file)) continue;
        if (!own_) own_.emplace(records_);
        own_->copies.set(uselessKey, copy.file.string(), 1);
      } else {
        removeLeftovers(copy.file.parent_path());
        // A program may have been killed before it wrote the first copy.
        if (std::error_code none; !isThere(copy.file)) {
          if (fs::is_empty(copy.file, none)) fs::remove(copy.file, none);
          continue;
        }
        found.push_back(copy);
      }
      // Without a record here the old one stays, so that the copy is not forgotten.
      if (record(copy)) {
        copies.remove(key, copy.file.string());
      } else {
        isEmptied = false;
      }
    }
    if (isEmptied) left.remove();
    // A second program would take over once more what can't be changed there.
    std::error_code none;
    if (isEmptied ? fs::exists(left.path(), none) : !copies.save()) keepLocked(std::move(left));
  }
  return found;
}

}  // namespace filters
