// The application's events by name, such as "NewDocument" and "ColourPaletteChange". Whoever causes
// many of one kind suspends it meanwhile, and listeners hear it once at the end. They follow from
// the news (app/News.h); only what is no news is broadcast by hand.
#pragma once

#include "document/CTransactionMgr.h"
#include "framework/ICmnUI_Broadcaster.h"

class WVGEventBroadcaster : public ICmnUI_Broadcaster {
 public:
  WVGEventBroadcaster();

  void BroadcastEvent(const std::string& event);
  /// Suspensions nest.
  void SuspendEvent(const std::string& event) { ++suspended_[event].count; }
  /// The last one tells what has happened meanwhile, if `fire` is set.
  void ResumeEvent(const std::string& event, bool fire = true);

 private:
  void BroadcastChangesOf(const document::StepNews& step);

  struct Suspension {
    int count = 0;
    bool isPending = false;
  };
  std::map<std::string, Suspension> suspended_;
  std::vector<Subscription> heard_;
};

WVGEventBroadcaster& GetEventBroadcaster();
