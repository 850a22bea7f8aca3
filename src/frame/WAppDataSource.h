// What the application tells bars and components by name: "ActiveTool", "ToolboxEnable", and the
// steps "SlowIncreaseSpeed", "MedIncreaseSpeed" and "FastIncreaseSpeed".
#pragma once

#include <vector>

#include "framework/WBaseDataSource.h"

class WAppDataSource : public WBaseDataSource {
 public:
  WAppDataSource();

  /// Another tool is also an event of the application, under its name.
  void SetActiveTool(const std::string& name);

 private:
  std::string activeTool_;
  std::vector<Subscription> events_;
};
