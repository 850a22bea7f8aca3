#include "filters/DocumentBackup.h"

#include "base/SignalStack.h"
#include "filters/NativeFile.h"

namespace filters {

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
  return isPending_ && !isRunning() && now - since_ >= interval;
}

void DocumentBackup::start(Drawing drawing, std::string title, std::filesystem::path folder,
                           std::filesystem::path origin) {
  // What changes from now on is not in this copy.
  isPending_ = false;
  writtenSince_ = since_;
  task_.emplace([&backups = backups_, file = file_, drawing = std::move(drawing),
                 title = std::move(title), folder = std::move(folder),
                 origin = std::move(origin)](Progress& progress) -> Answer {
    const SignalStack signalStack;
    const auto place = file.empty() ? backups.add(folder, title) : Outcome(file);
    if (!place) return {{}, place.result()};
    const Result saved = save(drawing, *place, progress);
    return {*place, saved ? backups.describe({*place, title, origin}) : saved};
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
