#include "module/docview/files/OpeningBeside.h"

#include <algorithm>
#include <list>

#include "base/SignalStack.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WorkMeter.h"
#include "module/docview/files/Templates.h"
#include "names/texts/saving.h"

namespace fs = std::filesystem;

namespace {

/// Opens the window of a file that is still waited for.
void showRead(const std::string& path);

class Reading {
 public:
  Reading(std::string path, const OpenChoice& choice)
      : path_(std::move(path)),
        meter_([this] {
          if (!isOver_) whenAtRest([path = path_] { showRead(path); });
        }),
        task_(
            [path = path_, choice](Progress& progress) {
              const SignalStack signalStack;
              return ReadDocumentFile(path, choice, progress);
            },
            meter_.end()) {}

  const std::string& path() const { return path_; }
  bool isOver() const { return isOver_; }

  bool isDoneSoon() {
    if (::isDoneSoon([this] { return task_.isDone(); })) return true;
    meter_.start(task_.progress(),
                 filled(loadString(texts::openingDrawing), {fs::path(path_).filename().string()}));
    return false;
  }
  bool finish() {
    if (std::exchange(isOver_, true)) return true;
    meter_.stop();
    std::optional<filters::Drawing> drawing = takeOrTell(path_, task_.take());
    if (!drawing) return false;
    // A macro may have opened it meanwhile.
    if (const WVGDoc* const open = FindDocumentByPathName(path_)) return bringToFront(*open), true;
    return ShowOpenedFile(path_, *std::move(drawing)) != nullptr;
  }

 private:
  std::string path_;
  WorkMeter meter_;
  Task<Outcome<filters::Drawing>> task_;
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
         !FindDocumentByPathName(path) && !(choice.asTemplate && templates::isTemplate(path));
}

}  // namespace

bool OpenBesideWork(const std::string& path, const OpenChoice& choice) {
  const std::string whole = fs::absolute(path).lexically_normal().string();
  if (!canWait(whole, choice)) return OpenFileByType(whole, choice) != nullptr;
  underWay().remove_if([](const Reading& each) { return each.isOver(); });
  if (std::ranges::count(underWay(), whole, &Reading::path) > 0) return true;
  Reading& reading = underWay().emplace_back(whole, choice);
  if (!reading.isDoneSoon()) return true;
  leaveActiveDrawing();
  return reading.finish();
}

void StopOpening() {
  underWay().clear();
}
