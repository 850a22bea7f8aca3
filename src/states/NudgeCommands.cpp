// The arrow keys. The tool in use moves what it edits, or else the selected objects.

#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

namespace {

void passOn(WVGView&, UINT command) {
  SMDispatchMessage(command);
}

void update(WVGView& view, CCmdUI& ui) {
  ui.Enable(!view.GetDocument()->selection().isEmpty());
}

}  // namespace

void addNudgeCommands(ViewCommands& map) {
  map.commands(cmd::nudgeLeft, cmd::nudgeDown, &passOn)
      .updates(cmd::nudgeLeft, cmd::nudgeDown, &update);
  map.commands(cmd::nudgeLeftFar, cmd::nudgeDownSlightly, &passOn)
      .updates(cmd::nudgeLeftFar, cmd::nudgeDownSlightly, &update);
}
