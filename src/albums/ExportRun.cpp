#include "module/albums/ExportRun.h"

#include <cerrno>

#include "application/Status.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/albums/CConfirmDialog.h"
#include "module/albums/CExportStatusDialog.h"
#include "module/albums/CListDialog.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/controls/Busy.h"
#include "module/docview/tasks/LastingTasks.h"
#include "names/dialogs/ExportStatus.h"
#include "names/texts/albums.h"

namespace albums {

namespace {

using State = ExportBatch::State;

class ExportRun : public std::enable_shared_from_this<ExportRun> {
 public:
  explicit ExportRun(std::shared_ptr<ExportBatch> batch) : batch_(std::move(batch)) {}

  void goOn() {
    task_ = LastingTask::start(
        loadString(texts::albumExportTitle),
        {.name = loadString(texts::albumExporting),
         .work =
             [batch = batch_](Progress& progress) {
               batch->goOn(progress);
               return progress.isCancelled() ? Result::cancelled() : Result();
             }},
        [run = shared_from_this()](const Result& result) { run->rest(!result); });
    if (isDoneSoon([this] { return task_->isDone(); })) return task_->finish();
    if (status_) return;
    status_ = std::make_unique<CExportStatusDialog>(batch_, [this] {
      // The work may have ended while he thought about it.
      isStopped_ = true;
      task_->RequestInterrupt();
    });
    status_->Create(dialogs::exportStatus, AfxGetMainWnd());
  }

  /// Those that are not over.
  static std::vector<std::shared_ptr<ExportRun>>& all() {
    static std::vector<std::shared_ptr<ExportRun>> runs;
    return runs;
  }

  /// At the next file, and without a word.
  void stopSilently() {
    isSilenced_ = true;
    status_.reset();
    if (task_) task_->RequestInterrupt();
  }

  /// The user wants to end the program: he waits for the rest, or stops it.
  void finishNow() {
    isFinishing_ = true;
    status_.reset();
    task_->wait();
    task_->finish();
    if (askWhatIsOpen()) return (void)finish();
    tellOfEnd();
  }

  Result finish() {
    do {
      runStoppable(loadString(texts::albumExporting), [this](Progress& progress) {
        batch_->goOn(progress);
        isStopped_ = progress.isCancelled();
      });
    } while (askWhatIsOpen());
    tellOfEnd();
    const std::size_t written = batch_->count(State::written) + batch_->count(State::left);
    return written == batch_->size() ? Result() : Result::failure(summary());
  }

 private:
  /// The work has ended, or can't go on without the user.
  void rest(bool isStopped) {
    isStopped_ = isStopped_ || isStopped;
    if (isSilenced_) return logInformation(summary());
    whenAtRest([run = shared_from_this()] {
      if (run->isSilenced_ || run->isFinishing_) return;
      if (run->askWhatIsOpen()) return run->goOn();
      std::erase(all(), run);
      run->status_.reset();
      run->tellOfEnd();
    });
  }

  bool isAlone() const { return batch_->size() == 1; }

  /// Whether there is more to do then.
  bool askWhatIsOpen() {
    for (ExportBatch::Item& item : batch_->items()) {
      if (isStopped_) return false;
      if (item.state == State::taken) askToReplace(item);
      if (item.state == State::failed && !item.isTold) tellOfFailure(item);
    }
    return !isStopped_ && batch_->count(State::waiting) > 0;
  }

  void askToReplace(ExportBatch::Item& item) {
    const unsigned buttons = isAlone() ? yes | no : yes | yesToAll | no | noToAll | stop;
    if (onTaken_ != yesToAll && onTaken_ != noToAll) {
      onTaken_ = CConfirmDialog::Ask(buttons, yes, loadString(texts::albumTakenTitle),
                                     filled(loadString(texts::albumTaken), {item.output.string()}));
    }
    if (onTaken_ == yesToAll) batch_->replaceAll();
    if (onTaken_ == noToAll) batch_->leaveAll();
    item.mayReplace = onTaken_ == yes || onTaken_ == yesToAll;
    item.state = item.mayReplace || onTaken_ == stop ? State::waiting : State::left;
    isStopped_ = onTaken_ == stop;
  }

  void tellOfFailure(ExportBatch::Item& item) {
    item.isTold = true;
    const std::string text = filled(loadString(texts::albumFailed),
                                    {item.file.path.filename().string(), item.result.reason()});
    if (isAlone()) return ShowWarningText(text);
    if (isSilent_) return;
    const Answer answer =
        CConfirmDialog::Ask(ok | ignoreAll | stop, ok, loadString(texts::albumExportTitle), text);
    isSilent_ = answer == ignoreAll;
    if (isSilent_) batch_->tellNoFailures();
    isStopped_ = answer == stop;
  }

  std::string summary() const {
    return filled(loadString(texts::albumSummary),
                  {std::to_string(batch_->count(State::written)), std::to_string(batch_->size())});
  }

  void tellOfEnd() {
    StatusSetMessageText(summary());
    if (isAlone()) {
      if (const std::string& missing = batch_->items().front().missing; !missing.empty())
        ShowWarningText(missing);
      return;
    }
    std::vector<Problem> problems;
    for (const ExportBatch::Item& item : batch_->items()) {
      const std::string file = item.file.place.string();
      if (item.state == State::failed) problems.push_back({file, item.result.reason()});
      if (item.state == State::written && item.pages > 1) {
        problems.push_back(
            {file, filled(loadString(texts::albumFirstPage), {std::to_string(item.pages)})});
      }
      if (item.state == State::written && !item.missing.empty())
        problems.push_back({file, item.missing});
      if (item.state == State::waiting || item.state == State::taken)
        problems.push_back({file, loadString(texts::albumNotReached)});
    }
    if (problems.empty()) return;
    CListDialog(std::move(problems), summary(), loadString(texts::albumListTitle)).DoModal();
  }

  std::shared_ptr<ExportBatch> batch_;
  std::shared_ptr<LastingTask> task_;
  std::unique_ptr<CExportStatusDialog> status_;
  Answer onTaken_ = yes;
  bool isSilent_ = false;
  bool isStopped_ = false;
  bool isSilenced_ = false;
  bool isFinishing_ = false;
};

}  // namespace

void startExport(std::shared_ptr<ExportBatch> batch) {
  const auto run = std::make_shared<ExportRun>(std::move(batch));
  ExportRun::all().push_back(run);
  run->goOn();
}

void finishExports() {
  for (const auto& run : std::exchange(ExportRun::all(), {})) run->finishNow();
}

void stopExports() {
  for (const auto& run : std::exchange(ExportRun::all(), {})) run->stopSilently();
}

Result runExport(std::shared_ptr<ExportBatch> batch) {
  return std::make_shared<ExportRun>(std::move(batch))->finish();
}

}  // namespace albums
