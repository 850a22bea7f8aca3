#include "module/frame/WAppDataSource.h"

#include "module/docview/WVGDoc.h"
#include "module/frame/WVGEventBroadcaster.h"

WAppDataSource::WAppDataSource() {
  addProperty(
      "ActiveTool", [this] { return activeTool_; },
      [this](const Value& name) { SetActiveTool(std::get<std::string>(name)); });
  addProperty("ToolboxEnable", [] { return int(GetActiveVGDoc() != nullptr); });
  addProperty("SlowIncreaseSpeed", [] { return 1; });
  addProperty("MedIncreaseSpeed", [] { return 2; });
  addProperty("FastIncreaseSpeed", [] { return 4; });
  for (const char* event : {"NewDocument", "CloseDocument"}) {
    events_.push_back(
        GetEventBroadcaster().Register(event, [this] { UpdateListeners("ToolboxEnable"); }));
  }
}

void WAppDataSource::SetActiveTool(const std::string& name) {
  if (std::exchange(activeTool_, name) == name) return;
  GetEventBroadcaster().BroadcastEvent(name);
  UpdateListeners("ActiveTool");
}
