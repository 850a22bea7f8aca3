// The arrow keys. The tool in use moves what it edits, or else the selected objects.

#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

namespace {

void nudge(WVGView&, UINT command) {
  SMDispatchMessage(command);
}

void updateNudge(WVGView& view, CCmdUI& ui) {
  ui.Enable(!view.GetDocument()->selection().isEmpty());
}

}  // namespace

void addNudgeCommands(ViewCommands& map) {
  map.commands(cmd::nudgeLeft, cmd::nudgeDown, &nudge)
      .updates(cmd::nudgeLeft, cmd::nudgeDown, &updateNudge);
  map.commands(cmd::nudgeLeftFar, cmd::nudgeDownSlightly, &nudge)
      .updates(cmd::nudgeLeftFar, cmd::nudgeDownSlightly, &updateNudge);
}
