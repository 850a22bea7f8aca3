#include "module/macros/Guests.h"

#include "application/Status.h"
#include "com/PluginLibrary.h"
#include "module/app/Moments.h"
#include "module/macros/WVBAApp.h"

namespace {

bool isTelling = false;

}  // namespace

HRESULT macros::letWork(com::MacrosTurn::Cause cause, const std::function<HRESULT()>& call) {
  const bool hadMeter = StatusIsProgressShown();
  WVBAApp::Running running(cause);
  const HRESULT done = com::callPlugin(call);
  if (SUCCEEDED(done)) running.succeed();
  if (!hadMeter) StatusEndProgress();
  return done;
}

void macros::tellGuests(std::function<void()> tell) {
  if (isTelling) return;
  whenAtRest([tell = std::move(tell)] {
    isTelling = true;
    letWork(com::MacrosTurn::Cause::event, [&] { return tell(), S_OK; });
    isTelling = false;
  });
}
