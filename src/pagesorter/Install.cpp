// All pages of a drawing at a glance, to put them in order.

#include "module/docview/ViewCommands.h"
#include "module/docview/ViewExtras.h"
#include "module/pagesorter/CStateViewPageSorter.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/StateRegistry.h"

namespace {

const CStateViewPageSorter* sorterOf(const WVGView& view) {
  // Looks just at the state in place 0. The cast gives null for a state of another kind, so null
  // means that the view shows no page sorter.
  const ZAdadStateMachine* const machine = view.GetStateMachine();
  return machine ? dynamic_cast<const CStateViewPageSorter*>(machine->GetStateAt(0)) : nullptr;
}

void toggle(WVGView& view) {
  // The same command leads in and out: from the sorter to pickState, from elsewhere to the sorter.
  tools::report(view.GetStateMachine()->GotoState(sorterOf(view) ? pickState : pageSorterState,
                                                  SM_START, {}, {}));
}

void addSorterCommands(ViewCommands& map) {
  map.command(cmd::pageSorter, &toggle)
      .update(cmd::pageSorter,
              [](WVGView& view, CCmdUI& ui) {
                ui.Enable();
                ui.SetCheck(sorterOf(view) != nullptr);
              })
      .command(cmd::startPageSorter, [](WVGView& view) {
        // Unlike the toggle, this does nothing when the pages are already shown.
        if (!sorterOf(view)) toggle(view);
      });
}

}  // namespace

namespace pagesorter {

void install() {
  // A new object for each call, since the state keeps the selection and window of its own view.
  RegisterStateFactory(pageSorterState, [] { return std::make_unique<CStateViewPageSorter>(); });
  addCommands<WVGView>(&addSorterCommands);
  viewExtras().chosenPages = [](const WVGView& view) {
    const CStateViewPageSorter* const sorter = sorterOf(view);
    return sorter ? sorter->chosenPages() : document::Nodes();
  };
  viewExtras().reachesStep = [](const WVGView& view, document::Operation operation,
                                const auto& name) {
    // The name is passed as a function and called only while the sorter is shown; otherwise each
    // step is within reach.
    return !sorterOf(view) || isAboutPages(operation, name());
  };
}

}  // namespace pagesorter
