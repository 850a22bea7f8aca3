#include "filters/DocumentBackup.h"

#include "filters/NativeFile.h"

namespace filters {

DocumentBackup::~DocumentBackup() {
  cancel();
  (void)finish({});
  if (!file_.empty()) backups_.remove(file_);
}

void DocumentBackup::changed(Time now) {
  if (isPending_) return;
  isPending_ = true;
  since_ = now;
}

void DocumentBackup::saved(Time now) {
  isPending_ = false;
  since_ = now;
}

bool DocumentBackup::isDue(Time now, std::chrono::minutes interval) const {
  return isPending_ && !isRunning() && now - since_ >= interval;
}

void DocumentBackup::start(Drawing drawing, std::string title, std::filesystem::path folder,
                           std::function<void()> finished) {
  // What changes from now on is not in this copy.
  isPending_ = false;
  writtenSince_ = since_;
  task_.emplace(
      [&backups = backups_, file = file_, drawing = std::move(drawing), title = std::move(title),
       folder = std::move(folder)](Progress& progress) -> Answer {
        if (!file.empty()) return {file, save(drawing, file, progress)};
        const auto added = backups.add(folder, title);
        if (!added) return {{}, added.result()};
        return {*added, save(drawing, *added, progress)};
      },
      std::move(finished));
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

}  // namespace filters
