#include "module/docview/tasks/WDocThreadInfo.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <new>
#include <system_error>

#include "application/Status.h"
#include "base/SignalStack.h"
#include "base/Strings.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/start.h"
#include "names/texts/tasks.h"
#include "windows/CWinApp.h"

namespace {

struct Priority {
  /// Of its time, in hundredths.
  int share;
  TextId name;
};
constexpr std::array priorities{Priority{15, texts::taskIdle}, Priority{40, texts::taskLowest},
                                Priority{70, texts::taskLow}, Priority{100, texts::taskNormal}};

const Priority* priorityOf(const Progress& progress) {
  return std::ranges::find(priorities, progress.share(), &Priority::share);
}

std::uint64_t lastNumber = 0;

/// The last one first. All are owned by those who have started them, or by their end, which may
/// come when the program has ended.
std::vector<std::shared_ptr<WDocThreadInfo>>& threadTasks() {
  static auto& all = *new std::vector<std::shared_ptr<WDocThreadInfo>>;
  return all;
}

}  // namespace

/// Hears of the end, and meanwhile shows in the status bar how far the work is.
class WDocThreadInfo::Meter : public CWnd {
 public:
  explicit Meter(WDocThreadInfo& task) : task_(task) {
    Create(AfxGetMainWnd(), {}, 0, WS_CHILD);
    SetTimer(1, period);
  }
  ~Meter() override { stop(); }

  void stop() {
    KillTimer(1);
    stopShowing();
  }

  std::function<void()> teller() const {
    return [window = GetSafeHwnd()] { ::PostMessage(window, taskEnded); };
  }

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<Meter>(CWnd::GetMessageMap())
                                .message(taskEnded, [](Meter& meter) { meter.task_.onEnd(); })
                                .message(WM_TIMER, &Meter::show);
    return map;
  }

 private:
  static constexpr UINT taskEnded = 0x5302;
  static constexpr int period = 200;

  void show() {
    // One at a time.
    if (!isShown_ && StatusIsProgressShown()) return;
    // Escape stops what the user waits for, not what another drawing does.
    const WVGDoc* const active = GetActiveVGDoc();
    const bool canStop = task_.IsExclusive() && active && active->IsExclusiveOperationRunning();
    if (isShown_ && canStop != canStop_) stopShowing();
    canStop_ = canStop;
    if (!std::exchange(isShown_, true)) StatusBeginProgress(canStop_);
    // The disk or the printer takes its time after all is made.
    constexpr int nearlyDone = 95;
    StatusSetProgress(task_.GetProgressStep() * nearlyDone / 100, task_.GetName());
  }

  void stopShowing() {
    if (std::exchange(isShown_, false)) StatusEndProgress();
  }

  WDocThreadInfo& task_;
  bool isShown_ = false;
  bool canStop_ = false;
};

std::shared_ptr<WDocThreadInfo> WDocThreadInfo::start(std::string owner, DocOperation operation) {
  std::shared_ptr<WDocThreadInfo> task(new WDocThreadInfo(std::move(owner), std::move(operation)));
  threadTasks().insert(threadTasks().begin(), task);
  return task;
}

WDocThreadInfo::WDocThreadInfo(std::string owner, DocOperation operation)
    : number_(++lastNumber),
      owner_(std::move(owner)),
      operation_(std::move(operation)),
      meter_(std::make_unique<Meter>(*this)),
      task_(
          [work = std::move(operation_.work)](Progress& progress) -> Result {
            const SignalStack signalStack;
            // Who waits for the end hears of this one too.
            try {
              return work(progress);
            } catch (const std::bad_alloc&) {
              return Result::failure(texts::startOutOfMemory, ENOMEM);
            } catch (const std::system_error& error) {
              // No thread is to be had.
              return Result::failure(error.code().message(), error.code().value());
            }
          },
          meter_->teller()),
      progress_(&task_.progress()) {}

WDocThreadInfo::~WDocThreadInfo() = default;

std::vector<std::shared_ptr<WDocThreadInfo>> WDocThreadInfo::all() {
  return threadTasks();
}

int WDocThreadInfo::GetProgressStep() const {
  return int(progress().fraction() * 100);
}

void WDocThreadInfo::RequestInterrupt() {
  progress().cancel();
}

void WDocThreadInfo::Suspend() {
  progress().pause(true);
}

void WDocThreadInfo::Resume() {
  progress().pause(false);
}

void WDocThreadInfo::RaisePriority() {
  if (CanRaisePriority()) progress().setShare((priorityOf(progress()) + 1)->share);
}

void WDocThreadInfo::LowerPriority() {
  if (CanLowerPriority()) progress().setShare((priorityOf(progress()) - 1)->share);
}

bool WDocThreadInfo::CanRaisePriority() const {
  return priorityOf(progress()) != &priorities.back();
}

bool WDocThreadInfo::CanLowerPriority() const {
  return priorityOf(progress()) != &priorities.front();
}

TextId WDocThreadInfo::GetPriorityTextId() const {
  return priorityOf(progress())->name;
}

void WDocThreadInfo::wait() {
  Resume();
  waitStoppable(GetName(), progress(), [this] { return isDone() || isStuck(); });
}

bool WDocThreadInfo::isStuck() {
  using namespace std::chrono;
  if (!operation_.canBeLeft || !progress().isCancelled()) return false;
  if (!stopped_) stopped_ = steady_clock::now();
  return steady_clock::now() - *stopped_ > 2s;
}

Result WDocThreadInfo::take() {
  const auto living = shared_from_this();
  Resume();
  leave();
  while (operation_.canBeLeft && !isDone()) {
    if (!isStuck()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      continue;
    }
    // Its end would be waited for.
    static auto& leftAlone = *new std::vector<std::shared_ptr<WDocThreadInfo>>;
    leftAlone.push_back(living);
    return Result::failure(texts::tasksNoAnswer, ETIMEDOUT);
  }
  return task_.take();
}

void WDocThreadInfo::onEnd() {
  if (isOver_) return;
  leave();
  if (operation_.ended) operation_.ended();
}

void WDocThreadInfo::leave() {
  if (std::exchange(isOver_, true)) return;
  meter_->stop();
  const auto own = std::ranges::find(threadTasks(), this, &std::shared_ptr<WDocThreadInfo>::get);
  if (own == threadTasks().end()) return;
  // Its meter may be telling of the end just now: it lives until the next one ends.
  static std::shared_ptr<WDocThreadInfo> last;
  last = std::move(*own);
  threadTasks().erase(own);
}
