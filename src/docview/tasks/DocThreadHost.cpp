#include "module/docview/tasks/DocThreadHost.h"

#include "base/Strings.h"
#include "com/Turn.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/tools.h"

DocThreadHost::~DocThreadHost() {
  for (const auto& each : operations_) {
    const auto operation = each.lock();
    if (!operation || operation->isOver()) continue;
    operation->RequestInterrupt();
    (void)operation->take();
  }
}

std::shared_ptr<WDocThreadInfo> DocThreadHost::StartDocOperation(DocOperation operation) {
  if (operation.isExclusive && IsDocThreadHostBusy()) return nullptr;
  std::erase_if(operations_, [](const auto& each) { return each.expired(); });
  auto started = WDocThreadInfo::start(owner_.GetTitle(), std::move(operation));
  operations_.push_back(started);
  return started;
}

void DocThreadHost::WaitFor(std::string name, std::function<Result(Progress&)> work,
                            std::function<void(const Result&)> then) {
  // A macro goes on with what comes of it.
  if (!g_pVGApp->GetAppPrefs().GetMultiThreading() || com::MacrosTurn::now())
    return then(answerStoppable<Result>(name, work));
  const auto own = std::make_shared<std::weak_ptr<WDocThreadInfo>>();
  const auto task = StartDocOperation({.name = std::move(name),
                                       .work = std::move(work),
                                       .ended =
                                           [own, then, &key = owner_.key()] {
                                             whenAtRest([result = own->lock()->take(), then, &key] {
                                               if (key.document()) then(result);
                                             });
                                           },
                                       .isExclusive = true});
  if (!task) return then(Result::failure(texts::toolsBusy));
  *own = task;
  if (isDoneSoon([&task] { return task->isDone(); })) then(task->take());
}

WDocThreadInfo* DocThreadHost::FindExclusiveDocThreadInfo() const {
  for (const auto& each : operations_) {
    const auto operation = each.lock();
    if (operation && operation->IsExclusive() && !operation->isOver()) return operation.get();
  }
  return nullptr;
}
