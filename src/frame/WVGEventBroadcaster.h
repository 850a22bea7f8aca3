// The application's events by name, such as "NewDocument" and "ColourPaletteChange". Whoever causes
// many of one kind suspends it meanwhile, and listeners hear it once at the end.
#pragma once

#include "framework/ICmnUI_Broadcaster.h"

class WVGEventBroadcaster : public ICmnUI_Broadcaster {
 public:
  void BroadcastEvent(const std::string& event);
  /// Suspensions nest.
  void SuspendEvent(const std::string& event) { ++suspended_[event].count; }
  /// The last one tells what has happened meanwhile, if `fire` is set.
  void ResumeEvent(const std::string& event, bool fire = true);

 private:
  struct Suspension {
    int count = 0;
    bool isPending = false;
  };
  std::map<std::string, Suspension> suspended_;
};

WVGEventBroadcaster& GetEventBroadcaster();
