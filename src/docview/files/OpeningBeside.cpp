#include "module/docview/files/OpeningBeside.h"

#include <algorithm>
#include <list>

#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Templates.h"
#include "module/docview/tasks/WDocThreadInfo.h"
#include "names/texts/saving.h"
#include "names/texts/tasks.h"

namespace fs = std::filesystem;

namespace {

/// Opens the window of a file that is still waited for.
void showRead(const std::string& path);

/// Otherwise the user is told.
bool isThere(const std::string& path) {
  if (isAnswering(path)) return true;
  ShowWarningText(filled(loadString(texts::openFailed), {path, loadString(texts::tasksNoAnswer)}));
  return false;
}

class Reading {
 public:
  Reading(std::string path, const OpenChoice& choice)
      : path_(std::move(path)),
        file_{.path = path_, .codePage = choice.codePage, .format = choice.filter},
        task_(WDocThreadInfo::start(
            nameOf(path_),
            {.name = filled(loadString(texts::openingDrawing), {nameOf(path_)}),
             .work =
                 [path = path_, choice, read = read_](Progress& progress) {
                   return read->emplace(ReadDocumentFile(path, choice, progress)).result();
                 },
             .ended = [path = path_] { whenAtRest([path] { showRead(path); }); },
             .canBeLeft = true})) {}
  ~Reading() {
    if (isOver_) return;
    task_->RequestInterrupt();
    (void)task_->take();
  }
  Reading(const Reading&) = delete;
  Reading& operator=(const Reading&) = delete;

  const std::string& path() const { return path_; }
  bool isOver() const { return isOver_; }

  bool isDoneSoon() {
    return ::isDoneSoon([this] { return task_->isDone(); });
  }
  bool finish() {
    if (std::exchange(isOver_, true)) return true;
    const Result ended = task_->take();
    // A drawing also asks where it lies.
    if (!isThere(path_)) return false;
    // Nothing stays behind: the drawing would be kept until the next one is opened.
    if (!takeOrRescue(file_, *read_ ? std::move(**read_) : Outcome<filters::Drawing>(ended)))
      return false;
    // A macro may have opened it meanwhile.
    if (const WVGDoc* const open = FindDocumentByPathName(path_)) return bringToFront(*open), true;
    return ShowOpenedFile(std::move(file_)) != nullptr;
  }

 private:
  using Read = std::optional<Outcome<filters::Drawing>>;

  static std::string nameOf(const fs::path& path) { return path.filename().string(); }

  std::string path_;
  OpenedFile file_;
  /// Written by the thread that reads.
  std::shared_ptr<Read> read_ = std::make_shared<Read>();
  std::shared_ptr<WDocThreadInfo> task_;
  bool isOver_ = false;
};

std::list<Reading>& underWay() {
  static std::list<Reading> all;
  return all;
}

void showRead(const std::string& path) {
  const auto found = std::ranges::find(underWay(), path, &Reading::path);
  if (found != underWay().end()) (void)found->finish();
}

/// A file that is open, a template and an empty file take no time, or have more to be asked.
bool canWait(const std::string& path, const OpenChoice& choice) {
  std::error_code unknown;
  return !g_pVGApp->documents().empty() && g_pVGApp->GetAppPrefs().GetMultiThreading() &&
         fs::is_regular_file(path, unknown) && fs::file_size(path, unknown) > 0 &&
         !FindDocumentByPathName(path) && !isForeignFile(path) &&
         !(choice.asTemplate && templates::isTemplate(path));
}

}  // namespace

bool OpenBesideWork(const std::string& path, const OpenChoice& choice) {
  const std::string whole = fs::absolute(path).lexically_normal().string();
  if (!isThere(whole)) return false;
  if (!canWait(whole, choice)) return OpenFileByType(whole, choice) != nullptr;
  underWay().remove_if([](const Reading& each) { return each.isOver(); });
  if (std::ranges::count(underWay(), whole, &Reading::path) > 0) return true;
  Reading& reading = underWay().emplace_back(whole, choice);
  return !reading.isDoneSoon() || reading.finish();
}

void StopOpening() {
  underWay().clear();
}
