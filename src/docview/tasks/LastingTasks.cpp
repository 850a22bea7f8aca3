#include "module/docview/tasks/LastingTasks.h"

#include <algorithm>
#include <map>

#include "module/app/Moments.h"

namespace {

std::vector<std::shared_ptr<LastingTask>>& underWay() {
  static std::vector<std::shared_ptr<LastingTask>> all;
  return all;
}

/// By the places that they write to.
std::map<std::filesystem::path, std::weak_ptr<LastingTask>>& writers() {
  static std::map<std::filesystem::path, std::weak_ptr<LastingTask>> all;
  return all;
}

}  // namespace

std::shared_ptr<LastingTask> LastingTask::start(std::string owner, DocOperation operation,
                                                std::function<void(const Result&)> ended,
                                                const std::filesystem::path& place) {
  if (const auto writer = at(place)) {
    writer->RequestInterrupt();
    writer->finish();
  }
  std::shared_ptr<LastingTask> task(
      new LastingTask(std::move(owner), std::move(operation), std::move(ended)));
  underWay().push_back(task);
  if (!place.empty()) writers()[place] = task;
  return task;
}

std::shared_ptr<LastingTask> LastingTask::at(const std::filesystem::path& place) {
  std::erase_if(writers(), [](const auto& each) { return each.second.expired(); });
  const auto found = writers().find(place);
  return found == writers().end() ? nullptr : found->second.lock();
}

LastingTask::LastingTask(std::string owner, DocOperation operation,
                         std::function<void(const Result&)> ended)
    : ended_(std::move(ended)) {
  operation.ended = [this] {
    whenAtRest([task = weak_from_this()] {
      if (const auto living = task.lock()) living->finish();
    });
  };
  task_ = WDocThreadInfo::start(std::move(owner), std::move(operation));
}

void LastingTask::finish() {
  if (!ended_) return;
  const auto ended = std::exchange(ended_, nullptr);
  // What hears of the end may start the next one.
  const auto own = std::ranges::find(underWay(), this, &std::shared_ptr<LastingTask>::get);
  const std::shared_ptr<LastingTask> living = own == underWay().end() ? nullptr : *own;
  if (living) underWay().erase(own);
  ended(task_->take());
}

void WaitForLastingTasks() {
  tellMoment(Moment::finishing);
  while (!underWay().empty()) {
    const std::shared_ptr<LastingTask> first = underWay().front();
    first->wait();
    first->finish();
  }
}

void FinishLastingTasks() {
  while (!underWay().empty()) {
    const std::shared_ptr<LastingTask> first = underWay().front();
    first->finish();
  }
}
