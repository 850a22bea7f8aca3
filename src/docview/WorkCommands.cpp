// How the user works in a view: leaving a tool, what tools show, the ways between clones and their
// masters, closing the window.

#include "document/DocumentData.h"
#include "module/app/WVGApp.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/states/ZAdadStateMachine.h"
#include "tools/base/Creation.h"
#include "windows/CFrameWnd.h"

namespace {

using document::LinkRole;
using document::NodeId;

enum class Kin { masters, clones };

/// Calls `take` for the kin of the selected objects that the page shows, until it answers false.
template <class Take>
void forEach(Kin kin, const WVGDoc& drawing, Take take) {
  const document::Version& version = drawing.version();
  const auto offer = [&](const document::Node* node) {
    const document::Node* const page = node ? version.pageOf(*node) : nullptr;
    const bool isShown =
        page && (page->id == version.data().activePage || page == &version.masterPage());
    return !isShown || take(node->id);
  };
  for (const NodeId id : drawing.selection().ids()) {
    const document::Node* const node = version.find(id);
    if (!node || !node->details) continue;
    if (kin == Kin::masters) {
      if (!offer(version.find(node->details->links.find(LinkRole::master)))) return;
      continue;
    }
    for (const NodeId each : node->details->links.followers) {
      const document::Node* const follower = version.find(each);
      if (follower->details->links.find(LinkRole::master) == id && !offer(follower)) return;
    }
  }
}

template <Kin kin>
void select(WVGView& view) {
  WVGDoc& drawing = *view.GetDocument();
  std::vector<NodeId> found;
  forEach(kin, drawing, [&](NodeId id) {
    found.push_back(id);
    return true;
  });
  if (found.empty()) return;
  drawing.TreeMgr()->ClearSel();
  for (const NodeId id : found) drawing.TreeMgr()->SelectNode(drawing.handle(id));
}

template <Kin kin>
void updateSelect(WVGView& view, CCmdUI& ui) {
  bool hasAny = false;
  forEach(kin, *view.GetDocument(), [&](NodeId) { return !(hasAny = true); });
  ui.Enable(hasAny);
}

/// A task gives way to the tool that called it, a tool to the one that selects.
void leaveState(WVGView& view) {
  ZAdadStateMachine* const machine = view.GetStateMachine();
  if (!machine) return;
  if (machine->GetDepth() > 0) return machine->DispatchMessage(SM_END, {}, {});
  tools::report(machine->GotoState(pickState, SM_START, {}, {}));
}

template <auto get, auto set>
void addSwitch(ViewCommands& map, UINT command) {
  map.command(command,
              [](WVGView& view) {
                WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
                (preferences.*set)(!(preferences.*get)());
                // A drawing tool looks at them when it begins.
                ZAdadStateMachine* const machine = view.GetStateMachine();
                if (machine && machine->GetDepth() == 0) {
                  const GUID tool = machine->GetStateAt(0)->GetStateID();
                  tools::report(machine->GotoState(tool, SM_START, {}, {}));
                }
              })
      .update(command, [](WVGView&, CCmdUI& ui) {
        ui.Enable();
        ui.SetCheck((g_pVGApp->GetAppPrefs().*get)());
      });
}

}  // namespace

void addWorkCommands(ViewCommands& map) {
  addSwitch<&WPrefsApp::GetNodeTracking, &WPrefsApp::SetNodeTracking>(map, 34585);
  addSwitch<&WPrefsApp::GetSelectionAfterDrawing, &WPrefsApp::SetSelectionAfterDrawing>(map, 34586);
  map.command(34580, &select<Kin::masters>)
      .update(34580, &updateSelect<Kin::masters>)
      .command(34581, &select<Kin::clones>)
      .update(34581, &updateSelect<Kin::clones>)
      .command(34584, &leaveState)
      .command(34795, [](WVGView& view) { view.GetParentFrame()->PostMessage(WM_CLOSE); });
}
