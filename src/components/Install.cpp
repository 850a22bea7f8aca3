// Libraries that add commands to the program: see module/app/INubixCmn_Component.h.
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/components/CComponentManager.h"
#include "module/frame/PropertyFields.h"
#include "module/macros/Automation.h"

namespace components {

void install() {
  // Before bars are made, on which their commands may stand.
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    CComponentManager& manager = componentManager();
    manager.UnloadAll();  // not each start comes to its proper end
    if (!macros::automation().application) return;
    SetAppComponentManager(&manager);
    manager.Load(*macros::automation().application());
    manager.RegisterWithFramework(frame);
  });
  // Whoever has installed one would wonder why nothing came of it.
  onMoment(Moment::ready, [] {
    const std::string troubles = componentManager().takeTroubles();
    if (!troubles.empty()) ShowWarningText(troubles);
  });
  onMoment(Moment::ended, [] {
    componentManager().UnloadAll();
    SetAppComponentManager(nullptr);
  });
}

}  // namespace components
