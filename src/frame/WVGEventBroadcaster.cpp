#include "module/frame/WVGEventBroadcaster.h"

void WVGEventBroadcaster::BroadcastEvent(const std::string& event) {
  const auto found = suspended_.find(event);
  if (found == suspended_.end()) return UpdateListeners(event);
  found->second.isPending = true;
}

void WVGEventBroadcaster::ResumeEvent(const std::string& event, bool fire) {
  const auto found = suspended_.find(event);
  if (found == suspended_.end() || --found->second.count > 0) return;
  const bool isPending = found->second.isPending;
  suspended_.erase(found);
  if (isPending && fire) UpdateListeners(event);
}

WVGEventBroadcaster& GetEventBroadcaster() {
  static WVGEventBroadcaster broadcaster;
  return broadcaster;
}
