// What the application tells bars and components by name: "ActiveTool", "ToolboxEnable", and the
// steps "SlowIncreaseSpeed", "MedIncreaseSpeed" and "FastIncreaseSpeed".
#pragma once

#include <vector>

#include "framework/WBaseDataSource.h"

class WAppDataSource : public WBaseDataSource {
 public:
  WAppDataSource();

  /// By the identifier of its item in bars. Another tool is also an event of the application, under
  /// that name.
  void SetActiveTool(const std::string& item);

  /// With the tool of the view that the user works in.
  void SynchroniseActiveTool();

 private:
  std::string activeTool_;
  std::vector<Subscription> events_;
};
