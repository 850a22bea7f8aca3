// Libraries that add commands to the program: see com/plugins/INubixCmn_Component.h.
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/News.h"
#include "module/components/CComponentManager.h"
#include "module/frame/PropertyFields.h"
#include "module/macros/Automation.h"

namespace components {

namespace {

/// Components hear of some operations, by their numbers.
void tellOfChanges(const document::StepNews& step) {
  using enum IComponentChanges::Change;
  for (const auto& each : step.transactions) {
    const auto change = IComponentChanges::Change(each->operation());
    if (std::ranges::count(std::array{outline, fill, wholeOutline, closed, copied, dimensionText},
                           change) > 0)
      componentManager().tellOfChange(change);
  }
}

}  // namespace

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
  static Subscription steps;
  onMoment(Moment::started, [] {
    steps = news().stepDone.listen(
        [](WVGDoc&, const document::StepNews& step) { tellOfChanges(step); });
  });
  onMoment(Moment::ended, [] {
    steps = {};
    componentManager().UnloadAll();
    SetAppComponentManager(nullptr);
  });
}

}  // namespace components
