/*
 * Polls the progress of work in another thread by a timer and passes it on to the status bar. The
 * end of the work comes back as a posted message, so ended_ runs in the thread that owns the
 * window.
 */
#include "module/docview/WorkMeter.h"

#include <utility>

#include "application/Status.h"
#include "windows/CWinApp.h"

namespace {

constexpr UINT finished = 0x5302;
constexpr int timer = 1;
constexpr int period = 200;

}  // namespace

WorkMeter::WorkMeter(std::function<void()> ended) : ended_(std::move(ended)) {
  Create(AfxGetMainWnd(), {}, 0, WS_CHILD);
}

void WorkMeter::start(Progress& progress, std::string text) {
  progress_ = &progress;
  text_ = std::move(text);
  SetTimer(timer, period);
}

void WorkMeter::stop() {
  progress_ = nullptr;
  KillTimer(timer);
  // A second stop, such as the destructor's, finds false and leaves a meter of someone else alone.
  if (std::exchange(ownsMeter_, false)) StatusEndProgress();
}

std::function<void()> WorkMeter::end() const {
  // Captures the window handle and not `this`, so the working thread touches no member.
  return [window = GetSafeHwnd()] { ::PostMessage(window, finished); };
}

const MessageMap& WorkMeter::GetMessageMap() const {
  static const auto map = MessageMapOf<WorkMeter>(CWnd::GetMessageMap())
                              .message(finished, [](WorkMeter& meter) { meter.ended_(); })
                              .message(WM_TIMER, &WorkMeter::OnTimer);
  return map;
}

void WorkMeter::OnTimer() {
  // While another meter is shown, the next tick tries again.
  if (!progress_ || (!ownsMeter_ && StatusIsProgressShown())) return;
  ownsMeter_ = true;
  StatusBeginProgress(false);
  // The disk or the printer takes its time after all is made.
  constexpr int nearlyDone = 95;
  // A fraction of 0.5 gives int(47.5) = 47, and 1.0 gives 95.
  StatusSetProgress(int(progress_->fraction() * nearlyDone), text_);
}
