#include "module/docview/tasks/DocThreadHost.h"

#include "module/docview/WVGDoc.h"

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

WDocThreadInfo* DocThreadHost::FindExclusiveDocThreadInfo() const {
  for (const auto& each : operations_) {
    const auto operation = each.lock();
    if (operation && operation->IsExclusive() && !operation->isOver()) return operation.get();
  }
  return nullptr;
}
