// Libraries that add commands to the program: see com/plugins/INubixCmn_Component.h.
#include "document/Answer.h"
#include "framework/ItemIds.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/app/News.h"
#include "module/app/Occasions.h"
#include "module/components/CComponentManager.h"
#include "module/components/CommandNumbers.h"
#include "module/components/ComponentPages.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/macros/Automation.h"
#include "module/macros/Guests.h"
#include "names/commands.h"

namespace components {

namespace {

/// Components hear of some operations, by their numbers. What they do then belongs to these.
void tellOfChanges(WVGDoc& document, const document::StepNews& step) {
  using enum IComponentChanges::Change;
  // Each telling is a turn of its own, and a macro may have made thousands of steps.
  if (componentManager().GetComponents().empty()) return;
  for (const auto& each : step.transactions) {
    const auto change = IComponentChanges::Change(each->operation());
    if (std::ranges::count(std::array{outline, fill, wholeOutline, closed, copied, dimensionText},
                           change) == 0)
      continue;
    macros::tellGuests([change, &key = document.key()] {
      std::optional<document::Answer> answer;
      if (key.document()) answer.emplace(*key.document());
      componentManager().tellOfChange(change);
    });
  }
}

/// What components keep for a drawing comes and goes with it.
bool tellOfDrawing(const Announcement& told) {
  using Told = void (IComponentObjects::*)(IDispatch&);
  const Told tell = told.occasion == Occasion::opened || told.occasion == Occasion::created
                        ? Told(&IComponentObjects::OnDrawingOpened)
                    : told.occasion == Occasion::closing ? &IComponentObjects::OnDrawingCloses
                                                         : nullptr;
  if (!tell) return true;
  for (INubixCmn_Component* const each : componentManager().GetComponents()) {
    auto* const owner = interfaceOf<IComponentObjects>(*each);
    if (!owner) continue;
    macros::letWork(com::MacrosTurn::Cause::event, [&] {
      return (owner->*tell)(*macros::automation().documentOf(*told.document)), S_OK;
    });
  }
  return true;
}

}  // namespace

void install() {
  framework::registerNamedCommands(
      {.first = cmd::firstComponentCommand,
       .last = cmd::lastComponentCommand,
       .nameOf = [](UINT command) { return CommandNumbers().nameOf(command); },
       .commandCalled =
           [](std::string_view name) { return CommandNumbers().commandCalled(name); }});
  // Before bars are made, on which their commands may stand.
  addFields([](WCmnUI_FrameWrkMgr& frame) {
    CComponentManager& manager = componentManager();
    manager.UnloadAll();  // not each start comes to its proper end
    if (!macros::automation().application) return;
    SetAppComponentManager(&manager);
    manager.Load(*macros::automation().application(), frame);
  });
  // Whoever has installed one would wonder why nothing came of it.
  onMoment(Moment::ready, [] {
    const std::string troubles = componentManager().takeTroubles();
    if (!troubles.empty()) ShowWarningText(troubles);
  });
  onOccasion(&tellOfDrawing);
  static Subscription steps;
  onMoment(Moment::started, [] { steps = news().stepDone.listen(&tellOfChanges); });
  onMoment(Moment::ended, [] {
    steps = {};
    // Some also change on the property bar.
    std::ranges::for_each(componentManager().GetComponents(),
                          [](INubixCmn_Component* each) { keepOptions(*each); });
    componentManager().UnloadAll();
    SetAppComponentManager(nullptr);
  });
}

}  // namespace components
