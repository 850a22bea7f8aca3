#include "module/docview/ProgressStack.h"

#include <algorithm>
#include <utility>

#include "application/CZozivorDoc.h"
#include "application/Status.h"

void ProgressStack::BeginProgress(bool isCancellable, int interval) {
  if (isSuppressed_ || CZozivorDoc::s_bVBAOptimization) return;
  ResetProgress();
  levels_.emplace_back();
  interval_ = std::chrono::seconds(interval);
  shown_ = std::chrono::steady_clock::now();
  ownsMeter_ = !StatusIsProgressShown();
  if (!ownsMeter_) return;
  StatusResetCancelRequest();
  StatusBeginProgress(isCancellable);
}

void ProgressStack::EndProgress() {
  if (!isSuppressed_) ResetProgress();
}

void ProgressStack::ResetProgress() {
  if (ownsMeter_) StatusEndProgress();
  *this = {};
}

bool ProgressStack::SetProgressSuppressed(bool isSuppressed) {
  return std::exchange(isSuppressed_, isSuppressed);
}

void ProgressStack::PushProgressLevel(int weight) {
  if (isRunning() && levels_.size() < mostLevels) levels_.push_back({.weight = weight});
}

void ProgressStack::PopProgressLevel() {
  if (!isRunning() || levels_.size() == 1) return;
  const int weight = levels_.back().weight;
  levels_.pop_back();
  levels_.back().position += weight;
  UpdateProgressDisplay();
}

void ProgressStack::SetProgressTotal(int total) {
  if (isRunning()) levels_.back().total = total;
}

bool ProgressStack::SetProgress(int position, std::string text) {
  if (!isRunning()) return false;
  levels_.back().position = position;
  levels_.back().text = std::move(text);
  return showWhenDue();
}

bool ProgressStack::StepProgress(int step) {
  if (!isRunning()) return false;
  Level& level = levels_.back();
  if (level.position < level.total) level.position += step;
  return showWhenDue();
}

int ProgressStack::ComputeProgress() const {
  if (levels_.empty()) return 0;
  double inner = 0;
  for (std::size_t i = levels_.size() - 1; i > 0; --i) {
    const Level& level = levels_[i];
    inner = level.total == 0 ? 0 : (level.position + inner) * level.weight / level.total;
  }
  return int(std::clamp(levels_.front().position + inner, 0.0, 100.0));
}

bool ProgressStack::UpdateProgressDisplay() {
  if (!isRunning()) return false;
  shown_ = std::chrono::steady_clock::now();
  if (ownsMeter_) StatusSetProgress(ComputeProgress(), levels_.back().text);
  return isCancelled();
}

bool ProgressStack::showWhenDue() {
  const bool isDue = std::chrono::steady_clock::now() >= shown_ + interval_;
  return isDue ? UpdateProgressDisplay() : isCancelled();
}

bool ProgressStack::isCancelled() {
  StatusPumpKeyMessages();
  isCancelled_ |= StatusIsCancelRequested();
  if (isCancelled_ && std::exchange(ownsMeter_, false)) StatusEndProgress();
  return isCancelled_;
}
