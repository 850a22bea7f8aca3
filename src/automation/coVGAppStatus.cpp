#include "module/automation/coVGAppStatus.h"

#include "application/Status.h"
#include "module/automation/Bound.h"

ComPtr<coVGAppStatus> coVGAppStatus::instance() {
  static const ComPtr<coVGAppStatus> object = makeCom<coVGAppStatus>();
  return object;
}

void coVGAppStatus::needRunning() const {
  if (!isRunning_) com::fail(E_FAIL, "automation.no-progress");
}
/// It goes by itself once it is full, and comes again with the next step.
void coVGAppStatus::show() const {
  if (!StatusIsProgressShown()) StatusBeginProgress(canStop_);
  StatusSetProgress(std::max(percent_, 0), text_);
}

void coVGAppStatus::begin(const std::string& text, bool canStop) {
  if (StatusIsProgressShown()) StatusEndProgress();
  isRunning_ = true;
  canStop_ = canStop;
  percent_ = 0;
  text_ = text;
  show();
}
void coVGAppStatus::step(int percent) {
  needRunning();
  needWithin("Step", percent, -100, 100);
  percent_ = std::min(percent_ + percent, 100);
  show();
}
void coVGAppStatus::setText(const std::string& text) {
  needRunning();
  text_ = text;
  show();
}
void coVGAppStatus::setProgress(int percent) {
  needRunning();
  needWithin("Progress", percent, 0, 100);
  percent_ = percent;
  show();
}
void coVGAppStatus::end() {
  if (isRunning_ && StatusIsProgressShown()) StatusEndProgress();
  isRunning_ = false;
  percent_ = 0;
  text_.clear();
}
bool coVGAppStatus::isStopped() const {
  needRunning();
  StatusPumpKeyMessages();
  return canStop_ && StatusIsCancelRequested();
}

const com::Class& coVGAppStatus::type() {
  using S = coVGAppStatus;
  using com::method;
  static const com::Class type("AppStatus",
                               {
                                   method("BeginProgress", &S::begin, "Text=\"\", CanAbort=False"),
                                   method("StepProgress", &S::step, "Step=1"),
                                   method("SetProgressText", &S::setText, "Text"),
                                   method("EndProgress", &S::end),
                                   com::property("Progress", &S::progress, &S::setProgress),
                                   com::property("Aborted", &S::isStopped),
                               });
  return type;
}
