// The arrow keys. The tool in use moves what it edits, or else the selected objects.

#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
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
  map.commands(34732, 34735, &passOn).updates(34732, 34735, &update);
  map.commands(34737, 34744, &passOn).updates(34737, 34744, &update);
}
