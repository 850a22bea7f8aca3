// Cut, copy and paste. While text is being edited, the editor does it with the letters.

#include "document/operations/Objects.h"
#include "module/docservices/DrawingClipboard.h"
#include "module/docview/DocumentCommands.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

constexpr UINT cut = 33551;
constexpr UINT copy = 33552;
constexpr UINT paste = 33553;

bool isEditingText() {
  const int state = SMGetCurrentStateID(SMGetActiveStateMachine());
  return state == 6 || state == 7 || state == 100 || state == 101;
}

void copyOrCut(WVGDoc& document, UINT command) {
  if (isEditingText()) return SMDispatchMessage(command);
  offerSelection(document).SetClipboard();
  if (command == cut) tools::report(LogObjectDelete(document));
}

void pasteClipboard(WVGDoc& document) {
  if (isEditingText()) return SMDispatchMessage(paste);
  tools::report(pasteData(document, COleDataObject::clipboard()));
}

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(isEditingText() || document.TreeMgr()->NumSelected() > 0);
}

void updatePaste(WVGDoc&, CCmdUI& ui) {
  ui.Enable(canPaste(COleDataObject::clipboard()));
}

}  // namespace

void addClipboardCommands(DocumentCommands& map) {
  for (const UINT command : {cut, copy}) {
    map.command(command, &copyOrCut).update(command, &updateWithSelection);
  }
  map.command(paste, &pasteClipboard).update(paste, &updatePaste);
}
