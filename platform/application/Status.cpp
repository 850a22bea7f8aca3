#include "application/Status.h"

#include <algorithm>
#include <chrono>
#include <map>

#include "windows/MessageLoop.h"

namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::seconds lifeOfMessage(6);
constexpr int finished = 100;

std::map<StatusPane, std::string> panes;
std::shared_ptr<const fills::Fill> heldFill;
std::shared_ptr<const fills::Outline> heldOutline;
std::string message;
Clock::time_point messageEnd;
std::optional<StatusMeter> meter;
bool isCancelRequested = false;

}  // namespace

void StatusSetCategoryText(std::string text, StatusPane pane) {
  panes[pane] = std::move(text);
}

const std::string& StatusGetCategoryText(StatusPane pane) {
  return panes[pane];
}

void StatusClearSelectionInfo() {
  panes[StatusPane::information].clear();
  panes[StatusPane::details].clear();
}

void StatusClearPointerInfo() {
  panes[StatusPane::position].clear();
  panes[StatusPane::cursorTarget].clear();
}

void StatusClearAll() {
  for (auto& [pane, text] : panes) text.clear();
  heldFill = {};
  heldOutline = {};
}

void StatusSetHeldFill(std::shared_ptr<const fills::Fill> fill) {
  heldFill = std::move(fill);
}

const std::shared_ptr<const fills::Fill>& StatusGetHeldFill() {
  return heldFill;
}

void StatusSetHeldOutline(std::shared_ptr<const fills::Outline> outline) {
  heldOutline = std::move(outline);
}

const std::shared_ptr<const fills::Outline>& StatusGetHeldOutline() {
  return heldOutline;
}

void StatusSetMessageText(std::string text) {
  message = std::move(text);
  messageEnd = Clock::now() + lifeOfMessage;
  StatusNews().tell();
}

std::string StatusGetMessageText() {
  return Clock::now() < messageEnd ? message : std::string();
}

void StatusClearMessageText() {
  message.clear();
}

void StatusBeginProgress(bool isCancellable) {
  if (meter) return;
  meter = StatusMeter{.text = {}, .isCancellable = isCancellable};
  StatusNews().tell();
}

void StatusSetProgress(int percent, std::string text) {
  if (percent == -1 || percent == finished) return StatusEndProgress();
  StatusBeginProgress(true);
  percent = std::clamp(percent, 0, finished);
  if (percent == meter->percent && text == meter->text) return;
  meter->percent = percent;
  meter->text = std::move(text);
  StatusNews().tell();
}

void StatusEndProgress() {
  if (std::exchange(meter, std::nullopt)) StatusNews().tell();
}

bool StatusIsProgressShown() {
  return meter.has_value();
}

void StatusPumpKeyMessages() {
  if (!meter) return;
  const bool isCancellable = meter->isCancellable;
  if (messageLoop::dropInput() && isCancellable) isCancelRequested = true;
}

void StatusResetCancelRequest() {
  isCancelRequested = false;
}

bool StatusIsCancelRequested() {
  return isCancelRequested;
}

bool StatusRequestCancel() {
  return meter && meter->isCancellable && !std::exchange(isCancelRequested, true);
}

StatusProgress::StatusProgress(std::string text, bool isCancellable)
    : text_(std::move(text)), ownsMeter_(!meter) {
  if (!ownsMeter_) return;
  StatusResetCancelRequest();
  StatusBeginProgress(isCancellable);
  StatusSetProgress(0, text_);
}

StatusProgress::~StatusProgress() {
  if (ownsMeter_) StatusEndProgress();
}

bool StatusProgress::reach(double done, double total) {
  if (ownsMeter_ && total > 0) {
    StatusSetProgress(int(std::clamp(finished * done / total, 0.0, finished - 1.0)), text_);
  }
  StatusPumpKeyMessages();
  return !StatusIsCancelRequested();
}

const std::optional<StatusMeter>& StatusGetProgress() {
  return meter;
}

void StatusReset() {
  StatusClearAll();
  StatusClearMessageText();
  meter.reset();
  isCancelRequested = false;
}

Event<>& StatusNews() {
  static Event<> news;
  return news;
}
