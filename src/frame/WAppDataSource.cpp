#include "module/frame/WAppDataSource.h"

#include "module/app/News.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/WVGEventBroadcaster.h"
#include "tools/base/StateMachine.h"

WAppDataSource::WAppDataSource() {
  addProperty(
      "ActiveTool", [this] { return activeTool_; },
      [this](const Value& name) { SetActiveTool(std::get<std::string>(name)); });
  addProperty("ToolboxEnable", [] { return int(GetActiveVGDoc() != nullptr); });
  addProperty("SlowIncreaseSpeed", [] { return 1; });
  addProperty("MedIncreaseSpeed", [] { return 2; });
  addProperty("FastIncreaseSpeed", [] { return 4; });
  events_.push_back(news().toolChanged.listen([this] { SynchroniseActiveTool(); }));
  for (const char* event : {"NewDocument", "CloseDocument"}) {
    events_.push_back(
        GetEventBroadcaster().Register(event, [this] { UpdateListeners("ToolboxEnable"); }));
  }
}

void WAppDataSource::SynchroniseActiveTool() {
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  if (machine) SetActiveTool(machine->GetBaseState()->GetToolGuid());
}

void WAppDataSource::SetActiveTool(const std::string& item) {
  if (std::exchange(activeTool_, item) == item) return;
  GetEventBroadcaster().BroadcastEvent(item);
  UpdateListeners("ActiveTool");
}
