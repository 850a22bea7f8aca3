#include "filters/DocumentBackup.h"

#include <cerrno>
#include <new>
#include <system_error>

#include "base/Answering.h"
#include "base/SignalStack.h"
#include "filters/BackupRecords.h"
#include "filters/NativeFile.h"

namespace filters {
namespace {

Result noAnswer() {
  return Result::failure(std::generic_category().message(ETIMEDOUT), ETIMEDOUT);
}

/// Also memory that runs out is told, and the next copy can begin.
Result written(const Drawing& drawing, const std::filesystem::path& place, Progress& progress) {
  try {
    return save(Outgoing(drawing).kept(), place, progress);
  } catch (const std::bad_alloc&) {
    return Result::failure(std::generic_category().message(ENOMEM), ENOMEM);
  } catch (const std::system_error& error) {
    return Result::failure(error.code().message(), error.code().value());
  }
}

}  // namespace

DocumentBackup::~DocumentBackup() {
  remove();
}

void DocumentBackup::remove() {
  cancel();
  (void)finish({});
  if (!file_.empty()) backups_.remove(std::exchange(file_, {}));
}

void DocumentBackup::changed(Time now) {
  if (isPending_) return;
  isPending_ = true;
  since_ = now;
}

void DocumentBackup::saved(Time now) {
  remove();
  isPending_ = false;
  since_ = now;
}

void DocumentBackup::savedWithoutLastChanges() {
  if (file_.empty() && !isRunning()) return;
  isPending_ = true;
  since_ = {};
}

bool DocumentBackup::isDue(Time now, std::chrono::minutes interval) const {
  // The clock may have been set back.
  return isPending_ && !isRunning() && std::chrono::abs(now - since_) >= interval;
}

void DocumentBackup::start(Drawing drawing, std::string title, std::filesystem::path folder,
                           std::filesystem::path origin) {
  // What changes from now on is not in this copy.
  isPending_ = false;
  writtenSince_ = since_;
  task_.emplace([&backups = backups_, former = file_, hasFailed = hasFailed_,
                 drawing = std::move(drawing), title = std::move(title), folder = std::move(folder),
                 origin = std::move(origin)](Progress& progress) -> Answer {
    const SignalStack signalStack;
    const auto copyTo = [&](const Outcome<std::filesystem::path>& place,
                            const std::filesystem::path& before) -> Answer {
      if (!place) return {before, place.result()};
      Result saved = written(drawing, *place, progress);
      if (saved) saved = backups.describe({*place, title, origin});
      if (before.empty() || before == *place) return {*place, saved};
      // The one before stays until there is a newer one.
      backups.remove(saved ? before : *place);
      return {saved ? *place : before, saved};
    };
    // Where one has failed the next one fails too; the user may have chosen another folder since.
    const bool isNew = former.empty() || hasFailed;
    const Answer usual = copyTo(isNew                 ? backups.add(folder, title)
                                : isAnswering(former) ? Outcome(former)
                                                      : noAnswer(),
                                former);
    if (usual.result) return usual;
    // Another disk may have room, such as that on which the drawing lies.
    const std::filesystem::path others[] = {folder, origin.parent_path(), createOwnForBackups(),
                                            createReserveForBackups()};
    for (const std::filesystem::path& other : others) {
      if (progress.isCancelled()) break;
      std::error_code none;
      if (!isAnswering(other) || !std::filesystem::is_directory(other, none)) continue;
      if (Answer elsewhere = copyTo(backups.add(other, title), usual.file); elsewhere.result)
        return elsewhere;
    }
    return usual;
  });
}

void DocumentBackup::cancel() {
  if (task_) task_->progress().cancel();
}

Result DocumentBackup::finish(Time now) {
  if (!task_) return {};
  Answer answer = task_->take();
  task_.reset();
  file_ = std::move(answer.file);
  hasFailed_ = !answer.result;
  if (!answer.result) {
    isPending_ = true;
    since_ = writtenSince_;
  } else if (!isPending_) {
    since_ = now;
  }
  return answer.result;
}

void DocumentBackup::finishOrAbandon(std::chrono::milliseconds patience) {
  const auto end = std::chrono::steady_clock::now() + patience;
  while (isRunning() && !isWritten() && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  if (!isRunning() || isWritten()) return (void)finish({});
  // Its end would wait for the thread, which stands still.
  (void)std::make_unique<Task<Answer>>(std::move(*task_)).release();
  task_.reset();
  file_.clear();
}

}  // namespace filters
